#pragma once
// Writes the form of a window as a PDF file, whose name the user chooses.

#include "host/ground/base/system.h"

constexpr int32_t kPdfSale = 3, kPdfOrder = 30;

void SaveAsPDF(HWND window, int32_t kind, int32_t endDialog);
