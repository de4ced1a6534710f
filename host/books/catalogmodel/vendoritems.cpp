/*
 * Stores the vendors' offers for an item as numbered rows of one table and reads them back in that
 * order. SetVendorItems replaces all offers of an item, so a caller that changes one has to pass
 * the others again. FindVendorItem searches what GetVendorItems reads.
 */
#include "host/books/catalogmodel/vendoritems.h"

#include "host/books/recordelements/edlist.h"
#include "host/books/storekernel/companyfile.h"

namespace {

const CompanySchema kVendorItems(
    "CREATE TABLE IF NOT EXISTS vendor_item(item INTEGER NOT NULL, place INTEGER NOT NULL, "
    "vendor INTEGER NOT NULL, partNumber TEXT, leadTime TEXT, price INTEGER, entered INTEGER, "
    "PRIMARY KEY(item, place)) WITHOUT ROWID");

// Only a name can be a vendor, and an element of another list may have the same record number,
// hence the cast. The join leaves out rows whose item is no longer in its table.
const EdListUser kOffering([](const CAbstractEdListElement& element) {
    return dynamic_cast<const CName*>(&element) && Sql("SELECT 1 FROM vendor_item JOIN item ON item.id = "
                                                       "vendor_item.item WHERE vendor_item.vendor = ?")
                                                       .With(element.GetRecNum())
                                                       .Next();
});

}  // namespace

std::vector<VendorItem> GetVendorItems(int32_t item) {
    Sql row(
        "SELECT vendor, partNumber, leadTime, price, entered FROM vendor_item WHERE item = ? ORDER BY place");
    std::vector<VendorItem> offers;
    for (row.With(item); row.Next();) {
        offers.push_back(
            {CName(int32_t(row.Int(0))), row.Text(1), row.Text(2), row.Balance(3, kBalQuantity), {}});
        offers.back().entered.Set(uint32_t(row.Int(4)));
    }
    return offers;
}

bool SetVendorItems(int32_t item, const std::vector<VendorItem>& offers) {
    WriteTransaction save;
    // The old rows go first, as their places would clash with the new ones under the primary key.
    // An empty list of offers thus just clears the item.
    Sql("DELETE FROM vendor_item WHERE item = ?").With(item).Run();
    Sql store("INSERT INTO vendor_item VALUES(?, ?, ?, ?, ?, ?, ?)");
    int32_t place = 0;
    for (const VendorItem& offer : offers) {
        // Skipped before place++ runs, so the places have no gaps: vendors 7, none and 9 give
        // places 0 and 1.
        if (offer.vendor.IsNotValid()) continue;
        store
            .With(item, place++, offer.vendor.GetRecNum(), offer.partNumber.c_str(), offer.leadTime.c_str(),
                  offer.price, offer.entered.AsULong())
            .Run();
    }
    return save.Commit();
}

std::optional<VendorItem> FindVendorItem(int32_t vendor, int32_t item) {
    std::optional<VendorItem> found;
    for (const VendorItem& offer : GetVendorItems(item)) {
        // The loop doesn't stop at a match, because a later offer has to replace an earlier one.
        if (offer.vendor.GetRecNum() == vendor) found = offer;
    }
    return found;
}
