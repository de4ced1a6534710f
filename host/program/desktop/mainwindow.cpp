/*
 * Sets up the main frame with its strip above the desk, finds where it stands on the screen, and
 * keeps title, menus and strip in step with the work. The constructor takes its place from
 * WindowPlaces and the destructor hands it back, so the two must agree on what counts as the
 * unmaximised place. Follow is the single entry for refreshing: it sets the title, rebuilds the
 * menu bar if needed, then passes on to the strip and the beginning links.
 */
#include "host/program/desktop/mainwindow.h"

#include <QCloseEvent>
#include <QGuiApplication>
#include <QMenuBar>
#include <QPainter>
#include <QScreen>
#include <QVBoxLayout>
#include <algorithm>
#include <filesystem>

#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/messageloop.h"
#include "host/program/apphost/application.h"
#include "host/program/desktop/beginninglinks.h"
#include "host/program/desktop/desktop.h"
#include "host/program/desktop/hostmenus.h"
#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/openwindowsstrip.h"
#include "host/program/desktop/windowplaces.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"

namespace {

constexpr QSize kFirstSize(1280, 860);

QString CompanyName() {
    const CompanyFile* company = CompanyFile::Current();
    return company ? QString::fromStdString(std::filesystem::path(company->Path()).stem()) : QString();
}

}  // namespace

MainWindow::MainWindow()
    : m_strip(new OpenWindowsStrip(this)),
      m_desk(new QWidget(this)),
      m_beginning(new BeginningLinks(m_desk)) {
    auto* middle = new QWidget(this);
    auto* rows = new QVBoxLayout(middle);
    rows->setContentsMargins(0, 0, 0, 0);
    rows->setSpacing(0);
    rows->addWidget(m_strip);
    rows->addWidget(m_desk, 1);
    setCentralWidget(middle);
    m_desk->setAutoFillBackground(true);
    m_desk->setPalette(QPalette(QColor(Look::kDesk)));
    setGeometry(FirstPlace());
    // Read back before the window is maximised, so that the destructor can tell whether its normal
    // place changed since.
    m_firstPlace = geometry();
    // With nothing kept, a room of 1358 by 734 cuts the first size to 1280 by 734, which differs
    // from kFirstSize and so counts as small.
    const bool isScreenSmall =
        !WindowPlaces::Find(WindowPlaces::kMainFrame).isValid() && size() != kFirstSize;
    m_opensMaximised =
        Desktop::HasScreen() && WindowPlaces::WasMaximised(WindowPlaces::kMainFrame, isScreenSmall);
    if (m_opensMaximised) setWindowState(Qt::WindowMaximized);
}

MainWindow::~MainWindow() {
    // While maximised, geometry() would be the whole screen; normalGeometry() is the place to
    // return to.
    if (normalGeometry() != m_firstPlace) WindowPlaces::Keep(WindowPlaces::kMainFrame, normalGeometry());
    WindowPlaces::KeepMaximised(WindowPlaces::kMainFrame, isMaximized());
}

// Where its user had it last. The screen on which it stood may have been unplugged, or be smaller today.
QRect MainWindow::FirstPlace() const {
    constexpr QMargins kFrame(4, 30, 4, 4);  // of the system, around it
    if (!Desktop::HasScreen()) return {{}, kFirstSize};
    const QRect kept = WindowPlaces::Find(WindowPlaces::kMainFrame);
    const QScreen* keptScreen = kept.isValid() ? QGuiApplication::screenAt(kept.center()) : nullptr;
    const QRect room = (keptScreen ? keptScreen : screen())->availableGeometry().marginsRemoved(kFrame);
    // A kept place that sticks out is cut to the room and centred on its own screen; without such
    // a screen the first size is used instead.
    if (keptScreen && room.contains(kept)) return kept;
    QRect place({}, (keptScreen ? kept.size() : kFirstSize).boundedTo(room.size()));
    place.moveCenter(room.center());
    return place;
}

void MainWindow::Follow(FormFrame* front) {
    QString company = CompanyName();
    setWindowTitle(company.isEmpty() ? "Brennick" : company + " – Brennick");
    ShowMenus();
    m_strip->Follow(front);
    m_beginning->Follow();
}

// The menus stay; what they say is asked each time one opens.
void MainWindow::ShowMenus() {
    std::vector<HMENU> menus = GetMenuBar();
    // Equal handles leave the bar standing; titles are read only when it is rebuilt.
    if (menus == m_menus) return;
    m_menus = menus;
    menuBar()->clear();
    for (HMENU menu : menus) {
        QMenu* shown = menuBar()->addMenu(TextOf(menu->title));
        connect(shown, &QMenu::aboutToShow, this, [shown, menu] { HostMenus::Fill(shown, menu); });
    }
}

void MainWindow::keyPressEvent(QKeyEvent* event) {
    if (!HostMenus::UseKey(*event)) QMainWindow::keyPressEvent(event);
}

void MainWindow::closeEvent(QCloseEvent* event) {
    // The window refuses to close by itself; ending is left to the posted call.
    event->ignore();
    MessageLoop::Post([] { EndApplication(); });
}
