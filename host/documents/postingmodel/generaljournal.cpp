/*
 * Handles a journal entry as rows of signed amounts, debits positive and credits negative, with
 * row 0 being the source line of the transaction. Each line has a home and a foreign amount;
 * GetIsHomeCurrencyJE decides which of them is typed, shown and balanced. Storing an account on a
 * line may change the currency of the entry through FollowCurrencyOfLines. CompleteAmounts puts
 * what the two currencies leave over on a hidden exchange gain or loss line behind the rows, and
 * whatever changes the typed currency must drop that line first.
 */
#include "host/documents/postingmodel/generaljournal.h"

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/paymentstransferred.h"
#include "host/documents/postingmodel/target.h"
#include "host/ground/base/choices.h"

using namespace KxEnumerations;

namespace {

const TransactionKind kJournal = TransactionKind::Of<CGeneralJournal>({TVIEW_GENJRNL});

bool IsOfType(const CName& name, NameTypeType type) {
    return name.IsValid() && name.GetType() == type;
}

}  // namespace

HRESULT ValidateSingleTaxItem(const CItem& item) {
    // No item at all passes. A group is caught before the general test only to get its own error.
    if (HRESULT refused = ValidateElement(item); FAILED(refused) || item.IsNotValid()) return refused;
    if (item.GetType() == kItemSalesTaxGroup) return kErrTaxGroup;
    if (item.GetType() != kItemSalesTax) return kErrNoTaxItem;
    // The preferred vendor is needed because SetItem makes it the name of the line.
    return item.GetPrefVendor().IsValid() ? kOk : kErrTaxItemNoAgency;
}

HRESULT ValidateNameCurrency(const CName& name, const CAccnt& account) {
    if (name.IsNotValid() || account.IsNotValid()) return kOk;
    // Names other than customers and vendors count as being in the home currency. So a euro vendor
    // passes on a euro account, while one of the other names passes there only if euros are the
    // home currency.
    const bool hasOwn = name.GetType() == kNameCustomer || name.GetType() == kNameVendor;
    const CCurrency currency = hasOwn ? name.GetCurrency() : GetHomeCurrency();
    const bool areKnown = currency.IsValid() && account.GetCurrency().IsValid();
    return !areKnown || currency == account.GetCurrency() ? kOk : kErrNameCurrency;
}

// --- A line ---

CGeneralJournal* CJournalTarget::Journal() const {
    return static_cast<CGeneralJournal*>(m_transaction);
}

HRESULT CJournalTarget::SetItem(const CItem& item, CBFunctor0 except) {
    auto store = [&] {
        m_line->SetItem(item);
        // Taking the item away leaves the name on the line.
        if (item.IsValid()) SetName(item.GetPrefVendor());
    };
    return Put("GetItem", except, GetItem(), item, store, ValidateItem(item));
}

const BalType& CJournalTarget::GetAmount() const {
    return Journal() && m_line ? Journal()->TypedAmountOf(*m_line) : CTarget::GetAmount();
}
HRESULT CJournalTarget::SetAmount(const BalType& value, CBFunctor0 except) {
    const BalType amount = Qnty2Bal(value);
    return Put(
        "GetAmount", except, GetAmount(), amount, [&] { Journal()->PutAmount(*m_line, amount); },
        Journal() ? Journal()->ValidateAmount(amount) : kOk);
}

HRESULT CJournalTarget::ValidateAccnt(const CAccnt& account) const {
    if (account.IsValid() && account.GetType() == kAccntNonPosting) return kErrJournalNonPosting;
    // ValidateTargetCurrency answers true when the account does not fit.
    return ValidateTargetCurrency(account) ? kErrThirdCurrency : CTarget::ValidateAccnt(account);
}

// True means a conflict: the account is foreign and another line already has a different foreign
// currency. Next to a euro account a pound account is refused, but a home currency account is not.
// The line itself is left out of the comparison, so the only foreign account of an entry can be
// replaced by one in another currency. Home currency adjustments may mix them.
bool CJournalTarget::ValidateTargetCurrency(const CAccnt& account) const {
    if (!Journal() || !m_line || !account.IsForeignCurrency() || Journal()->GetHomeCurrencyAdjustment())
        return false;
    const CCurrency others = Journal()->GetCurrencyOfLines(this);
    return others.IsValid() && !(others == account.GetCurrency());
}

bool CJournalTarget::IsEmpty() const {
    // An amount of zero counts as none here.
    return GetAccnt().IsNotValid() && GetName().IsNotValid() && GetClass().IsNotValid() &&
           !IsNonZero(GetAmount()) && GetMemo().IsEmpty();
}

HRESULT CJournalTarget::MayPut(std::string_view getter) const {
    return getter == "GetMemo" && Journal() && m_line ? Journal()->MayPut(getter) : CTarget::MayPut(getter);
}

void CJournalTarget::Stored(const char* getter) {
    if (getter == std::string_view("GetAccnt")) {
        // An item is kept only with a sales tax account. It goes before the entry looks for its
        // currency, which may recompute amounts.
        if (!GetAccnt().IsSalesTaxAccount()) SetItem(CItem());
        Journal()->FollowCurrencyOfLines();
    }
    CTarget::Stored(getter);
}

// --- Rows ---

bool CGeneralJournal::GetHomeCurrencyAdjustment() const {
    return GetMaster()->GetIsHomeCurrencyAdjustment();
}

CTarget* CGeneralJournal::NewTarget(TargType* line, LineGroup) {
    return new CJournalTarget(this, line);
}

void CGeneralJournal::SetDefaults() {
    Source().SetAccnt(BankingPrefs().GetGenJrnlAccnt());  // not that of the entry before
}

bool CGeneralJournal::TakesAutoNumber() const {
    return BankingPrefs().GetAutoNumberGJE();
}

// Counts gain or loss lines from the end up to the first other line. With five lines of which the
// last is such a line, `first` goes from 5 to 4 and the result is 1. It stops at 1, so the source
// line is never counted as hidden.
int32_t CGeneralJournal::GetHiddenCount() const {
    int32_t first = GetTargetCount();
    while (first > 1 && Trans().GetTarget(first - 1)->GetIsGainLoss()) --first;
    return GetTargetCount() - first;
}

// Null behind the last row, which is what ends the loops over the rows.
CJournalTarget* CGeneralJournal::GetLine(int32_t row) const {
    return row >= 0 && row < GetRowCount() ? static_cast<CJournalTarget*>(GetTarget(row)) : nullptr;
}

HRESULT CGeneralJournal::AddLine(const CAccnt& account, const BalType& amount, const CName& name,
                                 CJournalTarget** out) {
    const CJournalTarget* last = GetLine(GetRowCount() - 1);
    // SetDefaults may have put an account on the first row, so that row isn't empty but is still
    // free as long as it has no figure.
    const bool isPreset = GetRowCount() == 1 && !last->GetAmount().HasFigure();
    HRESULT result = isPreset || last->IsEmpty() ? kOk : InsertTargetAt(GetRowCount());
    CJournalTarget* line = GetLine(GetRowCount() - 1);
    // The account goes first, because it may change the currency in which the amount is then
    // taken. If a step is refused, `out` gets null and the line keeps what was set before.
    if (SUCCEEDED(result)) result = line->SetAccnt(account);
    if (SUCCEEDED(result)) result = line->SetName(name);
    if (SUCCEEDED(result)) result = line->SetAmount(amount);
    if (out) *out = SUCCEEDED(result) ? line : nullptr;
    return result;
}

HRESULT CGeneralJournal::AddTarget(CTarget** out) {
    const HRESULT result = InsertTargetAt(GetRowCount());
    *out = SUCCEEDED(result) ? GetLine(GetRowCount() - 1) : nullptr;
    return result;
}

HRESULT CGeneralJournal::InsertTargetAt(int32_t row, RowsFunctor) {
    if (row < 0 || row > GetRowCount()) return kErrBadArgument;
    if (HRESULT refused = MayChange(); FAILED(refused)) return refused;
    // Nothing can be inserted ahead of the source line. For row 0 the new line goes in at 1 and
    // then changes places with the source, which becomes row 1. A row equal to the row count lands
    // before the hidden line.
    Trans().InsertTargs(std::max(row, 1), 1);
    if (row == 0) Trans().SwapWithSource(1);
    LinesHaveChanged();
    return kOk;
}

HRESULT CGeneralJournal::DeleteTargetsAt(int32_t row, int32_t count, RowsFunctor) {
    if (row < 0 || count < 1 || row + count > GetRowCount()) return kErrBadArgument;
    if (HRESULT refused = MayChange(); FAILED(refused)) return refused;
    // A blank line is added first when all rows go, because one must remain to serve as the
    // source.
    if (count == GetRowCount()) InsertTargetAt(count);
    for (int32_t n = 0; n < count; ++n) {
        if (!GetLine(row)->IsEmpty()) SetModified();
        // The index stays the same, since the rows behind move up by one each time.
        RemoveLine(row);
    }
    FollowCurrencyOfLines();
    return kOk;
}

void CGeneralJournal::RemoveLine(int32_t index) {
    if (index == 0) Trans().SwapWithSource(++index);
    // The object that stands for the line has to let go before the line is deleted under it.
    if (CTarget* line = Trans().GetTarget(index)->GetTarget()) line->LetGo();
    Trans().DeleteTargs(index, 1);
    LinesHaveChanged();
}

void CGeneralJournal::DropHiddenLines() {
    while (GetHiddenCount()) RemoveLine(GetTargetCount() - 1);
}

bool CGeneralJournal::IsEmpty() const {
    for (int32_t row = 0; const CJournalTarget* line = GetLine(row); ++row) {
        if (!line->IsEmpty()) return false;
    }
    return true;
}

bool CGeneralJournal::UsesSalesTax() const {
    for (int32_t n = 0; const TargType* line = Trans().GetTarget(n); ++n) {
        if (line->GetItem().IsValid()) return true;
    }
    return false;
}

CGeneralJournal::Totals CGeneralJournal::GetTotals() const {
    Totals totals;
    const bool isHome = GetIsHomeCurrencyJE();
    for (int32_t n = 0; const TargType* line = Trans().GetTarget(n); ++n) {
        const BalType& amount = isHome ? line->GetAmount() : line->GetForeignAmount();
        // Credits are summed without their sign, so both totals are positive or zero. This runs
        // over the hidden line, too.
        BalType& total = amount.IsNegative() ? totals.credit : totals.debit;
        total = total + BalAbs(amount);
    }
    return totals;
}

// The hidden line has an amount only in the currency that is not typed.
BalType CGeneralJournal::GetProposedAmount() const {
    const Totals totals = GetTotals();
    // The amount that would balance the entry: lines of 100 and -60 give a debit of 100, a credit
    // of 60 and a proposal of -40. A balanced entry gives an amount without a figure, not a zero,
    // and Validate relies on that.
    return totals.debit == totals.credit ? refBalEmptyDollar() : totals.credit - totals.debit;
}

// --- Header ---

HRESULT CGeneralJournal::SetAmount(const BalType& amount, CBFunctor0 except) {
    const HRESULT result = GetLine(0)->SetAmount(amount);
    if (SUCCEEDED(result)) Tell("GetAmount", except);
    return result;
}
HRESULT CGeneralJournal::SetAccount(const CAccnt& account, CBFunctor0 except) {
    const HRESULT result = GetLine(0)->SetAccnt(account);
    if (SUCCEEDED(result)) Tell("GetAccount", except);
    return result;
}

bool CGeneralJournal::GetIsAdjustJE() const {
    return GetMaster()->GetIsAdjustJE();
}
HRESULT CGeneralJournal::SetIsAdjustJE(bool isAdjusting, CBFunctor0 except) {
    return Put("GetIsAdjustJE", except, GetIsAdjustJE(), isAdjusting,
               [&] { GetMaster()->SetIsAdjustJE(isAdjusting); });
}

// --- Currencies ---

bool CGeneralJournal::GetIsHomeCurrencyJE() const {
    // True by its own mark, or simply because the entry is in the home currency. The second reason
    // disappears when the currency changes.
    return GetMaster()->GetIsHomeCurrencyJE() || GetCurrencyHelper()->GetCurrency().IsHomeCurrency();
}
HRESULT CGeneralJournal::SetIsHomeCurrencyJE(bool isHome) {
    return Put("GetIsHomeCurrencyJE", CBFunctor0(), GetMaster()->GetIsHomeCurrencyJE(), isHome, [&] {
        // The hidden line has its amount in the currency that wasn't typed. Once that becomes the
        // typed one, the amount would count in the totals.
        DropHiddenLines();
        GetMaster()->SetIsHomeCurrencyJE(isHome);
        FollowCurrencyOfLines();
    });
}

HRESULT CGeneralJournal::SetHomeCurrencyAdjustment(bool isAdjustment, CBFunctor0 except) {
    return Put("GetHomeCurrencyAdjustment", except, GetHomeCurrencyAdjustment(), isAdjustment, [&] {
        DropHiddenLines();
        GetMaster()->SetIsHomeCurrencyAdjustment(isAdjustment);
        // The marks have to stand before the next two calls, which read them to choose the
        // currency and the amounts. This one is set whichever way the adjustment is switched.
        GetMaster()->SetIsHomeCurrencyJE(true);
        FollowCurrencyOfLines();
        RecomputeHomeAmounts();
    });
}

// The first foreign account decides; without one the result is an invalid currency. `except`
// leaves out the line whose account is being checked.
CCurrency CGeneralJournal::GetCurrencyOfLines(const CTarget* except) const {
    for (int32_t n = 0; const TargType* line = Trans().GetTarget(n); ++n) {
        const bool counts = !except || line->GetTarget() != except;
        if (counts && line->GetAccnt().IsForeignCurrency()) return line->GetAccnt().GetCurrency();
    }
    return CCurrency();
}

// An entry that is typed in a foreign currency stays in it, whatever its accounts are. Amounts that were
// recorded in the home currency stay in that.
void CGeneralJournal::FollowCurrencyOfLines() {
    CCurrencyHelper& helper = *GetCurrencyHelper();
    CCurrency currency = GetHomeCurrencyAdjustment() ? GetHomeCurrency() : GetCurrencyOfLines();
    // Without a foreign account, an entry typed in the home currency goes back to it, and one
    // typed in a foreign currency stays as it is.
    if (currency.IsNotValid()) currency = GetIsHomeCurrencyJE() ? GetHomeCurrency() : helper.GetCurrency();
    if (currency == helper.GetCurrency()) return;
    // Must come before SetCurrency. A recorded entry may count as home only because of its
    // currency, so when it gets a euro account the mark is needed to go on reading its amounts as
    // home amounts.
    if (GetRecNum() && GetIsHomeCurrencyJE()) GetMaster()->SetIsHomeCurrencyJE(true);
    helper.SetCurrency(currency, true, true, false);
}

const BalType& CGeneralJournal::TypedAmountOf(const TargType& line) const {
    return GetIsHomeCurrencyJE() ? line.GetAmount() : line.GetForeignAmount();
}

void CGeneralJournal::PutAmount(TargType& line, BalType typed) const {
    if (!GetIsHomeCurrencyJE()) return line.SetAllAmounts(typed);
    line.SetHomeAmount(typed);
    // An adjustment changes what a foreign account is worth at home, not how much foreign money it
    // holds.
    if (GetHomeCurrencyAdjustment() && line.GetAccnt().IsForeignCurrency())
        line.SetForeignAmount(BalType(0, 0));
}

void CGeneralJournal::RecomputeHomeAmounts() {
    for (int32_t row = 0, rows = GetRowCount(); row < rows; ++row) {
        TargType& line = *Trans().GetTarget(row);
        PutAmount(line, TypedAmountOf(line));
    }
}

// Both amounts of each row stand as they were worked out when it was typed.
void CGeneralJournal::CompleteAmounts() {
    if (GetHomeCurrencyAdjustment()) RecomputeHomeAmounts();
    const int32_t rows = GetRowCount();
    // Each holds the negative sum of its rows, which is what the hidden line needs to bring that
    // currency to zero. Home amounts of 100.00 and -99.98 leave -0.02, even if the foreign amounts
    // balance.
    BalType left = BalType_ZERO_DOLLAR, foreignLeft = BalType_ZERO_DOLLAR;
    for (int32_t row = 0; row < rows; ++row) {
        const TargType& line = *Trans().GetTarget(row);
        left = left - line.GetAmount();
        if (!GetHomeCurrencyAdjustment()) foreignLeft = foreignLeft - line.GetForeignAmount();
    }
    // A hidden line from an earlier save goes once nothing is left over.
    if (IsZero(left) && IsZero(foreignLeft)) return DropHiddenLines();
    // An existing hidden line is used again. New or old, it stands right behind the rows, at index
    // `rows`.
    if (!GetHiddenCount()) Trans().InsertTargs(rows, 1);
    TargType& hidden = *Trans().GetTarget(rows);
    hidden.SetIsGainLoss(true);
    hidden.SetAccnt(CAccnt(kSpecialExchangeGainLoss, kMakeMissing, 0, kFeatureOrdinary));
    // The two amounts are set one by one, because they are independent remainders and not
    // converted from each other.
    hidden.SetAmount(left);
    hidden.SetForeignAmount(foreignLeft);
}

// --- Saving ---

HRESULT CGeneralJournal::ValidateLine(const CJournalTarget& line) const {
    const CAccnt& account = line.GetAccnt();
    const CName& name = line.GetName();
    // A row without an account may stay as long as it has no amount, for example one with only a
    // memo.
    if (account.IsNotValid()) return IsNonZero(line.GetAmount()) ? kErrJournalNoAccount : kOk;
    // Asked again at the save, since the answer depends on the accounts of the other lines.
    if (HRESULT refused = line.ValidateAccnt(account); FAILED(refused)) return refused;
    if (account.GetType() == kAccntReceivable && !IsOfType(name, kNameCustomer)) return kErrJournalNoCustomer;
    if (account.GetType() == kAccntPayable && !IsOfType(name, kNameVendor)) return kErrJournalNoVendor;
    if (account.IsSalesTaxAccount() && !IsOfType(name, kNameVendor)) return kErrJournalNoAgency;
    if (!DoAccntTypesMatch(account.GetType(), kAccntsReceivableAndPayable)) return kOk;
    const bool isForeign = !GetCurrencyHelper()->GetCurrency().IsHomeCurrency();
    // What is open on a line is counted in the currency of its transaction.
    return isForeign && !account.IsForeignCurrency() ? kErrHomeCurrencyDebt
                                                     : ValidateNameCurrency(name, account);
}

HRESULT CGeneralJournal::Validate() const {
    bool hasAmount = false;  // accounts alone say nothing yet
    for (int32_t row = 0; const CJournalTarget* line = GetLine(row); ++row) {
        if (HRESULT refused = ValidateLine(*line); FAILED(refused)) return refused;
        // A line that was recorded before counts even without a figure; a new one needs both an
        // account and a figure.
        hasAmount |= line->GetAccnt().IsValid() && (line->GetRecNum() || line->GetAmount().HasFigure());
    }
    if (!hasAmount) return kErrNoLines;
    if (GetProposedAmount().HasFigure()) return kErrUnbalanced;
    return GetCurrencyHelper()->ValidateExchangeRate(GetCurrencyHelper()->GetExchangeRate());
}

// Every line carries the entry's number, for the register of its account shows that line alone.
void CGeneralJournal::DropBlankLines() {
    // Runs backwards so that a removal doesn't shift the rows still to be looked at. One row stays
    // even if all are blank.
    for (int32_t row = GetRowCount() - 1; row >= 0 && GetRowCount() > 1; --row) {
        if (GetLine(row)->IsEmpty()) RemoveLine(row);
    }
    for (int32_t n = 1; TargType* line = Trans().GetTarget(n); ++n) line->SetDocument(GetDocNum());
}

bool CGeneralJournal::StoreWithSave() {
    return TakePaymentsAlong(*m_edit->oldT, Trans());
}

// --- Reversing ---

HRESULT CGeneralJournal::Reverse() {
    if (!GetRecNum() || HasChanged()) return kErrNotEditable;
    TransTag recorded;
    // The copy is taken before Load(0), which puts a new entry in place of the recorded one.
    recorded.CopyFrom(&Trans());
    if (HRESULT failed = Load(0); FAILED(failed)) return failed;
    GetChoices().Add("GetExchangeRate");  // on any day: together they come to nothing
    DetachAllClasses(m_edit, true);
    Trans().MakeCopyOf(&recorded);
    for (int32_t n = 0; TargType* line = Trans().GetTarget(n); ++n) {
        // Both amounts change their sign directly and nothing is converted anew, so a debit of 100
        // becomes a credit of exactly 100. The hidden line is turned, too, and both currencies
        // cancel out.
        line->SetAmount(-line->GetAmount());
        line->SetForeignAmount(-line->GetForeignAmount());
        // What has been billed isn't offered for billing again by the reversal. The copy has its
        // lines in the same order, so the same index finds the recorded one.
        if (recorded.GetTarget(n)->GetIsReimb() == kReimbBilled) line->SetIsReimb(kReimbNotBillable);
    }
    LinesHaveChanged();
    return kOk;
}

HRESULT CGeneralJournal::FinishReverse() {
    AssignNextDocNum();
    // The reversal falls on the first day of the next month: from March 17 the last day is March
    // 31, and one more gives April 1.
    return SetDate(DateAdd(LastDateOfMonth(GetDate()), 1));
}
