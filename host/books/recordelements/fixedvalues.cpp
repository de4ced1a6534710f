/*
 * Finds out whether a changed record differs from its stored state in a value that must stay, by
 * loading the stored record and comparing the table's columns for that list.
 */
#include "host/books/recordelements/fixedvalues.h"

#include <algorithm>
#include <memory>

#include "host/books/recordelements/edlist.h"

namespace {

// Only a view: the table handed in must outlive its use here.
std::span<const FixedValue> g_values;

}  // namespace

void SetFixedValues(std::span<const FixedValue> values) {
    g_values = values;
}

bool ChangesFixedValue(const CAbstractEdListElement& changed) {
    // A new record is compared with record 0, which is not valid, so nothing counts as fixed for
    // it.
    const std::unique_ptr<CAbstractEdListElement> stored(
        EdListInstantiateClass(changed.GetList(), changed.IsNew() ? 0 : changed.GetRecNum()));
    if (stored->IsNotValid()) return false;
    return std::ranges::any_of(g_values, [&](const FixedValue& value) {
        if (value.list != changed.GetEdListType()) return false;
        const EdListField& field = *changed.GetList()->Definition().fields.Find(value.column);
        return stored->Values().Number(field) != changed.Values().Number(field) &&
               value.isFixed(*stored, changed);
    });
}
