#pragma once
// Lines of items as a user enters them, in a window of any kind of transaction.

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/screenengine/view.h"
#include "tests/items/stocktest.h"
#include "tests/support/putaway.h"

struct ItemLinesTest : StockTest {
    void SetUp() override {
        StockTest::SetUp();
        NumberPrefs().SetSerialNumberPurchases(true);
        NumberPrefs().SetSerialNumberSales(true);
    }
    CTransactionForm* OpenItems(TViewType view, uint32_t recNum = 0) {
        CTransactionForm* form = Open(view, recNum);
        ShowItems();
        return form;
    }
    void Enter(int row, const char* item, const char* quantity, const char* numbers) {
        user.Cell(row, "Item", item);
        user.Cell(row, QuantityColumn(), quantity);
        user.Cell(row, NumbersColumn(), numbers);
    }
    // What the user hears when he leaves the line, which he may have done by its last column.
    std::string Leave(int row) {
        if (!FrontMessageBox()) user.Cell(row + 1, "Description", "");
        const std::string message = user.Message();
        while (FrontMessageBox()) user.Answer("OK");
        return message;
    }
    static void Drop() {
        ScriptThread::Step([] { SendMessageA(FrontFormWindow()->handle, kWmCloseNow, 0, 0); });
    }
};
