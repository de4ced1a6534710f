#pragma once
// The dialog in which credits and a discount are applied to an invoice. It belongs to the window that
// receives payments and is not built yet: the user hears that, and nothing is chosen.

#include "host/postingmodel/arcredits.h"
#include "host/screenengine/messages.h"

class CInvoice;

class ARDiscountCreditsInfoFromInvoice {
  public:
    explicit ARDiscountCreditsInfoFromInvoice(CInvoice* invoice) : m_invoice(invoice) {}
    CInvoice* GetInvoice() const { return m_invoice; }

  private:
    CInvoice* m_invoice;
};

// True: the list holds what the user has chosen.
inline bool ReceivePaymentsDiscountCredits(HWND, const ARDiscountCreditsInfoFromInvoice&, ARCreditsList&) {
    constexpr int32_t kNoCreditsDialog = 9025;
    KXInfoMsgO(0, KX_HERE, kNoCreditsDialog);
    return false;
}
