/*
 * Keeps the charges of one customer and account in step with the company file and spreads a
 * payer's money over them. Fill and Refresh both end in Read, which gathers a Stored record for
 * each charge, carries it into a row with TakeUp and then lets the money be spread again. Changes
 * run between BeginChange and EndChange, so that listeners hear of them once, when rows, totals
 * and the payer's amount agree. The marks in a row's m_chosen tell the spreading methods what
 * somebody has decided. The totals are cached and have to be dropped after a change to a row's
 * amounts.
 */
#include "host/documents/postingmodel/invoicetxlist.h"

#include <algorithm>
#include <tuple>

#include "host/books/catalogmodel/lists.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/discounts.h"
#include "host/books/postingkernel/formerlinks.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/documents/postingmodel/transferofcredits.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/text.h"

// What the company file says of one charge and the payer.
struct CInvoiceTxList::Stored {
    // Empty for orders and for charges found through the payer's own links alone; TakeUp then
    // works it out from the line.
    std::optional<BalType> open;
    BalType payment, discount, credits;
    CAccnt discountAccount;
    CClass discountClass;
};

// --- Reading ---

void CInvoiceTxList::Clear() {
    // Others may still hold a row through HoldRow. Without its list such a row refuses changes,
    // and its lock must not outlive its place here.
    for (const auto& row : m_rows) {
        row->UnlockRow();
        row->m_list = nullptr;
    }
    m_rows.clear();
    m_names.clear();
    m_credits.Close();
    m_totals.reset();
}

void CInvoiceTxList::Fill(const Source& source) {
    // Copied before anything is cleared, so that the rest doesn't depend on what the caller's
    // reference points to.
    const Source wanted = source;
    Clear();
    m_source = wanted;
    // Without a valid customer and account m_names stays empty. Read then finds no charges, but
    // still tells the listeners that the list is new.
    if (wanted.customer.IsValid() && wanted.account.IsValid()) {
        m_names = wanted.withJobs ? GetNameListPtr()->WithDescendants(wanted.customer.GetRecNum())
                                  : std::vector{wanted.customer.GetRecNum()};
        if (!IsOfOrders()) m_credits.Open(wanted.customer, wanted.account, wanted.payer);
    }
    Read();
}

void CInvoiceTxList::Refresh() {
    // Read rebuilds m_rows, which would break a loop that is still changing rows. EndChange
    // catches up when the last hold is gone.
    if (m_holds) return void(m_isStale = true);
    const bool hasCredits = !m_names.empty() && !IsOfOrders();
    if (hasCredits && !m_credits.Refresh()) ReportLockError(kErrCreditChanged);
    // Read drops its list of changed rows before EndChange, so the payer's amount isn't set there.
    // It is set here, and only if the sum differs.
    const BalType before = GetTotals().payment;
    Read();
    if (m_payer.AmountFollowsRows() && GetTotals().payment != before)
        m_payer.SetAmountOfRows(GetTotals().payment);
}

bool CInvoiceTxList::IsOfOrders() const {
    return m_source.account.IsValid() && m_source.account.GetType() == KxEnumerations::kAccntNonPosting;
}

// Rows that were there stay the same objects.
void CInvoiceTxList::Read() {
    // Reset first: a mark that is set while reading survives and leads to another Refresh in
    // EndChange.
    m_isStale = false;
    std::map<uint32_t, std::shared_ptr<CInvoiceTxItem>> before;
    for (auto& row : m_rows) before[row->lineRecNum] = std::move(row);
    m_rows.clear();
    const std::map<uint32_t, Stored> charges = FindCharges();
    m_arePaidAlready = IsAnyPaid(charges);
    for (const auto& [line, stored] : charges) {
        // Taking the row out of the map leaves there just those whose charge is gone.
        auto known = before.extract(line);
        m_rows.push_back(known ? known.mapped() : std::make_shared<CInvoiceTxItem>(this));
        TakeUp(*m_rows.back(), line, stored);
    }
    for (const auto& [line, gone] : before) {
        gone->UnlockRow();
        gone->m_list = nullptr;
        m_credits.ForgetDocument(line);
    }
    Sort();
    // PayAgain needs sums of the rows as they are now, not those from before the reading.
    m_totals.reset();
    PayAgain();
    BeginChange();
    for (const auto& row : m_rows) {  // one that has grown is still to be paid in full
        if (row->m_isTouched && IsGTZero(row->m_gaveWay)) row->Changed();
    }
    if (m_payer.SpreadsByItself()) SpreadRest();
    // The listeners of m_refilled look at the whole list anyway, so EndChange needn't tell them of
    // single rows.
    m_untoldRows.clear();  // any row may have changed
    EndChange();
    m_payer.RowsHaveChanged(false);
    m_refilled.AdviseAll();
}

std::map<uint32_t, CInvoiceTxList::Stored> CInvoiceTxList::FindCharges() const {
    std::map<uint32_t, Stored> found;
    if (m_names.empty()) return found;
    if (IsOfOrders()) {
        // Orders come from the customer alone; m_names, which may include jobs, isn't used for
        // them.
        FindOrders(found);
    } else {
        for (int32_t name : m_names) {
            for (const OpenLine& open : OpenLines(m_source.account, name, OpenSide::kCharges))
                found[open.line].open = open.open;
        }
    }
    // What this payer has paid in full is no longer among the open lines, yet must be shown when
    // the payer is opened again.
    if (m_source.payer && m_source.showsItsLinks) FindSettled(found);
    return found;
}

void CInvoiceTxList::FindOrders(std::map<uint32_t, Stored>& found) const {
    // Place 0 is the line that stands for the whole order, so each order is found once.
    Sql order("SELECT id, master FROM line WHERE place = 0 AND name = ? AND view = ? AND foreignAmount <> 0");
    for (order.With(m_source.customer.GetRecNum(), TVIEW_SALESORDER); order.Next();) {
        // Naming the key is enough to add the order, with nothing open or paid yet.
        if (ReadOrderState(uint32_t(order.Int(1))) == OrderState::kOpen) found[uint32_t(order.Int(0))];
    }
}

// A discount's line on receivables stands right after the one that bears it.
void CInvoiceTxList::FindSettled(std::map<uint32_t, Stored>& found) const {
    TransTag payer;
    TransTag* read = &payer;
    if (!TransTag::ReadTrans(m_source.payer, &read)) return;
    for (int32_t n = 1; const TargType* line = payer.GetTarget(n); ++n) {
        if (line->GetLinkedLine()) found[line->GetLinkedLine()].payment = BalAbs(line->GetForeignAmount());
        for (const AppliedAmount& link : ReadAppliedAmounts(line->GetRecNum())) {
            // A line's links may have it on either side. Those where it is the charge itself say
            // nothing about what it pays.
            if (link.credit != line->GetRecNum()) continue;
            Stored& stored = found[link.charge];
            if (link.type != kLinkCustomerDiscount) {
                // Several lines of the payer may pay one charge: 40 and 60 make 100.
                stored.payment = stored.payment + link.amount;
                continue;
            }
            stored.discount = link.amount;
            stored.discountAccount = payer.GetTarget(n - 1)->GetAccnt();
            stored.discountClass = payer.GetTarget(n - 1)->GetClass();
        }
    }
    // These links were made along with the payer but use other credits, so they are kept apart
    // from its own money.
    for (const AppliedAmount& link : ReadAppliedAmountsOwnedBy(m_source.payer))
        found[link.charge].credits = found[link.charge].credits + link.amount;
    const bool isItsOwn = payer.GetTarget(0)->GetName() == m_source.customer;
    // A charge from the open lines has its amount and stays. One known through links alone must
    // belong to this customer and account.
    std::erase_if(found,
                  [&](const auto& each) { return !each.second.open && !IsOfSource(each.first, isItsOwn); });
}

// What the payer has paid for somebody else, or on another account, is nothing to this one. Its own customer
// has paid for it, though the job may be another's since.
bool CInvoiceTxList::IsOfSource(uint32_t charge, bool isPayersOwn) const {
    const TargType line(charge, kFeatureLookOnly);
    return IsOfOrders() || (line.GetAccnt() == m_source.account &&
                            (isPayersOwn || std::ranges::count(m_names, line.GetName().GetRecNum())));
}

// Payments count, discounts and credits don't: a charge that got nothing but a discount doesn't
// make the list a paid one.
bool CInvoiceTxList::IsAnyPaid(const std::map<uint32_t, Stored>& charges) const {
    const auto isToBePaidAgain = [&charges](const AppliedAmount& link) {
        return !DoesLink(link.type, kDiscount) && charges.contains(link.charge);
    };
    return std::ranges::any_of(charges, [](const auto& each) { return IsNonZero(each.second.payment); }) ||
           (m_source.paysAgain && std::ranges::any_of(FormerLinksOfPayer(m_source.payer), isToBePaidAgain));
}

// Gives the rows what the payer's former links gave them. Compute, unlike Changed, doesn't mark a
// row as touched, so the next Read starts from the stored amounts and applies the links anew
// instead of adding them twice.
void CInvoiceTxList::PayAgain() {
    TransTag payer;
    TransTag* read = &payer;
    if (!m_source.paysAgain || !TransTag::ReadTrans(m_source.payer, &read)) return;
    for (const AppliedAmount& link : WhatPaysAgain(m_source.payer)) {
        const auto found =
            std::ranges::find(m_rows, link.charge, [](const auto& row) { return row->lineRecNum; });
        // The charge may be gone by now, and what somebody has changed since goes before the
        // former links.
        if (found == m_rows.end() || (*found)->IsTouched()) continue;
        CInvoiceTxItem& row = **found;
        if (DoesLink(link.type, kDiscount)) {
            for (int32_t n = 1; const TargType* line = payer.GetTarget(n); ++n) {
                if (line->GetRecNum() != link.credit) continue;
                row.discount = link.amount;
                row.discountAccount = payer.GetTarget(n - 1)->GetAccnt();
                row.discountClass = payer.GetTarget(n - 1)->GetClass();
            }
        } else {
            // No more than the money allows: a former 80 with 50 unapplied and nothing on the row
            // yet gives 50.
            row.payment = std::min(link.amount, row.payment + GetUnapplied());
            row.m_chosen.Add("GetPayment");
        }
        row.Compute();
        // The next link is measured against what this one has left.
        m_totals.reset();
    }
}

// Brings a row up to date with its line. Payment and discount of a touched row are kept, and
// Compute cuts them down to what is due now; an untouched row takes the stored ones.
void CInvoiceTxList::TakeUp(CInvoiceTxItem& row, uint32_t recNum, const Stored& stored) {
    const TargType line(recNum, kFeatureLookOnly);
    const MasterType& master = line.GetMaster();
    // Must be asked before the amounts below change, for it is about the charge as it was.
    const bool isPaidInFull = IsGTZero(row.payment) && row.payment == row.GetLeftToPay();
    row.lineRecNum = recNum;
    row.recNum = line.GetMasterRecNum();
    row.txnType = line.GetView();
    row.date = line.GetDate();
    row.dueDate = line.GetDueDate();
    row.job = line.GetName();
    // Who sees the row of an entry looks for what that has paid.
    const TargType paid(row.txnType == TVIEW_GENJRNL ? PaidByEntryOf(recNum) : 0, kFeatureLookOnly);
    const TargType& named = paid.GetRecNum() ? paid : line;
    Util::CopyText(row.docNum, *named.GetDocument() ? named.GetDocument() : named.GetMaster().GetSourceDoc());
    row.originalAmount = BalAbs(line.GetForeignAmount());
    row.terms = master.GetTerms();
    row.discountDate = LastDayOfDiscount(line);
    row.exchangeRate = master.GetExchangeRate();
    row.memo = line.GetStrMemo();
    // An order may have been lowered below what was paid on it.
    row.m_open = stored.open ? *stored.open : std::max(OpenTargetBalance(&line, 1), BalType_ZERO_DOLLAR);
    // What is open has already been lowered by this payer. Of 100 with 30 paid and 5 discount
    // here, 65 is open and 35 is added back, so that the payer can spread the full 100 again.
    row.m_settledHere = stored.payment + stored.discount;
    row.m_ownCredits = stored.credits;
    // LockRow and HasChangedElsewhere compare this count to notice that somebody else has stored
    // the line.
    row.m_writeCount = line.GetWriteCount();
    row.m_discountTaken.reset();
    row.m_isFixed = IsOfOrders() && !row.IsOrder();  // the entry that has used some of a prepayment
    // Must come before Compute, which asks the credits for the links of this charge.
    if (IsNonZero(stored.credits)) m_credits.AddDocument(recNum);
    if (!row.m_isTouched) {
        row.payment = stored.payment;
        row.m_gaveWay = row.m_added = {};
        row.applied = IsNonZero(stored.payment);
        // A stored payment counts as a choice, so that a proposal doesn't move it elsewhere.
        if (row.applied) row.m_chosen.Add("IsSelected");
        row.discount = stored.discount;
        row.discountAccount = stored.discountAccount;
        row.discountClass = stored.discountClass;
    }
    row.Compute();
    const bool isToBePaidInFull = isPaidInFull || (row.applied && m_payer.SpreadsByItself());
    // A row of 100 that was paid in full and has grown to 120 still has 100 here. The missing 20
    // is noted as having given way, and Read then tries to regain it. A typed amount stays as
    // typed.
    if (row.m_isTouched && isToBePaidInFull && !row.m_chosen.Has("GetPayment"))
        row.m_gaveWay = std::max(row.m_gaveWay, row.GetLeftToPay() - row.payment);
}

// --- What others store ---

bool CInvoiceTxList::Concerns(const CNotifyDataTransChanged& data) const {
    // A new transaction has no row yet, so it is recognised by its names: one from the same family
    // of customer and jobs is enough.
    if (FindRow(data.recNum) || m_credits.Has(data.recNum)) return true;
    for (int32_t n = 0; const TargType* line = data.trans ? data.trans->GetTarget(n) : nullptr; ++n) {
        if (line->GetName().IsValid() && line->GetName().GetParentRoot() == m_source.customer.GetParentRoot())
            return true;
    }
    return false;
}

void CInvoiceTxList::Notify(const CNotifyDataTransChanged* data) {
    const bool isDone =
        data->kind == kTransStored || data->kind == kTransChangedToo || data->kind == kTransDeleted;
    // A list that is already stale has its Refresh coming, and one without names has nothing to
    // read.
    if (isDone && !m_isStale && !m_names.empty() && Concerns(*data)) RefreshSoon();
}

// Once for all that one save has changed.
void CInvoiceTxList::RefreshSoon() {
    if (std::exchange(m_isStale, true)) return;
    // By the time the message runs the list may be gone, already read again, or its company file
    // closed; each is checked before Refresh.
    MessageLoop::Post([self = std::weak_ptr(m_self)] {
        const auto list = self.lock();
        if (list && (*list)->m_isStale && CompanyFile::Current()) (*list)->Refresh();
    });
}

// True when somebody else has changed a charge; callers needn't report it again. With a single
// user no line is read.
bool CInvoiceTxList::CheckForChanges() {
    const auto hasChanged = [](const auto& row) { return row->HasChangedElsewhere(); };
    if (!MultiUserMode() || std::ranges::none_of(m_rows, hasChanged)) return false;
    RefreshSoon();
    ReportLockError(kErrChargeChanged);
    return true;
}

HRESULT CInvoiceTxList::ReportLockError(HRESULT code) {
    // While changes are held the codes gather in a set, so ten rows that fail for one reason are
    // reported once.
    m_holds ? void(m_untoldErrors.insert(code)) : m_lockErrors.AdviseAll(code);
    return code;
}

// --- The rows ---

CInvoiceTxItem* CInvoiceTxList::GetRow(int32_t index) const {
    return HoldRow(index).get();
}
// The shared pointer keeps the row alive even if a later Read drops it. Null for an index out of
// range.
std::shared_ptr<CInvoiceTxItem> CInvoiceTxList::HoldRow(int32_t index) const {
    return index >= 0 && index < GetRowCount() ? m_rows[size_t(index)] : nullptr;
}
int32_t CInvoiceTxList::IndexOfRow(const CInvoiceTxItem* row) const {
    const auto found = std::ranges::find_if(m_rows, [row](const auto& held) { return held.get() == row; });
    return found == m_rows.end() ? -1 : int32_t(found - m_rows.begin());
}
// If several lines of one transaction are listed, this gives the first in the present order.
CInvoiceTxItem* CInvoiceTxList::FindRow(uint32_t transaction) const {
    const auto found =
        std::ranges::find_if(m_rows, [=](const auto& row) { return row->recNum == transaction; });
    return found == m_rows.end() ? nullptr : found->get();
}

void CInvoiceTxList::SetSortBy(Order isBefore, bool resortNow) {
    m_order = std::move(isBefore);
    if (resortNow) Sort();
}
// The chosen order is laid over date and line number by a stable sort, so equal rows stay oldest
// first. It isn't just for show: Propose and FollowAmount hand out money in the order of m_rows.
void CInvoiceTxList::Sort() {
    std::ranges::sort(m_rows, {},
                      [](const auto& row) { return std::pair(row->date.AsULong(), row->lineRecNum); });
    if (m_order)
        std::ranges::stable_sort(m_rows, [this](const auto& a, const auto& b) { return m_order(*a, *b); });
}

const CInvoiceTxList::Totals& CInvoiceTxList::GetTotals() const {
    if (m_totals) return *m_totals;
    Totals sum;
    for (const auto& row : m_rows) {
        // Fixed rows can't be changed and take nothing from this payer's money.
        if (row->m_isFixed) continue;
        sum.original = sum.original + row->originalAmount;
        sum.due = sum.due + row->GetDueBeforeDiscount();
        sum.discount = sum.discount + row->discount;
        sum.credits = sum.credits + row->creditsApplied;
        sum.payment = sum.payment + row->payment;
        if (!row->applied) continue;
        sum.dueOfSelected = sum.dueOfSelected + row->GetDueBeforeDiscount();
        sum.reductionsOfSelected = sum.reductionsOfSelected + row->discount + row->creditsApplied;
    }
    return *(m_totals = sum);
}

// --- Changes ---

void CInvoiceTxList::RowHasChanged(const CInvoiceTxItem& row) {
    // Dropped even while changes are held, as the spreading reads the sums between one row and the
    // next.
    m_totals.reset();
    // The pointer is later just compared with the rows that are there, so one that has gone by
    // then does no harm.
    if (m_holds) return void(m_untoldRows.insert(&row));
    if (m_payer.AmountFollowsRows()) m_payer.SetAmountOfRows(GetTotals().payment);
    m_rowChanged.AdviseAll(IndexOfRow(&row));
    m_payer.RowsHaveChanged(true);
}

void CInvoiceTxList::EndChange() {
    // Holds may be nested, as when FollowDate calls TakeDiscount; the outermost one does the
    // telling.
    if (--m_holds) return;
    for (const HRESULT code : std::exchange(m_untoldErrors, {})) m_lockErrors.AdviseAll(code);
    // The set is emptied before anyone is told, so changes made by a listener are gathered afresh.
    if (const auto changed = std::exchange(m_untoldRows, {}); !changed.empty()) {
        if (m_payer.AmountFollowsRows()) m_payer.SetAmountOfRows(GetTotals().payment);
        for (int32_t index = 0; index < GetRowCount(); ++index) {
            if (changed.contains(GetRow(index))) m_rowChanged.AdviseAll(index);
        }
        m_payer.RowsHaveChanged(true);
    }
    // Comes last, when nothing runs over the rows any more.
    if (m_isStale) Refresh();
}

// --- How the money is spread ---

// Over the rows for which nobody has chosen. Orders have one amount, that of their payment.
void CInvoiceTxList::Propose() {
    const bool takesAll = m_payer.AmountFollowsRows();
    std::vector<std::shared_ptr<CInvoiceTxItem>> rows;
    BalType left = m_payer.GetAmountToApply();
    for (const auto& row : m_rows) {
        if (row->m_isFixed) continue;
        row->IsChosen() ? void(left = left - row->payment) : rows.push_back(row);
    }
    // False sorts before true: the payer's own charge, then one that matches the money exactly,
    // then the first charge, then the rest in list order. With 75 to spread, a row of 75 goes
    // before an older one of 50.
    std::ranges::stable_sort(rows, {}, [&, all = left](const auto& row) {
        const bool isExact = row->GetLeftToPay() == all || row->GetDueBeforeDiscount() == all;
        return std::tuple(row->recNum != m_payer.GetOwnCharge(), !isExact,
                          row->recNum != m_payer.GetFirstCharge());
    });
    for (const auto& row : rows) {
        // Has to precede the share, because a discount that comes or goes changes what is left to
        // pay.
        row->FitDiscount(takesAll ? row->GetLeftToPay() : left);
        // With 120 to spread over 100 and 50, the first gets 100 and the second 20. If the amount
        // follows the rows, each gets all it needs.
        const BalType due = row->GetLeftToPay(),
                      share = takesAll ? due : std::min(due, std::max(left, BalType_ZERO_DOLLAR));
        if (share != row->payment) row->Pay(share);
        // Counts what the row really has: Pay may have been refused, for instance because another
        // user holds the charge.
        left = left - row->payment;
        if (row->IsOrder() && row->applied) break;
    }
}

// Chosen rows that are to get more come first. Without being told to, it only takes back what was proposed
// and isn't there any more.
void CInvoiceTxList::SpreadRest() {
    if (m_payer.AmountFollowsRows() || IsOfOrders()) return;
    for (const auto& row : m_rows) {
        if (m_payer.SpreadsByItself() && row->IsChosen() && IsGTZero(row->m_gaveWay)) row->Changed();
    }
    // If 100 is to cover a typed 70 and a proposed 60, Propose lowers the proposed one to 30.
    if (m_payer.SpreadsByItself() || GetUnapplied().IsNegative()) Propose();
}

void CInvoiceTxList::FollowAmount() {
    if (m_payer.AmountFollowsRows() || !(m_payer.SpreadsByItself() || IsOfOrders())) return;
    BeginChange();
    BalType left = m_payer.GetAmountToApply();
    // With no money, or none on any row so far, old choices mean nothing and all are forgotten.
    const bool beginsAnew = IsZero(left) || IsZero(GetTotals().payment);
    for (const auto& row : m_rows) {
        const bool isMeant = row->applied || IsGTZero(row->m_gaveWay) || row->m_chosen.Has("GetPayment");
        if (beginsAnew || !isMeant) row->ForgetChoice();
    }
    for (const auto& row : m_rows) {
        // The rest isn't lowered, since a prepayment is on one order.
        if (row->IsOrder() && row->applied && IsGTZero(left)) row->Pay(std::min(left, row->GetLeftToPay()));
        // Earlier rows are served first. If 100 on rows of 60 and 40 falls to 70, they get 60 and
        // 10; the second remembers the other 30 and regains it when the amount rises again.
        if (row->IsChosen() && !row->IsOrder()) row->FitInto(left);
    }
    SpreadRest();
    EndChange();
}

void CInvoiceTxList::FollowCorrection(const BalType& recorded) {
    if (m_payer.AmountFollowsRows() || IsOfOrders()) return;
    // What a row had before any correction, including what has given way and without what an
    // earlier correction added. Repeated corrections therefore start from the same base.
    const auto before = [](const auto& row) { return row->payment + row->m_gaveWay - row->m_added; };
    BalType paid = BalType_ZERO_DOLLAR;
    for (const auto& row : m_rows) paid = paid + before(row);
    // If the rows didn't use up the recorded amount, more money needn't go to them.
    if (paid < recorded) return;
    BeginChange();
    BalType left = std::max(m_payer.GetAmountToApply() - paid, BalType_ZERO_DOLLAR);
    for (const auto& row : m_rows) {
        if (!row->applied || row->m_chosen.Has("GetPayment") || row->IsOfAnother()) continue;
        // A recorded 100 on a row of 150 that is corrected to 120 gives 120, with 20 noted as
        // added. Corrected again to 130, the row counts from 100 and gets 130.
        const BalType had = before(row), most = row->payment + std::max(GetUnapplied(), BalType_ZERO_DOLLAR),
                      share = std::min({had + left, row->GetLeftToPay(), most});
        // Noted after Pay, which clears m_added.
        if (share != row->payment && SUCCEEDED(row->Pay(share))) row->m_added = share - had;
        left = left - row->m_added;
    }
    EndChange();
}

void CInvoiceTxList::FollowDate(const DateType32& paidOn) {
    BeginChange();
    for (const auto& row : m_rows) {
        if (!row->m_chosen.Has("GetSuggestedDiscount")) continue;
        const BalType suggested = row->GetSuggestedDiscount(paidOn);
        if (IsGTZero(row->m_discountWithoutMoney)) {
            // The discount was put aside together with the row's money. It is renewed there, so
            // that the right amount returns with the money.
            row->m_discountWithoutMoney = suggested;
        } else {
            // Passing true keeps the mark of a suggested discount: one that falls to zero on a
            // late date returns with an earlier one.
            row->TakeDiscount(suggested, true);
        }
    }
    EndChange();
}

void CInvoiceTxList::AutoApply() {
    BeginChange();
    for (const auto& row : m_rows) row->ForgetChoice();
    // Called directly, because SpreadRest would merely take back money if the payer doesn't spread
    // by itself.
    Propose();
    EndChange();
}

void CInvoiceTxList::ChooseAsTheyAre() {
    // Rows without a payment are marked too, so that a later proposal leaves them empty.
    for (const auto& row : m_rows) row->m_chosen.Add("IsSelected");
}

void CInvoiceTxList::ClearPayments() {
    BeginChange();
    TakeOff();
    EndChange();
}

// Leaves holding the messages to its callers. A row that refuses to give up its payment is left as
// it is.
void CInvoiceTxList::TakeOff() {
    for (const auto& row : m_rows) {
        if (row->applied && FAILED(row->Pay(BalType_ZERO_DOLLAR))) continue;
        // Zero counts as typed, or the next proposal would fill the row again.
        row->m_chosen.Add("GetPayment");
    }
}

bool CInvoiceTxList::StorePaymentsOf(uint32_t creditLine, LinkTypeType type) {
    const std::vector<AppliedAmount> before = ReadAppliedAmounts(creditLine);
    std::vector<AppliedAmount> links;
    for (const auto& row : m_rows) {
        if (IsZero(row->payment)) continue;
        const auto known = std::ranges::find(before, row->lineRecNum, &AppliedAmount::charge);
        // A charge that this credit line already paid gets the sum: 30 stored before and 20 now
        // are written as 50.
        links.push_back({creditLine, row->lineRecNum,
                         known == before.end() ? row->payment : known->amount + row->payment, type});
    }
    return StoreAppliedAmounts(links);
}
