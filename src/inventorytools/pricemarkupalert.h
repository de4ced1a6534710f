#pragma once
// The questions whether the cost and price of an item, or of several, are to follow a purchase. The items
// themselves are the caller's to change.

#include <span>

#include "host/books/catalogmodel/markup.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/smallwindow.h"

class CItemTarget;
class CurrencyFormat;

// The three answers. The price is only asked about once the cost is to change, and "never" takes back both.
class CostChangeQuestion : public SmallWindow<CostChangeQuestion> {
  public:
    virtual ~CostChangeQuestion() = default;

    bool GetNeverUpdateCost() const { return m_neverUpdatesCost; }
    bool IsCostUpdate() const { return m_updatesCost; }
    bool IsPriceUpdate() const { return m_updatesPrice; }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object);

  protected:
    struct Look {
        int16_t layout, never;
        std::span<const int16_t> priceSection;
    };
    int32_t Ask(const Look& look, bool proposesCost);  // kObjOk or kObjCancel
    virtual void FillMarkupAlertForm(FormWinTag* window) = 0;

  private:
    Look m_look{};
    int32_t m_updatesCost = 0, m_updatesPrice = 0;
    uint8_t m_neverUpdatesCost = 0;
};

// "Item's Cost Changed". The caller gives the calculator the new cost and the present price; after OK it
// holds the new cost and the price that keeps the markup.
class PriceMarkupAlert : public PriceMarkupHelper, public CostChangeQuestion {
  public:
    void SetTarget(CItemTarget* line) { m_line = line; }
    int32_t DoModal();
    // Of the calculator's type. Without a cost and a price `markup` keeps its figure.
    BalType CalculateItemMarkup(const BalType& cost, const BalType& price, BalType& markup) const;

  private:
    void FillMarkupAlertForm(FormWinTag* window) override;
    Util::TString FormatMarkupValue(const BalType& markup) const;
    Util::TString FormatPrice(const BalType& price) const;

    CItemTarget* m_line = nullptr;
};

// "Items' Cost Changed", after landed cost.
class BulkPriceMarkupAlert : public CostChangeQuestion {
  public:
    void SetTotalItems(int32_t count) { m_totalItems = count; }
    int32_t DoModal();

  private:
    void FillMarkupAlertForm(FormWinTag* window) override;

    int32_t m_totalItems = 0;
};
