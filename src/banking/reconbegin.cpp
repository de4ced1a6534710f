// Begin Reconciliation: the account, and the figures of its statement.

#include "host/books/catalogmodel/accountfilters.h"
#include "host/books/catalogmodel/assignedclasses.h"
#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/clearedstates.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/messages.h"
#include "src/banking/recon.h"
#include "src/banking/reconactivity.h"
#include "src/banking/recondata.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/module.h"

using namespace KxEnumerations;

namespace {

constexpr int16_t kLayout = 4240, kAccount = 4242, kDate = 4243, kBeginning = 4245, kEnding = 4247,
                  kHint = 4248, kFinanceCharge = 4249, kLastReconciled = 4270, kLocate = 4273, kUndo = 4169,
                  kForeignHelp = 6;
constexpr int32_t kWarnNoAccount = 203, kWarnInterestAccount = 241, kWarnEntryAccount = 248,
                  kWarnNoEnding = 249, kWarnSameAccount = 948, kWarnCurrency = 2040, kWarnNoDate = 30802;

// The fields of the service charge, and of the interest.
struct EntryRow {
    // A pointer to member, so that one loop can serve both entries: m_draft.*row.entry is the
    // charge or the interest of whichever draft it is applied to.
    ReconEntry ReconDraft::*entry;
    int16_t amount, date, rate, rateLabel, account, entryClass;
    AccntTypeType newAccounts;
};
constexpr EntryRow kCharge{&ReconDraft::serviceCharge, 4251, 4252, 4254, 4255, 4257, 4259, kAccntExpense};
constexpr EntryRow kInterest{&ReconDraft::interest, 4260, 4261, 4263, 4264, 4266, 4268, kAccntIncome};
constexpr EntryRow kRows[] = {kCharge, kInterest};

// Edits a private copy of the draft, with signs as a person types them. The form's fields are
// bound to the addresses of m_draft's members, so ReadDraft assigns into the same objects and a
// refresh then shows the new values. Nothing goes back to m_data until a button calls
// StoreReconDataInController.
class BeginDialog : public CFormIF {
  public:
    BeginDialog(ReconDataTag& data, bool isFirstTime) : m_data(data), m_isFirstTime(isFirstTime) {
        ReadDraft();
    }

    int16_t Run(HWND parent) {
        // The charge's amount is bound twice, to kFinanceCharge and to its row's own field.
        // BeginReconSetupLabels shows just one of them, the first for a card and the second for
        // other accounts.
        std::vector<FieldEntry> fields{{kAccount, kFieldElementAdd, &m_account},
                                       {kDate, kFieldDate, &m_draft.date},
                                       {kBeginning, kFieldAmountShown, &m_beginning},
                                       {kEnding, kFieldAmount, &m_draft.endingBalance},
                                       {kFinanceCharge, kFieldAmount, &m_draft.serviceCharge.amount}};
        for (const EntryRow& row : kRows) {
            ReconEntry& entry = m_draft.*row.entry;
            fields.insert(fields.end(), {{row.amount, kFieldAmount, &entry.amount},
                                         {row.date, kFieldDate, &entry.date},
                                         {row.account, kFieldElementAdd, &entry.account},
                                         {row.entryClass, kFieldElement, &entry.entryClass},
                                         {row.rate, kFieldNumber, &entry.rate}});
        }
        // Counts as a cancel if the form sets no button. Locate closes the form as a cancel too,
        // so the flag has to tell it apart afterwards.
        int16_t button = kObjCancel;
        FormWinCreate(GetTabrixInstance(), kLayout, &Proc, nullptr, parent, this, 1, &button, fields);
        return m_goesToDiscrepancies ? kLocate : button;
    }

  private:
    // --- The draft, with the signs that a person types ---

    static BalType Unsigned(const BalType& amount) {
        // Zero of either kind becomes the empty amount, and -12.50 becomes 12.50.
        return IsZero(amount) ? refBalEmptyDollar() : amount.IsNegative() ? -amount : amount;
    }

    void ReadDraft() {
        m_account = m_data.Account();
        m_draft = m_data.draft;
        m_draft.endingBalance = AsShown(m_account, m_draft.endingBalance);
        m_draft.serviceCharge.amount = Unsigned(m_draft.serviceCharge.amount);
        m_beginning = AsShown(m_account, ClearedBalance(m_account));
        // Remembered so that MoveEntriesToStatement can tell which entries still have the
        // statement's day.
        m_statementDate = m_draft.date;
    }

    // Turns the typed signs into the stored ones, in m_data only; m_draft keeps what the user
    // sees. A charge typed as 12 or as -12 is stored as -12, and interest is stored as positive.
    // AsShown undoes itself, so a card's ending balance of 300 goes back as -300.
    void StoreReconDataInController() {
        ReconDraft& stored = m_data.draft = m_draft;
        stored.endingBalance = AsShown(m_account, m_draft.endingBalance);
        stored.interest.amount = Unsigned(m_draft.interest.amount);
        if (IsNonZero(stored.serviceCharge.amount))
            stored.serviceCharge.amount = -Unsigned(stored.serviceCharge.amount);
    }

    // m_data must already be on the chosen account, because ReadDraft overwrites m_account from
    // it. The load has to come first, since ReadDraft copies what it leaves in m_data.draft.
    // Figures typed for the former account are replaced.
    void BeginReconAccountChanged() {
        m_data.LoadReconAccountData();
        ReadDraft();
        ShowAccount();
        FormWinRefresh(m_hFormWin);
    }

    // --- What is shown ---

    bool OnCreate(FormWinTag* window) override {
        OfferReconcilableAccounts(window, kAccount);
        for (const EntryRow& row : kRows)
            FOEditSetDefaultView(FormWinGetObjHandle(window, row.account), row.newAccounts + 1);
        if (!m_isFirstTime) {
            FormWinSetTitle(window, ReconText(kTextChangeTitle));
            FormWinSetObjTitle(window, kObjOk, "OK");
        }
        ShowAccount();
        return true;
    }

    void ShowAccount() {
        BeginReconSetupLabels();
        BeginReconSetupCurrency();
    }

    // A card earns no interest.
    bool HasRow(const EntryRow& row) const { return !IsCardStyle(m_account) || row.entry == kCharge.entry; }

    void BeginReconSetupLabels() {
        const bool isCard = IsCardStyle(m_account);
        const DateType32 last = ReconGetLastStatementDate(m_account);
        // An account without an earlier statement gets an empty title rather than a zero date.
        FormWinSetObjTitle(m_hFormWin, kLastReconciled,
                           last.IsZero() ? "" : ReconText(kTextLastReconciled, DateToString(last)));
        FormWinSetObjTitle(m_hFormWin, kHint, ReconText(kTextEnterEntries + (isCard ? kTextForCard : 0)));
        FormWinSetObjShown(m_hFormWin, kFinanceCharge, isCard);
        for (const EntryRow& row : kRows) {
            const bool isThere = HasRow(row);
            // Both amounts of the rows go for a card, even the charge's, as kFinanceCharge takes
            // its place. The charge's date and account stay, while the interest row disappears as
            // a whole.
            FormWinSetObjShown(m_hFormWin, row.amount, !isCard);
            FormWinSetObjShown(m_hFormWin, row.date, isThere);
            FormWinSetObjShown(m_hFormWin, row.account, isThere);
            FormWinSetObjShown(m_hFormWin, row.entryClass, isThere && PrefGetPrefHandle()->GetUseClasses());
        }
    }

    void BeginReconSetupCurrency() {
        const bool isForeign = m_account.IsValid() && m_account.IsForeignCurrency();
        FormWinSetObjShown(m_hFormWin, kForeignHelp, isForeign);
        for (const EntryRow& row : kRows) {
            for (int16_t object : {row.rate, row.rateLabel})
                FormWinSetObjShown(m_hFormWin, object, HasRow(row) && isForeign);
            // Without multicurrency or a valid account there is no code to put in the label and no
            // currency to filter by.
            if (CurrencyCodeOf(m_account).IsEmpty()) continue;
            FormWinSetObjTitle(m_hFormWin, row.rateLabel, ReconText(kTextOneUnit, CurrencyCodeOf(m_account)));
            auto* filter = new HomeOrForeignCurrencyAccountFilter(GetHomeCurrency(), m_account.GetCurrency());
            // This runs again at each change of account. The filter of the same kind goes first,
            // or the one for the former account's currency would still apply beside the new one.
            FOEditRemoveFilter(FormWinGetObjHandle(m_hFormWin, row.account), filter->GetKind());
            FOEditAddFilter(FormWinGetObjHandle(m_hFormWin, row.account), filter);
        }
    }

    // Only the two balances and the two rates have a currency code before them, and only where the
    // account has one to show.
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t id) override {
        const bool hasCode = id == kBeginning || id == kEnding || id == kCharge.rate || id == kInterest.rate;
        return hasCode && !CurrencyCodeOf(m_account).IsEmpty() ? kBeforeAmount : kNoStaticText;
    }
    bool OnGetFieldCustomStaticText(int16_t id, Util::TString& text) override {
        // Balances are in the account's currency, but a rate is in the home currency: its label
        // names one unit of the account's currency, and the field says what that is worth at home.
        text = id == kBeginning || id == kEnding ? CurrencyCodeOf(m_account)
                                                 : Util::TString(GetHomeCurrency().GetCode());
        return OnFieldHasCustomStaticText(id) != kNoStaticText;
    }

    // --- Typing ---

    bool Refuse(int16_t field, int32_t warning, bool mayTell = true) const {
        // The result is false whether or not the user is told, so that a check can return it
        // directly. With mayTell off the check stays silent.
        if (mayTell) FormWinWarnMsg(GetKXWinInstance(), m_hFormWin, field, kTextsWarnings, warning);
        return false;
    }

    // 0: it may have the other side of the charge or the interest.
    int32_t FaultOfEntryAccount(const CAccnt& account) const {
        // An empty account passes here. Whether one is required depends on the preferences, and
        // MayContinue asks that only for an entry with an amount.
        if (account.IsNotValid()) return 0;
        // Otherwise both sides of the entry would fall on the account being reconciled.
        if (account == m_account) return kWarnSameAccount;
        const bool isKeptByForms =
            DoAccntTypesMatch(account.GetType(), kAccntsReceivableAndPayable) ||
            account.IsSalesTaxAccount() ||
            std::ranges::any_of(std::array{5, 8, 10, 14, 20}, [&account](int32_t special) {
                return account.IsSpecial(SpecialAccountTypeType(special));
            });
        if (isKeptByForms) return kWarnInterestAccount;
        // Home currency is accepted, and so is the reconciled account's own. With a euro account
        // and dollars at home, dollar and euro accounts pass, but one in pounds gets
        // kWarnCurrency.
        return account.IsForeignCurrency() && !(account.GetCurrency() == m_account.GetCurrency())
                   ? kWarnCurrency
                   : 0;
    }

    // The value is cast to the type that Run bound to the field: float for a rate, CAccnt for an
    // account. A new field with a check of its own needs the matching cast.
    bool OnValidateField(int16_t id, FormObjTag*, void* value, bool mayTell, bool) override {
        if (id == kCharge.rate || id == kInterest.rate)
            return *static_cast<float*>(value) > 0 || Refuse(id, kWarnRate, mayTell);
        if (id == kCharge.account || id == kInterest.account) {
            const int32_t fault = FaultOfEntryAccount(*static_cast<CAccnt*>(value));
            return !fault || Refuse(id, fault, mayTell);
        }
        if (id != kAccount) return true;
        const CAccnt& account = *static_cast<CAccnt*>(value);
        if (account.IsNotValid()) return Refuse(id, kWarnNoAccount, mayTell);
        if (!AccountTypeIsReconcilable(account)) return Refuse(id, kWarnNotReconcilable, mayTell);
        // Checking the account also takes its lock, so this stays last, after the checks that can
        // refuse without touching the controller. LockForReconciling gives its own message,
        // whatever mayTell says.
        return LockForReconciling(m_data.controller, account);
    }

    void TakeClassOfAccount(const EntryRow& row) {
        // The account's class replaces the chosen one only where classes come from accounts and
        // the user is prompted for them.
        if (GetClassSource() != ClassSource::kAccount || !PrefGetPrefHandle()->GetPromptClasses()) return;
        (m_draft.*row.entry).entryClass = (m_draft.*row.entry).account.GetClassField();
        FormWinRefreshObj(m_hFormWin, row.entryClass);
    }

    // A charge is of the statement's day until somebody says otherwise.
    void MoveEntriesToStatement() {
        if (m_draft.date.IsZero()) return;  // until the next one is typed
        // With the statement moved from January 31 to February 28, a charge dated January 31
        // follows, but interest dated January 15 stays. While the date is empty the return above
        // keeps January 31 here, so the comparison still works when the next date is typed.
        const DateType32 before = std::exchange(m_statementDate, m_draft.date);
        for (const EntryRow& row : kRows) {
            if ((m_draft.*row.entry).date != before) continue;
            (m_draft.*row.entry).date = m_draft.date;
            FormWinRefreshObj(m_hFormWin, row.date);
            // Looks up the rate for the moved date, as if the user had typed it.
            OnDataChanged(row.date);
        }
    }

    void OnDataChanged(int16_t id) override {
        if (id == kAccount) return BeginReconAccountChanged();
        if (id == kDate) return MoveEntriesToStatement();
        for (const EntryRow& row : kRows) {
            if (id == row.account) TakeClassOfAccount(row);
            if (id != row.date) continue;
            (m_draft.*row.entry).rate = m_data.ReconLookupExchangeRate((m_draft.*row.entry).date);
            FormWinRefreshObj(m_hFormWin, row.rate);
        }
    }

    // --- Buttons ---

    bool MayContinue() {
        if (m_account.IsNotValid()) return Refuse(kAccount, kWarnNoAccount);
        if (m_draft.date.IsZero()) return Refuse(kDate, kWarnNoDate);
        // The earliest date to be posted, for the check of the period below. A statement of March
        // 31 with a charge of March 28 is checked for March 28.
        DateType32 earliest = m_draft.date;
        bool lacksClass = false;
        for (const EntryRow& row : kRows) {
            const ReconEntry& entry = m_draft.*row.entry;
            // An entry without an amount is not checked at all, so its date, account and class may
            // be missing.
            if (IsZero(entry.amount)) continue;
            if (entry.date.IsZero()) return Refuse(row.date, kWarnNoDate);
            if (entry.account.IsNotValid() && PrefGetPrefHandle()->GetRequireAccnts())
                return Refuse(row.account, kWarnEntryAccount);
            earliest = std::min(earliest, entry.date);
            lacksClass |= entry.entryClass.IsNotValid();
        }
        if (!m_draft.endingBalance.HasFigure()) return Refuse(kEnding, kWarnNoEnding);
        if (FAILED(PasswordDateTransAvailable(0, earliest, earliest))) return false;
        const bool asksForClass =
            lacksClass && PrefGetPrefHandle()->GetUseClasses() && PrefGetPrefHandle()->GetPromptClasses();
        // Declining the prompt keeps the dialog open, so that a class can be chosen.
        if (asksForClass && !TxnDisplayClassMissingPrompt(EClassMissingMsg(0))) return false;
        // Others are asked last, when the dialog's own checks have passed and there is nothing
        // left here that could refuse.
        return ApproveReconcileUIActivity{&m_data.controller}.ApproveAll().Succeeded();
    }

    // OK, Undo and Locate share the first steps: the field being edited must pass its check, and
    // then the figures go to m_data. OK stores them even if MayContinue then refuses; the form
    // stays open with the values as typed.
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        if (id != kObjOk && id != kUndo && id != kLocate) return kClickDefault;
        if (!FormWinValidateCurObj(m_hFormWin)) return kClickHandled;
        StoreReconDataInController();
        if (id == kObjOk) return MayContinue() ? kClickRecordAndClose : kClickHandled;
        // A saved draft with an ending balance counts as begun when LoadReconAccountData reads it.
        // Without one, saving is left out, so that the next opening still proposes dates.
        if (m_draft.endingBalance.HasFigure()) m_data.controller.SaveAccountData(m_data.draft);
        m_goesToDiscrepancies = id == kLocate;
        // The dialog closes first; AskForStatement opens the discrepancies after Run has returned.
        if (m_goesToDiscrepancies) return kClickCancel;
        UndoReconcile(m_account);
        // The undo may have changed the cleared balance and the last statement, so the account is
        // loaded and shown afresh.
        BeginReconAccountChanged();
        return kClickHandled;
    }

    int64_t OnEvent(FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t d1,
                    int64_t) override {
        if (event == kFormLinkTexts) return LinkToHelp(d1, "HAP_RECONCILE_BEGIN_FOREIGN_FEES");
        // The comma runs FormWinAbort for the close box and makes the result true; for other
        // events the result is false and nothing is aborted.
        return event == kFormCloseBox && (FormWinAbort(window), true);
    }

    // Belongs to the caller and must outlive the dialog.
    ReconDataTag& m_data;
    const bool m_isFirstTime;
    CAccnt m_account;
    ReconDraft m_draft;
    BalType m_beginning;
    DateType32 m_statementDate;  // the last that was there
    bool m_goesToDiscrepancies = false;
};

}  // namespace

// True only after OK, and only if the user may open the account. The figures are saved last, so a
// refused permission leaves them in data.draft without the controller saving them. Locate opens
// its own window and still returns false, as no statement has been agreed on.
bool AskForStatement(ReconDataTag& data, HWND parent, bool isFirstTime) {
    const int16_t button = BeginDialog(data, isFirstTime).Run(parent);
    if (button == kLocate) DoFixPreviousReconcile(data.Account());
    if (button != kObjOk) return false;
    if (!AccountPermissionAvailable(data.Account().GetType(), data.Account(), kActionOpen, true))
        return false;
    data.controller.SaveAccountData(data.draft);
    return true;
}
