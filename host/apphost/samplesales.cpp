/*
 * Adds payment terms, a sales tax with its agency, customers and items to the open company. The
 * order counts: customers look up the terms that MakeTerms saved, and items look up accounts by
 * name, which the company must have already. The first failed save ends the run with false; no
 * transaction is opened here, so undoing earlier saves is up to the caller.
 */
#include "host/apphost/samplesales.h"

#include "host/catalogmodel/item.h"
#include "host/catalogmodel/lists.h"
#include "host/catalogmodel/name.h"
#include "host/catalogmodel/salestaxcode.h"
#include "host/catalogmodel/term.h"
#include "host/commonkit/moneytext.h"
#include "host/settingsstore/prefs.h"

using namespace KxEnumerations;

namespace {

struct Customer {
    const char* name;  // "Kern Lighting:Showroom" is a job
    // MakeCustomers reads exactly three lines, so a row with fewer would hand on null pointers.
    const char* address[3];
};
constexpr Customer kCustomers[] = {
    {"Kern Lighting", {"Kern Lighting", "12 Harbour Road", "Bay City, CA 94000"}},
    {"Kern Lighting:Showroom", {"Kern Lighting Showroom", "3 Quay Street", "Bay City, CA 94001"}},
    {"Cooper Interiors", {"Cooper Interiors", "8 Mill Lane", "Bay City, CA 94002"}},
};

struct Item {
    const char* name;
    ItemTypeType type;
    // Price and cost stay text until MakeItems parses them, because "48" and "-5%" need different
    // parsers.
    const char *text, *price, *cost;
};
constexpr Item kItems[] = {
    {"Desk Lamp", kItemInventory, "Desk lamp, brass", "48", "21.50"},
    {"Floor Lamp", kItemInventory, "Floor lamp, oak", "129.5", "61"},
    {"Textile Cable", kItemInventory, "Textile cable, by the metre", "6.25", "1.95"},
    {"Fitting", kItemService, "Fitting on site, by the hour", "55", ""},
    {"Subtotal", kItemSubtotal, "Subtotal", "", ""},
    {"Trade Discount", kItemDiscount, "Trade discount", "-5%", ""},
};

// The names given here are qualified, such as "Sales:Lamps", and have to agree with those of the
// company's accounts.
CAccnt Account(const char* name) {
    return CAccnt(GetAccntListPtr()->FindByName(name));
}

bool MakeTerms() {
    CTerm term;
    term.SetName("Net 30");
    constexpr int32_t kDays = 30;
    term.SetDays(kDays);
    return term.Save();
}

bool MakeTaxes() {
    PrefGetPrefHandle()->SetSalesTaxEnabled(true);
    CName agency;
    agency.SetName("Bay City Tax Office");
    agency.SetType(kNameVendor);
    CItem tax;
    tax.SetName("Bay City");
    tax.SetType(kItemSalesTax);
    tax.SetLongDesc("Sales tax, Bay City");
    tax.SetSalesPrice(String2Bal("8.25%"));
    // The agency is saved before the tax names it as its vendor, and the tax before it becomes the
    // default.
    if (!agency.Save()) return false;
    tax.SetPrefVendor(agency);
    if (!tax.Save()) return false;
    PrefGetPrefHandle()->SetDefaultSalesTaxItem(tax);
    return true;
}

bool MakeCustomers() {
    CTerm terms;
    // Finds the terms by the name that MakeTerms gave them, so the two strings must stay the same.
    terms.StringToItem("Net 30");
    for (const Customer& row : kCustomers) {
        CName customer;
        customer.SetQualifiedName(row.name);
        customer.SetType(kNameCustomer);
        for (int32_t line = 0; line < 3; ++line) {
            customer.SetAddr(line, row.address[line]);
            customer.SetShipAddr(line, row.address[line]);
        }
        customer.SetTerms(terms);
        if (!customer.Save()) return false;
    }
    return true;
}

bool MakeItems() {
    for (const Item& row : kItems) {
        CItem item;
        item.SetName(row.name);
        item.SetType(row.type);
        item.SetLongDesc(row.text);
        // Only the discount is a percentage: its "-5%" goes through String2Bal, as the tax rate
        // does, while a price such as "129.5" goes through String2Qnty.
        const bool isPercentage = row.type == kItemDiscount;
        item.SetSalesPrice(isPercentage ? String2Bal(row.price) : String2Qnty(row.price));
        item.SetUnitCost(String2Qnty(row.cost));
        item.SetPostAccnt(Account(row.type == kItemInventory ? "Sales:Lamps" : "Sales:Repairs"));
        item.SetSalesTaxCode(PrefGetPrefHandle()->GetDefaultTaxableCode());
        // Only stocked items need an account for the stock and one for the cost of what is sold.
        if (row.type == kItemInventory) {
            item.SetInvAccnt(Account("Inventory:Finished Lamps"));
            item.SetCogsAccnt(Account("Cost of Goods Sold"));
        }
        if (!item.Save()) return false;
    }
    return true;
}

}  // namespace

bool MakeSampleSales() {
    return MakeTerms() && MakeTaxes() && MakeCustomers() && MakeItems();
}
