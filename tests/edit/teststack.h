#pragma once
// A small stack: bills and vendor credits on a tab each, and a third tab for which there is no form. Its tabs
// have a header, a line table and buttons of their own.

#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/program/apphost/application.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/subforms.h"
#include "src/edit/stack.h"
#include "src/edit/transactionsubform.h"
#include "src/framework/transactiontabledata.h"

constexpr int16_t kBillTab = 472, kCreditTab = 473, kTabWithoutForm = 474;

class TXNConfirmUI;

class StackRow : public CTransactionTableData {
  public:
    StackRow() { Take(nullptr); }
    ~StackRow() override {
        DeleteCurrentBinders();
        m_line->Release();
    }
    void AllocateBinders(const CTransaction* transaction, int64_t row) override;
    void DeleteCurrentBinders() override;
    FOBinderVoidStar* cells[3] = {};

  private:
    void Take(CTarget* line);
    CTarget* m_line = nullptr;
};

class StackTab : public CTransactionSubForm {
  public:
    static StackTab* Make(CStack* stack, TEditTag* edit, TViewType view);  // a record of its own without one
    int saved = 0;
    bool mayBeSaved = true;
    uint16_t widthBefore = 0;  // it was last sized

    int64_t OnGetOffsets(SubFormTag* subForm) override;
    void OnResize(uint16_t width, uint16_t height) override {
        widthBefore = GetWidth();
        CTransactionSubForm::OnResize(width, height);
    }
    int64_t OnInitSubForm(FormMgrTag* manager) override;
    void FormSaved() override { ++saved; }
    bool OnPostLockValidate() override { return mayBeSaved && CTransactionSubForm::OnPostLockValidate(); }
    int32_t GetHapID(Util::TString& topic) override { return topic = "HAP_STACK", 1; }

    bool OnTableGetOffsets(TevraTableTag* table, int16_t columns) override;
    void* OnTableAllocStringBuffer(TevraTableTag*) override;
    void OnTableFreeStringBuffer(TevraTableTag*, void* buffer) override;
    int64_t OnTableGetItemCount(TevraTableTag*) override;
    bool OnTableInsertRow(TevraTableTag*, int64_t row, int32_t count) override;
    bool OnTableDeleteRow(TevraTableTag*, int64_t row, int32_t count) override;
    int32_t OnTableGetNumToDel(TevraTableTag*, int64_t) override { return 1; }

  private:
    StackTab(CStack* stack, CTransaction* transaction, TXNConfirmUI* confirm)
        : CTransactionSubForm(stack, transaction), m_confirm(confirm) {}
    TXNConfirmUI* m_confirm;
};

class TestStack : public CStack {
  public:
    static void Serve();        // from now on bills and credits open in it
    static TestStack* Front();  // null: the front window is another one
    static inline bool hasForms = true;

    explicit TestStack(TEditTag* edit) : m_edit(edit) {}
    ~TestStack() override;
    StackTab* GetTab() const { return static_cast<StackTab*>(GetTransactionSubForm()); }

    TEditTag* GetTEditHandleForView(FormWinTag* window, TViewType view) override;
    int16_t GetTabIDForView(TViewType view) override;
    bool OnInitSubForm(SubTabTag* tabs, int16_t tab, SubFormTag* subForm) override;
    void ActivateTab(TViewType view) override;
    void SetTEditHandle(TEditTag* edit) override { m_edit = edit; }
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;

  private:
    TEditTag* m_edit;  // for the tab of its kind
};
