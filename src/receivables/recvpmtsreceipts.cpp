// The receipt of a payment, on paper and by e-mail: by its template, or as the classic list.

#include "host/books/catalogmodel/grandmoney.h"
#include "host/books/commonkit/stringlists.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/templatedesigns/paymentreceipt.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/commandshell/printlists.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/mailmessage.h"
#include "src/edit/thistinfo.h"
#include "src/framework/module.h"
#include "src/framework/usageevents.h"
#include "src/receivables/recvpmts.h"
#include "src/receivables/recvpmtsobjects.h"

using Form = CReceivePaymentsForm;

namespace {

constexpr int16_t kSendingTexts = 14421;

// The lambda holds the text by reference, so it has to run before this function returns. Without a
// tracker nothing is recorded.
void Track(const char* event) {
    const std::string text = std::string("EventSource=TemplateTrackingForPradixR7,EventId=") + event;
    TrackUsage([&] {
        if (UsageTracker* tracker = UsageEventsGetTracker())
            tracker->RecordText(kUsageOfWindows, text.c_str(), 0);
    });
}

// --- The classic receipt ---

struct ClassicReceipt {
    // Held by reference, so the receipt must not outlive the payment it describes.
    const CReceivedPayment& payment;
    std::vector<PaidCharge> paid;
    std::vector<THistColumn> columns;

    // Amounts are written in the currency of the payment, which need not be the home currency.
    Util::TString Money(const BalType& amount) const {
        return GrandMoney(amount, payment.GetCurrencyHelper()->GetCurrency());
    }
};

// Puts character 31 between the fields. An empty text goes in as a space, so "A", "", "C" keeps
// three fields; it also keeps the test for a separator right, since an empty first field would
// otherwise leave the string empty and lose its separator.
char* Joined(const std::vector<Util::TString>& texts) {
    constexpr char kSeparator = 31;
    std::string all;
    for (const Util::TString& text : texts)
        all.append(all.empty() ? 0 : 1, kSeparator).append(text.IsEmpty() ? " " : text.c_str());
    return CatStrings(nullptr, 0, all.c_str(), nullptr);
}

// Works on its own copy: "1 Main St\nTown" becomes "1 Main St, Town". The loop ends because the
// replacement contains no line break.
Util::TString OnOneLine(std::string lines) {
    for (size_t at; (at = lines.find('\n')) != std::string::npos;) lines.replace(at, 1, ", ");
    return lines.c_str();
}

// Answers the list printer from the ClassicReceipt that PrintClassicReceipt passes as data. The
// header is one string of nine fields whose order matters, as they carry no names; any other
// message is answered by row, with the titles in row 0 and the charges from row 1.
char* PrintPaymentReceiptListProc(void* data, PListMsgTag message, int32_t row, int64_t parameter) {
    const auto& receipt = *static_cast<const ClassicReceipt*>(data);
    const CReceivedPayment& payment = receipt.payment;
    if (message == kPrintHeader) {
        const Util::TString name = payment.GetName().GetQualifiedName(),
                            address = AddressOf(payment.GetName());
        // An address equal to the name of the topmost parent counts as no address, which keeps the
        // name from being printed again in its place.
        const bool hasAddress = address != payment.GetName().GetParentRoot().GetName();
        // The last field, the number of charges, stays blank when nothing was paid off, rather
        // than showing 0.
        return Joined({PrefGetPrefHandle()->GetCompanyName(),
                       OnOneLine(PrefGetPrefHandle()->GetCompanyAddress().c_str()), name,
                       OnOneLine(hasAddress ? address.c_str() : ""), DateToString(payment.GetDate()),
                       receipt.Money(payment.GetAmount()), payment.GetPaymentMethod().GetQualifiedName(),
                       payment.GetDocNum(),
                       receipt.paid.empty() ? "" : std::to_string(receipt.paid.size()).c_str()});
    }
    // Without charges even the title row is left out, although PrintClassicReceipt still announces
    // one row.
    if (receipt.paid.empty()) return nullptr;
    // For the title row the parameter is the address of a record to fill in. The column
    // definitions must hold at least three entries, as they are indexed without a check.
    if (row == 0) {
        *reinterpret_cast<PListRowInfo*>(parameter) = {1, 3};
        return Joined({receipt.columns[0].title, receipt.columns[1].title, receipt.columns[2].title});
    }
    // Row 1 is paid[0]. With three charges the printer is told of four rows, 0 to 3, and row 3
    // reads paid[2].
    const PaidCharge& charge = receipt.paid[size_t(row - 1)];
    return Joined({DateToString(charge.date), charge.number, receipt.Money(charge.amount)});
}

// Collects the charges and column titles once, before printing, so the callback just reads them.
// The receipt is a local whose address goes to the printer, so printing must be done with it when
// the call returns.
bool PrintClassicReceipt(const CReceivedPayment& payment) {
    constexpr int16_t kList = 15569, kColumns = 7893;
    ClassicReceipt receipt{payment, ChargesPaidBy(payment), THistLoadColumnDefs(kColumns)};
    return PListResPrint(GetTabrixInstance(), kList, &receipt, &PrintPaymentReceiptListProc,
                         int32_t(receipt.paid.size()) + 1, nullptr, nullptr);
}

// Prints or previews by the current template. The style works on the address of the local record,
// which therefore has to be declared first and outlive it. Any result but kPrinted counts as
// failure.
bool PrintPaymentReceiptForm(const CReceivedPayment& payment, bool preview) {
    CCustomStyle record = CPaymentReceiptStyle::CurrentTemplate();
    return CPaymentReceiptStyle(&record).PrintPaymentReceiptAsPerTemplate(payment, preview) ==
           CPaymentReceiptStyle::kPrinted;
}

}  // namespace

// --- Printing ---

void Form::SetCurrentPayRcptTransTempalteId(int32_t recNum) {
    // The choice is kept by the style class and not by this form, so it applies beyond this
    // window.
    CPaymentReceiptStyle::ChosenTemplate() = recNum;
}

// With the feature off the template number is set to 0 and the preference isn't read.
void Form::InitPayReceiptStyleTemplateId() {
    SetCurrentPayRcptTransTempalteId(
        CPaymentReceiptStyle::IsFeatureEnabled() ? SalesPrefs().GetPaymentReceiptStyle() : 0);
}

// Takes any transaction but prints received payments that have a record in the books; a null
// pointer or another kind fails the cast and gives false. A new payment must therefore be saved
// first, as OnPrint does.
bool Form::PrintPaymentReceipt(CTransaction* transaction) {
    auto* payment = dynamic_cast<CReceivedPayment*>(transaction);
    if (!payment || !MasterType::GetViewByMasterId(payment->GetRecNum())) {
        KX_LOG(1, 5)("PayRcptCustomize: %s: unable to read payrcpt for txn id ", __func__);
        return false;
    }
    if (!CPaymentReceiptStyle::IsFeatureEnabled()) return PrintClassicReceipt(*payment);
    return PrintPaymentReceiptForm(*payment, false);
}

// A receipt tells what is in the books, so the payment is always saved first.
HRESULT Form::AlwaysSaveBeforePrint() {
    // ForceSaveOnPrint reads this flag, so it's raised just for the save below and lowered before
    // the result is looked at, whether the save succeeded or failed.
    m_alwaysSaveBeforePrint = true;
    const HRESULT result = SaveBeforePrint();
    m_alwaysSaveBeforePrint = false;
    constexpr int16_t kNothingToPrint = 13;
    // A save can report success and still leave the record number at 0. There is then nothing to
    // print, so the user is warned and the success becomes a failure, which stops callers that
    // test the result alone.
    if (FAILED(result) || Payment().GetRecNum()) return result;
    KXWarnMsgO(0, KX_HERE,
               MsgText(kNothingToPrint).Get(GetKXWinInstance(), ReceivePaymentsObjects::kAlertTexts));
    return kErrFailure;
}
// While AlwaysSaveBeforePrint is running, a save is forced if the form has changes; at other times
// the base class decides.
bool Form::ForceSaveOnPrint() {
    return m_alwaysSaveBeforePrint ? OnIsFormDirty() : CTransactionForm::ForceSaveOnPrint();
}

// The function is looked up at run time, so a library without it gives 0, as does having no front
// window. WantsToChooseTemplate takes 0 as a wish to go on without choosing.
int32_t Form::ShowAndGetPaymentReceiptTypeHelper() {
    const auto show = reinterpret_cast<int32_t (*)(HWND)>(
        GetProcAddress(LoadLibraryA("ManagedExtensions.DLL"), "LaunchPaymentReceiptFTU"));
    if (show) CPaymentReceiptStyle::TrackPaymentReceiptStyleData("FTUScreen");
    return show && WMFrontWindow() ? show(WMFrontWindow()) : 0;
}

// True means that the customising flow has been started and the caller must stop. The tests run in
// order, so the window opens just when the feature is on and the question wasn't asked before; any
// answer but 1 lets printing or mailing go on.
bool Form::WantsToChooseTemplate() {
    constexpr int32_t kFirstReceipt = 2652;
    if (!CPaymentReceiptStyle::IsFeatureEnabled() || OneTimeMessageAsked(kFirstReceipt) ||
        ShowAndGetPaymentReceiptTypeHelper() != 1)
        return false;
    ExecuteCommandInCurrentContext("kxw:form_customize?flow=TemplateSelection");
    return true;
}

// Permission is asked before the save, so a user who may not print doesn't cause one. If the user
// turns to the templates, nothing is printed now, but the payment has been saved already.
int32_t Form::OnPrint() {
    if (!FeaturePermissionAvailable(kReceivedPayments, kActionPrint, true) || FAILED(AlwaysSaveBeforePrint()))
        return 0;
    Track("Print");
    CPaymentReceiptStyle::TrackPaymentReceiptStyleData("PrintFlow");
    if (!WantsToChooseTemplate()) PrintPaymentReceipt(GetTransaction());
    return 0;
}

// Previewing goes by template; with the feature off the command writes to the log and neither
// saves nor shows anything.
void Form::PreviewReceipt() {
    if (!CPaymentReceiptStyle::IsFeatureEnabled()) {
        KX_LOG(1, 5)("PayRcptCustomize::From the Preview Command - Feature is not enabled");
    } else if (SUCCEEDED(AlwaysSaveBeforePrint())) {
        CPaymentReceiptStyle::TrackPaymentReceiptStyleData("Preview_Ribbon");
        PrintPaymentReceiptForm(Payment(), true);
    }
}

// --- E-mail ---

bool Form::IsFormSendable() {
    constexpr int16_t kIsVoid = 13, kIsPending = 14, kNoCustomer = 40;
    // Void is tested first, so a payment that is both void and pending is reported as void. A
    // result of 0 means that neither blocks it.
    if (const int16_t blocked = Payment().IsVoid() ? kIsVoid : Payment().IsNoPost() ? kIsPending : 0)
        return WarnMsgO(0, KX_HERE, GetKXWinInstance(), kSendingTexts, blocked), false;
    if (Payment().GetName().IsNotValid()) return KXWarnMsgO(0, KX_HERE, kNoCustomer), false;
    return true;
}

// The template question comes first here, before any save. Validation and the sendable test then
// run ahead of the save, so a payment that can't be mailed isn't written on that account. Mailing
// needs the same permission as printing.
void Form::OnEmailFormNow() {
    Track("EMailNow");
    CPaymentReceiptStyle::TrackPaymentReceiptStyleData("EMailFlow");
    if (WantsToChooseTemplate() || !FormWinValidateCurObj(GetHFormWin()) || !IsFormSendable()) return;
    if (FeaturePermissionAvailable(kReceivedPayments, kActionPrint, true) &&
        SUCCEEDED(AlwaysSaveBeforePrint()))
        EditEmailInfoAndSend();
}

// The message is made from the transaction, so the payment must be saved by now. The pointer owns
// it until sending returns, and the attachment setting has to be in place before the message is
// opened for editing.
HRESULT Form::EditEmailInfoAndSend() {
    const std::unique_ptr<CMailMessage> message(CMailMessage::Create(GetTransaction()));
    if (!message) return kErrFailure;
    message->SetEmailFormsWithAttachment(IsSendEmailWithAttachments());
    return message->EditAndSend();
}
