// The credits tab of the discounts-and-credits window. A credit is locked before the user may change what is
// used of it, so that two users can't spend it twice.

#include <algorithm>
#include <utility>

#include "host/books/commonkit/locks.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/subforms.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/framework/eventtable.h"
#include "src/paybills/discountcredits.h"

namespace {

constexpr int32_t kNegative = 1376, kMoreThanLeft = 1170, kMoreThanDue = 1188, kMustStayApplied = 1516,
                  kBelongsToPrepayment = 3070, kCreditInUse = 30400, kCreditDeleted = 9580;

std::vector<TableField> Columns() {
    using Row = CreditsTableTag;
    return {
        {kFieldCheckColumn, &CellAt<&Row::use>},        {kFieldDateShown, &CellAt<&Row::date>},
        {kFieldTextShown, &CellAt<&Row::creditNumber>}, {kFieldTextShown, &CellAt<&Row::type>},
        {kFieldElementShown, &CellAt<&Row::job>},       {kFieldAmountShown, &CellAt<&Row::creditAmount>},
        {kFieldAmount, &CellAt<&Row::amountToUse>},     {kFieldAmountShown, &CellAt<&Row::creditBalance>}};
}

// Run passes the dialog to the window as a CFormIF*, so the untyped pointer must go back to just
// that type before the cast down to CDiscountCredits.
CDiscountCredits& DialogOf(TevraTableTag* table) {
    auto* dialog = static_cast<CFormIF*>(FormWinGetRefCon(FormWinGetHandleFromTable(table)));
    return *static_cast<CDiscountCredits*>(dialog);
}

}  // namespace

// --- The rows ---

TevraTableTag* CDiscountCredits::TableOf(const CreditTable& table) const {
    return FormWinGetObjRefHandle(m_hFormWin, table.object);
}
// The table must belong to this dialog, because the result of the search is dereferenced as it is.
CDiscountCredits::CreditTable& CDiscountCredits::CreditsOf(const TevraTableTag* table) {
    return *std::ranges::find(m_tables, table->object->id, &CreditTable::object);
}

// The open amount must be in place before LoadCredit, which computes the balance from it. Don't
// keep the returned reference once another credit of the same type is added, since the vector may
// then move its rows.
CreditsTableTag& CDiscountCredits::AddCredit(CreditType type, uint32_t recNum, const BalType& openAmount,
                                             TransLock* lock) {
    CreditsTableTag& credit = m_tables[type].rows.emplace_back();
    credit.InitCreditItem(TargType(recNum, kFeatureLookOnly));
    credit.openAmount = openAmount;
    credit.lock = lock;
    LoadCredit(credit);
    return credit;
}

// Derives the row from m_appliedCredits, so the links, not the row, say what is used. With 100
// open, 30 linked to this transaction and 50 used in total, amountToUse becomes 30 and
// creditBalance 50.
void CDiscountCredits::LoadCredit(CreditsTableTag& credit) {
    const AppliedCreditLink* link = m_appliedCredits.FindLink(m_recNum, credit.recNum);
    credit.amountToUse = link ? link->amount : BalType_ZERO_DOLLAR;
    credit.creditBalance = credit.openAmount - m_appliedCredits.TotalCreditUsed(credit.recNum);
    credit.use = IsNonZero(credit.amountToUse);
}

// Takes the new total to use, not an increase, and leaves limits and locks to the callers. The row
// is loaded again afterwards so that its balance and check mark follow the link.
void CDiscountCredits::UseCredit(CreditsTableTag& credit, const BalType& amount) {
    m_appliedCredits.UpdateLink(m_recNum, credit.recNum, IsZero(amount) ? BalType_ZERO_DOLLAR : amount);
    LoadCredit(credit);
    m_isDirty = true;
}

// What was chosen of a credit stays as far as the credit is still there, large enough and free.
void CDiscountCredits::OnCreditsListChanged() {
    std::vector<uint32_t> used;
    for (const CreditTable& table : m_tables) {
        for (const CreditsTableTag& credit : table.rows) {
            if (credit.use) used.push_back(credit.recNum);
        }
    }
    // The rows hold the temporary locks, so these are given back before the rows are cleared.
    ReleaseTempLocks();
    for (CreditTable& table : m_tables) table.rows.clear();
    CreateCreditLists();
    for (CreditTable& table : m_tables) {
        for (CreditsTableTag& credit : table.rows) {
            // erase also tells whether the credit was in the list, so what remains there after the
            // loop are used credits that no longer exist in the tables.
            if (!std::erase(used, credit.recNum)) continue;
            // The balance already counts this use: if 80 was used and only 50 is open now, it is
            // -30 and the use falls back to zero. So does the use of a credit that can't be locked
            // again.
            if (credit.creditBalance.IsNegative() || !LockCredit(credit)) UseCredit(credit, {});
        }
    }
    for (uint32_t gone : used) m_appliedCredits.DeleteLink(m_recNum, gone);
    ShowCredits();
}

// The caller's list keeps the lock of each credit that it uses, or that has given something back.
void CDiscountCredits::CommitCredits() {
    for (CreditTable& table : m_tables) {
        for (CreditsTableTag& credit : table.rows) {
            const AppliedCreditLink* link = m_appliedCredits.FindLink(m_recNum, credit.recNum);
            // A link that began at zero and is zero again has changed nothing. One that began with
            // an amount stays, since its zero records what was given back.
            if (link && IsZero(link->amount) && IsZero(link->beginningAmount))
                m_appliedCredits.DeleteLink(m_recNum, credit.recNum);
            // The lock moves to the field that the destructor leaves alone, and tempLock becomes
            // null so that ReleaseTempLocks doesn't give it back.
            if (credit.tempLock) credit.lock = std::exchange(credit.tempLock, nullptr);
            // The search is by credit alone, not by this transaction. It must follow DeleteLink
            // above, and it must precede StoreCredit so that a released lock isn't stored.
            if (credit.lock && !m_appliedCredits.FindCredit(credit.recNum))
                std::exchange(credit.lock, nullptr)->Release();
            StoreCredit(credit);
        }
    }
}

void CDiscountCredits::ReleaseTempLocks() {
    for (CreditTable& table : m_tables) {
        for (CreditsTableTag& credit : table.rows) credit.ReleaseTempLock();
    }
}

// --- The tab ---

bool CDiscountCredits::MayChangeCredits() const {
    return ApproveUITransChanged(kCreditsToApply, m_callerView).ApproveAll().Succeeded();
}

void CDiscountCredits::SetupCreditsTab() {
    if (m_option != kOpenOnDiscount) {
        FOTabSetActiveTab(FormWinGetObjHandle(m_hFormWin, kTabs), kCreditsTab);
        if (MayChangeCredits()) AutoApplyCredits();
    }
    if (!MayChangeCredits()) {
        for (int16_t object : {kAvailableTable, kPreviousTable, kClear})
            FormWinDisableObj(m_hFormWin, object);
    }
    if (ApproveUITransChanged(kCreditsAppliedBefore).ApproveAll().Failed())
        FormWinDisableObj(m_hFormWin, kPreviousTable);
}

// The tables that are shown share the room that the layout gives to the first, each below its label. The
// window grows for each further one.
void CDiscountCredits::ArrangeCreditsTab() {
    constexpr int32_t kLabelHeight = 24, kGrowth = 110;
    FormMgrTag* manager = FormWinGetMgrHandle(m_hFormWin);
    const auto count = int32_t(std::ranges::count(m_tables, true, &CreditTable::isShown));
    FormMgrSize(manager, manager->width, manager->height + (count - 1) * kGrowth);
    const RECT room = FormMgrGetObjRect(manager, kAvailableTable);
    // One label is added because the first stands above the room. Two tables in a room of 196 get
    // (196 + 24) / 2 = 110 each, 24 for the label and 86 for the table, and the second ends at the
    // bottom of the room. At least one table must be shown, as count is the divisor.
    const int32_t height = (room.bottom - room.top + kLabelHeight) / count;
    int32_t top = room.top;
    for (const CreditTable& table : m_tables) {
        FormWinSetObjShown(m_hFormWin, table.object, table.isShown);
        FormWinSetObjShown(m_hFormWin, table.label, table.isShown);
        if (!table.isShown) continue;
        FormObjPosition(FormWinGetObjHandle(m_hFormWin, table.label),
                        {room.left, top - kLabelHeight, room.right, top});
        FormObjPosition(TableOf(table)->object, {room.left, top, room.right, top + height - kLabelHeight});
        top += height;
    }
}

// Prepayments are used up in their order. Of other credits the only one is proposed, or one that is untouched
// and pays the rest to the cent.
bool CDiscountCredits::ApplyCreditsOfType(CreditType type) {
    // Unless the window was opened to use credits, nothing is proposed for a transaction that
    // already has some.
    if (m_option != kOpenToUseCredits && IsNonZero(m_appliedCredits.CreditsAppliedFor(m_recNum)))
        return false;
    std::vector<CreditsTableTag>& credits = m_tables[type].rows;
    BalType remaining = m_openAmount - m_discount;
    bool isApplied = false;
    for (CreditsTableTag& credit : credits) {
        // Both amounts must match: a credit of 100 with 60 left isn't exact for a rest of 60,
        // since part of it is used.
        const bool isExact = credit.creditAmount == remaining && credit.creditBalance == remaining;
        const bool isWanted = isExact || credits.size() == 1;
        const bool fits = type == kPrepaymentCredits || (!credit.isPrepayment && isWanted);
        const BalType amount = std::min(remaining, credit.creditBalance);
        // LockCredit comes last so that a credit is locked only when it is about to be used. With
        // 100 to cover, prepayments of 60 and 70 give 60 and 40; the remaining amount is then zero
        // and further rows are passed over.
        if (!fits || !IsGTZero(amount) || !LockCredit(credit)) continue;
        UseCredit(credit, credit.amountToUse + amount);
        remaining = remaining - amount;
        isApplied = true;
    }
    return isApplied;
}

void CDiscountCredits::OnClear() {
    if (!MayChangeCredits()) return KXWarnMsgO2(0, KX_HERE, kMustStayApplied);
    for (CreditsTableTag& credit : m_tables[kAvailableCredits].rows) {
        // A credit that can't be locked keeps what is used of it.
        if (!credit.use || !LockCredit(credit)) continue;
        UseCredit(credit, {});
        OnCreditCleared();
    }
    m_isDirty = true;
    ShowCredits();
}

// --- What the user does in a table ---

bool CDiscountCredits::MayUse(const CreditsTableTag& credit, const BalType& amount, bool tells) {
    // creditBalance and m_amountToPay already have the present use taken out, so only the increase
    // is compared with them. With 30 in use, 50 left and 40 to pay, 70 fits, while 75 is an
    // increase of 45 and more than is due.
    const BalType more = amount - credit.amountToUse;
    const bool isVetoed = IsNonZero(more) && !MayChangeCredits();
    const auto isOfPrepayment = [&credit] {
        return credit.view == TVIEW_GENJRNL &&
               PrepaymentsDBManager::IsTxnAssociatedWithPrepayment(credit.masterRecNum, TVIEW_GENJRNL);
    };
    // The first case that holds decides, so the prepayment lookup runs only for a vetoed change
    // that passes the tests before it. A veto by itself refuses just two things: setting a used
    // credit to zero, and changing a journal credit tied to a prepayment.
    const int32_t warning = amount.IsNegative()            ? kNegative
                            : more > credit.creditBalance  ? kMoreThanLeft
                            : more > m_amountToPay         ? kMoreThanDue
                            : isVetoed && IsZero(amount)   ? kMustStayApplied
                            : isVetoed && isOfPrepayment() ? kBelongsToPrepayment
                                                           : 0;
    const BalType& limit = warning == kMoreThanLeft ? credit.creditBalance : m_amountToPay;
    if (warning && tells) KXWarnMsgO2(0, KX_HERE, warning, false, Money2Str(limit));
    return !warning;
}

bool CDiscountCredits::OnCheckMark(CreditsTableTag& credit) {
    // A click on a used credit takes the whole use back. On an unused one it takes as much as both
    // sides allow: 50 of a credit with 50 left when 80 is to be paid.
    const BalType amount = credit.use ? BalType_ZERO_DOLLAR : std::min(m_amountToPay, credit.creditBalance);
    if (!MayUse(credit, amount, true)) return false;
    UseCredit(credit, amount);
    return true;
}

int64_t CDiscountCredits::AnswerAboutCredit(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    constexpr uint64_t kAllColumns = ~uint64_t{0};
    constexpr int64_t kTakenBack = -1;
    std::vector<CreditsTableTag>& credits = CreditsOf(table).rows;
    // A row past the credits, or a negative one made huge by the cast, has no credit behind it.
    // The answer 1 keeps it from being edited; the other messages get 0.
    if (size_t(table->currentRow) >= credits.size()) return message == kTableIsEditable;
    CreditsTableTag& credit = credits[size_t(table->currentRow)];
    auto& shown = *static_cast<CreditsTableTag*>(table->rowBuffer);
    switch (message) {
        case kTableIsEditable: {
            // The lock is taken before editing starts and stays with the row until it is committed
            // or released. Any answer but kLockGranted refuses the edit.
            const int32_t answer = credit.AcquireTempLock();
            if (answer == kLockGranted) return 0;
            KXWarnMsgO2(0, KX_HERE, answer == kLockDeleted ? kCreditDeleted : kCreditInUse);
            return 1;
        }
        case kTableValidateCell:
            return !MayUse(credit, *To<const BalType>(l), To<const PopValidateInfo>(w)->mayShowMessages);
        case kTableCheckClicked:
            return OnCheckMark(credit) ? 0 : kTakenBack;
        // CreditsTableProc sends only kTableCellChanged here. OnCheckMark has already stored a
        // click on the check mark, so just a typed amount is written; copying the credit back into
        // the buffer then shows the recomputed balance and mark.
        default:
            if (l == kToUseColumn) UseCredit(credit, shown.amountToUse);
            shown = credit;
            TableRedrawFields(table, kAllColumns, table->currentRow, true);
            RecalcTotals();
            return 0;
    }
}

int64_t CDiscountCredits::CreditsTableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    CDiscountCredits& dialog = DialogOf(table);
    const std::vector<CreditsTableTag>& credits = dialog.CreditsOf(table).rows;
    switch (message) {
        case kTableDescribe:
            return TableSetOffsets(table, Columns());
        case kTableNewBuffer:
            return reinterpret_cast<int64_t>(new CreditsTableTag);
        case kTableFreeBuffer:
            delete To<CreditsTableTag>(w);
            return 1;
        case kTableCount:
            return int64_t(credits.size());
        // The table works on a copy of the credit, which is why AnswerAboutCredit has to write
        // changes back. A row past the end gets an empty one.
        case kTableBindRow:
            *To<CreditsTableTag>(l) = size_t(w) < credits.size() ? credits[size_t(w)] : CreditsTableTag();
            return 0;
        case kTableIsEditable:
        case kTableValidateCell:
        case kTableCheckClicked:
        case kTableCellChanged:
            return dialog.AnswerAboutCredit(table, message, w, l);
        default:
            return 0;
    }
}

int64_t CDiscountCredits::CreditsFooterProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    // RecalcTotals refreshes the footer by these same numbers, so the two places must agree.
    constexpr int16_t kCreditTotal = 1, kToUseTotal = 2, kBalanceTotal = 3;
    CDiscountCredits& dialog = DialogOf(table);
    CreditTable& totals = dialog.CreditsOf(table);
    switch (message) {
        case kTableDescribe:
            return TableInitFooter(table, nullptr, int16_t(w),
                                   {{kCreditTotal, kFieldAmountShown, &totals.creditAmount},
                                    {kToUseTotal, kFieldAmountShown, &totals.toUse},
                                    {kBalanceTotal, kFieldAmountShown, &totals.balance}});
        case kTableHasStaticText:
            return w == kCreditTotal && PrefGetPrefHandle()->GetUseMultiCurrency();
        case kTableStaticText:
            return dialog.OnGetFieldCustomStaticText(0, *To<Util::TString>(l));
        default:
            return 0;
    }
}
