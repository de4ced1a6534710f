#pragma once
// The open company: one SQLite file, reached only through here. Every library hands in its tables and indexes
// from a static initialiser; they are made when a company is created and completed when an older one is
// opened.
//
//   Sql accounts("SELECT id, name FROM account WHERE type = ? ORDER BY place");
//   for (accounts.With(type); accounts.Next();) use(accounts.Int(0), accounts.Text(1));
//
//   WriteTransaction save;
//   Sql("UPDATE account SET name = ? WHERE id = ?").With(name, id).Run();
//   if (!save.Commit()) …                      nothing of it is stored when one write failed

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <type_traits>
#include <vector>

#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

struct sqlite3;
struct sqlite3_stmt;
struct SqlConnection;

enum class CompanyOpenResult {
    kOpened,
    kMissing,    // there is no such file
    kNoCompany,  // a file, but not one of ours
    kDamaged,
    kNewer,  // written by a later version of the program
    kNotWritable,
    kBusy,       // another program keeps it for itself
    kExists,     // cannot be created: something is there already
    kStaysOpen,  // the company that was open could not be closed
};
const char* OpenResultText(CompanyOpenResult result);  // a sentence or two for the user

class CompanyFile {
  public:
    // What Open would answer.
    static CompanyOpenResult Examine(const char* path);
    // Whether a new company may have that name: kExists or kNotWritable if not.
    static CompanyOpenResult ExamineNew(const char* path);
    // The file becomes the current one. When it cannot, it is left as it was.
    static CompanyOpenResult Open(const char* path);
    // `fill` puts in what a new company holds from the start. The file appears when all of it is there.
    static CompanyOpenResult Create(const char* path, const std::function<bool()>& fill = {});
    static void Close();
    static CompanyFile* Current();  // null without an open company

    const std::string& Path() const { return m_path; }

    // Why the last write was not stored, as a sentence for the user.
    static const char* WhyNotStored();
    // Called once when damage is met in the open company. From then on nothing is written to it.
    static void OnDamage(void (*tell)());

    int64_t ForeignVersion();  // changes whenever another program has stored something in the file
    bool IsWriting() const;    // a WriteTransaction is open

    // Whoever keeps rows in memory reads them again when this has changed: another company is open, or its
    // file was put back.
    static int64_t Generation();
    // Runs the work when the outermost WriteTransaction is stored, at once when none is open, never when it
    // failed.
    static void AfterCommit(std::function<void()> work);
    // The opposite: what a write has put into memory takes itself back when the outermost WriteTransaction is
    // not stored, the latest first. Outside a write there is nothing to take back.
    static void AfterRefusal(std::function<void()> work);

  private:
    friend class Sql;
    friend class WriteTransaction;

    CompanyFile(const std::string& path, sqlite3* database);
    static CompanyOpenResult Attach(const std::string& path);

    std::string m_path;
    std::shared_ptr<SqlConnection> m_connection;
};

// A piece of the schema: statements that can run again on a company that has them already ("CREATE TABLE IF
// NOT EXISTS …"). Columns that a later version adds are told apart, so that an older company gets them too.
struct CompanySchema {
    struct Column {
        const char* table;
        const char* name;
        const char* declaration;  // "INTEGER NOT NULL DEFAULT 0"
    };
    explicit CompanySchema(const char* statements, std::vector<Column> columns = {},
                           const char* statementsAfterColumns = "");
};

// Work that each company needs once, when its tables are complete. Older programs can't open it from then on:
// what they would get wrong in it is an upgrade, too. The name says in the company file that it is done.
struct CompanyUpgrade {
    CompanyUpgrade(const char* name, void (*work)());
};

// One statement of the current company. It is prepared once and then kept. Let it end before a save begins:
// what it has not read yet holds on to the company as it was, and another program's save in between would
// refuse yours.
class Sql {
  public:
    explicit Sql(const char* text);
    Sql(const Sql&) = delete;
    Sql& operator=(const Sql&) = delete;
    ~Sql();

    // Values for the ?s, in their order; starts the statement anew.
    template <class... Values>
    Sql& With(const Values&... values) {
        Restart();
        int position = 0;
        (Bind(++position, values), ...);
        return *this;
    }
    void Restart();
    void Bind(int position, std::nullptr_t);
    void Bind(int position, const char* text);  // null binds NULL
    void Bind(int position, const std::string& text) { Bind(position, text.c_str()); }
    void Bind(int position, const Util::TString& text) { Bind(position, text.c_str()); }
    void Bind(int position, std::span<const char> content);  // read when the statement runs
    // The count of 1/100,000; NULL for an empty value. One that could not be computed fails the write.
    void Bind(int position, const BalType& value);
    template <class T>
    requires(std::is_integral_v<T> || std::is_enum_v<T>) void Bind(int position, T number) {
        BindNumber(position, int64_t(number));
    }

    bool Next();  // to the first row, then on; false at the end
    bool Run();   // a write; false when it failed, which also fails the running WriteTransaction

    int64_t Int(int column) const;
    const char* Text(int column) const;               // never null; valid until the next step
    std::span<const char> Content(int column) const;  // the same
    bool IsNull(int column) const;
    // NULL: the zero of that kind, or with kBalEmpty in `kind` the empty value, as it was stored.
    BalType Balance(int column, uint8_t kind = 0) const;
    int ColumnCount() const;

  private:
    void BindNumber(int position, int64_t number);
    void Fail(const char* action);
    bool IsRefused() const;
    sqlite3_stmt* Statement() const;  // null when its company has closed

    std::shared_ptr<SqlConnection> m_connection;
    std::string m_text;
    sqlite3_stmt* m_statement = nullptr;
};

// While it lives, all that is read is one state of the company, and a question costs no lock of its own: for
// work that asks thousands. Nothing may be saved meanwhile.
class ReadSnapshot {
  public:
    ReadSnapshot() { m_unfinished.Next(); }

  private:
    Sql m_unfinished{"SELECT 1 FROM sqlite_schema"};
};

// Writes between its making and Commit are stored together or not at all. One inside another joins it.
class WriteTransaction {
  public:
    WriteTransaction();
    WriteTransaction(const WriteTransaction&) = delete;
    WriteTransaction& operator=(const WriteTransaction&) = delete;
    ~WriteTransaction();  // without Commit: nothing is stored, by the outer ones neither

    bool IsOpen() const;  // false: refused, and every write until its end is too
    bool Commit();

  private:
    std::shared_ptr<SqlConnection> m_connection;
};

// The next value of a counter kept in the company, above all the one that all transactions and lines share.
// The first one of as many as are asked for.
uint32_t NextCompanyNumber(const char* counter, uint32_t count = 1);

namespace DMDatabase {
int32_t GetNumberOfRowsInTable(const char* table);  // 0 when it cannot be counted
}
