/*
 * Turns the arguments of a command, or a choice in a menu, into an open transaction window.
 * EditTransWithArgs first looks for a record number: with one, OpenStored reads the line and opens
 * its transaction; without one, TakeValues gathers values to begin with and the request joins the
 * path of the menus. There EditAndInitTransFromMenu finds the window of the layout and chooses it,
 * fills it, warns or opens a transaction anew. Site and quantities of an inventory adjustment
 * travel apart from this, in the shared arguments, and asking for the site uses it up.
 */
#include "src/edit/editfromcommand.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/bill.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/edit/edittrans.h"
#include "src/edit/initvalues.h"
#include "src/edit/sourceaccount.h"
#include "src/edit/transactionwindows.h"
#include "src/edit/viewtable.h"
#include "src/framework/ledgerviews.h"
#include "src/framework/module.h"
#include "src/payables/billstack.h"

namespace {

HWND OpenNew(TViewType view, int32_t extra, TEditInitValueInfo* initValues, FeatureType feature) {
    // Master and line number 0 make EditTrans begin a new transaction.
    return EditTrans(0, 0, view, nullptr, kUseForm, extra, initValues, feature);
}

// --- Arguments of a new transaction ---

using Values = CustomizableTEditInitValueInfo;

template <class T>
bool TakeList(const CArguments& arguments, const char* name, std::vector<T>& values,
              HRESULT (*split)(const Util::TString&, const char*, std::vector<T>&)) {
    Util::TString text;
    if (!arguments.GetString(name, text)) return false;
    // "12;15" gives two values. If the split fails, the list is emptied so that no half of it is
    // used, and the argument counts as not given.
    if (SUCCEEDED(split(text, ";", values))) return true;
    KX_LOG(4, 5)("Invalid tabrix KXCommand argument %s - value: %s", name, text.c_str());
    values.clear();
    return false;
}

void SwitchOffDecisionMessage(const CArguments& arguments, TViewType tView) {
    constexpr int32_t kDecisionMessage = 2164;
    bool isOff = false;
    // A missing argument and one that is false both leave the message as it is.
    if (!arguments.GetBool("DisableDecisionTreeMsg", isOff) || !isOff) return;
    if (KX_VERIFY(tView == TVIEW_INVOICE || tView == TVIEW_CASHSALE || tView == TVIEW_STMTCHG))
        SetOneTimeMessageAsked(kDecisionMessage);
}

// True: the transaction is to begin with the values.
bool TakeValues(const CArguments& arguments, Values& values) {
    CItem item;
    Util::TString style, document, reference;
    int32_t entryType = 0;
    bool isNew = false;

    // Joined by |= and not by ||, which would stop at the first argument found and leave the
    // others unread.
    bool isUsed = arguments.GetEdListElem("Name", values.name);
    isUsed |= arguments.GetEdListElem("Account", values.account);
    isUsed |= arguments.GetEdListElem("Style", values.formTemplate);
    isUsed |= arguments.GetEdListElem("RecNum", item);
    isUsed |= arguments.GetInt("TxnRecNum", values.txnRecNum);
    // "New" counts only when it is true. It brings no value of its own, but it makes TakeValues
    // answer true, and so a new transaction is begun even in an open window.
    isUsed |= arguments.GetBool("New", isNew) && isNew;
    // Read after "Style", into the same template. A name for which StringToItem answers false
    // doesn't count as a value.
    isUsed |= arguments.GetString("StyleName", style) && values.formTemplate.StringToItem(style.c_str());
    isUsed |= arguments.GetString("DocNum", document);
    isUsed |= arguments.GetString("RefDoc", reference);
    isUsed |= arguments.GetInt("PaymentEntryType", entryType);
    isUsed |= arguments.GetEdListElem("PayMeth", values.payMeth);
    isUsed |= arguments.GetAmount("Amount", values.amount);
    isUsed |= arguments.GetString("FundedTxnID", values.fundedTxnID);
    isUsed |=
        TakeList(arguments, "MasterRecnumList", values.masterRecNums, &ConvertUnsignedLongsInStringToVector);
    isUsed |=
        TakeList(arguments, "LineItemDocNumList", values.lineItemDocNums, &ConvertSubStringsInStringToVector);
    isUsed |=
        TakeList(arguments, "LineItemAmountList", values.lineItemAmounts, &ConvertSubStringsInStringToVector);
    isUsed |= arguments.GetString("BillParams", values.billParams);
    isUsed |= arguments.GetString("UploadBillParams", values.uploadBillParams);

    values.itemRecNum = item.GetRecNum();
    values.SetDocNum(document.c_str());
    values.SetRefNum(reference.c_str());
    values.paymentEntryType = IMSPaymentEntryType(entryType);
    return isUsed;
}

HWND OpenNewWithArguments(TViewType view, int32_t extra, const CArguments& arguments) {
    Values values;
    bool isUsed = TakeValues(arguments, values);
    SwitchOffDecisionMessage(arguments, view);
    // Null instead of an empty set, because a set of values, even without content, makes the menu
    // path open anew.
    return EditAndInitTransFromMenu(view, extra, isUsed ? &values : nullptr, kFeatureOrdinary);
}

// --- Arguments that name a stored transaction ---

struct StoredNumbers {
    // 0 means not given.
    int32_t line = 0, master = 0;
};

bool FindNumbers(const CArguments& arguments, StoredNumbers& numbers) {
    // When "RecordNumber" is given, the master number isn't read and stays 0. OpenStored relies on
    // this to tell which of the two was meant.
    return arguments.GetInt("RecordNumber", numbers.line) ||
           arguments.GetInt("MasterRecordNumber", numbers.master);
}

bool ReadLine(TViewType view, const StoredNumbers& numbers, TargType& line) {
    if (numbers.master)
        return MasterExists(uint32_t(numbers.master), view) && line.Read(uint32_t(numbers.master), 0, view);
    // A payment may be asked for by the line of the invoice that it is to pay.
    return line.Read(uint32_t(numbers.line), 0, view == TVIEW_APPPAY ? TVIEW_ANY : view);
}

void PrintAndClose(HWND window) {
    ExecuteCommandInCurrentContext(CCommandAndArgs("kxw:print"));
    // SendMessageA returns only when the close has been handled, so the handle that OpenStored
    // answers afterwards tells no more than that the window was opened.
    SendMessageA(window, kWmClose, 0, 0);
}

HWND OpenStored(TViewType view, int32_t extra, const CArguments& arguments, const StoredNumbers& numbers) {
    TargType line;
    if (!ReadLine(view, numbers, line)) {
        TEditTellMissing();
        return nullptr;
    }
    // The line is that of an invoice here, so only its name is taken and a new payment begins for
    // it. With a master number the payment itself is stored and is opened below.
    if (view == TVIEW_APPPAY && !numbers.master) {
        Values values;
        values.name = line.GetName();
        return EditAndInitTransFromMenu(view, extra, &values, kFeatureOrdinary);
    }
    // The line was read only to make sure that it exists and to get its number; EditTrans finds
    // the master by it and may show a register instead of a form.
    HWND window = EditTrans(0, line.GetRecNum(), view, nullptr, kLetViewDecide);
    int32_t print = 0;
    if (window && arguments.GetInt("print", print) && print == 1) PrintAndClose(window);
    return window;
}

}  // namespace

HWND EditTransWithArgs(TViewType view, int32_t extra, const CArguments& arguments, const KXCommandMap*,
                       int32_t& result) {
    result = kOk;
    StoredNumbers numbers;
    HWND window = FindNumbers(arguments, numbers) ? OpenStored(view, extra, arguments, numbers)
                                                  : OpenNewWithArguments(view, extra, arguments);
    bool wantsError = false;
    if (!window && arguments.GetBool("WantWindowError", wantsError) && wantsError) result = kErrNoWindow;
    return window;
}

// --- From a menu ---

namespace {

HWND Choose(HWND window) {
    ChooseWindow(window);
    return window;
}

// Checks and liability checks share a window, and one must be finished before the other begins.
int16_t FindConflict(TViewType asked, FormWinTag* window) {
    constexpr int16_t kShowsCheck = 527, kShowsLiabilityCheck = 528, kAdjustmentIsOpen = 2937;
    // Asking empties the shared site. If a visible adjustment window stands in the way, the site
    // is gone after the warning, and the next request finds none.
    if (asked == TVIEW_ITEMADJ) return TakeSharedSite() == kNoSite ? 0 : kAdjustmentIsOpen;
    if (asked != TVIEW_CHECK && asked != TVIEW_LIABCHECK) return 0;
    TEditTag* edit = TEditOfWindow(window);
    if (!edit || edit->view == asked) return 0;
    // Works in both directions: a check asked for over a liability check warns, and so does the
    // reverse. Another view in that window is no conflict here.
    return edit->view == TVIEW_LIABCHECK ? kShowsLiabilityCheck : edit->view == TVIEW_CHECK ? kShowsCheck : 0;
}

bool WarnOfConflict(TViewType asked, HWND handle) {
    constexpr int16_t kWarnings = 2500;
    int16_t warning = FindConflict(asked, FormWinHandleFromWindow(handle));
    if (!warning) return false;
    // Brought to the front first, so that the user sees which window the warning is about.
    ChooseWindow(handle);
    WarnMsgO(0, KX_HERE, GetKXWinInstance(), kWarnings, warning);
    return true;
}

// A check where a paycheck was asked for, say; not a bill that the user has just made a credit.
bool ShowsOtherKind(TViewType asked, HWND window) {
    const TEditTag* edit = TEditOfWindow(FormWinHandleFromWindow(window));
    return edit && edit->view != asked && edit->savedView != asked;
}

CBillStack* BillStackIn(HWND window) {
    // The cast checks nothing but null is caught, so the caller must know that this is a bill
    // window.
    auto* stack = static_cast<CBillStack*>(FormWinGetRefCon(FormWinHandleFromWindow(window)));
    if (!stack) KX_LOG(4, 5)("Invalid BillStack handle");
    return stack;
}

HWND AddLandedCost(HWND window, const Values& values) {
    CBillStack* stack = BillStackIn(window);
    if (!stack) return nullptr;
    // Fills the bill that is open and begins no new one. A failure is only logged, and the window
    // is shown all the same.
    if (!stack->FillLandedcostData(dynamic_cast<CBill*>(stack->GetTransaction()), values.billParams))
        KX_LOG(4, 5)("Not able to update the native bill form with the Landed Cost data.");
    return Choose(window);
}

// The bill window is used again for the imported bill.
HWND ImportBill(HWND window, int32_t extra, Values& values, FeatureType feature) {
    // Fetched before OpenNew but used after it, so the stack must survive the reopening. It does
    // so only as long as the same window is used again.
    CBillStack* stack = BillStackIn(window);
    if (!stack) return nullptr;
    HWND opened = OpenNew(TVIEW_BILL, extra, &values, feature);
    if (opened &&
        !stack->FillUploadBillsData(dynamic_cast<CBill*>(stack->GetTransaction()), values.uploadBillParams))
        KX_LOG(4, 5)("Not able to update the native bill form with imported bill data.");
    return opened ? opened : OpenNew(TVIEW_BILL, extra, &values, feature);
}

// A bank account that was chosen and then given up with its window is not that of the next transaction.
void BeginWithUsualAccount(TEditTag& edit, TViewType view) {
    CAccnt usual;
    GetNewSourceAccnt(usual, view);
    if (usual.IsValid()) edit.t->GetTarget(0)->SetAccnt(usual);
}

// A window that was closed and kept shows a new transaction. True: it has to be opened as another kind.
bool ShowAgain(HWND handle, TViewType view, int32_t extra) {
    FormWinTag* window = FormWinHandleFromWindow(handle);
    TEditTag* next = TEditOfWindow(window);
    // Answered before anything is changed: the window stays hidden, and EditTrans unhides it when
    // it opens the other kind there.
    if (next && next->view != view) return true;
    if (next) {
        // Tab and account are set while the window is still hidden and before its New button is
        // clicked for the user.
        SetFirstTab(*next, extra);
        BeginWithUsualAccount(*next, view);
    }
    TEditUnhideWindow(handle);
    FormMgrPostBtnClick(FormWinGetMgrHandle(window), kClickRecordAndRestart, kButtonNew, 0);
    return false;
}

HWND OpenStatementCharges(TEditInitValueInfo* initValues) {
    int32_t kind = LedgerViewsGetRegisterProc(0, 1, 0);
    HWND window = FindRegisterWindow(kRegisterWindow, kind, GetTabrixInstance(), true);
    // An open register is enough when no values are given. With values their name decides whose
    // register is shown; without either the name is empty.
    if (window && !initValues) return Choose(window);
    return EditTransCustomerRegister(TVIEW_STMTCHG, initValues ? initValues->name : CName());
}

}  // namespace

HWND EditAndInitTransFromMenu(TViewType view, int32_t extra, TEditInitValueInfo* initValues,
                              FeatureType feature) {
    // Must come first: statement charges are entered in a register, and the search for a form
    // window below doesn't apply to them.
    if (view == TVIEW_STMTCHG) return OpenStatementCharges(initValues);
    uint16_t layout = 0;
    HINSTANCE module = nullptr;
    TViewToForm(view, &layout, &module);
    HWND window = FindOurWindow(kFormWindow, layout, module);
    if (!window) return OpenNew(view, extra, initValues, feature);
    bool opensAnew = initValues != nullptr;
    if (TEditIsWindowHidden(window)) {  // the user has closed what it showed
        // |= calls ShowAgain even when values already ask for a new transaction, so a hidden
        // window is prepared in both cases. No conflict is looked for, since the user is done with
        // what it showed.
        opensAnew |= ShowAgain(window, view, extra);
    } else if (WarnOfConflict(view, window)) {
        // The open window is the answer, so the caller doesn't take the warning for a failure to
        // open one.
        return window;
    } else {
        opensAnew |= ShowsOtherKind(view, window);
    }
    // Null passes through the cast as null. Both kinds of bill data need the stack of a window
    // that is already open; without one, OpenNew above has received the values. If both are given,
    // the landed cost goes first and the import is left out.
    if (auto* values = dynamic_cast<Values*>(initValues); values && view == TVIEW_BILL) {
        if (!values->billParams.IsEmpty()) return AddLandedCost(window, *values);
        if (!values->uploadBillParams.IsEmpty()) return ImportBill(window, extra, *values, feature);
    }
    return opensAnew ? OpenNew(view, extra, initValues, feature) : Choose(window);
}

HWND EditTransFromMenu(TViewType view, int32_t extra) {
    return EditAndInitTransFromMenu(view, extra, nullptr, kFeatureOrdinary);
}
HWND EditExclusiveTransFromMenu(TViewType view, int32_t extra) {
    return EditAndInitTransFromMenu(view, extra, nullptr, kFeatureExclusive);
}
HWND EditTransCustomerRegister(TViewType view, const CName& customer) {
    return LedgerViewsEditTransCustomerRegister(view, customer);
}

// --- "edittxn" ---

int32_t OnEditTxnCommand(const CArguments& arguments, const KXCommandMap* map) {
    int32_t master = 0, line = 0;
    // "RecNum" is a master number and goes straight to EditTrans, where a missing window is an
    // error. By "RecordNumber" it is one only if "WantWindowError" asks for it. A 0 counts as not
    // given in both.
    if (arguments.GetInt("RecNum", master) && master)
        return EditTrans(uint32_t(master), 0, TVIEW_GENERIC, nullptr, kLetViewDecide) ? kOk : kErrFailure;
    if (!arguments.GetInt("RecordNumber", line) || !line) return kErrBadArgument;
    int32_t result = kOk;
    EditTransWithArgs(TVIEW_ANY, 0, arguments, map, result);
    return result;
}

// --- Inventory adjustment ---

CArguments& SharedCommandArguments() {
    static CArguments arguments;
    return arguments;
}

int32_t TakeSharedSite() {
    int32_t site = kNoSite;
    SharedCommandArguments().GetInt("SiteID", site);
    // Only the site is cleared; the quantities stay until SetArgsAdjustQOH replaces them.
    SharedCommandArguments().PutLong("SiteID", kNoSite);
    return site;
}

// Both are set each time: the quantities of an earlier command would go to another site.
void SetArgsAdjustQOH(const CArguments& arguments) {
    int32_t site = kNoSite;
    Util::TString quantities;
    // Without a site the quantities aren't read, so -1 and an empty text replace what an earlier
    // command left.
    if (arguments.GetInt("SiteID", site)) arguments.GetString("AdjustQtyParams", quantities);
    SharedCommandArguments().PutLong("SiteID", site);
    SharedCommandArguments().PutString("AdjustQtyParams", quantities.c_str());
}
