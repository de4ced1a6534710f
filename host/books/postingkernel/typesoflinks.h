#pragma once
// What each kind of link means, a row a kind. What counts as paid, what is left of an order, which links are
// shown, and what is refused or asked before a change follow from these rows. SQL gets them as the bits of
// their kinds:
//
//   "... AND ? >> linkType & 1", bound to LinksThat(kSettle)

#include <set>

#include "host/books/postingkernel/links.h"

enum LinkMeaning : uint32_t {
    // Money
    kSettle = 1,         // what one pays is no longer open on the other
    kPay = 1 << 1,       // ... by money that was received or sent for it
    kDiscount = 1 << 2,  // ... by what is given up
    kRefund = 1 << 3,    // ... by what a customer gets back
    kSpend = 1 << 4,     // his credit is gone with it: all of that which the two can settle (formerlinks.h)

    // Goods and costs
    kTakeOver = 1 << 5,   // the other has no longer to give what one takes
    kUseOrders = 1 << 6,  // ... which was ordered, or estimated
    kInvoice = 1 << 7,    // ... by a customer
    kPurchase = 1 << 8,   // ... from a vendor: it comes, or is billed

    // Whoever changes what is used
    kHoldBack = 1 << 9,          // it can't be voided or deleted while its user stands
    kHoldBackAdvance = 1 << 10,  // nor can what was paid in advance
    kAreNamed = 1 << 11,         // he is told of its user

    // In lists of what belongs to a transaction
    kAreHidden = 1 << 12,   // nobody is told of it; what it does shows in other ways
    kComeFirst = 1 << 13,   // an invoice doesn't list what it was made for
    kStandAside = 1 << 14,  // the balance doesn't run on with it
};

struct LinkKind {
    LinkTypeType type;
    uint32_t meaning;
};

constexpr LinkKind kLinkKinds[] = {
    {kLinkDeposit, kSettle | kHoldBack | kStandAside},
    {kLinkBounce, kHoldBack | kAreHidden},
    {kLinkBounceFee, kAreNamed | kComeFirst | kStandAside},

    {kLinkPayment, kSettle | kPay},
    {kLinkCustomerDiscount, kSettle | kDiscount},
    {kLinkCreditMemo, kSettle},
    {kLinkCreditDiscount, kSettle | kDiscount},
    {kLinkCreditTransfer, kSettle | kSpend | kHoldBackAdvance},
    {kLinkCreditRefund, kSettle | kRefund | kSpend},
    {kLinkPaymentRefund, kSettle | kRefund | kSpend},
    {kLinkCardRefundPayment, kSettle | kRefund | kSpend},
    {kLinkCardRefundCredit, kSettle | kRefund | kSpend},
    {kLinkCardRefundOther, kSettle | kRefund | kSpend},
    {kLinkBillCheck, kSettle | kPay},
    {kLinkBillCard, kSettle | kPay},
    {kLinkVendorCredit, kSettle},
    {kLinkVendorDiscount, kSettle | kDiscount},

    {kLinkOrderReceipt, kTakeOver | kUseOrders | kPurchase | kHoldBack | kStandAside},
    {kLinkOrderBill, kTakeOver | kUseOrders | kPurchase | kHoldBack | kStandAside},
    {kLinkReceiptBill, kTakeOver | kPurchase | kHoldBack | kStandAside},
    {kLinkEstimateInvoice, kTakeOver | kUseOrders | kInvoice | kComeFirst},
    {kLinkOrderInvoice, kTakeOver | kUseOrders | kInvoice | kComeFirst},
    {kLinkOrderOrder, kTakeOver | kUseOrders | kAreNamed},
    {kLinkBilledCost, kTakeOver | kAreNamed | kStandAside},
    {kLinkLandedCost, kTakeOver | kAreNamed | kStandAside},
    {kLinkCreditedInvoice, kTakeOver | kAreNamed | kStandAside},
};

// A bit for each kind that does all of that. An order sees its invoices under the number behind their kind.
constexpr uint32_t LinksThat(uint32_t meaning) {
    uint32_t kinds = 0;
    for (const LinkKind& kind : kLinkKinds) {
        const uint32_t bits = kind.meaning & kInvoice ? 3 : 1;
        if ((kind.meaning & meaning) == meaning) kinds |= bits << kind.type;
    }
    return kinds;
}
constexpr bool DoesLink(LinkTypeType type, uint32_t meaning) {
    return LinksThat(meaning) >> type & 1;
}

// The transactions that have used the stored line, as far as their kind says that whoever changes it hears of
// it.
std::set<uint32_t> UsersToName(const TargType& line);
// The kinds of those that hold the stored transaction back.
uint32_t UsersThatHoldBack(uint32_t master);
// The kinds that a list of what belongs to such a transaction shows.
uint32_t LinksListedOn(TViewType view);
