/*
 * Flattens a window's tree of objects into a list of rectangles in window coordinates and looks
 * objects up in it, by point or by access key. Collect puts an object before what lies inside it,
 * so that reading the list backwards meets the topmost one first. The list is built anew for each
 * query.
 */
#include "host/program/desktop/spots.h"

#include <algorithm>

#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"
#include "host/screen/screenengine/subforms.h"
#include "host/screen/screenengine/view.h"

namespace {

void Collect(const FormMgrTag& manager, std::vector<Spot>& spots) {
    for (const auto& object : manager.objects) {
        if (!IsOnScreen(object.get())) continue;
        spots.push_back(SpotOf(object.get()));
        if (const FormMgrTag* inner = InnerManager(*object)) Collect(*inner, spots);
        if (object->table && object->table->footer) Collect(*object->table->footer, spots);
    }
}

bool TakesClicks(const FormObjTag& object) {
    return object.type != ObjectType::kLabel && object.type != ObjectType::kLine &&
           object.type != ObjectType::kPicture;
}

}  // namespace

Spot SpotOf(FormObjTag* object) {
    // The rectangle counts from the manager's origin; without a manager it is taken as it is.
    POINT origin = object->manager ? OriginOf(object->manager) : POINT{};
    return {object, RectOf(object->rect).translated(origin.x, origin.y)};
}

std::vector<Spot> ShownSpots(const FormMgrTag& manager) {
    std::vector<Spot> spots;
    Collect(manager, spots);
    return spots;
}

Spot SpotAt(const FormMgrTag& manager, const QPoint& point) {
    std::vector<Spot> spots = ShownSpots(manager);
    auto hit = std::find_if(spots.rbegin(), spots.rend(), [&](const Spot& spot) {
        // Labels, lines and pictures let the point through to what lies under them.
        return spot.rect.contains(point) && TakesClicks(*spot.object);
    });
    return hit == spots.rend() ? Spot{} : *hit;
}

FormObjTag* ObjectWithKey(const FormWinTag& window, QChar letter) {
    std::vector<Spot> spots = ShownSpots(*window.manager);
    auto focused = std::find_if(spots.begin(), spots.end(),
                                [&](const Spot& spot) { return spot.object == window.manager->current; });
    // With A, B, C, D and the focus on B the order becomes C, D, A, B: the focused one is tried
    // last.
    if (focused != spots.end()) std::rotate(spots.begin(), focused + 1, spots.end());
    for (auto spot = spots.begin(); spot != spots.end(); ++spot) {
        if (spot->object->type == ObjectType::kHtml) continue;  // "&amp;" and "&nbsp;" mark no key
        if (!Look::HasKey(TextOf(spot->object->title), letter)) continue;
        // Starts at the marked object itself, so a field with its own mark is its own target. When
        // the target is disabled, a later title may still answer.
        auto target = std::find_if(spot, spots.end(), [](const Spot& s) { return TakesClicks(*s.object); });
        if (target != spots.end() && target->object->IsEnabled()) return target->object;
    }
    return nullptr;
}
