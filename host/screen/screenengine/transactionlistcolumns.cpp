// The columns of a list of transactions: what each shows of a line, and how the rows are drawn.

#include <algorithm>
#include <ctime>
#include <numeric>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/customstyle.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/transactionliststate.h"

namespace {

using Line = const TargType&;
using Text = Util::TString;

constexpr int16_t kLeft = 1, kRight = 2, kTextsListColumns = 2097;
constexpr int32_t kInset = 6, kNarrowest = 50, kDateWidth = 90;

// Any field but the two named here, kTxlAmount included, gets the foreign amount.
BalType AmountIn(FOTxDictFieldType field, Line line) {
    if (field == kTxlHomeAmount) return line.GetAmount();
    return field == kTxlAccountAmount ? line.GetAccntAmount() : line.GetForeignAmount();
}

Text TimeOfEntry(Line line) {
    const std::time_t entered = line.GetMaster().GetTimestamp();
    std::tm time{};
    // Room for five characters and the end mark. Without a timestamp, or when the conversion
    // fails, the cell stays empty.
    char text[sizeof "00:00"] = "";
    if (entered && localtime_r(&entered, &time)) std::strftime(text, sizeof text, "%H:%M", &time);
    return text;
}

// The width is a default that FOTxlSetColWidth can replace. Justification does more than place the
// text: Widths doesn't shrink right-justified columns in its last pass.
struct Field {
    FOTxDictFieldType field;
    int32_t width;
    int16_t justification;
    Text (*text)(Line);
    bool isElastic = false;  // takes the room that is left, and gives when there is too little
};
// FieldOf uses what it finds without a test, so each field a list may hold needs an entry here.
// kTxlAmount and kTxlQuantity drop the sign; the tick has no text because FOTxlDraw paints it.
constexpr Field kFields[] = {
    {kTxlTick, 30, kLeft, [](Line) { return Text(); }},
    {kTxlDate, kDateWidth, kLeft, [](Line line) { return DateToString(line.GetDate()); }},
    {kTxlTime, 56, kLeft, &TimeOfEntry},
    {kTxlType, 130, kLeft, [](Line line) { return HostText(kTextsViewNames, line.GetView()); }},
    {kTxlNumber, 90, kLeft, [](Line line) { return line.GetNonEmptyDocument(); }},
    {kTxlDueDate, 90, kLeft, [](Line line) { return DateToString(line.GetDueDate()); }},
    {kTxlDocument, 90, kLeft, [](Line line) { return line.GetNonEmptyDocument(); }},
    {kTxlPayMeth, 120, kLeft, [](Line line) { return Text(line.GetPayMeth().GetName()); }},
    {kTxlName, 180, kLeft, [](Line line) { return line.GetNonEmptyName().GetQualifiedName(); }, true},
    {kTxlAccount, 160, kLeft, [](Line line) { return line.GetAccnt().GetQualifiedName(); }, true},
    {kTxlMemo, 180, kLeft, [](Line line) { return line.GetStrMemo(); }, true},
    {kTxlTemplate, 150, kLeft, [](Line line) { return Text(line.GetMaster().GetCustomStyle().GetName()); }},
    {kTxlAmount, 100, kRight, [](Line line) { return Money2Str(BalAbs(line.GetForeignAmount())); }},
    {kTxlHomeAmount, 100, kRight, [](Line line) { return Money2Str(line.GetAmount()); }},
    {kTxlForeignAmount, 100, kRight, [](Line line) { return Money2Str(line.GetForeignAmount()); }},
    {kTxlCurrency, 70, kLeft, [](Line line) { return Text(line.GetCurrency().GetCode()); }},
    {kTxlItem, 160, kLeft, [](Line line) { return line.GetItem().GetQualifiedName(); }, true},
    {kTxlQuantity, 80, kRight, [](Line line) { return Money2Str(BalAbs(line.GetQuantity())); }},
    {kTxlAccountAmount, 100, kRight, [](Line line) { return Money2Str(line.GetAccntAmount()); }},
};
const Field& FieldOf(const FOTxlTag::Column& column) {
    return *std::ranges::find(kFields, column.field, &Field::field);
}

// Without an elastic column the last but one takes the room that is left. Where even the narrowest leave too
// little, the other long texts give theirs: no amount may be cut.
std::vector<int32_t> Widths(const FOTxlTag& list, int32_t room) {
    std::vector<int32_t> widths;
    std::vector<size_t> elastic;
    int32_t rest = room;
    for (const FOTxlTag::Column& column : list.columns) {
        // The index is noted before the width is added, so it points at this column.
        if (FieldOf(column).isElastic) elastic.push_back(widths.size());
        widths.push_back(column.width ? column.width : FieldOf(column).width);
        rest -= widths.back();
    }
    // Three columns give index 1, while two or one give index 0. An empty list is left out, as
    // there would be no column to point at.
    if (elastic.empty() && !widths.empty())
        elastic.push_back(widths.size() - std::min<size_t>(widths.size(), 2));
    // The rest may be negative. Widths 90, 180, 180 and 100 with both 180s elastic and 400 of room
    // leave -150, so each elastic one drops by 75 to 105. At 250 of room they would fall to 30 and
    // are held at 50, which makes the whole 40 too wide.
    for (size_t n : elastic) widths[n] = std::max(widths[n] + rest / int32_t(elastic.size()), kNarrowest);
    // Starting the sum at -room makes the result the excess: positive when the columns are still
    // too wide.
    int32_t lacking = std::accumulate(widths.begin(), widths.end(), -room);
    // Goes from right to left. Widths 90, 130, 50 and 100 in 350 of room are 20 too wide: the
    // amount is right-justified, 50 and 90 are not above kDateWidth, so the 130 gives 20 and ends
    // at 110. If no column can give enough, the sum stays above the room.
    for (size_t n = widths.size(); n-- > 0 && lacking > 0;) {
        if (widths[n] <= kDateWidth || FieldOf(list.columns[n]).justification != kLeft) continue;
        const int32_t given = std::min(lacking, widths[n] - kNarrowest);
        widths[n] -= given;
        lacking -= given;
    }
    return widths;
}

Text PlainTitleOf(const FOTxlTag::Column& column) {
    // A title set by the form wins over the host's text for the field.
    return column.title ? *column.title : HostText(kTextsListColumns, column.field);
}

Text TitleOf(const FOTxlTag& list, const FOTxlTag::Column& column) {
    Text title = PlainTitleOf(column);
    // At most one field carries the mark, as `shownSort` holds a single pair.
    if (list.shownSort && list.shownSort->first == column.field)
        title += list.shownSort->second ? " ▼" : " ▲";
    return title;
}

void DrawGroupTitle(const ListObjDrawTag& part, const Text& title) {
    part.device->SetFG(kColourFooterText);
    part.device->SetBold(true);
    part.device->TextInBox({part.rect.left + kInset, part.rect.top, part.rect.right, part.rect.bottom}, title,
                           kLeft);
}

}  // namespace

Util::TString TxListBalTypeSignFormattingRules::Format(FOTxDictFieldType field, const TargType& line) const {
    return Money2Str(m_isReversed ? -AmountIn(field, line) : AmountIn(field, line));
}

void FOTxlSetColTitle(FOTxlTag* list, FOTxDictFieldType field, const char* title) {
    if (FOTxlTag::Column* column = list->Find(field)) column->title = title;
}
// A width of 0 brings back the default from kFields. An elastic column still grows or shrinks from
// the width set here.
void FOTxlSetColWidth(FOTxlTag* list, FOTxDictFieldType field, int16_t width) {
    if (FOTxlTag::Column* column = list->Find(field)) column->width = width;
}
void FOTxlSetFormattingRules(FOTxlTag* list, FOTxDictFieldType field, TxListFormattingRules* taken) {
    // Ownership is taken before the column is looked up, so the rules are freed even when the list
    // has no such column. Rules set earlier are freed on replacement.
    std::unique_ptr<TxListFormattingRules> rules(taken);
    if (FOTxlTag::Column* column = list->Find(field)) column->rules = std::move(rules);
}
void FOTxlShowSort(FOTxlTag* list, FOTxDictFieldType field, bool descending) {
    // Marks the title and nothing more; the rows get their order from the sort passed to Fill.
    list->shownSort = {field, descending};
}

FOTxDictFieldType FOTxlFieldAt(FOTxlTag* list, int32_t x) {
    // Uses the same Widths as the drawing, so both agree on the borders for the same room. The
    // list needs its object and at least one column.
    const std::vector<int32_t> widths = Widths(*list, ListRowWidth(list->object));
    size_t n = 0;
    while (n + 1 < widths.size() && (x -= widths[n]) >= 0) ++n;
    // With widths 30, 90 and 100, x = 125 becomes 95, then 5, and stops at the third column; x =
    // 30 already belongs to the second. A place past the right edge counts as the last column, a
    // negative one as the first.
    return list->columns[n].field;
}

std::vector<std::pair<FOTxDictFieldType, Util::TString>> FOTxlGetTitles(FOTxlTag* list) {
    std::vector<std::pair<FOTxDictFieldType, Util::TString>> titles;
    // Without the sort mark, unlike the titles that are drawn.
    for (const FOTxlTag::Column& column : list->columns)
        titles.emplace_back(column.field, PlainTitleOf(column));
    return titles;
}

void FOTxlDraw(FOTxlTag* list, ListObjDrawTag& part) {
    const bool isTitles = part.part == kListTitles;
    const int32_t row = FOTxlGetItemFromRow(list, int32_t(part.row));
    // A row without a line is a group title if `grouped` reaches that far; otherwise nothing is
    // drawn.
    if (!isTitles && !list->Line(row)) {
        if (size_t(part.row) < list->grouped.size())
            DrawGroupTitle(part, list->grouped[size_t(part.row)].title);
        return;
    }
    const TargType line = isTitles ? TargType() : *list->Line(row);  // a copy reads its names anew
    const bool isTicked = !isTitles && FOTxlGetCheck(list, row);
    const std::vector<int32_t> widths = Widths(*list, part.rect.right - part.rect.left);
    int32_t left = part.rect.left;
    for (size_t n = 0; n < widths.size(); ++n) {
        const FOTxlTag::Column& column = list->columns[n];
        const Field& field = FieldOf(column);
        // A column 90 wide that starts at 0 has its text from 6 to 84 and its dividing line at 89,
        // its last pixel.
        const RECT cell{left + kInset, part.rect.top, left + widths[n] - kInset, part.rect.bottom};
        left += widths[n];
        part.device->SetFG(kColourLines);
        part.device->MoveTo(left - 1, part.rect.top);
        part.device->LineTo(left - 1, part.rect.bottom - 1);
        // Set again for each cell, because the dividing line has just changed the colour.
        part.device->SetFG(isTicked && (list->flags & kTxlColoursTicked) ? kColourTicked : kColourText);
        if (isTitles) {
            part.device->TextInBox(cell, TitleOf(*list, column), field.justification);
        } else if (field.field == kTxlTick) {
            part.device->Tick(cell, isTicked);
        } else {
            // Rules set for a column replace its text from kFields altogether. Those set for the
            // tick column aren't asked, as that cell is handled above.
            const Text text = column.rules ? column.rules->Format(field.field, line) : field.text(line);
            part.device->TextInBox(cell, text, field.justification);
        }
    }
}
