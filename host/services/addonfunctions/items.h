#pragma once
// Which items may stand alone on the line of an order.

class CItem;

bool ItemIsInvoicable(const CItem& item);  // can be sold by itself
bool ItemIsReceivable(const CItem& item);  // can be bought by itself
