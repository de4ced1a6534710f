/*
 * Keeps choices as pairs of number and text in a vector, in the order of adding until they are
 * sorted, and finds them by a search from the front. The lists are made on the heap and belong to
 * the caller, who ends each with PickListDelete. A null list is accepted and treated as an empty
 * one, except that adding to it answers -1.
 */
#include "host/screen/screenengine/picklist.h"

#include <algorithm>

#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"

namespace {
// One template serves constant and changeable lists. The pointer leads into the vector, so it
// holds only until items are added, removed or sorted.
template <class List>
auto* FindItem(List* list, int16_t value) {
    auto item = std::find_if(list->items.begin(), list->items.end(),
                             [value](const PickListTag::Item& each) { return each.value == value; });
    return item == list->items.end() ? nullptr : &*item;
}
}  // namespace

PickListTag* PickListNew() {
    return new PickListTag;
}

PickListTag* PickListIDLoadResource(HINSTANCE module, int16_t id) {
    const ResourceNode* resource = FindResource(module, kResChoices, id);
    if (!resource) return nullptr;
    PickListTag* list = PickListNew();
    for (const ResourceNode& entry : resource->children) {
        // Lines with another key are passed over; the rest keep the order of the resource.
        if (entry.key == "entry") PickListAddItem(list, int16_t(entry.Number("value")), entry.value.c_str());
    }
    return list;
}

void PickListDelete(PickListTag* list) {
    delete list;
}

int16_t PickListAddItem(PickListTag* list, int16_t value, const char* text) {
    if (!list) return -1;
    // Values are not compared: of two items with one value, lookups find the first, while
    // PickListDeleteItemID removes both.
    list->items.push_back({value, text});
    return 0;
}

void PickListDeleteItemID(PickListTag* list, int16_t value) {
    if (!list) return;
    std::erase_if(list->items, [value](const PickListTag::Item& item) { return item.value == value; });
}

void PickListSortItems(PickListTag* list, int, int) {
    if (!list) return;
    // Equal texts keep their order. A separator is sorted by its "-" like any other item and so
    // may leave its place.
    std::stable_sort(list->items.begin(), list->items.end(),
                     [](const auto& a, const auto& b) { return Util::CompareStrings(a.text, b.text) < 0; });
}

int16_t PickListGetCount(const PickListTag* list) {
    return list ? int16_t(list->items.size()) : 0;
}

int16_t PickListIDToItem(const PickListTag* list, int16_t value) {
    const PickListTag::Item* item = list ? FindItem(list, value) : nullptr;
    // The distance from the first item is the index: among the values 5, 2, 9, asking for 2 gives
    // 1.
    return item ? int16_t(item - list->items.data()) : -1;
}

Util::TString PickListGetText(const PickListTag* list, int16_t value) {
    const PickListTag::Item* item = list ? FindItem(list, value) : nullptr;
    return item ? item->text : Util::TString();
}
