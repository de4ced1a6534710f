#pragma once
// The notes that a user keeps on a name.

#include "host/ground/base/system.h"

class CName;

// "A reminder was e-mailed", before everything else.
void NoteReminder(int32_t customer);

void Notepad(HWND window, int32_t type, const CName& name, bool flag, int64_t a, int64_t b, int64_t c);
