/*
 * Reads what customers owe on receivable accounts and makes open items, overdue names and
 * statements of it. A statement is built in one pass over the posted lines in order of date, which
 * fills the rows, the running balance and the ageing together; IsSuppressed then judges the
 * finished result. The lookups for open items, credit memos and finance charges ask the tables
 * directly and keep no state.
 */
#include "host/books/postingkernel/receivables.h"

#include <algorithm>
#include <set>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/discountedtaxes.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/ops.h"

namespace {

// A statement per job, or one without a valid customer, takes the lines of that one name;
// otherwise those of the names below it come in too.
std::vector<TargType> PostedLines(const StatementOptions& options, const CName& customer) {
    const std::vector<int32_t> names = options.isPerJob || !customer.IsValid()
                                           ? std::vector{customer.GetRecNum()}
                                           : GetNameListPtr()->WithDescendants(customer.GetRecNum());
    // Each name has its own query, so the set brings the lines of all of them into one order, by
    // date and then by number. The running balance and the amount brought forward depend on it.
    std::set<std::pair<int64_t, uint32_t>> byDate;
    Sql row(
        "SELECT date, id FROM line INDEXED BY line_of_name WHERE name = ? AND account = ? AND date <= ? "
        "AND posted AND name IS NOT NULL AND accountAmount <> 0");
    for (const int32_t name : names) {
        for (row.With(name, options.account.GetRecNum(), options.LastDay().AsULong()); row.Next();)
            byDate.emplace(row.Int(0), uint32_t(row.Int(1)));
    }
    std::vector<TargType> lines;
    lines.reserve(byDate.size());
    for (const auto& [date, line] : byDate) lines.emplace_back(line, kFeatureLookOnly);
    return lines;
}

// Credits get no due date and so are never late. The balance set here is only a start, which the
// statement replaces with its running one.
CustomerStatement::Row RowOf(const TargType& line) {
    const BalType& amount = line.GetAccntAmount();
    return {line.GetRecNum(),
            line.GetMasterRecNum(),
            line.GetView(),
            line.GetName().GetRecNum(),
            line.GetDate(),
            amount.IsNegative() ? NullDate() : DueDateOf(line),
            line.GetNonEmptyDocument(),
            line.GetStrMemo(),
            line.GetIsFinChrg(),
            line.GetIsDiscount(),
            amount,
            amount,
            {}};
}

// Rounds up, so that the first day late already leaves bucket 0. With buckets of 30 days, 1 and 30
// days late give 1, and 31 gives 2. What is not yet due stays in 0, and the last bucket takes
// everything older.
int32_t BucketOf(int32_t daysPastDue) {
    const int32_t bucket = (std::max(daysPastDue, 0) + AgeBalsTag::kBucketDays - 1) / AgeBalsTag::kBucketDays;
    return std::min(bucket, AgeBalsTag::kBuckets - 1);
}

}  // namespace

// The line's own due date comes first, then that of the transaction's source line, then the line's
// date, so there is a due date even where none was entered.
DateType32 DueDateOf(const TargType& line) {
    DateType32 due = line.GetDueDate();
    if (due.IsZero() && !line.GetIsSource())
        due = TargType(line.GetMasterRecNum(), kFeatureLookOnly).GetDueDate();
    return due.IsZero() ? line.GetDate() : due;
}

std::vector<OpenReceivable> OpenReceivables(const CAccnt& account, int32_t name) {
    // The dates follow the same order as in DueDateOf, written once more in SQL; both have to
    // change together. CROSS JOIN makes SQLite start from the open lines instead of choosing an
    // order itself.
    Sql row(
        "SELECT line.id, line.view, open.name, line.date, "
        "coalesce(nullif(line.dueDate, 0), nullif(source.dueDate, 0), line.date), "
        "coalesce(nullif(line.document, ''), source.document), open.open, line.financeCharge "
        "FROM open_line open CROSS JOIN line ON line.id = open.line "
        "CROSS JOIN line source ON source.master = line.master AND source.place = 0 "
        "WHERE open.account = ? AND open.name BETWEEN ? AND ? ORDER BY line.date, line.id");
    std::vector<OpenReceivable> lines;
    // Name 0 asks for 1 to the highest number, which is everybody, and name 7 for 7 to 7. Lines
    // without a name are in neither range.
    row.With(account.GetRecNum(), std::max(name, 1), name ? name : INT32_MAX);
    while (row.Next()) {
        OpenReceivable& line = lines.emplace_back();
        line.line = uint32_t(row.Int(0));
        line.view = TViewType(row.Int(1));
        line.name = int32_t(row.Int(2));
        line.date.Set(uint32_t(row.Int(3)));
        line.dueDate.Set(uint32_t(row.Int(4)));
        line.document = row.Text(5);
        line.open = row.Balance(6);
        line.isFinanceCharge = row.Int(7) == 1;
    }
    return lines;
}

std::vector<int32_t> FindOverdueNames() {
    const DateType32 today = GetSystemDate();
    std::set<int32_t> names;
    CAccnt account;
    EdListViewIter receivables(GetAccntListPtr(), KxEnumerations::kAccntReceivable + 1, kWithHidden);
    for (bool more = receivables.First(account); more; more = receivables.Next(account)) {
        for (const OpenReceivable& each : OpenReceivables(account)) {
            // Due today is not overdue yet, and an open credit makes nobody overdue. The set names
            // a customer once, however many lines are late.
            if (IsGTZero(each.open) && each.dueDate < today) names.insert(each.name);
        }
    }
    return {names.begin(), names.end()};
}

// Answers the latest other credit memo if this one would bring the credits above the invoice, and
// 0 if it still fits. For an invoice of 100 with 60 credited before, a memo of 50 makes 110 and
// that earlier memo is answered; one of 40 fits.
uint32_t FindCreditMemoOf(uint32_t invoice, int32_t customer, const TargType& memo) {
    Sql row(
        "SELECT max(master.id), sum(abs(line.foreignAmount)), count(*) FROM master "
        "CROSS JOIN line ON line.master = master.id AND line.place = 0 "
        "WHERE creditedInvoice = ? AND creditedInvoice > 0 AND line.name = ? AND line.amount <> 0 "
        "AND master.id <> ?");
    // The sums answer a row even when there is no other memo; its number is then empty, which the
    // second test catches.
    if (!row.With(invoice, customer, memo.GetMasterRecNum()).Next() || !row.Int(0)) return 0;
    const BalType total = BalAbs(TotalBeforePayments(TargType(invoice, kFeatureLookOnly)));
    // Each document rounds its taxes: half of 71.99 is 36.00.
    const BalType rounding = BalCreate(0, 0, uint32_t(row.Int(2)) + 2);
    return row.Balance(1) + BalAbs(memo.GetForeignAmount()) > total + rounding ? uint32_t(row.Int(0)) : 0;
}

// The date stays as it was created when no finance charge is found.
DateType32 FinChrgFindMostRecentFC(const CAccnt& account, int32_t name) {
    Sql last(
        "SELECT date FROM line INDEXED BY line_finance_charge WHERE name = ? AND account = ? AND posted AND "
        "financeCharge = 1 AND accountAmount <> 0 ORDER BY date DESC LIMIT 1");
    DateType32 date;
    if (last.With(name, account.GetRecNum()).Next()) date.Set(uint32_t(last.Int(0)));
    return date;
}

// --- Statements ---

CustomerStatement::CustomerStatement(const StatementOptions& options, const CName& customer)
    : name(customer) {
    const DateType32 lastDay = options.LastDay();
    const bool listsOpen = options.kind == StatementOptions::kOpenTransactions;
    for (const TargType& line : PostedLines(options, customer)) {
        Row row = RowOf(line);
        // Asked as of the statement's last day and not of today, so that a statement of a past
        // period can be written again.
        const BalType open = OpenTargetBalanceOn(line, lastDay);
        const int32_t late = row.dueDate.IsZero() ? 0 : DateMinusDate(lastDay, row.dueDate);
        if (listsOpen) {
            // A line must be later than the limit: with 30 days, one that is 30 days late is left
            // out and one of 31 is listed. What is skipped here counts neither in the balance nor
            // in the ageing.
            if (IsZero(open) || (options.onlyPastDue && late <= options.daysPastDue)) continue;
            row.amount = open;
        }
        BalAddPtr(&ageing.buckets[size_t(BucketOf(late))], &open);
        row.balance = ageing.amountDue = ageing.amountDue + row.amount;
        // Earlier lines give no row; the last of them leaves its running balance as the amount
        // brought forward. This holds only because the lines come by date.
        if (!listsOpen && row.date < options.startDate) {
            ageing.forward = row.balance;
        } else {
            rows.push_back(std::move(row));
        }
    }
    ageing.activity = ageing.amountDue - ageing.forward;
    // The first bucket is worked out anew as the rest, so that the buckets add up to the amount
    // due: of 350 with 100 and 50 in later ones, 200 remains. When all transactions are listed,
    // the open amounts need not add up to that by themselves.
    ageing.buckets[0] = ageing.amountDue;
    for (size_t n = 1; n < ageing.buckets.size(); ++n) BalSubtractPtr(&ageing.buckets[0], &ageing.buckets[n]);
}

// What he owes in his own currency is told by the statements of that account.
bool CustomerStatement::IsSuppressed(const StatementOptions& options) const {
    // Another currency alone is no reason: with rows on this account the statement is kept. Of the
    // reasons below, one that is switched on is enough, and an amount equal to the threshold is
    // not below it.
    const bool isOfOtherAccount = rows.empty() && name.GetCurrency() != options.account.GetCurrency();
    return isOfOtherAccount || (options.suppressesZero && IsZero(ageing.amountDue)) ||
           (options.suppressesBelow && ageing.amountDue < options.threshold) ||
           (options.suppressesNoActivity && rows.empty());
}

// --- Ageing ---

AgeBalsTag& AgeBalsTag::operator+=(const AgeBalsTag& other) {
    // Adds field by field, so that the ageing of several customers can be summed into one total.
    for (const auto amount : {&AgeBalsTag::forward, &AgeBalsTag::activity, &AgeBalsTag::amountDue})
        this->*amount = this->*amount + other.*amount;
    for (size_t n = 0; n < buckets.size(); ++n) buckets[n] = buckets[n] + other.buckets[n];
    return *this;
}

Util::TString AgeBalsTag::GetBalString(const BalType& amount) {
    return Money2Str(amount);
}
// Separated by tabs: brought forward, activity, amount due and then the buckets, from the current
// one to the oldest.
Util::TString AgeBalsTag::ToString() const {
    Util::TString text =
        GetBalString(forward) + "\t" + GetBalString(activity) + "\t" + GetBalString(amountDue);
    for (const BalType& bucket : buckets) text = text + "\t" + GetBalString(bucket);
    return text;
}
void AgeBalsTag::Dump() const {
    KX_LOG(0, 6)("%s", ToString().c_str());
}

// An amount due of zero is not enough: 100 brought forward and -100 of activity cancel out, yet
// there is something to show.
bool AgeBalsTag::IsZero() const {
    auto isZero = [](const BalType& amount) { return !IsNonZero(amount); };
    return isZero(forward) && isZero(activity) && isZero(amountDue) && std::ranges::all_of(buckets, isZero);
}
