#include "host/documents/pageoutput/qtapplication.h"

#include <QApplication>
#include <clocale>
#include <cstdlib>

#include "host/ground/baseruntime/ops.h"

namespace {

// What Qt has to say is for those who look into faults.
void LogQtMessage(QtMsgType, const QMessageLogContext&, const QString& message) {
    KX_LOG(4, 5)("%s", message.toUtf8().constData());
}

}  // namespace

void NeedQtApplication() {
    if (QCoreApplication::instance()) return;
    // The first that works: a display may be named that nobody can reach.
    const bool isNamed = std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
    setenv("QT_QPA_PLATFORM", isNamed ? "xcb;wayland;offscreen" : "offscreen", 0);
    qInstallMessageHandler(&LogQtMessage);
    // A desktop's own dialog for files takes typed names its own way, and goes when a message comes over it.
    QCoreApplication::setAttribute(Qt::AA_DontUseNativeDialogs);
    static int count = 1;
    static char name[] = "brennick", *arguments[] = {name, nullptr};
    new QApplication(count, arguments);
    std::setlocale(LC_NUMERIC, "C");  // Qt takes the user's, and figures in files would get its comma
    QApplication::setQuitOnLastWindowClosed(false);
}
