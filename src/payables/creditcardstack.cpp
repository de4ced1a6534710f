/*
 * Runs the window of card charges, card credits and bills paid by card. Its initialiser registers
 * opening commands for the first two. When a record is read or the window restarts, the ribbon is
 * told which functions suit the view. When the payee changes, the card form calls
 * TellOfVendorsCredit, which may show a one-time message about what the vendor owes.
 */
#include "src/payables/creditcardstack.h"

#include <cstring>

#include "host/books/commonkit/moneytext.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/filledtext.h"
#include "src/edit/editfromcommand.h"
#include "src/framework/chaincommands.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/framework/notifications.h"
#include "src/payables/billpmtcheck.h"
#include "src/payables/payableobjects.h"
#include "src/paybills/tilvoutil.h"

using namespace PayableObjects;

namespace {

const FormsInitialiser kInitialiser(FormsInitialiser::kCreditCardStack, &CCreditCardStack::InitializeModule);

}  // namespace

HRESULT CCreditCardStack::InitializeModule() {
    // The second command is added only if the first was, and a failure of either fails the whole
    // module.
    const bool areAdded = AddOpeningCommand<TVIEW_CCARD, kMenuCardCharges>("ccard") &&
                          AddOpeningCommand<TVIEW_AP_CCREFUND, 0>("ccard_credit");
    return areAdded ? kOk : kErrFailure;
}

CCreditCardStack::CCreditCardStack(TEditTag* edit, uint32_t recNum, TViewType view)
    : CPurchaseStack({.layout = 920, .strip = 728, .bar = 8, .contextMenu = 146}, edit, recNum, view) {}

HWND CCreditCardStack::Create(TEditTag* edit, uint32_t recNum, TViewType view) {
    return Open(std::make_unique<CCreditCardStack>(edit, recNum, view));
}

bool CCreditCardStack::OnGetData() {
    const bool isRead = CPurchaseStack::OnGetData();
    // A bill payment can't be copied, memorized, tied to a purchase order or started anew from
    // here: for TVIEW_BILLCCARD these four settings are 0, for charges and credits 1.
    const bool isPurchase = GetView() != TVIEW_BILLCCARD;
    // The transaction is looked at only if the partner's feature is enabled.
    const bool isPaidByPartner =
        CTilvoUtil::IsFeatureEnabled() && CTilvoUtil::IsBillPaidByTilvo(GetTransaction());
    Util::TString state;
    state.Format("createcopy=%d;Memorize=%d;selectPO=%d;New=%d;paymentStatus=%d;", isPurchase, isPurchase,
                 isPurchase, isPurchase, isPaidByPartner);
    TellRibbon(state.c_str());
    TellRibbon("showFormatTab=0;showEmail=0");
    return isRead;
}

FormSaveReturnType CCreditCardStack::OnSave(int16_t button) {
    const FormSaveReturnType result = CPurchaseStack::OnSave(button);
    CNotifyNudgeHighlighter(nullptr, "CreditCardChargeSaved").NotifyAll();
    return result;
}

void CCreditCardStack::OnRestarted() {
    // History is for stored bill payments; charges, credits and unsaved payments get history=0.
    TellRibbon("history=%d",
               GetActiveTab() == kBillCardTab && GetTransaction()->GetEditState() == kEditStored);
    CPurchaseStack::OnRestarted();
}

TViewBitset CCreditCardStack::GetSteppedViews() const {
    TViewBitset views;
    for (TViewType view : {TVIEW_CCARD, TVIEW_AP_CCREFUND, TVIEW_BILLCCARD}) views.Add(view);
    return views;
}

// A vendor with a credit owes the company something, which is a debit on payables.
void CCreditCardStack::TellOfVendorsCredit() {
    // By sales tax: without inventory, with it, and with enhanced receiving.
    constexpr int32_t kMessages[][2] = {{2063, 2064}, {2065, 2066}, {2580, 2582}};
    const CName& payee = GetTransaction()->GetName();
    // A nonzero record number means that the purchase is already stored, so only a new one goes
    // on. It also needs a valid payee that is a vendor with a balance above zero.
    if (GetTransaction()->GetRecNum() || payee.IsNotValid() ||
        payee.GetType() != KxEnumerations::kNameVendor || !IsGTZero(payee.GetEndingBal())) {
        return;
    }
    const PrefsTag* prefs = PrefGetPrefHandle();
    // Without inventory the row is 0, whatever the receiving preference says; with inventory it is
    // 1, or 2 if receiving is enhanced.
    const int stock = !StockPrefs().GetInventory() ? 0 : StockPrefs().GetEnhancedInventoryReceiving() ? 2 : 1;
    // The sales-tax preference serves as the column, so it has to be 0 or 1. Enhanced receiving
    // with sales tax gives kMessages[2][1], which is 2582.
    const int32_t message = kMessages[stock][prefs->GetSalesTaxEnabled()];
    const Util::TString text =
        FilledText(kTextsOneTimeMessages, message, payee.GetName(), Money2Str(payee.GetEndingBal()));
    // The same number picks the text and identifies the one-time message.
    OneTimeMessage(nullptr, message, nullptr, text, nullptr);
}

void CCreditCardStack::OnSetCommandContext(KXCommandMap* commands) {
    AddStackCommands(commands, "ccard_");
    commands->Add(new CTransactionFormOpenCurAccntReg("kxw:reconcile"));
    commands->Add(new CTransactionFormPaymentStatusCommand);
    commands->Add(new FormCustomizationKXCommand(GetTabrixInstance(), "FormCustomizationKXCommand"));
    CBillPmtCheckForm::AddTemplateCommands(commands);
    CPurchaseStack::OnSetCommandContext(commands);
}

void CCreditCardStack::Getpreferenceforforms(char* text) {
    std::strcpy(text,
                (Util::TString("CREDITCARDCHARGE;") + DescribeLineButtons() + "ShowBETButton=1").c_str());
}
