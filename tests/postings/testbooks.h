#pragma once
// A new company with a few accounts, and transactions written straight into it.

#include <gmock/gmock.h>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/ledger.h"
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
