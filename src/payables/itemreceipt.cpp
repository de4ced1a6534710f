// The form of an item receipt: goods that have come before their bill. With enhanced receiving it is only for
// counting them, and shows no money at all.

#include "host/documents/postingmodel/bill.h"
#include "host/screen/commandshell/contextlines.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/subforms.h"
#include "src/framework/notifications.h"
#include "src/payables/billbase.h"
#include "src/payables/vendorpurchaseinfo.h"

using namespace PayableObjects;

namespace {

// One class serves both manners of receiving. OnlyCounts is asked anew at each place and its
// answer is not kept, so a new field or menu item that shows money needs its own test.
class CItemReceiptForm : public CBillBaseForm {
  public:
    using CBillBaseForm::CBillBaseForm;

    int64_t OnGetOffsets(SubFormTag* subForm) override { return BindLayout(subForm, kReceiptTab); }
    int64_t OnInitSubForm(FormMgrTag* manager) override;
    void InitForm() override;
    int32_t GetHapID(Util::TString& topic) override { return topic = "HAP_ITEM_RCPT", 1; }
    int32_t GetWindowTitleResIndex() override { return kCreateItemReceipts; }

    // --- Left out where it only counts ---
    bool CheckTime() override { return !OnlyCounts() && CBillBaseForm::CheckTime(); }
    bool IsColumnAvailable(int16_t column, bool isExpenseTable) override;
    void DisplayTotals() override {
        if (!OnlyCounts()) CBillBaseForm::DisplayTotals();
    }
    // When the form only counts, the base is not called at all, so the menu items that
    // CPayableForm enables, for recalculating and clearing splits, are not enabled here either.
    void OnSetMenuState(SetMenuStateTag* state) override {
        OnlyCounts() ? RemoveContextLine(*state, kMenuTime) : CBillBaseForm::OnSetMenuState(state);
    }

  protected:
    // False here also stops the currency codes, column titles and line warnings of CPayableForm,
    // which ask this method first.
    bool UseMultiCurrency() const override { return !OnlyCounts() && CBillBaseForm::UseMultiCurrency(); }
    void ShowAPAccountFields() override {
        OnlyCounts() ? HideObjects({kAccountLabel, kAccount}) : CBillBaseForm::ShowAPAccountFields();
    }
    GlueColorTag GetBkgndBorderColor() const override {
        return OnlyCounts() ? kReceivingBlue : CBillBaseForm::GetBkgndBorderColor();
    }

    void UpdateKindChoice() override;
    void OfferWhatIsOpen() override;
    bool ChecksNumbersOf(CItemTarget& line) override {
        return ShouldDoSerialLotNumberValidationForLineItem(&line);
    }

  private:
    static constexpr int32_t kCreateItemReceipts = 46;
    static constexpr GlueColorTag kReceivingBlue{0x7979, 0xA6A6, 0xE0E0};
    bool OnlyCounts() const { return IsEnhanced(TVIEW_ITEMRECEIPT); }
};

const PurchaseTab kTab(kReceiptTab, TVIEW_ITEMRECEIPT, &MakeTabForm<CItemReceiptForm, CItemReceipt>);

int64_t CItemReceiptForm::OnInitSubForm(FormMgrTag* manager) {
    if (const int64_t failed = CBillBaseForm::OnInitSubForm(manager)) return failed;
    if (!OnlyCounts()) return 0;
    HideObjects({kAsCharge, kAsCredit, kBillReceived, kAmountLabel, kAmount, kReceiptStamp, kRecalculate});
    // The item tab comes to the front before the expense tab goes, so that the tab being removed
    // is not the one in use.
    ActivateLinesTab(kItemTab);
    FOTabRemoveTab(OwnObject(kTabs), kExpenseTab, 0);
    return 0;
}

void CItemReceiptForm::InitForm() {
    CBillBaseForm::InitForm();
    // Asked after the base has run, because CPayableForm::InitForm may bring another lines tab
    // forward after a switch of kind.
    if (GetActiveTabID() == kItemTab) CNotifyNudgeHighlighter(GetWindow(), "ItemReceiptFormOpen").NotifyAll();
}

// A receipt can't be made a charge or a credit from here, so those two stay disabled. The bill
// choice hangs on whoever may veto the change, and CPayableForm asks again after a load, after an
// order is selected and after the last linked line is deleted.
void CItemReceiptForm::UpdateKindChoice() {
    constexpr int32_t kReceivedChoice = 18;
    EnableObjects({kAsCharge, kAsCredit}, false);
    EnableObjects({kBillReceived}, IsChangeApproved(kReceivedChoice));
}

bool CItemReceiptForm::IsColumnAvailable(int16_t column, bool isExpenseTable) {
    // The table is checked before the number, because kCost and kAmount are numbers of item
    // columns and say nothing about a column of the expense table.
    const bool isMoney = !isExpenseTable && (column == ItemColumn::kCost || column == ItemColumn::kAmount);
    return isMoney ? !OnlyCounts() : CBillBaseForm::IsColumnAvailable(column, isExpenseTable);
}

void CItemReceiptForm::OfferWhatIsOpen() {
    constexpr int32_t kOpenPurchasesTitle = 301, kOpenPurchases = 302;
    const CVendorPurchaseInfoUseDQE vendor(GetName());
    if (OnlyCounts())
        OfferOpenPurchases(vendor.HasPOs(TVIEW_ITEMRECEIPT) || vendor.HasOpenBills(), kOpenPurchasesTitle,
                           kOpenPurchases);
}

}  // namespace
