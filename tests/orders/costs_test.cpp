// Costs that are billed on to a customer.

#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/choosingcosts.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/documents/postingmodel/statementcharges.h"
#include "host/documents/templatedesigns/transactioncontent.h"
#include "host/ground/baseruntime/companions.h"
#include "host/screen/screenengine/linetable.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/framework/ledgerviews.h"
#include "src/sales/reimbursables.h"
#include "tests/orders/orderstest.h"
#include "tests/support/printedtext.h"

namespace {

// There are no registers: any window plays that of Cooper Interiors.
struct CoopersRegister : LedgerViews_FunctionsInterface {
    // Whatever window it is given, it answers with Cooper's record number. The other functions do
    // nothing and return an empty result, as no test here depends on them.
    int64_t AddExpensesRegister(FormWinTag*) override {
        return Sale<CInvoice>::Name(OrdersTest::kCooper).GetRecNum();
    }

    HWND GoToRegister(const CAccnt&, const TargType&, uint8_t, uint8_t, uint16_t, int64_t) override {
        return {};
    }
    int32_t GetRegisterProc(uint32_t, uint8_t, uint32_t) override { return 0; }
    HWND EditTransCustomerRegister(TViewType, const CName&) override { return {}; }
    HWND EditStatementCharge(const CAccnt&, int64_t, const TargType&, int64_t, uint32_t) override {
        return {};
    }
    HWND OpenStatementCharges(TEditTag*) override { return {}; }
    TEditTag* GetExpenseTableState(void*, int64_t) override { return nullptr; }
    FormWinTag* GetExpenseTableOwner(void*) override { return nullptr; }
    uint8_t CheckExpenseRow(TEditTag*, int64_t) override { return 0; }
};
// Registers the class above for the whole run of the program, before the first test starts.
const Companion<LedgerViews_FunctionsInterface, CoopersRegister> kRegistered(kLedgerViewsFactory);

struct CostsTest : OrdersTest {
    // Record number of the vendor's bill, for tests that lock it or change its lines from another
    // program.
    uint32_t bill = 0;

    // 40.00 of freight, and 3 sockets for 3.60.
    void SetUp() override {
        OrdersTest::SetUp();
        CName vendor;
        vendor.SetName("Swift Carriers");
        vendor.SetType(KxEnumerations::kNameVendor);
        ASSERT_TRUE(vendor.Save());
        CAccnt account;
        account.SetName("Carriage");
        account.SetType(KxEnumerations::kAccntExpense);
        ASSERT_TRUE(account.Save());
        Sale<CBill> purchase("Swift Carriers");
        CPurchaseAccntTarget* freight = nullptr;
        purchase->AddPurchaseAccntOnlyTarget(&freight);
        freight->SetAccnt(account);
        freight->SetAmount(Qnty2Bal(String2Qnty("40")));
        // The customer on a purchase line is what makes it a cost that can be billed on to him.
        freight->SetName(purchase.Name(kCooper));
        CTarget* added = nullptr;
        purchase->AddTarget(&added);
        auto* sockets = static_cast<CItemTarget*>(added);
        sockets->SetItem(Item("Lamp Socket"));
        // No amount is set for the sockets. The 3.60 come from the item itself, at 1.20 each.
        sockets->SetQuantity(String2Qnty("3"));
        sockets->SetSite(CSite(GetSiteListPtr()->FindByName("Shop")));
        sockets->SetName(purchase.Name(kCooper));
        ASSERT_EQ(purchase->SaveKeepEditing(true), kOk);
        bill = purchase->GetRecNum();
    }
    void OpenChooser() {
        OpenInvoice();
        user.Type("Customer:Job", kCooper);
        // Choosing a customer with unbilled costs brings up a question, and "Yes" leads to the
        // list of costs. Row 1 is the freight, row 2 the sockets.
        user.Answer("Yes");
    }
    static std::string AmountsOnPaper() {
        std::string text;
        const FormContent printed = ContentOf(Front(), *Front().GetFormStyle());
        for (const FormContent::Line& line : printed.lines) {
            for (size_t i = 0; i < line.cells.size(); ++i) {
                // The column is found by its title, since its place depends on the form. Each
                // amount is followed by a space, the last one too.
                if (printed.columns[i].title == "Amount") text += line.cells[i].toStdString() + " ";
            }
        }
        return text;
    }
    // Asks a new invoice for Cooper, so the answer comes from what is saved and not from a window
    // that is open.
    static bool HasCosts() { return Sale<CInvoice>(kCooper)->HasUnbilledReimbursables(); }
};

TEST_F(CostsTest, AnExpenseCreditsItsAccountAndAnItemKeepsItsQuantity) {
    OpenChooser();
    user.ClickCell(1, "Use");
    // Typing an amount also chooses the row: only row 1 was ticked, yet the total has both, 40.00
    // and 10.00 with a tenth on each.
    user.Cell(2, "Amount", "10.00");
    user.Type("Markup Amount or %", "10%");
    user.Expect("Total expenses with markup", "55.00");
    user.Click("OK");
    // The refused OK leaves the list open with its choices, so the test can go on from there.
    Refused("Choose the account that the markup goes to");
    user.Type("Markup Account", "Accounts Receivable");
    user.Click("OK");
    Refused("A markup can't go to receivables");
    user.Type("Markup Account", "Shipping Charged");
    user.Click("OK");
    // The 10.00 replace the cost of the sockets but not their quantity, which stays 3. Each markup
    // is a line of its own below its cost.
    EXPECT_EQ(Lines(Front()), "Carriage 40.00, Markup 4.00, 3 Lamp Socket 10.00, Markup 1.00");
    // Putting the costs on the invoice does not bill them yet. That happens when it is saved.
    EXPECT_TRUE(HasCosts());

    // Others read the costs and their markup apart. The customer sees prices with it, on the statement below.
    JsonMembers toldOnline;
    ScriptThread::Step(
        [&] { CEInvoiceManager::GetLineItems(static_cast<const CInvoice*>(&Front()), toldOnline); });
    std::string online;
    for (const Util::TString& member : toldOnline) online += member.c_str();
    for (const char* amount : {"40.00", "4.00", "10.00", "1.00"})
        EXPECT_THAT(online, testing::HasSubstr(std::string(R"("Amount":")") + amount + '"'));

    user.Click("Save & Close");
    EXPECT_FALSE(HasCosts());
    // The invoice credits 40.00 to the account that the bill charged, and an account that comes to
    // nothing shows as an empty text. The markup goes to its own account instead.
    EXPECT_EQ(BalanceOf("Carriage"), "");
    EXPECT_EQ(BalanceOf("Shipping Charged"), "-5.00");
    EXPECT_EQ(BalanceOf("Accounts Receivable"), "55.91");  // the sockets are taxed, with their markup
    // A line that names another must also say what kind of link it is.
    EXPECT_EQ(Rows("SELECT id FROM line WHERE linkedLine > 0 AND linkType = 0"), "");

    // 44.00 + 11.00 + 0.91 = 55.91.
    user.Open("Create Statements");
    user.Click("One Customer");
    user.Type("7009", kCooper);
    user.Type("Show invoice item details on statements", "Yes");
    user.Click("Print");
    const std::string statement = PrintedText(PathOf("Statements.pdf"));
    for (const char* detail : {", 44.00\n", "= 11.00\n", ", 0.91\n"})
        EXPECT_THAT(statement, testing::HasSubstr(detail));
    // The customer sees 44.00 and 11.00, and must not learn how much of that was put on top.
    EXPECT_THAT(statement, testing::Not(testing::HasSubstr("Markup")));
}

// 3 sockets for 12.00, and a quarter on that.
TEST_F(CostsTest, WhatACostAndItsMarkupComeToIsQuantityTimesPriceOnPaper) {
    OpenChooser();
    user.Cell(2, "Amount", "12.00");
    user.Type("Markup Amount or %", "25%");
    user.Type("Markup Account", "Shipping Charged");
    user.Click("OK");
    const FormContent printed = ContentOf(Front(), *Front().GetFormStyle());
    ASSERT_EQ(printed.lines.size(), 1U);
    // 12.00 and a quarter are 15.00, or 5.00 for each of 3. The markup line is merged into its
    // cost, so one line is printed. The other cells may hold anything.
    EXPECT_THAT(printed.lines[0].cells, testing::IsSupersetOf<QString>({"3", "5.00", "15.00"}));
}

// A quarter on 40.00 and on 10.00; a tenth off the second, which costs 12.50 with its markup. 8.25 % of 11.25
// are 0.93.
TEST_F(CostsTest, ItsCreditMemoHasTheSamePricesOnPaper) {
    constexpr const char* kPrices = "50.00 12.50 -1.25 ";
    OpenChooser();
    user.ClickCell(1, "Use");
    user.Cell(2, "Amount", "10.00");
    user.Type("Markup Amount or %", "25%");
    user.Type("Markup Account", "Shipping Charged");
    user.Click("OK");
    // Row 5 because the two costs and their markups take up rows 1 to 4.
    user.Cell(5, "Item", "Trade Discount");
    user.Cell(5, "Rate", "10%");
    // 50.00 + 12.50 - 1.25 are 61.25, and the tax of 0.93 makes 62.18.
    user.Expect("Total", "62.18");
    EXPECT_EQ(AmountsOnPaper(), kPrices);
    user.Click("Save");

    user.Click("Credit Memo for This Invoice");
    user.Expect("Total", "62.18");
    EXPECT_EQ(AmountsOnPaper(), kPrices);
    user.Click("Save");
    user.Click("OK");
    // The number is read while the memo is still in front. Opening it again by that number shows
    // that the prices come from what was saved, too.
    const uint32_t memo = Front().GetRecNum();
    user.Close();
    Open(TVIEW_CREDMEMO, memo);
    EXPECT_EQ(AmountsOnPaper(), kPrices);
    // Working out the prices for paper must not touch the memo, or closing it would ask to save.
    EXPECT_FALSE(Front().HasChanged());
    EXPECT_EQ(BalanceOf("Shipping Charged"), "");  // nothing is left of it

    // Another item is no cost any more, and what was put on it shows.
    user.Cell(3, "Item", "Fitting");
    user.Cell(3, "Amount", "10");
    // The markup of 2.50 has lost its cost and is printed by itself. The discount is a tenth of
    // what stands right above it, so it falls from 1.25 to 0.25.
    EXPECT_EQ(AmountsOnPaper(), "50.00 10.00 2.50 -0.25 ");
    user.Click("Revert");
    user.Close();

    // A copy of the invoice bills nothing again that was bought once.
    user.Click("Copy Invoice");
    user.Click("Save & New");
    user.Click("Paste Invoice");
    user.Answer("OK");
    // The pasted costs would link to purchases that the first invoice has billed, so they bring no
    // amounts with them.
    user.Expect("Total", "0.00");
    EXPECT_EQ(AmountsOnPaper(), "0.00 ");
}

// 40.00 of freight at cost, then a quarter on 10.00, and a tenth off that.
TEST_F(CostsTest, AMarkupIsPutOnlyOnTheCostsThatCameWithIt) {
    constexpr const char* kPrices = "40.00 12.50 -1.25 ";
    OpenChooser();
    user.ClickCell(1, "Use");
    // The first round adds the freight without a markup. The second has one, and must leave the
    // line from the first alone.
    user.Click("OK");
    user.Click("Add Time/Costs...");
    user.Cell(2, "Amount", "10.00");
    user.Type("Markup Amount or %", "25%");
    user.Type("Markup Account", "Shipping Charged");
    user.Click("OK");
    // The freight has no markup line this time, so the discount comes in row 4, below the sockets
    // and their markup.
    user.Cell(4, "Item", "Trade Discount");
    user.Cell(4, "Rate", "10%");
    EXPECT_EQ(AmountsOnPaper(), kPrices);
    user.Click("Save");
    user.Click("Credit Memo for This Invoice");
    EXPECT_EQ(AmountsOnPaper(), kPrices);
}

// 50.00 and 12.50 are one line of 62.50. A tenth of that is 6.25, of which 1.25 are taxed.
TEST_F(CostsTest, ADiscountBelowCostsThatArePrintedAsOneIsTakenOfAll) {
    OpenChooser();
    user.ClickCell(1, "Use");
    user.Cell(2, "Amount", "10.00");
    // Joins the costs on paper only. The invoice keeps its four lines, so the discount is still in
    // row 5.
    user.Click("Print selected expenses as one invoice item");
    user.Type("Markup Amount or %", "25%");
    user.Type("Markup Account", "Shipping Charged");
    user.Click("OK");
    user.Cell(5, "Item", "Trade Discount");
    user.Cell(5, "Rate", "10%");
    user.ExpectCell(5, "Amount", "-6.25");
    // Of the sockets, 12.50 less 1.25 are taxed: 8.25 % of 11.25 are 0.93. 62.50 - 6.25 + 0.93 are
    // 57.18.
    user.Expect("Total", "57.18");
    EXPECT_EQ(AmountsOnPaper(), "62.50 -6.25 ");

    // What is sold in place of a cost stands on a line of its own.
    user.Cell(3, "Item", "Fitting");
    user.Cell(3, "Amount", "20");
    // The markup whose cost was replaced is printed on its own again, and the discount is back to
    // a tenth of that line alone: 0.25 instead of 6.25.
    EXPECT_EQ(AmountsOnPaper(), "50.00 20.00 2.50 -0.25 ");
}

TEST_F(CostsTest, WhatIsOnTheSaleIsFixedAndWhatIsHiddenIsGone) {
    OpenChooser();
    user.ClickCell(1, "Hide");
    user.ClickCell(1, "Use");
    // A cost is either used or hidden, so ticking one clears the other.
    user.ExpectCell(1, "Hide", "No");
    user.Click("Selected expenses are taxable");
    user.Click("Print selected expenses as one invoice item");
    // Without a percent sign this is an amount: 40.00 and 60.00 make 100.00, and 8.25 % tax on all
    // of it gives 108.25.
    user.Type("Markup Amount or %", "60");
    user.Type("Markup Account", "Shipping Charged");
    user.Click("OK");
    user.Expect("Total", "108.25");
    const FormContent printed = ContentOf(Front(), *Front().GetFormStyle());
    ASSERT_EQ(printed.lines.size(), 1U);
    EXPECT_THAT(printed.lines[0].cells, testing::Contains(QString("100.00")));
    const FormContent slip = ContentOf(Front(), *Front().GetFormStyle(), kPrintInvoicePackingSlip);
    ASSERT_EQ(slip.lines.size(), 1U);
    // The packing slip has the same line, but goes out with the goods and shows no price.
    EXPECT_THAT(slip.lines[0].cells, testing::Not(testing::Contains(QString("100.00"))));

    user.Click("Add Time/Costs...");
    user.ClickCell(1, "Use");
    // A click on a cost that is already on the sale changes nothing. It can't be unticked here.
    user.ExpectCell(1, "Use", "Yes");
    user.ClickCell(2, "Hide");
    user.Click("OK");
    // The second OK adds no line twice, though the freight is still marked as used.
    EXPECT_EQ(Lines(Front()), "Carriage 40.00, Markup 60.00");
    user.Click("Revert");
    user.Type("Customer:Job", kCooper);
    user.Answer("No");  // he has ticked nothing, and is asked about the costs again
    user.Click("Add Time/Costs...");
    // Reverting the invoice frees the freight, but the sockets stay hidden. Hiding is kept apart
    // from the sale it was done from.
    EXPECT_EQ(TableGetTotRows(FormWinGetObjRefHandle(FrontFormWindow(), 3701)), 1);
    user.Click("Cancel");
}

TEST_F(CostsTest, ACostIsOfferedAgainWhenItsLineOrItsSaleGoes) {
    // Counts the costs on a new invoice that is never saved, so asking claims nothing.
    const auto offered = [] {
        Sale<CInvoice> next(kCooper);
        return CReimbursableExpenseHelper(*next.operator->()).GetExpenseList().size();
    };
    const auto billAll = [] {
        Sale<CInvoice> sale(kCooper);
        CReimbursableExpenseHelper helper(*sale.operator->());
        for (TeExpTxListType& entry : helper.GetExpenseList()) {
            // A cost is claimed before it is marked as chosen; only then can its lines be added.
            // The entry is a reference, so the mark reaches the helper's own list.
            EXPECT_EQ(helper.Claim(entry), kOk);
            entry.state = TeExpTxListType::kChosen;
        }
        EXPECT_EQ(helper.AddReimbursablesToTransaction(), kOk);
        EXPECT_EQ(sale->SaveKeepEditing(true), kOk);
        return sale->GetRecNum();
    };
    const uint32_t first = billAll();
    EXPECT_EQ(offered(), 0u);
    Open(TVIEW_INVOICE, first);
    user.Cell(2, "Description", "Sockets");
    // Takes one line off the invoice. Once that is saved, its cost is free again while the other
    // stays billed.
    ScriptThread::Step([] { EXPECT_EQ(Front().DeleteTargetsAt(0, 1), kOk); });
    SaveChanges("Save");
    EXPECT_EQ(offered(), 1u);
    user.Click("Void Invoice");
    SaveChanges("Save");
    // Voiding frees the remaining cost as well, so both can go on a second invoice.
    EXPECT_EQ(offered(), 2u);

    const uint32_t second = billAll();
    user.Click("Delete Invoice");
    user.Answer("Yes");
    EXPECT_EQ(offered(), 0u) << "the void one bills nothing, and gives nothing back";
    Open(TVIEW_INVOICE, second);
    user.Click("Delete Invoice");
    user.Answer("Yes");
    // This invoice did bill both costs, so deleting it gives both back.
    EXPECT_EQ(offered(), 2u);
}

TEST_F(CostsTest, OfTwoProgramsTheSecondIsRefused) {
    OtherProgram other(PathOf("sample.brn"));
    // The other program holds the bill, which is where the costs are, and so the claim on a cost
    // fails.
    Hold(other, bill);
    OpenChooser();
    user.ClickCell(1, "Use");
    Refused("Someone else is billing");
    // Writes to the freight line while the list is open. The raised write count shows that the
    // line is no longer as it was read, so even after the lock is gone the click is refused.
    other.Ask("sql UPDATE line SET billable = 1, writeCount = writeCount + 1 WHERE place = 1 AND master = " +
              std::to_string(bill));
    other.Ask("unlock");
    user.ClickCell(1, "Use");
    Refused("has just done so");
    user.ClickCell(2, "Use");
    user.Click("OK");
    // The claim on the sockets now locks the bill for this program, and keeps it past the OK until
    // the invoice is saved.
    EXPECT_NE(other.Ask("lock 2 0 " + std::to_string(bill)), "granted");
    user.Click("Save & Close");
    // Succeeds only if saving and closing has let go of the bill.
    Hold(other, bill);
}

TEST_F(CostsTest, ARegisterHearsWhetherItsChargesWereSaved) {
    // Starts as true, so the false below must have come from the call.
    bool areSaved = true;
    const auto chargeFreight = [&] {
        ScriptThread::Step([&] {
            FormWinTag* window = FrontFormWindow();
            // The window passes for a register only during the call. It gets its own number back
            // afterwards, as the rest of the program still goes by it.
            const auto layout = std::exchange(window->manager->formId, kRegisterLayout);
            areSaved = AddRExpensesRegister(window);
            window->manager->formId = layout;
        });
        user.ClickCell(1, "Use");
        user.Click("OK");
    };
    user.Open("items");
    // Makes each new transaction fail inside the database, as a full disk would. A temporary
    // trigger belongs to this connection and is not written to the company.
    Sql("CREATE TEMP TRIGGER full BEFORE INSERT ON master BEGIN SELECT raise(ABORT, 'full'); END").Run();
    chargeFreight();
    Refused("was not saved");
    EXPECT_FALSE(areSaved);
    Sql("DROP TRIGGER full").Run();
    // The failed attempt has used nothing up: the freight is still in row 1 and can be ticked
    // again.
    chargeFreight();
    EXPECT_TRUE(areSaved);
    EXPECT_EQ(BalanceOf("Accounts Receivable"), "40.00");
}

TEST_F(CostsTest, StatementChargesAreOneForEachCostOrNone) {
    Sale<CCombinedStmtCharges> charges(kCooper);
    CReimbursableExpenseHelper helper(*charges.trans);
    for (TeExpTxListType& entry : helper.GetExpenseList()) {
        ASSERT_EQ(helper.Claim(entry), kOk);
        entry.state = TeExpTxListType::kChosen;
    }
    ASSERT_EQ(helper.AddReimbursablesToTransaction(), kOk);
    const DateType32 date = charges->GetItemTarget(1)->GetServiceDate();
    // One charge without a date is enough to refuse them all. The balance stays empty, so the
    // other charge was not written either.
    charges->GetItemTarget(1)->SetServiceDate({});
    EXPECT_LT(charges->SaveCharges(), 0);
    EXPECT_EQ(BalanceOf("Accounts Receivable"), "");
    charges->GetItemTarget(1)->SetServiceDate(date);
    EXPECT_EQ(charges->SaveCharges(), kOk);
    // 40.00 and 3.60, at cost and without tax.
    EXPECT_EQ(BalanceOf("Accounts Receivable"), "43.60");
    EXPECT_FALSE(HasCosts());
    ScriptThread::Step([] {
        TransTag charge;
        TransTag* read = &charge;
        // The highest number is the charge that was saved last. Deleting it must free its own
        // cost, though the other charge is still there.
        Sql last("SELECT max(id) FROM master WHERE view = ?");
        ASSERT_TRUE(last.With(TVIEW_STMTCHG).Next());
        ASSERT_TRUE(TransTag::ReadTrans(uint32_t(last.Int(0)), &read));
        EXPECT_TRUE(charge.Delete(nullptr));
    });
    EXPECT_TRUE(HasCosts()) << "of the charge that was deleted";
}

}  // namespace
