// Serial numbers that are missing or unknown, in a company that has switched its warnings off.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/screen/screenengine/view.h"
#include "tests/support/salestest.h"

namespace {

// Sells a lamp that takes serial numbers, with the warnings about blank and unknown numbers off,
// and looks at what still stops a save. Sell opens a sales window and fills its first row but
// leaves the serial number empty, so each test decides what stands there before it saves.
// Preferences and item settings are changed before Sell opens the window.
struct UnwarnedNumbers : SalesTest {
    void SetUp() override {
        SalesTest::SetUp();
        NumberPrefs().SetSerialNumberBlankWarn(false);
        NumberPrefs().SetSerialNumberNotExistWarn(false);
    }
    void Sell(const char* window) {
        user.Open(window);
        user.Type("Customer:Job", "Cooper Interiors");
        user.Cell(1, "Item", "Pendant Lamp");
        user.Cell(1, "Site", "Shop");
    }
};

TEST_F(UnwarnedNumbers, AnUnknownOneHoldsNoSaveUp) {
    for (const char* window : {"invoice", "cashsale"}) {
        Sell(window);
        user.Cell(1, "Serial Number", "X-1");
        user.Click("Save & Close");
        // No form in front means that the window saved and closed; otherwise its message goes into
        // the failure text.
        EXPECT_FALSE(FrontFormWindow()) << window << ": " << user.Message();
    }
}

TEST_F(UnwarnedNumbers, ARequiredOneIsRequiredAllTheSame) {
    NumberPrefs().SetSerialLotNumbersMandatory(true);
    CItem pendant(GetItemListPtr()->FindByName("Pendant Lamp"));
    pendant.SetIsSerialLotNumberMandatory(true);
    ASSERT_TRUE(pendant.Save());
    Sell("invoice");
    user.Click("Save & Close");
    user.ExpectMessage("serial");
    user.Answer("OK");
    // The empty balance shows that the refused invoice posted nothing.
    EXPECT_EQ(BalanceOf("Accounts Receivable"), "");
}

}  // namespace
