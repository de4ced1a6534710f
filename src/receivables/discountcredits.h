#pragma once
// The window in which a customer's credits are applied to one of his invoices. The discount that it could
// grant as well belongs to received payments, which aren't built yet.

#include "host/documents/postingmodel/arcredits.h"
#include "host/ground/base/system.h"

class CInvoice;

class ARDiscountCreditsInfoFromInvoice {
  public:
    explicit ARDiscountCreditsInfoFromInvoice(CInvoice* invoice) : m_invoice(invoice) {}
    CInvoice* GetInvoice() const { return m_invoice; }

  private:
    CInvoice* m_invoice;
};

// True: the list holds what the user has changed. Nothing is stored.
bool ReceivePaymentsDiscountCredits(HWND window, const ARDiscountCreditsInfoFromInvoice& info,
                                    ARCreditsList& credits);
