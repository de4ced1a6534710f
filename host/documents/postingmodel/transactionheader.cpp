// The header of a transaction: what every kind has once.

#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/locks.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/checknumbers.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/generaljournal.h"
#include "host/documents/postingmodel/homeamounts.h"
#include "host/documents/postingmodel/postedpurchase.h"
#include "host/documents/postingmodel/relinking.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/transactionwork.h"
#include "host/documents/postingmodel/voidmark.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/confirmprompts/txnconfirm.h"

// A void transaction is refused even when it is open for editing. GetErrorText later replaces
// kErrVoid with a more exact code where one fits.
HRESULT CTransaction::MayChange() const {
    return IsVoid() ? kErrVoid : m_work->IsOpen();
}
HRESULT CTransaction::Work::IsOpen() const {
    // Asked first, so that a transaction deleted elsewhere is refused even if it still counts as
    // locked.
    if (txn.GetEditState() == kEditDeletedElsewhere) return kErrDeletedElsewhere;
    // A new transaction needs no lock; a stored one may be changed only while it is locked.
    return txn.GetEditState() == kEditNew || txn.IsLocked() ? kOk : kErrNotEditable;
}

const CAccnt& CTransaction::GetAccount() const {
    return Source().GetAccnt();
}
HRESULT CTransaction::ValidateAccount(const CAccnt& account) const {
    return ValidateElement(account);
}
// ValidateAccount runs before Put is entered, and Put gets its result as the last argument.
// Setters that leave this argument out add no check of their own.
HRESULT CTransaction::SetAccount(const CAccnt& account, CBFunctor0 except) {
    return Put(
        "GetAccount", except, GetAccount(), account, [&] { Source().SetAccnt(account); },
        ValidateAccount(account));
}

const CName& CTransaction::GetName() const {
    return Source().GetName();
}
HRESULT CTransaction::ValidateName(const CName& name) const {
    return ValidateElement(name);
}

const DateType32& CTransaction::GetDate() const {
    return GetMaster()->GetDate();
}
HRESULT CTransaction::ValidateDate(const DateType32& date) const {
    return LegalDate(date, 0, 0) ? kOk : kErrNoDate;
}
HRESULT CTransaction::SetDate(const DateType32& date, CBFunctor0 except) {
    const HRESULT result = Put(
        "GetDate", except, GetDate(), date, [&] { GetMaster()->SetDate(date); }, ValidateDate(date));
    // In a window only the field's own word counts, which leaves itself out. A run has asked for its day.
    const bool isOfRun = !m_confirm || !m_confirm->GetFormWin();
    // The day is remembered only if the date was accepted. In a window, a call without except is
    // taken as set by the program and leaves chosenDate alone; without a window any accepted date
    // counts.
    if ((except || isOfRun) && SUCCEEDED(result)) m_work->chosenDate = date;
    return result;
}

const BalType& CTransaction::GetAmount() const {
    return Source().GetForeignAmount();
}
HRESULT CTransaction::ValidateAmount(const BalType& amount) const {
    constexpr int64_t kLargest = 99'999'999'999'99'000;  // 99,999,999,999.99 in 1/100,000
    // The limit itself is still accepted, and it holds for both signs: 99,999,999,999.99 passes,
    // 100,000,000,000.00 does not. An amount in error is refused before its figure is looked at.
    return amount.IsError() || std::abs(amount.Figure()) > kLargest ? kErrAmountTooLarge : kOk;
}
HRESULT CTransaction::SetAmount(const BalType& value, CBFunctor0 except) {
    // Converted first, so that the comparison, the check and the writing all use the same value.
    const BalType amount = Qnty2Bal(value);
    return Put(
        "GetAmount", except, GetAmount(), amount, [&] { Source().SetAllAmounts(amount); },
        ValidateAmount(amount));
}

void CTransaction::AdviseHomeAmount(CBFunctor0 changed) {
    // The home amount depends on the foreign amount and on the currency, so a watcher has to be
    // subscribed to both. UnadviseHomeAmount must undo the same two, or a watcher that is gone
    // would still be called.
    AdviseAmount(changed);
    m_currencyHelper->AdviseChanged(changed);
}
void CTransaction::UnadviseHomeAmount(CBFunctor0 changed) {
    UnadviseAmount(changed);
    m_currencyHelper->UnadviseChanged(changed);
}
FOBinderVoidStar* CTransaction::HomeAmountBinder() {
    // No setter is given: the home amount is worked out and can only be watched.
    return MakeBinder<BalType>(this, &CTransaction::GetHomeAmount, nullptr, nullptr,
                               &CTransaction::AdviseHomeAmount, &CTransaction::UnadviseHomeAmount);
}

const Util::TString& CTransaction::GetMemo() const {
    return Source().GetStrMemo();
}
HRESULT CTransaction::SetMemo(const Util::TString& memo, CBFunctor0 except) {
    // What MemoFor makes of the text is stored, so GetMemo may return something other than what
    // was passed in.
    return Put("GetMemo", except, GetMemo(), memo, [&] { Source().SetStrMemo(MemoFor(Source(), memo)); });
}

bool CTransaction::GetToPrintFlag() const {
    return Source().GetToBePrinted();
}
HRESULT CTransaction::SetToPrintFlag(bool toPrint, CBFunctor0 except) {
    return Put("GetToPrintFlag", except, GetToPrintFlag(), toPrint,
               [&] { Source().SetToBePrinted(toPrint); });
}

OnlineStateType CTransaction::GetOnlineState() const {
    return OnlineStateType(Source().GetOnlineState());
}
HRESULT CTransaction::SetOnlineState(OnlineStateType state, CBFunctor0 except) {
    return Put("GetOnlineState", except, GetOnlineState(), state, [&] { Source().SetOnlineState(state); });
}

bool CTransaction::GetTransmitMemo() const {
    return GetMaster()->GetTransmitMemo();
}
HRESULT CTransaction::SetTransmitMemo(bool on, CBFunctor0 except) {
    return Put("GetTransmitMemo", except, GetTransmitMemo(), on, [&] { GetMaster()->SetTransmitMemo(on); });
}

const DateType32& CTransaction::GetDeliveryDate() const {
    const DateType32& own = GetMaster()->GetDeliveryDate();
    // Without a date of its own, the delivery follows the transaction's date and moves with it.
    // Setting a zero date brings that back.
    return own.IsZero() ? GetDate() : own;
}
HRESULT CTransaction::SetDeliveryDate(const DateType32& date, CBFunctor0 except) {
    return Put("GetDeliveryDate", except, GetDeliveryDate(), date,
               [&] { GetMaster()->SetDeliveryDate(date); });
}

// Compares the edited transaction with the stored one, and only in what the bank acts on: amount,
// name and account. A changed memo doesn't count, and neither does any change to a payment that
// isn't with the bank.
bool CTransaction::IsSentPaymentChanged() const {
    const TargType& sent = *m_edit->oldT->GetTarget(0);
    return m_work->IsWithBank() && (GetAmount() != sent.GetForeignAmount() || GetName() != sent.GetName() ||
                                    GetAccount() != sent.GetAccnt());
}

const BalType& CTransaction::GetSourceAccountBalance() const {
    return m_sourceAccountBalance;
}
HRESULT CTransaction::SetSourceAccountBalance(const BalType& balance, CBFunctor0 except) {
    // Kept in this object, not in the transaction's content, so it doesn't go through Put: it can
    // be set whether or not the transaction may be changed, and watchers are told each time, even
    // if the balance is the same.
    m_sourceAccountBalance = balance;
    Tell("GetSourceAccountBalance", except);
    return kOk;
}

const CSite& CTransaction::GetSite() const {
    return GetMaster()->GetSite();
}
HRESULT CTransaction::ValidateSite(const CSite& site) const {
    // A site within another one is refused before the general check, with a code of its own.
    return site.GetIsSubSite() ? kErrSiteNotUsable : ValidateElement(site);
}
HRESULT CTransaction::SetSite(const CSite& site, CBFunctor0 except) {
    return Put(
        "GetSite", except, GetSite(), site, [&] { GetMaster()->SetSite(site); }, ValidateSite(site));
}

bool CTransaction::GetAmountsIncludeTax() const {
    return GetMaster()->GetAmountsIncludeTax();
}
HRESULT CTransaction::SetAmountsIncludeTax(bool include, CBFunctor0 except) {
    return Put("GetAmountsIncludeTax", except, GetAmountsIncludeTax(), include, [&] {
        GetMaster()->SetAmountsIncludeTax(include);
        // Must come after the flag is set, so that whatever reacts to the amounts already finds
        // the new setting.
        AmountsChanged();
    });
}

const DateType32& CTransaction::GetDueDate() const {
    return Source().GetDueDate();
}
HRESULT CTransaction::SetDueDate(const DateType32& date, CBFunctor0 except) {
    return Put("GetDueDate", except, GetDueDate(), date, [&] { Source().SetDueDate(date); });
}

const CPayMeth& CTransaction::GetPaymentMethod() const {
    return Source().GetPayMeth();
}
HRESULT CTransaction::SetPaymentMethod(const CPayMeth& method, CBFunctor0 except) {
    return Put("GetPaymentMethod", except, GetPaymentMethod(), method, [&] { Source().SetPayMeth(method); });
}

void CTransaction::GetRibbonState(Util::TString& out) const {
    // With the flag on and three matches this gives print=1;SearchFound=3; and the closing
    // semicolon belongs to it.
    out.Format("print=%d;SearchFound=%d;", GetToPrintFlag(), GetSearchMatchCount());
}

// --- Document numbers ---

const char* CTransaction::GetDocNum() const {
    return Source().GetDocument();
}
HRESULT CTransaction::SetDocNum(const char* number, CBFunctor0 except) {
    return Put("GetDocNum", except, GetDocNum(), number, [&] {
        // Comes before the number is written, while the old one can still be read from the
        // transaction.
        m_work->KeepNumberFrom(number);
        Source().SetDocument(number);
        // The number is held on the source line and in the master, and both must agree; GetDocNum
        // reads only the source line.
        GetMaster()->SetSourceDoc(number);
        // A number given through this setter no longer counts as automatic. AutoFill writes the
        // two places itself and so keeps the mark.
        m_edit->bits.word1 &= ~TEditBits::kAutomaticNumber;
    });
}

// --- Home amounts ---

// When the lines balance, they do so at home too.
void CTransaction::RecomputeHomeAmounts() {
    BalType foreign = BalType_ZERO_DOLLAR;
    for (int32_t n = 0; TargType* line = m_edit->t->GetTarget(n); ++n) {
        // Only ordinary lines are worked out anew from their foreign amounts, but every line, the
        // source line included, goes into the sum.
        if (line->GetLineKind() == kLineOrdinary) line->SetAllAmounts(line->GetForeignAmount());
        foreign = foreign + line->GetForeignAmount();
    }
    // Has to follow the loop, which would otherwise overwrite the home amounts that are kept here.
    KeepRecordedHomeAmounts(*m_edit->t, GetStored());
    // Rounding can upset the balance at home: 1.00 against two lines of -0.50 at a rate of 1.25,
    // rounded to cents, gives 1.25 against twice 0.63, one cent off. This comes last because the
    // steps before it still change home amounts. If the foreign amounts don't balance, there is
    // nothing to even out to.
    if (Source().GetAmount().HasFigure() && IsZero(foreign)) EvenOutHomeAmounts(*m_edit->t);
}

// --- Texts of refusals: host/screen/hostresources/texts/2090-transaction-refusals.info, by code ---

namespace {

Util::TString AmountWithoutAccount(const TransTag& trans) {
    for (int32_t n = 0; const TargType* line = trans.GetTarget(n); ++n) {
        // The first line with an amount but no account decides; its amount is shown without a
        // sign.
        if (IsNonZero(line->GetForeignAmount()) && line->GetAccnt().IsNotValid())
            return Money2Str(BalAbs(line->GetForeignAmount()));
    }
    return "";
}

// The amounts that the text of a refusal speaks of.
void PutInAmounts(HRESULT code, const TransTag& trans, Util::TString& text) {
    if (code == kErrLineNoAccount || code == kErrJournalNoAccount)
        text.FormatParams(text, AmountWithoutAccount(trans));
    BalType debits = BalType_ZERO_DOLLAR, credits = debits, lines = debits;
    for (int32_t n = 0; const TargType* line = trans.GetTarget(n); ++n) {
        const BalType amount = line->GetForeignAmount();
        (amount.IsNegative() ? credits : debits) = (amount.IsNegative() ? credits : debits) + BalAbs(amount);
        // Leaves out the source line and the lines that aren't ordinary, so this is what the
        // source amount is held against.
        if (n > 0 && line->GetLineKind() == kLineOrdinary) lines = lines + amount;
    }
    if (code == kErrUnbalanced) text.FormatParams(text, Money2Str(debits), Money2Str(credits));
    const BalType& amount = trans.GetTarget(0)->GetForeignAmount();
    // The lines normally carry the opposite sign of the source, so the sum is turned to read like
    // the source amount. A source of 100.00 with lines of -60.00 and -30.00 is told as 100.00 and
    // 90.00; with all the signs reversed the result is the same.
    if (code == kErrAmountDiffers)
        text.FormatParams(text, Money2Str(BalAbs(amount)), Money2Str(IsGTZero(amount) ? -lines : lines));
}

// Until he has said how they came out, nobody else can use the account.
bool ArePrintedFrom(const Util::TString& account, const TransTag& trans) {
    for (int32_t n = 0; const TargType* line = trans.GetTarget(n); ++n) {
        // The first line whose account has that name settles it; later lines aren't looked at.
        if (line->GetAccnt().GetName() == account) return !WhoPrintsFrom(line->GetAccnt()).IsEmpty();
    }
    return false;
}

}  // namespace

// One is closed where somebody else has a part in it.
HRESULT CTransaction::Work::WaysOutOfVoid() const {
    if (IsVoidedOnline(txn.GetMemo())) return kErrVoidOnline;
    // Has to ask quietly: with tell on, CanPerform would show a message of its own and call
    // GetErrorText, which is where this is called from.
    return FAILED(txn.CanPerform(kActionDelete, false)) ? kErrVoidHeld : kErrVoid;
}

// First makes the code more exact, then looks up its text, then fills in names and amounts.
// Returns false and leaves out untouched if there is no text for the code. The size isn't passed
// in, so the caller's buffer must hold 2048 characters.
bool CTransaction::GetErrorText(HRESULT code, char* out) const {
    if (code == kErrVoid) code = m_work->WaysOutOfVoid();
    // The lock only says that a record is in use. If that record is an account of this transaction
    // from which somebody is printing, the text can say so.
    if (code == kErrRecordInUse && ArePrintedFrom(m_edit->t->GetRefusedRecord(), Trans()))
        code = kErrAccountPrinting;
    Util::TString field;  // that the company defined, and wants filled in
    if (CustomFieldsDataType::IsItemCustomFieldError(code)) {
        CustItemFieldDfnTag fields[kCustomItemFields];
        GetCustomItemFields(fields);
        // The code carries the number of the field. The remainder keeps the index inside the array
        // whatever number comes out.
        field = fields[CustomFieldsDataType::ComputeItemFieldId(code) % kCustomItemFields].name;
        code = CustomFieldsDataType::ItemFieldEmpty(0);
    }
    if (CustomFieldsDataType::IsNameCustomFieldError(code)) {
        CustItemFieldDfnTag fields[kCustomNameFields];
        GetCustomNameFields(fields);
        field = fields[CustomFieldsDataType::ComputeNameFieldId(code) % kCustomNameFields].name;
        // All fields share the text of field 0, with the name put in: for field 3 the name is read
        // at 3, and then the code becomes that of field 0.
        code = CustomFieldsDataType::NameFieldEmpty(0);
    }
    constexpr int16_t kRefusals = 2090;
    constexpr size_t kSize = 2048;
    char key[16];
    // The keys in the resource must be written the same way, with eight digits and capital
    // letters, as in 0x8000FFFF. That makes ten characters and the closing zero, which fits.
    std::snprintf(key, sizeof key, "0x%08X", uint32_t(code));
    const ResourceNode* texts = FindResource(GetKXWinInstance(), kResTexts, kRefusals);
    const ResourceNode* found = texts ? texts->Find(key) : nullptr;
    if (!found) return false;
    Util::TString text = found->value.c_str();
    if (code == kErrNotStored) text.FormatParams(text, CompanyFile::WhyNotStored());
    if (code == kErrRecordGone || code == kErrRecordInUse || code == kErrAccountPrinting) {
        // The holder may be unknown, and then the text speaks of someone else.
        const Util::TString holder = WhoHasTheLock(m_lastLock);
        text.FormatParams(text, m_edit->t->GetRefusedRecord(), holder.IsEmpty() ? "Someone else" : holder);
    }
    if (!field.IsEmpty()) text.FormatParams(text, field);
    PutInAmounts(code, Trans(), text);
    // Added after the placeholders were filled, so nothing in it can be taken for one.
    text += DescribeHindrance(*this, code);
    Util::CopyText(out, kSize, text);
    return true;
}
