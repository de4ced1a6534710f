// Companies that earlier versions of the program made keep opening, with the same balances.
#include <sqlite3.h>

#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/targtype.h"
#include "tests/postings/testbooks.h"
#include "tests/support/bookrules.h"

namespace {

struct EarlierVersion : BooksTest {
    // Leaves out the base class's SetUp on purpose: each test opens a company from its own packed
    // file instead.
    void SetUp() override {}

    void Open(const char* packed) const {
        const std::string text = PathOf("company.sql"), company = PathOf("company.brn");
        // The file is a packed SQL script. It is unpacked into the test's folder, so the source
        // tree stays untouched.
        const std::string unpack = "gzip -dc '" + SourcePath("tests/open/") + packed + "' > " + text;
        ASSERT_EQ(std::system(unpack.c_str()), 0);
        sqlite3* database = nullptr;
        sqlite3_open(company.c_str(), &database);
        // Running the script rebuilds the old company file, tables and rows alike. The handle is
        // closed before the program opens the same file.
        ASSERT_EQ(sqlite3_exec(database, Bytes(text).c_str(), nullptr, nullptr, nullptr), SQLITE_OK);
        sqlite3_close(database);
        ASSERT_EQ(OpenCompany(company.c_str()), CompanyOpenResult::kOpened);
    }

    static std::string OpenOn(const char* account) {
        BalType sum = BalType_ZERO_DOLLAR;
        for (const OpenLine& line :
             OpenLines(CAccnt(GetAccntListPtr()->FindByName(account)), 0, OpenSide::kBoth)) {
            const TargType stored(line.line, kFeatureLookOnly);
            // With 0 each remainder counts in home currency, so the sum can be held against the
            // account's balance.
            sum = sum + OpenTargetBalance(&stored, 0);
        }
        return Money2Str(sum).c_str();
    }
};

TEST_F(EarlierVersion, TheFirstOpensWithTheBalancesThatItShowedThen) {
    Open("first-version.sql.gz");
    // Debits are positive and credits negative, and the figures add up to 0.00. Accounts missing
    // from the text would show here as a difference.
    EXPECT_EQ(Balances(),
              "Checking 15,610.40, Checking Canada 2,910.80, Petty Cash 280.00, Savings 26,500.00, "
              "Accounts Receivable 4,218.42, Accounts Receivable - CAD 644.97, Finished Lamps 15,253.90, "
              "Parts 3,823.95, Undeposited Funds 2,600.09, Delivery Van 17,500.00, Cost 14,900.00, "
              "Depreciation -5,960.00, Rent Deposit 2,400.00, Accounts Payable -5,665.00, "
              "Sales Tax Payable -1,663.34, Van Loan -11,200.00, Opening Balances -72,996.60, "
              "Owner's Drawings 11,135.70, Lamps -23,880.26, Parts -3,909.41, Repairs -3,804.17, "
              "Shipping Charged -270.00, Cost of Goods Sold 11,570.55");
    // What is open on the lines of such an account must come to its balance above, here 4,218.42
    // both times.
    EXPECT_EQ(OpenOn("Accounts Receivable"), "4,218.42");
    EXPECT_EQ(OpenOn("Accounts Payable"), "-5,665.00");
    EXPECT_EQ(OpenOn("Undeposited Funds"), "2,600.09");
    Audit("opening");
}

// It had sold goods from no site, carried them before they were bought, and sold what it hadn't got.
TEST_F(EarlierVersion, OneWithSeveralSitesOpens) {
    Open("several-sites.sql.gz");
    Audit("opening");
    // Rows gives an empty text when nothing is found, so no stock may be left under site 0 after
    // opening.
    EXPECT_EQ(Rows("SELECT item FROM number_stock WHERE site = 0"), "");
}

}  // namespace
