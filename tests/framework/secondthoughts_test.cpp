// A choice that is taken back leaves a transaction as it was: its lines, and what its header had from the
// name, which follows him as long as nobody has chosen otherwise. In every window with lines of items, on a
// new one and on a recorded one.

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "src/framework/transactionform.h"
#include "tests/framework/eurofirm.h"

namespace {

// Handed to SetOneTimeMessageAsked, so that this message counts as seen and doesn't come up in the
// middle of a test.
constexpr int32_t kTipAboutRates = 2339;

// Runs once for each kind of window with lines of items. Enter fills a transaction,
// TakeBackEachChoice changes one thing at a time and back, and ExpectUnchanged compares the result
// with a copy made before. The names come in pairs, one at home and one in euros, for a change of
// name may change the currency too.
struct SecondThoughts : EuroFirmTest {
    CName parisian, porto;

    void SetUp() override {
        EuroFirmTest::SetUp();
        parisian = AddForeigner("Parisian", KxEnumerations::kNameCustomer);
        porto = AddForeigner("Porto", KxEnumerations::kNameVendor);
    }

    // An order is asked about separately and counts as a purchase here, since its names are
    // vendors.
    static bool IsPurchase() { return CTransactionForm::IsPurchaseTxn(GetParam().view) || IsOrder(); }
    static bool IsOrder() { return GetParam().view == TVIEW_PURCHORD; }
    static const char* NameField() {
        const TViewType view = GetParam().view;
        return !IsPurchase()                                      ? "Customer:Job"
               : view == TVIEW_CHECK                              ? "Pay to the order of"
               : view == TVIEW_CCARD || view == TVIEW_AP_CCREFUND ? "Purchased from"
                                                                  : "Vendor";
    }
    static const char* Name(bool inEuros) {
        return !IsPurchase() ? (inEuros ? "Parisian" : "Miller") : inEuros ? "Porto" : "Ashford Timber";
    }
    // Answers OK until no message is in front, since a name can bring several or none.
    void Choose(const char* field, const char* value) {
        user.Type(field, value);
        while (FrontMessageBox()) user.Answer("OK");
    }

    // Asks the grid itself whether it shows the column, so no list of windows has to be kept here.
    static bool CanBeBilledOn() {
        return std::ranges::any_of(ItemsOf(Front())->fields, [](const TevraTableFieldType& column) {
            return column.visible && column.title == Util::TString("Billable?");
        });
    }

    // Three rolls of cable at a price of their own, and a delivery at its usual one.
    void Enter(bool inEuros) {
        OpenForm();
        Choose(NameField(), Name(inEuros));
        ShowItems();
        user.Cell(1, "Item", "Cable");
        user.Cell(1, "Description", "For the hall");
        user.Cell(1, QuantityColumn(), "3");
        user.Cell(1, "U/M", "roll");
        ScriptThread::Step([&] {
            CTransaction& transaction = *Front()->GetTransaction();
            // Set on the line itself, as a price of its own that must still be there when unit or
            // item is changed and taken back.
            transaction.GetItemTarget(0)->SetUOMProperUnitPrice(String2Qnty("17.77"));
            if (!inEuros) return;
            // A rate of its own, so that one fetched anew when the name comes back would show as a
            // difference.
            EXPECT_EQ(transaction.GetCurrencyHelper()->SetExchangeRate(1.5f), kOk);
            transaction.GetCurrencyHelper()->Update();
        });
        if (CanBeBilledOn()) user.Cell(1, "Customer:Job", "Miller");
        if (CanBeBilledOn()) user.Cell(1, "Billable?", "No");
        user.Cell(2, "Item", "Delivery");
        user.Cell(2, QuantityColumn(), "2");
        if (!FrontMessageBox()) return;
        user.Answer("OK");
    }

    void ExpectUnchanged(const TransTag& before, const std::string& shown) {
        const TransTag& now = *Front()->GetTransaction()->GetTEditHandle()->t;
        EXPECT_EQ(user.Window(), shown);
        EXPECT_TRUE(*now.GetMaster() == *before.GetMaster());
        // The loop goes up to and including GetNumTargets, and a line that is gone fails the test
        // before it is read.
        for (int32_t n = 0; n <= before.GetNumTargets(); ++n)
            EXPECT_TRUE(now.GetTarget(n) && *now.GetTarget(n) == *before.GetTarget(n)) << "line " << n;
    }
    void TakeBackEachChoice(bool inEuros) {
        TransTag before;
        // A copy, because the handle leads to the transaction being edited; kept as a pointer, it
        // would be compared with itself.
        before.CopyFrom(Front()->GetTransaction()->GetTEditHandle()->t);
        const std::string shown = user.Window();
        using Change = std::array<const char*, 3>;
        // Column, other value, own value. Each is set on row 1 and taken back before the next, so
        // every round begins from the same transaction.
        std::vector<Change> changes{
            {"U/M", "metre", "roll"}, {"Item", "Delivery", "Cable"}, {"Item", "", "Cable"}};
        if (CanBeBilledOn()) changes.push_back({"Customer:Job", "Parisian", "Miller"});
        for (const auto& [column, other, own] : changes) {
            SCOPED_TRACE(std::string(column) + " " + other);
            user.Cell(1, column, other);
            user.Cell(1, column, own);
            ExpectUnchanged(before, shown);
        }
        // First a name of the other currency, then none at all. On an invoice in euros that is
        // Miller, then an empty field, each followed by Parisian.
        for (const char* other : {Name(!inEuros), ""}) {
            SCOPED_TRACE(std::string("name ") + other);
            Choose(NameField(), other);
            Choose(NameField(), Name(inEuros));
            ExpectUnchanged(before, shown);
        }
    }
};

TEST_P(SecondThoughts, LeaveANewOneAsItWas) {
    for (const bool inEuros : {false, true}) {
        SCOPED_TRACE(inEuros ? "in euros" : "at home");
        Enter(inEuros);
        TakeBackEachChoice(inEuros);
        user.Click("Revert");
    }
}

TEST_P(SecondThoughts, LeaveARecordedOneAsItWas) {
    for (const bool inEuros : {false, true}) {
        SCOPED_TRACE(inEuros ? "in euros" : "at home");
        Enter(inEuros);
        if (GetParam().view == TVIEW_CREDMEMO)
            user.Click("Mark as Pending");  // else it asks what to do with it
        user.Click("Save");
        while (FrontMessageBox()) user.Answer("OK");
        ASSERT_NE(RecNum(), 0u);
        TakeBackEachChoice(inEuros);
        user.Click("Revert");
    }
}

// Whoever begins again gets what he got the first time, and whoever has another name by then all of his.
TEST_P(SecondThoughts, BringTheSameNameWithAllOfHisAfterRevert) {
    // Picks the name, keeps what it brought, reverts, and picks it again; the second time has to
    // bring the same. The closing Revert leaves the form as it was for the next name.
    const auto expectSame = [&](bool inEuros) {
        TransTag first;
        Choose(NameField(), Name(inEuros));
        first.CopyFrom(Front()->GetTransaction()->GetTEditHandle()->t);
        const std::string shown = user.Window();
        user.Click("Revert");
        Choose(NameField(), Name(inEuros));
        ExpectUnchanged(first, shown);
        user.Click("Revert");
    };
    OpenForm();
    for (const bool inEuros : {true, false}) expectSame(inEuros);
    Enter(false);
    if (GetParam().view == TVIEW_CREDMEMO) user.Click("Mark as Pending");
    user.Click("Save");
    while (FrontMessageBox()) user.Answer("OK");
    ASSERT_NE(RecNum(), 0u);
    // Now the stored transaction has a name at home and the foreign one is picked over it, so the
    // two picks have to agree also where the currency changes.
    expectSame(true);
}

// He was added in a hurry, and is completed in his list while his form is open.
TEST_P(SecondThoughts, FollowTheRecordOfTheNameButForWhatWasChosen) {
    const auto move = [&](const char* street, const CTerm& terms) {
        ScriptThread::Step([&] {
            CName& name = IsPurchase() ? timber : miller;
            ASSERT_TRUE(name.AcquireWriteLock(nullptr));
            name.SetAddr(0, name.GetName());
            name.SetAddr(1, street);
            name.SetTerms(terms);
            EXPECT_TRUE(name.Save());
            name.ReleaseWriteLock();
        });
    };
    const auto header = [] {
        const CTransaction& shown = *Front()->GetTransaction();
        return std::string(shown.GetAddressLine(1)) + ", " + shown.GetTerms().GetName();
    };
    // For windows without terms an empty name is expected after the comma, so the same steps serve
    // for them all.
    const bool hasTerms = !IsPurchase() || IsOrder() || GetParam().view == TVIEW_BILL;
    const auto expected = [&](const char* street, const char* terms) {
        return std::string(street) + ", " + (hasTerms ? terms : "");
    };
    CTerm week;
    week.SetName("Net 7");
    week.SetDays(7);
    ASSERT_TRUE(week.Save());
    OpenForm();
    Choose(NameField(), Name(false));
    move("1 Hill Road", month);
    // Nothing was chosen by hand yet, so street and terms both follow.
    EXPECT_EQ(header(), expected("1 Hill Road", "Net 30"));
    if (hasTerms) ScriptThread::Step([&] { Front()->GetTransaction()->SetTerms(week); });
    move("5 New Road", {});
    // The terms were chosen and stay at Net 7; the address wasn't and still follows.
    EXPECT_EQ(header(), expected("5 New Road", "Net 7"));
    ScriptThread::Step([] { Front()->GetTransaction()->SetAddress("Back door\n5 New Road"); });
    ShowItems();
    user.Cell(1, "Item", "Delivery");
    user.Cell(1, QuantityColumn(), "1");
    move("7 Far Road", month);
    EXPECT_EQ(header(), expected("5 New Road", "Net 7"));

    // Recorded, it was agreed on.
    if (GetParam().view == TVIEW_CREDMEMO) user.Click("Mark as Pending");
    user.Click("Save");
    while (FrontMessageBox()) user.Answer("OK");
    ASSERT_NE(RecNum(), 0u);
    // After recording, a change to the name may neither reach the header nor mark the transaction
    // as changed.
    move("9 Last Road", {});
    EXPECT_EQ(header(), expected("5 New Road", "Net 7"));
    EXPECT_FALSE(Front()->GetTransaction()->HasChanged());
}

// Earlier versions rounded line by line what is rounded as a whole now: a cent stands elsewhere.
TEST_P(SecondThoughts, MoveNoMoneyWhereJustAMemoIsTyped) {
    SetOneTimeMessageAsked(kTipAboutRates);
    Enter(true);
    if (GetParam().view == TVIEW_CREDMEMO) user.Click("Mark as Pending");
    user.Click("Save");
    while (FrontMessageBox()) user.Answer("OK");
    const uint32_t recNum = RecNum();
    user.Close();
    // Read from the database and not from the window, so that what counts is what was stored.
    const auto amounts = [recNum] {
        std::vector<std::string> all;
        Sql row("SELECT amount FROM line WHERE master = ? AND place >= 0 ORDER BY place");
        for (row.With(recNum); row.Next();) all.push_back(Money2Str(row.Balance(0)).c_str());
        return all;
    };
    ScriptThread::Step([recNum] {
        TransTag older, *into = &older;
        ASSERT_TRUE(TransTag::ReadTrans(recNum, &into));
        // One cent goes from the second line to the first: the total stays, but both lines differ
        // from what was calculated. Saving a memo must not move it back.
        const BalType cent = BalCreate(kBalPositive, 0, 1);
        older.GetTarget(0)->SetAmount(older.GetTarget(0)->GetAmount() + cent);
        older.GetTarget(1)->SetAmount(older.GetTarget(1)->GetAmount() - cent);
        EXPECT_NE(older.Record(nullptr), 0);
    });
    const std::vector<std::string> before = amounts();
    OpenForm(recNum);
    user.Type("Memo", "Looked at again");
    user.Click("Save");
    user.Answer("Yes");
    EXPECT_EQ(amounts(), before);
}

std::vector<FormKind> FormsWithItems() {
    std::vector<FormKind> forms(std::begin(kForms), std::end(kForms));
    // Takes kForms as it is and drops what isn't on this list, so the order and the names of the
    // kinds stay those of kForms.
    std::erase_if(forms, [](const FormKind& form) {
        return std::ranges::count(
                   std::initializer_list<TViewType>{TVIEW_BILL, TVIEW_BILLREFUND, TVIEW_ITEMRECEIPT,
                                                    TVIEW_CHECK, TVIEW_CCARD, TVIEW_AP_CCREFUND,
                                                    TVIEW_PURCHORD, TVIEW_INVOICE, TVIEW_CASHSALE,
                                                    TVIEW_CREDMEMO, TVIEW_SALESORDER},
                   form.view) == 0;
    });
    return forms;
}

INSTANTIATE_TEST_SUITE_P(, SecondThoughts, testing::ValuesIn(FormsWithItems()),
                         [](const auto& info) { return info.param.name; });

// The company knows no rate of euros but that of the order.
TEST_F(BillTest, ARateThatCameWithAnOrderStaysOnAnotherDay) {
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    SetOneTimeMessageAsked(kTipAboutRates);
    CCurrency euro;
    euro.SetName("Euro");
    euro.SetCode("EUR");
    ASSERT_TRUE(euro.Save());
    const struct {
        TViewType order, follows;
        KxEnumerations::NameTypeType type;
        const char *field, *name;
    } kCases[] = {
        {TVIEW_PURCHORD, TVIEW_BILL, KxEnumerations::kNameVendor, "Vendor", "Porto"},
        {TVIEW_SALESORDER, TVIEW_INVOICE, KxEnumerations::kNameCustomer, "Customer:Job", "Parisian"}};
    for (const auto& each : kCases) {
        SCOPED_TRACE(each.name);
        CName partner;
        partner.SetName(each.name);
        partner.SetType(each.type);
        partner.SetCurrency(euro);
        ASSERT_TRUE(partner.Save());
        Open(each.order);
        user.Type(each.field, each.name);
        user.Cell(1, "Item", "Delivery");
        user.Cell(1, "Amount", "40");
        ScriptThread::Step([] {  // typed, it would be kept for all
            EXPECT_EQ(FrontForm()->GetTransaction()->GetCurrencyHelper()->SetExchangeRate(1.25f), kOk);
        });
        user.Click("Save & Close");
        Open(each.follows);
        user.Type(each.field, each.name);
        if (!user.Message().empty()) user.Answer("Yes");
        user.Click("1");
        user.Click("OK");
        if (each.follows == TVIEW_INVOICE) user.Click("OK");  // all of it
        user.Expect("Exchange Rate 1 EUR =", "1.25");
        // With another day the rate could be looked up anew, and the company has none of its own;
        // the 1.25 of the order has to stay.
        user.Type("Date", DateToString(DateAdd(GetSystemDate(), -1)).c_str());
        user.Expect("Exchange Rate 1 EUR =", "1.25");
        user.Close();
        if (!user.Message().empty()) user.Answer("No");
    }
}

}  // namespace
