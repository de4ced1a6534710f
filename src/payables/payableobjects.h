#pragma once
// The objects of the bill, check and card forms by their ids, beyond those that all purchase forms have.

#include "src/purchases/purchaseobjects.h"

namespace PayableObjects {

using namespace PurchaseObject;

// Tabs of the windows; the layout of each has the same number
constexpr int16_t kCheckTab = 300, kPaycheckTab = 469;
constexpr int16_t kBillTab = 472, kVendorCreditTab = 473, kReceiptTab = 474;
constexpr int16_t kChargeTab = 475, kCardCreditTab = 476, kBillCardTab = 477;

// Above the lines
constexpr int16_t kAccountLabel = 303, kAddress = 312, kAsCharge = 319, kAsCredit = 320, kHeading = 321;
constexpr int16_t kAmountLabel = 328, kClearedStamp = 338, kHomeAmount = 572, kRateLabel = 573;

// Of bills
constexpr int16_t kDueDate = 322, kTerms = 346, kDiscountDateLabel = 350, kDiscountDate = 351;
constexpr int16_t kReceiptStamp = 355, kPaidStamp = 356, kForeignPaymentsLink = 571;
constexpr int16_t kSplitLine = 581, kCompareToOrder = 584;
constexpr int16_t kStatusLabel = 593, kStatus = 598, kApprovals = 740, kThumbnail = 29052,
                  kThumbnailLink = 29053;

// Of checks
constexpr int16_t kToSend = 401;
constexpr int16_t kMemoLabel = 443, kTransmitMemo = 444, kOnlineMemo = 446, kIncludeReference = 447;
constexpr int16_t kDirectDepositStamp = 449, kDepositPendingStamp = 470, kDirectDeposit = 575;

// Menu items
constexpr int32_t kMenuEnterBills = 173, kMenuPayBills = 175, kMenuWriteChecks = 177, kMenuCardCharges = 179;
constexpr int32_t kMenuPurchaseOrder = 407, kMenuBillForItems = 409, kMenuItemsWithBill = 413;
constexpr int32_t kMenuReceiveItems = 417, kMenuRecalculate = 535, kMenuTime = 1025, kMenuClearSplits = 5029;

}  // namespace PayableObjects
