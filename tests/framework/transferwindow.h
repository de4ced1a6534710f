#pragma once
// The smallest window that the base of the transaction windows can carry: a transfer with five fields, and
// the commands that the base offers.

#include "host/books/postingkernel/mastertype.h"
#include "host/documents/postingmodel/transfer.h"
#include "host/ground/base/window.h"
#include "host/program/apphost/application.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/user.h"
#include "host/screen/screenengine/view.h"
#include "src/framework/formcommands.h"
#include "src/framework/transactionform.h"
#include "tests/support/places.h"
#include "tests/support/plaintransfer.h"
#include "tests/support/putaway.h"

inline HINSTANCE FrameworkTestModule() {
    static const HINSTANCE module = NewModule("framework tests", SourcePath("tests/framework/res"));
    return module;
}

class TransferWindow : public CTransactionForm {
  public:
    // With a record: a new transaction that begins with its content.
    static TransferWindow* Open(uint32_t recNum, TEditTag* content = nullptr) {
        auto* confirm = new TXNConfirmUI;
        CTransfer* transfer = nullptr;
        EXPECT_EQ(content ? CTransfer::Create(content, confirm, &transfer)
                          : CTransfer::Create(recNum, confirm, &transfer),
                  kOk);
        auto* form = new TransferWindow(transfer);
        FormWinTag* window = FormWinCreateWithTxnView(FrameworkTestModule(), 100, &CTransactionForm::FormProc,
                                                      nullptr, recNum, TVIEW_TRANSFER, nullptr, form,
                                                      {{1, kFieldDate, transfer->DateBinder()},
                                                       {2, kFieldElementAdd, transfer->FromAccountBinder()},
                                                       {3, kFieldElementAdd, transfer->ToAccountBinder()},
                                                       {4, kFieldAmount, transfer->TransferAmountBinder()},
                                                       {5, kFieldLongText, transfer->MemoBinder()}});
        confirm->SetFormWin(window);
        return form;
    }

    void OnSetCommandContext(KXCommandMap* commands) override {
        HINSTANCE module = FrameworkTestModule();
        commands->Add(new CTransactionFormNextCommand(module, "next"));
        commands->Add(new CTransactionFormPrevCommand(module, "prev"));
        commands->Add(new CTransactionFormNewCommand(module, "new"));
        commands->Add(new CTransactionFormSaveCommand(module, "save"));
        commands->Add(new CTransactionFormSaveAndStayCommand(module, "save_and_stay"));
        commands->Add(new CTransactionFormOKCommand(module, "ok"));
        commands->Add(new CTransactionFormClearCommand(module, "clear"));
        commands->Add(new CTransactionFormCancelCommand(module, "cancel"));
        commands->Add(new CTransactionFormMemorizeCommand(module, "memorize"));
        CTransactionForm::OnSetCommandContext(commands);
    }
    CTransfer* GetTransfer() const { return static_cast<CTransfer*>(GetTransaction()); }

  private:
    using CTransactionForm::CTransactionForm;
};

struct FormTest : BooksTest {
    User user;

    void SetUp() override {
        StartApplication();
        BooksTest::SetUp();
    }
    // What a test left unsaved in a window is dropped.
    void TearDown() override {
        PutAllAway();
        ScriptThread::Step([] { EXPECT_TRUE(EndApplication()); });
    }

    uint32_t Store(const char* amount) {
        TransTag trans;
        Fill(trans, checking, savings, amount);
        EXPECT_NE(trans.Record(nullptr), 0);
        return trans.GetMaster()->GetRecNum();
    }
    static TransferWindow* Open(uint32_t recNum, TEditTag* content = nullptr) {
        return ScriptThread::StepFor([&] { return TransferWindow::Open(recNum, content); });
    }
    static void Run(const char* command) {
        ScriptThread::Step([command] { ExecuteCommandInCurrentContext(command); });
    }
    void TypeTransfer(const char* amount) {
        user.Type("From", "Checking");
        user.Type("To", "Savings");
        user.Type("Amount", amount);
    }
    static size_t OpenWindows() { return OpenFormWindows().size(); }
};
