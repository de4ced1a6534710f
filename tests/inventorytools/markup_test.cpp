// Edit Markup, from the item window.

#include "host/screen/listwindows/edlistwindows.h"
#include "src/inventorytools/pricemarkupalert.h"
#include "tests/inventorytools/toolstest.h"

// Works the Edit Markup window of an item and checks how cost, price, markup and margin follow
// each other. EditLamp opens the lamp and then that window, so later input goes to the inner one.
// Its OK hands the figures to the item window, and only Save there stores them. The last test
// calls the calculation directly, without a window.
struct Markups : ToolsTest {
    void EditLamp() {
        ScriptThread::Step([this] { EdListDoEdit(GetItemListPtr(), 0, &lamp); });
        user.Click("Edit Markup");
    }
    static bool IsEnabled(int16_t object) { return FormWinObjIsEnabled(FrontFormWindow(), object); }
};

TEST_F(Markups, TheFourFiguresFollowEachOther) {
    EditLamp();
    // The steps build on each other, and the price is rounded before the percentages are shown.
    // With 20% on 10.01 the price is 12.012, so 12.01, and the markup reads 2.00 / 10.01 = 19.98%.
    // A margin of 99.99% makes the price 10.01 / 0.0001 = 100,100.00.
    const struct {
        const char *field, *typed, *shown;
    } steps[] = {
        {"Sales Price", "15", "12.50 15.00 20% 16.67%"},
        {"Cost", "10.01", "10.01 12.01 19.98% 16.65%"},
        {"Margin", "99.99", "10.01 100,100.00 999900% 99.99%"},
        {"Markup", "100%", "10.01 20.02 100% 50%"},
        {"Type of Markup", "Amount over Cost", "10.01 20.02 10.01 50%"},
        {"Markup", "5", "10.01 15.01 5.00 33.31%"},
        {"Cost", "20", "20.00 25.00 5.00 20%"},
    };
    for (const auto& step : steps) {
        user.Type(step.field, step.typed);
        EXPECT_EQ(user.Field("Cost") + " " + user.Field("Sales Price") + " " + user.Field("Markup") + " " +
                      user.Field("Margin"),
                  step.shown);
    }
    user.Click("OK");
    user.Expect("Cost", "20.00");
    // OK has filled the item window, but the stored item is still the old one until Save.
    EXPECT_EQ(CostAndPrice(lamp), "12.50 25.00");
    user.Click("Save");
    EXPECT_EQ(CostAndPrice(lamp), "20.00 25.00");
    EXPECT_EQ(CItem(lamp.GetRecNum()).GetMarkupAction(), 442);
}

TEST_F(Markups, APercentageOfNoCostLeavesThePrice) {
    EditLamp();
    user.Type("Sales Price", "30");
    user.Type("Cost", "0");
    // Any percentage of a zero cost would give a price of zero, so the typed 30.00 has to stay.
    for (const char* field : {"Markup", "Margin"}) {
        user.Type(field, "50");
        user.Expect("Sales Price", "30.00");
    }
    user.Click("Cancel");
}

TEST_F(Markups, WrongFiguresAreRefusedAndCancelKeepsTheItem) {
    EditLamp();
    user.Type("Cost", "-1");
    Told("below zero");
    user.Type("Cost", "10");
    // The price is now below the cost, which OK refuses; Cancel then drops both figures.
    user.Type("Sales Price", "9");
    user.Click("OK");
    Told("A margin must be");
    user.Click("Cancel");
    user.Expect("Cost", "12.50");
}

TEST_F(Markups, ACostThatNeverFollowsFixesThePriceRule) {
    EditLamp();
    user.Expect("When item cost changes", "Default (Always ask about updating sales price)");
    EXPECT_FALSE(IsEnabled(217));
    // A cost that never changes gives a price nothing to follow, so the price rule is set to never
    // and locked.
    user.Choose("If item cost changes on a purchase", "Never update item cost");
    user.Expect("When item cost changes", "Never update sales price");
    EXPECT_FALSE(IsEnabled(210));
}

TEST_F(Markups, ThePriceOfAnAssemblyFollowsItsCostWhenItSaysSo) {
    user.Open("item_list");
    user.Click("New");
    user.Type("Type", "Inventory Assembly");
    user.Type("Cost", "10");
    user.Type("Sales Price", "20");
    user.Click("Edit Markup");
    EXPECT_FALSE(IsEnabled(209) || IsEnabled(210));
    user.Expect("When assembly cost changes", "Default (Never update sales price)");
    user.Choose("When assembly cost changes", "Always update sales price");
    user.Click("OK");
    // The markup is 100%, as 20.00 is twice 10.00, so the new cost of 15.00 gives 30.00 in the
    // item window at once.
    user.Type("Cost", "15");
    user.Expect("Sales Price", "30.00");
    user.Click("Cancel");
}

TEST(MarkupOfAnItem, KeepsItsFigureWithoutACost) {
    const auto markup = [](int32_t type, const char* cost) {
        PriceMarkupAlert alert;
        alert.Set_MarkupCalc_MarkupType(type);
        // This is the figure the item had before. It comes back as 7.00% when the cost is zero and
        // a percentage can't be worked out; otherwise 27 over 18 gives 50% or 9.00.
        BalType before = String2Qnty("7");
        return std::string(
            Money2Str(alert.CalculateItemMarkup(String2Bal(cost), String2Bal("27"), before), kMoneyRate));
    };
    EXPECT_EQ(markup(MarkupHelper::kMarkupPercent, "18"), "50.00%");
    EXPECT_EQ(markup(MarkupHelper::kMarkupAmount, "18"), "9.00");
    EXPECT_EQ(markup(MarkupHelper::kMarkupPercent, "0"), "7.00%");
}
