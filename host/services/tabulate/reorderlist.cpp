// "Reorder List": what runs low, by item or by site. Its ticked lines go to the command "auto_po". It is read
// anew whenever it comes to the front.

#include <set>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "host/services/tabulate/reportdef.h"

namespace {

// The site is the second column of the table, counted from 0; the number has to follow the order
// in Columns.
constexpr int16_t kLayout = 31200, kSiteColumn = 1;
enum ObjectId : int16_t { kTable = 1, kByItem, kBySite, kCreate };

// Belongs to its window.
class ReorderList : SmallWindow<ReorderList> {
    // Answer and its fellows are private, and the base class needs access to call them.
    friend class SmallWindow<ReorderList>;

  public:
    // Keeps to one window: if it is open already it is brought forward, and no second list is
    // made.
    static int32_t Open(const CArguments&, const KXCommandMap*) {
        if (HWND open = FindOurWindow(kFormWindow, kLayout, GetKXWinInstance()))
            return ChooseWindow(open), kOk;
        auto* list = new ReorderList;
        // Both radio buttons share this one field, so choosing one of them changes m_isBySite
        // directly.
        const FieldEntry grouping{kFieldRadio, &list->m_isBySite};
        FormWinCreate(
            GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, list, 0, nullptr,
            {{kByItem, grouping}, {kBySite, grouping}, {kTable, FieldEntry::Table(0, &RowsProcedure)}});
        return kOk;
    }

  private:
    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        // Ticking a line also changes data but leaves the grouping alone, so changes in the table
        // don't cause another reading.
        const bool isRegrouped = event == kFormDataChanged && object != kTable;
        if (event == kFormCreate || event == kFormActivate || isRegrouped) Read(window);
        if (event == kFormObjClick && object == kCreate) return Propose(), kClickHandled;
        // The object was made by Open and ends with its window. Nothing may touch a member after
        // this.
        if (event == kFormDestroy) delete this;
        return 0;
    }

    // While "auto_po" runs it has the report in hand.
    void Read(FormWinTag* window) {
        if (m_isProposing) return;
        // The choice counts only while multiple sites are in use; if they are switched off, the
        // list falls back to one line per item.
        const bool hasSites = StockPrefs().GetMultiSite(), isBySite = hasSites && m_isBySite;
        m_report = ReorderReport(isBySite);
        m_lines.clear();
        // Keeps positions in m_report.nodes rather than copies. The top and the site groups have
        // empty figures and drop out by the same test as items that need nothing.
        for (uint32_t index = 0; index < m_report.nodes.size(); ++index) {
            if (IsGTZero(m_report.CellOf(m_report.nodes[index], ReportDefTag::kToOrder)))
                m_lines.push_back(index);
        }
        for (int16_t choice : {kByItem, kBySite}) FormWinSetObjShown(window, choice, hasSites);
        (isBySite ? TableShowColumn : TableHideColumn)(FormWinGetObjRefHandle(window, kTable), kSiteColumn,
                                                       1);
        TableRefreshInPlace(window, kTable);
    }

    // Hands over the whole report together with the positions of the ticked nodes in it. Both are
    // passed as addresses, and the list of positions lives only until this method returns.
    void Propose() {
        std::vector<uint32_t> ticked;
        for (uint32_t line : m_lines) {
            if (!m_unticked.contains(KeyOf(line))) ticked.push_back(line);
        }
        CArguments arguments;
        arguments.PutKXLong_Ptr("ReportDefHandle", &m_report);
        arguments.PutKXLong_Ptr("Nodes", &ticked);
        // If the command brings this window to the front again, Read would replace the report and
        // the positions in use would point at other lines. The flag makes it leave everything as
        // it is until the command is back.
        m_isProposing = true;
        ExecuteCommand(CCommandAndArgs("kxw:auto_po", arguments));
        m_isProposing = false;
    }

    using Key = std::pair<int32_t, int32_t>;  // site and item
    // Positions change with each reading but record numbers don't, so ticks are remembered by
    // these. By item the parent is the top node with recNum 0: item 7 has the key {0, 7} there and
    // {3, 7} under site 3, and the two are ticked independently.
    Key KeyOf(uint32_t line) const {
        const ReportNode& node = m_report.nodes[line];
        return {m_report.nodes[node.parent].recNum, node.recNum};
    }

    struct Row {
        uint8_t isTicked = 0;
        Util::TString site, item, vendor;
        BalType point, onHand, onOrder, toOrder;
    };
    // One entry for each column, in the order of the layout, each bound to a field of Row.
    static std::vector<TableField> Columns() {
        return {{kFieldCheckColumn, &CellAt<&Row::isTicked>},  {kFieldTextShown, &CellAt<&Row::site>},
                {kFieldTextShown, &CellAt<&Row::item>},        {kFieldTextShown, &CellAt<&Row::vendor>},
                {kFieldQuantityShown, &CellAt<&Row::point>},   {kFieldQuantityShown, &CellAt<&Row::onHand>},
                {kFieldQuantityShown, &CellAt<&Row::onOrder>}, {kFieldQuantityShown, &CellAt<&Row::toOrder>}};
    }
    size_t RowCount() const { return m_lines.size(); }
    // Made afresh from the report on each call; only the tick comes from elsewhere, from
    // m_unticked.
    Row RowAt(size_t row) const {
        using enum ReportDefTag::Cell;
        const ReportNode& node = m_report.nodes[m_lines[row]];
        const Key key = KeyOf(m_lines[row]);
        const CItem item(node.recNum);
        return {!m_unticked.contains(key),
                CSite(key.first).GetName(),
                item.GetQualifiedName(),
                item.GetPrefVendor().GetName(),
                m_report.CellOf(node, kReorderPoint),
                m_report.CellOf(node, kOnHand),
                m_report.CellOf(node, kOnOrder),
                m_report.CellOf(node, kToOrder)};
    }
    int64_t AnswerTable(TevraTableTag*, PopMsgTag message, int64_t w, int64_t) {
        // The cast turns a negative row into a huge one, so this one comparison refuses both ends.
        if (message != kTableCellChanged || size_t(w) >= m_lines.size()) return 0;
        const Key key = KeyOf(m_lines[size_t(w)]);
        // Turns the tick round: erase returns 0 if the key wasn't there, and then it is put in.
        if (!m_unticked.erase(key)) m_unticked.insert(key);
        return 0;
    }

    ReportDefTag m_report;
    std::vector<uint32_t> m_lines;  // the nodes with something to order
    // Holds the exceptions, so a line that appears for the first time starts out ticked. Keys stay
    // when their line drops out, and it comes back unticked.
    std::set<Key> m_unticked;
    int32_t m_isBySite = 0;
    bool m_isProposing = false;
};

// A global object whose notification at startup makes the command "reorder_list" known.
struct AddCommand : CNotify<CNotifyInitMod> {
    void Notify(const CNotifyInitMod*) override {
        KXCommands.Add(new KXGenericCommand(GetKXWinInstance(), "reorder_list", &ReorderList::Open));
    }
} g_addCommand;

}  // namespace
