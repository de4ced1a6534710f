// What kind of transaction a line is, whose cost it is, and with which account a new one begins.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/screen/screenengine/user.h"
#include "src/edit/guessedview.h"
#include "src/edit/linepredicates.h"
#include "src/edit/sourceaccount.h"
#include "src/edit/tedit.h"
#include "src/edit/teditutl.h"
#include "src/edit/viewpredicates.h"
#include "tests/support/plaintransfer.h"

using namespace KxEnumerations;

namespace {

// BooksTest::SetUp has to come first, because the special accounts and Rent are looked up or made
// in the books that it prepares. Checking, savings and card come from there too.
struct Lines : BooksTest {
    CAccnt receivables, payables, rent;
    User user;

    void SetUp() override {
        BooksTest::SetUp();
        receivables.FindSpecial(kSpecialReceivables, kMakeMissing);
        payables.FindSpecial(kSpecialPayables, kMakeMissing);
        rent = MakeAccnt("Rent", kAccntExpense);
    }
    // The name is saved before it is handed out, so that a transaction line can refer to a stored
    // record. The type matters to the callers: the same line counts as a cost with a customer on
    // it and as nothing with a vendor.
    static CName MakeName(const char* text, NameTypeType type) {
        CName name;
        name.SetName(text);
        name.SetType(type);
        EXPECT_TRUE(name.Save());
        return name;
    }
    // The account goes in empty and stays invalid if none is found, which is what a caller tests
    // with IsValid(). The call runs as a step of the script thread because it may put a question
    // to the user.
    CAccnt NewSource(TViewType view) {
        CAccnt account;
        ScriptThread::Step([&] { GetNewSourceAccnt(account, view); });
        return account;
    }
};

// Without a claim, the sign on the source line and the other account decide: 10 on checking
// against Rent is a deposit, -10 a check, and 0 falls to the check. A claimed kind holds only
// while it fits: a transfer against Rent becomes a check, and an invoice with -10 on receivables
// becomes a credit memo, while one with 0 stays an invoice.
TEST_F(Lines, TellTheirKindByAccountAndAmount) {
    const struct {
        const CAccnt &source, &other;
        const char* amount;  // on the source line
        TViewType claimed, guess;
    } cases[] = {
        {checking, rent, "10", TVIEW_ANY, TVIEW_DEPOSIT},
        {checking, rent, "-10", TVIEW_ANY, TVIEW_CHECK},
        {checking, rent, "0", TVIEW_ANY, TVIEW_CHECK},
        {payables, rent, "10", TVIEW_ANY, TVIEW_BILLREFUND},
        {checking, savings, "-10", TVIEW_ANY, TVIEW_TRANSFER},
        {checking, savings, "10", TVIEW_TRANSFER, TVIEW_TRANSFER},
        {checking, rent, "-10", TVIEW_TRANSFER, TVIEW_CHECK},
        {receivables, rent, "-10", TVIEW_INVOICE, TVIEW_CREDMEMO},
        {receivables, rent, "0", TVIEW_INVOICE, TVIEW_INVOICE},
        {savings, rent, "10", TVIEW_CASHSALE, TVIEW_CASHSALE},
        {checking, rent, "10", TVIEW_PAYCHECK, TVIEW_PAYCHECK},
    };
    for (const auto& each : cases) {
        TransTag trans;
        Fill(trans, each.source, each.other, "0");
        trans.GetTarget(0)->SetAllAmounts(Money(each.amount));
        EXPECT_EQ(TEditGetGuessedViewFromTarget(trans.GetTarget(0), each.claimed, &trans), each.guess)
            << each.source.GetName() << " " << each.amount << " " << each.claimed;
    }
    TransTag deposit;
    // Fill with -10 puts 10 on checking. Between two bank accounts that would pass for a transfer,
    // but the linked line on the other side shows that money received earlier is being banked.
    Fill(deposit, checking, savings, "-10");
    deposit.GetTarget(1)->SetLinkedLine(4711);
    EXPECT_EQ(TEditGetGuessedViewFromTarget(deposit.GetTarget(0), TVIEW_ANY, &deposit), TVIEW_DEPOSIT)
        << "of a payment received before";
    // What a transfer never has: a number, a name, a place in the print queue.
    TransTag check;
    Fill(check, checking, savings, "10");
    check.GetTarget(0)->SetDocument("1042");
    EXPECT_EQ(TEditGetGuessedViewFromTarget(check.GetTarget(0), TVIEW_ANY, &check), TVIEW_CHECK);
    ASSERT_NE(check.Record(nullptr), 0);
    // This line is read by its record number and comes without its transaction, so the number 1042
    // isn't on it. Its own amount is 10, yet the answer has to be a check, which only the source
    // line can tell. That is why the check is recorded first.
    TargType alone(check.GetTarget(1)->GetRecNum(), kFeatureOrdinary);
    EXPECT_EQ(TEditGetGuessedViewFromTarget(&alone, TVIEW_ANY, nullptr), TVIEW_CHECK)
        << "read from its source";
}

// A line counts for a customer only if it carries the customer's name itself. The name on the
// source line doesn't pass on to it, and the source line on checking is neither cost nor revenue.
TEST_F(Lines, BelongToTheCustomerWhoCausesThem) {
    CName miller = MakeName("Miller", kNameCustomer), shop = MakeName("Shop", kNameVendor);
    TransTag check;
    Fill(check, checking, rent, "10");
    check.GetTarget(0)->SetView(TVIEW_CHECK);
    check.GetTarget(1)->SetView(TVIEW_CHECK);
    check.GetTarget(0)->SetName(shop);
    check.GetTarget(1)->SetName(miller);
    CName whose;
    EXPECT_EQ(TEditTargIsCostOrRevenue(check.GetTarget(1), &whose), kCost);
    EXPECT_EQ(whose, miller);
    EXPECT_EQ(TEditTargIsCostOrRevenue(check.GetTarget(0), &whose), kNeitherCostNorRevenue);
    // A vendor and an empty name are treated alike: with no customer on the line there is nobody
    // to charge, although view and account are those of the cost above.
    for (const CName& nobody : {shop, CName()}) {
        check.GetTarget(1)->SetName(nobody);
        EXPECT_EQ(TEditTargIsCostOrRevenue(check.GetTarget(1), &whose), kNeitherCostNorRevenue);
    }
    for (TargType* line : {check.GetTarget(0), check.GetTarget(1)}) line->SetView(TVIEW_DEPOSIT);
    check.GetTarget(1)->SetName(miller);
    EXPECT_EQ(TEditTargIsCostOrRevenue(check.GetTarget(1), &whose), kRevenue);
    // Miller stays on the line through all these cases, so only the view and the account make the
    // difference. Rent is a revenue on an invoice, a cost in a journal entry and an ordered cost
    // on a purchase order; with checking in its place the journal line is neither.
    const struct {
        TViewType view;
        const CAccnt& account;
        TargCostRevType answer;
    } cases[] = {
        {TVIEW_INVOICE, rent, kRevenue},
        {TVIEW_APPPAY, rent, kRevenue},
        {TVIEW_APPPAY, checking, kNeitherCostNorRevenue},
        {TVIEW_GENJRNL, rent, kCost},
        {TVIEW_GENJRNL, checking, kNeitherCostNorRevenue},
        {TVIEW_PURCHORD, rent, kOrderedCost},
        {TVIEW_ITEMADJ, rent, kNeitherCostNorRevenue},  // nothing in stock is on the line
        {TVIEW_LIABCHECK, rent, kCost},
        {TVIEW_BILLCHECK, rent, kNeitherCostNorRevenue},
    };
    for (const auto& each : cases) {
        check.GetTarget(1)->SetView(each.view);
        check.GetTarget(1)->SetAccnt(each.account);
        EXPECT_EQ(TEditTargIsCostOrRevenue(check.GetTarget(1), &whose), each.answer) << each.view;
    }
    // Both conditions are needed, a customer and an account like Rent. Each of the two refusals
    // breaks just one of them: checking with the customer, then Rent with the vendor.
    EXPECT_EQ(TargIsReimb(rent, miller, CItem()), kOk);
    EXPECT_EQ(TargIsReimb(checking, miller, CItem()), kErrNotReimbursable);
    EXPECT_EQ(TargIsReimb(rent, shop, CItem()), kErrNotReimbursable);
}

TEST_F(Lines, SalesTaxStandsLastAndBlankLinesGo) {
    TransTag trans;
    TransTag* lines = &trans;
    Fill(trans, checking, rent, "10");
    EXPECT_EQ(GetNumNonTaxTargets(&trans), 1);
    SetTotTargets(&lines, 3);
    trans.GetTarget(2)->SetIsTransTax(true);
    trans.GetTarget(3)->SetIsTransTax(true);
    EXPECT_EQ(GetNumNonTaxTargets(&trans), 1);
    EXPECT_EQ(GetNumTaxTargets(&trans), 2);
    EXPECT_EQ(GetTaxTarget(&trans, 1), trans.GetTarget(3));
    EXPECT_EQ(GetTaxTarget(&trans, 2), nullptr);

    SetTotTargets(&lines, 1);
    // One line and three inserted blank ones make four, and the expense count is set to match.
    // Stripping must bring down both numbers to 1, or the expense count would reach past the last
    // line.
    trans.InsertTargs(2, 3);
    trans.SetNumExpenseTargs(4);
    TEditStripTargs(&trans);
    EXPECT_EQ(trans.GetNumTargets(), 1);
    EXPECT_EQ(trans.GetNumExpenseTargs(), 1);
}

TEST_F(Lines, AVoidedTransactionIsKnownByItsSourceLine) {
    TransTag trans;
    Fill(trans, checking, rent, "0");
    for (TargType* line : {trans.GetTarget(0), trans.GetTarget(1)}) line->SetCleared(kCleared);
    ASSERT_NE(trans.Record(nullptr), 0);
    // Each call reads the line anew from the books, so a change to trans shows only after Record.
    auto isVoid = [&](int32_t n) {
        TargType line(trans.GetTarget(n)->GetRecNum(), kFeatureOrdinary);
        return TargIsVoid(&line, nullptr);
    };
    EXPECT_FALSE(isVoid(1));
    trans.GetTarget(0)->SetStrMemo("VOID: rent");
    ASSERT_NE(trans.Record(nullptr), 0);
    EXPECT_TRUE(isVoid(0));
    EXPECT_TRUE(isVoid(1));
}

// --- The account to begin with ---

TEST_F(Lines, EachKindOfTransactionAnswersForItself) {
    const struct {
        bool (*is)(TViewType);
        std::set<TViewType> kinds;
    } cases[] = {
        {&TEditViewIsCheck,
         {TVIEW_CHECK, TVIEW_BILLCHECK, TVIEW_SALESTAXPMT, TVIEW_PAYCHECK, TVIEW_LIABCHECK,
          TVIEW_BEGINBALCHECK}},
        {&TEditViewIsInvoiceLike, {TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_CREDMEMO}},
        {&TEditViewUsesStyle, {TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_CREDMEMO, TVIEW_PURCHORD}},
        {&TEditViewPropDoc2SalesTax, {TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_CREDMEMO}},
        {&TEditViewCouldBeOnlineBanking, {TVIEW_CHECK, TVIEW_BILLCHECK, TVIEW_TRANSFER}},
        {&TEditViewHasSalesTaxCharges, {TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_CREDMEMO, TVIEW_SALESORDER}},
        {&TEditIsBillLike, {TVIEW_BILL}},
    };
    // Each predicate is asked about all fourteen kinds, so a kind wrongly accepted fails just like
    // one that is missing. The loop must go by reference, because the message works out the index
    // of the case from the address of each.
    for (const auto& each : cases) {
        for (TViewType view :
             {TVIEW_CHECK, TVIEW_BILLCHECK, TVIEW_SALESTAXPMT, TVIEW_PAYCHECK, TVIEW_LIABCHECK,
              TVIEW_BEGINBALCHECK, TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_CREDMEMO, TVIEW_PURCHORD,
              TVIEW_SALESORDER, TVIEW_BILL, TVIEW_TRANSFER, TVIEW_DEPOSIT})
            EXPECT_EQ(each.is(view), each.kinds.contains(view)) << &each - cases << " of kind " << view;
    }
    EXPECT_TRUE(TEditIsValidAccntView(checking, TVIEW_CHECK));
    EXPECT_FALSE(TEditIsValidAccntView(card, TVIEW_CHECK));
    EXPECT_TRUE(TEditIsValidAccntView(card, TVIEW_CCARD));
}

TEST_F(Lines, TakeTheOtherSignAndAreCountedAnew) {
    TransTag trans;
    Fill(trans, checking, savings, "12.50");
    // Fill left -12.50 on checking and 12.50 on savings, and both lines change sign, so the
    // transaction still adds up to zero.
    TEditFlipSign(&trans);
    EXPECT_STREQ(Money2Str(trans.GetTarget(0)->GetAmount()), "12.50");
    EXPECT_STREQ(Money2Str(trans.GetTarget(1)->GetAmount()), "-12.50");
    std::unique_ptr<TEditTag, decltype(&FreeTEdit)> edit(AllocTEdit(kFeatureOrdinary), &FreeTEdit);
    TEditTransCopy(edit->t, &trans);
    // The count is set wrong on purpose. Counting anew goes by what is on the lines: the one line
    // has an account and no item, so it is an expense line and the item count returns to 0.
    edit->t->SetNumItemTargs(1);
    TEditSetTargetCounts(edit.get());
    EXPECT_EQ(edit->t->GetNumExpenseTargs(), 1);
    EXPECT_EQ(edit->t->GetNumItemTargs(), 0);
}

TEST_F(Lines, NewTransactionsBeginWithThePreferredAccount) {
    EXPECT_EQ(NewSource(TVIEW_CHECK), checking) << "the first that there is";
    AccountPrefs().SetCheckingAccnt(savings);
    EXPECT_EQ(NewSource(TVIEW_CHECK), savings);
    // The preference still names savings when it is hidden, so this shows that a hidden account is
    // passed over and not merely forgotten. The write lock comes before the change, as for any
    // record that is to be saved.
    savings.AcquireWriteLock(nullptr);
    savings.SetIsHidden(true);
    ASSERT_TRUE(savings.Save());
    EXPECT_EQ(NewSource(TVIEW_CHECK), checking) << "nobody uses the other one any more";
    EXPECT_EQ(NewSource(TVIEW_BILL), payables);
    EXPECT_EQ(NewSource(TVIEW_PURCHORD).GetSpecialType(), kSpecialPurchaseOrders);
    EXPECT_FALSE(NewSource(TVIEW_INVENTORYTRANSFER).IsValid());
}

TEST_F(Lines, SomebodyNewGoesOnWithTheCompanysAccounts) {
    RememberSourceAccnt(savings, TVIEW_CHECK, GetHomeCurrency());
    EXPECT_EQ(NewSource(TVIEW_CHECK), savings);
    // With the user's own settings gone, savings can only come from what was remembered for the
    // company. Afterwards the two are made to differ, checking for the user and savings for the
    // company, and the user's own wins.
    ASSERT_TRUE(Sql("DELETE FROM setting WHERE area LIKE 'user %'").Run());
    EXPECT_EQ(NewSource(TVIEW_CHECK), savings);
    RememberSourceAccnt(checking, TVIEW_CHECK, GetHomeCurrency());
    ASSERT_TRUE(Sql("UPDATE setting SET value = ? WHERE area = 'company' AND name LIKE 'Account used last%'")
                    .With(savings.GetRecNum())
                    .Run());
    EXPECT_EQ(NewSource(TVIEW_CHECK), checking) << "a colleague's doesn't count for who has his own";
}

struct NoAccounts : CompanyTest {
    User user;
    void TearDown() override {
        ScriptThread::Step([] { CloseCompany(); });
    }
};

TEST_F(NoAccounts, ANewOneIsOfferedAndNotInsistedOn) {
    ASSERT_EQ(CreateCompany(PathOf("books.brn").c_str()), CompanyOpenResult::kOpened);
    AccountPrefs().SetUseDefaultAccnt(0x2000, true);
    CAccnt account;
    // The step returns while the question is still on the screen, and the call goes on once it is
    // answered. The account therefore has to be declared outside. "No" leaves it invalid and also
    // switches off the preference set above.
    ScriptThread::Step([&] { GetNewSourceAccnt(account, TVIEW_CHECK); });
    EXPECT_NE(user.Message().find("add one now"), std::string::npos) << user.Message();
    user.Answer("No");
    EXPECT_FALSE(account.IsValid());
    EXPECT_FALSE(AccountPrefs().GetUseDefaultAccnt(0x2000));
}

}  // namespace
