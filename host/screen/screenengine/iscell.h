#pragma once
// A table and the editors of its cells all name that table. The column doesn't tell them apart: 0 is one too.

#include "host/screen/screenengine/linetable.h"

inline bool IsCell(const FormObjTag& object) {
    return object.table && object.table->object != &object;
}

// One only chooses a row in it.
inline bool IsListTable(const TevraTableTag* table) {
    return table->object->look && table->object->look->Text("role") == "list";
}
