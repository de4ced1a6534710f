#pragma once
// What the windows of sales receipts and credit memos share: their money can go through the card service, and
// once it has, what it was for stays as it is.

#include "host/services/carddesk/onlinepayment.h"
#include "src/sales/salestabrix.h"

class CCardSaleUI : public CSalesTxnUI {
  public:
    CMASParentFormUI* GetOnlinePaymentUI() const { return m_cards.get(); }
    bool IsProcessedOnline() const { return m_cards->GetProcessReceivePmtState() == kProcessedOnline; }

    int16_t GetStyleID() override { return 696; }
    int16_t GetSerialOrLotColumnObjID() override { return 45; }
    int16_t GetShipToComboBoxId() override { return 706; }
    FieldEntry GetOwnField(int16_t objId) override;

    using CSalesTxnUI::OnCreate;
    bool OnCreate() override;
    void OnDestroy() override;
    bool OnGetData() override;
    int32_t OnUndo() override;
    using CSalesTxnUI::UpdateDisplay;
    void UpdateDisplay(bool templateChanged) override;
    void EnableDisableColumns(TevraTableTag* table, int64_t row) override;
    bool OnGetLinkInfo(int16_t objId, LinkMsgTag* link) override;
    void OnSetMenuState(SetMenuStateTag* state) override;

    // --- Commands ---
    bool OnDoMenuCommand(int16_t command) override;
    void OnVoid();
    void OnDelete();
    void OnSwipe() { m_cards->ShowSwipeWindow(GetWindow()); }

  protected:
    static constexpr int16_t kReceiptLink = 5679;
    static constexpr int32_t kKindOfCardPanel = 3;

    CCardSaleUI(CSalesTransaction* sale, int16_t processBox) : CSalesTxnUI(sale), m_processBox(processBox) {}
    void SetOnlinePaymentUI(CMASParentFormUI* cards) { m_cards.reset(cards); }  // takes it over

  private:
    bool GoesThroughProcessor();

    const int16_t m_processBox;
    std::unique_ptr<CMASParentFormUI> m_cards;
};
