#pragma once
// The objects of the bill, check and card forms by their ids, which are the same in all their layouts.

#include <cstdint>

namespace PayableObjects {

// Tabs of the windows
constexpr int16_t kCheckTab = 300, kPaycheckTab = 469, kBillCheckTab = 471;
constexpr int16_t kBillTab = 472, kVendorCreditTab = 473, kReceiptTab = 474;
constexpr int16_t kChargeTab = 475, kCardCreditTab = 476, kBillCardTab = 477;

// Above the lines
constexpr int16_t kFrame = 302, kAccountLabel = 303, kAccount = 304, kPrintLater = 305, kToPrint = 306;
constexpr int16_t kNumber = 307, kDate = 308, kPayee = 309, kAmount = 310, kAddress = 312, kMemo = 317;
constexpr int16_t kAsCharge = 319, kAsCredit = 320, kHeading = 321, kAmountLabel = 328, kBalance = 332;
constexpr int16_t kCurrencySymbol = 352, kCurrencyName = 380, kHomeAmount = 572;
constexpr int16_t kRateLabel = 573, kRate = 574, kClassLabel = 585, kClass = 586, kClearedStamp = 338;

// Of bills
constexpr int16_t kDueDate = 322, kTerms = 346, kDiscountDateLabel = 350, kDiscountDate = 351;
constexpr int16_t kBillReceived = 354, kReceiptStamp = 355, kPaidStamp = 356, kForeignPaymentsLink = 571;
constexpr int16_t kStatusLabel = 593, kStatus = 598, kApprovals = 740, kThumbnail = 29052,
                  kThumbnailLink = 29053;

// Of checks
constexpr int16_t kPayOnline = 398, kToSend = 401, kOrderChecks = 403, kOnlineSetUp = 405,
                  kOrderMoreChecks = 409;
constexpr int16_t kMemoLabel = 443, kTransmitMemo = 444, kOnlineMemo = 446, kIncludeReference = 447;
constexpr int16_t kOnlineBox = 448, kDirectDepositStamp = 449, kDepositPendingStamp = 470,
                  kDirectDeposit = 575;
constexpr int16_t kDeliveryDate = 452, kProcessingDate = 454, kPreGoodFundsDate = 455;
constexpr int16_t kShownDate = 465, kShownDeliveryDate = 466;

// The lines and their buttons
constexpr int16_t kLineTabs = 349, kExpensesTab = 339, kItemsTab = 340, kEntitiesTab = 384;
constexpr int16_t kExpenses = 318, kItems = 344, kEntities = 385, kEntityStatus = 600;
constexpr int16_t kRecalculate = 323, kReceiveAll = 341, kShowOrder = 343, kSelectOrder = 345;
constexpr int16_t kSplitLine = 581, kCompareToOrder = 584;
constexpr int16_t kTaxCode = 5383, kIncludesTax = 5384, kTaxTotal = 5385, kTax1 = 5387, kTax2 = 5389;

// Menu items
constexpr int32_t kMenuEnterBills = 173, kMenuPayBills = 175, kMenuWriteChecks = 177, kMenuCardCharges = 179;
constexpr int32_t kMenuPurchaseOrder = 407, kMenuBillForItems = 409, kMenuItemsWithBill = 413;
constexpr int32_t kMenuReceiveItems = 417, kMenuTime = 1025;

}  // namespace PayableObjects
