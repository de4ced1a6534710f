/*
 * Fills the lists that selling needs, which are terms, sales taxes, price levels, sites, a sales
 * rep, items and customers, and then has the year of sales entered. MakeSampleSales switches the
 * preferences on and runs the steps in the order in which they need each other, up to the first
 * that fails. Save for the one sales rep, the steps walk constant tables and save what the rows
 * describe. Rows point to other records by name, so the accounts and the foreign currency have to
 * be in the company already. SampleVendor serves the taxes here and is open to other files.
 */
#include "host/program/apphost/samplesales.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/pricelevel.h"
#include "host/books/catalogmodel/salesrep.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/program/apphost/sampleyear.h"

using namespace KxEnumerations;

namespace {

// A null name gives Record(0), the empty record. So a table row can leave out a level, a tax or an
// account, and the caller needs no test for it.
template <class Record>
Record Find(EdListTag* list, const char* name) {
    return Record(name ? list->FindByName(name) : 0);
}

constexpr struct {
    // The days are those until payment is due. "2% 10 Net 30" gives 30 days, and 2% off for
    // whoever pays within 10; an empty discount means that there is none.
    const char* name;
    int32_t days;
    const char* discount;
    int32_t discountDays;
} kTerms[] = {
    {"Net 30", 30, "", 0},
    {"Net 15", 15, "", 0},
    {"Due on Receipt", 0, "", 0},
    {"2% 10 Net 30", 30, "2%", 10},
};

// Both taxes of the county go to one agency.
constexpr struct {
    // The first row becomes the company's default through kTaxes[0], so a new tax goes below it.
    const char *name, *text, *rate, *agency;
} kTaxes[] = {
    {"Bay City", "Sales tax, Bay City", "8.25%", "Bay City Tax Office"},
    {"State", "Sales tax, state", "6%", "State Board of Taxes"},
    {"Harbour County", "Sales tax, Harbour County", "1.5%", "State Board of Taxes"},
};
// Its members are "State" and "Harbour County", each once: 6% + 1.5% = 7.5%.
constexpr const char* kTaxGroup = "State and County";

constexpr struct {
    const char* name;
    // A minus lowers the price: with "Trade" a Desk Lamp of 48 comes to 43.20, with "Rush Orders"
    // to 55.20.
    const char* percentage;
} kLevels[] = {{"Trade", "-10%"}, {"Rush Orders", "15%"}};

// Fields with a default can be left out of a row. The table hands nothing down from a customer to
// his jobs: "Lakeside Hotel:Lobby" gets "Net 30" and no level, although "Lakeside Hotel" has "2%
// 10 Net 30" and "Trade".
struct Customer {
    const char* name;  // "Kern Lighting:Showroom" is a job
    // MakeCustomers uses the same three lines for the bill and for the shipment, and its loop
    // counts to exactly 3.
    const char* address[3];
    const char* terms = "Net 30";
    const char* email = "";
    const char* phone = "";
    const char* level = nullptr;
    const char* tax = nullptr;  // the company's own when there is none
    const char* currency = nullptr;
    // When it is empty, SetCreditLimit isn't called at all.
    const char* limit = "";
    bool isTaxFree = false;
};
constexpr Customer kCustomers[] = {
    {.name = "Kern Lighting",
     .address = {"Kern Lighting", "12 Harbour Road", "Bay City, CA 94000"},
     .email = "orders@kernlighting.example",
     .phone = "555-0142"},
    {.name = "Kern Lighting:Showroom",
     .address = {"Kern Lighting Showroom", "3 Quay Street", "Bay City, CA 94001"}},
    {.name = "Cooper Interiors",
     .address = {"Cooper Interiors", "8 Mill Lane", "Bay City, CA 94002"},
     .email = "accounts@cooperinteriors.example"},
    {.name = "Lakeside Hotel",
     .address = {"Lakeside Hotel", "1 Shore Drive", "Alder Lake, CA 95110"},
     .terms = "2% 10 Net 30",
     .email = "purchasing@lakesidehotel.example",
     .level = "Trade",
     .tax = kTaxGroup,
     .limit = "25000"},
    {.name = "Lakeside Hotel:Guest Rooms",
     .address = {"Lakeside Hotel", "1 Shore Drive", "Alder Lake, CA 95110"}},
    {.name = "Lakeside Hotel:Lobby", .address = {"Lakeside Hotel", "1 Shore Drive", "Alder Lake, CA 95110"}},
    {.name = "Northside School",
     .address = {"Northside School", "40 College Street", "Bay City, CA 94005"},
     .isTaxFree = true},
    {.name = "Ada Harper",
     .address = {"Ada Harper", "27 Orchard Way", "Bay City, CA 94003"},
     .terms = "Due on Receipt"},
    {.name = "Maple Design",
     .address = {"Maple Design", "210 King Street West", "Toronto, ON M5H 3T9"},
     .email = "studio@mapledesign.example",
     .currency = "Canadian Dollar",
     .isTaxFree = true},
};

// The season's steps find these by their full names, such as "Shop:Window", so they can't be
// renamed here alone.
constexpr const char* kSites[] = {"Warehouse", "Warehouse:Shelf A", "Warehouse:Shelf B", "Shop",
                                  "Shop:Window"};

constexpr const char *kLamps = "Inventory:Finished Lamps", *kParts = "Inventory:Parts";

// Prices and costs are kept as text and turned into numbers in MakeItems, which reads a discount's
// price in another way than the rest.
struct Item {
    const char* name;
    ItemTypeType type;
    const char *text, *price, *cost;
    // The account that the item posts to, which need not be income: a deposit received goes to
    // "Undeposited Funds". It is null for the subtotal and the group.
    const char* income;
    // The asset account of what is kept in stock. When it is null, the item gets neither this
    // account nor "Cost of Goods Sold".
    const char* stock = nullptr;
    bool hasNumbers = false;
};
constexpr Item kItems[] = {
    {"Desk Lamp", kItemInventory, "Desk lamp, brass", "48", "21.50", "Sales:Lamps", kLamps},
    {"Floor Lamp", kItemInventory, "Floor lamp, oak", "129.5", "61", "Sales:Lamps", kLamps},
    {"Pendant Lamp", kItemInventory, "Pendant lamp, signed", "340", "155", "Sales:Lamps", kLamps, true},
    {"Textile Cable", kItemInventory, "Textile cable, by the metre", "6.25", "1.95", "Sales:Parts", kParts},
    {"Lampshade", kItemInventory, "Lampshade, linen", "22", "8.40", "Sales:Parts", kParts},
    {"Lamp Socket", kItemInventory, "Lamp socket, E27", "4.5", "1.20", "Sales:Parts", kParts},
    {"Brass Foot", kItemInventory, "Foot of a lamp, brass", "17.5", "6.30", "Sales:Parts", kParts},
    {"Workshop Lamp", kItemAssembly, "Lamp from our workshop", "75", "19.80", "Sales:Lamps", kLamps},
    {"Bulb", kItemNonInventory, "Bulb, warm white", "3.9", "", "Sales:Parts"},
    {"Fitting", kItemService, "Fitting on site, by the hour", "55", "", "Sales:Repairs"},
    {"Delivery", kItemOtherCharge, "Delivery", "18", "", "Shipping Charged"},
    {"Subtotal", kItemSubtotal, "Subtotal", "", "", nullptr},
    {"Trade Discount", kItemDiscount, "Trade discount", "-5%", "", "Sales:Repairs"},
    {"Deposit Received", kItemPayment, "Paid in advance", "", "", "Undeposited Funds"},
    {"Reading Corner", kItemGroup, "Reading corner", "", "", nullptr},
};

// What groups and assemblies consist of.
constexpr struct {
    // The parts of a "Workshop Lamp" cost 8.40 + 1.20 + 6.30 + 2 x 1.95 = 19.80, which is the cost
    // in its own row of kItems. Whoever changes a part or a quantity has to work that cost out
    // again.
    const char *whole, *part, *quantity;
} kMembers[] = {
    {"Reading Corner", "Floor Lamp", "1"},   {"Reading Corner", "Desk Lamp", "2"},
    {"Reading Corner", "Fitting", "1"},      {"Workshop Lamp", "Lampshade", "1"},
    {"Workshop Lamp", "Lamp Socket", "1"},   {"Workshop Lamp", "Brass Foot", "1"},
    {"Workshop Lamp", "Textile Cable", "2"}, {kTaxGroup, "State", "1"},
    {kTaxGroup, "Harbour County", "1"},
};

// Runs ahead of the lists, so that sites, price levels and serial numbers are switched on before
// the first record that uses them is saved.
void SetSalesPreferences() {
    PrefsTag* preferences = PrefGetPrefHandle();
    preferences->SetSalesTaxEnabled(true);
    StockPrefs().SetInventory(true);
    StockPrefs().SetMultiSite(true);
    StockPrefs().SetRSB(true);
    NumberPrefs().SetSerialNumberTracking(true);
    NumberPrefs().SetSerialNumberSales(true);
    NumberPrefs().SetSerialNumberPurchases(true);
    NumberPrefs().SetSerialNumberInvAdjust(true);
    NumberPrefs().SetSerialNumberAssembly(true);
    NumberPrefs().SetSerialLotNumbersMandatory(true);
    SalesPrefs().SetPriceLevelActive(true);
}

bool MakeTerms() {
    for (const auto& row : kTerms) {
        CTerm term;
        term.SetName(row.name);
        term.SetDays(row.days, *row.discount ? String2Bal(row.discount) : refBalEmptyQty(), row.discountDays);
        if (!term.Save()) return false;
    }
    return true;
}

bool MakeTaxes() {
    for (const auto& row : kTaxes) {
        CItem tax;
        tax.SetName(row.name);
        tax.SetType(kItemSalesTax);
        tax.SetLongDesc(row.text);
        // A tax item keeps its rate in the sales price, as a percentage.
        tax.SetSalesPrice(String2Bal(row.rate));
        // Two rows name "State Board of Taxes". The first makes the vendor and the second finds
        // it, so both taxes share one record.
        tax.SetPrefVendor(SampleVendor(row.agency));
        if (!tax.Save()) return false;
    }
    // Saved without members; they stand in kMembers and are added by MakeMembers.
    CItem group;
    group.SetName(kTaxGroup);
    group.SetType(kItemSalesTaxGroup);
    group.SetLongDesc("Sales tax, state and county");
    // Needs the loop above, which has saved this item.
    SalesPrefs().SetDefaultSalesTaxItem(Find<CItem>(GetItemListPtr(), kTaxes[0].name));
    return group.Save();
}

bool MakeLevels() {
    for (const auto& row : kLevels) {
        CPriceLevel level;
        level.SetName(row.name);
        level.SetType(kPriceLevelPercentage);
        level.SetPercentage(String2Bal(row.percentage));
        if (!level.Save()) return false;
    }
    return true;
}

bool MakeSites() {
    for (const char* name : kSites) {
        CSite site;
        site.SetQualifiedName(name);
        if (!site.Save()) return false;
    }
    return true;
}

bool MakeSalesReps() {
    // The person is saved first because the rep points to that record. The season pays its wages
    // to the same employee.
    CName person;
    person.SetName("Ruth Bell");
    person.SetType(kNameEmployee);
    if (!person.Save()) return false;
    CSalesRep rep;
    rep.SetName("RB");
    rep.SetNameRecord(person);
    return rep.Save();
}

// Terms, rep, price level, tax item and currency are found by name, so whatever makes them has to
// run before this.
bool MakeCustomers() {
    for (const Customer& row : kCustomers) {
        CName customer;
        customer.SetQualifiedName(row.name);
        customer.SetType(kNameCustomer);
        for (int32_t line = 0; line < 3; ++line) {
            customer.SetAddr(line, row.address[line]);
            customer.SetShipAddr(line, row.address[line]);
        }
        customer.SetEmail(row.email);
        customer.SetPhone(row.phone);
        customer.SetTerms(Find<CTerm>(GetTermListPtr(), row.terms));
        customer.SetSalesRep(Find<CSalesRep>(GetSalesRepListPtr(), "RB"));
        customer.SetPriceLevel(Find<CPriceLevel>(GetPriceLevelListPtr(), row.level));
        // Stays the empty record when the row names no tax. A tax-free customer is marked by the
        // code on the next line, not by a missing item.
        customer.SetSalesTaxItem(Find<CItem>(GetItemListPtr(), row.tax));
        if (row.isTaxFree) customer.SetSalesTaxCode(SalesPrefs().GetDefaultNontaxableCode());
        if (row.currency) customer.SetCurrency(Find<CCurrency>(GetCurrencyListPtr(), row.currency));
        if (*row.limit) customer.SetCreditLimit(String2Bal(row.limit));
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
        const bool isPercentage = row.type == kItemDiscount;
        // A discount is a percentage and is read as a balance, like the tax rates and price
        // levels. Other prices are read as quantities: "-5%" goes the first way, "6.25" the
        // second.
        item.SetSalesPrice(isPercentage ? String2Bal(row.price) : String2Qnty(row.price));
        item.SetUnitCost(String2Qnty(row.cost));
        item.SetPostAccnt(Find<CAccnt>(GetAccntListPtr(), row.income));
        // Work by the hour and advance payments get the nontaxable code. Everything else is
        // taxable, the delivery and the discount included.
        const bool isTaxable = row.type != kItemService && row.type != kItemPayment;
        item.SetSalesTaxCode(isTaxable ? SalesPrefs().GetDefaultTaxableCode()
                                       : SalesPrefs().GetDefaultNontaxableCode());
        item.SetHasSerialOrLotNumbers(row.hasNumbers);
        if (row.stock) {
            item.SetInvAccnt(Find<CAccnt>(GetAccntListPtr(), row.stock));
            item.SetCogsAccnt(Find<CAccnt>(GetAccntListPtr(), "Cost of Goods Sold"));
        }
        if (!item.Save()) return false;
    }
    return true;
}

bool MakeMembers() {
    for (const auto& row : kMembers) {
        // Looked up anew for each row, so the members saved so far are read back and one more is
        // added. "Workshop Lamp" thus grows from one to four over its four rows. SetMembers takes
        // the whole list, so the earlier members have to be passed along.
        CItem whole = Find<CItem>(GetItemListPtr(), row.whole);
        std::vector<CItem::Member> members = whole.GetMembers();
        members.push_back({GetItemListPtr()->FindByName(row.part), String2Qnty(row.quantity)});
        if (!whole.SetMembers(members)) return false;
    }
    return true;
}

}  // namespace

// Looks before it makes, so that asking twice for one name doesn't make two vendors.
CName SampleVendor(const char* name) {
    CName vendor = Find<CName>(GetNameListPtr(), name);
    if (vendor.IsValid()) return vendor;
    vendor.SetName(name);
    vendor.SetType(kNameVendor);
    return vendor.Save() ? vendor : CName();
}

// Members need the items and the tax group, and customers need terms, taxes, levels and the rep.
// The year comes last, when all the lists are there.
bool MakeSampleSales() {
    SetSalesPreferences();
    return MakeTerms() && MakeTaxes() && MakeLevels() && MakeSites() && MakeSalesReps() && MakeItems() &&
           MakeMembers() && MakeCustomers() && MakeSampleYear();
}
