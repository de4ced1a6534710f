/*
 * Keeps the columns and the row count of a list, and draws its titles and rows. SetFormObj comes
 * first: it reads the columns from a resource and sets the starting order, against which later
 * orders are checked. FormMsgHandler then answers the list's events, among them those for drawing,
 * clicks and the count. Columns are stored by a fixed number, and a separate order says how these
 * numbers stand from left to right. Places turns order, widths and hidden marks into spans, which
 * drawing and the dragging of borders share.
 */
#include "host/screen/screenengine/tablist.h"

#include <algorithm>
#include <sstream>

#include "host/books/commonkit/drawing.h"
#include "host/books/commonkit/palette.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/view.h"

namespace {
constexpr auto kFormListColumns = FormEventType(210);  // d1 CTabList**
constexpr int32_t kLeastWidth = 40;
}  // namespace

void CTabList::SetFormObj(FormObjTag* list, HINSTANCE module, int16_t columns) {
    const ResourceNode* resource = FindResource(module, kResListColumns, columns);
    // Looked up before anything is cleared, so that a missing resource leaves the former list and
    // columns as they were.
    if (!KX_VERIFY(list && resource)) return;
    m_list = list;
    m_columns.clear();
    m_order.clear();
    for (const ResourceNode& column : resource->children) {
        // The size before the push is the new number, which gives 0, 1, 2 and so on.
        m_order.push_back(int32_t(m_order.size()));
        m_columns.push_back({column.Text("title").c_str(), column.Number("width"),
                             column.Number("stretches") != 0, column.Number("hidden") != 0,
                             column.Text("type") == "amount", column.Text("type") == "check"});
    }
}

int64_t CTabList::FormMsgHandler(FormEventType event, int64_t d1, int64_t d2) {
    constexpr int64_t kByClick = 1;
    if (event == kFormListDraw) Draw(*reinterpret_cast<const ListObjDrawTag*>(d1));
    if (event == kFormListColumns && m_list) *reinterpret_cast<CTabList**>(d1) = this;
    // A row click with any other d2 is answered with 0, and Click is not called.
    if (event == kFormListRowClick) return d2 == kByClick && Click(int32_t(d1));
    return event == kFormListCount ? m_rowCount : 0;
}

void CTabList::Invalidate() {
    if (m_list) GetEngineView().ObjectChanged(m_list);
}

// --- Rows ---

void CTabList::SetRowCount(int32_t count) {
    // Stored first, because kFormListCount is answered from it. It may be set before there is a
    // list.
    m_rowCount = count;
    if (m_list) CountListRows(m_list);
}

int32_t CTabList::GetSelRow() const {
    return m_list ? ListChosenRow(m_list) : kNoListRow;
}
void CTabList::SelectRow(int32_t row) {
    // Of 5 rows, a wish for row 9 chooses row 4.
    if (m_list) ChooseListRow(m_list, std::clamp(row, kNoListRow, m_rowCount - 1));
}

// --- Columns ---

void CTabList::SetColOrder(const std::vector<int32_t>& order) {
    // Each column must occur exactly once: of three columns {2, 0, 1} is taken, while {0, 1} or
    // {0, 0, 1} changes nothing.
    if (std::ranges::is_permutation(order, m_order)) m_order = order;
}

// "column width hidden" for each, from left to right.
std::string CTabList::GetSavedInfo() const {
    std::ostringstream text;
    // "1 80 0 0 120 1 " means that column 1 stands first, 80 wide and shown, then column 0, 120
    // wide and hidden.
    for (const int32_t n : m_order)
        text << n << ' ' << m_columns[size_t(n)].width << ' ' << IsColHidden(n) << ' ';
    return text.str();
}

bool CTabList::RestoreSavedInfo(const char* text) {
    std::istringstream numbers(text);
    std::vector<int32_t> order;
    // Read into copies, so that a refused text leaves order, widths and hidden marks alone.
    std::vector<Column> columns = m_columns;
    // A negative number becomes a huge size_t and ends the reading, as one past the last column
    // does. What was read until then still counts if it names each column once.
    for (int32_t n = 0; numbers >> n && size_t(n) < columns.size(); order.push_back(n))
        numbers >> columns[size_t(n)].width >> columns[size_t(n)].isHidden;
    if (!std::ranges::is_permutation(order, m_order)) return false;
    m_order = order;
    m_columns = columns;
    return true;
}

std::vector<CTabList::Place> CTabList::Places(int32_t width) const {
    int32_t spare = width, left = 0;
    for (const Column& column : m_columns) spare -= column.isHidden ? 0 : column.width;
    std::vector<Place> places;
    for (const int32_t n : m_order) {
        const Column& column = m_columns[size_t(n)];
        if (column.isHidden) continue;
        // The first shown column that stretches takes all the spare room and leaves 0 for others.
        // In a width of 300, columns of 100, 80 (stretching) and 50 leave 70, so the spans are
        // 0–100, 100–250 and 250–300. Missing room counts as 0: nothing shrinks, and the columns
        // run past the edge.
        const int32_t right =
            left + column.width + (column.stretches ? std::max(std::exchange(spare, 0), 0) : 0);
        places.push_back({n, std::exchange(left, right), right});
    }
    return places;
}

// The pointer travels through the event: a form that passes it to FormMsgHandler fills it in,
// otherwise it stays null.
CTabList* CTabList::Of(FormObjTag* list) {
    CTabList* found = nullptr;
    if (list->list && !list->list->transactions) SendEvent(list, kFormListColumns, int64_t(&found));
    return found;
}

int32_t CTabList::BorderAt(int32_t x) const {
    constexpr int32_t kReach = 3;
    const std::vector<Place> places = Places(Width());
    // Border n lies between places n and n + 1, so the last column's right edge is none. One at
    // 100 is hit from 97 to 103, unless a column of ticks is on its left.
    for (size_t n = 0; n + 1 < places.size(); ++n) {
        if (!m_columns[size_t(places[n].column)].isCheck && std::abs(places[n].right - x) <= kReach)
            return int32_t(n);
    }
    return kNoBorder;
}

// The stretching column gives and takes the room: the one on the border's other side gets a new width.
void CTabList::DragBorder(int32_t border, int32_t x) {
    const std::vector<Place> places = Places(Width());
    const auto stretching = std::ranges::find_if(
        places, [this](const Place& at) { return m_columns[size_t(at.column)].stretches; });
    if (size_t(border) + 1 >= places.size() || border == kNoBorder) return;
    // Without a stretching column the search ends behind the last place, so this is false and the
    // column left of the border is sized.
    const bool isBehind = stretching - places.begin() <= border;
    const Place& sized = places[size_t(border + isBehind)];
    const int32_t spare = stretching == places.end() ? Width() - places.back().right
                                                     : stretching->right - stretching->left - kLeastWidth;
    int32_t& width = m_columns[size_t(sized.column)].width;
    // With the spans 0–100, 100–250 (stretching) and 250–300, dragging border 1 to 230 sizes the
    // last column: 300 - 230 = 70, below its limit of 50 + 110. The next Places gives the
    // stretching one 100–230.
    width = std::max(std::min(isBehind ? sized.right - x : x - sized.left, width + spare), kLeastWidth);
    Invalidate();
}

// --- Drawing ---

void CTabList::Draw(const ListObjDrawTag& part) const {
    constexpr int32_t kInset = 8;
    if (part.part == kListRow && (part.row < 0 || part.row >= m_rowCount)) return;
    // Set for titles and plain rows too, or they would take over the bold type of a row drawn
    // before.
    part.device->SetBold(part.part == kListRow && IsBold(int32_t(part.row)));
    for (const Place& place : Places(part.rect.right - part.rect.left)) {
        const int32_t left = part.rect.left + place.left, right = part.rect.left + place.right;
        part.device->SetFG(kColourLines);
        part.device->MoveTo(right - 1, part.rect.top);
        part.device->LineTo(right - 1, part.rect.bottom - 1);
        part.device->SetFG(kColourText);
        DrawColField(part, place.column, {left + kInset, part.rect.top, right - kInset, part.rect.bottom});
    }
}

void CTabList::DrawColField(const ListObjDrawTag& part, int32_t index, const RECT& cell) const {
    constexpr int16_t kLeft = 1, kRight = 2;
    const Column& column = m_columns[size_t(index)];
    const auto row = int32_t(part.row);
    // Only rows get a tick; the title of such a column is text. Both are asked by the column's
    // fixed number, so a new order does not change what they mean.
    if (part.part == kListRow && column.isCheck) return part.device->Tick(cell, IsColChecked(row, index));
    part.device->TextInBox(cell, part.part == kListTitles ? column.title : GetColText(row, index),
                           column.isAmount ? kRight : kLeft);
}
