/*
 * Words one table cell for a message, with the column's own editor, so that it reads as it does in
 * the table.
 */
#include "host/screen/listwindows/itemtable.h"

#include "host/screen/screenengine/boundvalue.h"
#include "host/screen/screenengine/screentext.h"
#include "host/screen/screenengine/tablerows.h"

// The pointer must be to the Row itself: void* hides the type, so WhatOthersPut casts its Line
// first.
std::string DescribeCell(TevraTableTag* table, size_t column, void* row) {
    auto textOf = [&](const TevraTableFieldType& field) {
        return std::string(
            ValueOf(field, table->rows->columns[field.id], row).GetText(*field.editor).c_str());
    };
    const TevraTableFieldType& field = table->fields[column];
    if (IsShownKind(field.kind)) return {};  // it follows another cell
    return "\n" + textOf(table->fields.front()) + ", " + ScreenText::Plain(field.title.c_str()) + ": " +
           textOf(field);
}
