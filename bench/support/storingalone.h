#pragma once
// What SQLite alone takes for the lines of a transaction: in microseconds, a database transaction each time,
// into a table of the same columns in the open company. The least that a save can cost.

#include <cstdlib>
#include <string>

#include "bench/support/median.h"
#include "host/postingkernel/storedtable.h"
#include "host/postingkernel/transtag.h"

inline double TimeOfStoringAlone(int runs, const TransTag& trans) {
    Sql("CREATE TABLE IF NOT EXISTS alone AS SELECT * FROM line WHERE 0").Run();
    const int columns = Sql("SELECT * FROM alone").ColumnCount();
    std::string marks = "?";
    for (int i = 1; i < columns; ++i) marks += ", ?";
    const std::string insert = "INSERT INTO alone VALUES(" + marks + ")";
    return MedianTime(runs, [&](int) {
        WriteTransaction write;
        Sql store(insert.c_str());
        for (int32_t n = 0; n <= trans.GetNumTargets(); ++n) {
            store.With(trans.GetTarget(n)->GetRecNum(), trans.GetMaster()->GetRecNum(), n);
            LineTable().Write(*trans.GetTarget(n), store);
            store.Run();
        }
        if (!write.Commit()) std::exit(1);
    });
}
