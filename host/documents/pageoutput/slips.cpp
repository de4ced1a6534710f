#include "host/documents/pageoutput/slips.h"

#include <QFontMetricsF>
#include <QPainter>
#include <QTextOption>

#include "host/documents/pageoutput/printjob.h"
#include "host/documents/pageoutput/qtapplication.h"
#include "host/documents/pageoutput/slippictures.h"

namespace {

// All measures are points.
constexpr double kPointsPerInch = 72, kMargin = 30, kLine = 14, kInset = 3, kCheckHeight = 252;
constexpr int kText = 9, kLarge = 11, kTitle = 18;
constexpr QRgb kShade = 0xEEEEEE;

// Lays the pages out, for a job or for the screen.
class SlipPages {
  public:
    explicit SlipPages(std::deque<QPicture>& pictures) : m_pictures(&pictures) {
        Measure(PaperSize().size(QPageSize::Point));
    }
    explicit SlipPages(PrintJob& job) : m_job(&job) {
        if (!job.IsOpen() || !painter.begin(&job.Device())) return;
        const double dots = job.DotsPerInch() / kPointsPerInch;
        painter.scale(dots, dots);
        Measure(QSizeF(job.Device().width(), job.Device().height()) / dots);
    }

    void Draw(const PaperCheck& check) {
        BeginPage();
        DrawFace(check);
        m_top = kCheckHeight + kLine;
        Use(kText, true);
        Write(0, m_top, m_width / 2, check.payee);
        Write(m_width / 2, m_top, m_width / 2,
              QString("%1   %2   %3")
                  .arg(check.account.c_str(), check.date.c_str(), check.number.c_str())
                  .toUtf8(),
              true);
        m_top += 1.5 * kLine;
        DrawTable(check.voucher, (m_bottom - m_top) / (PaperCheck::kVoucherRows + 4));
        Use(kText, false);
        painter.drawText(QRectF(kMargin + kInset, m_top + kLine, m_width - 2 * kInset, 3 * kLine),
                         Qt::TextWordWrap, check.message.c_str());
    }

    void Draw(const PaperSlip& slip) {
        constexpr double kAddressee = 8 * kLine, kTable = 15 * kLine, kFactLabel = 70;
        BeginPage();
        const double right = m_width * 0.58;
        Use(kTitle, true);
        Write(0, kMargin, m_width, slip.title, true);
        Write(m_width * 0.4, kMargin + kAddressee, m_width * 0.18, slip.stamp);
        Use(kText, false);
        WriteLines(0, kMargin, right, slip.company);
        Write(0, kMargin + kAddressee - kLine, m_width * 0.4, slip.addresseeLabel);
        WriteLines(0, kMargin + kAddressee, m_width * 0.4, slip.addressee);
        if (!slip.memo.IsEmpty())
            Write(0, kMargin + kTable - kLine, m_width, Util::TString("Memo: ") + slip.memo);
        double top = kMargin + 3 * kLine;
        for (const PaperTable::Fact& fact : slip.facts) {
            Write(right, top, kFactLabel, fact.label);
            Write(right + kFactLabel, top, m_width - right - kFactLabel, fact.value, true);
            top += kLine;
        }
        Use(kLarge, true);
        Write(0, kMargin + kTable, m_width, slip.heading);
        m_top = kMargin + kTable + 1.5 * kLine;
        DrawTable(slip.table, kLine);
    }

    void DrawLabels(const std::vector<Util::TString>& addresses) {
        constexpr size_t kAcross = 3, kDown = 10;
        const double width = m_width / kAcross, height = (m_bottom - kMargin) / kDown;
        for (size_t n = 0; n < addresses.size(); ++n) {
            const size_t place = n % (kAcross * kDown);
            if (place == 0) BeginPage();
            Use(kText, false);
            WriteLines(double(place % kAcross) * width, kMargin + double(place / kAcross) * height, width,
                       addresses[n]);
        }
    }

    QPainter painter;
    bool isEmpty = true;

  private:
    void Measure(QSizeF sheet) {
        m_width = sheet.width() - 2 * kMargin;
        m_bottom = sheet.height() - kMargin;
    }

    void BeginPage() {
        const bool isFirst = std::exchange(isEmpty, false);
        if (m_pictures) {
            if (!isFirst) painter.end();
            painter.begin(&m_pictures->emplace_back());
        } else if (!isFirst) {
            m_job->Device().newPage();
        }
        painter.setPen(QPen(Qt::black, 0.5));
        m_top = kMargin;
    }

    void Use(int size, bool isBold) {
        QFont font("Noto Sans");
        font.setPixelSize(size);
        font.setBold(isBold);
        painter.setFont(font);
    }

    // A text on the left is cut where its room ends; a figure never is.
    void Write(double left, double top, double width, const char* text, bool isRight = false) {
        const QRectF room(kMargin + left + kInset, top, width - 2 * kInset, kLine);
        QString shown = QString(text).replace('\n', ' ');
        if (!isRight) shown = QFontMetricsF(painter.font()).elidedText(shown, Qt::ElideRight, room.width());
        painter.drawText(
            room, int((isRight ? Qt::AlignRight : Qt::AlignLeft) | Qt::AlignVCenter) | Qt::TextDontClip,
            shown);
    }

    void WriteLines(double left, double top, double width, const char* text) {
        for (const QString& line : QString(text).split('\n', Qt::SkipEmptyParts)) {
            Write(left, top, width, line.trimmed().toUtf8());
            top += kLine;
        }
    }

    void Rule(double left, double top, double width) {
        painter.drawLine(QLineF(kMargin + left, top, kMargin + left + width, top));
    }

    void DrawFace(const PaperCheck& check) {
        constexpr double kPayee = 96, kWords = 120, kAddress = 144, kMemo = 224, kIndent = 92, kFigure = 120;
        Use(kText, false);
        Write(0, kPayee, kIndent, "Pay to the order of");
        Use(check.isLarge ? kLarge : kText, false);
        WriteLines(0, kLine, m_width / 2, check.company);
        Write(0, kMargin + 2 * kLine, m_width, check.date, true);
        QString words = check.words.c_str();
        while (words.endsWith('*') &&
               QFontMetricsF(painter.font()).horizontalAdvance(words) > m_width - 2 * kInset)
            words.chop(2);
        Write(0, kWords, m_width, words.toUtf8());
        Rule(0, kWords + kLine, m_width);
        WriteLines(kIndent, kAddress, m_width / 2, check.address);
        Write(0, kMemo, kIndent, "Memo");
        Write(kIndent / 2, kMemo, m_width / 2, check.memo);
        Rule(m_width * 0.64, kMemo + kLine, m_width * 0.36);  // for the signature
        Use(kLarge, true);
        Write(0, kMargin, m_width, check.number, true);
        Write(kIndent, kPayee, m_width - kIndent - kFigure, check.payee);
        Write(0, kPayee, m_width, (QString("**") + check.amount.c_str()).toUtf8(), true);
        Rule(-kMargin, kCheckHeight, m_width + 2 * kMargin);
    }

    static double WidthOf(const PaperTable& table, size_t column, double all) {
        double weights = 0;
        for (const PaperTable::Column& each : table.columns) weights += each.weight;
        return all * table.columns[column].weight / weights;
    }

    // On several lines, where one has too little room.
    static QTextOption Wrapped() {
        QTextOption option;
        option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
        return option;
    }

    // Of a row whose texts wrap.
    double HeightOf(const PaperTable& table, const std::vector<Util::TString>& cells) {
        double height = kLine;
        for (size_t n = 0; n < cells.size(); ++n) {
            if (table.columns[n].isFigure || cells[n].IsEmpty()) continue;
            const QRectF room(0, 0, WidthOf(table, n, m_width) - 2 * kInset, m_bottom);
            const double text = painter.boundingRect(room, QString(cells[n]).trimmed(), Wrapped()).height();
            height = std::max(height, text + kLine - QFontMetricsF(painter.font()).height());
        }
        return height;
    }

    void DrawRow(const PaperTable& table, const std::vector<Util::TString>& cells, double height) {
        double left = 0;
        for (size_t n = 0; n < cells.size(); ++n) {
            const double width = WidthOf(table, n, m_width);
            if (table.wraps && !table.columns[n].isFigure) {
                const double above = (kLine - QFontMetricsF(painter.font()).height()) / 2;
                const QRectF room(kMargin + left + kInset, m_top + above, width - 2 * kInset, height);
                painter.drawText(room, QString(cells[n]).trimmed(), Wrapped());
            } else {
                Write(left, m_top, width, cells[n], table.columns[n].isFigure);
            }
            left += width;
        }
        m_top += height;
    }

    void DrawTitles(const PaperTable& table, double height) {
        std::vector<Util::TString> titles;
        for (const PaperTable::Column& column : table.columns) titles.push_back(column.title);
        Use(kText, true);
        DrawRow(table, titles, height);
        Rule(0, m_top, m_width);
        Use(kText, false);
    }

    void DrawTable(const PaperTable& table, double height) {
        constexpr double kTotalWidth = 100;
        DrawTitles(table, height);
        for (const auto& row : table.rows) {
            const double rowHeight = table.wraps ? HeightOf(table, row) : height;
            if (m_top + rowHeight + double(table.totals.size()) * height > m_bottom) {
                BeginPage();
                DrawTitles(table, height);
            }
            if (table.isShaded && (&row - table.rows.data()) % 2 == 1)
                painter.fillRect(QRectF(kMargin, m_top, m_width, rowHeight), QColor(kShade));
            DrawRow(table, row, rowHeight);
        }
        Rule(0, m_top, m_width);
        Use(kText, true);
        for (const PaperTable::Fact& total : table.totals) {
            Write(0, m_top, m_width - kTotalWidth, total.label, true);
            Write(0, m_top, m_width, total.value, true);
            m_top += height;
        }
    }

    PrintJob* m_job = nullptr;
    std::deque<QPicture>* m_pictures = nullptr;
    double m_width = 0, m_bottom = 0, m_top = 0;
};

}  // namespace

std::deque<QPicture> PicturesOf(std::span<const PaperSlip> slips) {
    NeedQtApplication();
    std::deque<QPicture> pictures;
    {
        SlipPages pages(pictures);
        for (const PaperSlip& slip : slips) pages.Draw(slip);
    }
    return pictures;
}

struct SlipJob::State {
    State(const char* title, PrintFormKind kind) : job(QString::fromUtf8(title), kind) {}
    PrintJob job;
    SlipPages pages{job};
};

SlipJob::SlipJob(const char* title, PrintFormKind kind) : m_state(std::make_unique<State>(title, kind)) {}
SlipJob::~SlipJob() = default;

bool SlipJob::IsOpen() const {
    return m_state->pages.painter.isActive();
}
bool SlipJob::IsCancelled() const {
    return m_state->job.IsCancelled();
}
bool SlipJob::IsDivertedToFile() const {
    return m_state->job.IsDivertedToFile();
}

void SlipJob::Print(const PaperCheck& check) {
    m_state->pages.Draw(check);
}
void SlipJob::Print(const PaperSlip& slip) {
    m_state->pages.Draw(slip);
}
void SlipJob::PrintLabels(const std::vector<Util::TString>& addresses) {
    m_state->pages.DrawLabels(addresses);
}

bool SlipJob::End() {
    return IsOpen() && !m_state->pages.isEmpty && m_state->pages.painter.end() && m_state->job.End();
}
