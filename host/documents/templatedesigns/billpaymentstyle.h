#pragma once
// The template by which a bill payment is previewed, printed and e-mailed: who was paid how, and for which
// bills. It is offered while the settings say so (BillPaymentCustomize, Offered); else there are only the
// plain stubs.

#include "host/documents/templatedesigns/formstyle.h"

class CBillPmtCheck;
class TransTag;
struct FormContent;
struct BillDetailTag;

class CBillPaymentStyle : public FormStyleOf<9> {
  public:
    enum : int32_t { kPrinted = 0, kCancelled = 1 };                       // of one payment
    enum : int32_t { kAllPrinted = 1, kWantsPrint = 2, kNotPrinted = 3 };  // of several

    using FormStyleOf::FormStyleOf;

    static bool IsFeatureEnabled();
    static bool IsTrackingEnabled() { return IsFeatureEnabled(); }
    static void TrackBillPaymentStyleData(const char* event, const char* place, const char* detail);

    // What was chosen in the window of checks, or of card payments, while it is open; 0: nothing.
    static int32_t& ChosenTemplate(TViewType view);
    static CCustomStyle UsualTemplate();              // of the company
    static CCustomStyle TemplateFor(TViewType view);  // the chosen one, else that

    FormContent ContentOf(const CBillPmtCheck& payment);  // as it stands in its window
    int32_t PrintBillPaymentAsPerTemplate(TEditTag*, TransTag* stored, void* = nullptr);
    // In one job. A preview prints nothing itself.
    int32_t PrintAllBillPaymentAsPerTemplate(const std::vector<uint32_t>& masters, bool preview);

  private:
    FormContent ContentOf(const TransTag& payment, const std::vector<BillDetailTag>& rows);
    void AddHeader(FormContent& content, const TransTag& payment);
};
