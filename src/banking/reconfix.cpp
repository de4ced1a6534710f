// When the beginning balance is not the statement's: finding what was changed, and taking a statement back.

#include "host/books/commonkit/criteria.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/clearedstates.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/services/tabulate/reports.h"
#include "src/banking/recon.h"
#include "src/banking/reconactivity.h"
#include "src/banking/recondata.h"
#include "src/framework/module.h"

using namespace KxEnumerations;

// --- Undo ---

namespace {

bool ConfirmUndo(const UndoReconciliationController& undo) {
    constexpr int16_t kLayout = 4190;
    Util::TString current =
        WithCurrency(undo.GetAccount(), AsShown(undo.GetAccount(), undo.GetCurrentEndingBalance()));
    Util::TString previous =
        WithCurrency(undo.GetAccount(), AsShown(undo.GetAccount(), undo.GetPreviousEndingBalance()));
    CFormIF dialog;
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), kLayout, &CFormIF::Proc, nullptr, nullptr, &dialog, 1, &button,
                  {{kFieldTextShown, 0, &current}, {kFieldTextShown, 0, &previous}});
    return button == kObjOk;
}

bool DoUndoReconcile(UndoReconciliationController& undo) {
    if (FAILED(PasswordDateTransAvailable(0, undo.GetStatementDate(), undo.GetStatementDate()))) return false;
    TransLockErrorFlags refusals;
    const bool isDone = undo.AcquireTransLocks(refusals).Succeeded() && undo.UndoReconcile().Succeeded();
    undo.ReleaseTransLocks();
    TellLockFailures(refusals);
    return isDone;
}

}  // namespace

void UndoReconcile(const CAccnt& account) {
    ReconciliationController holder;
    if (account.IsValid() && !LockForReconciling(holder, account)) return;
    UndoReconciliationController undo(account);
    if (undo.GetStatementDate().IsZero()) return KXInfoMsgO(0, KX_HERE, ReconText(kTextNothingToUndo));
    const ApproveUndoReconcileUIActivity request{&undo};
    if (!Approve<ApproveUndoReconcileUIActivity>::ApproveAll(&request).Succeeded()) return;
    if (!FeaturePermissionAvailable(kReconciliation, kActionUse, true) || !ConfirmUndo(undo)) return;
    KXInfoMsgO(0, KX_HERE, ReconText(DoUndoReconcile(undo) ? kTextUndone : kTextNotUndone));
}

// --- Locate Discrepancies ---

namespace {

constexpr int16_t kLayout = 4165, kLastReconciled = 4166, kBeginning = 4167, kRestart = 4168, kUndo = 4169,
                  kPreviousReports = 4170, kReport = 4171;

// What is owed on a card or a loan reads as a positive amount.
BalType BeginningBalanceOf(const CAccnt& account) {
    const BalType cleared = ClearedBalance(account);
    const bool isLoan =
        account.GetType() == kAccntOtherCurrentLiability || account.GetType() == kAccntLongTermLiability;
    return isLoan ? BalType_ZERO_DOLLAR - cleared : AsShown(account, cleared);
}

// Belongs to its window.
class DiscrepanciesWindow : public ReconAccountDialog, private CNotify<CNotifyDataAccntBalChanged> {
  public:
    explicit DiscrepanciesWindow(const CAccnt& account) : ReconAccountDialog(account) {}
    void Open() {
        FormWinCreate(GetTabrixInstance(), kLayout, &Procedure, nullptr, nullptr, this, 0, nullptr,
                      {AccountField()});
    }

  private:
    static int64_t Procedure(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t id,
                             int64_t d1, int64_t d2) {
        const int64_t answer = Proc(window, event, object, id, d1, d2);
        if (event == kFormDestroy) delete static_cast<CFormIF*>(FormWinGetRefCon(window));
        return answer;
    }

    void ShowAccount() override {
        const DateType32 last = ReconGetLastStatementDate(m_account);
        FormWinSetObjTitle(
            m_hFormWin, kLastReconciled,
            last.IsZero() ? ReconText(kTextNever) : ReconText(kTextLastReconciledLine, DateToString(last)));
        FormWinSetObjTitle(
            m_hFormWin, kBeginning,
            ReconText(kTextBeginningBalance, WithCurrency(m_account, BeginningBalanceOf(m_account))));
        FormWinSetObjEnabled(m_hFormWin, kUndo, !last.IsZero());
    }

    void Notify(const CNotifyDataAccntBalChanged* data) override {
        if (m_hFormWin && (!data->account || *data->account == m_account)) ShowAccount();
    }

    bool OnIsFormDirty() override { return false; }

    int64_t OnEvent(FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t d1,
                    int64_t) override {
        if (event == kFormLinkTexts) return LinkToHelp(d1, "HAP_RECONCILIATION_DIAGNOSE_DISCREPANCIES");
        const ReconBatchCommand command(ReconBatchCommand::kLocateDiscrepancies, m_account.GetRecNum());
        if (event == kFormSaveDesktop)
            SaveWindowRestoreInfo(FormWinGetWindow(window), command.GetType(), &command);
        return 0;
    }

    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        if (id < kRestart || id > kReport) return kClickDefault;
        if (!FormWinValidateCurObj(m_hFormWin)) return kClickHandled;
        if (id == kUndo) UndoReconcile(m_account), ShowAccount();
        if (id == kPreviousReports) PrevReconcile(m_account);
        if (id == kReport) {
            TCritEditTag criteria;
            criteria.account = m_account.GetRecNum();
            CreateStdReport(kReportReconDiscrepancies, nullptr, &criteria);
        }
        if (id != kRestart) return kClickHandled;
        CArguments arguments;
        arguments.PutEdListElem("Account", m_account);
        ExecuteCommandDelayed(CCommandAndArgs("kxw:reconcile", arguments));
        return kClickCancel;
    }
};

}  // namespace

void DoFixPreviousReconcile(const CAccnt& account) {
    if (HWND open = FindOurWindow(kFormWindow, kLayout, GetTabrixInstance())) return ChooseWindow(open);
    (new DiscrepanciesWindow(account))->Open();
}
