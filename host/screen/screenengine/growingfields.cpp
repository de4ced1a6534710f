// Fields that hold as much as their user types, as names, addresses and memos do, say `grows "220 16"`: by
// how much they get wider and higher where the window has room. Those in rows that touch are one grid, and
// share its spare width in these proportions. Those that begin at the same edge are one column, whichever row
// they stand in, and what stands beyond it moves along. `grows "0"` only ties a row to its grid.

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

bool Grows(const FormObjTag& object) {
    return object.look && object.look->Find("grows");
}

Growth MostOf(const FormObjTag& field) {
    Growth most;
    std::istringstream(field.look->Text("grows")) >> most.width >> most.height;
    return most;
}

std::vector<FormObjTag*> GrowingFields(const FormMgrTag& manager) {
    std::vector<FormObjTag*> fields;
    for (const auto& object : manager.objects) {
        if (Grows(*object)) fields.push_back(object.get());
    }
    return fields;
}

// --- Wider ---

// One that follows the right edge grows to the left.
struct Column {
    bool isAtRight;
    int32_t start, end;  // the edge that its fields have in common, and the nearest one that moves
    int32_t most;
};

class Grid {
  public:
    explicit Grid(int32_t top) : m_top(top), m_bottom(top) {}
    bool Touches(int32_t top) const { return top < m_bottom; }
    void Add(const FormObjTag& field);
    // With `spare` more than the layout has, in place of what it had before.
    void Arrange(FormObjTag& object, int32_t spare, int32_t before) const;

  private:
    int32_t Moved(int32_t x, bool isAtRight, int32_t spare) const;
    int32_t MovedAnew(int32_t x, bool isAtRight, int32_t spare, int32_t before) const {
        return Moved(x, isAtRight, spare) - Moved(x, isAtRight, before);
    }

    int32_t m_top, m_bottom;
    std::vector<Column> m_columns;
};

void Grid::Add(const FormObjTag& field) {
    const RECT& at = field.layoutRect;
    m_bottom = std::max(m_bottom, at.bottom);
    const bool isAtRight = FollowsEdge(field, "right");
    const int32_t start = isAtRight ? at.right : at.left, end = isAtRight ? at.left : at.right,
                  most = MostOf(field).width;
    const auto known = std::ranges::find_if(m_columns, [=](const Column& column) {
        return column.isAtRight == isAtRight && column.start == start;
    });
    if (known == m_columns.end()) return m_columns.push_back({isAtRight, start, end, most});
    known->end = isAtRight ? std::max(known->end, end) : std::min(known->end, end);
}

// How far an edge moves that stands at `x` in the layout.
int32_t Grid::Moved(int32_t x, bool isAtRight, int32_t spare) const {
    int32_t all = 0, moved = 0;
    for (const Column& column : m_columns) all += column.most;
    if (all == 0) return 0;
    for (const Column& column : m_columns) {
        const bool isBeyond = isAtRight ? x <= column.end : x >= column.end;
        if (column.isAtRight == isAtRight && isBeyond) moved += column.most * std::clamp(spare, 0, all) / all;
    }
    return isAtRight ? -moved : moved;
}

void Grid::Arrange(FormObjTag& object, int32_t spare, int32_t before) const {
    const RECT& at = object.layoutRect;
    if (at.top >= m_bottom || at.bottom <= m_top) return;
    const bool isAtRight = FollowsEdge(object, "right"),
               isStretched = isAtRight && FollowsEdge(object, "left");
    if (object.type == ObjectType::kButton && !isAtRight) return;  // a row of them stays together
    int32_t left = MovedAnew(at.left, isAtRight && !isStretched, spare, before),
            right = MovedAnew(at.right, isAtRight, spare, before);
    if (!isStretched && !Grows(object))
        left = right = object.look && object.look->Text("justify") == "right" ? right : left;
    object.rect.left += left;
    object.rect.right += right;
}

std::vector<Grid> GridsOf(std::vector<FormObjTag*> fields) {
    std::vector<Grid> grids;
    std::ranges::stable_sort(fields, {}, [](const FormObjTag* field) { return field->layoutRect.top; });
    for (const FormObjTag* field : fields) {
        const int32_t top = field->layoutRect.top - kLabelAbove;
        if (grids.empty() || !grids.back().Touches(top)) grids.emplace_back(top);
        grids.back().Add(*field);
    }
    return grids;
}

// --- Higher: what follows the lower edge grows upward ---

bool GrowsUpward(const FormObjTag& field) {
    return FollowsEdge(field, "bottom");
}

void PushDown(FormMgrTag* manager, const RECT& row, int32_t by) {
    for (auto& object : manager->objects) {
        const bool hasLowEdge = FollowsEdge(*object, "bottom");
        if (object->layoutRect.top < row.bottom || (hasLowEdge && !FollowsEdge(*object, "top"))) continue;
        object->rect.top += by;
        if (!hasLowEdge) object->rect.bottom += by;
    }
}

// What has its room while it is hidden, stays.
void PushUp(FormObjTag& field, int32_t by) {
    for (auto& object : field.manager->objects) {
        if (!FollowsEdge(*object, "bottom") || object->rect.bottom > field.rect.top) continue;
        object->rect.bottom -= by;
        if (!FollowsEdge(*object, "top")) object->rect.top -= by;
    }
    field.rect.top -= by;
}

}  // namespace

void GrowFields(FormMgrTag* manager, int32_t oldWidth, int32_t oldHeight) {
    const std::vector<FormObjTag*> fields = GrowingFields(*manager);
    for (const Grid& grid : GridsOf(fields)) {
        for (auto& object : manager->objects)
            grid.Arrange(*object, manager->width - manager->minWidth, oldWidth - manager->minWidth);
    }
    int32_t pushed = 0;  // by the one row of a layout that gets higher
    for (FormObjTag* field : fields) {
        const auto growth = [most = MostOf(*field).height, manager](int32_t height) {
            return std::clamp(height - manager->minHeight - kForLines, 0, most);
        };
        const int32_t higher = growth(manager->height) - growth(oldHeight);
        if (higher == 0) continue;
        if (GrowsUpward(*field)) {
            PushUp(*field, higher);
            continue;
        }
        field->rect.bottom += higher;
        if (!std::exchange(pushed, higher)) PushDown(manager, field->layoutRect, higher);
    }
}

int32_t PushedAway(const FormMgrTag& manager) {
    int32_t pushed = 0;
    for (const FormObjTag* field : GrowingFields(manager)) {
        const RECT &now = field->rect, &usual = field->layoutRect;
        const bool hasGivenItBack = GrowsUpward(*field) && !field->IsShown();
        if (!hasGivenItBack) pushed = std::max(pushed, now.bottom - now.top - (usual.bottom - usual.top));
    }
    return pushed;
}
