// What the stamps of a sales form say: the last payment, and whether it is past due.

#include "src/framework/stamps.h"

#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/program/desktop/desktop.h"
#include "src/framework/transactionform.h"
#include "tests/support/billtest.h"
#include "tests/support/plaintransfer.h"

namespace {

struct StampsTest : BillTest {
    CTransaction* invoice = nullptr;

    void SetUp() override {
        BillTest::SetUp();
        invoice = Open(TVIEW_INVOICE)->GetTransaction();
    }
    // A payment of the invoice that is open.
    void Pay(const char* amount, DateType32 date) {
        TransTag payment;
        Fill(payment, sales, checking, amount);
        payment.GetMaster()->SetView(TVIEW_APPPAY);
        payment.GetMaster()->SetDate(date);
        payment.GetTarget(1)->SetTargToLink(invoice->GetSourceTargRecNum(), nullptr, TVIEW_INVOICE);
        payment.GetTarget(1)->SetLinkType(kLinkPayment);
        EXPECT_NE(payment.Record(nullptr), 0);
    }
    std::string LastPayment() const {
        Util::TString date;
        TxnUtilGetLatestPaymentDateString(invoice, date);
        return date.c_str();
    }
};

TEST_F(StampsTest, TheLatestPaymentCounts) {
    user.Type("Customer:Job", "Miller");
    user.Cell(1, "Item", "Delivery");
    user.Click("Save");
    ASSERT_NE(invoice->GetRecNum(), 0u) << user.Message();
    EXPECT_EQ(LastPayment(), "");
    Pay("5.00", CreateDate(3, 9, 2026));
    Pay("6.00", CreateDate(20, 10, 2026));
    Pay("7.00", CreateDate(1, 10, 2026));
    EXPECT_EQ(LastPayment(), DateToString(CreateDate(20, 10, 2026)).c_str());
}

TEST_F(StampsTest, IsPastDueFromTheDayAfter) {
    auto isPastDue = [this](DateType32 due) {
        ScriptThread::Step([&] { invoice->SetDueDate(due); });
        return TxnUtilIsPastDue(invoice);
    };
    const DateType32 today = GetSystemDate();
    EXPECT_FALSE(isPastDue(today));
    EXPECT_TRUE(isPastDue(DateAdd(today, -1)));
    // Where none was agreed it is due on its date.
    for (int32_t days : {0, -1}) {
        ScriptThread::Step([&] { invoice->SetDate(DateAdd(today, days)); });
        EXPECT_EQ(isPastDue(DateType32()), days < 0);
    }
}

TEST(Stamp, TakesTheDateInItsOwnInk) {
    ScriptThread::Step(&Desktop::Start);
    ScriptThread::Step([] {
        constexpr COLORREF kGround = 0xFFFFFF, kInk = 0x2020C0;
        auto blank = [](int32_t width, int32_t height, COLORREF colour) {
            HostBitmap bitmap;
            bitmap.width = width;
            bitmap.height = height;
            bitmap.pixels.assign(size_t(width * height), colour);
            return bitmap;
        };
        HostBitmap stamp = blank(120, 90, kGround), copy = blank(140, 80, 0);
        stamp.pixels[45 * 120 + 100] = kInk;
        Util::TString date = "12/26/2026";
        HFONT font = TxnUtilGetPaidDateFont(true);
        EXPECT_EQ(TxnUtilGetPaidDateFont(false), font) << "shared";
        EXPECT_TRUE(TxnUtilWriteDateInPAIDBitmap(&stamp, &copy, font, date, true));
        EXPECT_EQ(copy.pixels[139], kGround) << "beyond the stamp";
        EXPECT_EQ(copy.pixels[45 * 140 + 100], kInk);
        const auto written =
            std::ranges::count_if(copy.pixels, [](COLORREF pixel) { return pixel != kGround; });
        EXPECT_GT(written, 100);
        EXPECT_TRUE(std::ranges::all_of(copy.pixels, [](COLORREF pixel) { return (pixel >> 24) == 0; }));
        EXPECT_FALSE(TxnUtilWriteDateInPAIDBitmap(nullptr, &copy, font, date, true));
        TxnUtilDestroyPaidDateFont();
        TxnUtilDestroyPaidDateFont();
    });
    ScriptThread::Step(&Desktop::Stop);
}

}  // namespace
