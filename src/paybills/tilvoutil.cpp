#include "src/paybills/tilvoutil.h"

#include "host/books/commonkit/switches.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/ground/baseruntime/remotevalues.h"

namespace {

constexpr char kSwitches[] = "TILVOBILLPAY";

// New installations are let in by an experiment, of which there is none here, or all when it has ended.
bool IsExperimentOver() {
    Util::TString value;
    return FileSystem::SORVEL::GetValue2(kSwitches, "AMBRELDISABLED", value) && value == "true";
}

void CallPartner(const char* entry) {
    HMODULE library = LoadLibraryA("ManagedExtensions.DLL");
    if (!library) return;
    if (FARPROC call = GetProcAddress(library, entry)) call();
    FreeLibrary(library);
}

}  // namespace

// He knows one currency, and no made-up companies.
bool CTilvoUtil::IsFeatureEnabled() {
    const PrefsTag* prefs = PrefGetPrefHandle();
    return KillSwitchHelper::IsFeatureEnabled(kSwitches, "ENABLED") && IsExperimentOver() && prefs &&
           !prefs->GetUseMultiCurrency() && !prefs->GetCurrentFileIsSample();
}
bool CTilvoUtil::IsTrackingEnabled() {
    return IsFeatureEnabled() && KillSwitchHelper::IsFeatureEnabled(kSwitches, "TRACKINGENABLED");
}

void CTilvoUtil::OpenSDKConnection() {
    CallPartner("OpenSDKConnection");
}
void CTilvoUtil::CloseSDKConnection() {
    CallPartner("CloseSDKConnection");
}
