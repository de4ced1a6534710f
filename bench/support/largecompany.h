/*
 * Saves a few originals the ordinary way, multiplies them with SQL and opens a private copy of the
 * result for as long as the object lives. The constructor calls Make only when no kept file of
 * that size exists. Make goes in a fixed order: lists, bills, stock, invoices, stock again,
 * balances. The SQL writes past the program's own lists and totals, so the company is opened again
 * between steps, and the totals are counted from the lines at the end.
 */
#pragma once
// The company of a business after ten years, for all benchmarks. At scale 1 it has 20,000 customers and as
// many items, 2,000 vendors, and 1,000,000 invoices, payments, bills and bill payments, of which the last
// hundredth is open. "Customer 0" has 10,000 of them and "Vendor 0" too; "Lamp", which is in stock, stands on
// a tenth of them. Money goes through "Checking", reconciled but for the last hundredth.
//
// It is made once and kept in the folder for temporary files; each run works on a copy.
//
//   StartApplication();
//   LargeCompany company(LargeCompany::ScaleOf(argc, argv));

#include <unistd.h>

#include <filesystem>

#include "bench/support/bulk.h"
#include "bench/support/unattended.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/targtype.h"

class LargeCompany {
  public:
    // Text that isn't a number gives 0, with which Scaled answers 2 for every count.
    static double ScaleOf(int argc, char** argv, double usual = 1) {
        return argc > 1 ? std::atof(argv[1]) : usual;
    }

    // Leaves it open.
    explicit LargeCompany(double scale = 1) : m_scale(scale) {
        // The name holds the scaled count, 1000000 at scale 1 and 1000 at 0.001, so that sizes
        // don't mix. A file that exists is taken as it is: after a change to Make, delete it, or
        // the old company is measured.
        const std::string kept = std::filesystem::temp_directory_path() /
                                 ("brennick-large-" + std::to_string(Scaled(1'000'000)) + ".brennick");
        m_copy = kept + "-" + std::to_string(getpid());
        if (!std::filesystem::exists(kept)) {
            Make();
            // Only a finished company gets the kept name, since a failure in Make ends the program
            // before this. The rename also frees the name m_copy, which copy_file needs, as it
            // refuses to overwrite.
            std::filesystem::rename(m_copy, kept);
        }
        std::filesystem::copy_file(kept, m_copy);
        Must(OpenCompany(m_copy.c_str()) == CompanyOpenResult::kOpened);
    }
    LargeCompany(const LargeCompany&) = delete;
    ~LargeCompany() {
        CloseCompany();
        std::filesystem::remove(m_copy);
    }

  private:
    using Type = KxEnumerations::AccntTypeType;
    // A run of rows with consecutive numbers from `first`, which is itself among the `count`.
    struct Names {
        int32_t first;
        int64_t count;
    };
    // What is charged and paid on one of the two sides of the business.
    struct Trade {
        TViewType charge, payment;
        LinkTypeType link;
        CAccnt owed;
        Names names;
        int64_t count;
        const char *amount, *lamps;  // with the sign of the item's line
    };

    static void Must(bool isDone) {
        if (!isDone) std::exit(1);
    }
    static std::string Text(int64_t number) { return std::to_string(number); }
    // At least 2, because MakeTrade takes a remainder by the number of names less one, which must
    // not be 0. At scale 0.001, 2,000 vendors become 2 and 200,000 bills become 200.
    int64_t Scaled(int64_t count) const { return std::max<int64_t>(int64_t(double(count) * m_scale), 2); }

    // Finds the account or makes it, so "Sales" can be asked for twice and is one account.
    static CAccnt Account(const char* name, Type type) {
        CAccnt account(GetAccntListPtr()->FindByName(name));
        if (account.IsValid()) return account;
        account.SetName(name);
        account.SetType(type);
        Must(account.Save());
        return account;
    }

    // "Customer 0", "Customer 1", …
    static Names Multiply(const char* table, CAbstractEdListElement& first, const std::string& name,
                          int64_t count) {
        first.SetName((name + " 0").c_str());
        Must(first.Save());
        // The first is saved already, hence one copy fewer. Copy 0 gets the next number and the
        // name "Customer 1", so number and name rise together, and MakeTrade can reach a name by
        // adding to the first number. The numbers after the first must be free.
        CopyRows(table, "original.id = " + Text(first.GetRecNum()), count - 1,
                 {{"id", "original.id + 1 + n"}, {"name", "'" + name + " ' || (n + 1)"}});
        return {first.GetRecNum(), count};
    }
    static Names MakeNames(const char* name, KxEnumerations::NameTypeType type, int64_t count) {
        CName first;
        first.SetType(type);
        return Multiply("name", first, name, count);
    }
    // The lists learn of the copies when the company is opened again.
    void Reopen() { Must(CloseCompany() && OpenCompany(m_copy.c_str()) == CompanyOpenResult::kOpened); }

    void MakeItems() {
        using namespace KxEnumerations;
        // The lamp is saved before the service, whose copies take the numbers that follow its own.
        m_lamp.SetName("Lamp");
        m_lamp.SetType(kItemInventory);
        m_lamp.SetPostAccnt(Account("Sales", kAccntIncome));
        m_lamp.SetInvAccnt(Account("Inventory", kAccntOtherCurrentAsset));
        m_lamp.SetCogsAccnt(Account("Cost of Goods Sold", kAccntCostOfGoodsSold));
        Must(m_lamp.Save());
        CItem service;
        service.SetType(kItemService);
        service.SetPostAccnt(Account("Sales", kAccntIncome));
        m_services = Multiply("item", service, "Item", Scaled(20'000));
    }

    static TargType& AddLine(TransTag& trans, const CAccnt& account, const BalType& amount) {
        if (trans.GetTarget(0)->GetAccnt().IsValid()) trans.InsertTargs(trans.GetNumTargets() + 1, 1);
        TargType& line = *trans.GetTarget(trans.GetNumTargets());
        line.SetAccnt(account);
        line.SetAllAmounts(amount);
        return line;
    }

    void FillCharge(TransTag& charge, const Trade& trade, bool isOfLamps) const {
        const bool isSale = trade.charge == TVIEW_INVOICE;
        const BalType amount = String2Bal(trade.amount);
        charge.GetMaster()->SetView(trade.charge);
        AddLine(charge, trade.owed, -amount).SetName(CName(trade.names.first));
        const CAccnt bought = isOfLamps ? m_lamp.GetInvAccnt() : m_lamp.GetCogsAccnt();
        TargType& line = AddLine(charge, isSale ? m_lamp.GetPostAccnt() : bought, amount);
        line.SetItem(isOfLamps ? m_lamp : CItem(m_services.first));
        line.SetQuantity(String2Qnty(trade.lamps));
        line.SetEnteredPrice(Bal2Qnty(amount / line.GetQuantity()));
        isSale ? line.SetIsSale(true) : line.SetIsPurchase(true);
        charge.SetNumItemTargs(1);
        if (!isSale || !isOfLamps) return;
        AddLine(charge, m_lamp.GetInvAccnt(), BalType_ZERO_DOLLAR).SetLineKind(kLineStock);
        AddLine(charge, m_lamp.GetCogsAccnt(), BalType_ZERO_DOLLAR).SetLineKind(kLineCost);
        for (int32_t place : {2, 3}) charge.GetTarget(place)->SetItem(m_lamp);
    }

    static void FillPayment(TransTag& payment, const Trade& trade) {
        const BalType amount = String2Bal(trade.amount);
        payment.GetMaster()->SetView(trade.payment);
        AddLine(payment, Account("Checking", KxEnumerations::kAccntBank), -amount);
        AddLine(payment, trade.owed, amount);
        for (int32_t place : {0, 1}) payment.GetTarget(place)->SetName(CName(trade.names.first));
    }

    // The first name has every so many of them.
    void MakeTrade(const Trade& trade, bool isOfLamps, int64_t count) {
        // Held by pointer, so that this reference stays good when the vector grows.
        TransTag& charge = *m_originals.emplace_back(std::make_unique<TransTag>());
        TransTag& payment = *m_originals.emplace_back(std::make_unique<TransTag>());
        FillCharge(charge, trade, isOfLamps);
        FillPayment(payment, trade);
        for (TransTag* original : {&charge, &payment}) {
            original->GetMaster()->SetDate(GetSystemDate());
            Must(original->Record(nullptr));
        }
        // For bills `every` is 200,000 / 5,000 = 40: copies 0, 40, 80 and so on go to "Vendor 0",
        // and copy 41 to "Vendor 42". Of 160,000 charges 158,400 are paid.
        const int64_t every = trade.count / Scaled(5'000), paid = count - count / 100;
        // Lamps take the odd document numbers and the rest the even ones, so the two calls for a
        // trade don't give the same number twice.
        const std::string day = DayOf(count), number = "(n * 2 + " + Text(isOfLamps ? 1 : 2) + ")";
        BulkColumns columns{
            {"date", day},
            {"dueDate", day},
            {"document", "'' || " + number},
            {"documentOrder", "printf('%020d1%d', " + number + ", " + number + ")"},
            {"name",
             "original.name + iif(n % " + Text(every) + ", 1 + n % " + Text(trade.names.count - 1) + ", 0)"},
        };
        // The services take turns: with 20,000 of them, copy 20,001 is of "Item 1" again. Copies
        // with lamps keep their item.
        if (!isOfLamps) columns["item"] = "original.item + n % " + Text(m_services.count);
        const Copies charges = CopyTransaction(charge, count, columns);
        columns["cleared"] = "iif(original.place = 0 AND n < " + Text(paid - count / 100) + ", 2, 0)";
        // Payment n shares its date and name with charge n and pays it. Charges from `paid` on
        // find no payment and stay open.
        ApplyInFull(CopyTransaction(payment, paid, columns), 1, charges, 0, trade.link);
    }

    // A lamp always costs the same.
    static void CountStockAnew() {
        // Emptied first, as Make calls this more than once. Each date gets the running total up to
        // it: 8 bought and then 1 sold gives 8 and 7. Value and cost are fixed here, so they must
        // follow the price of the bills in Make.
        RunBulk("DELETE FROM stock");
        RunBulk(
            "INSERT INTO stock(item, site, bin, date, quantity, value, cost) SELECT item, 0, 0, date, "
            "sum(sum(quantity)) OVER days, 10 * sum(sum(quantity)) OVER days, 1000000 FROM line WHERE "
            "lineKind = 0 AND item = (SELECT id FROM item WHERE name = 'Lamp') GROUP BY date "
            "WINDOW days AS (ORDER BY date)");
    }

    // Indexes are made faster at the end, when the company is opened.
    static void DropIndexes() {
        // The names are gathered first, since SQLite refuses to drop an index while a query is
        // still reading. Indexes without SQL text belong to a table's own constraints and can't be
        // dropped.
        std::vector<std::string> names;
        for (Sql row(
                 "SELECT name FROM sqlite_schema WHERE type = 'index' AND tbl_name IN ('line', 'master') AND "
                 "sql IS NOT NULL AND name NOT IN ('line_id', 'line_linked', 'line_item')");
             row.Next();) {
            names.push_back(row.Text(0));
        }
        for (const std::string& name : names) RunBulk("DROP INDEX " + name);
    }

    void Make() {
        using namespace KxEnumerations;
        std::printf("making the large company, once\n");
        Must(CreateCompany(m_copy.c_str()) == CompanyOpenResult::kOpened);
        MakeItems();
        const Names customers = MakeNames("Customer", kNameCustomer, Scaled(20'000));
        Reopen();
        const Names vendors = MakeNames("Vendor", kNameVendor, Scaled(2'000));
        Reopen();
        const CAccnt receivables(kSpecialReceivables, kMakeMissing, 0, kFeatureOrdinary);
        const CAccnt payables(kSpecialPayables, kMakeMissing, 0, kFeatureOrdinary);
        // Bills come first, so that lamps are in stock before the first invoice of them is
        // recorded.
        const Trade trades[] = {
            {TVIEW_BILL, TVIEW_BILLCHECK, kLinkBillCheck, payables, vendors, Scaled(200'000), "40.00", "4"},
            {TVIEW_INVOICE, TVIEW_APPPAY, kLinkPayment, receivables, customers, Scaled(300'000), "-75.00",
             "-1"},
        };
        DropIndexes();
        for (const Trade& trade : trades) {
            // A fifth is of lamps: 40,000 bills and 60,000 invoices at scale 1.
            MakeTrade(trade, false, trade.count - trade.count / 5);
            MakeTrade(trade, true, trade.count / 5);
            if (trade.charge == TVIEW_BILL) CountStockAnew();
        }
        m_originals.clear();
        CountStockAnew();
        // Brings the dropped indexes back before the balances are counted.
        Reopen();
        CountBooksAnew();
        // The file must be closed before the constructor renames it.
        Must(CloseCompany());
    }

    double m_scale;
    std::string m_copy;
    CItem m_lamp;
    Names m_services{};
    std::vector<std::unique_ptr<TransTag>> m_originals;
};
