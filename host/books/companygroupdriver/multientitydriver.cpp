/*
 * Decides whether the multi-company feature is there at all, from the one shared group entry or
 * the members in the settings. The members are read anew at each call, whereas the group entry
 * lives as long as the program and is handed out by reference, so that a function set in it counts
 * for all callers.
 */
#include "host/books/companygroupdriver/multientitydriver.h"

#include "host/books/catalogmodel/enums.h"
#include "host/ground/baseruntime/remotevalues.h"

std::vector<LocalGroupMember> LocalGroupMembers() {
    std::vector<LocalGroupMember> members;
    Util::TString entry;
    // The number asked for is one more than the members found, so reading ends at the first gap:
    // with COMPANY1 and COMPANY3, only the first is a member.
    while (FileSystem::SORVEL::GetValue2("COMPANY_GROUP",
                                         ("COMPANY" + std::to_string(members.size() + 1)).c_str(), entry)) {
        const std::string text = entry.c_str();
        const size_t cut = text.find(';');
        // "East;Due East" gives the name "East" and the account "Due East". Without a semicolon
        // the whole text is the name and the account is empty.
        members.push_back(
            {text.substr(0, cut).c_str(), cut == text.npos ? "" : text.substr(cut + 1).c_str()});
    }
    return members;
}

CompanyGroup& GetCompanyGroup() {
    static CompanyGroup group;
    return group;
}

bool MultiEntityDriver::IsFeatureEnabled(int32_t, int32_t) {
    return GetCompanyGroup().getTransaction != nullptr || !LocalGroupMembers().empty();
}
bool MultiEntityDriver::IsAccountTypeEnabledForME(int32_t type) {
    using namespace KxEnumerations;
    return type != kAccntReceivable && type != kAccntPayable && type != kAccntNonPosting;
}
bool MultiEntityDriver::BlockUserIfRealmReset(const Util::TString&) {
    return false;
}
