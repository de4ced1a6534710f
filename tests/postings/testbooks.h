#pragma once
// A new company with a few accounts, and transactions written straight into it.

#include <gmock/gmock.h>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/ledger.h"
#include "host/books/postingkernel/transtag.h"
#include "host/ground/base/notify.h"
#include "host/ground/base/scriptthread.h"
#include "tests/company/testcompany.h"

inline BalType Money(const char* text) {
    return String2Bal(text);
}

struct BooksTest : CompanyTest {
    CAccnt checking, savings, card;

    void SetUp() override {
        ASSERT_EQ(CreateCompany(PathOf("books.brn").c_str()), CompanyOpenResult::kOpened);
        checking = MakeAccnt("Checking", KxEnumerations::kAccntBank);
        savings = MakeAccnt("Savings", KxEnumerations::kAccntBank);
        card = MakeAccnt("Card", KxEnumerations::kAccntCreditCard);
    }
    void TearDown() override { CloseCompany(); }

    static CAccnt MakeAccnt(const char* name, KxEnumerations::AccntTypeType type) {
        CAccnt account;
        account.SetName(name);
        account.SetType(type);
        EXPECT_TRUE(account.Save());
        return account;
    }

    // "Checking 100.00, Savings -40.00" of every account with a balance; the sum is checked on the way.
    static std::string Balances() {
        std::string text;
        BalType sum = BalType_ZERO_DOLLAR;
        for (const LedgerBalance& row : GetAllBalances()) {
            sum = sum + row.balance;
            if (IsZero(row.balance)) continue;
            text += (text.empty() ? "" : ", ") + std::string(CAccnt(row.account).GetName()) + " " +
                    Money2Str(row.balance).c_str();
        }
        EXPECT_TRUE(IsZero(sum));
        return text;
    }
};

// Moves the amount; every further account gets a part of it.
inline void Fill(TransTag& trans, const CAccnt& from, const CAccnt& to, const char* amount) {
    TransTag* lines = &trans;
    SetTotTargets(&lines, 1);
    trans.GetMaster()->SetView(TVIEW_TRANSFER);
    trans.GetMaster()->SetDate(CreateDate(12, 3, 2026));
    trans.GetTarget(0)->SetAccnt(from);
    trans.GetTarget(0)->SetAllAmounts(-Money(amount));
    trans.GetTarget(1)->SetAccnt(to);
    trans.GetTarget(1)->SetAllAmounts(Money(amount));
}
