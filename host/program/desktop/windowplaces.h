#pragma once
// Where this user had a window last, and how large: the main frame, and each layout.

#include <QRect>
#include <QString>

#include "host/screen/screenengine/records.h"

namespace WindowPlaces {

constexpr char kMainFrame[] = "frame";
QString NameOf(const FormWinTag& window);

QRect Find(const QString& name);  // empty: never moved or sized
void Keep(const QString& name, const QRect& place);
bool WasMaximised(const QString& name, bool otherwise);  // who never chose gets `otherwise`
void KeepMaximised(const QString& name, bool isMaximised);

// The widths that he gave the columns of a table; each kind of window has its own.
int FindWidth(const TevraTableTag& table, int16_t column);  // 0: never changed
void KeepWidths(const TevraTableTag& table);

}  // namespace WindowPlaces
