/*
 * Builds the main frame: a menu bar, a strip with one entry for each open form window, and the
 * desk below. Follow brings title, menus and strip up to date with the program's state. The strip
 * stores no entries; painting and clicking both work them out from the list of open windows, so a
 * click is judged by the same layout rules as the picture. Choosing an entry, using a key and
 * closing the frame are passed on to the command side.
 */
#include "host/desktop/mainwindow.h"

#include <QCloseEvent>
#include <QMenuBar>
#include <QPainter>
#include <QVBoxLayout>
#include <algorithm>

#include "host/apphost/application.h"
#include "host/base/messageloop.h"
#include "host/commandshell/mainframe.h"
#include "host/commandshell/menus.h"
#include "host/desktop/hostmenus.h"
#include "host/desktop/look.h"
#include "host/desktop/objectview.h"
#include "host/screenengine/formwindow.h"
#include "host/storekernel/companyfile.h"

namespace {

constexpr int kStripHeight = 30, kEntryInset = 14, kMostEntry = 220;
constexpr QSize kFirstSize(1280, 860);

QString CompanyName() {
    const CompanyFile* company = CompanyFile::Current();
    // Takes the last part of the path up to its first dot: /books/Acme.2.dat gives Acme. Without a
    // company the name is empty, and the title shows the program's name alone.
    return company ? QString::fromStdString(company->Path()).section('/', -1).section('.', 0, 0) : QString();
}

}  // namespace

// --- Open windows ---

struct OpenWindowsStrip::Entry {
    HWND window;
    QString title;
    QRect rect;
};

OpenWindowsStrip::OpenWindowsStrip(QWidget* parent) : QWidget(parent) {
    setFixedHeight(kStripHeight);
}

std::vector<OpenWindowsStrip::Entry> OpenWindowsStrip::Entries() const {
    std::vector<Entry> entries;
    KXPowerBarData* windows = GetOpenWindowList();
    // The list may be null, which gives an empty strip; windows without a form behind them are
    // left out.
    for (int32_t i = 0; windows && i < windows->GetNumItems(); ++i) {
        FormWinTag* form = FormWinHandleFromWindow(windows->GetItem(i));
        if (form) entries.push_back({windows->GetItem(i), TextOf(form->title), {}});
    }
    // Where a window stands in the strip does not change when it comes to the front.
    std::sort(entries.begin(), entries.end(),
              [](const Entry& a, const Entry& b) { return a.window < b.window; });
    int left = 0;
    for (Entry& entry : entries) {
        // A title 60 pixels wide gives an entry of 88, with 14 free on both sides; one of 300
        // stops at 220 and is shortened when drawn.
        int width = std::min(kMostEntry, Look::TextWidth(Look::kFaceText, entry.title) + 2 * kEntryInset);
        entry.rect = {left, 0, width, kStripHeight};
        left += width;
    }
    return entries;
}

void OpenWindowsStrip::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.fillRect(rect(), QColor(Look::kGround));
    painter.fillRect(0, height() - 1, width(), 1, QColor(Look::kPanelLine));
    HWND front = WMFrontWindow();
    for (const Entry& entry : Entries()) {
        bool isFront = entry.window == front;
        if (isFront) {
            painter.fillRect(entry.rect, QColor(Look::kPaper));
            // Painted after the grey line, whose last pixel row it covers under the front window's
            // entry.
            painter.fillRect(entry.rect.left(), kStripHeight - 2, entry.rect.width(), 2,
                             QColor(Look::kAccent));
        }
        Look::DrawLine(painter, entry.rect.adjusted(kEntryInset, 0, -kEntryInset, 0), Qt::AlignVCenter,
                       Look::kFaceText, isFront ? Look::kText : Look::kLabel, entry.title);
    }
}

void OpenWindowsStrip::mousePressEvent(QMouseEvent* event) {
    for (const Entry& entry : Entries()) {
        if (entry.rect.contains(event->position().toPoint())) {
            ChooseWindow(entry.window);
            return;
        }
    }
}

// --- The frame ---

MainWindow::MainWindow() : m_strip(new OpenWindowsStrip(this)), m_desk(new QWidget(this)) {
    auto* middle = new QWidget(this);
    auto* rows = new QVBoxLayout(middle);
    rows->setContentsMargins(0, 0, 0, 0);
    rows->setSpacing(0);
    rows->addWidget(m_strip);
    // The stretch of 1 gives the desk all height that the strip, fixed at 30, does not take.
    rows->addWidget(m_desk, 1);
    setCentralWidget(middle);
    m_desk->setAutoFillBackground(true);
    m_desk->setPalette(QPalette(QColor(Look::kDesk)));
    resize(kFirstSize);
}

void MainWindow::Follow() {
    QString company = CompanyName();
    setWindowTitle(company.isEmpty() ? "Brennick" : company + " – Brennick");
    ShowMenus();
    m_strip->update();
}

// The menus stay; what they say is asked each time one opens.
void MainWindow::ShowMenus() {
    std::vector<HMENU> menus = GetMenuBar();
    // Compares the handles only, so a new title under an old handle is not picked up here. Leaving
    // early also keeps the menus from being torn down at each call of Follow.
    if (menus == m_menus) return;
    m_menus = menus;
    menuBar()->clear();
    for (HMENU menu : menus) {
        QMenu* shown = menuBar()->addMenu(TextOf(menu->title));
        // The handle is kept by the connection and used at every opening, so the menu behind it
        // must live as long as it stands in the bar.
        connect(shown, &QMenu::aboutToShow, this, [shown, menu] { HostMenus::Fill(shown, menu); });
    }
}

void MainWindow::keyPressEvent(QKeyEvent* event) {
    // Gets the keys that the focused widget left unused; what no menu wants goes on to Qt.
    if (!HostMenus::UseKey(*event)) QMainWindow::keyPressEvent(event);
}

void MainWindow::closeEvent(QCloseEvent* event) {
    // Refusing the event keeps Qt from closing the frame by itself. Ending the program is left to
    // EndApplication, which is posted to the message loop instead of being called inside the close
    // event.
    event->ignore();
    MessageLoop::Post([] { EndApplication(); });
}
