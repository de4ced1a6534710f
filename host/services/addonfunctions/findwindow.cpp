#include "host/services/addonfunctions/findwindow.h"

#include <functional>
#include <memory>

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/namestory.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/picklist.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "host/screen/screenengine/view.h"

namespace {

constexpr int16_t kLayout = 5200, kKind = 1, kName = 2, kNumber = 3, kFrom = 4, kTo = 5, kAmount = 7;
constexpr int kMostRows = 500, kWithTextSelected = 2;

// No line of a journal entry stands for all of it: what it comes to is the sum of its debits.
#define JOURNAL "8"
static_assert(TVIEW_GENJRNL == 8);
#define DEBITS \
    "(SELECT sum(max(foreignAmount, 0)) FROM line own WHERE own.master = line.master AND own.place >= 0)"
#define WORTH                                                                                     \
    "SELECT master FROM line INDEXED BY line_amount WHERE place = 0 AND foreignAmount IN (?, ?) " \
    "AND view <> " JOURNAL                                                                        \
    " UNION ALL SELECT master FROM line INDEXED BY line_kind WHERE place = 0 AND view = " JOURNAL \
    " AND " DEBITS " = ?"

enum ObjectId : int16_t { kTable = 6, kFind = kObjOk, kOpen = 102 };

PickListTag* AllKinds() {
    PickListTag* kinds = PickListNew();
    for (int16_t view = 1; view < TVIEW_TOTVIEWS; ++view) {
        Util::TString name = HostText(kTextsViewNames, view);
        if (!name.IsEmpty() && view != TVIEW_GENERIC) PickListAddItem(kinds, view, name);
    }
    PickListSortItems(kinds, 0, 0);
    kinds->items.insert(kinds->items.begin(), {TVIEW_ANY, "All kinds"});
    kinds->ifEmptied = TVIEW_ANY;
    return kinds;
}

class FindWindow : SmallWindow<FindWindow>, CNotify<CNotifyDataTransChanged> {
    friend class SmallWindow<FindWindow>;

  public:
    explicit FindWindow(int32_t view) : m_view(view) {}

    bool Open() {
        return FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 0, nullptr,
                             {{kKind, kFieldPickList, &m_view, m_kinds.get()},
                              {kName, kFieldElement, &m_name},
                              {kNumber, kFieldString, &m_document},
                              {kFrom, kFieldDate, &m_from},
                              {kTo, kFieldDate, &m_to},
                              {kAmount, kFieldAmount, &m_amount},
                              {kTable, FieldEntry::Table(0, &RowsProcedure)}}) != nullptr;
    }

    static void Show(FormWinTag* window, int32_t view) {
        auto* find = static_cast<FindWindow*>(FormWinGetRefCon(window));
        find->m_view = view;
        find->Search();
        FormWinRefresh(window);
        ChooseWindow(FormWinGetWindow(window));
        FormWinSelectObj(window, kKind, kWithTextSelected);
    }

    static void ShowName(FormWinTag* window, const CName& name) {
        auto* find = static_cast<FindWindow*>(FormWinGetRefCon(window));
        find->m_name = name;
        Show(window, find->m_view);
    }

  private:
    struct Row {
        uint32_t recNum = 0;
        TViewType view = TVIEW_ANY;
        DateType32 date;
        Util::TString kind, document, name, memo;
        BalType amount = refBalEmptyDollar();
    };

    // --- What fits ---

    // Every field that is filled in narrows the search by its own condition.
    void Search() {
        m_found.clear();
        std::string text = "SELECT master, view, date, document, name, memo, iif(view = " JOURNAL ", " DEBITS
                           ", foreignAmount) FROM line WHERE place = 0";
        std::vector<std::function<void(Sql&, int)>> values;
        auto narrow = [&](bool isWanted, const char* condition, auto... wanted) {
            if (!isWanted) return;
            text += condition;
            (values.push_back([wanted](Sql& sql, int position) { sql.Bind(position, wanted); }), ...);
        };
        constexpr char kAfterAnyLetter[] = "\xF4\x8F\xBF\xBF";
        const std::string document = m_document.c_str();
        // The plus keeps the search from going through a whole kind when it can go by something rarer.
        const bool hasRarer = m_name.IsValid() || !document.empty() || m_amount.HasFigure();
        narrow(m_view != TVIEW_ANY, hasRarer ? " AND +view = ?" : " AND view = ?", m_view);
        if (m_name.IsValid()) text += " AND master IN (" + MastersThatName(m_name) + ")";
        narrow(!document.empty(), " AND document BETWEEN ? AND ?", document, document + kAfterAnyLetter);
        narrow(!m_from.IsZero(), " AND date >= ?", m_from.AsULong());
        narrow(!m_to.IsZero(), " AND date <= ?", m_to.AsULong());
        narrow(m_amount.HasFigure(), " AND master IN (" WORTH ")", m_amount, BalNegate(m_amount),
               BalAbs(m_amount));
        text += " ORDER BY date DESC, master DESC LIMIT " + std::to_string(kMostRows);

        Sql row(text.c_str());
        int position = 0;
        for (const auto& bind : values) bind(row, ++position);
        while (row.Next()) m_found.push_back(Read(row));
    }

    Row Read(const Sql& row) const {
        Row found;
        found.recNum = uint32_t(row.Int(0));
        found.view = TViewType(row.Int(1));
        found.kind = PickListGetText(m_kinds.get(), int16_t(found.view));
        found.date.Set(uint32_t(row.Int(2)));
        found.document = row.Text(3);
        found.name = CName(int32_t(row.Int(4))).GetQualifiedName();
        found.memo = row.Text(5);
        found.amount = BalAbs(row.Balance(6, kBalEmpty));
        return found;
    }

    void SearchAgain() {
        Search();
        TableReinit(FormWinGetObjRefHandle(m_window, kTable), 1);
    }

    void OpenChosen() {
        if (m_found.empty()) return;
        const size_t row = ChosenRow(m_window, kTable);
        const Row& found = m_found[row < m_found.size() ? row : 0];
        GetFormsLibrary().EditTransaction(found.recNum, found.view);
    }

    // --- Its events ---

    void Notify(const CNotifyDataTransChanged* data) override {
        if (data->kind == kTransRecorded || data->kind == kTransDeleted) SearchAgain();
    }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        switch (event) {
            case kFormCreate:
                m_window = window;
                return 0;
            case kFormGetData:
                Search();
                return 0;
            case kFormDataChanged:
                SearchAgain();
                return 0;
            case kFormObjClick:
                if (object == kOpen) OpenChosen();
                return object == kOpen || object == kFind ? kClickHandled : kClickDefault;
            case kFormDestroy:
                delete this;
                return 0;
            default:
                return 0;
        }
    }

    // --- Its table: cells are entered to choose a row, and never changed ---

    static std::vector<TableField> Columns() {
        return {{kFieldDate, &CellAt<&Row::date>},       {kFieldString, &CellAt<&Row::kind>},
                {kFieldString, &CellAt<&Row::document>}, {kFieldString, &CellAt<&Row::name>},
                {kFieldString, &CellAt<&Row::memo>},     {kFieldAmount, &CellAt<&Row::amount>}};
    }
    size_t RowCount() const { return m_found.size(); }
    Row RowAt(size_t row) const { return m_found[row]; }
    int64_t AnswerTable(TevraTableTag*, PopMsgTag message, int64_t, int64_t l) {
        switch (message) {
            case kTableIsEditable:
                return 1;
            case kTableKey: {
                if (*reinterpret_cast<KeyEvenInfoTag*>(l)->key != kKeyEnter) return 0;
                OpenChosen();
                return 1;
            }
            case kTableOpenRow:
                OpenChosen();
                return 1;
            default:
                return 0;
        }
    }

    struct FreePickList {
        void operator()(PickListTag* list) const { PickListDelete(list); }
    };
    const std::unique_ptr<PickListTag, FreePickList> m_kinds{AllKinds()};
    FormWinTag* m_window = nullptr;
    std::vector<Row> m_found;

    // What is searched for; empty ones let everything through.
    int32_t m_view;
    CName m_name;
    Util::TString m_document;
    DateType32 m_from, m_to;
    BalType m_amount = refBalEmptyDollar();
};

}  // namespace

void DoFind(uint32_t view, int16_t, void*) {
    const int32_t kind = view == kFindAnyKind ? int32_t(TVIEW_ANY) : int32_t(view);
    if (HWND open = FindOurWindow(kFormWindow, kLayout, GetKXWinInstance()))
        return FindWindow::Show(FormWinHandleFromWindow(open), kind);
    auto window = std::make_unique<FindWindow>(kind);
    if (window->Open()) window.release();  // it goes with its form window
}

void FindOfName(uint32_t view, const CName& name) {
    DoFind(view);
    FormWinTag* window = FrontFormWindow();
    if (window && window->layout == kLayout) FindWindow::ShowName(window, name);
}
