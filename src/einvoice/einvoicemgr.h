#pragma once
// Online invoicing: customers get an online copy of their invoices and pay there. TODO: not built, so no
// invoice takes part. Tests switch it on to see what the windows show then.

#include "host/ground/base/tstring.h"
#include "host/services/carddesk/onlinepayment.h"

class CName;
class CTransaction;

class CEInvoiceManager {
  public:
    static inline bool isOn = false;

    static bool IsEInvoicingAccessible(CName* /*customer*/) { return isOn; }
    // The one account of the company that all payments go to. Without it no way of paying is offered.
    static bool IsSinglePaymentAccount() { return CreditCardPayment::UserHasSPA(); }
    static bool IsSubscribedToPayments() {
        return CreditCardPayment::UserHasMAS() || CreditCardPayment::UserHasCheckScanService() ||
               CreditCardPayment::UserHasKeyEnterCheckService();
    }
    static void CheckandShowPAUStatus() {}  // tells how far the account is, and may open its set-up
    static void GetAuthenticationID(Util::TString& id) { id.Empty(); }

    static void ProcessVoidInvoiceRequest(CTransaction* /*invoice*/) {}  // after a voided one was saved
    static void ProcessDeleteInvoiceRequest(CTransaction* /*invoice*/) {}
};
