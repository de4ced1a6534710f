#pragma once
// Why a bill may not be paid yet, whichever window would pay it.

#include <cstdint>

enum class BillHold {
    kNone,
    kApproval,      // its own company has not approved it
    kOtherCompany,  // another company of the group has not agreed to its part
};
BillHold HoldOnBill(uint32_t recNum, bool hasEntityLines);

class OpenBillsTxlItem;
bool IsOnHold(const OpenBillsTxlItem& row);  // of a list of open bills
void TellOfBillsOnHold();                    // after the present event, once for all that were not taken
