#pragma once
// The colour by which a user knows an account: that of the frame of its windows.

#include "host/books/catalogmodel/accnt.h"

struct FormWinTag;

void AccntChangeColor(HWND owner, CAccnt account, FormWinTag* window);  // lets the user choose one
