#pragma once
// A list of choices for a field: what it stores, a small number, and what the user reads. Fixed ones come
// from the resources (choices/<id>-<name>.info, a line `entry "Open" { value 2 }` each), others are filled by
// their forms.

#include <optional>
#include <vector>

#include "host/ground/base/tstring.h"

constexpr int16_t kPickSeparator = 32000;  // with the text "-": a line between the choices

struct PickListTag {
    struct Item {
        int16_t value;
        Util::TString text;
    };
    std::vector<Item> items;
    std::optional<int16_t> ifEmptied{};  // what a field stands for that was emptied; none: that is refused
};

PickListTag* PickListNew();
PickListTag* PickListIDLoadResource(HINSTANCE module, int16_t id);  // null when missing
void PickListDelete(PickListTag* list);

int16_t PickListAddItem(PickListTag* list, int16_t value, const char* text);  // 0 added
void PickListDeleteItemID(PickListTag* list, int16_t value);
void PickListSortItems(PickListTag* list, int, int);  // by text
int16_t PickListGetCount(const PickListTag* list);
int16_t PickListIDToItem(const PickListTag* list, int16_t value);  // its place in the list, -1 none
Util::TString PickListGetText(const PickListTag* list, int16_t value);
