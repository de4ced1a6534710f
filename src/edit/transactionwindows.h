#pragma once
// Open windows of transactions, whatever their kind: which record one shows, and how it is made free for
// another transaction.

#include "host/ground/base/editrecord.h"

struct FormWinTag;

// What the window shows; with a kind, what the tab of that kind shows in a window with tabs.
TEditTag* TEditOfWindow(FormWinTag* window, TViewType view = TVIEW_ANY);

bool EmptyTEditWindow(HWND window, uint8_t isNew);  // false: the user kept what is in it
// A window with tabs is about to show the transaction of the record.
void TEditAttachToStackWindow(FormWinTag* window, TEditTag* edit, uint32_t recNum);

// A window may be kept, hidden, after it was closed.
bool TEditIsWindowHidden(HWND window);
void TEditUnhideWindow(HWND window);
