/*
 * Joins a print job to one painter and feeds it laid-out pages. The constructor makes the
 * painter's unit a point before anything is drawn, and End finishes the painter before the job,
 * which needs its device released.
 */
#include "host/documents/pageoutput/pagejob.h"

PageJob::PageJob(PrintJob job, double margin) : m_job(std::move(job)) {
    constexpr double kPointsPerInch = 72;
    if (!m_job.IsOpen()) return;
    m_job.Device().setPageMargins(QMarginsF() + margin, QPageLayout::Point);
    m_room = m_job.Device().pageLayout().paintRect(QPageLayout::Point).size();
    if (!m_painter.begin(&m_job.Device())) return;
    m_painter.scale(m_job.DotsPerInch() / kPointsPerInch, m_job.DotsPerInch() / kPointsPerInch);
    m_painter.translate(m_job.Shift());
}

QPainter& PageJob::NextPage() {
    // The device already stands on its first page.
    if (!std::exchange(m_isEmpty, false)) m_job.Device().newPage();
    return m_painter;
}

void PageJob::Print(std::span<const FormContent> parts) {
    const FormPages pages(parts, m_room);
    for (int page = 0; page < pages.Count(); ++page) pages.Paint(NextPage(), page);
}

bool PageJob::End() {
    return IsOpen() && !m_isEmpty && m_painter.end() && m_job.End();
}
