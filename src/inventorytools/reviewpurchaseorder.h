#pragma once
// "View vendor price": what one vendor takes for the items of a purchase order, by his last bill or by his
// price list. There is one such window; opening it again gives it the new lines and leaves its vendor.

#include <map>

#include "host/books/catalogmodel/name.h"

namespace ReviewPurchaseOrder {

struct ItemRowDataType {
    Util::TString itemName, quantity, unitName;
    int32_t item = 0, unit = 0;
};

struct ReviewPODialog {
    // The rows are by their place in the order.
    static void ShowReviewPODialog(const CName& vendor, std::map<int32_t, ItemRowDataType> rows);
};

}  // namespace ReviewPurchaseOrder
