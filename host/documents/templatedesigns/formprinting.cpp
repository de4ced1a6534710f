/*
 * Brings transactions to paper, to the preview or into a PDF file. Each way first turns the
 * transaction into a FormContent, which is then laid out and printed without the transaction.
 * PrintForms and WriteContentPDF both end in PrintPages and differ in the job they give it. After
 * a successful print from the window, the number is kept and the "to be printed" mark is taken
 * back; for stored transactions the caller does the latter in a second step, with the list that
 * PrintStoredForms returns.
 */
#include "host/documents/templatedesigns/formprinting.h"

#include "host/books/commonkit/progress.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/storesettings/printalignment.h"
#include "host/documents/pageoutput/pagejob.h"
#include "host/documents/postingmodel/billpayment.h"
#include "host/documents/postingmodel/salesorderstatus.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/billpaymentstyle.h"
#include "host/documents/templatedesigns/formcolumns.h"
#include "host/documents/templatedesigns/formjobs.h"
#include "host/documents/templatedesigns/formpreview.h"
#include "host/documents/templatedesigns/formprintapproval.h"
#include "host/documents/templatedesigns/paymentreceipt.h"
#include "host/documents/templatedesigns/saveaspdf.h"
#include "host/documents/templatedesigns/transactioncontent.h"
#include "host/documents/templatedesigns/waitingforms.h"
#include "host/ground/base/editrecord.h"
#include "host/ground/base/notify.h"
#include "host/ground/baseruntime/files.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"

namespace {

constexpr int16_t kTexts = 2105;
enum TextNumber : int16_t {
    kTitleSaveAsPdf = 1,
    kTextNotWritten = 2,
    kTextNotPrinted = 3,
    kTextPreparing = 5,
    kTextPrinting = 6,
    kTextMarking = 9640,
};

// Null without a window, and for a window that edits no transaction.
CTransaction* TransactionIn(FormWinTag* window) {
    const TEditTag* edit = window ? GetFormsLibrary().TEditOfWindow(window) : nullptr;
    return edit ? edit->transaction : nullptr;
}

// Trimmed, because a form without a number would otherwise end in a blank.
QString TitleOf(const FormContent& content) {
    return (content.title + " " + content.number).trimmed();
}

// Takes the job over and prints one form at a time, so that the progress moves with each. A job
// that closes on the way ends the loop, but the progress display is still ended, and End has the
// last word on success.
bool PrintPages(std::span<const FormContent> forms, PrintJob&& printer) {
    PageJob job(std::move(printer));
    DoWorking(GetKXWinInstance(), int32_t(forms.size()), kTexts, int16_t(kTextPrinting), 1);
    for (size_t n = 0; n < forms.size() && job.IsOpen(); ++n) {
        job.Print(forms.subspan(n, 1));
        Percent(1);
    }
    EndWorking();
    return job.End();
}

// Payment receipts and bill payments are asked for first, because their templates come from
// classes of their own and not from GetFormStyle. Their record is a local that the style only
// points to; this works because the content is returned by value. No value means that the
// transaction has no printed form.
std::optional<FormContent> FormOf(CTransaction& transaction) {
    if (transaction.GetTViewType() == TVIEW_APPPAY) {
        CCustomStyle record = CPaymentReceiptStyle::CurrentTemplate();
        return CPaymentReceiptStyle(&record).ContentOf(transaction);
    }
    if (auto* payment = dynamic_cast<CBillPmtCheck*>(&transaction)) {
        CCustomStyle record = CBillPaymentStyle::TemplateFor(payment->GetTViewType());
        return CBillPaymentStyle(&record).ContentOf(*payment);
    }
    CFormStyle* style = transaction.GetFormStyle();
    return style ? std::optional(ContentOf(transaction, *style)) : std::nullopt;
}

// Which printer, and where on its paper.
PrintFormKind PrintKindOf(TViewType view) {
    // Bill payments by credit card count as those by check. A view without a template type gives
    // -1, which must not get as far as the table.
    const int32_t type = TemplateTypeOfView(view == TVIEW_BILLCCARD ? TVIEW_BILLCHECK : view);
    return type < 0 ? kFormOfNoKind : PrintFormKind(kPrintKindsOfTemplates[type]);
}

// Packing slips and pick lists only accompany a form. Printing one leaves the mark in place, since
// the form itself is still to be printed.
bool IsFormItself(int32_t kind) {
    return kind != kPrintInvoicePackingSlip && kind != kPrintPackingSlip && kind != kPrintPickList;
}

// What is on paper can't follow when somebody else's transaction takes its number.
void KeepNumber(CTransaction& transaction) {
    transaction.GetTEditHandle()->bits.word1 &= ~TEditBits::kAutomaticNumber;
}

// It is on paper now. What else was changed in the window stays unsaved, and the mark with it.
void TakeBackPrintMark(CTransaction& transaction) {
    if (!transaction.GetToPrintFlag()) return;
    // Asked before the mark is reset, so that the reset can't count as another change.
    const bool hasOtherChanges = transaction.HasChanged();
    if (FAILED(transaction.SetToPrintFlag(false))) return;
    // A transaction that was never saved has record number 0 and isn't saved on this account
    // either.
    if (transaction.GetRecNum() && !hasOtherChanges) transaction.SaveKeepEditing(false);
}

}  // namespace

// Returns 1 when the form was printed, but also when the user closed the preview without printing.
// 0 means that there is no transaction, that approval was refused, or that printing was cancelled
// or failed.
uint8_t CFormStyle::PrintForm(FormWinTag* window, TEditTag*, bool preview, bool pickList) {
    const int32_t kind = pickList ? int32_t(kPrintPickList) : m_printKind;
    CTransaction* transaction = TransactionIn(window);
    if (!transaction) return 0;
    if (preview && !PreviewForm(ContentOf(*transaction, *this, kind))) return 1;

    const FormPrintApproval request(window);
    if (!Approve<FormPrintApproval>::ApproveAll(&request).Succeeded()) return 0;
    // Built again and not taken from the preview, so that the paper shows the transaction as it
    // stands after the approval.
    const FormContent content = ContentOf(*transaction, *this, kind);
    if (!PrintForms({&content, 1}, TitleOf(content), transaction->GetTViewType())) return 0;
    KeepNumber(*transaction);
    if (IsFormItself(kind)) TakeBackPrintMark(*transaction);
    return 1;
}

bool WriteFormPDF(CTransaction& transaction, const char* path) {
    const std::optional<FormContent> content = FormOf(transaction);
    return content && WriteContentPDF(*content, path);
}

bool PreviewFormOf(CTransaction& transaction) {
    const std::optional<FormContent> content = FormOf(transaction);
    return content && PreviewForm(*content);
}

// Closing the preview without "Print" gives false, just as a failed print does. Unlike
// CFormStyle::PrintForm, this leaves number and mark alone.
bool PrintFormOf(CTransaction& transaction, bool preview) {
    const std::optional<FormContent> content = FormOf(transaction);
    return content && (!preview || PreviewForm(*content)) &&
           PrintForms({&*content, 1}, TitleOf(*content), transaction.GetTViewType());
}

bool WriteContentPDF(const FormContent& content, const char* path) {
    return PrintPages({&content, 1}, PrintJob(TitleOf(content), QString::fromUtf8(path)));
}

// False for a cancelled job as well as for a failed one, but only the failure brings a message:
// whoever cancels knows it already.
bool PrintForms(std::span<const FormContent> forms, const QString& title, TViewType view) {
    PrintJob job(title, PrintKindOf(view));
    if (job.IsCancelled()) return false;
    if (job.IsOpen() && PrintPages(forms, std::move(job))) return true;
    KXWarnMsgO(0, KX_HERE, HostText(kTexts, kTextNotPrinted));
    return false;
}

// Returns the masters whose forms were printed, all or none: if 8 of 7, 8 and 9 can't be opened,
// the result is 7 and 9, and after a cancelled print it is empty.
std::vector<uint32_t> PrintStoredForms(const std::vector<uint32_t>& masters, TViewType view) {
    std::vector<uint32_t> printed;
    std::vector<FormContent> forms;
    DoWorking(GetKXWinInstance(), int32_t(masters.size()), kTexts, int16_t(kTextPreparing), 1);
    for (const uint32_t master : masters) {
        Percent(1);
        CTransaction* transaction = CSalesOrderStatus::OpenTransaction(master, view);
        if (!transaction) continue;
        printed.push_back(master);
        forms.push_back(ContentOf(*transaction, *transaction->GetFormStyle()));
        // Only the content is kept, so no more than one transaction is open at a time, however
        // long the list.
        transaction->Destroy();
    }
    EndWorking();
    if (forms.empty() || !PrintForms(forms, FormText(HostText(kTextsViewNames, view)) + "s", view))
        printed.clear();
    return printed;
}

// Meant for the list that PrintStoredForms returns. The password check is off for the whole loop,
// so no path may leave it before PasswordEnable.
void TakeBackPrintMarks(const std::vector<uint32_t>& masters, TViewType view) {
    PasswordDisable();  // a mark is nothing that a closed period protects
    DoWorking(GetKXWinInstance(), int32_t(masters.size()), kTexts, int16_t(kTextMarking), 1);
    for (const uint32_t master : masters) {
        Percent(1);
        CTransaction* transaction = CSalesOrderStatus::OpenTransaction(master, view);
        if (!transaction) continue;
        // A transaction that can't be edited now, for instance because of a lock, keeps its mark
        // and is passed over without a message.
        if (LockReturnInfoType info; SUCCEEDED(transaction->CheckEditable(&info)))
            TakeBackPrintMark(*transaction);
        transaction->Destroy();
    }
    EndWorking();
    PasswordEnable();
}

void SaveAsPDF(HWND window, int32_t, int32_t) {
    CTransaction* transaction = TransactionIn(FormWinHandleFromWindow(window));
    if (!transaction || !transaction->GetFormStyle()) return;
    const QString title = TitleOf(ContentOf(*transaction, *transaction->GetFormStyle()));
    // The title becomes a file name, and a form number may hold characters that file names can't.
    const Util::TString name = FileSystem::SanitizePDFFileName((title + ".pdf").toUtf8());
    const Util::TString file = AskForNewFile(HostText(kTexts, kTitleSaveAsPdf), name, "PDF files (*.pdf)");
    if (file.IsEmpty()) return;
    // The number is kept only once the file exists; after a failure it remains as it was.
    if (WriteFormPDF(*transaction, file)) return KeepNumber(*transaction);
    KXWarnMsgO(0, KX_HERE, HostText(kTexts, kTextNotWritten), false, file);
}
