#pragma once
// Preview Liability Payment: the window that leads through the payments of a sequence, one liability check at
// a time. Each is saved as a check, sent as an e-payment or skipped; at the end the user sees what was paid.

#include "host/ground/base/editrecord.h"
#include "host/services/wageengine/paymentsummary.h"
#include "src/payables/checkstack.h"

class LiabilityPaymentSequence;
class TransactionFormDataSource;

class PreviewLiabilityStack : public CCheckStack {
  public:
    static constexpr int16_t kLayout = 930;
    // Takes the record over, and keeps the sequence alive.
    static HWND Create(TEditTag* edit, uint32_t recNum, TViewType view, TransactionFormDataSource* sequence);
    PreviewLiabilityStack(TEditTag* edit, uint32_t recNum, TViewType view,
                          LiabilityPaymentSequence& sequence);

    LiabilityPaymentSequence& GetSequence() const { return *m_sequence; }
    void AddToSummary(uint32_t recNum);  // as the present payment

    bool OnGetData() override;
    void OnRestart(int16_t button) override;
    FormCloseActionType OnClose() override { return kCloseDestroy; }  // never only hidden: it holds a lock
    void OnDestroy() override;

    // It has its own buttons, and none of what leads to other transactions.
    void OnSetMenuState(SetMenuStateTag*) override {}
    MenuInfo* OnGetContextMenu(int16_t) override { return nullptr; }
    void OnSetCommandContext(KXCommandMap*) override {}
    bool OnFillNavBar(CKXNavBar*) override { return false; }
    void OnSaveDesktop(HWND) override {}

  private:
    void ShowStrip() override {}
    bool TitleNamesAccount() const override { return false; }

    const std::shared_ptr<LiabilityPaymentSequence> m_sequence;
    std::vector<LiabilityPaymentSummaryData> m_summary;
};
