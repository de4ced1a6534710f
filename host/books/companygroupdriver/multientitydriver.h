#pragma once
// Company groups: several company files that share transactions. Nothing connects companies here: without a
// group the feature says no, and nothing else of it is asked.

#include <vector>

#include "host/ground/base/status.h"
#include "host/ground/base/tstring.h"

namespace DMMultiEntityTransaction {
struct DBMultiEntityTransaction;
}

// What connects the companies of a group. Without an entry there is none.
struct CompanyGroup {
    Util::Status (*getTransaction)(
        uint32_t recNum, std::vector<DMMultiEntityTransaction::DBMultiEntityTransaction>& out) = nullptr;
};
CompanyGroup& GetCompanyGroup();

// A group that only remote.ini names, in its section COMPANY_GROUP: COMPANY1=Name;Account, COMPANY2=… Its
// companies can be chosen on lines, and nothing is ever sent to them.
struct LocalGroupMember {
    Util::TString name, account;
};
std::vector<LocalGroupMember> LocalGroupMembers();

class MultiEntityDriver {
  public:
    static bool IsFeatureEnabled(int32_t saving, int32_t zero);       // `saving` 1: asked by a save
    static bool IsAccountTypeEnabledForME(int32_t accountType);       // on an intercompany line
    static bool CheckForPluginNavigation() { return true; }           // false: stop, the user knows why
    static bool BlockUserIfRealmReset(const Util::TString& realmId);  // the file left its group: stop
};
