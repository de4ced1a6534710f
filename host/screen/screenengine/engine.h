#pragma once
// What the files of the form engine call of one another; forms never include it.
//
// windowlife.cpp creates, loads, shows, restarts, closes and destroys a window, saving.cpp leaves a record,
// clicking.cpp runs a click from the question before it to the action after it: each as the list of its
// steps. fieldedit.cpp types, checks and stores a value, boundvalue.cpp knows the text of every kind of
// value. layout.cpp makes a layout's objects and moves them when the window grows, objects.cpp deals with all
// of a window's objects.

#include "host/screen/screenengine/boundvalue.h"
#include "host/screen/screenengine/fieldedit.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/records.h"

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
// About an object, or about none of them: what its sub-form leaves goes on to the window.
int64_t AskPartThenWindow(FormWinTag* window, FormObjTag* object, FormEventType event, int64_t d1 = 0);
// One of the last events of a window (29, 105).
int64_t SendLastEvent(FormMgrTag* manager, FormEventType event);

// After all running handlers of the window, in order; dropped when the window has gone.
void RequestOfWindow(FormWinTag* window, std::function<void()> request, int64_t click = 0);
bool IsOpen(const FormWinTag* window);  // live, made and not closing

// --- Objects ---

// Makes the layout's objects and ties them to the field list: tables first, then sub-forms, then sub-tab
// controls. False: the layout is missing or does not fit the list. A table's footer is written like a layout.
bool BuildObjects(FormMgrTag* manager, HINSTANCE module, int16_t layout,
                  const std::vector<FieldEntry>& fields, int16_t resourceType = kResLayouts);
void BindValue(FormObjTag* object, const FieldEntry& field);
void SizeObjects(FormMgrTag* manager, int32_t width, int32_t height);  // each follows its edges
bool FollowsEdge(const FormObjTag& object, const char* edge);          // "left", "top", "right", "bottom"
// Fields that say `grows "220 16"` take of the spare room, now that the window no longer has its old size.
void GrowFields(FormMgrTag* manager, int32_t oldWidth, int32_t oldHeight);
int32_t PushedAway(const FormMgrTag& manager);  // how much height they have taken from the lines
// A label that says `closes 1` is a band of the window, or of the footer of its lines: while nothing on it
// shows, the lines have its room.
void CloseBands(FormMgrTag* manager);
int64_t AnswerObjectMessage(FormObjTag* object, int16_t message, int64_t p1, int64_t p2);

// The engine watches the bound values and shows one again when its owner says so.
void WatchValues(FormMgrTag* manager);
void UnwatchValues(FormMgrTag* manager);
void ReadValue(FormObjTag* object);    // what is being typed there is dropped
void ReadValues(FormMgrTag* manager);  // all fields and tables lying on it, without its sub-forms

// Own objects first, then those of the sub-forms, hidden ones too; of a sub-tab control only the active
// tab's.
FormObjTag* FindObject(FormMgrTag* manager, int16_t id);
std::vector<FormMgrTag*> ActiveManagers(FormMgrTag* manager);        // it, and those of its sub-forms
std::vector<FormMgrTag*> ActiveAreas(FormMgrTag* manager);           // and the footers of their tables
std::vector<SubFormTag*> ActiveSubForms(const FormMgrTag* manager);  // those on it and on them
std::vector<SubFormTag*> AllSubForms(const FormMgrTag* manager);     // with all tabs that were made

// --- Focus and what is being typed (objects.cpp) ---

FormObjTag* FocusedObject(FormWinTag* window);  // in whichever sub-form it lies
bool CanTakeFocus(const FormObjTag* object);
std::vector<FormObjTag*> FocusChain(const FormWinTag* window);  // in the order of Tab
// Who comes `from` elsewhere to one of several answers begins on the marked one; all else is where he begins.
FormObjTag* WhereToBegin(FormObjTag* object, const FormObjTag* from = nullptr);
void SetFocused(FormWinTag* window, FormObjTag* object);  // tells nobody
// Leaves the focused object and gives the focus to another; null: to none. False: the present one refused.
bool MoveFocusTo(FormWinTag* window, FormObjTag* object, StoreMode mode = {});

bool StoreAllTyped(FormWinTag* window, StoreMode mode = {});  // field, cell and row; false: one was refused
enum class RefusedText : uint8_t { kIsDropped, kStays };
void StoreValidTyped(FormWinTag* window, RefusedText refused);  // without a word
void DropAllTyped(FormWinTag* window);

// --- A window's life (windowlife.cpp) ---

struct NewFormWindow {
    HINSTANCE module;
    int16_t layout;
    FormProc procedure;
    void* data;
    void* refCon;
    bool isModal = false;
    int16_t* result = nullptr;
    bool hasTxnView = false;
    uint32_t recNum = 0;
    TViewType view = TVIEW_ANY;
};
FormWinTag* OpenFormWindow(const NewFormWindow& wanted, const std::vector<FieldEntry>& fields);
// To the window; menu commands and undo to the active sub-tab instead, whose form passes on what it leaves to
// the window.
int64_t SendToActivePart(FormWinTag* window, FormEventType event, int64_t d1 = 0);
void FillCommands(FormWinTag* window);  // anew
void ReadWindow(FormWinTag* window);    // all values, with the events for its sub-forms
void RestartWindow(FormWinTag* window, int16_t code, bool keepFocus = true);
// Sends 5 to the part that spoke for the window; then it goes, unless its form keeps it hidden. The button's
// id is the result of a modal window.
void EndWindow(FormWinTag* window, FormMgrTag* speaker, int16_t button);
void EndWindowAtOnce(FormWinTag* window);  // whatever its form answers
void TellActivation();                     // 78, when another window has come to the front

// Each transaction, and each window that says `records money` in its layout: its main button brings
// transactions into the books.
bool RecordsMoney(const FormWinTag* window);

// Such a window that came up by itself, was opened or filled in, until its user does something else in it
// than press Enter: he may mean what was there before, and has seen nothing yet of what would be recorded.
enum class Arrival : uint8_t {
    kIsOver,
    kUncovered,  // the one before it was closed: Enter does nothing
    kOpened,     // or filled in: Enter goes on to the next field
};
Arrival ArrivalOf(const FormWinTag* window);
void NoteOpened(const FormWinTag* window);
void NoteUse(const FormWinTag* window);
bool GoOnByEnter(FormWinTag* window);  // as with Tab, but that is no use of it

// --- Saving and leaving (saving.cpp) ---

constexpr uint8_t kBusySaving = 0x2;  // of a window's own manager

enum class SaveOutcome { kStays, kDropped, kNothingToSave, kSaved };
SaveOutcome SaveWindow(FormWinTag* window, int16_t code);
SaveOutcome SaveWithoutAsking(FormWinTag* window, int16_t code);

struct RecordQuestion {  // for a form that leaves the question to the engine
    HINSTANCE module = nullptr;
    int16_t list = 0, title = 0, text = 0;
};
// By Cancel, by the close box, or emptied for another transaction. False: the user keeps it as it is.
bool MayLeaveWindow(FormWinTag* window, int16_t code, const RecordQuestion& question = {});
bool CloseWithQuestions(FormWinTag* window, int16_t button);
void UseCloseBox(FormWinTag* window);
bool SaveAndClose(FormWinTag* window, int16_t code, int16_t button);
bool LeaveForAnother(FormWinTag* window, int16_t code, bool saves, bool keepFocus = true);

// --- Clicks (clicking.cpp) ---

// A message box or a modal window keeps the others from being used.
bool TakesInput(const FormWinTag* window);
bool TakesInput(const FormObjTag* object);

bool SavesOrLeaves(const FormObjTag& button);  // or starts over
bool ClickObject(FormObjTag* object);          // false: refused before the form heard of the click
bool ClickDefaultButton(FormWinTag* window);   // or the focused one; false: there is none
bool FocusDefaultButton(FormWinTag* window);   // false: it can't be used now
bool IsEnterTab();                             // a company may want Enter to go from field to field
void PostClick(FormMgrTag* manager, int16_t result, int16_t code, int16_t objId);
void ShowHelp(FormWinTag* window);  // on what has the focus
int32_t RunUserCommand(FormWinTag* window, const char* command);

// --- Links (links.cpp) ---

void ReadLink(FormObjTag* object);    // 138; its text
bool FollowLink(FormObjTag* object);  // what stands behind it; false: nothing, it is a click like others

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
bool KeyInTable(TevraTableTag* table, int16_t* key);    // other keys than Tab; true: consumed
// kObjMsgShowSortMark and the like, what an object in general does not know.
int64_t AnswerTableMessage(TevraTableTag* table, int16_t message, int64_t p1, int64_t p2);

// --- Lists (listobject.cpp) ---

void ReadListRows(FormObjTag* list);   // asks the form to fill it first
void CountListRows(FormObjTag* list);  // anew
void ClickListRow(FormObjTag* list, int32_t row);
// By double click or Enter, which the form can tell from d1 of its event (clicking.cpp). False: nothing to
// open.
bool OpenListRow(FormObjTag* list, bool byEnter);
bool KeyInList(FormObjTag* list, int16_t key);  // true: consumed

// --- Sub-forms and tabs (subforms.cpp) ---

void MakeSubForm(FormObjTag* object, const FieldEntry& entry);  // 79
void MakeSubTabs(FormObjTag* object, const FieldEntry& entry);  // first tab, and that tab
void MakeTabs(FormObjTag* object, const FieldEntry& entry);
void SizeParts(FormObjTag* object);              // what lies in it follows its new size
int32_t StripHeightOf(const FormObjTag* frame);  // of the tabs above a sub-form
void ReadySubForm(SubFormTag* subForm);          // 144 and its subscriptions, once
