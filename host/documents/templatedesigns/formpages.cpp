/*
 * Lays out a form on pages, each a list of marks: texts and filled rectangles. The constructor
 * does all of it from top to bottom, with m_top as the edge below which the next part begins, so
 * the order of its calls is the order on paper. Column widths are measured first because titles
 * and lines stand in them, and what finds no room moves on through GoOnOverleaf. The feet come
 * last, when the number of pages is known. Paint then only replays the marks of one page.
 */
#include "host/documents/templatedesigns/formpages.h"

#include <QFontMetricsF>
#include <QTextLayout>
#include <algorithm>
#include <array>

#include "host/books/commonkit/palette.h"
#include "host/documents/pageoutput/qtapplication.h"

namespace {

// Pixel sizes of a font are whole numbers: with ten units to the point, the 7.5 points of a label
// are exactly 75.
constexpr double kPoint = 10;  // a point in the units of the pages

constexpr double kGap = 18 * kPoint, kCellPadding = 4 * kPoint, kRowPadding = 5 * kPoint,
                 kHairline = 0.5 * kPoint;
constexpr double kTitleRow = 18 * kPoint, kCarriedRow = 18 * kPoint, kFoot = 24 * kPoint;
constexpr double kIdentityLabel = 70 * kPoint, kIdentityText = 90 * kPoint;
constexpr double kTotalsWidth = 250 * kPoint, kGrandRow = 26 * kPoint;
constexpr double kNoLigatures = 0.02;  // letters that stand apart: "fi" can be searched for in the file
constexpr double kUsualDescription = 120 * kPoint, kLongestWord = 90 * kPoint;
constexpr double kKeptTogether = 180 * kPoint;  // a longer line of the form may go on overleaf

}  // namespace

// --- Faces ---

const QFont& FormPages::FontOf(Face face) {
    struct Look {
        double points;
        QFont::Weight weight;
    };
    // The fonts are looked up by the number of the face, so these rows must keep the order of the
    // enum.
    constexpr std::array<Look, 7> kLooks{{
        {9, QFont::Normal},    // kText
        {9, QFont::Bold},      // kStrong
        {7.5, QFont::Normal},  // kLabel
        {15, QFont::Bold},     // kCompany
        {24, QFont::Normal},   // kTitle
        {13, QFont::Bold},     // kGrand
        {13, QFont::Bold},     // kStamp
    }};
    // Made at the first call and never freed, so no font is destroyed while the program shuts
    // down.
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
    // Taken from the size alone and not from the metrics of the font: text of 9 points always has
    // lines of 90 * 1.35 = 121.5 units.
    return FontOf(face).pixelSize() * kLeading;
}

QStringList FormPages::Wrapped(const QString& text, Face face, double width) {
    QStringList lines;
    // Each line break in the text starts a layout of its own, so the lines of an address stay
    // apart.
    for (const QString& paragraph : text.split('\n')) {
        QTextLayout layout(paragraph, FontOf(face));
        QTextOption option;
        // Lines break between words; only a word that is wider than the whole line is cut inside.
        option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
        layout.setTextOption(option);
        layout.beginLayout();
        for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine()) {
            // Setting the width is what fills the line with text, so it has to come before its
            // start and length are read.
            line.setLineWidth(width);
            lines.append(paragraph.mid(line.textStart(), line.textLength()).trimmed());
        }
        layout.endLayout();
    }
    return lines;
}

// --- Marks on the page ---

void FormPages::Put(const QRectF& place, const QString& text, Face face, QRgb colour, int flags) {
    // An empty text must not become a mark, because Paint takes a mark without text for a
    // rectangle and would fill its place with the colour. Marks go to the last page, so nothing
    // can be added to an earlier one this way.
    if (!text.isEmpty()) m_pages.back().push_back({place, colour, text, face, flags | Qt::AlignVCenter});
}

// Answers where the next thing may begin.
double FormPages::PutLines(double left, double top, double width, const QString& text, Face face, QRgb colour,
                           int flags) {
    // All lines go on the current page without a question for room. The head, the addresses and
    // the terms, which are put this way, stand at the top of the first page.
    for (const QString& line : Wrapped(text, face, width)) {
        Put({left, top, width, LineHeight(face)}, line, face, colour, flags);
        top += LineHeight(face);
    }
    return top;
}

void FormPages::Paint(QPainter& painter, int page) const {
    painter.save();
    // The painter is expected to count in points; its scale is put back at the end for whoever
    // paints next.
    painter.scale(1 / kPoint, 1 / kPoint);
    for (const Mark& mark : m_pages[size_t(page)]) {
        if (mark.text.isEmpty()) {
            painter.fillRect(mark.place, QColor(mark.colour));
            continue;
        }
        painter.setFont(FontOf(mark.face));
        painter.setPen(QColor(mark.colour));
        // The text was wrapped when it was laid out, so it is drawn as a single line, and one that
        // is a hair wider than its place isn't clipped.
        painter.drawText(mark.place, mark.flags | Qt::TextSingleLine | Qt::TextDontClip, mark.text);
    }
    painter.restore();
}

// --- The form ---

FormPages::FormPages(const FormContent& content, const QSizeF& room)
    : m_content(content), m_width(room.width() * kPoint), m_height(room.height() * kPoint) {
    // Fonts can't be measured without the Qt application, so this comes before everything else.
    NeedQtApplication();
    MeasureColumns();
    // Put writes to the last page, so there has to be one before the head.
    m_pages.emplace_back();
    PutHead();
    PutAddresses();
    PutTerms();
    PutColumnTitles();
    for (const FormContent::Line& line : m_content.lines) PutLine(line);
    PutTotalsAndWords();
    PutFeet();
}

double FormPages::WidestWord(const QString& text, Face face) {
    const QFontMetricsF metrics(FontOf(face));
    double width = 0;
    for (const QString& word : text.split(' ')) width = std::max(width, metrics.horizontalAdvance(word));
    return width;
}

// How wide the widest may be if all are to fit; those that are narrower keep their width.
static double WidestThatFits(std::vector<double> widths, double room) {
    // From the narrowest up, each width is compared with an equal share of the room still left.
    // For 50, 100 and 200 in a room of 240 the first share is 80, so 50 stays and leaves 190; the
    // next is 95, less than 100, so the two wider ones get 95 each and the room is filled.
    std::ranges::sort(widths);
    for (size_t i = 0; i < widths.size(); ++i) {
        // If the figures alone use up the room it may be negative here, and no share goes below
        // zero.
        const double share = std::max(0.0, room / double(widths.size() - i));
        if (widths[i] > share) return share;
        room -= widths[i];
    }
    // All of them fit, so the limit is the widest and cuts nothing.
    return widths.empty() ? 0 : widths.back();
}

// The description takes the room that is left. On a crowded form all columns shrink to what stands in them, a
// text to its longest word. Figures and dates are never broken, words only if they must be, the longest
// first.
void FormPages::MeasureColumns() {
    const auto isWhole = [](const FormContent::Column& column) { return column.isFigure || column.isDate; };
    std::vector<double> least, words;
    double wanted = 0, needed = 0, figures = 0;
    for (size_t i = 0; i < m_content.columns.size(); ++i) {
        const FormContent::Column& column = m_content.columns[i];
        double widest = WidestWord(column.title, kLabel);
        for (const FormContent::Line& line : m_content.lines) {
            // Every line must have a cell for each column, in the same order.
            const QString& cell = line.cells[i];
            // Figures and dates are measured whole and in bold, as sums are printed, so that they
            // fit in any line. A text needs only its longest word, and no more than kLongestWord
            // of that, lest one endless word take the room of the others.
            widest = std::max(widest, isWhole(column) ? QFontMetricsF(FontOf(kStrong)).horizontalAdvance(cell)
                                                      : std::min(WidestWord(cell, kText), kLongestWord));
        }
        least.push_back(widest + 2 * kCellPadding);
        // What the column would like to have: its set width, or kUsualDescription if it has none,
        // but never less than its content needs.
        m_columnWidths.push_back(
            std::max(column.width ? column.width * kPoint : kUsualDescription, least[i]));
        wanted += m_columnWidths[i];
        if (isWhole(column)) {
            figures += least[i];
        } else {
            words.push_back(least[i]);
        }
    }
    // Figures and dates take their least width first, and the texts share what remains.
    const double widestText = WidestThatFits(words, m_width - figures);
    for (size_t i = 0; i < least.size(); ++i) {
        if (!isWhole(m_content.columns[i])) least[i] = std::min(least[i], widestText);
        needed += least[i];
    }
    // How much of the wish beyond the least can be granted: 1 if all wishes fit, 0 if there is
    // nothing to spare. With a width of 5400, 4000 needed and 6000 wanted it is 1400 / 2000 = 0.7,
    // and a column that needs 300 and wants 640 gets 300 + 340 * 0.7 = 538. The 1.0 below the line
    // avoids a division by zero when no column wants more than it needs.
    const double share = std::clamp((m_width - needed) / std::max(1.0, wanted - needed), 0.0, 1.0);
    double rest = m_width;
    for (size_t i = 0; i < least.size(); ++i) {
        m_columnWidths[i] = least[i] + (m_columnWidths[i] - least[i]) * share;
        rest -= m_columnWidths[i];
    }
    double left = 0;
    for (size_t i = 0; i < least.size(); ++i) {
        // Each column with width 0 gets the whole rest, so the content may have only one of them.
        if (!m_content.columns[i].width) m_columnWidths[i] += rest;
        m_columnLefts.push_back(left);
        left += m_columnWidths[i];
    }
}

void FormPages::PutHead() {
    // The left and the right half grow separately, and the longer one decides where the form goes
    // on.
    double left = PutLines(0, 0, m_width / 2, m_content.company, kCompany, Look::kText);
    left = PutLines(0, left + 2 * kPoint, m_width / 2, m_content.contact, kText, Look::kLabel);

    double right =
        PutLines(m_width / 2, 0, m_width / 2, m_content.title, kTitle, Look::kTitle, Qt::AlignRight);
    right += 4 * kPoint;
    for (const FormContent::Value& value : m_content.identity) {
        // The values take the last 90 points of the row, and the labels end where the values
        // begin.
        const double height = LineHeight(kText), edge = m_width - kIdentityText;
        Put({edge - kIdentityLabel, right, kIdentityLabel, height}, value.label, kLabel, Look::kLabel,
            Qt::AlignRight);
        Put({edge, right, kIdentityText, height}, value.text, kStrong, Look::kText, Qt::AlignRight);
        right += height;
    }
    if (!m_content.stamp.isEmpty()) right = PutStamp(right + 4 * kPoint);
    m_top = std::max(left, right) + kGap;
}

// A frame with the state of the form in it, below the number.
double FormPages::PutStamp(double top) {
    constexpr double kHeight = 22 * kPoint, kLine = 1.5 * kPoint;
    const QRgb colour = m_content.isStampAlarming ? Look::kAlarm : Look::kAccent;
    const QString text = m_content.stamp.toUpper();
    const double width = QFontMetricsF(FontOf(kStamp)).horizontalAdvance(text) + 2 * kGap;
    const QRectF frame(m_width - width, top, width, kHeight);
    // The frame is made of two fills, so their order matters: the second covers all but a border
    // of 1.5 points with the colour of the paper.
    Fill(frame, colour);
    Fill(frame.adjusted(kLine, kLine, -kLine, -kLine), Look::kPaper);
    Put(frame, text, kStamp, colour, Qt::AlignHCenter);
    return top + kHeight;
}

void FormPages::PutAddresses() {
    if (m_content.addresses.empty()) return;
    const double width = m_width / 2;
    constexpr double kWindowLeft = 30 * kPoint, kWindowTop = 108 * kPoint, kWindowHeight = 80 * kPoint;
    const bool isInWindow = m_content.isForWindowEnvelope;
    // The address can't move above the window of the envelope; a tall head pushes it further down.
    if (isInWindow) m_top = std::max(m_top, kWindowTop);
    // In a window the full height is reserved even for a short address, which keeps the rest of
    // the form out of it.
    double left = isInWindow ? kWindowLeft : 0, bottom = m_top + (isInWindow ? kWindowHeight : 0);
    for (const FormContent::Value& address : m_content.addresses) {
        const double top = PutLines(left, m_top, width - kGap, address.label, kLabel, Look::kLabel);
        bottom = std::max(bottom, PutLines(left, top, width - kGap, address.text, kText, Look::kText));
        left += width;
    }
    m_top = bottom + kGap;
}

void FormPages::PutTerms() {
    // Without terms there is no row, and the width below would be divided by zero.
    if (m_content.terms.empty()) return;
    const double width = m_width / double(m_content.terms.size());
    double left = 0, bottom = m_top;
    for (const FormContent::Value& value : m_content.terms) {
        const double top = PutLines(left, m_top, width - kCellPadding, value.label, kLabel, Look::kLabel);
        bottom = std::max(bottom, PutLines(left, top, width - kCellPadding, value.text, kText, Look::kText));
        left += width;
    }
    m_top = bottom + kGap;
}

// --- The lines ---

bool FormPages::HasRoom(double height) const {
    // The foot and one row for the sum carried forward are always kept free, so GoOnOverleaf can
    // still put that row on a page that is full.
    return m_top + height <= m_height - kFoot - kCarriedRow;
}

void FormPages::PutColumnTitles() {
    const double height = LineHeight(kLabel);
    std::vector<QStringList> titles;
    qsizetype most = 1;
    for (size_t i = 0; i < m_content.columns.size(); ++i) {
        const double width = m_columnWidths[i] - 2 * kCellPadding + kHairline;  // rounding breaks no word
        titles.push_back(Wrapped(m_content.columns[i].title, kLabel, width));
        most = std::max(most, titles[i].size());
    }
    const double row = kTitleRow + double(most - 1) * height;
    Fill({0, m_top, m_width, row}, Look::kHeader);
    for (size_t i = 0; i < titles.size(); ++i) {
        // Shorter titles are centred in the row. Beside one of two lines the row is 180 + 101.25
        // units high, and a title of one line begins 90 below its top.
        double top = m_top + (row - double(titles[i].size()) * height) / 2;
        for (const QString& line : titles[i]) {
            Put({m_columnLefts[i] + kCellPadding, top, m_columnWidths[i] - 2 * kCellPadding, height}, line,
                kLabel, Look::kTitle, m_content.columns[i].isFigure ? Qt::AlignRight : Qt::AlignLeft);
            top += height;
        }
    }
    m_top += row;
}

// The next page names the form again, and the lines go on under their titles.
void FormPages::GoOnOverleaf() {
    // This row belongs at the bottom of the old page, so it has to be put before the new one is
    // added.
    PutCarried("Carried forward");
    m_pages.emplace_back();
    const double height = LineHeight(kStrong);
    Put({0, 0, m_width, height}, m_content.company, kStrong, Look::kText);
    Put({0, 0, m_width, height}, m_content.title + " " + m_content.number, kText, Look::kLabel,
        Qt::AlignRight);
    m_top = height + kGap / 2;
    // Below the lines only words are left to go on, and they need no column titles.
    if (m_isBelowLines) return;
    PutColumnTitles();
    PutCarried("Brought forward");
}

void FormPages::PutCarried(const char* label) {
    // There is nothing to carry on a slip, before the first line, or once the totals have begun.
    if (m_carried.isEmpty()) return;
    const QRectF row(kCellPadding, m_top, m_width - 2 * kCellPadding, kCarriedRow);
    const double amount = QFontMetricsF(FontOf(kStrong)).horizontalAdvance(m_carried) + kGap;
    Put(row, m_carried, kStrong, Look::kText, Qt::AlignRight);
    // The right edge moves in by the width of the amount and a gap, so the label ends just before
    // it.
    Put(row.adjusted(0, 0, -amount, 0), label, kLabel, Look::kLabel, Qt::AlignRight);
    m_top += kCarriedRow;
}

void FormPages::PutLine(const FormContent::Line& line) {
    const Face face = line.kind == FormContent::Line::kItem ? kText : kStrong;
    const double height = LineHeight(face);
    std::vector<QStringList> cells;
    qsizetype count = 1;
    for (size_t i = 0; i < line.cells.size(); ++i) {
        const bool isFigure = m_content.columns[i].isFigure;
        // A figure stays in one piece, whatever the width of its column.
        cells.push_back(isFigure
                            ? QStringList(line.cells[i])
                            : Wrapped(line.cells[i], face, m_columnWidths[i] - 2 * kCellPadding + kHairline));
        count = std::max(count, cells.back().size());
    }
    const double whole = double(count) * height + kRowPadding;
    // The last line is known by its address, so the caller has to pass the line from m_content
    // itself; a copy would never be taken for the last.
    const bool isLast = &line == &m_content.lines.back();  // the totals never stand alone on a page
    // A line that doesn't fit moves overleaf whole, unless it is higher than 180 points: then it
    // begins here and is broken between its rows of text.
    if (!(isLast ? HasRoomForTotals(whole) : HasRoom(whole)) && whole <= kKeptTogether) GoOnOverleaf();
    m_top += kRowPadding / 2;
    for (qsizetype n = 0; n < count; ++n) {
        // This is for the long lines that were allowed to begin without enough room.
        if (!HasRoom(height)) GoOnOverleaf();
        for (size_t i = 0; i < cells.size(); ++i) {
            const QRectF cell(m_columnLefts[i] + kCellPadding, m_top, m_columnWidths[i] - 2 * kCellPadding,
                              height);
            // Past the end of a shorter cell `value` gives an empty text, and Put leaves that out.
            Put(cell, cells[i].value(n), face, Look::kText,
                m_content.columns[i].isFigure ? Qt::AlignRight : Qt::AlignLeft);
        }
        m_top += height;
        // Set only after the first row is put: a page break before that row carries the sum
        // without this line, a later one the sum with it.
        m_carried = line.carried;  // the amount stands beside the first line of the text
    }
    m_top += kRowPadding / 2;
    Fill({0, m_top, m_width, kHairline}, Look::kGridLine);
}

// --- Below the lines ---

double FormPages::HeightOf(const FormContent::Total& total) {
    return total.isGrand ? kGrandRow : LineHeight(kText) + kRowPadding;
}
double FormPages::TotalsHeight() const {
    double height = kRowPadding;
    for (const FormContent::Total& total : m_content.totals) height += HeightOf(total);
    return height;
}
// No sum is carried over from below them.
bool FormPages::HasRoomForTotals(double above) const {
    // HasRoom keeps a row free for the carried sum, which isn't needed here, so its height is
    // taken off again: the totals may reach down to the foot.
    return HasRoom(above + TotalsHeight() - kCarriedRow);
}

// The totals stay together; what else the form says stands beside them, and goes on overleaf if it must.
void FormPages::PutTotalsAndWords() {
    if (!HasRoomForTotals()) GoOnOverleaf();
    // Not before the page break above: if the totals have to move, their page still gets column
    // titles and the sum brought forward. Pages begun after this have neither.
    m_isBelowLines = true;
    m_carried.clear();
    const double top = m_top + kRowPadding;
    m_top = top;
    for (const FormContent::Total& total : m_content.totals) PutTotal(total);
    // The words begin again at the height of the first total, to the left of the totals.
    m_top = top + kRowPadding / 2;
    PutWords(m_content.message);
    PutWords(m_content.memo);
}

void FormPages::PutTotal(const FormContent::Total& total) {
    const double height = HeightOf(total);
    // The row is at the right edge, in the width that PutWords leaves free.
    const QRectF row(m_width - kTotalsWidth, m_top, kTotalsWidth, height);
    if (total.isGrand) Fill(row, Look::kHeader);
    const Face face = total.isGrand ? kGrand : kText;
    const QRectF text = row.adjusted(kCellPadding, 0, -kCellPadding, 0);
    Put(text, total.label, total.isGrand ? kStrong : kText, total.isGrand ? Look::kText : Look::kLabel);
    Put(text, total.text, face, Look::kText, Qt::AlignRight);
    m_top += height;
}

void FormPages::PutWords(const QString& words) {
    if (words.isEmpty()) return;
    // The lines keep clear of the totals, and keep the same narrow width when they go on overleaf.
    for (const QString& line : Wrapped(words, kText, m_width - kTotalsWidth - kGap)) {
        if (!HasRoom(LineHeight(kText))) GoOnOverleaf();
        Put({kCellPadding, m_top, m_width, LineHeight(kText)}, line, kText, Look::kText);
        m_top += LineHeight(kText);
    }
    m_top += kGap / 2;
}

void FormPages::PutFeet() {
    const double height = LineHeight(kLabel);
    const QRectF foot(0, m_height - height, m_width, height);
    for (size_t page = 0; page < m_pages.size(); ++page) {
        const QString text = QString("Page %1 of %2").arg(page + 1).arg(m_pages.size());
        // Added to each page directly, since Put reaches only the last one.
        m_pages[page].push_back({foot, Look::kLabel, text, kLabel, Qt::AlignRight | Qt::AlignVCenter});
    }
}
