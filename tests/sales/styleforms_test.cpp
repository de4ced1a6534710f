// What every window that is printed through templates does, on the invoice window.

#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/customstyle.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salesrep.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/commonkit/addresses.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storekernel/changelog.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/applydesign.h"
#include "host/documents/templatedesigns/formfields.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/ground/base/scriptthread.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/view.h"
#include "src/framework/transactionform.h"
#include "src/sales/invoice.h"
#include "src/styleforms/cstyleform.h"
#include "src/styleforms/stockcheck.h"
#include "tests/support/salestest.h"

namespace {

using testing::HasSubstr;

constexpr int16_t kName = 603, kClass = 607, kTemplate = 696;

struct StyleFormTest : SalesTest {
    void Fill() {
        user.Type("Customer:Job", "Cooper Interiors");
        user.Cell(1, "Item", "Bulb");
        user.Cell(1, "Quantity", "10");
    }
    uint32_t Store() {
        OpenInvoice();
        Fill();
        user.Click("Save");
        return FormWinGetRecNo(FrontFormWindow());
    }
    static CCustomStyle MakeNarrowTemplate() {
        CCustomStyle narrow;
        narrow.SetName("Narrow");
        narrow.SetStyleView(0);
        EXPECT_TRUE(narrow.Save());
        return narrow;
    }
    static CStyleUI& Form() {
        return *static_cast<CInvoiceUI*>(static_cast<CTransactionForm*>(FormWinGetRefCon(FrontFormWindow())));
    }
    static int32_t Lines() { return Form().GetTransaction()->GetItemTargetCount(); }
    static void EnterItem(int64_t row) {
        ScriptThread::Step([=] {
            Input::ClickCell(Form().GetTableHandle(Form().GetTableObjID()), row, Form().GetItemColumnObjID());
        });
    }
    static int16_t Focus() { return FormWinGetCurObj(FrontFormWindow()); }
};

TEST_F(StyleFormTest, OpensFromTheMenuAndWithWhatTheCommandBrings) {
    user.Open("Create Invoices");
    EXPECT_EQ(FrontFormWindow()->view, TVIEW_INVOICE);
    user.Expect("Customer:Job", "");
    user.Close();

    CArguments customer;
    CName cooper;
    cooper.StringToItem("Cooper Interiors");
    customer.PutEdListElem("Name", cooper);
    ScriptThread::Step([&] { ExecuteCommand(CCommandAndArgs("kxw:invoice", customer)); });
    user.Expect("Customer:Job", "Cooper Interiors");
    user.Cell(1, "Item", "Bulb");
    user.Expect("615", "Cooper Interiors\n8 Mill Lane\nBay City, CA 94002");
    user.Click("Save & Close");
    EXPECT_EQ(BalanceOf("Sales:Parts"), "-3.90");
}

// What other libraries ask a form about itself, and where they lead it.
TEST_F(StyleFormTest, NamesItsFieldsAndGoesToTheInvoiceThatItIsTold) {
    const uint32_t first = Store();
    user.Click("Save & New");
    const std::pair<int16_t, int16_t> fields[] = {
        {Form().GetNameLabelObjID(), 602},     {Form().GetAddressLabelID(), 613},
        {Form().GetAddressID(2), 617},         {Form().GetShipToLabelID(), 620},
        {Form().GetReceivedColumnObjID(), 12}, {Form().GetShipToID(4), 626}};
    for (const auto& [answer, id] : fields) EXPECT_EQ(answer, id);
    EXPECT_FALSE(Form().GetHasAttachments());

    int16_t button = 0;
    ScriptThread::Step([&] { Form().SetMasterRecId(int32_t(first), &button); });
    EXPECT_EQ(button, kButtonKeepSaved);
    user.Expect("Customer:Job", "Cooper Interiors");
    EXPECT_EQ(FormWinGetRecNo(FrontFormWindow()), first);
    button = 0;
    ScriptThread::Step([&] { Form().SetMasterRecId(int32_t(first), &button); });
    EXPECT_EQ(button, 0) << "it is there already";
}

TEST_F(StyleFormTest, MenuCommandsPrintAllOfAKind) {
    OpenInvoice();
    const std::pair<int32_t, const char*> kinds[] = {
        {217, "Invoices"}, {391, "Select Receipts"}, {431, "no purchase orders"}, {463, "Credit Memos"}};
    for (const auto& kind : kinds) {
        ScriptThread::Step([&] { SendEvent(Form().GetFormMgr(), kFormMenuCommand, kind.first); });
        EXPECT_THAT(user.Window() + user.Message(), HasSubstr(kind.second));
        user.Message().empty() ? user.Close() : user.Answer("OK");
    }
}

TEST_F(StyleFormTest, RevertingBringsTheTemplateBackToo) {
    CCustomStyle narrow = MakeNarrowTemplate();
    const uint32_t recNum = Store();
    OpenInvoice(recNum);
    const std::string before = user.Field(std::to_string(kTemplate));
    user.Type(std::to_string(kTemplate), "Narrow");
    user.Cell(1, "Quantity", "12");
    EXPECT_EQ(Form().GetCustomStyle(), narrow);
    user.Click("Revert");
    user.Expect(std::to_string(kTemplate), before);
    user.ExpectCell(1, "Quantity", "10");
    user.Close();
    EXPECT_EQ(user.Message(), "") << "nothing is left to be saved";
}

// Somebody else changes its template at that moment.
TEST_F(StyleFormTest, WhatIsHalfTypedStaysWhenTheFormIsLaidOutAnew) {
    CCustomStyle narrow = MakeNarrowTemplate();
    OpenInvoice();
    user.Type(std::to_string(kTemplate), "Narrow");
    Fill();
    TevraTableTag* lines = Form().GetTableHandle(Form().GetTableObjID());
    const int16_t description = Form().GetDescriptionColumnObjID();
    ScriptThread::Step([&] {
        Input::EnterCell(lines, 0, description);
        Input::TypeCell(lines, "For the h");
        narrow.SetName("Slim");
        EXPECT_TRUE(narrow.Save());
    });
    user.ExpectCell(1, "Description", "For the h");
    ScriptThread::Step([&] {
        Input::TypeCell(lines, "For the hall");
        TableHideColumn(lines, description, 1);
        EXPECT_FALSE(Input::TypeCell(lines, "x")) << "nobody sees what he types there";
        TableShowColumn(lines, description, 1);
        Input::MoveFocus(FrontFormWindow(), false);
    });
    user.ExpectCell(1, "Description", "For the hall");
}

TEST_F(StyleFormTest, ANewFormIsOfferedTheTemplateThatHasBecomeTheUsualOne) {
    CCustomStyle narrow = MakeNarrowTemplate();
    const std::string field = std::to_string(kTemplate);
    OpenInvoice();
    auto change = [&] {
        ELStyleSetDefaultForView(TVIEW_INVOICE, narrow, kStyleOrdinary);
        ApplyDesignToTemplatesCommand::DesignChanged(TVIEW_INVOICE);
    };
    auto comeBack = [&] {
        user.Open("Chart of Accounts");
        user.Close();
    };
    ScriptThread::Step(change);
    comeBack();
    user.ExpectMessage("New forms of the kind Invoice use the template Narrow now");
    user.Answer("No");
    user.Expect(field, "Invoice");
    comeBack();
    EXPECT_EQ(user.Message(), "") << "once is enough";
    ScriptThread::Step(change);
    comeBack();
    user.Answer("Yes");
    user.Expect(field, "Narrow");
    ScriptThread::Step(change);
    comeBack();
    EXPECT_EQ(user.Message(), "") << "it is used already";

    Fill();
    user.Type(field, "");
    user.Click("Save & Close");
    user.ExpectMessage("Choose a template first");
    user.Answer("OK");
    user.Type(field, "Narrow");
    user.Click("Save & Close");
    EXPECT_EQ(BalanceOf("Sales:Parts"), "-39.00");
}

TEST_F(StyleFormTest, ALineIsCopiedOverAnotherAndIntoABlankRow) {
    OpenInvoice();
    Fill();
    user.Cell(2, "Item", "Fitting");
    EnterItem(0);
    user.Click("Copy Line");
    for (int64_t row : {1, 2}) {
        EnterItem(row);
        user.Click("Paste Line");
    }
    EXPECT_EQ(Lines(), 3);
    for (int row : {2, 3}) {
        user.ExpectCell(row, "Item", "Bulb");
        user.ExpectCell(row, "Amount", "39.00");
    }
    user.Click("Save & Close");
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(BalanceOf("Sales:Parts"), "-117.00");
    EXPECT_EQ(BalanceOf("Accounts Receivable"), "126.65") << "with 8.25% of tax";
}

TEST_F(StyleFormTest, ShowsWhatAnotherUserChangesAndMovesOnWhenHeDeletesIt) {
    const uint32_t recNum = Store();
    OpenInvoice(recNum);
    OtherProgram other(PathOf("sample.brn"));
    EXPECT_EQ(other.Ask("memo " + std::to_string(recNum) + " call first"), "done");
    ScriptThread::Step([] { ReadForeignChanges(); });
    user.Expect("Memo", "call first");
    EXPECT_EQ(other.Ask("delete " + std::to_string(recNum)), "done");
    ScriptThread::Step([] { ReadForeignChanges(); });
    user.ExpectMessage("has deleted ");
    user.Answer("OK");
    EXPECT_TRUE(!FrontFormWindow() || FormWinGetRecNo(FrontFormWindow()) != recNum);
}

TEST_F(StyleFormTest, SaysWhenItsTransactionIsGoneBeforeItIsShown) {
    const uint32_t recNum = Store();
    user.Close();
    OtherProgram other(PathOf("sample.brn"));
    EXPECT_EQ(other.Ask("delete " + std::to_string(recNum)), "done");
    OpenInvoice(recNum);
    user.ExpectMessage("Someone else has deleted this invoice");
    user.Answer("OK");
    EXPECT_FALSE(FrontFormWindow());
}

TEST_F(StyleFormTest, BlankLinesInTheMiddleGoWithTheSave) {
    OpenInvoice();
    Fill();
    user.Cell(2, "Item", "Fitting");
    EnterItem(1);
    for (int blank = 0; blank < 2; ++blank) user.Click("Insert Line");
    EXPECT_EQ(Lines(), 4);
    user.Click("Save");
    EXPECT_EQ(Lines(), 2);
    EnterItem(0);
    user.Click("Delete Line");
    EXPECT_EQ(Lines(), 1);
    user.ExpectCell(1, "Item", "Fitting");
    user.Click("Save & Close");
    user.Answer("Yes");
    EXPECT_EQ(BalanceOf("Sales:Parts"), "");
    EXPECT_EQ(BalanceOf("Accounts Receivable"), "55.00");
}

TEST_F(StyleFormTest, ShowsTheRepThatTookTheOthersPlace) {
    const std::string rep = "632";
    OpenInvoice();
    Fill();
    const std::string before = user.Field(rep);
    auto find = [](const char* name) { return CSalesRep(GetSalesRepListPtr()->FindByName(name)); };
    CSalesRep old = find(before.c_str()), heir;
    heir.SetName("XY");
    ASSERT_TRUE(heir.Save());
    CNotifyDataEdListElementForUI merge;
    merge.kind = kEdListMerged;
    merge.listType = kSalesRepList;
    merge.element = &old;
    merge.replacement = &heir;
    ScriptThread::Step([&] { CNotify<CNotifyDataEdListElementForUI>::NotifyAll(&merge); });
    user.Expect(rep, "XY");
}

TEST_F(StyleFormTest, AFailedSaveKeepsEverythingTyped) {
    OpenInvoice();
    Fill();
    user.Type("Memo", "for the hall");
    ScriptThread::Step([] {
        Sql("CREATE TEMP TRIGGER refusal BEFORE INSERT ON line BEGIN SELECT RAISE(ABORT, 'no'); END").Run();
    });
    user.Click("Save & Close");
    EXPECT_THAT(user.Message(), HasSubstr("was not saved"));
    user.Answer("OK");
    user.Expect("Customer:Job", "Cooper Interiors");
    user.Expect("Memo", "for the hall");
    user.ExpectCell(1, "Quantity", "10");
    EXPECT_EQ(BalanceOf("Sales:Parts"), "");
    ScriptThread::Step([] { Sql("DROP TRIGGER refusal").Run(); });
    user.Click("Save & Close");
    EXPECT_EQ(FrontFormWindow(), nullptr);
    EXPECT_EQ(BalanceOf("Sales:Parts"), "-39.00");
}

// A refused removal, here because somebody else is working with the invoice, ends too.
TEST_F(StyleFormTest, LinesOfAnItemThatGoesOutOfUseAreRemoved) {
    const uint32_t recNum = Store();
    OpenInvoice(recNum);
    user.Cell(2, "Item", "Fitting");
    user.Cell(3, "Item", "Bulb");
    CItem bulb;
    bulb.StringToItem("Bulb");
    CNotifyDataEdListElementForUI data;
    data.kind = kEdListItemOutOfUse;
    data.listType = kItemList;
    data.element = &bulb;
    auto tell = [&] { CNotify<CNotifyDataEdListElementForUI>::NotifyAll(&data); };
    ScriptThread::Step(tell);
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(Lines(), 1);
    user.ExpectCell(1, "Item", "Fitting");
    user.Click("Revert");

    EXPECT_EQ(Lines(), 1);
    OtherProgram other(PathOf("sample.brn"));
    EXPECT_EQ(other.Ask("edit " + std::to_string(recNum)), "done");
    ScriptThread::Step(tell);
    EXPECT_THAT(user.Message(), HasSubstr("is working with invoice"));
    user.Answer("OK");
    EXPECT_EQ(user.Message(), "") << "a line that may not go is tried once";
    EXPECT_EQ(Lines(), 1);
}

TEST_F(StyleFormTest, TakesTheUsualTemplateWhenItsOwnIsDeletedAndClosesWithItsAccount) {
    CCustomStyle narrow = MakeNarrowTemplate();
    OpenInvoice();
    user.Type(std::to_string(kTemplate), "Narrow");
    ScriptThread::Step([&] { EXPECT_TRUE(narrow.Delete()); });
    user.Expect(std::to_string(kTemplate), "Invoice");

    CAccnt special;
    special.SetName("Receivables of the shop");
    special.SetType(KxEnumerations::kAccntReceivable);
    ASSERT_TRUE(special.Save());
    user.Type("Account", "Receivables of the shop");
    ScriptThread::Step([&] { EXPECT_TRUE(special.Delete()); });
    EXPECT_EQ(FrontFormWindow(), nullptr);
    EXPECT_EQ(user.Message(), "");
    OpenInvoice();
    user.Expect("Account", "Accounts Receivable");
}

TEST_F(StyleFormTest, FollowsThePreferencesWhileItIsOpen) {
    OpenInvoice();
    for (bool usesClasses : {true, false}) {
        ScriptThread::Step([=] { PrefGetPrefHandle()->SetUseClasses(usesClasses); });
        EXPECT_EQ(FormWinObjIsVisible(FrontFormWindow(), kClass), usesClasses);
        auto right = [](int16_t id) { return FormWinGetObjHandle(FrontFormWindow(), id)->rect.right; };
        EXPECT_EQ(right(kName) == right(kClass), !usesClasses) << "the name takes the place";
    }
}

TEST_F(StyleFormTest, AKeyLeadsToTheFieldsBelowTheTable) {
    OpenInvoice();
    Fill();
    user.Press(kKeyToFooter);
    const FormObjTag* focused = FocusedObject(FrontFormWindow());
    ASSERT_TRUE(focused);
    EXPECT_TRUE(focused->manager->table) << "it is a field of the table's footer";
}

// The third line lacks it.
TEST_F(StyleFormTest, AFieldThatTheCompanyRequiresIsLookedForInEveryLine) {
    CCustomField colour;
    colour.SetName("Colour");
    ASSERT_TRUE(colour.Save());
    OpenInvoice();
    Fill();
    user.Cell(2, "Item", "Fitting");
    user.Cell(3, "Item", "Bulb");
    ScriptThread::Step([&] {
        for (int32_t row : {0, 1}) Form().GetTransaction()->GetItemTarget(row)->SetCustFldDataAt(0, "white");
        colour.SetIsRequired(true);
        ASSERT_TRUE(colour.Save());
    });
    for (bool isShown : {false, true}) {
        ScriptThread::Step([&] {
            Form()
                .GetFormStyle()
                ->GetFieldManager()
                ->GetColumnFieldByID(STYLE_ITEMCUSTOM)
                ->SetScreenOn(isShown);
        });
        user.Cell(1, "Quantity", "10");
        user.Click("Save & Close");
        user.ExpectMessage("Your company wants Colour on every line");
        user.Answer("OK");
        TevraTableTag* table = Form().GetTableHandle(Form().GetTableObjID());
        EXPECT_EQ(TableGetLastActiveRow(table) == 2, isShown) << "the cursor goes where it can be entered";
    }
    EXPECT_EQ(BalanceOf("Sales:Parts"), "");
    ScriptThread::Step([&] { Form().GetTransaction()->GetItemTarget(2)->SetCustFldDataAt(0, "red"); });
    user.Click("Save & Close");
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(BalanceOf("Sales:Parts"), "-42.90");
}

TEST_F(StyleFormTest, FieldsThatTheCompanyDefinedForItsNamesStandOnTheirForms) {
    constexpr int16_t kFirstField = 682;
    OpenInvoice();
    user.Close();  // the window is kept for the next one
    CCustomField gate;
    gate.SetName("Gate");
    gate.SetSubject(CCustomField::kOfNames);
    ASSERT_TRUE(gate.Save());
    user.Open("Names");
    user.Press(kKeyDown);
    user.Click("Edit");
    user.Type("Gate", "7");
    user.Click("Save");
    user.Close();

    const uint32_t recNum = Store();
    OpenInvoice(recNum);
    user.Expect("Gate", "7");
    user.Type("Gate", "9, at the back");
    user.Click("Save & Close");
    user.Answer("Yes");
    OpenInvoice(recNum);
    user.Expect("Gate", "9, at the back");

    gate.SetIsRequired(true);
    ASSERT_TRUE(gate.Save());
    user.Type("Gate", "");
    user.Click("Save & Close");
    user.Answer("Yes");
    user.ExpectMessage("Your company wants Gate on every sale");
    user.Answer("OK");
    EXPECT_EQ(Focus(), kFirstField);
    user.Click("Revert");
    user.Expect("Gate", "9, at the back");
}

TEST_F(StyleFormTest, TheMouseAsksWhatIsOfferedForBilling) {
    OpenInvoice();
    EXPECT_THAT(TipOf(FormWinGetObjHandle(FrontFormWindow(), 798)).c_str(), HasSubstr("billable time"));
}

TEST_F(StyleFormTest, AQuantityTellsItselfInTheOtherUnitsOfItsItem) {
    auto make = [](const char* name, const CUnit* set, const char* baseUnits) {
        CUnit unit;
        unit.SetName(name);
        if (set) unit.SetParentRecNum(set->GetRecNum());
        if (set) unit.SetBaseUnits(String2Qnty(baseUnits));
        EXPECT_TRUE(unit.Save());
        return unit;
    };
    const CUnit packing = make("Packing", nullptr, "");
    make("piece", &packing, "1");
    make("box", &packing, "20");
    CItem bulb;
    bulb.StringToItem("Bulb");
    bulb.SetUnitSet(packing);
    ASSERT_TRUE(bulb.Save());
    OpenInvoice();
    Fill();
    FormObjTag* quantity = TableGetObjHandle(Form().GetTableHandle(Form().GetTableObjID()), 10);
    EXPECT_STREQ(TipOf(quantity), "");
    ScriptThread::Step([] {
        constexpr int32_t kSeveralUnits = 2;
        StockPrefs().SetUoMFeature(kSeveralUnits);
    });
    EXPECT_STREQ(TipOf(quantity), "0.5 box\n10 piece");
}

TEST_F(StyleFormTest, ARegisterTellsWhereNumberedGoodsAreSold) {
    OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    user.Cell(1, "Item", "Fitting");
    user.Cell(2, "Item", "Desk Lamp");
    for (int line : {1, 2}) {
        ScriptThread::Step(
            [&] { WarnAboutSerialOrlotNumbers(Form().GetTransaction()->GetTEditHandle(), line); });
    }
    user.ExpectMessage("You can't record serial numbers in this register. Use a sales form instead.");
    user.Answer("OK");
}

TEST_F(StyleFormTest, PackagesAndChargeOfAShippingProgramGetALineOfTheirOwn) {
    const struct {
        const char *arguments, *text;
    } cases[] = {
        {"Carrier=Swift&tracking1=A1&tracking2=B2&rate=1250",
         "Swift Package 1 Tracking #: A1\r\nSwift Package 2 Tracking #: B2\r\nShipping Charges: $12.50"},
        {"Carrier=Swift&tracking1=A1&rate=12.50&txnType=Invoice",
         "Swift Package 1 Tracking #: A1\r\nShipping Charges: $12.50"},
        {"Carrier=Swift&tracking1=A1&rate=12.50", "Swift Package 1 Tracking #: A1\r\n"},
    };
    const uint32_t recNum = Store();
    OpenInvoice(recNum);
    for (const auto& each : cases) {
        ScriptThread::Step([&] { Form().OnShippingInfoCopied(each.arguments); });
        EXPECT_EQ(Lines(), 1) << "nobody is editing the invoice";
        user.Type("Memo", "shipped");
        ScriptThread::Step([&] { Form().OnShippingInfoCopied(each.arguments); });
        ASSERT_EQ(Lines(), 3);
        EXPECT_STREQ(Form().GetTransaction()->GetItemTarget(2)->GetMemo(), each.text);
        user.Click("Revert");
    }
}

TEST_F(StyleFormTest, AnInvoiceGoesToOneOfTheCustomersAddresses) {
    const std::string shipTo = "706", lines = "622";
    const uint32_t recNum = Store();
    user.Close();
    OpenInvoice(recNum);
    user.Expect(shipTo, "Ship To 1");

    user.Type(shipTo, "Warehouse at the old harbour");
    user.ExpectMessage("at most 20 characters");
    user.Answer("OK");
    user.Type(shipTo, "Warehouse");
    user.ExpectMessage("There is no ship-to address Warehouse.");
    user.Answer("Yes");
    user.Type("Address", "Cooper Interiors\nGate 4, Harbour Road");
    user.Click("OK");
    EXPECT_EQ(user.Message(), "");
    user.Expect(shipTo, "Warehouse");
    user.Expect(lines, "Cooper Interiors\nGate 4, Harbour Road");
    user.Click("Save & Close");
    user.Answer("Yes");

    OpenInvoice(recNum);
    user.Expect(shipTo, "Warehouse");
    user.Choose(shipTo, "Ship To 1");
    user.Expect(lines, "Cooper Interiors\n8 Mill Lane\nBay City, CA 94002");
    user.Click("Revert");
    user.Type("615", "Cooper Interiors\nOffice");
    user.Type(lines, "Same as Bill To");
    user.Expect(lines, "Cooper Interiors\nOffice");
    user.Click("Revert");
    user.Expect(shipTo, "Warehouse");
    user.Expect(lines, "Cooper Interiors\nGate 4, Harbour Road");
    user.Close();
    EXPECT_EQ(user.Message(), "") << "looking at it changes nothing";
}

TEST_F(StyleFormTest, AnAddressCantBeAddedWhileAnotherUserHasTheCustomer) {
    OpenInvoice();
    Fill();
    OtherProgram other(PathOf("sample.brn"));
    const std::string customer = std::to_string(Form().GetShipToName()->GetRecNum());
    ASSERT_EQ(other.Ask("lock 4 2 " + customer).substr(0, 7), "granted");
    user.Type("706", "Warehouse");
    user.Answer("Yes");
    user.ExpectMessage("is working with these names");
    user.Answer("OK");
    user.Expect("622", "Cooper Interiors\n8 Mill Lane\nBay City, CA 94002");
}

TEST_F(StyleFormTest, WhatIsForASalesOrderNeverLandsInTheWindowInFront) {
    OpenInvoice(Store());
    user.Type("Memo", "being edited");
    constexpr int32_t kTaken = 1;
    for (const char* order : {"0", "4711"}) {
        CArguments shipped("txnType=Sales Order&ForSO=Y&Carrier=Swift&tracking1=A1&rate=5");
        shipped.PutString("RecNum", order);
        int32_t answer = 0;
        ScriptThread::Step(
            [&] { answer = ExecuteCommand(CCommandAndArgs("kxw:paste_to_form_shipping", shipped)); });
        EXPECT_EQ(answer, kTaken);
        EXPECT_EQ(Lines(), 1);
    }
    CArguments shipped("txnType=Invoice&Carrier=Swift&tracking1=A1&rate=5");
    ScriptThread::Step([&] { ExecuteCommand(CCommandAndArgs("kxw:paste_to_form_shipping", shipped)); });
    EXPECT_EQ(Lines(), 3) << "what is for an invoice does";
}

TEST(Addresses, TheLastLineIsTakenApart) {
    const struct {
        const char *line, *city, *state, *zip;
    } cases[] = {
        {"Bay City, CA 94002", "Bay City", "California", "94002"},
        {"San Jose ca 95112-1234", "San Jose", "California", "95112-1234"},
        {"Charleston, West Virginia", "Charleston", "West Virginia", ""},
        {"New York 10001", "New York", "", "10001"},
        {"New York, New York 10001", "New York", "New York", "10001"},
        {"Toronto K1A 0B1", "Toronto", "", "K1A 0B1"},
        {"", "", "", ""},
    };
    for (const auto& each : cases) {
        char city[kCitySize], zip[kZipSize], state[kStateNameSize];
        int32_t number = -1;
        ParseAddressCityStateZip(each.line, city, &number, zip);
        StateNameFromStateType(number, state);
        EXPECT_STREQ(city, each.city) << each.line;
        EXPECT_STREQ(state, each.state) << each.line;
        EXPECT_STREQ(zip, each.zip) << each.line;
    }
}

}  // namespace
