// Serial numbers and sites of goods that are bought and sent back.

#include "host/books/settingsstore/numberprefs.h"
#include "tests/payables/payablestest.h"

namespace {

struct BoughtNumbers : PayablesTest {
    void SetUp() override {
        PayablesTest::SetUp();
        UseSerialNumbers();
        UseExpirationDates();
        NumberPrefs().SetSerialNumberPurchases(true);
    }
    void Buy(const char* numbers) {
        Show(TVIEW_BILL);
        user.Type("Vendor", "Ashford Timber");
        user.Click("Items");
        user.Cell(1, "Item", "Drill");
        user.Cell(1, "Qty", "1");
        user.Cell(1, "Serial Number", numbers);
        // A number that is refused while it is typed leaves a message up, and then the bill stays
        // open for the test to answer.
        if (user.Message().empty()) user.Click("Save & Close");
    }
};

TEST_F(BoughtNumbers, OneThatIsInStockIsRefusedAgainAndAgainWhereDuplicatesAreNotAllowed) {
    NumberPrefs().SetSerialNumberNoDuplicates(true);
    Buy("D1");
    Buy("D1");
    // Pressing Save again must not get the bill through: the refusal comes back both times, and
    // the stock stays at 1.
    for (int attempt = 0; attempt < 2; ++attempt) {
        user.ExpectMessage("D1");
        user.Answer("OK");
        user.Click("Save & Close");
    }
    EXPECT_EQ(OnHand(drill), "1");
}

TEST_F(BoughtNumbers, ItIsOnlyWarnedOfWhereTheyAre) {
    Buy("D1");
    Buy("D1");
    user.ExpectMessage("D1");
    user.Answer("OK");
    // The warning may come at the cell or at saving. In the first case the bill is still open
    // after OK and has to be saved here; in the second it is gone.
    if (FrontFormWindow()) user.Click("Save & Close");
    EXPECT_EQ(OnHand(drill), "2");
}

TEST_F(BoughtNumbers, WhatTheCompanyDoesNotWantToHearOfHoldsNoSaveUp) {
    NumberPrefs().SetSerialNumberBlankWarn(false);
    Buy("");
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(OnHand(drill), "1");
}

}  // namespace
