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

    // By command ("transfer"), kind of transaction ("invoice") or menu text; a document number opens that
    // one.
    void Open(const std::string& what, const std::string& document = "");

    void Type(const std::string& field, const std::string& text);  // and leaves the field, as with Tab
    void Cell(int row, const std::string& column,
              const std::string& text);  // rows from 1; the next one is added
    // A button, link, check box, tab, row of a list (by number or text), command of the strip or the menu.
    void Click(const std::string& what);
    // A link or a check box, or any other cell, to choose its row; and then the button that its form gave it.
    void ClickCell(int row, const std::string& column);
    void Choose(const std::string& field, const std::string& entry);          // from its drop-down
    void Pick(int row, const std::string& column, const std::string& entry);  // from that of a cell
    void Sort(const std::string& column);                                     // a click on its title
    void Press(int16_t key);
    void Scan(const std::string& barcode);
    void Answer(const std::string& button);  // or the password or file that the message asks for
    void Close();                            // the front window, by its close box

    std::string Field(const std::string& field);
    std::string CellText(int row, const std::string& column);
    std::string Message();  // text of the open message box, empty without one
    std::string Window();   // the front window as text

    // Each throws an Error that names what was there instead.
    void Expect(const std::string& field, const std::string& text);
    void ExpectCell(int row, const std::string& column, const std::string& text);
    void ExpectMessage(const std::string& text);  // part of it will do
};
