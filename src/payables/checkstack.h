#pragma once
// Write Checks: the window of checks and of all else that is printed as one, which is bill payments by check,
// sales-tax payments, paychecks and liability checks.

#include "host/ground/base/editrecord.h"
#include "src/payables/purchasestack.h"

class CCheckStack : public CPurchaseStack {
  public:
    static HWND Create(TEditTag* edit, uint32_t recNum, TViewType view);  // takes the record over
    static HRESULT InitializeModule();
    CCheckStack(TEditTag* edit, uint32_t recNum, TViewType view);

    bool OnCreate(FormWinTag* window, int64_t data) override;
    bool OnGetData() override;
    FormSaveReturnType OnSave(int16_t button) override;
    void OnRestart(int16_t button) override;
    void OnRestarted() override;
    bool OnGetHapID(Util::TString* topic) override;

    int32_t OnPrint() override;
    virtual int32_t OnPrintChecks();  // all of the account that wait for it
    virtual int32_t PrintCheck();     // the one that is shown, under its locks

    void OnSetMenuState(SetMenuStateTag* state) override;
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;
    bool OnReloadNavBar() override;
    void Getpreferenceforforms(char* text) override;

  protected:
    using CPurchaseStack::CPurchaseStack;
    TViewBitset GetSteppedViews() const override;

  private:
    void FinishPrintedCheck(bool wasAsStored);

    int16_t m_tabBeforeRestart = 0;
};
