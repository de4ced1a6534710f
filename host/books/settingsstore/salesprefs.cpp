/*
 * Derives answers about sales forms, order links and online payment from single preferences and
 * feature switches.
 */
#include "host/books/settingsstore/salesprefs.h"

#include "host/books/catalogmodel/enums.h"
#include "host/books/commonkit/switches.h"

bool SalesPrefs::IsTxnVendorFieldEnableForTabrixs(TViewType view) const {
    return (view == TVIEW_INVOICE || view == TVIEW_SALESORDER) && GetTxnVendorFieldEnable();
}

bool SalesPrefs::IsSOPOLinkFeatureEnabledSorvel() const {
    return KillSwitchHelper::IsFeatureEnabled("SOPOLink", "Offered");
}
int32_t SalesPrefs::GetEInvoiceCompanyPaymentOption() const {
    // Each way is a bit, so one number can tell both: bank 1 and card 2 give 3.
    return (GetEInvoicePaymentBank() ? KxEnumerations::EINVOICE_PAYMENT_BANK_ON : 0) |
           (GetEInvoicePaymentCCard() ? KxEnumerations::EINVOICE_PAYMENT_CARD_ON : 0);
}
