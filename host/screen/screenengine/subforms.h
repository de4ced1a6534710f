#pragma once
// Forms inside forms. A sub-form has a manager with objects and a procedure of its own on the window of its
// owner. A sub-tab control shows one of several sub-forms, each made when its tab is first shown; a tab set
// shows one group of the objects that lie on it.
//
// In a layout both kinds of tabs name their tabs in order, those of a tab set also the objects on them:
//   object { id 349  type tabs  at "18 288 914 310"
//            tab { id 339  title "Expenses"  objects "338" }
//            tab { id 340  title "Items"     objects "344 341 345" } }
// A sub-tab control with `strip none` shows no tabs to click.
//
// The objects of a sub-form, and those of a table's footer, count from the upper left corner of their own
// area.

#include <vector>

#include "host/screen/screenengine/records.h"

class FieldEntry;

int16_t SubFormSetOffsets(SubFormTag* subForm, HINSTANCE module, int16_t layout, int,
                          const std::vector<FieldEntry>& fields);  // called at kFormSubFormLayout; 0 done
void SubFormSetRefCon(SubFormTag* subForm, void* refCon);
void* SubFormGetRefCon(SubFormTag* subForm);
void* SubFormGetRefConFromFormMgr(FormMgrTag* manager);  // null for a window's own manager

void* FOSubGetDataHandle(SubTabTag* tabs);              // of its window
SubFormTag* FOSubTabGetSubFormHandle(SubTabTag* tabs);  // of the active tab
int16_t FOSubTabGetActiveTab(SubTabTag* tabs);
void FOSubTabSetActiveTab(SubTabTag* tabs, int16_t tab, int redraw);
int16_t SubTabGetOffset(SubTabTag* tabs, int16_t tab);  // its index in tabs->subForms, -1 none

int16_t FOTabGetActiveTab(FormObjTag* tabs);
void FOTabSetActiveTab(FormObjTag* tabs, int16_t tab,
                       int redraw = 1);  // the form hears a click on the tab set
void FoTabActivateNextTab(FormObjTag* tabs);
constexpr int16_t kTabCaption = 1, kTabTotal = 2;
void FOTabSetTitle(FormObjTag* tabs, int16_t tab, int16_t part, const char* text);
void FOTabEnableTab(FormObjTag* tabs, int16_t tab);
void FOTabDisableTab(FormObjTag* tabs, int16_t tab);
void FOTabRemoveTab(FormObjTag* tabs, int16_t tab, int redraw = 1);  // for good; the next one takes its place

// Where the area of a manager lies in its window. The tabs of a sub-tab control lie above its sub-forms.
constexpr int32_t kTabStripHeight = 32;
POINT OriginOf(const FormMgrTag* manager);
