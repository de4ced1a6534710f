/*
 * Completes a purchase record that was filled in elsewhere and opens it in the window of its kind.
 */
#include "src/payables/presetpurchase.h"

#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "src/edit/edittrans.h"
#include "src/edit/sourceaccount.h"
#include "src/edit/tedit.h"
#include "src/paybills/discounts.h"

HWND EditPresetPurchase(TEditTag* edit) {
    MasterType& master = *edit->t->GetMaster();
    TargType& source = *edit->t->GetTarget(0);
    const bool isBill = edit->view == TVIEW_BILL;
    const bool billsReceipt = isBill && edit->savedView == TVIEW_ITEMRECEIPT;
    // A bill made from an item receipt gets a new date even if it has one, unless the preference
    // keeps the receipt's.
    if (master.GetDate().IsZero() || (billsReceipt && !PurchasePrefs().GetItemReceiptDateOnBill()))
        master.SetDate(KXGetNewTransDate());
    if (source.GetAccnt().IsNotValid()) {
        CAccnt account;
        GetNewSourceAccnt(account, edit->view);
        // Nothing has been opened yet, so giving up here leaves no window behind.
        if (account.IsNotValid()) return nullptr;
        source.SetAccnt(account);
    }
    if (isBill) CalcBillTxDates(edit, kTxDueDate);
    if (edit->view == TVIEW_BILLREFUND) source.SetDueDate({});
    // Only a bill with a transaction passes its record number; everything else opens as number 0.
    return EditTrans(isBill && edit->transaction ? edit->transaction->GetRecNum() : 0, 0, edit->view, edit);
}
