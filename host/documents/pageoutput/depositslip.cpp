#include "host/documents/pageoutput/depositslip.h"

#include <QFontMetricsF>
#include <QPainter>

#include "host/documents/pageoutput/printjob.h"

namespace {

// All measures are points.
constexpr double kPointsPerInch = 72, kMargin = 30, kLine = 17, kGap = 14, kSlipHeight = 250;
constexpr int kText = 9, kHeading = 14;
constexpr int32_t kChecksInColumn = 6;

class SlipPage {
  public:
    explicit SlipPage(PrintJob& job) : m_device(job.Device()), m_painter(&m_device) {
        const double dots = job.DotsPerInch() / kPointsPerInch;
        m_painter.scale(dots, dots);
        m_painter.setPen(QPen(Qt::black, 0.5));
        m_width = m_device.width() / dots - 2 * kMargin;
        m_bottom = m_device.height() / dots - kMargin;
    }

    bool Draw(const DepositSlip& slip) {
        DrawHead(slip);
        DrawChecks(slip);
        DrawTotals(slip);
        m_painter.setPen(QPen(Qt::black, 0.5, Qt::DashLine));
        m_painter.drawLine(QLineF(0, kSlipHeight, m_width + 2 * kMargin, kSlipHeight));
        m_painter.setPen(QPen(Qt::black, 0.5));
        DrawSummary(slip);
        return m_painter.end();
    }

  private:
    static constexpr double kInset = 3;

    void Use(int size, bool isBold) {
        QFont font("Noto Sans");
        font.setPixelSize(size);
        font.setBold(isBold);
        m_painter.setFont(font);
    }

    // A text on the left is cut where its room ends; a figure never is.
    void Write(double left, double top, double width, const char* text, Qt::Alignment side = Qt::AlignLeft) {
        const QRectF room(kMargin + left + kInset, top, width - 2 * kInset, kLine);
        QString shown = QString(text).simplified();
        if (side == Qt::AlignLeft)
            shown = QFontMetricsF(m_painter.font()).elidedText(shown, Qt::ElideRight, room.width());
        m_painter.drawText(room, int(side | Qt::AlignVCenter) | Qt::TextDontClip, shown);
    }

    // One of the four columns of the slip: what it is, and a box with the figure.
    void Box(int32_t column, int32_t row, const char* label, const char* figure) {
        constexpr int32_t kColumns = 4;
        constexpr double kFirst = kMargin + 4 * kLine;
        const double width = (m_width + kGap) / kColumns - kGap, left = column * (width + kGap);
        const double top = kFirst + row * kLine;
        const double figureWidth = QFontMetricsF(m_painter.font()).horizontalAdvance(figure) + 2 * kInset;
        m_painter.drawRect(QRectF(kMargin + left, top, width, kLine));
        Write(left, top, width - figureWidth, label);
        Write(left, top, width, figure, Qt::AlignRight);
    }

    void DrawHead(const DepositSlip& slip) {
        Use(kHeading, true);
        Write(0, kMargin, m_width * 2 / 3, slip.company);
        Write(0, kMargin, m_width, "DEPOSIT SLIP", Qt::AlignRight);
        Use(kText, false);
        Write(0, kMargin + kLine, m_width * 2 / 3, slip.account);
        Write(0, kMargin + kLine, m_width, slip.date, Qt::AlignRight);
    }

    void DrawChecks(const DepositSlip& slip) {
        Write(0, kMargin + 3 * kLine, m_width, "Checks, by their numbers");
        for (int32_t n = 0; n < DepositSlip::kMostChecks; ++n) {
            const DepositSlip::Check check =
                size_t(n) < slip.checks.size() ? slip.checks[size_t(n)] : DepositSlip::Check();
            Box(n / kChecksInColumn, n % kChecksInColumn, check.number, check.amount);
        }
    }

    void DrawTotals(const DepositSlip& slip) {
        constexpr int32_t kColumn = DepositSlip::kMostChecks / kChecksInColumn;
        const std::pair<const char*, const char*> boxes[] = {{"Items", slip.itemCount},
                                                             {"Cash", slip.cash},
                                                             {"Subtotal", slip.subtotal},
                                                             {"Less cash", slip.cashBack}};
        int32_t row = 0;
        for (const auto& [label, figure] : boxes) Box(kColumn, row++, label, figure);
        Use(kText, true);
        Box(kColumn, kChecksInColumn - 1, "TOTAL", slip.total);
    }

    void DrawRow(const DepositSlip::Row& row) {
        if (m_top + kLine > m_bottom) {
            m_device.newPage();
            m_top = kMargin;
        }
        const std::pair<const char*, double> cells[] = {
            {row.number, 0.12}, {row.method, 0.14}, {row.receivedFrom, 0.3}, {row.memo, 0.28}};
        double left = 0;
        for (const auto& [text, share] : cells) {
            Write(left, m_top, m_width * share, text);
            left += m_width * share;
        }
        Write(left, m_top, m_width - left, row.amount, Qt::AlignRight);
        m_top += kLine;
    }

    void DrawRule() { m_painter.drawLine(QLineF(kMargin, m_top, kMargin + m_width, m_top)); }

    void DrawSummary(const DepositSlip& slip) {
        m_top = kSlipHeight + kLine;
        Use(kText, true);
        Write(0, m_top, m_width * 5 / 6, slip.summaryTitle);
        Write(0, m_top, m_width, slip.printedOn, Qt::AlignRight);
        m_top += kLine + kGap;
        DrawRow({"Chk No.", "PmtMethod", "Rcd From", "Memo", "Amount"});
        DrawRule();
        Use(kText, false);
        for (const DepositSlip::Row& row : slip.rows) DrawRow(row);
        DrawRule();
        Use(kText, true);
        for (const DepositSlip::Row& row : slip.totals) DrawRow(row);
    }

    QPagedPaintDevice& m_device;
    QPainter m_painter;
    double m_width = 0, m_bottom = 0, m_top = 0;
};

}  // namespace

bool PrintDepositSlip(const DepositSlip& slip) {
    PrintJob job("Deposit Slip");
    return job.IsOpen() && SlipPage(job).Draw(slip) && job.End();
}
