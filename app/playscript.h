#pragma once
// Play scripts: one action of a person a line, by the words on the screen.
//
//   open transfer                        a window, by command, kind or menu text; a number opens that
//   document type "TRANSFER AMOUNT" "100.00"      into a field, found by its label or its id cell 2 "Qty"
//   "12"                    into a row of the line table, from 1 click "Save & Close"                 a
//   button, link, tab or menu command answer "Yes"                         the message that the line before
//   has raised expect "MEMO" "rent"                 also: expect cell 2 "Qty" "12", expect message "…" show ·
//   picture FILE.png · print FILE.pdf · close list accounts · list "Checking"      balances, the lines of an
//   account
//
// A line that begins with # is a remark.

#include <string>

// False: a line did not do what it says. The line and what was there instead stand on standard error.
bool PlayScript(const std::string& file);  // "-": standard input
