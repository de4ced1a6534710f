// A deposit is made in one currency: that of a foreign account, or any on an account in the home currency.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/commonkit/filters.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "src/banking/deposit.h"
#include "src/banking/depositobjects.h"
#include "src/framework/currencies.h"

using namespace DepositObjects;

namespace {

// Limits the currency field to the currency of a foreign account. The old filter goes first, so
// that after a change from a foreign account to one in the home currency the list is open again.
void OfferCurrenciesOf(const CAccnt& account, FormObjTag* field) {
    FOEditRemoveFilter(field, kCurrencyFilter);
    if (!account.IsForeignCurrency()) return;
    auto* filter = new CurrencySelectionFilter;
    filter->SetFilterType(kOnlyListed);
    filter->AddRecNumToList(account.GetCurrency().GetRecNum());
    FOEditAddFilter(field, filter);
}

}  // namespace

// Payments keep the currency in which they were received.
HRESULT CDepositForm::ValidateCurrency(const CCurrency& currency) const {
    // The currency is held fast by payments among the lines, and an invalid one is treated the
    // same way. Choosing the current currency again still succeeds, since nothing would change.
    const bool isFixed = currency.IsNotValid() || DepositHasPayments(GetTransaction()->GetTEditHandle());
    return isFixed && !(currency == GetCurrency()) ? kErrDepositLineCurrency : kOk;
}
HRESULT CDepositForm::SetCurrency(const CCurrency& currency, CBFunctor0 except) {
    // The check comes first, so a refused currency leaves the deposit as it was and the caller
    // gets the error.
    const HRESULT refused = ValidateCurrency(currency);
    return FAILED(refused) ? refused
                           : GetTransaction()->GetCurrencyHelper()->ChooseCurrency(currency, except);
}

void CDepositForm::SetupMultiCurrencyFields() {
    FormWinTag* window = GetHFormWin();
    const bool isForeign = !GetCurrency().IsHomeCurrency();
    for (int16_t object : {kCurrencyLabel, kCurrency})
        FormWinSetObjShown(window, object, HasSeveralCurrencies());
    // Shown or hidden before the return below, so that these fields also disappear where there is
    // just one currency.
    for (int16_t object : {kRateLabel, kRate, kHomeTotal}) FormWinSetObjShown(window, object, isForeign);
    if (!HasSeveralCurrencies()) return;

    OfferCurrenciesOf(GetTransaction()->GetAccount(), GetFormObjHandle(kCurrency));
    FormWinSetObjTitle(window, kRateLabel, ExchangeRateLabel(GetCurrency()));
    TableSetColumnTitle(GetTableHandle(kTable), kAmountColumn,
                        DepositText(kTextAmountIn, GetCurrency().GetCode()), 1);
    // The currency code beside these fields comes from OnGetFieldCustomStaticText, so they are
    // redrawn even if their values are the same.
    for (int16_t object : {kCurrency, kRate, kCashBackAmount, kSubtotal, kTotal, kHomeTotal}) {
        FormWinRefreshObj(window, object);
    }
}

FOEditCustomStaticTextStyleTag CDepositForm::OnFieldHasCustomStaticText(int16_t objId) {
    if (!HasSeveralCurrencies()) return kNoStaticText;
    const bool isAmount =
        objId == kTotal || objId == kCashBackAmount || objId == kSubtotal || objId == kHomeTotal;
    return isAmount ? kBeforeAmount : objId == kRate ? kAfterLabel : kNoStaticText;
}

bool CDepositForm::OnGetFieldCustomStaticText(int16_t objId, Util::TString& text) {
    // For a deposit in euros in a company that keeps its books in dollars, the total, subtotal and
    // cash back carry EUR, while the rate and the home total carry USD.
    text = (objId == kRate || objId == kHomeTotal ? GetHomeCurrency() : GetCurrency()).GetCode();
    return true;
}
