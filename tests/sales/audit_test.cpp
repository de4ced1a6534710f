// The books after sales were entered, changed, voided and deleted in every order. Whatever happens, debits
// equal credits, each running balance is the sum of its lines, an opened invoice shows what it showed when it
// was saved, and what is gone has left no cent behind.

#include <functional>
#include <random>

#include "host/books/catalogmodel/site.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/creditmemo.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "tests/support/bookrules.h"
#include "tests/support/sale.h"

namespace {

using Invoice = Sale<CInvoice>;

// Takes down the books as text, so that two states can be compared as a whole. Zero balances and
// empty stock are left out, because an account that came back to zero must look like one never
// touched. Of each item at a site and bin only the latest stock row counts.
std::string Books() {
    return Rows("SELECT 'balance', kind, record, amount FROM balance WHERE amount <> 0") +
           Rows(
               "SELECT 'stock', item, site, bin, quantity, value, cost FROM "
               "(SELECT *, max(date) FROM stock GROUP BY item, site, bin) WHERE quantity <> 0") +
           Rows("SELECT 'cost', id, amount FROM line WHERE lineKind <> 0") +
           Rows("SELECT 'applied', credit, charge, amount FROM applied");
}

// What a reopened sale has to match. The amount due is part of it, so credits applied to an
// invoice must be found again too.
std::string Shown(const CSalesTransaction& sale) {
    std::string text;
    for (int32_t row = 0; const CItemTarget* line = sale.GetItemTarget(row); ++row) {
        text += std::string(line->GetItem().GetName()) + " " + Money2Str(line->GetUOMQuantity()).c_str() +
                " at " + Money2Str(line->GetUOMProperUnitPrice()).c_str() + " " +
                Money2Str(line->GetAmount()).c_str() + "\n";
    }
    return text + "tax " + Money2Str(sale.GetTxnSalesTaxTotal()).c_str() + " total " +
           Money2Str(sale.GetAmount()).c_str() + " due " + Money2Str(sale.GetBalanceDue()).c_str();
}

// What somebody may do to a sale, by chance.
class Clerk {
  public:
    explicit Clerk(uint32_t seed) : m_random(seed) {}

    template <class Kind>
    void Fill(Sale<Kind>& sale) {
        sale->SetDate(DateSub(GetSystemDate(), Any(300)));
        sale->SetName(sale.Name(AnyOf(kCustomers)));
        for (int32_t lines = 1 + Any(6); lines > 0; --lines) Add(sale);
    }

    // Makes one change of twelve kinds and returns words for the failure message. They come back
    // even if nothing changed, as when a sale in the home currency is to get another rate.
    template <class Kind>
    std::string Change(Sale<Kind>& sale) {
        // There is a row to choose because EnterAndChange doesn't store a sale without lines. With
        // none, Any would give 0 and line would be null.
        const int32_t row = Any(sale->GetItemTargetCount());
        CItemTarget* line = sale->GetItemTarget(row);
        switch (Any(12)) {
            case 0:
                // From -5 to 24, so returns and a quantity of zero come up too.
                line->SetUOMQuantity(sale.Signed(Any(30) - 5));
                return "another quantity";
            case 1:
                line->SetUOMProperUnitPrice(BalType(kBalQuantity, Any(20'000'000)));
                return "another price";
            case 2:
                line->SetAmount(BalType(0, (sale->ReducesStock() ? -1000 : 1000) * Any(30'000)));
                return "another amount";
            case 3:
                sale->SetName(sale.Name(AnyOf(kCustomers)));
                return "another customer";
            case 4:
                sale->SetDate(DateSub(GetSystemDate(), Any(300)));
                return "another date";
            case 5:
                sale->DeleteTargetsAt(row, 1);
                return "a line less";
            case 6:
                // The new line takes over this row, so it is fetched by row again; line was read
                // before the insertion.
                if (SUCCEEDED(sale->InsertTargetAt(row)))
                    sale->GetItemTarget(row)->SetItem(sale.Item(AnyOf(kItems)));
                return "a line above";
            case 7:
                sale->SetPending(!sale->GetPending());
                return "pending or not";
            case 8:
                sale->SetAmountsIncludeTax(!sale->GetAmountsIncludeTax());
                return "with tax or without";
            case 9:
                line->SetItem(sale.Item(AnyOf(kItems)));
                return "another item";
            case 10:
                if (!sale->GetCurrencyHelper()->GetCurrency().IsHomeCurrency())
                    sale->GetCurrencyHelper()->SetExchangeRate(0.5f + 0.0001f * float(Any(5000)));
                return "another rate";
            default:
                Add(sale);
                return "a line more";
        }
    }

    // Some of the customer's credits, as far as they go.
    std::string Apply(Invoice& invoice) {
        ARCreditsList credits;
        invoice->LoadCredits(credits);
        BalType due = invoice->GetBalanceDue();
        for (int32_t n = 0; n < credits.GetCount(); ++n) {
            const ARCreditItem& credit = *credits.GetCredit(n);
            // A coin decides on each credit, and none goes beyond what is still due: with 50 due,
            // credits of 30 and 40 would give 30 and 20.
            const BalType more = Any(2) ? std::min(due, credit.openAmount) : BalType_ZERO_DOLLAR;
            // The link is given the whole amount used, so what was used before has to be added to
            // the new part.
            credits.GetAppliedCreditsList().UpdateLink(invoice->GetSourceTargRecNum(), credit.lineRecNum,
                                                       credit.used + more);
            due = due - more;
        }
        EXPECT_EQ(CInvoice::SaveCreditToInvoiceLink(invoice.trans, credits), kOk);
        return ", credits applied";
    }

    // From 0 to count - 1, or 0 without a draw if there is nothing to choose from. A remainder is
    // the same with each standard library, which the library's own distributions don't promise.
    int32_t Any(int32_t count) { return count > 0 ? int32_t(m_random() % uint32_t(count)) : 0; }

  private:
    // They differ in what a change of customer does: Northside School pays no tax, Maple Design is
    // billed in Canadian dollars, and the Lobby has lower prices and other taxes.
    static constexpr const char* kCustomers[] = {"Cooper Interiors", "Lakeside Hotel:Lobby",
                                                 "Northside School", "Maple Design"};
    // Desk Lamp stands here twice, so it comes up in 2 of 13 draws.
    static constexpr const char* kItems[] = {
        "Desk Lamp",      "Floor Lamp", "Textile Cable", "Lamp Socket",    "Bulb",
        "Fitting",        "Delivery",   "Subtotal",      "Trade Discount", "Deposit Received",
        "Reading Corner", "Desk Lamp",  "Workshop Lamp"};

    template <size_t count>
    const char* AnyOf(const char* const (&names)[count]) {
        return names[Any(count)];
    }
    template <class Kind>
    void Add(Sale<Kind>& sale) {
        CItemTarget* line = sale.Add(AnyOf(kItems), 1 + Any(12));
        // Half of the lines keep the site they have after Add; a quarter each go to the shop and
        // the warehouse.
        if (Any(2)) line->SetSite(CSite(GetSiteListPtr()->FindByName(Any(2) ? "Shop" : "Warehouse")));
    }

    // Everything is drawn in turn from this one engine, so one draw more or less changes all that
    // follow for a seed.
    std::mt19937 m_random;
};

struct AuditTest : SalesTest {
    std::vector<uint32_t> stored;

    // Whether it was stored; what comes to less than zero is refused.
    template <class Kind>
    static bool Save(Sale<Kind>& sale, const std::string& done) {
        // Turned for credit memos, whose amounts are negative, so that both kinds are judged
        // alike.
        const BalType amount = sale->ReducesStock() ? sale->GetAmount() : -sale->GetAmount();
        // Exactly zero is allowed. The refusal is itself tested: a sale with more discount than
        // goods has to bring kErrBelowZero.
        const HRESULT expected = IsNonZero(amount) && amount.IsNegative() ? kErrBelowZero : kOk;
        EXPECT_EQ(sale->SaveKeepEditing(true), expected) << done << "\n" << Shown(*sale.trans);
        return expected == kOk;
    }

    // Enters one sale and changes it up to four times. shown is the state last stored, which each
    // reopening must give again, and done grows into the history a failure prints.
    template <class Kind>
    void EnterAndChange(uint32_t seed) {
        Clerk clerk(seed);
        std::string shown, done = "seed " + std::to_string(seed) + ", new";
        uint32_t recNum = 0;
        {
            Sale<Kind> sale;
            clerk.Fill(sale);
            if (!Save(sale, done)) return;
            shown = Shown(*sale.trans);
            stored.push_back(recNum = sale->GetRecNum());
        }
        Audit(done);
        for (int32_t changes = clerk.Any(5); changes > 0 && !HasFailure(); --changes) {
            Sale<Kind> sale(recNum);
            EXPECT_EQ(Shown(*sale.trans), shown) << done;
            done += ", " + clerk.Change(sale);
            // One change in four is undone and must give back what was loaded; the sale is then
            // saved all the same.
            if (clerk.Any(4) == 0) {
                EXPECT_EQ(sale->Undo(), kOk);
                EXPECT_EQ(Shown(*sale.trans), shown) << done << ", undone";
                done += " (undone)";
            }
            // Nothing was stored here and shown stays as it is, so the next round, if there is
            // one, checks that the dropped change left no trace.
            if (sale->GetItemTargetCount() == 0 || !Save(sale, done)) continue;
            // Apply takes an Invoice, so for credit memos the call must not even be compiled. It
            // comes after the save, whose record it links to, and before shown is taken, since
            // credits lower the amount due.
            if constexpr (std::is_same_v<Kind, CInvoice>) {
                if (!sale->GetPending()) done += clerk.Apply(sale);
            }
            shown = Shown(*sale.trans);
            Audit(done);
        }
    }

    template <class Kind>
    static void VoidAndDelete(uint32_t recNum) {
        Sale<Kind> sale(recNum);
        // Odd numbers are voided before they are deleted and even ones are not, so deletion has to
        // cope with both.
        if (recNum % 2) {
            EXPECT_EQ(sale->Void(), kOk);
            EXPECT_EQ(sale->SaveKeepEditing(true), kOk);
            Audit("void");
        }
        EXPECT_EQ(sale->Delete(nullptr), kOk);
        Audit("deletion");
    }
};

TEST_F(AuditTest, WhateverHappensToSalesTheBooksAgree) {
    Audit("the sample year");
    const std::string books = Books();
    constexpr uint32_t kSeeds = 40;
    // Seeds 4, 8 and so on up to 40 are ten credit memos, the others thirty invoices, all entered
    // into the same books.
    for (uint32_t seed = 1; seed <= kSeeds && !HasFailure(); ++seed)
        seed % 4 ? EnterAndChange<CInvoice>(seed) : EnterAndChange<CCreditMemo>(seed);
    for (uint32_t recNum : stored) {
        if (HasFailure()) return;
        MasterType::GetViewByMasterId(recNum) == TVIEW_INVOICE ? VoidAndDelete<CInvoice>(recNum)
                                                               : VoidAndDelete<CCreditMemo>(recNum);
    }
    EXPECT_EQ(Books(), books);
}

// Each figure was worked out by hand, from the prices, taxes and rates of the sample company.
TEST_F(AuditTest, EveryAccountOfASale) {
    // Debits are positive and credits negative, so each row adds up to zero: 182.63 against 96.00,
    // 55.00, 18.00, 3.90 and 9.73, and 43.00 of cost against stock.
    auto moved = [this] {
        std::string text;
        for (const char* account : {"Accounts Receivable", "Accounts Receivable - CAD", "Sales:Lamps",
                                    "Sales:Repairs", "Shipping Charged", "Sales:Parts", "Sales Tax Payable",
                                    "Inventory:Finished Lamps", "Cost of Goods Sold"}) {
            const std::string amount = BalanceOf(account);
            text += (amount.empty() ? "0" : amount) + " ";
        }
        return text;
    };
    using Step = std::function<void(Invoice&)>;
    // Each step changes what the one before stored, so their order matters. Abroad a lamp is 48 /
    // 0.7318 = 65.59 and three are 196.77, which at 0.8 are worth 157.42. The cost of the lamps is
    // in home money and stays at 64.50.
    const struct {
        const char* what;
        Step change;
        const char* moved;
    } kSteps[] = {
        // Taxed are 117.90, at 8.25 %.
        {"new", [](Invoice&) {}, "182.63 0 -96.00 -55.00 -18.00 -3.90 -9.73 -43.00 43.00 "},
        {"a lamp more", [](Invoice& sale) { sale->GetItemTarget(0)->SetUOMQuantity(sale.Signed(3)); },
         "234.59 0 -144.00 -55.00 -18.00 -3.90 -13.69 -64.50 64.50 "},
        {"a customer who pays no tax", [](Invoice& sale) { sale->SetName(sale.Name("Northside School")); },
         "220.90 0 -144.00 -55.00 -18.00 -3.90 0 -64.50 64.50 "},
        // 196.77, 75.16, 24.60 and 5.33 Canadian dollars at 0.7318
        {"one abroad", [](Invoice& sale) { sale->SetName(sale.Name("Maple Design")); },
         "0 220.90 -144.00 -55.00 -18.00 -3.90 0 -64.50 64.50 "},
        // The same at 0.8: what was agreed on in his currency stays.
        {"another rate", [](Invoice& sale) { sale->GetCurrencyHelper()->SetExchangeRate(0.8f); },
         "0 241.49 -157.42 -60.13 -19.68 -4.26 0 -64.50 64.50 "},
        {"pending", [](Invoice& sale) { EXPECT_EQ(sale->SetPending(true), kOk); }, "0 0 0 0 0 0 0 0 0 "},
        // Prices are a tenth lower, with 6 % and 1.5 % tax on 151.11; deliveries cost everybody the same.
        {"not pending, and without the fitting",
         [](Invoice& sale) {
             EXPECT_EQ(sale->SetPending(false), kOk);
             // Each tax is rounded by itself: 9.07 and 2.27 make 11.34, where 7.5% of 151.11 at
             // once would give 11.33.
             sale->SetName(sale.Name("Lakeside Hotel:Lobby"));
             // Row 1 is the fitting, entered right after the lamps in row 0.
             sale->DeleteTargetsAt(1, 1);
         },
         "162.45 0 -129.60 0 -18.00 -3.51 -11.34 -64.50 64.50 "},
        {"void", [](Invoice& sale) { EXPECT_EQ(sale->Void(), kOk); }, "0 0 0 0 0 0 0 0 0 "},
    };
    uint32_t recNum = 0;
    {
        Invoice sale("Cooper Interiors");
        sale.Add("Desk Lamp", 2);
        for (const char* item : {"Fitting", "Delivery", "Bulb"}) sale.Add(item);
        ASSERT_EQ(sale->SaveKeepEditing(true), kOk);
        recNum = sale->GetRecNum();
    }
    for (const auto& step : kSteps) {
        Invoice sale(recNum);
        step.change(sale);
        EXPECT_EQ(sale->SaveKeepEditing(true), kOk) << step.what;
        EXPECT_EQ(moved(), step.moved) << step.what;
    }
}

}  // namespace
