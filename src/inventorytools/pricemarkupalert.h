#pragma once
// "Item's Cost Changed": asks whether an item's cost and price are to follow a purchase. The caller gives the
// calculator the new cost and the present price; after OK it holds the new cost and the price that keeps the
// markup. The item itself is the caller's to change.

#include "host/books/catalogmodel/markup.h"
#include "host/ground/base/tstring.h"
#include "host/screen/screenengine/smallwindow.h"

class CItemTarget;

class PriceMarkupAlert : public MarkupHelper::MarkupCalc, public SmallWindow<PriceMarkupAlert> {
  public:
    void SetItemName(const Util::TString& name) { m_itemName = name; }
    void SetMarkupAction(int32_t action) { m_action = MarkupHelper::MarkupAction::FromNumber(action); }
    void SetTarget(CItemTarget* line) { m_line = line; }
    int32_t DoModal();

    bool GetNeverUpdateCost() const { return m_neverUpdatesCost; }
    bool IsCostUpdate() const { return m_updatesCost; }
    bool IsPriceUpdate() const { return m_updatesPrice; }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object);

  private:
    void ShowFigures(FormWinTag* window);
    void ShowAnswers(FormWinTag* window);

    Util::TString m_itemName;
    MarkupHelper::MarkupAction m_action;
    CItemTarget* m_line = nullptr;
    int32_t m_updatesCost = 0, m_updatesPrice = 0;
    uint8_t m_neverUpdatesCost = 0;
};
