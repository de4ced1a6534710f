/*
 * Shows one entry for each open form window and, for a front window that fills the desk, its
 * signs. Follow is where the list of windows, the front frame and the place of the signs are
 * brought up to date, so it must run after windows open, close or change places. Entries works out
 * the rectangles anew for each painting and each click, so that a click finds what was painted.
 */
#include "host/program/desktop/openwindowsstrip.h"

#include <QMouseEvent>
#include <QPainter>
#include <algorithm>

#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/formwindow.h"

namespace {

constexpr int kStripHeight = 30, kEntryInset = 14;

// How wide an entry may be so that all have their place: short names stay whole.
int MostWidth(std::vector<int> wanted, int room) {
    // Sorts its own copy, as the caller needs its order. The narrowest come first and hand on what
    // they leave: for 50, 100, 200 and 300 in a room of 400, the first two fit, 250 remain for
    // two, and the answer is 125. If all fit, it is the widest.
    std::ranges::sort(wanted);
    for (size_t i = 0; i < wanted.size(); ++i) {
        const int share = room / int(wanted.size() - i);
        if (wanted[i] > share) return share;
        room -= wanted[i];
    }
    return wanted.empty() ? 0 : wanted.back();
}

}  // namespace

struct OpenWindowsStrip::Entry {
    HWND window;
    QString title;
    QRect rect;
};

OpenWindowsStrip::OpenWindowsStrip(QWidget* parent) : QWidget(parent) {
    setFixedHeight(kStripHeight);
    // Without this, move events come only while a button is held, and the signs could not answer
    // to hovering.
    setMouseTracking(true);
}

// A window keeps its place in the strip when it comes to the front; a new one stands last.
void OpenWindowsStrip::Follow(FormFrame* front) {
    std::vector<HWND> open;
    KXPowerBarData* windows = GetOpenWindowList();
    // Without a list no window counts as open, and the strip is emptied below.
    for (int32_t i = 0; windows && i < windows->GetNumItems(); ++i) open.push_back(windows->GetItem(i));
    auto isIn = [](const std::vector<HWND>& list, HWND window) {
        return std::find(list.begin(), list.end(), window) != list.end();
    };
    std::erase_if(m_windows, [&](HWND window) { return !isIn(open, window); });
    for (HWND window : open) {
        if (!isIn(m_windows, window)) m_windows.push_back(window);
    }
    m_front = front;
    const bool hasSigns = front && front->FillsDesk();
    // The lowest row of pixels is left to the line that paintEvent draws. Without signs the place
    // is an empty rectangle.
    m_signs.Place(hasSigns ? rect().adjusted(0, 0, 0, -1) : QRect(), true);
    update();
}

std::vector<OpenWindowsStrip::Entry> OpenWindowsStrip::Entries() const {
    std::vector<Entry> entries;
    std::vector<int> widths;
    for (HWND window : m_windows) {
        const FormWinTag* form = FormWinHandleFromWindow(window);
        // Skipped before either list grows, so that entries and widths keep the same index; the
        // loop below relies on it.
        if (!form) continue;
        entries.push_back({window, TextOf(form->title), {}});
        widths.push_back(Look::TextWidth(Look::kFaceText, entries.back().title) + 2 * kEntryInset);
    }
    const int most = MostWidth(widths, width() - m_signs.Width());
    for (int left = 0; Entry & entry : entries) {
        const int width = std::min(most, widths[size_t(&entry - entries.data())]);
        entry.rect = {left, 0, width, kStripHeight};
        left += width;
    }
    return entries;
}

HWND OpenWindowsStrip::WindowAt(const QPoint& point) const {
    for (const Entry& entry : Entries()) {
        if (entry.rect.contains(point)) return entry.window;
    }
    return nullptr;
}

void OpenWindowsStrip::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.fillRect(rect(), QColor(Look::kGround));
    painter.fillRect(0, height() - 1, width(), 1, QColor(Look::kPanelLine));
    // The entry to mark is asked for at each painting; m_front serves only the signs.
    HWND front = WMFrontWindow();
    for (const Entry& entry : Entries()) {
        bool isFront = entry.window == front;
        if (isFront) {
            painter.fillRect(entry.rect, QColor(Look::kPaper));
            // Painted after the grey line at the bottom, which it covers under the front entry.
            painter.fillRect(entry.rect.left(), kStripHeight - 2, entry.rect.width(), 2,
                             QColor(Look::kAccent));
        }
        Look::DrawLine(painter, entry.rect.adjusted(kEntryInset, 0, -kEntryInset, 0), Qt::AlignVCenter,
                       Look::kFaceText, isFront ? Look::kText : Look::kLabel, entry.title);
    }
    m_signs.Paint(painter, true);
}

void OpenWindowsStrip::resizeEvent(QResizeEvent*) {
    // The signs are placed by the strip's size and have to be placed again.
    Follow(m_front);
}

void OpenWindowsStrip::mousePressEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    const QPoint point = event->position().toPoint();
    // The signs come first: a press on one must not choose a window as well.
    if (m_signs.Press(point) != WindowSigns::kNone) return;
    if (HWND window = WindowAt(point)) ChooseWindow(window);
}

void OpenWindowsStrip::mouseReleaseEvent(QMouseEvent* event) {
    const WindowSigns::Sign clicked = m_signs.Release(event->position().toPoint());
    // The frame may be gone since the press; the QPointer is then null.
    if (m_front) m_front->Use(clicked);
}

// The window that the first click has brought to the front or uncovered is not meant.
void OpenWindowsStrip::mouseDoubleClickEvent(QMouseEvent*) {}

void OpenWindowsStrip::mouseMoveEvent(QMouseEvent* event) {
    Hover(event->position().toPoint());
}
void OpenWindowsStrip::leaveEvent(QEvent*) {
    // A point outside the strip, so that no sign stays lit once the mouse has left.
    Hover({-1, -1});
}
void OpenWindowsStrip::Hover(const QPoint& point) {
    if (m_signs.Hover(point)) update();
}
