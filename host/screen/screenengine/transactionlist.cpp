/*
 * Keeps a list of stored transaction lines in step with the list beneath it, and looks after the
 * rows that are ticked or chosen and the locks held for them. News from below arrives at Hear,
 * which passes it to the form's procedure, regroups and recounts the rows, then deals with ticked
 * lines that changed or went. Ticks, locks and the chosen line are kept by record number, because
 * a row number shifts as lines come and go. A row of the object, which may be a group title, must
 * pass through FOTxlGetItemFromRow before it is used as an index of a line.
 */
#include "host/screen/screenengine/transactionlist.h"

#include <algorithm>
#include <utility>

#include "host/books/catalogmodel/currency.h"
#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/targtype.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/screen/screenengine/transactionliststate.h"
#include "host/screen/screenengine/view.h"

namespace {

// Relies on Fill handing `this` to CreateTxList as the reference value; any other pointer there
// would break both callbacks below.
FOTxlTag& ListOf(TxListTag* lines) {
    return *static_cast<FOTxlTag*>(TxListGetRefCon(lines));
}

int64_t HearOfLines(TxListTag* lines, TxListProcMsgTag message, int64_t a, int64_t b) {
    ListOf(lines).Hear(message, a, b);
    return 0;
}

int64_t AskClientFilter(TxListTag* lines, TxListProcMsgTag, int64_t a, int64_t) {
    const auto& update = *reinterpret_cast<TxUpdateTag*>(a);
    // Read afresh for each line, so a filter set later applies to the lines tested from then on,
    // but doesn't sift those already in the list.
    const TxListProc filter = ListOf(lines).filter;
    return !filter || filter(lines, kTxListFilled, update.index, update.recNum) != 0;
}

void TellRefusal(const LockReturnInfoType& info, TViewType view, uint32_t master) {
    const Util::TString what = DescribeTransaction(master);
    if (info.state == kLockChanged) MU_TransChangedMsg(view, what).ShowMessage();
    if (info.state == kLockDeleted) MU_TransDeletedMsg(view, kDeletedFromList, what).ShowMessage();
    if (info.state == kLockInUse) MU_TransInUseMsg(WhoHasTheLock(info), view, what).ShowMessage();
}

}  // namespace

FOTxlTag::Column* FOTxlTag::Find(FOTxDictFieldType field) {
    auto column = std::ranges::find(columns, field, &Column::field);
    return column == columns.end() ? nullptr : &*column;
}

void FOTxlTag::Fill(const TCritType& criteria, const std::optional<CTxGenericSortBag>& sort) {
    constexpr int16_t kNoRowsOfItsOwn = 0;
    // The copy comes before the close: a refill passes the criteria that belong to the very list
    // being closed.
    TCritType wanted(criteria);
    order = sort;
    CloseTxList(std::exchange(lines, nullptr));
    ForgetTicks();
    // The sort is passed as a pointer to the member, not to the parameter, which may be a
    // temporary of FOTxlMsgHandler.
    CreateTxList(&wanted, &HearOfLines, &AskClientFilter, nullptr, this, kNoRowsOfItsOwn, 0, &lines,
                 order ? &*order : nullptr);
}

void FOTxlTag::Hear(TxListProcMsgTag message, int64_t a, int64_t b) {
    // The form hears every message first, so during this call the groups and ticks are still as
    // they were before the change.
    if (procedure) procedure(this, lines, message, a, b);
    if (message != kTxListAdded && message != kTxListRemoved && message != kTxListChanged) return;
    const auto& update = *reinterpret_cast<TxUpdateTag*>(a);
    ShowRows();
    if (message != kTxListAdded) HearOfTicked(update);
}

// What is linked to a line, or that it has left the list, is no news to the user.
void FOTxlTag::HearOfTicked(const TxUpdateTag& update) {
    const uint32_t line = update.recNum;
    // Noted before the tick is erased below, or a ticked line that was deleted would go
    // unreported.
    const bool wasTicked = ticked.contains(line);
    if (!update.newLine) {
        ticked.erase(line);
        Unlock(line);
    }
    if (!wasTicked) return;
    // A line that left the list is read again to learn why. No record number means it was deleted;
    // an unchanged write count means it merely stopped matching or something linked to it changed,
    // and both stay silent. A count that went from 4 to 5 is a real change and is reported.
    const TargType stored = update.newLine ? *update.newLine : TargType(line, kFeatureLookOnly);
    const bool isDeleted = !stored.GetRecNum();
    if (!isDeleted && stored.GetWriteCount() == update.oldLine->GetWriteCount()) return;
    const TxListProcMsgTag message = isDeleted ? kTxlTickedDeleted : kTxlTickedChanged;
    // Non-zero also leaves the tick and the lock of a changed line in place; otherwise both are
    // dropped before the user is told.
    if (procedure && procedure(this, lines, message, int64_t(&update), 0)) return;
    ticked.erase(line);
    Unlock(line);
    TellRefusal({isDeleted ? kLockDeleted : kLockChanged}, update.view, stored.GetMasterRecNum());
}

void FOTxlTag::ShowRows() {
    // Grouping comes before counting, since FOTxlGetObjectRows answers with the size of `grouped`.
    // With the window gone the groups are still kept up to date.
    if (groupOf) Regroup();
    if (object) CountListRows(object);
}

void FOTxlTag::Regroup() {
    // The map does the sorting: false comes before true, so the group with the empty key falls
    // last. The first line met supplies the title, and lines keep their order within a group. Keys
    // B, A, empty, B on rows 0 to 3, with A sorted before B, give seven object rows: title, 1,
    // title, 0, 3, title, 2.
    std::map<std::pair<bool, std::string>, std::vector<GroupedRow>> groups;
    for (int32_t row = 0; Line(row); ++row) {
        const FOTxlGroup group = groupOf(*Line(row));
        std::vector<GroupedRow>& rows = groups[{group.key.IsEmpty(), TextInOrder(group.key.c_str()).text}];
        if (rows.empty()) rows.push_back({kTxlGroupTitle, group.title});
        rows.push_back({row, {}});
    }
    grouped.clear();
    for (const auto& [key, rows] : groups) grouped.insert(grouped.end(), rows.begin(), rows.end());
}

void FOTxlTag::Unlock(uint32_t line) {
    // Taken out of the map before the release, so the list gives back its reference once; a line
    // without a lock is passed over.
    if (auto held = locks.extract(line)) held.mapped()->Release();
}

void FOTxlTag::ForgetTicks() {
    ticked.clear();
    while (!locks.empty()) Unlock(locks.begin()->first);
}

// --- Life ---

FOTxlTag* FOTxlCreate(FormObjTag* object, uint32_t options, void* refCon, FOTxlListProc procedure,
                      const std::vector<FOTxListColumn>& columns) {
    if (!object || !object->list) return nullptr;
    auto* list = new FOTxlTag;
    list->object = object;
    list->flags = options;
    list->refCon = refCon;
    list->procedure = procedure;
    for (const FOTxListColumn& column : columns) list->columns.push_back({column.GetField()});
    // A list already on this object is detached, not deleted: whoever created it must still call
    // FOTxlDestroy.
    if (FOTxlTag* former = object->list->transactions) FOTxlObjectGone(former);
    object->list->transactions = list;
    return list;
}

void FOTxlDestroy(FOTxlTag* list) {
    if (!list) return;
    list->ForgetTicks();
    CloseTxList(list->lines);
    // A detached list has no object here, so it can't clear the pointer of the list that replaced
    // it.
    if (list->object) list->object->list->transactions = nullptr;
    delete list;
}

void FOTxlObjectGone(FOTxlTag* list) {
    list->object = nullptr;
}

int64_t FOTxlMsgHandler(FOTxlTag* list, FormObjTag*, FormEventType event, int64_t d1, int64_t d2) {
    if (!list) return 0;
    switch (event) {
        case kFormListCount:
            return FOTxlGetObjectRows(list);
        case kFormListRowClick:
            // A click on a group title becomes row -1, which has no line, so FOTxlToggle turns it
            // down.
            return FOTxlToggle(list, FOTxlGetItemFromRow(list, int32_t(d1)));
        case kFormListFill:
            if (d1) {
                const auto* sort = reinterpret_cast<CTxGenericSortBag*>(d2);
                list->Fill(*reinterpret_cast<TCritType*>(d1), sort ? std::optional(*sort) : std::nullopt);
            } else if (list->lines) {
                // Repeats the last criteria and order. Before the first filling there is nothing
                // to repeat and the rows are merely counted.
                list->Fill(*list->lines->GetCrit(), list->order);
            }
            list->ShowRows();
            return 0;
        default:
            return 0;
    }
}

void* FOTxlGetRefCon(FOTxlTag* list) {
    return list->refCon;
}
void FOTxlSetOption(FOTxlTag* list, uint32_t option, bool on) {
    list->flags = on ? list->flags | option : list->flags & ~option;
}
void FOTxlSetClientFilterProc(FOTxlTag* list, TxListProc filter) {
    list->filter = filter;
}
void FOTxlSetClientProc(FOTxlTag* list, FOTxlClientProc procedure) {
    list->client = procedure;
}
void FOTxlSetGroup(FOTxlTag* list, FOTxlGroup (*groupOf)(const TargType& line)) {
    // The groups aren't built here but at the next ShowRows; until then `grouped` keeps its former
    // content.
    list->groupOf = groupOf;
}

// --- Rows ---

TxListTag* FOTxlGetTxListHandle(FOTxlTag* list) {
    return list ? list->lines : nullptr;
}
int32_t FOTxlGetCount(FOTxlTag* list) {
    return list && list->lines ? list->lines->GetCount() : 0;
}
int32_t FOTxlGetObjectRows(FOTxlTag* list) {
    return list->groupOf ? int32_t(list->grouped.size()) : FOTxlGetCount(list);
}
int32_t FOTxlGetItemFromRow(FOTxlTag* list, int32_t rowOfObject) {
    if (!list->groupOf) return rowOfObject;
    // A title yields kTxlGroupTitle. The cast makes a negative row huge, so it fails the same test
    // as one past the end.
    return size_t(rowOfObject) < list->grouped.size() ? list->grouped[size_t(rowOfObject)].row : kNoListRow;
}
uint32_t FOTxlGetRecNum(FOTxlTag* list, int32_t row) {
    return list->Line(row) ? list->Line(row)->GetRecNum() : 0;
}
uint32_t FOTxlGetMasterRecNum(FOTxlTag* list, int32_t row) {
    return list->Line(row) ? list->Line(row)->GetMasterRecNum() : 0;
}
TViewType FOTxlGetView(FOTxlTag* list, int32_t row) {
    return list->Line(row) ? list->Line(row)->GetView() : TVIEW_ANY;
}
BalType FOTxlGetAmount(FOTxlTag* list, int32_t row) {
    return list->Line(row) ? list->Line(row)->GetAmount() : BalType_ZERO_DOLLAR;
}
BalType FOTxlGetForeignAmount(FOTxlTag* list, int32_t row) {
    return list->Line(row) ? list->Line(row)->GetForeignAmount() : BalType_ZERO_DOLLAR;
}

CCurrency FOTxlGetCurrency(FOTxlTag* list) {
    std::set<int32_t> currencies;
    // Each ticked line is looked up and used without a test, so it must still stand in the list. A
    // line without a valid currency counts as home currency; with no ticks, or two currencies, the
    // result is built from 0.
    for (uint32_t line : list->ticked) {
        const CCurrency currency = list->Line(list->lines->IndexOf(line))->GetCurrency();
        currencies.insert((currency.IsValid() ? currency : GetHomeCurrency()).GetRecNum());
    }
    return CCurrency(currencies.size() == 1 ? *currencies.begin() : 0);
}

void FOTxlChoose(FOTxlTag* list, int32_t rowOfObject) {
    list->chosen = FOTxlGetRecNum(list, FOTxlGetItemFromRow(list, rowOfObject));
}
int32_t FOTxlGetChosenRow(FOTxlTag* list) {
    return list->lines ? list->lines->IndexOf(list->chosen) : kNoListRow;
}
int32_t FOTxlGetChosenObjectRow(FOTxlTag* list) {
    const int32_t row = FOTxlGetChosenRow(list);
    // No choice must be returned before the search, because group titles carry -1 too and the
    // first of them would match. In the example at Regroup, line row 3 is found at object row 4.
    if (!list->groupOf || row == kNoListRow) return row;
    return int32_t(std::ranges::find(list->grouped, row, &FOTxlTag::GroupedRow::row) - list->grouped.begin());
}

// --- Ticks and locks ---

bool FOTxlGetCheck(FOTxlTag* list, int32_t row) {
    return list->ticked.contains(FOTxlGetRecNum(list, row));
}
int32_t FOTxlGetSelectedCount(FOTxlTag* list) {
    return int32_t(list->ticked.size());
}

void FOTxlSetCheck(FOTxlTag* list, int32_t row, bool on, bool redraw) {
    const uint32_t line = FOTxlGetRecNum(list, row);
    if (line && on) list->ticked.insert(line);
    if (!on) list->ticked.erase(line);
    if (redraw && list->object) GetEngineView().ObjectChanged(list->object);
}

// Without a column for the tick a row is only chosen. The client may move the row.
bool FOTxlToggle(FOTxlTag* list, int32_t row) {
    const uint32_t line = FOTxlGetRecNum(list, row);
    if (!line || !list->Find(kTxlTick)) return false;
    const bool on = !FOTxlGetCheck(list, row);
    LockReturnInfoType info;
    // The lock is taken before the client is asked, so the client decides about a row that is
    // already held.
    if (on && (list->flags & kTxlLocksTicked) &&
        !FOTxlAcquireTransLock(list, row, 0, &info, list->flags & kTxlTellsRefusals)) {
        return false;
    }
    const bool isRefused = list->client && list->client(list, on ? kTxlChecks : kTxlUnchecks, row);
    // The client may have moved the row, so it is looked up again by its number.
    if (!isRefused) FOTxlSetCheck(list, list->lines->IndexOf(line), on, false);
    // Asks what came of it rather than what was wanted: a refused tick gives its new lock back,
    // while a refused untick keeps the tick and its lock.
    if (!list->ticked.contains(line)) list->Unlock(line);
    return !isRefused;
}

bool FOTxlAcquireTransLock(FOTxlTag* list, int32_t row, int16_t, LockReturnInfoType* result, bool tell) {
    LockReturnInfoType unasked;
    LockReturnInfoType& info = result ? *result : unasked;
    const TargType* line = list->Line(row);
    info.state = line ? kLockGranted : kLockDeleted;
    // A lock already held counts as success and isn't acquired twice, as the map has room for one
    // per line.
    if (!line || FOTxlGetTransLock(list, row)) return line != nullptr;
    const uint32_t recNum = line->GetRecNum();
    const TViewType view = line->GetView();
    TransLock* lock =
        TransLock::AcquireLock(&info, nullptr, line->GetMasterRecNum(), line->GetWriteCount(), recNum, view);
    if (lock) list->locks[recNum] = lock;
    if (!lock && tell) TellRefusal(info, view, line->GetMasterRecNum());
    return lock != nullptr;
}

TransLock* FOTxlGetTransLock(FOTxlTag* list, int32_t row) {
    auto held = list->locks.find(FOTxlGetRecNum(list, row));
    return held == list->locks.end() ? nullptr : held->second;
}

void FOTxlSetTransLock(FOTxlTag* list, int32_t row, TransLock* lock) {
    const uint32_t line = FOTxlGetRecNum(list, row);
    if (!line) return;
    // The new reference comes before the old one is released: if both are the same lock, the
    // release could otherwise end it.
    if (lock) lock->AddReference();
    list->Unlock(line);
    if (lock) list->locks[line] = lock;
}

void FOTxlReleaseTransLock(FOTxlTag* list, int32_t row) {
    list->Unlock(FOTxlGetRecNum(list, row));
}
