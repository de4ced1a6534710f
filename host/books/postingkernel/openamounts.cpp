/*
 * Works out how much of a line is still unsettled and keeps the results in open_line. Three things
 * reduce a line: lines that name it with a settling link, applied rows where it is the credit, and
 * applied rows where it is the charge. OpenTargetBalance counts them afresh for one line;
 * StoreOpenAmount does so in SQL and stores the result, which StoredOpenAmount and OpenLines read.
 * The table therefore stays right only if StoreOpenAmount runs for each line whose amount, links
 * or applied rows changed.
 */
#include "host/books/postingkernel/openamounts.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/exchangedifferences.h"
#include "host/books/postingkernel/revaluations.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/typesoflinks.h"

using namespace KxEnumerations;

// Of the kinds that are bound as `settling`.
#define SETTLES(line, settling) "(" settling " >> " line ".linkType & 1)"
// SQLite ranks >> and & alike and reads them from left to right, so SETTLES picks out the bit of
// the link's kind: in a mask of 10, kind 3 gives 1 and kind 2 gives 0.
#define NAMING_LINES(id, settling) \
    "FROM line taker WHERE taker.linkedLine = " id " AND taker.linkedLine > 0 AND " SETTLES("taker", settling)

// A line that names another one on its own account is used up by that.
#define IS_USED_UP(settling) \
    "(line.linkedLine > 0 AND " SETTLES("line", settling) " AND EXISTS(SELECT 1 FROM line named " \
    "WHERE named.id = line.linkedLine AND named.account = line.account))"

// clang-format off
#define OPEN_AMOUNT                                                                       \
    "iif(" IS_USED_UP("?1") ", 0, iif(line.foreignAmount < 0, -1, 1) * (abs(line.foreignAmount)" \
    " - (SELECT coalesce(sum(abs(taker.foreignAmount)), 0) " NAMING_LINES("line.id", "?1") ")"  \
    " - (SELECT coalesce(sum(amount), 0) FROM applied WHERE credit = line.id)"            \
    " - (SELECT coalesce(sum(amount), 0) FROM applied WHERE charge = line.id)))"

// ?1 is taken by the settling kinds, so `which` has to number its own values from ?2. A line of
// -100 with 30 taken by naming lines and 20 applied is stored as -50; one that comes to 0 gets no
// row.
#define ADD_OPEN_LINES(which)                                                              \
    "INSERT INTO open_line(line, account, name, open) SELECT * FROM ("                     \
    "SELECT line.id, line.account, coalesce(line.name, 0), " OPEN_AMOUNT " AS open FROM line " \
    "WHERE line.posted AND " which ") WHERE open <> 0"
// clang-format on

namespace {

const CompanySchema kOpenLines(
    "CREATE TABLE IF NOT EXISTS open_line(line INTEGER PRIMARY KEY, account INTEGER NOT NULL, "
    "name INTEGER NOT NULL, open INTEGER NOT NULL);"
    "CREATE INDEX IF NOT EXISTS open_line_account ON open_line(account, name);"
    "CREATE INDEX IF NOT EXISTS open_line_name ON open_line(name)");

const CompanyUpgrade kFirstOpenLines("open lines", &StoreAllOpenAmounts);

// As KeepsOpenLines says.
#define ACCOUNT_KEEPS_OPEN_LINES "(account.type IN (1, 5) OR account.special IN (5, 35))"
// The SQL text has to spell these numbers out; this stops the build when an enumerator no longer
// has the number written there.
static_assert(kAccntReceivable == 1 && kAccntPayable == 5 && kSpecialUndepositedFunds == 5 &&
              kSpecialCustomerPrepayments == 35);

constexpr uint32_t kSettling = LinksThat(kSettle);

bool IsUsedUp(uint32_t line) {
    return Sql("SELECT 1 FROM line WHERE id = ?2 AND " IS_USED_UP("?1")).With(kSettling, line).Next();
}

// Expects `open` as a magnitude. When more was taken than the line has, it is negative and the
// result gets the opposite sign of the line.
BalType WithSignOf(const BalType& amount, const BalType& open) {
    return amount.IsNegative() ? -open : open;
}

}  // namespace

// Must accept the same accounts as ACCOUNT_KEEPS_OPEN_LINES, which decides in SQL what gets a row.
bool KeepsOpenLines(const CAccnt& account) {
    return account.IsValid() &&
           (DoAccntTypesMatch(account.GetType(), kAccntsReceivableAndPayable) ||
            account.IsSpecial(kSpecialUndepositedFunds) || account.IsSpecial(kSpecialCustomerPrepayments));
}

// What was paid in advance on an order no longer counts for it when it went back to the customer, or pays an
// invoice that isn't of the order.
BalType TakenByNamingLines(uint32_t line, bool foreign) {
    // `elsewhere` is what a naming line has given to refunds, or through a credit transfer to an
    // invoice with no line from this order. In home currency it is taken off in proportion: 100
    // paid, worth 120, with 25 elsewhere leaves 75, or 120 - 25 * 120 / 100 = 90. The iif avoids
    // dividing by a payment of 0, which would give null and drop that line from the sum.
    constexpr const char* kTaken =
        "WITH taken AS (SELECT abs(foreignAmount) paid, abs(amount) worth, "
        "(SELECT coalesce(sum(gone.amount), 0) FROM applied gone WHERE gone.credit = taker.id AND "
        "(?2 >> gone.type & 1 OR (gone.type = ?3 AND EXISTS("
        "SELECT 1 FROM line entry JOIN line given ON given.master = entry.master "
        "JOIN applied used ON used.credit = given.id JOIN line invoice ON invoice.id = used.charge "
        "WHERE entry.id = gone.charge AND NOT EXISTS("
        "SELECT 1 FROM line part JOIN line ordered ON ordered.id = part.linkedLine "
        "WHERE part.master = invoice.master AND part.linkedLine > 0 AND "
        "ordered.master = (SELECT master FROM line WHERE id = ?1)))))) elsewhere " NAMING_LINES("?1", "?4") ") "
        "SELECT sum(paid - elsewhere), sum(worth - iif(elsewhere, elsewhere * worth / paid, 0)) FROM taken";
    Sql taken(kTaken);
    taken.With(line, LinksThat(kRefund), kLinkCreditTransfer, kSettling);
    return taken.Next() ? taken.Balance(foreign ? 0 : 1) : BalType_ZERO_DOLLAR;
}

// A line that is worth the same in both currencies is settled by the same amounts.
BalType OpenTargetBalance(const TargType* line, int32_t foreign) {
    const uint32_t recNum = line->GetRecNum();
    const BalType& amount = foreign ? line->GetForeignAmount() : line->GetAmount();
    if (!recNum) return amount + BalType_ZERO_DOLLAR;  // nothing could name it yet
    if (line->GetLinkedLine() && IsUsedUp(recNum)) return BalType_ZERO_DOLLAR;
    if (!foreign && IsTakenBackOnNextDay(*line)) return BalType_ZERO_DOLLAR;
    const bool isPlain = foreign || line->GetAmount() == line->GetForeignAmount();
    const BalType applied = isPlain ? AppliedTotal(recNum) : AppliedTotalInHomeCurrency(*line);
    return WithSignOf(amount, BalAbs(amount) - TakenByNamingLines(recNum, foreign) - applied);
}

BalType StoredOpenAmount(uint32_t line) {
    Sql open("SELECT open FROM open_line WHERE line = ?");
    return open.With(line).Next() ? open.Balance(0) : BalType_ZERO_DOLLAR;
}

BalType OpenTargetBalanceOn(const TargType& line, DateType32 day) {
    if (line.GetDate() > day) return BalType_ZERO_DOLLAR;
    // Gives back what lines dated later have taken: if 60 of an invoice of 100 was paid after the
    // day, 40 is open now and 40 + 60 = 100 was open then.
    Sql later("SELECT (SELECT coalesce(sum(abs(taker.foreignAmount)), 0) " NAMING_LINES(
        "?1",
        "?3") " AND date > ?2) + "
              "(SELECT coalesce(sum(applied.amount), 0) FROM applied JOIN line ON id = charge "
              "WHERE credit = ?1 AND date > ?2) + "
              "(SELECT coalesce(sum(applied.amount), 0) FROM applied JOIN line ON id = credit "
              "WHERE charge = ?1 AND date > ?2)");
    const BalType taken =
        later.With(line.GetRecNum(), day.AsULong(), kSettling).Next() ? later.Balance(0) : BalType();
    return OpenTargetBalance(&line, 1) + WithSignOf(line.GetForeignAmount(), taken);
}

std::vector<OpenLine> OpenLines(const CAccnt& account, int32_t name, OpenSide side) {
    // CROSS JOIN makes SQLite start from open_line, so settled lines aren't visited.
    Sql row(
        "SELECT line.id, line.master, line.view, open.name, line.date, open.open "
        "FROM open_line open CROSS JOIN line ON line.id = open.line "
        "WHERE open.account = ?1 AND open.name BETWEEN ?2 AND ?3 "
        "AND (open.open < 0) IN (?4, ?5) ORDER BY line.date, line.id");
    // On payables charges are negative, on the other accounts positive. For kBoth the two values
    // differ, so the IN lets both signs through.
    const bool isNegative = (account.GetType() == kAccntPayable) == (side == OpenSide::kCharges);
    const bool isOther = side == OpenSide::kBoth ? !isNegative : isNegative;
    std::vector<OpenLine> lines;
    row.With(account.GetRecNum(), name, name ? name : INT32_MAX, isNegative, isOther);
    while (row.Next()) {
        OpenLine line{uint32_t(row.Int(0)), uint32_t(row.Int(1)), TViewType(row.Int(2)),
                      int32_t(row.Int(3)),  DateType32(),         row.Balance(5)};
        line.date.Set(uint32_t(row.Int(4)));
        lines.push_back(line);
    }
    return lines;
}

std::vector<uint32_t> LinesToSettleAfter(const CAccnt& account, DateType32 day) {
    // These are candidates: the kind of a link isn't checked, and lines dated after the day may be
    // among them, for which OpenTargetBalanceOn gives zero. UNION drops a line that is found in
    // several ways.
    Sql row(
        "SELECT line FROM open_line WHERE account = ?1 UNION "
        "SELECT charge FROM line later CROSS JOIN applied ON credit = later.id "
        "WHERE later.account = ?1 AND later.posted AND later.date > ?2 UNION "
        "SELECT credit FROM line later CROSS JOIN applied ON charge = later.id "
        "WHERE later.account = ?1 AND later.posted AND later.date > ?2 UNION "
        "SELECT linkedLine FROM line later "
        "WHERE later.account = ?1 AND later.posted AND later.date > ?2 AND linkedLine > 0");
    std::vector<uint32_t> lines;
    for (row.With(account.GetRecNum(), day.AsULong()); row.Next();) lines.push_back(uint32_t(row.Int(0)));
    return lines;
}

// Deleting first leaves a line without a row when it is settled, no longer posted or moved to an
// account that keeps none. The line at the other end of a link isn't touched and needs a call of
// its own.
void StoreOpenAmount(uint32_t line) {
    Sql("DELETE FROM open_line WHERE line = ?").With(line).Run();
    Sql(ADD_OPEN_LINES("line.id = ?2 AND EXISTS(SELECT 1 FROM account WHERE account.id = line.account "
                       "AND " ACCOUNT_KEEPS_OPEN_LINES ")"))
        .With(kSettling, line)
        .Run();
}

void StoreAllOpenAmounts() {
    Sql("DELETE FROM open_line").Run();
    Sql(ADD_OPEN_LINES("line.account IN (SELECT id FROM account WHERE " ACCOUNT_KEEPS_OPEN_LINES ")"))
        .With(kSettling)
        .Run();
}
