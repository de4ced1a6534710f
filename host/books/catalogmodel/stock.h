#pragma once
// What there is of an item: in all, at a site, in a bin. Every save of a transaction keeps a row a day up to
// date, so that any day answers as fast as today.

#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/ground/baseruntime/baltype.h"

struct ItemStock {
    BalType quantity = BalType(kBalQuantity, 0);
    BalType value;                    // what stands for it on the stock account
    BalType cost = refBalEmptyQty();  // of one unit, on average; empty as long as nothing told it
};
ItemStock StockOn(int32_t item, DateType32 date);  // at the end of the day
// Of one unit where none is: what the last one cost, or else what it is bought for or made of.
BalType UnitCostOn(int32_t item, DateType32 date);
// Of a site with all its bins, or of one bin.
BalType QuantityAt(int32_t item, int32_t site, int32_t bin, DateType32 date);
// Of a site, what came there, or went, without a bin.
BalType QuantityInNoBin(int32_t item, int32_t site, DateType32 date);
// What the pending builds up to that day will take; site 0: anywhere.
BalType ReservedForBuilds(int32_t item, int32_t site, int32_t bin, DateType32 date);
// The site with most of an item on that day, or else today; of several with none, where some lay last. An
// item that lay nowhere yet belongs to the only site. 0: nothing tells it.
int32_t SiteHolding(int32_t item, DateType32 date);
std::vector<int32_t> SitesHolding(int32_t item, DateType32 date);  // with some on that day, most first
// The lowest quantity from that day on, and before the other: more than this can't be taken out then without
// a shortage.
BalType LowestQuantityFrom(int32_t item, int32_t site, int32_t bin, DateType32 date,
                           DateType32 until = HighDate());
bool WasTakenBetween(int32_t item, DateType32 first, DateType32 until);  // sold or used; not on the last day
// What came before there were sites lies at none of them; the first site takes it, and its documents name
// that site from then on.
void PlaceStockAtFirstSite();
// Whether anything was posted for the item to that account: then its stock is worth what stands there.
bool WasItemPostedTo(int32_t item, int32_t account);
