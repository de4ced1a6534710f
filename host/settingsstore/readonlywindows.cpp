/*
 * Decides whether a transaction's window is read-only: the user must have permission for the
 * feature behind its view, and the launch must then be approved.
 */
#include "host/settingsstore/readonlywindows.h"

#include "host/apphost/formslibrary.h"
#include "host/hostservices/approvals.h"
#include "host/hostservices/permissions.h"
#include "host/postingmodel/transaction.h"
#include "host/screenengine/records.h"

namespace {

bool MayChange(const CTransaction& transaction) {
    auto featureOf = GetFormsLibrary().TViewToFeature;
    int16_t feature = featureOf ? featureOf(transaction.GetTViewType()) : 0;
    // Record number 0 means not stored yet, so the right to create is asked for.
    UserAction action = transaction.GetRecNum() != 0 ? kActionChange : kActionCreate;
    return FeaturePermissionAvailable(feature, action, false) &&
           ApproveLaunchFeature(feature, action, false).ApproveAll().Succeeded();
}

}  // namespace

void CheckAndSetReadOnlyTransactionWindow(FormWinTag* window, CTransaction* transaction) {
    if (window && transaction) window->isReadOnly = !MayChange(*transaction);
}
