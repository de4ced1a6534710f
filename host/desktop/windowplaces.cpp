#include "host/desktop/windowplaces.h"

#include <QSettings>

namespace WindowPlaces {

namespace {

QSettings& Settings() {
    static auto* settings = new QSettings(QSettings::IniFormat, QSettings::UserScope, "brennick", "windows");
    return *settings;
}

QString KeyOf(const FormWinTag& window) {
    return QString("layout%1/place").arg(window.layout);
}

}  // namespace

QRect Find(const FormWinTag& window) {
    return Settings().value(KeyOf(window)).toRect();
}
void Keep(const FormWinTag& window, const QRect& place) {
    Settings().setValue(KeyOf(window), place);
}

}  // namespace WindowPlaces
