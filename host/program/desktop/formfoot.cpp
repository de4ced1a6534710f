/*
 * Works out which rows around the main button must stay visible when the window shows only part of
 * its canvas, and maps places between the form and the screen. The constructor does all the
 * measuring once and leaves two shifted parts, left and right. ToForm undoes their shift for
 * points, ToSight applies it to rectangles. With no parts, both return what they were given.
 */
#include "host/program/desktop/formfoot.h"

#include <algorithm>

#include "host/program/desktop/commandstrip.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/spots.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/sidepane.h"

namespace {

constexpr int kAround = 8, kLeastShare = 3;

bool IsMainButton(const Spot& spot) {
    return spot.object->type == ObjectType::kButton && RoleOf(*spot.object) == Role::kMain;
}

bool HasParts(const FormObjTag& object) {
    return object.table || object.list || object.tabs || object.subForm || object.subTabs;
}

// The amount that matters stays too, if it stands right above the row and nothing would be cut in two.
int TopWithTotal(const std::vector<Spot>& spots, int top) {
    constexpr int kNear = 24, kBesideText = 3;
    const auto total = std::ranges::find_if(spots, [=](const Spot& spot) {
        return RoleOf(*spot.object) == Role::kTotal && spot.rect.top() < top &&
               spot.rect.bottom() + kNear >= top;
    });
    if (total == spots.end()) return top;
    const int line = total->rect.top();
    // Three pixels of overlap are tolerated: with the total at 300, a field from 290 to 310 counts
    // as cut, one from 298 to 310 doesn't.
    const bool isCut = std::ranges::any_of(spots, [=](const Spot& spot) {
        return !HasParts(*spot.object) && spot.rect.top() + kBesideText < line &&
               spot.rect.bottom() - kBesideText > line;
    });
    return isCut ? top : line;
}

}  // namespace

FormFoot::FormFoot(const FormWinTag& window, const QRect& canvas, const QRect& sight) {
    if (sight.contains(canvas)) return;
    const std::vector<Spot> spots = ShownSpots(*window.manager);
    const auto main = std::ranges::find_if(spots, &IsMainButton);
    if (main == spots.end()) return;
    int top = main->rect.top(), middle = main->rect.left();
    for (const Spot& spot : spots) {
        const bool isBeside =
            spot.rect.top() <= main->rect.bottom() && spot.rect.bottom() >= main->rect.top();
        if (!isBeside || HasParts(*spot.object) || LiesOnSidePane(spot.object)) continue;
        top = std::min(top, spot.rect.top());
        if (FollowsEdge(*spot.object, "right")) middle = std::min(middle, spot.rect.left());
    }
    top = TopWithTotal(spots, top - kAround);
    const QRect row(0, top + CommandStrip::Height(window), window.manager->width,
                    window.manager->height - top);
    // A foot taller than a third of the sight is given up; m_row stays empty, so Height() is 0.
    if (row.height() * kLeastShare > sight.height()) return;
    m_row = row;
    // The row is in view at its own place: Height() and Holds() still answer, but nothing is
    // shifted.
    if (sight.contains(row)) return;

    // Never positive, so the row only moves up or left: a row ending at 449 in a sight ending at
    // 299 moves by -150.
    const QPoint moved(std::min(0, sight.right() - row.right()), std::min(0, sight.bottom() - row.bottom()));
    m_middle = middle - kAround;
    m_band = row.translated(0, moved.y()) & sight;
    if (const FormObjTag* pane = SidePaneOverForm(*window.manager))
        m_band.setRight(std::min(m_band.right(), pane->rect.left - 1));
    QRect left = m_band, right = m_band;
    right.setLeft(std::max(m_band.left(), m_middle + moved.x()));
    left.setRight(right.left() - 1);
    m_parts = {{left, {sight.left(), moved.y()}}, {right, moved}};
}

QPoint FormFoot::ToForm(const QPoint& point) const {
    const auto part =
        std::ranges::find_if(m_parts, [&](const Part& each) { return each.shown.contains(point); });
    return part == m_parts.end() ? point : point - part->moved;
}

QRect FormFoot::ToSight(const QRect& place) const {
    if (m_parts.empty()) return place;
    if (Holds(place)) {
        // The comparison picks the index: 0 is the left part, 1 the right.
        const Part& part = m_parts[place.left() >= m_middle];
        return place.translated(part.moved) & part.shown;
    }
    QRect seen = place;
    // A place that starts inside the band ends up with no height, thus empty.
    if (seen.intersects(m_band)) seen.setBottom(m_band.top() - 1);
    return seen;
}
