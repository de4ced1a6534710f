#pragma once
// The button in an order's rate cell, and the window behind it: what each vendor takes for the item.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/unit.h"
#include "host/screen/screenengine/records.h"

class CSite;

struct CompareVendors {
    static void TurnOnOffRateBtn(FormObjTag* rateCell, const CItem& item, const CUnit& unit, DateType32,
                                 const CSite&, TViewType);
};
