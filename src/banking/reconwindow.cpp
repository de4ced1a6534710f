// The Reconcile window: what the statement shows is ticked until the difference is zero.

#include "host/books/commonkit/progress.h"
#include "host/books/hostservices/approvals.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/clearedstates.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/screen/screenengine/waitcursor.h"
#include "host/services/addonfunctions/marketing.h"
#include "host/services/banklink/bankstatements.h"
#include "host/services/tabulate/missingchecks.h"
#include "host/services/wagetools/payrolllock.h"
#include "src/banking/recon.h"
#include "src/banking/reconactivity.h"
#include "src/banking/reconlist.h"
#include "src/edit/menucommands.h"
#include "src/framework/lockingelements.h"
#include "src/framework/module.h"
#include "src/framework/notifications.h"

using namespace KxEnumerations;

namespace {

constexpr int16_t kLayout = 4100, kPeriod = 4101, kBeginning = 4102, kCharge = 4103, kFinanceCharge = 4104,
                  kInterest = 4105, kPaymentsTitle = 4107, kPayments = 4108, kDepositsTitle = 4109,
                  kDeposits = 4110, kPaymentsCount = 4113, kPaymentsTotal = 4114, kDepositsCount = 4115,
                  kDepositsTotal = 4116, kCleared = 4117, kEnding = 4118, kDifference = 4119,
                  kHideLater = 4131, kHighlight = 4132, kGoTo = 4140, kMarkAll = 4141, kUnmarkAll = 4142,
                  kMatched = 4144, kModify = 4145, kColumns = 4147;
// ReconRefreshTotals fills m_shown in exactly this order and Open ties field i to m_shown[i].
// Adding or moving an entry here means doing the same there, or amounts appear in the wrong
// fields.
constexpr int16_t kAmounts[] = {kBeginning, kDepositsTotal, kPaymentsTotal, kCharge,    kFinanceCharge,
                                kInterest,  kEnding,        kCleared,       kDifference};
constexpr int16_t kMenuMissingChecks = 289;
// Menu item first, then the button that does the same. ReconSetMenuState enables the items and
// DoMenuCommand turns them into clicks, so a new pair needs no other code.
constexpr std::pair<int16_t, int16_t> kMenuButtons[] = {{5035, kMarkAll}, {5037, kUnmarkAll}, {5039, kGoTo}};

// A line that was marked earlier is not free now.
void ReconAlreadyMarkedTransMsg(const ReconList::Refused& refused) {
    const Util::TString what = DescribeTransaction(refused.master);
    // Changed and deleted lines have messages of their own; what remains is treated as in use, and
    // just that message names the holder of the lock.
    if (refused.why.state == kLockChanged) {
        MU_TransChangedMsg(refused.view, what).ShowMessage();
    } else if (refused.why.state == kLockDeleted) {
        MU_TransDeletedMsg(refused.view, kDeletedFromList, what).ShowMessage();
    } else {
        MU_TransInUseMsg(WhoHasTheLock(refused.why), refused.view, what).ShowMessage();
    }
}

// Belongs to its window.
class ReconWindow : public CFormIF,
                    private CNotify<CNotifyDataAccntBalChanged>,
                    private CNotify<CNotifyDataEdListElementForUI> {
  public:
    explicit ReconWindow(ReconDataTag data) : m_data(std::move(data)) {}

    void Open() {
        std::vector<FieldEntry> fields{{kHideLater, kFieldCheck, &m_hidesLater},
                                       {kPayments, kFieldList, &m_payments.chosenRow},
                                       {kDeposits, kFieldList, &m_deposits.chosenRow},
                                       {kHighlight, kFieldCheck, &m_highlights}};
        // The fields keep pointers into this object, so it must stay where it is as long as the
        // window exists. That is why it is created with new and handed to OwningProc.
        for (size_t i = 0; i < std::size(kAmounts); ++i)
            fields.push_back({kAmounts[i], kFieldAmountShown, &m_shown[i]});
        FormWinCreate(GetTabrixInstance(), kLayout, &OwningProc, nullptr, nullptr, this, 0, nullptr, fields);
    }

    // Expects a window of this layout, since the cast is not checked; Reconcile searches by
    // kLayout first. The way back goes through CFormIF because the class has several bases.
    static ReconWindow* Of(HWND handle) {
        FormWinTag* window = FormWinHandleFromWindow(handle);
        return window ? static_cast<ReconWindow*>(static_cast<CFormIF*>(FormWinGetRefCon(window))) : nullptr;
    }
    const CAccnt& Account() const { return m_data.Account(); }
    void Close() { FormWinAbort(m_hFormWin); }

  private:
    // After the present event, if the window is still there.
    void Later(std::function<void(ReconWindow&)> work) const {
        // Captures the window handle and not this: the window may be closed, and the object
        // deleted, before the message is handled. Of then finds nothing and the work is dropped.
        MessageLoop::Post([handle = FormWinGetWindow(m_hFormWin), work] {
            if (ReconWindow* self = Of(handle)) work(*self);
        });
    }

    // --- Setting up ---

    bool OnCreate(FormWinTag*) override { return ReconSetupWindow(), true; }
    bool OnIsFormDirty() override { return false; }

    // Closing an unfinished reconciliation keeps the draft for the next time, so there is nothing
    // to ask about and OnIsFormDirty says false. After a successful one the draft must not be
    // saved, as its statement is already recorded. The lock goes last, when the draft is stored.
    bool OnClose() override {
        if (!m_isFinished) m_data.controller.SaveAccountData(m_data.draft);
        BankingPrefs().SetReconAccnt(Account());
        for (ReconList* list : Lists()) {
            list->ReconSaveSortPrefs(m_isFinished);
            list->Destroy();
        }
        m_data.controller.ReleaseReconcileFeatureLock();
        return true;
    }

    // Runs at creation and again after Modify and CustomizeColumns, so it must set everything both
    // ways: an object hidden for a bank account has to be shown again for a card. It does not fill
    // the lists; callers that change the data do that afterwards.
    void ReconSetupWindow() {
        const bool isCard = IsCardStyle(Account());
        ReconSetWindowTitle();
        FormWinSetObjTitle(m_hFormWin, kPeriod, ReconText(kTextPeriod, DateToString(m_data.draft.date)));
        FormWinSetObjTitle(m_hFormWin, kPaymentsTitle, NameOfSide(kTextPayments));
        FormWinSetObjTitle(m_hFormWin, kDepositsTitle, NameOfSide(kTextDeposits));
        // Service charge and finance charge are two fields for the same draft amount, and one of
        // them is visible at a time.
        FormWinSetObjShown(m_hFormWin, kCharge, !isCard);
        FormWinSetObjShown(m_hFormWin, kFinanceCharge, isCard);
        FormWinSetObjShown(m_hFormWin, kInterest, !isCard);
        FormWinSetObjShown(m_hFormWin, kMatched, IsAccntBOL(Account()));
        CreateReconTxLists();
        m_beginning = ClearedBalance(Account());
    }

    void CreateReconTxLists() {
        m_payments.Create(FormWinGetObjHandle(m_hFormWin, kPayments));
        m_deposits.Create(FormWinGetObjHandle(m_hFormWin, kDeposits));
        Highlight();
    }

    void ReconSetWindowTitle() {
        FormWinSetTitle(m_hFormWin,
                        ReconText(Account().GetType() == kAccntCreditCard ? kTextCardTitle : kTextTitle,
                                  Account().GetName()));
    }
    Util::TString NameOfSide(ReconTextId side) const {
        // The card texts lie at a fixed distance from the ordinary ones, so the ids of both groups
        // must keep the same order.
        return ReconText(side + (IsCardStyle(Account()) ? kTextForCard : 0));
    }

    void Highlight() {
        // Setting the option does not redraw the rows, hence the invalidation of both lists
        // afterwards.
        for (ReconList* list : Lists()) FOTxlSetOption(list->Get(), kTxlColoursTicked, m_highlights);
        for (int16_t list : {kPayments, kDeposits}) FormWinInvalObj(m_hFormWin, list, 1, 0);
    }

    // The lists share the width.
    void ReconResizeWindow() {
        constexpr int32_t kGap = 16;
        FormObjTag *left = FormWinGetObjHandle(m_hFormWin, kPayments),
                   *right = FormWinGetObjHandle(m_hFormWin, kDeposits);
        FormObjTag* title = FormWinGetObjHandle(m_hFormWin, kDepositsTitle);
        // The outer edges are read before anything moves and are themselves kept, so repeated
        // calls give the same result. With edges 10 and 510 the middle is 260: the left list ends
        // at 252 and the right one starts at 268. The payments title stays put because its left
        // edge does.
        const int32_t from = left->rect.left, to = right->rect.right, middle = (from + to) / 2;
        FormObjPosition(left, {from, left->rect.top, middle - kGap / 2, left->rect.bottom});
        FormObjPosition(right, {middle + kGap / 2, right->rect.top, to, right->rect.bottom});
        FormObjPosition(title, {middle + kGap / 2, title->rect.top, to, title->rect.bottom});
    }

    // Without the lock of a ticked line nothing can be finished: it starts over.
    void FillReconTxList(ReconList& list) {
        ReconList::Refused refused;
        if (list.Fill(m_hidesLater ? m_data.draft.date : DateType32(), refused)) return;
        // Put off because this may run inside an event of the list that Close would destroy. The
        // refusal is captured by value, as the local is gone by then. Close saves the draft before
        // Reconcile starts again.
        Later([=](ReconWindow& self) {
            self.Close();
            ReconAlreadyMarkedTransMsg(refused);
            Reconcile(CAccnt());
        });
    }
    void ReconRegenCreditDebitLists() {
        for (ReconList* list : Lists()) FillReconTxList(*list);
    }

    // --- Totals ---

    BalType ReconRecalcClearedBalance() const {
        return m_beginning + m_payments.GetTotal() + m_deposits.GetTotal() +
               m_data.draft.serviceCharge.amount + m_data.draft.interest.amount;
    }

    void ReconRefreshTotals() {
        const ReconDraft& draft = m_data.draft;
        auto shown = [this](const BalType& amount) {
            return AsShown(Account(), BalType_ZERO_DOLLAR + amount);
        };
        // Same order as kAmounts. The charge stands twice, for the bank field and the card field.
        // The payments total is negated, so that -300 appears as 300 beside its title, while
        // balances and entries go through AsShown for the kind of account.
        m_shown = {shown(m_beginning),
                   m_deposits.GetTotal(),
                   BalType_ZERO_DOLLAR - m_payments.GetTotal(),
                   shown(draft.serviceCharge.amount),
                   shown(draft.serviceCharge.amount),
                   shown(draft.interest.amount),
                   shown(draft.endingBalance),
                   shown(ReconRecalcClearedBalance()),
                   shown(draft.endingBalance - ReconRecalcClearedBalance())};
        for (int16_t field : kAmounts) FormWinRefreshObj(m_hFormWin, field);
        auto counted = [this](const ReconList& list, ReconTextId side) {
            return Util::TString(std::to_string(list.GetCount()).c_str()) + "  " + NameOfSide(side);
        };
        FormWinSetObjTitle(m_hFormWin, kPaymentsCount, counted(m_payments, kTextPayments));
        FormWinSetObjTitle(m_hFormWin, kDepositsCount, counted(m_deposits, kTextDeposits));
        for (int16_t list : {kPayments, kDeposits}) FormWinInvalObj(m_hFormWin, list, 1, 0);
    }

    // The flag is cleared first, so a change reported from here on asks for a new reading instead
    // of being taken as covered by this one.
    void ReadBeginning() {
        m_isBeginningStale = false;
        m_beginning = ClearedBalance(Account());
        ReconRefreshTotals();
    }

    void OnListChanged(bool mayMoveBeginning) {
        if (!mayMoveBeginning) return ReconRefreshTotals();
        // Many notices in one go lead to a single reading: the first sets the flag and posts the
        // work, the next ones find it set and do nothing until ReadBeginning has run. Ticking
        // alone leaves the beginning balance as it is and just needs new totals.
        if (!std::exchange(m_isBeginningStale, true)) Later(&ReconWindow::ReadBeginning);
    }

    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t id) override {
        return std::ranges::count(kAmounts, id) && !CurrencyCodeOf(Account()).IsEmpty() ? kBeforeAmount
                                                                                        : kNoStaticText;
    }
    bool OnGetFieldCustomStaticText(int16_t, Util::TString& text) override {
        return text = CurrencyCodeOf(Account()), true;
    }

    // --- What the program tells ---

    void Notify(const CNotifyDataAccntBalChanged* data) override {
        // A notice without an account may concern this one too, so it counts. The window handle is
        // tested because the object is listening before its window is created.
        if (m_hFormWin && (!data->account || *data->account == Account())) OnListChanged(true);
    }

    void Notify(const CNotifyDataEdListElementForUI* data) override {
        constexpr int32_t kEntryAccountGone = 1223, kAccountGone = 1224;
        const auto* account = dynamic_cast<const CAccnt*>(data->element);
        if (!m_hFormWin || !account) return;
        // A merged account is gone as well, with the one it went into as the replacement.
        const bool isGone = data->kind == kEdListDeleted || data->kind == kEdListMerged;
        if (account->GetRecNum() == Account().GetRecNum()) {
            if (!isGone) return ReconSetWindowTitle();
            // Closing here would delete the object while it is being notified, so it waits for the
            // end of the event.
            return Later([](ReconWindow& self) {
                self.Close();
                KXWarnMsgO(0, KX_HERE, kAccountGone);
                Reconcile(CAccnt());
            });
        }
        for (ReconEntry* entry : {&m_data.draft.serviceCharge, &m_data.draft.interest}) {
            if (!isGone || entry->account.GetRecNum() != account->GetRecNum()) continue;
            // After a merge the entry follows to the replacement and the user need not be asked.
            // After a deletion it gets record number 0, and Modify is opened later so that another
            // account can be chosen.
            entry->account = CAccnt(data->replacement ? data->replacement->GetRecNum() : 0);
            if (data->replacement) continue;
            Later([](ReconWindow& self) {
                KXWarnMsgO(0, KX_HERE, kEntryAccountGone);
                self.Modify();
            });
        }
    }

    // --- Events ---

    int64_t OnEvent(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t id, int64_t d1,
                    int64_t d2) override {
        constexpr int32_t kContextMenu = 127;
        // Null for the other objects. The cases that use list without a test count on their events
        // coming from one of the two lists; focus and the default case can come from elsewhere and
        // do test it.
        ReconList* list = id == kPayments ? &m_payments : id == kDeposits ? &m_deposits : nullptr;
        switch (event) {
            case kFormListFill:
                return FillReconTxList(*list), 0;
            case kFormHeaderClick:
                list->SortBy(FOTxDictFieldType(d1));
                return FillReconTxList(*list), 1;
            case kFormObjFocus:
                // A list without rows does not become the focused one, so Go To and the open
                // command keep working on the list that has something to open.
                if (list && FOTxlGetCount(list->Get())) m_focused = list;
                return 0;
            case kFormListRowClick:
                m_focused = list;
                return Tick(*list, object, d1, d2);
            case kFormListOpen:
                return list->OpenChosen(), 1;
            case kFormFirstSetup:
            case kFormLaidOut:
                return ReconResizeWindow(), 0;
            case kFormMayRefresh:
                return 1;
            case kFormRefresh:
                // The beginning balance may have moved through other users' work, so it is read
                // before the lists are filled anew.
                return ReadBeginning(), ReconRegenCreditDebitLists(), 1;
            case kFormIsLocked:
                return m_payments.GetCount() || m_deposits.GetCount();
            case kFormSaveDesktop: {
                // Only the record number of the account is kept with the desktop, enough for the
                // command to open this window again.
                const ReconBatchCommand command(ReconBatchCommand::kReconcile, Account().GetRecNum());
                return SaveWindowRestoreInfo(FormWinGetWindow(window), command.GetType(), &command), 0;
            }
            case kFormContextMenu:
                // Ownership goes out with the number returned: the menu comes back in d1 with
                // kFormFreeContextMenu and is deleted there.
                return int64_t(new MenuInfo(kContextMenu, GetKXWinInstance(), false, true));
            case kFormFreeContextMenu:
                return delete reinterpret_cast<MenuInfo*>(d1), 0;
            case kFormMenuState:
                return ReconSetMenuState(*reinterpret_cast<SetMenuStateTag*>(d1)), 0;
            case kFormMenuCommand:
                return DoMenuCommand(int16_t(d1));
            case kFormCommands:
                return reinterpret_cast<KXCommandMap*>(d1)->Add(
                    new KXGenericCommand(GetTabrixInstance(), "reconcile_openform",
                                         {this, &ReconWindow::ReconcileOpenFormCommand}));
            default:
                return list ? FOTxlMsgHandler(list->Get(), object, event, d1, d2) : 0;
        }
    }

    int64_t Tick(ReconList& list, FormObjTag* object, int64_t row, int64_t how) {
        // The list handler does the actual ticking, so it must run first. If the list is sorted by
        // tick the line now belongs elsewhere, and filling again puts it there.
        const int64_t answer = FOTxlMsgHandler(list.Get(), object, kFormListRowClick, row, how);
        if (list.IsSortedByTick()) FillReconTxList(list);
        return answer;
    }

    int32_t ReconcileOpenFormCommand(const CArguments&, const KXCommandMap*) {
        return m_focused->OpenChosen(), kOk;
    }

    void ReconSetMenuState(const SetMenuStateTag& state) const {
        if (state.skip) return;
        GlueEnableMenuItem(state.menu, kMenuRegister);
        // Just bank accounts get the missing checks report here, and Refresh makes sense when
        // others can change the books at the same time.
        if (Account().GetType() == KxEnumerations::kAccntBank)
            GlueEnableMenuItem(state.menu, kMenuMissingChecks);
        if (MultiUserMode()) GlueEnableMenuItem(state.menu, kMenuRefresh);
        for (const auto& [item, button] : kMenuButtons) GlueEnableMenuItem(state.menu, item);
    }

    bool DoMenuCommand(int16_t command) {
        for (const auto& [item, button] : kMenuButtons) {
            // Clicks the button instead of calling the method, so that menu and button share the
            // path through OnObjClick. False at the end leaves unknown commands to others.
            if (item == command) return FormWinObjClick(m_hFormWin, button), true;
        }
        if (command == kMenuMissingChecks) return ShowReport(MissingChecks(Account().GetRecNum())), true;
        if (command != kMenuRegister) return false;
        CArguments arguments;
        arguments.PutEdListElem("Account", Account());
        ExecuteCommandInCurrentContext("kxw:OpenAccountRegister", arguments);
        return true;
    }

    void OnDataChanged(int16_t id) override {
        if (id == kHideLater) ReconRegenCreditDebitLists();
        if (id == kHighlight) Highlight();
    }

    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        // ReconcileNow alone decides whether the window closes; the other buttons fall through to
        // the default.
        if (id == kObjOk) return ReconcileNow();
        if (id == kGoTo) m_focused->OpenChosen();
        if (id == kMarkAll || id == kUnmarkAll)
            ReconToggleAll(id == kMarkAll, [](const TargType&) { return true; });
        if (id == kMatched) MarkMatched();
        if (id == kModify) Modify();
        if (id == kColumns) CustomizeColumns();
        return kClickDefault;
    }

    void CustomizeColumns() {
        CustomizeColumnsDLG dialog;
        if (dialog.DoModal(FormWinGetWindow(m_hFormWin)) != kObjOk) return;
        dialog.ReconSaveColumnPrefs();
        // The lists are built with their columns, so new column settings need them created again
        // and then filled.
        ReconSetupWindow();
        ReconRegenCreditDebitLists();
    }

    // Marks or unmarks the lines of both lists that wanted accepts. Lines whose lock is refused
    // are gathered in refusals and told once at the end, not one message per line.
    void ReconToggleAll(bool on, const std::function<bool(const TargType&)>& wanted) {
        constexpr int16_t kLongWork = 2800, kMarking = 1, kCancellable = 9;
        TransLockErrorFlags refusals;
        {
            // The inner block ends the wait cursor and the payroll lock before lists are refilled
            // and messages appear.
            const WaitCursor busy;
            const KXPLockMarkAll payroll(kPayrollLockWarnsAsUsual);
            // The progress is measured over both lists together. If MarkAll stops in the payments,
            // the deposits are not begun.
            const int32_t rows = FOTxlGetCount(m_payments.Get()) + FOTxlGetCount(m_deposits.Get());
            DoWorking(GetKXWinInstance(), rows, kLongWork, kMarking, kCancellable);
            if (m_payments.MarkAll(on, wanted, refusals)) m_deposits.MarkAll(on, wanted, refusals);
            EndWorking();
        }
        for (ReconList* list : Lists()) {
            if (list->IsSortedByTick()) FillReconTxList(*list);
        }
        TellLockFailures(refusals);
    }

    void MarkMatched() {
        // Works on a copy, so a cancelled question leaves the remembered date alone. An accepted
        // date is offered again next time, starting with today's.
        DateType32 date = m_matchedThrough;
        if (!AskForPaperStatementDate(date, FormWinGetWindow(m_hFormWin))) return;
        m_matchedThrough = date;
        ReconToggleAll(true, [date](const TargType& line) {
            // The date itself is included: through 31 May, a line of 31 May is marked and one of 1
            // June is not. Lines that the bank has not cleared stay as they are.
            return line.GetCleared() == kClearedByBank && !(date < line.GetDate());
        });
    }

    // The dialog may undo a statement, also when it is cancelled afterwards.
    void Modify() {
        // The dialog edits a copy of the draft with a controller of its own, so cancelling leaves
        // m_data as it was. An accepted one is moved into m_data in place, because both lists were
        // constructed with that member.
        ReconDataTag changed{{}, m_data.draft};
        if (!LockForReconciling(changed.controller, Account())) return;
        if (AskForStatement(changed, FormWinGetWindow(m_hFormWin), false)) m_data = std::move(changed);
        // Done after a cancel too: an undone statement changes the beginning balance and which
        // lines are open.
        ReconSetupWindow();
        ReconRegenCreditDebitLists();
    }

    // --- Reconcile Now ---

    FormClickReturnType ReconcileNow() {
        constexpr int32_t kTooLarge = 672;
        // A reading put off by OnListChanged may still be waiting; the adjustment must not be
        // worked out from an old beginning balance.
        ReadBeginning();
        ReconDraft& draft = m_data.draft;
        // What is missing to reach the statement: ending 1200 and cleared 1192 make an adjustment
        // of 8. Zero means that it balances, and the question below is skipped.
        draft.adjustment.amount = draft.endingBalance - ReconRecalcClearedBalance();
        const int32_t fault = !AccountTypeIsReconcilable(Account()) ? kWarnNotReconcilable
                              : draft.adjustment.amount.IsError()   ? kTooLarge
                                                                    : 0;
        if (fault) return KXWarnMsgO(0, KX_HERE, fault), kClickHandled;
        const NotifyReconcileUIActivity news{NotifyReconcileUIActivity::kReconcileNow, &m_data.controller};
        CNotify<NotifyReconcileUIActivity>::NotifyAll(&news);
        if (IsNonZero(draft.adjustment.amount)) {
            const AdjustmentAnswer answer = AskForAdjustment(m_data, FormWinGetWindow(m_hFormWin));
            // Leaving closes the window with m_isFinished still false, so OnClose saves the draft.
            // Other answers go back to the window.
            if (answer != AdjustmentAnswer::kEnter)
                return answer == AdjustmentAnswer::kLeave ? kClickCancel : kClickHandled;
        }
        if (!MayPost()) return kClickHandled;
        // The lock for reconciling is made sure of just before posting; without it Record is not
        // called.
        const bool isRecorded = LockForReconciling(m_data.controller, Account()) && Record();
        HandleOLBankingMarketing();
        if (!isRecorded) return kClickHandled;
        // Must be set before the window closes, or OnClose would save the finished draft again as
        // an open one.
        m_isFinished = true;
        // The window and its object are gone when this runs, so account and statement are captured
        // by value. The statement is read now, taking the front of the list as the one just
        // recorded.
        MessageLoop::Post([account = Account(), statement = ReconGetStatements(Account()).front()] {
            WhenNoMessageBox([account, statement] {
                // A card statement that ends negative is money owed, so paying comes before the
                // choice of reports.
                if (IsCardStyle(account) && statement.ending.IsNegative())
                    PayCardBalanceAfterRecon(account, statement.ending);
                CReconReportUI::RunFromReconcileForm(account, statement.date, false);
            });
        });
        return kClickCancel;
    }

    // Who began was asked about the books that were closed then.
    bool MayPost() const {
        const ReconDraft& draft = m_data.draft;
        // The earliest date that will be posted decides. A charge or interest of zero is not
        // posted and its date does not count: a statement of 31 May with a charge on 28 May is
        // checked for 28 May.
        DateType32 earliest = draft.date;
        for (const ReconEntry* entry : {&draft.serviceCharge, &draft.interest}) {
            if (IsNonZero(entry->amount)) earliest = std::min(earliest, entry->date);
        }
        // As long as the closing date is the one from when the window was opened, the user isn't
        // asked again; if it was moved meanwhile, the check is repeated.
        return PrefGetPrefHandle()->GetCurrentClosingDate() == m_closedThen ||
               SUCCEEDED(PasswordDateTransAvailable(0, earliest, earliest));
    }

    // Nobody changes the accounts that it posts to meanwhile. Tells why not.
    bool Record() {
        const ReconDraft& draft = m_data.draft;
        // Collects the reconciled account and the ones that really receive a posting; an entry
        // with amount zero needs no lock on its account.
        std::vector<CAccnt> accounts{Account()};
        for (const ReconEntry* entry : {&draft.serviceCharge, &draft.interest}) {
            if (IsNonZero(entry->amount)) accounts.push_back(entry->account);
        }
        if (IsNonZero(draft.adjustment.amount))
            accounts.push_back(CAccnt(kSpecialReconciliation, kOnlyLook, 0, kFeatureOrdinary));
        std::vector<CAbstractEdListElement*> elements;
        // The pointers are taken only after the vector is complete, since another push_back could
        // move the accounts and leave them dangling.
        for (CAccnt& account : accounts) elements.push_back(&account);
        const bool areLocked = LockForSave(elements);
        const bool isDone =
            areLocked &&
            m_data.controller.DoReconcile(GetPendingTargetIdListFromFOTxLists(), draft).Succeeded();
        for (CAccnt& account : accounts) account.ReleaseInternalLock();
        if (areLocked && !isDone) KXWarnMsgO(0, KX_HERE, ReconText(kTextNotRecorded));
        return isDone;
    }

    std::set<uint32_t> GetPendingTargetIdListFromFOTxLists() {
        // One set for both lists: an id that both report goes to the controller once.
        std::set<uint32_t> lines;
        for (ReconList* list : Lists()) list->GetPendingTargetIdList(lines);
        return lines;
    }

    std::array<ReconList*, 2> Lists() { return {&m_payments, &m_deposits}; }

    // Declared before the lists, because their initializers use it and members are built in this
    // order.
    ReconDataTag m_data;
    // The flag says whether the list holds payments. The callback captures this, another reason
    // why the object must not be copied or moved.
    ReconList m_payments{m_data, true, [this](bool moves) { OnListChanged(moves); }};
    ReconList m_deposits{m_data, false, [this](bool moves) { OnListChanged(moves); }};
    ReconList* m_focused = &m_payments;
    BalType m_beginning;
    std::array<BalType, std::size(kAmounts)> m_shown;
    DateType32 m_matchedThrough = GetSystemDate();
    uint8_t m_hidesLater = 0, m_highlights = 1;
    bool m_isBeginningStale = false, m_isFinished = false;
    // Remembered at construction for MayPost, which compares it with the closing date at the time
    // of posting.
    const DateType32 m_closedThen = PrefGetPrefHandle()->GetCurrentClosingDate();
};

}  // namespace

void Reconcile(const CAccnt& wanted, bool) {
    if (!FeaturePermissionAvailable(kReconciliation, kActionUse, true)) return;
    if (!ApproveLaunchFeature(kReconciliation).ApproveAll().Succeeded()) return;
    ReconDataTag data;
    // There is one Reconcile window at most through this path: an open one is either brought to
    // the front and kept, or closed to make room.
    HWND open = FindOurWindow(kFormWindow, kLayout, GetTabrixInstance());
    if (ReconWindow* window = ReconWindow::Of(open)) {
        ChooseWindow(open);
        // The open window stays if the wanted account can't be reconciled, is the one already
        // shown, or can't be locked. The lock is tried before Close, so a refusal does not cost
        // the user the window he has.
        if (!AccountTypeIsReconcilable(wanted) || wanted == window->Account() ||
            !LockForReconciling(data.controller, wanted))
            return;
        window->Close();
    }
    const CAccnt account = AccountToReconcile(wanted);
    if (account.IsValid()) LockForReconciling(data.controller, account);
    data.LoadReconAccountData();
    // The window takes over data with the controller and its lock, and nothing is deleted here
    // because the object belongs to its window. If the user cancels the dialog no window is
    // created.
    if (AskForStatement(data, nullptr, true)) (new ReconWindow(std::move(data)))->Open();
    const CNotifyNudgeHighlighter nudge(nullptr, "ReconcileOpened");
    CNotify<CNotifyNudgeHighlighter>::NotifyAll(&nudge);
}
