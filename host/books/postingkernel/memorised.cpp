/*
 * Keeps the content of memorised transactions in two tables, one row for the master and one for
 * each line, and fills a TransTag from them again. The columns are taken from the table
 * descriptions of masters and lines, with keys of their own in front, so that writing, reading and
 * the schema agree. Storing erases what was held and then writes the master and its lines under
 * their places; reading follows the places, so the transaction grows line by line.
 */
#include "host/books/postingkernel/memorised.h"

#include "host/books/postingkernel/storedtable.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/recordelements/edlist.h"

namespace {

// Built at the first call, so the schema objects below can use it while they are being initialised
// themselves.
const StoredTable<MasterType>& Masters() {
    static const StoredTable<MasterType> table = MasterTable().In("memorised_master", {"id"});
    return table;
}
const StoredTable<TargType>& Lines() {
    static const StoredTable<TargType> table = LineTable().In("memorised_line", {"id", "master", "place"});
    return table;
}

// The string is never freed, so the pointer stays valid for as long as the program runs.
const char* Keep(std::string text) {
    return (new std::string(std::move(text)))->c_str();
}

const CompanySchema kMasters(Keep("CREATE TABLE IF NOT EXISTS memorised_master(id INTEGER PRIMARY KEY" +
                                  Masters().Declarations() + ")"),
                             Masters().SchemaColumns());
const CompanySchema kLines(
    Keep("CREATE TABLE IF NOT EXISTS memorised_line(id INTEGER PRIMARY KEY, "
         "master INTEGER NOT NULL, place INTEGER NOT NULL" +
         Lines().Declarations() + ")"),
    Lines().SchemaColumns(),
    "CREATE INDEX IF NOT EXISTS memorised_line_master ON memorised_line(master, place)");

const EdListUser kUser([](const CAbstractEdListElement& element) {
    return Masters().IsStoredWith(element) || Lines().IsStoredWith(element);
});

}  // namespace

bool StoreMemorised(int32_t memorised, const TransTag& trans) {
    // Copied before anything is erased: if the copy fails, what was held stays untouched.
    TransTag content;
    if (!content.MakeCopyOf(&trans)) return false;
    bool isStored = EraseMemorised(memorised);
    Sql master(Masters().Store());
    master.Bind(1, memorised);
    Masters().Write(*content.GetMaster(), master);
    isStored = isStored && master.Run();
    // Place 0 is the source, which GetNumTargets doesn't count, hence the <=. With two targets the
    // places 0, 1 and 2 are written.
    for (int32_t place = 0; isStored && place <= content.GetNumTargets(); ++place) {
        Sql line(Lines().Store());
        // With null for its INTEGER PRIMARY KEY, SQLite gives the row a number of its own.
        line.Bind(1, nullptr);
        line.Bind(2, memorised);
        line.Bind(3, place);
        Lines().Write(*content.GetTarget(place), line);
        isStored = line.Run();
    }
    return isStored;
}

bool EraseMemorised(int32_t memorised) {
    return Sql("DELETE FROM memorised_master WHERE id = ?").With(memorised).Run() &&
           Sql("DELETE FROM memorised_line WHERE master = ?").With(memorised).Run();
}

DateType32 DateOfMemorised(int32_t memorised) {
    DateType32 date;
    Sql master("SELECT date FROM memorised_master WHERE id = ?");
    if (master.With(memorised).Next()) date.Set(uint32_t(master.Int(0)));
    return date;
}

bool ReadMemorised(int32_t memorised, TransTag& trans) {
    static const std::string kMaster = Masters().Select("WHERE id = ?"),
                             kLines = Lines().Select("WHERE master = ? ORDER BY place");
    // Cleared before the search, so the caller isn't left with former content when the answer is
    // false.
    trans.Clear();
    Sql master(kMaster.c_str());
    if (!master.With(memorised).Next()) return false;
    Masters().Read(*trans.GetMaster(), master);
    Sql line(kLines.c_str());
    TransTag* filled = &trans;
    for (line.With(memorised); line.Next();) {
        // The keys come first in the order id, master, place, so the place is column 2.
        int32_t place = int32_t(line.Int(2));
        if (!SetTotTargets(&filled, place)) return false;
        TargType& target = *trans.GetTarget(place);
        Lines().Read(target, line);
        // Older companies have kept that the cost was billed, which this one never was.
        if (target.GetIsReimb() == kReimbBilled) target.SetIsReimb(kReimbBillable);
    }
    return true;
}
