/*
 * Shows the open sales orders of one customer in a list and lets the user tick several or pick
 * one. FormWinCreate binds the customer, the chosen row and the box for all to members, so these
 * already hold the new values when OnDataChanged runs. A new customer refills the list, and the
 * box ticks or clears the rows. After either, and after each single tick, the box is worked out
 * again from the rows.
 */
#include "src/sales/txlistselectsalesorderdlg.h"

#include "host/books/postingkernel/orderprogress.h"
#include "host/books/settingsstore/prefs.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/framework/module.h"

namespace {

constexpr int16_t kLayout = 30260, kCustomer = 1, kList = 2, kSelectAll = 3;

}  // namespace

TxListSelectSalesOrderDlg::TxListSelectSalesOrderDlg(EAllowMultipleSelectionType kind, const CName& name)
    : TxListSelectDlg(GetTabrixInstance(), kLayout, kList, kind, name) {}

bool TxListSelectSalesOrderDlg::HasAnySalesOrders(const CName& name) {
    // Static, so a caller can ask before it builds a dialog; an invalid name has no orders and its
    // record number is not used.
    return name.IsValid() && HasOpenOrders(TVIEW_SALESORDER, name.GetRecNum());
}

// --- The list ---

void TxListSelectSalesOrderDlg::GetFOListColumnsForList(std::vector<FOTxListColumn>& columns) {
    // Ticks make sense only when several may be picked.
    if (m_kind == kPickSeveral) columns.push_back(kTxlTick);
    columns.insert(columns.end(), {kTxlDate, kTxlAmount, kTxlName, kTxlNumber});
}

void TxListSelectSalesOrderDlg::InitCrit(TCritType& criteria) {
    criteria.SetView(TVIEW_SALESORDER);
    criteria.flags = TCritType::kNonPosting;
    criteria.openOnly = TCritType::kOpenDocuments;
    criteria.sortKind = TCritType::kByDate;
}

bool TxListSelectSalesOrderDlg::InitFoList(FormWinTag* window) {
    constexpr int16_t kNumbers = 11500, kOfOrder = 36, kNames = 1300, kOfCustomer = 0;
    // The base class goes first because the titles are set on m_list; if it fails, no title is
    // touched.
    if (!TxListSelectDlg::InitFoList(window)) return false;
    FOTxlSetColTitle(m_list, kTxlNumber, HostText(kNumbers, kOfOrder));
    FOTxlSetColTitle(m_list, kTxlName, HostText(kNames, kOfCustomer));
    return true;
}

// --- The window ---

int16_t TxListSelectSalesOrderDlg::FormWinCreate() {
    constexpr int32_t kCustomers = 1 + KxEnumerations::kNameCustomer;
    // Stays the answer if the window sets no other button.
    int16_t button = kObjCancel;
    auto* dialog = static_cast<TxListSelectDlg*>(this);
    ::FormWinCreate(m_module, m_form, &FormProc, dialog, nullptr, dialog, 1, &button,
                    {{kCustomer, kFieldElement, &m_name, kCustomers},
                     {kList, kFieldList, &m_selectedRow, int32_t(GetFOListStyleForForm())},
                     {kSelectAll, kFieldCheck, &m_selectsAll}});
    // The window is gone once the call returns, so its handle must not be used again.
    m_window = nullptr;
    return button;
}

void TxListSelectSalesOrderDlg::OnFirstTimeSetup() {
    FormWinSelectObj(m_window, kList, 2);
}

FOEditCustomStaticTextStyleTag TxListSelectSalesOrderDlg::OnFieldHasCustomStaticText(int16_t field) {
    return field == kCustomer && PrefGetPrefHandle()->GetUseMultiCurrency() ? kAfterLabel : kNoStaticText;
}

bool TxListSelectSalesOrderDlg::OnValidateField(int16_t field, FormObjTag*, const void* value, bool, bool) {
    if (field != kCustomer) return true;
    const CName& name = *static_cast<const CName*>(value);
    // True accepts the entry. m_name still holds the former customer here, so choosing the same
    // one again asks nothing.
    if (name.IsNotValid() || name == m_name || ValidateNameChange(name)) return true;
    // Refused: the field is drawn again from m_name and shows the former customer.
    FormWinRefreshObj(m_window, kCustomer);
    return false;
}

void TxListSelectSalesOrderDlg::OnDataChanged(int16_t field) {
    if (field == kCustomer) RefreshList(kFormListFill, true);
    if (field == kSelectAll) SetSelectAll(m_selectsAll);
    ShowWhetherAllAreTicked();
}

// An order that somebody else has in hand stays as it is.
void TxListSelectSalesOrderDlg::SetSelectAll(bool isTicked) {
    for (int32_t row = 0; row < FOTxlGetCount(m_list); ++row) {
        // Only rows that differ are toggled, since a toggle would undo a tick that is already
        // right. The wanted state is a copy, so it holds even if m_selectsAll is worked out anew
        // meanwhile.
        if (FOTxlGetCheck(m_list, row) != isTicked) FOTxlToggle(m_list, row);
    }
}

void TxListSelectSalesOrderDlg::OnFoListItemToggle(int32_t) {
    ShowWhetherAllAreTicked();
}

void TxListSelectSalesOrderDlg::ShowWhetherAllAreTicked() {
    // An empty list counts as not all ticked, though 0 equals 0. If 4 of 5 orders could be ticked,
    // the box goes off again.
    m_selectsAll = FOTxlGetCount(m_list) > 0 && FOTxlGetSelectedCount(m_list) == FOTxlGetCount(m_list);
    FormWinRefreshObj(m_window, kSelectAll);
}
