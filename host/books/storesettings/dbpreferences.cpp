#include "host/books/storesettings/dbpreferences.h"

#include "host/books/storekernel/companyusers.h"
#include "host/books/storekernel/settings.h"

namespace {

constexpr char kCompany[] = "company";

std::string ThisUser() {
    return "user " + CompanyUsers::Name(CompanyUsers::Self());
}
Util::Status Read(const std::string& area, const char* name, Util::TString& value) {
    value.Clear();
    return ReadSetting(area, name, value) ? Util::Status::GetSucceeded() : Util::Status::GetFailed();
}
Util::Status Store(const std::string& area, const char* name, const char* value) {
    return StoreSetting(area, name, value) ? Util::Status::GetSucceeded() : Util::Status::GetFailed();
}

}  // namespace

Util::Status DBPreferences::GetCompanyDBPreference(const char* name, Util::TString& value) {
    return Read(kCompany, name, value);
}
Util::Status DBPreferences::SetCompanyDBPreference(const char* name, const char* value) {
    return Store(kCompany, name, value);
}
Util::Status DBPreferences::GetUserDBPreference(const char* name, Util::TString& value) {
    return Read(ThisUser(), name, value);
}
Util::Status DBPreferences::SetUserDBPreference(const char* name, const char* value) {
    return Store(ThisUser(), name, value);
}
