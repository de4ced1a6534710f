#pragma once
// What the files of the form engine call of one another; forms never include it. Who does what:
//   windowlife.cpp   creates, loads, shows, restarts, closes and destroys a window, each as the list of its
//   steps saving.cpp       the save sequence, leaving for another record clicking.cpp     a click from the
//   question before it to the action after it; posted clicks fieldedit.cpp    typing, checking and storing a
//   value; boundvalue.cpp: the text of every kind of value layout.cpp       a layout's objects, tied to a
//   field list; where they go when the window grows linetable.cpp    line tables and their footers;
//   subforms.cpp: sub-forms, sub-tab controls, tab sets

#include "host/screenengine/boundvalue.h"
#include "host/screenengine/fieldedit.h"
#include "host/screenengine/fieldentry.h"
#include "host/screenengine/records.h"

// --- Events ---

// While one lives, something of the window is under way: requests of its handlers wait, and the window
// outlives it.
class WindowAtWork {
  public:
    explicit WindowAtWork(FormWinTag* window);
    WindowAtWork(const WindowAtWork&) = delete;
    WindowAtWork& operator=(const WindowAtWork&) = delete;
    ~WindowAtWork();

  private:
    FormWinTag* m_window;
};

// To the procedure of the window or sub-form; 0 without one, and once the window is being destroyed.
int64_t SendEvent(FormMgrTag* manager, FormEventType event, int64_t d1 = 0, int64_t d2 = 0);
int64_t SendEvent(FormObjTag* object, FormEventType event, int64_t d1 = 0, int64_t d2 = 0);
// One of the last events of a window (29, 105).
int64_t SendLastEvent(FormMgrTag* manager, FormEventType event);

// After all running handlers of the window, in order; dropped when the window has gone.
void RequestOfWindow(FormWinTag* window, std::function<void()> request);
bool IsOpen(const FormWinTag* window);  // live, made and not closing

// --- Objects ---

// Makes the layout's objects and ties them to the field list: tables first, then sub-forms, then sub-tab
// controls. False: the layout is missing or does not fit the list.
bool BuildObjects(FormMgrTag* manager, HINSTANCE module, int16_t layout,
                  const std::vector<FieldEntry>& fields);
// The engine watches the bound values and shows one again when its owner says so.
void WatchValues(FormMgrTag* manager);
void UnwatchValues(FormMgrTag* manager);
void ReadValues(FormMgrTag* manager);  // all fields and tables lying on it, without its sub-forms

// Own objects first, then those of the sub-forms, hidden ones too; of a sub-tab control only the active
// tab's.
FormObjTag* FindObject(FormMgrTag* manager, int16_t id);
std::vector<SubFormTag*> ActiveSubForms(const FormMgrTag* manager);  // those on it and on them
std::vector<SubFormTag*> AllSubForms(const FormMgrTag* manager);     // with all tabs that were made
FormObjTag* FocusedObject(FormWinTag* window);                       // in whichever sub-form it lies

// --- Focus and what is being typed ---

// Leaves the focused object and gives the focus to another; null: to none. False: the present one refused.
bool MoveFocusTo(FormWinTag* window, FormObjTag* object, StoreMode mode = {});
bool StoreAllTyped(FormWinTag* window, StoreMode mode = {});  // field, cell and row
void DropAllTyped(FormWinTag* window);

// --- Line tables (linetable.cpp) ---

void MakeTable(FormObjTag* object, const FieldEntry& entry);  // 98, 46, footer 46
void WatchTable(TevraTableTag* table);                        // 119, and the footer's binders
void UnwatchTable(TevraTableTag* table);                      // 120
void FreeTableRows(TevraTableTag* table);                     // 100
void ReadTable(TevraTableTag* table);                         // counts and reads all rows
bool StoreTableTyped(TevraTableTag* table, StoreMode mode);   // cell, then row; false: refused
void DropTableTyped(TevraTableTag* table);
bool EnterTable(TevraTableTag* table, bool backward);   // with Tab; false: there is nothing to enter
bool MoveInTable(TevraTableTag* table, bool backward);  // false: past its end, the next object gets the focus
void LeaveTable(TevraTableTag* table);                  // the focus goes elsewhere; all is stored already

// --- Sub-forms and tabs (subforms.cpp) ---

void MakeSubForm(FormObjTag* object, const FieldEntry& entry);  // 79
void MakeSubTabs(FormObjTag* object, const FieldEntry& entry);  // first tab, and that tab
void MakeTabs(FormObjTag* object, const FieldEntry& entry);
void ReadySubForm(SubFormTag* subForm);  // 144 and its subscriptions, once
