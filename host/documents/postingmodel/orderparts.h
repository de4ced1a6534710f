#pragma once
// Orders come, and are invoiced, in parts; so do goods that a customer brings back of an invoice. Parts at a
// rounded price don't come to the whole: whoever takes the last one takes what the others have left of it.

#include <utility>
#include <vector>

#include "host/documents/postingmodel/formeritems.h"
#include "host/documents/postingmodel/lineprice.h"

class CName;
class TransTag;

bool IsPartOfOrder(const TargType& line);
// Of the ordered line. Without money: the line is no part of one, or costs something else.
LinePrice PriceOfOrder(const TargType& line);

// A line takes one lot, and goods from one site, so a part may need several. One more with the item of an
// ordered line, at its price, is of that order, too, as long as something of it is open: answers the part
// that stands there already. Null: it is an extra.
const TargType* FindPartToJoin(const TargType& line, const TransTag& document);

// What the save makes of it: lines leave the orders of other customers, and parts join theirs. As long as it
// isn't stored, somebody may still put right what the save has asked about, so this takes it back.
class OrdersOfSave {
  public:
    OrdersOfSave(const CName& customer, TransTag& document);
    ~OrdersOfSave();
    void Keep() { m_before.clear(); }

  private:
    void Leave(const CName& customer, TransTag& document);
    void Join(TransTag& document);

    std::vector<std::pair<TargType*, LineLink>> m_before;
};

// Empty for another than the last part, when some price was changed, and when the others have used up all of
// it, as many parts of cheap goods do. The line stands in the document, or is about to.
BalType RestOfAmount(const TargType& line, const TransTag& document);
// Of a percentage that comes to `share` of the amount above it, `base`.
BalType RestOfPercentage(const TargType& line, const TransTag& document, const BalType& base,
                         const BalType& share);

// The given one, or where no number of boxes is as many as are left of broken ones, that of a single piece.
CUnit UnitToCount(const CUnit& unit, const BalType& quantity);
void CountWhatIsLeft(TargType& line, const BalType& left);  // its unit and price
