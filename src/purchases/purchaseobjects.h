#pragma once
// The numbers of what the windows of bills, checks and card charges have in common. A layout has those of the
// objects that it needs.

#include <cstdint>

namespace PurchaseObject {
enum : int16_t {
    // The header
    kAccountFrame = 302,
    kAccount = 304,
    kPrintLater = 305,
    kToPrint = 306,  // stands in place of the number
    kNumber = 307,
    kDate = 308,
    kPayee = 309,
    kAmount = 310,
    kAmountInWords = 311,
    kMemo = 317,
    kPrintAsLabel = 324,
    kPrintAs = 325,
    kBalanceLabel = 331,
    kBalance = 332,
    kBalanceCompanion = 333,
    kPayOnline = 398,
    kOrderChecks = 403,
    kOrderChecksFromProduct = 409,
    kExchangeRate = 574,
    kClassLabel = 585,
    kClass = 586,

    // The lines
    kTabs = 349,
    kExpenseTab = 339,
    kExpenses = 318,
    kItemTab = 340,
    kItems = 344,
    kEntityTab = 384,
    kEntities = 385,
    kLiabilities = 377,
    kRecalculate = 323,
    kReceiveAll = 341,
    kShowOrder = 343,
    kSelectOrder = 345,
    kClearSplits = 390,
    kTime = 450,
    kScanningHint = 584,

    // Of a bill: whether it is one
    kCredit = 320,
    kBillReceived = 354,

    // What became of an intercompany transaction
    kStampLabel = 599,
    kStampStatus = 600,
    kStampFrame = 601,
    kStampIcon = 604,

    // Tax
    kTaxCodeLabel = 5382,
    kTaxCode = 5383,
    kAmountsIncludeTax = 5384,
    kTaxAmount = 5385,
    kTax1Label = 5386,
    kTax1 = 5387,
    kTax2Label = 5388,
    kTax2 = 5389,
    kEditTax = 5390,
};
}  // namespace PurchaseObject

// Tables go by the ids of their column resources.
constexpr int16_t kExpenseColumns = 31000, kItemColumns = 31001, kReceiptItemColumns = 31003,
                  kBillItemColumns = 31007, kEntityColumns = 31009, kLiabilityColumns = 31002;

namespace ExpenseColumn {
enum : int16_t { kAccount, kAmount, kTax, kMemo, kJob, kBillable, kClass, kSalesRep, kFirstCustomField };
}

namespace ItemColumn {
enum : int16_t {
    kItem,
    kDescription,
    kQuantity,
    kOrdered,
    kReceived,
    kUnit,
    kCost,
    kAmount,
    kSite,
    kBin,
    kTax,
    kJob,
    kBillable,
    kClass,
    kOrderNumber,
    kSerialNumbers,
    kSalesRep,
    kFirstCustomField,
    kLandedCost = 45,
    kOriginalCost,
    kOriginalAmount,
    kExpirationDate,
};
}

namespace EntityColumn {
enum : int16_t { kCompany, kAccount, kAmount, kMemo, kClass };
}

namespace LiabilityColumn {
enum : int16_t { kItem, kAmount, kMemo, kClass };
}

constexpr int16_t kMenuOtherRegister = 387, kMenuCustomizeColumns = 6707;
