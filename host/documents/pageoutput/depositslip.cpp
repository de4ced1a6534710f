/*
 * Prints a bank deposit on paper, in two forms. PrintDepositSlip draws the boxes for the teller
 * directly with the painter on the upper part of the first page and lets FormPages lay out the
 * summary table below them, over as many pages as it takes. PrintDepositSummary prints the table
 * alone, under a full head. Both get the table from SummaryOf, which turns the records into a
 * FormContent; they differ in how they fill its head and in `top`, which keeps the table clear of
 * the teller's part.
 */
#include "host/documents/pageoutput/depositslip.h"

#include "host/documents/pageoutput/pagejob.h"
#include "host/documents/pageoutput/placedtext.h"

namespace {

// All measures are points.
constexpr double kLine = 17, kGap = 14, kSlipHeight = 220;
// Six to a column puts the 18 checks of kMostChecks in columns 0 to 2 and leaves column 3 to the
// totals.
constexpr int32_t kChecksInColumn = 6;

// simplified() also turns line breaks inside a text into single spaces, so what comes from a
// record stays one paragraph.
QString TextOf(const char* text) {
    return QString::fromUtf8(text).simplified();
}

// The upper part, for the teller.
class TellersSlip {
  public:
    TellersSlip(QPainter& painter, double width) : m_painter(painter), m_width(width) {}

    void Draw(const DepositSlip& slip) const {
        DrawHead(slip);
        DrawChecks(slip);
        DrawTotals(slip);
        m_painter.setPen(QPen(QColor(Look::kText), 0.5, Qt::DashLine));
        m_painter.drawLine(
            QLineF(-FormPages::kMargin, kSlipHeight, m_width + FormPages::kMargin, kSlipHeight));
    }

  private:
    void Put(double left, double top, double width, const QString& text, const PlacedFace& face = {},
             int side = Qt::AlignLeft) const {
        PutInPlace(m_painter, {left, top, width, kLine}, text, face, side | Qt::AlignVCenter);
    }

    void DrawHead(const DepositSlip& slip) const {
        constexpr PlacedFace kCompany{15, true}, kTitle{15, false, Look::kTitle};
        const double left = m_width * 0.7;
        PutInPlace(m_painter, {0, 0, left, 1.5 * kLine}, TextOf(slip.company), kCompany);
        PutInPlace(m_painter, {left, 0, m_width - left, 1.5 * kLine}, "Deposit Slip", kTitle, Qt::AlignRight);
        Put(0, 1.5 * kLine, left, TextOf(slip.account));
        Put(left, 1.5 * kLine, m_width - left, TextOf(slip.date), {9, true}, Qt::AlignRight);
    }

    // One of the four columns of the slip: what it is, and a box with the figure.
    void Box(int32_t column, int32_t row, const QString& label, const QString& figure,
             bool isStrong = false) const {
        constexpr int32_t kColumns = 4;
        constexpr double kFirst = 4 * kLine, kInset = 3;
        // Four boxes and three gaps fill the width exactly: at 540 points a box is 554 / 4 - 14 =
        // 124.5 wide, and the last one begins at 415.5 and ends at 540.
        const double width = (m_width + kGap) / kColumns - kGap, left = column * (width + kGap);
        const double top = kFirst + row * kLine, room = width - 2 * kInset;
        const PlacedFace face{9, isStrong};
        const double figureWidth = std::min(PlacedWidth(figure, face) + kInset, room * 0.8);
        m_painter.setPen(QPen(QColor(Look::kText), 0.5));
        m_painter.drawRect(QRectF(left, top, width, kLine));
        Put(left + kInset, top, room - figureWidth, label, face);
        Put(left + kInset + room - figureWidth, top, figureWidth, figure, face, Qt::AlignRight);
    }

    void DrawChecks(const DepositSlip& slip) const {
        Put(0, 3 * kLine, m_width, "Checks, by their numbers", {7.5, false, Look::kLabel});
        // Boxes are drawn for absent checks too, so the slip has the same shape for two checks as
        // for 18.
        for (int32_t n = 0; n < DepositSlip::kMostChecks; ++n) {
            const DepositSlip::Check check =
                size_t(n) < slip.checks.size() ? slip.checks[size_t(n)] : DepositSlip::Check();
            Box(n / kChecksInColumn, n % kChecksInColumn, TextOf(check.number), TextOf(check.amount));
        }
    }

    void DrawTotals(const DepositSlip& slip) const {
        constexpr int32_t kColumn = DepositSlip::kMostChecks / kChecksInColumn;
        const std::pair<const char*, const char*> boxes[] = {{"Items", slip.itemCount},
                                                             {"Cash", slip.cash},
                                                             {"Subtotal", slip.subtotal},
                                                             {"Less cash", slip.cashBack}};
        int32_t row = 0;
        for (const auto& [label, figure] : boxes) Box(kColumn, row++, label, TextOf(figure));
        Box(kColumn, kChecksInColumn - 1, "TOTAL", TextOf(slip.total), true);
    }

    QPainter& m_painter;
    const double m_width;
};

FormContent SummaryOf(const DepositSlip& slip) {
    FormContent content;
    for (const char* title : {"Chk No.", "PmtMethod", "Rcd From", "Memo", "Amount"})
        content.columns.push_back({title});
    content.columns.back().isFigure = true;
    for (const DepositSlip::Row& row : slip.rows) {
        FormContent::Line& line = content.lines.emplace_back();
        // In the order of the titles above, since FormPages finds a cell by the index of its
        // column.
        for (const char* cell : {row.number.c_str(), row.method.c_str(), row.receivedFrom.c_str(),
                                 row.memo.c_str(), row.amount.c_str()})
            line.cells.push_back(TextOf(cell));
        line.carried = TextOf(row.carried);
    }
    // Compares addresses, so `total` has to stay a reference: a copy would never match the last
    // one, and no total would stand out.
    for (const DepositSlip::Row& total : slip.totals)
        content.totals.push_back({TextOf(total.memo), TextOf(total.amount), &total == &slip.totals.back()});
    return content;
}

}  // namespace

bool PrintDepositSlip(const DepositSlip& slip) {
    PageJob job(PrintJob("Deposit Slip", kFormOfDepositSlips));
    if (!job.IsOpen()) return false;
    FormContent summary = SummaryOf(slip);
    // A `top` above 0 (here 220 + 14 = 234 points) also makes FormPages choose its short head,
    // with the company on the left and the title on the right; the two texts set next go there.
    summary.top = kSlipHeight + kGap;
    summary.company = TextOf(slip.summaryTitle);
    summary.title = TextOf(slip.printedOn);
    const FormPages pages({&summary, 1}, job.Room());
    for (int page = 0; page < pages.Count(); ++page) {
        QPainter& painter = job.NextPage();
        if (page == 0) TellersSlip(painter, job.Room().width()).Draw(slip);
        pages.Paint(painter, page);
    }
    return job.End();
}

bool PrintDepositSummary(const DepositSlip& slip) {
    FormContent summary = SummaryOf(slip);
    summary.company = TextOf(slip.company);
    summary.title = "Deposit Summary";
    // The head of the first page doesn't show `number`; it follows the title on the pages after
    // that.
    summary.number = TextOf(slip.date);
    summary.terms = {{"", TextOf(slip.summaryTitle)}};
    PageJob job(PrintJob(summary.title, kFormOfDepositSummaries));
    if (job.IsOpen()) job.Print({&summary, 1});
    return job.End();
}
