// A play script fills a line table by the words on the screen, as a person would.
#include <gtest/gtest.h>

#include "host/screen/screenengine/user.h"
#include "tests/tables/purchaseform.h"

// Fills two lines and the discount through User alone, then reads amounts and total back from the
// screen.
TEST(TableScript, FillsAPurchase) {
    PurchaseForm form;
    User user;
    user.Type("Memo", "Spring");
    user.Cell(1, "Item", "Lamp");
    user.Cell(1, "Qty", "12");
    user.Cell(1, "Price", "48.50");
    user.Cell(1, "Billable", "Yes");
    user.Cell(1, "Status", "Received");
    user.Cell(2, "Item", "Cable");
    user.Cell(2, "Qty", "3");
    user.Cell(2, "Price", "6.25");
    user.Type("Discount", "0.75");
    user.ExpectCell(1, "Amount", "582.00");
    user.ExpectCell(1, "Billable", "Yes");
    user.ExpectCell(1, "Status", "Received");
    // 582.00 and 3 times 6.25, or 18.75, make 600.75; the discount leaves 600.00.
    user.Expect("Total", "600.00");
    EXPECT_EQ(form.lines.size(), 2u);

    user.Cell(2, "Qty", "three");
    EXPECT_NE(user.Message(), "") << "no quantity is written so";
    user.Answer("OK");
    // The refused text stays in the cell after the answer, until the next entry replaces it.
    user.ExpectCell(2, "Qty", "three");
    user.Cell(2, "Qty", "4");
    user.ExpectCell(2, "Amount", "25.00");
}
