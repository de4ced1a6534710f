#pragma once
// Many rows at once, without a save each: copies of a stored transaction or list record that differ in a few
// columns. Those are SQL expressions of `n`, the number of the copy from 0.
//
//   const Copies bills = CopyTransaction(bill, 10'000, {{"date", DayOf(10'000)}});
//   ApplyInFull(payments, 1, bills, 0, kLinkBillCheck);
//   CountBooksAnew();

#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>

#include "host/books/commonkit/datetype.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"

using BulkColumns = std::map<std::string, std::string>;

inline void RunBulk(const std::string& statement) {
    if (Sql(statement.c_str()).Run()) return;
    std::fprintf(stderr, "refused: %s\n", statement.c_str());
    std::exit(1);
}

inline std::string Counting(int64_t count) {
    return "WITH RECURSIVE copy(n) AS (SELECT 0 UNION ALL SELECT n + 1 FROM copy WHERE n + 1 < " +
           std::to_string(count) + ") ";
}

// Columns that the table has not are passed over.
inline void CopyRows(const std::string& table, const std::string& which, int64_t count,
                     const BulkColumns& columns) {
    std::string values;
    Sql names("SELECT name FROM pragma_table_info(?)");
    for (names.With(table); names.Next();) {
        auto own = columns.find(names.Text(0));
        values += values.empty() ? "" : ", ";
        values += own == columns.end() ? "original.\"" + std::string(names.Text(0)) + '"' : own->second;
    }
    if (count <= 0) return;
    RunBulk(Counting(count) + "INSERT INTO " + table + " SELECT " + values + " FROM copy CROSS JOIN " +
            table + " original WHERE " + which);
}

// The date of a copy, when that many are spread evenly over the ten years before today.
inline std::string DayOf(int64_t count) {
    constexpr int32_t kDays = 3650;
    WriteTransaction write;
    RunBulk("CREATE TEMP TABLE IF NOT EXISTS bulk_day(day INTEGER PRIMARY KEY, date INTEGER)");
    for (int32_t day = 0; day < kDays; ++day) {
        Sql("REPLACE INTO bulk_day VALUES(?, ?)")
            .With(day, DateAdd(GetSystemDate(), day - kDays).AsULong())
            .Run();
    }
    write.Commit();
    return "(SELECT date FROM bulk_day WHERE day = n * " + std::to_string(kDays) + " / " +
           std::to_string(count) + ")";
}

struct Copies {
    uint32_t first, step;
    int64_t count;

    std::string Master() const {
        return "(" + std::to_string(first) + " + n * " + std::to_string(step) + ")";
    }
    std::string Line(int32_t place) const { return "(" + Master() + " + " + std::to_string(place + 1) + ")"; }
};

// The columns are those of its master record and of all its lines.
inline Copies CopyTransaction(const TransTag& stored, int64_t count, BulkColumns columns = {}) {
    const uint32_t step = uint32_t(stored.GetNumTargets()) + 2;
    const std::string master = std::to_string(stored.GetMaster()->GetRecNum());
    WriteTransaction write;
    const Copies copies{NextCompanyNumber("transaction", uint32_t(count) * step + 1), step, count};
    columns["id"] = columns["master"] = copies.Master();
    CopyRows("master", "original.id = " + master, count, columns);
    columns["id"] = copies.Master() + " + 1 + original.place";
    CopyRows("line", "original.place >= 0 AND original.master = " + master, count, columns);
    if (!write.Commit()) std::exit(1);
    return copies;
}

// Each credit pays the charge with its number.
inline void ApplyInFull(const Copies& credits, int32_t creditPlace, const Copies& charges,
                        int32_t chargePlace, LinkTypeType type) {
    if (credits.count <= 0) return;
    RunBulk(Counting(credits.count) + "INSERT INTO applied(credit, charge, type, amount) SELECT line.id, " +
            charges.Line(chargePlace) + ", " + std::to_string(type) +
            ", abs(foreignAmount) FROM copy CROSS JOIN line ON line.id = " + credits.Line(creditPlace));
}

// The balances, and what is open. Of a company with one currency.
inline void CountBooksAnew() {
    WriteTransaction write;
    RunBulk("DELETE FROM balance");
    RunBulk(
        "INSERT INTO balance SELECT 1, account, coalesce(sum(amount), 0) FROM line NOT INDEXED "
        "WHERE posted AND account > 0 GROUP BY account");
    RunBulk(
        "INSERT INTO balance SELECT 2, name, coalesce(sum(amount), 0) FROM line NOT INDEXED WHERE posted AND "
        "name > 0 AND account IN (SELECT id FROM account WHERE type IN (1, 5)) GROUP BY name");
    StoreAllOpenAmounts();
    StoreAllOrderProgress();
    if (!write.Commit()) std::exit(1);
}
