#pragma once
// The objects of a window or of a sub-form on it. With a window's own manager these calls reach its sub-forms
// too, with a sub-form's manager only that and what lies on it. Whole-window operations take either.

#include "host/screen/screenengine/records.h"

void* FormMgrGetRefCon(FormMgrTag* manager);
bool FormIsDirty(FormMgrTag* manager);  // asks its own procedure

// --- Leaving, saving, restarting ---

bool FormMgrValidateCurObj(FormMgrTag* manager, int showMessages = 1, int endEdit = 1);
void FormMgrExit(FormMgrTag* manager,
                 int endEdit = 1);  // leaves the focused object, storing it when it is valid

// As if the object had been clicked and its form had answered `result` and `code`; (0, id, 0) is a plain
// click on the button `id`. Asked by the window itself it happens after the present event, asked from outside
// at once.
void FormMgrPostBtnClick(FormMgrTag* manager, int16_t result, int16_t code, int16_t obj);

bool FormMgrRestart(FormMgrTag* manager, int16_t code, int focusKind = 2, bool dropChanges = false,
                    bool keepFocus = true);
// Saves, and the window stays: -1 failed or cancelled, 0 edits dropped, 1 saved, 2 nothing to save.
int32_t FormMgrSaveNStay(FormMgrTag* manager);
// Saves without asking; closeAction 1: the window stays. True: recorded, or nothing to record.
bool FormMgrSaveNClose(FormMgrTag* manager, HINSTANCE host, int16_t list, int16_t saveAction,
                       int16_t closeAction, int16_t title, int ask, int tell, int16_t code, int last);

// --- What they show ---

void FormMgrRefresh(FormMgrTag* manager, int redraw);
void FormMgrRefreshObj(FormMgrTag* manager, int16_t obj);
void FormMgrInval(FormMgrTag* manager, int erase = 0);

// --- One object by id ---

FormObjTag* FormMgrGetObjHandle(FormMgrTag* manager, int16_t obj, void* unused = nullptr);
int16_t FormMgrGetCurObj(FormMgrTag* manager);
FormObjTag* FormMgrGetCurObjHandle(FormMgrTag* manager);
void FormMgrSelectObj(FormMgrTag* manager, int16_t obj, int validate, int focusKind);
void FormMgrSelectFirstObj(FormMgrTag* manager, int validate, int focusKind);
void FormMgrShowObj(FormMgrTag* manager, int16_t obj);
void FormMgrHideObj(FormMgrTag* manager, int16_t obj);
void FormMgrEnableObj(FormMgrTag* manager, int16_t obj);
void FormMgrDisableObj(FormMgrTag* manager, int16_t obj);
void FormMgrSetObjTitle(FormMgrTag* manager, int16_t obj, const char* text);
void FormMgrSetObjPickListHandle(FormMgrTag* manager, int16_t obj,
                                 PickListTag* choices);  // stays the caller's

// --- Sizes and places, at 96 dots per inch ---

RECT FormMgrGetObjRect(FormMgrTag* manager, int16_t obj);
void FormMgrGetSize(FormMgrTag* manager, int16_t* width, int16_t* height);
int32_t MovedDown(const FormObjTag& object);  // by addresses above that have grown, less the bands that closed
void FormMgrSize(FormMgrTag* manager, int width, int height);  // lays the objects out for it
void FMSetSize(FormMgrTag* manager, int width, int height);    // only stores it
// What is hidden leaves no hole. Call it when all that the present case needs is shown.
void FormMgrCloseUp(FormMgrTag* manager);
void FMOffsetObjRect(FormMgrTag* manager, int16_t obj, int dx, int dy, int redraw = 0);
void FMOffsetAllObjs(FormMgrTag* manager, int dx, int dy, int redraw, const int16_t* except);  // ended by 0
