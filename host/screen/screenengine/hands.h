#pragma once
// The hands with which User acts. These call the form engine; the desktop view has its own, which point and
// type at what it shows: then a script gets what a person gets. Called on the script thread, each action
// returns when the program is idle again, be it in a message box.

#include <string>

#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/records.h"

struct OpenMessageBox;

class Hands {
  public:
    virtual ~Hands() = default;

    // --- The mouse; rows from 0, that after the last is the blank one ---
    virtual void Click(FormObjTag* object);
    virtual void ClickLink(FormObjTag* html, const std::string& target);
    virtual void ClickTab(FormObjTag* tabs, int16_t tab);
    virtual void ClickTitle(FormObjTag* rows, int16_t column);  // of a table or a list of transactions
    virtual void ClickRow(FormObjTag* list, int32_t row);
    virtual void ClickCell(TevraTableTag* table, int64_t row, int16_t column);
    virtual void ClickButton(FormObjTag* cell);  // that its form gave the current cell
    virtual void ClickStrip(FormWinTag* window, const CKXNavBar::Button& button);
    virtual void ChooseFromStrip(FormWinTag* window, const CKXNavBar::Button& button,
                                 const CKXNavBar::Entry& entry);
    virtual void ChooseFromMenu(HMENU menu, int32_t item);
    virtual void Answer(OpenMessageBox* box, int32_t button, const std::string& typed = "");
    virtual void Close(FormWinTag* window);  // by its close box

    // --- Fields and cells. False: refused, and no message says why ---
    virtual bool EnterCell(TevraTableTag* table, int64_t row, int16_t column);
    virtual bool Type(FormObjTag* field, const std::string& text);  // in place of what stands there
    virtual bool Choose(FormObjTag* field, int32_t entry);          // from its drop-down

    // --- The keyboard ---
    virtual void Press(FormWinTag* window, int16_t key);
    virtual void Search(FormWinTag* window, const std::string& text);  // in the box of the strip
    virtual void Scan(FormWinTag* window, const std::string& barcode);
};

Hands& GetHands();  // those of the view
