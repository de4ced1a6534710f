#pragma once
// "Item's Cost Changed": asks whether an item's cost and price are to follow a purchase.
// TODO: its window is not built yet. Nobody is asked, and both stay as they are.

#include "host/books/catalogmodel/markup.h"
#include "host/ground/base/tstring.h"
#include "host/screen/screenengine/codes.h"

class CItemTarget;

class PriceMarkupAlert : public MarkupHelper::MarkupCalc {
  public:
    void SetItemName(const Util::TString&) {}
    void SetMarkupAction(int32_t) {}
    void SetTarget(CItemTarget*) {}
    int32_t DoModal() { return kObjCancel; }

    bool GetNeverUpdateCost() const { return false; }
    bool IsCostUpdate() const { return false; }
    bool IsPriceUpdate() const { return false; }
};
