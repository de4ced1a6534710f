#pragma once
// Copying a transaction as a whole, and pasting it as a new one: as it stood in its window when it was
// copied, whatever becomes of it afterwards.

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
void PasteTransaction();                  // on the day of a new one, and shows it, which the title says
void ForgetCopyNote(FormWinTag* window);  // it shows another one now
