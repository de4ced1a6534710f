/*
 * Turns slips, checks and address labels into pages of one print job. Slips become FormContent and
 * go through the common layout, which breaks them into pages. A check is painted in two steps on
 * one sheet: CheckFace sets the upper third at fixed places, then the layout puts the voucher
 * below it. Labels are a plain grid without the layout. SlipJob keeps the PageJob in its State;
 * callers test IsOpen before they print, and call End once after the last page.
 */
#include "host/documents/pageoutput/slips.h"

#include <QStringList>
#include <numeric>

#include "host/documents/pageoutput/pagejob.h"
#include "host/documents/pageoutput/placedtext.h"
#include "host/documents/pageoutput/slipcontent.h"

namespace {

QString TextOf(const char* text) {
    return QString::fromUtf8(text).trimmed();
}

// Empty lines go and the rest close up, so an address with a blank second line becomes one line
// shorter.
QString LinesOf(const char* text) {
    QStringList lines;
    for (const QString& line : QString::fromUtf8(text).split('\n')) lines << line.trimmed();
    lines.removeAll(QString());
    return lines.join('\n');
}

void AddTable(FormContent& content, const PaperTable& table) {
    for (const PaperTable::Column& column : table.columns)
        content.columns.push_back({column.title, FormContent::Column::kFits, column.isFigure});
    // Each row carries the running sum down to itself: amounts of 10, 20 and 30 give 10, 30 and
    // 60. Rows beyond the amounts carry nothing.
    BalType sum = BalType_ZERO_DOLLAR;
    for (size_t n = 0; n < table.rows.size(); ++n) {
        FormContent::Line& line = content.lines.emplace_back();
        for (const Util::TString& cell : table.rows[n]) line.cells.push_back(TextOf(cell));
        if (n < table.amounts.size()) line.carried = TextOf(table.money(sum = sum + table.amounts[n]));
    }
    for (const PaperTable::Total& total : table.totals)
        content.totals.push_back({TextOf(total.label), TextOf(total.value), total.isGrand});
    content.isShaded = table.isShaded;
}

void AddValues(std::vector<FormContent::Value>& values, const std::vector<PaperTable::Fact>& facts) {
    for (const PaperTable::Fact& fact : facts) {
        if (!TextOf(fact.value).isEmpty()) values.push_back({TextOf(fact.label), TextOf(fact.value)});
    }
}

}  // namespace

BalType PaperTable::Sum(size_t first) const {
    return std::accumulate(amounts.begin() + ptrdiff_t(first), amounts.end(), BalType_ZERO_DOLLAR);
}

FormContent ContentOf(const PaperSlip& slip) {
    FormContent content = ContentOfCompany();
    content.title = TextOf(slip.title);
    content.number = TextOf(slip.number);
    AddValues(content.identity, slip.identity);
    AddValues(content.terms, slip.terms);
    content.addresses = {{TextOf(slip.addresseeLabel), LinesOf(slip.addressee)}};
    content.heading = TextOf(slip.heading);
    content.stamp = TextOf(slip.stamp);
    // Any other stamp counts as alarming, an empty one too.
    content.isStampAlarming = content.stamp != "Paid";
    AddTable(content, slip.table);
    return content;
}

namespace {

// All measures are points from the sheet's edge.
constexpr double kMargin = 30, kLine = 14, kCheckHeight = 252;

// The upper third: what the bank reads.
class CheckFace {
  public:
    CheckFace(QPainter& painter, const PaperCheck& check, double width)
        : m_painter(painter), m_check(check), m_width(width) {}

    void Draw() const {
        constexpr double kPayee = 93, kWords = 120, kAddress = 144, kMemo = 224, kIndent = 92,
                         kSignature = 0.64;
        constexpr int kRight = Qt::AlignRight | Qt::AlignTop, kMiddle = Qt::AlignLeft | Qt::AlignVCenter,
                      kParagraph = Qt::AlignLeft | Qt::AlignTop | Qt::TextWordWrap;
        constexpr PlacedFace kStrong{11, true}, kLabel{7.5, false, Look::kLabel};
        const PlacedFace text{m_check.isLarge ? 11.0 : 9.0};
        const QString amount = "**" + TextOf(m_check.amount);
        // The amount takes its own width plus a gap of kLine, and the payee gets the rest: in a
        // room of 552 with an amount 60 wide, the payee runs from 92 to 478.
        const double figure = PlacedWidth(amount, kStrong) + kLine;
        Put({0, kMargin, m_width / 2, kPayee - kMargin}, LinesOf(m_check.company), text);
        Put({m_width / 2, kMargin, m_width / 2, 1.2 * kLine}, TextOf(m_check.number), kStrong, kRight);
        Put({m_width / 2, kMargin + 2 * kLine, m_width / 2, 1.2 * kLine}, TextOf(m_check.date), text, kRight);
        Put({0, kPayee, kIndent, 1.5 * kLine}, "Pay to the order of", kLabel, kMiddle);
        Put({kIndent, kPayee, m_width - kIndent - figure, 1.5 * kLine}, TextOf(m_check.payee), kStrong,
            kMiddle);
        Put({m_width - figure, kPayee, figure, 1.5 * kLine}, amount, kStrong,
            Qt::AlignRight | Qt::AlignVCenter);
        Put({0, kWords, m_width, kLine}, Words(text), text, kMiddle);
        Rule(0, kWords + kLine, m_width);
        Put({kIndent, kAddress, m_width / 2, kMemo - kAddress - 2}, LinesOf(m_check.address), text);
        Put({0, kMemo, kIndent, kLine}, "Memo", kLabel, kMiddle);
        // Ends a gap of kLine before the signature rule: with a width of 552 that rule starts at
        // 353.28, and the memo runs from 46 to 339.28.
        Put({kIndent / 2, kMemo, m_width * kSignature - kIndent / 2 - kLine, kCheckHeight - kMemo - 4},
            TextOf(m_check.memo), text, kParagraph);
        Rule(m_width * kSignature, kMemo + kLine, m_width * (1 - kSignature));
        Rule(-kMargin, kCheckHeight, m_width + 2 * kMargin);
    }

  private:
    // The stars fill the line, so that nobody can add to it.
    QString Words(const PlacedFace& face) const {
        // Stars too many for the line go from the end, two characters at a time. Once no star is
        // last the words stay whole, and PutInPlace makes the letters smaller instead.
        QString words = TextOf(m_check.words);
        while (words.endsWith('*') && PlacedWidth(words, face) > m_width) words.chop(2);
        return words;
    }
    void Put(const QRectF& place, const QString& text, const PlacedFace& face,
             int flags = Qt::AlignLeft | Qt::AlignTop) const {
        PutInPlace(m_painter, place.translated(kMargin, 0), text, face, flags);
    }
    void Rule(double left, double top, double width) const {
        m_painter.fillRect(QRectF(kMargin + left, top, width, 0.5), QColor(Look::kText));
    }

    QPainter& m_painter;
    const PaperCheck& m_check;
    const double m_width;
};

FormContent VoucherOf(const PaperCheck& check) {
    FormContent content;
    content.top = kCheckHeight + kLine;
    content.company = TextOf(check.payee);
    // All three are filled in at once, so a percent sign in the account can't be taken for a later
    // place.
    content.title =
        QString("%1   %2   %3").arg(check.account.c_str(), check.date.c_str(), check.number.c_str());
    content.remarks = {{"", TextOf(check.message)}};
    // Holds a reference into the check, so the content must not be used after it is gone. For
    // amounts of 10, 20 and 30, first = 1 gives the text of 50.
    content.sumUp = [&voucher = check.voucher](size_t first) {
        return TextOf(voucher.money(voucher.Sum(first)));
    };
    AddTable(content, check.voucher);
    return content;
}

// PrintJob sets the printer to the full page for the same two kinds; the two lists have to agree,
// or the places no longer count from the sheet's edge.
bool IsMeasuredFromTheEdge(PrintFormKind kind) {
    return kind == kFormOfChecks || kind == kFormOfLabels;
}

}  // namespace

struct SlipJob::State {
    State(const char* title, PrintFormKind kind)
        : job(PrintJob(QString::fromUtf8(title), kind),
              IsMeasuredFromTheEdge(kind) ? PageJob::kWholeSheet : FormPages::kMargin) {}
    PageJob job;
};

SlipJob::SlipJob(const char* title, PrintFormKind kind) : m_state(std::make_unique<State>(title, kind)) {}
SlipJob::~SlipJob() = default;

bool SlipJob::IsOpen() const {
    return m_state->job.IsOpen();
}
bool SlipJob::IsCancelled() const {
    return m_state->job.Job().IsCancelled();
}
bool SlipJob::IsDivertedToFile() const {
    return m_state->job.Job().IsDivertedToFile();
}

void SlipJob::Print(const PaperCheck& check) {
    QPainter& painter = m_state->job.NextPage();
    // Only one margin comes off the height, because the voucher's top is counted from the sheet's
    // edge: a letter sheet of 612 by 792 leaves 552 by 762.
    const QSizeF room = m_state->job.Room() - QSizeF(2 * kMargin, kMargin);
    CheckFace(painter, check, room.width()).Draw();
    const FormContent voucher = VoucherOf(check);
    painter.save();
    painter.translate(kMargin, 0);
    FormPages({&voucher, 1}, room).Paint(painter, 0);
    painter.restore();
}

void SlipJob::Print(std::span<const PaperSlip> parts) {
    std::vector<FormContent> contents;
    for (const PaperSlip& part : parts) contents.push_back(ContentOf(part));
    m_state->job.Print(contents);
}

void SlipJob::PrintLabels(const std::vector<Util::TString>& addresses) {
    constexpr size_t kAcross = 3, kDown = 10;
    constexpr double kInset = 4;
    const QSizeF room = m_state->job.Room() - QSizeF(2 * kMargin, 2 * kMargin);
    const QSizeF label(room.width() / kAcross, room.height() / kDown);
    QPainter* painter = nullptr;
    // Without addresses no page is begun, and End then answers false.
    for (size_t n = 0; n < addresses.size(); ++n) {
        // Labels run across, then down. On a letter sheet each is 184 by 73.2 points; number 4,
        // counted from 0, goes to column 1 of row 1, at 214 and 103.2, and number 30 begins the
        // next sheet.
        const size_t place = n % (kAcross * kDown);
        if (place == 0) painter = &m_state->job.NextPage();
        const QPointF corner(kMargin + double(place % kAcross) * label.width(),
                             kMargin + double(place / kAcross) * label.height());
        PutInPlace(*painter, QRectF(corner, label).adjusted(kInset, kInset, -kInset, -kInset),
                   LinesOf(addresses[n]));
    }
}

bool SlipJob::End() {
    return m_state->job.End();
}
