/*
 * Shows the uncleared payments or deposits of an account and keeps the count and total of the
 * ticked ones. A tick makes a round trip: the client procedure or MarkAll has the controller store
 * the new state, and the change comes back as a list message, upon which Follow corrects the
 * totals, the check mark and the lock. The owner hears of it through m_changed. Create has to come
 * before Fill, which starts the totals at zero and lets the arriving lines add to them.
 */
#include "src/banking/reconlist.h"

#include "host/books/commonkit/progress.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/ground/base/messageloop.h"
#include "host/screen/screenengine/codes.h"
#include "src/banking/reconactivity.h"
#include "src/edit/edittrans.h"

namespace {

// Those that can be hidden have their bit in the preference.
struct Column {
    FOTxDictFieldType field;
    uint32_t bit;
    TxSortKey key;
};
// The order here is the order on the screen. The bits are those of the stored preference, and the
// boxes of CustomizeColumnsDLG follow the bits, so number comes before date there. A preference of
// 3 shows number and date beside the tick and the amount, whose bit of 0 keeps them from being
// hidden.
constexpr Column kColumns[] = {
    {kTxlTick, 0, kTxKeyMarked},
    {kTxlDate, 2, kTxKeyDate},
    {kTxlNumber, 1, kTxKeyNumber},
    {kTxlName, 4, kTxKeyName},
    {kTxlMemo, 8, kTxKeyMemo},
    {kTxlType, 16, kTxKeyType},
    {kTxlAccountAmount, 0, kTxKeyAmount},
};

// Null is allowed, because an update has no old line when one is added and no new line when one is
// removed.
bool IsMarked(const TargType* line) {
    return line && line->GetCleared() == kClearedMarked;
}

}  // namespace

// The payments use the preferences named for credits, the deposits those named for debits;
// ReconSaveSortPrefs has to keep to the same pairing.
ReconList::ReconList(const ReconDataTag& data, bool isPayments, std::function<void(bool)> changed)
    : m_data(data), m_isPayments(isPayments), m_changed(std::move(changed)) {
    const BankingPrefs prefs;
    m_sortColumn = FOTxDictFieldType(isPayments ? prefs.GetcreditSortColumn() : prefs.GetdebitSortColumn());
    m_isDescending = isPayments ? prefs.GetcreditSortOrder() : prefs.GetdebitSortOrder();
}

void ReconList::Create(FormObjTag* object) {
    constexpr int16_t kNumberWidth = 64, kTypeWidth = 134;
    const BankingPrefs prefs;
    const uint32_t shown = m_isPayments ? prefs.GetReconPaymentColumns() : prefs.GetReconDepositColumns();
    std::vector<FOTxListColumn> columns;
    for (const Column& column : kColumns) {
        if (!column.bit || (shown & column.bit)) columns.push_back(column.field);
    }
    // An earlier list has to go before m_list is overwritten, which lets Create be called again
    // when the columns change.
    Destroy();
    m_list = FOTxlCreate(object, kTxlAlways | kTxlLocksTicked | kTxlTellsRefusals, this, &ReconTxListProc,
                         columns);
    FOTxlSetClientProc(m_list, &ReconTxListClientProc);
    FOTxlSetColWidth(m_list, kTxlNumber, kNumberWidth);
    FOTxlSetColWidth(m_list, kTxlType, kTypeWidth);
    FOTxlSetColTitle(m_list, kTxlName, "Payee");
    // For a card the text number is 5 + 10 = 15, otherwise 5.
    FOTxlSetColTitle(m_list, kTxlNumber,
                     ReconText(kTextCheckNumber + (IsCardStyle(m_data.Account()) ? kTextForCard : 0)));
    FOTxlSetFormattingRules(m_list, kTxlAccountAmount, new TxListBalTypeSignFormattingRules(m_isPayments));
}

bool ReconList::Fill(DateType32 lastDay, Refused& refused) {
    TCritType criteria;
    criteria.account = m_data.Account().GetRecNum();
    criteria.status = TCritType::kUnreconciled;
    criteria.side = m_isPayments ? TCritType::kCredits : TCritType::kDebits;
    criteria.toDate = lastDay;
    CTxGenericSortBag order;
    const auto column = std::ranges::find(kColumns, m_sortColumn, &Column::field);
    // A stored column that is not in the table adds no key, and the lines are then ordered by date
    // alone.
    if (column != std::end(kColumns))
        order.AddFromSortBy(column->key, m_isDescending, &criteria,
                            m_isPayments && column->key == kTxKeyAmount);
    // The second key settles ties: the date, or the number if the list is already sorted by date.
    order.AddFromSortBy(m_sortColumn == kTxlDate ? kTxKeyNumber : kTxKeyDate, m_isDescending);
    FOTxlShowSort(m_list, m_sortColumn, m_isDescending);
    // Has to be cleared before the fill message, since ReconTxListProc adds each marked line while
    // the list is being filled.
    m_count = 0;
    m_total = BalType_ZERO_DOLLAR;
    FOTxlMsgHandler(m_list, nullptr, kFormListFill, int64_t(&criteria), int64_t(&order));
    for (int32_t row = 0; row < FOTxlGetCount(m_list); ++row) {
        if (!IsMarked(FOTxlGetTxListHandle(m_list)->GetLine(row))) continue;
        FOTxlSetCheck(m_list, row, true, false);
        // Noted before the lock is tried, so that the caller can name the transaction if it is
        // refused. After a successful filling the contents of `refused` mean nothing.
        refused.view = FOTxlGetView(m_list, row);
        refused.master = FOTxlGetMasterRecNum(m_list, row);
        if (!FOTxlAcquireTransLock(m_list, row, 0, &refused.why, false)) return false;
    }
    // A choice made earlier outlives a new filling; the first row is chosen only if there was none
    // and the list isn't empty.
    if (chosenRow < 0 && FOTxlGetCount(m_list)) chosenRow = 0;
    m_changed(false);
    return true;
}

void ReconList::SortBy(FOTxDictFieldType column) {
    // Worked out before the column is replaced, as it compares with the old one. Choosing the date
    // twice gives ascending, then descending, if another column was sorted before.
    m_isDescending = column == m_sortColumn && !m_isDescending;
    m_sortColumn = column;
}

void ReconList::ReconSaveSortPrefs(bool isReset) const {
    BankingPrefs prefs;
    // A reset stores ascending by date but leaves the order of this list alone.
    const int32_t column = isReset ? kTxlDate : m_sortColumn, order = !isReset && m_isDescending;
    if (m_isPayments) {
        prefs.SetcreditSortColumn(column);
        prefs.SetcreditSortOrder(order);
    } else {
        prefs.SetdebitSortColumn(column);
        prefs.SetdebitSortOrder(order);
    }
}

// --- Following the lines ---

int64_t ReconList::ReconTxListProc(FOTxlTag* list, TxListTag*, TxListProcMsgTag message, int64_t a, int64_t) {
    auto& self = *static_cast<ReconList*>(FOTxlGetRefCon(list));
    // Only the messages tested below carry an update, so the pointer must not be followed for
    // others.
    const auto* update = reinterpret_cast<const TxUpdateTag*>(a);
    if (message == kTxListFilled) self.ReconAddToTotals(update->newLine, 1);
    if (message == kTxListAdded || message == kTxListRemoved || message == kTxListChanged)
        self.Follow(*update);
    return message == kTxlTickedDeleted || message == kTxlTickedChanged;
}

void ReconList::ReconAddToTotals(const TargType* line, int32_t times) {
    if (!IsMarked(line)) return;
    m_count += times;
    m_total = times > 0 ? m_total + line->GetAccntAmount() : m_total - line->GetAccntAmount();
}

// Takes the old state out of the totals and puts the new one in. If a ticked line changes from 100
// to 120, the total loses 100 and gains 120 and the count stays; if it is unticked, only the first
// step counts. A removed line has no row left to check or lock.
void ReconList::Follow(const TxUpdateTag& update) {
    ReconAddToTotals(update.oldLine, -1);
    ReconAddToTotals(update.newLine, 1);
    if (update.newLine) {
        const int32_t row = FOTxlGetTxListHandle(m_list)->IndexOf(update.recNum);
        FOTxlSetCheck(m_list, row, IsMarked(update.newLine), false);
        IsMarked(update.newLine) ? void(FOTxlAcquireTransLock(m_list, row, 0, nullptr, false))
                                 : FOTxlReleaseTransLock(m_list, row);
    }
    // MarkAll reports once at its end instead of once for each line.
    if (!m_isMarkingAll) m_changed(!update.oldLine || !update.newLine);
}

// --- Ticking ---

int64_t ReconList::ReconTxListClientProc(FOTxlTag* list, int16_t message, int32_t row) {
    const auto& self = *static_cast<ReconList*>(FOTxlGetRefCon(list));
    const NotifyReconcileUIActivity news{NotifyReconcileUIActivity::kLineMarked, nullptr,
                                         FOTxlGetRecNum(list, row)};
    // If the state cannot be stored, the answer is 1 and nobody is notified.
    if (!self.m_data.controller.SetTargetReconcileState({news.line}, message == kTxlChecks).Succeeded())
        return 1;
    // Posted, so that the listeners run after this procedure has returned; the lambda carries its
    // own copy because `news` is gone by then.
    MessageLoop::Post([news] { CNotify<NotifyReconcileUIActivity>::NotifyAll(&news); });
    return 0;
}

bool ReconList::MarkAll(bool on, const std::function<bool(const TargType&)>& wanted,
                        TransLockErrorFlags& refusals) {
    constexpr int16_t kRowsOfStep = 100;
    std::set<uint32_t> lines;
    bool goesOn = true;
    // From the last: the system finds the place of a new lock sooner below those that it has.
    for (int32_t row = FOTxlGetCount(m_list) - 1; row >= 0 && goesOn; --row) {
        // Asked at every hundredth row: with 250 rows, at 200, 100 and 0. After a cancel the
        // current row is still dealt with, and the lines collected so far are still written below.
        if (row % kRowsOfStep == 0) goesOn = Percent(kRowsOfStep);
        if (row >= FOTxlGetCount(m_list)) continue;  // the list lives on while progress is shown
        const TargType& line = *FOTxlGetTxListHandle(m_list)->GetLine(row);
        if (IsMarked(&line) == on || !wanted(line)) continue;
        LockReturnInfoType info;
        // A line joins the set only once its lock is held; the reasons for the others are gathered
        // in `refusals`.
        FOTxlAcquireTransLock(m_list, row, 0, &info, false) ? void(lines.insert(line.GetRecNum()))
                                                            : ProcessTransLockFailure(info.state, refusals);
    }
    // Has to surround the write, during which Follow is called for the changed lines.
    m_isMarkingAll = true;
    m_data.controller.SetTargetReconcileState(lines, on);
    m_isMarkingAll = false;
    m_changed(false);
    return goesOn;
}

// Goes by the check marks and only adds to `lines`, so both lists can be collected into one set.
void ReconList::GetPendingTargetIdList(std::set<uint32_t>& lines) const {
    for (int32_t row = 0; row < FOTxlGetCount(m_list); ++row) {
        if (FOTxlGetCheck(m_list, row)) lines.insert(FOTxlGetRecNum(m_list, row));
    }
}

void ReconList::OpenChosen() const {
    // A record number of 0 means that there is no line to open.
    if (const uint32_t line = FOTxlGetRecNum(m_list, chosenRow))
        EditTrans(0, line, FOTxlGetView(m_list, chosenRow), nullptr, kLetViewDecide);
}
