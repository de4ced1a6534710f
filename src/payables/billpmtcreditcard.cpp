// The form of a bill payment by credit card, a tab of the card window: the check's, without what only checks
// have.

#include "host/books/commonkit/colours.h"
#include "host/documents/postingmodel/billpayment.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/screenengine/formobject.h"
#include "src/framework/module.h"
#include "src/payables/billpmtcheck.h"
#include "src/payables/creditcardstack.h"
#include "src/payables/payableobjects.h"
#include "src/payables/purchasestack.h"

using namespace PayableObjects;

namespace {

class CBillPmtCreditCardForm : public CBillPmtCheckForm {
  public:
    CBillPmtCreditCardForm(CTransactionForm* stack, CBillPmtCreditCard* payment)
        : CBillPmtCheckForm(stack, payment) {
        // Runs after the base constructors, so this helper is the one in force whatever they have
        // set.
        SetOLBHelper(new CPurchaseTransactionEditFormOLB_NULL(this));
    }

    static HRESULT InitializeModule() {
        // The result isn't looked at: whether the module starts depends on the opening command
        // alone.
        AddStyleUpdateCommand("kxw:BillPmtCCStyleUpdate", TVIEW_BILLCCARD);
        return AddOpeningCommand<TVIEW_BILLCCARD, kMenuCardCharges>("billpmtccard") ? kOk : kErrFailure;
    }

    int64_t OnGetOffsets(SubFormTag* subForm) override { return BindLayout(subForm, kBillCardTab); }
    int64_t OnInitSubForm(FormMgrTag* manager) override {
        // A result other than 0 is a failure and goes straight back, before any object of the
        // window is touched.
        if (const int64_t failed = CBillPmtCheckForm::OnInitSubForm(manager)) return failed;
        // With the sign turned, a balance of -250.00 shows as 250.00.
        FormWinSetObjFormat(GetHFormWin(), kBalance, kFormatSignReversed);  // what is owed on the card
        SetTitleLabelColor();
        return 0;
    }
    int32_t GetHapID(Util::TString& topic) override { return topic = "HAP_BILL_PMT_CCARD", 1; }
    int32_t GetWindowTitleResIndex() override { return kTitle; }
    // Empty, like the amount in words below, so the base form's calls to either do nothing here.
    void SetDocField() override {}
    void DisplayAmountInWords() override {}

    void OnDataChanged(int16_t objId) override {
        CBillPmtCheckForm::OnDataChanged(objId);
        // The base form has dealt with the new payee by now. The cast is unchecked, so this form
        // may live in no other window than a CCreditCardStack.
        if (objId == kPayee) static_cast<CCreditCardStack&>(*GetStackForm()).TellOfVendorsCredit();
    }

  private:
    static constexpr int32_t kTitle = 39;

    // Nobody shall take it for a check.
    void SetTitleLabelColor() {
        // Each channel has 16 bits, made by doubling the 8-bit value: 0x97, or 151, becomes
        // 0x9797.
        constexpr GlueColorTag kWhite{0xFFFF, 0xFFFF, 0xFFFF}, kBrown{0x9797, 0x7F7F, 0x6666};
        FormWinSetObjColor(GetHFormWin(), kHeading, kWhite, 1, kBrown, 0);
    }
};

// Nothing here refers to kTab or kInitialiser by name. They exist for what their constructors
// register when the module loads, so they mustn't be removed as unused.
const PurchaseTab kTab(kBillCardTab, TVIEW_BILLCCARD,
                       &MakeTabForm<CBillPmtCreditCardForm, CBillPmtCreditCard>,
                       PurchaseTab::kNextOfFirstTab);
const FormsInitialiser kInitialiser(FormsInitialiser::kCreditCardStack,
                                    &CBillPmtCreditCardForm::InitializeModule);

}  // namespace
