// The currency of a bill, check or charge as its form shows it: codes beside the amounts, the exchange rate,
// the amount at home, and warnings about lines that don't fit.

#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/currencies.h"
#include "src/payables/payableform.h"

using namespace PayableObjects;

bool CPayableForm::UseMultiCurrency() const {
    // The methods below ask this and not HasSeveralCurrencies, so that a form can opt out of
    // currencies as a whole, as CItemReceiptForm does when it only counts.
    return HasSeveralCurrencies();
}

void CPayableForm::DisplayTotals() {
    CPurchaseTransactionItemEditForm::DisplayTotals();
    if (UseMultiCurrency()) FormMgrRefreshObj(GetOwnManager(), kHomeAmount);
}

void CPayableForm::SetupMultiCurrencyFields() {
    constexpr int16_t kColumnTitles = 9950, kAmountTitle = 20;
    // Two questions are kept apart. With several currencies in use, a bill in the home currency
    // still gets its codes and titles, but no rate and no home amount, which would only repeat the
    // amount.
    const bool isForeign = UseMultiCurrency() && !GetCurrency().IsHomeCurrency();
    ShowObjects({kRateLabel, kExchangeRate, kHomeAmount}, isForeign);
    // The return stands after the hiding, so that the three objects also disappear where
    // currencies are not used.
    if (!UseMultiCurrency()) return;

    const CCurrency currency = GetCurrency();
    const Util::TString title = HostText(kColumnTitles, kAmountTitle) + " (" + currency.GetCode() + ")";
    TableSetColumnTitle(ItemTable(), ItemColumn::kAmount, title.c_str(), 1);
    TableSetColumnTitle(OwnTable(kExpenses), ExpenseColumn::kAmount, title.c_str(), 1);
    SetObjectTitle(kRateLabel, ExchangeRateLabel(currency));
    // These fields have a currency code or the day of the rate beside them, which must follow the
    // new currency. The home amount is not among them because DisplayTotals refreshes it.
    for (int16_t object :
         std::initializer_list<int16_t>{kAmount, kPayee, kAccount, kExchangeRate, kBalance, kDate})
        FormMgrRefreshObj(GetOwnManager(), object);
    DisplayTotals();
}

FOEditCustomStaticTextStyleTag CPayableForm::OnFieldHasCustomStaticText(int16_t objId) {
    if (!UseMultiCurrency()) return kNoStaticText;
    if (objId == kAmount || objId == kHomeAmount || objId == kBalance) return kBeforeAmount;
    if (objId == kDate && !DayOfRate(*GetTransaction()).IsEmpty()) return kAfterLabel;
    if (objId == kAccount && Posted().GetSourceType() != KxEnumerations::kAccntPayable) return kAfterLabel;
    return objId == kPayee || objId == kExchangeRate ? kAfterLabel : kNoStaticText;
}

bool CPayableForm::OnGetFieldCustomStaticText(int16_t objId, Util::TString& text) {
    // The date shows a day and not a currency, so it must return before the currency is looked up.
    if (objId == kDate) return text = DayOfRate(*GetTransaction()), true;
    int32_t currency = 0;
    OnGetFieldCurrencyInfo(objId, currency);
    // Without a payee the lookup would still give the transaction's currency, and its code would
    // stand beside an empty field.
    const bool isOfNobody = objId == kPayee && GetName().IsNotValid();
    text = isOfNobody ? "" : CCurrency(currency).GetCode();
    return true;
}

bool CPayableForm::OnGetFieldCurrencyInfo(int16_t objId, int32_t& recNum) {
    // The rate is itself an amount of home currency, so it goes with the home amount. For a check
    // in euros from a dollar account at a dollar company, the amount gets EUR, and the account,
    // the balance and the rate get USD.
    const bool isAtHome = objId == kHomeAmount || objId == kExchangeRate;
    const bool isOfAccount = objId == kAccount || objId == kBalance;
    recNum = (isAtHome      ? GetHomeCurrency()
              : isOfAccount ? GetTransaction()->GetAccount().GetCurrency()
                            : GetCurrency())
                 .GetRecNum();
    return true;
}

void CPayableForm::OnCurrencyChanged() {
    constexpr int32_t kRateChangesCosts = 2339;
    const CTransaction* purchase = GetTransaction();
    SetupMultiCurrencyFields();
    // The message is about costs on item lines, so it waits until there is an amount and at least
    // one such line, and is not shown once the user has been asked.
    if (UseMultiCurrency() && IsNonZero(purchase->GetAmount()) && purchase->GetItemTargetCount() > 0 &&
        !OneTimeMessageAsked(kRateChangesCosts)) {
        OneTimeMessage(nullptr, kRateChangesCosts, nullptr, nullptr, nullptr);
    }
}

// --- Lines on accounts of another currency ---

void CPayableForm::Warn(int32_t warning) {
    constexpr int16_t kWarnings = 2003;
    FormWinWarnMsg(GetKXWinInstance(), GetHFormWin(), 0, kWarnings, warning);
}

bool CPayableForm::WarnOfLineCurrency(const CTarget* line, const LineWarnings& warnings) {
    if (!UseMultiCurrency() || !line) return false;
    const CAccnt& account = line->GetAccnt();
    // A home account fits a transaction in whatever currency. With USD at home and a transaction
    // in EUR, a line on a USD or EUR account passes, and one on a GBP account brings the warning.
    if (account.IsNotValid() || !account.IsForeignCurrency() || account.GetCurrency() == GetCurrency())
        return false;
    Warn(GetName().IsValid() ? warnings.withPayee : warnings.withoutPayee);
    return true;
}

void CPayableForm::WarnOfLineCurrencies(const LineWarnings& warnings) {
    const CTransaction* purchase = GetTransaction();
    for (int32_t row = 0; row < purchase->GetNumAccntOnlyTargets(); ++row) {
        // Stops at the first warning, so that many misfit lines bring one message box. Only lines
        // that have just an account are looked at.
        if (WarnOfLineCurrency(purchase->GetAccntOnlyTarget(row), warnings)) return;
    }
}
