#pragma once
// Values that the maker sets from outside to switch features on or off. They stand in a local INI file, by
// default remote.ini in the user's folder for settings; $BRENNICK_REMOTE names another.

#include "host/ground/base/tstring.h"

namespace FileSystem {

class SORVEL {
  public:
    // False, and `value` as it was, when the file has none.
    static bool GetValue(const char* name, Util::TString& value);
    static bool GetValue2(const char* section, const char* name, Util::TString& value);
};

}  // namespace FileSystem
