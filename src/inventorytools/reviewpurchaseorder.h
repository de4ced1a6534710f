#pragma once
// The window that compares what vendors take for the items of a purchase order.

#include <map>

#include "host/books/catalogmodel/name.h"

namespace ReviewPurchaseOrder {

struct ItemRowDataType {
    Util::TString itemName, quantity, unitName;
    int32_t item = 0, unit = 0;
};

struct ReviewPODialog {
    // TODO: the window isn't built; nothing opens. The rows are by their place in the order.
    static void ShowReviewPODialog(const CName& /*vendor*/, std::map<int32_t, ItemRowDataType> /*rows*/) {}
};

}  // namespace ReviewPurchaseOrder
