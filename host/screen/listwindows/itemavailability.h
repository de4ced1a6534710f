#pragma once
// What there is of an item, in all and at each site: a small window, and the button of a quantity cell that
// opens it.

#include "host/books/commonkit/datetype.h"
#include "host/screen/screenengine/records.h"

class CItem;
class CSite;
class CUnit;

struct ItemAvailability {
    // For items that are kept in stock; for others the button goes.
    static void TurnOnOffQtyWAvlBtn(FormObjTag* quantityCell, const CItem& item, const CUnit& unit,
                                    DateType32 date, const CSite& site);
    // 0: none chosen.
    static void ExecuteAvailabilityCommand(int32_t item, int32_t unit, int32_t site, DateType32 date);
};
