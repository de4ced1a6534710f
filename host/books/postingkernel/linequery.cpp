/*
 * Turns a set of criteria into SQL and answers the matching lines by date. FindLines checks the
 * criteria, StartsOf chooses the tables from which to search, and a Question for each start builds
 * its text while it is constructed and runs it in Answer. The conditions in kConditions apply
 * whatever the start is; the start adds its own. The results of several starts are united, then
 * sorted and freed of duplicates.
 */
#include "host/books/postingkernel/linequery.h"

#include <algorithm>
#include <map>
#include <string>
#include <variant>

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/criteria.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/ops.h"

namespace {

using C = TCritType;
using Criteria = const TCritType&;
using Value = std::variant<int64_t, std::string>;
using Number = int64_t;

// --- What is asked ---

bool AsksForOpenAmounts(Criteria c) {
    return c.paid == C::kUnpaid;
}
// An item receipt that is billed becomes a bill, unless goods are received and billed apart.
bool AsksForOpenParts(Criteria c) {
    // Unpaid amounts are found in open_line, so they win over open_part, and a search has at most
    // one of these two starts.
    if (c.status == C::kReceiptsToBill || AsksForOpenAmounts(c)) return false;
    return c.openOnly == C::kOpenDocuments || c.status == C::kReceiptsToBillApart;
}
bool CountsWhatIsBilled(Criteria c) {
    return c.receiveFor == C::kForBill || c.status == C::kReceiptsToBillApart;
}
bool AsksForLines(Criteria c) {
    // If none of these is asked for, the first line, at place 0, stands for the whole transaction.
    return c.account || c.item || AsksForOpenAmounts(c);
}
bool Has(Criteria c, uint32_t flag) {
    return (c.flags & flag) != 0;
}

bool IsServed(Criteria c) {
    // A value that no condition handles has to be refused here; otherwise it would be ignored and
    // the search would find too much.
    auto isOneOf = [](int32_t value, std::initializer_list<int32_t> known) {
        return std::ranges::count(known, value) > 0;
    };
    return isOneOf(c.paid, {0, C::kUnpaid}) && isOneOf(c.side, {0, C::kDebits, C::kCredits}) &&
           isOneOf(c.status,
                   {0, C::kUnreconciled, C::kReconciled, C::kReceiptsToBill, C::kReceiptsToBillApart}) &&
           isOneOf(c.receiveFor, {0, C::kForBill, C::kForReceipt, C::kForCheck}) &&
           isOneOf(c.printState, {0, C::kToBePrinted});
}

// What each criterion asks of `line`, a line of the transaction whose first line is `source`. Its ?, if it
// has one, gets the value.
struct Condition {
    // A text with a bare ? needs a value function, and one without must have none, or the later
    // values would be bound to the wrong places.
    bool (*isSet)(Criteria);
    const char* text;
    Value (*value)(Criteria) = nullptr;
};

#define DUE_DATE "coalesce(nullif(line.dueDate, 0), nullif(source.dueDate, 0), line.date)"

// Posting and non-posting asked for together cancel out, as if neither were. A text that mentions
// the first line has to call it "source.", because End looks for that to join it.
constexpr Condition kConditions[] = {
    {[](Criteria c) { return !AsksForLines(c); }, "line.place = 0"},
    {[](Criteria c) { return Has(c, C::kPosting) && !Has(c, C::kNonPosting); }, "line.posted"},
    {[](Criteria c) { return Has(c, C::kNonPosting) && !Has(c, C::kPosting); }, "NOT line.posted"},
    {[](Criteria c) { return Has(c, C::kNoFinanceCharges); }, "source.financeCharge IS NOT 1"},
    {[](Criteria c) { return Has(c, C::kOnlyFinanceCharges); }, "line.financeCharge = 1"},
    {[](Criteria c) { return c.account != 0; }, "line.account = ?",
     [](Criteria c) { return Value(c.account); }},
    {[](Criteria c) { return c.sourceAccount != 0 && !c.printState; }, "source.account = ?",
     [](Criteria c) { return Value(c.sourceAccount); }},
    // Far fewer wait to be printed than an account has, so its index is not asked then.
    {[](Criteria c) { return c.sourceAccount != 0 && c.printState; }, "+source.account = ?",
     [](Criteria c) { return Value(c.sourceAccount); }},
    {[](Criteria c) { return c.item != 0; }, "line.item = ?", [](Criteria c) { return Value(c.item); }},
    {[](Criteria c) { return c.currency != 0; },
     "(SELECT coalesce(currency, ?1) FROM master WHERE id = line.master) = ?",
     [](Criteria c) { return Value(c.currency); }},
    {[](Criteria c) { return !c.fromDate.IsZero(); }, "line.date >= ?",
     [](Criteria c) { return Value(Number(c.fromDate.AsULong())); }},
    {[](Criteria c) { return !c.toDate.IsZero(); }, "line.date <= ?",
     [](Criteria c) { return Value(Number(c.toDate.AsULong())); }},
    {[](Criteria c) { return !c.dueTo.IsZero(); }, DUE_DATE " <= ?",
     [](Criteria c) { return Value(Number(c.dueTo.AsULong())); }},
    {[](Criteria c) { return c.side == C::kDebits; }, "line.accountAmount > 0"},
    {[](Criteria c) { return c.side == C::kCredits; }, "coalesce(line.accountAmount, 0) <= 0"},
    // What only changes the worth of foreign money at home stands on no statement.
    {[](Criteria c) { return c.status == C::kUnreconciled; },
     "line.cleared <> 2 AND (coalesce(line.accountAmount, 0) <> 0 OR coalesce(line.amount, 0) = 0)"},
    {[](Criteria c) { return c.status == C::kReconciled; }, "line.cleared = 2"},
    // What stands on the transaction itself can't be taken by it: neither could be deleted any more.
    {[](Criteria c) { return c.receiveFor && c.linked; },
     "NOT EXISTS(SELECT 1 FROM line own JOIN line taker ON taker.linkedLine = own.id AND taker.linkedLine > "
     "0 "
     "WHERE own.master = ?2 AND taker.master = line.master)"},
    {[](Criteria c) { return c.printState == C::kToBePrinted; }, "source.toBePrinted"},
    // The same again, which lets the search begin at those that wait.
    {[](Criteria c) { return c.printState == C::kToBePrinted && !AsksForLines(c); }, "line.toBePrinted"},
};

// --- Where the search begins ---

enum class Start { kAllLines, kOpenAmounts, kOpenParts, kLinks };

// Some criteria are met by few lines however old the company is, and have an index of those alone.
const char* LinesByFewest(Criteria c) {
    // SQLite refuses a statement whose INDEXED BY index can't be used. So each test here has to go
    // with conditions that Question really adds, such as account, posted and cleared for the
    // unreconciled lines.
    const bool isPostedOnly = Has(c, C::kPosting) && !Has(c, C::kNonPosting);
    if (c.printState && !AsksForLines(c)) return "line INDEXED BY line_to_print";
    if (Has(c, C::kOnlyFinanceCharges)) return "line INDEXED BY line_finance_charge";
    if (c.status == C::kUnreconciled && c.account && isPostedOnly) return "line INDEXED BY line_unreconciled";
    return "line";
}

// The lines at the other end of the links of transaction ?2, and of those that it has made for others.
constexpr const char kLinkedLines[] =
    "(SELECT own.linkedLine AS line, own.linkType AS type FROM line own WHERE own.master = ?2 AND "
    "own.linkedLine > 0 UNION ALL SELECT other.id, other.linkType FROM line own CROSS JOIN line other ON "
    "other.linkedLine = own.id AND other.linkedLine > 0 WHERE own.master = ?2 UNION ALL "
    "SELECT charge, type FROM line own CROSS JOIN applied ON credit = own.id WHERE own.master = ?2 UNION ALL "
    "SELECT credit, type FROM line own CROSS JOIN applied ON charge = own.id WHERE own.master = ?2 UNION ALL "
    "SELECT charge, type FROM applied WHERE owner = ?2 AND owner > 0 UNION ALL "
    "SELECT credit, type FROM applied WHERE owner = ?2 AND owner > 0)";

std::string ListOf(const std::vector<int32_t>& numbers) {
    std::string list;
    // Numbers 3 and 7 give "(3,7)". An empty set gives "()", which SQLite accepts and which
    // matches nothing.
    for (int32_t number : numbers) list += (list.empty() ? "" : ",") + std::to_string(number);
    return "(" + list + ")";
}
std::vector<int32_t> NumbersOf(const SetTag* set) {
    std::vector<int32_t> numbers;
    for (int32_t n = 0; n < SetGetCount(set); ++n) numbers.push_back(int32_t(SetGetNth(set, n)));
    return numbers;
}
std::vector<int32_t> NumbersOf(const TViewBitset& views) {
    std::vector<int32_t> numbers;
    for (int32_t view = 1; view < TVIEW_TOTVIEWS; ++view) {
        if (views.Contains(TViewType(view))) numbers.push_back(view);
    }
    return numbers;
}

// One question to the company file. ?1 is the home currency, ?2 the linked transaction.
class Question {
  public:
    Question(Criteria criteria, Start start, uint32_t master)
        : m_criteria(criteria), m_start(start), m_master(master) {
        // Begin comes first, as it writes the start of the text, and End last, since it needs all
        // conditions to decide on the join and then appends them.
        Begin();
        for (const Condition& condition : kConditions) {
            if (!condition.isSet(criteria)) continue;
            condition.value ? Ask(condition.text, condition.value(criteria)) : Ask(condition.text);
        }
        AskNames();
        const bool isAnyView = criteria.views.IsEmpty() || criteria.views.Contains(TVIEW_ANY);
        if (!isAnyView) Ask("line.view IN " + ListOf(NumbersOf(criteria.views)));
        if (criteria.records) Ask("line.master IN " + ListOf(NumbersOf(criteria.records)));
        if (master) Ask("line.master = ?", Number(master));
        End();
    }

    // Adds the date and the number of each line.
    void Answer(std::vector<std::pair<uint32_t, uint32_t>>& found) const {
        Sql row(m_text.c_str());
        // Without a currency asked for, no condition uses ?1, and 0 fills its place.
        row.With(m_criteria.currency ? GetHomeCurrency().GetRecNum() : 0, m_criteria.linked);
        int position = kFixedValues;
        for (const Value& value : m_values) {
            std::visit([&](const auto& each) { row.Bind(++position, each); }, value);
        }
        while (row.Next()) found.emplace_back(uint32_t(row.Int(0)), uint32_t(row.Int(1)));
    }

  private:
    static constexpr int kFixedValues = 2;

    // The small table goes first, and that is the transaction when there is one.
    void From(const std::string& table, const char* joined) {
        // SQLite keeps the order of the tables in a CROSS JOIN, so the left one really is the
        // outer loop.
        m_text += m_master ? "line NOT INDEXED CROSS JOIN " + table : table + " CROSS JOIN line";
        m_text += std::string(" ON ") + joined;
    }

    void Begin() {
        // SQLite numbers a bare ? one above the highest so far. Naming ?1 and ?2 here, before
        // anything else, makes the others start at 3, where Answer begins to bind m_values. Bare
        // ones may stand only in m_conditions, whose order is that of the values.
        m_text = "SELECT line.date, line.id, ?1, ?2 FROM ";
        const bool isByLine = AsksForLines(m_criteria);
        switch (m_start) {
            case Start::kAllLines:
                m_text += m_master ? "line NOT INDEXED" : LinesByFewest(m_criteria);
                break;
            case Start::kOpenAmounts:
                From("open_line open", "line.id = open.line");
                break;
            case Start::kOpenParts:
                // For an item its own open line is wanted; otherwise any open part leads to the
                // transaction, which can be found more than once that way.
                From("open_part open", m_criteria.item ? "line.id = open.line" : "line.master = open.master");
                break;
            case Start::kLinks:
                From(kLinkedLines + std::string(" link"),
                     isByLine ? "line.id = link.line"
                              : "line.master = (SELECT master FROM line WHERE id = link.line)");
                break;
        }
        if (m_start == Start::kOpenAmounts && m_criteria.account) Ask("open.account = ?", m_criteria.account);
        if (m_start == Start::kOpenParts) {
            Ask(CountsWhatIsBilled(m_criteria) ? "open.toBill > 0" : "open.toReceive > 0");
        }
        if (m_start == Start::kLinks && m_criteria.linkTypes) {
            // The types are bits: for types 1 and 3 the mask is 10. Shifted by 3 it gives 1, which
            // passes; shifted by 2 it gives 2, whose lowest bit is 0.
            Ask("(? >> link.type) & 1", Number(m_criteria.linkTypes));
        }
    }

    // Half of a question's time goes to the first lines, so only those who ask about them pay for it.
    void End() {
        if (m_conditions.find("source.") != std::string::npos) {
            // A plain JOIN leaves SQLite free to begin at the first lines, which pays when their
            // account is asked for. With a small table in front the order is fixed.
            m_text += m_master || m_start != Start::kAllLines ? " CROSS JOIN" : " JOIN";
            m_text += " line source ON source.master = line.master AND source.place = 0";
        }
        // The 1 lets each condition begin with AND, even the first.
        m_text += " WHERE 1" + m_conditions;
    }

    void AskNames() {
        const bool isByOpen = m_start == Start::kOpenAmounts || m_start == Start::kOpenParts;
        // A search by item alone looks at the name on the first line; with an account, or without
        // an item, the name on the line itself counts. The open tables bring a name of their own.
        const bool isOwn = m_criteria.account || !m_criteria.item;
        const std::string name = isByOpen ? "open.name" : isOwn ? "line.name" : "source.name";
        if (m_criteria.name && m_criteria.withJobs) {
            Ask(name + " IN " + ListOf(GetNameListPtr()->WithDescendants(m_criteria.name)));
        } else if (m_criteria.name) {
            Ask(name + " = ?", m_criteria.name);
        }
        if (m_criteria.names) Ask(name + " IN " + ListOf(NumbersOf(m_criteria.names)));
    }

    void Ask(const std::string& condition) { m_conditions += " AND " + condition; }
    void Ask(const std::string& condition, Value value) {
        Ask(condition);
        m_values.push_back(std::move(value));
    }

    // A reference, as Criteria is one, so the criteria must outlive the question.
    Criteria m_criteria;
    Start m_start;
    uint32_t m_master;
    std::string m_text, m_conditions;
    std::vector<Value> m_values;
};

std::vector<Start> StartsOf(Criteria c) {
    std::vector<Start> starts;
    // Starts widen the search: open documents with a linked transaction give those still open and
    // also those already linked to it, even if nothing is open on them any more.
    if (AsksForOpenAmounts(c)) starts.push_back(Start::kOpenAmounts);
    if (AsksForOpenParts(c)) starts.push_back(Start::kOpenParts);
    if (c.linked) starts.push_back(Start::kLinks);
    if (starts.empty()) starts.push_back(Start::kAllLines);
    return starts;
}

}  // namespace

std::vector<uint32_t> FindLines(const TCritType& criteria, uint32_t master) {
    if (Has(criteria, C::kNothing) || !KX_VERIFY(IsServed(criteria))) return {};
    std::vector<std::pair<uint32_t, uint32_t>> found;
    // A master of 0 leaves the search open to all transactions.
    for (Start start : StartsOf(criteria)) Question(criteria, start, master).Answer(found);
    std::ranges::sort(found);
    std::vector<uint32_t> lines;
    for (const auto& [date, line] : found) {
        // Sorting by date and then by id puts repeated lines side by side, so a look at the last
        // one is enough: (5,12), (5,12), (7,3) gives 12 and 3.
        if (lines.empty() || lines.back() != line) lines.push_back(line);
    }
    return lines;
}
