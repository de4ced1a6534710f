#pragma once
// Which items may stand alone on the line of an order.

class CItem;

bool ItemIsReceivable(const CItem& item);  // can be bought by itself
