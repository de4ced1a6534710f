// A count from the keyboard alone: the cells open one after the other, as what was typed before allows.

#include "host/books/settingsstore/numberprefs.h"
#include "host/program/desktop/desktop.h"
#include "tests/inventory/inventorytest.h"
#include "tests/support/keys.h"

namespace {

struct StockTyping : InventoryTest {
    static void SetUpTestSuite() { ScriptThread::Step(&Desktop::Start); }
    static void TearDownTestSuite() { ScriptThread::Step(&Desktop::Stop); }
};

TEST_F(StockTyping, ALotIsFollowedByItsDate) {
    UseLots();
    UseExpirationDates();
    NumberPrefs().SetSerialNumberInvAdjust(true);
    NumberPrefs().SetExpirationDateInvAdjust(true);
    auto enter = [](std::initializer_list<const char*> texts) {
        for (const char* text : texts) {
            Type(text);
            Press(Qt::Key_Tab);
        }
    };
    // Date and account; number, customer and the button stay as they are.
    Open(TVIEW_ITEMADJ);
    enter({"3/2/2026", "Rent", "", "", "", "Paint", "4", "", "L7", "6/1/2030", "Lamp", "5"});
    Finish();
    EXPECT_EQ(Numbers(paint) + Held(lamp), "L7:4 5 for 62.50");
    EXPECT_EQ(GetExpirationDateOf(paint.GetRecNum(), "L7"), CreateDate(1, 6, 2030));

    Open(TVIEW_ITEMADJ);
    enter({"3/3/2026", "", "", "", "", "Paint", "3", ""});
    Press(Qt::Key_F4);  // the lots on hand, below their titles
    Press(Qt::Key_Down);
    Press(Qt::Key_Down);
    Press(Qt::Key_Return);
    Press(Qt::Key_Tab);
    Finish();
    EXPECT_EQ(Numbers(paint), "L7:3 ");
}

}  // namespace
