#pragma once
// What vendors say about an item in their own price lists.

#include <optional>
#include <vector>

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"

struct VendorItem {
    CName vendor;
    Util::TString partNumber, leadTime;
    BalType price = refBalEmptyQty();  // of the item's base unit, in the vendor's currency
    DateType32 entered;
};

std::vector<VendorItem> GetVendorItems(int32_t item);
bool SetVendorItems(int32_t item, const std::vector<VendorItem>& offers);  // those with a vendor
std::optional<VendorItem> FindVendorItem(int32_t vendor, int32_t item);    // of several, the last
