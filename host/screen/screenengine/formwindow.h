#pragma once
// Form windows: opening and closing them, what they show, and their objects by id. An object is looked for
// among the window's own, then in its sub-forms, hidden ones too. A window, object or handle that does not
// exist: nothing happens, and the answer is null, false, 0 or, for positions, -1.

#include "host/ground/baseruntime/baltype.h"
#include "host/screen/screenengine/records.h"

class FieldEntry;
class MsgText;

// --- Opening and closing ---

// The data handle is `data`, or refCon when null, and the other way round. Modal: returns null when the
// window has closed; *result is written only when a button closes it, with its id.
FormWinTag* FormWinCreate(HINSTANCE module, int16_t layout, FormProc procedure, void* data, HWND parent,
                          void* refCon, int modal, int16_t* result, const std::vector<FieldEntry>& fields);
FormWinTag* FormWinCreateWithTxnView(HINSTANCE module, int16_t layout, FormProc procedure, void* data,
                                     uint32_t recNo, TViewType view, HWND parent, void* refCon,
                                     const std::vector<FieldEntry>& fields);

// The field list of a layout whose objects are bound by their ids.
std::vector<FieldEntry> FieldsOfLayout(HINSTANCE module, int16_t layout,
                                       const std::function<FieldEntry(const FormObjTag& object)>& bind);

constexpr int16_t kCloseRecording = 0, kCloseWithoutAsking = 1, kCloseAsking = 2;
void FormWinClose(FormWinTag* window, int16_t saveAction, int16_t closeAction);  // closeAction 1: stay open
void FormWinAbort(FormWinTag* window);    // closes without recording or asking
void FormWinRestart(FormWinTag* window);  // at once, with button code -1
// Empties the window for another transaction; false: the user kept it as it is.
bool FormWinSaveNRestart(FormWinTag* window, HINSTANCE host, bool ask, int16_t code, int16_t list,
                         int16_t title, int16_t text);

// --- Identity and state ---

HWND FormWinGetWindow(FormWinTag* window);
FormWinTag* FormWinHandleFromWindow(HWND window);  // null: no form window
FormMgrTag* FormWinGetMgrHandle(FormWinTag* window);
FormWinTag* FormWinGetHandleFromTable(TevraTableTag* table);
void* FormWinGetRefCon(FormWinTag* window);
void* FormWinGetDataHandle(FormWinTag* window);

uint32_t FormWinGetRecNo(FormWinTag* window);
void FormWinGetRecNoAndTxnView(FormWinTag* window, uint32_t* recNo, TViewType* view);
// What the next load reads; loads nothing itself.
void FormWinSetRecNoAndTxnView(FormWinTag* window, uint32_t recNo, TViewType view);

bool FormWinIsEditable(FormWinTag* window);  // asks the form, which may tell the user why not
// Whether a new record may be saved unchanged. The buttons can always be used: without a change they lead on
// and ask nothing.
inline void FormWinSetSaveButtonState(FormWinTag*, int) {}

bool FormWinGetTitle(FormWinTag* window, Util::TString& title);
void FormWinSetTitle(FormWinTag* window, const char* title);
void FormWinAcceptBarcodes(FormWinTag* window);  // hears of scanned codes from now on
void FormWinGetSize(FormWinTag* window, int16_t* width, int16_t* height);
void FormWinUpdate(FormWinTag* window);

// --- Data ---

void FormWinRefresh(FormWinTag* window);                  // reads all fields and tables again
void FormWinRefreshObj(FormWinTag* window, int16_t obj);  // 0: all
void FormWinUndoChanges(FormWinTag* window);
// By what was chosen in another window, like the lines of an order: until its user does something in this one,
// Enter goes on there and saves nothing.
void FormWinFilledIn(FormWinTag* window);
// Stores what is being typed; false: refused, the caller stops.
bool FormWinValidateCurObj(FormWinTag* window, int showMessages = 1, int endEdit = 1);

// Puts all objects back where that layout has them in a window of this size, but `except`; then event 62.
void FormWinRepositionObjs(FormWinTag* window, int16_t layout, int redraw, int resize, int16_t except);

// --- One object by id ---

FormObjTag* FormWinGetObjHandle(FormWinTag* window, int16_t obj);
TevraTableTag* FormWinGetObjRefHandle(FormWinTag* window, int16_t obj);  // the table behind it
int16_t FormWinGetCurObj(FormWinTag* window);                            // the focused one, 0 none
void FormWinShowObj(FormWinTag* window, int16_t obj);
void FormWinHideObj(FormWinTag* window, int16_t obj);
void FormWinEnableObj(FormWinTag* window, int16_t obj);
void FormWinDisableObj(FormWinTag* window, int16_t obj);
inline void FormWinSetObjShown(FormWinTag* window, int16_t obj, bool isShown) {
    isShown ? FormWinShowObj(window, obj) : FormWinHideObj(window, obj);
}
inline void FormWinSetObjEnabled(FormWinTag* window, int16_t obj, bool isEnabled) {
    isEnabled ? FormWinEnableObj(window, obj) : FormWinDisableObj(window, obj);
}
void FormWinEnableMultObj(FormWinTag* window, const int16_t* objects);  // ended by 0
void FormWinDisableMultObj(FormWinTag* window, const int16_t* objects);
bool FormWinObjIsVisible(FormWinTag* window, int16_t obj);
bool FormWinObjIsEnabled(FormWinTag* window, int16_t obj);
void FormWinInvalObj(FormWinTag* window, int16_t obj, int erase, int now);  // redraws, reads nothing
void FormWinSelectObj(FormWinTag* window, int16_t obj, int focusKind);  // 2 with its text selected, 3 without
void FormWinObjClick(FormWinTag* window, int16_t obj, bool keyboard = false);  // disabled or hidden: nothing
// The text of a label, button or check box; in an entry field it counts as typed.
void FormWinSetObjTitle(FormWinTag* window, int16_t obj, const char* text);
void FormWinSetObjFormat(FormWinTag* window, int16_t obj, int32_t format, bool redraw = false);
void FormWinAddObjFormat(FormWinTag* window, int16_t obj, int32_t format, bool redraw = false);
void SetFormTextColor(FormWinTag* window, int16_t obj, int16_t colour);  // index of GetTevraColor
void SetStdCurrencyDropdownBehavior(FormWinTag* window, int16_t obj);    // active currencies, no quick adding
void FormWinSetDefButton(FormWinTag* window, int16_t obj);
// Red when the field shows it as negative: what a card account owes is none.
void SetColorForBalance(FormWinTag* window, int16_t object, const BalType& balance);

// A warning, then the focus to the object; window null or object 0: only the warning.
void FormWinWarnMsg(HINSTANCE module, FormWinTag* window, int16_t obj, int16_t list, MsgText text);
