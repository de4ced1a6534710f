#pragma once
// A print job: pages on their way to a printer or into a PDF file. Whoever lays out the pages paints on its
// device; where they go is decided here, once for everything that prints.
//
//   PrintJob job("Invoice 1043");
//   if (!job.IsOpen()) return false;        the user has cancelled
//   QPainter painter(&job.Device());
//   …
//   painter.end();
//   return job.End();

#include <QPageSize>
#include <QPagedPaintDevice>
#include <QSaveFile>
#include <memory>
#include <string>

#include "host/documents/pageoutput/pdfoutput.h"
#include "host/documents/pageoutput/printforms.h"

QPageSize PaperSize();  // on which the company writes: letter in North America, else A4

class PrintJob {
  public:
    // To the file that is set for PDF output, else to the printer that the user chooses. Where nobody can be
    // asked it becomes a PDF file beside the company, unless the settings say [PRINTING] AskOffScreen. With
    // [PRINTING] Refuses the printer takes nothing.
    explicit PrintJob(const QString& title, PrintFormKind kind = kFormOfNoKind);
    PrintJob(const QString& title, const QString& path);  // into that PDF file

    bool IsOpen() const { return m_device != nullptr; }
    bool IsCancelled() const { return !m_device && !m_file; }            // not open, and not for a fault
    bool IsDivertedToFile() const { return m_goal == kFileInItsPlace; }  // by the user
    QPagedPaintDevice& Device() { return *m_device; }
    int DotsPerInch() const { return m_dotsPerInch; }
    QPointF Shift() const { return m_shift; }  // of everything on the page, in points: as the user aligned it
    bool End();  // false: the pages are not written, and a file of that name is as it was

  private:
    void OpenFile(const QString& title, const QString& path);
    void AskForPrinter(const QString& title, PrintFormKind kind);
    void TakeAlignment(PrintFormKind kind);

    std::unique_ptr<QSaveFile> m_file;  // null: a printer
    std::unique_ptr<QPagedPaintDevice> m_device;
    int m_dotsPerInch = 0;
    QPointF m_shift;
    enum Goal : uint8_t { kFile, kPrinter, kFileInItsPlace } m_goal = kFile;
};
