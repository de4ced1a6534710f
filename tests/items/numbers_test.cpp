// Serial and lot numbers: which are on hand and where, when they expire, and who is storing them.

#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storekernel/changelog.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "src/framework/transactionform.h"
#include "tests/items/stocktest.h"

// Stores bills and invoices whose lines carry serial or lot numbers, then asks the queries what is
// left. With prepares the function that Save applies to a line, and OnHand turns the answer into
// text, in the order in which the query gives it. Whether numbers are serials or lots is a setting
// of the whole company, so a test chooses it before it stores anything with numbers. The last
// tests add the limits on stock and a second program in the same books.
struct NumbersTest : StockTest {
    static std::string TextOf(const std::vector<SNForSale>& numbers) {
        std::string text;
        for (const SNForSale& each : numbers) {
            text += (text.empty() ? "" : ", ") + std::string(each.number.c_str()) + " " +
                    Money2Str(each.quantity).c_str();
            // A number without a date has a zero expiry, which is left out of the text.
            if (!each.expiry.IsZero()) text += std::string(" until ") + DateToString(each.expiry, 4).c_str();
        }
        return text;
    }
    static std::string OnHand(const CItem& item, const CSite& site = CSite(), const char* pattern = "%") {
        std::vector<SNForSale> found;
        const std::string key = std::to_string(item.GetRecNum()), at = std::to_string(site.GetRecNum());
        // Without a site the shorter query is used, which looks at all sites together.
        if (site.IsValid()) {
            SerialNumberQueries::GetAvailableSNList(key.c_str(), at.c_str(), pattern, found);
        } else {
            SerialNumberQueries::GetAvailableSNList(key.c_str(), pattern, found);
        }
        return TextOf(found);
    }
    // The lambda copies the pointer and not the text, so the numbers must outlive the call;
    // literals do. A day of 0 means no expiry date, any other is a day in June 2027.
    static std::function<void(CItemTarget&)> With(const char* numbers, const CSite& site = CSite(),
                                                  int32_t expires = 0) {
        return [=](CItemTarget& line) {
            EXPECT_EQ(line.SetSite(site), kOk);
            EXPECT_EQ(line.SetSerialNumber(numbers), kOk);
            if (expires) line.SetExpirationDate(CreateDate(expires, 6, 2027));
        };
    }
};

TEST_F(NumbersTest, ASerialNumberIsWhereItWasPutUntilItIsSold) {
    UseSerialNumbers();
    const uint32_t bill = Save(TVIEW_BILL, 2, {{drill, "3", ""}}, With("S1, S2,S_3", store));
    Save(TVIEW_BILL, 3, {{drill, "1", ""}}, With("T1", shop));
    // Sold as "s2" though bought as "S2": case makes no difference.
    const uint32_t sale = Save(TVIEW_INVOICE, 4, {{drill, "-1", ""}}, With("s2", store));
    EXPECT_EQ(OnHand(drill), "S1 1, S_3 1, T1 1");
    EXPECT_EQ(OnHand(drill, shop), "T1 1");
    EXPECT_EQ(OnHand(drill, CSite(), "S_%"), "S_3 1");  // only "%" stands for others
    Change(bill, [](CTransaction& trans) { trans.GetItemTarget(0)->SetSerialNumber("S1, S2, S4"); });
    // S4 takes the place of S_3. S2 is still on the bill, but also still sold.
    EXPECT_EQ(OnHand(drill), "S1 1, S4 1, T1 1");
    Delete(sale);
    // With the sale gone the number is back in the store, now spelled as the sale had it. T1 is in
    // the shop and not listed.
    EXPECT_EQ(OnHand(drill, store), "S1 1, s2 1, S4 1");
}

TEST_F(NumbersTest, ALotHoldsTheQuantityOfItsLineAndExpiresAsOne) {
    UseLots();
    UseExpirationDates();
    Save(TVIEW_BILL, 2, {{paint, "12", ""}}, With("L1", CSite(), 15));
    Save(TVIEW_BILL, 3, {{paint, "5", ""}}, With("L2"));
    Save(TVIEW_INVOICE, 4, {{paint, "-4.5", ""}}, With("L1"));
    // 12 bought less 4.5 sold leaves 7.5 of the first lot.
    EXPECT_EQ(OnHand(paint), "L1 7.5 until 06/15/2027, L2 5");
    const std::string key = std::to_string(paint.GetRecNum());
    // One call dates both lots. The date belongs to the lot and not to a line, so L2, bought
    // without one, gets it as well.
    SerialNumberQueries::SetExpirationDateGivenItemNumberSerialLotNumber(key.c_str(), "L1, L2",
                                                                         CreateDate(1, 7, 2027));
    EXPECT_EQ(OnHand(paint), "L1 7.5 until 07/01/2027, L2 5 until 07/01/2027");
    EXPECT_EQ(SerialNumberQueries::GetExpirationDateGivenItemNumberSerialNumber(key.c_str(), "l2"),
              CreateDate(1, 7, 2027));
    // A company that changes to serial numbers can still correct what it entered as lots.
    NumberPrefs().SetLotNumberTracking(false);
    UseSerialNumbers();
    // The added 2 are taken away again with the bill, so L2 is back at 5.
    Delete(Save(TVIEW_BILL, 5, {{paint, "2", ""}}, With("L2")));
    EXPECT_EQ(OnHand(paint), "L1 7.5 until 07/01/2027, L2 5 until 07/01/2027");
}

TEST_F(NumbersTest, DatesEnteredForNumbersAreStoredWithTheSaveOrNotAtAll) {
    UseSerialNumbers();
    const uint32_t bill = Save(TVIEW_BILL, 2, {{drill, "2", ""}}, With("S1, S2"));
    auto enter = [this](CTransaction& trans) {
        trans.SetSNExpDateMap({{"S2", CreateDate(9, 9, 2027)}}, drill.GetRecNum());
        // The map finds "s2" under "S2", so its keys ignore case too.
        EXPECT_EQ(trans.GetSNExpDateMap(drill.GetRecNum())->count("s2"), 1u);
    };
    ScriptThread::Step([&] {
        CTransaction* trans = nullptr;
        ASSERT_EQ(CTransaction::Create(bill, new TXNConfirm, &trans), kOk);
        enter(*trans);
        // Destroyed without a save, so the dates entered above are dropped, as the next check
        // shows.
        trans->Destroy();
    });
    EXPECT_EQ(OnHand(drill), "S1 1, S2 1");
    // The same entry, this time followed by a save.
    Change(bill, enter);
    EXPECT_EQ(OnHand(drill), "S1 1, S2 1 until 09/09/2027");
}

TEST_F(NumbersTest, StockMayBeKeptFromFallingBelowZero) {
    Save(TVIEW_BILL, 2, {{lamp, "5", ""}}, With("", store));
    const uint32_t sale = Save(TVIEW_INVOICE, 9, {{lamp, "-2", ""}}, With("", store));
    auto may = [this](const CTransaction& trans, const CItemTarget* line, const CSite& site,
                      const char* quantity) {
        return trans.ValidateItemQuantity(line, lamp, site, String2Qnty(quantity));
    };
    CTransaction* invoice = Open(TVIEW_INVOICE)->GetTransaction();
    // Between the purchase on the 2nd and the sale on the 9th, so that a later sale has to be
    // respected.
    invoice->SetDate(CreateDate(4, 3, 2026));
    // The setting is still off, so 4 may go although they are missing later.
    EXPECT_EQ(may(*invoice, nullptr, store, "-4"), kOk);
    StockPrefs().SetPreventNegativeQOH(true);
    EXPECT_EQ(may(*invoice, nullptr, store, "-3"), kOk);
    EXPECT_EQ(may(*invoice, nullptr, store, "-4"), kErrStockShort);  // two are sold on the 9th already
    StockPrefs().SetBlockIfSiteQtyNegative(true);
    // The lamps are all in the store. With the check by site on, the shop can't give even one.
    EXPECT_EQ(may(*invoice, nullptr, shop, "-1"), kErrStockShort);
    ScriptThread::Step([&] {
        CTransaction* trans = nullptr;
        ASSERT_EQ(CTransaction::Create(sale, new TXNConfirm, &trans), kOk);
        // Passing the line itself leaves its stored quantity out of the count: 3 left and its own
        // 2 make 5.
        EXPECT_EQ(may(*trans, trans->GetItemTarget(0), store, "-5"), kOk);  // its own two are there for it
        EXPECT_EQ(may(*trans, trans->GetItemTarget(0), store, "-6"), kErrStockShort);
        trans->Destroy();
    });
}

TEST_F(NumbersTest, WhatAnotherProgramStoresIsNotTakenTwice) {
    NumberPrefs().SetSerialNumberSales(true);
    UseSerialNumbers();
    const uint32_t bill = Save(TVIEW_BILL, 2, {{drill, "2", ""}}, With("S1, S2"));
    OtherProgram other(PathOf("books.brn"));
    // The other program now holds this number without having sold it.
    ASSERT_EQ(other.Ask("numbers " + std::to_string(drill.GetRecNum()) + " s2"), "done");
    Open(TVIEW_INVOICE);
    user.Type("Customer:Job", "Miller");
    user.Cell(1, "Item", "Drill");
    user.Cell(1, QuantityColumn(), "1");
    user.Cell(1, NumbersColumn(), "S2");
    user.Click("Save & Close");
    user.ExpectMessage("Someone else is working with one of these serial numbers");
    user.Answer("OK");
    user.Cell(1, NumbersColumn(), "S1");
    // The refused invoice stayed open, so another number is enough to save it.
    user.Click("Save & Close");
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(OnHand(drill), "S2 1");

    // Must exist before the changes are read, as it gathers what is announced meanwhile.
    struct Heard : CNotify<CNotifyDataItemHistTargChanged> {
        std::string items;
        void Notify(const CNotifyDataItemHistTargChanged* data) override {
            items += data->line->GetItem().GetName();
        }
    } heard;
    ASSERT_EQ(other.Ask("delete " + std::to_string(bill)), "done");
    // What the other program deleted is announced here when its changes are read, once for the one
    // line of the bill.
    ScriptThread::Step([] { EXPECT_TRUE(ReadForeignChanges()); });
    EXPECT_EQ(heard.items, "Drill");
}
