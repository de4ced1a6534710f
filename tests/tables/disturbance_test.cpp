// A user who does anything in any order, and a form that changes its lines, its columns and the choice of
// cell in the middle of it. Whatever happens, the table shows the form's lines and nothing that has gone.
#include <gtest/gtest.h>

#include <random>

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/view.h"
#include "tests/tables/purchaseform.h"

namespace {

using Acts = std::vector<std::function<void()>>;

// A form whose answers change the table while the table is asking. Act plays one step of the user,
// the messages it sets off lead to Disturb, and that may set off more. The choices come from one
// seeded generator, so the seed printed on failure leads back to the run. Odd seeds copy values,
// even ones use binders.
class Disturbed {
  public:
    explicit Disturbed(unsigned seed)
        : form(seed % 2 ? PurchaseForm::kValues : PurchaseForm::kBinders), m_random(seed) {
        for (PopMsgTag message : {kTableCellChanged, kTableEnterRow, kTableEnterCell, kTableLeaveCell}) {
            form.answers[message] = [this](int64_t, int64_t) { return Disturb(), 0; };
        }
        for (PopMsgTag message : {kTableValidateCell, kTableValidateRow, kTableIsEditable}) {
            // Zero lets a validation pass, and one time in six it is refused. The disturbance
            // comes first, so the answer may concern a row that has moved or gone by then.
            form.answers[message] = [this](int64_t, int64_t) { return Disturb(), Any(6) == 0; };
        }
    }

    void Act() {
        // Rows and columns are drawn only when an entry runs. The row to enter may be the blank
        // one or one beyond it: three lines give 0 to 4.
        const Acts acts{
            [this] { Input::EnterCell(form.table, Any(LineCount() + 2), AnyColumn()); },
            [this] { Input::TypeCell(form.table, Any(2) ? "3" : "x"); },
            [this] { Input::TypeCell(form.table, "7"); },
            [this] { Input::MoveFocus(form.window, Any(3) == 0); },
            [this] { Input::DeleteRow(form.table); },
            [this] { Input::InsertRow(form.table); },
            [this] { Input::ClickCell(form.table, Any(4), kBillable); },
            [this] { Input::Key(form.window, Any(2) ? kKeyDown : kKeyUp); },
            [this] { Input::Choose(TableGetObjHandle(form.table, kStatus), Any(2)); },
            [this] { FormWinValidateCurObj(form.window); },
            [this] { FormWinRestart(form.window); },
        };
        form.Do(acts[size_t(Any(int(acts.size())))]);
        // A step may leave several boxes open, and the next act needs the form in front again.
        while (OpenMessageBox* box = FrontMessageBox()) {
            form.Do([box] { AnswerMessageBox(box, 0); });
        }
    }

    PurchaseForm form;

  private:
    // Gives 0 to below - 1. Below must not be zero, so callers add to LineCount, which is zero for
    // an empty form.
    int Any(int below) { return int(m_random() % unsigned(below)); }
    int LineCount() const { return int(form.lines.size()); }
    int16_t AnyColumn() { return int16_t(1 + Any(8)); }

    void Disturb() {
        // The calls below send messages that lead back here. At depths 0, 1 and 2 one message in
        // four acts; at 3 none does, so the nesting ends.
        if (m_depth > 2 || Any(4) != 0) return;
        const Acts acts{
            [this] { TableInsertRows(form.table, Any(LineCount() + 1), 1 + Any(2)); },
            [this] { TableDeleteRows(form.table, Any(LineCount() + 1), 1, 1); },
            [this] { TableReinit(form.table, 1 + Any(2)); },
            [this] { TableRefreshInPlace(form.window, 20); },
            [this] { TableSelectRow(form.table, Any(6), Any(2), int16_t(Any(8) - 1), 0); },
            [this] { TableDataChanged(form.table, AnyColumn()); },
            [this] { TableDisableColumn(form.table, AnyColumn(), 0); },
            [this] { TableEnableColumn(form.table, AnyColumn()); },
        };
        ++m_depth;
        acts[size_t(Any(int(acts.size())))]();
        --m_depth;
    }

    std::mt19937 m_random;
    int m_depth = 0;
};

}  // namespace

TEST(TableLines, StayWholeWhateverHappensInTheMiddleOfAChange) {
    for (unsigned seed = 0; seed < 100; ++seed) {
        Disturbed table(seed);
        for (int n = 0; n < 100; ++n) {
            table.Act();
            PurchaseForm& form = table.form;
            // The counts must agree before the loop may use row as an index into lines.
            ASSERT_EQ(TableGetTotRows(form.table), int64_t(form.lines.size())) << seed;
            for (int64_t row = 0; row < TableGetTotRows(form.table); ++row) {
                if (row == form.table->currentRow) continue;  // may hold what is not stored yet
                ASSERT_EQ(form.CellText(row, kItem), form.lines[size_t(row)]->item.c_str()) << seed;
            }
        }
    }
}
