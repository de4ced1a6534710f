#pragma once
// What the columns of a printed form say of a line, and how wide they are.

#include <QString>

#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/recordelements/edlistelement.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/templatedesigns/linecolumns.h"

class CItemTarget;

struct PrintedLine {
    const CItemTarget& line;
    bool isStoredNegative;  // quantities and amounts of a sale
    const CurrencyFormat* money;
    QString group;                         // that it belongs to, in the words of its heading
    BalType markup = BalType_ZERO_DOLLAR;  // its share of what was added to costs (printedmarkup.h)
    BalType quantity = line.GetUOMQuantity();
    Util::TString unit = line.GetUnitString();

    bool IsHeading() const;  // of a group
    bool IsSum() const;      // a subtotal or the end of a group
    BalType Shown(const BalType& value) const { return isStoredNegative ? BalNegate(value) : value; }
    bool EndsGroup() const;
    bool IsMarkup() const;  // on the costs above it
    BalType Worth() const { return IsZero(markup) ? line.GetAmount() : line.GetAmount() + markup; }
    bool IsAboutMoney() const;  // nothing that one packs
    QString ItemName() const;
    QString Description() const;
    QString Quantity() const;
    QString Price() const;
    QString Amount() const;
};

struct PrintedColumn : LineColumn {
    QString (*text)(const PrintedLine& line) = nullptr;
    int width = 0;  // in points; 0 takes the room that is left
    bool isFigure = false, isPrice = false, isDate = false;
};
const PrintedColumn* FindPrintedColumn(int16_t id);  // null: it is for the window alone

inline QString FormText(const char* text) {
    return QString::fromUtf8(text).trimmed();
}
inline QString FormText(DateType32 date) {
    return QString::fromUtf8(DateToString(date).c_str());
}
inline QString FormText(const CAbstractEdListElement& element) {
    return element.IsValid() ? FormText(element.GetName()) : QString();
}
