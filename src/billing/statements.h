#pragma once
// The Create Statements window: who gets one, for which period and with what on it; then they are looked at,
// printed or sent. One user at a time has it open.

#include "host/books/catalogmodel/customstyle.h"
#include "host/books/catalogmodel/name.h"

struct StmtInitValueInfo {  // either may be left out
    CName custJob;
    CCustomStyle style;
};

void PrintStatements(const StmtInitValueInfo* values);  // the open one comes to the front, and takes them

void StatementsInitMod();
void StatementsTermMod();
