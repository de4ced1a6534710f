// The books after sales were entered, changed, voided and deleted in every order. Whatever happens, debits
// equal credits, each running balance is the sum of its lines, an opened invoice shows what it showed when it
// was saved, and what is gone has left no cent behind.

#include <random>

#include "host/postingmodel/creditmemo.h"
#include "host/storekernel/companyfile.h"
#include "tests/support/sale.h"

namespace {

using Invoice = Sale<CInvoice>;

// Rows of a question that must have none, as text.
std::string Rows(const char* question) {
    std::string found;
    for (Sql row(question); row.Next();) {
        for (int column = 0; column < row.ColumnCount(); ++column)
            found += std::string(row.Text(column)) + " ";
        found += "\n";
    }
    return found;
}

struct Rule {
    const char *what, *broken;
};
constexpr Rule kRules[] = {
    {"debits equal credits",
     "SELECT master, view, sum(amount), sum(foreignAmount) FROM line GROUP BY master "
     "HAVING sum(amount) <> 0 OR sum(foreignAmount) <> 0"},
    {"an account's balance is that of its lines",
     "SELECT account, sum(amount), (SELECT amount FROM balance WHERE kind = 1 AND record = account) b "
     "FROM line WHERE posted AND account > 0 GROUP BY account HAVING sum(amount) <> b"},
    {"also in its own currency",
     "SELECT account, sum(accountAmount), (SELECT amount FROM balance WHERE kind = 3 AND record = account) b "
     "FROM line WHERE posted AND account > 0 GROUP BY account HAVING b IS NOT NULL AND sum(accountAmount) <> "
     "b"},
    {"what is in stock is what came and went",
     "SELECT item, sum(quantity) q, (SELECT quantity FROM stock WHERE stock.item = line.item AND site = 0 "
     "AND bin = 0 ORDER BY date DESC LIMIT 1) s FROM line WHERE posted AND lineKind = 0 AND (isSale OR "
     "isPurchase) GROUP BY item HAVING s IS NOT NULL AND s <> q"},
    {"its value stands on the stock account",
     "SELECT item, sum(amount) a, (SELECT value FROM stock WHERE stock.item = line.item AND site = 0 "
     "AND bin = 0 ORDER BY date DESC LIMIT 1) s FROM line WHERE posted AND (isPurchase OR lineKind = 1) "
     "GROUP BY item HAVING s IS NOT NULL AND s <> a"},
    {"nothing pays more than there is of it",
     "SELECT line.id, foreignAmount, sum(applied.amount) FROM line JOIN applied ON line.id IN (credit, "
     "charge) GROUP BY line.id HAVING sum(applied.amount) > abs(foreignAmount) OR NOT posted OR "
     "(foreignAmount > 0) <> (line.id = charge)"},
};

void Audit(const std::string& after) {
    for (const Rule& rule : kRules) EXPECT_EQ(Rows(rule.broken), "") << rule.what << " after " << after;
}

std::string Books() {
    return Rows("SELECT 'balance', kind, record, amount FROM balance WHERE amount <> 0") +
           Rows(
               "SELECT 'stock', item, site, bin, quantity, value, cost, max(date) FROM stock "
               "GROUP BY item, site, bin") +
           Rows("SELECT 'cost', id, amount FROM line WHERE lineKind <> 0") +
           Rows("SELECT 'applied', credit, charge, amount FROM applied");
}

std::string Shown(const CInvoice& invoice) {
    std::string text;
    for (int32_t row = 0; const CItemTarget* line = invoice.GetItemTarget(row); ++row) {
        text += std::string(line->GetItem().GetName()) + " " + Money2Str(line->GetUOMQuantity()).c_str() +
                " at " + Money2Str(line->GetUOMProperUnitPrice()).c_str() + " " +
                Money2Str(line->GetAmount()).c_str() + "\n";
    }
    return text + "tax " + Money2Str(invoice.GetTxnSalesTaxTotal()).c_str() + " total " +
           Money2Str(invoice.GetAmount()).c_str() + " due " + Money2Str(invoice.GetBalanceDue()).c_str();
}

// What somebody may do to an invoice, by chance.
class Clerk {
  public:
    explicit Clerk(uint32_t seed) : m_random(seed) {}

    void Fill(Invoice& invoice) {
        invoice->SetDate(DateSub(GetSystemDate(), Any(300)));
        invoice->SetName(invoice.Name(AnyOf(kCustomers)));
        for (int32_t lines = 1 + Any(6); lines > 0; --lines) Add(invoice);
    }

    std::string Change(Invoice& invoice) {
        const int32_t row = Any(invoice->GetItemTargetCount());
        CItemTarget* line = invoice->GetItemTarget(row);
        switch (Any(11)) {
            case 0:
                line->SetUOMQuantity(invoice.Signed(Any(30) - 5));
                return "another quantity";
            case 1:
                line->SetUOMProperUnitPrice(BalType(kBalQuantity, Any(20'000'000)));
                return "another price";
            case 2:
                line->SetAmount(BalType(0, -1000 * Any(30'000)));
                return "another amount";
            case 3:
                invoice->SetName(invoice.Name(AnyOf(kCustomers)));
                return "another customer";
            case 4:
                invoice->SetDate(DateSub(GetSystemDate(), Any(300)));
                return "another date";
            case 5:
                invoice->DeleteTargetsAt(row, 1);
                return "a line less";
            case 6:
                if (line->GetItem().GetType() != KxEnumerations::kItemGroupEnd) {
                    invoice->InsertTargetAt(row);
                    invoice->GetItemTarget(row)->SetItem(invoice.Item(AnyOf(kItems)));
                }
                return "a line above";
            case 7:
                invoice->SetPending(!invoice->GetPending());
                return "pending or not";
            case 8:
                invoice->SetAmountsIncludeTax(!invoice->GetAmountsIncludeTax());
                return "with tax or without";
            case 9:
                line->SetItem(invoice.Item(AnyOf(kItems)));
                return "another item";
            default:
                Add(invoice);
                return "a line more";
        }
    }

    int32_t Any(int32_t count) { return count > 0 ? int32_t(m_random() % uint32_t(count)) : 0; }

  private:
    static constexpr const char* kCustomers[] = {"Cooper Interiors", "Kern Lighting:Showroom",
                                                 "Lakeside Hotel:Lobby", "Northside School", "Maple Design"};
    static constexpr const char* kItems[] = {
        "Desk Lamp",      "Floor Lamp", "Textile Cable", "Lamp Socket",    "Bulb",
        "Fitting",        "Delivery",   "Subtotal",      "Trade Discount", "Deposit Received",
        "Reading Corner", "Desk Lamp",  "Workshop Lamp"};

    template <size_t count>
    const char* AnyOf(const char* const (&names)[count]) {
        return names[Any(count)];
    }
    void Add(Invoice& invoice) { invoice.Add(AnyOf(kItems), 1 + Any(12)); }

    std::mt19937 m_random;
};

struct AuditTest : SalesTest {
    // Whether it was stored; what comes to less than zero is refused.
    static bool Save(Invoice& invoice, const std::string& done) {
        const HRESULT expected = invoice->GetAmount().IsNegative() ? kErrBelowZero : kOk;
        EXPECT_EQ(invoice->SaveKeepEditing(true), expected) << done << Shown(*invoice.trans);
        return expected == kOk;
    }
};

TEST_F(AuditTest, WhateverHappensToInvoicesTheBooksAgree) {
    Audit("the sample year");
    const std::string before = Books();
    constexpr uint32_t kSeeds = 40;
    std::vector<uint32_t> stored;
    for (uint32_t seed = 1; seed <= kSeeds && !HasFailure(); ++seed) {
        Clerk clerk(seed);
        std::string shown, done = "seed " + std::to_string(seed) + ", new";
        uint32_t recNum = 0;
        {
            Invoice invoice;
            clerk.Fill(invoice);
            if (!Save(invoice, done)) continue;
            shown = Shown(*invoice.trans);
            stored.push_back(recNum = invoice->GetRecNum());
        }
        Audit(done);
        for (int32_t changes = clerk.Any(5); changes > 0 && !HasFailure(); --changes) {
            Invoice invoice(recNum);
            EXPECT_EQ(Shown(*invoice.trans), shown) << done;
            done += ", " + clerk.Change(invoice);
            if (clerk.Any(4) == 0) {
                EXPECT_EQ(invoice->Undo(), kOk);
                EXPECT_EQ(Shown(*invoice.trans), shown) << done << ", undone";
                done += " (undone)";
            }
            if (invoice->GetItemTargetCount() == 0 || !Save(invoice, done)) continue;
            shown = Shown(*invoice.trans);
            Audit(done);
        }
    }
    for (uint32_t recNum : stored) {
        if (HasFailure()) break;
        Invoice invoice(recNum);
        if (recNum % 2 && !invoice->GetPending()) {
            EXPECT_EQ(invoice->Void(), kOk);
            EXPECT_EQ(invoice->SaveKeepEditing(true), kOk);
            Audit("void");
        }
        EXPECT_EQ(invoice->Delete(nullptr), kOk);
        Audit("deletion");
    }
    EXPECT_EQ(Books(), before);
}

}  // namespace
