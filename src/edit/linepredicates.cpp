#include "src/edit/linepredicates.h"

#include <array>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/ops.h"
#include "host/services/addonfunctions/items.h"

using namespace KxEnumerations;

// --- Sales tax ---

int16_t GetNumNonTaxTargets(const TransTag* trans) {
    int32_t first = FindFirstTaxTarg(trans);
    return int16_t(first < 0 ? trans->GetNumTargets() : first - 1);
}

TargType* GetTaxTarget(const TransTag* trans, int16_t n) {
    int32_t first = FindFirstTaxTarg(trans);
    return first < 0 ? nullptr : trans->GetTarget(first + n);
}

// --- Orders and billing on ---

bool TargIsReceivable(const TargType* line) {
    TViewType view = line->GetView();
    bool isReceipt = view == TVIEW_ITEMRECEIPT || view == TVIEW_BILL;
    bool isOrder = view == TVIEW_PURCHORD || view == TVIEW_ANY;
    if (!isOrder && !(isReceipt && PrefGetPrefHandle()->GetEnhancedInventoryReceiving())) return false;
    if (line->GetItem().IsValid()) return ItemIsReceivable(line->GetItem());
    return !line->GetIsGainLoss() && IsNonZero(line->GetAmount());
}

HRESULT TargIsReimb(const CAccnt& account, const CName& name, const CItem& item) {
    if (!name.IsValid() || name.GetType() != kNameCustomer) return kErrNotReimbursable;
    if (item.IsValid()) return kOk;
    if (!account.IsValid()) return kErrNotReimbursable;
    switch (account.GetType()) {
        case kAccntOtherCurrentAsset:
        case kAccntCostOfGoodsSold:
        case kAccntExpense:
        case kAccntOtherExpense:
            return kOk;
        default:
            return kErrNotReimbursable;
    }
}
