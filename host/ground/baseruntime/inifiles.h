#pragma once
// INI files: settings of the program itself and of this machine's user, never of a company. Sections and keys
// are found whatever their letter case. A file is read once and again when it has changed.

#include <cstdint>

#include "host/ground/base/tstring.h"

const char* GetKXDataIniFileName();   // the product's own settings
const char* GetKXDebugIniFileName();  // switches for looking into faults

int32_t _UtilGetPrivateProfileInt(const char* section, const char* key, int32_t defaultValue,
                                  const char* file);
Util::TString _UtilGetPrivateProfileString(const char* section, const char* key, const char* defaultValue,
                                           const char* file);

// False, and `value` as it was, when the file has none.
bool FindIniValue(const char* section, const char* key, const char* file, Util::TString& value);
