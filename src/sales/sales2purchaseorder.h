#pragma once
// Makes a purchase order for what a sales order still needs, and opens it in its window.

#include "host/ground/base/system.h"

class CNonPostingSalesTransaction;
struct FormWinTag;

constexpr HRESULT kErrPurchaseCancelled = HRESULT(0x80042744);

HRESULT NPSalesTrans2PurchaseOrderCreate(CNonPostingSalesTransaction* sale, FormWinTag* parent);

void TrackLinking(const char* action);  // for the usage log, while orders are linked to purchase orders
