#pragma once
// Tests of sales windows, in the sample company:
//
//   TEST_F(SalesTest, …) {
//       CInvoiceUI* form = OpenInvoice();
//       user.Type("Customer:Job", "Cooper Interiors");
//       user.Cell(1, "Item", "Desk Lamp");
//       …
//
// What a user does day by day stands in tests/sales/plays.

#include <map>

#include "host/ground/baseruntime/baltype.h"
#include "host/screen/screenengine/user.h"
#include "tests/company/testcompany.h"

class CInvoiceUI;

struct SalesTest : CompanyTest {
    User user;

    void SetUp() override;
    // What a test left open is cancelled, and what it left unsaved is dropped.
    void TearDown() override;

    static CInvoiceUI* OpenInvoice(uint32_t recNum = 0);
    // What the test has moved on the account: the sample company has had a year of business.
    std::string BalanceOf(const char* account);

  private:
    std::map<std::string, BalType> before;
};
