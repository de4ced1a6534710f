/*
 * Walks from one transaction to its neighbour by asking for the nearest one of each wanted kind
 * and taking the closest of these. Step holds the place and the choice; the derived adapters
 * supply Find, which searches within accounts or over all of them. The statements stand in pairs
 * indexed by `forward`: 0 looks back, 1 looks ahead. Their sort order must agree with the
 * comparison of Place, or the walk would skip or repeat transactions.
 */
#include "host/books/dataqueries/prevnext.h"

#include <limits>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/postingkernel/documentorder.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/text.h"

namespace {

// A kind has a query of its own, so that none is looked through for the sake of another.
constexpr const char* kOfAccount[] = {
    "SELECT date, '', master FROM line WHERE place = 0 AND account = ? AND view = ? "
    "AND (date, master) < (?, ?) ORDER BY date DESC, master DESC LIMIT 1",
    "SELECT date, '', master FROM line WHERE place = 0 AND account = ? AND view = ? "
    "AND (date, master) > (?, ?) ORDER BY date, master LIMIT 1",
};
// First the rest of the day, or of those with the same number on it, then beyond: the database looks only up
// the part of an index that it is told to be the same.
constexpr const char* kSameDay[] = {
    "SELECT date, '', id FROM master WHERE view = ? AND date = ? AND id < ? ORDER BY id DESC LIMIT 1",
    "SELECT date, '', id FROM master WHERE view = ? AND date = ? AND id > ? ORDER BY id LIMIT 1",
};
// The date is strictly another one, since kSameDay has already looked through the rest of the day.
constexpr const char* kOtherDay[] = {
    "SELECT date, '', id FROM master WHERE view = ? AND date < ? ORDER BY date DESC, id DESC LIMIT 1",
    "SELECT date, '', id FROM master WHERE view = ? AND date > ? ORDER BY date, id LIMIT 1",
};
// Among equal numbers on a day the id decides, so that duplicates are each visited once.
constexpr const char* kSameNumber[] = {
    "SELECT date, documentOrder, id FROM master WHERE view = ? AND date = ? AND documentOrder = ? AND id < ? "
    "ORDER BY id DESC LIMIT 1",
    "SELECT date, documentOrder, id FROM master WHERE view = ? AND date = ? AND documentOrder = ? AND id > ? "
    "ORDER BY id LIMIT 1",
};
// The pair compares by date first and by number only within the same date. The id is left out,
// because equal pairs belong to kSameNumber.
constexpr const char* kOtherNumber[] = {
    "SELECT date, documentOrder, id FROM master WHERE view = ? AND (date, documentOrder) < (?, ?) "
    "ORDER BY date DESC, documentOrder DESC, id DESC LIMIT 1",
    "SELECT date, documentOrder, id FROM master WHERE view = ? AND (date, documentOrder) > (?, ?) "
    "ORDER BY date, documentOrder, id LIMIT 1",
};

// A search yields only the transaction; the rest of the entry comes from its source line, the one
// at place 0.
void Describe(uint32_t transaction, PrevNextEntry& entry) {
    Sql line("SELECT id, view, account, date, document FROM line WHERE master = ? AND place = 0");
    line.With(transaction).Next();
    entry.masterRecNum = transaction;
    entry.lineRecNum = uint32_t(line.Int(0));
    entry.view = TViewType(line.Int(1));
    entry.accntRecNum = int32_t(line.Int(2));
    entry.date.Set(uint32_t(line.Int(3)));
    Util::CopyText(entry.document, line.Text(4));
}

}  // namespace

PrevNextAdapter::PrevNextAdapter(const TargType* from, bool byDocument, const TViewBitset& views)
    : m_views(views.IsEmpty() ? TViewBitset(TVIEW_ANY) : views) {
    if (!from) return;
    // The number is turned into its sortable form, as it is compared with the documentOrder column
    // and not with the number as typed.
    std::string document = byDocument ? DocumentOrder(from->GetDocument()) : "";
    m_place = Place{from->GetMasterDate().AsULong(), document, from->GetMasterRecNum()};
}

// Takes kinds out of the set that Step goes through; the place reached so far stays.
void PrevNextAdapter::ExcludePayroll() {
    for (TViewType view : {TVIEW_PAYCHECK, TVIEW_LIABCHECK, TVIEW_BEGINBALCHECK}) m_views.Remove(view);
}

std::optional<PrevNextAdapter::Place> PrevNextAdapter::PlaceIn(Sql& row) {
    if (!row.Next()) return {};
    return Place{uint32_t(row.Int(0)), row.Text(1), uint32_t(row.Int(2))};
}

// Moves the place only when something was found. On days 1, 2 and 3, a step forward from 3 fails
// and stays there, so the next step back gives 2.
bool PrevNextAdapter::Step(PrevNextEntry* entry, bool forward) {
    constexpr uint32_t kBeyondAll = std::numeric_limits<uint32_t>::max();
    // Without a starting place, a walk ahead begins before the smallest date and a walk back after
    // the largest, so the first step gives the very first or last transaction.
    const Place from = m_place.value_or(forward ? Place{0, "", 0} : Place{kBeyondAll, "", kBeyondAll});
    std::optional<Place> nearest;
    for (int32_t view = TVIEW_ANY; view < TVIEW_TOTVIEWS; ++view) {
        if (!m_views.Contains(TViewType(view))) continue;
        std::optional<Place> found = Find(TViewType(view), from, forward);
        // All candidates lie on the wanted side, so ahead the smallest is nearest and back the
        // largest. With days 10 and 12 found, the comparison equals `forward` for 10 when going
        // ahead and for 12 when going back.
        if (found && (!nearest || (*found < *nearest) == forward)) nearest = found;
    }
    if (!nearest) return false;
    m_place = nearest;
    Describe(nearest->transaction, *entry);
    return true;
}

// --- Within an account ---

PrevNextByAccountAdapter::PrevNextByAccountAdapter(int32_t accntRecNum, const TargType* from,
                                                   const TViewBitset& views, Reach reach)
    : PrevNextAdapter(from, false, views), m_accounts{accntRecNum} {
    if (reach == kWithSubAccounts) m_accounts = GetAccntListPtr()->WithDescendants(accntRecNum);
}

// Asks once for each account and keeps the nearest, by the same rule as Step does among kinds.
// Only source lines are searched, so a transaction that merely has a further line on the account
// is not met.
std::optional<PrevNextAdapter::Place> PrevNextByAccountAdapter::Find(TViewType view, const Place& from,
                                                                     bool forward) const {
    std::optional<Place> nearest;
    for (int32_t account : m_accounts) {
        Sql row(kOfAccount[forward]);
        // The statement returns an empty document, which leaves date and transaction to decide
        // when places are compared.
        std::optional<Place> found = PlaceIn(row.With(account, view, from.date, from.transaction));
        if (found && (!nearest || (*found < *nearest) == forward)) nearest = found;
    }
    return nearest;
}

// --- By date ---

PrevNextByDateAdapter::PrevNextByDateAdapter(const TargType* from, bool byDocument, const TViewBitset& views)
    : PrevNextAdapter(from, byDocument, views), m_byDocument(byDocument) {}

// Searches in two stages, and the second is asked only when the first finds nothing. That order
// matters: whatever remains in the same group is nearer than anything beyond it.
std::optional<PrevNextAdapter::Place> PrevNextByDateAdapter::Find(TViewType view, const Place& from,
                                                                  bool forward) const {
    if (m_byDocument) {
        Sql same(kSameNumber[forward]), other(kOtherNumber[forward]);
        std::optional<Place> found = PlaceIn(same.With(view, from.date, from.document, from.transaction));
        return found ? found : PlaceIn(other.With(view, from.date, from.document));
    }
    Sql same(kSameDay[forward]), other(kOtherDay[forward]);
    // From transaction 7 on day 10 going back, this finds the highest id below 7 on that day;
    // failing that, the next statement gives the highest id of the latest earlier day.
    std::optional<Place> found = PlaceIn(same.With(view, from.date, from.transaction));
    return found ? found : PlaceIn(other.With(view, from.date));
}
