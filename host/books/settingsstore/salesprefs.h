#pragma once
// Preferences about sales, what customers pay, and how it reaches them (preffamily.h).

#include "host/books/settingsstore/preffamily.h"
#include "host/ground/base/ids.h"

class CAccnt;
class CCustomStyle;
class CItem;
class CPayMeth;
class CSalesTaxCode;

// clang-format off
#define SALES_PREFERENCES(PREF) \
    PREF(bool, EnhancedPricing) \
    PREF(bool, SalesOrderEnableFlag) \
    PREF(bool, SOPOLink) /* its lines remember the purchase orders that were made for them */ \
    PREF(bool, EstimatesEnabled) \
    PREF(bool, TakePrepayments) /* on sales orders */ \
    PREF(CSalesTaxCode, DefaultTaxableCode) \
    PREF(CSalesTaxCode, DefaultNontaxableCode) \
    PREF(CItem, DefaultSalesTaxItem) \
    PREF(bool, PriceLevelActive, "1") \
    PREF(int32_t, eMailPref, "2") /* mail leaves by 1 the maker's service, 2 a mail program, 3 web mail */ \
    PREF(bool, PlainTextEMailFormat) \
    PREF(CCustomStyle, InvPackingSlipStyle) \
    PREF(CCustomStyle, SOPackingSlipStyle) \
    PREF(CCustomStyle, SOPickListStyle) \
    PREF(bool, EInvoicePaymentCCard) /* how online invoices are paid, unless the customer has his own ways */ \
    PREF(bool, EInvoicePaymentBank) \
    PREF(Util::TString, paymentAccountMigrationStatus) /* how far it is from a single payments account */ \
    PREF(bool, InvoiceProfitabilityEnabled) \
    PREF(bool, TxnVendorFieldEnable) /* sales forms have a column for the vendor */ \
    PREF(int32_t, TaxCollected, "1") /* sales tax is paid 0 yearly, 1 quarterly, 2 monthly */ \
    PREF(int32_t, TaxAppMeth, "1") /* it is owed 0 when the customer pays, 1 when he is invoiced */ \
    PREF(bool, ShowOnlyTaxTotal) \
    PREF(CAccnt, ARdiscountAccnt) /* used last */ \
    PREF(bool, AutoApply) /* a payment is spread over the open invoices as soon as it is typed */ \
    PREF(bool, AutoCalculatePayment) /* its amount follows the invoices that are ticked */ \
    PREF(bool, ShowPaymentToolbar) \
    PREF(int32_t, ReceivePaymentDefaultPaymentMethod) /* record numbers of the last ones used */ \
    PREF(int32_t, WriteoffLastUsedAccount) \
    PREF(int32_t, WriteoffLastUsedClass) \
    PREF(int32_t, PaymentReceiptStyle) \
    PREF(CPayMeth, RefundPaymentMethod) \
    PREF(int16_t, RefundKind) /* of the last one: 0 check, 1 cash, 2 card */ \
    PREF(bool, OnLastSaleTxnAmountsIncludedTax) \
    PREF(bool, TobeEmailedAutoCheck) /* new forms are marked to be e-mailed */ \
    PREF(Util::TString, OutBoxFolder) /* where messages wait; empty: "Out Box" beside the company */ \
    PREF(bool, KXBSUploadNeverAsk) \
    PREF(int32_t, KXBSUploadBehaviorChoice) /* after printing: 0 upload now, 1 later */ \
    PREF(int32_t, StavnetPaymentInfoGlobal) /* invoices are paid online: 0 not, 1 by bank, 3 also by card */ \
    PREF(Util::TString, StavnetEmail) /* account of the payments network */ \
    PREF(bool, IncludeStavnetLinkOnEmailedInvoices) \
    PREF(bool, AutoLogonToServices)
// clang-format on

class SalesPrefs : public PrefFamily {
  public:
    using PrefFamily::PrefFamily;
    SALES_PREFERENCES(DECLARE_PREF)

    int32_t GetEInvoiceCompanyPaymentOption() const;  // 0 none, 1 bank transfer, 2 card, 3 both
    bool IsInvoiceProfitabilityEnabled() const { return GetInvoiceProfitabilityEnabled(); }
    bool IsTxnVendorFieldEnableForTabrixs(TViewType view) const;  // of invoices and sales orders

    // Lines of sales orders are linked to purchase orders when it is both offered and wanted.
    bool IsSOPOLinkFeatureEnabledSorvel() const;
    bool IsSOPOLinkFeatureEnabledPref() const { return GetSOPOLink(); }
    bool IsSOPOLinkFeatureEnabled() const { return GetSOPOLink() && IsSOPOLinkFeatureEnabledSorvel(); }

    // Prepayments, by the name of what shows them (prepaymentprefs.cpp): offered at all, and switched on.
    bool IsPrePaymentFeatureEnabled(const char* name) const;
    bool GetPrePaymentEnabled(const char* name) const;
};
