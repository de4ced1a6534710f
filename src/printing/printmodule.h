#pragma once
// The print module: it tells the print library which kinds of forms there are, answers its questions, and
// adds the commands that print what waits.

#include <cstdint>

#include "host/documents/pageoutput/printforms.h"

void PrintInitMod();
bool PrintInitModIfNeeded();  // true: it was not started
void PrintTermMod();

// That kind goes to this printer, until the user chooses another. The rest is kept with it.
void CustomPrinterSetup(PrintFormKind kind, const char* printer, const char* port, uint16_t tray,
                        uint8_t first, uint8_t second, uint8_t third);

int64_t PageOutputCallbackProc(uint64_t context, uint16_t event, int64_t first, int64_t second);
