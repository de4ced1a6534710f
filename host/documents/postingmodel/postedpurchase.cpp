/*
 * Holds a purchase to one currency, a fitting account and lines that come to its amount, and lets
 * it turn into another kind on the same type of account. Storing an account or payee leads to
 * FollowCurrency, which sets the currency and, on a new purchase, the prices; payables then pick
 * an account in that currency. Validate tests all this again before a save, and AskBeforeSave puts
 * the questions that only the user can answer. A conversion takes over the other object's record
 * and leaves its earlier state in m_beforeConversion, which Begun uses up when the purchase is
 * next loaded.
 */
#include "host/documents/postingmodel/postedpurchase.h"

#include <utility>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/discounts.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/settingsstore/usedaccounts.h"
#include "host/documents/postingmodel/accountcurrency.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/enhancedreceiving.h"
#include "host/documents/postingmodel/generaljournal.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/paidtime.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/documents/postingmodel/relinking.h"
#include "host/documents/postingmodel/stockshortage.h"
#include "host/ground/base/choices.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"

using namespace KxEnumerations;

namespace {

template <class Record>
CCurrency CurrencyOf(const Record& record) {
    const CCurrency own = record.IsValid() ? record.GetCurrency() : CCurrency();
    return own.IsValid() ? own : GetHomeCurrency();
}

// A foreign account would take the figure for its own currency. What somebody owes, or is owed, stands in his
// currency, and is counted in that of the transaction.
HRESULT ValidateLineCurrency(const TargType& line, const CCurrency& currency) {
    const CAccnt& account = line.GetAccnt();
    if (!IsInHomeOr(account, currency)) return kErrAccountCurrency;
    if (account.IsNotValid() || !DoAccntTypesMatch(account.GetType(), kAccntsReceivableAndPayable))
        return kOk;
    if (line.GetName().IsValid() && CurrencyOf(line.GetName()) != CurrencyOf(account))
        return kErrLineCurrency;
    // Only an account in the home currency can still fail here, as IsInHomeOr has turned away
    // those in a third one: a bill in euros can't have a line on home-currency receivables.
    return CurrencyOf(account) == currency ? kOk : kErrHomeCurrencyDebt;
}

// Where what is bought is owed: the account that was used last for the currency, else the company's own.
CAccnt UsualPayables(TViewType view, const CCurrency& currency) {
    CAccnt account = AccountUsedLast(view, currency);
    const bool fits = account.IsValid() && account.GetType() == kAccntPayable && !account.GetIsHidden() &&
                      TakesCurrency(account, currency);
    if (!fits) account.FindSpecial(kSpecialPayables, kMakeMissing, 0, &currency);
    return account;
}

}  // namespace

// --- Account, payee and currency ---

bool CPostedPurchase::FitsCurrency(const CAccnt& account, const CName& payee) const {
    // Passes while either is missing, so that account and payee can be chosen in either order;
    // Validate tests the pair again.
    return account.IsNotValid() || payee.IsNotValid() || TakesCurrency(account, CurrencyOf(payee));
}

HRESULT CPostedPurchase::ValidateAccount(const CAccnt& account) const {
    if (HRESULT refused = CPurchaseTransaction::ValidateAccount(account); FAILED(refused)) return refused;
    if (account.IsValid() && account.GetType() != GetSourceType()) return kErrSourceAccount;
    return FitsCurrency(account, GetName()) ? kOk : kErrAccountCurrency;
}

HRESULT CPostedPurchase::ValidateName(const CName& payee) const {
    if (HRESULT refused = CPurchaseTransaction::ValidateName(payee); FAILED(refused)) return refused;
    return FitsCurrency(GetAccount(), payee) ? kOk : kErrPayeeCurrency;
}

void CPostedPurchase::SetDefaults() {
    GetCurrencyHelper()->ChooseCurrency(CurrencyOf(GetAccount()));
}

void CPostedPurchase::Stored(const char* getter) {
    const std::string_view stored = getter;
    if (stored == "GetName") LetGoOfOthersTime(Trans(), *m_edit->oldT);
    CPurchaseTransaction::Stored(getter);
    if (stored == "GetAccount") GetChoices().Remove("GetCurrency");  // that of the account before
    // What FollowCurrency puts from here on counts as a proposal, not as the user's choice.
    const Choices::Putting proposals(GetChoices(), Choices::kProposals);
    if (stored == "GetAccount") FollowCurrency();
    if (stored == "GetSalesTaxCode") AmountsChanged();
}

void CPostedPurchase::TakeUpName() {
    CPurchaseTransaction::TakeUpName();
    FollowCurrency();
}

// The payee's currency goes before that of the account: a payee in euros on a home-currency bank
// account makes the check one in euros.
void CPostedPurchase::FollowCurrency() {
    const CCurrency currency = GetName().IsValid() ? CurrencyOf(GetName()) : CurrencyOf(GetAccount());
    if (currency == GetCurrencyHelper()->GetCurrency()) return;
    GetCurrencyHelper()->ChooseCurrency(currency);
    // Asks again for the currency, as the choice need not have been taken. A stored purchase keeps
    // its prices.
    if (!GetRecNum() && currency == GetCurrencyHelper()->GetCurrency()) TakeUpPrices();
}

// --- Before a save ---

HRESULT CPostedPurchase::Validate() const {
    if (GetAccount().IsNotValid()) return kErrSourceAccount;
    if (HRESULT refused = CPurchaseTransaction::Validate(); FAILED(refused)) return refused;
    if (HRESULT refused = ValidateAccount(GetAccount()); FAILED(refused)) return refused;
    const CCurrency currency = GetCurrencyHelper()->GetCurrency();
    if (!IsInHomeOr(GetAccount(), currency)) return kErrAccountCurrency;
    // Target 0 is the purchase's own line on its account, so the lines to test begin at 1.
    for (int32_t index = 1; index <= GetNumAccntOnlyTargets(); ++index) {
        if (HRESULT refused = ValidateLineCurrency(*Trans().GetTarget(index), currency); FAILED(refused))
            return refused;
    }
    if (HRESULT refused = ValidateBalance(); FAILED(refused)) return refused;
    return GetCurrencyHelper()->ValidateExchangeRate(GetCurrencyHelper()->GetExchangeRate());
}

// What its amount leaves of the lines.
static BalType RestOf(const TransTag& trans) {
    BalType rest = BalType_ZERO_DOLLAR;
    for (int32_t index = 0; const TargType* line = trans.GetTarget(index); ++index) {
        if (line->GetLineKind() == kLineOrdinary) rest = rest + line->GetForeignAmount();
    }
    return rest;
}

HRESULT CPostedPurchase::ValidateBalance() const {
    const BalType rest = RestOf(Trans());
    // Comes first, as a sum that is an error can't be compared with zero.
    if (rest.IsError()) return kErrAmountTooLarge;
    if (IsNonZero(rest)) return kErrAmountDiffers;
    // With a line sign above zero the amount has to be negative: -100 passes and 100 is refused.
    // Otherwise it is the other way round. Zero passes for both.
    const bool isBelowZero = IsNonZero(GetAmount()) && GetAmount().IsNegative() != (GetLineSign() > 0);
    return isBelowZero ? kErrPurchaseBelowZero : kOk;
}

// --- A bill for received items is their receipt from then on, and has one date ---

const TransTag* CPostedPurchase::BilledReceipt() const {
    // A conversion gives the new view to the current record only, so the stored copy still tells
    // that this was a receipt. The pointer returned is borrowed from m_edit.
    const bool wasReceipt = GetRecNum() && m_edit->oldT->GetMaster()->GetView() == TVIEW_ITEMRECEIPT;
    return wasReceipt && GetTViewType() == TVIEW_BILL ? m_edit->oldT : nullptr;
}

bool CPostedPurchase::MovesUsedGoods() const {
    const TransTag* receipt = BilledReceipt();
    return receipt && WasNeededBefore(*receipt, GetDate());
}

// Whoever has typed an account on another line than that of the amount thinks that it counts there.
bool CPostedPurchase::AreLinesWithoutAmountMeant() {
    constexpr int32_t kAskNoAmount = 91;
    if (IsZero(GetAmount())) return true;
    for (int32_t row = 0; const CTarget* line = GetAccntOnlyTarget(row); ++row) {
        const CAccnt& account = line->GetAccnt();
        // Stored lines aren't asked about again. The first line that is left asks, and its answer
        // stands for all the others.
        if (account.IsNotValid() || IsNonZero(line->GetAmount()) || line->GetRecNum()) continue;
        Util::TString question;
        question.FormatParams(HostText(kTextsTransactionQuestions, kAskNoAmount + 1), account.GetName());
        return GetConfirm()->Ask(kAskNoAmount, question) == kConfirmYes;
    }
    return true;
}

HRESULT CPostedPurchase::AskBeforeSave() {
    constexpr int32_t kAskGoodsDay = 39;
    if (!AreLinesWithoutAmountMeant()) return kErrTold;
    if (!MovesUsedGoods()) return kOk;
    const DateType32 came = m_edit->oldT->GetMaster()->GetDate();
    Util::TString question;
    question.FormatParams(HostText(kTextsTransactionQuestions, kAskGoodsDay + 1), DateToString(came),
                          DateToString(GetDate()));
    if (GetConfirm()->Ask(kAskGoodsDay, question) != kConfirmYes) return kOk;
    // Read before SetDate, which can count them anew. With goods from the 3rd on a bill of the
    // 10th that is due on the 30th, the date becomes the 3rd and the due date stays the 30th.
    const DateType32 written = GetDate(), due = GetDueDate(),
                     discount = LastDayOfDiscount(*Trans().GetTarget(0));
    if (HRESULT refused = SetDate(came); FAILED(refused)) return refused;
    Source().SetDueDate(due);  // both count from the day on which the vendor wrote his bill
    GetMaster()->SetDiscountDate(discount.IsZero() ? written : discount);
    return PreLockValidate();
}

// --- Becoming another kind ---

HRESULT CPostedPurchase::ConvertFromOtherKind(CTransaction* other) {
    auto* from = dynamic_cast<CPostedPurchase*>(other);
    // A null pointer or an object of an unrelated class fails the cast. A bill can't become a
    // check, since their account types differ.
    if (!from || from == this || from->GetSourceType() != GetSourceType()) return kErrBadArgument;
    // Comes before TakeRecordOf, so that a refusal leaves the record of this object as it was.
    if (HRESULT refused = MayConvert(*from); FAILED(refused)) return refused;
    TakeRecordOf(*from);
    // Pairs by row, which works because the lines have just been copied from `from`.
    for (int32_t row = 0; CPurchaseItemTarget* line = GetPurchaseItemTarget(row); ++row)
        line->TakeNoteOfCost(*from->GetPurchaseItemTarget(row));
    if (from->GetLineSign() != GetLineSign()) ReverseLines();
    LinesHaveChanged();
    Converted();
    // Whatever the steps above did to this flag, it ends as it was on `from`.
    SetUserHasModified(m_beforeConversion.isModified);
    return kOk;
}

HRESULT CPostedPurchase::MayConvert(CPostedPurchase& from) const {
    if (from.GetLineSign() != GetLineSign() && from.HasPurchaseOrderLinks()) return kErrKindIsOrdered;
    if (!from.GetRecNum()) return kOk;
    if (HRESULT refused = HeldBackBy(from.GetRecNum(), from.GetTViewType()); FAILED(refused)) return refused;
    const TargType& stored = *from.GetTEditHandle()->oldT->GetTarget(0);
    // Between bill and credit the save frees what was applied; a receipt would stay paid.
    const auto canBePaid = [](TViewType view) { return view == TVIEW_BILL || view == TVIEW_BILLREFUND; };
    // A bill of -100 with 30 paid has -70 open, which differs from its amount, so it can't become
    // a receipt.
    if (canBePaid(from.GetTViewType()) && !canBePaid(GetTViewType()) &&
        OpenTargetBalance(&stored, 1) != stored.GetForeignAmount())
        return kErrKindIsPaid;
    return from.CheckEditable(nullptr);
}

void CPostedPurchase::TakeRecordOf(CPostedPurchase& from) {
    const TViewType view = GetTViewType();
    TEditTag& theirs = *from.GetTEditHandle();
    m_edit->bits.word1 &= ~TEditBits::kSkipNextFill;
    Revert();
    // Begun usually turns automatic calculation off for a stored purchase, so there only a
    // remembered choice tells that the amount was typed.
    const bool isAmountTyped =
        !from.GetIsAutoCalculateAmount() && (!from.GetRecNum() || from.GetChoices().Has("GetAmount"));
    m_beforeConversion = {theirs.savedView, from.GetUserHasModified(), isAmountTyped,
                          std::make_shared<TransTag>()};
    m_beforeConversion.start->CopyFrom(theirs.oldT);
    DetachAllClasses(m_edit, true);
    m_edit->t->CopyFrom(theirs.t);
    m_edit->oldT->CopyFrom(theirs.oldT);
    m_edit->type = theirs.type;
    m_edit->savedView = theirs.savedView;
    m_edit->checkedActions = theirs.checkedActions;
    m_edit->bits = theirs.bits;
    // Has to follow the copying of the bits, which would overwrite it. `from` loses the same flag,
    // so that its next load reads its record anew.
    m_edit->bits.word1 |= TEditBits::kSkipNextFill;
    theirs.bits.word1 &= ~TEditBits::kSkipNextFill;
    std::swap(m_edit->memTrans, theirs.memTrans);
    // Only the current record gets the new view. oldT keeps the one it was stored with, which
    // BilledReceipt needs.
    for (int32_t index = 0; TargType* line = Trans().GetTarget(index); ++index) line->SetView(view);
    GetMaster()->SetView(view);

    // The user was asked for his rights when the other one was locked.
    m_edit->bits.word3 = (m_edit->bits.word3 & ~TEditBits::kLockedForEditing) | TEditBits::kLockingCopy;
    PasswordDisable();
    if (GetRecNum()) CheckEditable(nullptr);
    PasswordEnable();
    m_edit->bits.word3 &= ~TEditBits::kLockingCopy;
}

void CPostedPurchase::ReverseLines() {
    // A value without a figure stays as it is, so that an empty field remains empty.
    auto reversed = [](const BalType& value) { return value.HasFigure() ? -value : value; };
    for (int32_t index = 0; TargType* line = Trans().GetTarget(index); ++index) {
        line->SetForeignAmount(reversed(line->GetForeignAmount()));
        line->SetAmount(reversed(line->GetAmount()));
        line->SetQuantity(reversed(line->GetQuantity()));
        line->SetIncludedTax(reversed(line->GetIncludedTax()));
        line->SetTaxableAmount(reversed(line->GetTaxableAmount()));
    }
}

// An amount that was brought along, and is not that of the lines, counts as typed. That of a receipt is only
// what its bill was expected to be.
void CPostedPurchase::Begun() {
    CPurchaseTransaction::Begun();
    // Emptied as it is read, so that a later load without a conversion finds nothing to put back.
    const BeforeConversion before = std::exchange(m_beforeConversion, {});
    if (HasItemTable()) {
        SetIsAutoCalculateAmount((!GetRecNum() || BilledReceipt()) && !before.isAmountTyped &&
                                 IsZero(RestOf(Trans())));
    }
    if (before.view == TVIEW_ANY || GetRecNum()) return;
    // Only a converted purchase that was never saved gets here. It is given back the starting
    // point that `from` had, so that changes are still measured against that.
    m_edit->savedView = before.view;
    m_edit->oldT->CopyFrom(before.start.get());
    SetUserHasModified(before.isModified);
}

// --- On payables ---

HRESULT CPayablePurchase::ValidateName(const CName& vendor) const {
    // Leaves out the currency test of CPostedPurchase, which would refuse a vendor in another
    // currency before TakeUpName could move the bill to a payables account that fits him.
    if (HRESULT refused = CPurchaseTransaction::ValidateName(vendor); FAILED(refused)) return refused;
    return vendor.IsValid() && vendor.GetType() != kNameVendor ? kErrNoVendor : kOk;
}

HRESULT CPayablePurchase::Validate() const {
    if (GetName().IsNotValid()) return kErrNoVendor;
    if (!EnhancedReceiving::KeepsWhatIsMatched(Trans(), *m_edit->oldT)) return kErrMatched;
    return CPostedPurchase::Validate();
}

// The one before may have left the account of its vendor's currency.
void CPayablePurchase::SetDefaults() {
    if (GetAccount().GetType() != kAccntPayable || GetAccount().IsForeignCurrency())
        Source().SetAccnt(UsualPayables(GetTViewType(), GetHomeCurrency()));
}

// What nothing was paid of yet costs what it does on its day.
bool CPayablePurchase::HasRateOfDay() const {
    // An open balance equal to the amount means that nothing has been applied.
    return CPostedPurchase::HasRateOfDay() || OpenTargetBalance(&Source(), 1) == GetAmount();
}

void CPayablePurchase::TakeUpName() {
    CPostedPurchase::TakeUpName();
    const CCurrency currency = GetCurrencyHelper()->GetCurrency();
    // A vendor in euros on home-currency payables gets the payables account for euros; where the
    // currency fits, the account stays.
    if (GetSourceType() != kAccntPayable || CurrencyOf(GetAccount()) == currency) return;
    SetAccount(UsualPayables(GetTViewType(), currency));
}

// --- One line of an order in several lots ---

HRESULT CPostedPurchase::SplitItemLine(int32_t row, const BalType& quantity) {
    const LinesEdit edit(this);
    if (HRESULT refused = InsertTargetAt(row + 1); FAILED(refused)) return refused;
    // Both references are taken only after the insertion, which can move the lines.
    const TargType& from = ItemLine(row);
    TargType& copy = ItemLine(row + 1);
    TransLock* lock = nullptr;
    const uint32_t ordered = from.GetTargToLink(&lock);
    copy.CopyContent(from);
    copy.SetTargToLink(ordered, lock, from.GetTargToLinkView());
    copy.SetLinkType(from.GetLinkType());
    copy.SetIsReceipt(true);
    CItemTarget& line = *GetItemTarget(row + 1);
    line.SetSerialNumber("");
    line.SetExpirationDate({});
    // Only the new row gets a quantity. Splitting 4 off a row of 10 leaves that row at 10 until
    // the caller lowers it.
    return line.SetQuantity(quantity);
}
