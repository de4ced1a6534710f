/*
 * Turns the texts that SORVEL finds into flags, numbers and addresses. Parameter puts in the
 * default first and lets the file overwrite it, which works because a failed lookup leaves the
 * value alone. The feature chooses the section of the file but plays no part in the defaults.
 */
#include "host/ground/remoteconfig/aceaccess.h"

#include <cstdlib>
#include <cstring>

#include "host/ground/baseruntime/remotevalues.h"
#include "host/ground/baseruntime/text.h"

namespace ACE {

namespace {

struct Default {
    const char* parameter;
    const char* value;
};
constexpr Default kDefaults[] = {
    {"UTM_ExtendedTaxModel", "0"},
    {"UTM_AllowTaxOnPurchases", "0"},
    {"UTM_AllowAmountsIncludeTax", "0"},
    {"UTM_NumOfEditTaxFieldsOnForms", "1"},
};

Util::TString Parameter(const char* feature, const char* parameter) {
    Util::TString value;
    for (const Default& known : kDefaults) {
        if (std::strcmp(known.parameter, parameter) == 0) value = known.value;
    }
    FileSystem::SORVEL::GetValue2(feature, parameter, value);
    return value;
}

}  // namespace

bool ACEAccess::GetFeatureParamAsBool(const char* feature, const char* parameter) {
    Util::TString value = Parameter(feature, parameter);
    return value == "1" || value == "true";
}
int32_t ACEAccess::GetFeatureParamAsInt(const char* feature, const char* parameter) {
    // strtol takes the digits at the start: "3x" gives 3, and a text without a number gives 0.
    return int32_t(std::strtol(Parameter(feature, parameter), nullptr, 10));
}

Util::TString ACEAccess::GetURLAddress(const char* key) {
    Util::TString address;
    FileSystem::SORVEL::GetValue2("URL", key, address);
    // FindString also finds a match further on, so its result must be the very beginning of the
    // address.
    bool isSafe = Util::FindString(address, "https://", 0, Util::kIgnoreCase) == address.c_str();
    return isSafe ? address : Util::TString();
}

bool ACEAccess::LookupValue(const char* key, Util::TString& value) {
    return FileSystem::SORVEL::GetValue2("WORDS", key, value);
}

}  // namespace ACE
