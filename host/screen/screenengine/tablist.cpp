#include "host/screen/screenengine/tablist.h"

#include <algorithm>

#include "host/books/commonkit/drawing.h"
#include "host/books/commonkit/palette.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/view.h"

void CTabList::SetFormObj(FormObjTag* list, HINSTANCE module, int16_t columns) {
    const ResourceNode* resource = FindResource(module, kResListColumns, columns);
    if (!KX_VERIFY(list && resource)) return;
    m_list = list;
    m_columns.clear();
    for (const ResourceNode& column : resource->children) {
        m_columns.push_back({column.Text("title").c_str(), column.Number("width"),
                             column.Number("stretches") != 0, column.Number("hidden") != 0,
                             column.Text("type") == "amount", column.Text("type") == "check"});
    }
}

int64_t CTabList::FormMsgHandler(FormEventType event, int64_t d1, int64_t d2) {
    constexpr int64_t kByClick = 1;
    if (event == kFormListDraw) Draw(*reinterpret_cast<const ListObjDrawTag*>(d1));
    if (event == kFormListRowClick) return d2 == kByClick && Click(int32_t(d1));
    return event == kFormListCount ? m_rowCount : 0;
}

void CTabList::Invalidate() {
    if (m_list) GetEngineView().ObjectChanged(m_list);
}

// --- Rows ---

void CTabList::SetRowCount(int32_t count) {
    m_rowCount = count;
    if (m_list) CountListRows(m_list);
}

int32_t CTabList::GetSelRow() const {
    return m_list ? ListChosenRow(m_list) : kNoListRow;
}
void CTabList::SelectRow(int32_t row) {
    if (m_list) ChooseListRow(m_list, std::clamp(row, kNoListRow, m_rowCount - 1));
}

// --- Drawing ---

void CTabList::Draw(const ListObjDrawTag& part) const {
    constexpr int32_t kInset = 8;
    if (part.part == kListRow && (part.row < 0 || part.row >= m_rowCount)) return;
    int32_t spare = part.rect.right - part.rect.left;
    for (const Column& column : m_columns) spare -= column.isHidden ? 0 : column.width;
    part.device->SetBold(part.part == kListRow && IsBold(int32_t(part.row)));
    int32_t left = part.rect.left;
    for (size_t n = 0; n < m_columns.size(); ++n) {
        const Column& column = m_columns[n];
        if (column.isHidden) continue;
        const int32_t right =
            left + column.width + (column.stretches ? std::max(std::exchange(spare, 0), 0) : 0);
        part.device->SetFG(kColourLines);
        part.device->MoveTo(right - 1, part.rect.top);
        part.device->LineTo(right - 1, part.rect.bottom - 1);
        part.device->SetFG(kColourText);
        DrawColField(part, int32_t(n), {left + kInset, part.rect.top, right - kInset, part.rect.bottom});
        left = right;
    }
}

void CTabList::DrawColField(const ListObjDrawTag& part, int32_t index, const RECT& cell) const {
    constexpr int16_t kLeft = 1, kRight = 2;
    const Column& column = m_columns[size_t(index)];
    const auto row = int32_t(part.row);
    if (part.part == kListRow && column.isCheck)
        return DrawTick(*part.device, cell, IsColChecked(row, index));
    part.device->TextInBox(cell, part.part == kListTitles ? column.title : GetColText(row, index),
                           column.isAmount ? kRight : kLeft);
}
