#pragma once
// The receipt for a customer's payment: who paid how, and which charges it went to. It tells what is in the
// books, so the payment is a saved one.

#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

class CName;
class CTransaction;
struct FormContent;

struct PaidCharge {
    DateType32 date;
    Util::TString number;
    BalType amount;  // of the payment's own money, without discounts and credits
};
std::vector<PaidCharge> ChargesPaidBy(const CTransaction& payment);

Util::TString AddressOf(const CName& name);  // a job without an address has its customer's

class CPaymentReceiptStyle : public FormStyleOf<8> {
  public:
    enum : int32_t { kPrinted = 0, kCancelled = 3 };
    using FormStyleOf::FormStyleOf;

    static bool IsFeatureEnabled();  // off (remote.ini, PAYMENTS, ClassicReceipts): receipts are plain lists
    static void TrackPaymentReceiptStyleData(const char* step);  // for the usage log
    static void TrackPaymentReceiptFromRibbon(const char* step, FormWinTag*) {
        TrackPaymentReceiptStyleData(step);
    }

    // What was chosen in Receive Payments while it is open; 0: nothing.
    static int32_t& ChosenTemplate();
    static CCustomStyle CurrentTemplate();  // that, else the company's

    FormContent ContentOf(const CTransaction& payment);
    int32_t PrintPaymentReceiptAsPerTemplate(const CTransaction& payment, bool preview);

  private:
    void AddHeader(FormContent& content, const CTransaction& payment);
};
