// Whether an invoice can be paid through the payment network, and how: the choice in the window, the rule
// about currencies, and what is offered to companies that take no payments online yet.

#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/screen/commandshell/arguments.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/services/addonfunctions/onlinebilling.h"
#include "host/services/addonfunctions/outgoingmessage.h"
#include "src/framework/module.h"
#include "src/sales/invoice.h"
#include "src/sales/invoiceobjects.h"
#include "src/sales/onlinepaymentoptions.h"

using namespace InvoiceObjects;

namespace {

// Entries of the drop-down by their ids; off is none of its own in the invoice.
constexpr int32_t kEntryOff = 2;
// Ties an entry of the drop-down to the option kept on the invoice and to its text. The two
// numbers agree for the bank and card entries, but off is entry 2 in the list and kPayOnlineOff on
// the invoice.
struct Choice {
    int32_t entry, option;
    const char* text;
};
constexpr Choice kChoices[] = {{kEntryOff, kPayOnlineOff, "Off"},
                               {kPayByBank, kPayByBank, "On (bank account)"},
                               {kPayByBankOrCard, kPayByBankOrCard, "On (bank or credit card)"}};

// The list is filled from the same texts, so a pick is found by comparing them. A text that
// matches none counts as off.
int32_t OptionOf(const Util::TString& text) {
    for (const Choice& choice : kChoices) {
        if (text == choice.text) return choice.option;
    }
    return kPayOnlineOff;
}

// What the user picks in the window goes to the invoice at once.
class StavnetChoicesComboVisitor : public ComboBoxVisitor {
  public:
    explicit StavnetChoicesComboVisitor(CInvoiceUI* form) : m_form(form) {}

    void OnSelListElementChosen(ComboBox* combo) override {
        m_chosen = combo->GetCurrentSelectionText();
        // The earlier text and the modified date are read first, because ApplyStavnetOption below
        // changes the invoice and sets the selection anew.
        const std::string before = combo->GetPreviousSelectionText().c_str();
        const std::string modified = ModifiedDateOf(m_form->Invoice());
        // AgreedOption has the last word on what is applied. The usage text records the entry
        // picked, which may differ from it.
        const int32_t option = AgreedOption(OptionOf(m_chosen));
        m_form->ApplyStavnetOption(option, option != kPayOnlineOff);
        constexpr int32_t kUsageOfChoice = 188;
        std::string text = std::string(" NewStavnetDropDownOptionChosen = ") + m_chosen.c_str() +
                           " OldStavnetDropDownOptionChosen = " + before;
        if (!modified.empty()) text += " InvoiceModifiedDate = " + modified;
        RecordUsageText(kUsageOfChoice, text);
    }

  private:
    Util::TString m_chosen;
    CInvoiceUI* m_form;
};

}  // namespace

// --- The drop-down ---

ComboBox* CInvoiceUI::GetStavnetPaymentChoicesComboBox() {
    // Built at first use and kept from then on. Whether cards are withheld is therefore asked once
    // for each form, and a later change doesn't alter the list.
    if (m_onlineChoices) return m_onlineChoices.get();
    m_onlineChoices = std::make_unique<ComboBox>(0);
    for (const Choice& choice : kChoices) {
        if (choice.option != kPayByBankOrCard || !IsCardWithheld())
            m_onlineChoices->AddItem(choice.entry, choice.text);
    }
    m_onlineChoiceVisitor = std::make_unique<StavnetChoicesComboVisitor>(this);
    // The list gets a bare pointer to the visitor, so the form keeps both as members. The visitor
    // has to exist for as long as the list can call it.
    m_onlineChoices->SetVisitor(m_onlineChoiceVisitor.get(), "OnSelListElementChosen");
    return m_onlineChoices.get();
}

const Util::TString& CInvoiceUI::GetStavnetChoicesCombo() {
    // The reference returned is to a member that the next call overwrites, so a caller that needs
    // the text for longer must copy it.
    return m_onlineChoice = GetStavnetPaymentChoicesComboBox()->GetCurrentSelectionText();
}
HRESULT CInvoiceUI::ValidateStavnetChoicesCombo(const Util::TString& text) {
    // Refuses an empty text and nothing else; whether the text is in the list comes out in
    // SetStavnetChoicesCombo.
    return text.IsEmpty() ? kErrFailure : kOk;
}
HRESULT CInvoiceUI::SetStavnetChoicesCombo(const Util::TString& text, CBFunctor0) {
    const HRESULT result = ValidateStavnetChoicesCombo(text);
    if (FAILED(result)) return result;
    ComboBox* combo = GetStavnetPaymentChoicesComboBox();
    const int32_t entry = combo->OnSearch(text.c_str(), 0);
    // A search that finds nothing gives -1, which is refused like a selection that fails. This
    // also holds for the card entry when it was left out of the list.
    return entry != -1 && combo->OnSetCurrentSelectionId(entry) ? result : kErrFailure;
}
FOBinderVoidStar* CInvoiceUI::StavnetComboBinder() {
    return MakeBinder<Util::TString>(this, &CInvoiceUI::GetStavnetChoicesCombo,
                                     &CInvoiceUI::SetStavnetChoicesCombo,
                                     &CInvoiceUI::ValidateStavnetChoicesCombo);
}

FieldEntry CInvoiceUI::GetOwnField(int16_t objId) {
    if (objId == kAllowOnline) return {kFieldCheck, Invoice().AllowOnlinePaymentBinder()};
    if (objId != kOnlineChoice) return CSalesTxnUI::GetOwnField(objId);
    // The field needs both parts: the binder carries the text to and from the form, and the list
    // offers the choices.
    return {kFieldComboText, StavnetComboBinder(), FieldEntry::Extra(GetStavnetPaymentChoicesComboBox())};
}

// --- What the window shows of it ---

namespace {

// The newer billing service has a box to tick in place of the drop-down.
bool IsPaidThroughBilling() {
    return IsOnlinePaymentEnabled() && IsKXOBDeluxeEnabled();
}

}  // namespace

void CInvoiceUI::RefreshStavnetOption() {
    // The box needs the newer service and the drop-down needs its absence, so the two are never
    // shown together. Both are hidden when neither set of conditions holds.
    FormWinSetObjShown(GetHFormWin(), kAllowOnline, IsPaidThroughBilling());
    ShowOrHideStavnetOption(XSellSTAVNET::IsSTAVNETFeatureEnabled() && !IsKXOBDeluxeEnabled());
}

void CInvoiceUI::ShowOrHideStavnetOption(bool show) {
    FormWinTag* window = GetHFormWin();
    for (int16_t object : {kOnlineChoice, kOnlineLabel, kOnlineForOthers})
        FormWinSetObjShown(window, object, show);
    // When hidden, the strip is told so and the rest is left out: the selection and the status
    // keep their earlier values until the drop-down is shown again.
    if (!show) {
        TellRibbon("showOnlinePay=0;");
        return;
    }
    const int32_t option = Invoice().GetPaymentNetworkOption();
    // Off has its own entry number and must be translated; the other options serve as entry
    // numbers directly.
    GetStavnetPaymentChoicesComboBox()->OnSetCurrentSelectionId(option == kPayOnlineOff ? kEntryOff : option);
    FormWinRefreshObj(window, kOnlineChoice);

    std::string status = "Accept Online Pay:";
    // Relies on off being less than kPayByBank, as does the strip below. For kPayByBank the pieces
    // make "Accept Online Pay: ON with bank account only".
    status += option < kPayByBank ? " OFF" : " ON with ";
    if (option == kPayByBank) status += "bank account only";
    if (option == kPayByBankOrCard) status += "bank account or credit card";
    FormWinSetObjTitle(window, kOnlineStatus, status.c_str());

    TellRibbon("applyOnline=%d;", option >= kPayByBank);
    TellRibbon("ShowOrHideNuvekLinks= %d", IsSigningUpForPayments());
}

void CInvoiceUI::ApplyStavnetOption(int32_t option, bool isAllowed) {
    // Both values must be on the invoice before the refresh, which reads the option from there
    // rather than from the parameter.
    Invoice().SetPaymentNetworkOption(option);
    Invoice().SetPaymentNetworkAllowed(isAllowed);
    RefreshStavnetOption();
    FormWinRefresh(GetHFormWin());
}

// What was agreed with the customer; without that, what the company does with all.
void CInvoiceUI::ApplyStavnetOptionOfCustomer() {
    // There is no default: a setting not listed here leaves the invoice with the option it has.
    switch (Invoice().GetName().GetStavnetSettingsInfo()) {
        case KxEnumerations::kStavnetOfCompany: {
            // The company's option decides the permission too: anything but off counts as allowed.
            const int32_t option = SalesPrefs().GetStavnetPaymentInfoGlobal();
            return ApplyStavnetOption(option, option != kPayOnlineOff);
        }
        case KxEnumerations::kStavnetBank:
            return ApplyStavnetOption(kPayByBank, true);
        case KxEnumerations::kStavnetOff:
            return ApplyStavnetOption(kPayOnlineOff, false);
        case KxEnumerations::kStavnetBankOrCard:
            return ApplyStavnetOption(kPayByBankOrCard, true);
    }
}

// --- Currencies ---

bool CInvoiceUI::CanPostForCustomerCurrency() {
    return COutgoingMessage::CanPostGivenCustomerCurrency(Invoice().GetName());
}

void CInvoiceUI::UpdateOnlinePaymentForCurrency() {
    // With one currency there is nothing to restrict, so the fields stay as they are.
    if (!PrefGetPrefHandle()->GetUseMultiCurrency()) return;
    if (IsPaidThroughBilling()) {
        AllowOnlinePaymentByCurrency(CanPostForCustomerCurrency());
    } else {
        OfferPaymentsByCurrency(CanPostForCustomerCurrency());
    }
}

void CInvoiceUI::AllowOnlinePaymentByCurrency(bool isPossible) {
    FormWinTag* window = GetHFormWin();
    // The tick is taken away just where the window can be edited, so looking at an invoice that
    // can't be changed doesn't alter it. The box is disabled in both cases.
    if (!isPossible && OnIsEditable() && Invoice().GetAllowOnlinePayment())
        Invoice().SetAllowOnlinePayment(false);
    FormWinSetObjEnabled(window, kAllowOnline, isPossible);
    // The two texts exclude each other, so they must be switched with the same condition.
    FormWinSetObjShown(window, kOnlineOffered, isPossible);
    FormWinSetObjShown(window, kOnlineNotOffered, !isPossible);
}

void CInvoiceUI::OfferPaymentsByCurrency(bool isPossible) {
    FormWinTag* window = GetHFormWin();
    if (!isPossible) {
        // All three offers are hidden here, whichever of them an earlier customer had brought up.
        for (int16_t offer : {kLearnBoth, kLearnPayments, kLearnInvoicing}) FormWinHideObj(window, offer);
        return;
    }
    if (!COutgoingMessage::CanXsellKXBSGivenHomeCurrency()) return;
    const bool takesCards = CreditCardPayment::UserHasMAS();
    // At most one offer is shown. With the newer billing service it is kLearnPayments, if cards
    // are not taken yet. Without that service and the older feature it is kLearnInvoicing for a
    // company that takes cards and kLearnBoth for one that doesn't.
    if (IsKXOBDeluxeEnabled()) {
        if (!takesCards) FormWinShowObj(window, kLearnPayments);
    } else if (!XSellSTAVNET::IsSTAVNETFeatureEnabled()) {
        FormWinShowObj(window, takesCards ? kLearnInvoicing : kLearnBoth);
    }
}

// --- Links ---

namespace {

// Joins an object of the window to the number of its text in kTexts and to the page and code from
// which the address is made.
struct PageLink {
    int16_t object;
    int16_t text;
    const char *page, *code;
};
constexpr PageLink kPages[] = {{kLearnPayments, 5, "mas.php", "kx_inv_mas"},
                               {kLearnBoth, 4, "masbs1.php", "kx_inv_masbs_1"},
                               {kLearnInvoicing, 3, "bs.php", "kx_inv_bs"}};

void SetBrowserLink(LinkMsgTag* link, const Util::TString& text, const Util::TString& address) {
    link->text = text;
    // The address is added as it stands, behind the arguments for the browser window.
    link->command = Util::TString("kxw:kxbrowser?hideurl=y&browserSize=fullClient&url=") + address;
}

}  // namespace

bool CInvoiceUI::OnGetLinkInfo(int16_t objId, LinkMsgTag* link) {
    for (const PageLink& page : kPages) {
        if (page.object != objId) continue;
        Util::TString text;
        Util::GetResourceManager()->LoadString(GetTabrixInstance(), kTexts, page.text, text);
        SetBrowserLink(link, text, GetInvoicePaymentsPageURL(page.page, page.code));
    }
    // The customer's link needs a transaction to take the name from. Its text is nothing but
    // blanks, which leaves the label underneath readable while the area can be clicked.
    if (objId == kBillToLink && GetTransaction()) {
        constexpr char kOverTheLabel[] = "                 ";
        CArguments customer;
        customer.PutString("ListType", "Names");
        customer.PutEdListElem("RecordNumber", Invoice().GetName());
        link->text = kOverTheLabel;
        link->command = Util::TString("kxw:edit_list_element?") + customer.GetText();
    }
    // True also for objects that match nothing above; `link` then stays as the caller passed it.
    return true;
}
