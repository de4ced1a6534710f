/*
 * Starts, runs and stops the Qt view of the program, and lends the rest of the program what needs
 * Qt: beep, opening files, progress, list printing and the clipboard. Start makes the one
 * DesktopView that Paint works on, Run loops until the main frame is gone, and Stop deletes the
 * view. The functions for pictures and paper call NeedQt themselves and draw from the engine's
 * state, not from the widgets on the desk. PressKeys and CloseMenus act on whatever has the
 * keyboard or is popped up at that moment.
 */
#include "host/program/desktop/desktop.h"

#include <QApplication>
#include <QClipboard>
#include <QDesktopServices>
#include <QElapsedTimer>
#include <QGuiApplication>
#include <QIcon>
#include <QImage>
#include <QKeySequence>
#include <QRegularExpression>
#include <QSessionManager>
#include <QUrl>
#include <QWindow>
#include <functional>
#include <memory>

#include "host/books/commonkit/usercontact.h"
#include "host/books/hostservices/session.h"
#include "host/documents/pageoutput/pagejob.h"
#include "host/documents/pageoutput/qtapplication.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/resources.h"
#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/formpainter.h"
#include "host/program/desktop/inputevents.h"
#include "host/program/desktop/look.h"
#include "host/program/desktop/mainwindow.h"
#include "host/program/desktop/messageview.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/paper.h"
#include "host/program/desktop/progressview.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/printlists.h"
#include "host/screen/screenengine/waitcursor.h"
#include "host/services/addonfunctions/rdepastehelper.h"

namespace Desktop {

namespace {

DesktopView* g_view = nullptr;  // not torn down by a sudden exit

// The static initialiser runs on the first call only, so the look is applied once however many
// functions ask for Qt.
void NeedQt() {
    static const bool isDressed = [] {
        NeedQtApplication();
        Look::Apply();
        return true;
    }();
    (void)isDressed;
}

bool PrintOn(PrintJob printer, const FormContent& content) {
    PageJob job(std::move(printer));
    // A job that did not open prints nothing, but End is still called, and its result is the
    // answer.
    if (job.IsOpen()) job.Print({&content, 1});
    return job.End();
}

bool PrintList(const PrintedList& list) {
    return PrintOn(PrintJob(TextOf(list.title)), ContentOf(list));
}

// Whoever logs out is asked as when he closes the main frame, and may stay after all.
void EndSession(QSessionManager& session) {
    // When nobody may be asked, the logout goes on without a question.
    if (!session.allowsInteraction()) return;
    const WaitCursor wait;
    // An open modal widget still waits for its own answer, so the logout is cancelled without even
    // trying to close the company.
    if (QApplication::activeModalWidget() || !CloseCompany()) session.cancel();
}

}  // namespace

void Start() {
    NeedQt();
    QApplication::setDesktopFileName("brennick");
    QApplication::setWindowIcon(QIcon((ProgramResourceFolder("host") + "/pictures/brennick.png").c_str()));
    g_view = new DesktopView;
    // The main window is the context of the connection, which therefore ends when Stop deletes the
    // view.
    QObject::connect(qGuiApp, &QGuiApplication::commitDataRequest, &g_view->Main(), &EndSession);
    GetUserContact().beep = [](int32_t) { QApplication::beep(); };
    GetUserContact().openFile = [](const char* path) {
        return HasScreen() && QDesktopServices::openUrl(QUrl::fromLocalFile(path));
    };
    GetUserContact().progress = &ProgressView::Show;
    SetListPrinter(&PrintList);
    RDEPasteHelper::SetClipboardReader(
        [] { return Util::TString(QGuiApplication::clipboard()->text().toUtf8().constData()); });
}

void Stop() {
    GetUserContact().progress = nullptr;
    // The pointer is null before the destructor runs, so Paint finds no view during the teardown,
    // and a second Stop deletes nothing.
    delete std::exchange(g_view, nullptr);
}

void Run() {
    MessageLoop::RunUntil([] { return !UIGetMainFrame(); });
}

void Paint() {
    constexpr qint64 kLongest = 1000;  // milliseconds
    if (!g_view || !HasScreen()) return;
    const QWindow* main = g_view->Main().windowHandle();
    QElapsedTimer waited;
    waited.start();
    // Events are handled at least once, then until the window is exposed, minimized or the second
    // is over. User input stays queued, so no click starts anything in between.
    do QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    while (!main->isExposed() && !g_view->Main().isMinimized() && waited.elapsed() < kLongest);
}

bool HasScreen() {
    return QGuiApplication::platformName() != "offscreen";
}

bool PressKeys(const std::string& keys) {
    // Group 1 is a name in <>, group 2 a single character: "An<Tab>" gives A, n and Tab. A "<"
    // that is never closed is typed as itself.
    static const QRegularExpression kOneKey("<([^<>]+)>|(.)", QRegularExpression::DotMatchesEverythingOption);
    for (const QRegularExpressionMatch& each : kOneKey.globalMatch(QString::fromStdString(keys))) {
        if (!each.captured(2).isEmpty()) {
            InputEvents::Press(each.captured(2)[0]);
            continue;
        }
        const QKeySequence key(each.captured(1));
        // A sequence of two chords is refused as well. The keys before the refused one have been
        // pressed by then.
        if (key.count() != 1 || key[0].key() == Qt::Key_unknown) return false;
        // Which is how the system reports Shift+Tab.
        const bool isBack = key[0] == QKeyCombination(Qt::ShiftModifier, Qt::Key_Tab);
        InputEvents::Press(isBack ? Qt::Key_Backtab : key[0].key(), key[0].keyboardModifiers());
    }
    // A window that waits for a scanner holds back the last letter until another key comes.
    if (!keys.ends_with('>')) InputEvents::Press(Qt::Key_Control);
    return true;
}

void CloseMenus() {
    while (QWidget* menu = QApplication::activePopupWidget()) {
        // A menu that refuses to close would stay the active popup and keep the loop going
        // forever.
        if (!menu->close()) return;
    }
}

bool SavePicture(FormWinTag* window, const char* path) {
    NeedQt();
    Touch touch;
    touch.focused = window->manager->current;
    QImage picture(WindowSize(*window), QImage::Format_RGB32);
    QPainter painter(&picture);
    PaintWindow(painter, *window, picture.size(), touch, {-1, -1});
    // The painter has to let go of the image before it is saved.
    painter.end();
    return picture.save(path, "PNG");
}

bool SavePicture(OpenMessageBox* box, const char* path) {
    NeedQt();
    MessageView view(nullptr, box);
    return view.grab().save(path, "PNG");
}

bool SavePaper(FormWinTag* window, const char* path) {
    NeedQt();
    return PrintOn(PrintJob(TextOf(window->title), QString::fromUtf8(path)), ContentOf(window));
}

bool PrintToFile(FormWinTag* window, const char* path) {
    KXCommandMap* commands = GetWindowCommandMap(window->handle);
    if (!commands || !commands->Exists("kxw:print")) return SavePaper(window, path);
    NeedQt();
    PdfOutput::SetPath(path);
    PdfOutput::Begin();
    ExecuteCommandInContext(commands, CCommandAndArgs("kxw:print"));
    PdfOutput::End();
    // A command that wrote no file, or another one than asked for, counts as a failure.
    return PdfOutput::GetLastFile() == path;
}

}  // namespace Desktop
