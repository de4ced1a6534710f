#pragma once
// The window that asks how far a form is moved on its paper. Its title doesn't say which form: it is opened
// from that form's print dialog.

#include "host/ground/base/system.h"

void ELStyleAlign(int32_t formType, HWND parent);        // all that print by a template of that type, 0 to 9
void AlignPrintedForms(uint16_t formKind, HWND parent);  // a PrintFormKind
