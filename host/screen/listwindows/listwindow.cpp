/*
 * Shows the records of one list as rows of a table and turns buttons, menus and opened rows into
 * calls on that list. Open reads the columns and creates the form window; from then on form events
 * come to Answer and table messages to AnswerTable. Rows are read through ShownRecord buffers,
 * which BindRow points at a record by its number. News of changed records is gathered into one
 * posted ReadAgain, which reads the list and finds the chosen record again. The commands at the
 * end open these windows, or the form of one record, by name.
 */
#include "host/screen/listwindows/listwindow.h"

#include <algorithm>
#include <array>
#include <map>
#include <utility>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/balances.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/recordelements/leftout.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/edlistmenus.h"
#include "host/screen/listwindows/edlistwindows.h"
#include "host/screen/listwindows/recordbinder.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"

namespace {

constexpr int16_t kFirstResource = 5100;  // a list's window has the number of the list on top of this

enum ObjectId : int16_t {
    kTable = 1,
    kWithInactive = 2,
    // The buttons run without a gap from here to kPriceRules: Answer tests them as a range, and
    // RunMenuItem finds them by their distance from kNew.
    kNew = 101,
    kEdit = 102,
    kDelete = 103,
    kUse = 104,
    kPriceRules = 105,
    kResult = 106  // of the fiscal year, below the accounts
};

constexpr int32_t kMenuNew = 30690;  // Edit and Delete follow, as the buttons do
constexpr int32_t kRegister = 185;   // "Use Register", of accounts

// A layout may have no more columns than this, for the cells, binders and slots are arrays of this
// size.
constexpr size_t kMostColumns = 6;
constexpr int16_t kTexts = 2095, kTextResult = 70, kTextNoneChosen = 71;

// A record as the cells of one row read it. Cells are entered to choose a row, and never changed.
struct ShownRecord {
    std::unique_ptr<CAbstractEdListElement> record;
    std::unique_ptr<FOBinderVoidStar> cells[kMostColumns];
    // The same pointers that `cells` owns, plain, as the slots hand them out.
    FOBinderVoidStar* binders[kMostColumns] = {};
    std::map<int32_t, BalType>* balances = nullptr;  // of accounts, which may sum up a year

    // Four spaces for each level: a record two levels down has eight before its name. Only the
    // list of names marks its inactive records in the text.
    Util::TString GetIndentedName() {
        constexpr size_t kIndent = 4;
        const bool isMarked = record->GetEdListType() == kNameList && record->GetIsHidden();
        const char* mark = isMarked ? " (inactive)" : "";
        return (std::string(kIndent * size_t(record->GetSubLevel()), ' ') + record->GetName() + mark).c_str();
    }
    // The balance of an account is worked out at the first request and then kept in the window's
    // map until ReadRecords empties it. Other lists are asked each time.
    BalType GetBalance() {
        if (record->GetEdListType() != kAccntList) return record->GetListBalance();
        // Whether the entry is new decides, not its value, so a balance of zero also counts as
        // known.
        const auto [place, isNew] = balances->try_emplace(record->GetRecNum());
        if (isNew) place->second = record->GetListBalance();
        return place->second;
    }
    // A binder needs a setter as well as a getter; these two refuse whatever is entered, so the
    // shown name and balance cannot be written back.
    HRESULT RefuseName(const Util::TString&, CBFunctor0) { return kErrFailure; }
    HRESULT RefuseBalance(const BalType&, CBFunctor0) { return kErrFailure; }
};

// Makes one plain function for each column, with the number of the column built in: the slot at 2
// returns binders[2] of whatever row it is given. The plus sign turns the lambda into a function
// pointer, which works only as long as it captures nothing.
template <size_t... numbers>
constexpr std::array<CellSlot, sizeof...(numbers)> MakeSlots(std::index_sequence<numbers...>) {
    return {CellSlot(+[](void* row) { return static_cast<ShownRecord*>(row)->binders[numbers]; })...};
}
constexpr auto kSlots = MakeSlots(std::make_index_sequence<kMostColumns>());

// The window of one list. Once Open has succeeded the object belongs to its form window and
// deletes itself at kFormDestroy, so nobody else may keep or delete it.
class ListWindow : SmallWindow<ListWindow>,
                   CNotify<CNotifyDataEdListElementForUI>,
                   CNotify<CNotifyDataAccntBalChanged> {
    friend class SmallWindow<ListWindow>;

  public:
    explicit ListWindow(EdListTag* list) : m_list(list) {}

    bool Open(int16_t layout) {
        ReadColumns(layout);  // the rows are made before the table asks for its columns
        // The check box is bound to m_withInactive itself; kFormDataChanged then has the records
        // read again, and ReadRecords looks at the flag.
        return FormWinCreate(GetKXWinInstance(), layout, &MenuProcedure, nullptr, nullptr, this, 0, nullptr,
                             {{kTable, FieldEntry::Table(0, &TableProcedure)},
                              {kWithInactive, kFieldCheck, &m_withInactive}}) != nullptr;
    }

  private:
    // --- The rows ---

    void ReadRecords() {
        m_records.clear();
        // The balances go together with the rows, or an account whose balance has changed would
        // still show the old sum.
        m_balances.clear();
        ShowResult();
        for (int32_t recNum : m_list->Order()) {
            if (m_withInactive || !IsLeftOut(m_list, recNum)) m_records.push_back(recNum);
        }
    }

    void ShowResult() {
        // A layout that has no such object is left as it is.
        if (!FormWinGetObjHandle(m_window, kResult)) return;
        Util::TString text = HostText(kTexts, kTextResult);
        text.FormatParams(text, DateToString(FirstDateOfFisYear()).c_str(),
                          Money2Str(ResultOfFiscalYear()).c_str());
        FormWinSetObjTitle(m_window, kResult, text);
    }

    void ReadColumns(int16_t resource) {
        const ResourceNode* columns = FindResource(GetKXWinInstance(), kResColumns, resource);
        if (!columns) return;
        for (const ResourceNode& column : columns->children) {
            m_columns.push_back(m_fields.Find(m_list->Definition().fields, column));
            // A column for which no stored field is found is the balance, so it gets the kind of
            // an amount here. NewRow and HideUnusedColumns know it by the same missing field.
            if (!m_columns.back().field) m_columns.back().kind = kFieldAmount;
        }
    }

    void Describe(TevraTableTag* table) {
        std::vector<TableField> fields;
        for (const ShownFields::Shown& column : m_columns) {
            // The size before the push is the number of this column, so the third one gets
            // kSlots[2].
            fields.push_back({int16_t(column.kind), kSlots[fields.size()], column.extra});
        }
        TableSetOffsets(table, fields);
    }

    void HideUnusedColumns(TevraTableTag* table) const {
        // Describe adds the fields in the order of m_columns, so one index serves for both. The
        // balance has no field and is passed over.
        for (size_t i = 0; i < m_columns.size(); ++i) {
            const EdListField* field = m_columns[i].field;
            if (field && !IsFieldUsed(*m_list, *field)) TableHideColumn(table, table->fields[i].id, 0);
        }
    }

    // Makes a buffer through which the table reads one row at a time. The cells are tied to the
    // record of the buffer, so BindRow only has to give that record another number. The table
    // holds the buffer as an integer and returns it with kTableFreeBuffer, where it is deleted.
    int64_t NewRow() {
        auto* row = new ShownRecord;
        row->balances = &m_balances;
        row->record.reset(EdListInstantiateClass(m_list, 0));
        const EdListField* name = &m_list->Definition().fields.name;
        for (size_t i = 0; i < m_columns.size(); ++i) {
            FOBinderVoidStar* cell = nullptr;
            // The name is recognised by the address of its field in the definition. It has its own
            // getter, for the indentation and the mark.
            if (m_columns[i].field == name) {
                cell =
                    MakeBinder<Util::TString>(row, &ShownRecord::GetIndentedName, &ShownRecord::RefuseName);
            } else if (m_columns[i].field) {
                cell = new RecordBinder(*row->record, *m_columns[i].field);
            } else {
                cell = MakeBinder<BalType>(row, &ShownRecord::GetBalance, &ShownRecord::RefuseBalance);
            }
            row->cells[i].reset(cell);
            row->binders[i] = cell;
        }
        return reinterpret_cast<int64_t>(row);
    }

    // The row behind the last is empty: it has not even the first type.
    void BindRow(CAbstractEdListElement& record, size_t row) const {
        constexpr int64_t kNoType = -1;
        // A negative row became a very large one in the cast to size_t, so this one test also
        // covers it.
        const bool isThere = row < m_records.size();
        const EdListField* type = m_list->Definition().type;
        record.SetRecNum(isThere ? m_records[row] : 0);
        if (!isThere && type) record.PutNumber(*type, kNoType);
    }

    // What `w` and `l` hold depends on the message: to bind a row they are its number and the
    // buffer, to free a buffer `w` is the buffer itself.
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
        switch (message) {
            case kTableDescribe:
                Describe(table);
                return 0;
            case kTableNewBuffer:
                return NewRow();
            case kTableFreeBuffer:
                delete reinterpret_cast<ShownRecord*>(w);
                return 1;
            case kTableCount:
                return int64_t(m_records.size());
            case kTableBindRow:
                BindRow(*reinterpret_cast<ShownRecord*>(l)->record, size_t(w));
                return 0;
            case kTableIsEditable:
                return 1;
            case kTableOpenRow:
                // Opening a row uses the record where the list defines a use, and edits it
                // otherwise.
                Click(m_list->Definition().use ? kUse : kEdit);
                return 1;
            default:
                return 0;
        }
    }

    // --- What its buttons do ---

    void Click(int16_t button) {
        if (button == kNew) {
            // After a save this stays set until ReadAgain takes it and looks for the new record.
            // If nothing was saved it is cleared at once, or the next change from elsewhere would
            // be taken for the addition.
            m_isAdding = true;
            if (!Edit(nullptr)) m_isAdding = false;
            return;
        }
        // Only what is marked is deleted, not what would be the first.
        const size_t row = button == kDelete ? size_t(FormWinGetObjRefHandle(m_window, kTable)->currentRow)
                                             : ChosenRow(m_window, kTable);
        // This covers an empty list, the empty row behind the last, and no mark at all, since a
        // negative row is very large as a size_t.
        if (row >= m_records.size()) return KXWarnMsgO(0, KX_HERE, HostText(kTexts, kTextNoneChosen));
        // An object of its own, because the record in a row buffer changes its number whenever the
        // table binds another row.
        std::unique_ptr<CAbstractEdListElement> chosen(EdListInstantiateClass(m_list, m_records[row]));
        if (button == kEdit) Edit(chosen.get());
        if (button == kDelete) EdListAskAndDelete(*chosen);
        if (button == kPriceRules) ShowPriceRules(*chosen);
        if (button == kUse) m_list->Definition().use(*chosen);
    }

    // Null: a new one. The next one begins when the list has taken up this one, whose type it has.
    bool Edit(CAbstractEdListElement* record) {
        bool wantsNext = false;
        // An existing record is opened with view 0; only a new one begins with the view that
        // GoOnWithTypeOf has kept.
        const bool isSaved = EdListEditInList(m_list, record ? int16_t(0) : m_viewOfNext, record,
                                              FormWinGetWindow(m_window), wantsNext);
        // Posted, not called, so that this edit has returned before the next begins. Calling Click
        // from here would nest one edit in another for each record added.
        if (wantsNext) FormMgrPostBtnClick(m_window->manager, kClickDefault, kNew, 0);
        return isSaved;
    }

    // Who enters his vendors goes on with vendors. Of items, only parts and assemblies come in rows.
    void GoOnWithTypeOf(int32_t recNum) {
        const std::unique_ptr<CAbstractEdListElement> added(EdListInstantiateClass(m_list, recNum));
        const int16_t view = added->GetView();
        // A view is the type plus one. After an assembly the next new item is an assembly again;
        // after an item of any type not named here the view goes back to 0. In other lists the
        // view is always kept.
        const bool isRare =
            m_list->Definition().number == kItemList && view != KxEnumerations::kItemInventory + 1 &&
            view != KxEnumerations::kItemAssembly + 1 && view != KxEnumerations::kItemNonInventory + 1;
        m_viewOfNext = isRare ? int16_t(0) : view;
    }

    static void ShowPriceRules(const CAbstractEdListElement& record) {
        CArguments arguments;
        // The name of the argument tells the command which kind of record it gets; whatever is not
        // an item goes as "Name".
        arguments.PutEdListElem(record.GetEdListType() == kItemList ? "Item" : "Name", record);
        ExecuteCommand(CCommandAndArgs("kxw:price_rules_for", arguments));
    }

    // --- Its menu ---

    static int64_t MenuProcedure(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t id,
                                 int64_t d1, int64_t d2) {
        auto* self = static_cast<ListWindow*>(FormWinGetRefCon(window));
        if (event == kFormContextMenu) {
            // Kept in the object because the command comes in a later event. A new context menu
            // replaces the one before, and so frees one that was closed without a choice.
            self->m_menu = std::make_unique<MenuInfo>(kEdListMenu, GetKXWinInstance(), false, true);
            return reinterpret_cast<int64_t>(self->m_menu.get());
        }
        // There is no return here, so this event goes on to Procedure as well.
        if (event == kFormMenuState) self->SetMenuState(*reinterpret_cast<SetMenuStateTag*>(d1));
        // This has to stand before the general menu command below, which looks the number up in
        // the context menu and does nothing when there is none.
        if (event == kFormMenuCommand && d1 == kRegister) return self->OpenRegister();
        if (event == FormEventType(kWmHighlighted))
            return self->TellHighlighted(*reinterpret_cast<HighLightInfo*>(d1));
        if (event == kFormMenuCommand) return self->RunMenuItem(int32_t(d1));
        return Procedure(window, event, object, id, d1, d2);
    }

    // An empty name comes back for another list, for no chosen row and for a name that is not a
    // customer, so callers test IsValid.
    CName ChosenCustomer() const {
        const size_t row = ChosenRow(m_window, kTable);
        if (m_list->Definition().number != kNameList || row >= m_records.size()) return CName();
        const CName name(m_records[row]);
        return name.GetType() == KxEnumerations::kNameCustomer ? name : CName();
    }

    // The same for accounts: without a chosen row in the list of accounts, an empty one.
    CAccnt ChosenAccnt() const {
        const size_t row = ChosenRow(m_window, kTable);
        const bool isAccnt = m_list->Definition().number == kAccntList && row < m_records.size();
        return isAccnt ? CAccnt(m_records[row]) : CAccnt();
    }
    // What is opened from here begins with it.
    bool TellHighlighted(HighLightInfo& info) const {
        constexpr int32_t kAccnt = 5;
        // ChosenRow may answer with the first row although none is marked, so the mark is tested
        // by itself. Otherwise what MarkNothing does would have no effect here.
        const bool isMarked = FormWinGetObjRefHandle(m_window, kTable)->currentRow >= 0;
        const CAccnt account = isMarked ? ChosenAccnt() : CAccnt();
        if (account.IsValid()) info = {kAccnt, account.GetRecNum()};
        return account.IsValid();
    }
    bool OpenRegister() const {
        CArguments arguments;
        arguments.PutEdListElem("Account", ChosenAccnt());
        ExecuteCommand(CCommandAndArgs("kxw:OpenAccountRegister", arguments));
        return true;
    }

    void SetMenuState(const SetMenuStateTag& state) {
        MenuInfo* menu = state.info;
        if (!menu) {  // the menu bar
            // The entry is enabled for a chosen account, which is what OpenRegister passes on.
            if (ChosenAccnt().IsValid()) GlueEnableMenuItem(state.menu, kRegister);
            return;
        }
        const bool isChosen = ChosenRow(m_window, kTable) < m_records.size();
        // Without a chosen row only New remains enabled.
        for (MenuLine& line : menu->GetMenu()->lines) line.isEnabled = isChosen || line.item == kMenuNew;
        // Asked after the loop, which sets every line and would otherwise overwrite the answers.
        EdListMenuStateMgr::AskAll(m_list->Definition().number,
                                   ChosenCustomer().IsValid() ? kEdListModeCustomers : kEdListModeAny, menu);
    }

    // The menu is kept until here, for an entry that was added says what it runs.
    bool RunMenuItem(int32_t item) {
        const std::unique_ptr<MenuInfo> menu = std::move(m_menu);
        if (!menu) return false;
        const std::vector<MenuLine>& lines = menu->GetMenu()->lines;
        const auto line = std::ranges::find(lines, item, &MenuLine::item);
        if (line == lines.end()) return false;
        if (line->command.IsEmpty()) {
            // An entry without a command of its own stands for a button: 30691 is one above
            // kMenuNew and gives 102, kEdit.
            Click(int16_t(kNew + item - kMenuNew));
            return true;
        }
        CArguments arguments;
        if (const CName customer = ChosenCustomer(); customer.IsValid())
            arguments.PutEdListElem("Name", customer);
        ExecuteCommand(CCommandAndArgs(line->command.c_str(), arguments));
        return true;
    }

    // --- What it hears ---

    void Notify(const CNotifyDataEdListElementForUI* data) override {
        // Changes in other lists and those marked as silent do not concern the rows.
        if (data->listType == m_list->Definition().number && !data->silent) ReadLater();
    }
    void Notify(const CNotifyDataAccntBalChanged*) override { ReadLater(); }

    // Many records may change at once.
    void ReadLater() {
        // While a reading is already posted, further calls return here, so a hundred changes in a
        // row cost one reading.
        if (std::exchange(m_isOutdated, true)) return;
        // The window may be closed, and this object deleted, before the task runs. So the handle
        // is captured by value and asked about before any member is touched.
        MessageLoop::Post([this, handle = FormWinGetWindow(m_window)] {
            if (!IsWindow(handle)) return;
            // Cleared before the reading, so that a change arriving during it posts another one.
            m_isOutdated = false;
            ReadAgain();
        });
    }

    // A new transaction begins with the account that is marked: somebody has to have marked it.
    void MarkNothing() {
        TevraTableTag* table = FormWinGetObjRefHandle(m_window, kTable);
        // Taking the count down to zero and up again drops the mark of the current row; m_records
        // is not touched.
        TableSetTotRows(table, 0);
        TableSetTotRows(table, int64_t(m_records.size()));
    }

    // The record that has come is the chosen one, else the one that was, wherever it stands now.
    void ReadAgain() {
        TevraTableTag* table = FormWinGetObjRefHandle(m_window, kTable);
        const size_t row = size_t(table->currentRow);
        // The choice is remembered as a record number, because rows move when records are added,
        // deleted or sorted. 0 stands for no choice.
        int32_t chosen = row < m_records.size() ? m_records[row] : 0;
        // A new record is known by a number above all those shown before: with 3, 9 and 7 the
        // newest is 9, and a 12 after the reading is the one added. It has to be taken before
        // ReadRecords replaces the numbers.
        const int32_t newest = m_records.empty() ? 0 : std::ranges::max(m_records);
        ReadRecords();
        // The flag is dropped even if no higher number has come, for instance when the new record
        // is left out as inactive. Then the old choice stands.
        if (std::exchange(m_isAdding, false) && !m_records.empty() && std::ranges::max(m_records) > newest) {
            chosen = std::ranges::max(m_records);
            GoOnWithTypeOf(chosen);
        }
        TableReinit(table, 1);
        const auto place = std::ranges::find(m_records, chosen);
        // A chosen record that was deleted or is now left out is not found, and no row is selected
        // here.
        if (place != m_records.end()) TableSelectRow(table, place - m_records.begin(), 0, 0, 1);
    }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        switch (event) {
            case kFormCreate:
                // Comes first, because the other methods reach the table and its objects through
                // m_window.
                m_window = window;
                if (!m_list->Definition().use) FormWinHideObj(window, kUse);
                FormWinSetObjShown(window, kPriceRules, SalesPrefs().GetEnhancedPricing());
                HideUnusedColumns(FormWinGetObjRefHandle(window, kTable));
                return 0;
            case kFormGetData:
                // The records are read here rather than in Open, since ShowResult needs the
                // window.
                ReadRecords();
                return 0;
            case kFormDataChanged:
                ReadLater();
                return 0;
            case kFormShown:
                // Done when the window is shown, not when it is created, so that the records have
                // been read and their count can be set again.
                if (m_list->Definition().number == kAccntList) MarkNothing();
                return 0;
            case kFormObjClick:
                if (object < kNew || object > kPriceRules) return 0;
                Click(object);
                return kClickHandled;
            case kFormDestroy:
                // Open's caller has released the object, so it ends here. No member may be used
                // after this.
                delete this;
                return 0;
            default:
                return 0;
        }
    }

    EdListTag* m_list;
    FormWinTag* m_window = nullptr;
    std::unique_ptr<MenuInfo> m_menu;
    // Owns the pick lists and boxes to which `extra` in m_columns points. It is declared before
    // them and so is destroyed after them.
    ShownFields m_fields;
    std::vector<ShownFields::Shown> m_columns;  // without a field: the balance
    // The record numbers in the order shown; the number of a row is its index here.
    std::vector<int32_t> m_records;
    std::map<int32_t, BalType> m_balances;
    int16_t m_viewOfNext = 0;  // 0: the first type
    uint8_t m_withInactive = 0;
    // The first means that a reading is posted and has not begun, the second that a new record is
    // being entered or has been saved and not yet found in the list.
    bool m_isOutdated = false, m_isAdding = false;
};

// --- The command of each ---

template <EdListNumber list>
int32_t Open(const CArguments&, const KXCommandMap*) {
    // With no company open nothing happens, and the command still counts as done.
    if (SystemIsOpen()) OpenEdListWindow(EdListTypeToList(list));
    return kOk;
}

// The record of that number; without one a new record.
template <EdListNumber list>
int32_t Edit(const CArguments& arguments, const KXCommandMap*) {
    // Unlike Open, this reports a failure when no company is open.
    EdListTag* records = SystemIsOpen() ? EdListTypeToList(list) : nullptr;
    if (!records) return kErrFailure;
    std::unique_ptr<CAbstractEdListElement> record(EdListInstantiateClass(records, 0));
    // The empty record is filled from the argument. If none was given, null goes on, which asks
    // for a new record.
    const bool isGiven = arguments.GetEdListElem("RecordNumber", *record);
    EdListDoEdit(records, 0, isGiven ? record.get() : nullptr);
    return kOk;
}

// Links name the list in an argument.
int32_t EditElement(const CArguments& arguments, const KXCommandMap* map) {
    Util::TString list;
    arguments.GetString("ListType", list);
    // The two names are compared exactly as links write them, one in the singular and one in the
    // plural; any other list is refused.
    if (list == "PriceRule") return Edit<kPriceRuleList>(arguments, map);
    return list == "Names" ? Edit<kNameList>(arguments, map) : kErrFailure;
}

constexpr struct {
    const char* name;
    int32_t (*run)(const CArguments&, const KXCommandMap*);
} kCommands[] = {
    {"chart_of_accounts", &Open<kAccntList>},
    {"name_list", &Open<kNameList>},
    {"class_list", &Open<kClassList>},
    {"term_list", &Open<kTermList>},
    {"payment_method_list", &Open<kPayMethList>},
    {"sales_rep_list", &Open<kSalesRepList>},
    {"sales_tax_code_list", &Open<kSalesTaxCodeList>},
    {"currency_list", &Open<kCurrencyList>},
    {"memorized_list", &Open<kMTransList>},
    {"item_list", &Open<kItemList>},
    {"site_list", &Open<kSiteList>},
    {"unit_list", &Open<kUnitList>},
    {"price_level_list", &Open<kPriceLevelList>},
    {"price_rule_list", &Open<kPriceRuleList>},
    {"template_list", &Open<kTemplateList>},
    {"edit_account", &Edit<kAccntList>},
    {"edit_item", &Edit<kItemList>},
    {"edit_list_element", &EditElement},
    {"custom_field_list", &Open<kItemFieldList>},
};

// Adds the commands when CNotifyInitMod arrives, not while globals are still being constructed. A
// new row in kCommands needs nothing more to be registered.
struct AddCommands : CNotify<CNotifyInitMod> {
    void Notify(const CNotifyInitMod*) override {
        for (const auto& row : kCommands)
            KXCommands.Add(new KXGenericCommand(GetKXWinInstance(), row.name, row.run));
    }
};
AddCommands g_addCommands;

}  // namespace

void OpenEdListWindow(EdListTag* list) {
    // The number of the layout is also what an open window is looked for by, which keeps each list
    // to one window: list 3 would have 5103.
    int16_t layout = int16_t(kFirstResource + list->Definition().number);
    if (HWND window = FindOurWindow(kFormWindow, layout, GetKXWinInstance())) return ChooseWindow(window);
    auto window = std::make_unique<ListWindow>(list);
    if (window->Open(layout)) window.release();  // it goes with its form window
}

void ELLaunchTemplatesPage(int32_t) {
    OpenEdListWindow(EdListTypeToList(kTemplateList));
}
