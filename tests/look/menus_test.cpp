// The window of every entry of the menu bar, new and on a stored transaction, as it opens and as small as it
// can be made, with every tab: in a new company, in the sample, and with everything switched on. Dialogs that
// lie deeper are measured where the examples take their pictures.

#include "host/screen/commandshell/menus.h"

#include <cstring>
#include <set>

#include "host/books/commonkit/usercontact.h"
#include "host/program/desktop/formpainter.h"
#include "host/program/desktop/hostmenus.h"
#include "host/program/desktop/look.h"
#include "host/program/desktop/misfits.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/accesskeys.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/screentext.h"
#include "tests/look/looktest.h"
#include "tests/support/keys.h"
#include "tests/support/onlinesettings.h"

namespace {

struct MenusTest : LookTest {
    static void Measure(FormWinTag* window) {
        ScriptThread::Step([=] {
            EXPECT_THAT(MisfitsOf(*window), testing::IsEmpty()) << window->title.c_str();
            EXPECT_TRUE(PictureInParts(*window, WindowSize(*window)) == PictureInParts(*window, {300, 90}))
                << window->title.c_str() << ": a part that is painted alone lacks something";
        });
    }

    // As the screen is brought up to date: a part at a time, each without what lies elsewhere.
    static QImage PictureInParts(const FormWinTag& window, const QSize& part) {
        QImage picture(WindowSize(window), QImage::Format_RGB32);
        for (int top = 0; top < picture.height(); top += part.height()) {
            for (int left = 0; left < picture.width(); left += part.width()) {
                QPainter painter(&picture);
                painter.setClipRect(QRect({left, top}, part));
                PaintWindow(painter, window, picture.size(), {.focused = window.manager->current}, {-1, -1});
            }
        }
        return picture;
    }

    static void MeasureEveryTab(FormWinTag* window) {
        Measure(window);
        ScriptThread::Step([=] { Input::Resize(window, 0, 0); });
        Measure(window);
        for (FormObjTag* object : ScreenText::ObjectsInSight(window)) {
            if (object->manager != window->manager) continue;
            for (const auto& [tab, title] : ScreenText::TabsOf(object)) {
                ScriptThread::Step([object, tab = tab] { Input::ClickTab(object, tab); });
                DismissMessages();
                Measure(window);
            }
        }
    }

    static void ShowLastTransaction(FormWinTag* window) {
        if (!window->commands || !window->commands->Exists("kxw:prev")) return;
        ScriptThread::Step([=] { Input::RunCommand(window, "kxw:prev"); });
        DismissMessages();
    }

    // The window in front names entries of its own, and each is there to be read and has its letter alone.
    static void ExpectWholeMenus() {
        ScriptThread::Step([] {
            PrepareMenu(nullptr);
            for (HMENU menu : GetMenuBar()) {
                std::set<char> taken;
                for (const MenuLine& line : menu->lines) {
                    if (std::strstr(line.text, ": ")) continue;  // in a menu of its own
                    EXPECT_TRUE(line.IsSeparator() || !line.text.IsEmpty()) << menu->title.c_str() << line.item;
                    const char key = AccessKeyOf(line.text);
                    EXPECT_TRUE(!key || taken.insert(key).second) << line.text.c_str();
                }
            }
        });
    }

    // An entry that has nothing to work on says so, and opens none.
    static int MeasureAllWindows() {
        int measured = 0;
        for (const MenuLine& line : Openers()) {
            SCOPED_TRACE(line.text.c_str());
            ScriptThread::Step([item = line.item] { Input::RunMenuItem(item); });
            for (DismissMessages(); FormWinTag* window = FrontFormWindow(); DismissMessages()) {
                Measure(window);
                ExpectWholeMenus();
                ShowLastTransaction(window);
                ExpectWholeMenus();
                MeasureEveryTab(window);
                ScriptThread::Step([window] { FormWinAbort(window); });
                ++measured;
            }
        }
        return measured;
    }

    void SwitchEverythingOn() {
        const std::vector<std::pair<const char*, std::vector<const char*>>> pages{
            {"Company", {"Classes", "Several currencies"}},
            {"Sales", {"Price rules", "Sales orders", "Orders hold stock", "Lines name a vendor"}},
            {"Purchases",
             {"Compare vendors' prices on orders", "Purchase orders show barcodes",
              "Receive and bill separately"}},
            {"Payroll", {"Use payroll"}},
            {"Stock",
             {"Inventory", "Several inventory sites", "Serial numbers", "Expiration dates",
              "Bins within sites", "Units of measure", "Landed cost"}}};
        user.Open("preferences");
        for (const auto& [page, checks] : pages) {
            user.Click(page);
            for (const char* check : checks) user.Type(check, "Yes");
        }
        user.Click("Save");
        while (!user.Message().empty()) user.Answer("Yes");
        ASSERT_FALSE(FrontFormWindow());
    }
};

constexpr int kLeastWindows = 30;

TEST_F(MenusTest, EveryWindowFitsInANewCompany) {
    ASSERT_EQ(ScriptThread::StepFor([this] { return CreateCompany(PathOf("new.brn").c_str()); },
                                    CompanyOpenResult::kStaysOpen),
              CompanyOpenResult::kOpened);
    EXPECT_GE(MeasureAllWindows(), kLeastWindows);
}

TEST_F(MenusTest, EveryWindowFitsInTheSample) {
    OpenWholeSample();
    EXPECT_GE(MeasureAllWindows(), kLeastWindows);
}

TEST_F(MenusTest, EveryWindowFitsWithEverythingOn) {
    OnlineSettings online("[UTM]\nUTM_AllowTaxOnPurchases=1\n[MAS]\nLocalProcessor=1");
    OpenWholeSample();
    SwitchEverythingOn();
    EXPECT_GE(MeasureAllWindows(), kLeastWindows);  // an order has sixteen columns then
}

// What the form has taken for its fields is nothing that its user has chosen.
TEST_F(MenusTest, ANewItemIsNotAsHighAsTheLastOne) {
    OpenWholeSample();
    user.Open("Items");
    std::vector<int32_t> heights;
    for (const char* type : {"Service", "Inventory Assembly", "Service", "Inventory Assembly", "Service"}) {
        user.Click("New");
        user.Choose("Type", type);
        heights.push_back(FrontFormWindow()->manager->height);
        user.Click("Cancel");
    }
    EXPECT_GT(heights[1], heights[0]);
    EXPECT_EQ(heights[2], heights[0]);
    EXPECT_EQ(heights[3], heights[1]);
    EXPECT_EQ(heights[4], heights[0]);
}

// Titles of the layouts are written smaller, names aren't.
TEST_F(MenusTest, ANameInCapitalsIsPaintedAsItIs) {
    constexpr int16_t kItemOfMarkup = 201;
    OpenWholeSample();
    user.Open("Items");
    user.Click("Desk Lamp");
    user.Click("Edit");
    user.Type("Name", "AB-77");
    user.Click("Save");
    user.Click("AB-77");
    user.Click("Edit");
    user.Click("Edit Markup");
    ScriptThread::Step([] {
        const FormObjTag& name = *FormWinGetObjHandle(FrontFormWindow(), kItemOfMarkup);
        EXPECT_EQ(LabelWidth(name), Look::TextWidth(Look::kFaceStrong, "AB-77"));
        EXPECT_NE(LabelWidth(name), Look::TextWidth(Look::kFaceStrong, "Ab-77"));
    });
    user.Click("Cancel");
    user.Click("Cancel");
}

// Scripts speak to the engine. These keys go through the desktop's editors, into a column whose number is 0.
TEST_F(MenusTest, TheFirstColumnTakesWhatIsTyped) {
    OpenWholeSample();
    user.Open("genjrnl");
    DismissMessages();
    ScriptThread::Step([] {  // off screen, no window becomes active again after a dialog
        for (QWidget* widget : QApplication::topLevelWidgets()) {
            if (widget->inherits("QMainWindow")) widget->activateWindow();
        }
    });
    FormWinTag* window = FrontFormWindow();
    const std::vector<FormObjTag*> objects = ScreenText::ObjectsInSight(window);
    const auto lines = std::ranges::find_if(objects, [](FormObjTag* each) { return each->table; });
    ASSERT_NE(lines, objects.end());
    ScriptThread::Step([&] { Input::EnterCell((*lines)->table, 0, 0); });
    Type("uncategorized e");
    Press(Qt::Key_Tab);
    user.ExpectCell(1, "Account", "Uncategorized Expenses");
    ScriptThread::Step([window] { FormWinAbort(window); });
}

TEST_F(MenusTest, TheFormsToPrintHaveAMenuOfTheirOwn) {
    ScriptThread::Step([] {
        QMenu file;
        for (int opened = 0; opened < 2; ++opened) HostMenus::Fill(&file, GetMenuBar().front());
        const QList<QMenu*> inner = file.findChildren<QMenu*>();
        ASSERT_EQ(inner.size(), 1);
        EXPECT_EQ(inner[0]->title(), "Print &Forms");
        inner[0]->actions().front()->trigger();
    });
    EXPECT_THAT(user.Window(), testing::HasSubstr("Checks to Print"));
}

TEST_F(MenusTest, APrintRunShowsItsProgress) {
    for (int invoice = 0; invoice < 2; ++invoice) {
        OpenInvoice();
        user.Type("Customer:Job", "Cooper Interiors");
        user.Cell(1, "Item", "Fitting");
        user.Type("To be printed", "Yes");
        user.Click("Save & Close");
    }
    user.Open("Print Forms: Invoices");
    static std::vector<int32_t> shown;
    const auto before = std::exchange(GetUserContact().progress, [](const char*, int32_t percent, bool) {
        shown.push_back(percent);
        return true;
    });
    user.Click("OK");
    GetUserContact().progress = before;
    EXPECT_THAT(shown, testing::ElementsAre(0, 50, 100, -1, 0, 50, 100, -1));  // reading, then printing
}

TEST_F(MenusTest, NoMenuUnderlinesALetterTwice) {
    SwitchEverythingOn();
    ExpectWholeMenus();
    ScriptThread::Step([] {
        std::set<char> ofBar;
        for (HMENU menu : GetMenuBar())
            EXPECT_TRUE(ofBar.insert(AccessKeyOf(menu->title)).second) << menu->title.c_str();
    });
}

}  // namespace
