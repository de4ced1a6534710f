#pragma once
// A modal window of sales with one table, in whose rows the user ticks and types; none comes or goes. The
// dialog derives from RowsDialog<itself> and has
//
//   static constexpr int16_t kTable;
//   struct Row;                                 the cells of one row
//   static std::vector<TableField> Columns();
//   size_t RowCount() const;
//   Row RowAt(size_t row) const;
//   void OnCellChanged(size_t row, int16_t column, const Row& cells);   takes it up, then ShowRows

#include "host/books/catalogmodel/currency.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/linetable.h"
#include "src/framework/module.h"

// "(EUR)"
inline Util::TString InBrackets(const CCurrency& currency) {
    return currency.IsValid() ? Util::TString("(") + currency.GetCode() + ")" : Util::TString();
}

template <class Dialog>
class RowsDialog : public CFormIF {
  public:
    // The dialog may have its own.
    void OnRowEntered(size_t /*row*/) {}
    bool MayEditRow(size_t /*row*/) { return true; }

  protected:
    bool Run(int16_t layout, const std::vector<FieldEntry>& fields, FormWinTag* parent = nullptr) {
        int16_t button = kObjCancel;
        FormWinCreate(GetTabrixInstance(), layout, &Proc, nullptr, FormWinGetWindow(parent),
                      static_cast<CFormIF*>(this), 1, &button, fields);
        return button == kObjOk;
    }

    TevraTableTag* GetTable() const { return FormWinGetObjRefHandle(m_hFormWin, Dialog::kTable); }
    void ShowColumn(int16_t column, bool isShown) const {
        isShown ? TableShowColumn(GetTable(), column, 1) : TableHideColumn(GetTable(), column, 1);
    }

    // As RowAt has them now, the current one too.
    void ShowRows() {
        TevraTableTag* table = GetTable();
        if (!table) return;
        if (table->rowBuffer) Bind(table->currentRow, table->rowBuffer);
        TableSetTotRows(table, int64_t(Self().RowCount()));
        TableRedrawFields(table, ~uint64_t{0}, table->currentRow, 1);
        TableInval(table, 0, 0);
    }

    static Dialog& DialogOf(TevraTableTag* table) {
        return *static_cast<Dialog*>(
            static_cast<CFormIF*>(FormWinGetRefCon(FormWinGetHandleFromTable(table))));
    }

    static int64_t TableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
        using Row = typename Dialog::Row;
        Dialog& dialog = DialogOf(table);
        const auto row = size_t(table->currentRow);
        switch (message) {
            case kTableDescribe:
                return TableSetOffsets(table, Dialog::Columns());
            case kTableNewBuffer:
                return reinterpret_cast<int64_t>(new Row);
            case kTableFreeBuffer:
                delete reinterpret_cast<Row*>(w);
                return 1;
            case kTableCount:
                return int64_t(dialog.RowCount());
            case kTableBindRow:
                dialog.Bind(w, reinterpret_cast<void*>(l));
                return 0;
            case kTableEnterRow:
                if (row < dialog.RowCount()) dialog.OnRowEntered(row);
                return 0;
            case kTableIsEditable:
                return row >= dialog.RowCount() || !dialog.MayEditRow(row);
            case kTableCellChanged:
                dialog.OnCellChanged(row, int16_t(l), Row(*static_cast<const Row*>(table->rowBuffer)));
                return 0;
            default:
                return 0;
        }
    }

  private:
    Dialog& Self() { return static_cast<Dialog&>(*this); }
    void Bind(int64_t row, void* buffer) {
        using Row = typename Dialog::Row;
        *static_cast<Row*>(buffer) = size_t(row) < Self().RowCount() ? Self().RowAt(size_t(row)) : Row();
    }
};
