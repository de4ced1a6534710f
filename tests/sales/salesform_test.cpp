// What the customer brings into a window of sales: price level, currency, tax. And what a sale does besides:
// pending, classes, fixed assets.
#include <filesystem>
#include <fstream>

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/pricelevel.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/baseruntime/files.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/listwindows/itemprices.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/view.h"
#include "src/sales/invoice.h"
#include "tests/support/salestest.h"

using namespace KxEnumerations;

namespace {

// The tests work in real windows: they type, click and answer messages as a user would, then
// compare what is painted with the sale behind the form. Work on forms and cells that the helper
// "user" doesn't do itself goes through ScriptThread::Step. Lists, rates and preferences are
// mostly set up before a window opens; where a test changes them later, it is to see how the open
// sale takes it.
struct SalesForm : SalesTest {
    void SetUp() override {
        SalesTest::SetUp();
        constexpr int32_t kHints[] = {kTipAboutEstimates, 2163, 2195, 2196, 2246, 2339};
        // The stored marks go first, then these hints are marked as asked. Otherwise a hint could
        // come up in the middle of a test and take the place of the message it waits for.
        std::filesystem::remove(UserSettingsFolder() + "onetimemessages");
        for (int32_t hint : kHints) SetOneTimeMessageAsked(hint);
    }

    static TevraTableTag* Lines(CInvoiceUI* form) { return form->GetTableHandle(form->GetTableObjID()); }
    // The field below the lines as it is painted; empty when it is hidden.
    static std::string Below(CInvoiceUI* form, int16_t field) {
        // Painted totals stand in the footer of the line table, not in the form itself. A label
        // has only its title; another field gives its fixed text, a blank and its value, as in
        // "CAD 192.00".
        const FormObjTag* object = FormMgrGetObjHandle(Lines(form)->footer, field);
        if (!object || !object->IsShown()) return "";
        if (object->type == ObjectType::kLabel) return object->title.c_str();
        return std::string(object->staticText.c_str()) + " " + object->shown.c_str();
    }
    std::vector<std::string> Prices(CInvoiceUI* form, int row) {
        std::vector<std::string> prices;
        ScriptThread::Step([&] {
            // Rows count from 1 for the tests and from 0 in the table. The cell has to be entered
            // before its object is fetched, so that the list read is the one for this row.
            Input::EnterCell(Lines(form), row - 1, form->GetPriceColumnObjID());
            FormObjTag* cell = TableGetObjHandle(Lines(form), form->GetPriceColumnObjID());
            for (const Util::TString& entry : Input::EntryTexts(cell)) prices.push_back(entry.c_str());
        });
        return prices;
    }
    // An old press that stands in the books without anything about its sale.
    static CItem MakeAsset(const char* name) {
        CItem asset;
        asset.SetName(name);
        asset.SetType(kItemFixedAsset);
        asset.SetPostAccnt(CAccnt(GetAccntListPtr()->FindByName("Workshop Equipment:Cost")));
        // EXPECT and not ASSERT, because ASSERT returns without a value and can't stand in a
        // function that gives one back.
        EXPECT_TRUE(asset.Save());
        return asset;
    }
    // Built anew from the record number, to see what a window has saved meanwhile and not what the
    // object in the test still holds.
    static CItem Stored(const CItem& item) { return CItem(item.GetRecNum()); }
};

TEST_F(SalesForm, ACustomerPaysByHisPriceLevelUnlessAnotherOneIsChosen) {
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Lakeside Hotel:Lobby");  // trade, a tenth less
    user.Cell(1, "Item", "Desk Lamp");
    user.ExpectCell(1, "Rate", "43.20");
    EXPECT_EQ(FormWinGetObjHandle(FrontFormWindow(), 790)->title, "[Trade]");
    // The rush price is 48.00 and 15 % of it, 55.20. Entries are name, currency and price with
    // tabs between them.
    EXPECT_THAT(Prices(form, 1), testing::ElementsAre("Sales Price\tUSD\t48.00", "Rush Orders\tUSD\t55.20",
                                                      "Trade\tUSD\t43.20"));
    ScriptThread::Step([&] {
        // Entries count from 0, so 1 is "Rush Orders". Leaving the cell afterwards makes the
        // choice take effect.
        Input::Choose(TableGetObjHandle(Lines(form), form->GetPriceColumnObjID()), 1);
        Input::MoveFocus(FrontFormWindow(), false);
    });
    user.ExpectCell(1, "Rate", "55.20");
    user.ExpectCell(1, "Amount", "55.20");

    user.Type("Customer:Job", "Cooper Interiors");
    user.ExpectMessage("typed, chose or saved before stay");
    user.Answer("OK");
    // Cooper Interiors has no level of its own, as the empty title shows, but a rate that was
    // chosen stays when the customer changes.
    user.ExpectCell(1, "Rate", "55.20");
    EXPECT_EQ(FormWinGetObjHandle(FrontFormWindow(), 790)->title, "");
}

TEST_F(SalesForm, PricesOfALevelAreInItsCurrency) {
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    const int32_t canadian = GetCurrencyListPtr()->FindByName("CAD");
    KeepExchangeRate(canadian, GetSystemDate(), 0.75f);
    CPriceLevel partner;
    partner.SetName("Partner");
    partner.SetType(kPriceLevelPerItem);
    partner.SetCurrencyId(canadian);
    ASSERT_TRUE(partner.Save());
    ScriptThread::Step([&] { EditItemPrices(partner); });
    // Makes sure that row 3 is the lamp before a price is typed into it.
    user.ExpectCell(3, "Item", "Desk Lamp");
    user.Cell(3, "Price", "59.9");
    user.Click("Close");

    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Maple Design");
    user.Cell(1, "Item", "Desk Lamp");
    user.ExpectCell(1, "Rate", "64.00");  // 48 USD
    // Prices kept in USD are divided by 0.75: 55.20 gives 73.60 and 43.20 gives 57.60. The 59.90
    // of "Partner" is in CAD already and stays as typed.
    EXPECT_THAT(Prices(form, 1), testing::ElementsAre("Sales Price\tCAD\t64.00", "Rush Orders\tCAD\t73.60",
                                                      "Trade\tCAD\t57.60", "Partner\tCAD\t59.90"));
}

TEST_F(SalesForm, TotalsNameTheCurrencyBeforeThereIsALine) {
    constexpr int16_t kLines = 641, kTax = 6, kTotal = 15;
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    const int32_t canadian = GetCurrencyListPtr()->FindByName("CAD");
    KeepExchangeRate(canadian, GetSystemDate(), 0.75f);
    CName vendor;
    vendor.SetName("Maple Mills");
    vendor.SetType(kNameVendor);
    vendor.SetCurrency(CCurrency(canadian));
    ASSERT_TRUE(vendor.Save());
    // One form for a customer and one for a vendor, since the currency comes from a different kind
    // of name in each.
    constexpr const char* kForms[][3] = {{"Create Credit Memos", "Customer:Job", "Maple Design"},
                                         {"Create Purchase Orders", "Vendor", "Maple Mills"}};
    for (const auto& [form, field, name] : kForms) {
        user.Open(form);
        user.Type(field, name);
        FormMgrTag* totals = FormWinGetObjHandle(FrontFormWindow(), kLines)->table->footer;
        // No line has been entered, so the currency can come only from the name just typed. The
        // form and the field are added to the message, because the same check runs for four
        // totals.
        for (const int16_t total : {kTax, kTotal})
            EXPECT_EQ(FormMgrGetObjHandle(totals, total)->staticText, "CAD") << form << ": " << total;
    }
}

// It isn't offered for the line either.
TEST_F(SalesForm, ALevelThatIsHiddenOrInAnotherCurrencyLeavesThePriceOfTheItem) {
    CPriceLevel trade(GetPriceLevelListPtr()->FindByName("Trade")), abroad;
    trade.SetIsHidden(true);
    ASSERT_TRUE(trade.Save());
    OpenInvoice();
    user.Type("Customer:Job", "Lakeside Hotel:Lobby");
    user.Cell(1, "Item", "Desk Lamp");
    // The hotel's level would give 43.20; hidden, it leaves the item's own 48.00 and no title
    // either.
    user.ExpectCell(1, "Rate", "48.00");
    EXPECT_EQ(FormWinGetObjHandle(FrontFormWindow(), 790)->title, "");

    abroad.SetName("Abroad");
    abroad.SetType(kPriceLevelPerItem);
    abroad.SetCurrencyId(GetCurrencyListPtr()->FindByName("CAD"));
    ASSERT_TRUE(abroad.Save());
    // If the level counted, 175 would show in the line below. The sale is in USD and the level in
    // CAD, so the lamp keeps its own 129.50.
    ASSERT_TRUE(abroad.SetItemPrice(CItem(GetItemListPtr()->FindByName("Floor Lamp")), String2Qnty("175")));
    CName customer(GetNameListPtr()->FindByName("Lakeside Hotel:Lobby"));
    // The customer changes while his invoice is open, so the second line meets another level than
    // the first did.
    customer.SetPriceLevel(abroad);
    ASSERT_TRUE(customer.Save());
    user.Cell(2, "Item", "Floor Lamp");
    user.ExpectCell(2, "Rate", "129.50");
}

TEST_F(SalesForm, AForeignSaleShowsItsRateAndHomeAmounts) {
    KeepExchangeRate(GetCurrencyListPtr()->FindByName("CAD"), GetSystemDate(), 0.75f);
    CInvoiceUI* form = OpenInvoice();
    EXPECT_EQ(Below(form, 16), "");
    user.Type("Customer:Job", "Maple Design");
    user.Cell(1, "Item", "Desk Lamp");
    user.Cell(1, "Quantity", "3");
    // 48 / 0.75 is 64.00 in CAD, three of them 192.00, and times 0.75 that is 144.00 at home.
    EXPECT_EQ(Below(form, 15), "CAD 192.00");
    EXPECT_EQ(Below(form, 16), "USD 144.00");
    EXPECT_EQ(Below(form, 17), "Exchange Rate 1 CAD =");
    EXPECT_EQ(Below(form, 18), "USD 0.75");
    user.Type("Customer:Job", "Cooper Interiors");
    // With a customer in the home currency the second total has nothing to add and is hidden
    // again.
    EXPECT_EQ(Below(form, 16), "");
}

TEST_F(SalesForm, ATaxItemTellsItsRateAndWhenItHasNone) {
    CItem free;
    free.SetName("Out of State");
    free.SetType(kItemSalesTax);
    free.SetSalesPrice(String2Bal("0%"));
    free.SetPrefVendor(CName(GetNameListPtr()->FindByName("Bay City Tax Office")));
    ASSERT_TRUE(free.Save());
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    // The customer brings a tax with a rate, so the message that follows can only come from the
    // item typed next.
    EXPECT_EQ(Below(form, 5), "(8.25%)");
    user.Type("Tax", "Out of State");
    user.ExpectMessage("rate of 0 %");
    user.Answer("OK");
    EXPECT_EQ(Below(form, 5), "(0%)");
}

// Also of one tax in a group: 6 + 1.5 % become 10 + 1.5 %.
TEST_F(SalesForm, ANewTaxRateCountsOnTheSaleThatIsOpen) {
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Lakeside Hotel:Lobby");
    user.Cell(1, "Item", "Floor Lamp");
    // A rate typed by hand keeps the hotel's trade price of 116.55 out of the sum.
    user.Cell(1, "Rate", "200");
    EXPECT_EQ(Below(form, 5), "(7.5%)");
    ScriptThread::Step([] {
        CItem state(GetItemListPtr()->FindByName("State"));
        state.SetSalesPrice(String2Bal("10%"));
        // ASSERT leaves only this lambda when it fails; the checks after the step still run.
        ASSERT_TRUE(state.Save());
    });
    EXPECT_EQ(Below(form, 5), "(11.5%)");
    // 200.00 with 11.5 % is 223.00. Nobody touched the form in between, so the saved item itself
    // has to reach the open sale.
    EXPECT_EQ(Money2Str(form->Sale().GetAmount()), "223.00");
}

TEST_F(SalesForm, AmountsIncludeTaxWhereTheUserWantsIt) {
    const std::string settings = PathOf("remote.ini");
    std::ofstream(settings) << "[UTM]\nUTM_AllowAmountsIncludeTax=1\n";
    // Set before the window opens, so that the form finds the setting when it decides what to
    // show.
    setenv("BRENNICK_REMOTE", settings.c_str(), 1);
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");  // 8.25 %
    user.Cell(1, "Item", "Desk Lamp");
    EXPECT_EQ(Money2Str(form->Sale().GetAmount()), "51.96");
    user.Click("Amounts include tax");
    EXPECT_EQ(Money2Str(form->Sale().GetAmount()), "48.00");
    // The 48.00 now holds the tax: 48.00 / 1.0825 is 44.34, and the remaining 3.66 is tax.
    EXPECT_EQ(Below(form, 6), "USD 3.66");
    user.Click("Save & New");
    user.Expect("Amounts include tax", "Yes");  // as on the last one
}

TEST_F(SalesForm, APendingSaleIsMarkedAndPostsNothing) {
    OpenInvoice();
    user.Type("Customer:Job", "Ada Harper");
    user.Cell(1, "Item", "Delivery");
    const std::string before = BalanceOf("Accounts Receivable");
    // The object is fetched once and asked after each click, so it shows the stamp as it is at
    // that moment.
    const FormObjTag* stamp = FormWinGetObjHandle(FrontFormWindow(), 664);
    user.Click("Mark as Pending");
    EXPECT_TRUE(stamp->IsShown());
    user.Click("Mark as Final");
    EXPECT_FALSE(stamp->IsShown());
    // Marked again after the way back, because the sale must be pending when it is saved;
    // otherwise the balance would rise.
    user.Click("Mark as Pending");
    user.Click("Save & Close");
    EXPECT_EQ(BalanceOf("Accounts Receivable"), before);
}

TEST_F(SalesForm, ALineWithoutClassIsAskedFor) {
    PrefGetPrefHandle()->SetUseClasses(true);
    PrefGetPrefHandle()->SetPromptClasses(true);
    OpenInvoice();
    user.Type("Customer:Job", "Ada Harper");
    user.Cell(1, "Item", "Delivery");
    user.Click("Save & Close");
    user.ExpectMessage("class");
    user.Answer("Go Back");
    // Going back keeps the invoice open and in front instead of closing it with the line as it is.
    EXPECT_EQ(FrontFormWindow()->view, TVIEW_INVOICE);
    user.Type("Class", "Showroom");
    user.Cell(2, "Item", "Subtotal");  // needs none
    EXPECT_EQ(user.Message(), "");
}

TEST_F(SalesForm, TheItemOfALineOpensInItsWindow) {
    OpenInvoice();
    user.Type("Customer:Job", "Ada Harper");
    user.Cell(1, "Item", "Delivery");
    // The command takes its item from the cell where the user is, so the line has to be entered
    // just before.
    ScriptThread::Step([] { ExecuteCommandInCurrentContext("kxw:edit_item", {}); });
    user.Expect("Name", "Delivery");
    user.Click("Cancel");
}

// --- Fixed assets ---

TEST_F(SalesForm, AFixedAssetLearnsForHowMuchItWasSold) {
    const CItem press = MakeAsset("Old Press");
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Ada Harper");
    user.Cell(1, "Item", "Old Press");
    user.Cell(1, "Description", "Press of 1998, as seen");
    user.Cell(1, "Amount", "1200");
    user.ExpectMessage("price differs");
    user.Answer("Keep New Price");
    // Called by hand after the question about the price is answered, so that only the asset's own
    // message can come next.
    ScriptThread::Step([form] { form->HandleFixedAssetMessages(); });
    user.ExpectMessage("selling a fixed asset");
    user.Answer("Update");
    EXPECT_EQ(user.Message(), "");
    // The asset had no price, date or description of a sale. All three are read from the stored
    // item, since "press" still holds what it was made with.
    EXPECT_EQ(Money2Str(Stored(press).GetSalesPrice(), kMoneyRate), "1,200.00");
    EXPECT_EQ(Stored(press).GetSaleDate(), form->Sale().GetDate());
    EXPECT_STREQ(Stored(press).GetLongDesc(), "Press of 1998, as seen");
}

// 499.51 / 1.27 is 393.31 in whole cents, and that is 499.50 again.
TEST_F(SalesForm, ACentOfRoundingIsNoOtherPriceOfAnAsset) {
    KeepExchangeRate(GetCurrencyListPtr()->FindByName("CAD"), GetSystemDate(), 1.27f);
    CItem press = MakeAsset("Old Press");
    // Price, date and description already tell this sale, so the cent is the only difference that
    // could bring up a message.
    press.SetSalesPrice(String2Bal("499.51"));
    press.SetSaleDate(GetSystemDate());
    press.SetLongDesc("Press of 1998");
    ASSERT_TRUE(press.Save());
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Maple Design");
    user.Cell(1, "Item", "Old Press");
    user.ExpectCell(1, "Rate", "393.31");
    ScriptThread::Step([form] { form->HandleFixedAssetMessages(); });
    EXPECT_EQ(user.Message(), "");
}

// What somebody has entered himself is his to change: in the order of the records, a window for each.
TEST_F(SalesForm, AnAssetThatTellsAnotherSaleIsLeftToTheUser) {
    for (const char* name : {"Old Press", "Old Lathe"}) {
        CItem asset = MakeAsset(name);
        // A date of another sale is enough to make the asset one that isn't updated without the
        // user.
        asset.SetSaleDate(CreateDate(1, 2, 2020));
        ASSERT_TRUE(asset.Save());
    }
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Ada Harper");
    // The lathe is sold on the first line though its record was made second. So the message below,
    // which names the press first, follows the records and not the lines.
    user.Cell(1, "Item", "Old Lathe");
    user.Cell(2, "Item", "Old Press");
    ScriptThread::Step([form] { form->HandleFixedAssetMessages(); });
    user.Answer("Update");
    user.ExpectMessage("Old Press,\nOld Lathe");
    user.Answer("OK");
    // The second window comes only after the first is closed.
    user.Expect("Name", "Old Press");
    user.Click("Cancel");
    user.Expect("Name", "Old Lathe");
    user.Click("Cancel");
}

TEST_F(SalesForm, AFixedAssetIsSoldOnceAndForItsPrice) {
    CItem press = MakeAsset("Old Press");
    press.SetSalesPrice(String2Bal("500"));
    ASSERT_TRUE(press.Save());
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Ada Harper");
    for (int row : {1, 2}) user.Cell(row, "Item", "Old Press");
    // The message may be up already from entering the second row. The handler is called by hand
    // only if it isn't, so that the question doesn't come twice.
    if (user.Message().empty()) ScriptThread::Step([form] { form->HandleItemChangedMsgs(1); });
    user.ExpectMessage("already on another line");
    user.Answer("No");
    // With No the second line goes away again, and the first one stays.
    EXPECT_EQ(form->Sale().GetItemTargetCount(), 1);
    user.Cell(1, "Amount", "650");
    user.Answer("Use Sales Price");
    // 650 differs from the 500 of the item, and this answer puts the item's price back into the
    // line.
    user.ExpectCell(1, "Amount", "500.00");
}

}  // namespace
