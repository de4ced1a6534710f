/*
 * Runs the window in which statements are set up, previewed, printed or sent. PrintStatements
 * hands new values to the open window or makes the only one, whose fields are bound to m_edit. A
 * run checks m_edit and passes it to SendStatements or to the printing style. The feature lock
 * taken in Open is held until OnDestroy. m_chosen records what the user has touched, so that
 * neither a new day nor a new end date overwrites his dates.
 */
#include "src/billing/statements.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/locks.h"
#include "host/books/hostservices/newday.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/billingprefs.h"
#include "host/documents/templatedesigns/applydesign.h"
#include "host/documents/templatedesigns/customization.h"
#include "host/documents/templatedesigns/statementstyle.h"
#include "host/ground/base/choices.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/batchcommand.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/selectmulti.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/screen/screenengine/typing.h"
#include "host/services/addonfunctions/marketing.h"
#include "host/services/addonfunctions/txnreminderengine.h"
#include "src/billing/finchrg.h"
#include "src/billing/namerows.h"
#include "src/billing/statement.h"
#include "src/billing/stmtedit.h"
#include "src/billing/stmtsend.h"
#include "src/edit/menucommands.h"
#include "src/framework/module.h"
#include "src/framework/notifications.h"
#include "src/framework/usageevents.h"

using namespace KxEnumerations;

namespace {

constexpr int16_t kLayout = 7050, kFeatureLock = 5, kCustomers = kNameCustomer + 1;

enum ObjectId : int16_t {
    kPrint = 57,
    kPreview = 58,
    kCustomize = 70,
    kAccount = 7002,
    kStartDate = 7003,
    kEndDate = 7004,
    kChoose = 7007,
    kCustomer = 7009,
    kCustomerType = 7011,
    kFinanceCharge = 7015,
    kStatementDate = 7016,
    kOfPeriod = 7051,
    kAllOpen = 7052,
    kAllCustomers = 7005,
    kSeveralCustomers = 7020,
    kOneCustomer = 7008,
    kCustomersOfType = 7010,
    kCustomersSentTo = 7021,
    kPerJob = 7056,
    kItemDetails = 7057,
    kInZipOrder = 7058,
    kDueDates = 7064,
    kSuppressZero = 7014,
    kSuppressBelow = 7059,
    kSuppressNoActivity = 7061,
    kTemplate = 7019,
    // The ids of kEmail and kFax go on to SendStatements as its command, so they have to be the
    // shared constants.
    kEmail = kStmtEmail,
    kFax = kStmtFax,
    kViewSelected = kStmtViewSelected,
    kSendMethod = 7025,
    kOnlyPastDue = 7053,
    kDaysPastDue = 7054,
    kThreshold = 7060,
    kSuppressInactive = 7062,
    kDaysLabel = 7065,
    kReminders = 7066,
};
// Shown or hidden together, depending on whether payment reminders are enabled.
constexpr int16_t kAboutReminders[] = {1758, 1759, 1760, kReminders};
enum Message : int32_t {
    kNoCustomers = 107,
    kNoneCreated = 109,
    kNoAccount = 110,
    kNoCustomerChosen = 862,
    kNoneSelected = 863,
    kNoTypeChosen = 864,
    kNoTemplate = 865,
    kNotDays = 1344,
    kNoReceivables = 1472,
    kPeriodReversed = 31300,
    kNoDate = 31301,
};

// Lists the customers whom a run would go through. It is used as a temporary object, so it relies
// on Show not returning before the window is closed.
class CViewSelectedCustomersWindow : CFormIF {
  public:
    void Show(const std::vector<CName>& names) {
        constexpr int16_t kSelectedLayout = 7026;
        m_names.SetNames(names);
        FormWinCreate(GetTabrixInstance(), kSelectedLayout, &Proc, static_cast<CFormIF*>(this), nullptr,
                      nullptr, 1, nullptr, {{kList, kFieldList, nullptr}});
    }

  private:
    static constexpr int16_t kList = 7027;
    bool OnCreate(FormWinTag* window) override {
        // The rows are a separate object from the window, so they are tied to the list here and
        // get its events through OnEvent.
        m_names.SetFormObj(FormWinGetObjHandle(window, kList), GetTabrixInstance(), kList);
        return true;
    }
    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t id, int64_t d1,
                    int64_t d2) override {
        return id == kList ? m_names.FormMsgHandler(event, d1, d2) : 0;
    }
    NameRows m_names{NameRows::kPlain};
};

class StatementsWindow : public CFormIF, private CNotify<CNotifyNewDay> {
  public:
    bool Open(const CAccnt& account, const StmtInitValueInfo& values) {
        // The lock comes before all else: if somebody holds it, the user is told who stands in the
        // way and no window is made.
        if (LockReturnInfoType info; !m_lock.AcquireLock(&info, GetKXWinInstance(), kFeatureLock)) {
            MU_FeatureLockMsg(info, kFeatureLock).ShowMessage();
            return false;
        }
        m_edit.account = account;
        ProposePeriod();
        m_edit.ReadChoices();
        if (values.custJob.IsValid()) m_edit.mode = StmtEditTag::kOne;
        // Last, so that the caller's template and customer win over the stored choices that
        // ReadChoices brings.
        TakeUp(values);
        return FormWinCreate(GetTabrixInstance(), kLayout, &Proc, static_cast<CFormIF*>(this), nullptr,
                             nullptr, 0, nullptr, Fields()) != nullptr;
    }

    // Serves a window that is about to be made as well as one that is open. Values that aren't
    // valid leave what is there alone.
    void TakeUp(const StmtInitValueInfo& values) {
        if (values.style.IsValid()) m_edit.style = values.style;
        if (values.custJob.IsValid()) {
            m_edit.custJob = values.custJob;
            m_edit.custType.SetRecNum(0);
            m_edit.sendMethod = CName::kSendByMail;
            // These two go back to the preferences, so that what was set for an earlier run
            // doesn't carry over to this customer.
            m_edit.isPerJob = BillingPrefs::GetStmtPrintOne();
            m_edit.suppressesZero = BillingPrefs::GetStmtSuppressZeroBals();
        }
        // Before the window exists there is nothing to restart, and setting the values is enough.
        if (m_hFormWin && (values.style.IsValid() || values.custJob.IsValid())) FormWinRestart(m_hFormWin);
    }

  private:
    void ProposePeriod() {
        const DateType32 today = GetSystemDate();
        // Either today or the date of the last statements is the starting point, as the preference
        // has it; today goes along in both cases.
        m_edit.SetDefaultPeriod(
            BillingPrefs::GetDefaultDateUseSystem() ? today : BillingPrefs::GetLastStmtDate(), today);
    }
    void Notify(const CNotifyNewDay*) override {
        // Any entry in m_chosen means that the user has changed something. His dates then stay at
        // a new day, as they do while he is typing.
        if (!m_chosen.IsEmpty() || IsUserTyping(m_hFormWin)) return;
        ProposePeriod();
        FormWinRefresh(m_hFormWin);
    }

    // --- Its fields ---

    std::vector<FieldEntry> Fields() {
        constexpr int32_t kStatementTemplates = 5;
        auto check = [](uint8_t& flag) { return FieldEntry(kFieldCheck, &flag); };
        // One binding serves all the buttons of a group, so that they set the same variable: two
        // buttons share the kind, five the mode.
        const FieldEntry kind(kFieldRadio, &m_edit.kind), mode(kFieldRadio, &m_edit.mode);
        // Most fields write straight into m_edit. The statement date has a setter because the
        // choice must also be noted, and the days past due because text has to become a number.
        return {
            {kStatementDate, kFieldDate,
             MakeBinder<DateType32>(this, &StatementsWindow::GetStatementDate,
                                    &StatementsWindow::SetStatementDate)},
            {kAccount, kFieldElement, &m_edit.account, kAccntReceivable + 1},
            {kOfPeriod, kind},
            {kStartDate, kFieldDate, &m_edit.startDate},
            {kEndDate, kFieldDate, &m_edit.endDate},
            {kAllOpen, kind},
            {kOnlyPastDue, check(m_edit.onlyPastDue)},
            {kDaysPastDue, kFieldString,
             MakeBinder<Util::TString>(this, &StatementsWindow::GetDaysPastDueText,
                                       &StatementsWindow::SetDaysPastDueText,
                                       &StatementsWindow::ValidateDaysPastDue)},
            {kAllCustomers, mode},
            {kSeveralCustomers, mode},
            {kOneCustomer, mode},
            {kCustomer, kFieldElement, &m_edit.custJob, kCustomers},
            {kCustomersOfType, mode},
            {kCustomerType, kFieldElement, &m_edit.custType},
            {kCustomersSentTo, mode},
            {kSendMethod, kFieldLayoutChoice, &m_edit.sendMethod},
            {kTemplate, kFieldElement, &m_edit.style, kStatementTemplates},
            {kPerJob, kFieldLayoutChoice, &m_edit.isPerJob},
            {kItemDetails, check(m_edit.showsInvoiceDetail)},
            {kInZipOrder, check(m_edit.isInZipOrder)},
            {kDueDates, check(m_edit.printsDueDate)},
            {kSuppressZero, check(m_edit.suppressesZero)},
            {kSuppressBelow, check(m_edit.suppressesBelow)},
            {kThreshold, kFieldAmount, &m_edit.threshold},
            {kSuppressNoActivity, check(m_edit.suppressesNoActivity)},
            {kSuppressInactive, check(m_edit.suppressesInactive)},
        };
    }

    const DateType32& GetStatementDate() const { return m_edit.statementDate; }
    HRESULT SetStatementDate(const DateType32& date, CBFunctor0) {
        m_edit.statementDate = date;
        // From now on OnDataChanged no longer copies the end date here. That copy sets the member
        // directly, so it doesn't count as a choice of the user.
        m_chosen.Add("date");
        return kOk;
    }
    Util::TString GetDaysPastDueText() const { return std::to_string(m_edit.daysPastDue).c_str(); }
    HRESULT SetDaysPastDueText(const Util::TString& text, CBFunctor0) {
        // The number fits only because ValidateDaysPastDue lets nothing above 32767 through. An
        // empty text becomes 0.
        m_edit.daysPastDue = int16_t(std::atoi(text));
        return kOk;
    }
    HRESULT ValidateDaysPastDue(const Util::TString& text) const {
        // Digits alone pass, so a sign or a decimal point is refused, while an empty text is
        // accepted. "32767" is the highest number and "32768" is refused; for one too long for 64
        // bits strtoll answers its largest value, which is refused too.
        const bool isDigits =
            std::string_view(text).find_first_not_of("0123456789") == std::string_view::npos;
        return isDigits && std::strtoll(text, nullptr, 10) <= INT16_MAX ? kOk : HRESULT(0x80040506);
    }
    void OnValidateFieldFailed(int16_t id, FormObjTag*, int32_t) override {
        if (id == kDaysPastDue) KXWarnMsgO(0, KX_HERE, kNotDays);
    }

    // Makes the objects agree with the mode, the kind and the switches. It changes m_edit as well,
    // so it has to run whenever one of these has changed.
    void UpdateStatementOptionObjs() {
        constexpr std::pair<StmtEditTag::Mode, ObjectId> kOfMode[] = {
            {StmtEditTag::kSeveral, kChoose},
            {StmtEditTag::kOne, kCustomer},
            {StmtEditTag::kOfType, kCustomerType},
            {StmtEditTag::kBySendMethod, kSendMethod}};
        // At most one of the four is shown; a mode that isn't in the table shows none.
        for (const auto& [mode, object] : kOfMode)
            FormWinSetObjShown(m_hFormWin, object, m_edit.mode == mode);
        const bool areNamed = m_edit.mode == StmtEditTag::kSeveral || m_edit.mode == StmtEditTag::kOne;
        const bool listsOpen = m_edit.kind == StatementOptions::kOpenTransactions;
        // Whoever is named outright is not to be asked about: the flag is set and its box
        // disabled. It stays set when another mode is chosen later, and the box can then be
        // changed again.
        if (areNamed) m_edit.suppressesInactive = 1;
        // Cleared before the table below is built, which reads it for the days. For a balance
        // forward statement both the box and its days are therefore disabled.
        if (!listsOpen) m_edit.onlyPastDue = 0;
        const std::pair<ObjectId, bool> enabled[] = {
            {kSuppressInactive, !areNamed},      {kStartDate, !listsOpen},           {kEndDate, !listsOpen},
            {kOnlyPastDue, listsOpen},           {kDaysPastDue, m_edit.onlyPastDue}, {kDaysLabel, listsOpen},
            {kThreshold, m_edit.suppressesBelow}};
        for (const auto& [object, isEnabled] : enabled) FormWinSetObjEnabled(m_hFormWin, object, isEnabled);
        // The flags may have changed behind their boxes, so the fields are drawn anew.
        FormWinRefresh(m_hFormWin);
    }

    // --- Its events ---

    bool OnIsFormDirty() override { return false; }
    void OnDestroy() override {
        // The statements go while the lock is still held, since the lock is what keeps other users
        // from writing any. The window object itself remains in g_window.
        CStatement::DeleteAll();
        m_lock.Unlock();
        CNotifyNudgeHighlighter(nullptr, "StatementsClose").NotifyAll();
    }

    int64_t OnEvent(FormWinTag* window, FormEventType event, FormObjTag*, int16_t id, int64_t d1,
                    int64_t d2) override {
        if (event == kFormEntryChosen) return id == kTemplate && OpensTemplatesPage(d2);
        // Only on becoming active, which a d1 other than zero tells. If the offer is taken, the
        // template field is drawn again from m_edit.style.
        if (event == kFormActivate && d1 &&
            ApplyDesignToTemplatesCommand::OfferNewDesign(TVIEW_STMTCHG, m_edit.style))
            FormWinRefreshObj(window, kTemplate);
        if (event == kFormMenuState)
            GlueEnableMenuItem(reinterpret_cast<SetMenuStateTag*>(d1)->menu, kMenuPrint);
        // Clicks the button in place of printing directly, so that the menu passes through the
        // same checks and stores the same choices.
        if (event == kFormMenuCommand && d1 == kMenuPrint) return FormWinObjClick(window, kPrint), 1;
        if (event == kFormSaveDesktop) {
            // What is kept for the desktop is a command that opens the window again, not the
            // choices made in it.
            const KXCommandBatchCommand reopen("kxw:statements");
            SaveWindowRestoreInfo(FormWinGetWindow(window), reopen.GetType(), &reopen);
        }
        // The rest is for a window that has been restarted, also by TakeUp.
        if (event != kFormRestarted) return 0;
        // With a single receivables account there is nothing to choose, and the one that
        // PrintStatements found stays in m_edit.
        FormWinSetObjShown(window, kAccount, AccntTypeHasMult(kAccntReceivable, 0));
        const bool hasReminders = TxnReminderEngine::IsFeatureEnabled(TxnReminderEngine::kPaymentReminders);
        for (const int16_t object : kAboutReminders) FormWinSetObjShown(window, object, hasReminders);
        FormWinSetDefButton(window, kPreview);
        UpdateStatementOptionObjs();
        return 0;
    }

    void OnDataChanged(int16_t id) override {
        // Noted for every field, and enough to make Notify leave the dates alone.
        m_chosen.Add("options");
        // The sign is dropped, so -5 becomes 5, and the field is drawn again to show it.
        if (id == kThreshold) m_edit.threshold = BalAbs(m_edit.threshold);
        if (id == kThreshold) FormWinRefreshObj(m_hFormWin, id);
        // Until the user sets a statement date himself it follows the end date: a period that ends
        // on 31 March is dated 31 March.
        if (id != kEndDate || m_chosen.Has("date")) return;
        m_edit.statementDate = m_edit.endDate;
        FormWinRefreshObj(m_hFormWin, kStatementDate);
    }

    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        // Leaves at once, because GoToReminders closes the window that the lines below work with.
        if (id == kReminders) return GoToReminders(), kClickHandled;
        // A switch can show, hide or disable other objects.
        if (FormWinGetObjHandle(m_hFormWin, id)->IsSwitch()) UpdateStatementOptionObjs();
        if (id == kChoose) {
            EdListSelectMulti(GetNameListPtr(), kCustomers, m_edit.selection, "Print Statements",
                              "Select each customer who gets a statement.");
        }
        if (id == kViewSelected) ViewSelected();
        if (id == kFinanceCharge) AssessFinanceCharges(m_edit.account, kAccntFixed);
        if (id == kCustomize && m_edit.style.IsValid())
            FormsCustomizationProcess("BasicCustomization", m_edit.style, m_hFormWin);
        const bool isRun = id == kPrint || id == kPreview || id == kEmail || id == kFax;
        // The order matters: CompletedForm does the run itself, so it has to stand before the test
        // for a preview, or a preview would never be made. Choices are stored only after a run
        // that succeeded and wasn't a preview.
        if (isRun && CompletedForm(id) && id != kPreview) m_edit.StoreChoices();
        return kClickDefault;
    }

    void GoToReminders() const {
        constexpr int16_t kOfStatements = 101;
        FormWinClose(m_hFormWin, 1, 0);
        TrackUsage([] {
            if (UsageTracker* tracker = UsageEventsGetTracker())
                tracker->RecordText(
                    kUsageOfWindows,
                    "EventSource=AutomatedStatementReminders,EventId=GoToPaymentRemindersClicked", 0);
        });
        CArguments arguments;
        arguments.PutShort("FormTxnType", kOfStatements);
        // Delayed, so that the command runs after this click has been dealt with and not in the
        // midst of closing the window.
        ExecuteCommandDelayed(CCommandAndArgs("kxw:set_up_txnreminders", arguments));
    }

    // --- A run ---

    bool Refuse(int16_t object, int32_t warning) const {
        // The answer is always false, so that a check can warn and give up in a single return.
        FormWinWarnMsg(GetKXWinInstance(), m_hFormWin, object, kTextsWarnings, warning);
        return false;
    }

    void ViewSelected() const {
        // The same iterator supplies the names for printing, so the window shows whom a run starts
        // from. The options that suppress statements may still leave some of them out.
        const std::vector<CName> names = CStatementCustJobIter(&m_edit).GetNames();
        if (names.empty()) Refuse(kViewSelected, kWarnNobodyCovered);
        if (!names.empty()) CViewSelectedCustomersWindow().Show(names);
    }

    bool IsComplete() const {
        const StmtEditTag& e = m_edit;
        const bool hasPeriod = e.kind == StatementOptions::kBalanceForward;
        // The order of the rows is the order of the warnings, as only the first that applies is
        // shown. The customer fields matter only in their own mode, and the period only for a
        // balance forward statement. A start date equal to the end date passes, so a period may be
        // one day long.
        const std::tuple<bool, ObjectId, Message> checks[] = {
            {e.account.IsNotValid(), kAccount, kNoAccount},
            {e.style.IsNotValid(), kTemplate, kNoTemplate},
            {e.mode == StmtEditTag::kSeveral && e.selection.empty(), kChoose, kNoneSelected},
            {e.mode == StmtEditTag::kOne && e.custJob.IsNotValid(), kCustomer, kNoCustomerChosen},
            {e.mode == StmtEditTag::kOfType && e.custType.IsNotValid(), kCustomerType, kNoTypeChosen},
            {e.statementDate.IsZero(), kStatementDate, kNoDate},
            {hasPeriod && (e.startDate.IsZero() || e.startDate > e.endDate), kStartDate, kPeriodReversed}};
        for (const auto& [isWrong, object, warning] : checks) {
            if (isWrong) return Refuse(object, warning);
        }
        return true;
    }

    // True only if the statements were sent or printed; OnObjClick stores the choices by this
    // answer.
    bool CompletedForm(int16_t command) {
        if (!IsComplete()) return false;
        // Sending has a path of its own; everything below is for printing and the preview.
        if (command == kEmail || command == kFax) return SendStatements(m_edit, command, m_hFormWin);
        CStatementStyle style(&m_edit.style);
        // The style has to be prepared from m_edit before it can print, and a failure is reported
        // at the template field.
        if (!style.PreparePrintStatements(m_edit)) return Refuse(kTemplate, kNoTemplate);
        const CStatementStyle::EPrintStmtsResult result =
            style.PrintAllStatements(m_edit, CStatementCustJobIter(&m_edit).GetNames(), command == kPreview);
        constexpr int32_t kOfferToSend = 2190;
        // The date kept here is the one that ProposePeriod starts from next time, unless the
        // preference asks for today's.
        if (result == CStatementStyle::kPrinted && m_edit.AreTheLastOnes())
            BillingPrefs::SetLastStmtDate(m_edit.LastDay());
        if (result == CStatementStyle::kPrinted) HandleSendFormsPrintMarketing(kOfferToSend, 0, true);
        // Nobody covered is a warning, while statements that were all suppressed are merely
        // reported. Other failures get no message at this point.
        if (result == CStatementStyle::kNoCustomers) KXWarnMsgO(0, KX_HERE, kWarnNobodyCovered);
        if (result == CStatementStyle::kAllSuppressed) KXInfoMsgO(0, KX_HERE, kNoneCreated);
        return result == CStatementStyle::kPrinted;
    }

    // The fields are bound to its members, so it has to live as long as the window; TakeUp changes
    // it in place.
    StmtEditTag m_edit;
    CFeatureLock m_lock;
    Choices m_chosen;  // "date": it stays, whatever the period is
};

// A pointer here doesn't mean that a window is open, since closing one leaves the object.
// PrintStatements therefore looks for the window itself.
std::unique_ptr<StatementsWindow> g_window;  // the one that is open, or was last

int32_t OnStatementCommand(const CArguments& arguments, const KXCommandMap*) {
    StmtInitValueInfo values;
    arguments.GetEdListElem("RecNum", values.custJob);
    // Two arguments can give the customer. Both fill the same variable, and this one is read last.
    arguments.GetEdListElem("Name", values.custJob);
    arguments.GetEdListElem("Style", values.style);
    PrintStatements(&values);
    // The answer is the same when PrintStatements refuses, as it has then told the user itself.
    return kOk;
}

const FormsInitialiser kInitialiser(FormsInitialiser::kStatements, &StatementsInitMod, &StatementsTermMod);

}  // namespace

void PrintStatements(const StmtInitValueInfo* values) {
    // A copy, so that a null pointer can stand for no values at all.
    const StmtInitValueInfo given = values ? *values : StmtInitValueInfo();
    if (!FeaturePermissionAvailable(kStatements, kActionPrint, true)) return;
    // The permission has been asked by now, also for a window that is already open. A second one
    // is never made; the open one takes the values over.
    if (HWND open = FindOurWindow(kFormWindow, kLayout, GetTabrixInstance())) {
        ChooseWindow(open);
        return g_window->TakeUp(given);
    }
    CAccnt account;
    // Called for the account that it puts into the last argument; its answer isn't needed here.
    AccntTypeHasMult(kAccntReceivable, kSpecialReceivables, &account);
    if (account.IsNotValid()) return KXWarnMsgO3(0, KX_HERE, kNoReceivables);
    if (EdListGetTot(GetNameListPtr(), kCustomers) == 0) return KXWarnMsgO(0, KX_HERE, kNoCustomers);
    // Replaces the object of a window that was closed before. That one gave its lock back in
    // OnDestroy, so Open can take it again.
    g_window = std::make_unique<StatementsWindow>();
    // Without a window the object is of no use, for instance when another user has the lock.
    if (!g_window->Open(account, given)) g_window.reset();
}

void StatementsInitMod() {
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "statement", &OnStatementCommand));
}

void StatementsTermMod() {
    // Drops the object that a closed window has left behind, too.
    g_window.reset();
}
