// The questions that windows ask of a whole list, and walking it.

#include <algorithm>

#include "host/books/recordelements/edlistiter.h"
#include "host/books/recordelements/leftout.h"
#include "host/books/recordelements/unsaveduse.h"

namespace {

constexpr int32_t kFixedCritEntries = 3;

// Made on first use and never freed, so that lists can enrol while static objects are still being
// constructed, in whatever order that happens. The two registries below work the same way.
std::vector<EdListTag*>& Lists() {
    static auto* lists = new std::vector<EdListTag*>;
    return *lists;
}

using IsUsing = bool (*)(const CAbstractEdListElement& element);
std::vector<IsUsing>& Users() {
    static auto* users = new std::vector<IsUsing>;
    return *users;
}

using FindPlaces = void (*)(const CAbstractEdListElement& element, UnsavedPlaces& places);
std::vector<FindPlaces>& UnsavedUses() {
    static auto* uses = new std::vector<FindPlaces>;
    return *uses;
}

// Compares every record field of the list with every row, so the cost grows with fields times
// records until a match ends it. A field with list number 0 points into its own list, as parent
// does.
bool HasFieldWith(EdListTag* list, const CAbstractEdListElement& element) {
    for (const EdListField* field : list->Definition().fields.All()) {
        if (field->kind != EdListValue::kRecord) continue;
        if ((field->list ? EdListTypeToList(field->list) : list) != element.GetList()) continue;
        for (int32_t recNum : list->Order()) {
            if (list->Row(recNum)->Number(*field) == element.GetRecNum()) return true;
        }
    }
    return false;
}

// Keeps the order of the list. A null list gives no records, so iterators and totals over it are
// simply empty.
std::vector<int32_t> RecordsOf(EdListTag* list, const std::vector<int16_t>& views, int16_t hideMode) {
    std::vector<int32_t> records;
    if (!list) return records;
    for (int32_t recNum : list->Order()) {
        auto row = list->Row(recNum);
        const bool isHidden = row->Number(list->Definition().fields.hidden) != 0;
        // The cheap flag is tested first, because IsLeftOut makes an object of the record and asks
        // every rule until one wants it kept.
        if (hideMode == kLeaveHiddenOut && isHidden && IsLeftOut(list, recNum)) continue;
        for (int16_t view : views) {
            if (!list->IsInView(*row, view)) continue;
            records.push_back(recNum);
            // A record that is in two of the wanted views is still listed once.
            break;
        }
    }
    return records;
}

}  // namespace

void EnrolEdList(EdListTag* list) {
    Lists().push_back(list);
}

const std::vector<EdListTag*>& AllEdLists() {
    return Lists();
}

// Null for a number under which no list has enrolled.
EdListTag* EdListTypeToList(int16_t listType) {
    for (EdListTag* list : Lists()) {
        if (list->Definition().number == listType) return list;
    }
    return nullptr;
}

EdListUser::EdListUser(IsUsing isUsing) {
    Users().push_back(isUsing);
}

// Record fields of the lists are searched first; the functions handed in through EdListUser are
// asked only if that finds nothing.
bool EdListElementIsUsed(const CAbstractEdListElement& element) {
    return std::ranges::any_of(Lists(), [&](EdListTag* list) { return HasFieldWith(list, element); }) ||
           std::ranges::any_of(Users(), [&](IsUsing isUsing) { return isUsing(element); });
}

UnsavedUse::UnsavedUse(FindPlaces find) {
    UnsavedUses().push_back(find);
}

// All finders add to the same object, so each must keep what earlier ones put there.
UnsavedPlaces FindUnsavedUse(const CAbstractEdListElement& element) {
    UnsavedPlaces places;
    for (FindPlaces find : UnsavedUses()) find(element, places);
    return places;
}

Util::TString EdListGetListName(EdListTag* list) {
    return list ? list->Definition().title : "";
}

int32_t EdListGetTot(EdListTag* list, int16_t view) {
    return int32_t(RecordsOf(list, {view}, kLeaveHiddenOut).size());
}

int32_t EdListStringToItem(EdListTag* list, const char* name) {
    return list ? list->FindByName(name) : 0;
}

// Overwrites `out` in either case: without a match it is set to record 0.
bool EdListFindDuplicate(EdListTag* list, const char* name, CAbstractEdListElement& out) {
    out.SetRecNum(EdListStringToItem(list, name));
    return out.IsValid();
}

// The caller owns the new object and must delete it. A null list gives null.
CAbstractEdListElement* EdListInstantiateClass(EdListTag* list, int32_t recNum, FeatureType feature) {
    return list ? list->Definition().make(recNum, feature) : nullptr;
}

void EdListRefreshList(EdListTag* list, int32_t) {
    if (list) list->Refresh();
}

int32_t EdListCritHowMany(EdListTag*, int32_t) {
    return kFixedCritEntries;
}

// The record numbers are gathered once, here. Records added to the list during the walk are not
// met, and GetTotal stays the same.
EdListViewIter::EdListViewIter(EdListTag* list, int16_t view, int16_t hideMode)
    : m_records(RecordsOf(list, {view}, hideMode)) {}

EdListViewIter::EdListViewIter(EdListTag* list, const std::vector<int16_t>& views, int16_t hideMode)
    : m_records(RecordsOf(list, views, hideMode)) {}

// Starts again from the beginning, so one iterator can be walked several times without searching
// the list anew.
bool EdListViewIter::First(CAbstractEdListElement& out) {
    m_next = 0;
    return Next(out);
}

bool EdListViewIter::Next(CAbstractEdListElement& out) {
    // At the end m_next stays where it is, so further calls keep giving record 0 and false until
    // First is called.
    out.SetRecNum(m_next < m_records.size() ? m_records[m_next++] : 0);
    return out.IsValid();
}
