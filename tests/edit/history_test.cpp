// What a transaction is linked to, as its history window shows it.

#include <algorithm>
#include <filesystem>

#include "host/books/catalogmodel/currency.h"
#include "host/books/hostservices/frame.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/baseruntime/memory.h"
#include "host/program/apphost/application.h"
#include "host/program/desktop/desktop.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/thist.h"
#include "src/edit/thistinfo.h"
#include "src/edit/thistlist.h"
#include "src/edit/thistprint.h"
#include "tests/edit/testpayment.h"

namespace {

// Records transactions with links between them and checks the history built from those links: as
// loaded data, as a window, and as a printed header. Save turns an Entry into a stored transaction
// for the customer Miller, and ShowHistory opens the window for its source line. The desktop is
// started once for the whole suite, while the application starts before the books are opened for
// each test and ends after it. The last test needs none of this and works on columns alone.
struct HistoryTest : PaymentTest {
    CName miller;

    static void SetUpTestSuite() { ScriptThread::Step(&Desktop::Start); }
    static void TearDownTestSuite() { ScriptThread::Step(&Desktop::Stop); }
    void SetUp() override {
        StartApplication();
        PaymentTest::SetUp();
        miller.SetName("Miller");
        ASSERT_TRUE(miller.Save());
    }
    void TearDown() override {
        ScriptThread::Step([] { EXPECT_TRUE(EndApplication()); });
    }

    // The defaults describe a plain invoice over 100.00, so a test names only what differs.
    struct Entry {
        TViewType view = TVIEW_INVOICE;
        const char* amount = "100.00";
        const char* number = "";
        uint32_t linked = 0;  // the transaction
        LinkTypeType kind = kLinkPayment;
        int32_t day = 1;
        float rate = 1;
        CCurrency currency = {};
    };
    uint32_t Save(const Entry& entry) {
        TransTag trans;
        Fill(trans, checking, savings, entry.amount);
        trans.GetMaster()->SetView(entry.view);
        trans.GetMaster()->SetDate(CreateDate(entry.day, 3, 2026));
        trans.GetMaster()->SetCurrency(entry.currency);
        trans.GetMaster()->SetExchangeRate(entry.rate);
        // The amounts are set again from the foreign amount after currency and rate are in place,
        // for both lines so that they stay balanced.
        for (int32_t n : {0, 1}) trans.GetTarget(n)->SetAllAmounts(trans.GetTarget(n)->GetForeignAmount());
        TargType& line = *trans.GetTarget(0);
        line.SetName(miller);
        line.SetDocument(entry.number);
        line.SetDueDate(CreateDate(31, 3, 2026));
        if (entry.linked) {
            // An Entry names a transaction, but links go from line to line, so the number is
            // translated here.
            line.SetLinkedLine(LineOf(entry.linked));
            line.SetLinkType(entry.kind);
        }
        EXPECT_NE(trans.Record(nullptr), 0);
        return trans.GetMaster()->GetRecNum();
    }
    void ShowHistory(uint32_t recNum, TViewType view = TVIEW_INVOICE) {
        ScriptThread::Step([=] { EXPECT_TRUE(DoTransHistory(LineOf(recNum), nullptr, view)); });
    }
};

std::vector<std::string> Row(int32_t row) {
    std::vector<std::string> texts;
    ScriptThread::Step(
        [&] { texts = ListTexts(FormWinGetObjHandle(FrontFormWindow(), 7706), kListRow, row); });
    return texts;
}

TEST_F(HistoryTest, ListsPaymentsAndGoesToOne) {
    const uint32_t invoice = Save({.number = "71"});
    const uint32_t payment =
        Save({.view = kPaymentView, .amount = "60.00", .number = "4711", .linked = invoice, .day = 5});
    Save({.view = TVIEW_CREDMEMO, .amount = "15.00", .linked = invoice, .kind = kLinkCreditMemo, .day = 6});
    ShowHistory(invoice);
    // The last column runs down the open balance: 100.00 less 60.00 is 40.00, and less 15.00 is
    // 25.00. The credit memo has no number, so its row has one text less.
    EXPECT_THAT(Row(0), testing::ElementsAre("Transaction", "03/05/2026", "4711", "-60.00", "40.00"));
    EXPECT_THAT(Row(1), testing::ElementsAre("Credit Memo", "03/06/2026", "-15.00", "25.00"));
    user.Expect("Customer", "Miller");
    user.Expect("Amount", "100.00");

    user.Click("Print");
    EXPECT_TRUE(std::filesystem::exists(PathOf("Invoice Information.pdf")));

    // Somebody deletes the payment while it is listed.
    ScriptThread::Step([=] {
        TransTag trans;
        TransTag* read = &trans;
        ASSERT_TRUE(TransTag::ReadTrans(payment, &read));
        EXPECT_TRUE(trans.Delete(nullptr));
    });
    // The list still shows the deleted payment, so it can be chosen. Going to it must end in a
    // message and a fresh list, where only the credit memo counts: 100.00 less 15.00 is 85.00.
    user.Click("4711");
    user.Click("Go To");
    user.ExpectMessage("deleted");
    user.Answer("OK");
    EXPECT_THAT(Row(0), testing::ElementsAre("Credit Memo", "03/06/2026", "-15.00", "85.00"));
    user.Close();
    EXPECT_EQ(FrontFormWindow(), nullptr);
}

TEST_F(HistoryTest, CountsInTheCurrencyOfTheTransaction) {
    const uint32_t invoice = Save({.rate = 1.5f});
    Save({.view = kPaymentView, .amount = "60.00", .linked = invoice, .rate = 2});
    const auto paid = THistLoadInfo(LineOf(invoice), TVIEW_INVOICE);
    ASSERT_NE(paid, nullptr);
    // The rates of 1.5 and 2 must not enter here: 100.00 less 60.00 is 40.00 in the currency of
    // the transaction.
    EXPECT_EQ(paid->openBalance, Money("40.00"));
    EXPECT_EQ(paid->links.at(0).runningBalance, Money("40.00"));

    CCurrency euro;
    euro.SetName("Euro");
    euro.SetCode("EUR");
    euro.SetSymbol("€");
    ASSERT_TRUE(euro.Save());
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    const uint32_t deposit = Save({.view = TVIEW_DEPOSIT, .currency = euro});
    const auto info = THistLoadInfo(LineOf(deposit), TVIEW_DEPOSIT, true);
    // Switched off right after loading, so that the setting doesn't reach other tests.
    PrefGetPrefHandle()->SetUseMultiCurrency(false);
    info->printList = 15545;
    char* header = THistPrintProc(info.get(), kPrintHeader, 0, 0);
    EXPECT_THAT(header, testing::HasSubstr("€100.00")) << "the name has another currency";
    // The text belongs to the caller and must go back to the memory manager that it came from.
    Util::GetMemoryManager()->Free(header);
}

TEST_F(HistoryTest, PrintsWhatMattersOfEachKind) {
    // The third and fourth fields depend on the kind of transaction. The deposit has no such
    // fields but shows amounts: $0.00 is used, and so the full -$100.00 is left.
    const struct {
        TViewType view;
        int16_t printList;
        const char* header;
    } cases[] = {
        {TVIEW_APPPAY, 15542, "Miller|03/01/2026| |17|$100.00| "},            // paid by, number
        {TVIEW_BILLCHECK, 15547, "Miller|03/01/2026|Checking|17|$100.00| "},  // paid from, number
        {TVIEW_BILL, 15546, "Miller|03/01/2026|03/31/2026|17|$100.00| "},     // date due, number
        {TVIEW_DEPOSIT, 15545, "03/01/2026|$0.00|-$100.00|-$100.00| "},       // used, and what is left
    };
    for (const auto& each : cases) {
        const uint32_t recNum = Save({.view = each.view, .number = "17"});
        const auto info = THistLoadInfo(LineOf(recNum), each.view, true);
        info->printList = each.printList;
        char* header = THistPrintProc(info.get(), kPrintHeader, 0, 0);
        std::string shown = header;
        // The fields are separated by the character 31, which is made visible here for comparison.
        std::ranges::replace(shown, char(31), '|');
        EXPECT_EQ(shown, each.header);
        Util::GetMemoryManager()->Free(header);
    }
}

TEST_F(HistoryTest, GoesFromAPaymentToTheTransferThatItPaid) {
    const uint32_t transfer = Save({.view = TVIEW_TRANSFER});
    const uint32_t payment = Save({.view = TVIEW_APPPAY, .linked = transfer});
    ShowHistory(payment, TVIEW_APPPAY);
    // The list has the focus when the window opens, so Enter goes to the transfer without a click.
    user.Press(kKeyEnter);  // in the list, on its first row
    user.Expect("Transfer Amount", "100.00");
    user.Close();
    // One Close was enough, so the history had already closed when the transfer opened.
    EXPECT_EQ(FrontFormWindow(), nullptr) << "the history has made way";
}

TEST_F(HistoryTest, EveryKindHasAWindowThatFitsItsFields) {
    const uint32_t charge = Save({});
    for (int32_t view = 1; view < TVIEW_TOTVIEWS; ++view) {
        // Not each view has a history; those without one are passed over. The others are linked to
        // the charge, so that their history has something to show.
        if (!THistAvailable(TViewType(view))) continue;
        const uint32_t recNum = Save({.view = TViewType(view), .linked = charge, .kind = kLinkBillCheck});
        ShowHistory(recNum, TViewType(view));
        ASSERT_NE(FrontFormWindow(), nullptr) << view;
        user.Close();
    }
}

TEST_F(HistoryTest, TellsWhenThereIsNone) {
    const uint32_t alone = LineOf(Save({}));
    EXPECT_FALSE(DoTransHistory(0, nullptr, TVIEW_INVOICE));
    EXPECT_FALSE(DoTransHistory(alone, nullptr, TVIEW_INVOICE));
    // The last argument asks for the information even without links. With nothing paid, the whole
    // 100.00 is open.
    const std::unique_ptr<THistInfo> forced = THistLoadInfo(alone, TVIEW_INVOICE, true);
    ASSERT_NE(forced, nullptr);
    EXPECT_EQ(forced->openBalance, Money("100.00"));
}

TEST(HistoryColumns, ShareTheRoomOrKeepTheirWidths) {
    THistInfo info;
    const THistColumn column{kHistDate, true, 0, 0, 100, 1, ""};
    info.columns = {column, column};
    FormObjTag list;
    auto widths = [&](int32_t room, bool stretches) {
        for (THistColumn& each : info.columns) each.stretches = stretches;
        // The list is made wider by a scroll bar, so that room is what remains for the columns.
        // The 1 is taken off because the right edge belongs to the rectangle.
        list.rect = {0, 0, room + KXGetSystemMetrics()->scrollBarWidth - 1, 100};
        THistFitColumns(info, list);
        return std::pair(info.columns[0].pixelWidth, info.columns[1].pixelWidth);
    };
    EXPECT_EQ(widths(203, true), std::pair(int16_t(100), int16_t(100)));
    EXPECT_GT(widths(400, true).first, 190);
    // The call before left both columns wider than 190, so getting 100 again shows that the widths
    // are worked out from the column's own width and not from the last result.
    EXPECT_EQ(widths(2, true), std::pair(int16_t(100), int16_t(100))) << "too narrow for any";
    EXPECT_EQ(widths(400, false), std::pair(int16_t(100), int16_t(100))) << "none stretches";
}

}  // namespace
