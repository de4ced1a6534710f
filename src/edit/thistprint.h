#pragma once
// The history on paper.

#include "host/screen/commandshell/printlists.h"

char* THistPrintProc(void* history, PListMsgTag message, int32_t row, int64_t parameter);
