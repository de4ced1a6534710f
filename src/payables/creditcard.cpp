// The forms of a card charge and a card credit. They share a layout, and the user turns one into the other
// with its two radio buttons.

#include "host/documents/postingmodel/creditcard.h"

#include "host/books/settingsstore/prefs.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/payables/creditcardstack.h"
#include "src/payables/payableform.h"
#include "src/paybills/xselldiscoverybox.h"

using namespace PayableObjects;

namespace {

class CCreditCardForm : public CPayableForm {
  public:
    CCreditCardForm(CTransactionForm* stack, CPurchaseTransaction* purchase) : CPayableForm(stack, purchase) {
        SetOLBHelper(new CPurchaseTransactionEditFormOLB_NULL(this));
    }

    int64_t OnGetOffsets(SubFormTag* subForm) override { return BindLayout(subForm, kChargeTab); }
    int64_t OnInitSubForm(FormMgrTag* manager) override;
    void DisplayBitmaps() override { ShowObjects({kClearedStamp}, IsReconciled()); }
    int32_t GetHapID(Util::TString& topic) override { return topic = "HAP_CCARD_CHARGE_ENTER", 1; }
    int32_t GetWindowTitleResIndex() override { return kEnterCardCharges; }

    HRESULT ValidateName(const CName& payee) const override;
    void OnNameChanged() override;
    void OnDataChanged(int16_t objId) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;

    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    void OnEnhanceBkgnd(int16_t objId, GDrawDeviceType* device, RECT* place) override;
    bool OnGetLinkInfo(int16_t objId, int64_t link) override;

  protected:
    TViewType KindChosenBy(int16_t objId) const override {
        return objId == kAsCredit ? TVIEW_AP_CCREFUND : objId == kAsCharge ? TVIEW_CCARD : TVIEW_ANY;
    }
    virtual void SetFormTitle() = 0;

    static constexpr int16_t kHeadings = 14543;

  private:
    static constexpr int32_t kEnterCardCharges = 14;
    static constexpr int16_t kOfferBox = 563, kOfferLink = 564, kOfferText = 565;
    static constexpr LineWarnings kForeignLine{.withPayee = 2066, .withoutPayee = 2067};

    const XSellDiscoveryBox m_offer{"EnterCreditCardCharges"};
};

// One that is linked to a purchase order stays a charge.
class CCreditCardChargeForm : public CCreditCardForm {
  public:
    using CCreditCardForm::CCreditCardForm;

  private:
    static constexpr int16_t kHeadingText = 1, kChangeOfKind = 3;

    void SetFormTitle() override { SetObjectTitle(kHeading, HostText(kHeadings, kHeadingText).c_str()); }
    void UpdateKindChoice() override {
        EnableObjects({kAsCharge, kAsCredit}, !CanReceiveAgainstPOs() && IsChangeApproved(kChangeOfKind));
    }
};

// Its items go back to the vendor, as those of a vendor credit do: the base sees to that by its view.
class CAPCreditCardRefundForm : public CCreditCardForm {
  public:
    using CCreditCardForm::CCreditCardForm;

  private:
    static constexpr int16_t kHeadingText = 2, kChangeOfKind = 6;

    void SetFormTitle() override { SetObjectTitle(kHeading, HostText(kHeadings, kHeadingText).c_str()); }
    void UpdateKindChoice() override {
        EnableObjects({kAsCharge, kAsCredit}, IsChangeApproved(kChangeOfKind));
    }
};

const PurchaseTab kCharge(kChargeTab, TVIEW_CCARD, &MakeTabForm<CCreditCardChargeForm, CCreditCard>);
const PurchaseTab kRefund(kCardCreditTab, TVIEW_AP_CCREFUND,
                          &MakeTabForm<CAPCreditCardRefundForm, CAPCreditCardRefund>);

// What is owed on the card reads as a positive balance.
int64_t CCreditCardForm::OnInitSubForm(FormMgrTag* manager) {
    if (const int64_t failed = CPayableForm::OnInitSubForm(manager)) return failed;
    FormWinSetObjFormat(GetHFormWin(), kBalance, kFormatSignReversed);
    SetFormTitle();
    if (m_offer.HasMessageToDisplay())
        m_offer.RenderDiscoveryBoxMessaging(GetHFormWin(), kOfferText, kOfferBox, kOfferLink);
    return 0;
}

// --- Card and payee ---

HRESULT CCreditCardForm::ValidateName(const CName& payee) const {
    const HRESULT result = CPayableForm::ValidateName(payee);
    return result == kErrPayeeCurrency ? kErrCardPayeeCurrency : result;
}

void CCreditCardForm::OnNameChanged() {
    if (IsSettingPayee()) CPayableForm::OnNameChanged();
    WarnOfLineCurrencies(kForeignLine);
    UpdateKindChoice();
}

// Without a payee it is in the card's currency.
void CCreditCardForm::OnDataChanged(int16_t objId) {
    if (objId == kDate && GetName().IsNotValid()) UpdateExchangeRate(GetCurrency());
    CPayableForm::OnDataChanged(objId);
    if (objId == kPayee) static_cast<CCreditCardStack&>(Stack()).TellOfVendorsCredit();
    if (objId == kAccount) static_cast<CCreditCardStack&>(Stack()).AdviseOnlineBank();
}

void CCreditCardForm::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    CPayableForm::OnTableDataChanged(table, row, column);
    if (column == ExpenseColumn::kAccount) WarnOfLineCurrency(LineOf(table, row), kForeignLine);
}

// --- Help, and the maker's offer ---

FormClickReturnType CCreditCardForm::OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) {
    constexpr int16_t kHowToPay = 570;
    if (objId != kHowToPay) return CPayableForm::OnObjClick(objId, d1, d2, button);
    CArguments arguments;
    arguments.PutString("action", "show");
    arguments.PutString("hapid", "HAP_PMT_CCARD_PAYMENT");
    ExecuteCommand(CCommandAndArgs("kxw:kxhelp", arguments));
    return kClickHandled;
}

void CCreditCardForm::OnEnhanceBkgnd(int16_t objId, GDrawDeviceType* device, RECT* place) {
    if (objId == kOfferBox) m_offer.OnEnhanceBkgnd(device, place);
    CPayableForm::OnEnhanceBkgnd(objId, device, place);
}

bool CCreditCardForm::OnGetLinkInfo(int16_t objId, int64_t link) {
    return objId == kOfferLink && m_offer.HasMessageToDisplay() &&
           m_offer.OnGetLinkInfo(reinterpret_cast<LinkMsgTag*>(link));
}

}  // namespace
