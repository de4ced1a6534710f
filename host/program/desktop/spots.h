#pragma once
// What lies where in a window: every shown object with its place, into sub-forms, tabs and table footers.
// Clicks, access keys and paper find their way by it.

#include <QPoint>
#include <QRect>
#include <vector>

#include "host/screen/screenengine/records.h"

struct Spot {
    FormObjTag* object = nullptr;
    QRect rect;  // from the window's upper left corner
};

std::vector<Spot> ShownSpots(const FormMgrTag& manager);      // in the order of painting
Spot SpotAt(const FormMgrTag& manager, const QPoint& point);  // the topmost one
Spot SpotOf(FormObjTag* object);

// The object whose title marks the letter with "&"; the next one after the focused one when several do. A
// label speaks for the field after it.
FormObjTag* ObjectWithKey(const FormWinTag& window, QChar letter);
