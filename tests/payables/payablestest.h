/*
 * Gives the tests of purchase windows one fixture that works from two sides: Show, Expense,
 * TakeWhatIsOpen and Save drive the front window as a user does, while Store writes a purchase
 * straight into the books through its object. Show has to come first, since the other window steps
 * act on whatever window is in front. OnHand, Count and IsOrderOpen then ask the books, not the
 * window, what came of it.
 */
#pragma once
// Tests of the windows of bills, checks and card charges, in the small company of BillTest.

#include <gmock/gmock.h>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/markup.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/stock.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/purchaseorder.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/edittrans.h"
#include "src/payables/vendorpurchaseinfo.h"
#include "tests/support/billtest.h"
#include "tests/support/bookrules.h"

using testing::HasSubstr;
using testing::Not;

struct PayablesTest : BillTest {
    void TearDown() override {
        // The audit looks at what the test has left, so it runs before the base fixture is taken
        // down.
        Audit("the test");
        BillTest::TearDown();
    }

    void Show(TViewType view, uint32_t recNum = 0) {
        ScriptThread::Step([=] { EditTrans(recNum, 0, view); });
    }
    uint32_t Save() {
        // Read before the click, because a new transaction has number 0 until it is stored. A
        // stored one asks whether to keep the changes, and that question is answered here.
        const bool isStored = FormWinGetRecNo(FrontFormWindow()) != 0;
        user.Click("Save");
        if (isStored) user.Answer("Yes");
        EXPECT_EQ(user.Message(), "");
        return FormWinGetRecNo(FrontFormWindow());
    }
    void Expense(const char* amount, int row = 1) {
        user.Click("Expenses");
        user.Cell(row, "Account", "Rent");
        user.Cell(row, "1", amount);
    }

    // From the timber merchant, at 20.00 each.
    template <class Kind>
    uint32_t Store(const CItem& item, const char* quantity) {
        return ScriptThread::StepFor([&] {
            Kind* purchase = nullptr;
            Kind::Create(new TXNConfirm, &purchase);
            purchase->SetName(timber);
            purchase->InsertTargetAt(0);
            CItemTarget& line = *purchase->GetItemTarget(0);
            line.SetItem(item);
            line.SetQuantity(String2Qnty(quantity));
            // The amount follows from the quantity: 10 pieces make 200.00.
            line.SetAmount(String2Qnty(quantity) * Money("20.00"));
            purchase->Recalculate();
            EXPECT_EQ(purchase->SaveKeepEditing(true), kOk);
            // Saving keeps the object alive, so the number can still be read; it must be taken
            // before Destroy.
            const uint32_t recNum = purchase->GetRecNum();
            purchase->Destroy();
            return recNum;
        });
    }
    // The vendor is typed, and one of the things that are open with him is taken.
    void TakeWhatIsOpen(const char* row = nullptr) {
        user.Type("Vendor", "Ashford Timber");
        user.Answer("Yes");
        // Without a row, the entry that shows today's date is clicked.
        user.Click(row ? row : DateToString(GetSystemDate()).c_str());
        user.Click("OK");
    }

    static std::string OnHand(const CItem& item) {
        return Money2Str(StockOn(item.GetRecNum(), GetSystemDate()).quantity).c_str();
    }
    static int64_t Count(TViewType view) {
        Sql count("SELECT count(*) FROM master WHERE view = ?");
        return count.With(view).Next() ? count.Int(0) : 0;
    }
    bool IsOrderOpen() const { return CVendorPurchaseInfoUseDQE(timber).HasPOs(TVIEW_ITEMRECEIPT); }
};
