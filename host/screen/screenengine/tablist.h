#pragma once
// A list object that shows texts in columns. A form derives its own, which says what stands in each cell, and
// hands it the events of the object. Columns are counted from 0, hidden ones too:
//
//   listcolumns/3425-paid-bills.info
//     column { title "Check No."  width 90  hidden 1 }
//     column { title "Vendor"  stretches 1 }              takes the room that is left
//     column { title "Amount"  width 110  type amount }   or `type check`

#include <string>
#include <vector>

#include "host/screen/screenengine/listobject.h"

class CTabList {
  public:
    virtual ~CTabList() = default;

    void SetFormObj(FormObjTag* list, HINSTANCE module, int16_t columns);
    virtual int64_t FormMsgHandler(FormEventType event, int64_t d1, int64_t d2);
    void Invalidate();  // the texts have changed

    void SetRowCount(int32_t count);  // also before it has its object
    int32_t GetRowCount() const { return m_rowCount; }
    int32_t GetSelRow() const;  // kNoListRow: none
    void SelectRow(int32_t row);

    void ColShow(int32_t column) { m_columns[size_t(column)].isHidden = false; }
    void ColHide(int32_t column) { m_columns[size_t(column)].isHidden = true; }
    const Util::TString& GetColTitle(int32_t column) const { return m_columns[size_t(column)].title; }
    bool IsColHidden(int32_t column) const { return m_columns[size_t(column)].isHidden; }
    const std::vector<int32_t>& GetColOrder() const { return m_order; }  // from left to right
    void SetColOrder(const std::vector<int32_t>& order);  // ignored unless it has each one once

    // Order, widths and what is hidden, as a text to keep. False: it doesn't fit these columns.
    std::string GetSavedInfo() const;
    bool RestoreSavedInfo(const char* text);

    // The borders between the titles can be dragged. Places count from the left edge of the list.
    static constexpr int32_t kNoBorder = -1;
    static CTabList* Of(FormObjTag* list);  // null: its form draws it in another way
    int32_t BorderAt(int32_t x) const;
    void DragBorder(int32_t border, int32_t x);

  protected:
    virtual Util::TString GetColText(int32_t row, int32_t column) const = 0;
    virtual bool IsColChecked(int32_t /*row*/, int32_t /*column*/) const { return false; }
    virtual bool IsBold(int32_t /*row*/) const { return false; }
    virtual bool Click(int32_t /*row*/) {
        return false;
    }  // with the mouse; true: the row shows something else now

  private:
    struct Column {
        Util::TString title;
        int32_t width;
        bool stretches, isHidden, isAmount, isCheck;
    };
    struct Place {
        int32_t column, left, right;
    };
    std::vector<Place> Places(int32_t width) const;  // of those that are shown
    int32_t Width() const { return ListRowWidth(m_list); }
    void Draw(const ListObjDrawTag& part) const;
    void DrawColField(const ListObjDrawTag& part, int32_t column, const RECT& cell) const;

    FormObjTag* m_list = nullptr;
    std::vector<Column> m_columns;
    std::vector<int32_t> m_order;
    int32_t m_rowCount = 0;
};
