#include "host/postingmodel/transactionview.h"

#include "host/baseruntime/text.h"
#include "host/hostresources/hosttexts.h"

constexpr int16_t kKindNames = 4300;

void CTransactionView::GetViewName(char* out, int32_t size) const {
    Util::CopyText(out, size_t(size), HostText(kKindNames, m_view));
}

// The window of a card refund cannot show a new one: it is made from a payment or a credit.
bool CTransactionView::OffersSaveAndNew() const {
    return m_view != TVIEW_AR_CCREFUND;
}
