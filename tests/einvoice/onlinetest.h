#pragma once
// A new company that is set up for online invoices, with card and bank on, and what the stand-in has of it.

#include <gmock/gmock.h>

#include <QByteArray>
#include <thread>

#include "host/books/postingkernel/mastertype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/services/addonfunctions/outgoingmessage.h"
#include "host/services/mailclientlink/outbox.h"
#include "host/services/managedextensions/localnetwork.h"
#include "src/edit/edittrans.h"
#include "tests/billing/newbooks.h"
#include "tests/support/onlinesettings.h"

using testing::HasSubstr;
using testing::Not;

struct OnlineTest : BillingTest {
    using Manager = CEInvoiceManager;
    OnlineSettings settings;

    void SetUp() override {
        constexpr int32_t kAboutOutBox = 9100;
        BillingTest::SetUp();
        SetOneTimeMessageAsked(kAboutOutBox);
        PrefsTag& prefs = *PrefGetPrefHandle();
        prefs.SetCompanyName("Hill Joinery");
        prefs.SetCompanyEmail("office@hill.example");
        SalesPrefs().SetEInvoicePaymentCCard(true);
        SalesPrefs().SetEInvoicePaymentBank(true);
        prefs.SetWarnOnEdit(false);
        Customer("Ann", "ann@example.com, boss@example.com");
        LocalNetwork().SetConsent("4711", "Accepted");
    }

    static CInvoice* Of(const StoredTransaction& stored) { return dynamic_cast<CInvoice*>(stored.get()); }
    uint32_t NewFor(const char* customer, const char* amount = "100") {
        return MasterType(Invoice(customer, amount, Day(1, 3), 30), kFeatureLookOnly, TVIEW_ANY).GetRecNum();
    }
    static void Open(uint32_t invoice) {
        ScriptThread::Step([invoice] { EditTrans(invoice, 0, TVIEW_INVOICE); });
    }
    void Send(uint32_t invoice) {
        Open(invoice);
        user.Click("E-mail Invoice");
        user.Click("Send");
        user.Close();
    }

    // "1 open 100.00 70.00, 2 void 0.00 0.00"
    static std::string Online() {
        std::string text;
        for (const LocalNetwork::Invoice& each : LocalNetwork().Invoices())
            text += (text.empty() ? "" : ", ") + each.number + " " + each.state + " " + each.amount + " " +
                    each.balance;
        return text;
    }
    static std::string LinkOf(size_t index) { return LocalNetwork().Invoices().at(index).link; }
    static std::string UploadedPdf(const std::string& file = LocalNetwork::FileOfCompany()) {
        for (int tries = 0; tries < 2000 && LocalNetwork(file).Invoices().at(0).pdf.empty(); ++tries)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return LocalNetwork(file).Invoices().at(0).pdf;
    }

    // Takes the messages out of the out box: of each its text, then its attachments.
    static std::vector<std::string> TakeMail() {
        const std::string before = "base64\r\n\r\n";
        std::vector<std::string> parts;
        for (const std::filesystem::path& file : OutBox::List()) {
            const std::string mail = Bytes(file);
            for (size_t at = 0; (at = mail.find(before, at)) != std::string::npos;) {
                at += before.size();
                parts.push_back(
                    QByteArray::fromBase64(mail.substr(at, mail.find("--", at) - at).c_str()).toStdString());
            }
            std::filesystem::remove(file);
        }
        return parts;
    }
};
