#pragma once
// The columns of forms that are printed through templates. Each has one row, in formcolumns.cpp, which says
// how its cells are bound in the window and what it is on paper.

#include "host/screen/screenengine/fieldkinds.h"

class CItemTarget;
class FOBinderVoidStar;

// By their usual numbers, under which res/columns/641-lines-of-forms.info has their titles. Those of the
// custom fields are told by ItemCustomColumn.
enum LineColumnId : int16_t {
    kColItem = 1,
    kColDescription = 2,
    kColClass = 8,
    kColServiceDate = 9,
    kColQuantity = 10,
    kColOther1 = 11,
    kColReceived = 12,
    kColRate = 13,
    kColAmount = 14,
    kColClosed = 15,
    kColCurrentPercent = 16,
    kColEstimateQuantity = 17,
    kColEstimateRate = 18,
    kColEstimateAmount = 19,
    kColPriorQuantity = 20,
    kColPriorRate = 21,
    kColPriorAmount = 22,
    kColPriorPercent = 23,
    kColTotalPercent = 24,
    kColName = 25,
    kColSalesTaxCode = 26,
    kColOrdered = 27,
    kColInvoiced = 28,
    kColOrderNumber = 29,
    kColBackordered = 30,
    kColManPartNum = 31,
    kColStatus = 32,
    kColUnit = 33,
    kColSite = 44,
    kColNumbers = 45,  // serial or lot numbers
    kColOther2 = 46,
    kColBin = 47,
    kColBasePrice = 48,
    kColCost = 49,
    kColExpirationDate = 51,
    kColBarcode = 52,
    kColVendor = 53,
    kColBilled = 54,
    kLineColumnIds,
};

struct LineColumn {
    int16_t id;
    FieldKind kind;
    // To what every line has. What only some kinds of forms have shows nothing until they bind it.
    FOBinderVoidStar* (*bind)(CItemTarget& line);
};
const LineColumn* FindLineColumn(int16_t id);  // null: there is none
