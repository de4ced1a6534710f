#pragma once
// Kinds of list records. Their numbers are stored in the company file and asked for by the windows.

#include <cstdint>

namespace KxEnumerations {

enum AccntTypeType : int32_t {
    kAccntBank = 0,
    kAccntReceivable = 1,
    kAccntOtherCurrentAsset = 2,
    kAccntFixedAsset = 3,
    kAccntOtherAsset = 4,
    kAccntPayable = 5,
    kAccntCreditCard = 6,
    kAccntOtherCurrentLiability = 7,
    kAccntLongTermLiability = 8,
    kAccntEquity = 9,
    kAccntIncome = 10,
    kAccntCostOfGoodsSold = 11,
    kAccntExpense = 12,
    kAccntOtherIncome = 13,
    kAccntOtherExpense = 14,
    kAccntNonPosting = 15,
    // Groups, where a type is asked for
    kAccntsTransferable = 17,  // with a register that can be transferred and reconciled
    kAccntsDepositTo = 19,
    kAccntsCardStyle = 20,
    kAccntsBankAndCard = 28,
    kAccntsReceivableAndPayable = 36,
};

enum SpecialAccountTypeType : int32_t {
    kSpecialNone = 0,
    kSpecialOpeningBalances = 1,
    kSpecialReceivables = 2,
    kSpecialPayables = 3,
    kSpecialSalesTax = 4,
    kSpecialUndepositedFunds = 5,
    kSpecialUncategorisedIncome = 6,
    kSpecialUncategorisedExpenses = 7,
    kSpecialSystem = 8,  // offered by no window
    kSpecialPurchaseOrders = 10,
    kSpecialEstimates = 14,
    kSpecialSerialAdjustments = 15,
    kSpecialSalesOrders = 20,
    kSpecialReconciliation = 23,
    kSpecialExchangeGainLoss = 24,
    kSpecialReceivedPurchases = 25,
    kSpecialCustomerPrepayments = 35,
};

enum NameTypeType : int32_t {
    kNameCustomer = 0,  // or job
    kNameVendor = 1,
    kNameEmployee = 2,
    kNameOther = 3,
};

enum ItemTypeType : int32_t {
    kItemService = 0,
    kItemInventory = 1,
    kItemAssembly = 2,
    kItemNonInventory = 3,
    kItemFixedAsset = 4,
    kItemOtherCharge = 5,
    kItemSubtotal = 6,
    kItemGroup = 7,
    kItemDiscount = 8,
    kItemPayment = 9,
    kItemSalesTax = 10,
    kItemSalesTaxGroup = 11,
    kItemGroupEnd = 12,
    kItemNone = 18,
    // Groups, where a type is asked for
    kItemsOfPurchases = 14,
    kItemsOfSales = 15,
    kItemsOfSalesTax = 17,
    kItemsOfBatchInvoices = 18,
    kItemsOfTaxedPurchases = 20,
};

enum TaxUseType : int32_t {
    kTaxOnBoth = 0,
    kTaxOnSales = 1,
    kTaxOnPurchases = 2,
};

enum PriceLevelTypeType : int32_t {
    kPriceLevelPercentage = 0,  // off or onto each item's own price
    kPriceLevelPerItem = 1,
};

// How a customer pays through the payments network, and online copies of invoices.
enum ECustomerStavnet : int32_t {
    kStavnetOfCompany = 0,
    kStavnetBank = 1,
    kStavnetOff = 2,
    kStavnetBankOrCard = 3,
};
// How online invoices can be paid: as the company and each invoice say it, and as a customer does.
enum EInvoicePaymentOption : int32_t {
    EINVOICE_PAYMENT_TURNED_OFF = 0,
    EINVOICE_PAYMENT_BANK_ON = 1,
    EINVOICE_PAYMENT_CARD_ON = 2,
    EINVOICE_PAYMENT_BANK_CARD_ON = 3,
};
enum EInvoicePaymentPrefOption : int32_t {
    EINVOICE_PAYMENT_PREF_COMPANY_DEFAULT = 0,
    EINVOICE_PAYMENT_PREF_BANK_ON = 1,
    EINVOICE_PAYMENT_PREF_OFF = 2,
    EINVOICE_PAYMENT_PREF_BANK_CARD_ON = 3,
    EINVOICE_PAYMENT_PREF_CARD_ON = 4,
};

enum PayMethTypeType : int32_t {
    kPayCash = 0,
    kPayCheck = 1,
    kPayAmericanExpress = 2,
    kPayMasterCard = 3,
    kPayDiscover = 4,
    kPayVisa = 5,  // default card
    kPayGiftCard = 6,
    kPayOtherCard = 7,
    kPayDebitCard = 8,
    kPayOther = 9,
    kPayECheck = 10,
};

}  // namespace KxEnumerations
