// Expiry dates of serial and lot numbers: asked for where they are missing, the same for the same number, and
// a line for each.

#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/screen/screenengine/linetable.h"
#include "src/framework/transactionform.h"
#include "tests/framework/itemlinestest.h"

namespace {

// Buys paint under serial or lot numbers with known dates, enters those numbers in other windows,
// and compares the dates on the lines with the stored ones. The fixture turns expiration dates on
// for purchases and sales, but each test chooses lots or serial numbers itself, before it buys
// anything. Buy gives the numbers their dates, OpenItems and Enter play the user, and StoredDate
// or the transaction's own lines show the outcome. Settings are changed before the window that is
// to obey them opens. Windows that are only looked at are dropped unsaved, so the next one starts
// from the same stock.
struct ExpiryTest : ItemLinesTest {
    void SetUp() override {
        ItemLinesTest::SetUp();
        UseExpirationDates();
        NumberPrefs().SetExpirationDatePurchases(true);
        NumberPrefs().SetExpirationDateSales(true);
    }
    // The day comes first for CreateDate and the month second, so Day(1) is what a cell shows as
    // 06/01/2027.
    static DateType32 Day(int32_t day) { return CreateDate(day, 6, 2027); }
    // Sets numbers and date on the line object itself, not through cells, so the tests' questions
    // about dates play no part here. All numbers of one call get the same date; numbers with
    // different dates need a call each. An empty DateType32 leaves a number known but undated.
    void Buy(const char* quantity, const std::string& numbers, DateType32 expires) {
        Save(TVIEW_BILL, 1, {{paint, quantity, ""}}, [=](CItemTarget& line) {
            line.SetSerialNumber(numbers.c_str());
            line.SetExpirationDate(expires);
        });
    }
    // Asks by the item's record number, past any open form, so it tells what is stored even while
    // a window shows something else.
    DateType32 StoredDate(const char* number) const {
        return SerialNumberQueries::GetExpirationDateGivenItemNumberSerialNumber(
            std::to_string(paint.GetRecNum()).c_str(), number);
    }
    // "2 A,C 06/01/2027" a line
    static std::string Numbers(const CTransaction& transaction) {
        // Rows are read until GetItemTarget gives null. Quantities keep their sign, so two pieces
        // sold read -2, and an empty date leaves just the blank before it, as in "-3 A,C,B ".
        std::string text;
        for (int32_t row = 0; const CItemTarget* line = transaction.GetItemTarget(row); ++row) {
            text += (row ? "; " : "") + std::string(Money2Str(line->GetQuantity()).c_str()) + " " +
                    line->GetSerialNumber().c_str() + " " +
                    DateToString(line->GetExpirationDate(), 4).c_str();
        }
        return text;
    }
};

TEST_F(ExpiryTest, AMissingDateIsAskedForWhereTheCompanyWantsIt) {
    UseLots();
    NumberPrefs().SetExpirationDatesMandatory(true);
    // L1 becomes a known lot without a date, which is what each window below has to notice.
    Buy("10", "L1", DateType32());
    const std::string empty = "Expiration Date: The expiration date is empty.";
    const std::string ofSale = empty + " Choose a number whose date is known, or enter the date.";
    // The bill and the check give the plain message, the cash sale adds a hint. Only the first
    // entry spells out std::pair: the element type is deduced from it, and the bare braces follow.
    for (auto [view, message] :
         {std::pair(TVIEW_BILL, empty), {TVIEW_CHECK, empty}, {TVIEW_CASHSALE, ofSale}}) {
        OpenItems(view);
        Enter(1, "Paint", "1", "L1");
        EXPECT_EQ(Leave(1), message);
        // Changing another cell makes the second leaving one of an edited line; the date is still
        // missing, yet the question does not come back.
        user.Cell(1, "Description", "Blue");
        EXPECT_EQ(Leave(1), "");  // once is enough
        Drop();
    }
    OpenItems(TVIEW_ITEMRECEIPT);
    Enter(1, "Paint", "1", "L1");
    const std::string required = "Expiration Date Missing: This item needs an expiration date.";
    // Unlike the windows above, the item receipt repeats its message at each leaving, until the
    // date is typed.
    EXPECT_EQ(Leave(1), required);
    EXPECT_EQ(Leave(1), required);
    user.Cell(1, "Expiration Date", "6/1/2027");
    EXPECT_EQ(Leave(1), "");
    Drop();

    // Dates are still mandatory here, but with dates for purchases turned off the receipt no
    // longer wants one.
    NumberPrefs().SetExpirationDatePurchases(false);
    OpenItems(TVIEW_ITEMRECEIPT);
    Enter(1, "Paint", "1", "L1");
    EXPECT_EQ(Leave(1), "");
}

TEST_F(ExpiryTest, ALotHasOneDate) {
    UseLots();
    Buy("10", "L1", Day(1));
    UseSites();  // a bill takes a lot once for each
    // Leaves the quantity alone and gives the site before the lot. Cell rows count from 1, while
    // GetItemTarget counts from 0.
    auto enter = [this](int row, const char* site, const char* lot) {
        user.Cell(row, "Item", "Paint");
        user.Cell(row, "Site", site);
        user.Cell(row, NumbersColumn(), lot);
    };
    // The order of the answers matters: keeping leaves Day(1) stored, so the second round again
    // finds 06/01/2027 in its third row. The other way round it would find Day(9).
    for (auto [answer, expected] :
         {std::pair("Keep the Stored Date", Day(1)), {"Use the New Date", Day(9)}}) {
        CTransactionForm* form = OpenItems(TVIEW_BILL);
        enter(1, "Store", "L1");
        enter(2, "Store", "L2");
        // The lower case l1 is the same lot as L1, so the line is filled with the stored date and
        // a different one raises the question.
        enter(3, "Shop", "l1");
        user.ExpectCell(3, "Expiration Date", "06/01/2027");
        user.Cell(3, "Expiration Date", "6/9/2027");
        user.ExpectMessage("Paint: the lot number l1 is known with another expiration date.");
        user.Answer(answer);
        // The answer is stored at once, before the bill is saved, and reaches both lines of the
        // lot, targets 0 and 2. The line of L2 between them stays undated.
        EXPECT_EQ(StoredDate("L1"), expected);
        for (int32_t row : {0, 2})
            EXPECT_EQ(form->GetTransaction()->GetItemTarget(row)->GetExpirationDate(), expected);
        EXPECT_TRUE(form->GetTransaction()->GetItemTarget(1)->GetExpirationDate().IsZero());
        // The first date of a lot is nobody's mistake.
        enter(4, "Shop", "L2");
        // L2 was never bought, so there is no stored date to disagree with, and Day(5) passes to
        // the other line of the lot without a question. It lives in this window only: the second
        // round finds L2 undated again.
        user.Cell(2, "Expiration Date", "6/5/2027");
        EXPECT_EQ(user.Message(), "");
        EXPECT_EQ(form->GetTransaction()->GetItemTarget(3)->GetExpirationDate(), Day(5));
        Drop();
    }
}

TEST_F(ExpiryTest, ADateThatCannotBeStoredIsNotShown) {
    UseLots();
    Buy("10", "L1", Day(1));
    CTransactionForm* form = OpenItems(TVIEW_BILL);
    Enter(1, "Paint", "1", "L1");
    // The trigger is laid after the purchase, whose own date had to be stored first. It refuses
    // insertions into number_date but no deletions, which the end of the test relies on.
    ScriptThread::Step([] {
        EXPECT_TRUE(Sql("CREATE TEMP TRIGGER refuse BEFORE INSERT ON number_date "
                        "BEGIN SELECT RAISE(ABORT, 'refused'); END")
                        .Run());
    });
    user.Cell(1, "Expiration Date", "6/9/2027");
    user.Answer("Use the New Date");
    // The user has agreed to the new date, but the insertion fails. The line must then go back to
    // Day(1), or the window would show a date that no other window finds.
    user.ExpectMessage("couldn't be stored just now");
    user.Answer("OK");
    EXPECT_EQ(form->GetTransaction()->GetItemTarget(0)->GetExpirationDate(), Day(1));
    EXPECT_EQ(StoredDate("L1"), Day(1));
    user.Cell(1, "Expiration Date", "");  // taking the date away is no insertion
    user.Answer("Use the New Date");
    EXPECT_EQ(user.Message(), "");
    EXPECT_TRUE(StoredDate("L1").IsZero());
}

TEST_F(ExpiryTest, ThirtyNumbersWithThreeDatesAreThreeLines) {
    UseSerialNumbers();
    std::set<std::string> all;
    std::string typed;
    for (int n = 0; n < 30; ++n) {
        const std::string number = "N" + std::to_string(n);
        // The remainder spreads the dates evenly: N0, N3 up to N27 get Day(1), N1, N4 up to N28
        // get Day(2), and N2, N5 up to N29 get Day(3), ten numbers each.
        Buy("1", number, Day(1 + n % 3));
        all.insert(number);
        // The text ends in a separator, which must not count as a thirty-first, empty number.
        typed += number + ", ";
    }
    // The credit memo comes last because it needs an invoice that is really saved and sells all
    // thirty numbers. The other windows are dropped, so they leave the stock as it was.
    for (TViewType view : {TVIEW_INVOICE, TVIEW_SALESORDER, TVIEW_BILLREFUND, TVIEW_CREDMEMO}) {
        if (view == TVIEW_CREDMEMO)  // only what was sold comes back
            Save(TVIEW_INVOICE, 2, {{paint, "-30", ""}},
                 [&](CItemTarget& line) { line.SetSerialNumber(typed.c_str()); });
        CTransactionForm* form = OpenItems(view);
        Enter(1, "Paint", "30", typed.c_str());
        const CTransaction& transaction = *form->GetTransaction();
        ASSERT_EQ(transaction.GetItemTargetCount(), 3);
        // The price of the first line serves for the total below: thirty times this price must
        // come out, so the split neither adds nor loses money.
        const BalType price = transaction.GetItemTarget(0)->GetUnitPrice();
        std::set<std::string> found;
        for (int32_t row = 0; row < 3; ++row) {
            const CItemTarget& line = *transaction.GetItemTarget(row);
            // Sales count negative and the credit memo positive, but each line takes ten of the
            // thirty.
            EXPECT_EQ(Money2Str(line.GetQuantity()), view == TVIEW_CREDMEMO ? "10" : "-10");
            EXPECT_EQ(line.GetExpirationDate(), Day(1 + row));
            for (const Util::TString& number : SplitNumbers(line.GetSerialNumber())) {
                EXPECT_EQ(StoredDate(number), Day(1 + row));
                found.insert(number.c_str());
            }
        }
        // Gathered over all three rows, the numbers must be the ones bought: none lost in the
        // split and no stranger among them.
        EXPECT_EQ(found, all);
        EXPECT_EQ(transaction.GetItemTotal(),
                  BalMultiply(String2Qnty(view == TVIEW_CREDMEMO ? "30" : "-30"), Qnty2Bal(price)));
        // The table on the screen has to follow the split as well, not just the transaction behind
        // it.
        EXPECT_EQ(TableGetLastActiveRow(ItemsOf(form)), 3);
        Drop();
    }
}

// There are as many units as numbers, also for who is warned of missing ones.
TEST_F(ExpiryTest, OneDateNeedsNoOtherLine) {
    UseSerialNumbers();
    NumberPrefs().SetSerialNumberBlankWarn(true);
    Buy("2", "A, B", Day(1));
    Buy("1", "C", Day(2));
    CTransactionForm* form = OpenItems(TVIEW_INVOICE);
    // Three pieces are typed with two numbers, and the numbers win: the quantity becomes -2. The
    // double blank between them is dropped too.
    Enter(1, "Paint", "3", "A,  B");
    EXPECT_EQ(Numbers(*form->GetTransaction()), "-2 A,B 06/01/2027");
    // C has another date and goes to a second line with one piece, while A and B stay together
    // although C was typed between them.
    user.Cell(1, NumbersColumn(), "A, C, B");
    EXPECT_EQ(Numbers(*form->GetTransaction()), "-2 A,B 06/01/2027; -1 C 06/02/2027");
}

TEST_F(ExpiryTest, TheLinesComeToWhatWasEntered) {
    UseSerialNumbers();
    for (int n = 1; n <= 3; ++n) Buy("1", ("N" + std::to_string(n)).c_str(), Day(n));
    CTransactionForm* form = OpenItems(TVIEW_INVOICE);
    Enter(1, "Paint", "3", "");
    // The amount is set while the line is still whole; the numbers typed next break it into three.
    ScriptThread::Step([&] { form->GetTransaction()->GetItemTarget(0)->SetAmount(String2Bal("-100.00")); });
    user.Cell(1, NumbersColumn(), "N1, N2, N3");
    std::string amounts;
    for (int32_t row = 0; row < 3; ++row)
        amounts +=
            Money2Str(form->GetTransaction()->GetItemTarget(row)->GetAmount()).c_str() + std::string(" ");
    // A hundred by three is 33.33 with a cent left over. The first line takes that cent, so 33.34
    // + 33.33 + 33.33 is 100.00 again.
    EXPECT_EQ(amounts, "-33.34 -33.33 -33.33 ");
}

// One of a dozen is a whole piece on a line that counts in dozens.
TEST_F(ExpiryTest, EachLineHasWholePieces) {
    UseSerialNumbers();
    Buy("2", "A, C", Day(1));
    Buy("1", "B", Day(2));
    CTransactionForm* form = OpenItems(TVIEW_INVOICE);
    Enter(1, "Paint", "1", "");
    ScriptThread::Step([&] {
        CUnit dozen;
        dozen.SetName("dozen");
        dozen.SetParentRecNum(metre.GetParentRecNum());
        // With twelve base units to the dozen, two pieces are 2/12 of the line's unit, 0.1666
        // without end. The quantities must still read exactly -2 and -1 and not carry a rounded
        // remainder.
        dozen.SetBaseUnits(String2Qnty("12"));
        ASSERT_TRUE(dozen.Save());
        EXPECT_EQ(form->GetTransaction()->GetItemTarget(0)->SetUnit(dozen), kOk);
    });
    user.Cell(1, NumbersColumn(), "A, B, C");
    EXPECT_EQ(Numbers(*form->GetTransaction()), "-2 A,C 06/01/2027; -1 B 06/02/2027");
}

// --- When a further line can't be had ---

class FullLine : public CPurchaseItemTarget {
  public:
    using CPurchaseItemTarget::CPurchaseItemTarget;
    // The first line, row 0, takes any number and each later one refuses. The row is looked up at
    // each call, so the answer follows the line's present place.
    HRESULT ValidateSerialNumber(const Util::TString&) const override {
        return GetTransaction()->GetTargetRow(this) > 0 ? kErrNotEditable : kOk;
    }
};
class FullTransaction : public CBillRefund {
  public:
    explicit FullTransaction(TEditTag* edit) : CBillRefund(edit) {}

  protected:
    // Only item lines are replaced; lines of other groups are made as in any bill refund.
    CTarget* NewTarget(TargType* line, LineGroup group) override {
        return group == LineGroup::kItems ? new FullLine(this, line) : CBillRefund::NewTarget(line, group);
    }
};

TEST_F(ExpiryTest, NumbersStayWhereNoLineTakesThem) {
    UseSerialNumbers();
    Buy("2", "A, C", Day(1));
    Buy("1", "B", Day(2));
    // The special class is registered just for the opening of this one window. The usual class is
    // put back right after, so that later tests don't get lines that refuse numbers.
    TransactionKind::Of<FullTransaction>({TVIEW_BILLREFUND});
    CTransactionForm* form = OpenItems(TVIEW_BILLREFUND);
    TransactionKind::Of<CBillRefund>({TVIEW_BILLREFUND});
    Enter(1, "Paint", "3", "A, B, C");
    // B has another date and would need a second line, which refuses it. So B returns to the first
    // line, behind A and C, the quantity stays at three, and the line shows no date because its
    // numbers disagree.
    user.ExpectMessage("stay where they are:\nB");
    user.Answer("OK");
    EXPECT_EQ(Numbers(*form->GetTransaction()), "-3 A,C,B ");
}

TEST_F(ExpiryTest, DatesOfNewNumbersAreKeptUntilTheSave) {
    UseSerialNumbers();
    Buy("2", "A, B", Day(1));
    CTransactionForm* form = OpenItems(TVIEW_BILLREFUND);
    std::map<Util::TString, bool> marks;
    Util::TString updated;
    auto update = [&](const char* numbers, const char* before) {
        ScriptThread::Step([&, numbers, before] {
            updated = form->UpdateSNExpDateMap(paint, numbers, "", before, marks, nullptr, true);
        });
    };
    // A reference to the transaction's own map, so later checks see what the form has written into
    // it.
    auto& dates = *form->GetTransaction()->GetSNExpDateMap(paint.GetRecNum());
    // The same numbers as before, but for their case, are no change: the text comes back as it was
    // and no date is noted.
    update("A, X", "a, x");
    EXPECT_EQ(updated, "A, X");
    EXPECT_TRUE(dates.empty());
    // B gets a date other than its stored Day(1), and C is not among the numbers of the next call.
    // Both entries must survive it.
    dates["B"] = Day(7);
    dates["C"] = Day(8);
    update("A, B, X", "");
    user.ExpectCell(2, "Expiration Date", "06/07/2027");  // in the quick view
    user.Click("OK");
    EXPECT_EQ(updated, "A, B, X");
    // A is filled in from the stored date, B keeps Day(7) over the stored one, C is left alone,
    // and the unknown X gets an empty date.
    EXPECT_EQ(dates, (std::map<Util::TString, DateType32>{
                         {"A", Day(1)}, {"B", Day(7)}, {"C", Day(8)}, {"X", DateType32()}}));

    // A date given to the line itself is the last word.
    auto giveDate = [form](int32_t row, DateType32 date) {
        ScriptThread::Step([=] {
            CItemTarget* line = form->GetTransaction()->GetItemTarget(row);
            line->SetExpirationDate(date);
            form->HandleExpDateUpdateError(line, row);
        });
    };
    user.Type("Vendor", "Ashford Timber");
    Enter(1, "Paint", "1", "X");
    giveDate(0, Day(20));
    Enter(2, "Paint", "1", "C");
    giveDate(1, Day(21));
    user.Click("Save && Close");
    // X was empty in the map and C had Day(8), but the dates of their lines are stored. B stands
    // on neither line, and still its Day(7) from the map replaces the stored Day(1).
    EXPECT_EQ(StoredDate("X"), Day(20));
    EXPECT_EQ(StoredDate("C"), Day(21));
    EXPECT_EQ(StoredDate("B"), Day(7));
}

}  // namespace
