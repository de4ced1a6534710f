// Fields that hold as much as their user types, as addresses and memos do, say `grows "80 16"`: by how much
// they get wider and higher where the window has room. Those that stand beside each other share its spare
// width; what else stands beside them and below makes way.

#include <algorithm>
#include <sstream>

#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/formmanager.h"

namespace {

constexpr int32_t kForLines = 100;  // spare height goes to the lines first
constexpr int32_t kLabelAbove = 22;

struct Growth {
    int32_t width = 0, height = 0;
};

Growth MostOf(const FormObjTag& object) {
    Growth most;
    if (object.look) std::istringstream(object.look->Text("grows")) >> most.width >> most.height;
    return most;
}

Growth GrowthOf(Growth most, int32_t sharers, Growth spare) {
    return {std::clamp(spare.width / sharers, 0, most.width),
            std::clamp(spare.height - kForLines, 0, most.height)};
}

constexpr bool IsInRowOf(const RECT& field, const RECT& other) {
    return other.top < field.bottom && other.bottom > field.top - kLabelAbove;
}

std::vector<FormObjTag*> GrowingFields(const FormMgrTag& manager) {
    std::vector<FormObjTag*> fields;
    for (const auto& object : manager.objects) {
        if (object->look && object->look->Find("grows")) fields.push_back(object.get());
    }
    return fields;
}

// A field that follows the right edge grows to the left, and the others to the right.
void GrowWider(FormObjTag& field, int32_t by) {
    const RECT& place = field.layoutRect;
    const bool isAtRight = FollowsEdge(field, "right");
    const int32_t dx = isAtRight ? -by : by;
    for (auto& object : field.manager->objects) {
        const RECT& at = object->layoutRect;
        const bool isBeside =
            IsInRowOf(place, at) && (isAtRight ? at.left <= place.left : at.left >= place.right);
        if (!isBeside || object.get() == &field || FollowsEdge(*object, "right") != isAtRight) continue;
        const bool isStretched = isAtRight && FollowsEdge(*object, "left");
        if (!isStretched) object->rect.left += dx;
        object->rect.right += dx;
    }
    (isAtRight ? field.rect.left : field.rect.right) += dx;
}

void PushDown(FormMgrTag* manager, const RECT& row, int32_t by) {
    for (auto& object : manager->objects) {
        const bool hasLowEdge = FollowsEdge(*object, "bottom");
        if (object->layoutRect.top < row.bottom || (hasLowEdge && !FollowsEdge(*object, "top"))) continue;
        object->rect.top += by;
        if (!hasLowEdge) object->rect.bottom += by;
    }
}

}  // namespace

void GrowFields(FormMgrTag* manager, int32_t oldWidth, int32_t oldHeight) {
    const Growth before{oldWidth - manager->minWidth, oldHeight - manager->minHeight},
        now{manager->width - manager->minWidth, manager->height - manager->minHeight};
    const std::vector<FormObjTag*> fields = GrowingFields(*manager);
    int32_t pushed = 0;  // by the one row of a layout that gets higher
    for (FormObjTag* field : fields) {
        const RECT& place = field->layoutRect;
        const auto beside = std::ranges::count_if(fields, [&](const FormObjTag* other) {
            const RECT& at = other->layoutRect;
            return IsInRowOf(place, at) && (at.left >= place.right || at.right <= place.left);
        });
        const Growth most = MostOf(*field), had = GrowthOf(most, int32_t(beside) + 1, before),
                     has = GrowthOf(most, int32_t(beside) + 1, now);
        GrowWider(*field, has.width - had.width);
        const int32_t higher = has.height - had.height;
        field->rect.bottom += higher;
        if (higher && !std::exchange(pushed, higher)) PushDown(manager, place, higher);
    }
}

int32_t PushedDown(const FormMgrTag& manager) {
    int32_t pushed = 0;
    for (const FormObjTag* field : GrowingFields(manager)) {
        const RECT &now = field->rect, &usual = field->layoutRect;
        pushed = std::max(pushed, now.bottom - now.top - (usual.bottom - usual.top));
    }
    return pushed;
}
