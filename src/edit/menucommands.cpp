/*
 * Carries out the menu commands of a transaction window, tells the menus which entries to offer,
 * opens the journal and history reports, and guards a new transaction that still stands as filled
 * in. A command is looked up in a table of rows, and the function found gets a MenuSubject with
 * the window, the record and the account. The result says whether the command is dealt with, not
 * whether it succeeded; false leaves it to others. What lasts is held by the window and its edit
 * record, not here.
 */
#include "src/edit/menucommands.h"

#include <algorithm>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/criteria.h"
#include "host/books/commonkit/usercontact.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/transview.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/transactionview.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/listwindows/accntcolour.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/notepad.h"
#include "host/services/banklink/banklink.h"
#include "host/services/tabulate/reports.h"
#include "host/services/wagetools/payrolllock.h"
#include "src/banking/recon.h"
#include "src/edit/edittrans.h"
#include "src/edit/guessedview.h"
#include "src/edit/linepredicates.h"
#include "src/edit/stoppayment.h"
#include "src/edit/tedit.h"
#include "src/edit/teditactions.h"
#include "src/edit/teditutl.h"
#include "src/edit/thist.h"
#include "src/edit/viewtable.h"
#include "src/framework/transactionkeys.h"
#include "src/framework/transactionmenu.h"

namespace {

// Made for a single command. It owns nothing, and account refers to the caller's object, so it
// must not be kept after the call.
struct MenuSubject {
    FormWinTag* window;
    TEditTag* edit;
    const CAccnt& account;  // of the window's transaction

    const TargType& Source() const { return *edit->t->GetTarget(0); }
    bool IsStored() const { return edit->type == kEditStored; }
};

// The guess is only returned; the record keeps its open kind.
TViewType KindOf(const TEditTag* edit) {
    return edit->view == TVIEW_ANY ? TEditGetGuessedView(edit) : edit->view;
}

// --- A new one ---

// What is paid from another window begins as an ordinary check or charge.
TViewType KindOfNew(TViewType view) {
    switch (view) {
        case TVIEW_BILLCHECK:
        case TVIEW_SALESTAXPMT:
        case TVIEW_PAYCHECK:
            return TVIEW_CHECK;
        case TVIEW_BILLCCARD:
            return TVIEW_CCARD;
        default:
            TransView* registered = GetPTransView(int16_t(view));
            // A registered kind may name another one to begin with; TVIEW_ANY means that it names
            // none.
            TViewType other = registered ? registered->GetNewView() : TVIEW_ANY;
            return other == TVIEW_ANY ? view : other;
    }
}

bool NeedsPayrollLock(TViewType view) {
    constexpr TViewType kPayroll[] = {TVIEW_PAYCHECK,   TVIEW_LIABCHECK,  TVIEW_BEGINBALCHECK,
                                      TVIEW_LIABADJUST, TVIEW_CARRYOVER,  TVIEW_EFPLIABCHECK,
                                      TVIEW_PRIORPMT,   TVIEW_REFUNDCHECK};
    return std::ranges::find(kPayroll, view) != std::end(kPayroll);
}

bool OpenNew(const MenuSubject& subject) {
    // The lock is chosen by the kind that will open, not by the one on the screen: from a paycheck
    // a new ordinary check opens, and that needs no payroll lock.
    const TViewType view = KindOfNew(KindOf(subject.edit));
    KXPLock payroll;
    const bool isPayroll = NeedsPayrollLock(view);
    // A refused lock still counts as dealt with, so the command goes no further.
    if (isPayroll && !payroll.LockFeature(nullptr, true)) return true;
    // Neither a transaction nor a line number: this asks for a new one. The payroll lock is held
    // only while the window opens.
    EditTrans(0, 0, view);
    if (isPayroll) payroll.UnlockFeature();
    return true;
}

// --- Entries that every window shares ---

bool OpenNotes(const MenuSubject& subject) {
    Notepad(FormWinGetWindow(subject.window), 0, subject.Source().GetName(), false, 0, 0, 0);
    return true;
}

bool ChooseColour(const MenuSubject& subject) {
    AccntChangeColor(FormWinGetWindow(subject.window), subject.account, subject.window);
    return true;
}

bool OpenReconciliation(const MenuSubject& subject) {
    Reconcile(subject.account, true);
    return true;
}

bool HasRegister(TViewType view) {
    TransView* registered = GetPTransView(int16_t(view));
    // A registered view has the say; the general table is asked only for kinds without one.
    return registered ? registered->AllowsRegister() : CTransaction::GetTransactionView(view)->HasRegister();
}

bool OpenRegister(const MenuSubject& subject) {
    // False here passes the command on, since this window has no register to open.
    if (!HasRegister(subject.edit->view) || !subject.account.IsValid()) return false;
    CArguments arguments;
    arguments.PutEdListElem("Account", subject.account);
    ExecuteCommandInCurrentContext(CCommandAndArgs("kxw:OpenAccountRegister", arguments));
    return true;
}

bool OpenQuickReport(const MenuSubject& subject) {
    constexpr int32_t kTransactionsOfName = 23, kNames = 2;
    const CName& name = subject.Source().GetName();
    // The field being edited has to pass its check first; if it is refused, or there is no name,
    // no report opens, yet the command is done.
    if (FormWinValidateCurObj(subject.window) && name.IsValid())
        RptQuick(kTransactionsOfName, kNames, name, CAccnt());
    return true;
}

bool OpenJournal(const MenuSubject& subject) {
    // The journal takes the number of a line, while the history report takes that of the whole
    // transaction.
    if (subject.IsStored()) TEditDoTransJournal(subject.Source().GetRecNum(), subject.edit->view);
    return subject.IsStored();
}

bool OpenHistoryReport(const MenuSubject& subject) {
    if (subject.IsStored())
        TEditDoTransHistoryReport(subject.edit->t->GetMaster()->GetRecNum(), subject.edit->view);
    return subject.IsStored();
}

// Whoever does not hold the online-banking lock asks for it, and comes again.
bool StopPayment(const MenuSubject& subject) {
    if (!OLBLockMgr::IsLocked()) {
        OLBLockMgr::LockForContext(KxEnumerations::kOnlineStopPayment, true);
    } else if (OnlineHousekeeping() == 0) {
        // Reached only when the lock is held already and housekeeping returned 0; any other result
        // leaves the payment alone.
        TEditStopPayment(subject.edit);
    }
    return true;
}

bool SendInquiry(const MenuSubject& subject) {
    constexpr int16_t kInquiries = 71;
    // Permission and the state of the transaction are checked before housekeeping, so a refused
    // inquiry does not start it.
    bool maySend =
        FeaturePermissionAvailable(kInquiries, kActionUse, true) && TEditCanSendInquiry(subject.edit);
    if (maySend && OnlineHousekeeping() == 0) CreatePaymentInquiry(subject.Source().GetRecNum());
    return true;
}

// --- Entries of the windows without a form object ---

bool Delete(const MenuSubject& subject) {
    // There is nothing to delete in a new transaction, but the command is used up.
    if (subject.edit->type == kEditNew) return true;
    // A record that is not marked as new may still have a master without a number. Then nothing is
    // stored to delete, and the entries in the window are undone instead.
    if (subject.edit->t->GetMaster()->GetRecNum()) {
        DeleteTrans(subject.edit, subject.window);
    } else {
        FormWinUndoChanges(subject.window);
    }
    return true;
}

bool Void(const MenuSubject& subject) {
    // A false from here ends as false for the caller too, as the shared table has no row for this
    // command.
    return TEditVoidTrans(subject.window, subject.edit);
}

// These leave the command to others as well.
bool Memorize(const MenuSubject& subject) {
    TEditMemorizeTrans(subject.edit);
    return false;
}
bool ShowHistory(const MenuSubject& subject) {
    ShowTransactionHistory(subject.window, subject.edit);
    return false;
}
bool ClearClasses(const MenuSubject& subject) {
    // The lock must be held before any line is changed; without it all classes stay.
    if (!subject.IsStored() || !LockTEditForEditing(subject.edit, subject.window)) return false;
    // GetTarget returns null after the last line, which ends the loop. It starts at 0, so the
    // source loses its class too.
    for (int32_t n = 0; TargType* line = subject.edit->t->GetTarget(n); ++n) line->SetClass(CClass());
    return false;
}

struct CommandRow {
    TransactionMenuCommand command;
    // True ends the search for someone to handle the command; false lets it go on.
    bool (*run)(const MenuSubject& subject);
};
constexpr CommandRow kShared[] = {
    {kMenuNewTransaction, &OpenNew},   {kMenuNotes, &OpenNotes},
    {kMenuAccntColour, &ChooseColour}, {kMenuReconcile, &OpenReconciliation},
    {kMenuRegister, &OpenRegister},    {kMenuQuickReport, &OpenQuickReport},
    {kMenuJournal, &OpenJournal},      {kMenuHistoryReport, &OpenHistoryReport},
    {kMenuStopPayment, &StopPayment},  {kMenuInquiry, &SendInquiry},
};
constexpr CommandRow kOwn[] = {
    {kMenuDelete, &Delete},
    {kMenuVoid, &Void},
    {kMenuMemorize, &Memorize},
    {kMenuHistory, &ShowHistory},
    {kMenuClearClasses, &ClearClasses},
};

// A command without a row and a function that declines both give false, and the caller cannot tell
// them apart. The size of the table is deduced, so rows can be added freely.
template <size_t size>
bool Run(const CommandRow (&rows)[size], int16_t command, const MenuSubject& subject) {
    auto row = std::ranges::find(rows, command, &CommandRow::command);
    return row != std::end(rows) && row->run(subject);
}

}  // namespace

bool DoSharedMenuCommand(int16_t command, FormWinTag* window, TEditTag* edit, const CAccnt& account) {
    return Run(kShared, command, {window, edit, account});
}

bool TEditDoMenuCommand(int16_t command, FormWinTag* window, TEditTag* edit, const CAccnt& account) {
    // The window's own table comes first. The shared one is tried when there is no row or when the
    // function returned false.
    return Run(kOwn, command, {window, edit, account}) || DoSharedMenuCommand(command, window, edit, account);
}

bool ShowTransactionHistory(FormWinTag* window, TEditTag* edit) {
    constexpr int16_t kInvoiceWithout = 214, kNoHistory = 167;
    const uint32_t line = edit->t->GetTarget(0)->GetRecNum();
    // The tests run from left to right, so the history is asked for only when a stored transaction
    // of a suitable kind is there. A false from DoTransHistory brings the same warning as a failed
    // test.
    const bool isShown = edit->type == kEditStored && THistAvailable(edit->view) &&
                         DoTransHistory(line, FormWinGetWindow(window), edit->view);
    if (!isShown) KXWarnMsgO(0, KX_HERE, edit->view == TVIEW_INVOICE ? kInvoiceWithout : kNoHistory);
    return isShown;
}

// --- Reports ---

namespace {

// Lets the unique_ptr give criteria back through TCritEditDelete on every way out.
struct FreeCriteria {
    void operator()(TCritEditTag* criteria) const { TCritEditDelete(criteria); }
};
using Criteria = std::unique_ptr<TCritEditTag, FreeCriteria>;

Criteria CriteriaFor(uint32_t master, TViewType view) {
    Criteria criteria(TCritEditNew());
    // The same number goes into both entries, which confines the report to this one transaction.
    criteria->transaction[0] = criteria->transaction[1] = master;
    criteria->views = view;
    return criteria;
}

bool MaySee(TViewType view) {
    const ProgramFeature feature = TViewToFeature(view);
    // A kind without a feature of its own needs no permission.
    return !feature || FeaturePermissionAvailable(feature, kActionOpen, true);
}

}  // namespace

void TEditDoTransHistoryReport(uint32_t master, TViewType view) {
    if (!MaySee(view)) return;
    Criteria criteria = CriteriaFor(master, view);
    criteria->history = 1;
    // The criteria stay ours and are freed when this function ends, so the report may use them
    // only during the call.
    CreateStdReport(KxEnumerations::kReportTransactionHistory, nullptr, criteria.get());
}

bool TEditDoTransJournal(uint32_t lineNumber, TViewType view) {
    using namespace KxEnumerations;
    constexpr int16_t kNoAccnt = 457;
    // The view passed in only helps to read the line; from here on the kind found in the line
    // itself counts, for the permission as for the criteria.
    const TargType line(lineNumber, kFeatureLookOnly, 0, view);
    // A beginning-balance check may have no account, and then the user gets a message instead of a
    // journal.
    if (line.GetView() == TVIEW_BEGINBALCHECK && !line.GetAccnt().IsValid()) {
        KXWarnMsgO(0, KX_HERE, kNoAccnt);
        return false;
    }
    // Two permissions are needed: to open this kind of transaction and to run the journal report.
    if (!MaySee(line.GetView()) ||
        !ReportsPermissionAvailable(kReportTransactionJournal, kActionReport, true))
        return false;
    TransTag trans;
    TransTag* read = &trans;
    // If the transaction cannot be read, hasItems is false and the plain journal opens instead of
    // none.
    const bool hasItems =
        TransTag::ReadTrans(line.GetMasterRecNum(), &read) && TEditTransContainsItems(&trans);
    // With multi-currency switched on, the plain journal is used even for a transaction with
    // items.
    const bool showsItems = hasItems && !PrefGetPrefHandle()->GetUseMultiCurrency();
    Criteria criteria = CriteriaFor(line.GetMasterRecNum(), line.GetView());
    return CreateStdReport(showsItems ? kReportTransactionJournalWithItems : kReportTransactionJournal,
                           nullptr, criteria.get()) != nullptr;
}

// --- What the menus offer ---

void TEditEnableTransCommands(TEditTag* edit, SetMenuStateTag* state) {
    if (state->skip) return;
    const TViewType view = KindOf(edit);
    // The entries point to this buffer, which ends with the function, so the text is good only
    // during the call below.
    char kindName[CTransaction::kTypeNameSize];
    TViewToName(kindName, sizeof kindName, view);
    const TargType& source = *edit->t->GetTarget(0);
    const CTransactionView& kind = *CTransaction::GetTransactionView(view);
    TransView* registered = GetPTransView(int16_t(view));
    const bool isStored = edit->type == kEditStored, isNew = edit->type == kEditNew;
    const bool hasHistory = isStored && THistAvailable(view);
    // A registered view replaces the general answer for printing, but for a new transaction and
    // for the other side both must agree. Deletion and voiding need only a record that is not new,
    // while journal and history need a stored one. A transaction whose source is void already is
    // not offered for voiding again. Stopping a payment and an inquiry share one test, and the
    // inquiry also depends on the account.
    EnableTransactionItems(
        {.view = view,
         .kindName = kindName,
         .account = source.GetAccnt(),
         .print = registered ? registered->CanPrint() : kind.CanPrint(),
         .newOne = kind.CanCreateNew() && (!registered || registered->AllowsNew()),
         .voiding = !isNew && TEditCanVoid(edit, false) && !SourceTargIsVoid(&source),
         .deletion = !isNew,
         .memorizing = TEditCanBeMemorized(edit),
         .notes = source.GetName().IsValid(),
         .accntColour = source.GetAccnt().IsValid(),
         .history = hasHistory,
         .historyReport = hasHistory,
         .journal = isStored,
         .accntRegister = HasRegister(view),
         .otherSide = kind.AllowsCommand387() && (!registered || registered->AllowsGotoTransfer()),
         .quickReport = source.GetName().IsValid(),
         .stopPayment = TEditCanStopPayment(edit),
         .inquiry = TEditCanStopPayment(edit) && IsAccntPOL(source.GetAccnt()),
         .isNew = isNew},
        state);
}

// --- A new transaction that still stands as it was filled in ---

namespace {

// True while initial values are there and the touched bit is not set. A null record gives false,
// so callers need not test for it first.
bool IsPrefilled(const TEditTag* edit) {
    constexpr uint32_t kTouched = 0x20;
    return edit && edit->initValues && !(edit->bits.word3 & kTouched);
}

}  // namespace

// True means the key is used up. False lets it go on, possibly changed, because the handler may
// write another key into the event.
bool TEditHandleKey(FormWinTag* window, KeyEvenInfoTag* key) {
    constexpr int16_t kKeyDump = 290;
    const FormObjTag* current = FormMgrGetCurObjHandle(FormWinGetMgrHandle(window));
    // On a button, or with no current field, all keys pass unchanged, so Enter can still press the
    // button.
    if (!current || current->type == ObjectType::kButton) return false;
    auto* edit = static_cast<TEditTag*>(FormWinGetRefCon(window));
    switch (*key->key) {
        case kKeyEnter:
            // Where Enter works as Tab it only moves on, so it needs no stopping here; nor does it
            // once the transaction is no longer as filled in.
            if (PrefGetPrefHandle()->GetCrIsTab() || !IsPrefilled(edit)) return false;
            KXeep(kBeepRefused);  // it would save what nobody has looked at yet
            return true;
        // The key is replaced in the event itself, and false then lets the caller treat it as a
        // move by one row.
        case kKeyPageUp:
            *key->key = kKeyRowAbove;
            return false;
        case kKeyPageDown:
            *key->key = kKeyRowBelow;
            return false;
        case kKeyDump:
            // The dump needs a transaction object, which a window may not have; the key goes on in
            // either case.
            if (edit && edit->transaction) edit->transaction->DumpTransaction();
            return false;
        default:
            return false;
    }
}

ResetObjType TEditHandleResetObj(TEditTag* edit, int16_t objId, ResetActionStateType state) {
    // Whether the record is still as filled in is worked out anew at each call, so the answer can
    // change as soon as the user touches something.
    return ResetActionOf(objId, state, IsPrefilled(edit));
}

ResetObjType TEditHandleNavBarResetObj(TEditTag* edit, const char* command, ResetActionStateType state) {
    // A null command must not reach string_view, whose constructor would read characters from it.
    const std::string_view name = command ? command : "";
    // The bar's commands are turned into the numbers of the matching form objects, so that both
    // ways of leaving get the same answer: kxw:next is treated like kObjNext. An unknown command
    // becomes 0 and is still passed on.
    const int16_t object = name == "kxw:clear"  ? kObjRevert
                           : name == "kxw:next" ? kObjNext
                           : name == "kxw:prev" ? kObjPrevious
                                                : int16_t(0);
    return TEditHandleResetObj(edit, object, state);
}
