#include "host/program/desktop/progressview.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QProgressBar>
#include <QProgressDialog>
#include <QPushButton>
#include <limits>
#include <memory>

#include "host/program/desktop/desktopview.h"

namespace ProgressView {

namespace {

// One at a time.
struct Display {
    std::unique_ptr<QProgressDialog> dialog;
    QProgressBar* bar = nullptr;  // set by itself, for the dialog would hand on what the user does
    QElapsedTimer worked;
};
Display g_display;

void Open(const char* text, bool canCancel) {
    g_display.dialog = std::make_unique<QProgressDialog>(text, canCancel ? "Cancel" : QString(), 0, 100,
                                                         QApplication::activeWindow());
    g_display.bar = g_display.dialog->findChild<QProgressBar*>();
    // Not with the Enter that was meant for the window behind.
    if (auto* cancel = g_display.dialog->findChild<QPushButton*>()) cancel->setFocusPolicy(Qt::NoFocus);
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
        const bool wasShown = g_display.dialog && g_display.worked.elapsed() > kShortWork;
        g_display.dialog.reset();
        // A second Escape is not for what comes up now.
        if (wasShown) static_cast<DesktopView&>(GetEngineView()).Input().Surprise();
        return true;
    }
    if (!g_display.dialog) Open(text, canCancel);
    g_display.bar->setValue(percent);
    if (g_display.worked.elapsed() > kShortWork) {
        g_display.dialog->show();
        QCoreApplication::processEvents();  // nothing but the dialog hears anything
    }
    return !g_display.dialog->wasCanceled();
}

void Hide() {
    if (g_display.dialog) g_display.dialog->hide();
}

}  // namespace ProgressView
