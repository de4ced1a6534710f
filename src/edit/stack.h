#pragma once
// A window that shows one of several related kinds of transactions as tabs: bill, vendor credit and item
// receipt. Each tab is a sub-form (transactionsubform.h) with a transaction of its own, made when it is first
// shown; the stack speaks for the one that is shown, and does nothing while there is none.
//
//   stack = new CBillStack(…);
//   FormWinCreateWithTxnView(GetTabrixInstance(), 910, &CTransactionForm::FormProc, nullptr, recNum, view,
//                            nullptr, stack, {{kTabs, FieldEntry::SubTabs(&CStack::SubTabProc)}});

#include <memory>
#include <vector>

#include "src/framework/transactionform.h"

class CTransactionSubForm;

class CStack : public CTransactionForm {
  public:
    CStack();
    ~CStack() override;
    static int64_t SubTabProc(SubTabTag* tabs, SubTabMsgType message, int16_t tab, int64_t v1, int64_t v2);

    // --- For the families: which tab shows what ---
    // The edit record of the tab that shows the kind; null while that tab was not made yet.
    virtual TEditTag* GetTEditHandleForView(FormWinTag* window, TViewType) { return GetTEditHandle(window); }
    virtual int16_t GetTabIDForView(TViewType) { return 0; }
    virtual bool OnGetSubFormProc(SubTabTag* tabs, int16_t tab, SubFormProc* procedure);
    virtual int32_t OnGetStartTab(SubTabTag*) { return 0; }  // 0: the layout's first
    // Makes the form of a tab: SetSubTab, AddTransactionSubForm, SubFormSetRefCon. True: nothing made.
    virtual bool OnInitSubForm(SubTabTag*, int16_t /*tab*/, SubFormTag*) { return false; }
    virtual void ActivateTab(TViewType) {}     // any view: the tab that is shown may stay
    virtual void SetTEditHandle(TEditTag*) {}  // for the next tab that is made; takes the record over
    virtual void SetView(TViewType) {}         // the tab to show next

    void AddTransactionSubForm(CTransactionSubForm* subForm);  // takes it over
    SubTabTag* GetSubTab() const { return m_tabs; }
    void SetSubTab(SubTabTag* tabs) { m_tabs = tabs; }
    CTransactionSubForm* GetTransactionSubForm() const;  // that is shown; null: none
    CTransaction* GetTransaction() const override;

    // --- Its window ---
    bool OnCreate(FormWinTag* window, int64_t data) override;
    bool OnGetData() override;
    FormSaveReturnType OnSave(int16_t button) override;
    void OnRestart(int16_t button) override;
    FormCloseActionType OnClose() override;
    void OnResize(uint16_t width, uint16_t height) override;
    int64_t OnGetFTURect(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                         int64_t d1, int64_t d2) override;
    void SetWindowTitle() override;

    // --- Answered by the tab that is shown ---
    bool OnLock() override;
    void OnUnlock() override;
    bool OnPreLockValidate() override;
    bool OnPostLockValidate() override;
    bool OnIsFormDirty() override;
    bool OnIsEditable(uint8_t* unused) override;
    int32_t OnSaveBeforeAttaching() override;
    FormQueryCloseActionType OnQueryClose(int16_t button, bool force) override;
    void OnRestarted() override;
    void OnSetInitValues(SetInitValueStateType state) override;
    int16_t OnGetFirstObj() override;
    bool OnGetHapID(Util::TString* topic) override;
    void OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) override;
    void OnNotifyTransChanged(const CNotifyDataTransChanged* data) override;
    void OnNotifyPrefsChanged(const CNotifyDataPrefsChanged* data) override;
    void OnNotifyNewDay(const CNotifyNewDay* data) override;
    void OnNotifyItemAccountChanged(const CNotifyDataItemAccntChanged* data) override;
    void OnNotifyAccountBalanceChanged(const CNotifyDataAccntBalChanged* data) override;
    void OnNotifyAccountColorChanged(const CNotifyDataAccntColorChanged* data) override;
    void OnNotifyItemHistoryChanged(const CNotifyDataItemHistTargChanged* data) override;
    void OnNotifyPasswordLevelChanged(const CNotifyDataPasswordLevelChange* data) override;

  private:
    SubTabTag* m_tabs = nullptr;
    std::vector<std::unique_ptr<CTransactionSubForm>> m_subForms;
    bool m_wasResized = false;
    int32_t m_designWidth = 0, m_designHeight = 0;  // of the layout, as wide as the side panel leaves it
};
