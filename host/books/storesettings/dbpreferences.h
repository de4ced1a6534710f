#pragma once
// Named texts kept in the company file, for the company or for each user. Written at once, told to nobody. A
// name that was never written answers a failed status and leaves the text empty.

#include "host/ground/base/status.h"

class DBPreferences {
  public:
    static Util::Status GetCompanyDBPreference(const char* name, Util::TString& value);
    static Util::Status SetCompanyDBPreference(const char* name, const char* value);
    static Util::Status GetUserDBPreference(const char* name, Util::TString& value);
    static Util::Status SetUserDBPreference(const char* name, const char* value);
};
