/*
 * Keeps a bank deposit as one list of lines: the account at index 0, then the rows, then a
 * cash-back line and an exchange difference where there are any. Row numbers start at 0, so row r
 * is line r + 1. Money that comes in stands negative on the rows, and totals turn the sign around.
 * A row is either typed or linked to a payment waiting in Undeposited Funds, which it takes whole
 * and whose account, name and amount then stay fixed. Validate checks the whole deposit, and
 * StoreWithSave checks the payments once more during the save.
 */
#include "host/documents/postingmodel/deposit.h"

#include <set>

#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/commonkit/criteria.h"
#include "host/books/postingkernel/changedlines.h"
#include "host/books/postingkernel/clearedstates.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/refusal.h"
#include "host/documents/postingmodel/accountcurrency.h"
#include "host/documents/postingmodel/bouncedcheck.h"
#include "host/documents/postingmodel/checksofchange.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/generaljournal.h"
#include "host/documents/postingmodel/homeamounts.h"
#include "host/documents/postingmodel/orderlines.h"
#include "host/documents/postingmodel/target.h"
#include "host/ground/base/choices.h"

using namespace KxEnumerations;

namespace {

const TransactionKind kDeposit = TransactionKind::Of<CDeposit>({TVIEW_DEPOSIT});

// The number comes from the stored transaction and the contents from the changed one, so the two
// can be compared with what a deposit has taken.
const CheckOfChange kDepositedMoney([](const TransTag& stored, const TransTag& changed) {
    return ChangesWhatIsDeposited(stored.GetMaster()->GetRecNum(), changed) ? kErrOnDeposit : kOk;
});

bool IsUndeposited(const CAccnt& account) {
    return account.IsSpecial(kSpecialUndepositedFunds);
}
bool IsOfDebts(const CAccnt& account) {
    return account.IsValid() && DoAccntTypesMatch(account.GetType(), kAccntsReceivableAndPayable);
}
bool IsPaidBy(const CPayMeth& method, PayMethTypeType type) {
    return method.IsValid() && method.GetType() == type;
}
// American Express and other cards are not among these; IsCreditCard adds them.
bool IsBankCard(const CPayMeth& method) {
    return IsPaidBy(method, kPayMasterCard) || IsPaidBy(method, kPayDiscover) || IsPaidBy(method, kPayVisa);
}
bool IsOfType(const CName& name, NameTypeType type) {
    return name.IsValid() && name.GetType() == type;
}

}  // namespace

bool IsCreditCard(const CPayMeth& method) {
    return IsBankCard(method) || IsPaidBy(method, kPayAmericanExpress) || IsPaidBy(method, kPayOtherCard);
}

// --- A row ---

bool CDepositTarget::IsPaymentLine() const {
    // A typed row has 0 here. The validators below ask this to decide whether account, amount and
    // name are fixed.
    return Line().GetLinkedLine() != 0;
}

// What may be changed here: it stays when the payment is changed later.
void CDepositTarget::Propose(const TargType& payment) {
    // A sales receipt has a number of its own beside that of the check.
    const bool isReceipt = payment.GetView() == TVIEW_CASHSALE;
    m_line->SetDocument(isReceipt ? Util::TString(payment.GetMaster().GetRefDoc())
                                  : payment.GetNonEmptyDocument());
    m_line->SetStrMemo(payment.GetStrMemo());
    m_line->SetPayMeth(payment.GetPayMeth());
    m_line->SetClass(payment.GetClass());
}

// Ties the row to a payment, or returns false before anything in the row has changed. The payment
// must be posted, stand in Undeposited Funds and have something left. A null lock is accepted.
bool CDepositTarget::Initialize(uint32_t paymentLine, TransLock* lock) {
    const TargType payment(paymentLine, kFeatureLookOnly);
    const auto& deposit = *static_cast<const CDeposit*>(m_transaction);
    const BalType left = deposit.LeftToDeposit(payment, 1);
    const bool isWaiting = payment.GetIsPosted() && IsUndeposited(payment.GetAccnt()) && IsNonZero(left);
    if (!isWaiting || MayChange() != kOk) return false;
    // A row that is linked to this payment already keeps its document, memo, method and class,
    // which may have been edited here.
    if (Line().GetLinkedLine() != paymentLine) Propose(payment);
    m_line->SetAccnt(payment.GetAccnt());
    m_line->SetName(payment.GetNonEmptyName());
    // A payment with 100.00 left stands as -100.00 on the row.
    m_line->SetForeignAmount(-left);
    // The home amount is what is left of the payment's own, not the foreign amount at the
    // deposit's rate. The two may differ, and CompleteAmounts books that difference.
    m_line->SetAmount(-deposit.LeftToDeposit(payment, 0));
    // The row gets a reference of its own, so the caller still holds the one it came with.
    if (lock) lock->AddReference();
    m_line->SetTargToLink(payment.GetRecNum(), lock, payment.GetView());
    m_line->SetLinkType(kLinkDeposit);
    // The setters above write straight to the line, so this one call reports them, and the
    // subtotal with them.
    Stored("GetAmount");
    return true;
}

uint32_t CDepositTarget::GetMasterToLink() const {
    return IsPaymentLine() ? TargNumToMasterNum(Line().GetLinkedLine(), TVIEW_ANY) : 0;
}

// An amount of 0.00 counts as empty here, so a row with nothing else in it can be dropped as
// blank.
bool CDepositTarget::IsEmpty() const {
    return GetName().IsNotValid() && GetAccnt().IsNotValid() && GetMemo().IsEmpty() && !*GetDocument() &&
           GetPaymentMethod().IsNotValid() && GetClass().IsNotValid() && !IsNonZero(GetAmount());
}

const char* CDepositTarget::GetDocument() const {
    return Line().GetDocument();
}
HRESULT CDepositTarget::SetDocument(const char* number, CBFunctor0 except) {
    return Put("GetDocument", except, GetDocument(), number, [&] { m_line->SetDocument(number); });
}

const CPayMeth& CDepositTarget::GetPaymentMethod() const {
    return Line().GetPayMeth();
}
HRESULT CDepositTarget::SetPaymentMethod(const CPayMeth& method, CBFunctor0 except) {
    return Put(
        "GetPaymentMethod", except, GetPaymentMethod(), method, [&] { m_line->SetPayMeth(method); },
        ValidateElement(method));
}

HRESULT CDepositTarget::ValidateAccnt(const CAccnt& account) const {
    // This must be asked first: a payment row stands on Undeposited Funds, which the next check
    // refuses for typed rows.
    if (IsPaymentLine()) return account == GetAccnt() ? kOk : kErrPaymentAccount;
    if (IsUndeposited(account)) return kErrTypedUndeposited;
    if (account.IsValid() && account.GetType() == kAccntNonPosting) return kErrJournalNonPosting;
    if (const auto* deposit = static_cast<const CDeposit*>(m_transaction)) {
        if (!deposit->Takes(account)) return kErrDepositLineCurrency;
        const bool isForeign = !deposit->GetCurrencyHelper()->GetCurrency().IsHomeCurrency();
        // Takes is content with home currency. In a foreign deposit that is not enough for
        // receivables and payables, which must be foreign accounts themselves.
        if (isForeign && IsOfDebts(account) && !account.IsForeignCurrency()) return kErrDepositHomeDebt;
    }
    return CTarget::ValidateAccnt(account);
}

HRESULT CDepositTarget::ValidateAmount(const BalType& amount) const {
    // Putting the same amount again is allowed, so a form can write back what it shows.
    // ValidateName does the same with the name.
    return IsPaymentLine() && amount != GetAmount() ? kErrPaymentAmount : CTarget::ValidateAmount(amount);
}

HRESULT CDepositTarget::ValidateName(const CName& name) const {
    return IsPaymentLine() && !(name == GetName()) ? kErrPaymentName : CTarget::ValidateName(name);
}

void CDepositTarget::Stored(const char* getter) {
    m_line->SetIsReimb(kReimbNone);  // money that comes in is no cost to bill
    CTarget::Stored(getter);
    // The subtotal is computed from the rows and stored nowhere, so whoever shows it has to be
    // told here.
    if (getter == std::string_view("GetAmount")) static_cast<CDeposit*>(m_transaction)->Tell("GetSubtotal");
}

// --- Rows ---

int32_t CDeposit::GetRowCount() const {
    // Counts back from the last line past cash back and exchange difference and stops at the first
    // other line, so these two must stay at the end. With five lines, the fourth cash back and the
    // fifth the difference, there are 3 rows.
    auto isBehindRows = [](const TargType& line) { return line.GetIsLessCashBack() || line.GetIsGainLoss(); };
    int32_t count = Trans().GetNumTargets();
    while (count > 0 && isBehindRows(*Trans().GetTarget(count))) --count;
    return count;
}

// Null for a row out of range is what ends the loops over rows in this class.
CDepositTarget* CDeposit::GetLine(int32_t row) const {
    return row >= 0 && row < GetRowCount() ? static_cast<CDepositTarget*>(GetTarget(row + 1)) : nullptr;
}

HRESULT CDeposit::AddTarget(CTarget** out) {
    // The new row goes behind the last row and so in front of cash back and exchange difference.
    const HRESULT result = InsertTargetAt(GetRowCount());
    *out = SUCCEEDED(result) ? GetLine(GetRowCount() - 1) : nullptr;
    return result;
}

HRESULT CDeposit::InsertTargetAt(int32_t row, RowsFunctor) {
    // A row equal to the row count is allowed and appends.
    if (row < 0 || row > GetRowCount()) return kErrBadArgument;
    if (HRESULT refused = MayChange(); FAILED(refused)) return refused;
    Trans().InsertTargs(row + 1, 1);
    LinesCameOrWent();
    return kOk;
}

// What the payment has left if this deposit's stored share of it is not counted as taken. With
// foreign set it is in the payment's currency, otherwise in home currency.
BalType CDeposit::LeftToDeposit(const TargType& payment, int32_t foreign) const {
    Sql own(
        "SELECT iif(?, foreignAmount, amount) FROM line WHERE linkedLine = ? AND linkedLine > 0 AND "
        "master = ?");
    const BalType open = foreign ? StoredOpenAmount(payment.GetRecNum()) : OpenTargetBalance(&payment, 0);
    // The stored share is negative, so subtracting it gives it back. A payment of 100.00 that this
    // deposit has taken whole is open with 0.00, and 0.00 - (-100.00) is 100.00. Without a stored
    // share the open amount stands.
    return own.With(foreign, payment.GetRecNum(), GetRecNum()).Next() ? open - own.Balance(0) : open;
}

HRESULT CDeposit::InsertPayment(int32_t row, uint32_t paymentLine, TransLock* lock) {
    if (HRESULT refused = InsertTargetAt(row); FAILED(refused)) return refused;
    if (GetLine(row)->Initialize(paymentLine, lock)) return kOk;
    // Initialize needs a row to work on, so that is inserted first and goes again when the payment
    // cannot be taken.
    RemoveLine(row + 1);
    return kErrPaymentTaken;
}

HRESULT CDeposit::DeleteTargetsAt(int32_t row, int32_t count, RowsFunctor) {
    if (row < 0 || count < 1 || row + count > GetRowCount()) return kErrBadArgument;
    if (HRESULT refused = MayChange(); FAILED(refused)) return refused;
    for (int32_t n = 0; n < count; ++n) {
        // Removing a blank row is no change worth asking the user about, so only rows with content
        // set the mark.
        if (!GetLine(row)->IsEmpty()) SetUserHasModified(true);
        RemoveLine(row + 1);
    }
    Retotal();
    return kOk;
}

void CDeposit::RemoveLine(int32_t index) {
    // The target object has to let go while its line still exists. A line may have no such object.
    if (CTarget* line = Trans().GetTarget(index)->GetTarget()) line->LetGo();
    Trans().DeleteTargs(index, 1);
    LinesCameOrWent();
}

// The master record holds the number of rows, so code that adds or removes one must come through
// here. Cash back and exchange difference are not in that number, and inserting them needs no
// call.
void CDeposit::LinesCameOrWent() {
    GetMaster()->SetNumExpenseTargs(uint16_t(GetRowCount()));
    LinesHaveChanged();
}

void CDeposit::DropBlankLines() {
    // Going backwards keeps the indexes of the lines still to be looked at. It starts at the last
    // line and not the last row, so a blank cash-back line goes too.
    for (int32_t index = Trans().GetNumTargets(); index > 0; --index) {
        if (static_cast<CDepositTarget*>(GetTarget(index))->IsEmpty()) RemoveLine(index);
    }
}

bool CDeposit::HasContent() const {
    for (int32_t row = 0; const CDepositTarget* line = GetLine(row); ++row) {
        if (!line->IsEmpty()) return true;
    }
    // For cash back the account decides; a memo or an amount without one is not yet content. While
    // this method returns false, the currency still follows the deposit's account.
    return GetCashBackAccount().IsValid();
}

TCritType* CDeposit::GetPaymentsToDepositTCrit(int16_t sortKind) const {
    TCritType* criteria = GetTCrit();
    criteria->account = CAccnt(kSpecialUndepositedFunds, kOnlyLook, 0, kFeatureOrdinary).GetRecNum();
    // The account is only looked up, not made. In a company without one the number is 0, and the
    // flag says that there is nothing to find.
    if (!criteria->account) criteria->flags |= TCritType::kNothing;
    criteria->SetPaid(TCritType::kUnpaid);
    criteria->linked = GetRecNum();
    criteria->linkTypes = SetLinkTypeCritBits(1, kLinkDeposit, 0);
    criteria->sortKind = sortKind;
    return criteria;
}

// --- Totals ---

BalType CDeposit::GetSubtotal() const {
    // Rows of -100.00 and -50.00 give 150.00. Cash back stands behind the rows and is not taken
    // off here.
    BalType sum = BalType_ZERO_DOLLAR;
    for (int32_t index = GetRowCount(); index > 0; --index)
        sum = sum - Trans().GetTarget(index)->GetForeignAmount();
    return sum;
}

// For changes that do not pass through a row's Stored, such as removed rows and the cash-back
// amount.
void CDeposit::Retotal() {
    AmountsChanged();
    Tell("GetSubtotal");
}

// Rows paid in another way are in neither sum. Cash of -20.00 and checks of -50.00 and -30.00 give
// 20.00 in cash and 80.00 in 2 checks.
CDeposit::CashAndChecks CDeposit::ComputeCashAndCheckTotal() const {
    CashAndChecks totals;
    for (int32_t row = 0; const CDepositTarget* line = GetLine(row); ++row) {
        if (IsPaidBy(line->GetPaymentMethod(), kPayCash)) totals.cash = totals.cash - line->GetAmount();
        if (!IsPaidBy(line->GetPaymentMethod(), kPayCheck)) continue;
        totals.checks = totals.checks - line->GetAmount();
        ++totals.checkCount;
    }
    return totals;
}

// --- Cash back ---

const TargType& CDeposit::GetCashBackTarget() const {
    // Stands in where there is no cash back, so the getters can return references and read blank
    // values without asking first.
    static const TargType none;
    const TargType* line = Trans().GetTarget(GetRowCount() + 1);
    return line && line->GetIsLessCashBack() ? *line : none;
}

// Makes the cash-back line at the first write. It is inserted directly behind the rows, in front
// of an exchange difference. Its mark keeps it out of the row count, so the index still fits
// afterwards.
TargType& CDeposit::WritableCashBack() {
    const int32_t index = GetRowCount() + 1;
    if (!GetCashBackTarget().GetIsLessCashBack())
        Trans().InsertTargs(index, 1)->GetTarget(index)->SetIsLessCashBack(true);
    SetUserHasModified(true);
    return *Trans().GetTarget(index);
}

const CAccnt& CDeposit::GetCashBackAccount() const {
    return GetCashBackTarget().GetAccnt();
}
HRESULT CDeposit::ValidateCashBackAccount(const CAccnt& account) const {
    // An empty account has no type to look at, so it leaves here. Whether one is needed depends on
    // the amount, and Validate asks that.
    if (account.IsNotValid()) return ValidateElement(account);
    if (IsUndeposited(account) || IsOfDebts(account) || account.GetType() == kAccntNonPosting) {
        return kErrCashBackAccount;
    }
    return Takes(account) ? kOk : kErrCashBackCurrency;
}
HRESULT CDeposit::SetCashBackAccount(const CAccnt& account, CBFunctor0 except) {
    return Put(
        "GetCashBackAccount", except, GetCashBackAccount(), account,
        [&] { WritableCashBack().SetAccnt(account); }, ValidateCashBackAccount(account));
}

const Util::TString& CDeposit::GetCashBackMemo() const {
    return GetCashBackTarget().GetStrMemo();
}
HRESULT CDeposit::SetCashBackMemo(const Util::TString& memo, CBFunctor0 except) {
    return Put("GetCashBackMemo", except, GetCashBackMemo(), memo,
               [&] { WritableCashBack().SetStrMemo(memo); });
}

const BalType& CDeposit::GetCashBackAmount() const {
    return GetCashBackTarget().GetForeignAmount();
}
HRESULT CDeposit::ValidateCashBackAmount(const BalType& amount) const {
    // Cash back is entered and stored as a positive figure, unlike the rows. With rows of 150.00
    // and cash back of 20.00 the lines balance when the bank gets 130.00.
    return amount.IsNegative() ? kErrCashBackNegative : ValidateAmount(amount);
}
HRESULT CDeposit::SetCashBackAmount(const BalType& amount, CBFunctor0) {
    const HRESULT refused = ValidateCashBackAmount(amount);
    return FAILED(refused) ? refused : SetCalculatedFees(Qnty2Bal(amount));
}
// Gives Put no validator, so a caller with an amount from outside checks it first, as
// SetCashBackAmount does. ClearCashBack passes the empty amount through here.
HRESULT CDeposit::SetCalculatedFees(const BalType& fees) {
    return Put("GetCashBackAmount", CBFunctor0(), GetCashBackAmount(), fees, [&] {
        WritableCashBack().SetAllAmounts(fees);
        Retotal();
    });
}

// An existing cash-back line is emptied and not removed. It is blank afterwards, so DropBlankLines
// takes it away.
HRESULT CDeposit::ClearCashBack() {
    SetBankDepositAmount(refBalEmptyDollar());
    SetCashBackAccount(CAccnt());
    SetCashBackMemo("");
    return SetCalculatedFees(refBalEmptyDollar());
}

const BalType& CDeposit::GetBankDepositAmount() const {
    return m_bankAmount;
}
HRESULT CDeposit::ValidateBankDepositAmount(const BalType& amount) const {
    return ValidateAmount(amount);
}
HRESULT CDeposit::SetBankDepositAmount(const BalType& amount, CBFunctor0 except) {
    // This figure lives in the object alone and is on no line of the transaction. Begun sets it
    // again from the deposit's amount.
    m_bankAmount = Qnty2Bal(amount);
    Tell("GetBankDepositAmount", except);
    return kOk;
}

// --- How it was paid ---

bool CDeposit::AreAllPaidBy(MethodTest is) const {
    // Blank rows are passed over, but a deposit with nothing else gets false and not true. A
    // filled row without a payment method also fails, since the tests want a valid one.
    bool hasAny = false;
    for (int32_t row = 0; const CDepositTarget* line = GetLine(row); ++row) {
        if (line->IsEmpty()) continue;
        if (!is(line->GetPaymentMethod())) return false;
        hasAny = true;
    }
    return hasAny;
}
bool CDeposit::AllPaymentMethodsCreditCard() const {
    return AreAllPaidBy(&IsCreditCard);
}
bool CDeposit::SomePaymentMethodCreditCard() const {
    for (int32_t row = 0; const CDepositTarget* line = GetLine(row); ++row) {
        if (IsCreditCard(line->GetPaymentMethod())) return true;
    }
    return false;
}
bool CDeposit::IsAllBankCardDeposit() const {
    return AreAllPaidBy(&IsBankCard);
}
bool CDeposit::VerifyPaymentMethod() const {
    // A mixture of cash and checks passes, because the test is asked of one row at a time.
    return AreAllPaidBy([](const CPayMeth& by) { return IsPaidBy(by, kPayCash) || IsPaidBy(by, kPayCheck); });
}

// --- The account and its currency ---

bool CDeposit::Takes(const CAccnt& account) const {
    return IsInHomeOr(account, GetCurrencyHelper()->GetCurrency());
}

HRESULT CDeposit::ValidateAccount(const CAccnt& account) const {
    if (account.IsNotValid()) return ValidateElement(account);
    const bool holdsMoney = account.GetType() == kAccntBank || account.GetType() == kAccntOtherCurrentAsset;
    if (!holdsMoney || IsUndeposited(account)) return kErrDepositAccount;
    // Another currency is no obstacle while the deposit has no content, since
    // FollowAccountCurrency then switches the deposit to that of the account.
    return Takes(account) || !HasContent() ? kOk : kErrDepositAccountCurrency;
}

// What else was changed still differs from what is stored.
void CDeposit::ResetOriginalAccount() {
    SetAccount(m_edit->oldT->GetTarget(0)->GetAccnt());
    // Comes last, so that putting the account back does not itself count as a change.
    SetUserHasModified(false);
}

void CDeposit::TakeUpCurrency(const CCurrency& currency, const CAccnt& usual) {
    // A chosen account that does not fit the new currency is forgotten as a choice, so the usual
    // one can take its place as a proposal.
    if (!IsInHomeOr(GetAccount(), currency)) GetChoices().Remove("GetAccount");
    {
        const Choices::Putting proposals(GetChoices(), Choices::kProposals);
        SetAccount(usual);
    }
    // Stands outside the block, so it is not marked as a proposal. It also comes after SetAccount,
    // because storing an account can make the currency follow it.
    GetCurrencyHelper()->ChooseCurrency(currency);
}

void CDeposit::FollowAccountCurrency() {
    // Once there is content, its amounts are meant in the deposit's currency, so a later change of
    // account must not switch that.
    if (GetAccount().IsNotValid() || HasContent()) return;
    GetCurrencyHelper()->ChooseCurrency(GetAccount().GetCurrency());
}

void CDeposit::SetDefaults() {
    if (FAILED(ValidateAccount(GetAccount()))) {
        CAccnt bank;
        FindFirstAccnt(bank, kAccntBank);
        // Written straight to the line and so past Stored, which is why the currency has to be
        // brought along by hand below.
        Source().SetAccnt(bank);
    }
    Source().SetAllAmounts(BalType_ZERO_DOLLAR);
    FollowAccountCurrency();
}

void CDeposit::Begun() {
    // Only a recorded deposit with a cash-back figure has an amount to show here, and 0.00 counts
    // as one. Otherwise the field starts blank.
    m_bankAmount = GetRecNum() && GetCashBackAmount().HasFigure() ? GetAmount() : refBalEmptyDollar();
}

void CDeposit::Stored(const char* getter) {
    KindOf::Stored(getter);
    if (getter == std::string_view("GetAccount")) FollowAccountCurrency();
}

// A payment leaves Undeposited Funds with the home amount that it came with.
void CDeposit::RecomputeHomeAmounts() {
    for (int32_t n = 0; TargType* line = Trans().GetTarget(n); ++n) {
        // An exchange difference has a home amount and a foreign amount of 0, so computing it from
        // the latter would wipe it out. Index 0 is included, which gives the bank's own line its
        // home amount too.
        if (!line->GetLinkedLine() && !line->GetIsGainLoss()) line->SetAllAmounts(line->GetForeignAmount());
    }
}

// Without payments only the rounding of its rows can be left over.
void CDeposit::CompleteAmounts() {
    RecomputeHomeAmounts();
    const bool hadDifference = Trans().GetTarget(Trans().GetNumTargets())->GetIsGainLoss();
    BalType left = BalType_ZERO_DOLLAR;
    bool hasPayments = false;
    for (int32_t n = 0; n <= Trans().GetNumTargets() - hadDifference; ++n) {
        // What is left is the amount that brings all home amounts to zero. With 110.00 on the
        // bank's line and a payment of -108.00, it is -110.00 + 108.00 = -2.00, and 110.00 -
        // 108.00 - 2.00 is 0.
        left = left - Trans().GetTarget(n)->GetAmount();
        hasPayments |= Trans().GetTarget(n)->GetLinkedLine() != 0;
    }
    if (IsZero(left) || !hasPayments) {
        // A difference from an earlier pass is no longer needed and must go before the amounts are
        // evened out.
        if (hadDifference) RemoveLine(Trans().GetNumTargets());
        if (!hasPayments) KeepRecordedHomeAmounts(Trans(), GetStored());
        EvenOutHomeAmounts(Trans());
        return;
    }
    // An existing difference is used again, so there is at most one. A new one goes to the very
    // end, where GetRowCount expects it.
    if (!hadDifference) Trans().InsertTargs(GetTargetCount(), 1);
    TargType& difference = *Trans().GetTarget(Trans().GetNumTargets());
    difference.SetIsGainLoss(true);
    difference.SetAccnt(CAccnt(kSpecialExchangeGainLoss, kMakeMissing, 0, kFeatureOrdinary));
    difference.SetAmount(left);
    // The foreign amounts balance without this line, so it must add nothing to them.
    difference.SetForeignAmount(BalType(0, 0));
}

// --- Saving ---

void CDeposit::CompleteEntries() {
    // A company that requires accounts gets none filled in; the gaps are then left for the checks
    // to judge.
    if (PrefGetPrefHandle()->GetRequireAccnts()) return;
    auto uncategorised = [](SpecialAccountTypeType kind) {
        return CAccnt(kind, kMakeMissing, 0, kFeatureOrdinary);
    };
    for (int32_t row = 0; CDepositTarget* line = GetLine(row); ++row) {
        // A row without an amount keeps its missing account, so a blank row does not get content
        // from this.
        if (IsNonZero(line->GetAmount()) && line->GetAccnt().IsNotValid()) {
            line->SetAccnt(uncategorised(kSpecialUncategorisedIncome));
        }
    }
    if (IsNonZero(GetCashBackAmount()) && GetCashBackAccount().IsNotValid()) {
        SetCashBackAccount(uncategorised(kSpecialUncategorisedExpenses));
    }
}

HRESULT CDeposit::ValidateLine(const CDepositTarget& line) const {
    const CAccnt& account = line.GetAccnt();
    // A row without an account ends here with whatever ValidateAccnt said, since the checks below
    // ask for the account's type.
    if (HRESULT refused = line.ValidateAccnt(account); FAILED(refused) || account.IsNotValid())
        return refused;
    if (account.GetType() == kAccntReceivable && !IsOfType(line.GetName(), kNameCustomer))
        return kErrJournalNoCustomer;
    if (account.GetType() == kAccntPayable && !IsOfType(line.GetName(), kNameVendor))
        return kErrJournalNoVendor;
    if (account.IsSalesTaxAccount() && !IsOfType(line.GetName(), kNameVendor)) return kErrJournalNoAgency;
    // The currency of the name matters only on receivables and payables, where the amount becomes
    // part of what that name owes or is owed.
    const bool fits = !IsOfDebts(account) || SUCCEEDED(ValidateNameCurrency(line.GetName(), account));
    return fits ? kOk : kErrDepositNameCurrency;
}

// Each is taken once and whole, as far as it was left, in its own currency. What is stored stays as it is,
// also when a transfer gives some of the payment back.
HRESULT CDeposit::ValidatePayments() const {
    // Finds two rows with the same payment: the second insertion fails, and the deposit is
    // refused.
    std::set<uint32_t> taken;
    for (int32_t index = GetRowCount(); index > 0; --index) {
        const TargType& line = *Trans().GetTarget(index);
        if (!line.GetLinkedLine()) continue;
        const TargType payment(line.GetLinkedLine(), kFeatureLookOnly);
        const BalType left = LeftToDeposit(payment, 1);
        // A new row must match what is left exactly, while a recorded one may also find more. For
        // a row of -100.00, 100.00 left always passes, 120.00 passes only if the row was recorded
        // before, and 80.00 is refused.
        const bool isLeft = left == -line.GetForeignAmount() ||
                            (line.GetRecNum() && BalAbs(left) > BalAbs(line.GetForeignAmount()));
        const bool isAsTaken = payment.GetIsPosted() && payment.GetAccnt() == line.GetAccnt() && isLeft;
        if (!isAsTaken || !taken.insert(payment.GetRecNum()).second) return kErrPaymentTaken;
        // A payment that names no currency counts as one in home currency.
        const CCurrency currency =
            payment.GetCurrency().IsValid() ? payment.GetCurrency() : GetHomeCurrency();
        if (!(currency == GetCurrencyHelper()->GetCurrency())) return kErrDepositLineCurrency;
    }
    return kOk;
}

// The bank has taken those back as it had credited them.
HRESULT CDeposit::ValidateBounced() const {
    const TransTag& stored = *m_edit->oldT;
    // Account and rate are compared with what is stored, but a difference matters only if one of
    // the stored payments has been taken back.
    const bool isAsCredited = stored.GetTarget(0)->GetAccnt() == GetAccount() &&
                              stored.GetMaster()->GetExchangeRate() == GetMaster()->GetExchangeRate();
    for (int32_t n = 1; const TargType* line = stored.GetTarget(n); ++n) {
        if (!IsTakenBack(line->GetLinkedLine())) continue;
        // Searches the rows from the end for the same payment. Index 0 means that its row was
        // removed, which is refused as well.
        int32_t index = GetRowCount();
        while (index > 0 && Trans().GetTarget(index)->GetLinkedLine() != line->GetLinkedLine()) --index;
        if (!isAsCredited || index == 0) return kErrDepositBounced;
    }
    return kOk;
}

namespace {

// It may turn out later who has sent the money.
bool NamePayers(const TransTag* previous, const TransTag* saved) {
    // A new transaction has no previous state and a deleted one no saved state. In both cases
    // there is no name to pass on.
    if (!previous || !saved) return true;
    ChangedLines changed;
    for (int32_t n = 0; const TargType* line = saved->GetTarget(n); ++n) {
        if (!IsUndeposited(line->GetAccnt())) continue;
        // Follows the links from a line in Undeposited Funds to the deposit rows that took it, and
        // notes the payer's present name for those rows.
        for (const uint32_t deposited : LinesLinkedTo(line->GetRecNum(), kLinkDeposit))
            changed.SetName(deposited, TargType(line->GetRecNum(), kFeatureLookOnly).GetNonEmptyName());
    }
    // Told only after the commit, so nobody hears of names that a failed save takes back. The
    // lambda holds a copy, because the local variable is gone by then.
    CompanyFile::AfterCommit([changed] { changed.Tell(); });
    return true;
}
const FollowUpOfRecording kNamesPayers(&NamePayers);

}  // namespace

// Another program may have taken a payment to the bank since.
bool CDeposit::StoreWithSave() {
    const HRESULT refused = ValidatePayments();
    char text[kErrorTextSize];
    // A refusal hands its text to RefuseSave; where the code has no text, an empty one goes there.
    return SUCCEEDED(refused) || RefuseSave(GetErrorText(refused, text) ? text : "");
}

// A name and an account alone say nothing yet. Whoever means a line of 0.00 types that.
static bool HasAmount(const CDeposit& deposit) {
    for (int32_t row = 0; const CDepositTarget* line = deposit.GetLine(row); ++row) {
        // A recorded row counts even without a figure, so an old deposit is not called empty for
        // that.
        if (line->GetRecNum() || line->GetAmount().HasFigure()) return true;
    }
    return deposit.GetCashBackAmount().HasFigure();
}

HRESULT CDeposit::Validate() const {
    // The order decides which error the user sees first. The account comes before the rest, since
    // the deposit's currency and the later checks build on it.
    if (GetAccount().IsNotValid()) return kErrDepositAccount;
    if (!HasContent() || !HasAmount(*this)) return kErrDepositEmpty;
    if (HRESULT refused = ValidateAccount(GetAccount()); FAILED(refused)) return refused;
    for (int32_t row = 0; const CDepositTarget* line = GetLine(row); ++row) {
        if (HRESULT refused = ValidateLine(*line); FAILED(refused)) return refused;
    }
    if (HRESULT refused = ValidatePayments(); FAILED(refused)) return refused;
    if (HRESULT refused = ValidateBounced(); FAILED(refused)) return refused;
    // Asked apart from the check of the account below, which cannot know whether an amount makes
    // one necessary.
    if (IsNonZero(GetCashBackAmount()) && GetCashBackAccount().IsNotValid()) return kErrNoCashBackAccount;
    if (HRESULT refused = ValidateCashBackAccount(GetCashBackAccount()); FAILED(refused)) return refused;
    // A negative total means that the bank takes money out. That passes only when all filled rows
    // are by credit card.
    if (GetAmount().IsNegative() && !AllPaymentMethodsCreditCard()) return kErrDepositNegative;
    return GetCurrencyHelper()->ValidateExchangeRate(GetCurrencyHelper()->GetExchangeRate());
}
