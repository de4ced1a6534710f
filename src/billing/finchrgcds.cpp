/*
 * Answers one finance charge question for the application's context manager. The object registers
 * itself for the whole "FinanceCharge." family of keys, but GetValue knows a single key and gives
 * back an error status for the rest.
 */
#include "src/billing/finchrgcds.h"

#include "host/books/settingsstore/billingprefs.h"

namespace {

constexpr char kKeys[] = "FinanceCharge.*", kHasItem[] = "FinanceCharge.HasFinanceChargeItem";

}  // namespace

FinanceChrgCDS::FinanceChrgCDS() {
    if (auto* manager = ACM::IAppContextManager::Find()) manager->Register(kKeys, this);
}

FinanceChrgCDS::~FinanceChrgCDS() {
    if (auto* manager = ACM::IAppContextManager::Find()) manager->Withdraw(kKeys);
}

Util::Status FinanceChrgCDS::GetValue(const Util::TString& key, Util::Variant& value) {
    constexpr int32_t kUnknownKey = -5100;
    if (key != kHasItem) return Util::Status(kUnknownKey);
    value = uint8_t(BillingPrefs::HasFinChrgItem());
    return Util::Status::GetSucceeded();
}
