// What a new user meets in every window.

#include <set>

#include "host/ground/base/scriptthread.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/accesskeys.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/screentext.h"
#include "host/screen/screenengine/view.h"
#include "src/sales/invoiceobjects.h"
#include "tests/support/salestest.h"

namespace {

struct FirstDay : SalesTest {
    // Gives the first table in sight of the front window, or null without one, so tests use it
    // with a transaction window in front.
    static TevraTableTag* FrontTable() {
        for (FormObjTag* object : ScreenText::ObjectsInSight(FrontFormWindow())) {
            if (object->type == ObjectType::kTable) return object->table;
        }
        return nullptr;
    }
    void WriteInvoice(const char* date) {
        user.Open("invoice");
        user.Type("Customer:Job", "Mary Smith");
        // The customer must not be in the list yet, because this answers the question that a new
        // name brings. The invoice is left open and saved.
        user.Answer("Quick Add");
        user.Type("Date", date);
        user.Cell(1, "Item", "Desk Lamp");
        user.Click("Save");
    }
};

TEST_F(FirstDay, NoLetterLeadsToTwoPlaces) {
    for (const char* window : {"invoice", "transfer", "genjrnl", "Chart of Accounts", "find"}) {
        user.Open(window);
        if (!user.Message().empty()) user.Answer("OK");
        // The letters are settled before the titles are read, since the check looks at the letters
        // that the user gets.
        ScriptThread::Step([] { SettleAccessKeys(FrontFormWindow()); });
        // Menus, buttons of the bar and fields are put together, because a letter may lead to just
        // one place among them all.
        std::vector<Util::TString> titles;
        for (HMENU menu : GetMenuBar()) titles.push_back(menu->title);
        for (const auto& button : FrontFormWindow()->bar->GetButtons()) titles.push_back(button.label);
        for (const FormObjTag* object : ScreenText::ObjectsInSight(FrontFormWindow()))
            titles.push_back(object->title);
        std::set<char> taken;
        for (const Util::TString& title : titles) {
            const char key = AccessKeyOf(title);
            // A title without a letter gives 0 and is passed over. For the others insert fails on
            // a letter that is already taken, so the later of two titles is the one reported.
            EXPECT_TRUE(!key || taken.insert(key).second) << window << ": " << title.c_str();
        }
        user.Close();
    }
}

TEST_F(FirstDay, ListsAreWorkedFromTheKeyboardAndKeepTheirRecordChosen) {
    user.Open("Items");
    user.Press('d');
    user.Press(kKeyEnter);
    EXPECT_EQ(user.Field("Name"), "Desk Lamp");
    user.Type("Name", "A Desk Lamp");
    user.Press(kKeyEscape);
    user.Answer("Yes");  // it is recorded
    // The renamed item is still the chosen one, though its new name no longer starts with the
    // letter that found it.
    user.Press(kKeyEnter);
    EXPECT_EQ(user.Field("Name"), "A Desk Lamp");
    user.Press(kKeyEscape);  // nothing was typed, nothing is asked

    user.Click("New");
    user.Type("Name", "Advice");
    user.Click("Save");
    // The item just saved is chosen in the list, so Edit opens it without a search.
    user.Click("Edit");
    EXPECT_EQ(user.Field("Name"), "Advice");
    EXPECT_TRUE(FrontFormWindow()->acceptsBarcodes);
    user.Type("Income Account", "Checking");
    user.ExpectMessage("can't be used here");
    user.Answer("OK");
    user.Type("Income Account", "Sales");
    // Another type of item has other fields, and the window must stop taking barcodes along with
    // them.
    user.Type("Type", "Sales Tax Item");
    EXPECT_FALSE(FrontFormWindow()->acceptsBarcodes) << "no field shows a barcode";
    user.Click("Cancel");
    // Cancel leaves without a question here.
    EXPECT_EQ(user.Message(), "");
}

TEST_F(FirstDay, AccountsGoByTheirNumbersWhereTheCompanyUsesThem) {
    user.Open("Preferences");
    user.Click("Account numbers");
    // Saved before the chart is opened, which then has a field for the number.
    user.Click("Save");
    user.Open("Chart of Accounts");
    user.Click("New");
    user.Type("Account Type", "Expense");
    user.Type("Name", "Coffee");
    user.Type("Number", "6100");
    user.Click("Save");
    user.Open("check");
    // The number alone finds the account, and the cell then shows number and name.
    user.Cell(1, "Account", "6100");
    user.ExpectCell(1, "Account", "6100 Coffee");
}

// On whatever page that box is.
TEST_F(FirstDay, APreferenceIsGreyWhileTheBoxThatItNeedsIsOff) {
    // Looks among the objects in sight, so the page with the box has to be in front. A label that
    // isn't found fails the test and counts as grey.
    const auto isEnabled = [](const char* label) {
        for (const FormObjTag* object : ScreenText::ObjectsInSight(FrontFormWindow())) {
            if (ScreenText::IsSame(ScreenText::LabelOf(object), label)) return object->IsEnabled();
        }
        ADD_FAILURE() << "no " << label;
        return false;
    };
    user.Open("Preferences");
    user.Type("Classes", "No");
    user.Click("Stock");
    user.Type("Serial numbers", "No");
    EXPECT_FALSE(isEnabled("Expiration dates"));
    // Lot numbers open the expiration dates as serial numbers would, though those are still off.
    user.Click("Lot numbers in place of serial numbers");
    EXPECT_TRUE(isEnabled("Expiration dates"));
    user.Click("Expiration dates");
    EXPECT_TRUE(isEnabled("Require expiration dates"));
    user.Click("Lot numbers in place of serial numbers");
    // The greying passes down a chain: without lot numbers the expiration dates are grey, and so
    // is the box that needs them.
    EXPECT_FALSE(isEnabled("Require expiration dates")) << "the box above it is grey itself";
    user.Click("Accounting");
    EXPECT_FALSE(isEnabled("Ask about lines without a class"));
    user.Click("Company");
    user.Click("Classes");
    user.Click("Accounting");
    // The box on the Company page governs this one on the Accounting page at once, before anything
    // is saved.
    EXPECT_TRUE(isEnabled("Ask about lines without a class"));
}

TEST_F(FirstDay, WithoutTermsAnInvoiceIsDueOnItsDate) {
    const auto hasTipAboutStamp = [] {
        constexpr int32_t kTip = 1096;
        RECT place;
        ScriptThread::Step([&] {
            // The form writes the place of the tip through the pointer in the last argument. A
            // place without width counts as no tip.
            SendEvent(FrontFormWindow()->manager, kFormTipPlace, kTip, reinterpret_cast<int64_t>(&place));
        });
        return place.right > place.left;
    };
    // Due on its own date, today, so it is not past due yet.
    WriteInvoice(DateToString(GetSystemDate()));
    EXPECT_FALSE(FormWinObjIsVisible(FrontFormWindow(), InvoiceObjects::kPastDueStamp));
    EXPECT_FALSE(hasTipAboutStamp());
    EXPECT_EQ(user.Field("Due date"), DateToString(GetSystemDate()).c_str());
    // Moving the date to yesterday moves the due date with it, and that makes the invoice past
    // due.
    user.Type("Date", DateToString(DateAdd(GetSystemDate(), -1)).c_str());
    user.Click("Save");
    // Saving the changed invoice may ask first.
    if (!user.Message().empty()) user.Answer("Yes");
    EXPECT_TRUE(FormWinObjIsVisible(FrontFormWindow(), InvoiceObjects::kPastDueStamp));
    EXPECT_TRUE(hasTipAboutStamp());
}

TEST_F(FirstDay, AnotherTransactionIsShownFromItsFirstLine) {
    WriteInvoice(DateToString(GetSystemDate()));
    // As if the user had scrolled down. The transaction shown next must not keep this position.
    FrontTable()->hList->top = 12;
    user.Click("Previous");
    EXPECT_EQ(FrontTable()->hList->top, 0);
}

TEST_F(FirstDay, LinesAreInsertedAndDeletedFromTheMenu) {
    WriteInvoice(DateToString(GetSystemDate()));
    user.Cell(1, "Quantity", "some");
    user.ExpectMessage("is not a quantity");
    // The text is refused, and the line needs a valid quantity before the menu commands are used.
    user.Answer("OK");
    user.Cell(1, "Quantity", "2");
    user.Click("Insert Line");
    EXPECT_EQ(user.CellText(2, "Item"), "Desk Lamp");
    user.Click("Delete Line");
    EXPECT_EQ(user.CellText(1, "Item"), "Desk Lamp");
}

}  // namespace
