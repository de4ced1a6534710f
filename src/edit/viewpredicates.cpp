/*
 * Answers yes-or-no questions about a transaction kind from lists of built-in kinds and, for most
 * questions, from the object registered for the kind. In most predicates a listed kind is a yes
 * and the object can only add further ones; for purchases and print numbering a registered object
 * answers alone and the list is skipped. Nothing is stored here, so an answer can change when a
 * kind is registered or freed.
 */
#include "src/edit/viewpredicates.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/transview.h"
#include "src/edit/viewtable.h"

namespace {

bool IsOneOf(TViewType view, std::initializer_list<TViewType> views) {
    return std::find(views.begin(), views.end(), view) != views.end();
}

// False when no object is registered, so callers can join it to a list with ||: it can turn a no
// into a yes, but not the reverse.
bool RegisteredSays(TViewType view, bool (TransView::*question)()) {
    TransView* registered = GetPTransView(int16_t(view));
    return registered && (registered->*question)();
}

}  // namespace

bool TEditViewIsCheck(TViewType view) {
    return IsOneOf(view, {TVIEW_CHECK, TVIEW_BILLCHECK, TVIEW_SALESTAXPMT, TVIEW_PAYCHECK, TVIEW_LIABCHECK,
                          TVIEW_BEGINBALCHECK});
}

bool TEditViewIsSale(TViewType view) {
    return IsOneOf(view, {TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_CREDMEMO, TVIEW_SALESORDER}) ||
           RegisteredSays(view, &TransView::IsSale);
}

bool TEditViewIsInvoiceLike(TViewType view) {
    return IsOneOf(view, {TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_CREDMEMO}) ||
           RegisteredSays(view, &TransView::IsInvoiceLike);
}

bool TEditViewUsesStyle(TViewType view) {
    return view == TVIEW_PURCHORD || TEditViewIsInvoiceLike(view);
}

bool TEditViewPropDoc2SalesTax(TViewType view) {
    return IsOneOf(view, {TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_CREDMEMO}) ||
           RegisteredSays(view, &TransView::PropagatesDocToSalesTax);
}

bool TEditViewIsPurchase(TViewType view) {
    // Here the object has the last word: if one is registered for TVIEW_BILL and says no, the list
    // below is not read.
    if (TransView* registered = GetPTransView(int16_t(view))) return registered->IsPurchase();
    return IsOneOf(view, {TVIEW_CCARD, TVIEW_CHECK, TVIEW_BILL, TVIEW_AP_CCREFUND, TVIEW_BILLREFUND,
                          TVIEW_ITEMRECEIPT, TVIEW_PAYCHECK, TVIEW_LIABCHECK});
}

bool TEditIsBillLike(TViewType view) {
    return view == TVIEW_BILL || RegisteredSays(view, &TransView::IsBillLike);
}

bool TEditHasPrintDoc(int16_t view) {
    if (TransView* registered = GetPTransView(view)) return registered->HasPrintDoc();
    return IsOneOf(TViewType(view), {TVIEW_CHECK, TVIEW_BILLCHECK, TVIEW_SALESTAXPMT});
}

bool TEditViewCouldBeOnlineBanking(TViewType view) {
    return IsOneOf(view, {TVIEW_CHECK, TVIEW_BILLCHECK, TVIEW_TRANSFER});
}

bool TEditViewHasSalesTaxCharges(TViewType view) {
    if (IsOneOf(view, {TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_CREDMEMO, TVIEW_SALESORDER})) return true;
    // The list is checked first, so the switch is asked just for these kinds. With it off and no
    // object registered, TVIEW_BILL gives false while TVIEW_INVOICE is still true.
    bool isTaxedPurchase = IsOneOf(view, {TVIEW_CCARD, TVIEW_CHECK, TVIEW_BILL, TVIEW_AP_CCREFUND,
                                          TVIEW_BILLREFUND, TVIEW_PURCHORD, TVIEW_ITEMRECEIPT}) &&
                           ACECachedValues::AllowTaxOnPurchases();
    return isTaxedPurchase || RegisteredSays(view, &TransView::HasSalesTaxCharges);
}

bool TEditIsValidAccntView(const CAccnt& account, TViewType view) {
    using namespace KxEnumerations;
    switch (view) {
        case TVIEW_CCARD:
        case TVIEW_AP_CCREFUND:
            return account.GetType() == kAccntCreditCard;
        case TVIEW_DEPOSIT:
            // The type group alone is not enough: receivable accounts and the undeposited-funds
            // account are taken out again. The latter is the one that TVIEW_CASHSALE requires.
            return DoAccntTypesMatch(account.GetType(), kAccntsDepositTo) &&
                   account.GetType() != kAccntReceivable && !account.IsSpecial(kSpecialUndepositedFunds);
        case TVIEW_CHECK:
            return account.GetType() == kAccntBank;
        case TVIEW_INVOICE:
        case TVIEW_CREDMEMO:
            return account.GetType() == kAccntReceivable;
        case TVIEW_CASHSALE:
            return account.IsSpecial(kSpecialUndepositedFunds);
        case TVIEW_BILL:
        case TVIEW_BILLREFUND:
        case TVIEW_ITEMRECEIPT:
            return account.GetType() == kAccntPayable;
        case TVIEW_PURCHORD:
            return account.IsSpecial(kSpecialPurchaseOrders);
        default:
            // Kinds without a case, such as TVIEW_TRANSFER, accept no account until an object is
            // registered. A case label added after this declaration would not compile unless the
            // declaration gets braces.
            TransView* registered = GetPTransView(int16_t(view));
            return registered && registered->IsAccountAllowed(account);
    }
}
