#include "host/documents/postingmodel/transfer.h"

#include <charconv>
#include <cmath>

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

uint32_t CurrencyOf(const CAccnt& account) {
    return account.IsValid() ? uint32_t(account.GetCurrency().GetRecNum()) : 0;
}

// Receivables and payables move by invoices, bills and their payments; income and expenses hold no money.
HRESULT ValidateSide(const CAccnt& account, HRESULT otherwise) {
    if (account.IsNotValid()) return kOk;
    if (HRESULT refused = ValidateElement(account); FAILED(refused)) return refused;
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
HRESULT CTransfer::SetFromAccount(const CAccnt& account, CBFunctor0 except) {
    const auto store = [&] {
        if (CurrencyOf(account) != GetFromCurrencyRecNum()) GetChoices().Remove("GetBankRate");
        Source().SetAccnt(account);
    };
    return Put("GetFromAccount", except, GetFromAccount(), account, store, ValidateFromAccount(account));
}

const CAccnt& CTransfer::GetToAccount() const {
    return Destination().GetAccnt();
}
HRESULT CTransfer::ValidateToAccount(const CAccnt& account) const {
    return ValidateSide(account, kErrTransferToAccount);
}
HRESULT CTransfer::SetToAccount(const CAccnt& account, CBFunctor0 except) {
    const auto store = [&] {
        if (CurrencyOf(account) != GetToCurrencyRecNum()) GetChoices().Remove("GetBankRate");
        Destination().SetAccnt(account);
    };
    return Put("GetToAccount", except, GetToAccount(), account, store, ValidateToAccount(account));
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
HRESULT CTransfer::SetAmount(const BalType& amount, CBFunctor0 except) {
    return SetTransferAmount(-amount, except);
}

uint32_t CTransfer::GetFromCurrencyRecNum() const {
    return CurrencyOf(GetFromAccount());
}
uint32_t CTransfer::GetToCurrencyRecNum() const {
    return CurrencyOf(GetToAccount());
}

bool CTransfer::FitsAccounts(const CCurrency& currency) const {
    const uint32_t number = uint32_t(currency.GetRecNum());
    return currency.IsHomeCurrency() || number == GetFromCurrencyRecNum() || number == GetToCurrencyRecNum();
}

// In foreign money the rate of the bank can be typed, whichever way that goes; of two foreign accounts, the
// one that it reaches counts. What was chosen or recorded was agreed on, and stays as long as it fits.
void CTransfer::FollowAccounts() {
    CCurrencyHelper& helper = *GetCurrencyHelper();
    const TransTag* stored = GetStored();
    const bool isRecorded = stored && stored->GetMaster()->GetCurrency() == helper.GetCurrency();
    const bool isAgreed = isRecorded || GetChoices().Has("GetCurrency");
    if (isAgreed && FitsAccounts(helper.GetCurrency())) return;
    GetChoices().Remove("GetCurrency");
    const Choices::Putting proposals(GetChoices(), Choices::kProposals);
    const CAccnt& account = GetToAccount().IsForeignCurrency() ? GetToAccount() : GetFromAccount();
    helper.ChooseCurrency(account.IsForeignCurrency() ? account.GetCurrency() : GetHomeCurrency());
}

// --- Between two foreign accounts ---

CCurrency CTransfer::GetRateCurrency() const {
    const CCurrency own = GetCurrencyHelper()->GetCurrency();
    for (const CAccnt* side : {&GetFromAccount(), &GetToAccount()}) {
        const bool isOther = side->IsForeignCurrency() && !(side->GetCurrency() == own);
        if (isOther && !own.IsHomeCurrency()) return side->GetCurrency();
    }
    return GetHomeCurrency();
}

bool CTransfer::IsAsRecorded() const {
    const TransTag* stored = GetStored();
    return stored && stored->GetMaster()->GetCurrency() == GetCurrencyHelper()->GetCurrency() &&
           CurrencyOf(stored->GetTarget(0)->GetAccnt()) == GetFromCurrencyRecNum() &&
           CurrencyOf(stored->GetTarget(1)->GetAccnt()) == GetToCurrencyRecNum();
}

namespace {

// With as many digits as a bank writes.
float RateOf(double one, double other) {
    constexpr int kDigits = 6;
    char text[32];
    const auto written =
        std::to_chars(text, std::end(text), one / other, std::chars_format::general, kDigits);
    float rate = 1;
    std::from_chars(text, written.ptr, rate);
    return rate;
}

float RateMoved(const TransTag& recorded) {
    const bool isSource =
        !(recorded.GetTarget(0)->GetAccnt().GetCurrency() == recorded.GetMaster()->GetCurrency());
    const TargType& other = *recorded.GetTarget(isSource ? 0 : 1);
    return RateOf(double(other.GetAccntAmount().Figure()), double(other.GetForeignAmount().Figure()));
}

}  // namespace

// Until somebody types it, it is what both are worth at home.
float CTransfer::GetBankRate() const {
    const CCurrencyHelper& helper = *GetCurrencyHelper();
    if (!IsBetweenForeign()) return helper.GetExchangeRate();
    if (const float rate = GetMaster()->GetCrossRate(); rate > 0) return rate;
    if (IsAsRecorded() && IsNonZero(GetStored()->GetTarget(1)->GetForeignAmount()))
        return RateMoved(*GetStored());
    return RateOf(helper.GetExchangeRate(), GetNearestExchangeRate(GetRateCurrency().GetRecNum(), GetDate()));
}
HRESULT CTransfer::ValidateBankRate(float rate) const {
    if (!IsBetweenForeign()) return GetCurrencyHelper()->ValidateExchangeRate(rate);
    return std::isfinite(rate) && rate > 0 ? kOk : kErrNoRate;
}
HRESULT CTransfer::SetBankRate(float rate, CBFunctor0 except) {
    if (!IsBetweenForeign()) return GetCurrencyHelper()->SetExchangeRate(rate, except);
    return Put(
        "GetBankRate", except, GetBankRate(), rate, [&] { PutCrossRate(rate); }, ValidateBankRate(rate));
}

// By it the one currency says what the other is worth at home, if nobody has said that yet.
void CTransfer::PutCrossRate(float rate) {
    GetMaster()->SetCrossRate(rate);
    CCurrencyHelper& helper = *GetCurrencyHelper();
    const int32_t other = GetRateCurrency().GetRecNum();
    if (FindNearestExchangeRate(helper.GetCurrency().GetRecNum(), GetDate()) ||
        !FindNearestExchangeRate(other, GetDate()))
        return;
    const Choices::Putting proposals(GetChoices(), Choices::kProposals);
    helper.SetExchangeRate(rate * GetNearestExchangeRate(other, GetDate()));
}

// What was recorded between the same currencies was agreed on.
void CTransfer::TakeUpCrossRate() {
    if (!GetChoices().Has("GetBankRate"))
        GetMaster()->SetCrossRate(IsAsRecorded() ? GetStored()->GetMaster()->GetCrossRate() : 0);
    Tell("GetBankRate");
}

// The account that the money leaves is preset; who chooses the other one has begun a transfer.
bool CTransfer::IsContent(const char* getter) const {
    std::string_view name = getter;
    return name == "GetToAccount" || name == "GetTransferAmount" || KindOf::IsContent(getter);
}

void CTransfer::Stored(const char* getter) {
    KindOf::Stored(getter);
    const std::string_view stored = getter;
    if (stored == "GetCurrency") GetChoices().Remove("GetBankRate");
    if (stored == "GetCurrency" || stored == "GetFromAccount" || stored == "GetToAccount") TakeUpCrossRate();
    if (stored == "GetDate") Tell("GetBankRate");
    if (stored == "GetFromAccount") Tell("GetAccount");
    if (stored == "GetTransferAmount") Tell("GetAmount");
}

// Of the accounts that the money moves between now and didn't before.
std::vector<CCurrency> CTransfer::FindCurrenciesWithoutRate() const {
    std::vector<CCurrency> found;
    for (int32_t n = 0; n < 2; ++n) {
        const CAccnt& account = Trans().GetTarget(n)->GetAccnt();
        const TargType* stored = GetRecNum() ? m_edit->oldT->GetTarget(n) : nullptr;
        const CCurrency currency = account.GetCurrency();
        const bool isTyped =
            GetCurrencyHelper()->IsRateTyped() && currency == GetCurrencyHelper()->GetCurrency();
        const bool isKnown = isTyped || (stored && stored->GetAccnt() == account) ||
                             FindNearestExchangeRate(currency.GetRecNum(), GetDate());
        if (account.IsForeignCurrency() && !isKnown) found.push_back(currency);
    }
    if (!IsBetweenForeign() || !GetMaster()->GetCrossRate()) return found;
    return found.size() < 2 ? std::vector<CCurrency>() : std::vector{GetCurrencyHelper()->GetCurrency()};
}

HRESULT CTransfer::AskBeforeSave() {
    constexpr int32_t kAskOneToOne = 81, kAskOfBoth = 83;
    for (const CCurrency& currency : FindCurrenciesWithoutRate()) {
        Util::TString question;
        question.FormatParams(
            HostText(kTextsTransactionQuestions, IsBetweenForeign() ? kAskOfBoth : kAskOneToOne + 1),
            currency.GetName(), currency.GetCode(), GetHomeCurrency().GetCode());
        if (GetConfirm()->Ask(kAskOneToOne, question) != kConfirmYes) return kErrTold;
    }
    return KindOf::AskBeforeSave();
}

// Who has agreed to one to one isn't asked again.
bool CTransfer::StoreWithSave() {
    for (const CCurrency& currency : FindCurrenciesWithoutRate()) {
        if (!KeepExchangeRate(currency.GetRecNum(), GetDate(), 1)) return false;
    }
    return TakePaymentsAlong(*m_edit->oldT, Trans());
}

HRESULT CTransfer::Validate() const {
    const CAccnt &from = GetFromAccount(), &to = GetToAccount();
    if (from.IsNotValid()) return kErrTransferNoFrom;
    if (to.IsNotValid()) return kErrTransferNoTo;
    if (from == to) return kErrTransferSameAccount;
    if (HRESULT refused = ValidateFromAccount(from); FAILED(refused)) return refused;
    if (HRESULT refused = ValidateToAccount(to); FAILED(refused)) return refused;
    if (IsZero(GetTransferAmount())) return kErrTransferNoAmount;
    if (HRESULT refused = ValidateTransferAmount(GetTransferAmount()); FAILED(refused)) return refused;
    if (!FitsAccounts(GetCurrencyHelper()->GetCurrency())) return kErrTransferCurrency;
    return ValidateBankRate(GetBankRate());
}
