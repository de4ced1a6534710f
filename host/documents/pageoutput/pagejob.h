#pragma once
// Papers on their way to a printer or a file, one after the other in one job. Whoever has places of his own
// on a sheet, as a check has, paints there himself.
//
//   PageJob job(PrintJob("Invoice 1043"));
//   job.Print({&content, 1});
//   return job.End();

#include "host/documents/pageoutput/formpages.h"
#include "host/documents/pageoutput/printjob.h"

class PageJob {
  public:
    static constexpr double kWholeSheet = 0;

    explicit PageJob(PrintJob job, double margin = FormPages::kMargin);  // in points

    bool IsOpen() const { return m_painter.isActive(); }
    const PrintJob& Job() const { return m_job; }
    QSizeF Room() const { return m_room; }  // between the margins, in points

    void Print(std::span<const FormContent> parts);  // of one paper
    QPainter& NextPage();                            // a unit is a point
    bool End();                                      // false: nothing was printed

  private:
    PrintJob m_job;
    QPainter m_painter;
    QSizeF m_room;
    bool m_isEmpty = true;
};
