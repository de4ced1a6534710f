// When the beginning balance is not the statement's: finding what was changed, and taking a statement back.

#include "host/books/commonkit/criteria.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/clearedstates.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/tabulate/reports.h"
#include "src/banking/recon.h"
#include "src/banking/reconactivity.h"
#include "src/banking/recondata.h"
#include "src/framework/module.h"

using namespace KxEnumerations;

// --- Undo ---

namespace {

void Tell(ReconTextId text) {
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .InfoMsgO(GetKXWinInstance(), 0, ReconText(kTextUndoTitle), ReconText(text));
}

// Shows the beginning balance as it is and as it will be.
class UndoReconcileDlg : public CFormIF {
  public:
    // Keeps a reference only, so the controller has to outlive the dialog.
    explicit UndoReconcileDlg(UndoReconciliationController& undo) : m_undo(undo) {}

    // Nothing is undone while the window is open. The work starts after it has closed with OK, and
    // its outcome is told in a second message.
    void DoModal() {
        constexpr int16_t kLayout = 4190, kCurrent = 4195, kPrevious = 4196;
        Util::TString current = Shown(m_undo.GetCurrentEndingBalance()),
                      previous = Shown(m_undo.GetPreviousEndingBalance());
        int16_t button = kObjCancel;
        FormWinCreate(GetTabrixInstance(), kLayout, &Proc, nullptr, nullptr, this, 1, &button,
                      {{kCurrent, kFieldTextShown, &current}, {kPrevious, kFieldTextShown, &previous}});
        if (button == kObjOk) Tell(DoUndoReconcile() ? kTextUndone : kTextNotUndone);
    }

  private:
    // A company with one currency has no code to show, so the plain amount is used there.
    Util::TString Shown(const BalType& balance) const {
        const CAccnt& account = m_undo.GetAccount();
        const BalType amount = AsShown(account, balance);
        return CurrencyCodeOf(account).IsEmpty() ? Money2Str(amount) : WithCurrency(account, amount);
    }

    // The date is checked before any lock is taken, so a refusal there leaves nothing to release.
    // The statement is undone only if the locks were obtained. They are released whatever the
    // outcome, and before the refusals are told, so that they are not held meanwhile.
    bool DoUndoReconcile() {
        const DateType32 date = m_undo.GetStatementDate();
        if (FAILED(PasswordDateTransAvailable(0, date, date))) return false;
        TransLockErrorFlags refusals;
        const bool isDone =
            m_undo.AcquireTransLocks(refusals).Succeeded() && m_undo.UndoReconcile().Succeeded();
        m_undo.ReleaseTransLocks();
        TellLockFailures(refusals);
        return isDone;
    }

    UndoReconciliationController& m_undo;
};

}  // namespace

// `holder` is there only to take the lock on the account, and being declared first it is destroyed
// after `undo`. The conditions follow one another: the lock, a statement that can be undone, the
// consent of the listeners, the permission. The dialog opens only if all of them are met.
void UndoReconcile(const CAccnt& account) {
    ReconciliationController holder;
    if (account.IsValid() && !LockForReconciling(holder, account)) return;
    UndoReconciliationController undo(account);
    // A zero date stands for no earlier statement.
    if (undo.GetStatementDate().IsZero()) return Tell(kTextNothingToUndo);
    if (!ApproveUndoReconcileUIActivity{&undo}.ApproveAll().Succeeded()) return;
    if (FeaturePermissionAvailable(kReconciliation, kActionUse, true)) UndoReconcileDlg(undo).DoModal();
}

// --- Locate Discrepancies ---

namespace {

// The four buttons are numbered in one run from kRestart to kReport, and OnObjClick tests for that
// range. The layout number also serves to find the window when it is already open.
constexpr int16_t kLayout = 4165, kLastReconciled = 4166, kBeginning = 4167, kRestart = 4168, kUndo = 4169,
                  kPreviousReports = 4170, kReport = 4171;

// What is owed on a card or a loan reads as a positive amount.
BalType CalcBeginningBalance(const CAccnt& account) {
    // Loans are turned round here and the others are left to AsShown, so no balance is turned
    // twice. A loan with -1200 cleared reads 1200.
    const BalType cleared = ClearedBalance(account);
    const bool isLoan =
        account.GetType() == kAccntOtherCurrentLiability || account.GetType() == kAccntLongTermLiability;
    return isLoan ? BalType_ZERO_DOLLAR - cleared : AsShown(account, cleared);
}

// Belongs to its window.
class CFixPreviousReconcileDlg : public ReconAccountDialog, private CNotify<CNotifyDataAccntBalChanged> {
  public:
    // An account that cannot be reconciled is replaced at once, so that m_account keeps to what
    // the base class asks for.
    explicit CFixPreviousReconcileDlg(const CAccnt& account)
        : ReconAccountDialog(AccountTypeIsReconcilable(account) ? account : FirstAccountToReconcile()) {}
    // Neither cast is checked, so the window has to be one that Open made. Going by way of CFormIF
    // lets the compiler find the whole object correctly although the class has a second base.
    static CFixPreviousReconcileDlg* Of(HWND window) {
        CFormIF* form = static_cast<CFormIF*>(FormWinGetRefCon(FormWinHandleFromWindow(window)));
        return static_cast<CFixPreviousReconcileDlg*>(form);
    }
    // Brings another account into the window that is already open. Nothing happens if that account
    // cannot be reconciled, is the one shown, or if the window declines to be restarted. m_account
    // is set before RefreshInfo, which reads it.
    void TakeUp(const CAccnt& account) {
        const bool isOther = AccountTypeIsReconcilable(account) && !(account == m_account);
        if (!isOther || !FormWinSaveNRestart(m_hFormWin, nullptr, true, kButtonForStored, 0, 0, 0)) return;
        m_account = account;
        FormWinRefresh(m_hFormWin);
        RefreshInfo();
    }
    // Returns while the window stays open, so there is no button to wait for. The object has to
    // come from new, since the window disposes of it.
    void Open() {
        FormWinCreate(GetTabrixInstance(), kLayout, &OwningProc, nullptr, nullptr, this, 0, nullptr,
                      {AccountField()});
    }

  private:
    // Without an earlier statement the date reads as never and Undo is disabled. This has to run
    // again after whatever may move the last statement, the cleared balance or the account.
    void RefreshInfo() override {
        const DateType32 last = ReconGetLastStatementDate(m_account);
        FormWinSetObjTitle(
            m_hFormWin, kLastReconciled,
            ReconText(kTextLastReconciledLine, last.IsZero() ? ReconText(kTextNever) : DateToString(last)));
        FormWinSetObjTitle(
            m_hFormWin, kBeginning,
            ReconText(kTextBeginningBalance, WithCurrency(m_account, CalcBeginningBalance(m_account))));
        FormWinSetObjEnabled(m_hFormWin, kUndo, !last.IsZero());
    }

    // A notice can arrive while there is no window, hence the first test. One that names no
    // account is taken to concern this one too.
    void Notify(const CNotifyDataAccntBalChanged* data) override {
        if (m_hFormWin && (!data->account || *data->account == m_account)) RefreshInfo();
    }

    bool OnIsFormDirty() override { return false; }

    // The record number of the account is saved with the desktop, and ReconBatchCommand::Execute
    // opens the window again from it.
    int64_t OnEvent(FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t d1,
                    int64_t) override {
        if (event == kFormLinkTexts) return LinkToHelp(d1, "HAP_RECONCILIATION_DIAGNOSE_DISCREPANCIES");
        const ReconBatchCommand command(ReconBatchCommand::kLocateDiscrepancies, m_account.GetRecNum());
        if (event == kFormSaveDesktop)
            SaveWindowRestoreInfo(FormWinGetWindow(window), command.GetType(), &command);
        return 0;
    }

    // The field being edited has to pass its check before a button acts on m_account. Undo, the
    // previous reports and the discrepancy report leave the window open.
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        if (id < kRestart || id > kReport) return kClickDefault;
        if (!FormWinValidateCurObj(m_hFormWin)) return kClickHandled;
        // Refreshed even if the undo was called off, because UndoReconcile does not say how it
        // ended.
        if (id == kUndo) UndoReconcile(m_account), RefreshInfo();
        if (id == kPreviousReports) PrevReconcile(m_account);
        if (id == kReport) {
            TCritEditTag criteria;
            criteria.account = m_account.GetRecNum();
            CreateStdReport(kReportReconDiscrepancies, nullptr, &criteria);
        }
        if (id != kRestart) return kClickHandled;
        CArguments arguments;
        arguments.PutEdListElem("Account", m_account);
        // Delayed, so that the click is dealt with and this window can close before the Reconcile
        // window comes up.
        ExecuteCommandDelayed(CCommandAndArgs("kxw:reconcile", arguments));
        return kClickCancel;
    }
};

}  // namespace

// There is one such window at a time: an open one is brought forward and given the account.
void DoFixPreviousReconcile(const CAccnt& account) {
    if (HWND open = FindOurWindow(kFormWindow, kLayout, GetTabrixInstance())) {
        ChooseWindow(open);
        return CFixPreviousReconcileDlg::Of(open)->TakeUp(account);
    }
    (new CFixPreviousReconcileDlg(account))->Open();
}
