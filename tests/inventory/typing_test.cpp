// A count from the keyboard alone: the cells open one after the other, as what was typed before allows.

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
    Prefs().SetSerialNumberInvAdjust(true);
    Prefs().SetExpirationDateInvAdjust(true);
    Open(TVIEW_ITEMADJ);
    // Date and account; number, customer and the button stay as they are.
    for (const char* text :
         {"3/2/2026", "Rent", "", "", "", "Paint", "4", "", "L7", "6/1/2030", "Lamp", "5"}) {
        Type(text);
        Press(Qt::Key_Tab);
    }
    Finish();
    EXPECT_EQ(Numbers(paint) + Held(lamp), "L7:4 5 for 62.50");
    EXPECT_EQ(GetExpirationDateOf(paint.GetRecNum(), "L7"), CreateDate(1, 6, 2030));
}

}  // namespace
