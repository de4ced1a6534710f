// What serves payments and receipts that are edited without a transaction object.

#include "host/books/commonkit/containers.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/tedit.h"
#include "src/framework/module.h"
#include "src/payables/purchpmt.h"
#include "src/paybills/discounts.h"
#include "tests/paybills/paybillstest.h"
#include "tests/support/putaway.h"

namespace {

// Sets up by hand the record that is otherwise kept for a payment being edited. Target 0 is the
// payment's own side and the count leaves it out, so the total of 1 set here means targets 0 and
// 1.
struct EditRecord : PayBills {
    TEditTag* edit = nullptr;

    void SetUp() override {
        PayBills::SetUp();
        edit = AllocTEdit(kFeatureOrdinary);
        edit->t = new TransTag;
        edit->type = kEditNew;
        edit->view = TVIEW_BILLCHECK;
        SetTotTargets(&edit->t, 1);
    }
    void TearDown() override {
        // The window was given this record, so it has to be gone before the record is freed.
        if (FrontFormWindow())
            ScriptThread::Step([] { SendMessageA(FrontFormWindow()->handle, kWmCloseNow, 0, 0); });
        FreeTEdit(edit);
        PayBills::TearDown();
    }
    void List(std::initializer_list<uint32_t> transactions) {
        TCritType criteria;
        criteria.records = SetCreate(4, 4);
        for (uint32_t recNum : transactions) SetAddElem(criteria.records, recNum);
        criteria.views.Add(TVIEW_BILL);
        criteria.side = TCritType::kCredits;
        const auto hear = [](TxListTag*, TxListProcMsgTag, int64_t, int64_t) -> int64_t { return 0; };
        // The rows are given the size of BillPmtRowTag, so that a test can later build that type
        // in place.
        ASSERT_EQ(CreateTxList(&criteria, hear, nullptr, nullptr, nullptr, sizeof(BillPmtRowTag), 0,
                               &edit->txList, nullptr),
                  kOk);
    }
    static uint32_t FirstLineOf(uint32_t recNum) {
        TransTag stored;
        TransTag* read = &stored;
        EXPECT_TRUE(TransTag::ReadTrans(recNum, &read));
        return stored.GetTarget(0)->GetRecNum();
    }
};

TEST_F(EditRecord, DiscountsShareOneLineAndEachIsLinkedToItsBill) {
    const CAccnt payables = AccountNamed("Accounts Payable"), discounts = AccountNamed("Discounts");
    for (const auto& [bill, amount] : {std::pair(large, "20"), std::pair(small, "8")}) {
        ASSERT_TRUE(AddDiscountToPayment(edit, FirstLineOf(bill), String2Bal(amount), payables, discounts,
                                         VendorNamed("Ash"), "", kLinkVendorDiscount, nullptr, CClass()));
    }
    ASSERT_EQ(edit->t->GetNumTargets(), 4);
    // The discounts post as one line of -28, and targets 3 and 4 tie the parts of 20 and 8 to
    // their bills, which makes four with the original one.
    EXPECT_EQ(edit->t->GetTarget(2)->GetAmount(), String2Bal("-28"));
    EXPECT_EQ(edit->t->GetTarget(4)->GetAmount(), String2Bal("8"));
    RemoveDiscountsFromPayment(edit->t);
    EXPECT_EQ(edit->t->GetNumTargets(), 1);
}

TEST_F(EditRecord, AnOrderThatTheLastLineStillUsesStaysLinked) {
    List({large, small});
    SetTotTargets(&edit->t, 3);
    for (const auto& [line, order] : {std::pair(1, large), std::pair(2, small), std::pair(3, large)}) {
        edit->t->GetTarget(line)->SetLinkedLine(FirstLineOf(order));
        edit->t->GetTarget(line)->SetIsReceipt(true);
    }
    // Rows 1 to 2 go, but row 3 still points at the same bill as row 1, so the list must live on.
    // Once row 3 goes too, nothing uses the list and the pointer is cleared.
    PurchRemoveRowsReceiptLinks(edit, 1, 2);
    EXPECT_TRUE(PurchPoAgainstOrder(edit));
    EXPECT_NE(edit->txList, nullptr);
    PurchRemoveRowsReceiptLinks(edit, 1, 3);
    EXPECT_EQ(edit->txList, nullptr);
}

TEST_F(EditRecord, TheTableOfBillsSetsThePaymentsAmount) {
    constexpr int16_t kLayout = 477;
    List({birch});
    auto& bill = *static_cast<BillPmtRowTag*>(edit->txList->GetRow(0));
    const ItemInTxListTag head = bill;
    // The head of the row is copied out first, because building the full row on the spot starts
    // its members afresh, and is then put back into the new object.
    static_cast<ItemInTxListTag&>(*new (&bill) BillPmtRowTag) = head;
    bill.billAmount = bill.amountDue = String2Bal("-250");
    edit->bits.word1 |= kEditHasBillList;
    // Static for two reasons: bind captures nothing yet names it, and the window that shows it is
    // closed in TearDown, after the test's own variables are gone.
    static Util::TString nothing;
    ScriptThread::Step([&] {
        const auto bind = [](const FormObjTag& object) {
            return object.type == ObjectType::kTable ? FieldEntry::Table(0, &BillPmtTableProc)
                                                     : FieldEntry{kFieldTextShown, &nothing};
        };
        const auto silent = [](FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t,
                               int64_t) -> int64_t { return 0; };
        FormWinCreate(GetTabrixInstance(), kLayout, silent, nullptr, nullptr, edit, 0, nullptr,
                      FieldsOfLayout(GetTabrixInstance(), kLayout, bind));
    });
    const TargType& source = *edit->t->GetTarget(0);
    user.Cell(1, "Pay", "Yes");
    EXPECT_EQ(source.GetAmount(), String2Bal("-250"));
    // 300 is more than the 250.00 due and is refused; the 100 after it reaches the source as -100.
    user.Cell(1, "Amt. Paid", "300");
    Refused("more than is due");
    user.Cell(1, "Amt. Paid", "100");
    EXPECT_EQ(source.GetAmount(), String2Bal("-100"));
    user.Cell(1, "Pay", "No");
    // Unticking has to let go of the bill's lock as well.
    EXPECT_EQ(bill.lock, nullptr);
}

}  // namespace
