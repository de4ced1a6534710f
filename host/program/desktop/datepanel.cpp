/*
 * A popup with a month of days that hands the chosen one to a callback. The date it holds is both
 * the marked day and the month on show, so moving the mark over the end of a month turns the page.
 * Keys and clicks end in Show(), which moves the mark, or in Choose(), which closes the panel and
 * reports. Painting and clicks share DayRect() and FirstShown(), so they can't disagree about a
 * day.
 */
#include "host/program/desktop/datepanel.h"

#include <QKeyEvent>
#include <QLocale>
#include <QPainter>
#include <QScreen>
#include <map>

#include "host/books/commonkit/datetype.h"
#include "host/program/desktop/look.h"

namespace {

// Six weeks, because a month of 31 days that begins on the last day of a week needs 6 + 31 = 37
// places, more than five rows have.
constexpr int kDayWidth = 30, kDayHeight = 26, kWeeks = 6, kTitleHeight = 34, kNamesHeight = 20, kEdge = 8;
constexpr QSize kSize(7 * kDayWidth + 2 * kEdge, kTitleHeight + kNamesHeight + kWeeks * kDayHeight + kEdge);

QRect ArrowRect(bool forward) {
    return {forward ? kSize.width() - kEdge - kDayWidth : kEdge, 4, kDayWidth, kTitleHeight - 8};
}

}  // namespace

void DatePanel::Open(QWidget* owner, const QRect& field, QDate date, Chosen chosen) {
    auto* panel = new DatePanel(owner, date, std::move(chosen));
    QRect screen = owner->screen()->availableGeometry();
    // Below the field if the screen has room, else above it, with a pixel between them in both
    // cases.
    bool fitsBelow = field.bottom() + 2 + kSize.height() <= screen.bottom();
    panel->move(field.left(), fitsBelow ? field.bottom() + 2 : field.top() - 1 - kSize.height());
    panel->show();
}

DatePanel::DatePanel(QWidget* owner, QDate date, Chosen chosen)
    : QWidget(owner, Qt::Popup), m_date(date), m_chosen(std::move(chosen)) {
    // Open() keeps no pointer: closing is what frees the panel.
    setAttribute(Qt::WA_DeleteOnClose);
    // Without it, moves would arrive only while a button is held, and the pointer wouldn't change
    // over the days.
    setMouseTracking(true);
    setFixedSize(kSize);
}

QDate DatePanel::FirstShown() const {
    QDate first(m_date.year(), m_date.month(), 1);
    int weekBegins = QLocale().firstDayOfWeek();
    // Goes back to the start of the week. A month that begins on Wednesday (3) in weeks from
    // Sunday (7) gives (3 - 7 + 7) % 7 = 3 days back; without the 7 added the result would be
    // negative and skip days forward.
    return first.addDays(-((first.dayOfWeek() - weekBegins + 7) % 7));
}

QRect DatePanel::DayRect(int day) const {
    // Place 9 is column 2 of row 1, at x = 8 + 2 * 30 = 68 and y = 54 + 26 = 80.
    return {kEdge + day % 7 * kDayWidth, kTitleHeight + kNamesHeight + day / 7 * kDayHeight, kDayWidth,
            kDayHeight};
}

QDate DatePanel::DayAt(const QPoint& point) const {
    for (int day = 0; day < 7 * kWeeks; ++day) {
        if (DayRect(day).contains(point)) return FirstShown().addDays(day);
    }
    // An invalid date: the point is on none of the days.
    return {};
}

void DatePanel::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.fillRect(rect(), QColor(Look::kPaper));
    painter.setPen(QColor(Look::kButtonLine));
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
    Look::DrawLine(painter, {0, 0, width(), kTitleHeight}, Qt::AlignCenter, Look::kFaceStrong, Look::kText,
                   QLocale().toString(m_date, "MMMM yyyy"));
    Look::DrawSideArrow(painter, ArrowRect(false), false);
    Look::DrawSideArrow(painter, ArrowRect(true), true);
    const DateType32 now = GetSystemDate();
    const QDate today(now.GetYear(), now.GetMonth(), now.GetDay());
    for (int day = 0; day < 7 * kWeeks; ++day) {
        QRect room = DayRect(day);
        QDate date = FirstShown().addDays(day);
        // The first row also supplies the names of the weekdays above it, so they follow the
        // locale's first day.
        if (day < 7) {
            Look::DrawLine(painter, room.translated(0, -kNamesHeight), Qt::AlignHCenter, Look::kFaceLabel,
                           Look::kLabel, QLocale().dayName(date.dayOfWeek(), QLocale::ShortFormat).left(2));
        }
        bool isMarked = date == m_date, isToday = date == today;
        if (isMarked) painter.fillRect(room.adjusted(1, 1, -1, -1), QColor(Look::kAccent));
        // The first match counts: the marked day wins over all, and today is faint when it lies in
        // a neighbouring month.
        QRgb colour = isMarked                         ? Look::kPaper
                      : date.month() != m_date.month() ? Look::kFaint
                      : isToday                        ? Look::kAccent
                                                       : Look::kText;
        Look::DrawLine(painter, room, Qt::AlignCenter, Look::kFaceText, colour, QString::number(date.day()));
    }
}

void DatePanel::Show(QDate date) {
    m_date = date;
    update();
}

void DatePanel::Choose(QDate date) {
    // A copy, since close() gives the panel up for deletion and the callback has to outlive it.
    // The panel is gone from the screen by the time the callback runs.
    Chosen chosen = m_chosen;
    close();
    chosen(date);
}

void DatePanel::keyPressEvent(QKeyEvent* event) {
    static const std::map<int, int> kDays{{Qt::Key_Left, -1}, {Qt::Key_Right, 1},  {Qt::Key_Up, -7},
                                          {Qt::Key_Down, 7},  {Qt::Key_Minus, -1}, {Qt::Key_Plus, 1}};
    static const std::map<int, int> kMonths{{Qt::Key_PageUp, -1}, {Qt::Key_PageDown, 1}};
    int key = event->key();
    if (kDays.contains(key)) {
        Show(m_date.addDays(kDays.at(key)));
    } else if (kMonths.contains(key)) {
        // Qt keeps the day within the new month: from 31 January a page down gives the last day of
        // February, and a page up from there doesn't return to the 31st.
        Show(m_date.addMonths(kMonths.at(key)));
    } else if (key == Qt::Key_Return || key == Qt::Key_Enter) {
        Choose(m_date);
    } else if (key == Qt::Key_Escape || key == Qt::Key_F4) {
        close();
    }
}

void DatePanel::mousePressEvent(QMouseEvent* event) {
    QPoint point = event->position().toPoint();
    // A popup also receives presses outside itself, and such a press closes it without a choice.
    if (!rect().contains(point)) {
        close();
    } else if (ArrowRect(false).contains(point) || ArrowRect(true).contains(point)) {
        Show(m_date.addMonths(ArrowRect(true).contains(point) ? 1 : -1));
    } else if (DayAt(point).isValid()) {
        // Days of the neighbouring months can be chosen too, as they have places in the grid.
        Choose(DayAt(point));
    }
}

void DatePanel::mouseMoveEvent(QMouseEvent* event) {
    bool isOnDay = DayAt(event->position().toPoint()).isValid();
    setCursor(isOnDay ? Qt::PointingHandCursor : Qt::ArrowCursor);
}
