/*
 * Looks values up by section and name in an INI file, the one without a section under an empty
 * one.
 */
#include "host/ground/baseruntime/remotevalues.h"

#include <cstdlib>
#include <string>

#include "host/ground/baseruntime/files.h"
#include "host/ground/baseruntime/inifiles.h"

namespace FileSystem {

bool SORVEL::GetValue(const char* name, Util::TString& value) {
    return GetValue2("", name, value);
}

bool SORVEL::GetValue2(const char* section, const char* name, Util::TString& value) {
    // The variable is read at each call, but the default path is put together only once.
    const char* given = std::getenv("BRENNICK_REMOTE");
    static const std::string usual = UserSettingsFolder() + "remote.ini";
    return FindIniValue(section, name, given ? given : usual.c_str(), value);
}

}  // namespace FileSystem
