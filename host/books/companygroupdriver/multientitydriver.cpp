#include "host/books/companygroupdriver/multientitydriver.h"

CompanyGroup& GetCompanyGroup() {
    static CompanyGroup group;
    return group;
}

bool MultiEntityDriver::IsFeatureEnabled(int32_t, int32_t) {
    return GetCompanyGroup().getTransaction != nullptr;
}
bool MultiEntityDriver::BlockUserIfRealmReset(const Util::TString&) {
    return false;
}
