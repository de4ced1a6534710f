// The print run of checks. Printing posts nothing: a check gets its number, leaves the queue and, by
// preference, takes today's date. That is stored before its page is printed, so that no check is on paper
// and still waits; when the job fails, all is put back.

#include "src/printing/kxprint.h"

#include <set>

#include "host/books/commonkit/progress.h"
#include "host/books/hostservices/appmsg.h"
#include "host/books/hostservices/inproductmessages.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/linestates.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/checkprefs.h"
#include "host/books/storekernel/refusal.h"
#include "host/documents/postingmodel/checknumbers.h"
#include "host/ground/base/editrecord.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/services/addonfunctions/multiuseractivity.h"
#include "host/services/wagetools/payrolllock.h"
#include "src/edit/sourceaccount.h"
#include "src/framework/module.h"
#include "src/printing/billpaymentdetail.h"
#include "src/printing/checkpage.h"
#include "src/printing/checkselection.h"
#include "src/printing/formprintconfirmation.h"
#include "src/printing/papertexts.h"

namespace {

constexpr int32_t kNotPutBack = 1733;

// The number stands both in the target and in the master; both must be set together, or the two
// would disagree.
void SetNumber(TransTag& check, const char* number) {
    check.GetTarget(0)->SetDocument(number);
    check.GetMaster()->SetSourceDoc(number);
}

// All that printing changes in a check.
struct PrintState {
    // Must be taken before NumberCheck, which overwrites these values.
    explicit PrintState(const TransTag& check)
        : number(check.GetTarget(0)->GetDocument()),
          waits(check.GetTarget(0)->GetToBePrinted()),
          date(check.GetMaster()->GetDate()) {}

    // Changes the check in memory; storing it is up to the caller.
    void PutInto(TransTag& check) const {
        SetNumber(check, number);
        check.GetTarget(0)->SetToBePrinted(waits);
        check.GetMaster()->SetDate(date);
    }

    Util::TString number;
    bool waits;
    DateType32 date;
};

// A payment of payroll liabilities is numbered here, unless its agency withdraws the money by itself.
bool IsOnline(const TransTag& check) {
    if (check.GetMaster()->GetView() == TVIEW_LIABCHECK) return check.GetMaster()->GetIsEfePayment();
    return check.GetTarget(0)->GetOnlineState() != 0;
}

// A paycheck keeps its pay day: by it the wages belong to a month and a year.
bool ShouldStampPrintDateOnCheck(const TransTag& check) {
    // A check that has cleared keeps its date too, and so does one whose move from its own date to
    // today would affect a closed period.
    return CheckPrefs::GetPrintedCheckDate() && check.GetMaster()->GetView() != TVIEW_PAYCHECK &&
           check.GetTarget(0)->GetCleared() == kNotCleared &&
           !TxnAffectClosedPeriod(true, check.GetMaster()->GetDate(), GetSystemDate());
}

// The bank numbers an online payment.
void NumberCheck(TransTag& check, int64_t number) {
    // The mark is taken away before the online test, so an online payment leaves the queue as
    // well, though it gets neither number nor date here.
    check.GetTarget(0)->SetToBePrinted(false);
    if (IsOnline(check)) return;
    SetNumber(check, std::to_string(number).c_str());
    if (ShouldStampPrintDateOnCheck(check)) check.GetMaster()->SetDate(GetSystemDate());
}

// The spoiled number stays used. An online payment waits for its bank, not for paper.
void PutBackInQueue(TransTag& check) {
    if (IsOnline(check)) return;
    // Number and mark are reset, but a date stamped at printing stays, unlike with
    // PrintState::PutInto.
    SetNumber(check, "");
    check.GetTarget(0)->SetToBePrinted(true);
}

// Reads the stored check, locks it, applies the change and records it; a failure at any of these
// steps gives false. On success the caller's check holds the changed state, ready to be printed.
// What must be stored together with the check goes into alongside.
bool ChangeStored(uint32_t master, TransTag& check, const std::function<void(TransTag&)>& change,
                  const std::function<void()>& alongside = {}) {
    // ReadTrans takes the address of a pointer; this one points to the caller's check, which the
    // lines below go on to lock and change.
    TransTag* read = &check;
    LockReturnInfoType info;
    if (!TransTag::ReadTrans(master, &read) || !check.AcquireTransLock(&info, false)) return false;
    change(check);
    return check.RecordWith(nullptr, alongside) != 0;
}

// The caller holds the account's lock.
void StoreLastPrintedCheckNumber(const CAccnt& bank, const char* number) {
    constexpr int32_t kQuietly = 3;
    CAccnt account(bank.GetRecNum());
    // Without the write lock the account keeps its old number, and the user is not told.
    if (!WriteLockAccountForPrinting(&account, false)) return;
    account.SetLastPrintDoc(number);
    account.WriteToDisk(kQuietly);
}

void TellPrinted(TViewType view) {
    const CNotifyDataTransChanged printed{.kind = kTransPrinted, .view = view};
    CNotify<CNotifyDataTransChanged>::NotifyAll(&printed);
}

void FinishRun(int64_t lastNumber, const CAccnt& bank) {
    constexpr const char* kHasPrintedChecks = "WENDAX.PrintChecks";
    // Zero means that no number was given: nothing was printed from the batch, or the single check
    // was an online payment.
    if (lastNumber) WarnReorderChecks(lastNumber, bank);
    PrefGetPrefHandle()->WriteDBPreferences(kHasPrintedChecks, "1");
}

// The maker's offer, if he has one, comes when the run has given up its locks.
struct DelayedInProductMessage : AppMsg {
    explicit DelayedInProductMessage(const char* place) : offer(place) {}
    void ProcessMsg() override {
        if (!offer.IsThere()) return;
        const int32_t answer =
            MessageContextContainer(__FILE__, __LINE__, __func__)
                .KXMSG_MessageO(GetTabrixInstance(), nullptr, kIconInformation, kButtonsGiven, 0, "Brennick",
                                offer.GetText(), {"&Tell Me More", "&Not Now"}, 1);
        // Answer 0 is the first button, Tell Me More.
        if (answer == 0) ExecuteCommand(offer.GetCommand().c_str());
    }
    const InProductMessage offer;
};

void FollowUpPaychecks() {
    constexpr int32_t kTipAboutPayStubs = 2082;
    OneTimeMessage(nullptr, kTipAboutPayStubs, nullptr, nullptr, nullptr);
    new DelayedInProductMessage("PrintPaycheck");
}

// One job: its pages, and the question which of them came out spoiled.
class CheckJob {
  public:
    // FormPrintConfirmation chooses its layout by view, so a bill payment or liability check is
    // passed on as a plain check; with its own view it would get the layout of the other forms.
    // The job's title is built from the first number, as in "Checks 1024".
    CheckJob(int64_t first, TViewType view, const char* stubMessage = "")
        : m_confirmation(view == TVIEW_PAYCHECK ? view : TVIEW_CHECK),
          m_stubMessage(stubMessage),
          m_job(((view == TVIEW_PAYCHECK ? "Paychecks " : "Checks ") + std::to_string(first)).c_str(),
                kFormOfChecks) {}

    // Not open is not the same as cancelled: callers leave at once after a cancel, but otherwise
    // skip the printing and still call End.
    bool IsOpen() const { return m_job.IsOpen(); }
    bool IsCancelled() const { return m_job.IsCancelled(); }

    void Print(const TransTag& check, const CTransaction* inWindow = nullptr) {
        PaperCheck page = PageOfCheck(check, m_told, inWindow);
        page.message = m_stubMessage;
        m_job.Print(page);
        // Just collected here; End marks the credit links once the job has succeeded, so a failed
        // job leaves them alone.
        if (check.GetMaster()->GetView() == TVIEW_BILLCHECK)
            m_billPayments.push_back(check.GetMaster()->GetRecNum());
        m_confirmation.AddFormA(check.GetMaster()->GetRecNum(), page.number, page.payee, page.amount);
    }

    // Closes the job and must come before AskForSpoiled. On false the user has been told already,
    // and the caller has to put the checks back.
    bool End() {
        if (!m_job.End()) {
            KXWarnMsgO(0, KX_HERE, TextOf(kTextNotPrinted));
            return false;
        }
        ForEachStored(m_billPayments, &MarkBillCreditLinks);
        return true;
    }

    std::vector<uint32_t> AskForSpoiled() { return m_confirmation.DisplayDialog(); }

    void RemindIfNotOnPaper() const {
        constexpr int32_t kTipAboutChecksInFile = 2235;
        if (m_job.IsDivertedToFile())
            OneTimeMessage(nullptr, kTipAboutChecksInFile, nullptr, nullptr, nullptr);
    }

  private:
    FormPrintConfirmation m_confirmation;
    const Util::TString m_stubMessage;
    SlipJob m_job;
    ToldCredits m_told;
    std::vector<uint32_t> m_billPayments;
};

// --- All that wait ---

class CheckBatch {
  public:
    CheckBatch(CheckJob& job, const CheckSelection& selection) : m_job(job), m_selection(selection) {
        // Read before the first check is numbered, since StoreWithCheck moves the account's last
        // number on during the run. RequeueUnprintedChecks needs the old one.
        CAccnt(selection.GetAccount().GetRecNum()).GetLastPrintDoc(m_lastBefore);
    }

    void Run() {
        if (m_job.IsOpen()) PrintTicked();
        // A failed job ends here: there is no question about spoiled checks, no reorder warning
        // and no notice to others.
        if (!m_job.End()) return RequeueUnprintedChecks();
        Util::TString notBack;
        for (const uint32_t master : m_job.AskForSpoiled()) {
            TransTag check;
            // One that can't be changed does not stop the rest; the names are gathered for a
            // single warning after the loop.
            if (!ChangeStored(master, check, &PutBackInQueue)) AddName(notBack, TitleOfTransaction(master));
        }
        if (!notBack.IsEmpty()) KXWarnMsgO(0, KX_HERE, kNotPutBack, false, notBack);
        m_job.RemindIfNotOnPaper();
        FinishRun(m_last, m_selection.GetAccount());
        // The views are a set, so ten paychecks cause one notice, not ten.
        for (const TViewType view : m_payrollViews) TellPrinted(view);
        if (m_payrollViews.contains(TVIEW_PAYCHECK)) FollowUpPaychecks();
    }

  private:
    // A check that can't be stored ends the batch.
    void PrintTicked() {
        const std::vector<uint32_t> ticked = m_selection.GetTicked();
        DoWorking(nullptr, int32_t(ticked.size()), 0, TextOf(kTextPrinting), 1);
        ForgetRefusal();
        // The search does the printing: its test prints one check after another and stops at the
        // first that fails. With three ticked and the second refused, the first is printed, and
        // the second and third go on waiting. The job is still ended afterwards for the pages it
        // has.
        const auto refused = std::ranges::find_if_not(
            ticked, [this](uint32_t master) { return PrintQueuedCheck(master) && Percent(1); });
        EndWorking();
        if (refused == ticked.end()) return;
        Util::TString told;
        told.FormatParams(TextOf(kTextNotStored), BeginSentence(DescribeTransaction(*refused)),
                          CompanyFile::WhyNotStored());
        KXWarnMsgO(0, KX_HERE, told);
    }

    // The account's last number is stored with each check, so that none is given twice after a crash, and
    // none is used up by a check that was refused.
    bool PrintQueuedCheck(uint32_t master) {
        // Zero in m_last means that this is the first check, which takes the number the user
        // confirmed; later ones follow on from m_last.
        const int64_t number = m_last ? CheckNumberAfter(m_last) : m_selection.GetFirstNumber();
        TransTag check;
        std::optional<PrintState> before;
        const bool isStored = ChangeStored(
            master, check,
            [&](TransTag& stored) {
                // Filled inside the change, when the check has been read and locked but not yet
                // altered, so it holds exactly what a failed job must restore.
                before.emplace(stored);
                // What the payroll service holds, it numbers.
                stored.GetMaster()->GetOnService() ? stored.GetTarget(0)->SetToBePrinted(false)
                                                   : NumberCheck(stored, number);
            },
            [&] { StoreWithCheck(check, number); });
        // Leaves before m_last moves and before a page is printed, so the number remains free.
        if (!isStored) return false;
        // Noted before the page is printed, so that the check is put back if the job fails.
        m_printed.emplace_back(master, *before);
        m_last = number;
        m_job.Print(check);
        const TViewType view = check.GetMaster()->GetView();
        if (view == TVIEW_PAYCHECK || view == TVIEW_LIABCHECK) m_payrollViews.insert(view);
        return true;
    }

    // Another program may have written a check with this number since the user was asked.
    void StoreWithCheck(const TransTag& check, int64_t number) const {
        const std::string text = std::to_string(number);
        const CAccnt& bank = m_selection.GetAccount();
        // True when NumberCheck has put this number on the check. An online payment or one held by
        // the service was not given it, so the search for duplicates and the keeping of the number
        // are skipped.
        const bool isOnPaper = text == check.GetTarget(0)->GetDocument();
        // The check's own record is named in the search so that it doesn't count as its own
        // duplicate. A number that the selection allows twice is not searched for.
        if (isOnPaper && !m_selection.MayUseTwice(number) &&
            IsCheckNumberUsed(bank, text.c_str(), check.GetMaster()->GetRecNum())) {
            RefuseSave("Check number " + text + " was used meanwhile.");
            // Leaves before the number is kept and before the account's last number moves.
            return;
        }
        if (isOnPaper) KeepPrintedNumber(bank, text.c_str());
        StoreLastPrintedCheckNumber(bank, text.c_str());
    }

    void RequeueUnprintedChecks() {
        Util::TString notBack;
        DoWorking(nullptr, int32_t(m_printed.size()), 0, TextOf(kTextPuttingBack), 1);
        for (const auto& printed : m_printed) {
            Percent(1);
            TransTag check;
            Util::TString number;
            const auto putBack = [&](TransTag& stored) {
                // Must be read before PutInto overwrites it, since the step stored alongside has
                // to forget the printed number. For a check printed as 1005 that had none before,
                // number holds 1005 while the check goes back to an empty one.
                number = stored.GetTarget(0)->GetDocument();
                printed.second.PutInto(stored);
            };
            if (!ChangeStored(printed.first, check, putBack,
                              [&] { ForgetPrintedNumber(m_selection.GetAccount(), number.c_str()); }))
                AddName(notBack, TitleOfTransaction(printed.first));
        }
        EndWorking();
        // If one check could not be put back, it still bears its number, so the account's last
        // number must not go back either. With 1000 before the run and 1001 to 1003 printed, the
        // account returns to 1000 if all three are restored, and otherwise stays at 1003.
        if (!notBack.IsEmpty()) return KXWarnMsgO(0, KX_HERE, kNotPutBack, false, notBack);
        StoreLastPrintedCheckNumber(m_selection.GetAccount(), m_lastBefore);
    }

    CheckJob& m_job;
    const CheckSelection& m_selection;
    std::vector<std::pair<uint32_t, PrintState>> m_printed;  // and how they were
    std::set<TViewType> m_payrollViews;                      // among them
    int64_t m_last = 0;
    char m_lastBefore[21] = "";
};

// Who cancels the print dialog is back at the selection.
void PrintWaiting(CAccnt account, TViewType view, ProgramFeature feature) {
    if (!FeaturePermissionAvailable(feature, kActionPrint, true)) return;
    if (account.IsNotValid()) GetNewSourceAccnt(account, view);
    // An account that isn't a bank account is replaced by an empty one before the selection is
    // made.
    CheckSelection selection(view, account.GetType() == KxEnumerations::kAccntBank ? account : CAccnt());
    if (view == TVIEW_CHECK) TrackFeatureLock("FeatureLockAcquired", "PrintChecks");
    while (selection.Run()) {
        CheckJob job(selection.GetFirstNumber(), view, selection.GetStubMessage());
        if (!job.IsCancelled()) return CheckBatch(job, selection).Run();
    }
}

}  // namespace

void PrintChecks(const CAccnt& account) {
    TrackFeatureLock("FeatureOpened", "PrintChecks");
    PrintWaiting(account, TVIEW_CHECK, kChecks);
}

void PrintPayChecks(const CAccnt& account) {
    // The lock is declared in the if statement, so it is held until the whole run has ended.
    // Without it nothing is printed.
    if (KXPLock payroll; payroll.LockFeature(nullptr, true))
        PrintWaiting(account, TVIEW_PAYCHECK, kPaychecks);
}

// --- The one in a window, which saves it ---

bool PrintOneCheck(FormWinTag*, TEditTag* edit) {
    if (!edit) return false;
    TransTag& check = *edit->t;
    const CAccnt bank = check.GetTarget(0)->GetAccnt();
    // Zero stands for an online payment, which needs no number. For another check it means that no
    // number was given, and the next line leaves before a job is opened.
    const int64_t number =
        IsOnline(check) ? 0 : AskForCheckNumber(bank, edit->view, check.GetMaster()->GetRecNum());
    if (!number && !IsOnline(check)) return false;
    CheckJob job(number, edit->view);
    if (job.IsCancelled()) return false;

    // Numbering comes before printing so that the page bears the new number. The check is changed
    // in memory here, so after a failed job PutInto is enough to restore it; the account and the
    // kept numbers are not touched until the job has ended well.
    const PrintState before(check);
    NumberCheck(check, number);
    if (job.IsOpen()) job.Print(check, edit->transaction);
    if (!job.End()) {
        before.PutInto(check);
        return false;
    }
    edit->bits.word1 &= ~TEditBits::kAutomaticNumber;  // no other takes its place any more
    if (number) {
        KeepPrintedNumber(bank, std::to_string(number).c_str());
        StoreLastPrintedCheckNumber(bank, std::to_string(number).c_str());
    }
    // The job holds this one check, so an answer that isn't empty means this one. Its number was
    // kept above and stays used; the function still returns true.
    if (!job.AskForSpoiled().empty()) PutBackInQueue(check);
    TellPrinted(check.GetMaster()->GetView());
    job.RemindIfNotOnPaper();
    FinishRun(number, bank);
    return true;
}

bool PrintCheckFromEditTag(TEditTag* edit) {
    // Declared before the call, so the payroll lock is held until PrintOneCheck has returned.
    KXPLock payroll;
    return payroll.LockFeature(nullptr, true) && PrintOneCheck(nullptr, edit);
}

// --- Locks ---

CFeatureLock FeatureLockAccountForPrinting(const CAccnt& account, bool tell) {
    CFeatureLock lock;
    LockReturnInfoType info;
    // The lock is for one account's record number, so checks of another account can be printed
    // meanwhile. The lock object is returned even when it was not acquired; the caller has to test
    // it.
    if (!lock.AcquireLock(&info, GetKXWinInstance(), kCheckPrintingLock, uint32_t(account.GetRecNum())) &&
        tell)
        MU_FeatureLockMsg(info, kCheckPrintingLock).ShowMessage();
    return lock;
}

bool WriteLockAccountForPrinting(CAccnt* account, bool tell) {
    // Null or an account that is not valid gives false without a message, even when tell is true.
    if (!account || account->IsNotValid()) return false;
    LockReturnInfoType info;
    if (account->AcquireWriteLock(&info)) return true;
    if (info.state == kLockChanged && account->AcquireWriteLock(&info)) return true;  // it was read anew
    // The state is that of the last attempt, as a second try fills info again. If somebody holds
    // the account, the message names them; other failures get the general message.
    if (tell && info.state == kLockInUse) {
        MU_EdListInUseMsg(WhoHasTheLock(info).c_str(), account->GetEdListType()).ShowMessage();
    } else if (tell) {
        MU_EdListLockFailMsg(account->GetEdListType()).ShowMessage();
    }
    return false;
}
