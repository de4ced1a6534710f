#pragma once
// An adjustment of the stock. Each line brings its difference of quantity and value to the stock account of
// its item, against the account on line 0. A line that adjusts only the quantity gets its value from the
// save, like a sale or a return; one that adjusts only serial or lot numbers has neither.

#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/kinds.h"

constexpr HRESULT kErrAdjustmentAccount = HRESULT(0x80043110);  // takes no adjustment of the stock
constexpr HRESULT kErrStockNeedsSite = HRESULT(0x80043111);

class CItemUpdateItemTarget : public CItemTarget {
  public:
    using CItemTarget::CItemTarget;

    bool GetIsQntyAndValue() const;  // it keeps its amount
    HRESULT SetIsValueAdjustment(bool isIt);
    // What there is after it, as the user sees it.
    void NoteValued(const BalType& quantity, const BalType& value);
    const BalType& GetQntySnLotDelta() const;
    HRESULT SetQntySnLotDelta(const BalType& change);
};

class CInventoryAdjust : public KindOf<CInventoryAdjust, CTransaction, TVIEW_ITEMADJ> {
  public:
    explicit CInventoryAdjust(TEditTag* edit) : KindOf(edit) {}

    CItemUpdateItemTarget* GetLine(int32_t row) const {
        return static_cast<CItemUpdateItemTarget*>(GetItemTarget(row));
    }
    bool GetIsValueAdjustment() const;  // by its lines
    bool TakesAutoNumber() const override { return true; }

  protected:
    bool HasItemTable() const override { return true; }
    bool OnlyMovesItems() const override { return true; }
    bool AlwaysFollowsLines() const override { return true; }
    bool NumbersByKind() const override { return true; }
    HRESULT ValidateItem(const CItem& item) const override;
    HRESULT Validate() const override;
    CTarget* NewTarget(TargType* line, LineGroup group) override;

  private:
    bool MayStandAgainst(const CItemUpdateItemTarget& line) const;
};
