// The currency of a journal entry. The one that the window shows is the one in which amounts are typed: the
// home currency, or the entry's own. The rate is always that of the entry's own, which follows its accounts.

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/target.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/accounting/journal.h"
#include "src/accounting/journalobjects.h"
#include "src/framework/currencies.h"

using namespace JournalObjects;

namespace {

// Both values have the failure bit set, so FAILED holds for them.
// ValidateFormCurrencyToAccountCurrency returns them, and OnValidateFieldFailed knows them again
// by value.
constexpr HRESULT kErrLinesHaveCurrency = HRESULT(0x80043530), kErrRevaluesAtHome = HRESULT(0x80043531);

}  // namespace

// --- Choosing it ---

CCurrency CGeneralJournalForm::GetCurrency() const {
    // With an own currency of EUR and the home flag set, this gives the home currency while
    // GetTableCurrency still gives EUR.
    return GetTransaction()->GetIsHomeCurrencyJE() ? GetHomeCurrency() : GetTableCurrency();
}

CCurrency CGeneralJournalForm::GetTableCurrency() const {
    return GetTransaction()->GetCurrencyHelper()->GetCurrency();
}

HRESULT CGeneralJournalForm::ValidateFormCurrencyToAccountCurrency(const CCurrency& currency) const {
    const CGeneralJournal* journal = GetTransaction();
    if (currency.IsNotValid() || currency.IsHomeCurrency()) return kOk;
    // An empty entry has no lines to contradict the choice, so only a revaluing, whose amounts are
    // at home, refuses a foreign currency.
    if (journal->IsEmpty()) return GetHomeCurrencyAdjustment() ? kErrRevaluesAtHome : kOk;
    // After home was chosen, the currency kept in m_foreignBefore is accepted again as long as the
    // lines name none of their own. If EUR was kept and the lines now give no currency, EUR
    // passes, while GBP is refused unless it is the entry's own.
    const bool isBack = currency == m_foreignBefore.currency && journal->GetCurrencyOfLines().IsNotValid();
    return isBack || currency == GetTableCurrency() ? kOk : kErrLinesHaveCurrency;
}

HRESULT CGeneralJournalForm::SetCurrency(const CCurrency& currency, CBFunctor0) {
    CGeneralJournal* journal = GetTransaction();
    const bool isHome = currency.IsNotValid() || currency.IsHomeCurrency();
    // The foreign amounts must be kept before the home flag is set, since afterwards GetCurrency
    // says home and KeepForeignAmounts returns without storing anything.
    if (isHome) KeepForeignAmounts();
    // If the entry's own currency is still the chosen one, the ordinary path below is enough; the
    // kept amounts come back only when the own currency has changed meanwhile.
    const bool isBack = !isHome && currency == m_foreignBefore.currency && !(currency == GetTableCurrency());
    if (isBack) return BringBackForeignAmounts();
    const HRESULT result = journal->SetIsHomeCurrencyJE(isHome);
    return isHome || FAILED(result) ? result : journal->GetCurrencyHelper()->ChooseCurrency(currency);
}

void CGeneralJournalForm::KeepForeignAmounts() {
    const CGeneralJournal* journal = GetTransaction();
    const CCurrencyHelper& helper = *journal->GetCurrencyHelper();
    // Choosing home twice must not replace the kept amounts with home ones.
    if (GetCurrency().IsHomeCurrency()) return;
    m_foreignBefore = {GetTableCurrency(), helper.GetExchangeRate(), helper.IsRateTyped(), {}};
    // The journal's line serves as the key and the stored row of the same index gives both
    // amounts, so the two sequences have to run in the same order.
    for (int32_t row = 0; const CTarget* line = journal->GetLine(row); ++row) {
        const TargType& stored = *journal->GetTEditHandle()->t->GetTarget(row);
        m_foreignBefore.rows.push_back({line, stored.GetAmount(), stored.GetForeignAmount()});
    }
}

// An amount that was typed at home meanwhile has its worth at the rate.
HRESULT CGeneralJournalForm::BringBackForeignAmounts() {
    CGeneralJournal* journal = GetTransaction();
    CCurrencyHelper& helper = *journal->GetCurrencyHelper();
    std::vector<BalType> home;
    // Read before the flag changes, while the lines still give the amounts as they stand at home;
    // the last loop compares these with the kept ones.
    for (int32_t row = 0; const CTarget* line = journal->GetLine(row); ++row) home.push_back(line->GetAmount());
    // Each step waits for the one before it to succeed, and the rows are not touched until all
    // have. The currency is chosen before the rate is set, so that the kept rate lands on the kept
    // currency.
    HRESULT result = journal->SetIsHomeCurrencyJE(false);
    if (SUCCEEDED(result)) result = helper.ChooseCurrency(m_foreignBefore.currency);
    if (SUCCEEDED(result)) result = helper.SetExchangeRate(m_foreignBefore.rate);
    if (FAILED(result)) return result;
    if (m_foreignBefore.isRateTyped) helper.Update();
    for (int32_t row = 0; CTarget* line = journal->GetLine(row); ++row) {
        const BalType& amount = home[size_t(row)];
        // Both the line and its home amount must match. Kept as 110.00 at home and 100.00 foreign,
        // a line still at 110.00 gets exactly 100.00 back, with no rounding from a conversion. If
        // it now says 121.00, at 1.10 home to one foreign, FromHome makes it 110.00.
        const auto before = std::ranges::find_if(m_foreignBefore.rows, [&](const ForeignAmounts::Row& each) {
            return each.line == line && each.home == amount;
        });
        if (!amount.HasFigure()) continue;
        line->SetAmount(before == m_foreignBefore.rows.end() ? helper.FromHome(amount) : before->foreign);
    }
    return kOk;
}

void CGeneralJournalForm::OnValidateFieldFailed(int16_t objId, FormObjTag* object, HRESULT code) {
    constexpr int32_t kLinesHaveCurrency = 2041, kRevaluesAtHome = 2044;
    if (code != kErrLinesHaveCurrency && code != kErrRevaluesAtHome)
        return CTransactionForm::OnValidateFieldFailed(objId, object, code);
    KXWarnMsgO(0, KX_HERE, code == kErrRevaluesAtHome ? kRevaluesAtHome : kLinesHaveCurrency);
    object->procedure(object, kObjMsgRevert, 0, 0);
}

HRESULT CGeneralJournalForm::SetHomeCurrencyAdjustment(bool isAdjustment, CBFunctor0 except) {
    constexpr int32_t kTipAboutRevaluing = 2342;
    const HRESULT result = GetTransaction()->SetHomeCurrencyAdjustment(isAdjustment, except);
    if (SUCCEEDED(result) && isAdjustment)
        OneTimeMessage(nullptr, kTipAboutRevaluing, GetWindow(), nullptr, nullptr);
    return result;
}

void CGeneralJournalForm::ValidateAccountCurrency(int32_t row) {
    constexpr int32_t kTipAboutForeignAccounts = 2341;
    const CTarget* line = GetTransaction()->GetLine(row);
    if (!line || !HasSeveralCurrencies() || GetHomeCurrencyAdjustment()) return;
    // The account just chosen may have changed the entry's own currency, and with it the rate's
    // label and whether the rate can be typed.
    ResetExchangeRateElement();
    if (GetCurrency().IsHomeCurrency() && line->GetAccnt().IsForeignCurrency())
        OneTimeMessage(nullptr, kTipAboutForeignAccounts, GetWindow(), nullptr, nullptr);
}

bool CGeneralJournalForm::OnDatePickDateClicked(int16_t objId, DateType32* date) {
    CGeneralJournal* journal = GetTransaction();
    return objId == kDate && *date != journal->GetDate() && SUCCEEDED(journal->SetDate(*date));
}

// --- Showing it ---

void CGeneralJournalForm::SetupMultiCurrencyFields() {
    for (int16_t object : {kCurrencyLabel, kCurrency, kRateLabel, kRate, kRevaluing})
        FormWinSetObjShown(GetHFormWin(), object, HasSeveralCurrencies());
}

void CGeneralJournalForm::RefreshCurrencyElements() {
    if (!HasSeveralCurrencies()) return;
    const CGeneralJournal* journal = GetTransaction();
    FormWinTag* window = GetHFormWin();
    // With a cent of rounding the rows balance in one currency only.
    FormWinSetObjEnabled(window, kCurrency, !GetHomeCurrencyAdjustment() && !journal->GetHiddenCount());
    // Revaluing can be chosen only while the entry is empty; OnTableDataChanged disables it at the
    // first change in the table.
    FormWinSetObjEnabled(window, kRevaluing, journal->IsEmpty());
    FormWinRefreshObj(window, kCurrency);
    ResetExchangeRateElement();
    ResetTableHeaders();
}

void CGeneralJournalForm::ResetExchangeRateElement() {
    // This is the entry's own currency, not the one shown: while amounts are typed at home, the
    // rate of a EUR entry can still be edited.
    const CCurrency currency = GetTableCurrency();
    FormWinSetObjTitle(GetHFormWin(), kRateLabel, ExchangeRateLabel(currency));
    FormWinSetObjEnabled(GetHFormWin(), kRate, !currency.IsHomeCurrency());
    FormWinRefreshObj(GetHFormWin(), kRate);
}

void CGeneralJournalForm::ResetTableHeaders() {
    constexpr int32_t kDebitTitle = 2724, kCreditTitle = 2725;
    TevraTableTag* table = GetTableHandle(kTable);
    // Here it is the currency shown, in which the cells are typed: with EUR both titles end in "
    // (EUR)".
    const Util::TString code = Util::TString(" (") + GetCurrency().GetCode() + ")";
    TableSetColumnTitle(table, kDebitColumn, HostText(kTexts, kDebitTitle) + code, 1);
    TableSetColumnTitle(table, kCreditColumn, HostText(kTexts, kCreditTitle) + code, 1);
    TableReinit(table, 1);
}

FOEditCustomStaticTextStyleTag CGeneralJournalForm::OnFieldHasCustomStaticText(int16_t objId) {
    return objId == kRate && HasSeveralCurrencies() ? kAfterLabel : kNoStaticText;
}
bool CGeneralJournalForm::OnGetFieldCustomStaticText(int16_t objId, Util::TString& text) {
    if (objId == kRate) text = GetHomeCurrency().GetCode();
    return true;
}
