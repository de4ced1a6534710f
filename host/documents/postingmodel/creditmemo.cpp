/*
 * Handles a customer's credit: what it may contain, the invoice it was made from, and the invoices
 * it is applied to. InitLists fills m_invoices for the current customer and account; the totals
 * are read from there, and RelinkAppliedCredits stores the links.
 */
#include "host/documents/postingmodel/creditmemo.h"

#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/codes.h"

namespace {

const TransactionKind kCreditMemo = TransactionKind::Of<CCreditMemo>({TVIEW_CREDMEMO});

}  // namespace

// One that shows what is left of a payment stands on the system's account. Posted, that would count twice.
HRESULT CCreditMemo::Validate() const {
    // Lines count from 1, and a null ends them. A pending memo may hold such a line, as it isn't
    // posted.
    for (int32_t n = 1; const TargType* line = Trans().GetTarget(n); ++n) {
        const CAccnt& account = line->GetAccnt();
        if (!GetPending() && account.IsValid() && account.IsSpecial(KxEnumerations::kSpecialSystem))
            return kErrCreditOfPayment;
    }
    return KindOf::Validate();
}

void CCreditMemo::SetCreditedInvoice(const CTransaction& invoice) {
    GetMaster()->SetCreditedInvoice(invoice.GetRecNum());
    // Kept without its sign, for HasInvoiceChanged to compare with later.
    m_soldThen = BalAbs(invoice.GetAmount());
}

bool CCreditMemo::HasInvoiceChanged() const {
    const uint32_t invoice = GetMaster()->GetCreditedInvoice();
    if (GetRecNum() || !invoice) return false;
    const TargType now(invoice, kFeatureLookOnly);
    // An invoice that went to another customer or is no longer posted counts as nothing sold.
    const BalType sold = now.GetName() == GetName() && now.GetIsPosted() ? BalAbs(now.GetForeignAmount())
                                                                         : BalType_ZERO_DOLLAR;
    // Matters only if the invoice shrank below this credit: from 100 to 60, a credit of 80 is too
    // much, while one of 50 still fits.
    return sold < m_soldThen && sold < BalAbs(GetAmount());
}

void CCreditMemo::InitLists() {
    m_invoices.Fill(
        {.customer = GetName(), .account = GetAccount(), .payer = GetRecNum(), .showsItsLinks = false});
}

uint32_t CCreditMemo::GetOwnCharge() const {
    return GetMaster()->GetCreditedInvoice();
}

HRESULT CCreditMemo::RelinkAppliedCredits() {
    return m_invoices.StorePaymentsOf(GetSourceTargRecNum(), kLinkCreditMemo) ? kOk : kErrLinkRefused;
}

BalType CCreditMemo::GetUnappliedPayment() const {
    return m_invoices.GetUnapplied();
}
BalType CCreditMemo::GetTotalOriginalAmounts() const {
    return m_invoices.GetTotals().original;
}
BalType CCreditMemo::GetCustomerBalance() const {
    return m_invoices.GetTotals().due;
}
BalType CCreditMemo::GetAppliedPayment() const {
    return m_invoices.GetTotals().payment;
}

// All four come from m_invoices, so a change in one row can alter each of them.
void CCreditMemo::RowsHaveChanged(bool) {
    for (const char* getter :
         {"GetUnappliedPayment", "GetTotalOriginalAmounts", "GetCustomerBalance", "GetAppliedPayment"})
        Tell(getter);
}
