#pragma once
// Links between lines of transactions: what a payment pays, which order an invoice came from. A line names
// the line that it is linked to (TargType::SetTargToLink, SetLinkType); the link is stored, changed and
// deleted with it. What is still open on a line follows from the lines that name it.

#include <cstdint>

#include "host/base/ids.h"
#include "host/baseruntime/baltype.h"
#include "host/commonkit/datetype.h"

class TargType;

enum LinkTypeType : int32_t {
    kNoLink = 0,
    kLinkCreditRefund = 2,  // credit memo or received payment: the check that refunds it
    kLinkPayment = 4,       // received payment: the charge that it pays
    kLinkCustomerDiscount = 5,
    kLinkBillCheck = 6,  // bill payment by check: bill
    kLinkBillCard = 7,
    kLinkVendorCredit = 8,  // vendor credit: bill
    kLinkDeposit = 9,       // deposit: received payment
    kLinkPaymentRefund = 10,
    kLinkCreditMemo = 11,    // credit memo: invoice
    kLinkOrderReceipt = 15,  // item receipt, check or charge: purchase order
    kLinkVendorDiscount = 16,
    kLinkCreditDiscount = 17,
    kLinkEstimateInvoice = 18,
    kLinkOrderInvoice = 20,  // sales order: invoice
    kLinkCardRefundPayment = 23,
    kLinkCardRefundCredit = 24,
    kLinkCardRefundOther = 25,
    kLinkReceiptBill = 26,  // bill: item receipt
    kLinkOrderBill = 27,    // bill: purchase order
    kLinkOrderOrder = 30,   // sales order: purchase order
};

// What is still open on a stored line, with its sign; `foreign` 1: in its transaction's currency.
BalType OpenTargetBalance(const TargType* line, int32_t foreign);
