/*
 * Checks that the figures the books keep ready agree with the transactions behind them, and gives
 * back text that names each mismatch, or nothing when none is found. Some checks are SQL rules
 * whose queries select the offending rows; others read the transactions through the program's own
 * functions, work the figures out again and compare them with the tables. WhatIsWrongInTheBooks
 * runs both kinds inside one write transaction. WhatOtherCostsGoodsHave reworks the costs of goods
 * in a transaction it never commits and reports which posted amounts would change. The last two
 * functions list what was posted up to the closing date and what is still stored in the books.
 */
#include "tests/wholebooks/audit.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/timeactivities.h"
#include "host/books/postingkernel/balancechanges.h"
#include "host/books/postingkernel/itemhistory.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/postingkernel/salestaxdue.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/ground/baseruntime/text.h"
#include "tests/support/bookrules.h"

using namespace KxEnumerations;

namespace {

// The latest row for each item, site and bin. It relies on SQLite, which takes the columns outside
// the GROUP BY from the row that holds max(date): with quantity 5 on day 10 and 3 on day 12,
// quantity is 3. The text must open the query, and its last space keeps it apart from the SELECT
// that follows. Site 0 carries the item's total, the sites above 0 its parts, so a query that adds
// up both counts the goods twice.
#define STOCK_NOW \
    "WITH now AS (SELECT item, site, bin, quantity, value, max(date) FROM stock GROUP BY item, site, bin) "

// Each query selects what breaks its rule, so no rows means the rule holds. Amounts count
// thousandths of a cent: 12.34 is 1234000. Hence 501 leaves room for one rounding to the cent,
// 2000 is two cents and 5000 five. A percentage divided by 10000000 gives the rate: 825000 makes
// 0.0825, so a taxable 10000000 (100.00) bears a tax of 825000 (8.25). Where nothing matches,
// total() yields 0 but sum() yields NULL, and a comparison with NULL selects no row, so swapping
// them can silence a rule.
constexpr BookRule kFurtherRules[] = {
    {"no balance is kept without its lines",
     "SELECT kind, record, amount FROM balance WHERE amount <> 0 AND NOT EXISTS(SELECT 1 FROM line WHERE "
     "posted AND record = iif(kind = 2, name, account))"},
    {"whatever is posted is posted to an account",
     "SELECT master, view, amount FROM line WHERE posted AND amount <> 0 AND coalesce(account, 0) = 0"},
    {"what is owed for a payroll item is what its lines leave on its liability account",
     "SELECT id, owed, amount FROM (SELECT id, (SELECT -coalesce(sum(amount), 0) FROM line WHERE posted AND "
     "account = liability AND payItem = pay_item.id) AS owed FROM pay_item) LEFT JOIN payroll_due ON item = "
     "id "
     "WHERE owed <> coalesce(amount, 0)"},
    {"money is posted in whole cents",
     "SELECT master, view, amount FROM line WHERE posted AND (amount % 1000 OR foreignAmount % 1000)"},
    {"a stock account holds the value of its items", STOCK_NOW
     "SELECT asset_account, total(value) v, (SELECT total(amount) FROM line JOIN item kept ON "
     "kept.id = line.item WHERE posted AND line.account = item.asset_account AND kept.type IN (1, 2) AND "
     "lineKind < 2 AND (lineKind OR isSale IS NOT 1)) a "
     "FROM item LEFT JOIN now ON now.item = item.id AND site = 0 WHERE type IN (1, 2) "
     "GROUP BY asset_account HAVING v <> a"},
    {"an item's sites hold all of it", STOCK_NOW
     "SELECT item, total(quantity * (site = 0)) q, total(quantity * (site > 0)) s FROM now WHERE "
     "bin = 0 GROUP BY item HAVING q <> s AND NOT EXISTS(SELECT 1 FROM line WHERE line.item = now.item "
     "AND posted AND lineKind = 0 AND coalesce(site, 0) = 0 AND "
     "(quantity <> 0 OR impliedQuantity <> 0))"},
    // Of what waits in another currency in part, the home amount is rounded.
    {"Undeposited Funds holds what waits for a deposit",
     "SELECT account, sum(amount) a, (SELECT total(1.0 * amount * open / foreignAmount) FROM open_line o "
     "JOIN "
     "line waiting ON waiting.id = o.line WHERE o.account = line.account) w FROM line WHERE posted AND "
     "account IN (SELECT id FROM account WHERE special = 5) GROUP BY account HAVING abs(a - w) > 2000"},
    {"nothing is deposited twice",
     "SELECT linkedLine FROM line taker WHERE linkType = 9 AND linkedLine > 0 GROUP BY linkedLine HAVING "
     "abs(sum(foreignAmount)) + (SELECT total(amount) FROM applied WHERE charge = linkedLine AND type = 9) > "
     "(SELECT abs(foreignAmount) FROM line WHERE id = taker.linkedLine)"},
    {"a link leads to a line",
     "SELECT master, view, linkType FROM line WHERE linkedLine > 0 AND linkedLine NOT IN (SELECT id FROM "
     "line)"},
    {"only what exists is open",
     "SELECT line FROM open_line WHERE line NOT IN (SELECT id FROM line WHERE posted) UNION "
     "SELECT line FROM open_part WHERE line NOT IN (SELECT id FROM line)"},
    {"no more is open than there was",
     "SELECT master, view, foreignAmount, open FROM open_line JOIN line ON id = line WHERE "
     "abs(open) > abs(foreignAmount) OR (open < 0) <> (foreignAmount < 0)"},
    {"what a payment credits came as money, or is a discount on what it pays",
     "SELECT line.master, view, abs(sum(foreignAmount)) credited, (SELECT abs(foreignAmount) FROM line "
     "source "
     "WHERE source.master = line.master AND place = 0) money, (SELECT total(applied.amount) FROM applied "
     "JOIN line part ON part.id = credit WHERE part.master = line.master AND applied.type IN (5, 16, 17)) "
     "given FROM line JOIN account ON account.id = line.account WHERE place > 0 AND posted AND "
     "account.type IN (1, 5) AND view IN (7, 14, 15) GROUP BY line.master HAVING credited <> money + given"},
    {"the whole is worth what its rate makes of it, rounded once",  // a receipt apart, what its bill cost
     "SELECT line.master, line.view, foreignAmount, amount, exchangeRate FROM line JOIN master ON master.id "
     "= "
     "line.master WHERE place = 0 AND NOT revaluing AND line.view NOT IN (18, 19, 29, 36) AND "
     "abs(amount - foreignAmount * exchangeRate) > 501"},
    {"a link gains or loses what lies between the two rates",  // and some cents
     "SELECT credit, charge, applied.amount, paid.exchangeRate, owed.exchangeRate, gained.amount FROM "
     "applied "
     "JOIN line payment ON payment.id = credit JOIN line debt ON debt.id = charge JOIN master paid ON "
     "paid.id "
     "= payment.master JOIN master owed ON owed.id = debt.master JOIN account ON account.id = debt.account "
     "LEFT JOIN line gained ON gained.id = difference WHERE account.currency > 1 AND applied.type NOT IN "
     "(5, 16, 17) AND abs(abs(coalesce(gained.amount, 0)) - applied.amount * abs(paid.exchangeRate - "
     "owed.exchangeRate)) > 5000"},
    {"a tax is its percentage of what is taxable",
     "SELECT line.master, line.view, taxable, price, foreignAmount FROM line JOIN master ON master.id = "
     "line.master WHERE isTransTax AND instr(price, '%') AND foreignAmount <> 0 AND NOT "
     "coalesce(taxIncluded, 0) AND abs(taxable * (price / 10000000.0) - foreignAmount) > 501"},
    {"what is taxable stands on the lines",
     "SELECT tax.master, tax.view, tax.taxable, total(line.foreignAmount) t FROM line tax JOIN master ON "
     "master.id = tax.master JOIN line ON line.master = tax.master JOIN sales_tax_code code ON code.id = "
     "line.salesTaxCode AND code.taxable LEFT JOIN item ON item.id = line.item WHERE tax.isTransTax AND "
     "tax.foreignAmount <> 0 AND NOT coalesce(taxIncluded, 0) AND line.lineKind = 0 AND NOT line.isTransTax "
     "AND coalesce(item.type, 0) <= 5 AND NOT EXISTS(SELECT 1 FROM line off WHERE off.master = tax.master "
     "AND off.isDiscount) GROUP BY tax.id HAVING tax.taxable <> t"},
    {"an order, a receipt or a bill is taken over in full once",
     "SELECT taken.master, taken.view, taken.id, taken.quantity, group_concat(taker.master) FROM line taker "
     "JOIN line taken ON taken.id = taker.linkedLine WHERE taker.linkedLine > 0 AND taker.linkType IN "
     "(15, 18, 20, 26, 27) AND taken.quantity <> 0 AND NOT instr(taken.price, '%') GROUP BY taken.id, "
     "taker.linkType HAVING "
     "count(DISTINCT taker.master) > 1 AND min(abs(coalesce(taker.quantity, 0))) >= abs(taken.quantity)"},
};

// The space at the end separates the numbers when several are strung together in one message.
std::string Text(int64_t number) {
    return std::to_string(number) + " ";
}

// Only the first column of the first row counts. No row reads as 0, so a figure that isn't kept
// equals a figure of zero, and so does the NULL-free sum of nothing.
int64_t NumberOf(Sql& question) {
    return question.Next() ? question.Int(0) : 0;
}

// Each kept figure, worked out anew from the transactions as a window reads them.
class Recount {
  public:
    // The ids are read to the end before the first transaction is opened, so this query is
    // finished when the others start. The two comparisons come last because they need the sums
    // that Add gathers over all transactions.
    Recount() {
        std::vector<uint32_t> masters;
        for (Sql row("SELECT id FROM master"); row.Next();) masters.push_back(uint32_t(row.Int(0)));
        for (uint32_t master : masters) Add(master);
        CompareDebts();
        CompareNumbers();
    }
    // One line of text for each mismatch; empty once the constructor is done if everything agreed.
    std::string wrong;

  private:
    void Add(uint32_t master) {
        TransTag trans, *read = &trans;
        if (!TransTag::ReadTrans(master, &read)) wrong += "a transaction can be read: " + Text(master) + "\n";
        // Places count up from 0 until GetTarget gives null, so the line at place 0 is checked
        // like the rest.
        for (int32_t place = 0; const TargType* line = trans.GetTarget(place); ++place) {
            AddDebt(*line);
            CompareOrder(*line);
            // One line may move several numbers, and each move is added under its own item,
            // number, site and bin. What comes in and what goes out cancel, so the sum is what
            // should be in stock there.
            for (const NumberMove& move : NumberMovesOf(*line)) {
                std::string number = move.number.c_str();
                // Capitals here match upper(number) in CompareNumbers; otherwise one number in two
                // spellings would leave two rests. The cast to uint8_t is needed because toupper
                // is undefined for negative char values.
                for (char& letter : number) letter = char(std::toupper(uint8_t(letter)));
                m_numbers[{line->GetItem().GetRecNum(), number, move.site, move.bin}] +=
                    move.quantity.Figure();
            }
        }
    }

    // Only posted lines on receivable or payable accounts count. Their open amounts are used
    // twice: at once against open_line, and summed by account and name for CompareDebts.
    void AddDebt(const TargType& line) {
        const CAccnt& account = line.GetAccnt();
        if (!line.GetIsPosted() || !account.IsValid()) return;
        if (account.GetType() != kAccntReceivable && account.GetType() != kAccntPayable) return;
        // With 0 the open amount comes in the home currency, which is what CompareDebts sets
        // against sum(amount). With 1, below, it comes in the currency that open_line keeps.
        // Mixing them up shows only on accounts in a foreign currency.
        m_debts[{account.GetRecNum(), line.GetName().GetRecNum()}] += OpenTargetBalance(&line, 0).Figure();
        const int64_t open = OpenTargetBalance(&line, 1).Figure();
        // A line without a row in open_line reads as 0, so a fully settled line needs no row.
        const int64_t kept =
            NumberOf(Sql("SELECT open FROM open_line WHERE line = ?").With(line.GetRecNum()));
        if (open != kept)
            wrong += "what is open is what the links leave: " + Text(line.GetRecNum()) + Text(open) +
                     Text(kept) + "\n";
    }
    // Links only shift what is open from one line to another, so for each account and name the
    // open amounts must add up to the plain sum of the lines. An invoice of 100 with a payment of
    // 60 linked to it leaves 40 and 0 open, and the lines sum to 100 - 60 = 40.
    void CompareDebts() {
        Sql lines("SELECT sum(amount) FROM line WHERE posted AND account = ? AND coalesce(name, 0) = ?");
        for (const auto& [of, open] : m_debts) {
            const int64_t balance = NumberOf(lines.With(of.first, of.second));
            if (open != balance) {
                wrong += "what is open adds up to the balance in the home currency too: " + Text(of.first) +
                         Text(of.second) + Text(open) + Text(balance) + "\n";
            }
        }
    }

    // Runs for every line, whether it belongs to an order or not: without a row in open_part both
    // quantities must come out as 0.
    void CompareOrder(const TargType& line) {
        const OrderProgress progress = ReadOrderProgress(line.GetRecNum());
        Sql kept("SELECT toReceive, toBill FROM open_part WHERE line = ?");
        const bool isKept = kept.With(line.GetRecNum()).Next();
        // Int is asked only when Next found a row; the columns stand in the order of the SELECT,
        // to receive first, to bill second.
        if ((isKept ? kept.Int(0) : 0) != progress.Left().Figure() ||
            (isKept ? kept.Int(1) : 0) != progress.LeftToBill().Figure())
            wrong += "an order's open quantity is what its links leave: " + Text(line.GetRecNum()) + "\n";
    }

    void CompareNumbers() {
        const bool areUnique = NumberPrefs().GetSerialNumberNoDuplicates();
        // The sum runs over all sites and bins, so one piece listed in two places is found too.
        Sql twice("SELECT item, number FROM number_stock GROUP BY item, number HAVING sum(quantity) > ?");
        // areUnique is tested before Next, so with duplicates allowed in the preferences no row is
        // read.
        for (twice.With(BalType_ONE_QUANTITY.Figure()); areUnique && twice.Next();)
            wrong += std::string("a piece is in stock once: ") + twice.Text(1) + "\n";
        // Taking the table away from the sums of the lines finds errors on both sides. Lines that
        // put 2 in a bin where the table has 2 leave 0; a number known only to the table leaves a
        // negative rest, one known only to the lines a positive one.
        for (Sql row("SELECT item, upper(number), site, bin, quantity FROM number_stock"); row.Next();)
            m_numbers[{row.Int(0), row.Text(1), row.Int(2), row.Int(3)}] -= row.Int(4);
        for (const auto& [of, rest] : m_numbers) {
            if (rest)
                wrong += "a number is where its lines put it: " + std::get<1>(of) + " " + Text(rest) + "\n";
        }
    }

    // Sums of open amounts in the home currency.
    std::map<std::pair<int32_t, int32_t>, int64_t> m_debts;  // account, name
    // Keyed by item, number in capitals, site and bin. It holds the sums of the lines first, and
    // the differences from number_stock after CompareNumbers.
    std::map<std::tuple<int64_t, std::string, int64_t, int64_t>, int64_t> m_numbers;
};

// Recorded time has no number, and the line that pays it may get another customer and item. Who hasn't worked
// that day has taken over somebody else's bill.
std::string TimePaidTwice() {
    std::string wrong;
    // Counts the paid lines with a time for each name and day; the name is taken from the line at
    // place 0 of the same transaction. GROUP BY 1, 2 means the first two columns.
    for (Sql row("SELECT source.name, part.serviceDate, count(*) FROM line part JOIN line source ON "
                 "source.master = part.master AND source.place = 0 WHERE part.fromTime AND "
                 "part.quantity > 0 GROUP BY 1, 2");
         row.Next();) {
        DateType32 day;
        day.Set(uint32_t(row.Int(1)));
        TActList worked;
        TActListCreate(&worked,
                       {int32_t(row.Int(0)), TActCriteria::kByName | TActCriteria::kByPeriod, day, day});
        // Three paid lines against two recorded activities are reported. Three against none are
        // not, for the reason given above.
        if (worked.GetCount() && row.Int(2) > worked.GetCount())
            wrong += "time is paid once: " + Text(row.Int(0)) + Text(row.Int(1)) + Text(row.Int(2)) + "\n";
    }
    return wrong;
}

// Where tax is owed only when the customer pays, the list leaves out what is unpaid.
std::string WrongSalesTax() {
    constexpr int32_t kOwedWhenInvoiced = 1, kFarAhead = 20000;
    // Under any other setting the list and the balance may rightly differ, so nothing is compared.
    if (SalesPrefs().GetTaxAppMeth() != kOwedWhenInvoiced) return "";
    int64_t due = 0;
    // The balance below has no limit of date, so the list is asked for a day far ahead to take in
    // tax dated after today as well.
    for (const SalesTaxDue& row : GetSalesTaxDue(DateAdd(GetSystemDate(), kFarAhead)))
        due += row.due.Figure();
    // Tax owed stands as a negative amount in the balance; the minus sign makes it comparable with
    // the sum of the list.
    Sql balance("SELECT -amount FROM balance JOIN account ON id = record WHERE kind = 1 AND special = 4");
    const int64_t owed = NumberOf(balance);
    return due == owed ? ""
                       : "Sales Tax Payable is what Pay Sales Tax lists: " + Text(due) + Text(owed) + "\n";
}

using PostedAmounts = std::map<int64_t, int64_t>;

// Amounts by line id, to be taken before and after a change and compared.
PostedAmounts ReadPostedAmounts() {
    PostedAmounts amounts;
    for (Sql row("SELECT id, amount FROM line WHERE posted"); row.Next();) amounts[row.Int(0)] = row.Int(1);
    return amounts;
}

std::string Broken(std::span<const BookRule> rules) {
    std::string wrong;
    for (const BookRule& rule : rules) {
        // The rule's name goes in front of its rows, and a rule without rows adds nothing, so an
        // empty result means that all the rules hold.
        if (const std::string rows = Rows(rule.broken); !rows.empty()) wrong += rule.what + (": " + rows);
    }
    return wrong;
}

// Here any row counts as something left over. Balances and stock may keep rows as long as their
// figures are zero.
constexpr BookRule kEmptyBooks[] = {
    {"transactions", "SELECT id, view FROM master"},
    {"lines", "SELECT master, view FROM line"},
    {"balances", "SELECT * FROM balance WHERE amount <> 0"},
    {"stock", "SELECT * FROM stock WHERE quantity <> 0 OR value <> 0"},
    {"numbers", "SELECT * FROM number_stock"},
    {"links", "SELECT * FROM applied"},
    {"open lines", "SELECT * FROM open_line"},
    {"open orders", "SELECT * FROM open_part"},
};

}  // namespace

std::string WhatIsWrongInTheBooks() {
    WriteTransaction standStill;  // another program may be at work
    if (!standStill.IsOpen()) return "the company can't be held still\n";
    // All checks run within the same transaction, so they compare figures of one moment. None
    // needs the result of another; the text still comes in the order written here.
    const std::string wrong =
        Broken(kBookRules) + Broken(kFurtherRules) + Recount().wrong + TimePaidTwice() + WrongSalesTax();
    standStill.Commit();
    return wrong;
}

std::string WhatOtherCostsGoodsHave() {
    WriteTransaction trial;  // nothing of it is stored
    const PostedAmounts before = ReadPostedAmounts();
    BalanceChanges balances;
    std::vector<int32_t> items;
    // The list of items is complete before the first Rework, so no query is still reading stock
    // while the costs are worked out again.
    for (Sql row("SELECT DISTINCT item FROM stock"); row.Next();) items.push_back(int32_t(row.Int(0)));
    for (const int32_t item : items) ItemHistory(item).Rework(0, nullptr, balances, true);
    std::string wrong;
    // Read within the same transaction, so the reworked amounts are visible here though they are
    // never committed. Each message gives the line, the old amount and the new one; a line that
    // wasn't posted before shows 0 as its old amount.
    for (const auto& [line, amount] : ReadPostedAmounts()) {
        const auto was = before.find(line);
        if (was == before.end() || was->second != amount)
            wrong += "line " + Text(line) + Text(was == before.end() ? 0 : was->second) + Text(amount) + "\n";
    }
    return wrong;
}

// One row of date, account and net amount for each day up to and including the closing date.
// Amounts that cancel on the same day and account, such as 500 and -500, leave no row, so a change
// that nets to nothing there doesn't show.
std::string GetClosedPeriod() {
    Sql row(
        "SELECT date, account, sum(amount) moved FROM line WHERE posted AND date <= ? GROUP BY date, account "
        "HAVING moved <> 0");
    std::string moved;
    for (row.With(PrefGetPrefHandle()->GetCurrentClosingDate().AsULong()); row.Next();)
        moved += Text(row.Int(0)) + Text(row.Int(1)) + Text(row.Int(2)) + "\n";
    return moved;
}

// Empty text means that none of the tables listed in kEmptyBooks holds anything that counts.
std::string WhatIsLeftInTheBooks() {
    return Broken(kEmptyBooks);
}
