#pragma once
// Orders come, and are invoiced, in parts; so do goods that a customer brings back of an invoice. Parts at a
// rounded price don't come to the whole: whoever takes the last one takes what the others have left of it.

#include "host/documents/postingmodel/lineprice.h"

class TransTag;

bool IsPartOfOrder(const TargType& line);
// Of the ordered line. Without money: the line is no part of one, or costs something else.
LinePrice PriceOfOrder(const TargType& line);

// A line takes one lot, and goods from one site, so a part may need several. One more with the item of an
// ordered line, at its price, is of that order, too, as long as something of it is open: answers the part
// that stands there already. Null: it is an extra.
const TargType* FindPartToJoin(const TargType& line, const TransTag& document);
void JoinParts(TransTag& document);

// Empty for another than the last part, when some price was changed, and when the others have used up all of
// it, as many parts of cheap goods do. The line stands in the document, or is about to.
BalType RestOfAmount(const TargType& line, const TransTag& document);
// Of a percentage that comes to `share` of the amount above it, `base`.
BalType RestOfPercentage(const TargType& line, const TransTag& document, const BalType& base,
                         const BalType& share);

// The given one, or where no number of boxes is as many as are left of broken ones, that of a single piece.
CUnit UnitToCount(const CUnit& unit, const BalType& quantity);
void CountWhatIsLeft(TargType& line, const BalType& left);  // its unit and price
