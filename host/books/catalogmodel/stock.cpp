/*
 * Answers how much of an item there is and what it costs, and hands stock without a site to the
 * first one. A row of `stock` holds the balance at the end of its date, not a movement, so the
 * lookups take the newest row up to the day asked for. Site 0 with bin 0 is the total of the item,
 * and a site with bin 0 is that site with all its bins. PlaceStockAtFirstSite first names the site
 * on the documents, then derives its balances from the total and the other sites.
 */
#include "host/books/catalogmodel/stock.h"

#include <algorithm>

#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/ids.h"

// With rows on 3 and 10 March, 7 March gets the one of the 3rd. Before the first row the quantity
// is zero and the cost empty; a NULL cost is also returned empty, so that an unknown cost can be
// told from one of zero.
ItemStock StockOn(int32_t item, DateType32 date) {
    Sql row(
        "SELECT quantity, value, cost FROM stock WHERE item = ? AND site = 0 AND bin = 0 AND date <= ? "
        "ORDER BY date DESC LIMIT 1");
    if (!row.With(item, date.AsULong()).Next()) return {};
    return {row.Balance(0, kBalQuantity), row.Balance(1),
            row.IsNull(2) ? refBalEmptyQty() : row.Balance(2, kBalQuantity)};
}

namespace {

// The item's own unit cost wins; only an assembly without one is added up from its members. Two of
// a member at 3 and one at 4 make 2 × 3 + 1 × 4 = 10. A member's average cost on the day goes
// before its usual cost, and a member without a quantity counts as one.
BalType UsualCost(const CItem& item, DateType32 date, int32_t depth) {
    constexpr int32_t kDeepest = 6;  // an assembly that came to contain itself
    BalType cost = Bal2Qnty(item.GetUnitCost());
    if (IsNonZero(cost) || item.GetType() != KxEnumerations::kItemAssembly || depth > kDeepest) return cost;
    for (const CItem::Member& member : item.GetMembers()) {
        const BalType known = StockOn(member.item, date).cost;
        const BalType each = IsNonZero(known) ? known : UsualCost(CItem(member.item), date, depth + 1);
        cost = cost +
               BalMultiplyQnty(each, member.quantity.HasFigure() ? member.quantity : BalType_ONE_QUANTITY);
    }
    return cost;
}

}  // namespace

// A recorded cost is kept even when it is zero, while UsualCost looks further for a member whose
// recorded cost is zero. Only the estimate is raised to zero when negative.
BalType UnitCostOn(int32_t item, DateType32 date) {
    const BalType known = StockOn(item, date).cost;
    // A vendor may have paid for being rid of it.
    return known.HasFigure() ? known : std::max(UsualCost(CItem(item), date, 0), BalType(kBalQuantity, 0));
}

BalType QuantityAt(int32_t item, int32_t site, int32_t bin, DateType32 date) {
    Sql row(
        "SELECT quantity FROM stock WHERE item = ? AND site = ? AND bin = ? AND date <= ? "
        "ORDER BY date DESC LIMIT 1");
    return row.With(item, site, bin, date.AsULong()).Next() ? row.Balance(0, kBalQuantity)
                                                            : BalType(kBalQuantity, 0);
}

// The balance of the whole site less the latest balance of each bin: 10 at the site with 4 and 3
// in bins leaves 3. A bin without a row yields NULL, which sum() skips, and coalesce covers a site
// without bins. The aggregate always gives a row, so Next() needs no test.
BalType QuantityInNoBin(int32_t item, int32_t site, DateType32 date) {
    Sql bins(
        "SELECT coalesce(sum((SELECT quantity FROM stock WHERE item = ?1 AND site = ?2 AND bin = site.id AND "
        "date <= ?3 ORDER BY date DESC LIMIT 1)), 0) FROM site WHERE parent = ?2");
    bins.With(item, site, date.AsULong()).Next();
    return QuantityAt(item, site, 0, date) - bins.Balance(0, kBalQuantity);
}

// Sites are ranked by the balance on the day, then by today's, then by the latest row, then by id.
// Balances below zero count as zero, so a site that is short ties with an empty one. A NULL `last`
// in the top row means that no site ever had a row for the item; then only a single site is an
// answer.
int32_t SiteHolding(int32_t item, DateType32 date) {
    Sql site(
        "WITH place AS (SELECT id, "
        "(SELECT quantity FROM stock WHERE item = ?1 AND site = site.id AND bin = 0 AND date <= ?2 "
        "ORDER BY date DESC LIMIT 1) AS then_, "
        "(SELECT quantity FROM stock WHERE item = ?1 AND site = site.id AND bin = 0 "
        "ORDER BY date DESC LIMIT 1) AS now_, "
        "(SELECT max(date) FROM stock WHERE item = ?1 AND site = site.id AND bin = 0) AS last "
        "FROM site WHERE NOT deleted AND NOT hidden AND NOT drop_ship AND parent = 0) "
        "SELECT id, last, (SELECT count(*) FROM place) FROM place "
        "ORDER BY max(coalesce(then_, 0), 0) DESC, max(coalesce(now_, 0), 0) DESC, last DESC, id LIMIT 1");
    if (!site.With(item, date.AsULong()).Next()) return 0;
    const bool isOnlySite = site.Int(2) == 1;
    return isOnlySite || !site.IsNull(1) ? int32_t(site.Int(0)) : 0;
}

// Unlike SiteHolding, this keeps hidden and drop-ship sites in. A site without a row has NULL for
// `there` and drops out.
std::vector<int32_t> SitesHolding(int32_t item, DateType32 date) {
    std::vector<int32_t> sites;
    Sql site(
        "SELECT id, (SELECT quantity FROM stock WHERE item = ? AND site = site.id AND bin = 0 AND date <= ? "
        "ORDER BY date DESC LIMIT 1) AS there FROM site WHERE NOT deleted AND parent = 0 AND there > 0 "
        "ORDER BY there DESC, id");
    for (site.With(item, date.AsULong()); site.Next();) sites.push_back(int32_t(site.Int(0)));
    return sites;
}

BalType ReservedForBuilds(int32_t item, int32_t site, int32_t bin, DateType32 date) {
    // The query spells the view out as 29, so this stops the build if the constant changes. In
    // SQLite, INDEXED BY makes the statement fail when the index can't be used, so the conditions
    // have to keep fitting it.
    static_assert(TVIEW_BUILDASSEMBLY == 29);
    Sql row(
        "SELECT -sum(quantity) FROM line INDEXED BY line_reserved WHERE view = 29 AND NOT posted AND item = "
        "?1 "
        "AND date <= ?4 AND place > 0 AND ?2 IN (0, site) AND ?3 IN (0, bin)");
    return row.With(item, site, bin, date.AsULong()).Next() ? row.Balance(0, kBalQuantity)
                                                            : BalType(kBalQuantity, 0);
}

// The balance carried into the first day counts along with the rows after it: 8 now, then 5 and
// 12, gives 5. Without later rows min() still returns a row, holding NULL, hence the test.
BalType LowestQuantityFrom(int32_t item, int32_t site, int32_t bin, DateType32 date, DateType32 until) {
    Sql later(
        "SELECT min(quantity) FROM stock WHERE item = ? AND site = ? AND bin = ? AND date > ? AND date < ?");
    const BalType now = QuantityAt(item, site, bin, date);
    const bool hasLater =
        later.With(item, site, bin, date.AsULong(), until.AsULong()).Next() && !later.IsNull(0);
    return hasLater ? std::min(now, later.Balance(0, kBalQuantity)) : now;
}

bool WasTakenBetween(int32_t item, DateType32 first, DateType32 until) {
    Sql taken(
        "SELECT 1 FROM line WHERE item = ? AND date >= ? AND date < ? AND posted AND lineKind = 0 AND "
        "coalesce(quantity, impliedQuantity) < 0 LIMIT 1");
    return taken.With(item, first.AsULong(), until.AsULong()).Next();
}

namespace {

// Sorting by `hidden` first means that a hidden site is taken only when there is no visible one.
int32_t FirstSite() {
    Sql first(
        "SELECT id FROM site WHERE NOT deleted AND parent = 0 AND NOT drop_ship ORDER BY hidden, id LIMIT 1");
    return first.Next() ? int32_t(first.Int(0)) : 0;
}

// Documents that moved stock, and the builds that wait.
void NameSiteOnLines(int32_t site) {
    // Picks lines of stock items without a site: builds whether posted or not, otherwise posted
    // sales, purchases, and adjustments that change a quantity or a number. All three statements
    // share it, so their parameters are numbered and bound alike.
    constexpr char kPlaceless[] =
        "coalesce(site, 0) = 0 AND lineKind = 0 AND item IN (SELECT id FROM item WHERE type IN (?2, ?3)) AND "
        "(view = ?4 OR (posted AND place > 0 AND (isSale OR isPurchase OR (view = ?5 AND (quantity <> 0 OR "
        "numberDelta <> 0)))))";
    auto run = [&](const std::string& statement) {
        Sql(statement.c_str())
            .With(site, KxEnumerations::kItemInventory, KxEnumerations::kItemAssembly, TVIEW_BUILDASSEMBLY,
                  TVIEW_ITEMADJ)
            .Run();
    };
    run(std::string("UPDATE master SET site = ?1 WHERE coalesce(site, 0) = 0 AND view IN (?4, ?5) AND id IN "
                    "(SELECT master FROM line WHERE ") +
        kPlaceless + ")");
    // Who has one open would store it without the site: he has to read it again.
    run(std::string("UPDATE line SET writeCount = writeCount + 1 WHERE place = 0 AND master IN "
                    "(SELECT master FROM line WHERE ") +
        kPlaceless + ")");
    // This has to run last: once the lines have a site, the condition no longer finds them for the
    // two statements above.
    run(std::string("UPDATE line SET site = ?1 WHERE ") + kPlaceless);
}

// All of an item that lies at no other site. It may have moved between sites before any of it was bought.
void CountRestAt(int32_t site) {
    // The site's own rows go first, so that they don't count among the other sites below. Each
    // date with a balance then gets the total less the other sites: with 10 in all from day 1 and
    // 4 elsewhere from day 5, the site gets 10 on day 1 and 6 on day 5.
    Sql("DELETE FROM stock WHERE site = ? AND bin = 0").With(site).Run();
    Sql("INSERT INTO stock(item, site, bin, date, quantity) SELECT item, ?, 0, date, "
        "coalesce((SELECT quantity FROM stock total WHERE total.item = day.item AND total.site = 0 AND "
        "total.bin = 0 AND total.date <= day.date ORDER BY date DESC LIMIT 1), 0) - "
        "(SELECT coalesce(sum((SELECT quantity FROM stock there WHERE there.item = day.item AND "
        "there.site = other.id AND there.bin = 0 AND there.date <= day.date ORDER BY date DESC LIMIT 1)), 0) "
        "FROM site other WHERE other.parent = 0) FROM (SELECT DISTINCT item, date FROM stock WHERE bin = 0) "
        "day")
        .With(site)
        .Run();
    // Numbers without a site are added to what the site already has, in the same bin. The rows
    // they came from may be deleted only after that.
    Sql("INSERT INTO number_stock(item, number, site, bin, quantity) "
        "SELECT item, number, ?, bin, quantity FROM number_stock WHERE site = 0 "
        "ON CONFLICT DO UPDATE SET quantity = quantity + excluded.quantity")
        .With(site)
        .Run();
    Sql("DELETE FROM number_stock WHERE site = 0 OR quantity = 0").Run();
}

}  // namespace

// Both steps share one transaction, so documents and balances change together. Without a suitable
// site nothing changes. A second run works the balances out anew instead of adding to them.
void PlaceStockAtFirstSite() {
    WriteTransaction save;
    const int32_t site = FirstSite();
    if (site) NameSiteOnLines(site);
    if (site) CountRestAt(site);
    save.Commit();
}

// Earlier versions sold goods from no site.
static const CompanyUpgrade kGoodsWithoutSite("goods without a site", [] {
    // The preferences have to be read before StockPrefs() is asked, and are dropped again
    // afterwards.
    ReadCompanyPreferences();
    if (StockPrefs().GetMultiSite()) PlaceStockAtFirstSite();
    ForgetCompanyPreferences();
});

bool WasItemPostedTo(int32_t item, int32_t account) {
    return Sql("SELECT 1 FROM line WHERE item = ? AND account = ? AND posted LIMIT 1")
        .With(item, account)
        .Next();
}
