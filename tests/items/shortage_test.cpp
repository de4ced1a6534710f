// Companies that let no stock fall below zero: which saves are refused, and what the user hears.

#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/stockshortage.h"
#include "tests/items/stocktest.h"

// Changes stored bills and sales while stock may not fall below zero, and reads from each refusal
// which moves would fall short. Refusal makes the change, tries the save and turns the shortages
// into text. An empty text means that the change was saved, so the calls within a test build on
// each other and can't be reordered.
struct ShortageTest : StockTest {
    // The caller owns the transaction and must call Destroy.
    static CTransaction* Read(uint32_t recNum) {
        CTransaction* trans = nullptr;
        EXPECT_EQ(CTransaction::Create(recNum, new TXNConfirm, &trans), kOk);
        return trans;
    }
    // What a changed transaction would be refused for: "03/04/2026 Miller: -4, 3 -> -1 (its own)"
    static std::string Refusal(uint32_t recNum, const std::function<void(CTransaction&)>& change) {
        std::string text;
        ScriptThread::Step([&] {
            CTransaction* trans = Read(recNum);
            EXPECT_EQ(trans->CheckEditable(nullptr), kOk);
            change(*trans);
            trans->Recalculate();
            const HRESULT result = trans->SaveKeepEditing(true);
            // A refusal for stock is an expected outcome here; any other error fails the test.
            EXPECT_TRUE(result == kOk || result == kErrNegativeInventory);
            for (const NegativeInventoryTarget& move : trans->GetNegativeInventoryTargets()) {
                text += (text.empty() ? "" : ", ") + std::string(DateToString(move.date).c_str()) + " " +
                        CName(move.name).GetName() + ": " + Money2Str(move.quantity).c_str() + ", " +
                        Money2Str(move.onHand).c_str() + " -> " + Money2Str(move.onHandAfter).c_str() +
                        (move.highlighted ? " (its own)" : "");
            }
            trans->Destroy();
        });
        return text;
    }
    static std::function<void(CTransaction&)> Quantity(const char* quantity) {
        return [=](CTransaction& trans) { trans.GetItemTarget(0)->SetUOMQuantity(String2Qnty(quantity)); };
    }
    static std::function<void(CTransaction&)> Day(int32_t day) {
        return [=](CTransaction& trans) { trans.SetDate(CreateDate(day, 3, 2026)); };
    }
};

TEST_F(ShortageTest, NothingIsSavedThatTakesAnItemBelowZeroOnAnyDay) {
    const uint32_t bill = Save(TVIEW_BILL, 2, {{lamp, "5", ""}});
    const uint32_t sale = Save(TVIEW_INVOICE, 9, {{lamp, "-2", ""}});
    Save(TVIEW_BILL, 12, {{lamp, "10", ""}});
    StockPrefs().SetPreventNegativeQOH(true);
    // Exactly zero is allowed. This is saved, so the sale has 5 from here on.
    EXPECT_EQ(Refusal(sale, Quantity("-5")), "");
    EXPECT_EQ(Refusal(sale, Quantity("-6")), "03/09/2026 Miller: -6, 5 -> -1 (its own)");
    // On the 1st nothing has been bought yet.
    EXPECT_EQ(Refusal(sale, Day(1)), "03/01/2026 Miller: -5, 0 -> -5 (its own)");
    // The bill is refused for the sake of the sale: 4 bought can't cover the 5 sold on the 9th.
    EXPECT_EQ(Refusal(bill, Quantity("4")), "03/09/2026 Miller: -5, 4 -> -1");
    EXPECT_EQ(Refusal(bill, Day(10)), "03/09/2026 Miller: -5, 0 -> -5");
    EXPECT_EQ(Refusal(bill, Day(9)), "");  // what comes in on a day is there for all that goes out on it
    // On the 13th the second purchase is there too: 5 and 10 less 5 leave 10.
    EXPECT_EQ(Refusal(sale, Day(13)), "");
    EXPECT_EQ(Stock(lamp, 13).substr(0, 3), "10 ");
}

// Whoever was below zero before may still save everything that doesn't make it worse.
TEST_F(ShortageTest, AnOldShortageStopsNobody) {
    const uint32_t sale = Save(TVIEW_INVOICE, 3, {{lamp, "-4", ""}});
    StockPrefs().SetPreventNegativeQOH(true);
    // Still below zero, but by 3 and no longer by 4, so it is saved.
    EXPECT_EQ(Refusal(sale, Quantity("-3")), "");
    Save(TVIEW_BILL, 5, {{lamp, "1", ""}});
    // Going back to 4 makes the shortage worse than the stored 3. The lamp bought on the 5th
    // doesn't help on the 3rd.
    EXPECT_EQ(Refusal(sale, Quantity("-4")), "03/03/2026 Miller: -4, 0 -> -4 (its own)");
}

TEST_F(ShortageTest, TheUserHearsWhatASiteHasTooLittleOf) {
    auto inStore = [this](CItemTarget& line) { EXPECT_EQ(line.SetSite(store), kOk); };
    Save(TVIEW_BILL, 2, {{lamp, "3", ""}, {cable, "20", ""}}, inStore);
    UseSites();
    StockPrefs().SetBlockIfSiteQtyNegative(true);
    Open(TVIEW_INVOICE);
    user.Type("Customer:Job", "Miller");
    user.Cell(1, "Item", "Lamp");
    user.Cell(1, QuantityColumn(), "4");
    user.Cell(1, "Site", "Store");
    user.Click("Save & Close");
    // The cable on the same bill is not short and not mentioned.
    user.ExpectMessage("Lamp at Store: 4 needed, 3 on hand");
    user.Answer("OK");
    // The invoice is still open after the refusal. Three is all the store has, so this save takes
    // it exactly to zero.
    user.Cell(1, QuantityColumn(), "3");
    user.Click("Save & Close");
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(Money2Str(QuantityAt(lamp.GetRecNum(), store.GetRecNum(), 0, HighDate())), "0");
}
