#pragma once
// Tests of what every transaction window does, in a company with things to buy and sell:
//
//   #include "tests/support/billtest.h"
//
//   TEST_F(BillTest, AScannedItemTwiceIsOneLine) {
//       CTransactionForm* form = Open();      // a new bill; Open(TVIEW_INVOICE) an invoice
//       user.Type("Vendor", "Ashford Timber");
//       user.Click("Items");
//       user.Cell(1, "Item", "Lamp");
//       …

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/markup.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/ground/base/window.h"
#include "host/program/apphost/application.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/user.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/edittrans.h"
#include "src/framework/transactionform.h"
#include "src/purchases/purchaseobjects.h"
#include "tests/postings/testbooks.h"
#include "tests/support/putaway.h"

// Null: the front window shows no transaction.
inline CTransactionForm* FrontForm() {
    FormWinTag* window = FrontFormWindow();
    return window && window->hasTxnView ? static_cast<CTransactionForm*>(FormWinGetRefCon(window)) : nullptr;
}
inline TevraTableTag* ItemsOf(CTransactionForm* form) {
    return form->GetHTable(form->GetHFormWin());
}
inline bool IsSaleInFront() {
    return FrontForm()->GetItemTableObjId() != PurchaseObject::kItems;
}
// Columns of the front window that each kind of window names in its own way.
inline std::string QuantityColumn() {
    return std::to_string(FrontForm()->GetQuantityColumnObjID());
}
inline std::string NumbersColumn() {
    for (const TevraTableFieldType& column : ItemsOf(FrontForm())->fields) {
        const std::string title = column.title.c_str();
        if (column.visible && (title.starts_with("Serial") || title.starts_with("Lot"))) return title;
    }
    return "Serial Number";
}

struct BillTest : BooksTest {
    User user;
    CAccnt stock, goodsSold, sales, rent, payables;
    CName timber, miller;
    CClass showroom;
    CItem lamp;      // an inventory part at 12.50
    CItem drill;     // each has a serial number; 80.00
    CItem paint;     // comes in lots that expire; 7.20
    CItem cable;     // counted in metres, also bought in rolls of 50; 0.45 a metre
    CItem delivery;  // a service; 25.00
    CItem discount;  // 10 % off the line above
    CItem subtotal;
    CItem lampSet;  // a group: two lamps and a delivery
    CUnit metre, roll;
    CSite store, shop, shelf;  // the shelf is a bin of the store

    void SetUp() override {
        StartApplication();
        BooksTest::SetUp();
        MakeRecords();
        PrefGetPrefHandle()->SetInventory(true);
        StockPrefs().SetWarnZeroQOH(false);
        StockPrefs().SetMarkupCostChange(MarkupHelper::kChangeNever);
        constexpr int32_t kTipAboutLinesWithoutJob = 2250, kTipAboutDefaultAccount = 2152;
        for (int32_t tip : {kTipAboutLinesWithoutJob, kTipAboutDefaultAccount}) SetOneTimeMessageAsked(tip);
        SetOneTimeMessageAsked(kTipAboutEstimates);
    }
    // What a test left open is answered with its last button, and what it left unsaved is dropped.
    void TearDown() override {
        PutAllAway();
        ScriptThread::Step([] { EXPECT_TRUE(EndApplication()); });
    }

    // On the road of every window: one that is open is used again.
    CTransactionForm* Open(TViewType view = TVIEW_BILL, uint32_t recNum = 0) {
        ScriptThread::Step([&] { EditTrans(recNum, 0, view); });
        return FrontForm();
    }
    // Purchases have them on a tab.
    void ShowItems() {
        if (!IsSaleInFront()) user.Click("Items");
    }
    // Rows of the items: "2 Lamp 25.00, 1 Drill 80.00"
    static std::string Lines(const CTransaction& transaction) {
        std::string text;
        for (int32_t row = 0; const CItemTarget* line = transaction.GetItemTarget(row); ++row) {
            const std::string quantity = Money2Str(line->GetUOMQuantity()).c_str();
            text += (row ? ", " : "") + quantity + (quantity.empty() ? "" : " ") + line->GetItem().GetName() +
                    " " + Money2Str(line->GetAmount()).c_str();
        }
        return text;
    }

    CItem MakeTax(const char* name, const char* rate) {
        return MakeItem(name, KxEnumerations::kItemSalesTax, "",
                        [rate](CItem& item) { item.SetSalesPrice(Money(rate)); });
    }

    static void UseSerialNumbers() { PrefGetPrefHandle()->SetSerialNumberTracking(true); }
    static void UseLots() { PrefGetPrefHandle()->SetLotNumberTracking(true); }
    static void UseExpirationDates() { PrefGetPrefHandle()->SetExpirationDateTracking(true); }
    static void UseSites() {
        PrefGetPrefHandle()->SetMultiSite(true);
        PrefGetPrefHandle()->SetRSB(true);
    }

  private:
    template <class Record>
    static Record Made(const char* name, const std::function<void(Record&)>& fill = {}) {
        Record record;
        record.SetName(name);
        if (fill) fill(record);
        EXPECT_TRUE(record.Save()) << name << " " << record.GetSaveResult();
        return record;
    }
    CItem MakeItem(const char* name, KxEnumerations::ItemTypeType type, const char* cost,
                   const std::function<void(CItem&)>& fill = {}) {
        return Made<CItem>(name, [&](CItem& item) {
            item.SetType(type);
            item.SetLongDesc(name);
            item.SetUnitCost(String2Qnty(cost));
            item.SetSalesPrice(String2Qnty(cost) * String2Qnty("2"));
            item.SetPostAccnt(sales);
            if (type == KxEnumerations::kItemInventory) {
                item.SetInvAccnt(stock);
                item.SetCogsAccnt(goodsSold);
            } else {
                item.SetPurchAccnt(goodsSold);
            }
            if (fill) fill(item);
        });
    }

    void MakeRecords() {
        using namespace KxEnumerations;
        stock = MakeAccnt("Stock", kAccntOtherCurrentAsset);
        goodsSold = MakeAccnt("Goods Sold", kAccntCostOfGoodsSold);
        sales = MakeAccnt("Sales", kAccntIncome);
        rent = MakeAccnt("Rent", kAccntExpense);
        payables.FindSpecial(kSpecialPayables, kMakeMissing);
        timber = Made<CName>("Ashford Timber", [](CName& name) { name.SetType(kNameVendor); });
        miller = Made<CName>("Miller", [](CName& name) { name.SetType(kNameCustomer); });
        showroom = Made<CClass>("Showroom");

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
        drill =
            MakeItem("Drill", kItemInventory, "80", [](CItem& item) { item.SetHasSerialOrLotNumbers(true); });
        paint = MakeItem("Paint", kItemInventory, "7.20", [](CItem& item) {
            item.SetHasSerialOrLotNumbers(true);
            item.SetHasExpirationDates(true);
        });
        cable = MakeItem("Cable", kItemInventory, "0.45", [&](CItem& item) { item.SetUnitSet(length); });
        delivery = MakeItem("Delivery", kItemService, "25");
        discount = MakeItem("Discount", kItemDiscount, "", [](CItem& item) {
            item.SetUnitCost(refBalEmptyQty());
            item.SetSalesPrice(Money("-10%"));
        });
        subtotal = MakeItem("Subtotal", kItemSubtotal, "");
        lampSet = MakeItem("Lamp Set", kItemGroup, "");
        EXPECT_TRUE(lampSet.SetMembers({{lamp.GetRecNum(), String2Qnty("2")}, {delivery.GetRecNum()}}));
    }
};
