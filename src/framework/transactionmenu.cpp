/*
 * Runs the menu commands of a transaction window and, before a menu opens, names and enables its
 * items. TxnDoMenuCommand packs window and transaction into a MenuContext and finds the function
 * for the command in a table; what the table lacks goes to the shared commands. In the other
 * direction the transaction's state is gathered into a TransactionOffers, which
 * EnableTransactionItems applies to the menu through a second table. Copying a line takes two
 * commands: the first leaves line and row in the form object, the second reads them from there.
 */
#include "src/framework/transactionmenu.h"

#include <algorithm>
#include <exception>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/commonkit/stringlists.h"
#include "host/books/hostservices/clipboard.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/landedcost.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transactionview.h"
#include "host/documents/templatedesigns/saveaspdf.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/screen/screenengine/subforms.h"
#include "host/screen/screenengine/waitcursor.h"
#include "host/services/banklink/banklink.h"
#include "src/banking/recon.h"
#include "src/edit/menucommands.h"
#include "src/edit/teditactions.h"
#include "src/edit/viewtable.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/framework/offeringchanges.h"
#include "src/framework/pageoutput.h"
#include "src/framework/resultreporting.h"
#include "src/framework/transactionform.h"
#include "src/framework/usageevents.h"
#include "src/inventorytools/landedcostutil.h"
#include "src/paybills/tilvoutil.h"

// --- What each command does ---

namespace {

// Made anew for each command and owns neither pointer. The transaction must not be null, since
// View() and most commands use it without a test.
struct MenuContext {
    FormWinTag* window;
    CTransaction* transaction;

    // The cast is unchecked: the window's reference value has to be a CTransactionForm, or the
    // commands that use the form work on a wrong object.
    CTransactionForm& Form() const { return *static_cast<CTransactionForm*>(FormWinGetRefCon(window)); }
    TViewType View() const { return transaction->GetTViewType(); }
    // The window shows the transaction as it is now, or moves on, when somebody else was faster.
    void Report(HRESULT result, LockReturnInfoType lock) const {
        TxnHandleLockReturn(result, transaction, window, 0, &lock, true);
    }
};

// --- Deleting ---

// What the bill-pay partner has paid or is about to pay stays.
bool IsHeldByPartner(const MenuContext& context) {
    // The tests run from left to right and stop at the first that fails, so the question about the
    // payment itself is asked only for the three kinds of bill and only with both switches on. The
    // last line of the function does not depend on those switches, but holds for TVIEW_BILL alone.
    const TViewType view = context.View();
    const bool isPartnersKind = view == TVIEW_BILL || view == TVIEW_BILLCHECK || view == TVIEW_BILLCCARD;
    if (CTilvoUtil::IsFeatureEnabled() && CTilvoUtil::IsCustomDeleteMessageEnabled() && isPartnersKind &&
        CTilvoUtil::IsBillPaidByTilvo(context.transaction)) {
        KXWarnMsgO(0, KX_HERE,
                   "You’re trying to delete a bill payment that has been scheduled through Brennick Bill Pay "
                   "Service. To delete, select View Online Payment on Bill Payments window and then select "
                   "Cancel payment.",
                   true);
        return true;
    }
    return view == TVIEW_BILL && CTilvoUtil::TellsOfLockedBill(context.transaction->GetRecNum());
}

// A failed result means that the action must not go on. For a transaction that is not a bill the
// cast gives null, and that is what the check receives.
bool IsHeldByLandedCost(const MenuContext& context, CLandedCostUtil::ActionType action) {
    return FAILED(
        CLandedCostUtil().CheckAndDisplayMessage(action, dynamic_cast<CBill*>(context.transaction)));
}

bool Delete(const MenuContext& context) {
    constexpr int32_t kBeforeDeletion = 9;
    CTransaction* transaction = context.transaction;
    if (transaction->GetEditState() == kEditNew) return true;
    // Not new, yet without a record number: there is no stored record to delete, so only the
    // changes in the window are undone.
    if (transaction->GetRecNum() == 0) {
        FormWinUndoChanges(context.window);
        return true;
    }
    if (IsHeldByLandedCost(context, CLandedCostUtil::kDelete)) return true;
    WaitCursor wait;
    // Read before Record, so that the end of the function can tell a lock that was there already
    // from one that came with this attempt.
    const bool wasLocked = transaction->IsLocked();
    // A refusal here ends the attempt before the online invoice is loaded or Delete is called.
    if (HRESULT refused = transaction->Record(kBeforeDeletion); FAILED(refused)) {
        context.Report(refused, *transaction->GetLastLockReturnInfo());
        return true;
    }
    LockReturnInfoType lock;
    // Has to be loaded while the transaction still exists, but is handed on only after Delete
    // succeeded. A refused deletion therefore leaves the online invoice alone.
    const OwnedInvoice online = CEInvoiceManager::LoadIfOnline(*transaction);
    // A hold by the partner becomes kErrTold without calling Delete, and then takes the same way
    // as a failed deletion: report first, then perhaps revert.
    const HRESULT result = IsHeldByPartner(context) ? kErrTold : transaction->Delete(&lock);
    if (SUCCEEDED(result)) {
        CEInvoiceManager::ProcessDeleteInvoiceRequest(online.get());
        return true;
    }
    context.Report(result, lock);
    // Both conditions count. A transaction locked beforehand keeps its state, and one with changes
    // is not reverted, because that would throw away what was typed.
    if (!wasLocked && !transaction->HasChanged()) transaction->Revert();  // others may have it again
    return true;
}

// --- Voiding, memorising, history ---

bool Void(const MenuContext& context) {
    // The landed cost check comes first, so it also runs in a window that cannot be edited. Either
    // refusal still counts as dealt with.
    if (IsHeldByLandedCost(context, CLandedCostUtil::kVoid) || !FormWinIsEditable(context.window))
        return true;
    CTransaction* transaction = context.transaction;
    const HRESULT result = transaction->Void();
    if (SUCCEEDED(result)) {
        FormWinRefresh(context.window);
        context.Form().RefreshRibbon();
        OfferChanges(context.Form());
        if (context.View() == TVIEW_PAYCHECK) transaction->SetVoidedPaycheck(true);
    }
    // kVoidedWithText is compared by value because it needs a report even if FAILED does not cover
    // it; the steps for success may then have run as well.
    if (FAILED(result) || result == kVoidedWithText)
        context.Report(result, *transaction->GetLastLockReturnInfo());
    return true;
}

// It leaves the command to others as well.
bool Memorize(const MenuContext& context) {
    context.Form().OnMemorize();
    return false;
}

bool ShowHistory(const MenuContext& context) {
    ShowTransactionHistory(context.window, context.transaction->GetTEditHandle());
    return true;
}

// --- What this kind of transaction is ---

void DescribeKind(CTransaction& transaction) {
    constexpr int16_t kTexts = 12100, kMayBeMemorized = 123, kMayNot = 128, kErrors = 1600,
                      kNoDescription = 1234;
    // GetTypeName is given no length, so the buffer must have exactly the size that the class
    // names.
    char kind[CTransaction::kTypeNameSize];
    transaction.GetTypeName(kind);
    Util::TString text;
    if (transaction.HasCommand197Info()) {
        // The same question decides whether the Memorize item is enabled, so this text and the
        // menu agree.
        const bool mayBeMemorized = transaction.GetView()->CanMemorize(transaction.GetMemorizeMode());
        const MsgText description(mayBeMemorized ? kMayBeMemorized : kMayNot);
        text.FormatParams(description.Get(GetKXWinInstance(), kTexts), kind, kind, kind);
        KXInfoMsgO(0, KX_HERE, text, true);
    } else {
        text.FormatParams(MsgText(kNoDescription).Get(GetKXWinInstance(), kErrors), kind);
        KXErrorMsgO(0, KX_HERE, text, true);
    }
}

bool HasLandedCost(CTransaction* transaction) {
    auto* bill = dynamic_cast<CBill*>(transaction);
    const CLandedCostUtil cost;
    // With the feature switched off neither calculation is asked; otherwise one of the two is
    // enough.
    return CLandedCostLauncher::IsLandedCostFeatureEnabled() &&
           (cost.IsLandedCostCalculatedForCAP(bill) || cost.IsLandedCostCalculated(bill));
}

bool AboutKind(const MenuContext& context) {
    constexpr int16_t kWarnings = 2003, kNotBetweenCompanies = 3029;
    CTransaction* transaction = context.transaction;
    const bool isBill = context.View() == TVIEW_BILL;
    // The answer is a number, not a flag: zero and negative values both count as a transaction
    // within one company.
    if ((isBill || context.View() == TVIEW_CHECK) && transaction->IsMultiEntityTxn() > 0) {
        MessageContextContainer(__FILE__, __LINE__, __func__)
            .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconWarning, kButtonsOk, kWarnings,
                            "Intercompany transactions", kNotBetweenCompanies);
        return true;
    }
    // A bill that has a landed cost but no info for command 197 passes without a message. Without
    // this exception DescribeKind would show its error text for it.
    if (!isBill || transaction->HasCommand197Info() || !HasLandedCost(transaction))
        DescribeKind(*transaction);
    return true;
}

// --- Saving as PDF ---

int32_t KindOfPdf(TViewType view) {
    switch (view) {
        case TVIEW_INVOICE:
        case TVIEW_CASHSALE:
        case TVIEW_CREDMEMO:
            return kPdfSale;
        case TVIEW_PURCHORD:
        case TVIEW_ESTIMATE:
        case TVIEW_SALESORDER:
            return kPdfOrder;
        default:
            // Zero stands for a view that has no PDF; SavePdf tests for it.
            return 0;
    }
}

bool SavePdf(const MenuContext& context) {
    constexpr int32_t kWithDialog = 1;
    // The order matters: permission is asked before anything is touched, then the current field is
    // validated, and only then is the form saved. The first failure stops the rest, so a value
    // that was refused is not saved.
    const bool maySave = FeaturePermissionAvailable(TViewToFeature(context.View()), kActionPrint, true) &&
                         FormWinValidateCurObj(context.window) && SUCCEEDED(context.Form().SaveBeforePrint());
    const int32_t kind = KindOfPdf(context.View());
    if (maySave && kind) SaveAsPDF(FormWinGetWindow(context.window), kind, kWithDialog);
    return false;
}

// --- Copying a line ---

void CountLineCopy(int32_t step) {
    constexpr int32_t kLineCopied = 58;
    // The step is captured by value, so the function does not depend on this call still being
    // active when it runs. Without a tracker nothing is recorded.
    TrackUsage([step] {
        if (UsageTracker* tracker = UsageEventsGetTracker()) tracker->RecordNumber(kLineCopied, step, 0);
    });
}

TevraTableTag* CurrentTable(const MenuContext& context) {
    return FormWinGetObjRefHandle(context.window, FormWinGetCurObj(context.window));
}

// Behind those of the rows the transaction has lines of its own, for taxes and costs.
CTarget* CurrentLine(const MenuContext& context, const TevraTableTag* table) {
    const int64_t row = TableGetLastActiveRow(table);
    const bool hasLine = row >= 0 && row < TableGetTotRows(table);
    return hasLine ? context.transaction->GetTarget(int32_t(row) + 1) : nullptr;
}

bool MarkLine(const MenuContext& context) {
    TevraTableTag* table = CurrentTable(context);
    // In a purchase the line is null, so nothing is marked and an earlier mark stays as it was.
    // The usage is counted all the same.
    CTarget* line = CTransactionForm::IsPurchaseTxn(context.View()) ? nullptr : CurrentLine(context, table);
    if (line) {
        context.Form().SetTransTarget(line);
        // The row is kept beside the line so that CopyMarkedLine can refuse to copy a line onto
        // itself.
        context.Form().SetTransTargetRow(TableGetLastActiveRow(table));
    }
    CountLineCopy(1);
    return true;
}

// As if it was typed there: it may be refused, and what the line came from goes with the item before.
bool CopyItem(const MenuContext& context, CTarget* from, CTarget* to) {
    auto* marked = dynamic_cast<CItemTarget*>(from);
    auto* item = dynamic_cast<CItemTarget*>(to);
    // True although no item was set: if either line is not an item line there is nothing to check,
    // and CopyContent may go on.
    if (!marked || !item) return true;
    HRESULT result =
        context.transaction->CheckLineCopy(item, marked->GetSite(), marked->GetItem(), marked->GetQuantity());
    // The item is set only after the check allowed it. A failure of either step is reported once
    // below, and the false result keeps CopyContent from running.
    if (SUCCEEDED(result)) result = item->SetItem(marked->GetItem());
    if (FAILED(result))
        TxnHandleReturn(result, context.transaction, context.window, FormWinGetCurObj(context.window));
    return SUCCEEDED(result);
}

// A group has brought its lines along.
void CopyContent(CTarget& to, const CTarget& marked) {
    auto* item = dynamic_cast<CItemTarget*>(&to);
    auto* group = marked.GetItem().GetIsGroup() ? dynamic_cast<const CItemTarget*>(&marked) : nullptr;
    // For a group only the quantity is taken over: a marked group with quantity 3 gives the new
    // one quantity 3. Copying all its data would go over what setting the item has just built.
    // Every other line is copied whole.
    item&& group ? item->SetQuantity(group->GetQuantity()) : to.CopyDataFrom(&marked);
}

void CopyMarkedLine(const MenuContext& context, TevraTableTag* table) {
    constexpr int16_t kNoCell = -1;
    CTransactionForm& form = context.Form();
    const int64_t row = TableGetLastActiveRow(table);
    CTarget* marked = form.GetTransTarget();
    // Nothing happens without a mark, without an active row, on the marked row itself, or in a
    // form that cannot be edited.
    if (!marked || row < 0 || row == form.GetTransTargetRow() || !form.OnIsEditable()) return;
    TableSelectRow(table, row, 1, kNoCell, 0);  // which gives a blank row its line
    // Fetched only after the row was selected; before that a blank row might have no line to copy
    // to.
    CTarget* line = CurrentLine(context, table);
    if (!line || !CopyItem(context, marked, line)) return;
    CopyContent(*line, *marked);
    TableReinit(table, 1);
    // The copied content can change the number of matches, so the ribbon is told the new one.
    form.TellRibbon("SearchFound=%d", context.transaction->GetSearchMatchCount());
    TableSelectRow(table, row, 0, kNoCell, 0);
}

bool CopyLine(const MenuContext& context) {
    // Without a current table there is nothing to copy, but the step is counted nonetheless.
    if (TevraTableTag* table = CurrentTable(context)) CopyMarkedLine(context, table);
    CountLineCopy(2);
    return true;
}

// --- Buttons of the window, as commands ---

template <int16_t object>
bool Click(const MenuContext& context) {
    // The object is a template argument so that each button gets a plain function that fits
    // CommandRow: command 535 clicks object 323, command 5029 object 390.
    FormWinObjClick(context.window, object);
    return true;
}

bool ChooseTime(const MenuContext& context) {
    constexpr int16_t kTabs = 349, kItems = 340, kTime = 450;
    // The tab is brought to the front before its button is clicked. If the window has no such
    // tabs, the click follows anyway.
    if (FormObjTag* tabs = FormWinGetObjHandle(context.window, kTabs)) FOTabSetActiveTab(tabs, kItems, 1);
    return Click<kTime>(context);
}

bool Attach(const MenuContext&) {
    ExecuteCommandInCurrentContext("kxw:attachments");
    return true;
}

// The result of run goes back to the caller of TxnDoMenuCommand unchanged; false means that the
// command is still open to others.
struct CommandRow {
    int16_t command;
    bool (*run)(const MenuContext& context);
};
constexpr CommandRow kCommands[] = {
    {kMenuDelete, &Delete},
    {kMenuMemorize, &Memorize},
    {kMenuHistory, &ShowHistory},
    {kMenuAboutKind, &AboutKind},
    {kMenuVoid, &Void},
    {535, &Click<323>},
    {1025, &ChooseTime},
    {1805, &SavePdf},
    {3125, &MarkLine},
    {3127, &CopyLine},
    {5029, &Click<390>},
    {5207, &Attach},
};

}  // namespace

bool TxnDoMenuCommand(int16_t command, FormWinTag* window, CTransaction* transaction, const CAccnt& account) {
    // The first row with the number wins, so a second row for the same command would have no
    // effect.
    auto row = std::ranges::find(kCommands, command, &CommandRow::command);
    if (row != std::end(kCommands)) return row->run({window, transaction});
    return DoSharedMenuCommand(command, window, transaction->GetTEditHandle(), account);
}

bool TxnCanSendInquiry(CTransaction* transaction) {
    return CanSendInquiry(transaction->GetTViewType(), transaction->GetOnlineState(),
                          transaction->GetSourceTarget()->GetAccnt());
}

// --- What the menus offer ---

namespace {

// A null member pointer marks an item that gets its name from the table but is not enabled by it.
constexpr bool TransactionOffers::*kNever = nullptr;

struct ItemRow {
    int16_t item;
    int16_t text;  // of the host's menu texts, with the kind of transaction; 0 keeps that of the menu
    // Points to the flag in TransactionOffers that decides about this item. One flag may serve
    // several rows, as memorizing does for Memorize and Copy.
    bool TransactionOffers::*isOffered;
};
constexpr ItemRow kItems[] = {
    {kMenuPrint, 200, &TransactionOffers::print},
    {kMenuNewTransaction, 208, &TransactionOffers::newOne},
    {kMenuEditLine, 206, kNever},
    {kMenuDelete, 209, &TransactionOffers::deletion},
    {kMenuMemorize, 211, &TransactionOffers::memorizing},
    {kMenuVoid, 210, &TransactionOffers::voiding},
    {kMenuCopy, 212, &TransactionOffers::memorizing},
    {kMenuNotes, 0, &TransactionOffers::notes},
    {kMenuAccntColour, 0, &TransactionOffers::accntColour},
    {kMenuHistory, 0, &TransactionOffers::history},
    {kMenuHistoryReport, 0, &TransactionOffers::historyReport},
    {kMenuJournal, 0, &TransactionOffers::journal},
    {kMenuRegister, 0, &TransactionOffers::accntRegister},
    {kMenuOtherSide, 0, &TransactionOffers::otherSide},
    {kMenuQuickReport, 0, &TransactionOffers::quickReport},
};

void Name(const SetMenuStateTag& state, int16_t item, int16_t text, const char* argument) {
    // Without info the menu counts as an ordinary one.
    const bool isContextMenu = state.info && state.info->isContextMenu;
    MenuReplaceItem(GetKXWinInstance(), item, text, state.menu, !isContextMenu, argument);
}

void OfferPaste(TViewType view, const SetMenuStateTag& state) {
    constexpr int16_t kPaste = 202;
    const IHAScrapType& copied = *GetIHAScrap();
    // Any other content leaves the Paste item untouched, both its name and its state.
    if (copied.GetListType() != IHAScrapType::kTransaction) return;
    char kind[CTransaction::kTypeNameSize];
    TViewToName(kind, sizeof kind, copied.view);
    Name(state, kMenuPaste, kPaste, kind);
    // The name tells what was copied even if it does not fit here. With an invoice copied, a bill
    // window names the invoice in its Paste item but does not enable it.
    if (copied.view == view) GlueEnableMenuItem(state.menu, kMenuPaste);
}

// The print library has entries of its own for some forms.
void OfferPrinting(TViewType view) {
    const uint16_t form = CTransaction::GetTransactionView(view)->GetPrintFormKind();
    if (form == CTransactionView::kNoPrintForm) return;
    try {
        PageOutputEnablePrintCommands(GetKXWinInstance(), form);
    } catch (std::exception* missing) {
        // The exception arrives as a pointer, so this handler has to delete it, and only after
        // logging, because the text belongs to it. A form the library does not know thus costs its
        // print entries, not the whole menu.
        KX_LOG(6, 5)("%s", missing->what());
        delete missing;
    }
}

}  // namespace

// Enabling an item that a menu does not have changes nothing, so every menu is treated alike.
void EnableTransactionItems(const TransactionOffers& offers, SetMenuStateTag* state) {
    constexpr int16_t kRefresh = 235, kClear = 262, kStopPayment = 219, kInquiry = 220;
    constexpr int16_t kEditMenu = 2, kBankingMenu = 10;
    for (const ItemRow& row : kItems) {
        // Naming does not depend on the offer: an item that stays disabled still shows the right
        // kind of transaction.
        if (row.text) Name(*state, row.item, row.text, offers.kindName);
        // The pointer is tested first, since following a null member pointer is undefined.
        if (row.isOffered && offers.*row.isOffered) GlueEnableMenuItem(state->menu, row.item);
    }
    if (offers.print) OfferPrinting(offers.view);
    OfferPaste(offers.view, *state);
    // These two items are inserted only when offered, which is why they have no row in kItems.
    if (offers.stopPayment) MenuInsertItem(GetKXWinInstance(), kStopPayment, kMenuMemorize, kEditMenu);
    if (offers.inquiry) MenuInsertItem(GetKXWinInstance(), kInquiry, kMenuRegister, kBankingMenu);
    GlueEnableMenuItem(state->menu, kMenuRevert);
    // Revert is enabled in every case. For a new transaction there is no stored state to return
    // to, so the item is renamed with another text.
    if (offers.isNew) Name(*state, kMenuRevert, kClear, "");
    if (MultiUserMode()) {
        GlueEnableMenuItem(state->menu, kMenuRefresh);
        Name(*state, kMenuRefresh, kRefresh, offers.kindName);
    }
    ReconSetReconMenuItemState(state->menu, offers.account, state);
}

void TxnEnableTransCommands(CTransaction* transaction, SetMenuStateTag* state) {
    // Leaves the menu as it is, before a name is even fetched.
    if (state->skip) return;
    char kindName[CTransaction::kTypeNameSize];
    transaction->GetTypeName(kindName);
    TxnEnableTransCommandsGivenTransName(transaction, state, kindName);
}

void TxnEnableTransCommandsGivenTransName(CTransaction* transaction, SetMenuStateTag* state,
                                          const char* kindName) {
    constexpr int16_t kAbout = 253, kFind = 254;
    const CTransactionView& kind = *transaction->GetView();
    const CTarget& source = *transaction->GetSourceTarget();
    const bool isStored = transaction->GetEditState() == kEditStored;
    // Not simply the opposite of isStored. In an edit state that is neither, deletion is offered,
    // but history and journal are not.
    const bool isNew = transaction->GetEditState() == kEditNew;
    const bool hasName = transaction->GetName().IsValid();
    // A condition for both stop payment and inquiry; the inquiry also depends on the account of
    // the source line.
    const bool isSent = kind.AddsMenuItem219(transaction->GetOnlineState());
    // The designated initialisers must keep the order in which TransactionOffers declares its
    // members. A flag left out here would be false, so its item would quietly stay unoffered.
    EnableTransactionItems({.view = transaction->GetTViewType(),
                            .kindName = kindName,
                            .account = transaction->GetAccount(),
                            .print = kind.CanPrint(),
                            .newOne = kind.CanCreateNew(),
                            .voiding = transaction->IsVoidBlocked() == kOk && !transaction->IsVoid(),
                            .deletion = !isNew,
                            .memorizing = kind.CanMemorize(transaction->GetMemorizeMode()),
                            .notes = hasName,
                            .accntColour = transaction->GetAccount().IsValid(),
                            .history = isStored && transaction->CanShowHistory(),
                            .historyReport = isStored && transaction->CanShowHistory(),
                            .journal = isStored,
                            .accntRegister = kind.HasRegister(),
                            .otherSide = kind.AllowsCommand387(),
                            .quickReport = hasName,
                            .stopPayment = isSent,
                            .inquiry = isSent && IsAccntPOL(source.GetAccnt()),
                            .isNew = isNew},
                           state);
    // Unlike the items of the table, which are only ever enabled, this one is also disabled
    // explicitly.
    auto enable = kind.AllowsCommand197() ? &GlueEnableMenuItem : &GlueDisableMenuItem;
    enable(state->menu, kMenuAboutKind);
    Name(*state, kMenuAboutKind, kAbout, kindName);
    Name(*state, kMenuFind, kFind, GetFindMenuStringFromView(transaction->GetTViewType()));
}
