// What keeping the stock costs, as ratios within one run, so that they mean the same on every machine:
//
//   storing 20 items   bought, and sold with their costs, against SQLite storing the same lines alone, one
//                      database transaction each (at most 3)
//   being short        selling what there is not, against the same, for nothing that was stored before costs
//                      another amount by it (at most 3)
//   saving an invoice  of 20 items, with all its checks and locks, against the same (at most 4)
//   asking             for the stock of an item and its serial numbers, in a company that has kept stock of
//                      many items for years, against a new one (at most 1.5)
//
//   bench_stock [how many rows of stock are many, 1,000,000 unless told]
#include <stdlib.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>

#include "bench/support/median.h"
#include "bench/support/storingalone.h"
#include "bench/support/unattended.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/storedtable.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/kinds.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/program/apphost/application.h"
#include "host/screen/confirmprompts/txnconfirm.h"

namespace {

std::filesystem::path g_folder;
constexpr int kItems = 20;

void Check(bool isRight) {
    if (!isRight) std::exit(1);
}

CAccnt MakeAccnt(const char* name, KxEnumerations::AccntTypeType type) {
    CAccnt account;
    account.SetName(name);
    account.SetType(type);
    Check(account.Save());
    return account;
}

std::vector<CItem> MakeCompany(const char* name) {
    Check(CreateCompany((g_folder / name).c_str()) == CompanyOpenResult::kOpened);
    const CAccnt stock = MakeAccnt("Stock", KxEnumerations::kAccntOtherCurrentAsset),
                 goods = MakeAccnt("Goods Sold", KxEnumerations::kAccntCostOfGoodsSold),
                 sales = MakeAccnt("Sales", KxEnumerations::kAccntIncome);
    std::vector<CItem> items;
    for (int i = 0; i < kItems; ++i) {
        CItem item;
        item.SetName(("Item " + std::to_string(i)).c_str());
        item.SetType(KxEnumerations::kItemInventory);
        item.SetInvAccnt(stock);
        item.SetCogsAccnt(goods);
        item.SetPostAccnt(sales);
        Check(item.Save());
        items.push_back(item);
    }
    return items;
}

// A purchase, or a sale with the two lines that post the cost of each item.
void Fill(TransTag& trans, const std::vector<CItem>& items, bool sells) {
    TransTag* lines = &trans;
    SetTotTargets(&lines, sells ? 3 * kItems : kItems);
    trans.GetMaster()->SetView(sells ? TVIEW_INVOICE : TVIEW_BILL);
    trans.GetMaster()->SetDate(GetSystemDate());
    const CAccnt other(sells ? KxEnumerations::kSpecialReceivables : KxEnumerations::kSpecialPayables,
                       kMakeMissing, 0, kFeatureOrdinary);
    trans.GetTarget(0)->SetAccnt(other);
    trans.GetTarget(0)->SetAllAmounts(BalCreate(sells ? kBalPositive : kBalNegative, 5 * kItems, 0));
    for (int32_t n = 0; n < kItems; ++n) {
        const CItem& item = items[size_t(n)];
        TargType& line = *trans.GetTarget(1 + n);
        line.SetItem(item);
        line.SetAccnt(sells ? item.GetPostAccnt() : item.GetInvAccnt());
        line.SetIsSale(sells);
        line.SetIsPurchase(!sells);
        line.SetQuantity(QntyCreate(sells ? kBalNegative : kBalPositive, 2, 0, 0));
        line.SetAllAmounts(BalCreate(sells ? kBalNegative : kBalPositive, 5, 0));
        for (int32_t cost = 0; sells && cost < 2; ++cost) {
            TargType& posted = *trans.GetTarget(1 + kItems + 2 * n + cost);
            posted.SetItem(item);
            posted.SetLineKind(cost ? kLineCost : kLineStock);
            posted.SetAccnt(cost ? item.GetCogsAccnt() : item.GetInvAccnt());
        }
    }
}

double Store(const std::vector<CItem>& items, bool sells) {
    return MedianTime(200, [&](int) {
        TransTag trans;
        Fill(trans, items, sells);
        Check(trans.Record(nullptr));
    });
}

double SaveInvoices(const std::vector<CItem>& items) {
    constexpr int kInvoices = 100;
    CName customer;
    customer.SetName("Kern Lighting");
    customer.SetType(KxEnumerations::kNameCustomer);
    Check(customer.Save());
    std::vector<CTransaction*> invoices;
    for (int n = 0; n < kInvoices; ++n) {
        CTransaction* invoice = nullptr;
        CTransaction::Create(0, new TXNConfirm, &invoice, kFeatureOrdinary, TVIEW_INVOICE);
        Check(invoice);
        invoice->SetName(customer);
        invoice->SetDocNum(("B-" + std::to_string(n)).c_str());
        for (const CItem& item : items) {
            CTarget* line = nullptr;
            invoice->AddTarget(&line);
            static_cast<CItemTarget*>(line)->SetItem(item);
            static_cast<CItemTarget*>(line)->SetUOMQuantity(QntyCreate(kBalNegative, 2, 0, 0));
            static_cast<CItemTarget*>(line)->SetUOMProperUnitPrice(QntyCreate(kBalPositive, 5, 0, 0));
        }
        invoices.push_back(invoice);
    }
    const double time =
        MedianTime(kInvoices, [&](int run) { Check(invoices[size_t(run)]->SaveKeepEditing(true) == kOk); });
    for (CTransaction* invoice : invoices) invoice->Destroy();
    return time;
}

double StoreAlone(const std::vector<CItem>& items, bool sells) {
    TransTag trans;
    Fill(trans, items, sells);
    Check(trans.Record(nullptr));
    return TimeOfStoringAlone(200, trans);
}

// Every item has a day of stock after the other, and 20 serial numbers on hand.
void KeepForYears(int rows, int items) {
    WriteTransaction write;
    Sql("WITH RECURSIVE n(i) AS (SELECT 0 UNION ALL SELECT i + 1 FROM n WHERE i < ?1 - 1) "
        "INSERT OR REPLACE INTO stock(item, site, bin, date, quantity, value, cost) "
        "SELECT 1 + i % ?2, 0, 0, 20000101 + i / ?2, 100000, 500000, 500000 FROM n")
        .With(rows, items)
        .Run();
    Sql("WITH RECURSIVE n(i) AS (SELECT 0 UNION ALL SELECT i + 1 FROM n WHERE i < 20 * ?1 - 1) "
        "INSERT INTO number_stock SELECT 1 + i % ?1, 'S' || i, 0, 0, 100000 FROM n")
        .With(items)
        .Run();
    Check(write.Commit());
}

double Ask(const char* company) {
    Check(OpenCompany((g_folder / company).c_str()) == CompanyOpenResult::kOpened);
    return MedianTime(3000, [&](int run) {
        const int32_t item = 1 + run % kItems;
        Check(IsGTZero(StockOn(item, GetSystemDate()).quantity));
        std::vector<SNForSale> numbers;
        SerialNumberQueries::GetAvailableSNList(std::to_string(item).c_str(), "%", numbers);
        Check(numbers.size() == 20);
    });
}

}  // namespace

int main(int count, char** arguments) {
    const int many = count > 1 ? std::atoi(arguments[1]) : 1'000'000;
    char name[] = "/tmp/bench-XXXXXX";
    g_folder = mkdtemp(name);
    StartApplication();

    const std::vector<CItem> items = MakeCompany("storing.brn");
    for (bool sells : {false, true}) {
        const double alone = StoreAlone(items, sells), stored = Store(items, sells);
        std::printf("%-22s %7.0f us, alone %7.0f us   ratio %.2f (at most 3)\n",
                    sells ? "selling 20 items" : "buying 20 items", stored, alone, stored / alone);
        if (!sells) continue;
        Store(items, false);  // there is enough of each
        const double saved = SaveInvoices(items);
        std::printf("%-22s %7.0f us, alone %7.0f us   ratio %.2f (at most 4)\n", "saving an invoice", saved,
                    alone, saved / alone);
        Store(items, true);  // now there is nothing left
        const double more = Store(items, true);
        std::printf("%-22s %7.0f us, alone %7.0f us   ratio %.2f (at most 3)\n", "being short", more, alone,
                    more / alone);
    }

    // By turns and the best of each, for this machine has other work too.
    double few = 1e9, lots = 1e9;
    MakeCompany("small.brn");
    KeepForYears(1000, kItems);
    MakeCompany("large.brn");
    KeepForYears(many, 5000);
    for (int turn = 0; turn < 5; ++turn) {
        few = std::min(few, Ask("small.brn"));
        lots = std::min(lots, Ask("large.brn"));
    }
    std::printf("asking for the stock   %7.1f us, few   %7.1f us   ratio %.2f (at most 1.5)\n", lots, few,
                lots / few);
    EndApplication();
    std::filesystem::remove_all(g_folder);
}
