#pragma once
// Billing groups: named sets of customers who get the same invoice. Each write is stored at once.

#include <vector>

#include "host/ground/base/status.h"

namespace NSCustomerGrpMgmt {

struct CustomerGroupInfo {
    int32_t id;
    Util::TString name;
};

class CustomerGrpMgmt {
  public:
    static Util::Status ListCustomerGroup(std::vector<CustomerGroupInfo>& groups);  // by name
    static Util::Status AddGroup(int32_t& id, const char* name);
    static Util::Status RenameGroup(int32_t id, const char* name);
    static Util::Status DeleteGroup(int32_t id);
    static Util::Status ListCustomerFromGroup(int32_t id, std::vector<int32_t>& names);  // as they were added
    static Util::Status SyncCustomerListInGroup(int32_t id, const std::vector<int32_t>& added,
                                                const std::vector<int32_t>& removed);
};

}  // namespace NSCustomerGrpMgmt
