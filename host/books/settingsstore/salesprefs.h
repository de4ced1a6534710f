#pragma once
// Preferences about sales, what customers pay, and how it reaches them (preffamily.h).

#include "host/books/settingsstore/preffamily.h"

class CAccnt;
class CPayMeth;

// clang-format off
#define SALES_PREFERENCES(PREF) \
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
};
