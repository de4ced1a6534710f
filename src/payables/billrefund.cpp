// The form of a vendor credit: a bill with all signs turned, without terms, and never against an order.

#include "host/documents/postingmodel/bill.h"
#include "src/payables/billbase.h"

using namespace PayableObjects;

namespace {

class CBillRefundForm : public CBillBaseForm {
  public:
    using CBillBaseForm::CBillBaseForm;
    int64_t OnGetOffsets(SubFormTag* subForm) override { return BindLayout(subForm, kVendorCreditTab); }

  protected:
    void UpdateKindChoice() override {
        constexpr int32_t kBillChoice = 16;
        EnableObjects({kAsCharge}, IsChangeApproved(kBillChoice));
    }
};

const PurchaseTab kTab(kVendorCreditTab, TVIEW_BILLREFUND, &MakeTabForm<CBillRefundForm, CBillRefund>);

}  // namespace
