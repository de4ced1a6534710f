#pragma once
// Lets the user choose the columns of a line table and their order, and keeps that choice in the company file
// for every table with the same column resource.

#include <vector>

#include "host/screen/screenengine/records.h"

std::vector<int16_t> TableGetResourceColumns(const TevraTableTag* table);  // ids, wherever they stand now

struct FOListCustomizeColType {
    int16_t id = 0;
    Util::TString title;
    bool isSelected = false;
    bool isRequired = false;  // it can't be put away
    bool isDefault = false;   // shown until somebody says otherwise
    int32_t defaultPlace = 0;
};
using FOListCustomizeColsType = std::vector<FOListCustomizeColType>;  // from left to right

int16_t CustomizeColumnsUI(FOListCustomizeColsType* columns,
                           HWND owner);  // kObjOk: they are as he wants them

// Only what differs from the defaults is kept, so that a column that the company gets later shows by itself.
struct ListColumnSaveTag {
    std::vector<int16_t> order;   // empty: that of the resource
    std::vector<int16_t> turned;  // shown though not by default, or the other way round
};
void ListReadColumnDataForCmpFile(const FormObjTag* table, ListColumnSaveTag& saved);
void ListWriteColumnDataForCmpFile(const FormObjTag* table, const ListColumnSaveTag& saved);
// The columns of the table that were not offered keep their places, and what was chosen for them before.
void TakeUpColumnChoice(const FOListCustomizeColsType& chosen, const TevraTableTag& table,
                        ListColumnSaveTag& saved);
