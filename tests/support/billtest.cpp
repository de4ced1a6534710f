/*
 * Prepares the books that tests of purchase and sale windows work on, and helps them find their
 * way in the front window. SetUp starts the application, lets the base prepare its part, then
 * makes the records and sets the preferences; TearDown puts everything away before it ends the
 * application. The free functions ask the front form for its own tables and columns, so one test
 * can serve several kinds of window. Opening and ending go through ScriptThread::Step.
 */
#include "tests/support/billtest.h"

#include "host/books/catalogmodel/markup.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/window.h"
#include "host/program/apphost/application.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/edittrans.h"
#include "src/framework/transactionform.h"
#include "src/purchases/purchaseobjects.h"
#include "tests/support/putaway.h"

namespace {

// Runs fill after the name is set and before saving, so fill has the last word. A failed save
// marks the test as failed but still returns the record.
template <class Record>
Record Made(const char* name, const std::function<void(Record&)>& fill = {}) {
    Record record;
    record.SetName(name);
    if (fill) fill(record);
    EXPECT_TRUE(record.Save()) << name << " " << record.GetSaveResult();
    return record;
}

}  // namespace

CTransactionForm* FrontForm() {
    FormWinTag* window = FrontFormWindow();
    // Null when no window is open or the front one shows no transaction. The functions below do
    // not test for that, so they need a transaction window in front.
    return window && window->hasTxnView ? static_cast<CTransactionForm*>(FormWinGetRefCon(window)) : nullptr;
}

TevraTableTag* ItemsOf(CTransactionForm* form) {
    return form->GetHTable(form->GetHFormWin());
}

bool IsSaleInFront() {
    return FrontForm()->GetItemTableObjId() != PurchaseObject::kItems;
}

std::string QuantityColumn() {
    return std::to_string(FrontForm()->GetQuantityColumnObjID());
}

// Finds the title that the column has at the moment, for serial numbers or for lots; hidden
// columns do not count. With none visible it falls back to the usual title.
std::string NumbersColumn() {
    for (const TevraTableFieldType& column : ItemsOf(FrontForm())->fields) {
        const std::string title = column.title.c_str();
        if (column.visible && (title.starts_with("Serial") || title.starts_with("Lot"))) return title;
    }
    return "Serial Number";
}

void BillTest::SetUp() {
    StartApplication();
    BooksTest::SetUp();
    MakeRecords();
    StockPrefs().SetInventory(true);
    StockPrefs().SetWarnZeroQOH(false);
    StockPrefs().SetMarkupCostChange(MarkupHelper::kChangeNever);
    constexpr int32_t kTipAboutLinesWithoutJob = 2250, kTipAboutDefaultAccount = 2152;
    // Marked as already asked, so that these tips do not come up in the middle of a test.
    for (int32_t tip : {kTipAboutLinesWithoutJob, kTipAboutDefaultAccount}) SetOneTimeMessageAsked(tip);
    SetOneTimeMessageAsked(kTipAboutEstimates);
}

void BillTest::TearDown() {
    // The windows must be gone before the application is asked to end.
    PutAllAway();
    ScriptThread::Step([] { EXPECT_TRUE(EndApplication()); });
}

CTransactionForm* BillTest::Open(TViewType view, uint32_t recNum) {
    // The step uses the arguments by reference, so it has to be over before Open returns.
    ScriptThread::Step([&] { EditTrans(recNum, 0, view); });
    return FrontForm();
}

void BillTest::ShowItems() {
    if (!IsSaleInFront()) user.Click("Items");
}

std::string BillTest::Lines(const CTransaction& transaction) {
    std::string text;
    // Ends at the first row without a line. Texts of 2, Lamp and 25.00 give "2 Lamp 25.00"; an
    // empty quantity drops its space too, as in "Subtotal 25.00".
    for (int32_t row = 0; const CItemTarget* line = transaction.GetItemTarget(row); ++row) {
        const std::string quantity = Money2Str(line->GetUOMQuantity()).c_str();
        text += (row ? ", " : "") + quantity + (quantity.empty() ? "" : " ") + line->GetItem().GetName() +
                " " + Money2Str(line->GetAmount()).c_str();
    }
    return text;
}

CItem BillTest::MakeTax(const char* name, const char* rate) {
    // The empty cost is only a filler: the price that MakeItem derives from it is replaced by the
    // rate.
    return MakeItem(name, KxEnumerations::kItemSalesTax, "",
                    [rate](CItem& item) { item.SetSalesPrice(Money(rate)); });
}

void BillTest::UseSerialNumbers() {
    NumberPrefs().SetSerialNumberTracking(true);
}

void BillTest::UseLots() {
    NumberPrefs().SetLotNumberTracking(true);
}

void BillTest::UseExpirationDates() {
    NumberPrefs().SetExpirationDateTracking(true);
}

void BillTest::UseSites() {
    StockPrefs().SetMultiSite(true);
    StockPrefs().SetRSB(true);
}

CItem BillTest::MakeItem(const char* name, KxEnumerations::ItemTypeType type, const char* cost,
                         const std::function<void(CItem&)>& fill) {
    return Made<CItem>(name, [&](CItem& item) {
        item.SetType(type);
        item.SetLongDesc(name);
        item.SetUnitCost(String2Qnty(cost));
        // Sells at twice the cost, so the lamp bought at 12.50 sells at 25.
        item.SetSalesPrice(String2Qnty(cost) * String2Qnty("2"));
        item.SetPostAccnt(sales);
        // Stock items need an asset account and a cost account; the others have only the purchase
        // account.
        if (type == KxEnumerations::kItemInventory) {
            item.SetInvAccnt(stock);
            item.SetCogsAccnt(goodsSold);
        } else {
            item.SetPurchAccnt(goodsSold);
        }
        // Last, so that a caller can replace any of the values above.
        if (fill) fill(item);
    });
}

void BillTest::MakeRecords() {
    using namespace KxEnumerations;
    // The accounts come first because MakeItem puts them into every item.
    stock = MakeAccnt("Stock", kAccntOtherCurrentAsset);
    goodsSold = MakeAccnt("Goods Sold", kAccntCostOfGoodsSold);
    sales = MakeAccnt("Sales", kAccntIncome);
    rent = MakeAccnt("Rent", kAccntExpense);
    payables.FindSpecial(kSpecialPayables, kMakeMissing);
    timber = Made<CName>("Ashford Timber", [](CName& name) { name.SetType(kNameVendor); });
    miller = Made<CName>("Miller", [](CName& name) { name.SetType(kNameCustomer); });
    showroom = Made<CClass>("Showroom");

    // Saved before metre and roll, which refer to it by its record number. A roll is 50 base
    // units, so two rolls are 100.
    const CUnit length = Made<CUnit>("Length");
    metre = Made<CUnit>("metre", [&](CUnit& unit) { unit.SetParentRecNum(length.GetRecNum()); });
    roll = Made<CUnit>("roll", [&](CUnit& unit) {
        unit.SetParentRecNum(length.GetRecNum());
        unit.SetBaseUnits(String2Qnty("50"));
    });
    store = Made<CSite>("Store");
    shop = Made<CSite>("Shop");
    shelf = Made<CSite>("Shelf", [&](CSite& bin) { bin.SetParentRecNum(store.GetRecNum()); });

    lamp = MakeItem("Lamp", kItemInventory, "12.50");
    drill = MakeItem("Drill", kItemInventory, "80", [](CItem& item) { item.SetHasSerialOrLotNumbers(true); });
    paint = MakeItem("Paint", kItemInventory, "7.20", [](CItem& item) {
        item.SetHasSerialOrLotNumbers(true);
        item.SetHasExpirationDates(true);
    });
    cable = MakeItem("Cable", kItemInventory, "0.45", [&](CItem& item) { item.SetUnitSet(length); });
    delivery = MakeItem("Delivery", kItemService, "25");
    discount = MakeItem("Discount", kItemDiscount, "", [](CItem& item) {
        // Replaces the cost and the doubled price that MakeItem has just set.
        item.SetUnitCost(refBalEmptyQty());
        item.SetSalesPrice(Money("-10%"));
    });
    subtotal = MakeItem("Subtotal", kItemSubtotal, "");
    lampSet = MakeItem("Lamp Set", kItemGroup, "");
    // Two lamps and a delivery without a quantity. The members must be saved already, as they are
    // named by record number.
    EXPECT_TRUE(lampSet.SetMembers({{lamp.GetRecNum(), String2Qnty("2")}, {delivery.GetRecNum()}}));
}
