/*
 * Keeps the rows of a vendor's bills beside the payment and turns them into lines and links when
 * it is saved. ReadBills builds the rows from the books and carries over those that were changed
 * by hand, unless DropBills has emptied them before. Money runs both ways: SetAmount spreads a new
 * amount over the rows, while a changed row reports to BillChanged, which lets the amount follow;
 * both rely on m_paid, the running sum. Payments and amounts due are negative, discounts and
 * credits positive. CompleteEntries has to lay out the lines before StoreWithSave links them, and
 * both count on the same order of bills.
 */
#include "host/documents/postingmodel/billpayment.h"

#include <algorithm>

#include "host/books/postingkernel/formerlinks.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/storedfields.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/documents/postingmodel/accountcurrency.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/earlypayment.h"
#include "host/ground/baseruntime/memory.h"

using namespace KxEnumerations;

namespace {

const TransactionKind kByCheck = TransactionKind::Of<CBillPmtCheck>({TVIEW_BILLCHECK});
const TransactionKind kByCard = TransactionKind::Of<CBillPmtCreditCard>({TVIEW_BILLCCARD});

// Discounts come in pairs of lines: 2 and 3 for the first, 4 and 5 for the second. The even one is
// the discount's account, the odd one payables.
constexpr int32_t kPayablesLine = 1, kFirstDiscountLine = 2, kLinesOfDiscount = 2;

// The entries are copied so that the list can go back to the memory manager at once. With number
// 0, a payment not stored yet, the books are not asked and there are no links.
std::vector<LTransEntry> LinksOf(uint32_t master) {
    LTransListTag* list = nullptr;
    if (master) ReadLinksTrans2Trans(master, &list, 0, kAllLinkTypes, 0);
    if (!list) return {};
    std::vector<LTransEntry> links(list->entries, list->entries + list->count);
    Util::GetMemoryManager()->Free(list);
    return links;
}

// By what settles the bill.
LinkTypeType LinkTypeOf(TViewType view) {
    return view == TVIEW_BILLCHECK   ? kLinkBillCheck
           : view == TVIEW_BILLCCARD ? kLinkBillCard
                                     : kLinkVendorCredit;
}

}  // namespace

// --- Header ---

void CBillPmtCheck::SetDefaults() {
    Source().SetToBePrinted(GetSourceType() == kAccntBank && PurchasePrefs().GetBillCheckToPrint());
}

void CBillPmtCheck::TakeUpName() {
    const CName vendor = GetName();
    for (int32_t line = 0; line < AddressLines::kCount; ++line) SetAddressLine(line, vendor.GetAddr(line));
}

HRESULT CBillPmtCheck::SetName(const CName& vendor, CBFunctor0 except) {
    if (vendor == GetName()) return kOk;
    if (HRESULT refused = CTransaction::SetName(vendor, except); FAILED(refused)) return refused;
    const CCurrency currency = vendor.IsValid() ? vendor.GetCurrency() : GetHomeCurrency();
    GetCurrencyHelper()->ChooseCurrency(currency);
    // A payables account in the vendor's currency stays; otherwise the special one of that
    // currency is found or made. This must come before ReadBills, which looks for open lines on
    // m_payables only.
    if (vendor.IsValid() && (m_payables.IsNotValid() || !(m_payables.GetCurrency() == currency)))
        m_payables.FindSpecial(kSpecialPayables, kMakeMissing, 0, &currency);
    // ReadBills would carry over rows that were changed by hand, so those of the former vendor
    // must be gone first. PayAgain comes last because it looks for its bills among the new rows.
    DropBills();
    ReadBills();
    PayAgain();
    return kOk;
}

HRESULT CBillPmtCheck::SetAPAccount(const CAccnt& account, bool takesCurrency) {
    if (account == m_payables) return kOk;
    if (HRESULT refused = MayChange(); FAILED(refused)) return refused;
    if (account.IsNotValid() || account.GetType() != kAccntPayable) return kErrNoPayables;
    m_payables = account;
    if (takesCurrency) GetCurrencyHelper()->ChooseCurrency(account.GetCurrency());
    DropBills();
    ReadBills();
    return kOk;
}

HRESULT CBillPmtCheck::ValidateAccount(const CAccnt& account) const {
    // Works for cards, too, as GetSourceType is virtual. An empty or a new account is left to the
    // base class here; Validate still refuses an empty one.
    if (account.IsValid() && !account.IsNew() && account.GetType() != GetSourceType())
        return kErrNoPaymentAccount;
    return CTransaction::ValidateAccount(account);
}

HRESULT CBillPmtCheck::SetAccount(const CAccnt& account, CBFunctor0 except) {
    const HRESULT result = CTransaction::SetAccount(account, except);
    const bool isAutomatic = (m_edit->bits.word1 & TEditBits::kAutomaticNumber) != 0;
    // Only a payment that is not stored yet gets a number here, and only if it is numbered
    // automatically and does not wait for the printer. A stored one keeps its number when its
    // account changes.
    if (SUCCEEDED(result) && !GetRecNum() && isAutomatic && TakesAutoNumber()) AssignNextDocNum();
    return result;
}

// The printer gives it its number. Once it no longer waits for that, its window may have numbered it already.
HRESULT CBillPmtCheck::SetToPrintFlag(bool toPrint, CBFunctor0 except) {
    if (toPrint == GetToPrintFlag()) return kOk;
    const HRESULT result = CTransaction::SetToPrintFlag(toPrint, except);
    if (FAILED(result)) return result;
    if (!TakesAutoNumber()) {
        ResetDocNum();
    } else if (!*GetDocNum()) {
        NumberAgain();
    }
    return result;
}

// With rows of -100 and -50, an amount of -120 leaves 30 to take off: the last row falls to -20
// and remembers the 30. At -140 it gets 20 of them back and stands at -40. What no row can take
// stays in the amount beyond m_paid.
HRESULT CBillPmtCheck::SetAmount(const BalType& amount, CBFunctor0 except) {
    if (IsGTZero(amount)) return kErrPaymentBelowZero;
    if (HRESULT refused = CTransaction::SetAmount(amount, except); FAILED(refused)) return refused;
    for (const auto& bill : m_bills) {  // it says now what a ticked one gets
        // A bill that was only ticked counts as paid in full and follows its amount due when it is
        // corrected. Once the amount decides, this mark stops that; see CBillTxlItem::TakeUpDue.
        if (bill->m_chosen.Has("GetPaid")) bill->m_chosen.Add("GetPayment");
    }
    if (m_paid == amount) return kOk;
    for (const auto& bill : m_bills) {  // what other amounts have taken off it, or added
        // The range runs between zero and what would undo the earlier change, so a row never gets
        // back more than was taken off it, nor loses more than was added.
        const BalType changed = -bill->m_lessForAmount, none = BalType_ZERO_DOLLAR,
                      back = std::clamp(amount - m_paid, std::min(changed, none), std::max(changed, none));
        if (IsNonZero(back)) PayLess(*bill, back);
    }
    for (const bool marked : {true, false}) {
        for (const auto& bill : m_bills) {
            // Both terms are positive where there is something to give: what the amount has beyond
            // the rows, and what this bill lacks. A payment of -20 against -50 due can take 30 at
            // most.
            const BalType more = std::min(m_paid - amount, bill->m_payment - bill->GetAmountDue());
            const bool takesMore = marked ? bill->m_isPaid : !bill->m_isPaid && bill->m_chosen.IsEmpty();
            if (takesMore && IsGTZero(more)) PayLess(*bill, -more);
        }
    }
    // Runs backwards through the due dates, so the bills that are due first keep their payment
    // longest.
    for (auto last = m_bills.rbegin(); last != m_bills.rend(); ++last) {
        const BalType less = std::min(amount - m_paid, -(*last)->m_payment);
        if (IsGTZero(less)) PayLess(**last, less);
    }
    m_billsChanged.AdviseAll(0);
    return kOk;
}

// A negative value pays more. It does not go through CBillTxlItem::Edit, whose BillChanged would
// overwrite the very amount that is being spread, so it keeps m_paid up itself. FitDiscount has to
// run while m_payment is still the old one, since it compares the two.
void CBillPmtCheck::PayLess(CBillTxlItem& bill, const BalType& less) {
    bill.FitDiscount(bill.m_payment + less);
    bill.m_payment = bill.m_payment + less;
    bill.m_lessForAmount = bill.m_lessForAmount + less;
    bill.m_lessForDiscount = {};
    bill.m_isPaid = bill.IsSettledHere();
    bill.m_isChanged = true;
    m_paid = m_paid + less;
}

// --- Reading its bills ---

void CBillPmtCheck::ReadAnew() {
    const TargType* payables = Trans().GetTarget(kPayablesLine);
    m_payables = payables ? payables->GetAccnt() : CAccnt();
    DropBills();
    ReadBills();
}

// A table may still hold one of them.
void CBillPmtCheck::DropBills() {
    for (const auto& bill : m_bills) {
        bill->Unlock();
        // Without an owner the row refuses further edits, so whoever still holds it cannot reach
        // this payment through it.
        bill->m_owner = nullptr;
    }
    m_bills.clear();
    m_credits.clear();
    m_newCredits.clear();
}

void CBillPmtCheck::ReadBills() {
    std::unordered_map<uint32_t, RowReference<CBillTxlItem>> bills;
    if (GetName().IsValid() && m_payables.IsValid()) {
        for (const OpenLine& open : OpenLines(m_payables, GetName().GetRecNum(), OpenSide::kCharges)) {
            if (open.view == TVIEW_ITEMRECEIPT) continue;
            bills[open.line].reset(new CBillTxlItem(this));
            bills[open.line]->Read(TargType(open.line, kFeatureLookOnly));
        }
        ReadStoredLinks(bills);
    }
    BalType more = BalType_ZERO_DOLLAR;  // for ticked bills that were corrected
    for (auto& bill : std::exchange(m_bills, {})) {
        // Only rows that were changed here survive a new reading; the others give way to what the
        // books say now.
        if (bill->m_isChanged) {
            RowReference<CBillTxlItem>& stored = bills[bill->GetRecNum()];
            if (!stored) stored.reset(new CBillTxlItem(this));  // nothing is due any more
            // Counts how far the kept payments move. A bill ticked at -100 and corrected to -120
            // leaves -20 here, and the amount grows by as much at the end.
            more = more - bill->m_payment;
            bill->TakeUpDue(*stored);
            more = more + bill->m_payment;
            stored->m_owner = nullptr;
            stored = std::move(bill);
        } else {
            bill->m_owner = nullptr;
        }
    }
    for (auto& [line, bill] : bills) m_bills.push_back(std::move(bill));
    std::ranges::sort(m_bills, {}, [](const auto& bill) {
        // A bill without a due date is sorted by its own date. The record number settles ties, so
        // rows keep their order from one reading to the next.
        return std::pair(bill->GetDueDate().IsZero() ? bill->GetBillDate() : bill->GetDueDate(),
                         bill->GetRecNum());
    });
    m_rowOfLine.clear();
    for (int32_t row = 0; row < GetBillCount(); ++row) m_rowOfLine[GetBill(row)->GetRecNum()] = row;
    m_paid = SumOfPayments();
    // The base class is called on purpose: the rows have their new payments already, and this
    // class's SetAmount would spread the amount over them again.
    if (IsNonZero(more)) CTransaction::SetAmount(GetAmount() + more);
    m_billsChanged.AdviseAll(0);
}

// What it has let go of when it had another name.
void CBillPmtCheck::PayAgain() {
    for (const AppliedAmount& link : WhatPaysAgain(GetRecNum())) {
        CBillTxlItem* bill = GetBillLine(link.charge);
        if (!bill || IsNonZero(bill->m_payment)) continue;
        if (DoesLink(link.type, kDiscount)) {
            TakeUpDiscount(*bill, link);
            continue;
        }
        // All three are zero or negative, so the greatest is the tightest limit. A former link of
        // 80, -100 due and -50 left of the amount give -50.
        const BalType less = std::max({-link.amount, bill->GetAmountDue(), GetAmount() - m_paid});
        if (less.IsNegative()) PayLess(*bill, less);
        // This is a payment in its own right, not one that a later SetAmount may take back as its
        // own doing.
        bill->m_lessForAmount = {};
    }
}

void CBillPmtCheck::TakeUpDiscount(CBillTxlItem& bill, const AppliedAmount& given) const {
    const TransTag& stored = *m_edit->oldT;
    // The link hangs on the payables line of a pair, while the account and class stand on the line
    // before it. Hence n + 1 is compared and n is read.
    for (int32_t n = kFirstDiscountLine; const TargType* line = stored.GetTarget(n + 1); ++n) {
        if (line->GetRecNum() != given.credit) continue;
        // The discount cannot exceed what is due: 15 given before on a bill that has -12 left
        // becomes 12.
        bill.PutDiscount(std::min(given.amount, -bill.GetAmountDue()));
        bill.m_discountAccount = stored.GetTarget(n)->GetAccnt();
        bill.m_discountClass = stored.GetTarget(n)->GetClass();
        bill.m_isPaid = bill.m_isChanged = true;
    }
}

// What it has paid of another vendor's bills is not for this one's rows.
void CBillPmtCheck::ReadStoredLinks(std::unordered_map<uint32_t, RowReference<CBillTxlItem>>& bills) {
    // Bills that this payment has settled are no longer among the open lines, so they get their
    // row here, if vendor and payables account still match.
    const auto paidBill = [&](uint32_t recNum) -> CBillTxlItem* {
        if (!bills.contains(recNum)) {
            const TargType line(recNum, kFeatureLookOnly);
            if (!(line.GetName() == GetName()) || !(line.GetAccnt() == m_payables)) return nullptr;
            bills[recNum].reset(new CBillTxlItem(this));
            bills[recNum]->Read(line);
        }
        return bills[recNum].get();
    };
    const TransTag& stored = *m_edit->oldT;
    for (const LTransEntry& link : LinksOf(GetRecNum())) {
        CBillTxlItem* bill = paidBill(link.secondLine);
        if (!bill) continue;
        if (link.linkType != kLinkVendorDiscount) {
            bill->m_payment = link.amount;
            // The open amount in the books is already less by this link. With -40 open and a link
            // of -60, the row shows -60 paid of -100 due.
            bill->m_amountDue = bill->m_amountDue + link.amount;
            continue;
        }
        // Unlike a payment, a discount is not added back, because m_amountDue is meant to be what
        // remains after it.
        bill->m_discount = bill->m_storedDiscount = -link.amount;
        for (int32_t n = kFirstDiscountLine; const TargType* line = stored.GetTarget(n + 1); ++n) {
            if (line->GetRecNum() != link.firstLine) continue;
            bill->m_discountAccount = stored.GetTarget(n)->GetAccnt();
            bill->m_discountClass = stored.GetTarget(n)->GetClass();
        }
    }
    for (const AppliedAmount& link : ReadAppliedAmountsOwnedBy(GetRecNum())) {
        if (CBillTxlItem* bill = paidBill(link.charge)) bill->m_credits = bill->m_credits + link.amount;
    }
    // Only now are payment, discount and credits all known, and the tick depends on the three
    // together.
    for (const auto& [line, bill] : bills) bill->m_isPaid = bill->IsSettledHere();
}

// Bills come and go while its window is open.
void CBillPmtCheck::Notify(const CNotifyDataTransChanged* data) {
    const bool isDone =
        data->kind == kTransStored || data->kind == kTransDeleted || data->kind == kTransChangedToo;
    if (!isDone || RecordingTransaction() || GetName().IsNotValid() || data->recNum == GetRecNum()) return;
    // A bill that has a row counts even if it has just gone to another vendor or was deleted; the
    // lines looked at below find those that are new to this vendor.
    bool concernsIt = std::ranges::count(m_bills, data->recNum, &CBillTxlItem::GetMasterRecNum) > 0;
    for (int32_t n = 0; const TargType* line = data->trans ? data->trans->GetTarget(n) : nullptr; ++n)
        concernsIt |= line->GetAccnt() == m_payables && line->GetName() == GetName();
    if (concernsIt) ReadBills();
}

// --- Its bills ---

CBillTxlItem* CBillPmtCheck::GetBill(int32_t row) const {
    return row >= 0 && row < GetBillCount() ? m_bills[size_t(row)].get() : nullptr;
}
int32_t CBillPmtCheck::IndexOfBill(uint32_t line) const {
    const auto row = m_rowOfLine.find(line);
    return row == m_rowOfLine.end() ? -1 : row->second;
}

BalType CBillPmtCheck::SumOfPayments() const {
    BalType sum = BalType_ZERO_DOLLAR;
    for (const auto& bill : m_bills) sum = sum + bill->m_payment;
    return sum;
}

RowsBeside::MoneyLeft CBillPmtCheck::GetMoneyLeft() const {
    MoneyLeft left{.amount = m_paid - GetAmount(), .followsTicks = true};
    for (const auto& bill : m_bills) {
        // A bill paid with -30 of -100 due lacks 70. The maps go by the bill's transaction,
        // whereas m_rowOfLine goes by its line on payables.
        const BalType lacking = bill->m_payment - bill->GetAmountDue();
        if (IsGTZero(lacking)) left.open[bill->GetMasterRecNum()] = lacking;
        if (IsGTZero(bill->m_discount)) left.discounts[bill->GetMasterRecNum()] = bill->m_discount;
    }
    return left;
}

void CBillPmtCheck::BillChanged(const CBillTxlItem& bill, const BalType& paymentBefore) {
    SetUserHasModified(true);
    m_paid = m_paid + bill.m_payment - paymentBefore;
    // When a row's payment changes, the amount becomes the sum of the rows, and what it had beyond
    // them is gone. A new discount account or class alone leaves the amount as it was.
    if (bill.m_payment != paymentBefore) CTransaction::SetAmount(m_paid);
    m_billChanged.AdviseAll(m_rowOfLine[bill.GetRecNum()]);
}

void CBillPmtCheck::ClearDistribution() {
    if (SUCCEEDED(MayChange())) Voided();
}
// Clear does not report to BillChanged, so the sum is reset here. Credits stay on the rows, and
// the amount is not touched.
void CBillPmtCheck::Voided() {
    for (const auto& bill : m_bills) {
        bill->Clear();
        bill->Unlock();
    }
    m_paid = BalType_ZERO_DOLLAR;
    SetUserHasModified(true);
    m_billsChanged.AdviseAll(0);
}

HRESULT CBillPmtCheck::Recalculate() {
    if (HRESULT refused = MayChange(); FAILED(refused)) return refused;
    // Each SetPayment below makes the amount follow the rows, so it is kept here and put back at
    // the end, together with what no bill could take.
    const BalType amount = GetAmount();
    for (bool marked : {true, false}) {
        for (const auto& bill : m_bills) {
            // Read anew for each row, as m_paid moves along. With -100 to spread and -30 paid, a
            // marked bill that lacks 30 gets it first, and the next one can have 40 at most.
            const BalType more = std::max(amount - m_paid, bill->GetWhole() - bill->m_payment);
            const bool isMeant = bill->m_isPaid || IsNonZero(bill->m_credits);
            if (isMeant == marked && more.IsNegative()) bill->SetPayment(bill->m_payment + more);
        }
    }
    return CTransaction::SetAmount(amount);
}

// --- Credits ---

HRESULT CBillPmtCheck::SetAppliedCredits(const CAppliedCreditsList& credits) {
    if (HRESULT refused = MayChange(); FAILED(refused)) return refused;
    m_newCredits.clear();
    for (const AppliedCreditLink& link : credits.GetLinks()) {
        // A link to a bill without a row is dropped, as is one of zero. A new list replaces the
        // one before and does not add to it.
        if (IsNonZero(link.amount) && GetBillLine(link.document)) m_newCredits.push_back(link);
    }
    return kOk;
}

// --- Saving ---

std::vector<const CBillTxlItem*> CBillPmtCheck::DiscountedBills() const {
    std::vector<const CBillTxlItem*> bills;
    for (const auto& bill : m_bills) {
        if (IsNonZero(bill->m_discount)) bills.push_back(bill.get());
    }
    return bills;
}

void CBillPmtCheck::CompleteEntries() {
    const std::vector<const CBillTxlItem*> discounted = DiscountedBills();
    DetachAllClasses(m_edit, true);
    // Two discounts need lines up to 5. Lines are only added here; those beyond the last one used
    // are left to KeepWaitingDiscounts.
    const int32_t last = kPayablesLine + kLinesOfDiscount * int32_t(discounted.size());
    if (Trans().GetNumTargets() < last) SetTotTargets(&m_edit->t, last);
    int32_t next = kPayablesLine;
    const auto put = [&](const CAccnt& account, const BalType& amount, const CClass& ofClass) -> TargType& {
        TargType& line = *Trans().GetTarget(next++);
        line.SetAccnt(account);
        line.SetName(GetName());
        line.SetClass(ofClass);
        line.SetAllAmounts(amount);
        line.SetTargToLink(0, nullptr, TVIEW_ANY);
        return line;
    };
    if (!GetAmount().HasFigure()) Source().SetAllAmounts(BalType_ZERO_DOLLAR);
    // Each step balances by itself: an amount of -90 with a discount of 10 gives 90 on payables
    // against the source, then -10 on the discount's account and 10 on payables.
    put(m_payables, -GetAmount(), {}).SetStrMemo(GetMemo());
    for (const CBillTxlItem* bill : discounted) {
        put(bill->m_discountAccount, -bill->m_discount, bill->m_discountClass).SetIsDiscount(true);
        put(m_payables, bill->m_discount, bill->m_discountClass);
    }
    KeepWaitingDiscounts(Trans(), next, [this](uint32_t charge) {
        const CBillTxlItem* bill = GetBillLine(charge);
        // True for a bill on which something was chosen or which has a discount here, and for all
        // of them once the payment is void.
        return IsVoid() || (bill && (!bill->m_chosen.IsEmpty() || IsNonZero(bill->m_discount)));
    });
}

HRESULT CBillPmtCheck::Validate() const {
    const CCurrency& currency = GetCurrencyHelper()->GetCurrency();
    if (GetName().IsNotValid()) return kErrNoName;
    if (GetAccount().IsNotValid() || GetAccount().GetType() != GetSourceType()) return kErrNoPaymentAccount;
    if (!IsInHomeOr(GetAccount(), currency)) return kErrPaymentCurrency;
    for (const CBillTxlItem* bill : DiscountedBills()) {
        const CAccnt& account = bill->m_discountAccount;
        if (HRESULT refused = bill->ValidateDiscountAccount(account); FAILED(refused)) return refused;
    }
    // Credits or a discount alone are enough, so the amount may be zero. A payment that is stored
    // already may also end up paying nothing.
    const bool paysSomething = IsNonZero(GetAmount()) || !m_newCredits.empty() ||
                               std::ranges::any_of(m_bills, &CBillTxlItem::GetPaid);
    return paysSomething || GetRecNum() ? kOk : kErrNothingPaid;
}

// Covers the credits that the save is about to end as well as the new ones, and stops at the first
// link that may not change.
HRESULT CBillPmtCheck::AskBeforeSave() {
    std::vector<AppliedAmount> changed = CreditsOfOthers();
    for (const AppliedCreditLink& link : m_newCredits)
        changed.push_back({link.credit, link.document, link.amount});
    return std::ranges::all_of(changed, &MayChangeLink) ? kOk : kErrTold;
}

HRESULT CBillPmtCheck::ValidatePayment() const {
    // Rows of -120 against an amount of -100 are refused; the other way round, the 20 left over
    // are the vendor's credit.
    if (m_paid < GetAmount()) return kErrUnbalanced;
    BalType credits = BalType_ZERO_DOLLAR;
    for (const auto& bill : m_bills) credits = credits + bill->m_credits;
    // What the rows show as credits has to be what is stored plus what is new: 30 shown, 10 stored
    // and 20 new leave zero.
    for (const AppliedAmount& link : ReadAppliedAmountsOwnedBy(GetRecNum())) credits = credits - link.amount;
    for (const AppliedCreditLink& link : m_newCredits) credits = credits - link.amount;
    return IsZero(credits) ? kOk : kErrLinkRefused;
}

// A discount is worth what that part of its bill was; its amount in the vendor's currency stays.
void CBillPmtCheck::PutOwnLines() {
    int32_t next = kFirstDiscountLine;
    for (const CBillTxlItem* bill : DiscountedBills()) {
        // A discount of 10 at a rate of 1.5 is worth 15, so its pair of lines gets -15 and 15 and
        // still balances. The order of bills must be that of CompleteEntries.
        const BalType worth = BalTimesRate(bill->m_discount, bill->GetExchangeRate());
        Trans().GetTarget(next++)->SetAmount(-worth);
        Trans().GetTarget(next++)->SetAmount(worth);
    }
}

bool CBillPmtCheck::StoreWithSave() {
    std::map<std::pair<uint32_t, uint32_t>, AppliedAmount> wanted;
    const auto link = [&](int32_t line, const CBillTxlItem& bill, const BalType& amount, LinkTypeType type) {
        const uint32_t own = Trans().GetTarget(line)->GetRecNum();
        if (IsNonZero(amount)) wanted[{own, bill.GetRecNum()}] = {own, bill.GetRecNum(), amount, type};
    };
    for (const auto& bill : m_bills) {
        // Has to happen before the former links are read below, or those that the user has decided
        // anew would be kept again.
        if (!bill->m_chosen.IsEmpty()) EndFormerLinks(GetRecNum(), bill->GetRecNum());
    }
    const std::vector<AppliedAmount> former = FormerLinksOfPayer(GetRecNum());
    for (const auto& bill : m_bills)
        link(kPayablesLine, *bill, bill->GetWantedLink(), LinkTypeOf(GetTViewType()));
    int32_t line = kPayablesLine;
    // Steps to the payables line of each pair before linking it: 3, then 5.
    for (const CBillTxlItem* bill : DiscountedBills())
        link(line += kLinesOfDiscount, *bill, bill->m_discount, kLinkVendorDiscount);

    std::vector<AppliedAmount> now;
    // Copied before links that are unchanged are struck from the map, since KeepFormerLinks needs
    // the full set.
    for (const auto& [lines, amount] : wanted) now.push_back(amount);

    // Links that end make room first; those that stay as they are keep their worth.
    std::vector<AppliedAmount> links;
    for (int32_t n = kPayablesLine; const TargType* own = Trans().GetTarget(n); n += kLinesOfDiscount) {
        for (const AppliedAmount& stored : ReadAppliedAmounts(own->GetRecNum())) {
            const auto now = wanted.find({stored.credit, stored.charge});
            if (now == wanted.end()) {
                // Zero ends a link. If a discount of 10 ends while the payment goes from 90 to
                // 100, storing the 100 first would put 110 on a bill of 100.
                links.push_back({stored.credit, stored.charge, BalType_ZERO_DOLLAR, stored.type});
            } else if (now->second.amount == stored.amount) {
                wanted.erase(now);
            }
        }
    }
    AddLinksOfCredits(links);
    for (const auto& [lines, amount] : wanted) links.push_back(amount);
    // On failure the former links are not written either, and the caller learns of it from the
    // result.
    if (!StoreAppliedAmounts(links)) return false;
    KeepFormerLinks(former, now);
    return true;
}

// That it has used on bills which none of its rows shows any more: it is another vendor's now.
std::vector<AppliedAmount> CBillPmtCheck::CreditsOfOthers() const {
    // A voided payment does not ask under its own number, so its credits are not ended: they
    // outlast the void.
    std::vector<AppliedAmount> credits = ReadAppliedAmountsOwnedBy(IsVoid() ? 0 : GetRecNum());
    std::erase_if(credits, [this](const AppliedAmount& link) { return GetBillLine(link.charge) != nullptr; });
    return credits;
}

void CBillPmtCheck::AddLinksOfCredits(std::vector<AppliedAmount>& links) const {
    for (const AppliedAmount& link : CreditsOfOthers())
        links.push_back({link.credit, link.charge, BalType_ZERO_DOLLAR, link.type});
    for (const AppliedCreditLink& credit : m_newCredits) {
        BalType amount = credit.amount;
        for (const AppliedAmount& stored : ReadAppliedAmounts(credit.document)) {
            // Links are stored with their total, not with what is added: 30 stored and 20 new
            // between the same two lines make 50.
            if (stored.credit == credit.credit) amount = amount + stored.amount;
        }
        // What is left of an earlier check or card payment can serve as a credit, too, and then
        // gets the link type of that payment.
        const TViewType view = TargType(credit.credit, kFeatureLookOnly).GetView();
        links.push_back({credit.credit, credit.document, amount, LinkTypeOf(view), GetRecNum()});
    }
}
