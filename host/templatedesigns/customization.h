#pragma once
// The editor of the templates that forms are printed with. There is none yet, and the user is told so.

#include "host/base/status.h"

struct FormWinTag;

// "BasicCustomization" and others name the part of the editor that opens.
Util::Status FormsCustomizationProcess(const char* process, FormWinTag* window);

class CPaymentReceiptStyle {
  public:
    static void TrackPaymentReceiptFromRibbon(const char*, FormWinTag*) {}  // for the usage log
};
