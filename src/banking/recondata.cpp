/*
 * Helpers that the reconciliation windows share: which accounts qualify, how their amounts and
 * currencies are shown, and how a statement's draft is prepared. Accounts are tested by
 * AccountTypeIsReconcilable both when one is proposed and when a field filters its list. The draft
 * comes from the controller and is then completed with dates, rates and usable accounts, in that
 * order of need, before a dialog shows it.
 */
#include "src/banking/recondata.h"

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/filters.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/multiusermessages.h"

using namespace KxEnumerations;

Util::TString ReconText(int32_t id, const char* argument) {
    constexpr int16_t kTexts = 7050;
    Util::TString text;
    text.FormatParams(HostText(kTexts, id), argument);
    return text;
}

// --- Accounts ---

bool IsCardStyle(const CAccnt& account) {
    return account.IsValid() && DoAccntTypesMatch(account.GetType(), kAccntsCardStyle);
}

// Serves both directions, from stored to shown and back, as negating twice restores the amount. A
// card's -300 is shown as 300; other accounts and zero are unchanged.
BalType AsShown(const CAccnt& account, const BalType& amount) {
    return IsCardStyle(account) && IsNonZero(amount) ? -amount : amount;
}

Util::TString CurrencyCodeOf(const CAccnt& account) {
    return PrefGetPrefHandle()->GetUseMultiCurrency() && account.IsValid() ? account.GetCurrency().GetCode()
                                                                           : "";
}

Util::TString WithCurrency(const CAccnt& account, const BalType& amount) {
    const Util::TString code = CurrencyCodeOf(account);
    // A code is set off by a space, while the currency symbol stands directly before the amount.
    return (code.IsEmpty() ? Util::TString(CurrencyFormat().GetCurrencySymbol()) : code + " ") +
           Money2Str(amount);
}

// Of a company that has no bank account that of its card.
CAccnt FirstAccountToReconcile() {
    for (const int32_t type : {kAccntBank, kAccntCreditCard, kAccntsTransferable}) {
        CAccnt first;
        if (FindFirstAccnt(first, type) && AccountTypeIsReconcilable(first)) return first;
    }
    return CAccnt();
}

// Tries the wanted account, then the one in the preferences, then the first that qualifies. The
// result is not valid if none does, so callers must check it.
CAccnt AccountToReconcile(const CAccnt& wanted) {
    for (const CAccnt& account : {wanted, CAccnt(BankingPrefs().GetReconAccnt())}) {
        if (AccountTypeIsReconcilable(account)) return account;
    }
    return FirstAccountToReconcile();
}

void OfferReconcilableAccounts(FormWinTag* window, int16_t field) {
    struct Reconcilable : CFilter {
        bool ElementIn(const CAbstractEdListElement& element) const override {
            return AccountTypeIsReconcilable(CAccnt(element.GetRecNum()));
        }
        int32_t GetRefusal() const override { return kWarnNotReconcilable; }
    };
    FOEditAddFilter(FormWinGetObjHandle(window, field), new Reconcilable);
}

// On failure the user has already been told, so a caller need only stop.
bool LockForReconciling(ReconciliationController& controller, const CAccnt& account) {
    LockReturnInfoType info;
    if (controller.AcquireReconcileFeatureLock(account, info)) return true;
    MU_FeatureLockMsg(info, kReconciliation).ShowMessage();
    return false;
}

void TellLockFailures(const TransLockErrorFlags& flags) {
    if (flags.IsAny())
        MU_TxInTblMultipleMsg(kTableOfTransactions, flags.deleted, flags.changed, flags.inUse).ShowMessage();
}

// --- The statement in progress ---

float ReconDataTag::ReconLookupExchangeRate(DateType32 date) const {
    // An account in home currency has the rate 1, whatever the date.
    return Account().IsForeignCurrency()
               ? GetLatestNumericExchangeRateForCurrency(Account().GetCurrency().GetRecNum(), date)
               : 1;
}

void ReconDataTag::LoadReconAccountData() {
    draft = controller.LoadAccountData();
    const bool isBegun = draft.endingBalance.HasFigure();
    const DateType32 last = ReconGetLastStatementDate(Account());
    // After an undo the draft has the date of the statement that was taken back.
    const bool isAgain = !draft.date.IsZero() && (last.IsZero() || last < draft.date);
    // With no earlier statement and no date, it proposes the end of last month: on May 15, April
    // 30. With a last statement of January 31 and no later date in the draft, it moves on a month;
    // a draft of February 28 is kept.
    if (!isBegun && !isAgain)
        draft.date = last.IsZero() ? LastDateOfMonth(SameDayLastMonth(GetSystemDate())) : MonthAfter(last);
    for (ReconEntry* entry : {&draft.serviceCharge, &draft.interest}) {
        // A begun draft keeps its dates. Otherwise an entry takes the statement's date after an
        // undo or if it has none, and else moves on a month from its own last date.
        if (!isBegun) entry->date = isAgain || entry->date.IsZero() ? draft.date : MonthAfter(entry->date);
        // The reconciled account cannot be its own other side, and a deleted one cannot be used;
        // the field is left empty instead.
        if (entry->account.IsValid() && (entry->account == Account() || entry->account.GetDeleted()))
            entry->account = CAccnt();
        // 1 is taken as not yet looked up, so another rate that the draft holds is kept. This
        // needs the date set above.
        if (entry->rate == 1) entry->rate = ReconLookupExchangeRate(entry->date);
    }
    // The dialog hides interest for a card, so an amount left in the draft would count without
    // being seen.
    if (IsCardStyle(Account())) draft.interest.amount = refBalEmptyDollar();
}

// --- Windows about an account ---

FieldEntry ReconAccountDialog::AccountField() {
    // The field writes straight into m_account, so this object must live as long as the window.
    return {kAccountField, kFieldElementAdd, &m_account};
}

bool ReconAccountDialog::OnCreate(FormWinTag* window) {
    OfferReconcilableAccounts(window, kAccountField);
    // Shows the account that is there at the start, as OnDataChanged covers only later choices.
    RefreshInfo();
    return true;
}

void ReconAccountDialog::OnDataChanged(int16_t id) {
    if (id == kAccountField) RefreshInfo();
}
