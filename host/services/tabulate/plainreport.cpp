/*
 * Shows a PlainReport in a window and sends it to the list printer. The form's list holds no rows:
 * it asks OnEvent for their count and has each one drawn from m_report, so the report is the one
 * source of what is seen. When a transaction changes, a report that can be made again is read anew
 * through the message loop. Button, menu and command all print through PrintReport.
 */
#include "host/services/tabulate/plainreport.h"

#include <algorithm>

#include "host/books/commonkit/colours.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/hostservices/notifications.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/printlists.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/listobject.h"

namespace {

constexpr int16_t kLayout = 31000, kTitle = 1, kSubtitle = 2, kRows = 3, kPrint = 4, kMenuPrint = 107;

// Belongs to its window.
class ReportWindow : public CFormIF, CNotify<CNotifyDataTransChanged> {
  public:
    // The choice is read from m_report, since the argument has been moved from by then. This needs
    // m_report to be declared before m_chosen.
    explicit ReportWindow(PlainReport report) : m_report(std::move(report)), m_chosen(m_report.chosen) {}

    HWND Open() {
        // The list works on m_chosen itself through this pointer, so the window object must stay
        // where it is while the form is open.
        return FormWinGetWindow(FormWinCreate(GetKXWinInstance(), kLayout, &OwningProc, nullptr, nullptr,
                                              this, 0, nullptr, {{kRows, kFieldList, &m_chosen}}));
    }

  private:
    bool OnCreate(FormWinTag* window) override {
        const bool hasSubject = !m_report.subtitle.IsEmpty();
        FormWinSetTitle(window, hasSubject ? m_report.title + " - " + m_report.subtitle : m_report.title);
        FormWinSetObjTitle(window, kTitle, m_report.title);
        FormWinSetObjTitle(window, kSubtitle, m_report.subtitle);
        constexpr int32_t kRowsAbove = 5;
        // Leaves up to five rows in view above the chosen one: row 12 puts row 7 on top, and row 3
        // starts at 0.
        FormWinGetObjHandle(window, kRows)->list->top = std::max(m_chosen - kRowsAbove, 0);
        return true;
    }
    bool OnIsFormDirty() override { return false; }

    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        if (id != kPrint) return kClickDefault;
        PrintReport(m_report);
        return kClickHandled;
    }
    int32_t PrintCommand(const CArguments&, const KXCommandMap*) { return PrintReport(m_report), kOk; }

    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t, int64_t d1, int64_t) override {
        switch (event) {
            case kFormListCount:
                return int64_t(m_report.rows.size());
            case kFormListDraw:
                return Draw(*reinterpret_cast<ListObjDrawTag*>(d1)), 0;
            case kFormListOpen:
                return OpenChosenRow(), kClickHandled;
            case kFormCommands:
                return reinterpret_cast<KXCommandMap*>(d1)->Add(
                    new KXGenericCommand(GetKXWinInstance(), "print", {this, &ReportWindow::PrintCommand}));
            case kFormMenuState:
                return GlueEnableMenuItem(reinterpret_cast<SetMenuStateTag*>(d1)->menu, kMenuPrint), 0;
            case kFormMenuCommand:
                // Gives 1 for the print item whatever the printer answered, and 0 for other items.
                return d1 == kMenuPrint && (PrintReport(m_report), true);
            default:
                return 0;
        }
    }

    void OpenChosenRow() const {
        // With nothing chosen m_chosen may be -1, which becomes a huge number as size_t and so is
        // caught here as well.
        if (size_t(m_chosen) >= m_report.rows.size()) return;
        const TxnRecordIDType transaction = m_report.rows[size_t(m_chosen)].transaction;
        // Totals, remarks and headings have no record number and open nothing.
        if (transaction.recNum) GetFormsLibrary().EditTransaction(transaction.recNum, transaction.view);
    }

    void Draw(const ListObjDrawTag& part) const {
        constexpr int32_t kInset = 6;
        constexpr int16_t kLeft = 1, kRight = 2;
        // Null means that the titles are to be drawn, in the same columns as the rows.
        const PlainReport::Row* row = part.part == kListRow ? &m_report.rows[size_t(part.row)] : nullptr;
        const RECT& room = part.rect;
        part.device->SetFG(kColourText);
        if (row && row->isTotal) {
            part.device->MoveTo(room.left, room.top);
            part.device->LineTo(room.right, room.top);
        }
        part.device->SetBold(row && (row->isTotal || row->isHeading));
        int32_t total = 0, left = room.left;
        for (const PlainReport::Column& column : m_report.columns) total += column.width;
        // Stops at the shorter of the two, so a row may have fewer cells than there are columns.
        // Without columns the division by total isn't reached.
        for (size_t i = 0; i < m_report.columns.size() && (!row || i < row->cells.size()); ++i) {
            const PlainReport::Column& column = m_report.columns[i];
            // Widths are shares: of 640 in sum, a column of 120 gets 60 in a room of 320.
            const int32_t right = left + column.width * (room.right - room.left) / total;
            part.device->TextInBox({left + kInset, room.top, right - kInset, room.bottom},
                                   row ? row->cells[i] : column.title, column.isRight ? kRight : kLeft);
            left = right;
        }
    }

    // --- What changes meanwhile ---

    void Notify(const CNotifyDataTransChanged* data) override {
        const bool isDone =
            data->kind == kTransStored || data->kind == kTransDeleted || data->kind == kTransChangedToo;
        // The exchange comes last, so the mark is set only if a reading is posted. Further changes
        // until then find it set and post no second one.
        if (!isDone || !m_report.again || !m_hFormWin || std::exchange(m_isStale, true)) return;
        // The window may close before this runs. isGone is therefore captured by itself and asked
        // before this object is touched.
        MessageLoop::Post([this, isGone = m_hFormWin->isGone] {
            if (!*isGone) ReadAgain();
        });
    }

    // The same transaction stays chosen.
    void ReadAgain() {
        // Cleared before the reading, so that a change reported from here on posts another one.
        m_isStale = false;
        const bool isAnyChosen = size_t(m_chosen) < m_report.rows.size();
        const uint32_t chosen = isAnyChosen ? m_report.rows[size_t(m_chosen)].transaction.recNum : 0;
        // Moved out first, because the assignment to m_report would otherwise replace the function
        // while it is still needed. It is put back afterwards for the next change.
        auto again = std::move(m_report.again);
        m_report = again();
        m_report.again = std::move(again);
        const auto same =
            std::ranges::find(m_report.rows, chosen, [](const auto& row) { return row.transaction.recNum; });
        // If the transaction is gone, the choice stays at the same place but not past the end: row
        // 9 of what are now 8 rows becomes 7. An empty report gives -1.
        m_chosen = chosen && same != m_report.rows.end()
                       ? int32_t(same - m_report.rows.begin())
                       : std::min(m_chosen, int32_t(m_report.rows.size()) - 1);
        FormWinRefreshObj(m_hFormWin, kRows);
    }

    PlainReport m_report;
    int32_t m_chosen;
    bool m_isStale = false;
};

}  // namespace

HWND ShowReport(PlainReport report) {
    // The object isn't deleted here, as the window owns it from now on.
    return (new ReportWindow(std::move(report)))->Open();
}

bool PrintReport(const PlainReport& report) {
    PrintedList list{
        report.title, {{"", report.subtitle}, {"Printed on", DateToString(GetSystemDate())}}, {}, {}};
    // The title row must go in before the loop, which fills its cells through rows[0].
    list.rows.push_back({.cells = {}, .isTitle = true});
    for (const PlainReport::Column& column : report.columns) {
        list.columns.push_back({column.isRight});
        list.rows[0].cells.push_back(column.title);
    }
    // Totals and headings are both printed strong, as both are bold on the screen.
    for (const PlainReport::Row& row : report.rows)
        list.rows.push_back({.cells = row.cells, .isStrong = row.isTotal || row.isHeading});
    return SendToListPrinter(list);
}
