#pragma once
// Tests of orders and of what bills and checks share, in their real windows.

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/check.h"
#include "tests/payables/payablestest.h"

struct PurchasesTest : PayablesTest {
    void SetUp() override {
        PayablesTest::SetUp();
        KeepCostsOfItems();
    }
    static void KeepCostsOfItems() {
        constexpr int32_t kNever = 2;
        StockPrefs().SetMarkupCostChange(kNever);
        StockPrefs().SetMarkupPriceChange(kNever);
    }

    // 10 lamps at 22.00 and 12 tins of paint at 4.50.
    uint32_t Order() {
        Show(TVIEW_PURCHORD);
        user.Type("Vendor", "Ashford Timber");
        user.Cell(1, "Item", "Lamp");
        user.Cell(1, "Quantity", "10");
        user.Cell(1, "Rate", "22");
        user.Cell(2, "Item", "Paint");
        user.Cell(2, "Quantity", "12");
        user.Cell(2, "Rate", "4.50");
        const uint32_t order = Save();
        user.Close();
        return order;
    }
    // A new check has what is open of the first order.
    void BeginReceiving() {
        Show(TVIEW_CHECK);
        user.Type("304", "Checking");
        user.Click("Items");
        user.Click("Select PO");
        user.Type("Vendor", "Ashford Timber");
        user.Click(DateToString(GetSystemDate()).c_str());
        user.Click("OK");
    }
    void ExpectRefusal(const char* text) {
        user.ExpectMessage(text);
        user.Answer("OK");
    }
};
