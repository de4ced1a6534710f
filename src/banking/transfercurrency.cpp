// A transfer between accounts of different currencies: its amount is in the money of one of them, or in the
// home currency, and the exchange rate gives what the other one gets or gives.

#include "host/books/commonkit/filters.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/banking/transfer.h"
#include "src/banking/transferobjects.h"
#include "src/framework/currencies.h"

using namespace TransferObjects;

// --- Choosing the currency ---

void CTransferForm::UpdateCurrencyFields(UpdateExchangeRateEnum mode, bool reset) {
    // With a single currency there is nothing to choose, and the currency fields that
    // SetupMultiCurrencyFields has hidden are left alone.
    if (!HasSeveralCurrencies()) return;
    // Has to come first, because a reset may change the currency, on which the rate and the online
    // check box below depend.
    FilterCurrencyDropdown(reset);
    UpdateExchangeRateField(mode);
    FormWinRefreshObj(GetHFormWin(), kRate);
    EnableOrDisableOnlineCheckbox();
}

// Offers the currencies of both accounts and the home currency. A reset proposes one of them.
void CTransferForm::FilterCurrencyDropdown(bool reset) {
    CTransfer& transfer = Transfer();
    const uint32_t from = transfer.GetFromCurrencyRecNum(), to = transfer.GetToCurrencyRecNum();
    const CCurrency home = PrefGetPrefHandle()->GetHomeCurrency();

    auto* filter = new CurrencySelectionFilter;
    filter->SetFilterType(kOnlyListed);
    // Zero stands for an account without a currency and is left out: from 3, to 0 and home 1 offer
    // 3 and 1. The same number may be passed twice, as when an account is kept in the home
    // currency.
    for (int32_t offered : {int32_t(from), int32_t(to), home.GetRecNum()}) {
        if (offered) filter->AddRecNumToList(offered);
    }
    FormObjTag* field = GetFormObjHandle(kCurrency);
    // The former filter goes first, or the field would still be restricted by the currencies of
    // the previous accounts.
    FOEditRemoveFilter(field, kCurrencyFilter);
    FOEditAddFilter(field, filter);
    if (!reset) return;

    // The transfer picks the currency from its accounts. The amount is refreshed because the
    // currency code beside it may now be another.
    transfer.FollowAccounts();
    FormWinRefreshObj(GetHFormWin(), kAmount);
}

// --- The rate ---

void CTransferForm::UpdateExchangeRateField(UpdateExchangeRateEnum mode) {
    CCurrencyHelper* helper = Transfer().GetCurrencyHelper();
    const CCurrency currency = helper->GetCurrency();
    // Nothing is done while the currency is the one handled last. The remembered number starts at
    // 0, so a currency numbered 0 counts as no change at first.
    if (uint32_t(currency.GetRecNum()) == m_lastCurrency) return;
    // Remembered before SetCurrency is called: if that reports a change, OnCurrencyChanged comes
    // back into this method and must find the currency already handled.
    m_lastCurrency = uint32_t(currency.GetRecNum());
    if (mode == UpdateExchangeRateEnum::kLookUpRate) helper->SetCurrency(currency, false, false, true);

    FormWinSetObjTitle(GetHFormWin(), kRateLabel, ExchangeRateLabel(currency));
    // The home currency needs no rate, so label and field can be used only for a foreign one.
    for (int16_t object : {kRateLabel, kRate})
        currency.IsHomeCurrency() ? FormWinDisableObj(GetHFormWin(), object)
                                  : FormWinEnableObj(GetHFormWin(), object);
}

void CTransferForm::OnCurrencyChanged() {
    for (int16_t object : {kAmount, kRate}) FormWinRefreshObj(GetHFormWin(), object);
    // Uses kShowRate so that answering a change does not set the currency on the helper once more.
    UpdateExchangeRateField(UpdateExchangeRateEnum::kShowRate);
    EnableOrDisableOnlineCheckbox();
}

void CTransferForm::OnDataChanged(int16_t objId) {
    // A rate typed by the user is passed on to the helper; edits of other fields need nothing
    // here.
    if (objId == kRate) Transfer().GetCurrencyHelper()->Update(true);
}

// Banks move only home currency, and what was sent stays as it is.
void CTransferForm::EnableOrDisableOnlineCheckbox() {
    const CCurrency& currency = Transfer().GetCurrencyHelper()->GetCurrency();
    bool isFixed = Transfer().GetOnlineState() == OLSTATE_SENT;
    // A transfer without a valid currency does not count as foreign, so the check box stays usable
    // until one is chosen. SetOnlineFields also switches this box, by the online state alone, so
    // the later of the two calls decides.
    bool isForeign = currency.IsValid() && !currency.IsHomeCurrency();
    isForeign || isFixed ? FormWinDisableObj(GetHFormWin(), kOnline)
                         : FormWinEnableObj(GetHFormWin(), kOnline);
}

// --- Which money is meant ---

void CTransferForm::SetupMultiCurrencyFields() {
    const bool hasMany = HasSeveralCurrencies();
    for (int16_t object : {kCurrencyLabel, kCurrency, kRateLabel, kRate})
        FormWinSetObjShown(GetHFormWin(), object, hasMany);
    FormWinSetObjShown(GetHFormWin(), kCurrencySign, !hasMany);
}

FOEditCustomStaticTextStyleTag CTransferForm::OnFieldHasCustomStaticText(int16_t objId) {
    if (!HasSeveralCurrencies()) return kNoStaticText;
    switch (objId) {
        case kFromAccount:
        case kToAccount:
        case kRate:
            return kAfterLabel;
        case kFromBalance:
        case kToBalance:
        case kAmount:
            return kBeforeAmount;
        default:
            return kNoStaticText;
    }
}

bool CTransferForm::OnGetFieldCustomStaticText(int16_t objId, Util::TString& text) {
    // The rate field shows the code of the home currency, whatever currency the transfer is in.
    int32_t currency = PrefGetPrefHandle()->GetHomeCurrency().GetRecNum();
    if (objId != kRate) {
        bool isAccount = objId == kFromAccount || objId == kToAccount;
        int16_t balance = objId == kFromAccount ? kFromBalance : kToBalance;
        // Account fields have no currency of their own in OnGetFieldCurrencyInfo, so they borrow
        // that of the balance beside them: kFromAccount asks as kFromBalance. The amount asks for
        // itself and gets the currency of the transfer.
        OnGetFieldCurrencyInfo(isAccount ? balance : objId, currency);
    }
    text = CCurrency(currency).GetCode();  // empty without a currency
    return true;
}

bool CTransferForm::OnGetFieldCurrencyInfo(int16_t objId, int32_t& currency) {
    CTransfer& transfer = Transfer();
    // Only the two balances follow their accounts; any other field gets the currency of the
    // transfer.
    currency = objId == kFromBalance ? int32_t(transfer.GetFromCurrencyRecNum())
               : objId == kToBalance ? int32_t(transfer.GetToCurrencyRecNum())
                                     : transfer.GetCurrencyHelper()->GetCurrency().GetRecNum();
    return true;
}
