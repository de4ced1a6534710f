/*
 * Builds a form around a freshly created transaction and hands both to the window engine, with a
 * layout from the tests' own resources. Open does this in one step of the script thread, in the
 * order prompt, transaction, form, window, since each is passed to a later one. The form class is
 * a template parameter, so the same bare window can be laid over a derived form.
 */
#pragma once
// A window without fields of its own, for what a form does whatever it shows. Its transaction is filled by
// the test.

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/name.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "src/framework/transactionform.h"
#include "tests/support/billtest.h"
#include "tests/support/places.h"

template <class Base = CTransactionForm>
struct BareForm : Base {
    static constexpr int16_t kLayout = 5599, kStrip = 1730;

    using Base::Base;
    int16_t GetRibbonWPFContainerID() override { return kStrip; }

    // 0: a new transaction.
    static BareForm* Open(TViewType view, uint32_t recNum = 0) {
        // Static, so the module is made at the first Open and shared by later ones of the same
        // form class.
        static const HINSTANCE module = NewModule("bare form", SourcePath("tests/framework/res"));
        BareForm* form = nullptr;
        ScriptThread::Step([&] {
            auto* confirm = new TXNConfirmUI;
            CTransaction* transaction = nullptr;
            EXPECT_EQ(CTransaction::Create(recNum, confirm, &transaction, kFeatureOrdinary, view), kOk);
            form = new BareForm(transaction);
            FormWinTag* window = FormWinCreateWithTxnView(module, kLayout, &CTransactionForm::FormProc,
                                                          nullptr, recNum, view, nullptr, form, {});
            // The prompt had to exist before the transaction, and so before there was a window; it
            // learns of its window last.
            confirm->SetFormWin(window);
        });
        return form;
    }
};
