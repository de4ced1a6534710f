#pragma once
// Named texts of the company file, each in an area of its own kind: preferences, what a user chose,
// identifiers.

#include <string>

#include "host/ground/base/tstring.h"

bool ReadSetting(const std::string& area, const char* name, Util::TString& value);  // false: never written
bool StoreSetting(const std::string& area, const char* name, const char* value);
