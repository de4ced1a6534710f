#pragma once
// A preference as its window offers it: one row of the table in preferencepages.cpp. The window lays the rows
// out by itself, and stores those that were changed.
//
//   Check("Classes", PREFERENCE(UseClasses))
//   Choice("Tax is owed", PREFERENCE_OF(SalesPrefs(), TaxAppMeth), {{1, "When invoiced"}, {0, "When paid"}})
//   Check("Landed cost", PREFERENCE_OF(StockPrefs(), LandedCost)).FixedIf(&HasLandedCost)
//   Check("Bins within sites", PREFERENCE(RSB)).If({"Several inventory sites"})

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "host/books/catalogmodel/enums.h"
#include "host/books/settingsstore/prefs.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/picklist.h"

// How a preference of the company, or of one of the families, is read and stored. A row that does more gives
// two functions of its own.
#define PREFERENCE_OF(prefs, name)      \
    [] { return (prefs).Get##name(); }, \
        [](const auto& value) { (prefs).Set##name(static_cast<decltype((prefs).Get##name())>(value)); }
#define PREFERENCE(name) PREFERENCE_OF(*PrefGetPrefHandle(), name)

struct PreferenceRow {
    enum Shape { kHeading, kCheck, kFigure, kField, kLines, kSecret };
    // A copy of the preference, as long as the window is open.
    struct Edited {
        FieldEntry field;
        std::function<void()> storeIfChanged;
    };
    using Condition = bool (*)();

    PreferenceRow(const char* rowTitle, Shape rowShape, std::function<Edited()> reader = {})
        : title(rowTitle), shape(rowShape), read(std::move(reader)) {}

    PreferenceRow OfferedIf(Condition condition) && { return isOffered = condition, std::move(*this); }
    PreferenceRow FixedIf(Condition condition) && { return isFixed = condition, std::move(*this); }
    // Grey while none of these boxes is ticked, on whatever page they are. It stands indented below the only
    // one. Several calls: one of each.
    PreferenceRow If(std::vector<std::string> boxes) && {
        return needs.push_back(std::move(boxes)), std::move(*this);
    }
    // A tick here takes off that box's.
    PreferenceRow InPlaceOf(const char* box) && { return rival = box, std::move(*this); }
    // What it was called when scripts were written that name it.
    PreferenceRow Formerly(const char* name) && { return formerName = name, std::move(*this); }
    // Any account may be chosen; one that is set up from here begins with this type.
    PreferenceRow NewAs(KxEnumerations::AccntTypeType type) && {
        return viewOfNew = int16_t(1 + type), std::move(*this);
    }
    // Asked when all rows are stored. If it doesn't hold nothing is, and the user reads that text of list
    // 2107.
    PreferenceRow Requiring(Condition condition, int16_t text) && {
        return holds = condition, refusal = text, std::move(*this);
    }

    const char* title;
    Shape shape;
    std::function<Edited()> read;
    std::vector<std::vector<std::string>> needs;
    const char *formerName = "", *rival = "";
    Condition isOffered = nullptr, isFixed = nullptr, holds = nullptr;
    int16_t refusal = 0;
    int32_t format = 0;
    int16_t viewOfNew = 0;
};

struct PreferencePage {
    const char* title;
    std::vector<PreferenceRow> rows;
};
std::vector<PreferencePage> PreferencePages();

namespace PreferenceRows {

template <class Value>
bool IsSame(const Value& a, const Value& b) {
    if constexpr (std::is_same_v<Value, Util::TString>) {
        return a.Compare(b, Util::kExactCase) == Util::kEqual;
    } else {
        return a == b;
    }
}

template <class Value, class Get, class Set>
PreferenceRow Row(const char* title, PreferenceRow::Shape shape, FieldKind kind, Get get, Set set,
                  FieldEntry::Extra extra = {}) {
    return {title, shape, [=] {
                const Value before(get());
                auto value = std::make_shared<Value>(before);
                return PreferenceRow::Edited{{kind, value.get(), extra}, [=] {
                                                 if (!IsSame(*value, before)) set(*value);
                                             }};
            }};
}

inline PreferenceRow Heading(const char* title) {
    return {title, PreferenceRow::kHeading};
}
PreferenceRow Check(const char* title, auto get, auto set) {
    return Row<uint8_t>(title, PreferenceRow::kCheck, kFieldCheck, get, set);
}
PreferenceRow Text(const char* title, auto get, auto set,
                   PreferenceRow::Shape shape = PreferenceRow::kField) {
    return Row<Util::TString>(title, shape, shape == PreferenceRow::kLines ? kFieldAddress : kFieldString,
                              get, set);
}
PreferenceRow Number(const char* title, auto get, auto set) {
    return Row<int32_t>(title, PreferenceRow::kFigure, kFieldNumber, get, set, int32_t(sizeof(int32_t)));
}
PreferenceRow Date(const char* title, auto get, auto set) {
    return Row<decltype(get())>(title, PreferenceRow::kFigure, kFieldDate, get, set);
}
PreferenceRow Amount(const char* title, auto get, auto set, int32_t format = 0) {
    PreferenceRow row = Row<BalType>(title, PreferenceRow::kFigure, kFieldAmount, get, set);
    row.format = format;
    return row;
}
// A record of a list, out of that view of it; a new one can be added on the way.
PreferenceRow Record(const char* title, auto get, auto set, int32_t view = 0,
                     FieldKind kind = kFieldElementAdd) {
    return Row<decltype(get())>(title, PreferenceRow::kField, kind, get, set, view);
}
PreferenceRow Choice(const char* title, auto get, auto set, std::vector<PickListTag::Item> items) {
    auto choices = std::make_shared<PickListTag>(PickListTag{std::move(items)});
    return Row<int32_t>(
        title, PreferenceRow::kField, kFieldPickList, [get, choices] { return get(); }, set, choices.get());
}

}  // namespace PreferenceRows
