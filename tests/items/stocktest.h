/*
 * Wraps the saving, changing and deleting of a transaction in single calls, and puts the stock of
 * a day into a text that a test can compare. Save answers the record number by which Change and
 * Delete load the transaction again, and the three do their work within a step of the script
 * thread. TearDown then holds the stock of the listed items against the stock account, so a test
 * can fail there though its own expectations were met.
 */
#pragma once
// Purchases and sales written without a window, and what they leave in stock.

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "tests/support/billtest.h"

struct StockTest : BillTest {
    // The sign of the quantity gives the direction: negative leaves the stock. An empty price
    // leaves the line's price as it is.
    struct Line {
        CItem item;
        const char* quantity;
        const char* price;
    };
    // Day of March 2026; answers the record number.
    uint32_t Save(TViewType view, int32_t day, const std::vector<Line>& lines,
                  const std::function<void(CItemTarget&)>& fill = {}) {
        uint32_t recNum = 0;
        ScriptThread::Step([&] {
            CTransaction* trans = nullptr;
            ASSERT_EQ(CTransaction::Create(0, new TXNConfirm, &trans, kFeatureOrdinary, view), kOk);
            // Views other than an invoice get timber, credit memos included.
            trans->SetName(view == TVIEW_INVOICE ? miller : timber);
            trans->SetDate(CreateDate(day, 3, 2026));
            for (const Line& line : lines) {
                CTarget* added = nullptr;
                ASSERT_EQ(trans->AddTarget(&added), kOk);
                auto& target = static_cast<CItemTarget&>(*added);
                target.SetItem(line.item);
                target.SetUOMQuantity(String2Qnty(line.quantity));
                if (*line.price) target.SetUOMProperUnitPrice(String2Qnty(line.price));
                // Runs last, so that it can replace what quantity and price have set.
                if (fill) fill(target);
            }
            EXPECT_EQ(trans->SaveKeepEditing(true), kOk);
            recNum = trans->GetRecNum();
            trans->Destroy();
        });
        return recNum;
    }
    void Change(uint32_t recNum, const std::function<void(CTransaction&)>& change) {
        ScriptThread::Step([&] {
            CTransaction* trans = nullptr;
            ASSERT_EQ(CTransaction::Create(recNum, new TXNConfirm, &trans), kOk);
            ASSERT_EQ(trans->CheckEditable(nullptr), kOk);
            change(*trans);
            trans->Recalculate();
            EXPECT_EQ(trans->SaveKeepEditing(true), kOk);
            trans->Destroy();
        });
    }
    void Delete(uint32_t recNum) {
        ScriptThread::Step([recNum] {
            TransTag trans;
            // ReadTrans is given a pointer to fill through, here at the local trans that Delete is
            // called on.
            TransTag* read = &trans;
            ASSERT_TRUE(TransTag::ReadTrans(recNum, &read));
            EXPECT_TRUE(trans.Delete(nullptr));
        });
    }
    // The cost is asked for rather than divided out, so it can be told at a quantity of zero too,
    // as in "0 worth 0.00 at 12.50".
    static std::string Stock(const CItem& item, int32_t day) {
        const DateType32 date = CreateDate(day, 3, 2026);
        const ItemStock stock = StockOn(item.GetRecNum(), date);
        return std::string(Money2Str(stock.quantity).c_str()) + " worth " + Money2Str(stock.value).c_str() +
               " at " + Money2Str(UnitCostOn(item.GetRecNum(), date), kMoneyRate).c_str();
    }
    // The stock account holds what the stock is worth, and the books balance.
    void TearDown() override {
        BalType worth;
        for (int32_t item : GetItemListPtr()->Order()) worth = worth + StockOn(item, HighDate()).value;
        EXPECT_EQ(worth, stock.GetTotalEndingBal());
        Balances();
        BillTest::TearDown();
    }
};
