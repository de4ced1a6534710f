#pragma once
// Why a bill may not be paid yet, whichever window would pay it.

#include <cstdint>

enum class BillHold {
    kNone,
    kApproval,      // its own company has not approved it
    kOtherCompany,  // another company of the group has not agreed to its part
};
BillHold HoldOnBill(uint32_t recNum, bool hasEntityLines);
