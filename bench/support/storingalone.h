#pragma once
// What SQLite alone takes for the lines of a transaction: in microseconds, a database transaction each time,
// into a table with the columns and indexes of the open company's own. The least that a save can cost.

#include <cstdlib>
#include <string>
#include <vector>

#include "bench/support/median.h"
#include "host/books/postingkernel/storedtable.h"
#include "host/books/postingkernel/transtag.h"

inline void MakeTableAlone() {
    std::vector<std::string> statements;
    Sql schema(
        "SELECT sql FROM sqlite_schema WHERE tbl_name = 'line' AND sql IS NOT NULL ORDER BY type DESC");
    while (schema.Next()) statements.push_back(schema.Text(0));
    schema.Restart();
    auto put = [](std::string& text, const std::string& before, const std::string& now) {
        if (size_t at = text.find(before); at != std::string::npos) text.replace(at, before.size(), now);
    };
    for (std::string& statement : statements) {
        put(statement, " line_", " IF NOT EXISTS alone_");
        put(statement, "TABLE line(", "TABLE IF NOT EXISTS alone(");
        put(statement, " ON line(", " ON alone(");
        put(statement, "REFERENCES master(id) ON DELETE CASCADE", "");
        Sql(statement.c_str()).Run();
    }
}

// Told beside the first, so that a new index can't hide in the baseline.
enum class Indexes { kTheSame, kNone };

inline double TimeOfStoringAlone(int runs, const TransTag& trans, Indexes indexes = Indexes::kTheSame) {
    MakeTableAlone();
    Sql("CREATE TABLE IF NOT EXISTS bare AS SELECT * FROM line WHERE 0").Run();
    const StoredTable<TargType> alone =
        LineTable().In(indexes == Indexes::kNone ? "bare" : "alone", {"id", "master", "place"});
    static uint32_t next = 1;  // number of a transaction or line
    return MedianTime(runs, [&](int) {
        WriteTransaction write;
        Sql store(alone.Add());
        const uint32_t master = next++;
        for (int32_t n = 0; n <= trans.GetNumTargets(); ++n) {
            store.With(next++, master, n);
            LineTable().Write(*trans.GetTarget(n), store);
            store.Run();
        }
        if (!write.Commit()) std::exit(1);
    });
}
