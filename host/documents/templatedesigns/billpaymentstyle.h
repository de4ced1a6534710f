#pragma once
// The template by which bill payments are printed and e-mailed. TODO: there is none yet, so the windows offer
// only their own stubs.

#include "host/ground/base/system.h"

class CCustomStyle;
class TransTag;
struct FormWinTag;
struct TEditTag;

class CBillPaymentStyle {
  public:
    static constexpr int32_t kPrinted = 0, kCancelled = 1, kPreviewEnded = 3;

    explicit CBillPaymentStyle(int32_t /*templateRecNum*/) {}

    static bool IsFeatureEnabled() { return false; }
    static int32_t GetUsualTemplate() { return 0; }  // of the company
    static void TrackBillPaymentStyleData(const char* /*event*/, const char* /*place*/,
                                          const char* /*detail*/) {}

    int32_t PrintBillPaymentAsPerTemplate(TEditTag*, TransTag*) { return kErrFailure; }
    bool Preview(TEditTag*) { return false; }
};
