/*
 * Works out in pixels where the rows, columns, header, footer and scroll bar of a table or list
 * lie within a rectangle, and which of them is at a point. RowsLayout does the vertical part,
 * TableLayout adds the columns. The constructor of TableLayout finds the widths in a fixed order:
 * settled or newly shared out, squeezed if too wide, then widened for figures. What it learns
 * about widths is kept in table.rows, which the next layout of the same table starts from.
 */
#include "host/program/desktop/tablelayout.h"

#include <algorithm>
#include <numeric>

#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/tablerows.h"

namespace {

constexpr int kLine = 1;  // around the table
constexpr int kReadableWidth = 240, kTellingWidth = 185, kToTypeIn = 90, kLeastWidth = 40,
              kBarWidth = kListBarWidth, kLeastThumb = 24;

int WidthOf(const TevraTableFieldType& field) {
    return field.chosenWidth ? field.chosenWidth : field.width;
}

// Outside the role kList a table has one row more than lines, the blank one: 5 lines make 6 rows.
int64_t RowsOf(const FormObjTag& object) {
    if (object.list) return object.list->count;
    const bool hasBlankRow = RoleOf(object) != Role::kList;
    return TableGetTotRows(object.table) + hasBlankRow;
}

int WidthOfTitle(const TevraTableFieldType& field) {
    int title = 0;
    // With no room at all TitleLines breaks the title wherever that makes it narrower, so this is
    // the least width that two lines need.
    for (const QString& line : TitleLines(field, 0))
        title = std::max(title, Look::TextWidth(Look::kFaceLabel, line));
    return title + 2 * Look::kCellInset + 1;
}

// The scroll bar comes and goes over the end of the last column, which has the room for it: none moves then.
int RoomForBar(const TevraTableTag& table, int position) {
    const auto last = std::ranges::find_if(table.fields.rbegin(), table.fields.rend(),
                                           [](const TevraTableFieldType& field) { return field.visible; });
    return last != table.fields.rend() && &*last == &table.fields[size_t(position)] ? kBarWidth : 0;
}

// Those that the user writes. Their columns stay where they are while he does.
bool HasOwnLines(const TevraTableTag& table) {
    return !IsListTable(&table) && !HasFixedRows(&table);
}

// As narrow as a column gets in a crowded table: its title takes two lines then.
int LeastWidthOf(const TevraTableTag& table, int position, int wanted) {
    constexpr int kOfFigures = 64, kOfDates = 82;
    const TevraTableFieldType& field = table.fields[size_t(position)];
    const int content = field.kind == kFieldDate                 ? kOfDates
                        : Justification(field) == Qt::AlignRight ? kOfFigures
                                                                 : kLeastWidth;
    // Never more than the wanted width, so callers may use it as the lower bound of a clamp up to
    // that width.
    return std::min(wanted, std::max(WidthOfTitle(field), content) + RoomForBar(table, position));
}

// The widest text that the window has had in a column so far; 0: none. Room is shared out by it, so that the
// columns stay where they are while one pages through transactions.
int& WidestIn(const TevraTableTag& table, int position) {
    // A reference into table.rows, by the field's id: what callers write there outlasts this
    // layout.
    return table.rows->widest[table.fields[size_t(position)].id];
}

int SumOf(const std::vector<int>& widths) {
    return std::accumulate(widths.begin(), widths.end(), 0);
}

}  // namespace

// Tries a break after each space or colon and keeps the one whose wider half is narrowest; among
// equals the first wins. The result is one line if the title fits or no break helps, and even two
// lines may be wider than the room.
QStringList TitleLines(const TevraTableFieldType& column, int room) {
    const QString title = Look::Calm(TextOf(column.title));
    QStringList best{title};
    int widest = Look::TextWidth(Look::kFaceLabel, title);
    if (widest <= room) return best;
    for (qsizetype end = 1; end < title.size(); ++end) {
        if (title[end - 1] != ' ' && title[end - 1] != ':') continue;
        const QStringList lines{title.left(end).trimmed(), title.mid(end).trimmed()};
        const int width = std::max(Look::TextWidth(Look::kFaceLabel, lines[0]),
                                   Look::TextWidth(Look::kFaceLabel, lines[1]));
        if (width < widest) widest = width, best = lines;
    }
    return best;
}

// Null for a cell and for what is neither list nor table. RowsLayout reads its top row through
// this, so it can be built only for objects that have such a list.
ListObjTag* ScrollingOf(const FormObjTag& object) {
    if (object.list) return object.list;
    return object.table && !IsCell(object) ? object.table->hList : nullptr;
}

// --- Rows ---

RowsLayout::RowsLayout(const FormObjTag& object, const QRect& room)
    : m_room(room),
      m_rows(RowsOf(object)),
      m_top(ScrollingOf(object)->top),
      m_headerHeight(RoleOf(object) == Role::kSheet ? 0 : kTableHeaderHeight),
      m_footerHeight(object.table && object.table->footer ? object.table->footer->height : 0) {
    // Done here because LastTop needs the number of rows and both heights. With 30 rows of which
    // 10 fit, a top of 25 becomes 20.
    m_top = std::min(m_top, LastTop());  // there may have been more rows
}

QRect RowsLayout::Header() const {
    return {m_room.left() + kLine, m_room.top() + kLine, m_room.width() - 2 * kLine, m_headerHeight};
}

QRect RowsLayout::Frame() const {
    return m_room.adjusted(0, 0, 0, -m_footerHeight);
}

QRect RowsLayout::Body() const {
    return Frame().adjusted(kLine, kLine + m_headerHeight, -kLine, -kLine);
}

QRect RowsLayout::Footer() const {
    if (m_footerHeight == 0) return {};
    // QRect::bottom() is the last pixel inside, hence the 1: in a room from 0 to 199 a footer of
    // 20 starts at 180.
    return {m_room.left(), m_room.bottom() + 1 - m_footerHeight, m_room.width(), m_footerHeight};
}

QRect RowsLayout::Row(int64_t row) const {
    const QRect body = Body();
    const int width = body.width() - ScrollBar().width();
    // A row above the top one gets a place above the body, and one far below a place under it;
    // nothing is clipped here.
    return {body.left(), body.top() + int(row - m_top) * kTableRowHeight, width, kTableRowHeight};
}

int RowsLayout::ShownRows() const {
    // Rounded up, so that a row that is partly visible counts. Were rows 20 high, a body of 90
    // would show 5 and hold 4 whole ones.
    return (Body().height() + kTableRowHeight - 1) / kTableRowHeight;
}

int RowsLayout::WholeRows() const {
    // At least one, even in a body lower than a row, so that LastTop never goes beyond the last
    // row.
    return std::max(1, Body().height() / kTableRowHeight);
}

int64_t RowsLayout::RowAt(const QPoint& point) const {
    if (!Body().contains(point)) return -1;
    const int64_t row = m_top + (point.y() - Body().top()) / kTableRowHeight;
    return row < m_rows ? row : -1;
}

// --- Scrolling ---

int64_t RowsLayout::LastTop() const {
    // 0 means that all rows fit. ScrollBar is empty then, and Thumb returns before it would divide
    // by this.
    return std::max<int64_t>(0, m_rows - WholeRows());
}

QRect RowsLayout::ScrollBar() const {
    if (LastTop() == 0) return {};
    QRect body = Body();
    return {body.right() + 1 - kBarWidth, body.top(), kBarWidth, body.height()};
}

QRect RowsLayout::Thumb() const {
    QRect bar = ScrollBar();
    if (bar.isEmpty()) return bar;
    // A bar of 200 with 10 of 40 rows in view gives a thumb of 50. At top row 15 of at most 30 it
    // starts at 150 * 15 / 30 = 75.
    int height = std::max(kLeastThumb, int(bar.height() * WholeRows() / m_rows));
    int top = int((bar.height() - height) * std::min(m_top, LastTop()) / LastTop());
    return {bar.left() + 2, bar.top() + top, bar.width() - 4, height};
}

int64_t RowsLayout::TopRowAtBar(int y) const {
    QRect bar = ScrollBar(), thumb = Thumb();
    int way = std::max(1, bar.height() - thumb.height());
    // The reverse of Thumb, with the pointer at the middle of the thumb: 100 below the top of that
    // bar gives (100 - 25) * 30 / 150 = row 15. The way is at least 1, as it divides.
    return std::clamp<int64_t>((y - bar.top() - thumb.height() / 2) * LastTop() / way, 0, LastTop());
}

int64_t RowsLayout::TopRowToShow(int64_t row) const {
    int64_t whole = WholeRows();
    // Scrolls no further than needed. With 10 whole rows and top row 5, row 8 leaves the top at 5,
    // row 3 makes it 3, and row 20 makes it 11.
    return std::clamp(m_top, std::max<int64_t>(0, row - whole + 1), std::max<int64_t>(0, row));
}

// --- Columns of a table ---

const ShownRow& TableLayout::Shown(int64_t row) const {
    // Each row is fetched once per layout and then kept, since the steps that find the widths go
    // over the same rows again and again.
    const auto [shown, isNew] = m_shown.try_emplace(row);
    if (isNew) shown->second = GetShownRow(const_cast<TevraTableTag*>(&m_table), row);
    return shown->second;
}

int64_t TableLayout::EndOfFirstLines() const {
    constexpr int64_t kLinesLookedAt = 6;
    return std::min(kLinesLookedAt, TableGetTotRows(&m_table));
}

// Now, and in all that the window has shown before.
bool TableLayout::IsEmpty(int position, int64_t row, int64_t endRow) const {
    int& widest = WidestIn(m_table, position);
    // Stops at the first text and then stores 1, which only says that there was one; WidthOfTexts
    // raises it to a real width. If something is stored already, no row is looked at.
    for (; !widest && row < endRow; ++row) widest = !Shown(row).cells[size_t(position)].text.IsEmpty();
    return !widest;
}

int TableLayout::WidthOfTexts(int position, int64_t row, int64_t endRow) const {
    // Starts from the widest so far, so the answer doesn't shrink when shorter texts come into
    // view.
    int& width = WidestIn(m_table, position);
    for (; row < endRow; ++row) {
        const QString text = TextOf(Shown(row).cells[size_t(position)].text);
        if (text.isEmpty()) continue;
        width = std::max(width, Look::TextWidth(Look::kFaceText, text) + 2 * Look::kCellInset + 1);
    }
    // The room for the bar goes into the answer but not into the stored width, or it would be
    // added again at each call.
    return width + RoomForBar(m_table, position);
}

// So that the first lines can be read, and something can be typed below them.
int TableLayout::WidthOfFirstLines(int position) const {
    const bool isTyped =
        HasOwnLines(m_table) && Justification(m_table.fields[size_t(position)]) != Qt::AlignRight;
    return std::max(isTyped ? kToTypeIn : 0, WidthOfTexts(position, 0, EndOfFirstLines()));
}

int64_t TableLayout::EndOfSight() const {
    constexpr int64_t kRowsLookedAt = 40;
    // The rows in view, but at most 40, which bounds how many texts are measured.
    return std::min(TableGetTotRows(&m_table), TopRow() + std::min<int64_t>(ShownRows(), kRowsLookedAt));
}

// What columns have beyond their own texts goes to those whose texts are cut. Where lines are typed only the
// stretching one gives: the others are as wide as what will stand there.
void TableLayout::ShareRoom(size_t stretching, std::vector<int>& widths) const {
    const bool isTyped = HasOwnLines(m_table);
    std::vector<int> lacking(widths.size()), spare(widths.size());
    for (size_t i = 0; i < widths.size(); ++i) {
        const TevraTableFieldType& field = m_table.fields[i];
        // Columns left out here keep 0 in both lists, so their width stays. A width that the user
        // chose is respected, except in the stretching column, which has to balance the others.
        if (!field.visible || (field.chosenWidth && i != stretching)) continue;
        const int least =
                      isTyped && i == stretching ? kReadableWidth : LeastWidthOf(m_table, int(i), widths[i]),
                  needed = std::max(least, WidthOfTexts(int(i), TopRow(), EndOfSight()));
        lacking[i] = std::max(0, needed - widths[i]);
        if (!isTyped || i == stretching) spare[i] = std::max(0, widths[i] - needed);
    }
    const int wanted = SumOf(lacking), offered = SumOf(spare), given = std::min(wanted, offered);
    // Also keeps the divisions below from dividing by 0: if something is given, both sums are
    // above 0.
    if (given == 0) return;
    const int before = SumOf(widths);
    for (size_t i = 0; i < widths.size(); ++i)
        widths[i] += int(int64_t(lacking[i]) * given / wanted - int64_t(spare[i]) * given / offered);
    // The divisions round down, so a few pixels may be left over; the stretching column takes them
    // up and the sum stays as it was. Lacking 30 and 10 against a spare of 20 gives 15 and 5.
    widths[stretching] += before - SumOf(widths);
}

// What the stretching column has beyond its need goes first to those that say `grows`. Answers how much.
int TableLayout::GrowTexts(int stretched, std::vector<int>& widths) const {
    constexpr int kNeeded = 300;
    const auto most = [this](const TevraTableFieldType& field) {
        return field.visible && !field.chosenWidth ? m_table.rows->columns.at(field.id).grows : 0;
    };
    int all = 0, given = 0;
    for (const TevraTableFieldType& field : m_table.fields) all += most(field);
    for (size_t i = 0; all > 0 && i < widths.size(); ++i) {
        // Shared in proportion to `grows`, and no column gets more than that. If the stretching
        // column has 350, 50 are free: columns with 60 and 40 get 30 and 20.
        const int more = most(m_table.fields[i]) * std::clamp(stretched - kNeeded, 0, all) / all;
        widths[i] += more;
        given += more;
    }
    return given;
}

// Where the stretching column is short of room it gets that of columns in which no line has had anything.
std::vector<int> TableLayout::WidthsOfColumns(int available) const {
    std::vector<int> widths;
    int spare = available;
    for (const TevraTableFieldType& field : m_table.fields) {
        widths.push_back(field.visible ? WidthOf(field) : 0);
        // Falls below 0 when the columns ask for more than there is; the stretching one then loses
        // that much.
        spare -= widths.back();
    }
    const auto stretching =
        std::ranges::find_if(m_table.fields, [](auto& field) { return field.visible && field.stretches; });
    // With nothing to stretch, columns keep the widths asked for, even if they don't fill the room
    // or go beyond it.
    if (stretching == m_table.fields.end()) return widths;
    // A reference into `widths`, which must not grow from here on. Changes to either are seen
    // through the other.
    int& stretched = widths[size_t(stretching - m_table.fields.begin())];
    stretched += spare;
    stretched -= GrowTexts(stretched, widths);
    ShareRoom(size_t(stretching - m_table.fields.begin()), widths);
    int lacking = kReadableWidth - stretched;
    const bool hasHadRows =
        EndOfFirstLines() > 0 ||
        std::ranges::any_of(m_table.rows->widest, [](auto& each) { return each.second > 0; });
    // A list that has never had a line shows nothing yet that would need the room.
    if (!hasHadRows && !HasOwnLines(m_table)) lacking = 0;
    // The last ones first, and never that which says what the line is about.
    const auto first = std::ranges::find_if(m_table.fields, &TevraTableFieldType::visible);
    // Each column gives what it has above its least width, until nothing more is wanted; the
    // stretching column gains exactly that. A `wanted` of 0 or less takes nothing.
    const auto takeFromOthers = [&](int wanted, auto leastOf) {
        for (size_t i = widths.size() - 1; i > size_t(first - m_table.fields.begin()) && wanted > 0; --i) {
            const TevraTableFieldType& field = m_table.fields[i];
            if (!field.visible || field.stretches || field.chosenWidth) continue;
            const int given = std::clamp(widths[i] - leastOf(int(i)), 0, wanted);
            widths[i] -= given;
            stretched += given;
            wanted -= given;
        }
    };
    takeFromOthers(lacking, [&](int i) {
        // Its present width as the least one means that a column with texts gives nothing in this
        // round.
        if (!IsEmpty(i, 0, EndOfFirstLines())) return widths[size_t(i)];
        if (hasHadRows) return LeastWidthOf(m_table, i, widths[size_t(i)]);
        // Before anything stands there, each keeps enough to type in.
        const bool isFigure = Justification(m_table.fields[size_t(i)]) == Qt::AlignRight;
        return isFigure ? widths[size_t(i)] : std::min(widths[size_t(i)], kToTypeIn);
    });
    // Where that isn't enough to tell lines apart, the others keep their titles and what stands in them.
    if (HasOwnLines(m_table)) {
        takeFromOthers(kTellingWidth - stretched, [&](int i) {
            return std::max(LeastWidthOf(m_table, i, widths[size_t(i)]),
                            WidthOfTexts(i, 0, EndOfFirstLines()));
        });
    }
    // A floor between 40 and 120, taken from the column's own width and not from one the user
    // chose. It may push the sum beyond the room, which the constructor then squeezes.
    stretched = std::max(stretched, std::clamp<int>(stretching->width, kLeastWidth, kReadableWidth / 2));
    return widths;
}

TableLayout::TableLayout(const TevraTableTag& table, const QRect& room)
    : RowsLayout(*table.object, room), m_table(table) {
    // `settled` refers to what the last layout of this table left behind; it is compared here and
    // replaced further down.
    SettledColumns now = Asked(room.width() - 2 * kLine), &settled = table.rows->settled;
    const bool stay = HasOwnLines(table) && now.available == settled.available &&
                      now.asked == settled.asked && now.record == settled.record;
    PutColumns(stay ? settled.widths : WidthsOfColumns(now.available));
    // Settled widths have been through this already. WidenForFigures runs in both cases, for a
    // figure may have been typed since.
    if (!stay && WidthOfAll() > now.available) Squeeze(now.available);
    WidenForFigures();
    // Hidden columns have no entry in m_columns and keep 0, so the list can be read by position
    // next time.
    now.widths.resize(now.asked.size());
    for (const Column& column : m_columns) now.widths[size_t(column.position)] = column.width;
    settled = std::move(now);
    // Only after the widths were saved: otherwise the last column would lose the width of the bar
    // again with each layout.
    if (!m_columns.empty()) m_columns.back().width -= ScrollBar().width();
}

// The next stored transaction may have texts where those before had none.
SettledColumns TableLayout::Asked(int available) const {
    SettledColumns now;
    now.available = available;
    const bool showsRecord = m_table.manager->window->recNum != 0 && TableGetTotRows(&m_table) > 0;
    // While no stored record with lines is shown the former number stays, so that this alone
    // doesn't make the columns move.
    now.record = showsRecord ? uint32_t(m_table.manager->window->recNum) : m_table.rows->settled.record;
    for (const TevraTableFieldType& field : m_table.fields)
        now.asked.push_back(field.visible ? WidthOf(field) : 0);
    return now;
}

int TableLayout::WidthOfAll() const {
    return m_columns.empty() ? 0 : m_columns.back().left + m_columns.back().width - m_columns.front().left;
}

void TableLayout::PutColumns(const std::vector<int>& widths) {
    int left = Body().left();
    for (size_t position = 0; position < widths.size(); ++position) {
        if (!m_table.fields[position].visible) continue;
        // The index in m_columns and the position in the table's fields differ as soon as a column
        // is hidden: with field 1 hidden, m_columns[1] has position 2. Fields, cells and saved
        // widths go by position.
        m_columns.push_back({int(position), left, widths[position]});
        left += widths[position];
    }
}

void TableLayout::PlaceTotals() const {
    for (const auto& total : m_table.footer->objects) {
        const ResourceNode* under = total->look ? total->look->Find("under") : nullptr;
        for (const Column& column : m_columns) {
            const int16_t id = m_table.fields[size_t(column.position)].id;
            if (!under || id != total->look->Number("under")) continue;
            // Counted from the footer's left edge, as these objects belong to the footer. A total
            // whose column is hidden keeps the place it had.
            total->rect.left = column.left - Footer().left();
            total->rect.right = total->rect.left + column.width - Look::kCellInset;
        }
    }
}

// Columns that are too wide together give up what their first lines can spare, then all but the room for a
// figure or their title, and if that is not enough all become narrower still, so that none is out of reach.
void TableLayout::Squeeze(int available) {
    std::vector<int> wide, ofLines, least, ofTitles, none(m_columns.size());
    for (const Column& column : m_columns) {
        const TevraTableFieldType& field = m_table.fields[size_t(column.position)];
        wide.push_back(column.width);
        least.push_back(LeastWidthOf(m_table, column.position, column.width));
        // The four lists go down from step to step in every column, so no difference taken below
        // is negative.
        ofLines.push_back(std::clamp(WidthOfFirstLines(column.position), least.back(), column.width));
        ofTitles.push_back(std::min(least.back(), WidthOfTitle(field)));
    }
    const std::vector<int>* narrow = &none;
    for (const std::vector<int>* step : {&ofLines, &least, &ofTitles}) {
        if (SumOf(*step) <= available) {
            narrow = step;
            break;
        }
        // A step that is still too wide becomes the upper end, and the first that fits the lower
        // one; the widths end up between the two. If none fits, the lower end is 0 and all shrink
        // in proportion.
        wide = *step;
    }
    const int start = m_columns.front().left, given = available - SumOf(*narrow),
              spare = std::max(1, SumOf(wide) - SumOf(*narrow));
    int left = start, narrowSoFar = 0, spareSoFar = 0;
    for (size_t i = 0; i < m_columns.size(); ++i) {
        narrowSoFar += (*narrow)[i];
        spareSoFar += wide[i] - (*narrow)[i];
        // Each edge is reckoned from the start, so that rounding doesn't add up and the last one
        // meets the available width. From 100 and 150 up to 150 and 200, with 300 available, the
        // edges lie at 125 and 300.
        const int end = start + narrowSoFar + spareSoFar * given / spare;
        m_columns[i].left = left;
        m_columns[i].width = end - left;
        left = end;
    }
}

// A text that is cut can be guessed, a figure can't: one that is too wide for its column takes room from
// columns in which no row has had anything, then from texts, and only then from titles.
void TableLayout::WidenForFigures() {
    const int64_t end = EndOfSight();
    std::vector<int> lacking, ofEmpty, ofTexts, ofTitles;
    for (const Column& column : m_columns) {
        const bool isFigure = Justification(m_table.fields[size_t(column.position)]) == Qt::AlignRight;
        const int needed = isFigure && !IsEmpty(column.position, TopRow(), end)
                               ? WidthOfTexts(column.position, TopRow(), end)
                               : 0;
        // A column that lacks room is a figure with content, and such a column gives nothing
        // below.
        lacking.push_back(std::max(0, needed - column.width));
    }
    int wanted = SumOf(lacking);
    if (wanted == 0) return;
    for (const Column& column : m_columns) {
        const TevraTableFieldType& field = m_table.fields[size_t(column.position)];
        const bool isEmpty = IsEmpty(column.position, TopRow(), end);
        const bool isText = !isEmpty && Justification(field) != Qt::AlignRight && field.kind != kFieldDate;
        const int spare = std::max(0, column.width - kLeastWidth),
                  besideTitle = std::clamp(column.width - WidthOfTitle(field), 0, spare);
        ofEmpty.push_back(isEmpty ? besideTitle : 0);
        ofTexts.push_back(isText ? besideTitle : 0);
        ofTitles.push_back(isEmpty || isText ? spare - besideTitle : 0);
    }
    for (std::vector<int>* spare : {&ofEmpty, &ofTexts, &ofTitles}) {
        const int all = SumOf(*spare), taken = std::min(wanted, all);
        for (size_t i = 0, soFar = 0, given = 0; i < m_columns.size() && taken > 0; ++i) {
            soFar += size_t((*spare)[i]);
            // The share due up to this column less what was given before, so that the sum is
            // exactly `taken`. Spares of 30 and 10 with 20 taken give 15 and 5.
            const size_t due = soFar * size_t(taken) / size_t(all) - given;
            m_columns[i].width -= int(due);
            given += due;
        }
        wanted -= taken;
    }
    int given = SumOf(lacking) - wanted, left = m_columns.front().left;
    for (size_t i = 0; i < m_columns.size(); ++i) {
        // From left to right until the gain is used up: with 35 gained, columns lacking 20 and 30
        // get 20 and 15. The left edges are set anew, as widths have changed on both sides.
        const int more = std::min(lacking[i], given);
        given -= more;
        m_columns[i].left = left;
        m_columns[i].width += more;
        left += m_columns[i].width;
    }
}

QRect TableLayout::Cell(int64_t row, const Column& column) const {
    int top = Body().top() + int(row - TopRow()) * kTableRowHeight;
    return {column.left, top, column.width, kTableRowHeight};
}

// Empty for a column that is hidden or not in the table.
QRect TableLayout::Cell(int64_t row, int16_t id) const {
    for (const Column& column : m_columns) {
        if (m_table.fields[size_t(column.position)].id == id) return Cell(row, column);
    }
    return {};
}

QString TableLayout::CutText(int64_t row, int16_t column) const {
    const QString text = TextOf(TableGetFieldText(const_cast<TevraTableTag*>(&m_table), row,
                                                  TableGetColumnPosition(&m_table, column)));
    const int room = Cell(row, column).width() - 2 * Look::kCellInset;
    // Gives the whole text if the cell can't show it, because it is too wide or has several lines,
    // and an empty string if it can.
    return text.contains('\n') || Look::TextWidth(Look::kFaceText, text) > room ? text : QString();
}

TableLayout::Place TableLayout::At(const QPoint& point) const {
    bool isHeader = Header().contains(point);
    if (!isHeader && !Body().contains(point)) return {};
    for (const Column& column : m_columns) {
        if (point.x() < column.left || point.x() >= column.left + column.width) continue;
        // -1 stands for the header. Unlike RowAt this doesn't compare the row with the number of
        // rows, so it may lie below the last one.
        int64_t row = isHeader ? -1 : TopRow() + (point.y() - Body().top()) / kTableRowHeight;
        return {row, m_table.fields[size_t(column.position)].id, true};
    }
    return {};
}

// --- The borders between them ---

int TableLayout::BorderAt(const QPoint& point) const {
    // Answers the index in m_columns of the column left of the border, as DragBorder expects it,
    // or -1. The right edge of the last column is no border.
    constexpr int kReach = 4;
    if (!Header().contains(point)) return -1;
    for (size_t i = 0; i + 1 < m_columns.size(); ++i) {
        if (std::abs(point.x() - (m_columns[i].left + m_columns[i].width)) <= kReach) return int(i);
    }
    return -1;
}

// What one of the two loses, the other gains: the border moves with the pointer, and no other column does.
std::array<TableLayout::Resized, 2> TableLayout::DragBorder(int border, int x) const {
    const Column &before = m_columns[size_t(border)], &behind = m_columns[size_t(border) + 1];
    const int both = before.width + behind.width;
    // Both keep at least 40: with 200 together, a pointer 170 from the left edge gives 160 and 40.
    // The inner max keeps the bounds in order when both together have less than 80.
    const int width = std::clamp(x - before.left, kLeastWidth, std::max(kLeastWidth, both - kLeastWidth));
    // The constructor took the width of the scroll bar from the last column; it is added again, so
    // that the answer is the column's full width.
    const int underBar = &behind == &m_columns.back() ? ScrollBar().width() : 0;
    return {{{before.position, width}, {behind.position, both - width + underBar}}};
}
