#pragma once
// Which item lines of a bill get how much landed cost, and from which shipping bills it comes. It travels as
// a JSON text, in the argument "BillParams" of the bill command.

#include <optional>
#include <vector>

#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

struct LandedCostDescription {
    struct Share {
        int32_t row = 0;  // of the bill's items
        BalType expense;  // in the bill's currency
        Util::TString itemName;
    };
    struct ShippingBill {
        int32_t recNum = 0;
        BalType amount;  // in the home currency
        Util::TString amountText, vendor, number;
    };
    std::vector<Share> shares;
    std::vector<ShippingBill> shippingBills;

    static std::optional<LandedCostDescription> Read(const Util::TString& json);  // all of it, or nothing
    Util::TString AsText() const;

    BalType Total() const;
    Util::TString MemoForLandedCost() const;  // names the shipping bills
};
