// "Enable Online Payments": how an invoice can be paid through the payment network, for this invoice, for the
// new ones of its customer, or for all new ones.

#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/dynamicprefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/module.h"
#include "src/framework/resultreporting.h"
#include "src/sales/invoice.h"
#include "src/sales/onlinepaymentoptions.h"

namespace {

constexpr int16_t kLayout = 14300;
constexpr int16_t kBankOrCard = 14302, kScopeTitle = 723, kScopeChoice = 14320, kScopeAll = 14318,
                  kScopeCustomer = 14319, kLearnMore = 14306, kGetStarted = 14341;

enum Scope : int32_t { kThisInvoice = 1, kThisCustomer = 2, kAllCustomers = 3 };

struct EnableOnlinePaymentsData {
    int32_t option = 0;
    int32_t scope = 0;
    bool customerValid = false;
    int32_t currentOption = 0;
    bool existing = false;  // the invoice was recorded before
    int32_t initialOption = 0;
    int32_t initialScope = 0;

    bool HasChanged() const { return option != initialOption || scope != initialScope; }
};

// --- The dialog ---

// Only who works alone may decide for all customers.
Scope FirstScope(FormWinTag* window, const EnableOnlinePaymentsData& data) {
    Scope scope = kAllCustomers;
    if (MultiUserMode()) {
        FormWinHideObj(window, kScopeChoice);
        data.customerValid ? FormWinShowObj(window, kScopeCustomer) : FormWinHideObj(window, kScopeTitle);
        scope = data.customerValid ? kThisCustomer : kThisInvoice;
    } else if (!data.customerValid) {
        FormWinHideObj(window, kScopeChoice);
        FormWinShowObj(window, kScopeAll);
    }
    if (data.existing) {
        for (int16_t object : {kScopeChoice, kScopeTitle, kScopeCustomer, kScopeAll})
            FormWinHideObj(window, object);
        scope = kThisInvoice;
    }
    return scope;
}

void ShowLearnMore(FormWinTag* window) {
    constexpr char kText[] = "Learn more or get started";
    if (IsSigningUpForPayments()) {
        const std::string link = PaymentNetworkLink("<b>Learn more or get started</b>",
                                                    "/hollim/?p_prioritycode=NUVEKSTAVNETlearnmore");
        FormWinSetObjTitle(window, kGetStarted, link.c_str());
        FormWinShowObj(window, kGetStarted);
        FormWinHideObj(window, kLearnMore);
        return;
    }
    Util::TString email = SalesPrefs().GetStavnetEmail();
    if (email.IsEmpty()) email = GetPDynPrefs()->GetEmailAddress();
    const std::string page =
        std::string("/svc/affiliate/learnMore_2013?u=") + Util::EncodeURIComponent(email.c_str()).c_str();
    FormWinSetObjTitle(window, kLearnMore, PaymentNetworkLink(kText, page).c_str());
}

int64_t EnableOnlinePaymentsProc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t,
                                 int64_t) {
    auto& data = *static_cast<EnableOnlinePaymentsData*>(FormWinGetRefCon(window));
    if (event == kFormCreate) {
        data.scope = data.initialScope = FirstScope(window, data);
        data.option = data.initialOption = data.currentOption;
        ShowLearnMore(window);
        if (IsCardWithheld()) FormWinDisableObj(window, kBankOrCard);
    }
    if (event == kFormObjClick) FormWinRefresh(window);
    return event == kFormCloseBox;
}

bool Choose(EnableOnlinePaymentsData& data) {
    auto bind = [&data](const FormObjTag& object) {
        if (object.type == ObjectType::kRadio) return FieldEntry(kFieldRadio, &data.option);
        if (object.id == kScopeChoice) return FieldEntry(kFieldLayoutChoice, &data.scope);
        return FieldEntry::Html(nullptr);
    };
    int16_t answer = kObjCancel;
    FormWinCreate(GetTabrixInstance(), kLayout, &EnableOnlinePaymentsProc, &data, nullptr, &data, 1, &answer,
                  FieldsOfLayout(GetTabrixInstance(), kLayout, bind));
    return answer == kObjOk;
}

// --- What it says in the usage log ---

std::string UsageText(const EnableOnlinePaymentsData& data, const std::string& modified) {
    constexpr const char* kOptions[] = {"STAVNET disabled", "Bank account", "Dummy",
                                        "Bank account or credit card"};
    constexpr const char* kScopes[] = {"Dummy", "This invoice only", "All new invoices for this customer",
                                       "All new invoices for all customers"};
    std::string text = std::string("OldStavnetPaymentOption = ") + kOptions[data.initialOption & 3] +
                       " NewStavnetPaymentOption = " + kOptions[data.option & 3] +
                       " OldStavnetSubPaymentOption = " + kScopes[data.initialScope & 3] +
                       " NewStavnetSubPaymentOption = " + kScopes[data.scope & 3];
    if (!modified.empty()) text += " InvoiceModifiedDate = " + modified;
    return text;
}

constexpr int32_t kCustomerNotChanged = 9022, kInvoiceNotChanged = 9023;

}  // namespace

void CInvoiceUI::ShowEnableOnlinePaymentsDialog() {
    constexpr int32_t kUsageOfDialog = 187;
    CInvoice& invoice = Invoice();
    EnableOnlinePaymentsData data;
    data.currentOption = invoice.GetPaymentNetworkOption();
    data.existing = invoice.GetEditState() == kEditStored;
    data.customerValid = invoice.GetName().IsValid();
    const std::string modified = ModifiedDateOf(invoice);
    if (!Choose(data)) return;

    data.option = AgreedOption(data.option);
    RecordUsageText(kUsageOfDialog, UsageText(data, modified));
    if (data.scope == kThisCustomer && !SaveCustomerStavnetSetting(data.option))
        KXWarnMsgO(0, KX_HERE, kCustomerNotChanged);
    if (data.scope == kAllCustomers) SalesPrefs().SetStavnetPaymentInfoGlobal(data.option);
    if (data.HasChanged()) ChangePaymentNetworkOption(data.option);
    RefreshStavnetOption();
}

void CInvoiceUI::ChangePaymentNetworkOption(int32_t option) {
    LockReturnInfoType lock;
    const HRESULT refused = Invoice().CheckEditable(&lock);
    if (SUCCEEDED(refused)) {
        ApplyStavnetOption(option, option != kPayOnlineOff);
    } else if (!TxnHandleLockReturn(refused, &Invoice(), GetHFormWin(), 0, &lock, true)) {
        KXWarnMsgO(0, KX_HERE, kInvoiceNotChanged);
    }
}

bool CInvoiceUI::SaveCustomerStavnetSetting(int32_t option) {
    struct Setting {
        int32_t option;
        KxEnumerations::ECustomerStavnet setting;
    };
    constexpr Setting kSettings[] = {{kPayOnlineOff, KxEnumerations::kStavnetOff},
                                     {kPayByBank, KxEnumerations::kStavnetBank},
                                     {kPayByBankOrCard, KxEnumerations::kStavnetBankOrCard}};
    CName customer = Invoice().GetName();
    LockReturnInfoType lock;
    if (customer.IsNotValid() || !customer.AcquireWriteLock(&lock)) return false;
    for (const Setting& row : kSettings) {
        if (row.option == option) customer.SetStavnetSettingsInfo(row.setting);
    }
    const bool isSaved = SUCCEEDED(customer.SetDataBeforeValidate()) && customer.Save(GetHFormWin());
    if (!isSaved) customer.ClearNeedsToBeWritten();
    customer.ReleaseWriteLock();
    return isSaved;
}
