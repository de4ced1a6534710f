#pragma once
// An entry of the texts with what stands for its %1, %2, …

#include "host/screen/hostresources/hosttexts.h"

template <class... Arguments>
Util::TString FilledText(int16_t list, int32_t entry, const Arguments&... arguments) {
    Util::TString text;
    text.FormatParams(HostText(list, entry), arguments...);
    return text;
}

// For a text that names several: "Lamp, Lampshade". Of very many it has the first ones, and "…".
inline void AddName(Util::TString& names, const char* name) {
    constexpr int32_t kRoom = 300;
    if (names.GetLength() > kRoom) return;
    names += Util::TString(names.IsEmpty() ? "" : ", ") + name;
    if (names.GetLength() > kRoom) names += ", …";
}
