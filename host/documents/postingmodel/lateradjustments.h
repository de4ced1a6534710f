#pragma once
// An adjustment of a quantity keeps its difference, not what was counted. Whoever enters, changes or deletes
// something of before it therefore changes how much there was after it, and only he knows whether that had
// been counted: he is told once, with the way to set it right.

#include "host/documents/postingmodel/stockshortage.h"

class TransTag;

// Asked before anything is stored. Empty: nothing that it moves was adjusted later. `stored` null: it is new.
Util::TString TellLaterAdjustments(const TransTag* stored, const TransTag& saved);

// So for many that are made of one day in one go: each is added once it is stored, and all are told together.
class LaterAdjustmentsOfMany {
  public:
    void Add(const TransTag& created);
    void Tell() const;  // to the user

  private:
    DateType32 m_day;
    StockQuantities m_quantities;
};
