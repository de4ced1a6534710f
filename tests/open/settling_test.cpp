// What is open and what settles it: links, their exchange differences, and what is left of an order.
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/orderprogress.h"
#include "tests/open/debts.h"

namespace {

using Settling = DebtsTest;

// The view does not matter: on payables a negative line is a charge and a positive one a credit,
// be it a bill, a journal entry or a check.
TEST_F(Settling, AnyLineIsAChargeOrACreditByItsSign) {
    TransTag& bill = Post(TVIEW_BILL, payables, bob, "-100.00", 1);
    TransTag& journal = Post(TVIEW_GENJRNL, payables, bob, "30.00", 2);
    TransTag& check = Post(TVIEW_CHECK, payables, bob, "90.00", 9);
    EXPECT_EQ(Open(payables, OpenSide::kCharges), "-100.00");
    EXPECT_EQ(Open(payables, OpenSide::kCredits), "30.00 90.00");

    EXPECT_TRUE(Apply(journal, bill, "30.00"));
    EXPECT_TRUE(Apply(check, bill, "70.00"));
    // The bill is closed by 30.00 and 70.00, which leaves 20.00 of the check's 90.00.
    EXPECT_EQ(Open(payables), "20.00");
    // As of the 8th the check of the 9th does not count yet, so only the journal's 30.00 is off
    // the 100.00.
    EXPECT_EQ(OpenTargetBalanceOn(*bill.GetTarget(0), CreateDate(8, 3, 2026)), Money("-70.00"));

    EXPECT_TRUE(check.Delete(nullptr));
    // Deleting a credit takes its link along, and the bill is open again by what the check had
    // paid.
    EXPECT_EQ(Open(payables), "-70.00");
}

TEST_F(Settling, ALinkThatDoesNotFitIsRefusedWithItsSave) {
    TransTag& invoice = Post(TVIEW_INVOICE, receivables, ann, "100.00");
    TransTag& credit = Post(TVIEW_CREDMEMO, receivables, ann, "-120.00");
    // The credit of 120.00 could cover this; the charge has only 100.00 open, and one cent more is
    // refused.
    EXPECT_FALSE(Apply(credit, invoice, "100.01"));
    EXPECT_FALSE(Apply(credit, invoice, "-1.00"));
    EXPECT_FALSE(Apply(Post(TVIEW_INVOICE, receivables, ann, "5.00"), invoice, "5.00")) << "the same side";
    EXPECT_FALSE(Apply(Post(TVIEW_GENJRNL, receivables, bob, "-6.00"), invoice, "6.00")) << "another name";
    EXPECT_FALSE(Apply(Post(TVIEW_GENJRNL, payables, ann, "-7.00"), invoice, "7.00")) << "another account";

    TransTag& payment = Draft(TVIEW_APPPAY, receivables, ann, "-200.00");
    // The links are stored as part of the save. The callback drops the result of Apply, yet the
    // refusal still fails RecordWith, and the payment itself is not kept either.
    EXPECT_FALSE(payment.RecordWith(nullptr, [&] { Apply(payment, invoice, "200.00"); }));
    // The lines posted for the refused links stay on the books. The -7.00 is missing because it
    // went to payables.
    EXPECT_EQ(Open(receivables), "100.00 -120.00 5.00 -6.00");
    EXPECT_TRUE(payment.RecordWith(nullptr, [&] { Apply(payment, invoice, "100.00"); }));
    // The same draft can be saved after its refusal. Of its 200.00, 100.00 close the invoice and
    // 100.00 stay open.
    EXPECT_EQ(Open(receivables), "-120.00 5.00 -6.00 -100.00");
}

TEST_F(Settling, LinksGiveWayWhenTheirChargeChanges) {
    TransTag& first = Post(TVIEW_BILLCHECK, payables, bob, "60.00", 3);
    TransTag& second = Post(TVIEW_BILLCHECK, payables, bob, "40.00", 4);
    TransTag& bill = Post(TVIEW_BILL, payables, bob, "-100.00", 1);
    // The link of the later check is made first. So the test can tell the order of linking from
    // the order of dates.
    ASSERT_TRUE(Apply(second, bill, "40.00") && Apply(first, bill, "60.00"));

    SetAmount(bill, "-75.00");
    ASSERT_TRUE(bill.Record(nullptr));
    // The links came to 100.00 and only 75.00 fit. The 60.00 link, made last, shrinks to 35.00 and
    // frees 25.00 of its check; the 40.00 link is left whole.
    EXPECT_EQ(Open(payables), "25.00") << "the link that was made last";
    EXPECT_EQ(AppliedTotal(LineOf(second)), Money("40.00"));

    SetAmount(bill, "75.00");
    ASSERT_TRUE(bill.Record(nullptr));
    // With its sign turned, the bill is on the same side as both checks, so no link can stand and
    // all three are open in full.
    EXPECT_EQ(Open(payables), "75.00 60.00 40.00") << "it is a credit now";
}

// 100.00 are paid by 40.00 with 10.00 given up, and by another 50.00. Of 80.00, nothing is given up any more,
// nor when the other payment goes and comes back. Of 100.00, it is again.
TEST_F(Settling, ADiscountComesBackWithItsCharge) {
    TransTag& invoice = Post(TVIEW_INVOICE, receivables, ann, "100.00");
    TransTag& other = Post(TVIEW_APPPAY, receivables, ann, "-50.00", 2);
    TransTag& payment = Draft(TVIEW_APPPAY, receivables, ann, "-40.00", 2);
    TransTag* lines = &payment;
    // Makes room for places 2 and 3. The added lines, 10.00 and -10.00, cancel out, so the payment
    // stays in balance.
    SetTotTargets(&lines, 3);
    payment.GetTarget(2)->SetAccnt(savings);
    payment.GetTarget(2)->SetAllAmounts(Money("10.00"));
    payment.GetTarget(3)->SetAccnt(receivables);
    payment.GetTarget(3)->SetName(ann);
    payment.GetTarget(3)->SetAllAmounts(Money("-10.00"));
    ASSERT_TRUE(payment.Record(nullptr));
    ASSERT_TRUE(
        StoreAppliedAmounts({{LineOf(payment), LineOf(invoice), Money("40.00")},
                             {LineOf(payment, 3), LineOf(invoice), Money("10.00"), kLinkCustomerDiscount},
                             {LineOf(other), LineOf(invoice), Money("50.00")}}));
    SetAmount(invoice, "80.00");
    ASSERT_TRUE(invoice.Record(nullptr));
    // 40.00 of the payment and 40.00 of the other one cover the 80.00, so the other has 10.00
    // left. The discount line shows nothing open, since its amount went along with its link.
    EXPECT_EQ(Open(receivables), "-10.00");

    // An amount of zero removes the link.
    ASSERT_TRUE(Apply(other, invoice, "0.00"));
    // The invoice has 80.00 less 40.00 open. The discount does not step in for the payment that
    // went.
    EXPECT_EQ(Open(receivables), "40.00 -50.00");
    ASSERT_TRUE(Apply(other, invoice, "40.00"));
    EXPECT_EQ(Open(receivables), "-10.00");
    SetAmount(invoice, "100.00");
    ASSERT_TRUE(invoice.Record(nullptr));
    // 100.00 less 40.00, less the discount of 10.00 that is back, less 40.00 leave 10.00. The
    // other payment is not stretched to its full 50.00.
    EXPECT_EQ(Open(receivables), "10.00 -10.00") << "who applied 40.00 has chosen so";
}

// Dan's credit has nothing to do with a check of the same amount that was never void.
TEST_F(Settling, ARefundThatAnEarlierVersionFilledInAgainFindsItsPayment) {
    for (const bool wasVoid : {true, false}) {
        const CName customer = MakeName(wasVoid ? "Cleo" : "Dan", KxEnumerations::kNameCustomer);
        Post(TVIEW_APPPAY, receivables, customer, "-50.00", 1);
        TransTag& refund = Post(TVIEW_CHECK, receivables, customer, "50.00", 2);
        // Only Cleo's refund goes to zero and back to 50.00, which leaves the trace of a void
        // check that was filled in again. Dan's is posted once.
        for (const char* amount : {"0.00", "50.00"}) {
            if (!wasVoid) break;
            SetAmount(refund, amount);
            ASSERT_TRUE(refund.Record(nullptr));
        }
    }
    ASSERT_EQ(Open(receivables), "-50.00 -50.00 50.00 50.00");
    // Forgetting that this upgrade was done makes it run again when the company is next opened.
    Sql("DELETE FROM upgrade WHERE name LIKE 'refunds that were voided%'").Run();
    // The path is copied, because it is needed after the company is closed.
    const std::string path = CompanyFile::Current()->Path().c_str();
    ASSERT_TRUE(CloseCompany());
    ASSERT_EQ(OpenCompany(path.c_str()), CompanyOpenResult::kOpened);
    // Cleo's refund and payment are linked now and gone from the list. What is left is Dan's pair.
    EXPECT_EQ(Open(receivables), "-50.00 50.00");
}

// Adds receivables kept in euros. The currency is saved first, since the account is looked up, or
// made, by it.
struct TwoRates : DebtsTest {
    CAccnt euros;

    void SetUp() override {
        DebtsTest::SetUp();
        CCurrency euro;
        euro.SetName("Euro");
        euro.SetCode("EUR");
        ASSERT_TRUE(euro.Save());
        ASSERT_TRUE(euros.FindSpecial(KxEnumerations::kSpecialReceivables, kMakeMissing, 0, &euro));
    }
};

TEST_F(TwoRates, TheDifferenceIsWrittenRedoneAndRemovedWithTheLink) {
    TransTag& invoice = Post(TVIEW_INVOICE, euros, ann, "100.00", 1, 1.10f);
    TransTag& payment = Post(TVIEW_APPPAY, euros, ann, "-100.00", 5, 1.15f);
    ASSERT_TRUE(Apply(payment, invoice, "100.00"));
    // The invoice stands at 110.00 and the payment at 115.00. The 5.00 between them goes to the
    // exchange account as a gain, which brings receivables to zero.
    EXPECT_EQ(Balances(), "Checking 5.00, Exchange Gain or Loss -5.00");
    EXPECT_TRUE(IsZero(euros.GetListBalance()));

    payment.GetMaster()->SetExchangeRate(1.08f);
    // The amounts are set again after the rate, in the same order as in Draft.
    SetAmount(payment, "-100.00");
    ASSERT_TRUE(payment.Record(nullptr));
    // 108.00 against 110.00 is now a loss of 2.00. It takes the place of the earlier gain and does
    // not add to it.
    EXPECT_EQ(Balances(), "Checking -2.00, Exchange Gain or Loss 2.00");

    ASSERT_TRUE(Apply(payment, invoice, "50.00"));
    // On half the amount the difference is half as well: 50.00 at 0.02 is 1.00, and the other 1.00
    // stays in receivables.
    EXPECT_EQ(Balances(), "Checking -2.00, Accounts Receivable - EUR 1.00, Exchange Gain or Loss 1.00");
    // With 0 the balance is in home currency, at the invoice's own rate: 50.00 at 1.10.
    EXPECT_EQ(OpenTargetBalance(invoice.GetTarget(0), 0), Money("55.00"));

    ASSERT_TRUE(invoice.Delete(nullptr));
    // The link and its difference go with the invoice, and only the payment of 108.00 is left.
    EXPECT_EQ(Balances(), "Checking 108.00, Accounts Receivable - EUR -108.00");
}

TEST_F(TwoRates, TheLinkThatClosesASideTakesTheRest) {
    TransTag& invoice = Post(TVIEW_INVOICE, euros, ann, "0.99", 1, 1.5f);  // 1.49; a third is 0.50
    for (int day : {2, 3, 4})
        ASSERT_TRUE(Apply(Post(TVIEW_APPPAY, euros, ann, "-0.33", day, 1.5f), invoice, "0.33"));
    // Three payments of 0.50 make 1.50, one cent more than the invoice's 1.49. The last link takes
    // the 0.49 that is left, and so carries the cent as a difference.
    EXPECT_EQ(Balances(), "Checking 0.01, Exchange Gain or Loss -0.01");
    // The difference is dated like the payment whose link closed the invoice.
    EXPECT_EQ(GetAccountLines(euros).back().date, CreateDate(4, 3, 2026));
}

// Orders, receipts and bills that name each other's goods line. The number in Left is cut to whole
// units, so tests here use whole quantities.
struct Orders : DebtsTest {
    // Line 1 has the quantity, and names that of the other transaction.
    TransTag& Goods(TViewType view, const char* quantity, const TransTag* of = nullptr,
                    LinkTypeType type = kNoLink) {
        TransTag& trans = Draft(view, savings, bob, "-200.00");
        trans.GetTarget(1)->SetQuantity(String2Qnty(quantity));
        if (of) trans.GetTarget(1)->SetLinkedLine(LineOf(*of, 1));
        trans.GetTarget(1)->SetLinkType(type);
        EXPECT_TRUE(trans.Record(nullptr));
        return trans;
    }
    // "left to receive/left to bill"
    static std::string Left(const TransTag& order) {
        const OrderProgress line = ReadOrderProgress(LineOf(order, 1));
        return std::to_string(line.Left().GetDollars()) + "/" +
               std::to_string(line.LeftToBill().GetDollars());
    }
    static OrderState StateOf(const TransTag& order) {
        return ReadOrderState(order.GetMaster()->GetRecNum());
    }
};

TEST_F(Orders, WhatWasDeletedMeanwhileIsNotNamed) {
    TransTag& order = Goods(TVIEW_SALESORDER, "10");
    ASSERT_TRUE(order.Delete(nullptr));
    // The order is gone when the invoice is saved, so the line it names is cleared to 0 and the
    // save itself goes through.
    EXPECT_EQ(Goods(TVIEW_INVOICE, "6", &order, kLinkOrderInvoice).GetTarget(1)->GetLinkedLine(), 0u);
}

TEST_F(Orders, WhatIsLeftFollowsWhatWasReceived) {
    TransTag& order = Goods(TVIEW_PURCHORD, "10");
    Goods(TVIEW_BILL, "6", &order, kLinkOrderReceipt);
    Goods(TVIEW_BILL, "", &order, kLinkOrderReceipt);
    // Goods on a bill that is linked as a receipt count as received and as billed, so 6 of 10
    // leave 4 on both sides.
    EXPECT_EQ(Left(order), "4/4") << "an emptied quantity is none";

    TransTag& more = Goods(TVIEW_CHECK, "7", &order, kLinkOrderReceipt);
    // 6 and 7 are more than the 10 ordered. Too much counts as in full, too.
    EXPECT_EQ(StateOf(order), OrderState::kInFull);
    EXPECT_FALSE(HasOpenOrders(TVIEW_PURCHORD, bob.GetRecNum()));
    ASSERT_TRUE(more.Delete(nullptr));
    // Deleting the check gives its 7 back, and the order is open again with 4.
    EXPECT_TRUE(HasOpenOrders(TVIEW_PURCHORD, bob.GetRecNum()));

    order.GetTarget(1)->SetIsClosed(true);
    ASSERT_TRUE(order.Record(nullptr));
    // 4 are still missing, but a line closed by hand counts as done.
    EXPECT_EQ(StateOf(order), OrderState::kClosed);
    EXPECT_FALSE(HasOpenOrders(TVIEW_PURCHORD, bob.GetRecNum()));
    EXPECT_EQ(Left(Goods(TVIEW_PURCHORD, "")), "200/200") << "by its amount";
}

TEST_F(Orders, GoodsAreReceivedAndBilledApart) {
    TransTag& order = Goods(TVIEW_PURCHORD, "10");
    TransTag& receipt = Goods(TVIEW_ITEMRECEIPT, "6", &order, kLinkOrderReceipt);
    TransTag& early = Goods(TVIEW_BILL, "3", &order, kLinkOrderBill);
    // The receipt lowers only what is left to receive, 10 - 6, and the bill only what is left to
    // bill, 10 - 3.
    EXPECT_EQ(Left(order), "4/7");
    Goods(TVIEW_BILL, "5", &receipt, kLinkReceiptBill);
    Goods(TVIEW_ITEMRECEIPT, "3", &early, kLinkReceiptBill);
    // Goods that reach the order by way of its receipt or its bill count as well: 6 + 3 received
    // leave 1, and 3 + 5 billed leave 2.
    EXPECT_EQ(Left(order), "1/2");
    // Of the 6 received, 5 are billed. The bill for 3 that came before its goods is matched in
    // full.
    EXPECT_EQ(Left(receipt), "0/1");
    // The table holds quantities in units of 1/100000. The rows are the order and the receipt;
    // lines with nothing left have none.
    EXPECT_EQ(Rows("SELECT toReceive, toBill FROM open_part ORDER BY line"), "100000 200000 \n0 100000 \n");
}

}  // namespace
