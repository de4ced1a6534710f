#include "host/screen/screenengine/formwindow.h"

#include <algorithm>

#include "host/books/commonkit/colours.h"
#include "host/books/commonkit/moneytext.h"
#include "host/ground/base/window.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/handles.h"
#include "host/screen/screenengine/messagecount.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/typing.h"
#include "host/screen/screenengine/view.h"

namespace {

FormMgrTag* ManagerOf(FormWinTag* window) {
    return window ? window->manager : nullptr;
}

}  // namespace

// --- Opening and closing ---

FormWinTag* FormWinCreate(HINSTANCE module, int16_t layout, FormProc procedure, void* data, HWND,
                          void* refCon, int modal, int16_t* result, const std::vector<FieldEntry>& fields) {
    NewFormWindow wanted{module, layout, procedure, data, refCon};
    wanted.isModal = modal != 0;
    wanted.result = result;
    return OpenFormWindow(wanted, fields);
}

FormWinTag* FormWinCreateWithTxnView(HINSTANCE module, int16_t layout, FormProc procedure, void* data,
                                     uint32_t recNo, TViewType view, HWND, void* refCon,
                                     const std::vector<FieldEntry>& fields) {
    NewFormWindow wanted{module, layout, procedure, data, refCon};
    wanted.hasTxnView = true;
    wanted.recNum = recNo;
    wanted.view = view;
    return OpenFormWindow(wanted, fields);
}

void FormWinClose(FormWinTag* window, int16_t saveAction, int16_t closeAction) {
    constexpr int16_t kStayOpen = 1;
    RequestOfWindow(window, [=] {
        if (!IsOpen(window)) return;
        if (saveAction == kCloseRecording && closeAction == kStayOpen) {
            SaveWindow(window, kButtonOk);
        } else if (saveAction == kCloseRecording) {
            SaveAndClose(window, kButtonOk, 0);
        } else if (closeAction == kStayOpen) {
            DropAllTyped(window);
        } else if (saveAction == kCloseAsking) {
            CloseWithQuestions(window, 0);
        } else {
            EndWindow(window, window->manager, 0);
        }
    });
}

void FormWinAbort(FormWinTag* window) {
    if (!IsOpen(window)) return;
    auto abort = [window] { EndWindow(window, window->manager, 0); };
    if (window->running > 0) {
        RequestOfWindow(window, abort);
    } else {
        abort();
    }
}

void FormWinRestart(FormWinTag* window) {
    RestartWindow(window, kButtonPlainRestart);
}

bool FormWinSaveNRestart(FormWinTag* window, HINSTANCE host, bool, int16_t code, int16_t list, int16_t title,
                         int16_t text) {
    if (!IsOpen(window) || !MayLeaveWindow(window, code, {host, list, title, text})) return false;
    RestartWindow(window, code, false);
    return true;
}

// --- Identity and state ---

HWND FormWinGetWindow(FormWinTag* window) {
    return window ? window->handle : nullptr;
}
FormWinTag* FormWinHandleFromWindow(HWND handle) {
    void* data = GetWindowLongPtrA(handle, 0);
    FormWinTag* window = data ? *static_cast<FormWinTag**>(data) : nullptr;
    return IsLiveHandle(window, kFormWindowHandle) ? window : nullptr;
}
FormMgrTag* FormWinGetMgrHandle(FormWinTag* window) {
    return ManagerOf(window);
}
FormWinTag* FormWinGetHandleFromTable(TevraTableTag* table) {
    return table && table->manager ? table->manager->window : nullptr;
}
void* FormWinGetRefCon(FormWinTag* window) {
    return window ? window->refCon : nullptr;
}
void* FormWinGetDataHandle(FormWinTag* window) {
    return window ? window->dataHandle : nullptr;
}

uint32_t FormWinGetRecNo(FormWinTag* window) {
    return window ? window->recNum : 0;
}
void FormWinGetRecNoAndTxnView(FormWinTag* window, uint32_t* recNo, TViewType* view) {
    if (recNo) *recNo = window ? window->recNum : 0;
    if (view) *view = window ? window->view : TVIEW_ANY;
}
void FormWinSetRecNoAndTxnView(FormWinTag* window, uint32_t recNo, TViewType view) {
    if (!window) return;
    window->recNum = recNo;
    window->view = view;
}

bool FormWinIsEditable(FormWinTag* window) {
    return IsOpen(window) && !window->isReadOnly && SendEvent(window->manager, kFormIsEditable) != 1;
}

bool FormWinGetTitle(FormWinTag* window, Util::TString& title) {
    if (window) title = window->title;
    return window != nullptr;
}
void FormWinSetTitle(FormWinTag* window, const char* title) {
    if (!window) return;
    window->title = title;
    GetEngineView().WindowChanged(window);
}
void FormWinAcceptBarcodes(FormWinTag* window) {
    if (window) window->acceptsBarcodes = true;
}
void FormWinGetSize(FormWinTag* window, int16_t* width, int16_t* height) {
    FormMgrGetSize(ManagerOf(window), width, height);
}
void FormWinUpdate(FormWinTag* window) {
    if (window) GetEngineView().WindowChanged(window);
}

// --- Data ---

void FormWinRefresh(FormWinTag* window) {
    if (IsNewsWhileTyping(window)) return ReadAroundTyping(window);
    if (IsOpen(window)) ReadWindow(window);
}
void FormWinRefreshObj(FormWinTag* window, int16_t obj) {
    FormMgrRefreshObj(ManagerOf(window), obj);
}
void FormWinUndoChanges(FormWinTag* window) {
    if (!IsOpen(window)) return;
    WindowAtWork atWork(window);
    DropAllTyped(window);
    if (SendToActivePart(window, kFormUndo) == 0) ReadWindow(window);
}
bool FormWinValidateCurObj(FormWinTag* window, int showMessages, int endEdit) {
    return FormMgrValidateCurObj(ManagerOf(window), showMessages, endEdit);
}
void FormWinFilledIn(FormWinTag* window) {
    NoteOpened(window);
}

// --- One object by id ---

FormObjTag* FormWinGetObjHandle(FormWinTag* window, int16_t obj) {
    return FindObject(ManagerOf(window), obj);
}
TevraTableTag* FormWinGetObjRefHandle(FormWinTag* window, int16_t obj) {
    FormObjTag* object = FormWinGetObjHandle(window, obj);
    return object ? object->table : nullptr;
}
int16_t FormWinGetCurObj(FormWinTag* window) {
    return FormMgrGetCurObj(ManagerOf(window));
}
void FormWinShowObj(FormWinTag* window, int16_t obj) {
    FormObjShow(FormWinGetObjHandle(window, obj));
}
void FormWinHideObj(FormWinTag* window, int16_t obj) {
    FormObjHide(FormWinGetObjHandle(window, obj));
}
void FormWinEnableObj(FormWinTag* window, int16_t obj) {
    FormObjEnable(FormWinGetObjHandle(window, obj));
}
void FormWinDisableObj(FormWinTag* window, int16_t obj) {
    FormObjDisable(FormWinGetObjHandle(window, obj));
}
void FormWinEnableMultObj(FormWinTag* window, const int16_t* objects) {
    for (; *objects; ++objects) FormWinEnableObj(window, *objects);
}
void FormWinDisableMultObj(FormWinTag* window, const int16_t* objects) {
    for (; *objects; ++objects) FormWinDisableObj(window, *objects);
}
bool FormWinObjIsVisible(FormWinTag* window, int16_t obj) {
    FormObjTag* object = FormWinGetObjHandle(window, obj);
    return object && object->IsShown();
}
bool FormWinObjIsEnabled(FormWinTag* window, int16_t obj) {
    FormObjTag* object = FormWinGetObjHandle(window, obj);
    return object && object->IsEnabled();
}
void FormWinInvalObj(FormWinTag* window, int16_t obj, int, int) {
    if (FormObjTag* object = FormWinGetObjHandle(window, obj)) GetEngineView().ObjectChanged(object);
}
void FormWinSelectObj(FormWinTag* window, int16_t obj, int focusKind) {
    FormMgrSelectObj(ManagerOf(window), obj, 1, focusKind);
}
void FormWinObjClick(FormWinTag* window, int16_t obj, bool) {
    FormObjTag* object = FormWinGetObjHandle(window, obj);
    if (object && IsOnScreen(object)) ClickObject(object);
}
void FormWinSetObjTitle(FormWinTag* window, int16_t obj, const char* text) {
    FormMgrSetObjTitle(ManagerOf(window), obj, text);
}
void FormWinSetObjFormat(FormWinTag* window, int16_t obj, int32_t format, bool redraw) {
    FormObjTag* object = FormWinGetObjHandle(window, obj);
    if (!object) return;
    object->format = format;
    if (redraw) ShowStored(object);
}
void FormWinAddObjFormat(FormWinTag* window, int16_t obj, int32_t format, bool redraw) {
    FormObjTag* object = FormWinGetObjHandle(window, obj);
    if (object) FormWinSetObjFormat(window, obj, object->format | format, redraw);
}
void SetFormTextColor(FormWinTag* window, int16_t obj, int16_t colour) {
    FormObjTag* object = FormWinGetObjHandle(window, obj);
    if (!object) return;
    object->textColour = colour;
    GetEngineView().ObjectChanged(object);
}
void SetStdCurrencyDropdownBehavior(FormWinTag* window, int16_t obj) {
    FormWinAddObjFormat(window, obj, kFormatChoicesOnly);
}
void FormWinSetDefButton(FormWinTag* window, int16_t obj) {
    if (!window) return;
    window->defaultButton = obj;
    GetEngineView().WindowChanged(window);
}

void FormWinWarnMsg(HINSTANCE module, FormWinTag* window, int16_t obj, int16_t list, MsgText text) {
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .KXMSG_MessageO(module, FormWinGetWindow(window), kIconWarning, kButtonsOk, list, "", text);
    // Nothing is stored on the way: the value may be the very one that the warning is about.
    if (obj) FormMgrSelectObj(ManagerOf(window), obj, 0, 2);
}

void SetColorForBalance(FormWinTag* window, int16_t object, const BalType& balance) {
    const FormObjTag* field = FormWinGetObjHandle(window, object);
    bool isNegative = field && IsShownNegative(balance, field->format);
    SetFormTextColor(window, object, isNegative ? kColourError : kColourText);
}
