#pragma once
// Writes the form of a window as a PDF file. No form is laid out for paper yet, which the user hears.

#include "host/base/system.h"
#include "host/hostresources/hosttexts.h"
#include "host/screenengine/messages.h"

constexpr int32_t kPdfSale = 3, kPdfOrder = 30;

inline void SaveAsPDF(HWND, int32_t /*kind*/, int32_t /*endDialog*/) {
    KXInfoMsgO(0, KX_HERE, kInfoNoPdf);
}
