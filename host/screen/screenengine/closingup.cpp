// Hidden objects leave no hole: what stands below them moves up, and the window is as high as the rest needs.

#include <algorithm>

#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"

namespace {

constexpr int32_t kAboveButtons = 18;

// What stands beside each other in one column of the layout; a table, which may lie below several columns,
// is alone.
struct Band {
    std::vector<FormObjTag*> objects;
    RECT place;  // in the layout
    bool isShown = false;
    int32_t top = 0, bottom = 0;  // now

    explicit Band(FormObjTag* object) : objects{object}, place(object->layoutRect) {}
    void Take(const Band& other) {
        objects.insert(objects.end(), other.objects.begin(), other.objects.end());
        place = {std::min(place.left, other.place.left), std::min(place.top, other.place.top),
                 std::max(place.right, other.place.right), std::max(place.bottom, other.place.bottom)};
    }
    bool IsTable() const { return objects.front()->type == ObjectType::kTable; }
    bool IsOver(const Band& other) const {
        return place.left < other.place.right && other.place.left < place.right &&
               place.bottom <= other.place.top;
    }
};

// Joins neighbours of a sorted row of bands: those that overlap from `begin` to `end`.
std::vector<Band> Joined(std::vector<Band> bands, int32_t RECT::*begin, int32_t RECT::*end) {
    std::ranges::stable_sort(bands, {}, [=](const Band& band) { return band.place.*begin; });
    std::vector<Band> joined;
    for (const Band& band : bands) {
        if (!joined.empty() && band.place.*begin < joined.back().place.*end) {
            joined.back().Take(band);
        } else {
            joined.push_back(band);
        }
    }
    return joined;
}

std::vector<Band> BandsOf(const FormMgrTag& manager) {
    std::vector<Band> bands, inColumns;
    for (const auto& object : manager.objects) {
        if (FollowsEdge(*object, "bottom")) continue;
        (object->type == ObjectType::kTable ? bands : inColumns).emplace_back(object.get());
    }
    for (const Band& column : Joined(inColumns, &RECT::left, &RECT::right)) {
        std::vector<Band> parts(column.objects.begin(), column.objects.end());
        for (const Band& band : Joined(parts, &RECT::top, &RECT::bottom)) bands.push_back(band);
    }
    std::ranges::stable_sort(bands, {}, [](const Band& band) { return band.place.top; });
    return bands;
}

// As far below the nearest that is shown above it as it stands below its neighbour in the layout.
int32_t TopOf(const Band& band, const std::vector<Band>& bands) {
    int32_t first = band.place.top, neighbour = 0, shown = 0;
    for (const Band& above : bands) {
        if (!above.IsOver(band)) continue;
        first = std::min(first, above.place.top);
        neighbour = std::max(neighbour, above.place.bottom);
        if (above.isShown) shown = std::max(shown, above.bottom);
    }
    return shown ? shown + band.place.top - neighbour : first;
}

void Place(Band& band, const std::vector<Band>& bands) {
    band.top = TopOf(band, bands);
    for (FormObjTag* object : band.objects) {
        RECT rect = object->rect;
        const int32_t height = rect.bottom - rect.top;
        rect.top = object->layoutRect.top + band.top - band.place.top;
        rect.bottom = rect.top + height;
        if (rect.top != object->rect.top) FormObjPosition(object, rect);
        if (!object->IsShown()) continue;
        band.isShown = true;
        band.bottom = std::max(band.bottom, rect.bottom);
    }
}

}  // namespace

void FormMgrCloseUp(FormMgrTag* manager) {
    std::vector<Band> bands = BandsOf(*manager);
    int32_t lowest = 0;
    for (Band& band : bands) {
        Place(band, bands);
        lowest = std::max(lowest, band.bottom);
    }
    if (manager->subForm) return;
    int32_t foot = manager->height;
    for (const auto& object : manager->objects) {
        if (FollowsEdge(*object, "bottom")) foot = std::min(foot, object->rect.top);
    }
    const int32_t chosen = manager->height - manager->minHeight;  // by the user, who has made it larger
    manager->minHeight = lowest + kAboveButtons + manager->height - foot;
    if (manager->height != manager->minHeight + chosen)
        FormMgrSize(manager, manager->width, manager->minHeight + chosen);
}

// --- Bands of a window with lines: these take the room, and the window keeps its size ---

namespace {

bool IsBand(const FormObjTag& object) {
    return object.type == ObjectType::kLabel && object.title.IsEmpty() && object.look &&
           object.look->Number("closes");
}
constexpr bool IsBeside(const RECT& one, const RECT& other) {
    return one.left < other.right && other.left < one.right;
}
// By its middle: rows that stand close overlap a little.
bool StandsOn(const FormObjTag& object, const RECT& band) {
    const RECT& at = object.layoutRect;
    const int32_t middle = (at.top + at.bottom) / 2;
    return middle >= band.top && middle < band.bottom && IsBeside(at, band);
}

// Above the lines all that stands below the band moves by `dy`, below them what stands above it. The lines
// follow with one edge.
void MoveBeside(const FormObjTag& band, FormObjTag& object, int32_t dy) {
    const bool isLow = FollowsEdge(band, "bottom"), hasLowEdge = FollowsEdge(object, "bottom"),
               hasHighEdge = FollowsEdge(object, "top") || !hasLowEdge;
    const RECT &at = object.layoutRect, &place = band.layoutRect;
    const bool moves = isLow ? hasLowEdge && at.bottom <= place.top : hasHighEdge && at.top >= place.bottom;
    if (!moves || !IsBeside(at, place)) return;
    if (isLow || !hasLowEdge) object.rect.bottom += dy;
    if (!isLow || !hasHighEdge) object.rect.top += dy;
    SizeParts(&object);
}

void OpenOrClose(FormMgrTag* manager, FormObjTag& band) {
    const RECT& place = band.layoutRect;
    const bool isOpen = band.rect.bottom > band.rect.top;
    const bool isNeeded = std::ranges::any_of(manager->objects, [&](const auto& object) {
        return object.get() != &band && object->IsShown() && StandsOn(*object, place);
    });
    if (isNeeded == isOpen) return;
    const int32_t height = place.bottom - place.top,
                  dy = isNeeded == FollowsEdge(band, "bottom") ? -height : height;
    for (auto& object : manager->objects) {
        if (object.get() != &band) MoveBeside(band, *object, dy);
    }
    band.rect.bottom = band.rect.top + (isNeeded ? height : 0);
}

// Of the bands above a place.
int32_t ClosedAbove(const FormMgrTag& manager, const RECT& place) {
    int32_t closed = 0;
    for (const auto& band : manager.objects) {
        const RECT &now = band->rect, &usual = band->layoutRect;
        const bool isAbove = IsBand(*band) && !FollowsEdge(*band, "bottom") && usual.bottom <= place.top &&
                             IsBeside(usual, place);
        if (isAbove) closed += usual.bottom - usual.top - (now.bottom - now.top);
    }
    return closed;
}

// A footer with bands is as high as what shows on it and beside it, where the window has the memo. That keeps
// its place there. All of it follows from the layout and from what shows now.
void FitFooter(const TevraTableTag& table) {
    FormMgrTag& footer = *table.footer;
    if (std::ranges::none_of(footer.objects, [](const auto& object) { return IsBand(*object); })) return;
    const RECT &now = table.object->rect, &usual = table.object->layoutRect;
    const int32_t usualTop = usual.bottom - footer.minHeight;
    struct Neighbour {
        FormObjTag* object;
        int32_t top;  // in the footer
    };
    std::vector<Neighbour> neighbours;
    int32_t height = 0;
    for (const auto& object : footer.objects) {
        if (object->IsShown()) height = std::max(height, object->rect.bottom);
    }
    for (const auto& object : table.object->manager->objects) {
        const RECT& at = object->layoutRect;
        const bool isBeside = at.top >= usualTop && at.bottom <= usual.bottom && IsBeside(at, usual) &&
                              !IsBand(*object) && !FollowsEdge(*object, "top");
        if (!isBeside) continue;
        const RECT inFooter{at.left - usual.left, at.top - usualTop, at.right - usual.left, 0};
        const int32_t top = inFooter.top - ClosedAbove(footer, inFooter);
        neighbours.push_back({object.get(), top});
        if (object->IsShown()) height = std::max(height, top + at.bottom - at.top);
    }
    footer.height = height;
    for (const auto& [object, top] : neighbours) {
        object->rect.top = now.bottom - height + top;
        object->rect.bottom = object->rect.top + object->layoutRect.bottom - object->layoutRect.top;
    }
}

}  // namespace

int32_t MovedDown(const FormObjTag& object) {
    return PushedAway(*object.manager) - ClosedAbove(*object.manager, object.layoutRect);
}

void CloseBands(FormMgrTag* manager) {
    for (auto& object : manager->objects) {
        if (IsBand(*object)) OpenOrClose(manager, *object);
    }
    for (const auto& object : manager->objects) {
        if (object->table && object->table->footer) FitFooter(*object->table);
    }
    if (manager->table && manager->table->footer) FitFooter(*manager->table);
}
