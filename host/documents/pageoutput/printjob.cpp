/*
 * Opens a paged device for a job and brings what was painted on it to a printer or into a PDF
 * file. The constructor decides where: PDF output that is switched on comes first, then a file in
 * place of the printer where there is no screen, then the dialog. The device exists only if that
 * worked, so callers test IsOpen before they paint, and end their painter before End. The PDF
 * settings and the last file are shared by all jobs of the program.
 */
#include "host/documents/pageoutput/printjob.h"

#include <unistd.h>

#include <QApplication>
#include <QDialogButtonBox>
#include <QFileInfo>
#include <QLibrary>
#include <QPdfWriter>
#include <QPrintDialog>
#include <QPrinter>
#include <QPushButton>
#include <algorithm>

#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/session.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storesettings/printalignment.h"
#include "host/documents/pageoutput/qtapplication.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/files.h"
#include "host/ground/baseruntime/text.h"

namespace {

struct PdfState {
    bool isOn = false;
    std::string path, lastFile;
};
PdfState& Pdf() {
    static PdfState state;
    return state;
}

QString FileName(const QString& title) {
    return QString(FileSystem::SanitizePDFFileName(title.toUtf8()).c_str()) + ".pdf";
}

QString PathOfPdf(const QString& title) {
    const QString path = QString::fromStdString(Pdf().path);
    // Without a path the file goes to the temporary folder; the process number in front keeps two
    // running programs from writing to the same one.
    if (path.isEmpty())
        return QString::fromStdString(UserTemporaryFolder()) + QString::number(getpid()) + FileName(title);
    return QFileInfo(path).isDir() ? path + "/" + FileName(title) : path;
}

QString PathBesideCompany(const QString& title) {
    const CompanyFile* company = CompanyFile::Current();
    const QString folder = company ? QFileInfo(QString::fromStdString(company->Path())).path() : QString(".");
    return folder + "/" + FileName(title);
}

}  // namespace

QPageSize PaperSize() {
    const Util::TString country = ApplicationCDS::GetInstance()->GetCountryCode();
    return QPageSize(country == "US" || country == "CA" ? QPageSize::Letter : QPageSize::A4);
}

PrintJob::PrintJob(const QString& title, PrintFormKind kind) {
    NeedQtApplication();
    if (Pdf().isOn) {
        OpenFile(title, PathOfPdf(title));
    } else if (QGuiApplication::platformName() == "offscreen" &&
               !KillSwitchHelper::IsFeatureEnabled("PRINTING", "AskOffScreen")) {
        // This file stands in for the printer: with kPrinter as its goal it takes the alignment
        // and obeys Refuses in End, though it is committed like any other file.
        OpenFile(title, PathBesideCompany(title));
        m_goal = kPrinter;
        TakeAlignment(kind);
    } else {
        AskForPrinter(title, kind);
    }
}
PrintJob::PrintJob(const QString& title, const QString& path) {
    NeedQtApplication();
    OpenFile(title, path);
}

void PrintJob::OpenFile(const QString& title, const QString& path) {
    constexpr int kDotsPerInch = 1200;
    m_file = std::make_unique<QSaveFile>(path);
    // On failure m_file stays set while m_device stays null; IsCancelled tells a fault from a
    // cancelled dialog by that.
    if (!m_file->open(QIODevice::WriteOnly)) return;
    auto writer = std::make_unique<QPdfWriter>(m_file.get());
    writer->setPageSize(PaperSize());
    writer->setResolution(kDotsPerInch);
    writer->setCreator("Brennick");
    writer->setTitle(title);
    m_device = std::move(writer);
    m_dotsPerInch = kDotsPerInch;
}

// A file that goes to others has no paper of its own, and is left as it is laid out.
void PrintJob::TakeAlignment(PrintFormKind kind) {
    // Alignments count 25,400 to the inch, and a point is 1/72 inch, about 352.8 of them: 3,528 to
    // the right shifts the page by 10 points.
    constexpr double kPoint = 25'400.0 / 72;
    const PrintAlignment alignment = PrintAlignment::Of(kind);
    m_shift = QPointF(alignment.right, alignment.down) / kPoint;
}

namespace {

// A result of its own beside Rejected (0) and Accepted (1), so that AskForPrinter can tell the
// button from an answer.
constexpr int kAlign = QDialog::Accepted + 1;

// For a moment after a question or a preview no window is active. Without an owner the dialog would leave the
// windows behind it to work on.
QWidget* OwnerOfDialog() {
    if (QWidget* active = QApplication::activeWindow()) return active;
    const QWidgetList windows = QApplication::topLevelWidgets();
    const auto program = std::ranges::find_if(
        windows, [](const QWidget* window) { return window->isVisible() && !window->parentWidget(); });
    return program == windows.end() ? nullptr : *program;
}

// The window for the alignment is one of ours, and can't be reached below this dialog.
int AnswerTo(QPrinter& printer, PrintFormKind kind) {
    QPrintDialog dialog(&printer, OwnerOfDialog());
    dialog.setWindowTitle((QString("Print ") + PrintedForms::NameOf(kind).c_str()).trimmed());
    auto* buttons = dialog.findChild<QDialogButtonBox*>();
    if (kind != kFormOfNoKind && buttons) {
        const QPushButton* align = buttons->addButton("&Align...", QDialogButtonBox::ActionRole);
        QObject::connect(align, &QPushButton::clicked, [&dialog] { dialog.done(kAlign); });
    }
    // Returns at once; the loop below keeps the program's messages going until an answer, or
    // Align, hides the dialog.
    dialog.open();
    // All pages come, whatever is chosen there.
    if (auto* range = dialog.findChild<QWidget*>("gbPrintRange")) range->hide();
    MessageLoop::RunUntil([&] { return !dialog.isVisible(); });
    return dialog.result();
}

}  // namespace

void PrintJob::AskForPrinter(const QString& title, PrintFormKind kind) {
    auto printer = std::make_unique<QPrinter>(QPrinter::HighResolution);
    PrinterSetup setup = PrintedForms::SetupOf(kind);
    if (setup.printer[0]) printer->setPrinterName(setup.printer);
    printer->setPageSize(PaperSize());
    printer->setDocName(title);
    int answer = AnswerTo(*printer, kind);
    // Each round of aligning is followed by a fresh dialog on the same printer object, until the
    // user prints or cancels.
    for (; answer == kAlign; answer = AnswerTo(*printer, kind)) PrintedForms::Align(kind);
    if (answer != QDialog::Accepted) return;
    TakeAlignment(kind);
    Util::CopyText(setup.printer, sizeof setup.printer, printer->printerName().toUtf8().constData());
    // An empty name is not kept, so the printer remembered for this kind stays.
    if (setup.printer[0]) PrintedForms::Keep(kind, setup);
    if (const QString path = printer->outputFileName(); !path.isEmpty()) {
        m_goal = kFileInItsPlace;
        OpenFile(title, path);
        if (!m_device) return;
        m_device->setPageSize(printer->pageLayout().pageSize());
        m_device->setPageOrientation(printer->pageLayout().orientation());
        return;
    }
    printer->setFullPage(kind == kFormOfChecks ||
                         kind == kFormOfLabels);  // they are measured from the sheet's edge
    m_dotsPerInch = printer->resolution();
    m_goal = kPrinter;
    m_device = std::move(printer);
}

// Qt hands the pages over and doesn't look at the answer.
static bool HasPrinterRefused() {
    constexpr int kVersion = 2, kFirstError = 0x400;
    // Looked up once; where the cups library can't be loaded the pointer is null and no refusal is
    // reported.
    static const auto lastAnswer =
        reinterpret_cast<int (*)()>(QLibrary::resolve("cups", kVersion, "cupsLastError"));
    return lastAnswer && lastAnswer() >= kFirstError;
}

bool PrintJob::End() {
    if (!m_device) return false;
    // The writer refers to m_file, and a printer's job is closed with its object, so the device
    // goes before the commit and before cups is asked.
    m_device.reset();
    if (m_goal == kPrinter && KillSwitchHelper::IsFeatureEnabled("PRINTING", "Refuses")) return false;
    if (!m_file) return !HasPrinterRefused();
    // By itself the commit misses that the last piece found no room on the disk.
    if (!m_file->flush() || !m_file->commit()) return false;
    Pdf().lastFile = m_file->fileName().toStdString();
    return true;
}

void PdfOutput::Begin() {
    Pdf().isOn = true;
}
void PdfOutput::End() {
    Pdf().isOn = false;
    // The path goes too, so the next Begin without SetPath writes to the temporary folder;
    // lastFile stays to be asked for.
    Pdf().path.clear();
}
void PdfOutput::SetPath(const char* path) {
    Pdf().path = PlainPath(path);
}
const std::string& PdfOutput::GetLastFile() {
    return Pdf().lastFile;
}
