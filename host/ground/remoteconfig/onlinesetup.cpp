/*
 * Answers what online invoicing offers by reading the OnlineInvoicing section through
 * OnlineSetUp::Get, with nothing kept between two questions. The payments account and the company
 * ID count only while Enabled is on.
 */
#include "host/ground/remoteconfig/onlinesetup.h"

#include <utility>

#include "host/ground/baseruntime/remotevalues.h"

namespace {

bool IsSwitchedOn(const char* key) {
    const Util::TString value = OnlineSetUp::Get(key);
    // Only these two texts switch something on; an empty value is off.
    return value == "1" || value == "true";
}

}  // namespace

Util::TString OnlineSetUp::Get(const char* key, const char* usual) {
    // Starts as the usual value, so that the caller gets this one when GetValue2 writes nothing.
    Util::TString value(usual);
    FileSystem::SORVEL::GetValue2("OnlineInvoicing", key, value);
    return value;
}

bool OnlineSetUp::IsOn() {
    return IsSwitchedOn("Enabled");
}
bool OnlineSetUp::HasPaymentsAccount() {
    return IsOn() && IsSwitchedOn("PaymentsAccount");
}

Util::TString GetFeatureValue(const char* name, const char* group) {
    constexpr std::pair<const char*, const char*> kKeys[] = {
        {"IsEInvoiceFeatureEnabled", "Enabled"}, {"IsPartialPaymentFeatureEnable", "PartialPayments"}};
    for (const auto& [feature, key] : kKeys) {
        // Both group and name must match; otherwise the answer stays empty, which differs from
        // "FALSE".
        if (Util::TString(group) == "Information" && Util::TString(name) == feature)
            return IsSwitchedOn(key) ? "TRUE" : "FALSE";
    }
    return {};
}

Util::TString GetCompanyAuthenticationID() {
    return OnlineSetUp::IsOn() ? OnlineSetUp::Get("CompanyID") : Util::TString();
}
