/*
 * Passes calls about account registers on to LedgerViews_FunctionsInterface, which the proxy is
 * told to look for in LedgerViews.dll. The calls share the one proxy that GetLedgerViewsFunctions
 * keeps. Arguments and results go through unchanged and unchecked, so what a null or an unusual
 * value leads to is settled behind the interface, not here.
 */
#include "src/framework/ledgerviews.h"

LedgerViews_Functions& GetLedgerViewsFunctions() {
    // Built by the first call and kept until the module ends. C++ lets one thread do the building
    // while others wait, so callers need no setup and no order among themselves.
    static LedgerViews_Functions functions(
        {"LedgerViews_FunctionsInterface", kLedgerViewsFactory, "LedgerViews.dll"},
        new Util::ArgumentPacket0P<void>);
    return functions;
}

HWND LedgerViewsGoToRegister(const CAccnt& account, const TargType& line, uint8_t fromForm, uint8_t one,
                             uint16_t zero, int64_t data) {
    return GetLedgerViewsFunctions()->GoToRegister(account, line, fromForm, one, zero, data);
}
int32_t LedgerViewsGetRegisterProc(uint32_t zero, uint8_t one, uint32_t last) {
    return GetLedgerViewsFunctions()->GetRegisterProc(zero, one, last);
}
HWND LedgerViewsEditTransCustomerRegister(TViewType view, const CName& customer) {
    return GetLedgerViewsFunctions()->EditTransCustomerRegister(view, customer);
}
HWND LedgerViewsEditStatementCharge(const CAccnt& account, int64_t zero, const TargType& line, int64_t data,
                                    uint32_t one) {
    return GetLedgerViewsFunctions()->EditStatementCharge(account, zero, line, data, one);
}
HWND LedgerViewsOpenStatementCharges(TEditTag* record) {
    return GetLedgerViewsFunctions()->OpenStatementCharges(record);
}

TEditTag* LedgerViewsGetExpenseTableState(void* data, int64_t zero) {
    return GetLedgerViewsFunctions()->GetExpenseTableState(data, zero);
}
FormWinTag* LedgerViewsGetExpenseTableOwner(void* data) {
    return GetLedgerViewsFunctions()->GetExpenseTableOwner(data);
}
bool LedgerViewsTakesSignOfFirstLine(void* data) {
    return GetLedgerViewsFunctions()->TakesSignOfFirstLine(data);
}
uint8_t LedgerViewsCheckExpenseRow(TEditTag* record, int64_t zero) {
    return GetLedgerViewsFunctions()->CheckExpenseRow(record, zero);
}
int64_t LedgerViewsAddExpensesRegister(FormWinTag* window) {
    return GetLedgerViewsFunctions()->AddExpensesRegister(window);
}
