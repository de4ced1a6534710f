/*
 * Keeps a transfer as two lines with opposite amounts and checks, prices and saves it. The setters
 * hand Put the old value, the new one, a function that stores it and the result of the validation.
 * FollowAccounts then fits the currency to the accounts chosen. For a save, Validate judges the
 * whole transfer, AskBeforeSave asks about currencies without a rate, and StoreWithSave records a
 * rate of one for them and takes the linked payments along. Both of these rely on
 * FindCurrenciesWithoutRate, so what is asked and what is stored follow the same test.
 */
#include "host/documents/postingmodel/transfer.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/paymentstransferred.h"
#include "host/documents/postingmodel/target.h"
#include "host/ground/base/choices.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

const TransactionKind kTransfer = TransactionKind::Of<CTransfer>({TVIEW_TRANSFER});

// Gives 0 for a side without an account, so such a side has no currency of its own to compare
// with.
uint32_t CurrencyOf(const CAccnt& account) {
    return account.IsValid() ? uint32_t(account.GetCurrency().GetRecNum()) : 0;
}

// Receivables and payables move by invoices, bills and their payments; income and expenses hold no money.
HRESULT ValidateSide(const CAccnt& account, HRESULT otherwise) {
    // An empty side passes, so that an account can be cleared while editing; Validate refuses it
    // by itself before a save.
    if (account.IsNotValid()) return kOk;
    if (HRESULT refused = ValidateElement(account); FAILED(refused)) return refused;
    // The caller passes its own code as the last resort, so the message can tell which side has
    // the wrong type of account.
    bool canBeTransferred = DoAccntTypesMatch(account.GetType(), KxEnumerations::kAccntsTransferable);
    return canBeTransferred ? kOk : otherwise;
}

}  // namespace

std::unique_ptr<CCurrencyHelper> CTransfer::NewCurrencyHelper() {
    return std::make_unique<CTransferCurrencyHelper>(this);
}

// The second side is there from the start, without an account until one is chosen.
TargType& CTransfer::Destination() const {
    TransTag* trans = GetTEditHandle()->t;
    if (!trans->GetTarget(1)) SetTotTargets(&trans, 1);
    return *trans->GetTarget(1);
}
void CTransfer::SetDefaults() {
    Destination();
}

const CAccnt& CTransfer::GetFromAccount() const {
    return Source().GetAccnt();
}
HRESULT CTransfer::ValidateFromAccount(const CAccnt& account) const {
    return ValidateSide(account, kErrTransferFromAccount);
}
// The getter's name is passed as text, and Stored and IsContent compare with the same text, so
// renaming it means changing all of them. The validation is an argument and has therefore run
// before Put begins.
HRESULT CTransfer::SetFromAccount(const CAccnt& account, CBFunctor0 except) {
    return Put(
        "GetFromAccount", except, GetFromAccount(), account, [&] { Source().SetAccnt(account); },
        ValidateFromAccount(account));
}

const CAccnt& CTransfer::GetToAccount() const {
    return Destination().GetAccnt();
}
HRESULT CTransfer::ValidateToAccount(const CAccnt& account) const {
    return ValidateSide(account, kErrTransferToAccount);
}
HRESULT CTransfer::SetToAccount(const CAccnt& account, CBFunctor0 except) {
    return Put(
        "GetToAccount", except, GetToAccount(), account, [&] { Destination().SetAccnt(account); },
        ValidateToAccount(account));
}

const BalType& CTransfer::GetTransferAmount() const {
    return Destination().GetForeignAmount();
}
HRESULT CTransfer::ValidateTransferAmount(const BalType& amount) const {
    return amount.IsNegative() ? kErrTransferNegative : ValidateAmount(amount);
}
HRESULT CTransfer::SetTransferAmount(const BalType& value, CBFunctor0 except) {
    const BalType amount = Qnty2Bal(value);
    auto store = [&] {
        Destination().SetAllAmounts(amount);
        Source().SetAllAmounts(-amount);
    };
    return Put("GetTransferAmount", except, GetTransferAmount(), amount, store,
               ValidateTransferAmount(amount));
}

HRESULT CTransfer::SetAccount(const CAccnt& account, CBFunctor0 except) {
    return SetFromAccount(account, except);
}
// The header shows the side that the money leaves, hence the turned sign: -250 there is a transfer
// of 250, while 250 becomes -250 and fails with kErrTransferNegative.
HRESULT CTransfer::SetAmount(const BalType& amount, CBFunctor0 except) {
    return SetTransferAmount(-amount, except);
}

uint32_t CTransfer::GetFromCurrencyRecNum() const {
    return CurrencyOf(GetFromAccount());
}
uint32_t CTransfer::GetToCurrencyRecNum() const {
    return CurrencyOf(GetToAccount());
}

// The home currency fits whatever the accounts are; a foreign one has to belong to one of the two
// sides.
bool CTransfer::FitsAccounts(const CCurrency& currency) const {
    const uint32_t number = uint32_t(currency.GetRecNum());
    return currency.IsHomeCurrency() || number == GetFromCurrencyRecNum() || number == GetToCurrencyRecNum();
}

// It is in the currency of the account that it reaches. What was chosen or recorded was agreed on, and stays
// as long as it fits.
void CTransfer::FollowAccounts() {
    CCurrencyHelper& helper = *GetCurrencyHelper();
    const TransTag* stored = GetStored();
    // Counts as recorded only while the currency is still the stored one; a currency changed since
    // then needs a choice of its own to stay.
    const bool isRecorded = stored && stored->GetMaster()->GetCurrency() == helper.GetCurrency();
    const bool isAgreed = isRecorded || GetChoices().Has("GetCurrency");
    if (isAgreed && FitsAccounts(helper.GetCurrency())) return;
    // The old choice no longer fits, and left in place it would make the next proposal look agreed
    // on.
    GetChoices().Remove("GetCurrency");
    // A named object, so that it lasts until ChooseCurrency below has run.
    const Choices::Putting proposals(GetChoices(), Choices::kProposals);
    // The side that the money reaches leads; the other one decides only while that is empty. From
    // a dollar account to a euro account, with dollars as home currency, this proposes euros.
    const CAccnt& account = GetToAccount().IsValid() ? GetToAccount() : GetFromAccount();
    helper.ChooseCurrency(account.IsForeignCurrency() ? account.GetCurrency() : GetHomeCurrency());
}

// The account that the money leaves is preset; who chooses the other one has begun a transfer.
bool CTransfer::IsContent(const char* getter) const {
    std::string_view name = getter;
    return name == "GetToAccount" || name == "GetTransferAmount" || KindOf::IsContent(getter);
}

// The header's account and amount are views of the same line, so whoever listens to those has to
// be told as well when the transfer's own properties change.
void CTransfer::Stored(const char* getter) {
    KindOf::Stored(getter);
    if (getter == std::string_view("GetFromAccount")) Tell("GetAccount");
    if (getter == std::string_view("GetTransferAmount")) Tell("GetAmount");
}

// Of the accounts that the money moves between now and didn't before.
std::vector<CCurrency> CTransfer::FindCurrenciesWithoutRate() const {
    // A side needs no question if its account is in the home currency, if the rate was typed for
    // that currency, if the stored transfer had the same account on that line, or if a rate is
    // found for the date.
    std::vector<CCurrency> found;
    for (int32_t n = 0; n < 2; ++n) {
        const CAccnt& account = Trans().GetTarget(n)->GetAccnt();
        const TargType* stored = GetRecNum() ? m_edit->oldT->GetTarget(n) : nullptr;
        const CCurrency currency = account.GetCurrency();
        // The typed rate belongs to the transaction's currency alone. Between two accounts in
        // different foreign currencies, the other one still needs a rate of its own.
        const bool isTyped =
            GetCurrencyHelper()->IsRateTyped() && currency == GetCurrencyHelper()->GetCurrency();
        const bool isKnown = isTyped || (stored && stored->GetAccnt() == account) ||
                             FindNearestExchangeRate(currency.GetRecNum(), GetDate());
        if (account.IsForeignCurrency() && !isKnown) found.push_back(currency);
    }
    return found;
}

HRESULT CTransfer::AskBeforeSave() {
    constexpr int32_t kAskOneToOne = 81;
    for (const CCurrency& currency : FindCurrenciesWithoutRate()) {
        Util::TString question;
        // The text is number 82, one after the number 81 under which the question is asked.
        question.FormatParams(HostText(kTextsTransactionQuestions, kAskOneToOne + 1), currency.GetName(),
                              currency.GetCode(), GetHomeCurrency().GetCode());
        // Any answer but yes ends the save, and the remaining currencies aren't asked about.
        if (GetConfirm()->Ask(kAskOneToOne, question) != kConfirmYes) return kErrTold;
    }
    return KindOf::AskBeforeSave();
}

// Who has agreed to one to one isn't asked again.
bool CTransfer::StoreWithSave() {
    // The first rate that can't be kept ends this with false, before any payment is taken along.
    for (const CCurrency& currency : FindCurrenciesWithoutRate()) {
        if (!KeepExchangeRate(currency.GetRecNum(), GetDate(), 1)) return false;
    }
    return TakePaymentsAlong(*m_edit->oldT, Trans());
}

// The order matters: the checks of each side accept an empty account, so both must be known to be
// there first. Zero has its own code because the check of the amount looks for a negative one.
HRESULT CTransfer::Validate() const {
    const CAccnt &from = GetFromAccount(), &to = GetToAccount();
    if (from.IsNotValid()) return kErrTransferNoFrom;
    if (to.IsNotValid()) return kErrTransferNoTo;
    if (from == to) return kErrTransferSameAccount;
    if (HRESULT refused = ValidateFromAccount(from); FAILED(refused)) return refused;
    if (HRESULT refused = ValidateToAccount(to); FAILED(refused)) return refused;
    if (IsZero(GetTransferAmount())) return kErrTransferNoAmount;
    if (HRESULT refused = ValidateTransferAmount(GetTransferAmount()); FAILED(refused)) return refused;
    // Checked again here because an account may have changed after the currency was chosen.
    if (!FitsAccounts(GetCurrencyHelper()->GetCurrency())) return kErrTransferCurrency;
    return GetCurrencyHelper()->ValidateExchangeRate(GetCurrencyHelper()->GetExchangeRate());
}
