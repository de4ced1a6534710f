/*
 * Turns the JSON text about landed cost into shares and shipping bills, and those back into text.
 * The helpers throw at the first entry they can't use and Read catches it, so a description is
 * never half filled. AsText writes the keys that Read looks for; a key changed on one side must
 * change on the other. The total and the memo are worked out from the lists at each call.
 */
#include "src/inventorytools/landedcostdescription.h"

#include <boost/property_tree/json_parser.hpp>
#include <sstream>

#include "host/books/commonkit/moneytext.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/outsidetext.h"

using boost::property_tree::ptree;
using Share = LandedCostDescription::Share;
using ShippingBill = LandedCostDescription::ShippingBill;

namespace {

constexpr char kShares[] = "inventoryItems", kShippingBills[] = "shipmentBills";

// A figure too large for an amount throws, and so ends in the catch of Read like a syntax error.
BalType InCents(double figure) {
    const BalType amount = Qnty2Bal(Double2Bal(figure));
    if (amount.IsError()) throw std::out_of_range("no amount");
    return amount;
}

// The row and the expense must be there, or the read fails; a missing name is just empty.
Share ReadShare(const ptree& share) {
    return {share.get<int32_t>("id"), InCents(share.get<double>("Expense")),
            share.get<std::string>("ItemName", "").c_str()};
}

// An empty id or amount counts as zero, but a missing key throws. The amount is also kept as it
// was written, for the memo.
ShippingBill ReadShippingBill(const ptree& bill) {
    const auto id = bill.get<std::string>("id"), amount = bill.get<std::string>("allocatedAmount");
    return {id.empty() ? 0 : std::stoi(id), InCents(amount.empty() ? 0 : bill.get<double>("allocatedAmount")),
            amount.c_str(), bill.get<std::string>("VENDOR", "").c_str(),
            bill.get<std::string>("DOCNUM", "").c_str()};
}

using Members = std::initializer_list<std::pair<const char*, Util::TString>>;

// A property tree writes children with empty keys as a JSON array, hence the empty name.
void AddElement(ptree& array, Members members) {
    ptree element;
    for (const auto& [key, value] : members) element.put(key, value.c_str());
    array.push_back({"", element});
}

}  // namespace

std::optional<LandedCostDescription> LandedCostDescription::Read(const Util::TString& json) {
    try {
        ptree tree;
        ReadJson(json.c_str(), tree);
        LandedCostDescription read;
        for (const auto& [key, share] : tree.get_child(kShares)) read.shares.push_back(ReadShare(share));
        for (const auto& [key, bill] : tree.get_child(kShippingBills))
            read.shippingBills.push_back(ReadShippingBill(bill));
        return read;
    } catch (const std::exception&) {
        KX_LOG(4, 5)("LandedCostUtil: Not able to parse the serialized JSON string.");
        return std::nullopt;
    }
}

Util::TString LandedCostDescription::AsText() const {
    ptree tree;
    // Both keys are written even when their list is empty, because Read fails if one is absent.
    ptree &items = tree.put_child(kShares, {}), &bills = tree.put_child(kShippingBills, {});
    for (const Share& share : shares) {
        AddElement(items, {{"id", std::to_string(share.row).c_str()},
                           {"Expense", Money2Str(share.expense, kMoneyPlain)},
                           {"ItemName", share.itemName}});
    }
    for (const ShippingBill& bill : shippingBills) {
        AddElement(bills, {{"id", std::to_string(bill.recNum).c_str()},
                           {"allocatedAmount", Money2Str(bill.amount, kMoneyPlain)},
                           {"VENDOR", bill.vendor},
                           {"DOCNUM", bill.number}});
    }
    std::ostringstream text;
    // Without line breaks, as the text travels inside a command.
    write_json(text, tree, false);
    return text.str().c_str();
}

// Adds up the shares alone; the amounts of the shipping bills are in the home currency and can't
// be mixed in.
BalType LandedCostDescription::Total() const {
    BalType total = BalType_ZERO_DOLLAR;
    for (const Share& share : shares) total = total + share.expense;
    return total;
}

Util::TString LandedCostDescription::MemoForLandedCost() const {
    Util::TString memo;
    int32_t counted = 0;
    for (const ShippingBill& bill : shippingBills) {
        const bool hasNumber = !bill.number.IsEmpty();
        Util::TString entry;
        // Gives "1. Vendor: X Bill No: 88; " or, for a bill without a number, "2. Vendor: X
        // Allocated Amt: 25.00; ".
        entry.Format(
            "%d. Vendor: %s %s%s; ", ++counted, bill.vendor.c_str(),
            hasNumber ? "Bill No: " : "Allocated Amt: ", (hasNumber ? bill.number : bill.amountText).c_str());
        memo += entry;
    }
    return memo;
}
