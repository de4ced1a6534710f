#include "src/framework/ledgerviews.h"

#include "host/baseruntime/registries.h"

namespace {

LedgerViews_FunctionsInterface& Registers() {
    static auto* registers = static_cast<LedgerViews_FunctionsInterface*>(
        Util::FactoryRegistrar::GetFactory(kLedgerViewsFactory, "LedgerViews")->Create(nullptr));
    return *registers;
}

}  // namespace

HWND LedgerViewsGoToRegister(const CAccnt& account, const TargType& line, uint8_t fromForm, uint8_t one,
                             uint16_t zero, int64_t data) {
    return Registers().GoToRegister(account, line, fromForm, one, zero, data);
}
HWND LedgerViewsEditStatementCharge(const CAccnt& account, int64_t zero, const TargType& line, int64_t data,
                                    uint32_t one) {
    return Registers().EditStatementCharge(account, zero, line, data, one);
}
HWND LedgerViewsOpenStatementCharges(TEditTag* record) {
    return Registers().OpenStatementCharges(record);
}
int32_t LedgerViewsGetRegisterProc(uint32_t zero, uint8_t one, uint32_t last) {
    return Registers().GetRegisterProc(zero, one, last);
}
HWND LedgerViewsEditTransCustomerRegister(TViewType view, const CName& customer) {
    return Registers().EditTransCustomerRegister(view, customer);
}
