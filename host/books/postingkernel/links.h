#pragma once
// Links between lines of transactions: what a payment pays, which order an invoice came from. A line names
// the line that it is linked to (TargType::SetTargToLink, SetLinkType); the link is stored, changed and
// deleted with it.
//
// Money can be spread over several charges, which takes links with an amount of their own
// (appliedamounts.h). What is still open on a line follows from both (openamounts.h), what is left of an
// order from the first (orderprogress.h). What a kind of link means stands in typesoflinks.h.

#include <cstdint>
#include <set>

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/ids.h"
#include "host/ground/baseruntime/baltype.h"

class TargType;
class TransTag;

enum LinkTypeType : int32_t {
    kNoLink = 0,
    kLinkCreditRefund = 2,     // credit memo or received payment: the check that refunds it
    kLinkCreditedInvoice = 3,  // credit memo: the invoice that it was made from
    kLinkPayment = 4,          // received payment: the charge that it pays
    kLinkCustomerDiscount = 5,
    kLinkBillCheck = 6,  // bill payment by check: bill
    kLinkBillCard = 7,
    kLinkVendorCredit = 8,  // vendor credit: bill
    kLinkDeposit = 9,       // deposit, or a transfer to the bank: received payment
    kLinkPaymentRefund = 10,
    kLinkCreditMemo = 11,    // credit memo: invoice
    kLinkBounce = 12,        // the entry that took a bounced check back: its payment
    kLinkOrderReceipt = 15,  // item receipt, check or charge: purchase order
    kLinkVendorDiscount = 16,
    kLinkCreditDiscount = 17,
    kLinkEstimateInvoice = 18,
    kLinkOrderInvoice = 20,  // sales order: invoice
    kLinkBilledCost = 22,    // sale: the cost that it bills on (TargType::GetBilledCost)
    kLinkCardRefundPayment = 23,
    kLinkCardRefundCredit = 24,
    kLinkCardRefundOther = 25,
    kLinkReceiptBill = 26,     // bill: item receipt
    kLinkOrderBill = 27,       // bill: purchase order
    kLinkCreditTransfer = 28,  // credit or prepayment: the journal entry that takes it to what it pays
    kLinkBounceFee = 29,       // what a bounced check has cost: the entry that took it back
    kLinkOrderOrder = 30,      // sales order: purchase order
    kLinkLandedCost = 31,      // goods: the bill of their freight; an adjustment of their cost: the goods
};

// What is still open on a stored line, with its sign; `foreign` 1: in its transaction's currency.
BalType OpenTargetBalance(const TargType* line, int32_t foreign);

// Every window hears that the transaction has changed without a save: its links, or the state of a line.
void TellChangedFromOutside(uint32_t master);

// A link as seen from one of its two transactions.
struct LTransEntry {
    uint32_t transRecNum;            // the other transaction
    uint32_t firstLine, secondLine;  // the own line, the other's
    BalType amount;                  // what the link takes off the open balance, negative from either side
    DateType32 date;                 // of the other transaction
    LinkTypeType linkType;
    TViewType firstView, secondView;
    uint32_t qtyLine;  // tells the quantity that went over
    int32_t pairing;   // the same for a payment's link and the discount that goes with it
    uint32_t owner;    // the payment that made the link for others, 0 none
    uint8_t ignore;
    bool noBalance;  // leaves the balance as it is
};
// A block of the memory manager, which the caller gives back.
struct LTransListTag {
    int32_t count, used;
    LTransEntry entries[1];  // as many as `count`
};

// All links of a transaction to others whose type is in `linkTypes` (bit n for type n), appended to *list,
// which is made when it is null and may move. False: no memory.
constexpr uint32_t kAllLinkTypes = 0xFFFFFFFF;
bool ReadLinksTrans2Trans(uint32_t recNum, LTransListTag** list, int32_t start, uint32_t linkTypes,
                          int32_t combine);
// A bit for each of the types, which 0 ends; with `only` 0 for all others.
uint32_t SetLinkTypeCritBits(int32_t only, ...);
// For the history window: all of them. Null: none.
LTransListTag* GetLinksForTHist(const TransTag* trans, int32_t* count);
