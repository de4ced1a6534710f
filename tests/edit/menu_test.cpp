// The transaction menu, as a user finds it in the window of a transfer.

#include "host/apphost/application.h"
#include "host/commandshell/menus.h"
#include "tests/edit/testpayment.h"

namespace {

struct TransferMenu : PaymentTest {
    void SetUp() override {
        StartApplication();
        PaymentTest::SetUp();
    }
    void TearDown() override {
        ScriptThread::Step([] { EXPECT_TRUE(EndApplication()); });
    }
    // Stores a transfer and shows it.
    void Transfer(const char* amount) {
        user.Open("transfer");
        user.Type("Transfer Funds From", "Checking");
        user.Type("Transfer Funds To", "Savings");
        user.Type("Transfer Amount", amount);
        user.Click("Save");
    }
    std::string TextOf(int32_t item) {
        std::string text;
        ScriptThread::Step([&] {
            PrepareMenu(nullptr);
            for (HMENU menu : GetMenuBar()) {
                for (const MenuLine& line : menu->lines) {
                    if (line.item == item) text = std::string(line.isEnabled ? "" : "-") + line.text.c_str();
                }
            }
        });
        return text;
    }
};

TEST_F(TransferMenu, NamesAndOffersWhatFits) {
    const struct {
        int32_t item;
        const char *ofNew, *ofStored;
    } cases[] = {
        {133, "&New Transfer", "&New Transfer"},
        {135, "-&Delete Transfer", "&Delete Transfer"},
        {329, "-&Void Transfer", "&Void Transfer"},
        {121, "C&lear", "&Revert"},
        {127, "-P&aste Transaction", "-P&aste Transaction"},
    };
    user.Open("transfer");
    for (const auto& each : cases) EXPECT_EQ(TextOf(each.item), each.ofNew);
    Transfer("10.00");
    for (const auto& each : cases) EXPECT_EQ(TextOf(each.item), each.ofStored);
}

TEST_F(TransferMenu, VoidsWhatIsShown) {
    Transfer("10.00");
    user.Click("Void Transfer");
    EXPECT_EQ(user.Field("Memo").find("VOID:"), 0u) << user.Field("Memo");
    EXPECT_EQ(TextOf(329), "-&Void Transfer");
    user.Click("Save & Close");
    user.Answer("Yes");
    EXPECT_EQ(Balances(), "");
}

TEST_F(TransferMenu, DeletesAndMovesOn) {
    Transfer("10.00");
    user.Click("Delete Transfer");
    user.Answer("Yes");
    EXPECT_EQ(Balances(), "");
    EXPECT_EQ(user.Field("Transfer Amount"), "");
}

TEST_F(TransferMenu, CopiesAndPastes) {
    Transfer("10.00");
    user.Click("Copy Transfer");
    EXPECT_EQ(TextOf(127), "P&aste Transfer");
    user.Click("Paste Transfer");
    EXPECT_EQ(Balances(), "Checking -20.00, Savings 20.00");
    EXPECT_EQ(user.Field("Transfer Amount"), "10.00");
}

TEST_F(TransferMenu, MemorisesForTheNextTime) {
    Transfer("10.00");
    user.Click("Memorize Transfer…");
    user.Type("Name", "Reserve");
    user.Click("Save");
    user.Close();
    user.Open("memorized_list");
    user.Click("Use");
    EXPECT_EQ(user.Field("Transfer Amount"), "10.00");
    user.Type("Transfer Amount", "15.00");
    user.Click("Save & Close");
    EXPECT_EQ(Balances(), "Checking -25.00, Savings 25.00");
}

}  // namespace
