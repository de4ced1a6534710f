// What the commerce network is told of an invoice, read back with a real JSON reader.

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/services/carddesk/spamigration.h"
#include "src/einvoice/payloadvalues.h"
#include "tests/einvoice/onlinetest.h"

using namespace KxEnumerations;
using Util::TString;

namespace {

struct PayloadTest : OnlineTest {
    static std::string Payload(const CInvoice* invoice, const BalType& paidOnline = {},
                               bool fromSDK = false) {
        TString payload = "old";
        const bool isMade =
            Manager::GetJasonStringForInvoice(invoice, payload, paidOnline, fromSDK) == kEInvoiceDone;
        EXPECT_NE(isMade, payload.IsEmpty());
        return payload.c_str();
    }
    // "invoice.lineItem.0.Amount"; "-": it is not there.
    static std::string At(const std::string& payload, const char* path) {
        QJsonValue value = QJsonDocument::fromJson(payload.c_str()).object();
        for (const QString& step : QString(path).split('.'))
            value = value.isArray() ? value.toArray().at(step.toInt()) : value.toObject().value(step);
        return value.isUndefined() ? "-" : value.toString("no string").toStdString();
    }

    struct Value {
        const char *path, *plain, *withRates = plain;
    };
    void ExpectTold(const CInvoice& invoice, std::initializer_list<Value> values) {
        const std::string plain = Payload(&invoice);
        settings.Set("[KXDT_EINVOICE]\nIsTaxRateEnabled=1");
        const std::string withRates = Payload(&invoice);
        for (const Value& each : values) {
            EXPECT_EQ(At(plain, each.path), each.plain) << each.path;
            EXPECT_EQ(At(withRates, each.path), each.withRates) << each.path;
        }
        EXPECT_NE(LocalNetwork().Publish("id", plain), "");
    }

    CItem Item(const char* name, ItemTypeType type, const BalType& price) const {
        CItem item;
        item.SetName(name);
        item.SetType(type);
        if (type == kItemDiscount) item.SetPostAccnt(income);
        item.SetSalesPrice(price);
        item.SetLongDesc("as listed");
        EXPECT_TRUE(item.Save()) << name;
        return item;
    }
    static CItemTarget* AddLine(CInvoice& invoice, const CItem& item) {
        CTarget* line = nullptr;
        invoice.AddTarget(&line);
        static_cast<CItemTarget*>(line)->SetItem(item);
        return static_cast<CItemTarget*>(line);
    }
};

TEST(JsonText, IsJoinedAndEscaped) {
    const std::pair<TString, const char*> cases[] = {
        {MakeJsonObject("\"x\"", {}), ""},
        {MakeJsonObject("\"x\"", {"\"a\":1", "", "\"b\":2"}), R"("x":{"a":1,,"b":2})"},
        {MakeJsonArray("", {"1", "2"}), "[1,2]"},
        {EscapeJsonString("a/b\"c\\\r\n\tü"), R"("a\/b\"c\\\r\n\tü")"},
        {QuoteJsonText("C:\\\"/\n"), "\"C:\\\\\\\"/\n\""},
        {MakeJsonPair("a\"b", "5", false), R"("a\"b":5)"},
        {FormatSigned(String2Bal("-12.5")), "-12.50"},
        {FormatSigned(String2Bal("1234567890.05")), "1234567890.05"},
        {FormatSigned(refBalEmptyDollar()), "0.00"},
        {FormatBalance4(String2Qnty("-0.00125")), "0.0013"},
        {FormatBalance2(Bal2Percent(String2Qnty("7.25"))), "7.25"}};
    for (const auto& [text, wanted] : cases) EXPECT_STREQ(text, wanted);
}

TEST_F(PayloadTest, TellsWhoOwesWhatToWhom) {
    settings.Set("[EInvoiceL3]\nEnableFeature=0");
    PrefGetPrefHandle()->SetCompanyEmail(" office@hill.example ");
    const StoredTransaction invoice = LoadTransaction(NewFor("Ann:Porch"));
    TString wanted;
    wanted.Format(
        R"("invoice":{"number":"1","allowOnlineCreditCardPayment":"true","allowOnlineACHPayment":"true",)"
        R"("domainId":"INVOICE:4711_%X-%d","dueDate":"2025-03-31","allowPartialPayment":"false",)"
        R"("isVoid":"false","amount":{"value":"100.00","currency":"USD"},)"
        R"("balance":{"value":"100.00","currency":"USD"},"refId":"%u",)"
        R"("customerJob":{"id":"%d","name":"Ann:Porch"}},"invoiceSender":{"id":"4711","name":"Hill Joinery",)"
        R"("emailAddress":"office@hill.example","currency":"USD","language":"en","region":"US","timeZone":")",
        invoice->GetRecNum(), invoice->GetTimeStamp(), invoice->GetRecNum(),
        Customer("Ann:Porch").GetRecNum());
    const std::string payload = Payload(Of(invoice), String2Bal("25.5"));
    EXPECT_THAT(payload, HasSubstr(wanted.c_str()));
    EXPECT_TRUE(payload.ends_with(R"("invoiceReceiver":{"emailAddress":"ann@example.com","name":"Ann"}})"));

    EXPECT_EQ(Payload(Of(LoadTransaction(NewFor("Without Address")))), "");
    PrefGetPrefHandle()->SetCompanyEmail("  ");
    EXPECT_EQ(Payload(Of(invoice)), "");
}

// Of 100.00, 25.50 were paid online, which the network takes off by itself, and 10.00 by check.
TEST_F(PayloadTest, WhatWasPaidOnlineStaysInTheBalance) {
    settings.Set("PartialPayments=1");
    Send(NewFor("Ann"));
    for (const auto& [amount, number] : {std::pair{"25.50", "RECON_EINVOICE"}, {"10", "recon_einvoice"}}) {
        user.Open("Receive Payments");
        user.Type("Received from", "Ann");
        user.Type("Payment amount", amount);
        user.Type("5613", number);
        user.Click("Save & Close");
    }
    EXPECT_EQ(Online(), "1 open 100.00 90.00");
}

// 2 x 100.00, less 10 %, are 180.00; 8 % of it 14.40.
TEST_F(PayloadTest, TellsLinesTaxAndDiscount) {
    PrefGetPrefHandle()->SetSalesTaxEnabled(true);
    const OwnedInvoice invoice = NewInvoice();
    invoice->SetName(Customer("Ann"));
    invoice->SetTxnSalesTaxItem(Item("Tax", kItemSalesTax, Bal2Percent(String2Qnty("8"))));
    CItemTarget* work = AddLine(*invoice, service);
    work->SetUOMQuantity(String2Qnty("-2"));  // out of the house
    work->SetMemo("Tür \"A\\B\"\nsecond line");
    work->SetSalesTaxCode(SalesPrefs().GetDefaultTaxableCode());
    AddLine(*invoice, Item("Sum", kItemSubtotal, {}));
    AddLine(*invoice, Item("Off 24\"", kItemDiscount, Bal2Percent(String2Qnty("-10"))))
        ->SetSalesTaxCode(SalesPrefs().GetDefaultTaxableCode());

    ExpectTold(*invoice, {{"invoice.amount.value", "194.40"},
                          {"invoice.lineItem.0.Description", "\"Tür \\\"A\\\\B\\\"\nsecond line\""},
                          {"invoice.lineItem.0.salesLineItemDetail.Qty", "2.0000"},
                          {"invoice.lineItem.0.salesLineItemDetail.unitPrice", "100.0000"},
                          {"invoice.lineItem.0.Amount", "200.00"},
                          {"invoice.lineItem.0.itemTaxRate", "-", "8.00"},
                          {"invoice.lineItem.0.lineItemDetailIndicator", "-", "NORMAL"},
                          {"invoice.lineItem.1.LineNum", "2"},
                          {"invoice.lineItem.1.Description", "\"as listed\""},
                          {"invoice.lineItem.1.DetailType", "DiscountLineDetail"},
                          {"invoice.lineItem.1.salesLineItemDetail.Qty", "1.0000"},
                          {"invoice.lineItem.1.salesLineItemDetail.itemRef.name", "Off 24\""},
                          {"invoice.lineItem.1.salesLineItemDetail.itemRef.value", "10.0000"},
                          {"invoice.lineItem.1.lineItemDetailIndicator", "-", "CREDIT"},
                          {"invoice.lineItem.1.itemDiscountTreatmentCode", "-", "POST_DISCOUNT"},
                          {"invoice.lineItem.2", "-"},
                          {"invoice.applyTaxAfterDiscount", "-", "true"},
                          {"invoice.discount.value", "20.00"},
                          {"invoice.salesTermRef.tax.value", "0.00"},
                          {"invoice.txnTaxDetail.taxRate", "-", "8.00"}});
}

// 100.00 with 2 % and 6 % of a group, 4.50 of tax on a line and 50.00 paid at once are 62.50.
TEST_F(PayloadTest, TellsAGroupOfTaxesInItsTotalAndAPaymentOnItsLine) {
    PrefGetPrefHandle()->SetSalesTaxEnabled(true);
    const auto tax = [this](const char* name, const char* rate) {
        return Item(name, kItemSalesTax, Bal2Percent(String2Qnty(rate)));
    };
    CItem both = Item("Both", kItemSalesTaxGroup, {});
    ASSERT_TRUE(both.SetMembers({{tax("City", "2").GetRecNum()}, {tax("State", "6").GetRecNum()}}));
    const OwnedInvoice invoice = NewInvoice();
    invoice->SetName(Customer("Ann"));
    invoice->SetTxnSalesTaxItem(both);
    AddLine(*invoice, service)->SetSalesTaxCode(SalesPrefs().GetDefaultTaxableCode());
    AddLine(*invoice, tax("Levy", "4.5"));
    AddLine(*invoice, Item("Paid", kItemPayment, {}))->SetAmount(String2Bal("50"));

    ExpectTold(*invoice, {{"invoice.amount.value", "62.50"},
                          {"invoice.lineItem.1.DetailType", "GroupLineDetail"},
                          {"invoice.lineItem.1.Amount", "4.50"},
                          {"invoice.lineItem.1.lineItemDetailIndicator", "-"},
                          {"invoice.lineItem.2.DetailType", "SalesItemLineDetail"},
                          {"invoice.lineItem.2.Amount", "50.00", "-50.00"},
                          {"invoice.lineItem.2.lineItemDetailIndicator", "-"},
                          {"invoice.lineItem.3", "-"},
                          {"invoice.txnTaxDetail.totalTax", "4.50"},
                          {"invoice.txnTaxDetail.taxRate", "-", "8.00"}});
}

TEST_F(PayloadTest, OnlyTheFirstLinesGo) {
    const OwnedInvoice invoice = NewInvoice();
    invoice->SetName(Customer("Ann"));
    for (int line = 0; line < 13; ++line) AddLine(*invoice, service);
    const std::pair<const char*, int> limits[] = {{"", 10}, {"3", 3},  {"12abc", 12},       {"abc", 10},
                                                  {"0", 0}, {"-2", 0}, {"99999999999", 10}, {"50", 13}};
    for (const auto& [limit, lines] : limits) {
        settings.Set(std::string("[KXDT_EINVOICE]\nNoOfLineItems=") + limit);
        const QJsonDocument payload = QJsonDocument::fromJson(Payload(invoice.get()).c_str());
        EXPECT_EQ(payload["invoice"]["lineItem"].toArray().size(), lines) << limit;
        EXPECT_EQ(payload["invoice"]["transactionType"], "INVOICE");
    }
}

TEST_F(PayloadTest, LinesGoOnlyWithConsentWhichIsAskedOnce) {
    LocalNetwork().SetConsent("4711", "None");
    const uint32_t invoice = NewFor("Ann");
    EXPECT_EQ(At(Payload(Of(LoadTransaction(invoice)), {}, true), "invoice.lineItem"), "-");
    settings.Set("RefuseSignIn=1");
    EXPECT_EQ(Payload(Of(LoadTransaction(invoice))), "");
    settings.Set("");
    Open(invoice);
    user.Click("E-mail Invoice");
    Told("Do you agree", "No");
    user.Click("Send");
    user.Close();
    Send(invoice);
    EXPECT_EQ(LocalNetwork().GetConsent("4711"), "Declined");
    EXPECT_EQ(At(LocalNetwork().Invoices().at(0).payload, "invoice.lineItem"), "-");
}

TEST(MigrationRecords, TakeTheirDetailAlong) {
    SPAMigrationStatusUpdateMessage first;
    first.texts[4] = "Migrated";
    first.detail = std::make_unique<SPAMigrationDetail>();
    SPAMigrationStatusUpdateMessage second(std::move(first));
    SPAMigrationStatusUpdateMessage& same = second;
    second = std::move(same);
    EXPECT_TRUE(second.detail && !first.detail);
    EXPECT_STREQ(first.texts[4], second.texts[4]);
}

}  // namespace
