// Tables of items and accounts: where a kind has its table, and whether its lines carry the classes that the
// company asks for. Sorting and searching are not built yet: a click on a column's title does nothing.

#include <algorithm>

#include "host/screenengine/formmanager.h"
#include "host/screenengine/formwindow.h"
#include "src/framework/transactionform.h"
#include "src/framework/transactiontabledata.h"

namespace {

template <size_t count>
bool Contains(const TViewType (&views)[count], TViewType view) {
    return std::ranges::find(views, view) != std::end(views);
}

}  // namespace

bool CTransactionForm::IsPurchaseTxn(TViewType view) {
    constexpr TViewType kPurchases[] = {TVIEW_CCARD,       TVIEW_CHECK,      TVIEW_BILL,
                                        TVIEW_AP_CCREFUND, TVIEW_BILLREFUND, TVIEW_ITEMRECEIPT};
    return Contains(kPurchases, view);
}

int32_t CTransactionForm::GetItemTableObjId() {
    constexpr TViewType kByTemplate[] = {TVIEW_INVOICE,  TVIEW_CASHSALE,   TVIEW_CREDMEMO,     TVIEW_PURCHORD,
                                         TVIEW_ESTIMATE, TVIEW_SALESORDER, TVIEW_BUILDASSEMBLY};
    TViewType view = GetView();
    if (IsPurchaseTxn(view) || view == TVIEW_INVENTORYTRANSFER) return GetItemTableID();
    return Contains(kByTemplate, view) ? GetTableObjID() : 0;
}

FormObjTag* CTransactionForm::GetHTableObj(FormWinTag* window) {
    int32_t table = GetItemTableObjId();
    return window && table > 0 ? FormMgrGetObjHandle(FormWinGetMgrHandle(window), int16_t(table)) : nullptr;
}

void CTransactionForm::ResetSorting() {
    m_sortsAscending = true;
    m_sortColumn = -1;
    m_isSortConfirmed = false;
    if (FormObjTag* table = GetHTableObj(GetHFormWin())) table->procedure(table, kObjMsgClearSortMark, 0, 1);
}

bool CTransactionForm::AreTransactionClassesDefined(EClassRules rule) {
    if (rule == kClassesOptional) return true;
    CTransaction* transaction = GetTransaction();
    bool skipsFirst = rule == kClassesBelowFirstLine || rule == kClassesOnDiscounts;
    for (int32_t n = skipsFirst; n < transaction->GetTargetCount(); ++n) {
        const CTarget* line = transaction->GetTarget(n);
        if (line->IsBlank() || (rule == kClassesOnDiscounts && !line->GetIsDiscount())) continue;
        if (*line->GetAccnt().GetName() && !*line->GetClass().GetName()) return false;
    }
    return true;
}

int32_t CTransactionForm::OnTableGetStrings(TevraTableTag*, void* buffer, int64_t row) {
    if (buffer) static_cast<CTransactionTableData*>(buffer)->AllocateBinders(GetTransaction(), row);
    m_isTableRowDirty = false;
    return 0;
}
int32_t CTransactionForm::OnTableGetDrawGuidelineColor(TevraTableTag*, int16_t* colour) {
    if (m_guidelineColour == 0) return 0;
    *colour = m_guidelineColour;
    return 1;
}
bool CTransactionForm::OnTableGetHighlightLineFlag(TevraTableTag*, int32_t, int32_t) {
    return false;
}
int64_t CTransactionForm::OnHeaderClick(FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t, int64_t) {
    return 1;
}
void CTransactionForm::SetFormObjColorToAccountColor(int16_t objId) {
    FormWinInvalObj(GetHFormWin(), objId, 0, 0);
    FormWinUpdate(GetHFormWin());
}
