#pragma once
// The host's own small windows: an object that answers for its window and the one line table on it. It
// derives from SmallWindow<itself>, gives `this` as the window's reference value, and has
//
//   int64_t Answer(FormWinTag* window, FormEventType event, int16_t object);
//   int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
//
// One whose table shows rows that the window knows gives the table &RowsProcedure. AnswerTable is then left
// with what these don't answer:
//
//   struct Row;                                the cells of one row; the blank one shows Row()
//   static std::vector<TableField> Columns();
//   size_t RowCount() const;
//   Row RowAt(size_t row) const;

#include <algorithm>
#include <vector>

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/tablefields.h"

template <class Window>
class SmallWindow {
  protected:
    static int64_t Procedure(FormWinTag* window, FormEventType event, FormObjTag*, int16_t object, int64_t,
                             int64_t) {
        return static_cast<Window*>(FormWinGetRefCon(window))->Answer(window, event, object);
    }
    static int64_t TableProcedure(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
        return WindowOf(table)->AnswerTable(table, message, w, l);
    }

    static int64_t RowsProcedure(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
        using Row = typename Window::Row;
        const Window* window = WindowOf(table);
        switch (message) {
            case kTableDescribe:
                TableSetOffsets(table, Window::Columns());
                return 0;
            case kTableNewBuffer:
                return reinterpret_cast<int64_t>(new Row);
            case kTableFreeBuffer:
                delete reinterpret_cast<Row*>(w);
                return 1;
            case kTableCount:
                return int64_t(window->RowCount());
            case kTableBindRow:
                *reinterpret_cast<Row*>(l) =
                    size_t(w) < window->RowCount() ? window->RowAt(size_t(w)) : Row();
                return 0;
            default:
                return TableProcedure(table, message, w, l);
        }
    }

    // Until a row is chosen it is the first. It may be the blank one.
    static size_t ChosenRow(FormWinTag* window, int16_t table) {
        return size_t(std::max<int64_t>(FormWinGetObjRefHandle(window, table)->currentRow, 0));
    }

  private:
    static Window* WindowOf(TevraTableTag* table) {
        return static_cast<Window*>(FormWinGetRefCon(FormWinGetHandleFromTable(table)));
    }
};
