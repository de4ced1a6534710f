#pragma once
// Lines of items as a user enters them, in a window of any kind of transaction.

#include "tests/items/stocktest.h"

struct ItemLinesTest : StockTest {
    static PrefsTag& Prefs() { return *PrefGetPrefHandle(); }

    BillForm* OpenItems(TViewType view, uint32_t recNum = 0) {
        BillForm* form = Open(view, recNum);
        user.Click("Items");
        return form;
    }
    void Enter(int row, const char* item, const char* quantity, const char* numbers) {
        user.Cell(row, "Item", item);
        user.Cell(row, "Qty", quantity);
        user.Cell(row, "Serial Numbers", numbers);
    }
    // What the user hears when he leaves the line.
    std::string Leave(int row) {
        user.Cell(row + 1, "Description", "");
        const std::string message = user.Message();
        while (FrontMessageBox()) user.Answer("OK");
        return message;
    }
    void Drop() {
        user.Close();
        if (FrontMessageBox()) user.Answer("No");
    }
};
