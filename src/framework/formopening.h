#pragma once
// The two ends of opening a transaction's window: its transaction is made, and its form is handed over.
//
//   CDeposit* deposit = TransactionForWindow<CDeposit>(edit, recNum);
//   auto form = std::make_unique<CDepositForm>(deposit);
//   FormWinTag* window = FormWinCreateWithTxnView(…, form.get(), …);
//   return HandToWindow(std::move(form), window);

#include <memory>

#include "host/documents/postingmodel/transaction.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/edit/tedit.h"
#include "src/framework/transactionform.h"

// On the edit record, else the stored transaction, else a new one; it asks the user what it has to ask. Null:
// there is none, and the record is gone.
template <class Kind>
Kind* TransactionForWindow(TEditTag* edit, uint32_t recNum) {
    auto confirm = std::make_unique<TXNConfirmUI>();
    Kind* made = nullptr;
    if (FAILED(edit ? Kind::Create(edit, confirm.get(), &made)
                    : Kind::Create(recNum, confirm.get(), &made))) {
        FreeTEdit(edit);
        return nullptr;
    }
    confirm.release();  // the transaction's from now on
    return made;
}

// The form is the window's from now on, and questions stand before that window. Without one the form ends.
inline HWND HandToWindow(std::unique_ptr<CTransactionForm> form, FormWinTag* window) {
    if (!window) return nullptr;
    form.release()->GetTransaction()->GetConfirm()->SetFormWin(window);
    return FormWinGetWindow(window);
}
