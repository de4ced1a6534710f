#include "src/edit/viewpredicates.h"

#include <algorithm>

#include "host/books/postingkernel/transview.h"
#include "src/edit/viewtable.h"

namespace {

bool IsOneOf(TViewType view, std::initializer_list<TViewType> views) {
    return std::find(views.begin(), views.end(), view) != views.end();
}

bool RegisteredSays(TViewType view, bool (TransView::*question)()) {
    TransView* registered = GetPTransView(int16_t(view));
    return registered && (registered->*question)();
}

}  // namespace

bool TEditViewIsSale(TViewType view) {
    return IsOneOf(view, {TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_CREDMEMO, TVIEW_SALESORDER}) ||
           RegisteredSays(view, &TransView::IsSale);
}

bool TEditViewIsPurchase(TViewType view) {
    if (TransView* registered = GetPTransView(int16_t(view))) return registered->IsPurchase();
    return IsOneOf(view, {TVIEW_CCARD, TVIEW_CHECK, TVIEW_BILL, TVIEW_AP_CCREFUND, TVIEW_BILLREFUND,
                          TVIEW_ITEMRECEIPT, TVIEW_PAYCHECK, TVIEW_LIABCHECK});
}
