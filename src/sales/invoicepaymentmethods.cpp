// How a customer can pay the online copy of an invoice: the panel below the lines, and the window in which
// the user ticks the ways.

#include "host/books/commonkit/colours.h"
#include "host/books/hostservices/permissions.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/framework/module.h"
#include "src/sales/invoice.h"
#include "src/sales/invoiceobjects.h"
#include "src/sales/onlinepaymentoptions.h"

using namespace InvoiceObjects;

namespace {

// Both methods that refresh the panel hide this whole list first. An object named in kRows has to
// be here too, or it would stay visible after a change of option.
constexpr int16_t kPanel[] = {kMethodsTitle, kBothMethods, kOneMethod,     kMethodsOn,
                              kMethodsOff,   kChangeBoth,  kTurnMethodsOn, kChangeOne};

// Those objects of the panel that show for an option; all others are hidden.
struct PanelRow {
    int32_t option;
    const char *title, *method;
    int16_t methodObject;  // that shows it, 0 none
    int16_t mark, link;
};
constexpr char kCanPay[] = "Your customer can pay online using:",
               kCannotPay[] = "Your customer can't pay this invoice online";
// One row for each option. For kMethodCard, "Credit Card" is written into kOneMethod, and
// kMethodsOn and kChangeOne show beside the title. kMethodsNone has no method object, so its 0 is
// skipped. An option without a row leaves the panel hidden.
constexpr PanelRow kRows[] = {
    {kMethodsNone, kCannotPay, "", 0, kMethodsOff, kTurnMethodsOn},
    {kMethodBank, kCanPay, "Bank Transfer", kOneMethod, kMethodsOn, kChangeOne},
    {kMethodCard, kCanPay, "Credit Card", kOneMethod, kMethodsOn, kChangeOne},
    {kMethodsBoth, kCanPay, "Credit Card/Bank Transfer", kBothMethods, kMethodsOn, kChangeBoth},
};

}  // namespace

// --- The panel ---

void CInvoiceUI::ShowPaymentMethods(int32_t option) {
    FormWinTag* window = GetHFormWin();
    // Hiding comes before the test of the customer, so the early return below leaves an empty
    // panel and not that of the previous customer.
    for (int16_t object : kPanel) FormWinHideObj(window, object);
    CName customer = Invoice().GetName();
    if (!CEInvoiceManager::IsEInvoicingAccessible(&customer)) return;
    // Kept for PrepareSave, which writes it into the invoice, and for the options window of a new
    // invoice. It stays as it was if the customer has no access to e-invoicing.
    m_paymentMethods = option;
    for (const PanelRow& row : kRows) {
        if (row.option != option) continue;
        FormWinSetObjTitle(window, kMethodsTitle, row.title);
        if (row.methodObject) FormWinSetObjTitle(window, row.methodObject, row.method);
        for (int16_t object : {kMethodsTitle, row.methodObject, row.mark, row.link}) {
            if (object) FormWinShowObj(window, object);
        }
    }
}

void CInvoiceUI::RefreshPaymentMethodsFromCustomer() {
    const CName customer = Invoice().GetName();
    // Without a customer there is nothing to look up: the panel goes, and m_paymentMethods is left
    // alone.
    if (customer.IsNotValid()) {
        for (int16_t object : kPanel) FormWinHideObj(GetHFormWin(), object);
        return;
    }
    // What the customer is allowed counts only with a single payment account; without one the
    // panel shows kMethodsNone.
    ShowPaymentMethods(CEInvoiceManager::IsSinglePaymentAccount() ? customer.GetOnlinePaymentMethods()
                                                                  : kMethodsNone);
}

void CInvoiceUI::ApplyPaymentMethods(int32_t option) {
    // Invoice() is used below, so a transaction must exist, and a form that can't be edited must
    // not change its invoice.
    if (!FormWinIsEditable(GetHFormWin()) || !GetTransaction()) return;
    Invoice().SetPaymentMethodsOption(option);
    ShowPaymentMethods(option);
}

// --- The window "Change Invoice Options" ---

namespace {

constexpr int16_t kOptionsLayout = 24483;
// The first two are the check boxes. The badge moves along with the bank box, and the last two are
// the notes on when the money arrives.
constexpr int16_t kCard = 24469, kBank = 24470, kBankBadge = 24474, kCardFunds = 29050, kBankFunds = 29051;

struct InvoiceOptionsData {
    // The check fields of the window are bound to the addresses of these two bytes, so the object
    // must live as long as the window.
    uint8_t card = 0, bank = 0;
};

// Payments arrive the next working days; the maker can stop saying so from outside.
bool TellsWhenFundsClear() {
    // Starts as "1", so the answer is yes unless GetValue puts something else there.
    Util::TString value("1");
    FileSystem::SORVEL::GetValue("NextDayFunding", value);
    return value == "1";
}

// To be called once for each window: the move is relative, and a second call would shift the bank
// row by another 20.
void ShowWhenFundsClear(FormWinTag* window) {
    constexpr int32_t kRowBelow = 20;
    const GlueColorTag grey = GlueColorRefToColor(0x808080);
    for (int16_t note : {kCardFunds, kBankFunds}) {
        FormObjSetColor(FormWinGetObjHandle(window, note), &grey, 1, nullptr, 0);
        FormWinShowObj(window, note);
    }
    // Makes room for the note under the card row. Top and bottom move alike, so the height stays:
    // a box from 100 to 115 ends up from 120 to 135.
    for (int16_t object : {kBank, kBankBadge}) {
        FormObjTag* moved = FormWinGetObjHandle(window, object);
        RECT place = moved->rect;
        place.top += kRowBelow;
        place.bottom += kRowBelow;
        FormObjPosition(moved, place);
    }
}

// The boxes show these bytes, so after a change from code both have to be refreshed.
void SetBoth(FormWinTag* window, InvoiceOptionsData& chosen, uint8_t ticked) {
    chosen.card = chosen.bank = ticked;
    FormWinRefreshObj(window, kCard);
    FormWinRefreshObj(window, kBank);
}

// A company that can't be paid online yet is led to where it sets that up.
void OfferSetUp(bool isSubscribed) {
    constexpr int16_t kQuestions = 4900, kTitle = 352, kSignUp = 353;
    // A subscribed company is shown the state of its account; any other is asked whether it wants
    // to sign up, and the page opens only if it agrees.
    if (isSubscribed) {
        CEInvoiceManager::CheckandShowPAUStatus();
    } else if (MessageContextContainer(__FILE__, __LINE__, __func__)
                   .YesNoMsgO(GetKXWinInstance(), kQuestions, kTitle, kSignUp, false, false)) {
        ExecuteCommand("kxw:Launch_SPAWindow?hollimprioritycode=InvoiceEdit");
    }
}

void RecordCardClick(const InvoiceOptionsData& chosen) {
    constexpr int32_t kUsageOfFunding = 241;
    Util::TString id, text;
    CEInvoiceManager::GetAuthenticationID(id);
    text.Format("Feature=NextDayFunding Auth_id=%s CardStatusCurrent=%d", id.c_str(), chosen.card);
    RecordUsageText(kUsageOfFunding, text.c_str());
}

void ClickOption(FormWinTag* window, InvoiceOptionsData& chosen, int16_t objId) {
    const bool isSubscribed = CEInvoiceManager::IsSubscribedToPayments();
    // Cancel clears both ticks and then leaves at the next line, as it is neither of the boxes.
    if (objId == kObjCancel) SetBoth(window, chosen, 0);
    if (objId != kCard && objId != kBank) return;
    // Recorded before the ticks can be cleared below, and just for the card box, while the notes
    // on funds are in use.
    if (objId == kCard && isSubscribed && TellsWhenFundsClear()) RecordCardClick(chosen);
    if (isSubscribed && CEInvoiceManager::IsSinglePaymentAccount()) return;  // the tick stands
    // The company can't take payments yet, so the tick just made is taken back before the set-up
    // is offered.
    SetBoth(window, chosen, 0);
    OfferSetUp(isSubscribed);
    // Asked anew, because the set-up may have changed the answer. If there is an account now, both
    // ways are ticked, whichever box was clicked.
    if (CEInvoiceManager::IsSinglePaymentAccount()) SetBoth(window, chosen, 1);
}

int64_t EditOnlinePayOptionProc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t objId, int64_t,
                                int64_t) {
    // This is the address of the caller's InvoiceOptionsData, given to FormWinCreate along with
    // this procedure.
    auto& chosen = *static_cast<InvoiceOptionsData*>(FormWinGetRefCon(window));
    if (event == kFormCreate && TellsWhenFundsClear()) ShowWhenFundsClear(window);
    if (event == kFormObjClick) ClickOption(window, chosen, objId);
    return 0;
}

}  // namespace

void CInvoiceUI::ShowInvoiceOptionsPopup() {
    if (!GetTransaction()) return;
    // A new invoice has no stored option that counts, so it keeps the one from the panel. Any
    // other state takes it from the invoice.
    if (Invoice().GetEditState() != kEditNew) m_paymentMethods = Invoice().GetPaymentMethodsOption();
    if (!CEInvoiceManager::IsSinglePaymentAccount()) m_paymentMethods = kMethodsNone;
    InvoiceOptionsData chosen;
    // The bits are tested for positive values only: -1, for one, has every bit set and would tick
    // both boxes.
    if (m_paymentMethods > 0) {
        chosen.card = (m_paymentMethods & kMethodCard) != 0;
        chosen.bank = (m_paymentMethods & kMethodBank) != 0;
    }
    // If the invoice may not be changed, the window does not open.
    if (FAILED(Invoice().CanPerform(kActionChange, true))) return;

    // Preset to Cancel, so a window that closes without giving an answer changes nothing.
    int16_t answer = kObjCancel;
    // Every check field but the card one is bound to the bank byte, so a third box in the layout
    // would need a case of its own here.
    auto bind = [&chosen](const FormObjTag& object) {
        return FieldEntry(kFieldCheck, object.id == kCard ? &chosen.card : &chosen.bank);
    };
    // The window works on chosen and answer, which live on this stack, and both are read right
    // after the call.
    FormWinCreate(GetTabrixInstance(), kOptionsLayout, &EditOnlinePayOptionProc, &chosen, nullptr, &chosen, 1,
                  &answer, FieldsOfLayout(GetTabrixInstance(), kOptionsLayout, bind));
    // The account is tested again, as the set-up could be reached from within the window.
    if (answer != kObjOk || !CEInvoiceManager::IsSinglePaymentAccount()) return;
    // The reverse of the split above: both ticks give kMethodCard | kMethodBank, none gives 0.
    m_paymentMethods = (chosen.card ? kMethodCard : 0) | (chosen.bank ? kMethodBank : 0);
    ApplyPaymentMethods(m_paymentMethods);
}
