#pragma once
// What each kind of link means, a row a kind. What counts as paid, which links are shown, and what is refused
// or asked before a change follow from these rows. SQL gets them as the bits of their kinds:
//
//   "... AND ? >> linkType & 1", bound to LinksThat(kSettle)

#include <set>

#include "host/books/postingkernel/links.h"

enum LinkMeaning : uint32_t {
    kSettle = 1,       // money: what one pays is no longer open on the other
    kTakeOver = 2,     // goods, or a cost, which the other has no longer to give
    kHoldBack = 4,     // what it has used can't be voided or deleted while it stands
    kAreNamed = 8,     // whoever changes what it has used is told of it
    kAreHidden = 16,   // nobody is told of it; what it does shows in other ways
    kStandAside = 32,  // in a history the balance doesn't run on with it
};

struct LinkKind {
    LinkTypeType type;
    uint32_t meaning;
};

constexpr LinkKind kLinkKinds[] = {
    {kLinkDeposit, kSettle | kHoldBack},
    {kLinkBounce, kHoldBack | kAreHidden},
    {kLinkBounceFee, kAreNamed | kStandAside},

    {kLinkPayment, kSettle},
    {kLinkCustomerDiscount, kSettle},
    {kLinkCreditMemo, kSettle},
    {kLinkCreditDiscount, kSettle},
    {kLinkCreditTransfer, kSettle},
    {kLinkCreditRefund, kSettle},
    {kLinkPaymentRefund, kSettle},
    {kLinkCardRefundPayment, kSettle},
    {kLinkCardRefundCredit, kSettle},
    {kLinkCardRefundOther, kSettle},
    {kLinkBillCheck, kSettle},
    {kLinkBillCard, kSettle},
    {kLinkVendorCredit, kSettle},
    {kLinkVendorDiscount, kSettle},

    {kLinkOrderReceipt, kTakeOver | kHoldBack},
    {kLinkOrderBill, kTakeOver | kHoldBack},
    {kLinkReceiptBill, kTakeOver | kHoldBack},
    {kLinkEstimateInvoice, kTakeOver},
    {kLinkOrderInvoice, kTakeOver},
    {kLinkOrderOrder, kTakeOver | kAreNamed},
    {kLinkBilledCost, kTakeOver | kAreNamed | kStandAside},
    {kLinkLandedCost, kTakeOver | kAreNamed | kStandAside},
    {kLinkCreditedInvoice, kTakeOver | kAreNamed | kStandAside},
};

// A bit for each kind that does all of that.
constexpr uint32_t LinksThat(uint32_t meaning) {
    uint32_t kinds = 0;
    for (const LinkKind& kind : kLinkKinds) {
        if ((kind.meaning & meaning) == meaning) kinds |= 1u << kind.type;
    }
    return kinds;
}
constexpr bool DoesLink(LinkTypeType type, LinkMeaning meaning) {
    return LinksThat(meaning) >> type & 1;
}

// The transactions that have used the stored line, as far as their kind says that whoever changes it hears of
// it.
std::set<uint32_t> UsersToName(const TargType& line);
