#pragma once
// The windows that are printed through a template. None of them is built yet.

#include "host/base/editrecord.h"

struct FormWinTag;

inline bool IsStyleFormNum(int16_t) {
    return false;
}
inline TEditTag* StyleGetTEdit(FormWinTag*) {
    return nullptr;
}
