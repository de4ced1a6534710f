/*
 * Answers what the books hold about a name and about one transaction. For a name it first settles
 * which names count, a customer with his jobs or a job alone, then asks for each and joins the
 * answers. The recent transactions are gathered by two searches, sorted and cut to six, and just
 * those get their sums and settlement read. For a transaction it keeps who saved it and what each
 * save replaced. KeepVersion takes the user from the author row, so it has to run before
 * StoreAuthor overwrites the editor there.
 */
#include "host/books/postingkernel/namestory.h"

#include <algorithm>
#include <ctime>
#include <tuple>

#include "host/books/catalogmodel/balances.h"
#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/receivables.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/companyusers.h"
#include "host/ground/baseruntime/memory.h"

namespace {

// Limits each search as well as the final list.
constexpr size_t kMostRecent = 6;

const CompanySchema kAuthors(
    "CREATE TABLE IF NOT EXISTS author(master INTEGER PRIMARY KEY REFERENCES master(id) ON DELETE CASCADE, "
    "creator TEXT, editor TEXT)");

// What later saves have replaced.
const CompanySchema kVersions(
    "CREATE TABLE IF NOT EXISTS version(id INTEGER PRIMARY KEY, "
    "master INTEGER NOT NULL REFERENCES master(id) ON DELETE CASCADE, saved INTEGER NOT NULL, user TEXT, "
    "date INTEGER NOT NULL, document TEXT, name TEXT, memo TEXT, amount INTEGER);"
    "CREATE INDEX IF NOT EXISTS version_master ON version(master)");

// A job is known by its root being another name than itself. It stands alone, even if it has jobs
// beneath it.
std::vector<int32_t> WithJobs(const CName& name) {
    const bool isJob = name.GetParentRoot().GetRecNum() != name.GetRecNum();
    return isJob ? std::vector{name.GetRecNum()} : GetNameListPtr()->WithDescendants(name.GetRecNum());
}
// Meant to follow a WHERE condition: 10 and 11 give " AND name IN (10,11)". The numbers are
// integers, so they can be put into the text without being bound.
std::string NamesOneOf(const std::vector<int32_t>& names) {
    std::string numbers;
    for (const int32_t each : names) numbers += (numbers.empty() ? "" : ",") + std::to_string(each);
    return " AND name IN (" + numbers + ")";
}

bool IsCharge(TViewType view) {
    return view == TVIEW_INVOICE || view == TVIEW_BILL;
}

// With the sign of the books. A running balance is kept in the home currency alone.
BalType OpenAmountOf(const CName& name) {
    // A name without a currency counts as one in the home currency.
    if (name.GetCurrency().IsNotValid() || name.GetCurrency().IsHomeCurrency())
        return BalanceAlone(BalanceOf::kName, name);
    // In another currency the open lines on receivable and payable accounts are added up instead.
    Sql sum(
        "SELECT coalesce(sum(open), 0) FROM open_line INDEXED BY open_line_name WHERE name = ? AND "
        "(SELECT type FROM account WHERE id = open_line.account) IN (?, ?)");
    // A sum without GROUP BY gives a row even if no line matches, and coalesce makes that 0.
    sum.With(name.GetRecNum(), KxEnumerations::kAccntReceivable, KxEnumerations::kAccntPayable).Next();
    return sum.Balance(0);
}

// The oldest come first, so the search seldom goes far.
bool HasOverdueCharge(int32_t name) {
    // The CROSS JOIN keeps SQLite from swapping the tables, so the search starts from the open
    // lines of the name. An invoice counts only with a positive open amount. A due date of 0 or
    // null gives way to the date of the line itself. What is due today isn't overdue yet.
    return Sql("SELECT 1 FROM open_line open INDEXED BY open_line_name CROSS JOIN line ON line.id = "
               "open.line "
               "WHERE open.name = ? AND line.place = 0 AND ((line.view = ? AND open.open > 0) OR line.view = "
               "?) "
               "AND coalesce(nullif(line.dueDate, 0), line.date) < ? LIMIT 1")
        .With(name, TVIEW_INVOICE, TVIEW_BILL, GetSystemDate().AsULong())
        .Next();
}

// Reads the links that settle the charge, leaving out discounts. The day is given if there is
// exactly one and it is a payment; two payments, or a single credit, give an empty date.
DateType32 DayOfOnlyPayment(uint32_t master) {
    LTransListTag* links = nullptr;
    ReadLinksTrans2Trans(master, &links, 0, LinksThat(kSettle) & ~LinksThat(kDiscount), 0);
    if (!links) return {};
    const LTransEntry& first = links->entries[0];
    const bool isOnePayment = links->count == 1 && DoesLink(first.linkType, kPay);
    // Copied before the links are freed, as first refers into them.
    const DateType32 day = isOnePayment ? first.date : DateType32();
    Util::GetMemoryManager()->Free(links);
    return day;
}

// Works from the first line of the charge. The day of payment is looked up only once nothing is
// open, so a charge paid in part keeps an empty paidOn.
void ReadSettlement(CTransactionDetailLine& charge) {
    const TargType line(FirstLineOf(charge.master), kFeatureLookOnly);
    charge.open = BalAbs(OpenTargetBalance(&line, 1));
    charge.dueDate = DueDateOf(line);
    if (charge.open.Figure() == 0) charge.paidOn = DayOfOnlyPayment(charge.master);
}

// AddRecent reads these columns by their position, so a change of their order has to be made there
// too.
#define RECENT_COLUMNS                                                                                   \
    "SELECT master, view, date, document, foreignAmount, (SELECT bounced FROM master WHERE master.id = " \
    "line.master) "

// As the index line_named_later has it: without sales, which repeat their customer, and payments in a deposit
#define NAMED_LATER                                                 \
    "place > 0 AND name IS NOT NULL AND view NOT IN (4, 5, 6, 27) " \
    "AND (view <> 2 OR linkedLine = 0)"

// One that is made out to him counts as a whole, any other by what stands there for him.
void AddRecent(std::vector<CTransactionDetailLine>& found, Sql& row, bool isMadeOutToHim) {
    while (row.Next()) {
        const auto master = uint32_t(row.Int(0));
        // Whoever finds a transaction first decides how it counts; later finds of the same one are
        // dropped.
        if (std::ranges::count(found, master, &CTransactionDetailLine::master)) continue;
        CTransactionDetailLine& recent = found.emplace_back();
        recent.master = master;
        recent.view = TViewType(row.Int(1));
        recent.date.Set(uint32_t(row.Int(2)));
        recent.document = row.Text(3);
        // A journal entry has no amount of its own, so it is summed up by lines even if its first
        // line names him.
        recent.isWhole = isMadeOutToHim && HasAmount(recent.view);
        // This stands for whole ones; for the others SumUpLines puts the sum of their lines in its
        // place.
        recent.amount = BalAbs(row.Balance(4));
        recent.isBounced = row.Int(5) != 0;
        recent.isCharge = IsCharge(recent.view);
    }
}

// Six for each name are enough, as the final list can't take more than six from any one of them.
// The order, with the higher master number first on the same day, is that of the final sort.
void AddMadeOutTo(std::vector<CTransactionDetailLine>& found, int32_t name) {
    Sql row(RECENT_COLUMNS
            "FROM line INDEXED BY line_name WHERE place = 0 AND name = ? ORDER BY date DESC, master DESC "
            "LIMIT ?");
    AddRecent(found, row.With(name, kMostRecent), true);
}

// Where he stands on a later line: a journal entry, a deposit, the payment of his job's customer. The
// discount that came with that is no payment.
void AddNamedLater(std::vector<CTransactionDetailLine>& found, int32_t name) {
    // The index condition has to be repeated in the query: SQLite uses a partial index only where
    // the WHERE clause implies its condition, and INDEXED BY makes the statement fail otherwise.
    // Grouping keeps an entry that names him on four lines from taking four of the six places. The
    // coalesce is needed because NOT null is null, which would drop lines where isDiscount isn't
    // set.
    Sql row(RECENT_COLUMNS
            "FROM line INDEXED BY line_named_later WHERE " NAMED_LATER
            " AND name = ? AND NOT coalesce(isDiscount, 0) GROUP BY date, master ORDER BY date DESC, master "
            "DESC LIMIT ?");
    AddRecent(found, row.With(name, kMostRecent), false);
}

// An entry may have him on both sides, and is then worth the larger one.
void SumUpLines(CTransactionDetailLine& recent, const std::string& isForHim) {
    // Positive and negative amounts are summed apart. The parentheses around the OR make the
    // condition on the names, which begins with AND, hold for the first line as well as for later
    // ones.
    const std::string text =
        "SELECT coalesce(sum(max(foreignAmount, 0)), 0), coalesce(sum(min(foreignAmount, 0)), 0) FROM line "
        "WHERE master = ? AND NOT coalesce(isDiscount, 0) AND (place = 0 OR (" NAMED_LATER "))" +
        isForHim;
    Sql sides(text.c_str());
    if (!sides.With(recent.master).Next()) return;
    const BalType debits = sides.Balance(0), credits = BalAbs(sides.Balance(1));
    // A deposit with -100.00 and 20.00 for him has debits of 20.00 and credits of 100.00 and comes
    // to 80.00. A journal entry that debits him 300.00 and credits him 200.00 comes to 300.00.
    recent.amount = HasAmount(recent.view) ? BalAbs(debits - credits) : std::max(debits, credits);
}

}  // namespace

// Each half has an index of its own. UNION ALL doesn't remove duplicates, so a transaction that
// names him on several lines can be answered several times: good for an IN, but not for counting
// rows.
std::string MastersThatName(const CName& name) {
    const std::string isOne = NamesOneOf(WithJobs(name));
    return "SELECT master FROM line INDEXED BY line_name WHERE place = 0" + isOne +
           " UNION ALL SELECT master FROM line INDEXED BY line_named_later WHERE " NAMED_LATER + isOne;
}

NameBalance ReadNameBalance(const CName& name) {
    NameBalance balance{BalType(0, 0)};
    for (const int32_t each : WithJobs(name)) {
        balance.open = balance.open + OpenAmountOf(CName(each));
        // After the first overdue charge the other names aren't searched any more.
        balance.isOverdue = balance.isOverdue || HasOverdueCharge(each);
    }
    // What is owed to a vendor is negative in the books: -500.00 becomes 500.00 owed.
    if (name.GetType() == KxEnumerations::kNameVendor) balance.open = -balance.open;
    return balance;
}

int32_t CountOpenOrders(const CName& name, TViewType view) {
    int32_t count = 0;
    // An order has a row for each part that is still to be received, hence the DISTINCT.
    Sql row("SELECT COUNT(DISTINCT master) FROM open_part WHERE name = ? AND view = ? AND toReceive > 0");
    for (const int32_t each : WithJobs(name)) count += row.With(each, view).Next() ? int32_t(row.Int(0)) : 0;
    return count;
}

std::vector<CTransactionDetailLine> GetTransactionNameDetailList(const CName& name) {
    std::vector<CTransactionDetailLine> found;
    const std::vector<int32_t> names = WithJobs(name);
    // All names are searched for what is made out to them before any later line is looked at. So a
    // payment that is made out to the customer and names his job further down counts as a whole.
    for (const int32_t each : names) AddMadeOutTo(found, each);
    for (const int32_t each : names) AddNamedLater(found, each);
    std::ranges::sort(found, std::greater(), [](const CTransactionDetailLine& each) {
        return std::pair(each.date.AsULong(), each.master);
    });
    // Cut before the sums and settlements are read, since those take queries of their own for each
    // transaction. A customer with ten jobs can bring up to 132 candidates: 11 names, two
    // searches, six each. The minimum keeps resize from adding empty entries to a shorter list.
    found.resize(std::min(found.size(), kMostRecent));
    for (CTransactionDetailLine& recent : found) {
        if (!recent.isWhole) SumUpLines(recent, NamesOneOf(names));
        if (recent.isCharge) ReadSettlement(recent);
    }
    return found;
}

// The times come from the master but are joined to the author row: without that row they are zero
// as well.
TransactionAuthors ReadAuthors(uint32_t master) {
    Sql row(
        "SELECT creator, editor, created, modified FROM author JOIN master ON id = author.master WHERE id = "
        "?");
    if (!row.With(master).Next()) return {};
    return {row.Text(0), row.Text(1), uint32_t(row.Int(2)), uint32_t(row.Int(3))};
}

Util::TString MomentToString(uint32_t time) {
    const std::time_t seconds = time;
    std::tm local{};
    // The sample text gives the size: a space, five characters for the time and the closing zero.
    char text[sizeof " 00:00"] = "";
    std::strftime(text, sizeof text, " %H:%M", localtime_r(&seconds, &local));
    return DateToString(DateAndTimeToDate(time), 0) + text;
}

namespace {

// The user is the last editor, or the creator as long as nobody has changed the transaction. The
// name is kept as text, so a version still shows it as it was after the name is changed.
TransactionVersion VersionOf(const TransTag& transaction) {
    const MasterType& master = *transaction.GetMaster();
    const TargType& source = *transaction.GetTarget(0);
    const TransactionAuthors authors = ReadAuthors(master.GetRecNum());
    return {master.GetModTime(),
            authors.editor.IsEmpty() ? authors.creator : authors.editor,
            source.GetDate(),
            source.GetDocument(),
            source.GetName().GetQualifiedName(),
            source.GetStrMemo(),
            source.GetAmount()};
}

}  // namespace

void KeepVersion(const TransTag& replaced) {
    const TransactionVersion version = VersionOf(replaced);
    Sql("INSERT INTO version(master, saved, user, date, document, name, memo, amount) "
        "VALUES(?, ?, ?, ?, ?, ?, ?, ?)")
        .With(replaced.GetMaster()->GetRecNum(), version.saved, version.user, version.date.AsULong(),
              version.document, version.name, version.memo, version.amount)
        .Run();
}

std::vector<TransactionVersion> ReadVersions(uint32_t master) {
    std::vector<TransactionVersion> versions;
    {
        // The inner block ends this query before the transaction itself is read. Ordering by id
        // gives the versions as they were inserted.
        Sql row(
            "SELECT saved, user, date, document, name, memo, amount FROM version WHERE master = ? ORDER BY "
            "id");
        for (row.With(master); row.Next();) {
            TransactionVersion& version = versions.emplace_back(TransactionVersion{uint32_t(row.Int(0)),
                                                                                   row.Text(1),
                                                                                   {},
                                                                                   row.Text(3),
                                                                                   row.Text(4),
                                                                                   row.Text(5),
                                                                                   row.Balance(6)});
            version.date.Set(uint32_t(row.Int(2)));
        }
    }
    TransTag current;
    TransTag* read = &current;
    // The present state is put last, so a transaction that was never changed has one version.
    if (TransTag::ReadTrans(master, &read)) versions.push_back(VersionOf(current));
    return versions;
}

Util::TString TransactionNotesRead(uint32_t master) {
    Sql row("SELECT text FROM note WHERE master = ?");
    return row.With(master).Next() ? row.Text(0) : "";
}

uint32_t FirstLineOf(uint32_t master) {
    Sql row("SELECT id FROM line WHERE master = ? AND place = 0");
    return row.With(master).Next() ? uint32_t(row.Int(0)) : 0;
}

void StoreAuthor(uint32_t master, bool isNew) {
    // For a new transaction the whole row is replaced, which also clears an editor left under that
    // number. For a changed one only the editor is set and the creator stays; if there is no row
    // yet, one is added without a creator.
    Sql(isNew ? "INSERT OR REPLACE INTO author(master, creator) VALUES(?, ?)"
              : "INSERT INTO author(master, editor) VALUES(?, ?) "
                "ON CONFLICT DO UPDATE SET editor = excluded.editor")
        .With(master, CompanyUsers::Name(CompanyUsers::Self()))
        .Run();
}
