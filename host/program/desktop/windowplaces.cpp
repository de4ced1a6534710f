#include "host/program/desktop/windowplaces.h"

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
    return Settings().value(name + "/place").toRect();
}
void Keep(const QString& name, const QRect& place) {
    Settings().setValue(name + "/place", place);
    Settings().sync();  // the program may be about to end
}

bool WasMaximised(const QString& name, bool otherwise) {
    return Settings().value(name + "/maximised", otherwise).toBool();
}
void KeepMaximised(const QString& name, bool isMaximised) {
    Settings().setValue(name + "/maximised", isMaximised);
    Settings().sync();
}

static QString NameOfWidth(const TevraTableTag& table, int16_t column) {
    return QString("%1/columns%2/%3")
        .arg(NameOf(*table.manager->window))
        .arg(table.columnResource)
        .arg(column);
}

int FindWidth(const TevraTableTag& table, int16_t column) {
    return Settings().value(NameOfWidth(table, column)).toInt();
}
void KeepWidths(const TevraTableTag& table) {
    for (const TevraTableFieldType& field : table.fields) {
        if (field.chosenWidth) Settings().setValue(NameOfWidth(table, field.id), field.chosenWidth);
    }
    Settings().sync();
}

}  // namespace WindowPlaces
