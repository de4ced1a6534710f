#include "src/paybills/paybillsconfirmationdialog.h"

#include <algorithm>
#include <charconv>

#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/appmsg.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/templatedesigns/billpaymentstyle.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/view.h"
#include "host/services/addonfunctions/mailmessage.h"
#include "host/services/addonfunctions/multiuseractivity.h"
#include "host/services/banklink/banklink.h"
#include "host/services/wageengine/wageengine.h"
#include "src/framework/currencies.h"
#include "src/framework/helplink.h"
#include "src/framework/module.h"
#include "src/framework/usageevents.h"
#include "src/payables/bpaystub.h"
#include "src/paybills/tilvoutil.h"
#include "src/printing/kxprint.h"

namespace {

constexpr int16_t kLayout = 3400, kListColumns = 3425, kTexts = 3450;
enum Object : int16_t {
    kPaymentDate = 3403,
    kProcessDate = 3405,
    kDeliveryDate = 3407,
    kNotProvided = 3408,
    kAccount = 3410,
    kMethod = 3412,
    kListTitle = 3413,
    kList = 3414,
    kTotal = 3416,
    kAboutBold = 3417,
    kHelpfulText = 3419,
    kErrorText = 3422,
    kPrintChecksButton = 3423,
    kDoneButton = 3424,
    kHelpLink = 3428,
    kMoreButton = 3429,
    kHomeTotal = 3430,
    kRateLabel = 3431,
    kRate = 3432,
    kPrintStubButton = 3433,
    kSendDepositsButton = 3434,
    kStubMenu = 3436,
};
enum StubChoice : int16_t { kStub = 3138, kPrintStub = 3139, kEmailStub = 3140 };

template <class... Arguments>
Util::TString Text(int16_t entry, const Arguments&... arguments) {
    Util::TString text = MsgText(entry).Get(GetTabrixInstance(), kTexts);
    if constexpr (sizeof...(arguments) > 0) text.FormatParams(text, arguments...);
    return text;
}

// 0: it is no such number.
uint32_t FromHexadecimal(std::string_view text) {
    uint32_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, 16);
    return error == std::errc() && end == text.data() + text.size() ? number : 0;
}

// He sets the top bit of its number.
Util::TString NameOfPartnersAccount(std::string_view text) {
    constexpr int16_t kMultiple = 3461;
    if (text.empty() || text == "Multiple") return Text(kMultiple);
    if (text.front() == '8') text.remove_prefix(1);
    return CAccnt(int32_t(FromHexadecimal(text))).GetName();
}

void TrackPartnersBills(const char* which, size_t count, const BalType& amount) {
    if (count == 0 || !CTilvoUtil::IsTrackingEnabled()) return;
    Util::TString parameters;
    parameters.Format("Total%sBillCount=%d; Total%sBillAmount=%.2f;", which, int(count), which,
                      Bal2Double(amount));
    TrackUsageEvent(kUsageOfWindows, "TILVO_INTEGRATION", "VIEW_SUMMARY", "PAYMENT_SUMMARY", parameters);
}

Util::TString Count(size_t count) {
    return std::to_string(count).c_str();
}

}  // namespace

Util::TString CPaidBillsList::GetColText(int32_t row, int32_t column) const {
    const PaidBillsRowTag& bill = m_rows[size_t(row)];
    const Util::TString texts[] = {bill.checkNumber, DateToString(bill.dueDate),
                                   bill.vendor.GetQualifiedName(), Money2Str(bill.amount)};
    return texts[column];
}

// --- What was paid ---

CPayBillsConfirmationDialog::CPayBillsConfirmationDialog(const CPayBillsForm& form,
                                                         const std::vector<PayBillsTxlItem*>& recorded)
    : m_paymentType(form.m_paymentType),
      m_printsChecks(form.m_paymentType == kPayByCheck && form.m_printChecks),
      m_dateModel(form.m_paymentType == kPayOnline ? form.GetOnlinePaymentDateModel() : kOneDate),
      m_checkDate(form.m_checkDate),
      m_processDate(form.m_processDate),
      m_paymentAccount(form.m_paymentAccount),
      m_accountText(form.m_paymentAccount.GetQualifiedName()),
      m_paymentMethod(PickListGetText(&form.m_methods, form.m_paymentType)),
      m_filter(form.m_filter),
      m_exchangeRate(form.Working().GetCurrencyHelper()->GetExchangeRate()),
      m_markedCount(form.m_markedCount),
      m_stopVendor(form.m_lastPaymentVendor),
      m_payments(form.m_createdPayments),
      m_stubChoice(kStub) {
    PrepareDisplayInfo(recorded, form.m_assignCheckList);
}

void CPayBillsConfirmationDialog::PrepareDisplayInfo(const std::vector<PayBillsTxlItem*>& recorded,
                                                     const CAssignCheckList& checks) {
    for (const PayBillsTxlItem* bill : recorded) {
        const AssignCheckEntry* check = checks.FindCheck(bill->GetVendor());
        const bool hasNumber = check && IsNonZero(bill->GetPayment());
        m_rows.push_back({bill->GetMasterRecNum(), hasNumber ? check->number : "", bill->GetDueDate(),
                          bill->GetVendor(), BalType_ZERO_DOLLAR - bill->GetPayment()});
    }
}

BalType CPayBillsConfirmationDialog::Total() const {
    BalType total = BalType_ZERO_DOLLAR;
    for (const PaidBillsRowTag& row : m_rows) total = total + row.amount;
    return total;
}

bool CPayBillsConfirmationDialog::TakeUpPartnersRun() {
    constexpr int16_t kOnline = 3460;
    const CTilvoUtil::PaymentSummary run = CTilvoUtil::GetPaymentSummary();
    m_paymentMethod = Text(kOnline);
    m_accountText = NameOfPartnersAccount(run.account);
    m_payments.clear();
    if (run.billPaymentIDs.size() != run.billPaymentTypes.size())
        KX_LOG(4, 5)("Tilvo : Size of BillPmtIDs and BillPmtTypes mismatch");
    auto type = run.billPaymentTypes.begin();
    for (auto id = run.billPaymentIDs.begin();
         id != run.billPaymentIDs.end() && type != run.billPaymentTypes.end();)
        m_payments.push_back(
            {FromHexadecimal(*id++), *type++ == "CreditCard" ? TVIEW_BILLCCARD : TVIEW_BILLCHECK});

    const BalType handedOver = Total();
    std::erase_if(m_rows, [&](const PaidBillsRowTag& row) {
        const bool hasFailed = std::ranges::count(run.failedBills, row.masterRecNum, &FromHexadecimal) > 0;
        if (hasFailed) m_failedVendor = row.vendor;
        return hasFailed;
    });
    TrackPartnersBills("Paid", run.successBills.size(), Total());
    TrackPartnersBills("Unpaid", run.failedBills.size(), handedOver - Total());
    return !m_payments.empty() || !run.failedBills.empty();
}

// --- Showing it ---

void CPayBillsConfirmationDialog::ShowAfterEvent(std::unique_ptr<CPayBillsConfirmationDialog> made) {
    if (!made) return;
    if (SystemIsClosing()) return (void)made->DisplayForm();
    MessageLoop::Post([dialog = std::shared_ptr(std::move(made))] {
        WhenNoMessageBox([dialog] {
            if (SystemIsOpen()) dialog->FollowUp(dialog->DisplayForm());
        });
    });
}

CPayBillsConfirmationDialog::ActionType CPayBillsConfirmationDialog::DisplayForm() {
    if (m_rows.empty()) {
        DisplayPaymentErrorMessage();
        return kDone;
    }
    m_total = Total();
    m_homeTotal = BalTimesRate(m_total, m_exchangeRate);
    const HINSTANCE module = GetTabrixInstance();
    FormWinCreate(module, kLayout, &Proc, nullptr, nullptr, static_cast<CFormIF*>(this), 1, nullptr,
                  FieldsOfLayout(module, kLayout, [this](const FormObjTag& at) { return FieldOf(at.id); }));
    return m_action;
}

void CPayBillsConfirmationDialog::DisplayPaymentErrorMessage() const {
    constexpr int16_t kWarnings = 2001, kNothingPaid = 932, kPaymentError = 3454;
    Util::TString text;
    text.FormatParams(MsgText(kNothingPaid).Get(GetKXWinInstance(), kWarnings),
                      (m_stopVendor.IsValid() ? m_stopVendor : m_failedVendor).GetQualifiedName());
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .KXMSG_MessageO(GetTabrixInstance(), nullptr, kIconWarning, kButtonsOk, kTexts, kPaymentError, text);
}

FieldEntry CPayBillsConfirmationDialog::FieldOf(int16_t id) {
    // clang-format off
    switch (id) {
        case kPaymentDate:
        case kDeliveryDate: return {kFieldDateShown, &m_checkDate};
        case kProcessDate:  return {kFieldDateShown, &m_processDate};
        case kAccount:      return {kFieldTextShown, &m_accountText};
        case kMethod:       return {kFieldTextShown, &m_paymentMethod};
        case kList:         return {kFieldList, &m_chosenRow};
        case kTotal:        return {kFieldAmountShown, &m_total};
        case kHomeTotal:    return {kFieldAmountShown, &m_homeTotal};
        case kRate:         return {kFieldNumber, &m_exchangeRate};
        case kStubMenu:     return {kFieldLayoutChoice, &m_stubChoice};
        default:            return FieldEntry::Html(nullptr);
    }
    // clang-format on
}

bool CPayBillsConfirmationDialog::OnCreate(FormWinTag* window) {
    m_list.SetRowCount(int32_t(m_rows.size()));
    m_list.SetFormObj(FormWinGetObjHandle(window, kList), GetTabrixInstance(), kListColumns);
    if (m_paymentType == kPayByCheck && !m_printsChecks && IsNonZero(m_total)) m_list.ColShow(0);
    SetupDetails();
    SetupListTitle();
    SetupHelpfulText();
    SetupErrorUI();
    LayoutButtons();
    return true;
}

void CPayBillsConfirmationDialog::SetupDetails() {
    const CCurrency currency = m_filter.apAccount.GetCurrency();
    const bool hasRate = HasSeveralCurrencies();
    const std::pair<int16_t, bool> shown[] = {
        {kPaymentDate, m_dateModel == kOneDate},
        {kProcessDate, m_dateModel != kOneDate},
        {kDeliveryDate, m_dateModel != kOneDate && m_dateModel != kProcessDateOnly},
        {kNotProvided, m_dateModel == kProcessDateOnly},
        {kHelpLink, IsNonZero(m_total)},
        {kRateLabel, hasRate},
        {kRate, hasRate},
        {kHomeTotal, hasRate && !currency.IsHomeCurrency()},
        {kAboutBold, std::ranges::any_of(m_rows, &IsZero, &PaidBillsRowTag::amount)},
    };
    for (const auto& [object, isShown] : shown) FormWinSetObjShown(m_hFormWin, object, isShown);
    FormWinSetObjTitle(m_hFormWin, kRateLabel, ExchangeRateLabel(currency));
    FormWinDisableObj(m_hFormWin, kRate);
}

void CPayBillsConfirmationDialog::SetupListTitle() {
    constexpr int16_t kOneBill = 3451, kSomeBills = 3452;
    FormWinSetObjTitle(
        m_hFormWin, kListTitle,
        Text(m_markedCount == 1 ? kOneBill : kSomeBills, Count(m_rows.size()), Count(m_markedCount)));
}

void CPayBillsConfirmationDialog::SetupErrorUI() {
    constexpr int16_t kStopped = 3453, kStoppedAtLast = 3455;
    if (m_stopVendor.IsNotValid()) return;
    const size_t unpaid = m_markedCount - m_rows.size();
    FormWinSetObjTitle(
        m_hFormWin, kErrorText,
        Text(unpaid == 1 ? kStoppedAtLast : kStopped, m_stopVendor.GetQualifiedName(), Count(unpaid)));
    FormWinShowObj(m_hFormWin, kErrorText);
}

void CPayBillsConfirmationDialog::SetupHelpfulText() {
    constexpr int16_t kPrintNow = 3456, kPrintLater = 3457, kSendNow = 3458, kSendLater = 3459,
                      kNotSentYet = 3420;
    const bool isClosing = SystemIsClosing();
    const int16_t text = m_printsChecks                         ? (isClosing ? kPrintLater : kPrintNow)
                         : m_paymentType == kPayByDirectDeposit ? (isClosing ? kSendLater : kSendNow)
                         : m_paymentType == kPayOnline          ? kNotSentYet
                                                                : 0;
    if (!text || IsZero(m_total) || m_stopVendor.IsValid()) return;
    FormWinSetObjTitle(m_hFormWin, kHelpfulText, Text(text));
    FormWinShowObj(m_hFormWin, kHelpfulText);
}

// Those that apply stand in a row before Done.
void CPayBillsConfirmationDialog::LayoutButtons() {
    constexpr int32_t kGap = 10;
    const bool canAct = !SystemIsClosing(), hasPaid = canAct && IsNonZero(m_total);
    const bool hasTemplates = CBillPaymentStyle::IsFeatureEnabled();
    const std::pair<int16_t, bool> buttons[] = {
        {kStubMenu, canAct && hasTemplates},
        {kPrintStubButton, hasPaid && !hasTemplates && m_paymentType == kPayByCard},
        {kPrintChecksButton, hasPaid && m_printsChecks},
        {kSendDepositsButton, hasPaid && m_paymentType == kPayByDirectDeposit},
        {kMoreButton, canAct},
    };
    int32_t right = FormWinGetObjHandle(m_hFormWin, kDoneButton)->rect.left - kGap;
    for (const auto& [id, isShown] : buttons) {
        FormWinSetObjShown(m_hFormWin, id, isShown);
        if (!isShown) continue;
        FormObjTag* button = FormWinGetObjHandle(m_hFormWin, id);
        const RECT place = button->rect;
        FormObjPosition(button, {right - (place.right - place.left), place.top, right, place.bottom});
        right = button->rect.left - kGap;
    }
    if (m_paymentType == kPayByPartner)
        PickListDeleteItemID(FormWinGetObjHandle(m_hFormWin, kStubMenu)->pickList, kPrintStub);
    FormWinSetDefButton(
        m_hFormWin, FormWinObjIsVisible(m_hFormWin, kSendDepositsButton) ? kSendDepositsButton : kDoneButton);
}

// --- Its events ---

int64_t CPayBillsConfirmationDialog::OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t id,
                                             int64_t d1, int64_t d2) {
    if (event == kFormLinkTexts) return LinkToHelp(d1, "HAP_BILLS_PMT_EDIT");
    return id == kList ? m_list.FormMsgHandler(event, d1, d2) : 0;
}

// What the extensions have to offer at this point, where they have anything.
void CPayBillsConfirmationDialog::ShowDoneCampaign(int32_t form, int32_t object) {
    const FARPROC show = GetProcAddress(LoadLibraryA("ManagedExtensions.DLL"), "ShowCampaign");
    if (show) reinterpret_cast<void (*)(int32_t, int32_t)>(show)(form, object);
}

void CPayBillsConfirmationDialog::Choose(ActionType action) {
    m_action = action;
    FormWinClose(m_hFormWin, kCloseWithoutAsking, 0);
}

FormClickReturnType CPayBillsConfirmationDialog::OnObjClick(int16_t id, int64_t, int64_t, int16_t*) {
    constexpr std::pair<int16_t, ActionType> kActions[] = {{kPrintChecksButton, kPrintChecks},
                                                           {kMoreButton, kPayMoreBills},
                                                           {kPrintStubButton, kPrintStubs},
                                                           {kSendDepositsButton, kSendDeposits},
                                                           {kDoneButton, kDone}};
    if (id == kDoneButton) ShowDoneCampaign(kLayout, id);
    for (const auto& [button, action] : kActions) {
        if (button == id) Choose(action);
    }
    return kClickDefault;
}

void CPayBillsConfirmationDialog::OnDataChanged(int16_t id) {
    if (id == kStubMenu && m_stubChoice != kStub)
        Choose(m_stubChoice == kEmailStub ? kEmailStubs : kPrintStubs);
}

FOEditCustomStaticTextStyleTag CPayBillsConfirmationDialog::OnFieldHasCustomStaticText(int16_t id) {
    if (!PrefGetPrefHandle()->GetUseMultiCurrency()) return kNoStaticText;
    return id == kRate ? kAfterLabel : id == kTotal || id == kHomeTotal ? kBeforeAmount : kNoStaticText;
}
bool CPayBillsConfirmationDialog::OnGetFieldCustomStaticText(int16_t id, Util::TString& text) {
    int32_t currency = 0;
    OnGetFieldCurrencyInfo(id, currency);
    text = CCurrency(currency).GetCode();
    return true;
}
bool CPayBillsConfirmationDialog::OnGetFieldCurrencyInfo(int16_t id, int32_t& currency) {
    currency = (id == kTotal ? m_filter.apAccount.GetCurrency() : GetHomeCurrency()).GetRecNum();
    return true;
}

// --- What the user has chosen ---

void CPayBillsConfirmationDialog::FollowUp(ActionType action) const {
    if (action == kPrintChecks) {
        PrintChecks(m_paymentAccount);
        TrackFeatureLock("FeatureClosed", "PrintChecks");
    } else if (action == kPayMoreBills) {
        DoPayBill({.dueDate = m_filter.dueDate,
                   .apAccount = m_filter.apAccount,
                   .showAllBills = bool(m_filter.showAllBills)});
    } else if (action == kPrintStubs) {
        CBillPaymentStyle::TrackBillPaymentStyleData("PRINT_NOW_CLICK", "BILL_PAY_SUMMARY",
                                                     m_paymentType == kPayByCheck  ? "PAYMENT_METHOD=CHECK"
                                                     : m_paymentType == kPayByCard ? "PAYMENT_METHOD=CC"
                                                                                   : "");
        OpenPrintBillPmtStubs(m_paymentAccount);
    } else if (action == kSendDeposits) {
        ShowSendCenterDelayed(false);
    } else if (action == kEmailStubs && !m_payments.empty()) {
        EmailStubs();
    }
}

// Each goes into the out box, which is then shown.
void CPayBillsConfirmationDialog::EmailStubs() const {
    HRESULT notSent = kOk;
    for (const TxnRecordIDType& id : m_payments) {
        const StoredTransaction payment = LoadTransaction(id.recNum);
        const std::unique_ptr<CMailMessage> message(payment ? CMailMessage::Create(payment.get()) : nullptr);
        const HRESULT result = message ? message->Send() : kErrFailure;
        if (SUCCEEDED(result)) continue;
        KX_LOG(4, 5)("BillPaymentCustomize: no message was made of the payment %u", id.recNum);
        if (message) notSent = result;
    }
    if (FAILED(notSent)) TellWhyNotSent(notSent);
    Util::TString detail;
    detail.Format("PAYMENT_METHOD=%s;COUNT=%d", m_payments.front().view == TVIEW_BILLCHECK ? "CHECK" : "CC",
                  int(m_payments.size()));
    CBillPaymentStyle::TrackBillPaymentStyleData("EMAIL_NOW_CLICK", "BILL_PAY_SUMMARY", detail);
    ExecuteCommand("kxw:batch_send_forms?batchSendViewType=3");
}
