// The form of a card credit. Its items go back to the vendor, as those of a vendor credit do: the base sees
// to that by its view.

#include "host/documents/postingmodel/creditcard.h"
#include "src/payables/creditcard.h"

using namespace PayableObjects;

namespace {

class CAPCreditCardRefundForm : public CCreditCardForm {
  public:
    using CCreditCardForm::CCreditCardForm;

  private:
    int16_t GetHeading() const override { return 2; }
    void UpdateKindChoice() override {
        constexpr int32_t kChangeOfKind = 6;
        EnableObjects({kAsCharge, kAsCredit}, IsChangeApproved(kChangeOfKind));
    }
};

const PurchaseTab kTab(kCardCreditTab, TVIEW_AP_CCREFUND,
                       &MakeTabForm<CAPCreditCardRefundForm, CAPCreditCardRefund>);

}  // namespace
