#include "host/program/desktop/mainwindow.h"

#include <QCloseEvent>
#include <QGuiApplication>
#include <QMenuBar>
#include <QPainter>
#include <QScreen>
#include <QVBoxLayout>
#include <algorithm>

#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/messageloop.h"
#include "host/program/apphost/application.h"
#include "host/program/desktop/beginninglinks.h"
#include "host/program/desktop/desktop.h"
#include "host/program/desktop/hostmenus.h"
#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/windowplaces.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/formwindow.h"

namespace {

constexpr int kStripHeight = 30, kEntryInset = 14, kMostEntry = 220;
constexpr QSize kFirstSize(1280, 860);

QString CompanyName() {
    const CompanyFile* company = CompanyFile::Current();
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

// A window keeps its place in the strip when it comes to the front; a new one stands last.
void OpenWindowsStrip::Follow() {
    std::vector<HWND> open;
    KXPowerBarData* windows = GetOpenWindowList();
    for (int32_t i = 0; windows && i < windows->GetNumItems(); ++i) open.push_back(windows->GetItem(i));
    auto isIn = [](const std::vector<HWND>& list, HWND window) {
        return std::find(list.begin(), list.end(), window) != list.end();
    };
    std::erase_if(m_windows, [&](HWND window) { return !isIn(open, window); });
    for (HWND window : open) {
        if (!isIn(m_windows, window)) m_windows.push_back(window);
    }
    update();
}

std::vector<OpenWindowsStrip::Entry> OpenWindowsStrip::Entries() const {
    std::vector<Entry> entries;
    const int most = std::min(kMostEntry, width() / std::max(1, int(m_windows.size())));  // all stay in reach
    int left = 0;
    for (HWND window : m_windows) {
        const FormWinTag* form = FormWinHandleFromWindow(window);
        if (!form) continue;
        QString title = TextOf(form->title);
        int width = std::min(most, Look::TextWidth(Look::kFaceText, title) + 2 * kEntryInset);
        entries.push_back({window, title, {left, 0, width, kStripHeight}});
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
    m_firstPlace = geometry();
    if (Desktop::HasScreen() && WindowPlaces::WasMaximised(WindowPlaces::kMainFrame))
        setWindowState(Qt::WindowMaximized);
}

MainWindow::~MainWindow() {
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
    if (keptScreen && room.contains(kept)) return kept;
    QRect place({}, (keptScreen ? kept.size() : kFirstSize).boundedTo(room.size()));
    place.moveCenter(room.center());
    return place;
}

void MainWindow::Follow() {
    QString company = CompanyName();
    setWindowTitle(company.isEmpty() ? "Brennick" : company + " – Brennick");
    ShowMenus();
    m_strip->Follow();
    m_beginning->Follow();
}

// The menus stay; what they say is asked each time one opens.
void MainWindow::ShowMenus() {
    std::vector<HMENU> menus = GetMenuBar();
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
    event->ignore();
    MessageLoop::Post([] { EndApplication(); });
}
