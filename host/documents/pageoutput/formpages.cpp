/*
 * Lays forms out on pages in the constructor and paints them later from what it has noted. Texts
 * and rectangles become marks on the last page of m_pages, in units of a tenth of a point, and
 * Paint scales them back to points. A part is put from top to bottom, with m_top as the place
 * where the next thing begins; head, addresses, terms, table and totals move it down, and
 * GoOnOverleaf opens a new page when there is too little room. If the columns don't fit, the whole
 * layout is repeated on a larger sheet that Paint shrinks.
 */
#include "host/documents/pageoutput/formpages.h"

#include <QFontMetricsF>
#include <QRegularExpression>
#include <QTextLayout>
#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <utility>

#include "host/books/commonkit/palette.h"
#include "host/documents/pageoutput/qtapplication.h"

namespace {

// Font sizes are set as whole pixels, so tenths keep half points: 7.5 points become 75.
constexpr double kPoint = 10;  // a point in the units of the pages

constexpr double kGap = 18 * kPoint, kCellPadding = 4 * kPoint, kHairline = 0.5 * kPoint;
constexpr double kTitleRow = 18 * kPoint, kCarriedRow = 18 * kPoint, kFoot = 24 * kPoint;
constexpr double kIdentityLabel = 70 * kPoint, kIdentityText = 90 * kPoint;
constexpr double kTotalsWidth = 250 * kPoint, kGrandRow = 26 * kPoint, kTotalPadding = 5 * kPoint;
constexpr double kNoLigatures = 0.02;  // letters that stand apart: "fi" can be searched for in the file
constexpr double kUsualDescription = 120 * kPoint, kLongestWord = 90 * kPoint, kShortText = 110 * kPoint,
                 kNarrowest = 30 * kPoint, kUsualFigure = 50 * kPoint;
constexpr double kKeptTogether = 180 * kPoint;  // a longer line of the form may go on overleaf
constexpr QChar kBreak(0x200B);                 // takes no room, and a text may go on below after it

}  // namespace

// --- Faces ---

const QFont& FormPages::FontOf(Face face) {
    struct Look {
        double points;
        QFont::Weight weight;
    };
    // Indexed by Face, so the order here has to follow that enum.
    constexpr std::array<Look, 7> kLooks{{
        {9, QFont::Normal},    // kText
        {9, QFont::Bold},      // kStrong
        {7.5, QFont::Normal},  // kLabel
        {15, QFont::Bold},     // kCompany
        {24, QFont::Normal},   // kTitle
        {13, QFont::Bold},     // kGrand
        {13, QFont::Bold},     // kStamp
    }};
    // Made once and never deleted, so a reference or address from here stays good while the
    // program runs; MetricsOf relies on that.
    static const auto* fonts = [&] {
        auto* made = new std::array<QFont, kLooks.size()>;
        for (size_t i = 0; i < kLooks.size(); ++i) {
            QFont& font = (*made)[i];
            font.setFamily("Noto Sans");
            font.setPixelSize(int(kLooks[i].points * kPoint));
            font.setWeight(kLooks[i].weight);
            font.setLetterSpacing(QFont::AbsoluteSpacing, kNoLigatures);
            font.setHintingPreference(QFont::PreferNoHinting);
        }
        return made;
    }();
    return (*fonts)[face];
}

double FormPages::LineHeight(Face face) {
    constexpr double kLeading = 1.35;
    return FontOf(face).pixelSize() * kLeading;
}

// Keyed by the font's address, not by its looks. Pass only fonts that FontOf hands out; the
// address of a temporary one could come up again for another font and get its widths.
static const QFontMetricsF& MetricsOf(const QFont& font) {
    static auto* metrics = new std::map<const QFont*, QFontMetricsF>;
    return metrics->try_emplace(&font, font).first->second;
}

double FormPages::WidthOf(const QString& text, Face face) {
    const QFontMetricsF& metrics = MetricsOf(FontOf(face));
    if (!text.contains('\n')) return metrics.horizontalAdvance(text);
    double width = 0;
    for (const QString& line : text.split('\n')) width = std::max(width, metrics.horizontalAdvance(line));
    return width;
}

// "Utilities:Telephone" may go on below behind its colon, "10:30" may not.
static QString Breakable(QString text) {
    static const QRegularExpression kInName(":(?=\\p{L})");
    return text.contains(':') ? text.replace(kInName, QString(":") + kBreak) : text;
}

// Splits where Breakable allows a break as well as at spaces, so "Utilities:Telephone" counts as
// "Utilities:" and "Telephone", just as Wrapped may set it.
double FormPages::WidestWord(const QString& text, Face face) {
    static const QRegularExpression kEnds(QString("[\\s%1]").arg(kBreak));
    const QFontMetricsF& metrics = MetricsOf(FontOf(face));
    double width = 0;
    for (const QString& word : Breakable(text).split(kEnds))
        width = std::max(width, metrics.horizontalAdvance(word));
    return width;
}

// Goes through QTextLayout only when a text has line breaks or is too wide. A single word wider
// than `width` is broken between letters, so a narrow column gets more lines, not wider ones.
QStringList FormPages::Wrapped(const QString& text, Face face, double width) {
    if (!text.contains('\n') && WidthOf(text, face) <= width) return {text};
    QStringList lines;
    for (const QString& each : text.split('\n')) {
        const QString paragraph = Breakable(each);
        QTextLayout layout(paragraph, FontOf(face));
        QTextOption option;
        option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
        layout.setTextOption(option);
        layout.beginLayout();
        for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine()) {
            line.setLineWidth(width);
            // The break mark was there for the layout alone and is not to reach the page.
            QString text = paragraph.mid(line.textStart(), line.textLength()).remove(kBreak);
            while (text.endsWith(' ')) text.chop(1);  // at the beginning they set in members of a list
            lines.append(text);
        }
        layout.endLayout();
    }
    return lines;
}

// --- Marks on the page ---

void FormPages::Put(const QRectF& place, const QString& text, Face face, QRgb colour, int flags) {
    // An empty text must not become a mark, as Paint takes a mark without text for a rectangle to
    // fill.
    if (!text.isEmpty()) m_pages.back().push_back({place, colour, text, face, flags | Qt::AlignVCenter});
}

// Answers where the next thing may begin.
double FormPages::PutLines(double left, double top, double width, const QString& text, Face face, QRgb colour,
                           int flags) {
    if (text.isEmpty()) return top;
    for (const QString& line : Wrapped(text, face, width)) {
        Put({left, top, width, LineHeight(face)}, line, face, colour, flags);
        top += LineHeight(face);
    }
    return top;
}

void FormPages::Paint(QPainter& painter, int page) const {
    painter.save();
    // The painter counts in points. With m_scale at 1.1 a point of paper holds 11 units, so the
    // larger sheet of the layout fits the same page.
    painter.scale(1 / kPoint / m_scale, 1 / kPoint / m_scale);
    for (const Mark& mark : m_pages[size_t(page)]) {
        if (mark.text.isEmpty()) {
            painter.fillRect(mark.place, QColor(mark.colour));
            continue;
        }
        painter.setFont(FontOf(mark.face));
        painter.setPen(QColor(mark.colour));
        // The texts were wrapped before, so none is wrapped again here, and one a little wider
        // than its place is not cut off.
        painter.drawText(mark.place, mark.flags | Qt::TextSingleLine | Qt::TextDontClip, mark.text);
    }
    painter.restore();
}

// --- A part of the paper ---

FormPages::FormPages(std::span<const FormContent> parts, const QSizeF& room) {
    constexpr double kSmaller = 1.1, kSmallest = 2.5;
    NeedQtApplication();
    // Starts afresh each time, since other column widths change the height of all that follows.
    // The sheet grows by a tenth in both directions, up to the limit: 540 points of room are 5400
    // units at a scale of 1 and 5940 at 1.1, while the letters keep their units and so come out
    // smaller on paper.
    do {
        m_pages.clear();
        m_width = room.width() * kPoint * m_scale;
        m_height = room.height() * kPoint * m_scale;
        m_isTooNarrow = false;
        for (const FormContent& part : parts) {
            m_content = &part;
            PutPart();
        }
    } while (m_isTooNarrow && (m_scale *= kSmaller) < kSmallest);
    // Last, because the feet need the final count of pages. Paper with sumUp has no feet, and the
    // last part decides for all.
    if (m_content && !m_content->sumUp) PutFeet();
    m_content = nullptr;
}

void FormPages::PutPart() {
    m_pages.emplace_back();
    // Multiplied by m_scale so that it stays put on paper: 234 points are 2340 units at scale 1
    // and 2574 at 1.1, which Paint divides by 11.
    m_top = m_content->top * kPoint * m_scale;
    // Left over from the part before, the sum and the shading would go on in this one.
    m_carried.clear();
    m_isBelowLines = m_isOddLine = false;
    m_content->top > 0 ? PutShortHead() : PutHead();
    PutAddresses();
    PutTerms();
    PutTable();
    PutTotalsAndRemarks();
}

void FormPages::PutHead() {
    const double most = m_width * 2 / 3;
    const QString lines = Wrapped(m_content->title, kTitle, most).join('\n');
    // At 5400 units the title gets 2700 to 3600. It is wrapped to the most first and then given
    // the width of its widest line, with a hairline to spare, so that PutLines breaks it at the
    // same places again.
    const double title = std::clamp(WidthOf(lines, kTitle) + kHairline, m_width / 2, most);
    const double company = m_width - title;
    // `left` and `right` are how far down each side reaches, not positions across; the longer side
    // decides where the form goes on.
    double left = PutLines(0, 0, company - kCellPadding, m_content->company, kCompany, Look::kText);
    left = PutLines(0, left + 2 * kPoint, company - kCellPadding, m_content->contact, kText, Look::kLabel);
    double right = PutLines(company, 0, title, m_content->title, kTitle, Look::kTitle, Qt::AlignRight);
    right = PutIdentity(right + 4 * kPoint);
    if (!m_content->stamp.isEmpty()) right = PutStamp(right + 4 * kPoint);
    m_top = std::max(left, right) + kGap;
}

double FormPages::PutIdentity(double top) {
    double width = kIdentityText;
    for (const FormContent::Value& value : m_content->identity)
        width = std::max(width, WidthOf(value.text, kStrong) + kCellPadding);
    width = std::min(width, m_width / 2 - kIdentityLabel);
    for (const FormContent::Value& value : m_content->identity) {
        const double edge = m_width - width;
        Put({edge - kIdentityLabel, top, kIdentityLabel, LineHeight(kText)}, value.label, kLabel,
            Look::kLabel, Qt::AlignRight);
        top = PutLines(edge, top, width, value.text, kStrong, Look::kText, Qt::AlignRight);
    }
    return top;
}

// A frame with the state of the form in it, below the number.
double FormPages::PutStamp(double top) {
    constexpr double kHeight = 22 * kPoint, kLine = 1.5 * kPoint;
    const QRgb colour = m_content->isStampAlarming ? Look::kAlarm : Look::kAccent;
    const QString text = m_content->stamp.toUpper();
    const double width = WidthOf(text, kStamp) + 2 * kGap;
    const QRectF frame(m_width - width, top, width, kHeight);
    // The frame is a full rectangle with a smaller one in the colour of the paper on top, so this
    // order counts, and the text has to come last.
    Fill(frame, colour);
    Fill(frame.adjusted(kLine, kLine, -kLine, -kLine), Look::kPaper);
    Put(frame, text, kStamp, colour, Qt::AlignHCenter);
    return top + kHeight;
}

// Names the paper again overleaf.
void FormPages::PutShortHead() {
    const double company = m_width * 0.6;
    const QString title = (m_content->title + " " + m_content->number).trimmed();
    // Both sides begin at the old m_top, so the left one is put before m_top moves.
    const double left = PutLines(0, m_top, company - kGap, m_content->company, kStrong, Look::kText);
    m_top = PutLines(company, m_top, m_width - company, title, kLabel, Look::kLabel, Qt::AlignRight);
    m_top = std::max(left, m_top) + kGap / 2;
}

// The first one shows through the window of an envelope when the sheet is folded in three, and nothing else.
void FormPages::PutAddresses() {
    if (m_content->addresses.empty()) return;
    const double onSheet = kPoint * m_scale;  // that window doesn't get smaller with the form
    const double windowLeft = 30 * onSheet, windowTop = 108 * onSheet, windowHeight = 80 * onSheet;
    const double width = m_width / 2;
    // Not above 108 points, however little the head needs; a longer head pushes the addresses
    // down.
    m_top = std::max(m_top, windowTop);
    // `bottom` starts 80 points below, so that what follows a short address stays out of the
    // window.
    double left = windowLeft, bottom = m_top + windowHeight;
    for (const FormContent::Value& address : m_content->addresses) {
        const double room = width - windowLeft - kGap;
        const double top = PutLines(left, m_top, room, address.label, kLabel, Look::kLabel);
        bottom = std::max(bottom, PutLines(left, top, room, address.text, kText, Look::kText));
        left += width;
    }
    m_top = bottom + kGap;
}

// Side by side in columns of one width. A long text has a row of its own.
void FormPages::PutTerms() {
    constexpr size_t kMostInRow = 5;
    constexpr double kMostLines = 3;
    const std::span<const FormContent::Value> terms = m_content->terms;
    if (terms.empty()) return;
    // Both round up, to fill the rows evenly: 7 terms make 2 rows of up to 4, as 4 and 3, rather
    // than 5 and 2.
    const size_t rows = (terms.size() + kMostInRow - 1) / kMostInRow,
                 inRow = (terms.size() + rows - 1) / rows;
    const double width = m_width / double(inRow);
    for (size_t first = 0, end = 0; first < terms.size(); first = end) {
        const auto isLong = [&](size_t n) { return WidthOf(terms[n].text, kText) > kMostLines * width; };
        // Takes at least one term, so the outer loop moves on; a long term ends the row before it
        // and stands alone in its own.
        do {
            ++end;
        } while (end < terms.size() && end - first < inRow && !isLong(first) && !isLong(end));
        PutTermsInRow(terms.subspan(first, end - first), isLong(first) ? m_width : width);
        if (end < terms.size()) m_top += kGap / 3;
    }
    m_top += kGap;
}

void FormPages::PutTermsInRow(std::span<const FormContent::Value> values, double width) {
    const bool hasLabels =
        std::ranges::any_of(values, [](const auto& value) { return !value.label.isEmpty(); });
    // One height for the texts of the row, so that a term without a label lines up with its
    // neighbours.
    const double belowLabel = m_top + (hasLabels ? LineHeight(kLabel) : 0);
    double left = 0, bottom = m_top;
    for (const FormContent::Value& value : values) {
        const double top = std::max(
            belowLabel, PutLines(left, m_top, width - kCellPadding, value.label, kLabel, Look::kLabel));
        bottom = std::max(bottom, PutLines(left, top, width - kCellPadding, value.text, kText, Look::kText));
        left += width;
    }
    m_top = bottom;
}

// --- The columns ---

double FormPages::ShownColumn::TextWidth() const {
    return width - 2 * kCellPadding + kHairline;  // rounding breaks no word
}

void FormPages::ChooseColumns() {
    m_columns.clear();
    for (size_t n = 0; n < m_content->columns.size(); ++n) {
        // `n` stays the index into the cells of a line, which no longer equals the place in
        // m_columns once an empty column is left out.
        const ShownColumn column{n, &m_content->columns[n], m_content->columns[n].title};
        const auto says = [&](const FormContent::Line& line) {
            return line.kind != FormContent::Line::kTitles && !column.Of(line).isEmpty();
        };
        if (std::ranges::any_of(m_content->lines, says)) m_columns.push_back(column);
    }
    if (m_content->totals.empty()) return;
    const auto isFigure = [](const ShownColumn& column) { return column.column->isFigure; };
    const auto amounts = std::find_if(m_columns.rbegin(), m_columns.rend(), isFigure);
    // base() points behind the column found, so base() - 1 is the column itself. Qty, Amount, Memo
    // become Qty, Memo, Amount, and the amounts stand above the totals.
    if (amounts != m_columns.rend()) std::rotate(amounts.base() - 1, amounts.base(), m_columns.end());
}

// Its longest word, its texts that are meant to stand on one line, all of them.
FormPages::Width FormPages::WidthsOf(const ShownColumn& column) const {
    using Column = FormContent::Column;
    double word = WidestWord(column.title, kLabel), line = WidthOf(column.title, kLabel), whole = line;
    for (const FormContent::Line& each : m_content->lines) {
        const QString text = column.Of(each);
        const double width = WidthOf(text, kStrong) + kHairline;
        whole = std::max(whole, width);
        if (width <= kShortText || column.IsWhole()) line = std::max(line, width);
        // A column that IsWhole() can't be broken, so its widest text sets its least width;
        // elsewhere a single word of a line claims at most 90 points.
        if (width > word)
            word = std::max(word, column.IsWhole() ? width : std::min(WidestWord(text, kText), kLongestWord));
    }
    if (column.column->isFigure) whole = std::max(whole, kUsualFigure);
    const double least = word + 2 * kCellPadding, usual = std::max(line, word) + 2 * kCellPadding;
    const int width = column.column->width;
    if (width == Column::kFits) return {least, usual, std::max(whole + 2 * kCellPadding, usual), usual};
    const double designed = std::max(width == Column::kRest ? kUsualDescription : width * kPoint, least);
    // In the order least, usual, whole, filled. A column designed for 100 points whose texts need
    // 40 usually gets 1000 units, and 400 when room is short.
    return {least, designed, designed, width == Column::kRest ? designed : std::min(usual, designed)};
}

// Short texts keep their line, and the long ones share the room that is left. Where there is too little,
// first goes what no text fills. Then the widest columns give way, down to their longest words; only when
// even those don't fit are words broken, the longest first. Figures and dates never are.
void FormPages::MeasureColumns() {
    std::vector<Width> widths;
    double least = 0, lacking = 0;
    for (const ShownColumn& column : m_columns) {
        widths.push_back(WidthsOf(column));
        least += widths.back().least;
        lacking += widths.back().whole - widths.back().usual;
    }
    // `least` stays as it is, so once too large it lowers all columns: the old least becomes the
    // usual width, and words may be broken down to 30 points a column.
    for (size_t n = 0; n < widths.size() && least > m_width; ++n) {
        const double word = m_columns[n].IsWhole() ? widths[n].least : std::min(kNarrowest, widths[n].least);
        widths[n] = {word, widths[n].least, widths[n].least, widths[n].least};
    }

    // The rest of the room when none is wider than `most`.
    const auto share = [&](double most) {
        // Sets the widths as it goes; the answer is negative when they don't fit.
        double rest = m_width;
        for (size_t n = 0; n < widths.size(); ++n) {
            m_columns[n].width = std::clamp(most, widths[n].least, widths[n].usual);
            rest -= m_columns[n].width;
        }
        return rest;
    };
    if (share(m_width) < 0) {
        for (Width& width : widths)
            if (width.filled < width.usual) width.usual = width.whole = width.filled;
    }
    if (share(m_width) < 0) {
        // Halves the step to find the largest cap that fits. Usual widths of 3000, 2000 and 1000
        // on 5400 are 600 too many; a cap of about 2400 takes them all from the first, if its
        // least width allows.
        double most = 0;
        for (double step = m_width / 2; step > kHairline; step /= 2)
            if (share(most + step) >= 0) most += step;
        // This call has to stay: the last trial may have set widths that are too large, and
        // share() sets the right ones again. A negative rest even at the lowest cap asks the
        // constructor for a larger sheet.
        m_isTooNarrow |= share(most) < 0;
    } else if (lacking > 0) {
        // With 300 left and 600 lacking, a column gets half of what would put its longest text on
        // one line.
        const double part = std::min(share(m_width) / lacking, 1.0);
        for (size_t n = 0; n < widths.size(); ++n)
            m_columns[n].width += part * (widths[n].whole - widths[n].usual);
    }
    SpreadRest();
}

// Over the columns that take it, else over the texts, else over all.
void FormPages::SpreadRest() {
    double rest = m_width, left = 0;
    for (const ShownColumn& column : m_columns) rest -= column.width;
    const std::function<bool(const ShownColumn&)> kTakers[] = {
        [](const ShownColumn& column) { return column.column->width == FormContent::Column::kRest; },
        [](const ShownColumn& column) { return !column.IsWhole(); }, [](const ShownColumn&) { return true; }};
    const auto takes = *std::ranges::find_if(
        kTakers, [this](const auto& takes) { return std::ranges::any_of(m_columns, takes); });
    double all = 0;
    for (const ShownColumn& column : m_columns) all += takes(column) ? column.width : 0;
    for (ShownColumn& column : m_columns) {
        // In proportion: a rest of 600 gives 200 to a column of 1000 and 400 to one of 2000. A
        // negative rest takes nothing away.
        if (takes(column) && rest > 0) column.width += rest * column.width / all;
        column.left = std::exchange(left, left + column.width);
    }
}

// --- The lines ---

double FormPages::LowestPoint() const {
    // A paper with sumUp has no foot, so its lines may use that strip too.
    return m_content->sumUp ? m_height : m_height - kFoot;
}
bool FormPages::HasRoom(double height) const {
    // Keeps 18 points for "Carried forward", which GoOnOverleaf puts on the page being left. Below
    // the lines, or with sumUp, that row isn't reserved.
    return m_top + height <= LowestPoint() - (m_content->sumUp || m_isBelowLines ? 0 : kCarriedRow);
}

void FormPages::PutTable() {
    ChooseColumns();
    if (m_columns.empty()) return;
    MeasureColumns();
    if (!m_content->heading.isEmpty())
        m_top = PutLines(0, m_top, m_width, m_content->heading, kStrong, Look::kTitle) + kCellPadding;
    PutColumnTitles();
    const std::vector<FormContent::Line>& lines = m_content->lines;
    for (size_t n = 0; n < lines.size(); ++n) {
        const bool isLast = n + 1 == lines.size();
        if (lines[n].kind == FormContent::Line::kTitles) {
            for (ShownColumn& column : m_columns) column.title = column.Of(lines[n]);
            // Asking for three rows keeps the titles from standing last on a page. GoOnOverleaf
            // puts them itself, hence one or the other.
            HasRoom(3 * kTitleRow) ? PutColumnTitles() : GoOnOverleaf();
            continue;
        }
        // Before a line goes down, room for one more must remain besides the totals, so that
        // "Further lines" still fits if the next one doesn't. After the last line there is nothing
        // left to sum up.
        const double further = isLast ? 0 : LineHeight(kText) + RowPadding();
        if (m_content->sumUp && !HasRoomForTotals(HeightOf(lines[n]) + further)) return PutFurtherLines(n);
        PutLine(lines[n], isLast);
    }
}

void FormPages::PutFurtherLines(size_t first) {
    FormContent::Line line;
    line.cells.resize(m_content->columns.size());
    if (!m_columns.front().column->isFigure) line.cells[m_columns.front().cell] = "Further lines";
    line.cells[m_columns.back().cell] = m_content->sumUp(first);
    PutLine(line, true);
}

void FormPages::PutColumnTitles() {
    if (std::ranges::all_of(m_columns, [](const auto& column) { return column.title.isEmpty(); })) return;
    const double height = LineHeight(kLabel);
    std::vector<QStringList> titles;
    qsizetype most = 1;
    for (const ShownColumn& column : m_columns) {
        titles.push_back(Wrapped(column.title, kLabel, column.TextWidth()));
        most = std::max(most, titles.back().size());
    }
    const double row = kTitleRow + double(most - 1) * height;
    Fill({0, m_top, m_width, row}, Look::kHeader);
    for (size_t i = 0; i < titles.size(); ++i) {
        double top = m_top + (row - double(titles[i].size()) * height) / 2;
        for (const QString& line : titles[i]) {
            Put({m_columns[i].left + kCellPadding, top, m_columns[i].TextWidth(), height}, line, kLabel,
                Look::kTitle, m_columns[i].Side());
            top += height;
        }
    }
    m_top += row;
}

// The next page names the form again, and the lines go on under their titles.
void FormPages::GoOnOverleaf() {
    // The order matters: the sum closes the old page before the new one becomes the last, which is
    // where marks go.
    PutCarried("Carried forward");
    m_pages.emplace_back();
    m_top = 0;
    PutShortHead();
    if (m_isBelowLines) return;
    PutColumnTitles();
    PutCarried("Brought forward");
}

void FormPages::PutCarried(const char* label) {
    if (m_carried.isEmpty()) return;
    const QRectF row(kCellPadding, m_top, m_width - 2 * kCellPadding, kCarriedRow);
    Put(row, m_carried, kStrong, Look::kText, Qt::AlignRight);
    Put(row.adjusted(0, 0, -WidthOf(m_carried, kStrong) - kGap, 0), label, kLabel, Look::kLabel,
        Qt::AlignRight);
    m_top += kCarriedRow;
}

FormPages::Face FormPages::FaceOf(const FormContent::Line& line) {
    return line.kind == FormContent::Line::kItem ? kText : kStrong;
}
double FormPages::RowPadding() const {
    constexpr double kUsual = 5 * kPoint, kOnVoucher = 2 * kPoint;
    return m_content->sumUp ? kOnVoucher : kUsual;
}

std::vector<QStringList> FormPages::CellsOf(const FormContent::Line& line) const {
    std::vector<QStringList> cells;
    for (const ShownColumn& column : m_columns) {
        const QString text = column.Of(line);
        cells.push_back(column.IsWhole() ? QStringList(text)
                                         : Wrapped(text, FaceOf(line), column.TextWidth()));
    }
    return cells;
}

static qsizetype MostLines(const std::vector<QStringList>& cells) {
    qsizetype most = 1;
    for (const QStringList& cell : cells) most = std::max(most, cell.size());
    return most;
}

double FormPages::HeightOf(const FormContent::Line& line) const {
    return double(MostLines(CellsOf(line))) * LineHeight(FaceOf(line)) + RowPadding();
}

void FormPages::PutLine(const FormContent::Line& line, bool isLast) {
    const Face face = FaceOf(line);
    const double height = LineHeight(face), padding = RowPadding() / 2;
    const std::vector<QStringList> cells = CellsOf(line);
    const qsizetype count = MostLines(cells);
    const double whole = double(count) * height + 2 * padding;
    // The totals never stand alone on a page.
    if (!(isLast ? HasRoomForTotals(whole) : HasRoom(whole)) && whole <= kKeptTogether) GoOnOverleaf();
    // The flag turns only on shaded forms, and once a row, not once a line of text, so a row has
    // one colour across pages.
    const bool isShaded = m_content->isShaded && std::exchange(m_isOddLine, !m_isOddLine);
    m_top += padding;
    for (qsizetype n = 0; n < count; ++n) {
        if (!HasRoom(height)) GoOnOverleaf();
        if (isShaded) Fill({0, m_top - padding, m_width, height + 2 * padding}, Look::kGround);
        for (size_t i = 0; i < cells.size(); ++i) {
            Put({m_columns[i].left + kCellPadding, m_top, m_columns[i].TextWidth(), height},
                cells[i].value(n), face, Look::kText, m_columns[i].Side());
        }
        m_top += height;
        // A break before the first line of text thus carries the sum without this row, and a later
        // one the sum with it.
        m_carried = line.carried;  // the amount stands beside the first line of the text
    }
    m_top += padding;
    Fill({0, m_top, m_width, kHairline}, Look::kGridLine);
}

// --- Below the lines ---

// Beside its figure, which stands whole.
QStringList FormPages::LabelOf(const FormContent::Total& total) {
    const double figure = WidthOf(total.text, total.isGrand ? kGrand : kText);
    return Wrapped(total.label, total.isGrand ? kStrong : kText,
                   kTotalsWidth - figure - 2 * kCellPadding - kGap / 2);
}
double FormPages::HeightOf(const FormContent::Total& total) {
    const double text = double(LabelOf(total).size()) * LineHeight(kText) + kTotalPadding;
    return total.isGrand ? std::max(kGrandRow, text) : text;
}

double FormPages::RemarkWidth() const {
    return m_content->totals.empty() ? m_width - 2 * kCellPadding : m_width - kTotalsWidth - kGap;
}

// Of what has to stay together.
double FormPages::HeightBelowLines() const {
    double totals = kTotalPadding, remarks = kTotalPadding;
    for (const FormContent::Total& total : m_content->totals) totals += HeightOf(total);
    for (const FormContent::Value& remark : m_content->remarks) {
        if (remark.text.isEmpty()) continue;
        remarks += double(Wrapped(remark.text, kText, RemarkWidth()).size()) * LineHeight(kText) + kGap / 2;
    }
    // Long remarks may go overleaf and so don't count here, unless the paper has sumUp and must
    // not need a second sheet.
    const bool staysWhole = m_content->sumUp || remarks <= kKeptTogether;
    return staysWhole ? std::max(totals, remarks) : totals;
}
// No sum is carried over from below them.
bool FormPages::HasRoomForTotals(double above) const {
    return m_top + above + HeightBelowLines() <= LowestPoint();
}

// The totals stay together; what else the form says stands beside them, and when it is long goes on overleaf.
void FormPages::PutTotalsAndRemarks() {
    // While m_isBelowLines is still false, a new page repeats the titles and the sum. Once the
    // next two lines have run, a page overleaf gets the short head alone.
    if (!HasRoomForTotals()) GoOnOverleaf();
    m_isBelowLines = true;
    m_carried.clear();
    const double top = m_top + kTotalPadding;
    m_top = top;
    for (const FormContent::Total& total : m_content->totals) PutTotal(total);
    // Back to the top, as the remarks stand beside the totals and not below them.
    m_top = top + kTotalPadding / 2;
    for (const FormContent::Value& remark : m_content->remarks) PutRemark(remark);
}

void FormPages::PutTotal(const FormContent::Total& total) {
    const double height = HeightOf(total);
    const QRectF row(m_width - kTotalsWidth, m_top, kTotalsWidth, height);
    if (total.isGrand) Fill(row, Look::kHeader);
    const QStringList label = LabelOf(total);
    double top = m_top + (height - double(label.size()) * LineHeight(kText)) / 2;
    for (const QString& line : label) {
        Put({row.left() + kCellPadding, top, row.width(), LineHeight(kText)}, line,
            total.isGrand ? kStrong : kText, total.isGrand ? Look::kText : Look::kLabel);
        top += LineHeight(kText);
    }
    Put(row.adjusted(kCellPadding, 0, -kCellPadding, 0), total.text, total.isGrand ? kGrand : kText,
        Look::kText, Qt::AlignRight);
    m_top += height;
}

void FormPages::PutRemark(const FormContent::Value& remark) {
    if (remark.text.isEmpty()) return;
    const auto put = [this](const QString& text, Face face, QRgb colour) {
        for (const QString& line : Wrapped(text, face, RemarkWidth())) {
            if (!HasRoom(LineHeight(face))) GoOnOverleaf();
            Put({kCellPadding, m_top, m_width, LineHeight(face)}, line, face, colour);
            m_top += LineHeight(face);
        }
    };
    if (!remark.label.isEmpty()) put(remark.label, kLabel, Look::kLabel);
    put(remark.text, kText, Look::kText);
    m_top += kGap / 2;
}

void FormPages::PutFeet() {
    const double height = LineHeight(kLabel);
    const QRectF foot(0, m_height - height, m_width, height);
    for (size_t page = 0; page < m_pages.size(); ++page) {
        const QString text = QString("Page %1 of %2").arg(page + 1).arg(m_pages.size());
        // Put would write on the last page only, so the marks are added directly.
        m_pages[page].push_back({foot, Look::kLabel, text, kLabel, Qt::AlignRight | Qt::AlignVCenter});
    }
}
