/*
 * Keeps a widget for each form window, message box and arrow that the engine shows, and is the
 * message loop's source of input. The engine's calls create, hide or mark widgets as they come in.
 * Wait, which runs when it is the user's turn, shows the modal windows, brings everything up to
 * date and takes the input. Widgets that are done with are only hidden by Bury and deleted at the
 * end of the outermost Wait, because code of theirs may still be running.
 */
#include "host/program/desktop/desktopview.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QLayout>
#include <QTimer>
#include <QToolTip>
#include <algorithm>

#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/arrowshape.h"
#include "host/ground/base/window.h"
#include "host/program/desktop/arrow.h"
#include "host/program/desktop/commandstrip.h"
#include "host/program/desktop/desktop.h"
#include "host/program/desktop/filedialog.h"
#include "host/program/desktop/formframe.h"
#include "host/program/desktop/formpainter.h"
#include "host/program/desktop/frontshadow.h"
#include "host/program/desktop/mainwindow.h"
#include "host/program/desktop/messageview.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/progressview.h"
#include "host/program/desktop/windowplaces.h"
#include "host/screen/screenengine/formwindow.h"

DesktopView::DesktopView()
    : m_main(std::make_unique<MainWindow>()), m_shadow(new FrontShadow(m_main->Desk())) {
    // Registered before the main window is filled and shown, so that whatever this sets off
    // already finds the view.
    SetEngineView(this);
    SetShellView(this);
    // The function can't capture the view, so it gets it from the engine; the cast holds because
    // this view was registered just before.
    SetScreenPlaces([](HWND window) { return static_cast<DesktopView&>(GetEngineView()).CornerOf(window); });
    MessageLoop::SetInputSource(this);
    m_main->Follow(nullptr);
    m_main->show();
    m_main->layout()->activate();  // the first window wants to know the room it has
}

DesktopView::~DesktopView() {
    MessageLoop::SetInputSource(nullptr);
    SetShellView(nullptr);
    SetScreenPlaces(nullptr);
    // The engine's view goes last, since the function for screen places reaches this object
    // through it.
    SetEngineView(nullptr);
}

// --- Windows and message boxes ---

void DesktopView::WindowOpened(FormWinTag* window) {
    auto* frame = new FormFrame(m_main->Desk(), window);
    m_frames[window] = frame;
    frame->Follow();
    m_isFrameStale = true;
}

void DesktopView::WindowGone(FormWinTag* window) {
    auto found = m_frames.find(window);
    if (found == m_frames.end()) return;
    // The frame lives on among the dead after the engine's window is gone, so it has to let go of
    // the window first.
    found->second->Forget();
    Bury(found->second);
    m_frames.erase(found);
    m_order.clear();  // what was behind it shows itself in front
    m_isFrameStale = true;
}

void DesktopView::WindowChanged(FormWinTag* window) {
    auto found = m_frames.find(window);
    if (found != m_frames.end()) found->second->Follow();
    m_isFrameStale = true;
}

void DesktopView::ArrowChanged(HWND arrow) {
    RECT place;
    // The place is filled in only for a visible arrow, and only then is it read below.
    const bool isShown = IsWindowVisible(arrow) && GetWindowRect(arrow, &place);
    // An arrow is never moved but replaced: the old widget goes in any case, and a hidden arrow
    // leaves no entry.
    if (auto found = m_arrows.find(arrow); found != m_arrows.end()) {
        Bury(found->second);
        m_arrows.erase(found);
    }
    const ArrowShape shape = GetArrowShape(arrow);
    if (isShown) m_arrows[arrow] = ShowArrow(m_main.get(), RectOf(place), {shape.width, shape.height});
}

// A window's inside begins below its strip of commands.
POINT DesktopView::CornerOf(HWND window) const {
    // A window without a frame gets the corner of the desk. With a frame whose canvas lies at
    // (100, 200) under a strip of 30 pixels, the answer is (100, 230).
    const QWidget* inside = m_main->Desk();
    int top = 0;
    if (auto found = m_frames.find(FormWinHandleFromWindow(window)); found != m_frames.end()) {
        inside = &found->second->Canvas();
        top = CommandStrip::Height(*found->first);
    }
    const QPoint corner = inside->mapToGlobal(QPoint(0, top));
    return {corner.x(), corner.y()};
}

bool DesktopView::ShowTip(FormWinTag* window, const RECT& place, const char* text) {
    constexpr int kShown = 20'000;
    auto found = m_frames.find(window);
    // False means that no tip came up, for want of a frame or of a screen.
    if (found == m_frames.end() || !Desktop::HasScreen()) return false;
    QToolTip::showText({place.left, place.bottom}, QString::fromUtf8(text), &found->second->Canvas(), {},
                       kShown);
    return true;
}

void DesktopView::Changed(const FormMgrTag* manager) {
    // A change without a manager, or in a window that has no frame, is passed over.
    auto found = manager ? m_frames.find(manager->window) : m_frames.end();
    if (found != m_frames.end()) found->second->Canvas().Changed();
}

void DesktopView::ObjectChanged(FormObjTag* object) {
    Changed(object->manager);
}
void DesktopView::TableChanged(TevraTableTag* table, int64_t) {
    Changed(table->manager);
}

int32_t DesktopView::WidthOfColumn(const TevraTableTag& table, int16_t column) {
    return WindowPlaces::FindWidth(table, column);
}
int32_t DesktopView::TextWidth(const FormObjTag* label) const {
    return LabelWidth(*label);
}
int32_t DesktopView::WidthOfDesk() const {
    return m_main->WidthOfDesk();
}

void DesktopView::MessageBoxOpened(OpenMessageBox* box) {
    ProgressView::Hide();
    for (FormFrame* frame : ModalToShow()) frame->show();  // else it would come up over the message
    QWidget* owner = QApplication::activeModalWidget();
    const bool asksForFile = box->input != BoxInput::kNone && box->input != BoxInput::kPassword;
    // Qt's dialog gets no entry in m_boxes, so ViewOf gives null for it and MessageBoxGone has
    // nothing to do. Without a screen such a box is a MessageView like the others.
    if (asksForFile && Desktop::HasScreen()) return OpenFileDialog(owner ? owner : m_main.get(), box);
    auto* view = new MessageView(owner ? owner : m_main.get(), box);
    m_boxes[box] = view;
    view->show();
    m_input.Surprise();
    for (auto& [window, frame] : m_frames) frame->Canvas().Changed();
}

void DesktopView::MessageBoxGone(OpenMessageBox* box) {
    auto found = m_boxes.find(box);
    if (found == m_boxes.end()) return;
    found->second->Forget();
    Bury(found->second);
    m_boxes.erase(found);
    for (auto& [window, frame] : m_frames) frame->Canvas().Changed();
}

MessageView* DesktopView::ViewOf(OpenMessageBox* box) const {
    auto found = m_boxes.find(box);
    return found == m_boxes.end() ? nullptr : found->second;
}

void DesktopView::BusyChanged(bool busy) {
    // Calls may nest, and each true needs its false: Qt stacks the cursors, and the count tells
    // Wait whether one is set.
    m_busy += busy ? 1 : -1;
    if (busy) {
        QApplication::setOverrideCursor(Qt::WaitCursor);
    } else {
        QApplication::restoreOverrideCursor();
    }
}

void DesktopView::Bury(QWidget* widget) {
    // Asked before hiding, while the widget can still be the active window. GiveKeyboard acts on
    // it later.
    if (widget->isWindow() && QApplication::activeWindow()) m_givesKeyboard = true;
    widget->hide();
    m_dead.push_back(widget);
}

void DesktopView::FrameChanged() {
    m_isFrameStale = true;
}

// --- The message loop's input ---

FormFrame* DesktopView::FrontOnDesk() const {
    // The list runs from front to back, so the first window that is neither hidden nor free of the
    // desk is the one in front.
    for (FormWinTag* window : OpenFormWindows()) {
        auto found = m_frames.find(window);
        if (found != m_frames.end() && !window->IsHidden() && !found->second->IsFree()) return found->second;
    }
    return nullptr;
}

// Front windows lie on top, and every stale window follows the engine before the user acts on it.
void DesktopView::BringUpToDate() {
    std::vector<FormWinTag*> order = OpenFormWindows();
    if (order != m_order) {
        // Raised from back to front: for the order A, B, C first C, then B, then A, which ends on
        // top.
        for (auto window = order.rbegin(); window != order.rend(); ++window) {
            if (auto found = m_frames.find(*window); found != m_frames.end()) {
                found->second->raise();
                found->second->Canvas().Changed();
                found->second->update();
            }
        }
        m_order = order;
        m_isFrameStale = true;
    }
    for (auto& [window, frame] : m_frames) {
        frame->KeepLow();
        frame->Canvas().Sync();
    }
    const CompanyFile* company = CompanyFile::Current();
    std::string path = company ? company->Path() : "";
    // No company counts as an empty path, so opening, changing and closing one are all noticed
    // here.
    if (path != std::exchange(m_company, path)) m_isFrameStale = true;
    FormFrame* front = FrontOnDesk();
    m_shadow->Follow(front);
    // The mark is cleared before Follow runs, so a change reported meanwhile is kept for the next
    // round.
    if (std::exchange(m_isFrameStale, false)) m_main->Follow(front);
}

// Modal windows come up when it is the user's turn, the front one last.
std::vector<FormFrame*> DesktopView::ModalToShow() const {
    std::vector<FormFrame*> frames;
    for (FormWinTag* window : OpenFormWindows()) {
        const auto found = m_frames.find(window);
        const bool waits = found != m_frames.end() && found->second->IsFree() && !window->IsHidden() &&
                           !found->second->isVisible();
        // Each goes before those found earlier, which turns front to back into back to front, so
        // the front one is shown last.
        if (waits) frames.insert(frames.begin(), found->second);
    }
    return frames;
}

// When a window closes at once with its question, the desktop may give the keyboard to nobody. Asked before
// it has dealt with both, it forgets.
void DesktopView::GiveKeyboard() {
    constexpr int kDesktopsTurn = 100;  // milliseconds
    if (!std::exchange(m_givesKeyboard, false)) return;
    // The main window is the timer's context, so the pointer is valid whenever the function runs.
    // If some window of the program is active by then, nothing is taken from it.
    QTimer::singleShot(kDesktopsTurn, m_main.get(), [main = m_main.get()] {
        if (QApplication::activeWindow()) return;
        QWidget* modal = QApplication::activeModalWidget();
        (modal ? modal : main)->activateWindow();
    });
}

void DesktopView::Wait(int32_t milliseconds) {
    ProgressView::Hide();
    for (FormFrame* frame : ModalToShow()) {
        frame->show();
        if (m_input.GoesOn()) m_input.Surprise();
    }
    GiveKeyboard();
    BringUpToDate();
    QTimer timeUp;
    timeUp.setSingleShot(true);
    // A negative time starts no timer and so sets no limit.
    if (milliseconds >= 0) timeUp.start(milliseconds);
    ++m_waiting;
    if (m_busy) QApplication::setOverrideCursor(Qt::ArrowCursor);  // it is the user's turn
    const bool isAllThere = m_input.TakeNext();
    if (m_busy) QApplication::restoreOverrideCursor();
    // Only the outermost Wait clears up: from two nested ones the inner leaves the count at 1 and
    // returns, since a handler of a buried widget may lie between them.
    if (--m_waiting > 0 || !isAllThere) return;
    // A widget that was already deleted along with its parent has become null here, and deleting
    // null does nothing.
    for (const QPointer<QWidget>& widget : m_dead) delete widget;
    m_dead.clear();
}

void DesktopView::Wake() {
    // Goes to the dispatcher of the application's thread, whichever thread calls; Qt allows wakeUp
    // from any. There may be no dispatcher, and then nobody needs waking.
    if (auto* dispatcher = QAbstractEventDispatcher::instance(QCoreApplication::instance()->thread())) {
        dispatcher->wakeUp();
    }
}
