// What a company needs before its first invoice, set up by its owner.
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/base/scriptthread.h"
#include "host/screen/commandshell/menus.h"
#include "tests/support/salestest.h"

namespace {

// Nothing is set up but what the windows ask for on the way.
TEST_F(SalesTest, ANewCompanyWritesItsFirstTaxedInvoice) {
    // The steps are walked in the order a new owner meets them: the company is made first, because
    // the preferences and the invoice below belong to it.
    ScriptThread::Step(
        [&] { ASSERT_EQ(CreateCompany(PathOf("new.brn").c_str()), CompanyOpenResult::kOpened); });
    user.Open("preferences");
    user.Type("Name", "Corner Shop");
    user.Click("Sales Tax");
    user.Click("Sales are taxed");
    user.Click("Save");
    // With taxed sales switched on but no tax chosen, Save brings a message instead of closing the
    // window, so the next entry still goes into the preferences.
    user.ExpectMessage("choose the sales tax");
    user.Answer("OK");
    user.Type("Most common tax", "State");
    user.Answer("Set Up");
    user.Type("Tax Rate (%)", "8");
    // The first Save stores the new tax item and the second the preferences that refer to it.
    user.Click("Save");
    user.Click("Save");
    EXPECT_STREQ(PrefGetPrefHandle()->GetCompanyName(), "Corner Shop");

    user.Open("invoice");
    user.Type("Customer:Job", "Mary Smith");
    user.Answer("Quick Add");
    user.Cell(1, "Item", "Honey");
    user.Answer("Set Up");
    user.Type("Sales Price", "6.50");
    user.Click("Save");
    user.Cell(1, "Quantity", "12");
    // Nobody picks a tax on the invoice: 8% of 78.00 comes from the most common tax set above, and
    // 78.00 + 6.24 = 84.24.
    user.Expect("Balance due", "84.24");  // 78.00 and 6.24 tax
    user.Click("Save & Close");
    EXPECT_EQ(user.Message(), "");
}

// PrepareMenu runs first so that isEnabled reflects the present state. The first line with the
// command decides. A command that is in no menu counts as a failure, so a misspelt name can't pass
// as one that is switched off.
bool IsOffered(const char* command) {
    PrepareMenu(nullptr);
    for (HMENU menu : GetMenuBar()) {
        for (const MenuLine& line : menu->lines) {
            if (line.command == command) return line.isEnabled;
        }
    }
    ADD_FAILURE() << "no menu has " << command;
    return false;
}

TEST_F(SalesTest, WithoutACompanyNothingIsOfferedThatNeedsOne) {
    EXPECT_TRUE(IsOffered("kxw:invoice"));
    ScriptThread::Step([] { EXPECT_TRUE(CloseCompany()); });
    EXPECT_FALSE(IsOffered("kxw:invoice"));
    EXPECT_TRUE(IsOffered("kxw:exit"));
}

}  // namespace
