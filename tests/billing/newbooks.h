/*
 * Puts a test into a newly created company with a receivables account, an income account and one
 * service item, and lets it post invoices and payments by short calls. The records are made in
 * SetUp, so the posting helpers depend on it having run. The receivables line answered for an
 * invoice can be handed on as the charge that a payment settles, and saved lines are read back by
 * SQL. At the end the books are audited before the application is closed.
 */
#pragma once
// Customers, items, invoices and payments for a new company, put in without their windows.

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/usercontact.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/settingsstore/billingprefs.h"
#include "host/documents/postingmodel/generaljournal.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/base/window.h"
#include "host/program/apphost/application.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/user.h"
#include "host/screen/screenengine/view.h"
#include "src/billing/newinvoice.h"
#include "tests/company/testcompany.h"
#include "tests/support/bookrules.h"
#include "tests/support/putaway.h"

struct BillingTest : CompanyTest {
    User user;
    CAccnt receivables, income;
    CItem service;

    void SetUp() override {
        constexpr int32_t kTips[] = {2053, 2196, 2197, 2246, 2251, 2396};
        StartApplication();
        for (const int32_t tip : kTips) SetOneTimeMessageAsked(tip);
        ASSERT_EQ(CreateCompany(PathOf("books.brn").c_str()), CompanyOpenResult::kOpened);
        receivables.FindSpecial(KxEnumerations::kSpecialReceivables, kMakeMissing);
        income.SetName("Fees");
        income.SetType(KxEnumerations::kAccntIncome);
        ASSERT_TRUE(income.Save());
        service.SetName("Service");
        service.SetType(KxEnumerations::kItemService);
        service.SetPostAccnt(income);
        service.SetSalesPrice(String2Bal("100"));
        ASSERT_TRUE(service.Save());
    }

    void TearDown() override {
        // A message that the test did not take with Told is still there now and fails it.
        EXPECT_EQ(user.Message(), "");
        PutAllAway();
        Audit("the test");
        ScriptThread::Step([] { EXPECT_TRUE(EndApplication()); });
    }

    static DateType32 Day(int day, int month) { return CreateDate(day, month, 2025); }

    static CName Customer(const std::string& text, const char* email = "") {
        // Looks for the name first, so repeated calls give one record; an email passed for a
        // customer that exists already is ignored.
        CName name(GetNameListPtr()->FindByName(text.c_str()));
        if (name.IsValid()) return name;
        name.SetQualifiedName(text.c_str());
        name.SetType(KxEnumerations::kNameCustomer);
        name.SetEmail(email);
        EXPECT_TRUE(name.Save());
        return name;
    }

    // Due on its date, unless days are given. Answers its line on receivables.
    uint32_t Invoice(const std::string& customer, const char* amount, DateType32 date, int days = 0,
                     bool isPending = false) {
        const OwnedInvoice invoice = NewInvoice();
        invoice->SetName(Customer(customer));
        invoice->SetDate(date);
        invoice->SetDueDate(DateAdd(date, days));
        invoice->SetPending(isPending);
        CTarget* line = nullptr;
        invoice->AddTarget(&line);
        static_cast<CItemTarget*>(line)->SetItem(service);
        // Comes after SetItem, which brings the item's own price of 100 with it.
        static_cast<CItemTarget*>(line)->SetUnitPrice(String2Bal(amount));
        EXPECT_EQ(SaveWithNextNumber(*invoice), kOk);
        return invoice->GetSourceTargRecNum();
    }

    // Without a charge it stays unused.
    void Pay(const char* customer, const char* amount, DateType32 date, uint32_t charge = 0) {
        ScriptThread::Step([&] {
            CGeneralJournal* entry = nullptr;
            CGeneralJournal::Create(new TXNConfirm, &entry);
            entry->SetDate(date);
            // Minus the amount on receivables and plus the same on income: 300 from Ann gives -300
            // and 300, so the entry balances.
            entry->AddLine(receivables, -String2Bal(amount), Customer(customer));
            entry->AddLine(income, String2Bal(amount));
            EXPECT_EQ(entry->SaveKeepEditing(true), kOk);
            // Read while the entry still exists, since Destroy follows; the number is needed to
            // apply the payment.
            const uint32_t credit = entry->GetSourceTargRecNum();
            entry->Destroy();
            EXPECT_TRUE(!charge || StoreAppliedAmounts({{credit, charge, String2Bal(amount)}}));
        });
    }

    // "1 Ann 100.00, 2 Bob 7.35", as they were saved
    static std::string Invoices(const char* which = "1") {
        std::string text;
        const std::string query =
            std::string("SELECT document, name, foreignAmount FROM line WHERE view = 4 AND place = 0 AND ") +
            which + " ORDER BY id";
        for (Sql row(query.c_str()); row.Next();) {
            text += (text.empty() ? "" : ", ") + std::string(row.Text(0)) + " " +
                    CName(int32_t(row.Int(1))).GetName() + " " + Money2Str(row.Balance(2)).c_str();
        }
        return text;
    }

    // Another program plays the script, and is killed when it has saved such an invoice.
    void KillAtFirst(const char* which, const char* lines) const {
        const pid_t other = StartPlaying(lines);
        while (Invoices(which).empty()) ASSERT_EQ(waitpid(other, nullptr, WNOHANG), 0);
        kill(other, SIGKILL);
        // Collects the killed process, so that it is surely gone before the test looks at the
        // books.
        waitpid(other, nullptr, 0);
    }

    // Such a write fails, as on a damaged disk.
    static void Refuse(const char* what) {
        // Takes the event and table, such as INSERT ON line. A temporary trigger belongs to its
        // own connection, and its fixed name allows one at a time there.
        const std::string trigger = std::string("CREATE TEMP TRIGGER refusal BEFORE ") + what +
                                    " BEGIN SELECT RAISE(ABORT, 'refused'); END";
        ASSERT_TRUE(Sql(trigger.c_str()).Run());
    }

    void Told(const char* text, const char* answer = "OK") {
        user.ExpectMessage(text);
        user.Answer(answer);
    }
};

// The user cancels a progress display when it has come that far.
struct CancelsAt {
    explicit CancelsAt(int32_t percent) {
        s_percent = percent;
        // Goes on while the progress is below the limit: with 50, a report of 49 continues and one
        // of 50 cancels.
        GetUserContact().progress = [](const char*, int32_t now, bool) { return now < s_percent; };
    }
    ~CancelsAt() { GetUserContact() = before; }

    // Initialized before the constructor's body runs, so it holds the callbacks as they were and
    // the destructor can put them back.
    const UserContact before = GetUserContact();
    // Static because the callback captures nothing and cannot reach the object; two of these alive
    // at once would share one limit.
    static inline int32_t s_percent;
};
