/*
 * A clerk who uses the program at random: dice choose a job, and its steps work the windows as a
 * user would, through focus, typing, clicks and tabs. Most steps pass through Go or TryClick,
 * which note them in the diary, run them and then let Settle answer the messages and work through
 * the dialogs that came up. On the way he gathers evidence of trouble: remarks that vanish,
 * figures that a saved window contradicts, and windows that lag behind the books. These findings
 * are void when another program has saved meanwhile, so HearOthers has to take its mark of the
 * books before a comparison.
 */
#include "tests/wholebooks/clerk.h"

#include <gtest/gtest.h>

#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/changelog.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/screentext.h"
#include "host/screen/screenengine/typing.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/edittrans.h"
#include "src/framework/liveforms.h"
#include "src/framework/transactionform.h"
#include "tests/wholebooks/said.h"

namespace {

// The commands that open windows; what is done often stands here often.
// clang-format off
constexpr const char* kOpeners[] = {
    "invoice", "invoice", "invoice", "invoice", "cashsale", "cashsale", "creditmemo", "creditmemo",
    "salesordermenu", "salesordermenu", "recvpmts", "recvpmts", "recvpmts", "finance_charges",
    "purchord", "purchord", "itemreceipt", "itemreceipt", "bill_items_tab", "bill_items_tab",
    "bill_for_itemreceipts", "bill", "bill", "paybills", "paybills", "paybills",
    "pay_sales_tax", "adjust_sales_tax", "adjust_qoh", "adjust_qoh", "buildassembly", "transferinventory",
    "check", "check", "ccard", "deposit", "deposit", "transfer", "reconcile", "genjrnl", "genjrnl",
    "home_currency_adj", "paycheck", "liability_check", "pay_liabilities", "reorder_list"};
// clang-format on

// What brings a window's figures into agreement, or ticks its rows.
constexpr const char* kHelpingButtons[] = {"Recalculate", "Calculate Adjustment", "Select All",
                                           "Mark All",    "Auto Apply",           "Paycheck Detail"};

// Commands of the strips that leave the books alone, or change how the windows look.
constexpr const char* kIdleCommands[] = {"print",  "preview",  "mail",   "send",   "attach",
                                         "custom", "template", "find",   "search", "help",
                                         "report", "pdf",      "import", "ship",   "memori"};
// FillField passes over a field whose label contains one of these.
constexpr const char* kIdleFields[] = {"template", "find",     "search",  "filter",   "symbol",
                                       "closing",  "password", "card no", "exp. date"};
constexpr const char* kFixedChoices[] = {"numbers", "in stock already"};  // the audit counts on them

// Numbers as text, because TryClick hands numbers of menu commands and captions of buttons to the
// same call.
constexpr char kMenuDelete[] = "135", kMenuVoid[] = "329", kMenuRevert[] = "121", kMenuCopy[] = "393",
               kMenuPaste[] = "127", kMenuCopyLine[] = "3125", kMenuPasteLine[] = "3127";
// Loops over messages, dialogs and closing stop at kMostTurns. Dates reach from today to 199 days
// back. With more than kMostWindows in sight, the next job has to be one that turns to a window
// and closes it.
constexpr int kMostTurns = 40, kDaysBack = 200, kMostWindows = 4;

bool Mentions(const std::string& text, const char* word) {
    return Util::FindString(text.c_str(), word, 0, Util::kIgnoreCase);
}
// Part of a word is enough and case doesn't matter, so "lot" is also found in a title such as
// "Slot". Keep that in mind when a short word is added to a list.
bool MentionsAny(const std::string& text, std::span<const char* const> words) {
    return std::ranges::any_of(words, [&](const char* word) { return Mentions(text, word); });
}

// Any move may close the window or make its objects anew, so they are kept by their numbers.
std::vector<int16_t> IdsOf(ObjectType type) {
    // The list is a snapshot in the order of the window. An object may be gone or disabled by the
    // time its number is used, so callers look it up again with Usable or UsableTable.
    std::vector<int16_t> ids;
    if (!FrontFormWindow()) return ids;
    for (const FormObjTag* object : ScreenText::ObjectsInSight(FrontFormWindow())) {
        if (object->type == type) ids.push_back(object->id);
    }
    return ids;
}
// Looks in the window that is in front now, which needn't be the one the number was taken from;
// the type is compared too, as the same number may belong to another kind of object there. Null as
// well for a disabled object and while a message waits, so callers skip the move.
FormObjTag* Usable(int16_t id, ObjectType type) {
    if (!FrontFormWindow() || FrontMessageBox()) return nullptr;
    for (FormObjTag* object : ScreenText::ObjectsInSight(FrontFormWindow())) {
        if (object->id == id && object->type == type) return object->IsEnabled() ? object : nullptr;
    }
    return nullptr;
}
TevraTableTag* UsableTable(int16_t id) {
    const FormObjTag* object = Usable(id, ObjectType::kTable);
    return object ? object->table : nullptr;
}

// Kinds that are filled by picking an entry. Enter tries ChooseEntry for them first and types a
// text only if that picks nothing.
bool IsChosen(int16_t kind) {
    return kind == kFieldElement || kind == kFieldElementAdd || kind == kFieldCustom ||
           kind == kFieldPickList || kind == kFieldLayoutChoice;
}
bool IsFigure(int16_t kind) {
    return kind == kFieldAmount || kind == kFieldQuantity || kind == kFieldQuantityUnit ||
           kind == kFieldUnitPrice;
}
// A zero counts as blank: "", "0.00" and "0" hold nothing but the listed characters, while "10.00"
// has a 1 and is taken as filled.
bool IsBlank(const std::string& shown) {
    return shown.find_first_not_of("0. ") == std::string::npos;
}

bool IsForRemarks(const std::string& label) {
    return MentionsAny(label, std::array{"memo", "description"});
}

std::vector<FormWinTag*> WindowsInSight() {
    std::vector<FormWinTag*> windows = OpenFormWindows();
    std::erase_if(windows, &FormWinTag::IsHidden);
    return windows;
}

// A form may keep its window after closing it.
bool HasGone(const FormWinTag* window, const std::shared_ptr<bool>& isGone) {
    // The flag has to be asked first. Once it is set the window may no longer be touched, and the
    // order of the two keeps IsHidden from being called on it.
    return *isGone || window->IsHidden();
}

// Fields and rows, also on pages that another one covers. A row that was left empty isn't stored,
// and may have boxes.
std::vector<std::string> LinesOf(const FormWinTag* window) {
    std::vector<std::string> lines;
    // Empty cells and "No" leave no trace, so {"Widget", "", "3", "No"} becomes "Widget | 3 | ",
    // and a row with nothing else is left out. Two readings then agree even if one has an extra
    // empty column.
    const auto addRow = [&](const std::vector<std::string>& cells) {
        std::string row;
        for (const std::string& cell : cells)
            row += cell.empty() || cell == "No" ? "" : cell + " | ";  // some columns come later
        if (!row.empty()) lines.push_back(row);
    };
    for (const FormMgrTag* manager : ActiveManagers(window->manager)) {
        for (const auto& object : manager->objects) {
            if (object->IsField() && object->kind != kFieldComboText)  // names what another field shows
                lines.push_back(ScreenText::LabelOf(object.get()) + ": " + ScreenText::ValueOf(object.get()));
            // Objects without a list or table end their loop before the row count is asked for, as
            // the pointer is tested first.
            for (int32_t row = 0; object->list && row < ListRowCount(object.get()); ++row)
                addRow(ListTexts(object.get(), kListRow, row));
            for (int64_t row = 0; object->table && row < TableGetTotRows(object->table); ++row) {
                std::vector<std::string> cells;
                for (const TevraTableFieldType& column : object->table->fields) {
                    if (column.visible) cells.push_back(ScreenText::CellOf(object->table, row, column.id));
                }
                addRow(cells);
            }
        }
    }
    return lines;
}
std::string TextsOf(const FormWinTag* window) {
    std::string texts;
    for (const std::string& line : LinesOf(window)) texts += line + "\n";
    return texts;
}
// What this program has recorded; another one may have changed or deleted it at once.
struct Recorded : CNotify<CNotifyDataTransChanged> {
    // Deletions and notices without an edit are passed over. GetTarget gives null behind the last
    // line, which ends the loop.
    void Notify(const CNotifyDataTransChanged* data) override {
        if (!data->edit || (data->kind != kTransStored && data->kind != kTransChanged)) return;
        masters.push_back(data->trans->GetMaster()->GetRecNum());
        for (int32_t n = 0; const TargType* line = data->trans->GetTarget(n); ++n)
            text += line->GetStrMemo().c_str() + std::string("\n");
    }
    std::string text;  // the memos
    // One number for each notice. Save empties this before it clicks and compares only if exactly
    // one is there afterwards, so a save that stores two transactions isn't compared. The memos
    // aren't emptied with it.
    std::vector<uint32_t> masters;
} g_recorded;

// The memos recorded here come first, for a line may have been stored and then deleted by another
// program before the table is read.
bool IsInBooks(const std::string& remark) {
    return Mentions(g_recorded.text, remark.c_str()) ||
           Sql("SELECT 1 FROM line WHERE instr(memo, ?)").With(remark).Next();
}

std::vector<uint32_t> Masters() {
    std::vector<uint32_t> masters;
    // Highest number first; ChooseOf takes the front of this list as the latest.
    for (Sql row("SELECT id FROM master ORDER BY id DESC"); row.Next();)
        masters.push_back(uint32_t(row.Int(0)));
    return masters;
}

// Save takes this before it clicks, so that links with a higher number can be recognised as made
// by that click or later. 0 when there are no links.
int64_t LatestLink() {
    Sql latest("SELECT coalesce(max(made), 0) FROM applied");
    return latest.Next() ? latest.Int(0) : 0;
}

// A refund keeps the payment that covers it, also when that is unticked, and where a payment is lowered an
// earlier one of the same invoice takes the room. No window says so before its save.
bool HasLinkComeBack(int64_t latestBefore, uint32_t savedMaster) {
    // Looks for a pair of credit and charge that had given way and has been linked again since
    // latestBefore, either after giving way entirely or by a payer other than the saved
    // transaction. Save then skips the comparison, since the window couldn't have known.
    return Sql("SELECT 1 FROM gave_way JOIN applied USING(credit, charge) WHERE made > ? AND "
               "(gave_way.amount = 0 OR payer <> ?)")
        .With(latestBefore, savedMaster)
        .Next();
}

}  // namespace

void Clerk::DoOneJob() {
    // Both cover a single job. GetLostRemarks excuses a vanished remark if its window was handled
    // in this job, so windows from earlier jobs mustn't linger in m_handled.
    m_diary.clear();
    m_handled.clear();
    // A new salt for the ranking in ChooseEntry; it seldom changes, so that several jobs in a row
    // prefer the same names.
    if (Chance(4)) m_favourites = std::to_string(m_dice());
    HearOthers();
    const std::vector<uint32_t> masters = Masters();
    // Counted after HearOthers, since settling its messages may close windows or open them.
    const size_t windows = WindowsInSight().size();
    // The more windows are open, the likelier he goes back to one: three give a chance of 30, five
    // leave no choice. With none the chance is 0, which TurnToAnother needs, as it picks from the
    // list without asking whether it is empty.
    if (windows > kMostWindows || Chance(int(windows) * 10)) {
        TurnToAnother();
    } else if (Chance(masters.size() < 4 ? 30 : 6)) {
        KeepLists();
    } else if (masters.empty() || Chance(62)) {
        EnterNew();
    } else {
        // The branch above has taken the case of no transactions, so ChooseOf gets at least one,
        // as it must.
        const uint32_t master = ChooseOf(masters);
        Chance(25) ? LookAt(master) : Revisit(master);
    }
}

// Often it is the one that everybody is busy with, so that clerks at several programs meet.
uint32_t Clerk::ChooseOf(const std::vector<uint32_t>& masters) {
    constexpr size_t kLatest = 6;
    if (Chance(40)) {
        const auto latest = std::span(masters).first(std::min(masters.size(), 2 * kLatest));
        // No dice here: the product wraps at 32 bits and scatters the numbers, and clerks who see
        // the same latest twelve find the same winner. Of 1 to 5 it is 3, whose product 7963307283
        // wraps to 3668339987, more than the others have.
        return std::ranges::max(latest, {}, [](uint32_t master) { return master * 2654435761u; });
    }
    // Half of the remaining picks come from all transactions, the other half from the latest six.
    return masters[Below(Chance(50) ? masters.size() : std::min(masters.size(), kLatest))];
}

// Another text after each save of another program.
static std::string BooksOfOthers() {
    // SQLite changes this number when another connection has committed, and leaves it alone after
    // commits on the same connection.
    Sql version("PRAGMA data_version");
    return version.Next() ? version.Text(0) : "";
}

void Clerk::HearOthers() {
    // Taken before the changes are read. A save that falls between the two then looks unheard and
    // merely voids a comparison; the other way round it would pass for known, and a window that
    // lags behind it would be reported.
    m_heard = BooksOfOthers();
    Go("hear the others", [] { ReadForeignChanges(); });
}

// And goes to lunch.
void Clerk::LookAt(uint32_t master) {
    // The window stays open with the cursor in some field. That lets changes of other programs
    // arrive while it is in use, and later jobs can turn to it.
    Go("look at " + std::to_string(master), [master] { EditTrans(master, 0, TVIEW_GENERIC); });
    const std::vector<int16_t> fields = IdsOf(ObjectType::kField);
    if (fields.empty()) return;
    if (FormObjTag* field = Usable(fields[Below(fields.size())], ObjectType::kField))
        Do("go to " + ScreenText::LabelOf(field), [field] { Input::Focus(field); });
}

void Clerk::EnterNew() {
    const std::string opener = kOpeners[Below(std::size(kOpeners))];
    Go("open " + opener, [opener] { Input::RunCommand(nullptr, ("kxw:" + opener).c_str()); });
    // Sometimes what was copied earlier becomes the new transaction, and nothing more is filled in
    // before the save.
    if (Chance(4) && TryClick(kMenuPaste)) return SaveOrLeave();
    // The comma keeps both calls under the condition: a barely filled window is given some command
    // of its strip before the real filling starts.
    if (Chance(10)) FillWindow(10), UseStrip();
    FillWindow(100);
    SaveOrLeave();
}

void Clerk::TurnToAnother() {
    const std::vector<FormWinTag*> windows = WindowsInSight();
    FormWinTag* window = windows[Below(windows.size())];
    // A copy of the shared flag outlives the window, so HasGone can still be asked after moves
    // that may have closed it.
    const auto isGone = window->isGone;
    Go(std::string("turn to ") + window->title.c_str(), [window] { Input::Activate(window); });
    if (Chance(15)) CopyAndPaste();
    if (Chance(30)) FillWindow(35);
    Save();
    // The count is from before the moves. Above the limit the window is closed for certain, which
    // keeps the number of open windows from growing with each job.
    if (!HasGone(window, isGone) && (windows.size() > kMostWindows || Chance(50))) Close(window);
}

// A line or all of it, within the window or to another.
void Clerk::CopyAndPaste() {
    // Copying and pasting a line works on the row with the cursor, so he enters a row before each
    // of them. The window he pastes into is drawn from all in sight and may be the same one.
    const bool isLine = Chance(60);
    if (isLine) EnterAnyRow();
    if (!TryClick(isLine ? kMenuCopyLine : kMenuCopy)) return;
    const std::vector<FormWinTag*> windows = WindowsInSight();
    if (windows.empty()) return;
    FormWinTag* window = windows[Below(windows.size())];
    Go(std::string("turn to ") + window->title.c_str(), [window] { Input::Activate(window); });
    if (isLine) EnterAnyRow();
    TryClick(isLine ? kMenuPasteLine : kMenuPaste);
}

void Clerk::SaveOrLeave() {
    // Otherwise the window stays open with its entries unsaved, for a later job to meet them after
    // the books have moved on.
    if (Chance(60)) Save();
}

// He also changes what the transactions stand on.
void Clerk::KeepLists() {
    constexpr const char* kLists[] = {"preferences", "preferences",       "item_list",    "item_list",
                                      "name_list",   "chart_of_accounts", "currency_list"};
    const std::string opener = kLists[Below(std::size(kLists))];
    Go("open " + opener, [opener] { Input::RunCommand(nullptr, ("kxw:" + opener).c_str()); });
    for (int16_t id : IdsOf(ObjectType::kList)) TickList(id);
    // Of 100 visits about 50 try New, 40 Edit (80 of the other 50) and 10 Delete. TryClick settles
    // whatever dialog comes up before the list is closed.
    TryClick(Chance(50) ? "New" : Chance(80) ? "Edit" : "Delete");
    if (FrontFormWindow() && Chance(80)) Close(FrontFormWindow());
}

void Clerk::Revisit(uint32_t master) {
    Go("open " + std::to_string(master), [master] { EditTrans(master, 0, TVIEW_GENERIC); });
    const int job = Below(100);
    // Of 100 jobs 12 delete, 12 void, 4 copy, 30 use the strip and 42 change rows and fields. All
    // but deleting go on to SaveOrLeave.
    if (job < 12) {
        TryClick(kMenuDelete);
        return;
    }
    if (job < 24) {
        TryClick(kMenuVoid);
    } else if (job < 28) {
        TryClick(kMenuCopy);
    } else if (job < 58) {
        // Only compared, never followed, as the command may have closed that window. A different
        // one in front is taken as what the command opened, and gets filled.
        const FormWinTag* before = FrontFormWindow();
        UseStrip();
        if (FrontFormWindow() != before) FillWindow(Chance(50) ? 30 : 100);
    } else {
        ChangeRows();
        FillWindow(35);
        if (Chance(8)) Revert();
    }
    SaveOrLeave();
}

// --- Filling ---

void Clerk::TurnToAnyTab() {
    for (ObjectType type : {ObjectType::kTabs, ObjectType::kSubTabs}) {
        // The numbers of the second kind are gathered after the first has turned its page, so the
        // inner tabs are those now in sight.
        for (int16_t id : IdsOf(type)) {
            FormObjTag* tabs = Usable(id, type);
            // Without usable tabs this is an empty list of the type that TabsOf returns, and the
            // next line skips it.
            const auto pages = tabs ? ScreenText::TabsOf(tabs) : decltype(ScreenText::TabsOf(tabs))();
            if (pages.empty()) continue;
            const auto page = pages[Below(pages.size())];
            Do("turn to " + page.second, [tabs, page] { Input::ClickTab(tabs, page.first); });
        }
    }
}

void Clerk::FillWindow(int eagerness) {
    // Dialogs get more attention: their tabs are turned each time instead of half the time, and
    // their boxes are clicked with a chance of 25 instead of 6. Eagerness is in hundredths and
    // scales the chances of fields and cells, not those of buttons, boxes and lists.
    const bool isInDialog = m_depth > 0;
    if (isInDialog || Chance(50)) TurnToAnyTab();
    for (int16_t id : IdsOf(ObjectType::kRadio)) {
        if (FormObjTag* radio = Usable(id, ObjectType::kRadio); radio && Chance(15))
            Do("click " + ScreenText::LabelOf(radio), [radio] { Input::Click(radio); });
    }
    for (int16_t id : IdsOf(ObjectType::kField)) FillField(id, eagerness);
    for (int16_t id : IdsOf(ObjectType::kCheck)) {
        FormObjTag* check = Usable(id, ObjectType::kCheck);
        if (!check || MentionsAny(ScreenText::LabelOf(check), kFixedChoices)) continue;
        if (Chance(isInDialog ? 25 : 6))
            Do("click " + ScreenText::LabelOf(check), [check] { Input::Click(check); });
    }
    for (int16_t id : IdsOf(ObjectType::kTable)) FillTable(id, eagerness);
    for (int16_t id : IdsOf(ObjectType::kList)) TickList(id);
    // Last, because these buttons work on what was entered above. Case is ignored, so "calculate"
    // finds both "Recalculate" and "Calculate Adjustment", which are tried with 95, the others
    // with 50.
    for (const char* button : kHelpingButtons) {
        if (Chance(Mentions(button, "calculate") ? 95 : 50)) TryClick(button);
    }
}

// Who and which account matter most; what stands there already is mostly left alone.
void Clerk::FillField(int16_t id, int eagerness) {
    FormObjTag* field = Usable(id, ObjectType::kField);
    if (!field) return;
    const std::string label = ScreenText::LabelOf(field);
    if (MentionsAny(label, kIdleFields)) return;
    const bool isBlank = IsBlank(ScreenText::ValueOf(field));
    const bool isWanted = isBlank && (IsChosen(field->kind) || IsFigure(field->kind) ||
                                      MentionsAny(label, std::array{"name", "code"}));
    const bool isOptional =
        MentionsAny(label, std::array{"class", "rep", "via", "message", "ship", "cash back"});
    const bool isTelling = field->kind == kFieldDate || Mentions(label, "exchange");
    // The order decides: an optional label stays at 12 even if its field is a blank choice. For a
    // blank amount at an eagerness of 35 this gives 93 * 35 / 100 = 32, for one that is filled 12
    // * 35 / 100 = 4.
    const int likelihood = isOptional ? 12 : isWanted ? 93 : isTelling || IsForRemarks(label) ? 55 : 12;
    if (!Chance(likelihood * eagerness / 100)) return;
    Do("go to " + label, [field] { Input::Focus(field); });
    // Looked up again before each attempt, since an entry may rebuild the window. If the focus was
    // refused or has moved on, this gives null and Enter types nothing, rather than typing into
    // another field.
    Enter(label, [id]() -> FormObjTag* {
        FormObjTag* entered = Usable(id, ObjectType::kField);
        return entered && entered->manager->current == entered ? entered : nullptr;
    });
}

// Again when it is refused and the keyboard stays there.
void Clerk::Enter(const std::string& label, const std::function<FormObjTag*()>& entered) {
    for (int attempt = 0; attempt < 5; ++attempt) {
        FormObjTag* object = entered();
        // The first attempt needs just the object. Later ones need it to be still in typing, the
        // sign that the entry was refused; otherwise he is done. After five refusals he gives up
        // and leaves the cell as it is.
        if (!object || (attempt > 0 && !object->isTyping)) return;
        // ChooseEntry is false if there is nothing to pick, and now and then by chance; then a
        // value is typed. Serial numbers are picked from a list too if there is one.
        if (!(IsChosen(object->kind) || Mentions(label, "serial")) || !ChooseEntry(object)) {
            const std::string text = ValueFor(object, label);
            Do("type " + text, [object, text] {
                object->table ? Input::TypeCell(object->table, text.c_str())
                              : Input::Type(object, text.c_str());
            });
        }
        // Leaving the field is what makes the program take or refuse the entry. The window is
        // asked for anew, since the entry may have closed it.
        if (FormWinTag* window = FrontFormWindow()) Do("tab", [window] { Input::MoveFocus(window, false); });
    }
}

void Clerk::FillTable(int16_t id, int eagerness) {
    for (int turn = 0, turns = 1 + Below(3); turn < turns; ++turn) {
        const TevraTableTag* table = UsableTable(id);
        if (!table) return;
        const int64_t rows = TableGetTotRows(table);
        // In a full filling the rows mostly go from the top: with two rows, the third turn has
        // turn 2 and so gets row 2, the new one behind the last. Otherwise any row may be hit, the
        // new one included.
        const int64_t row = eagerness == 100 && Chance(80) ? std::min<int64_t>(turn, rows) : Below(rows + 1);
        // Copied out of the table, because filling a cell may change the table's own columns or
        // make the table anew.
        std::vector<std::pair<int16_t, bool>> columns;
        for (const TevraTableFieldType& column : table->fields) {
            if (column.visible && column.isEnabled) columns.emplace_back(column.id, IsChosen(column.kind));
        }
        // The first list column of a row counts as wanted, as the rest hangs on it. It keeps that
        // place even if the dice leave its cell alone, so a second list column never moves up.
        bool hasList = false;
        for (const auto& [column, isList] : columns) {
            FillCell(id, row, column, eagerness, isList && !hasList);
            hasList |= isList;
        }
    }
}

void Clerk::FillCell(int16_t id, int64_t row, int16_t column, int eagerness, bool isFirstList) {
    TevraTableTag* table = UsableTable(id);
    // Cells filled before this one may have removed rows. A row equal to the count is allowed and
    // means the new one.
    if (!table || row > TableGetTotRows(table)) return;
    const auto field = std::ranges::find(table->fields, column, &TevraTableFieldType::id);
    if (field == table->fields.end() || !field->editor) return;
    const std::string title = field->title.c_str(), where = std::to_string(row + 1) + " " + title;
    // False for the new row: its boxes aren't ticked, and its other cells count as blank without
    // being read.
    const bool exists = row < TableGetTotRows(table);
    if (field->editor->type == ObjectType::kCheck) {
        const bool isSideIssue = MentionsAny(title, std::array{"closed", "clsd", "billable"});
        if (exists && Chance(isSideIssue ? 10 : 70))
            Do("tick " + where, [=] { Input::ClickCell(table, row, column); });
        return;
    }
    const bool isBlank = !exists || IsBlank(ScreenText::CellOf(table, row, column));
    const bool isWanted =
        isFirstList || IsFigure(field->kind) || MentionsAny(title, std::array{"site", "serial"});
    const bool isWorthIt = isWanted || IsChosen(field->kind) || MentionsAny(title, std::array{"lot", "bin"});
    // The first match wins. A blank quantity gets 90 and a filled one 20; a blank lot is worth it
    // but not wanted and gets 30; a column of no interest gets 2.
    const int likelihood = IsForRemarks(title) ? 30 : !isWorthIt ? 2 : !isBlank ? 20 : isWanted ? 90 : 30;
    if (!Chance(likelihood * eagerness / 100)) return;
    // Whoever types a figure there wants what is invoiced in full to be invoiced again.
    if (title == "To Invoice" && exists && ScreenText::CellOf(table, row, column) == "0") return;
    Do("go to " + where, [=] { Input::EnterCell(table, row, column); });
    Enter(title, [=]() -> FormObjTag* {
        // The table found by number is compared first, so the old pointer is followed only while
        // it still belongs to a usable table. If the cursor has left the cell, null ends the
        // typing.
        const bool isThere =
            UsableTable(id) == table && table->currentRow == row && table->currentField == column;
        return isThere ? TableGetObjHandle(table, column) : nullptr;
    });
}

void Clerk::EnterAnyRow() {
    // Each usable table gets its cursor in the first column that can be entered, in any row or the
    // new one behind the last.
    for (int16_t id : IdsOf(ObjectType::kTable)) {
        TevraTableTag* table = UsableTable(id);
        if (!table) continue;
        const auto column =
            std::ranges::find_if(table->fields, [](auto& each) { return each.visible && each.isEnabled; });
        const int64_t row = Below(TableGetTotRows(table) + 1);
        if (column == table->fields.end()) continue;
        Do("go to row " + std::to_string(row + 1),
           [table, row, column = column->id] { Input::EnterCell(table, row, column); });
    }
}

void Clerk::TickList(int16_t id) {
    // Up to three clicks, or none. The list is looked up before each, since a click may change its
    // rows.
    for (int turn = Below(4); turn > 0; --turn) {
        FormObjTag* list = Usable(id, ObjectType::kList);
        if (!list || !list->list || ListRowCount(list) == 0) return;
        const int32_t row = Below(ListRowCount(list));
        Do("click row " + std::to_string(row + 1), [list, row] { Input::ClickRow(list, row); });
    }
}

void Clerk::ChangeRows() {
    for (int16_t id : IdsOf(ObjectType::kTable)) {
        TevraTableTag* table = UsableTable(id);
        if (!table || TableGetTotRows(table) == 0 || !Chance(35)) continue;
        // One of the first three rows, where FillTable mostly works.
        const int64_t row = Below(std::min<int64_t>(TableGetTotRows(table), 3));
        const bool deletes = Chance(70);
        Do((deletes ? "delete row " : "insert row ") + std::to_string(row + 1), [=] {
            const auto column = std::ranges::find_if(
                table->fields, [](auto& each) { return each.visible && each.isEnabled; });
            // Deleting and inserting take the row with the cursor and get no row number. If the
            // cell can't be entered, going on would hit whichever row the cursor is in.
            if (column == table->fields.end() || !Input::EnterCell(table, row, column->id)) return;
            deletes ? Input::DeleteRow(table) : Input::InsertRow(table);
        });
    }
}

// Those in angle brackets add a record. Sometimes he types a new name instead. For a while he has his
// favourites, so that payments meet invoices and receipts meet orders.
bool Clerk::ChooseEntry(FormObjTag* object) {
    // The entries are fetched on the script thread, like the moves, but without a line in the
    // diary.
    const auto texts = ScriptThread::StepFor([object] { return Input::EntryTexts(object); });
    std::vector<int32_t> entries;
    for (size_t entry = 0; entry < texts.size(); ++entry) {
        // What is kept is the position in the full list, because Input::Choose counts the entries
        // skipped here as well.
        if (!texts[entry].IsEmpty() && texts[entry].c_str()[0] != '<') entries.push_back(int32_t(entry));
    }
    if (entries.empty() || Chance(4)) return false;
    // Ranks by the name alone, the part before the first tab, or the whole text if there is none.
    // So a customer has the same rank in the list of an invoice and in that of a payment, whatever
    // the further columns say, until m_favourites changes.
    const auto liking = [&](int32_t entry) {
        const std::string text = texts[entry].c_str();
        return std::hash<std::string>()(text.substr(0, text.find('\t')) + m_favourites);
    };
    const int32_t entry = Chance(55) ? std::ranges::max(entries, {}, liking) : entries[Below(entries.size())];
    Do(std::string("choose ") + texts[entry].c_str(), [object, entry] { Input::Choose(object, entry); });
    return true;
}

std::string Clerk::ValueFor(const FormObjTag* object, const std::string& label) {
    // An empty text now and then, to see what clearing a field does.
    if (Chance(4)) return "";
    if (IsChosen(object->kind)) return Chance(80) ? "New " + std::to_string(Below(1000)) : "";
    const std::string sign = Chance(6) ? "-" : "";
    // From ".10" to ".99", so there are always two digits.
    const std::string cents = Chance(40) ? "" : "." + std::to_string(10 + Below(90));
    // A rate from 0.70 up to 0.7999: 5 gives "0.75", 999 gives "0.7999". It comes before the kinds
    // below, so that such a field isn't given an ordinary figure.
    if (Mentions(label, "exchange")) return "0.7" + std::to_string(Below(1000));
    if (IsForRemarks(label)) {
        // The running number makes each remark of a clerk unique, and the name keeps clerks apart.
        // The full stop matters, as remarks are searched for as parts of texts: without it number
        // 1 would be found in number 12.
        const std::string remark = "remark " + m_name + "-" + std::to_string(++m_lastRemark) + ".";
        // A payment that is voided leaves its deposit, with the whole row.
        const bool isOnDeposit = object->table && Mentions(FrontFormWindow()->title.c_str(), "deposit");
        // The flag of the window stands for the window itself, and stays comparable after it has
        // closed. Remarks typed in dialogs aren't followed.
        if (m_depth == 0 && !isOnDeposit) m_remarks[remark] = FrontFormWindow()->isGone;
        return remark;
    }
    // Just forty numbers, so that the same ones turn up again in later transactions.
    if (MentionsAny(label, std::array{"serial", "lot"})) return "N" + std::to_string(Below(40));
    switch (object->kind) {
        case kFieldDate:
            return DateToString(DateSub(GetSystemDate(), Below(kDaysBack))).c_str();
        case kFieldQuantity:
        case kFieldQuantityUnit:
            return sign + std::to_string(Chance(30) ? 1 : Below(9)) + (Chance(12) ? cents : "");
        case kFieldUnitPrice:
            return sign + std::to_string(Below(60)) + cents + (Chance(5) ? "%" : "");
        case kFieldAmount:
            return sign + std::to_string(Below(400)) + cents;
        default:
            return std::to_string(1 + Below(99));
    }
}

// --- Commands, messages and dialogs ---

void Clerk::UseStrip() {
    FormWinTag* window = FrontFormWindow();
    if (!window) return;
    std::vector<std::string> labels;
    const auto offer = [&](const std::string& label) {
        // Filtered here by label, while the loop over the strip filters by command too, for either
        // may name something idle.
        if (!MentionsAny(label, kIdleCommands) && !label.empty()) labels.push_back(ScreenText::Plain(label));
    };
    for (const CKXNavBar::Button& button : window->bar->GetOfferedButtons()) {
        if (button.isEnabled && !MentionsAny(button.command.c_str(), kIdleCommands))
            offer(button.label.c_str());
    }
    for (int16_t id : IdsOf(ObjectType::kButton)) {
        if (const FormObjTag* button = Usable(id, ObjectType::kButton)) offer(button->title.c_str());
    }
    constexpr const char* kOfEveryWindow[] = {"save",   "new",    "previous", "next",
                                              "delete", "revert", "clear",    "cancel"};
    // These would crowd out the commands peculiar to a window, so they mostly don't take part in
    // the draw.
    if (Chance(85))
        std::erase_if(labels, [&](const auto& label) { return MentionsAny(label, kOfEveryWindow); });
    if (!labels.empty()) TryClick(labels[Below(labels.size())]);
}

void Clerk::PressMainButton() {
    if (!FrontFormWindow()) return;
    const int16_t id = FrontFormWindow()->defaultButton;
    // A window that names no default button, which is a 0, is tried with the usual OK.
    if (FormObjTag* button = Usable(id ? id : kObjOk, ObjectType::kButton))
        Do("press " + ScreenText::Plain(button->title.c_str()), [button] { Input::Click(button); });
}

// A window that refuses gets a second chance, with its blanks filled.
void Clerk::Save() {
    for (int attempt = 0; attempt < 2; ++attempt) {
        FormWinTag* window = FrontFormWindow();
        if (!window) return;
        const auto isGone = window->isGone;
        // What the window holds and says has to be gathered before the click, for a successful
        // save may close it or empty it for the next transaction.
        const std::vector<std::string> remarks = RemarksIn(window);
        const Said said(window);
        m_hasDeclined = false;
        m_hasDecided = IsUserTyping(window);  // its figures don't know yet what stands in the cell
        g_recorded.masters.clear();
        const int64_t latestLink = LatestLink();
        // The captions are tried in turn until the window has one; the main button is for windows
        // with none of them.
        if (!TryClick("Save & Close") && !TryClick("Build & Close") && !TryClick("Reconcile Now"))
            PressMainButton();
        // Nothing is left of a window that has closed, so its remarks have to be in the books.
        const std::string left = HasGone(window, isGone) ? "" : TextsOf(window);
        for (const std::string& remark : remarks) {
            // A remark is lost if it is neither in the window nor in the books and he has agreed
            // to all that was asked. A declined question may rightly leave it out.
            if (!m_hasDeclined && !Mentions(left, remark.c_str()) && !IsInBooks(remark))
                m_lost += remark + " when it was saved\n";
        }
        // Compared only if the click stored a single transaction and nothing decided on the way
        // could have changed its figures.
        if (!m_hasDecided && g_recorded.masters.size() == 1 &&
            !HasLinkComeBack(latestLink, g_recorded.masters[0]))
            CompareWithStored(said, g_recorded.masters[0]);
        // If the same window is still in front the save is taken as refused, and its blanks are
        // filled for the second attempt. A closed one, or another in front, ends it.
        if (*isGone || FrontFormWindow() != window) return;
        if (attempt == 0) FillWindow(100);
    }
}

void Clerk::Answer() {
    OpenMessageBox* box = FrontMessageBox();
    EXPECT_FALSE(box->text.IsEmpty()) << "a message says nothing after\n" << m_diary;
    // A box that names no cancel button is declined with its last one.
    const int32_t cancel = box->cancelButton < 0 ? int32_t(box->buttons.size()) - 1 : box->cancelButton;
    // Not in a dialog: what that allows goes on in another window.
    const bool isInDialog = FrontFormWindow() && FrontFormWindow()->isModal;
    const bool tellsPassword = box->input == BoxInput::kPassword && !isInDialog && Chance(30);
    // Who counts goods that are worth less than nothing is asked, and may have it so. The audit wouldn't.
    const bool declines =
        (box->input != BoxInput::kNone && !tellsPassword) || Mentions(box->text.c_str(), "different signs");
    // A refusal takes the cancel button. Otherwise the first button is pressed at least 75 times
    // in 100, and with a password always; the rest is drawn from all buttons.
    const int32_t button = declines ? cancel : tellsPassword || Chance(75) ? 0 : Below(box->buttons.size());
    if (tellsPassword) box->typed = kPassword;
    // Kept until the end of Settle, as the window that the password was for may not be open yet.
    m_tellsPassword |= tellsPassword;
    if (tellsPassword && FrontFormWindow()) m_toldPassword.insert(FrontFormWindow()->isGone);
    // He is told when a payment that was prepared is prepared anew, or another clerk has deleted it.
    if (Mentions(box->text.c_str(), "will go with it")) m_remarks.clear();  // lines of other windows
    // A button other than the first, or news that the content has changed, excuses remarks that
    // are missing after the save.
    m_hasDeclined |=
        button != 0 || MentionsAny(box->text.c_str(), std::array{"window now shows", "has deleted"});
    // Any question except whether to record the changes may alter figures on the way to the books,
    // so Save won't hold the window to what it showed before.
    m_hasDecided |= !Mentions(box->text.c_str(), "want to record the changes?");
    if (FrontFormWindow()) m_handled.insert(FrontFormWindow()->isGone);  // it may be emptied for another
    Note("answer " + ScreenText::Plain(box->buttons[button].c_str()) + " to " + box->text.c_str());
    ScriptThread::Step([box, button] { AnswerMessageBox(box, button); });
}

void Clerk::Settle() {
    // An answer may bring up the next message, hence the loop with its limit.
    for (int turn = 0; FrontMessageBox() && turn < kMostTurns; ++turn) Answer();
    ASSERT_FALSE(FrontMessageBox()) << "the messages don't end after\n" << m_diary;
    // m_depth is the number of modal windows already being worked on. With one open and a depth of
    // 0 the dialog is new; the depth then becomes 1, and the Settle of each move inside it leaves
    // it alone. A second dialog makes 2 > 1 and is taken by that inner Settle.
    const auto isNewDialog = [this] {
        return std::ranges::count_if(OpenFormWindows(), &FormWinTag::isModal) > m_depth && FrontFormWindow();
    };
    for (int turn = 0; isNewDialog() && turn < kMostTurns; ++turn) {
        FormWinTag* dialog = FrontFormWindow();
        const auto isGone = dialog->isGone;
        Note(std::string("dialog ") + dialog->title.c_str());
        m_hasDecided = true;
        const int depth =
            std::exchange(m_depth, int(std::ranges::count_if(OpenFormWindows(), &FormWinTag::isModal)));
        // After four turns, or four dialogs deep, nothing more is filled in, so that dialogs which
        // open further ones come to an end.
        if (turn < 4 && m_depth < 4 && Chance(90)) {
            if (Chance(75)) FillWindow(Chance(50) ? 40 : 100);
            if (!*isGone) PressMainButton();
        }
        // Closed politely at first and by force from the sixth turn on. The flag is asked before
        // each step, because the one before may have closed the dialog.
        if (!*isGone && (turn > 0 || Chance(50))) Do("close", [dialog] { Input::CloseBox(dialog); });
        if (!*isGone && turn > 4) Do("give up", [dialog] { FormWinAbort(dialog); });
        // Put back, so that the Settle further out goes on with its own count.
        m_depth = depth;
    }
    // It may have been asked for a window that opened behind the message.
    if (std::exchange(m_tellsPassword, false) && FrontFormWindow())
        m_toldPassword.insert(FrontFormWindow()->isGone);
}

void Clerk::CloseAll() {
    while (FormWinTag* window = FrontFormWindow()) Close(window);
}

void Clerk::Close(FormWinTag* window) {
    const auto isGone = window->isGone;
    m_handled.insert(isGone);  // another may have come to the front with a message
    for (int turn = 0; !HasGone(window, isGone); ++turn) {
        ASSERT_LT(turn, kMostTurns) << "a window stays after\n" << m_diary;
        // Four tries with the close box, whose questions he may answer by staying; after that the
        // window is aborted.
        Do("close", [window, turn] { turn < 4 ? Input::CloseBox(window) : void(FormWinAbort(window)); });
    }
}

// --- Remarks ---

void Clerk::Revert() {
    if (!FrontFormWindow()) return;
    // Before the click: what he typed here goes away by his own wish and mustn't be reported as
    // lost.
    std::erase_if(m_remarks, [](auto& written) { return written.second == FrontFormWindow()->isGone; });
    TryClick(kMenuRevert);
}

std::vector<std::string> Clerk::RemarksIn(const FormWinTag* window) const {
    std::vector<std::string> remarks;
    const std::string texts = TextsOf(window);
    for (const auto& [remark, place] : m_remarks) {
        // Both must hold: the remark was typed in this very window, and it can still be read
        // there.
        if (place == window->isGone && Mentions(texts, remark.c_str())) remarks.push_back(remark);
    }
    return remarks;
}

std::string Clerk::GetLostRemarks() {
    std::set<std::string> shown;
    for (const FormWinTag* window : OpenFormWindows()) {
        for (const std::string& remark : RemarksIn(window)) shown.insert(remark);
    }
    // A saved remark is done with and forgotten. One that is still shown is kept for the next
    // time. One that is neither is reported if its window wasn't handled in this job, and is
    // forgotten either way, so it is reported once at most.
    std::erase_if(m_remarks, [&](const auto& written) {
        const auto& [remark, place] = written;
        const bool isSaved = IsInBooks(remark), isThere = isSaved || shown.contains(remark);
        if (!isThere && !m_handled.contains(place)) m_lost += remark + " while he was elsewhere\n";
        return isSaved || !isThere;
    });
    return std::exchange(m_lost, "");
}

namespace {

// One that stands in the window with nothing unsaved; 0: none does.
uint32_t StoredIn(FormWinTag* window) {
    return ScriptThread::StepFor([window]() -> uint32_t {
        void* form = FormWinGetRefCon(window);
        // The form comes as an untyped pointer, so it has to be known as a transaction form before
        // the cast.
        if (!IsTransactionForm(form) || IsUserTyping(window)) return 0;
        const CTransaction* transaction = static_cast<CTransactionForm*>(form)->GetTransaction();
        return transaction && !transaction->HasChanged() ? transaction->GetRecNum() : 0;
    });
}

std::string Differences(const std::vector<std::string>& shown, const std::vector<std::string>& stored) {
    std::string text;
    // Lines are looked up wherever they stand, so order and repetition don't count. "Total: 10.00"
    // shown and "Total: 12.00" stored give a line with - and one with +; an empty "Memo: " against
    // "Memo: x" gives just the one with +.
    const auto add = [&](const char* sign, const std::string& line, const std::vector<std::string>& others) {
        const bool isEmptyField = line.ends_with(": ");  // a stamp, or one that only some documents have
        if (!isEmptyField && !std::ranges::count(others, line)) text += sign + line + "\n";
    };
    for (const std::string& line : shown) add("-", line, stored);
    for (const std::string& line : stored) add("+", line, shown);
    return text;
}

bool HasList(const FormWinTag* window) {
    return std::ranges::any_of(window->manager->objects, [](const auto& object) { return object->list; });
}

bool HasAnythingUnsaved(FormWinTag* window) {
    return ScriptThread::StepFor([window] { return IsUserTyping(window) || FormIsDirty(window->manager); });
}

}  // namespace

// What it shows must be what it shows when it is read again, unless the other clerk is storing something
// right now. He is seldom asked, for a window that is read again has lost its cursor.
std::string Clerk::GetStaleWindows() {
    std::string stale;
    if (!Chance(30)) return stale;
    // Open windows get the chance to catch up first; what they still show wrongly after that is
    // their own doing.
    HearOthers();
    for (FormWinTag* window : WindowsInSight()) {
        const auto isGone = window->isGone;
        // Reading again would throw away what he has entered, and unsaved entries would differ
        // from the books anyway.
        if (HasGone(window, isGone) || HasAnythingUnsaved(window)) continue;
        const bool isForm = IsTransactionForm(FormWinGetRefCon(window));
        // A transaction form has to show a stored transaction without changes; any other window
        // needs a list.
        if (isForm ? !StoredIn(window) : !HasList(window)) continue;  // other tables propose, and begin anew
        const std::string title = window->title.c_str();
        // The one tells of the row where the cursor is, the other takes locks when it begins.
        if (MentionsAny(title, std::array{"adjust quantity", "reconcile"})) continue;
        const std::vector<std::string> shown = LinesOf(window);
        Go("read " + title + " again", [window] { FormWinRestart(window); });
        const std::string wrong =
            HasGone(window, isGone) ? "it closed\n" : Differences(shown, LinesOf(window));
        if (!wrong.empty()) stale += title + " was behind:\n" + wrong;
    }
    // Another program has saved since HearOthers, so the differences may be its work, and all of
    // them are dropped.
    if (BooksOfOthers() != m_heard) stale.clear();
    return stale;
}

// Unless another clerk has stored something that the window didn't know yet.
void Clerk::CompareWithStored(const Said& said, uint32_t master) {
    Go("look at " + std::to_string(master) + " again", [master] { EditTrans(master, 0, TVIEW_GENERIC); });
    FormWinTag* window = FrontFormWindow();
    // Nothing is compared unless the window in front shows this transaction, unchanged.
    if (!window || StoredIn(window) != master) return;
    const std::string otherwise = said.Contradicted(window) + said.ContradictedByStock(master);
    // A save by another program since HearOthers could explain the difference, so it isn't held
    // against the window.
    if (!otherwise.empty() && BooksOfOthers() == m_heard)
        m_contradicted += std::string(window->title.c_str()) + " said when it was saved:\n" + otherwise;
    Close(window);
}

bool Clerk::HasToldPassword() const {
    // Of the windows handled in this job; the password itself may have been told in an earlier
    // one.
    return std::ranges::any_of(m_handled, [this](auto& window) { return m_toldPassword.contains(window); });
}

// --- Deleting ---

void Clerk::Delete(uint32_t master) {
    // Unlike Answer this rolls no dice: the first button and the password each time, for here the
    // transaction is really meant to go.
    const auto agree = [this] {
        for (int turn = 0; OpenMessageBox* box = FrontMessageBox(); ++turn) {
            ASSERT_LT(turn, kMostTurns);
            Note(std::string("agree to ") + box->text.c_str());
            box->typed = kPassword;
            ScriptThread::Step([box] { AnswerMessageBox(box, 0); });
        }
    };
    Note("delete " + std::to_string(master));
    ScriptThread::Step([master] { EditTrans(master, 0, TVIEW_GENERIC); });
    agree();
    for (const char* command : {"Remove Landed Cost", kMenuDelete}) {
        try {
            m_user.Click(command);
        } catch (const User::Error& absent) {
            // Most transactions have no landed cost to remove, so only a missing delete command is
            // noted. Comparing pointers suffices, as the list holds this very constant.
            if (command == kMenuDelete) Note(absent.what());
        }
        agree();
    }
    // Whatever is still open is aborted, so the next transaction starts without windows.
    while (FormWinTag* window = FrontFormWindow()) {
        ScriptThread::Step([window] { FormWinAbort(window); });
        agree();
    }
}

void Clerk::DeleteEverything() {
    CloseAll();
    // A transaction may be deletable only after another one has gone, so the passes go on as long
    // as the number falls. One that removes nothing ends it, and SIZE_MAX lets the first begin.
    for (size_t before = SIZE_MAX; Masters().size() < before;) {
        m_diary.clear();
        before = Masters().size();
        for (uint32_t master : Masters()) {
            // Deleting one may have taken others along, and the list was made before.
            if (Sql("SELECT 1 FROM master WHERE id = ?").With(master).Next()) Delete(master);
        }
    }
}

// --- Single moves ---

bool Clerk::TryClick(const std::string& what) {
    if (!FrontFormWindow() || FrontMessageBox()) return false;
    if (std::getenv("BRENNICK_DIARY")) std::cerr << "(" << what << "?) " << std::flush;
    // Before the click, which may close the window.
    m_handled.insert(FrontFormWindow()->isGone);
    try {
        m_user.Click(what);
    } catch (const User::Error&) {
        return false;  // this window has none
    }
    // Noted after the click, so the diary holds only commands that the window really had.
    Note("click " + what);
    Settle();
    return true;
}

void Clerk::Do(const std::string& what, const std::function<void()>& act) {
    // This is what sets it apart from Go: the front window counts as handled, so a remark that
    // vanishes from it isn't reported by GetLostRemarks. Moves that aren't made in the front
    // window go through Go directly.
    if (FrontFormWindow()) m_handled.insert(FrontFormWindow()->isGone);
    Go(what, act);
}

void Clerk::Go(const std::string& what, const std::function<void()>& act) {
    Note(what);
    ScriptThread::Step([act] { act(); });
    Settle();
    // Now and then changes of other programs arrive between two moves, also in the middle of
    // filling a window or with a dialog open.
    if (!Chance(4)) return;
    ScriptThread::Step([] { ReadForeignChanges(); });
    Settle();
}

void Clerk::Note(const std::string& what) {
    m_diary += what + "\n";
    // Ends with a flush, so the last move can be read even if the program crashes in it.
    if (std::getenv("BRENNICK_DIARY")) std::cerr << what << std::endl;
}
