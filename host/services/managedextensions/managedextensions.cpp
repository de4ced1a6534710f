// The bridge library as far as it exists here: who is signed in, which nobody is.

#include "host/ground/baseruntime/libraries.h"

namespace {

// Both "0": the user belongs to no group of companies, so its transactions can't be saved.
const char* GetLoggedInProperties() {
    return R"({"IsUserMMA":"0","IsUserPartOfRealm":"0"})";
}

const LibraryEntry kLoggedInProperties("ManagedExtensions.dll", "GetLoggedInProperties",
                                       &GetLoggedInProperties);

}  // namespace
