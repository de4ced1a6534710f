// Sales that are paid on the spot, and credit memos.

#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/services/carddesk/onlinepayment.h"
#include "src/sales/cardsale.h"
#include "tests/orders/orderstest.h"

namespace {

// Drives the cash sale and credit memo windows as a user would, then reads account balances and
// invoice dues to see what was posted. The sale tests enter or store a sale and vary how it is
// paid, while most credit tests start from two unpaid invoices of one customer and follow where a
// memo's credit goes. Failures are provoked too: a declined card, an empty template, a blocked
// insert and credit spent behind the window's back. In those cases the tests check that nothing
// was charged, posted or applied by halves.
constexpr int16_t kCashChosen = 14368, kCheckChosen = 14369, kCardChosen = 14370;

struct ReceiptsTest : OrdersTest {
    void TearDown() override {
        // These settings outlive the fixture, so a test that sets takesCards would otherwise
        // change the ones that run after it in the same process.
        GetMerchantServices() = {};
        OrdersTest::TearDown();
    }
    // Leaves an unsaved sale of two lamps at 48.00: 96.00 for the goods and 103.92 in total. No
    // customer is entered, which the refusal to email relies on.
    void Sell() {
        user.Open("cashsale");
        user.Cell(1, "Item", "Desk Lamp");
        user.Cell(1, "Quantity", "2");
    }
    // Types every card field again, so it can be repeated in the same window after a refusal.
    // Process Payment also stores the sale when the charge goes through, so no Save follows it.
    void GiveCard(const char* number) {
        user.Type("Card number", number);
        user.Type("Expiry month", "12");
        user.Type("Year", "2040");
        user.Click("Process Payment");
    }
};

TEST_F(ReceiptsTest, TheMoneyWaitsForItsDepositAndNobodyOwesAnything) {
    Sell();
    user.Click("CHECK");
    user.Click("CASH");
    EXPECT_TRUE(Shows(kCashChosen));
    EXPECT_FALSE(Shows(kCheckChosen));
    user.Click("Save & New");
    EXPECT_FALSE(Shows(kCashChosen));
    EXPECT_EQ(BalanceOf("Undeposited Funds"), "103.92");
    EXPECT_EQ(BalanceOf("Sales:Lamps"), "-96.00");

    // The sale above had no customer whose debt could change, so a second one is stored for a
    // known customer and his balance is compared before and after.
    const BalType owed = Sale<CCashSale>::Name(kCooper).GetTotalEndingBal();
    Store<CCashSale>(kCooper, {{"Fitting", 1}});
    EXPECT_EQ(Sale<CCashSale>::Name(kCooper).GetTotalEndingBal(), owed);
    EXPECT_EQ(BalanceOf("Accounts Receivable"), "");
}

TEST_F(ReceiptsTest, TheArrowsMoveAmongTheWaysToPayAndTabLeavesThem) {
    // The card button has one id while unchosen, 14364, and another once chosen, 14370. The range
    // from 14362 to 14373 takes in both, so the Tab check holds whichever way to pay is chosen.
    constexpr int16_t kCard = 14364, kFirstPayment = 14362, kLastPayment = 14373;
    const auto focused = [] { return FormWinGetCurObj(FrontFormWindow()); };
    Sell();
    user.Click("CHECK");
    ScriptThread::Step([] { Input::Focus(FormWinGetObjHandle(FrontFormWindow(), kCheckChosen)); });
    user.Press(kKeyRight);
    EXPECT_EQ(focused(), kCard);
    user.Press(kKeyLeft);
    EXPECT_EQ(focused(), kCheckChosen);
    user.Press(kKeyTab);
    EXPECT_TRUE(focused() < kFirstPayment || focused() > kLastPayment) << focused();

    // A long name is cut on its button and whole in the tip.
    ScriptThread::Step([] {
        Front().SetPaymentMethod(CPayMeth(GetPayMethListPtr()->FindByName("MasterCard")));
        // The window keeps a pointer to its CTransactionForm, so it must be cast back to exactly
        // that type first. Only from there can the compiler find the CStyleUI part of the object.
        static_cast<CStyleUI*>(static_cast<CTransactionForm*>(FormWinGetRefCon(FrontFormWindow())))
            ->UpdateDisplay(false);
    });
    FormObjTag* card = FormWinGetObjHandle(FrontFormWindow(), kCardChosen);
    EXPECT_STREQ(card->title, "MasterC...");
    EXPECT_STREQ(TipOf(card), "MasterCard");
}

TEST_F(ReceiptsTest, TheAccountCanBeChosenButNotAnyOne) {
    // With this off the money does not go to Undeposited Funds by itself, and the account typed
    // below decides where it lands.
    AccountPrefs().SetUseUndepositedFundsAsDefault(false);
    Sell();
    EXPECT_EQ(Front().SetAccount(CAccnt(GetAccntListPtr()->FindByName("Accounts Receivable"))),
              kErrNoAccountForMoney);
    user.Type("Deposit to", "Checking");
    user.Click("Save");
    EXPECT_EQ(BalanceOf("Checking"), "103.92");
    // The sale could be saved without a customer, but sending it needs one.
    user.Click("email_form_now");
    Refused("Choose the customer whom this sales receipt");
}

TEST_F(ReceiptsTest, ADeclinedCardSavesNothingAndLosesNothing) {
    GetMerchantServices().takesCards = true;
    Sell();
    user.Click("CREDIT/DEBIT");
    GiveCard("4000000000000002");
    Refused("declined");
    EXPECT_EQ(BalanceOf("Undeposited Funds"), "");
    GiveCard("4111111111111111");
    EXPECT_EQ(BalanceOf("Undeposited Funds"), "103.92");
    // After the charge the sale must go on matching what the card paid, so the quantity can no
    // longer be typed over.
    EXPECT_THROW(user.Cell(1, "Quantity", "3"), User::Error);
}

TEST_F(ReceiptsTest, NoCardIsChargedForAStoredSaleThatCannotBeSaved) {
    GetMerchantServices().takesCards = true;
    Open(TVIEW_CASHSALE, Store<CCashSale>(kCooper, {{"Fitting", 1}}));
    ScriptThread::Step([] {
        Front().CheckEditable(nullptr);
        // The empty style makes the sale impossible to save. That has to be found out before the
        // card is charged, which the unprocessed state at the end confirms.
        Front().GetMaster()->SetCustomStyle(CCustomStyle());
        auto* form = static_cast<CTransactionForm*>(FormWinGetRefCon(FrontFormWindow()));
        static_cast<CCardSaleUI*>(form)->GetOnlinePaymentUI()->SetIsOnlinePayment(1);
    });
    user.Click("CREDIT/DEBIT");
    Refused("template");
    EXPECT_EQ(COnlinePaymentParentFormUI::GetProcessReceivePmtStateS(&Front()), kNotProcessed);
}

struct CreditTest : OrdersTest {
    uint32_t older = 0, newer = 0;

    // At 55.00 a unit Guest owes 55.00 on the older invoice and 220.00 on the newer. The order of
    // the two Store calls matters, because credit goes to the oldest first.
    void SetUp() override {
        OrdersTest::SetUp();
        CName guest;
        guest.SetName("Guest");
        guest.SetType(KxEnumerations::kNameCustomer);
        ASSERT_TRUE(guest.Save());
        older = Store<CInvoice>("Guest", {{"Fitting", 1}});
        newer = Store<CInvoice>("Guest", {{"Fitting", 4}});
    }
    // Stops before saving, so that a test can still make the memo pending or block its save.
    void GiveCredit(const char* hours) {
        user.Open("creditmemo");
        user.Type("Customer:Job", "Guest");
        user.Cell(1, "Item", "Fitting");
        user.Cell(1, "Quantity", hours);
    }
    std::string Due() const { return Sale<CInvoice>(older).Due() + " " + Sale<CInvoice>(newer).Due(); }
};

TEST_F(CreditTest, CreditPaysTheOldestFirstAndDeletingItReopensThem) {
    GiveCredit("2");
    user.Expect("Remaining credit", "110.00");
    user.Click("Save");
    user.Click("Apply to an invoice");
    user.Click("OK");
    user.ExpectCell(2, "Amt. Applied", "55.00");
    // The older invoice already takes 55.00 of the 110.00, so 60.00 here would make 115.00 and is
    // refused. With 20.00 the rest is 110.00 - 55.00 - 20.00 = 35.00.
    user.Cell(2, "Amt. Applied", "60");
    Refused("credit");
    user.Cell(2, "Amt. Applied", "20");
    user.Expect("Remaining Credit", "35.00");
    user.Click("Done");
    user.Expect("Remaining credit", "35.00");
    EXPECT_EQ(Due(), "0.00 200.00");

    user.Click("Apply to Invoice");
    user.ExpectCell(1, "Paid", "No");
    // The 35.00 left over joins the 20.00 already on the newer invoice, which goes from 220.00
    // down to 165.00.
    user.Click("Auto Apply Credit");
    user.Click("Done");
    EXPECT_EQ(Due(), "0.00 165.00");
    user.Click("Apply to Invoice");
    Refused("no credit left");
    user.Click("Delete Credit Memo");
    user.Answer("Yes");
    EXPECT_EQ(Due(), "55.00 220.00");
}

TEST_F(CreditTest, CancellingAppliesNothingAndAFailedSaveOffersNothing) {
    GiveCredit("2");
    ScriptThread::Step([] {
        // The trigger makes SQLite abort the insert of the memo's own record. It must be dropped
        // before the second Save, which then works from the same window with nothing typed again.
        Sql("CREATE TEMP TRIGGER full BEFORE INSERT ON master BEGIN SELECT raise(ABORT, 'full'); END").Run();
    });
    user.Click("Save");
    Refused("was not saved");
    EXPECT_EQ(Front().GetRecNum(), 0U);
    ScriptThread::Step([] { Sql("DROP TRIGGER full").Run(); });
    user.Click("Save");
    user.Click("Apply to an invoice");
    user.Click("OK");
    user.Click("Cancel");
    EXPECT_EQ(Due(), "55.00 220.00");
}

TEST_F(CreditTest, CreditThatWasUsedMeanwhileIsRefusedWhole) {
    const uint32_t recNum = Store<CCreditMemo>("Guest", {{"Fitting", 2}});
    Sale<CCreditMemo> memo(recNum);
    memo->InitLists();
    // Plans 55.00 for each invoice but stores nothing yet. The whole 110.00 is then applied to the
    // newer invoice directly, so the plan no longer has any credit behind it.
    memo->GetInvoiceList().AutoApply();
    memo->GetInvoiceList().BeginChange();
    const uint32_t charge = TargType(newer, kFeatureLookOnly).GetRecNum();
    ASSERT_TRUE(StoreAppliedAmounts(
        {{memo->GetSourceTargRecNum(), charge, Qnty2Bal(String2Qnty("110")), kLinkCreditMemo}}));
    // The refusal covers the whole plan: the older invoice stays at 55.00, and the newer shows
    // just the direct 110.00 taken from 220.00.
    EXPECT_EQ(memo->RelinkAppliedCredits(), kErrLinkRefused);
    memo->GetInvoiceList().EndChange();
    memo->ReleaseLists();
    EXPECT_EQ(Due(), "55.00 110.00");
}

TEST_F(CreditTest, APendingOneGivesNoCreditAndAFinalOneIsRefunded) {
    constexpr int16_t kRefundedStamp = 707;
    GiveCredit("1");
    ScriptThread::Step([] { Front().SetPending(true); });
    for (const char* use : {"Give Refund", "Apply to Invoice", "Use Credit to"}) {
        user.Click(use);
        Refused("is pending");
    }
    ScriptThread::Step([] { Front().SetPending(false); });
    user.Click("Save");
    user.Click("Give a refund");
    user.Click("OK");
    user.Click("OK");
    EXPECT_TRUE(Shows(kRefundedStamp));
    EXPECT_EQ(BalanceOf("Checking"), "-55.00");
    user.Click("Give Refund");
    user.ExpectMessage("All of this credit has been used");
    user.Answer("Cancel");
}

TEST_F(CreditTest, GoodsComeBackAtTheirAverageCost) {
    // Read before the invoice is stored. Two lamps go out and one comes back, so the stock account
    // ends one unit's cost down.
    const BalType cost = StockOn(Item("Desk Lamp").GetRecNum(), GetSystemDate()).cost;
    OpenInvoice(Store<CInvoice>(kCooper, {{"Desk Lamp", 2}}));
    user.Click("Credit Memo for This Invoice");
    user.Cell(1, "Quantity", "1");
    user.Expect("Total", "51.96");
    user.Click("Save");
    user.Click("OK");
    EXPECT_EQ(BalanceOf("Inventory:Finished Lamps"), Text(-Qnty2Bal(cost)));
}

}  // namespace
