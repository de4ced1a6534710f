// What a purchase form shows around its lines: account and balance, number, payee, the amount in words, and
// the totals on its tabs.

#include "host/books/catalogmodel/accountfilters.h"
#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/amountinwords.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/frame.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/purchasetransaction.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/subforms.h"
#include "src/framework/currencies.h"
#include "src/framework/usageevents.h"
#include "src/purchases/purchaseeditform.h"
#include "src/purchases/purchasetexts.h"

using namespace PurchaseObject;
using Form = CPurchaseTransactionEditForm;

// --- The account ---

void Form::OnAccountChanged() {
    SetAccountObjColor();
    DisplayAccountBalance();
    m_stack->SetWindowTitle();
}

// Does nothing in a layout without the balance field. If the password level forbids the balance,
// the fields are hidden and the function ends before the account is asked for it.
void Form::DisplayAccountBalance() {
    if (!OwnObject(kBalance)) return;
    const CAccnt& account = GetTransaction()->GetAccount();
    const bool mayShow = PasswordShowBalances(account);
    ShowObjects({kBalanceLabel, kBalance, kBalanceCompanion}, mayShow);
    if (!mayShow) return;
    // Without a valid account the balance counts as zero, so that of the account before does not
    // remain.
    const BalType balance = account.IsValid() ? account.GetTotalEndingBal() : BalType_ZERO_DOLLAR;
    SetColorForBalance(GetHFormWin(), kBalance, balance);
    GetTransaction()->SetSourceAccountBalance(balance);
}

void Form::AddCurrencyAccountFilter(int16_t objId) {
    if (!PrefGetPrefHandle()->GetUseMultiCurrency()) return;
    // The earlier filter goes first, so a repeated call, as after a change of currency, replaces
    // it instead of adding a second one.
    FOEditRemoveFilter(OwnObject(objId), kAccountCurrencyFilter);
    FOEditAddFilter(OwnObject(objId),
                    new HomeOrForeignCurrencyAccountFilter(
                        GetHomeCurrency(), GetTransaction()->GetCurrencyHelper()->GetCurrency()));
}

// The answer is the transaction's currency whatever the field. The line tables ask here too,
// through OnTableGetFieldCurrencyInfo.
bool Form::OnGetFieldCurrencyInfo(int16_t, int32_t& recNum) {
    recNum = GetTransaction()->GetCurrencyHelper()->GetCurrency().GetRecNum();
    return true;
}

// --- The number, and printing ---

void Form::SetDocField() {
    // The online-banking helper comes first; when it returns true it has dealt with the field, and
    // the rest must not change that.
    if (m_online->SetDocField()) return;
    // In a layout without the "To Print" object the number stays visible even when the flag is
    // set, so the place is not left blank.
    const bool showsToPrint = GetTransaction()->GetToPrintFlag() && OwnObject(kToPrint);
    ShowObjects({kToPrint}, showsToPrint);
    ShowObjects({kNumber}, !showsToPrint);
}

void Form::OnToPrintChanged() {
    CTransaction* transaction = GetTransaction();
    // Setting the flag overwrites the number with the words for printing, so clearing it cannot
    // bring the old number back and has the transaction numbered again.
    if (transaction->GetToPrintFlag()) {
        transaction->SetDocNum(HostText(kTextsNumberWords, kNumberToPrint));
    } else {
        transaction->NumberAgain();
    }
    SetDocField();
}

void Form::SetupOrderButton() {
    constexpr int32_t kOrderOffered = 29;
    const bool isFromProduct = CAccnt::IsOrderFromProduct();
    // Just one of the two order buttons is visible at a time.
    ShowObjects({kOrderChecksFromProduct}, isFromProduct);
    ShowObjects({kOrderChecks}, !isFromProduct);
    TrackUsage([] {
        if (UsageTracker* tracker = UsageEventsGetTracker()) tracker->RecordNumber(kOrderOffered, 1, 0);
    });
}

// Printing can change both flag and number, so the field is set anew; ordering checks is no longer
// offered after it.
void Form::OnTransactionPrinted() {
    SetDocField();
    HideObjects({kOrderChecks, kOrderChecksFromProduct});
}

// --- Payee, amount, class ---

void Form::DisplayPayToTheOrderOfName() {
    if (m_online->SetPrintAsField()) return;
    const CName& payee = GetTransaction()->GetName();
    const Util::TString printed = payee.IsValid() ? payee.GetPayToTheOrderOfName() : "";
    // The printed name appears just when it differs from the payee's own: a payee "Smith" printed
    // as "Smith" shows nothing, one printed as "Smith & Sons" shows the field. No valid payee
    // hides it.
    const bool differs = payee.IsValid() && !(printed == payee.GetName());
    if (differs) SetObjectTitle(kPrintAs, AsLabelText(printed));
    ShowObjects({kPrintAsLabel, kPrintAs}, differs);
}

void Form::DisplayAmountInWords() {
    SetObjectTitle(kAmountInWords, CheckAmountInWords(GetTransaction()->GetAmount()));
}

void Form::ShowCurrencyAsOnPaper() {
    constexpr int16_t kSign = 352, kName = 380, kWords = 10300, kDollars = 11;
    SetObjectTitle(kSign, KXGetSystemMetrics()->currencySymbol);
    const CCurrency home = GetHomeCurrency();
    SetObjectTitle(kName, home.IsUSDCurrency() ? HostText(kWords, kDollars) : Util::TString(home.GetName()));
    // With several currencies the paper's sign and name are hidden, and OnFieldHasCustomStaticText
    // has the currency put before the amount instead, so it does not stand there twice.
    ShowObjects({kSign, kName}, !HasSeveralCurrencies());
}

FOEditCustomStaticTextStyleTag Form::OnFieldHasCustomStaticText(int16_t objId) {
    const bool isMoney = objId == kAmount || objId == kBalance;
    return isMoney && HasSeveralCurrencies() ? kBeforeAmount : kNoStaticText;
}

void Form::SetClassField(const PrefsTag* after, const PrefsTag* before) {
    // After a change of preferences that left the use of classes alone there is nothing to do.
    // Without both sets, as on the first call, the fields are always set.
    if (after && before && after->GetUseClasses() == before->GetUseClasses()) return;
    ShowObjects({kClassLabel, kClass}, PrefGetPrefHandle()->GetUseClasses());
}

// --- Tabs ---

int16_t Form::GetActiveTabID() {
    return FOTabGetActiveTab(OwnObject(GetTabSetObjID()));
}

void Form::ActivateLinesTab(int16_t tab) {
    FOTabSetActiveTab(OwnObject(GetTabSetObjID()), tab);
}

void Form::DisplayTotals() {
    // A credit's expense total is shown with its sign turned. The intercompany total follows and
    // is skipped while the transaction has no such lines.
    SetTabTotal(GetExpenseTabID(), GetTransaction()->GetAccntOnlyTotal(), IsCredit(GetView()));
    UpdateMultiEntityTabTotal();
}

// A million and more has no room there.
void Form::SetTabTotal(int16_t tab, const BalType& total, bool signTurned) {
    constexpr int16_t kBesideCaption = 2;
    const int32_t sign = signTurned ? kMoneySignTurned : 0;
    Util::TString text = Money2Str(total, kMoneyWithCurrency | sign);
    // With several currencies the text is made anew, as the code, a space and the amount in that
    // currency's own format.
    if (PrefGetPrefHandle()->GetUseMultiCurrency()) {
        const CCurrency& currency = GetTransaction()->GetCurrencyHelper()->GetCurrency();
        text = Util::TString(currency.GetCode()) + " " +
               Money2StrWithCurrencyFormat(total, sign, currency.GetForeignCurrencyFormat());
    }
    // The absolute value counts: 999,999.99 is still shown, while 1,000,000.00 and -1,000,000.00
    // are not. The empty text is still set below, so an older total does not stay beside the
    // caption.
    if (BalAbs(total) >= BalCreate(kBalPositive, 1'000'000, 0)) text.Empty();
    FOTabSetTitle(OwnObject(GetTabSetObjID()), tab, kBesideCaption, text);
}
