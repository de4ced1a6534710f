/*
 * Remembers rectangles of windows in the user's own ini file. Names come from the layout number,
 * so windows of the same layout share one place.
 */
#include "host/desktop/windowplaces.h"

#include <QSettings>

namespace WindowPlaces {

namespace {

QSettings& Settings() {
    static auto* settings = new QSettings(QSettings::IniFormat, QSettings::UserScope, "brennick", "windows");
    return *settings;
}

}  // namespace

QString NameOf(const FormWinTag& window) {
    return QString("layout%1").arg(window.layout);
}

QRect Find(const QString& name) {
    // Gives a null rectangle when nothing was kept under that name.
    return Settings().value(name + "/place").toRect();
}
void Keep(const QString& name, const QRect& place) {
    Settings().setValue(name + "/place", place);
    Settings().sync();  // the program may be about to end
}

}  // namespace WindowPlaces
