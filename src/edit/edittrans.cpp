#include "src/edit/edittrans.h"

#include "host/books/commonkit/errors.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/transview.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/services/docvault/docvault.h"
#include "src/edit/initvalues.h"
#include "src/edit/sourceaccount.h"
#include "src/edit/tedit.h"
#include "src/edit/teditutl.h"
#include "src/edit/transactionwindows.h"
#include "src/edit/viewtable.h"
#include "src/framework/ledgerviews.h"
#include "src/framework/notifications.h"
#include "src/payables/purchasestack.h"

namespace {

// What EditTrans was asked for, and what it has found out about it.
struct Request {
    uint32_t master, lineNumber;
    TViewType view;
    TEditTag* original;
    int32_t extra;
    TEditInitValueInfo* initValues;
    FeatureType feature;
    TransactionFormDataSource* source;

    uint32_t recNum = 0;
    TargType line{};  // the stored line that was asked for or looked up
};

bool MayOpen(TViewType view) {
    return FeaturePermissionAvailable(TViewToFeature(view), kActionOpen, true);
}

// --- Which transaction is it, is it there, and may the user see it? ---

// Lists may still show what was deleted since. Always false.
bool TellGone(TViewType view, DeletedMsgType kind) {
    if (MultiUserMode()) {
        MU_TransDeletedMsg(view, kind).ShowMessage();
    } else {
        TEditTellMissing();
    }
    return false;
}

bool FindByMaster(Request& request, bool isAnyView) {
    // A record that is brought along may be about to give the transaction another kind.
    TViewType known = isAnyView || request.original ? TVIEW_ANY : request.view;
    if (!MasterExists(request.master, known)) return TellGone(request.view, kDeletedWindowCloses);
    request.recNum = request.master;
    if (isAnyView) {
        request.view = MasterType(request.master, kFeatureOrdinary, known).GetView();
        if (request.view == TVIEW_ANY && request.line.Read(request.master))
            request.view = request.line.GetView();
    }
    return MayOpen(request.view);
}

bool FindByLine(Request& request) {
    request.view = request.line.GetView();
    request.recNum = request.line.GetMasterRecNum();
    if (!request.recNum) return TellGone(request.view, kDeletedWindowMovesOn);
    return MayOpen(request.view);
}

// All that is paid by check begins as a plain check. Who may write paychecks may write checks.
bool BeginNew(Request& request) {
    if (request.view != TVIEW_CHECK && request.view != TVIEW_BILLCHECK && request.view != TVIEW_SALESTAXPMT)
        return MayOpen(request.view);
    request.view = TVIEW_CHECK;
    return FeaturePermissionAvailable(kPaychecks, kActionOpen, false) || MayOpen(TVIEW_CHECK);
}

bool FindTransaction(Request& request, int32_t special) {
    bool isGeneric = request.view == TVIEW_GENERIC;
    if (request.master && !(isGeneric && request.lineNumber)) {
        bool isAnyView = isGeneric || request.view == TVIEW_ANY || special == MasterType::kAnyView;
        return FindByMaster(request, isAnyView);
    }
    request.master = 0;
    return request.lineNumber ? FindByLine(request) : BeginNew(request);
}

bool WantsRegister(const Request& request, UseRegType useRegister) {
    if (request.master || !request.lineNumber) return false;
    TransView* registered = GetPTransView(int16_t(request.view));
    return useRegister == kUseRegister ||
           (useRegister == kLetViewDecide && registered && registered->OpensInRegister());
}

// --- Beginning with the content of another record, or with initial values ---

void CopyOriginal(TEditTag* edit, TEditTag* original) {
    TEditCopy(edit, original, kCopyTakeLock);
    edit->bits.word1 |= TEditBits::kSkipNextFill;
}

// True: the record has the values, and nothing else is to be put into it.
bool TakeInitValues(TEditTag* edit, const Request& request) {
    constexpr int32_t kInternalError = 2155, kValuesForStored = 297;
    TEditFreeInitValues(edit);
    if (!request.initValues) return false;
    if (request.recNum || request.original) {
        ErrorHandler(kInternalError, KX_HERE, kValuesForStored, 0, 1, 1);
        return false;
    }
    edit->initValues = request.initValues->CreateCopy();
    return true;
}

// --- An open window of the layout ---

// The window's form sees by this flag that it is emptied for another template.
bool EmptyForRequest(HWND handle, FormWinTag* window, const Request& request) {
    constexpr uint32_t kFromTemplate = 0x40000, kEmptiedForTemplate = 0x2;
    if (request.original && (request.original->bits.word3 & kFromTemplate))
        window->flags |= kEmptiedForTemplate;
    bool isEmpty = EmptyTEditWindow(handle, request.recNum == 0);
    if (IsWindow(handle)) window->flags &= ~kEmptiedForTemplate;
    return isEmpty && IsWindow(handle);
}

void ForgetPreviousUse(TEditTag* edit) {
    edit->bits.word1 &= 0xEFFFFBF8;
    edit->bits.word2 &= 0xAAAAAAAF;
    edit->bits.word3 &= 0xFFFFDFDE;
}

// A new one of another kind begins with the account, not with one that was chosen there and then given up.
bool PrepareRecord(FormWinTag* window, const Request& request, const CAccnt& account) {
    TEditTag* edit = TEditOfWindow(window, request.view);
    const bool isForNewTab = !edit;
    if (isForNewTab && !request.original && !request.initValues && account.IsNotValid()) return true;
    if (isForNewTab) edit = AllocTEdit(request.feature);
    if (!edit) return false;
    edit->SetView(request.view);
    ForgetPreviousUse(edit);
    SetFirstTab(*edit, request.extra);
    const bool isCopy = !TakeInitValues(edit, request) && request.original;
    if (isCopy) {
        TEditReleaseAllLocks(edit);
        CopyOriginal(edit, request.original);
    }
    if (account.IsValid()) edit->t->GetTarget(0)->SetAccnt(account);
    if (isCopy || isForNewTab) TEditAttachToStackWindow(window, edit, request.recNum);
    return true;
}

// A receipt that is opened as a bill isn't.
bool Shows(FormWinTag* window, const Request& request) {
    TxnRecordIDType shown;
    FormWinGetRecNoAndTxnView(window, &shown.recNum, &shown.view);
    return shown.recNum && shown.recNum == request.recNum &&
           (shown.view == request.view || !request.original);
}

HWND UseAgain(HWND handle, const Request& request) {
    FormWinTag* window = FormWinHandleFromWindow(handle);
    const TEditTag* shown = TEditOfWindow(window);
    const bool isNewOfOtherKind =
        !request.recNum && !request.original && shown && shown->view != request.view;
    CAccnt usual;  // it may be marked in the window that is still in front
    if (isNewOfOtherKind) GetNewSourceAccnt(usual, request.view);
    if (TEditIsWindowHidden(handle)) TEditUnhideWindow(handle);
    if (Shows(window, request)) {
        ChooseWindow(handle);
        return handle;
    }
    if (!EmptyForRequest(handle, window, request) || !PrepareRecord(window, request, usual)) return nullptr;
    FormWinSetRecNoAndTxnView(window, request.recNum, request.view);
    ChooseWindow(handle);
    FormWinRestart(window);
    return handle;
}

// --- A new window ---

HWND OpenNew(const Request& request) {
    TEditTag* edit = AllocTEdit(request.feature);
    if (!edit) return nullptr;
    edit->SetView(request.view);
    bool hasValues = TakeInitValues(edit, request);
    if (!hasValues && request.original) CopyOriginal(edit, request.original);
    DocManUtil::ShowOneTimeMessage();
    HWND window = OpenViewWindow({edit, request.recNum, request.view, request.extra,
                                  hasValues ? request.initValues : nullptr, request.source});
    if (window) CNotifyTabrixCreated(request.view, request.recNum == 0).NotifyAll();
    return window;
}

}  // namespace

HWND EditTrans(uint32_t master, uint32_t lineNumber, TViewType view, TEditTag* original,
               UseRegType useRegister, int32_t extra, TEditInitValueInfo* initValues, FeatureType feature,
               TransactionFormDataSource* source, int32_t special) {
    Request request{master, lineNumber, view, original, extra, initValues, feature, source};
    if (lineNumber) request.line.Read(lineNumber, 0, view);
    if (!FindTransaction(request, special)) return nullptr;
    if (WantsRegister(request, useRegister))
        return LedgerViewsGoToRegister(request.line.GetAccnt(), request.line, 0, 1, 0, 0);

    const TargType* line = request.line.GetRecNum() ? &request.line
                           : original               ? original->t->GetTarget(0)
                                                    : nullptr;
    constexpr uint16_t kCheckLayout = 900, kPreviewLayout = 930;
    uint16_t layout = 0;
    HINSTANCE module = nullptr;
    TViewToForm(request.view, &layout, &module, line);
    if (request.view == TVIEW_LIABCHECK) layout = source ? kPreviewLayout : kCheckLayout;
    HWND open = FindOurWindow(kFormWindow, layout, module);
    return open ? UseAgain(open, request) : OpenNew(request);
}

void TEditTellMissing() {
    constexpr int16_t kMessages = 4700, kTitle = 143, kText = 144;
    MessageContextContainer message(__FILE__, __LINE__, __func__);
    message.KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconInformation, kButtonsOk, kMessages, kTitle,
                           kText);
}
