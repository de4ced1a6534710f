#pragma once
// Tells that a line asks for more than is available, with all the quantities that count:
//
//   SOWarningTag warning;
//   InitializeSOWarningType(&warning, item, unit, date, wanted, onHand, onOrders, reserved);
//   SalesOrderWarnNotEnoughQty(&warning);
//
// Quantities are given in base units. A null record does nothing.

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

struct SOWarningTag {
    struct Figures {
        BalType onHand, onSalesOrders, reserved, available;
    };
    bool onlyWithStock = false;  // a site or bin is told of only while the company has some
    int32_t item = 0, unit = 0, site = 0, location = 0;
    Util::TString itemName, siteName;
    DateType32 date;
    BalType quantity;
    Figures inAll, atSite;
};

void InitializeSOWarningType(SOWarningTag* record, int item, int unit, const DateType32& date,
                             const BalType& quantity, const BalType& onHand, const BalType& onSalesOrders,
                             const BalType& reserved);
void SetInventorySiteDataOnSOWarning(SOWarningTag* record, int site, int location, const BalType& onHand,
                                     const BalType& onSalesOrders, const BalType& reserved);
void SalesOrderWarnNotEnoughQty(SOWarningTag* record);
