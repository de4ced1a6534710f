#pragma once
// What the tables of the item window share: they edit a vector of rows.

#include <vector>

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"

class ItemTable {
  public:
    virtual ~ItemTable() = default;

    virtual void FollowType(FormWinTag* window) = 0;  // at first, and whenever the item may have another
    virtual int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) = 0;
    virtual bool Store() = 0;  // once the item is stored
    bool HaveChanged() const { return m_haveChanged; }

  protected:
    bool m_haveChanged = false;  // the rows
};

// All but the columns and a changed cell.
template <class Row>
int64_t AnswerItemTable(std::vector<Row>& rows, bool& haveChanged, TevraTableTag* table, PopMsgTag message,
                        int64_t w, int64_t l) {
    switch (message) {
        case kTableNewBuffer:
            return reinterpret_cast<int64_t>(new Row);
        case kTableFreeBuffer:
            delete reinterpret_cast<Row*>(w);
            return 1;
        case kTableCount:
            return int64_t(rows.size());
        case kTableBindRow:
            *reinterpret_cast<Row*>(l) = size_t(w) < rows.size() ? rows[size_t(w)] : Row();
            return 0;
        case kTableIsEditable:
            return !FormWinIsEditable(FormWinGetHandleFromTable(table));
        case kTableAddRow:
        case kTableInsertRows:
            rows.insert(rows.begin() + w, size_t(l), Row());
            return 1;
        case kTableDeleteRows:
            if (!FormWinIsEditable(FormWinGetHandleFromTable(table))) return 0;
            rows.erase(rows.begin() + w, rows.begin() + w + l);
            return haveChanged = true;
        default:
            return 0;
    }
}
