/*
 * Answers whether a feature is on. The tax questions go to the ACE feature parameters; the other
 * switches start from a built-in default, which the file may overrule.
 */
#include "host/books/commonkit/switches.h"

#include "host/ground/baseruntime/remotevalues.h"
#include "host/ground/baseruntime/text.h"
#include "host/ground/remoteconfig/aceaccess.h"

namespace {

struct Switch {
    const char* section;
    const char* key;
};
// Those that are on when the file is silent; all others are off.
constexpr Switch kOnByDefault[] = {
    {"ClearButton", "ApplyCreditsRecvPayment"},
    {"DuplicateStatment", "FixEnabled"},
    {"ApplyDiscountsAndCredits", "PermissionBlockerEnabled"},
    {"HideClassColumn", "IsEnabled"},
};

}  // namespace

bool ACECachedValues::UsingExtendedTaxModel() {
    return ACE::ACEAccess::GetFeatureParamAsBool("UTM", "UTM_ExtendedTaxModel");
}
bool ACECachedValues::AllowTaxOnPurchases() {
    return ACE::ACEAccess::GetFeatureParamAsBool("UTM", "UTM_AllowTaxOnPurchases");
}

bool KillSwitchHelper::IsFeatureEnabled(const char* section, const char* key) {
    Util::TString value("0");
    for (const Switch& on : kOnByDefault) {
        if (Util::CompareStrings(on.section, section) == Util::kEqual &&
            Util::CompareStrings(on.key, key) == Util::kEqual) {
            value = "1";
        }
    }
    // The default must stand in the value before this call, since it is what remains when the file
    // is silent.
    FileSystem::SORVEL::GetValue2(section, key, value);
    // Any other text counts as off, so "yes" does not switch a feature on.
    return value == "1" || value == "true";
}
