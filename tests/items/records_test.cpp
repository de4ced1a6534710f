// Items, sites and units of measure in their windows.

#include "tests/items/stocktest.h"

// Enters items and units in their windows and then changes the records directly, to see which
// changes are refused once lines have used them. A failed save leaves its reason in GetSaveResult.
TEST_F(StockTest, AnItemKeepsTheAccountsThatItMoves) {
    user.Open("item_list");
    user.Click("New");
    user.Type("Type", "Inventory Part");
    user.Type("Name", "Table");
    user.Type("Cost", "30");
    user.Expect("Stock Account", "Stock");  // as the last one
    user.Expect("Cost of Goods", "Goods Sold");
    user.Click("Save");
    EXPECT_EQ(user.Message(), "");

    CItem table;
    ASSERT_TRUE(table.StringToItem("Table"));
    Save(TVIEW_BILL, 2, {{table, "3", ""}, {cable, "120", ""}});
    user.ExpectCell(2, "Name", "Cable");
    user.ExpectCell(2, "On Hand", "120");
    user.Close();
    // What lines have counted with can't change under them.
    table.SetInvAccnt(sales);
    EXPECT_FALSE(table.Save());
    EXPECT_EQ(table.GetSaveResult(), kErrElementFixed);
    // Reads the stored record again, so the refused account doesn't cause the next refusal.
    table.SetRecNum(table.GetRecNum());
    table.SetPostAccnt(sales);
    table.SetType(KxEnumerations::kItemService);
    EXPECT_FALSE(table.Save());
    EXPECT_EQ(table.GetSaveResult(), kErrElementFixed);
    roll.SetBaseUnits(String2Qnty("60"));
    // No line has used the roll yet, so its size may still change.
    EXPECT_TRUE(roll.Save());
    Save(TVIEW_BILL, 3, {{cable, "1", ""}}, [this](CItemTarget& line) { line.SetUnit(roll); });
    // 120 metres and one roll of 60 are 180, worth 81.00 at 0.45.
    EXPECT_EQ(Stock(cable, 3), "180 worth 81.00 at 0.45");
    roll.SetBaseUnits(String2Qnty("50"));
    // Now a line counts with 60, and the size is fixed.
    EXPECT_FALSE(roll.Save());
}

TEST_F(StockTest, UnitsSayHowManyBaseUnitsTheyHave) {
    user.Open("unit_list");
    user.Click("New");
    user.Type("Name", "box");
    user.Type("Unit Set", "Length");
    user.Type("Has Base Units", "0");
    user.Click("Save");
    // Zero would make a box worth nothing in base units.
    user.ExpectMessage("how many of the base unit one box has");
    user.Answer("OK");
    user.Type("Has Base Units", "12");
    user.Click("Save");
    EXPECT_EQ(user.Message(), "");
    user.Close();
    // The new box has not taken the place of the base unit.
    EXPECT_EQ(metre.GetParent().GetBaseRecNum(), metre.GetRecNum());
}
