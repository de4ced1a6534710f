#pragma once
// Parameters of features, addresses of services and words of the edition, as the maker sets them from
// outside. All come from the file of FileSystem::SORVEL; what it lacks has the default told here. Asked at
// every use.

#include <cstdint>

#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/registries.h"

namespace ACE {

class ACEAccess {
  public:
    static bool GetFeatureParamAsBool(const char* feature, const char* parameter);
    static int32_t GetFeatureParamAsInt(const char* feature, const char* parameter);
    static Util::TString GetURLAddress(const char* key);             // https only; empty: there is none
    static bool LookupValue(const char* key, Util::TString& value);  // false, and `value` as it was: none
};

// Registered as "ACE::IACEngine": the company's own words for the names in layouts.
struct IACEngine : Util::ISystemObject {
    // "%customer%" gives "Customer"; false: the text stays as it is.
    virtual bool LookupText(const char* key, Util::TString& text) = 0;
};

}  // namespace ACE
