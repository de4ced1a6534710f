// An invoice that others get in the way of while it is entered, and entries nobody would expect: money stays
// right, and nothing typed is lost.

#include <sys/resource.h>

#include <csignal>

#include "host/templatedesigns/formprinting.h"
#include "tests/support/sale.h"

namespace {

struct DisturbedTest : SalesTest {
    void Fill(const char* customer) {
        user.Type("Customer:Job", customer);
        user.Cell(1, "Item", "Fitting");
        user.Type("Memo", "two hours");
    }
};

TEST_F(DisturbedTest, ARecordDeletedByAnotherUserIsNamedAndCanBeReplaced) {
    CName guest;
    guest.SetName("Guest");
    guest.SetType(KxEnumerations::kNameCustomer);
    ASSERT_TRUE(guest.Save());
    OtherProgram other(PathOf("sample.brn"));
    const std::string recNum = std::to_string(guest.GetRecNum());
    OpenInvoice();
    Fill("Guest");

    ASSERT_EQ(other.Ask("lock 4 2 " + recNum), "granted");
    user.Click("Save & Close");
    user.ExpectMessage("Someone else is changing Guest at the moment");
    user.Answer("OK");
    other.Ask("unlock");
    ASSERT_EQ(other.Ask("sql DELETE FROM name WHERE id = " + recNum), "done");
    user.Click("Save & Close");
    user.ExpectMessage("Guest was deleted by someone else");
    user.Answer("OK");
    user.Expect("Memo", "two hours");
    user.Type("Customer:Job", "Cooper Interiors");
    user.Click("Save & Close");
    EXPECT_EQ(FrontFormWindow(), nullptr);
    EXPECT_EQ(BalanceOf("Accounts Receivable"), "55.00");
}

// Another program saves between the checks and the save.
TEST_F(DisturbedTest, NoTwoInvoicesGetTheSameNumberAndNoPieceIsSoldTwice) {
    PrefGetPrefHandle()->SetPreventNegativeQOH(true);
    OtherProgram other(PathOf("sample.brn"));
    for (const bool isSoldOut : {false, true}) {
        Sale<CInvoice> sale("Cooper Interiors");
        sale.Add("Pendant Lamp");
        const std::string number = sale->GetDocNum();
        ASSERT_EQ(sale->PreLockValidate(), kOk);
        ASSERT_EQ(sale->Lock(nullptr), kOk);
        ASSERT_EQ(sale->PostLockValidate(), kOk);
        other.Ask("sql UPDATE line SET document = '" + number + "' WHERE place = 0 AND document = '1104'");
        if (isSoldOut) other.Ask("sql UPDATE stock SET quantity = 0");
        EXPECT_EQ(sale->Save(true), isSoldOut ? kErrNegativeInventory : kOk);
        EXPECT_EQ(sale->GetDocNum() == number, isSoldOut);
        sale->Unlock();
    }
}

TEST_F(DisturbedTest, APageWithoutRoomOnTheDiskDoesNotCountAsWritten) {
    Sale<CInvoice> sale("Cooper Interiors");
    sale.Add("Fitting");
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit small = {1000, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    const bool isWritten = WriteFormPDF(*sale.trans, PathOf("form.pdf").c_str());
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_FALSE(isWritten);
    EXPECT_FALSE(std::filesystem::exists(PathOf("form.pdf")));
}

// 1.005 and 2.3456 are 1.01 and 2.35, and the tax of both 0.28.
TEST_F(DisturbedTest, AmountsAreWholeCents) {
    OpenInvoice();
    Fill("Cooper Interiors");
    user.Cell(1, "Item", "Bulb");
    user.Cell(1, "Amount", "1.005");
    user.Cell(2, "Item", "Delivery");
    user.Cell(2, "Amount", "2.3456");
    user.Expect("Total", "3.64");
}

}  // namespace
