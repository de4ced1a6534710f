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

#include <functional>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/unit.h"
#include "host/screen/screenengine/user.h"
#include "tests/postings/testbooks.h"

class CTransaction;
class CTransactionForm;

CTransactionForm* FrontForm();  // null: the front window shows no transaction
TevraTableTag* ItemsOf(CTransactionForm* form);
bool IsSaleInFront();
// Columns of the front window that each kind of window names in its own way.
std::string QuantityColumn();
std::string NumbersColumn();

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

    void SetUp() override;
    // What a test left open is answered with its last button, and what it left unsaved is dropped.
    void TearDown() override;

    // On the road of every window: one that is open is used again.
    CTransactionForm* Open(TViewType view = TVIEW_BILL, uint32_t recNum = 0);
    void ShowItems();                                           // purchases have them on a tab
    static std::string Lines(const CTransaction& transaction);  // its items: "2 Lamp 25.00, 1 Drill 80.00"
    CItem MakeTax(const char* name, const char* rate);

    static void UseSerialNumbers();
    static void UseLots();
    static void UseExpirationDates();
    static void UseSites();

  private:
    CItem MakeItem(const char* name, KxEnumerations::ItemTypeType type, const char* cost,
                   const std::function<void(CItem&)>& fill = {});
    void MakeRecords();
};
