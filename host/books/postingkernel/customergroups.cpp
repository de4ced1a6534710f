/*
 * Keeps billing groups and their members in two tables. Each change runs in a write transaction of
 * its own, and its status tells only whether that was committed: renaming or deleting an id that
 * doesn't exist changes nothing and still succeeds. The lists are read row by row and then checked
 * against a count, so a list cut short is reported as failed.
 */
#include "host/books/postingkernel/customergroups.h"

#include "host/books/storekernel/companyfile.h"

namespace NSCustomerGrpMgmt {

namespace {

// SQLite numbers place by itself, above the highest one present, so ordering by it gives the order
// of adding. The cascade takes a group's members along when foreign keys are switched on for the
// connection.
const CompanySchema kGroups(
    "CREATE TABLE IF NOT EXISTS billing_group(id INTEGER PRIMARY KEY, name TEXT NOT NULL);"
    "CREATE TABLE IF NOT EXISTS billing_member(place INTEGER PRIMARY KEY, billingGroup INTEGER NOT NULL "
    "REFERENCES billing_group ON DELETE CASCADE, name INTEGER NOT NULL, UNIQUE(billingGroup, name))");

Util::Status Commit(WriteTransaction& save) {
    return save.Commit() ? Util::Status::GetSucceeded() : Util::Status::GetFailed();
}

// A query that fails only ends early.
Util::Status WereAllRead(Sql& count, size_t read) {
    return count.Next() && size_t(count.Int(0)) == read ? Util::Status::GetSucceeded()
                                                        : Util::Status::GetFailed();
}

}  // namespace

Util::Status CustomerGrpMgmt::ListCustomerGroup(std::vector<CustomerGroupInfo>& groups) {
    groups.clear();
    Sql row("SELECT id, name FROM billing_group ORDER BY name COLLATE NOCASE");
    while (row.Next()) groups.push_back({int32_t(row.Int(0)), row.Text(1)});
    Sql count("SELECT count(*) FROM billing_group");
    return WereAllRead(count, groups.size());
}

// The id is set before the commit, so it means something only if the status is a success.
Util::Status CustomerGrpMgmt::AddGroup(int32_t& id, const char* name) {
    WriteTransaction save;
    id = int32_t(NextCompanyNumber("billing group"));
    Sql("INSERT INTO billing_group(id, name) VALUES(?, ?)").With(id, name).Run();
    return Commit(save);
}

Util::Status CustomerGrpMgmt::RenameGroup(int32_t id, const char* name) {
    WriteTransaction save;
    Sql("UPDATE billing_group SET name = ? WHERE id = ?").With(name, id).Run();
    return Commit(save);
}

Util::Status CustomerGrpMgmt::DeleteGroup(int32_t id) {
    WriteTransaction save;
    Sql("DELETE FROM billing_group WHERE id = ?").With(id).Run();
    return Commit(save);
}

Util::Status CustomerGrpMgmt::ListCustomerFromGroup(int32_t id, std::vector<int32_t>& names) {
    names.clear();
    Sql row("SELECT name FROM billing_member WHERE billingGroup = ? ORDER BY place");
    for (row.With(id); row.Next();) names.push_back(int32_t(row.Int(0)));
    Sql count("SELECT count(*) FROM billing_member WHERE billingGroup = ?");
    return WereAllRead(count.With(id), names.size());
}

// Removals come first, so a customer in both lists stays in the group but moves to its end. Adding
// one who is already a member is ignored because of the UNIQUE pair, and he keeps his place.
Util::Status CustomerGrpMgmt::SyncCustomerListInGroup(int32_t id, const std::vector<int32_t>& added,
                                                      const std::vector<int32_t>& removed) {
    WriteTransaction save;
    for (const int32_t name : removed)
        Sql("DELETE FROM billing_member WHERE billingGroup = ? AND name = ?").With(id, name).Run();
    for (const int32_t name : added)
        Sql("INSERT OR IGNORE INTO billing_member(billingGroup, name) VALUES(?, ?)").With(id, name).Run();
    return Commit(save);
}

}  // namespace NSCustomerGrpMgmt
