#pragma once
// What a person does, one call an action. The desktop view calls these for mouse and keyboard, and tests
// without a view too (hands.h). Each call runs to its end, message boxes and modal windows included, whose
// loops it enters.

#include "host/books/commonkit/datetype.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/records.h"

class MenuInfo;

namespace Input {

// --- Windows ---
void Activate(FormWinTag* window);
void CloseBox(FormWinTag* window);
void Resize(FormWinTag* window, int32_t width, int32_t height);

// --- Fields and buttons, of a window or a sub-form on it ---
bool Focus(FormObjTag* object);  // false: the field before it refused to be left
bool Type(FormObjTag* object,
          const char* text);                  // the whole text as it stands now; false: may not be changed
bool Key(FormWinTag* window, int16_t key);    // before the field gets it; true: consumed
void KeyUp(FormWinTag* window, int16_t key);  // after the field had it
void Scan(FormWinTag* window, const char* code);    // typed at once, by a scanner
bool MoveFocus(FormWinTag* window, bool backward);  // Tab; into, through and out of tables
void Click(FormObjTag* object);
void ClickLink(FormObjTag* html, const char* target);  // one of the links in it
void ClickTab(FormObjTag* tabs, int16_t tab);          // of a tab set or a sub-tab control
void OpenTab(FormObjTag* tabs, int16_t tab);           // by a key: typing goes on in the lines that it shows
bool Choose(FormObjTag* object, int32_t entry);        // of a list field, combo or pick list; see EntryTexts
std::vector<Util::TString> EntryTexts(FormObjTag* object);  // what the drop-down offers now; tabs between
                                                            // columns
// What a typed beginning stands for: a name of a list that is looked up, else one of these texts.
std::optional<Util::TString> CompletedName(FormObjTag* object, const char* typed);
bool IsNameOfSeveral(FormObjTag* object, const char* typed);  // whom only the user can tell apart
DropShape EntryShape(FormObjTag* object);
void ClickButton(FormObjTag* object);                  // that its form gave the field or cell
void PickDate(FormObjTag* object, int32_t daysOn);     // + and - on a date field
DateType32 ShownDate(FormObjTag* object);              // where its calendar opens; today without a date
void ChooseDate(FormObjTag* object, DateType32 date);  // in the calendar

// --- Line tables; a row at the count is the blank row below the last one ---
bool EnterCell(TevraTableTag* table, int64_t row, int16_t column);
bool TypeCell(TevraTableTag* table, const char* text);  // into the entered cell
bool Paste(TevraTableTag* table);                       // into it; false: as into any field
void ClickCell(TevraTableTag* table, int64_t row, int16_t column, bool twice = false);
void ClickHeader(TevraTableTag* table, int16_t column);
TevraTableTag* LinesOf(const FormWinTag* window);  // to which its user adds some: where he is, else the first
bool InsertRow(TevraTableTag* table);     // before his line; from elsewhere he gets to the first free one
void EnterFreeRow(TevraTableTag* table);  // of one that is only chosen from, the first row
bool DeleteRow(TevraTableTag* table);

// --- Lists; rows from 0 ---
void ClickListHeader(FormObjTag* list, int16_t field);  // of a list of transactions
void ClickRow(FormObjTag* list, int32_t row, bool twice = false);

// --- Commands of the window's strip, of the main menu, and by menu number ---
int32_t RunCommand(FormWinTag* window, const char* command);
// What drops from a button of the strip; its window completes it.
std::vector<CKXNavBar::Entry> OpenStripMenu(FormWinTag* window, const CKXNavBar::Button& button);
void RunMenuItem(int32_t item);
void EnterSearch(FormWinTag* window, bool enters);  // the box in the strip gets or loses the keyboard
void Search(FormWinTag* window, const char* text,   // for lines; the same text again goes to the next one
            bool backward = false);                 // or to the one before
MenuInfo* OpenContextMenu(FormObjTag* object);      // made and prepared by its form; null: none there
void CloseContextMenu(FormObjTag* object, MenuInfo* menu, int32_t item);  // runs the chosen item, 0 none

}  // namespace Input
