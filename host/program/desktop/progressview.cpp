#include "host/program/desktop/progressview.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QKeyEvent>
#include <QProgressDialog>
#include <QWindow>
#include <limits>
#include <memory>

namespace ProgressView {

namespace {

// One at a time.
struct Display {
    std::unique_ptr<QProgressDialog> dialog;
    QElapsedTimer worked;
};
Display g_display;

void Open(const char* text, bool canCancel) {
    g_display.dialog = std::make_unique<QProgressDialog>(text, canCancel ? "Cancel" : QString(), 0, 100,
                                                         QApplication::activeWindow());
    g_display.dialog->setWindowModality(Qt::ApplicationModal);
    g_display.dialog->setMinimumDuration(
        std::numeric_limits<int>::max());  // it would come up over a question
    g_display.dialog->setAutoReset(false);
    g_display.dialog->setAutoClose(false);
    g_display.worked.start();
}

}  // namespace

bool Show(const char* text, int32_t percent, bool canCancel) {
    constexpr qint64 kShortWork = 500;  // milliseconds
    if (percent < 0) {
        g_display.dialog.reset();
        return true;
    }
    if (!g_display.dialog) Open(text, canCancel);
    g_display.dialog->setValue(percent);
    if (g_display.worked.elapsed() > kShortWork) {
        g_display.dialog->show();
        QCoreApplication::processEvents();
    }
    return !g_display.dialog->wasCanceled();
}

void Hide() {
    if (g_display.dialog) g_display.dialog->hide();
}

bool TakesAtOnce(const QObject* receiver, const QEvent& event) {
    if (!g_display.dialog || !g_display.dialog->isVisible()) return false;
    const QWindow* window = g_display.dialog->windowHandle();
    if (event.type() == QEvent::ShortcutOverride || event.type() == QEvent::KeyPress) {
        return static_cast<const QKeyEvent&>(event).key() == Qt::Key_Escape &&
               QGuiApplication::focusWindow() == window;
    }
    return receiver == window && event.type() != QEvent::KeyRelease;
}

}  // namespace ProgressView
