// Invoices and credit memos without their windows: what the customer brings, what is due and what pays it.

#include "host/books/catalogmodel/salesrep.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/sendforms.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/creditmemo.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "tests/support/sale.h"

namespace {

// Sales are made here without a window: the dot reaches the wrapper, which adds lines and gives
// amounts as text, and the arrow reaches the document itself. The tests follow one path, from a
// customer through lines and a save to what the books then say about credits, numbers, limits and
// sending. A stored sale is asked through CheckEditable before it is changed again.
struct ReceivablesTest : SalesTest {
    using Invoice = Sale<CInvoice>;
    using CreditMemo = Sale<CCreditMemo>;

    // Counts the calls of BalanceChanged. It belongs to the fixture, which outlives the invoice
    // that holds the callback.
    int32_t told = 0;
    void BalanceChanged() { ++told; }

    // Of the first credit of the invoice's customer.
    static HRESULT Apply(Invoice& invoice, const char* amount) {
        // Loads the credits offered to this invoice, links the first one by its record number and
        // saves the link within the invoice's own transaction. The result is that of the save, so
        // a refused amount shows up there. The first credit is read without looking at the count,
        // so the customer needs an open one.
        ARCreditsList credits;
        EXPECT_EQ(invoice->LoadCredits(credits), kOk);
        credits.GetAppliedCreditsList().UpdateLink(invoice->GetSourceTargRecNum(),
                                                   credits.GetCredit(0)->lineRecNum, String2Bal(amount));
        return CInvoice::SaveCreditToInvoiceLink(invoice.trans, credits);
    }
    static std::string OpenCredit(const char* customer) {
        // A new invoice that is not saved serves only to ask for the credits. So the answer comes
        // from the books and not from a sale the test is still editing. No credit at all gives an
        // empty text.
        Invoice invoice(customer);
        ARCreditsList credits;
        invoice->LoadCredits(credits);
        return credits.GetCount() ? Money2Str(credits.GetCredit(0)->openAmount).c_str() : "";
    }
};

TEST_F(ReceivablesTest, TheCustomerBringsWhatWasAgreed) {
    Invoice hotel("Lakeside Hotel:Lobby");
    EXPECT_STREQ(hotel->GetTerms().GetName(), "2% 10 Net 30");
    // The 30 days of the terms count from the date of the invoice; the 10 days for the discount
    // don't move the due date.
    EXPECT_EQ(hotel->GetDueDate(), DateAdd(hotel->GetDate(), 30));
    EXPECT_STREQ(hotel->GetSalesRep().GetName(), "RB");
    EXPECT_STREQ(hotel->GetAddressLine(1), "1 Shore Drive");
    EXPECT_STREQ(hotel->GetTxnSalesTaxItem().GetName(), "State and County");
    hotel.Add("Floor Lamp", 2);  // at 129.50 less 10 %, with 6 % and 1.5 % tax: 233.10 + 13.99 + 3.50
    EXPECT_EQ(hotel.Due(), "250.59");

    // The class is set on the invoice before the line is added, and the new line has to take it
    // over.
    hotel->SetClass(CClass(GetClassListPtr()->FindByName("Showroom")));
    EXPECT_STREQ(hotel.Add("Fitting")->GetClass().GetName(), "Showroom");

    Invoice abroad("Maple Design");
    EXPECT_STREQ(abroad->GetCurrencyHelper()->GetCurrency().GetCode(), "CAD");
    EXPECT_TRUE(abroad->GetAccount().GetCurrency() == abroad->GetCurrencyHelper()->GetCurrency());
    abroad.Add("Desk Lamp");  // 48 / 0.7318, free of tax
    EXPECT_EQ(abroad.Due(), "65.59");
    // Back at the same rate 65.59 * 0.7318 is 47.9988, which rounds to the 48.00 of the item.
    EXPECT_STREQ(Money2Str(abroad->GetHomeBalanceDue()).c_str(), "48.00");
}

TEST_F(ReceivablesTest, ACreditPaysInvoicesUpToWhatIsOpen) {
    Invoice invoice("Ada Harper");
    invoice.Add("Desk Lamp", 2);
    EXPECT_EQ(invoice.Due(), "103.92");
    // Stored before anything is applied, because the link names the invoice by its record number.
    ASSERT_EQ(invoice->SaveKeepEditing(true), kOk);
    // In the body of a test "this" is of a class derived from the fixture. The cast gives the
    // functor an object of the class that the member function belongs to.
    invoice->AdviseBalanceDue(
        CBFunctor0(static_cast<ReceivablesTest*>(this), &ReceivablesTest::BalanceChanged));

    ASSERT_TRUE(invoice->HasAvailableCredits(false));  // 51.96 for a lamp that came back
    // One cent more than the credit has open is refused as a whole, and the invoice still owes
    // everything.
    EXPECT_EQ(Apply(invoice, "51.97"), kErrLinkRefused);
    EXPECT_EQ(invoice.Due(), "103.92");
    EXPECT_EQ(Apply(invoice, "51.96"), kOk);
    EXPECT_EQ(invoice.Applied() + " " + invoice.Due(), "51.96 51.96");
    EXPECT_GT(told, 0);
    // The credit is used up to the cent, so nothing is left to offer, though half of the invoice
    // is still due.
    EXPECT_FALSE(invoice->HasAvailableCredits(false));
    EXPECT_FALSE(invoice->IsPaid());
    ASSERT_EQ(invoice->CheckEditable(nullptr), kOk);
    // A sale tied to a credit can't become pending, and the next check finds the same from the
    // credit memo's end of the link.
    EXPECT_EQ(invoice->SetPending(true), kErrPending);
    ARCreditsList credits;
    ASSERT_EQ(invoice->LoadCredits(credits), kOk);
    EXPECT_EQ(CreditMemo(credits.GetCredit(0)->txnId)->SetPending(true), kErrPending);

    // For less than was applied, the rest of the credit is free again.
    invoice->DeleteTargetsAt(0, 1);
    invoice.Add("Lampshade");  // 22.00 and 1.82 tax
    ASSERT_EQ(invoice->SaveKeepEditing(true), kOk);
    EXPECT_EQ(invoice.Applied() + " " + invoice.Due(), "23.82 0.00");
    EXPECT_TRUE(invoice->IsPaid());
    EXPECT_TRUE(invoice->HasAvailableCredits(false));

    // Another customer owes it now.
    ASSERT_EQ(invoice->CheckEditable(nullptr), kOk);
    invoice->SetName(CName(GetNameListPtr()->FindByName("Kern Lighting")));
    // The credit stays with the customer who brought it. Saving under another name therefore drops
    // the link: the new customer owes the full 23.82 and the old one has all of 51.96 back.
    ASSERT_EQ(invoice->SaveKeepEditing(true), kOk);
    EXPECT_EQ(invoice.Applied() + " " + invoice.Due(), "0.00 23.82");
    EXPECT_EQ(OpenCredit("Ada Harper"), "51.96");

    Invoice next("Ada Harper");
    next.Add("Fitting");
    ASSERT_EQ(next->SaveKeepEditing(true), kOk);
    // A part is enough: 51.96 less 20 leaves 31.96, and deleting the invoice gives the 20 back.
    EXPECT_EQ(Apply(next, "20"), kOk);
    EXPECT_EQ(OpenCredit("Ada Harper"), "31.96");
    ASSERT_EQ(next->Delete(nullptr), kOk);
    EXPECT_EQ(OpenCredit("Ada Harper"), "51.96");
}

TEST_F(ReceivablesTest, AfterALowNumberTheNextIsTheEndOfTheUsedOnes) {
    // Counting on from 1000 skips the numbers in use up to 1105. In the second pair the digits
    // rise from 0099 to 0100 with their width, and the letters around them stay.
    for (const auto& [typed, next] : {std::pair("1000", "1105"), {"A-0099x", "A-0100x"}}) {
        Invoice low("Cooper Interiors");
        low->SetDocNum(typed);
        low.Add("Fitting");
        ASSERT_EQ(low->SaveKeepEditing(true), kOk);
        EXPECT_STREQ(Invoice("Cooper Interiors")->GetDocNum(), next);
    }
}

TEST_F(ReceivablesTest, EveryKindOfSaleHasItsOwnNumbers) {
    Invoice invoice("Cooper Interiors");
    CreditMemo memo("Cooper Interiors");
    // Copied, since the invoice opened later is compared with the number as it was before any
    // save.
    const std::string next = invoice->GetDocNum();
    EXPECT_EQ(next, "1105");  // after 104 invoices
    EXPECT_STREQ(memo->GetDocNum(), "3");
    invoice.Add("Fitting");
    Invoice abroad("Maple Design");  // on another receivables account
    EXPECT_STREQ(abroad->GetDocNum(), next.c_str());
    ASSERT_EQ(invoice->SaveKeepEditing(true), kOk);
    abroad.Add("Fitting");
    ASSERT_EQ(abroad->SaveKeepEditing(true), kOk);
    // Both invoices were offered 1105 while neither was stored. The first save took it, so the
    // second moves on by itself to 1106.
    EXPECT_STREQ(abroad->GetDocNum(), "1106");

    Invoice typed("Cooper Interiors");
    typed->SetDocNum("1106");
    typed.Add("Fitting");
    // A number that was typed is not moved on like an offered one; if it is in use, the save
    // fails.
    EXPECT_EQ(typed->SaveKeepEditing(true), kErrNumberUsed);
}

TEST_F(ReceivablesTest, WhatIsFilledFromAnEarlierInvoiceHasItsPricesAtTheRateOfTheDay) {
    {
        Invoice earlier("Maple Design");
        earlier.Add("Desk Lamp");
        // 48 / 0.6 is 80.00, far enough from the 65.59 at today's rate to tell the two apart
        // below.
        earlier->GetCurrencyHelper()->SetExchangeRate(0.6f);
        ASSERT_EQ(earlier->SaveKeepEditing(true), kOk);
        EXPECT_EQ(earlier.Due(), "80.00");
    }
    Invoice invoice("Maple Design");
    EXPECT_EQ(invoice->AutoFill(0, nullptr), kFilledFromEarlier);
    EXPECT_EQ(invoice->GetCurrencyHelper()->GetExchangeRate(), 0.7318f);
    // The price comes over as 80.00 in the customer's currency. Only the rate is that of the day;
    // the price isn't worked out from it again.
    EXPECT_EQ(invoice.Due(), "80.00");
}

TEST_F(ReceivablesTest, AsksBeforeACustomerOwesMoreThanHeMay) {
    Invoice invoice("Lakeside Hotel:Lobby");
    invoice.Add("Fitting", 1000);
    // The answer must stand ready before the save, which asks in the middle of its work. With No
    // it ends in kErrTold.
    invoice.confirm->answer = kConfirmNo;
    EXPECT_EQ(invoice->SaveKeepEditing(true), kErrTold);
    EXPECT_THAT(invoice.confirm->asked, testing::HasSubstr("credit limit of 25,000.00"));
    invoice.confirm->answer = kConfirmYes;
    EXPECT_EQ(invoice->SaveKeepEditing(true), kOk);
    // Asked once: what is owed already is no reason to ask again.
    invoice.confirm->asked = "";
    ASSERT_EQ(invoice->CheckEditable(nullptr), kOk);
    invoice->SetMemo("Whole house");
    EXPECT_EQ(invoice->SaveKeepEditing(true), kOk);
    EXPECT_EQ(invoice.confirm->asked, "");
}

TEST_F(ReceivablesTest, AStoredInvoiceKnowsHowItWentOut) {
    Invoice invoice("Cooper Interiors");
    invoice.Add("Fitting");
    // Before the first save there is no stored invoice to note it for; the note is refused and
    // leaves no trace in what follows.
    EXPECT_FALSE(invoice->GetSendForms()->NoteSent(kSentByMail));
    ASSERT_EQ(invoice->SaveKeepEditing(true), kOk);
    EXPECT_EQ(invoice->GetSendForms()->GetLastSentMessageType(), kNeverSent);
    EXPECT_TRUE(invoice->GetSendForms()->NoteSent(kSentOnPaper));
    EXPECT_TRUE(invoice->GetSendForms()->NoteSent(kSentByMail));
    ASSERT_EQ(invoice->CheckEditable(nullptr), kOk);
    invoice->SetMemo("Sent");
    ASSERT_EQ(invoice->SaveKeepEditing(true), kOk);
    // The last way counts as the latest, but the earlier one keeps its date, and both outlive
    // another save of the invoice.
    EXPECT_EQ(invoice->GetSendForms()->GetLastSentMessageType(), kSentByMail);
    EXPECT_EQ(invoice->GetSendForms()->GetSentDate(kSentOnPaper), GetSystemDate());
    EXPECT_FALSE(invoice->GetSendForms()->WasSentBefore(kSentByFax));
}

TEST_F(ReceivablesTest, WhatWasFilledInAdvanceOutlivesOneLoad) {
    CreditMemo memo("Cooper Interiors");
    memo.Add("Desk Lamp");
    // The mark makes the next load leave the lines alone. It is still set after that load, and the
    // second load clears both it and the lines.
    memo->SetDataPreloaded(true);
    ASSERT_EQ(memo->Load(0), kOk);
    EXPECT_TRUE(memo->GetDataPreloaded());
    EXPECT_EQ(memo->GetItemTargetCount(), 1);
    // A credit memo counts against what is owed, so 48.00 and 3.96 tax appear with a minus.
    EXPECT_STREQ(Money2Str(memo->GetAmount()).c_str(), "-51.96");
    ASSERT_EQ(memo->Load(0), kOk);
    EXPECT_FALSE(memo->GetDataPreloaded());
    EXPECT_EQ(memo->GetItemTargetCount(), 0);
}

}  // namespace
