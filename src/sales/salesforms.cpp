// What all windows of sales have around them: their opening, the usual commands and menus, and the strip.

#include "src/sales/salesforms.h"

#include "host/books/settingsstore/prefs.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "host/services/carddesk/onlinepayment.h"
#include "src/framework/approvals.h"
#include "src/framework/module.h"
#include "src/framework/recordingneeded.h"
#include "src/sales/prepaymentlog.h"
#include "src/styleforms/stylecommands.h"

// --- Commands and menus ---

bool CSalesTxnUI::LoadNavBar(CKXNavBar* bar, int16_t resource) {
    // A negative result means that the bar could not be loaded. The attachment button is brought
    // up to date in either case.
    const int32_t result = bar->LoadFromResource(GetTabrixInstance(), resource);
    UpdateAttachmentButton();
    return result >= 0;
}

// The items passed in are enabled only in a context menu. Saving as PDF depends on something else:
// it is enabled for the File menu, and also when the state names no menu.
void CSalesTxnUI::EnableMenuItems(SetMenuStateTag* state, std::initializer_list<int32_t> ofContextMenu) {
    constexpr int32_t kSaveAsPdf = 1805;
    if (state->info && state->info->isContextMenu) {
        for (int32_t item : ofContextMenu) GlueEnableMenuItem(state->menu, item);
    }
    if (!state->menu || state->menuOffset == MenuGetFileOffset()) GlueEnableMenuItem(nullptr, kSaveAsPdf);
}

// Not yet recorded, it can't be paid.
HRESULT CSalesTxnUI::OnSaveBeforeReceivePayment() {
    const PrepaymentCheckpoint checkpoint("CSalesTxnUI::OnSaveBeforeReceivePayment");
    // What is being typed has to be accepted first. It may be the only change, and the test for
    // unsaved changes below would miss it.
    if (!FormMgrValidateCurObj(GetFormMgr())) return kErrFailure;
    if (!GetTransaction()) {
        KX_LOG(4, 5)("PRPAY_ERROR::Sales Order does not exist in %s", __func__);
        return kErrFailure;
    }
    // Recorded and unchanged, the sale needs no saving. A record number of 0 means it was never
    // recorded, so it goes on even if nothing was changed.
    if (!OnIsFormDirty() && Sale().GetRecNum() != 0) return kOk;
    const RecordingNeeded needed(*this);
    bool isAsked = false;
    // Only a new sale brings up the question, and any answer but yes ends here with a failure.
    // Changes to a recorded sale are saved without asking.
    if (Sale().GetEditState() == kEditNew && ShowOkToRecordMessage(&isAsked) != kAnswerYes)
        return kErrFailure;
    FormQueryCloseActionType answer = kNotAsked;
    return SaveChangesAndContinueEdit(false, &answer, true, false, true);
}

// --- The strip of commands ---

namespace {

// "MASEnabled=1;ScanChecksEnabled=1;"
std::string MerchantServicesText() {
    const bool hasCards = CreditCardPayment::UserHasMAS(),
               scansChecks = CreditCardPayment::UserHasCheckScanService(),
               keysChecks = CreditCardPayment::UserHasKeyEnterCheckService();
    // All three services together are told as one word of their own. Otherwise the parts are
    // joined: cards and keyed checks give "MASEnabled=1;EnterChecksEnabled=1", and no service at
    // all gives "NoServiceEnabled=1", never an empty text.
    if (hasCards && scansChecks && keysChecks) return "AllEnabled=1";
    std::string text;
    if (hasCards) text += "MASEnabled=1;";
    if (scansChecks) text += "ScanChecksEnabled=1;";
    if (keysChecks) text += "EnterChecksEnabled=1";
    return text.empty() ? "NoServiceEnabled=1" : text;
}

}  // namespace

// While a company signs up it has no service yet.
std::string CSalesTxnUI::PaymentsStatusText() {
    constexpr const char* kSigningUp[] = {"BoardedNuvekUser=1", "ActivatedNuvekUser=1",
                                          "CompleteNuvekUser=1"};
    int16_t kind = 0, status = 0;
    PaymentServicesCDS::QueryNuvekStatus(&kind, &status);
    if (status == 0) return MerchantServicesText();
    // Status 1 to 3 picks from the list, so 2 gives "ActivatedNuvekUser=1". Any other status
    // except 0, which was dealt with above, gives an empty text.
    return status >= 1 && status <= 3 ? kSigningUp[status - 1] : "";
}

// The buffer behind text must hold kStripContextSize characters. The window's own part comes
// first, then a semicolon and the part of the base class.
void CSalesTxnUI::PutStripContext(char* text, const Util::TString& own) {
    char ofBase[kStripContextSize] = "";
    // Named with its class on purpose: the sales order's version of this method calls
    // PutStripContext, so reaching that one from here would go round in circles.
    CStyleUI::Getpreferenceforforms(ofBase);
    Util::CopyText(text, kStripContextSize, (own + ";" + ofBase).c_str());
}

void CSalesTxnUI::ShowStrip() {
    char context[kStripContextSize];
    Getpreferenceforforms(context);
    FreeLibrary(FOShowWPFWithData(GetFormObjHandle(GetRibbonWPFContainerID()), "ManagedExtensions.dll",
                                  "LaunchKXFormNavBarFormControl", context));
}

void CSalesTxnUI::TellMerchantServices() {
    const std::string services = MerchantServicesText();
    // SendMessage returns only after the window has dealt with the message, so the pointer into
    // the local string stays valid. A posted message would find it gone.
    SendMessageA(FOWPFGetContainerWindow(GetFormObjHandle(GetRibbonWPFContainerID())), kWmStripServices,
                 WPARAM(GetView()), reinterpret_cast<LPARAM>(services.c_str()));
}

bool CSalesTxnUI::MayBeSent() {
    return ApproveUITransChanged(kInvoiceOnlinePayment, this).ApproveAll().Succeeded();
}

Util::TString CSalesTxnUI::GetStateForStrip() {
    const CSalesTransaction& sale = Sale();
    Util::TString state;
    // The tax flag of the sale counts only where it can be used at all; if not, 0 is told even
    // when the flag is set.
    state.Format("email=%d;print=%d;pending=%d;AmntInclTax=%d;tobeEmailed=%d;", GetToBeSent(),
                 sale.GetToPrintFlag(), sale.GetPending(),
                 CanUseAmountsIncludeTax() && sale.GetAmountsIncludeTax(), MayBeSent());
    return state;
}

bool CSalesTxnUI::IsShippingSetUp() {
    Util::TString account;
    // A preference that can't be read counts like an empty one: shipping is not set up.
    return DBPreferences::GetCompanyDBPreference("ShippingOnboardedRealmId", account).Succeeded() &&
           !account.IsEmpty();
}
void CSalesTxnUI::UpdateShippingButtons() {
    ShowOrHideShippingButtons(IsShippingSetUp());
}
