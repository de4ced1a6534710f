// The bridge library as far as it exists here: who is signed in, which nobody is, whether financing is
// offered, and that there is no chip reader.

#include "host/books/commonkit/switches.h"
#include "host/books/companygroupdriver/multientitydriver.h"
#include "host/ground/baseruntime/libraries.h"

namespace {

// Both "0": the user belongs to no group of companies, so its transactions can't be saved. A local group has
// everybody.
const char* GetLoggedInProperties() {
    if (!LocalGroupMembers().empty()) return R"({"IsUserMMA":"0","IsUserPartOfRealm":"1"})";
    return R"({"IsUserMMA":"0","IsUserPartOfRealm":"0"})";
}

const LibraryEntry kLoggedInProperties("ManagedExtensions.dll", "GetLoggedInProperties",
                                       &GetLoggedInProperties);

bool IsFinancingOffered() {
    return KillSwitchHelper::IsFeatureEnabled("KXCapital", "Enabled");
}

const LibraryEntry kFinancing("ManagedExtensions.dll", "isKXCapitalEnabledForReceivePayments",
                              &IsFinancingOffered);

const wchar_t* GetConnectionMode() {
    return L"NOTUSB";
}

const LibraryEntry kCardReader("ManagedExtensions.dll", "GetConnectionMode", &GetConnectionMode);

}  // namespace
