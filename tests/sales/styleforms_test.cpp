// What every window that is printed through templates does, on the invoice window.

#include "host/commandshell/commandmap.h"
#include "tests/support/salestest.h"

TEST_F(SalesTest, AnInvoiceOpensFromTheMenu) {
    user.Open("Create Invoices");
    EXPECT_EQ(FrontFormWindow()->view, TVIEW_INVOICE);
    user.Expect("Customer:Job", "");
}
