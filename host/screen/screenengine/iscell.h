#pragma once
// A table and the editors of its cells all name that table. The column doesn't tell them apart: 0 is one too.

#include "host/screen/screenengine/linetable.h"

inline bool IsCell(const FormObjTag& object) {
    return object.table && object.table->object != &object;
}
