// The accounts of the Pay Bills window: the payables account, whose currency is that of all its amounts, and
// the account that pays, with what will be left on it.

#include <algorithm>

#include "host/books/catalogmodel/accountfilters.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/accountcurrency.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/banklink/banklink.h"
#include "src/edit/sourceaccount.h"
#include "src/framework/currencies.h"
#include "src/framework/module.h"
#include "src/paybills/paybills.h"

using namespace KxEnumerations;
using namespace PayBillsObjects;

namespace {

// The kind number by which SelectAccountForListView removes this filter again; it must differ from
// the kinds of the field's other filters.
constexpr int16_t kOnlineAccountsFilter = 30400;

// Applies the same IsAccntPOL test as WarningAboutPaymentAccount, so the field's list and the
// check agree on what can pay online.
struct OnlineAccountsFilter : CFilter {
    bool ElementIn(const CAbstractEdListElement& account) const override {
        return IsAccntPOL(CAccnt(account.GetRecNum()));
    }
    int16_t GetKind() const override { return kOnlineAccountsFilter; }
};

// The first active one that fits; not valid: there is none.
template <class Fits>
CAccnt FindAccount(AccntTypeType type, Fits fits) {
    CAccnt account;
    // View numbers lie one above the account types; SelectAccountForListView uses the same offset
    // for the field.
    EdListViewIter accounts(GetAccntListPtr(), int16_t(type + 1), kLeaveHiddenOut);
    for (bool more = accounts.First(account); more && !fits(account);) more = accounts.Next(account);
    return account;
}

// Every method but the card draws on a bank account, online payment included.
AccntTypeType SourceTypeOf(int16_t paymentType) {
    return paymentType == kPayByCard ? kAccntCreditCard : kAccntBank;
}

}  // namespace

// --- Payables ---

void CPayBillsForm::InitAPAccountField() {
    CAccnt usual;
    const bool hasMany = AccntTypeHasMult(kAccntPayable, kSpecialPayables, &usual);
    // This is the fallback when AccntTypeHasMult yields no usual account. An account that is
    // already in the filter is kept.
    if (usual.IsNotValid()) usual.FindSpecial(kSpecialPayables, kMakeMissing);
    if (m_filter.apAccount.IsNotValid()) m_filter.apAccount = usual;
    // A bill may have brought one here that is out of use.
    FormWinSetObjShown(GetHFormWin(), kAPAccount, hasMany || !(m_filter.apAccount == usual));
}

void CPayBillsForm::ShowOtherPayables() {
    constexpr int16_t kTexts = 3450, kAlsoOpen = 3076;
    // Bills stand on payables as negative open amounts, so open < 0 finds accounts with something
    // left to pay, and DISTINCT names each once however many bills it has. The placeholders take
    // the account type, then the account to leave out.
    Sql row(
        "SELECT DISTINCT open.account FROM open_line open CROSS JOIN account ON account.id = open.account "
        "WHERE account.type = ? AND open.account <> ? AND open.open < 0");
    Util::TString names, text;
    for (row.With(kAccntPayable, m_filter.apAccount.GetRecNum()); row.Next();)
        AddName(names, CAccnt(int32_t(row.Int(0))).GetName());
    text.FormatParams(MsgText(kAlsoOpen).Get(GetTabrixInstance(), kTexts), names);
    FormWinSetObjTitle(GetHFormWin(), kOtherPayables, text);
    // The hint gives way to a message in m_xsellBox.
    FormWinSetObjShown(GetHFormWin(), kOtherPayables, !names.IsEmpty() && !m_xsellBox.HasMessageToDisplay());
}

void CPayBillsForm::UpdateExchangeRate() {
    Working().GetCurrencyHelper()->SetCurrency(m_filter.apAccount.GetCurrency(), true, true, false);
}

void CPayBillsForm::OnAPAccount() {
    UpdateExchangeRate();
    m_vendorChoices.Fill(IsDD4VAllowed());
    ShowPaymentMethods();
    SetAccntType();
    SetupMultiCurrencyFields();
}

// --- The account that pays ---

int32_t CPayBillsForm::WarningAboutPaymentAccount(const CAccnt& account) const {
    // These are message numbers; 0 means that the account fits. The order decides which reason is
    // reported, and validity is settled before currency and type are read.
    constexpr int32_t kNoAccount = 168, kNotForMethod = 1083, kThirdCurrency = 1085;
    if (account.IsNotValid()) return kNoAccount;
    // With USD as home currency and payables in EUR, an account in USD or EUR passes, and one in
    // GBP gives kThirdCurrency.
    if (!IsInHomeOr(account, GetCurrency())) return kThirdCurrency;
    const bool fits = account.GetType() == SourceTypeOf(m_paymentType) &&
                      (m_paymentType != kPayOnline || IsAccntPOL(account));
    return fits ? 0 : kNotForMethod;
}

// The one that is there, else the company's usual one, else the first that fits. Where there is none of the
// type, the user is asked once whether he wants to add one.
void CPayBillsForm::SelectAccountForListView() {
    const AccntTypeType type = SourceTypeOf(m_paymentType);
    // A hidden account is turned down only in this choice; WarningAboutPaymentAccount by itself
    // does not object to it.
    const auto fits = [this](const CAccnt& account) {
        return !account.GetIsHidden() && !WarningAboutPaymentAccount(account);
    };
    if (!fits(m_paymentAccount) && m_paymentType != kPayByPartner) {
        GetNewSourceAccnt(m_paymentAccount, type == kAccntBank ? TVIEW_BILLCHECK : TVIEW_BILLCCARD,
                          GetCurrency());
        // The usual account is tested too, since it may be a bank account that can't pay online,
        // for example.
        if (!fits(m_paymentAccount)) m_paymentAccount = FindAccount(type, fits);
    }
    FormObjTag* field = GetFormObjHandle(kPaymentAccount);
    FOEditChangeView(field, int16_t(type + 1));
    AdjustCurrencyFilterOnAccounts();
    // Removed for every method: this lifts the filter when the user leaves online payment, and
    // keeps a second one from piling up when online payment is set up again.
    FOEditRemoveFilter(field, kOnlineAccountsFilter);
    if (m_paymentType == kPayOnline) FOEditAddFilter(field, new OnlineAccountsFilter);
    Refresh({kPaymentAccount});
}

void CPayBillsForm::AdjustCurrencyFilterOnAccounts() {
    FormObjTag* field = GetFormObjHandle(kPaymentAccount);
    // The filter is built with the currencies of this moment, so another payables currency needs a
    // new one in place of the old. It mirrors the kThirdCurrency check.
    FOEditRemoveFilter(field, kAccountCurrencyFilter);
    FOEditAddFilter(field, new HomeOrForeignCurrencyAccountFilter(GetHomeCurrency(), GetCurrency()));
}

// Each bank has its own days, and carries a reference number or doesn't.
void CPayBillsForm::OnOnlinePaymentAccount() {
    VerifyCheckDate(true);
    ShowFieldsOfMethod();
}

void CPayBillsForm::OnPaymentAccount() {
    constexpr int32_t kAboutUsualAccount = 2152;
    const bool isByCheck = m_paymentType != kPayByCard && m_paymentType != kPayOnline;
    if (m_paymentType == kPayOnline) OnOnlinePaymentAccount();
    RecalcAccntEndingBalance();
    VerifyDD4VAccount();
    if (isByCheck && m_paymentAccount.IsValid())
        OneTimeMessage(nullptr, kAboutUsualAccount, nullptr, nullptr, nullptr);
}

// What a card account owes reads as a positive balance.
void CPayBillsForm::RecalcAccntEndingBalance() {
    FormWinTag* window = GetHFormWin();
    const bool isShown = m_paymentType != kPayByPartner && PasswordShowBalances(m_paymentAccount);
    FormWinSetObjShown(window, kEndingBalance, isShown);
    if (!isShown) return;
    // A foreign account that passes WarningAboutPaymentAccount has the currency of the bills, so
    // it falls by their total; a home account falls by the converted total. With USD as home and
    // 100 EUR paid at 1.10, a EUR account loses 100 and a USD account 110.
    const BalType& paid = m_paymentAccount.IsForeignCurrency() ? m_totalAmtPaid : m_totalHomeAmtPaid;
    m_accntEndingBalance =
        m_paymentAccount.IsValid() ? m_paymentAccount.GetTotalEndingBal() - paid : refBalEmptyDollar();
    // The reversal is for display only: a card at -300 with 50 to be paid comes to -350 and reads
    // 350, while the colour is set from -350.
    FormWinSetObjFormat(window, kEndingBalance, m_paymentType == kPayByCard ? kFormatSignReversed : 0);
    SetColorForBalance(window, kEndingBalance, m_accntEndingBalance);
    Refresh({kEndingBalance});
}

void CPayBillsForm::OnNotifyAccountBalanceChanged(const CNotifyDataAccntBalChanged* data) {
    // While the window saves, its own payments change the account's balance. Following that would
    // take them off twice: 1000 less 200 is 800, and with the total still standing the field would
    // show 600.
    if (!m_saving && data->account && *data->account == m_paymentAccount) RecalcAccntEndingBalance();
}
// The new level may allow or forbid showing the balance, which RecalcAccntEndingBalance asks anew.
void CPayBillsForm::OnNotifyPasswordLevelChanged(const CNotifyDataPasswordLevelChange*) {
    RecalcAccntEndingBalance();
}

// --- Which money is meant ---

void CPayBillsForm::SetupMultiCurrencyFields() {
    FormWinTag* window = GetHFormWin();
    const bool isForeign = HasSeveralCurrencies() && !GetCurrency().IsHomeCurrency();
    FormWinSetObjTitle(window, kRateLabel, ExchangeRateLabel(GetCurrency()));
    for (int16_t object : {kRateLabel, kRate}) FormWinSetObjShown(window, object, isForeign);
    for (Total total : {kTotalHomeDue, kTotalHomePaid})
        isForeign ? TableFtrShow(Table(), total) : TableFtrHide(Table(), total);
    Refresh({kRate});
}

FOEditCustomStaticTextStyleTag CPayBillsForm::OnFieldHasCustomStaticText(int16_t objId) {
    const bool isAmount = objId == kEndingBalance || objId == kSuggestedDiscount || objId == kUnusedCredits;
    if (!HasSeveralCurrencies()) return kNoStaticText;
    // The rate is labelled with the home currency, after the number; amounts have their currency
    // in front.
    return objId == kRate ? kAfterLabel : isAmount ? kBeforeAmount : kNoStaticText;
}
bool CPayBillsForm::OnGetFieldCurrencyInfo(int16_t objId, int32_t& currency) {
    // The ending balance goes by the paying account, which may be in home currency while the bills
    // are foreign.
    currency = (objId == kEndingBalance ? m_paymentAccount.GetCurrency()
                : objId == kRate        ? GetHomeCurrency()
                                        : GetCurrency())
                   .GetRecNum();
    return true;
}

CCurrency CPayBillsForm::GetCurrencyOfTotal(int16_t field) const {
    return field == kTotalHomeDue || field == kTotalHomePaid ? GetHomeCurrency() : GetCurrency();
}
FOEditCustomStaticTextStyleTag CPayBillsForm::OnTableFooterFieldHasCustomStaticText(TevraTableTag*,
                                                                                    int16_t field) {
    // The totals of discounts and credits go without a currency code, though GetCurrencyOfTotal
    // would give them that of the bills.
    return HasSeveralCurrencies() && field != kTotalDiscount && field != kTotalCredits ? kBeforeAmount
                                                                                       : kNoStaticText;
}
bool CPayBillsForm::OnTableFooterGetFieldCustomStaticText(TevraTableTag*, int16_t field,
                                                          Util::TString& text) {
    text = GetCurrencyOfTotal(field).GetCode();
    return true;
}
