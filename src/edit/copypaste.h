#pragma once
// Copying a transaction as a whole, and pasting it as a new one. What is copied is a reference: the paste
// reads the transaction as it is stored then.

#include "host/ground/base/editrecord.h"

struct FormWinTag;
class CAccnt;
class CName;

// `line`: the one that will take the account of the paste. A transaction that holds others' payments or
// orders is not copied, which is told.
void TEditCopyScrap(TEditTag* edit, int32_t line);
// Into the account, for the name. Answers the number of that line; 0: nothing was stored, and the user knows
// why.
uint32_t TEditPasteScrap(const CAccnt& account, const CName& name);

// The Copy and Paste of a transaction window.
void CopyTransactionOf(HWND window);
void PasteTransaction();                  // with its date, and shows the copy, which the title says
void ForgetCopyNote(FormWinTag* window);  // it shows another one now
