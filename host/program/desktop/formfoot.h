#pragma once
// The lowest row of a window, with its main button and the total above it, stays in sight while the rest of
// the form scrolls behind it. What stands in that row then lies elsewhere on the canvas than on the form:
// whoever paints, clicks or puts an editor somewhere asks here. A form that fits into its window has no such
// foot.

#include <QPoint>
#include <QRect>
#include <vector>

#include "host/screen/screenengine/records.h"

class FormFoot {
  public:
    // `canvas` has room for the whole form, `sight` is what its window shows of it.
    FormFoot(const FormWinTag& window, const QRect& canvas, const QRect& sight);

    // What keeps to the left edge, and what keeps to the right one and lies over it.
    struct Part {
        QRect shown;
        QPoint moved;
    };
    const std::vector<Part>& Parts() const { return m_parts; }
    const QRect& Band() const { return m_band; }  // where they stand; empty while that is their own place
    int Height() const { return m_row.height(); }
    bool Holds(const QRect& place) const { return m_row.contains(place.topLeft()); }

    QPoint ToForm(const QPoint& point) const;
    QRect ToSight(const QRect& place) const;  // without what the foot covers

  private:
    std::vector<Part> m_parts;
    QRect m_band;
    QRect m_row;       // where they belong
    int m_middle = 0;  // where the right part of it begins
};
