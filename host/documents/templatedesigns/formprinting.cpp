#include "host/documents/templatedesigns/formprinting.h"

#include "host/documents/pageoutput/printjob.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/formpages.h"
#include "host/documents/templatedesigns/formpreview.h"
#include "host/documents/templatedesigns/formprintapproval.h"
#include "host/documents/templatedesigns/saveaspdf.h"
#include "host/ground/base/notify.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"

namespace {

constexpr int16_t kTexts = 2105;
enum TextNumber : int16_t { kTitleSaveAsPdf = 1, kTextNotWritten = 2, kTextNotPrinted = 3 };

CTransaction* TransactionIn(FormWinTag* window) {
    const TEditTag* edit = window ? GetFormsLibrary().TEditOfWindow(window) : nullptr;
    return edit ? edit->transaction : nullptr;
}

QString TitleOf(const FormContent& content) {
    return (content.title + " " + content.number).trimmed();
}

bool PrintPages(const FormContent& content, PrintJob&& job) {
    job.Device().setPageMargins(QMarginsF() + FormPages::kMargin, QPageLayout::Point);
    const FormPages pages(content, job.Device().pageLayout().paintRect(QPageLayout::Point).size());
    QPainter painter;
    if (!painter.begin(&job.Device())) return false;
    constexpr double kPointsPerInch = 72;
    painter.scale(job.DotsPerInch() / kPointsPerInch, job.DotsPerInch() / kPointsPerInch);
    for (int page = 0; page < pages.Count(); ++page) {
        if (page > 0) job.Device().newPage();
        pages.Paint(painter, page);
    }
    return painter.end() && job.End();
}

bool IsFormItself(int32_t kind) {
    return kind != kPrintInvoicePackingSlip && kind != kPrintPackingSlip && kind != kPrintPickList;
}

// It is on paper now. What else was changed in the window stays unsaved, and the mark with it.
void TakeBackPrintMark(CTransaction& transaction) {
    if (!transaction.GetToPrintFlag()) return;
    const bool hasOtherChanges = transaction.HasChanged();
    if (FAILED(transaction.SetToPrintFlag(false))) return;
    if (transaction.GetRecNum() && !hasOtherChanges) transaction.SaveKeepEditing(false);
}

}  // namespace

uint8_t CFormStyle::PrintForm(FormWinTag* window, TEditTag*, bool preview, bool pickList) {
    const int32_t kind = pickList ? int32_t(kPrintPickList) : m_printKind;
    CTransaction* transaction = TransactionIn(window);
    if (!transaction) return 0;
    if (preview && !PreviewForm(ContentOf(*transaction, *this, kind))) return 1;

    const FormPrintApproval request(window);
    if (!Approve<FormPrintApproval>::ApproveAll(&request).Succeeded()) return 0;
    const FormContent content = ContentOf(*transaction, *this, kind);
    PrintJob job(TitleOf(content));
    if (!job.IsOpen()) return 0;
    if (!PrintPages(content, std::move(job))) {
        KXWarnMsgO(0, KX_HERE, HostText(kTexts, kTextNotPrinted));
        return 0;
    }
    if (IsFormItself(kind)) TakeBackPrintMark(*transaction);
    return 1;
}

bool WriteFormPDF(CTransaction& transaction, const char* path) {
    CFormStyle* style = transaction.GetFormStyle();
    if (!style) return false;
    const FormContent content = ContentOf(transaction, *style);
    PrintJob job(TitleOf(content), QString::fromUtf8(path));
    return job.IsOpen() && PrintPages(content, std::move(job));
}

void SaveAsPDF(HWND window, int32_t, int32_t) {
    CTransaction* transaction = TransactionIn(FormWinHandleFromWindow(window));
    if (!transaction || !transaction->GetFormStyle()) return;
    const QString name = TitleOf(ContentOf(*transaction, *transaction->GetFormStyle())) + ".pdf";
    const Util::TString file =
        AskForNewFile(HostText(kTexts, kTitleSaveAsPdf), name.toUtf8(), "PDF files (*.pdf)");
    if (file.IsEmpty() || WriteFormPDF(*transaction, file)) return;
    KXWarnMsgO(0, KX_HERE, HostText(kTexts, kTextNotWritten), false, file);
}
