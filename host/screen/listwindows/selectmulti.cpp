/*
 * Lets the user tick records of a list in a table and gives back the numbers of the ticked ones.
 * Run copies the records of the view into m_rows, opens the window and turns the rows into a set
 * again when it was closed with OK. While it is open, the table draws from copies of the rows,
 * AnswerTable writes each changed tick back, and Answer ticks or clears all of them at once.
 */
#include "host/screen/listwindows/selectmulti.h"

#include "host/books/recordelements/edlistelement.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"

namespace {

constexpr int16_t kLayout = 31301;
enum ObjectId : int16_t { kTable = 1, kPrompt = 2, kSelectAll = 101, kClearAll = 102 };

class SelectionWindow : SmallWindow<SelectionWindow> {
    friend class SmallWindow<SelectionWindow>;

  public:
    SelectionWindow(const char* title, const char* prompt) : m_title(title), m_prompt(prompt) {}

    bool Run(EdListTag* list, int16_t view, std::set<int32_t>& chosen) {
        const std::unique_ptr<CAbstractEdListElement> record(EdListInstantiateClass(list, 0));
        EdListViewIter records(list, view, kLeaveHiddenOut);
        for (bool more = records.First(*record); more; more = records.Next(*record))
            m_rows.push_back(
                {chosen.contains(record->GetRecNum()), record->GetQualifiedName(), record->GetRecNum()});

        int16_t button = 0;
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, &button,
                      {{kTable, FieldEntry::Table(0, &RowsProcedure)}});
        // Returning before the set is touched is what leaves it unchanged for a user who cancels.
        if (button != kObjOk) return false;
        // The set is built anew from the rows, so a number that the view doesn't show drops out:
        // with 3 and 7 chosen, a view of 3 and 5 and both ticked, the result is 3 and 5.
        chosen.clear();
        for (const Row& row : m_rows) {
            if (row.isChosen) chosen.insert(row.recNum);
        }
        return true;
    }

  private:
    struct Row {
        uint8_t isChosen = 0;
        Util::TString name;
        int32_t recNum = 0;
    };
    static std::vector<TableField> Columns() {
        return {{kFieldCheckColumn, &CellAt<&Row::isChosen>}, {kFieldTextShown, &CellAt<&Row::name>}};
    }
    size_t RowCount() const { return m_rows.size(); }
    // A copy, so a tick made in the table doesn't reach m_rows by itself; AnswerTable has to bring
    // it there.
    Row RowAt(size_t row) const { return m_rows[row]; }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        if (event == kFormCreate) {
            FormWinSetTitle(window, m_title);
            FormWinSetObjTitle(window, kPrompt, m_prompt);
        }
        if (event == kFormObjClick && (object == kSelectAll || object == kClearAll)) {
            for (Row& row : m_rows) row.isChosen = object == kSelectAll;
            // The table shows what it has drawn, so it must be told that the rows behind it have
            // changed.
            TableRefreshInPlace(window, kTable);
        }
        return 0;
    }
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t) {
        // The cast turns a negative row into a huge one, so the one comparison refuses both ends.
        if (message == kTableCellChanged && size_t(w) < m_rows.size())
            m_rows[size_t(w)].isChosen = static_cast<Row*>(table->rowBuffer)->isChosen;
        return 0;
    }

    // Borrowed from the caller, whose texts must last until Run returns.
    const char *m_title, *m_prompt;
    std::vector<Row> m_rows;
};

}  // namespace

bool EdListSelectMulti(EdListTag* list, int16_t view, std::set<int32_t>& chosen, const char* title,
                       const char* prompt) {
    return SelectionWindow(title, prompt).Run(list, view, chosen);
}
