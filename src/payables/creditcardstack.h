#pragma once
// The window of what is bought with a credit card, what comes back to it, and the bills that it has paid.

#include "host/ground/base/editrecord.h"
#include "src/payables/purchasestack.h"

class CCreditCardStack : public CPurchaseStack {
  public:
    static HWND Create(TEditTag* edit, uint32_t recNum, TViewType view);  // takes the record over
    static HRESULT InitializeModule();
    CCreditCardStack(TEditTag* edit, uint32_t recNum, TViewType view);

    bool OnGetData() override;
    FormSaveReturnType OnSave(int16_t button) override;
    void OnRestarted() override;
    void OnSetCommandContext(KXCommandMap* commands) override;
    void Getpreferenceforforms(char* text) override;

    void TellOfVendorsCredit();  // of the payee of a new one

  protected:
    TViewBitset GetSteppedViews() const override;
};
