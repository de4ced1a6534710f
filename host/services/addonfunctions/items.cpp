#include "host/services/addonfunctions/items.h"

#include "host/books/catalogmodel/item.h"

namespace {

// Subtotals, discounts, payments, taxes and the end of a group say something about other lines.
bool StandsAlone(const CItem& item) {
    using namespace KxEnumerations;
    switch (item.GetType()) {
        case kItemSubtotal:
        case kItemDiscount:
        case kItemPayment:
        case kItemSalesTax:
        case kItemSalesTaxGroup:
        case kItemGroupEnd:
        case kItemNone:
            return false;
        default:
            return true;
    }
}

}  // namespace

bool ItemIsInvoicable(const CItem& item) {
    return StandsAlone(item);
}
bool ItemIsReceivable(const CItem& item) {
    return StandsAlone(item);
}
