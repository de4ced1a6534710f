/*
 * Sets a window's read-only flag from the user's rights: for a transaction by its own feature and
 * whether it is stored yet, for a window that only creates by the feature passed in.
 */
#include "host/documents/postingmodel/readonlywindows.h"

#include "host/books/hostservices/approvals.h"
#include "host/books/hostservices/permissions.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/screenengine/records.h"

namespace {

bool MayChange(const CTransaction& transaction) {
    auto featureOf = GetFormsLibrary().TViewToFeature;
    int16_t feature = featureOf ? featureOf(transaction.GetTViewType()) : 0;
    // Record number 0 asks for the right to create, another number for the right to change.
    UserAction action = transaction.GetRecNum() != 0 ? kActionChange : kActionCreate;
    return FeaturePermissionAvailable(feature, action, false) &&
           ApproveLaunchFeature(feature, action, false).ApproveAll().Succeeded();
}

}  // namespace

void CheckAndSetReadOnlyTransactionWindow(FormWinTag* window, CTransaction* transaction) {
    if (window && transaction) window->isReadOnly = !MayChange(*transaction);
}

void CheckAndSetReadOnlyWindow(int16_t feature, FormWinTag* window) {
    window->isReadOnly = !FeaturePermissionAvailable(feature, kActionCreate, false);
}
