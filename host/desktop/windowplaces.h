#pragma once
// Where this user had a window last, by its layout, and how large.

#include <QRect>

#include "host/screenengine/records.h"

namespace WindowPlaces {

QRect Find(const FormWinTag& window);  // empty: never seen
void Keep(const FormWinTag& window, const QRect& place);

}  // namespace WindowPlaces
