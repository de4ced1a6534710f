// Price rules, and the windows that show them. A desk lamp is 48.00.

#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "tests/orders/orderstest.h"

namespace {

// Fields without a caption to go by, so the tests name them by their object number.
constexpr const char *kBasePrice = "32310", *kAdjustments = "32311", *kPrice = "32314";

// Each test starts without rules of its own and adds them through the window. Price levels are
// off, so that the rules alone move the price, and so is the warning about empty stock, which
// would come up in front of the invoice.
struct PriceRulesTest : OrdersTest {
    void SetUp() override {
        OrdersTest::SetUp();
        SalesPrefs().SetEnhancedPricing(true);
        SalesPrefs().SetPriceLevelActive(false);
        StockPrefs().SetWarnZeroQOH(false);
    }
    void AddRule(const char* name, const std::vector<std::pair<const char*, const char*>>& fields) {
        user.Open("Price Rules");
        user.Click("New");
        user.Type("Name", name);
        for (const auto& [field, text] : fields) user.Type(field, text);
        user.Click("Save");
        // A message means that the rule was refused. The window then stays open and the caller
        // deals with both.
        if (user.Message().empty()) user.Close();
    }
    void SellLamp(const char* customer) {
        OpenInvoice();
        user.Type("Customer:Job", customer);
        user.Cell(1, "Item", "Desk Lamp");
    }
};

TEST_F(PriceRulesTest, EachIsTakenOnTheBasePriceForWhomAndWhenItFits) {
    AddRule("Spring", {{"Percent off", "10"}});
    AddRule("Friends", {{"Only for customer", kCooper}, {"Percent off", "25"}});
    AddRule("Shades", {{"Only for item", "Lampshade"}, {"Amount off", "30"}});
    AddRule("Long ago", {{"Until", "01/31/2020"}, {"Amount off", "1"}});
    SellLamp(kCooper);
    // Both percentages are taken on 48.00: 4.80 and 12.00 off. One after the other they would give
    // 32.40.
    user.ExpectCell(1, "Rate", "31.20");
    user.Type("Customer:Job", kSchool);
    user.Answer("OK");  // its tax code is the lines' too
    // Friends is for the other customer, so Spring alone is left: 48.00 - 4.80.
    user.ExpectCell(1, "Rate", "43.20");
    user.Type("Date", "01/31/2020");
    // The last day of a rule still counts, so Long ago takes off its 1.00 as well.
    user.ExpectCell(1, "Rate", "42.20");
    user.Cell(2, "Item", "Lampshade");
    Refused("Lampshade usually has the tax code");
    // 30.00 off is more than the 22.00 of a lampshade; the price stops at 0.
    user.ExpectCell(2, "Rate", "0.00");
}

TEST_F(PriceRulesTest, ConflictingOnesStartUntickedAndTheChoiceIsKept) {
    AddRule("Alone", {{"Amount off", "8"}, {"Exclusive: never together with another rule", "Yes"}});
    AddRule("Spring", {{"Percent off", "10"}});
    SellLamp(kCooper);
    user.ExpectMessage("Alone, Spring exclude each other");
    user.Answer("OK");
    // With the two in conflict neither is taken, and the line has its base price.
    user.ExpectCell(1, "Rate", "48.00");
    user.ClickCell(1, "Rate");
    user.ClickCell(1, "32325");
    user.Expect(kAdjustments, "-8.00 USD");
    // Ticking Spring beside Alone brings the conflict back: there is no price, and OK can't be
    // clicked until one of them is cleared.
    user.ClickCell(2, "32325");
    user.Expect(kPrice, "---");
    EXPECT_THROW(user.Click("OK"), User::Error);
    user.ClickCell(1, "32325");
    user.Click("OK");
    user.ExpectCell(1, "Amount", "43.20");
    user.Click("Save");
    user.ClickCell(1, "Rate");
    user.ExpectCell(2, "32325", "Yes");
    // The choice made before saving is still ticked, but the window no longer offers OK.
    EXPECT_FALSE(Shows(kObjOk));
    user.Click("Close");
}

TEST_F(PriceRulesTest, ATypedPriceStaysUntilARuleIsTicked) {
    AddRule("Spring", {{"Percent off", "10"}});
    SellLamp(kCooper);
    user.Cell(1, "Rate", "40");
    user.ClickCell(1, "Rate");
    // Spring was ticked when the item was entered, so this click clears it. Without a ticked rule
    // the typed 40.00 stays.
    user.ClickCell(1, "32325");
    user.Click("OK");
    user.ExpectCell(1, "Rate", "40.00");
    user.ClickCell(1, "Rate");
    user.ClickCell(1, "32325");
    user.Click("OK");
    // The rule counts from the base price of 48.00, not from the typed price, which would give
    // 36.00.
    user.ExpectCell(1, "Rate", "43.20");
}

TEST_F(PriceRulesTest, ASavedLineKeepsItsBasePriceWhenTheItemGetsAnother) {
    AddRule("Spring", {{"Percent off", "10"}});
    SellLamp(kCooper);
    user.Click("Save");
    CItem lamp = Item("Desk Lamp");
    LockReturnInfoType lock;
    ASSERT_TRUE(lamp.AcquireWriteLock(&lock));
    lamp.SetSalesPrice(String2Qnty("60"));
    ScriptThread::Step([&] { EXPECT_TRUE(lamp.Save()); });
    // Given back at once, since lamp itself lives until the end of the test.
    lamp.ReleaseWriteLock();
    user.ClickCell(1, "Rate");
    // The line goes by the price it was saved with. On the new price of 60 the rule would take off
    // 6.00.
    user.Expect(kBasePrice, "48.00 USD");
    user.Expect(kAdjustments, "-4.80 USD");
    user.ExpectCell(1, "32325", "Yes");
    user.Click("Close");
}

TEST_F(PriceRulesTest, TheListsShowTheRulesOfARecord) {
    user.Open("Items");
    ScriptThread::Step([] { Input::ClickCell(FormWinGetObjRefHandle(FrontFormWindow(), 1), 0, 1); });
    user.Click("Price Rules");
    // No rule has been added yet. Spring, added next, names no item and so fits the chosen one
    // too.
    Refused("There are no price rules for");
    AddRule("Spring", {{"Percent off", "10"}});
    user.Click("Price Rules");
    EXPECT_THAT(user.Window(), testing::HasSubstr("10% off"));
    user.Click("Close");
    AddRule("Nothing", {});
    // AddRule has left its window open with this message, because a rule without an amount or a
    // percentage is not saved.
    Refused("what the rule takes off");
    user.Click("Cancel");
}

TEST_F(PriceRulesTest, WhatACustomerPaysForAnItemIsShownWithoutASale) {
    // Runs the command with an item and a customer as arguments, so no invoice is needed to see
    // the price.
    const auto show = [] {
        CArguments arguments;
        arguments.PutEdListElem("Item", Item("Desk Lamp"));
        arguments.PutEdListElem("Name", CName(GetNameListPtr()->FindByName(kCooper)));
        ScriptThread::Step([&] { ExecuteCommand(CCommandAndArgs("kxw:price_rules_for", arguments)); });
    };
    AddRule("Friends", {{"Only for customer", kCooper}, {"Percent off", "25"}});
    AddRule("School", {{"Only for customer", kSchool}, {"Percent off", "5"}});
    show();
    user.Expect(kBasePrice, "48.00 USD");
    user.Expect(kAdjustments, "-12.00 USD");
    user.Expect(kPrice, "36.00 USD");
    // The rule of another customer is not even listed.
    EXPECT_THAT(user.Window(), Not(testing::HasSubstr("School")));

    // A rule opens from its row, and what was changed there holds at once.
    ScriptThread::Step(
        [] { Input::ClickCell(FormWinGetObjRefHandle(FrontFormWindow(), 32305), 0, 32326, true); });
    user.Type("Percent off", "50");
    user.Click("Save");
    // Half of 48.00, shown without the command being run again.
    user.Expect(kPrice, "24.00 USD");
    user.Click("Close");

    AddRule("Alone", {{"Amount off", "8"}, {"Exclusive: never together with another rule", "Yes"}});
    show();
    // Alone excludes Friends, so neither is taken and the base price stands.
    user.Expect(kPrice, "48.00 USD");
    EXPECT_TRUE(Shows(32317)) << "why neither is taken";
    user.Click("Close");
}

}  // namespace
