#pragma once
// The form by which a bill payment is previewed, printed and e-mailed: who was paid how, and for which bills.
// It is offered while the settings say so (BillPaymentCustomize, Offered); else there are only the plain
// stubs.
// TODO: it has one design, until the template list has templates for bill payments.

#include "host/ground/base/system.h"

class CBillPmtCheck;
class TransTag;
struct FormContent;
struct TEditTag;

class CBillPaymentStyle {
  public:
    static constexpr int32_t kPrinted = 0, kCancelled = 1, kPreviewEnded = 3;

    explicit CBillPaymentStyle(int32_t /*templateRecNum*/) {}

    static bool IsFeatureEnabled();
    static int32_t GetUsualTemplate() { return 0; }  // of the company
    static void TrackBillPaymentStyleData(const char* /*event*/, const char* /*place*/,
                                          const char* /*detail*/) {}

    int32_t PrintBillPaymentAsPerTemplate(TEditTag* edit, TransTag*);
    bool Preview(TEditTag* edit);  // true: it was printed from there
};

FormContent ContentOfBillPayment(const CBillPmtCheck& payment);
