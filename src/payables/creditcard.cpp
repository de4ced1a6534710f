/*
 * Implements what card charges and card credits share, and registers the charge form for its tab.
 * Handlers mostly pass an event to CPayableForm and add the card's own part. A new payee leads to
 * currency warnings, to an update of the choice between charge and credit, and to the stack's
 * message about a vendor's credit. The offer held in m_offer is rendered when the form is set up,
 * and its painting and link are served from here.
 */
#include "src/payables/creditcard.h"

#include "host/books/catalogmodel/name.h"
#include "host/documents/postingmodel/creditcard.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/payables/creditcardstack.h"

using namespace PayableObjects;

namespace {

constexpr int16_t kOfferBox = 563, kOfferLink = 564, kOfferText = 565;
constexpr CPayableForm::LineWarnings kForeignLine{.withPayee = 2066, .withoutPayee = 2067};

// One that is linked to a purchase order stays a charge.
class CCreditCardChargeForm : public CCreditCardForm {
  public:
    using CCreditCardForm::CCreditCardForm;

  private:
    int16_t GetHeading() const override { return 1; }
    void UpdateKindChoice() override {
        constexpr int32_t kChangeOfKind = 3;
        // Both buttons are switched together. If the charge can receive against purchase orders,
        // they are disabled and IsChangeApproved is not even asked.
        EnableObjects({kAsCharge, kAsCredit}, !CanReceiveAgainstPOs() && IsChangeApproved(kChangeOfKind));
    }
};

const PurchaseTab kTab(kChargeTab, TVIEW_CCARD, &MakeTabForm<CCreditCardChargeForm, CCreditCard>);

}  // namespace

CCreditCardForm::CCreditCardForm(CTransactionForm* stack, CPurchaseTransaction* purchase)
    : CPayableForm(stack, purchase) {
    SetOLBHelper(new CPurchaseTransactionEditFormOLB_NULL(this));
}

int64_t CCreditCardForm::OnGetOffsets(SubFormTag* subForm) {
    return BindLayout(subForm, kChargeTab);
}

int32_t CCreditCardForm::GetWindowTitleResIndex() {
    constexpr int32_t kEnterCardCharges = 14;
    return kEnterCardCharges;
}

void CCreditCardForm::SetFormTitle() {
    constexpr int16_t kHeadings = 14543;
    SetObjectTitle(kHeading, HostText(kHeadings, GetHeading()).c_str());
}

void CCreditCardForm::DisplayBitmaps() {
    ShowObjects({kClearedStamp}, IsReconciled());
}

TViewType CCreditCardForm::KindChosenBy(int16_t objId) const {
    // TVIEW_ANY is the answer for an object that is neither of the two kind buttons.
    return objId == kAsCredit ? TVIEW_AP_CCREFUND : objId == kAsCharge ? TVIEW_CCARD : TVIEW_ANY;
}

// What is owed on the card reads as a positive balance.
int64_t CCreditCardForm::OnInitSubForm(FormMgrTag* manager) {
    // A nonzero result is a failure of the base class; it is passed on, and the balance format,
    // title and offer are left alone.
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
    // Only the currency error is exchanged for the card's own; other results pass through
    // unchanged.
    return result == kErrPayeeCurrency ? kErrCardPayeeCurrency : result;
}

void CCreditCardForm::OnNameChanged() {
    if (IsSettingPayee()) CPayableForm::OnNameChanged();
    // A new payee can bring another currency, so the lines are checked again, even when the base
    // class's part was skipped.
    WarnOfLineCurrencies(kForeignLine);
    UpdateKindChoice();
}

void CCreditCardForm::OnDataChanged(int16_t objId) {
    CPayableForm::OnDataChanged(objId);
    // The message reads the payee from the transaction, not from the field, so the base class
    // handles the change first. The cast needs the form to sit in a CCreditCardStack.
    if (objId == kPayee) static_cast<CCreditCardStack&>(Stack()).TellOfVendorsCredit();
}

void CCreditCardForm::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    CPayableForm::OnTableDataChanged(table, row, column);
    // Only the line whose account was changed is checked here; OnNameChanged looks at them all.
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
    // The click is used up here, so the base class doesn't get it.
    return kClickHandled;
}

void CCreditCardForm::OnEnhanceBkgnd(int16_t objId, GDrawDeviceType* device, RECT* place) {
    if (objId == kOfferBox) m_offer.OnEnhanceBkgnd(device, place);
    CPayableForm::OnEnhanceBkgnd(objId, device, place);
}

bool CCreditCardForm::OnGetLinkInfo(int16_t objId, int64_t link) {
    // The integer carries a pointer to a LinkMsgTag. It is turned back only for the offer's own
    // link, and only while there is a message.
    return objId == kOfferLink && m_offer.HasMessageToDisplay() &&
           m_offer.OnGetLinkInfo(reinterpret_cast<LinkMsgTag*>(link));
}
