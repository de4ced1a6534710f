#pragma once
// What a person does and sees, by the words on the screen. Tests and play scripts drive the program with it,
// on a script thread (host/ground/base/scriptthread.h): each action runs on the message loop and returns when
// the program is idle again, be it in a message box. Whatever is not there is an error that says what is.
//
//   User user;
//   user.Open("transfer");
//   user.Type("Transfer Amount", "100.00");
//   user.Click("Save & Close");
//   user.Answer("Yes");
//
// Labels are compared as one reads them: "&" marks, letter case, a colon at the end and the space around do
// not count. A field without a title of its own is known by the label beside or above it. Everywhere an
// object id, written as a number, does as well.

#include <stdexcept>
#include <string>
#include <vector>

#include "host/screen/screenengine/records.h"

class User {
  public:
    // What it says is meant for the reader of the script: what was wanted, and what was there instead.
    struct Error : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

    // The line that calls a step. Tests name the last one when something fails there.
    struct Here {
        Here(int calledOn = __builtin_LINE(), const char* calledIn = __builtin_FILE()) {
            line = calledOn;
            file = calledIn;
        }
        static inline int line = 0;
        static inline const char* file = nullptr;
    };

    // By command ("transfer"), kind of transaction ("invoice") or menu text; a document number opens that
    // one.
    void Open(const std::string& what, const std::string& document = "", Here = {});

    // And leaves the field, as with Tab.
    void Type(const std::string& field, const std::string& text, Here = {});
    // Rows from 1; the next one is added.
    void Cell(int row, const std::string& column, const std::string& text, Here = {});
    // A button, link, check box, tab, row of a list (by number or text), command of the strip or the menu.
    void Click(const std::string& what, Here = {});
    // A link or a check box, or any other cell, to choose its row; and then the button that its form gave it.
    void ClickCell(int row, const std::string& column, Here = {});
    // From the drop-down of a field, and from that of a cell.
    void Choose(const std::string& field, const std::string& entry, Here = {});
    void Pick(int row, const std::string& column, const std::string& entry, Here = {});
    void Sort(const std::string& column, Here = {});  // a click on its title
    void Press(int16_t key, Here = {});
    void Scan(const std::string& barcode, Here = {});
    void Answer(const std::string& button, Here = {});  // or the password or file that the message asks for
    void Close(Here = {});                              // the front window, by its close box

    std::string Field(const std::string& field, Here = {});
    std::string CellText(int row, const std::string& column, Here = {});
    std::string Message();          // text of the open message box, empty without one
    std::string Window(Here = {});  // the front window as text

    // Each throws an Error that names what was there instead.
    void Expect(const std::string& field, const std::string& text, Here = {});
    void ExpectCell(int row, const std::string& column, const std::string& text, Here = {});
    void ExpectMessage(const std::string& text, Here = {});  // part of it will do
};
