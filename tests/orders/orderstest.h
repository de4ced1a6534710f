/*
 * Gives the tests of orders, menus and price rules a common fixture. Store writes a document
 * straight to the books, while Open, Front and Shows work on windows, the last two on whichever
 * window is in front. Lines, Text and OnOrder turn results into strings that can be compared with
 * figures worked out by hand. After each test the books are audited.
 */
#pragma once
// Tests of receipts, credit memos and orders in the sample company, whose customers pay 8.25 % tax on goods.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/commonkit/moneytext.h"
#include "host/documents/postingmodel/cashsale.h"
#include "host/documents/postingmodel/creditmemo.h"
#include "host/documents/postingmodel/salesorder.h"
#include "host/ground/base/scriptthread.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/edittrans.h"
#include "src/framework/transactionform.h"
#include "tests/support/bookrules.h"
#include "tests/support/sale.h"

struct OrdersTest : SalesTest {
    static constexpr const char* kCooper = "Cooper Interiors";
    static constexpr const char* kSchool = "Northside School";  // pays no tax
    using Items = std::vector<std::pair<const char*, int32_t>>;

    // The audit comes first, before the base class takes down what the test worked on.
    void TearDown() override {
        Audit("the test");
        SalesTest::TearDown();
    }

    // Items without a quantity have 0.
    template <class Kind>
    static uint32_t Store(const char* customer, const Items& items) {
        Sale<Kind> sale(customer);
        for (const auto& [item, quantity] : items) {
            CItemTarget* line = sale.Add(item, quantity);
            // An empty quantity is not the same as 0: a subtotal has none, and Lines then prints
            // no figure before its name.
            if (!quantity) line->SetQuantity(refBalEmptyQty());
        }
        EXPECT_EQ(sale->SaveKeepEditing(true), kOk);
        return sale->GetRecNum();
    }
    // Record number 0 opens a new document.
    static void Open(TViewType view, uint32_t recNum = 0) {
        ScriptThread::Step([=] { EditTrans(recNum, 0, view); });
    }
    // The cast is not checked, so the window in front must be a transaction's. A register or a
    // list there would be read as the wrong type.
    static CTransaction& Front() {
        return *static_cast<CTransactionForm*>(FormWinGetRefCon(FrontFormWindow()))->GetTransaction();
    }
    static bool Shows(int16_t object) { return FormWinObjIsVisible(FrontFormWindow(), object); }
    static CItem Item(const char* name) { return Sale<CInvoice>::Item(name); }
    static std::string Text(const BalType& figure) { return Money2Str(figure).c_str(); }
    static std::string OnOrder(const char* item) {
        return Text(QuantityOnOrder(TVIEW_SALESORDER, Item(item).GetRecNum()));
    }

    // "2 Desk Lamp 96.00, Subtotal 96.00"
    static std::string Lines(const CTransaction& sale) {
        std::string text;
        // GetItemTarget gives null behind the last line, which ends the loop.
        for (int32_t row = 0; const CItemTarget* line = sale.GetItemTarget(row); ++row) {
            // Sales are stored with negative lines. The quantity is shown without its sign and the
            // amount is turned round, so a sale reads 96.00 and a discount -10.50.
            const std::string quantity = Text(BalAbs(line->GetUOMQuantity()));
            const char* name =
                line->GetItem().IsValid() ? line->GetItem().GetName() : line->GetMemo().c_str();
            text += (row ? ", " : "") + quantity + (quantity.empty() ? "" : " ") + name + " " +
                    Text(BalNegate(line->GetAmount()));
        }
        return text;
    }
    // For documents that are already stored, where saving a change brings up a question.
    void SaveChanges(const char* button) {
        user.Click(button);
        user.Answer("Yes");
    }
    void Refused(const char* message) {
        user.ExpectMessage(message);
        user.Answer("OK");
    }
    // What a second program holds while it makes an invoice from the transaction.
    static void Hold(OtherProgram& other, uint32_t recNum) {
        // A failed ASSERT leaves this helper but not the test that called it.
        ASSERT_EQ(other.Ask("lock 2 0 " + std::to_string(recNum)), "granted");
    }
};
