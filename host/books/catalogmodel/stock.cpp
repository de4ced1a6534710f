#include "host/books/catalogmodel/stock.h"

#include <algorithm>

#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/ids.h"

ItemStock StockOn(int32_t item, DateType32 date) {
    Sql row(
        "SELECT quantity, value, cost FROM stock WHERE item = ? AND site = 0 AND bin = 0 AND date <= ? "
        "ORDER BY date DESC LIMIT 1");
    if (!row.With(item, date.AsULong()).Next()) return {};
    return {row.Balance(0, kBalQuantity), row.Balance(1), row.Balance(2, kBalQuantity)};
}

BalType QuantityAt(int32_t item, int32_t site, int32_t bin, DateType32 date) {
    Sql row(
        "SELECT quantity FROM stock WHERE item = ? AND site = ? AND bin = ? AND date <= ? "
        "ORDER BY date DESC LIMIT 1");
    return row.With(item, site, bin, date.AsULong()).Next() ? row.Balance(0, kBalQuantity)
                                                            : BalType(kBalQuantity, 0);
}

BalType ReservedForBuilds(int32_t item, int32_t site, int32_t bin, DateType32 date) {
    static_assert(TVIEW_BUILDASSEMBLY == 29);
    Sql row(
        "SELECT -sum(quantity) FROM line INDEXED BY line_reserved WHERE view = 29 AND NOT posted AND item = "
        "?1 "
        "AND date <= ?4 AND place > 0 AND ?2 IN (0, site) AND ?3 IN (0, bin)");
    return row.With(item, site, bin, date.AsULong()).Next() ? row.Balance(0, kBalQuantity)
                                                            : BalType(kBalQuantity, 0);
}

BalType LowestQuantityFrom(int32_t item, int32_t site, int32_t bin, DateType32 date, DateType32 until) {
    Sql later(
        "SELECT min(quantity) FROM stock WHERE item = ? AND site = ? AND bin = ? AND date > ? AND date < ?");
    const BalType now = QuantityAt(item, site, bin, date);
    const bool hasLater =
        later.With(item, site, bin, date.AsULong(), until.AsULong()).Next() && !later.IsNull(0);
    return hasLater ? std::min(now, later.Balance(0, kBalQuantity)) : now;
}

bool WasItemPostedTo(int32_t item, int32_t account) {
    return Sql("SELECT 1 FROM line WHERE item = ? AND account = ? AND posted LIMIT 1").With(item, account).Next();
}
