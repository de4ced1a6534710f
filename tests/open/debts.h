#pragma once
// A new company with a customer and a vendor, and transactions of two lines written straight into it.

#include <deque>

#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/targtype.h"
#include "tests/support/bookrules.h"
#include "tests/support/plaintransfer.h"

struct DebtsTest : BooksTest {
    CAccnt receivables, payables;
    CName ann, bob;

    void SetUp() override {
        using namespace KxEnumerations;
        BooksTest::SetUp();
        receivables.FindSpecial(kSpecialReceivables, kMakeMissing);
        payables.FindSpecial(kSpecialPayables, kMakeMissing);
        ann = MakeName("Ann", kNameCustomer);
        bob = MakeName("Bob", kNameVendor);
    }
    void TearDown() override {
        // The audit reads the books that the test left, so it runs before the base class takes
        // them down.
        Audit("the test");
        m_made.clear();
        BooksTest::TearDown();
    }

    static CName MakeName(const char* text, KxEnumerations::NameTypeType type) {
        CName name;
        name.SetQualifiedName(text);
        name.SetType(type);
        EXPECT_TRUE(name.Save());
        return name;
    }

    // Line 0 has the amount and the name; the other side is Checking.
    TransTag& Draft(TViewType view, const CAccnt& account, const CName& name, const char* amount, int day = 1,
                    float rate = 1) {
        // A deque leaves references to its elements valid when it grows at the end, so earlier
        // results of Draft survive later ones. A vector would not do here.
        TransTag& trans = m_made.emplace_back();
        // Currency and rate are set before SetAmount gives the lines their amounts.
        trans.GetMaster()->SetCurrency(account.GetCurrency());
        trans.GetMaster()->SetExchangeRate(rate);
        Fill(trans, account, checking, "0");
        trans.GetMaster()->SetView(view);
        trans.GetMaster()->SetDate(CreateDate(day, 3, 2026));
        trans.GetTarget(0)->SetName(name);
        SetAmount(trans, amount);
        return trans;
    }
    template <class... Values>
    TransTag& Post(Values... values) {
        TransTag& trans = Draft(values...);
        EXPECT_TRUE(trans.Record(nullptr));
        return trans;
    }
    static void SetAmount(TransTag& trans, const char* amount) {
        trans.GetTarget(0)->SetAllAmounts(Money(amount));
        trans.GetTarget(1)->SetAllAmounts(-Money(amount));
    }
    static uint32_t LineOf(const TransTag& trans, int32_t place = 0) {
        return trans.GetTarget(place)->GetRecNum();
    }
    static bool Apply(const TransTag& credit, const TransTag& charge, const char* amount) {
        return StoreAppliedAmounts({{LineOf(credit), LineOf(charge), Money(amount)}});
    }
    // "100.00 -40.00"
    static std::string Open(const CAccnt& account, OpenSide side = OpenSide::kBoth) {
        std::string text;
        for (const OpenLine& line : OpenLines(account, 0, side)) {
            const TargType stored(line.line, kFeatureLookOnly);
            // With 1 the balance is in the account's own currency, and must agree with the list.
            EXPECT_EQ(OpenTargetBalance(&stored, 1), line.open);
            text += (text.empty() ? "" : " ") + std::string(Money2Str(line.open));
        }
        return text;
    }

  private:
    std::deque<TransTag> m_made;
};
