// Goods that leave with a sale, where the company has an account with the shipping programs.

#include "host/books/settingsstore/salesprefs.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/ground/base/scriptthread.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/view.h"
#include "host/services/mailclientlink/outbox.h"
#include "tests/support/salestest.h"

using namespace testing;

namespace {

struct ShippingTest : SalesTest {
    static void Run(const std::string& command) {
        ScriptThread::Step([&] { ExecuteCommand(command.c_str()); });
    }
    void ExpectOnce(const char* message) {
        user.ExpectMessage(message);
        user.Answer("OK");
        EXPECT_EQ(user.Message(), "");
    }
};

TEST_F(ShippingTest, TheInvoiceHandsItsGoodsOver) {
    constexpr int32_t kAboutShippingLabels = 2193;
    SetOneTimeMessageAsked(kAboutShippingLabels);
    OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    user.Cell(1, "Item", "Fitting");
    EXPECT_THROW(user.Click("Ship"), User::Error);
    user.Click("Print Packing Slip");
    EXPECT_EQ(user.Message(), "");

    EXPECT_TRUE(DBPreferences::SetCompanyDBPreference("ShippingOnboardedRealmId", "7").Succeeded());
    user.Click("Save");
    user.Click("Previous");
    user.Click("Next");
    user.Click("Ship");
    ExpectOnce("No shipping program is connected");
    user.Click("Shipping Manager");
    ExpectOnce("No shipping program is connected");
    user.Click("Print Packing Slip");
    ExpectOnce("Post Office");
    user.Click("Print Packing Slip");
    EXPECT_EQ(user.Message(), "");
}

TEST_F(ShippingTest, PackagesOfAnOrderAreEnteredInItsOwnWindow) {
    SalesPrefs().SetSalesOrderEnableFlag(true);
    user.Open("salesorder");
    user.Type("Customer:Job", "Cooper Interiors");
    user.Cell(1, "Item", "Fitting");
    user.Click("Save");
    const uint32_t order = FrontFormWindow()->recNum;
    user.Close();
    const std::string paste =
        "kxw:paste_to_form_shipping?txnType=Sales%20Order&ForSO=Y&Carrier=Swift&"
        "tracking1=A1&rate=12.50&RecNum=";
    OpenInvoice();
    Run(paste + std::to_string(order));
    EXPECT_THAT(user.Window(),
                AllOf(HasSubstr("Create Sales Orders"),
                      HasSubstr("Swift Package 1 Tracking #: A1\r\nShipping Charges: $12.50")));
}

TEST_F(ShippingTest, ACustomerWhomAnotherProgramHasJustChangedGetsNoAddress) {
    OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    const std::string script = PathOf("other.play");
    std::ofstream(script) << "open invoice\ntype \"Customer:Job\" \"Cooper Interiors\"\nclick 1740\n"
                          << "type Phone 555\nclick Save\nclick Revert\n";
    user.Type("706", "Warehouse");
    user.ExpectMessage("Warehouse");
    // Saved and answered in one step: the message loop can't read the change in between.
    ScriptThread::Step([&] {
        const std::string play =
            std::string(kBrennickProgram) + " play " + script + " " + PathOf("sample.brn");
        EXPECT_EQ(std::system(play.c_str()), 0);
        user.Answer("Yes");
    });
    EXPECT_EQ(user.Message(), "");
    user.Expect("622", "Cooper Interiors\n8 Mill Lane\nBay City, CA 94002");
}

TEST_F(ShippingTest, TheCustomerHearsOfItsPackage) {
    Run("kxw:send_shipping_mail?toaddress=ann@example.com&subject=On%20its%20way&content=Track%20it.");
    EXPECT_TRUE(std::filesystem::exists(OutBox::Folder() / "On its way.eml"));
    Run("kxw:send_shipping_mail?toaddress=ann&subject=To%20nobody");
    user.ExpectMessage("address");
    user.Answer("OK");
    EXPECT_FALSE(std::filesystem::exists(OutBox::Folder() / "To nobody.eml"));
}

}  // namespace
