/*
 * Holds a whole transaction, its master and its lines, while it is read, copied, rearranged and
 * locked. Place 0 in m_lines is the source line and stays filled; expense lines follow from place
 * 1 and item lines after them, with their counts kept in the master. ReadTrans fills the object
 * from one moment of the store and can then take the write lock. Three kinds of lock are held
 * apart: on the transaction itself, on the list records it names, and on the transactions its
 * lines link to; ReleaseAllLocks gives up all three.
 */
#include "host/books/postingkernel/transtag.h"

#include <algorithm>
#include <new>
#include <optional>
#include <set>
#include <utility>

#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/deletedrecords.h"
#include "host/books/postingkernel/discounts.h"
#include "host/books/postingkernel/landedcostlines.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/storedtable.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/recordelements/edlist.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/storekernel/companyfile.h"

TransTag::TransTag() : m_master(std::make_unique<MasterType>()), m_sendForms(*m_master) {
    Clear();
}
TransTag::~TransTag() {
    ReleaseAllLocks();
}

TransTag* NewTrans(FeatureType) {
    return new (std::nothrow) TransTag;
}
void FreeTrans(TransTag* trans) {
    delete trans;
}

// The line counts as the source only while the list is still empty, so it must be made before it
// is put in.
std::unique_ptr<TargType> TransTag::NewLine() {
    auto line = std::make_unique<TargType>();
    line->m_transaction = this;
    line->m_isSource = m_lines.empty();
    return line;
}

void TransTag::Clear() {
    ReleaseWriteLock();
    ClearContent();
}

// Line 0 stays the same object: its account and the lock on it outlive a transaction that is read anew.
void TransTag::ClearContent() {
    if (m_lines.empty()) m_lines.push_back(NewLine());
    m_lines.resize(1);
    m_lines[0]->Clear();
    m_squeezedExpenses.clear();
    m_squeezedItems.clear();
    *m_master = MasterType();
}

bool TransTag::CopyFrom(const TransTag* source) {
    if (!source) return false;
    // ClearContent would wipe the source if it were this same object.
    if (source == this) return true;
    ClearContent();
    *m_master = *source->m_master;
    *m_lines[0] = *source->m_lines[0];
    for (int32_t n = 1; n <= source->GetNumTargets(); ++n) {
        m_lines.push_back(NewLine());
        *m_lines.back() = *source->m_lines[n];
    }
    return true;
}

bool TransTag::MakeCopyOf(const TransTag* source) {
    if (!CopyFrom(source)) return false;
    m_master->SetRecNum(0);
    m_master->SetDate(DayOfTerms(*m_master));  // from there the copy keeps its distance
    MasterTable().MakeNew(*m_master);
    m_master->SetNumExpenseTargs(source->GetNumExpenseTargs());
    m_master->SetNumItemTargs(source->GetNumItemTargs());
    m_master->SetNumMETargs(source->GetNumMETargs());
    const bool hasLots = NumberPrefs().GetLotNumberTracking();
    for (auto& line : m_lines) {
        if (line->GetBasedOnTact()) line->SetServiceDate(DateType32());  // the copy pays for no recorded day
        // Asked before MakeNew and set again after it, so the mark does not depend on which fields
        // MakeNew resets.
        const bool isCost = line->IsCostOnSale();
        LineTable().MakeNew(*line);
        line->SetIsCopyOfCost(isCost);
        // CopyFrom took a reference to the lock of the original's link; the copy must not keep
        // that other transaction locked.
        line->HoldLinkLock(nullptr);
        if (line->GetIsReimb() == kReimbBilled) line->SetIsReimb(kReimbBillable);
        if (!hasLots) line->SetSerialNumbers("");  // the copy is about other pieces
    }
    ResetTargs();
    TakeOutLandedCost(*this);
    return true;
}

// An invalid master gives false before `*trans` is created or cleared. If only the lock is
// refused, the result is false too, but `*trans` is filled and still belongs to the caller.
bool TransTag::ReadTrans(uint32_t masterRecNum, TransTag** trans, bool withLocks, FeatureType feature,
                         TViewType view, int32_t) {
    // Another program may be changing or deleting it: master and lines are of one moment.
    std::optional<ReadSnapshot> moment(std::in_place);
    MasterType master(masterRecNum, feature, view);
    if (!master.IsValid()) return false;
    if (!*trans) *trans = NewTrans(feature);
    if (!*trans) return false;
    TransTag& read = **trans;
    read.Clear();
    *read.m_master = master;
    static const std::string select = LineTable().Select("WHERE master = ? AND place >= 0 ORDER BY place");
    Sql row(select.c_str());
    for (row.With(master.GetRecNum()); row.Next();) {
        // Place 0 goes into the line that Clear has kept, and each later row gets a new line. This
        // works because the rows come sorted by place.
        bool isFirst = row.Int(2) == 0;
        if (!isFirst) read.m_lines.push_back(read.NewLine());
        read.m_lines.back()->ReadRow(row);
    }
    moment.reset();
    LockReturnInfoType info;
    return !withLocks || read.AcquireTransLock(&info, false);
}

// --- Lines ---

uint16_t TransTag::GetNumExpenseTargs() const {
    return m_master->GetNumExpenseTargs();
}
uint16_t TransTag::GetNumItemTargs() const {
    return m_master->GetNumItemTargs();
}
uint16_t TransTag::GetNumMETargs() const {
    return m_master->GetNumMETargs();
}
void TransTag::SetNumMETargs(uint16_t count) {
    m_master->SetNumMETargs(count);
}

TargType* TransTag::GetTarget(int32_t n) const {
    return n >= 0 && n <= GetNumTargets() ? m_lines[n].get() : nullptr;
}

TransTag* TransTag::InsertTargs(int32_t index, int32_t count) {
    if (index < 1 || index > GetNumTargets() + 1 || count < 0) return nullptr;
    for (int32_t n = 0; n < count; ++n) m_lines.insert(m_lines.begin() + index + n, NewLine());
    return this;
}

TransTag* TransTag::DeleteTargs(int32_t index, int32_t count) {
    if (index < 1 || count < 0 || index + count > GetNumTargets() + 1) return nullptr;
    m_lines.erase(m_lines.begin() + index, m_lines.begin() + index + count);
    return this;
}

void TransTag::SwapWithSource(int32_t index) {
    TargType &source = *m_lines[0], &other = *m_lines[size_t(index)];
    other.SetDocument(source.GetDocument());
    other.SetWriteCount(source.GetWriteCount());
    std::swap(source.m_isSource, other.m_isSource);
    std::swap(m_lines[0], m_lines[size_t(index)]);
}

bool SetTotTargets(TransTag** trans, int32_t lastIndex) {
    // `lastIndex` is an index and not a count: 3 leaves four lines, 0 to 3.
    if (!trans || !*trans || lastIndex < 0) return false;
    TransTag& changed = **trans;
    while (changed.GetNumTargets() > lastIndex) changed.m_lines.pop_back();
    while (changed.GetNumTargets() < lastIndex) changed.m_lines.push_back(changed.NewLine());
    return true;
}

// Without a record number a line counts as not yet stored; OrdinaryLines, for one, passes over it.
void TransTag::ResetTargs() {
    for (auto& line : m_lines) {
        line->m_recNum = 0;
        line->m_masterRecNum = 0;
        line->SetTargNum(0);
        line->SetWriteCount(0);
    }
}

void TransTag::MoveToDate(DateType32 date) {
    // The distance is taken before the date is overwritten. Moving from March 1 to March 11 gives
    // 10 days, so a due date of March 31 becomes April 10. Empty dates stay empty, and without an
    // earlier date nothing else moves.
    const int32_t days = m_master->GetDate().IsZero() ? 0 : DateMinusDate(date, m_master->GetDate());
    auto moved = [days](DateType32 from) { return from.IsZero() ? from : DateAdd(from, days); };
    m_master->SetDate(date);
    m_master->SetDeliveryDate(moved(m_master->GetDeliveryDate()));
    m_master->SetShipDate(moved(m_master->GetShipDate()));
    for (auto& line : m_lines) line->SetDueDate(moved(line->GetDueDate()));
}

bool TransTag::ReorderTargets(const int32_t* order, size_t count) {
    if (count != m_lines.size() || order[0] != 0) return false;
    std::vector<bool> isTaken(count);
    for (size_t place = 0; place < count; ++place) {
        const int32_t line = order[place];
        if (line < 0 || size_t(line) >= count || isTaken[size_t(line)]) return false;
        isTaken[size_t(line)] = true;
    }
    std::vector<std::unique_ptr<TargType>> lines;
    for (size_t place = 0; place < count; ++place) lines.push_back(std::move(m_lines[size_t(order[place])]));
    m_lines = std::move(lines);
    return true;
}

// `place` counts the original positions, while `index` stands still when a line is taken out. With
// three lines from index 1, the first and third blank, places 0 and 2 are noted and 2 is returned.
// The result is the size of `out`, which therefore has to be empty at the start.
uint16_t TransTag::Squeeze(int32_t first, uint16_t count, std::vector<SqueezedLine>& out) {
    int32_t index = first;
    for (int32_t place = 0; place < count; ++place) {
        if (m_lines[index]->IsBlank()) {
            out.push_back({place, std::move(m_lines[index])});
            m_lines.erase(m_lines.begin() + index);
        } else {
            ++index;
        }
    }
    return uint16_t(out.size());
}

void TransTag::PutBack(int32_t first, uint16_t count, std::vector<SqueezedLine>& lines) {
    if (lines.empty() || count < lines.size()) return;
    // The places were noted in rising order. Putting 0 back first makes place 2 right again for
    // the next one.
    for (SqueezedLine& squeezed : lines) {
        m_lines.insert(m_lines.begin() + first + squeezed.place, std::move(squeezed.line));
    }
    lines.clear();
}

TransTag* TransTag::CompressTargs(uint16_t* expenses, uint16_t* items) {
    // Items are squeezed before expenses: their first index comes from the full expense count and
    // would be wrong once expense lines were gone.
    uint16_t expenseCount = GetNumExpenseTargs(), itemCount = GetNumItemTargs();
    *items = Squeeze(1 + expenseCount, itemCount, m_squeezedItems);
    *expenses = Squeeze(1, expenseCount, m_squeezedExpenses);
    m_master->SetNumExpenseTargs(uint16_t(expenseCount - *expenses));
    m_master->SetNumItemTargs(uint16_t(itemCount - *items));
    return this;
}

void TransTag::SetNumExpenseTargs(uint16_t count) {
    // Raising the count is what brings squeezed lines back; when none are set aside, only the
    // number changes.
    if (count > GetNumExpenseTargs()) PutBack(1, count, m_squeezedExpenses);
    m_master->SetNumExpenseTargs(count);
}

void TransTag::SetNumItemTargs(uint16_t count) {
    if (count > GetNumItemTargs()) PutBack(1 + GetNumExpenseTargs(), count, m_squeezedItems);
    m_master->SetNumItemTargs(count);
}

bool TransTag::ReplaceElement(const CAbstractEdListElement& old, int32_t recNum) {
    bool isNamed = MasterTable().ReplaceElement(*m_master, old, recNum);
    // `|=` calls ReplaceElement for every line, where `||` would stop at the first that names the
    // record.
    for (auto& line : m_lines) isNamed |= LineTable().ReplaceElement(*line, old, recNum);
    return isNamed;
}

bool TransTag::Names(const CAbstractEdListElement& element) const {
    return MasterTable().IsNamed(*m_master, element) || std::ranges::any_of(m_lines, [&](const auto& line) {
               return LineTable().IsNamed(*line, element);
           });
}

// --- Locks ---

bool TransTag::AcquireTransLock(LockReturnInfoType* info, bool) {
    if (IsWriteLocked()) {
        info->state = kLockGranted;
        return true;
    }
    // A transaction without a record number has nothing in the store to lock. It is marked as
    // locked all the same, with m_lock left null.
    if (uint32_t recNum = m_master->GetRecNum()) {
        TransLock::Wish wish;
        wish.master = recNum;
        wish.view = m_master->GetView();
        wish.writeCount = m_lines[0]->GetWriteCount();
        wish.mayBeInEdit = true;  // who shows it in a window asks IsInEditElsewhere
        m_lock = TransLock::AcquireLock(info, wish);
        if (!m_lock) return false;
    }
    info->state = kLockGranted;
    m_master->m_isWriteLocked = true;
    return true;
}

bool TransTag::AcquireNewViewLocks(TViewType) {
    return true;
}

bool TransTag::IsWriteLocked() const {
    return m_master->IsWriteLocked();
}
void TransTag::ReleaseWriteLock() {
    if (m_lock) m_lock->Release();
    m_lock = nullptr;
    m_master->m_isWriteLocked = false;
}

// No other user may change or delete these records while the transaction is being stored.
Util::TString FindDeletedRecord(const TransTag& trans) {
    auto [list, recNum] = MasterTable().FindDeleted(*trans.GetMaster());
    // Stops at the first deleted record, the master's before those of the lines. An empty result
    // means that none was found.
    for (int32_t n = 0; !recNum && trans.GetTarget(n); ++n)
        std::tie(list, recNum) = LineTable().FindDeleted(*trans.GetTarget(n));
    if (!recNum) return "";
    const EdListDefinition& records = EdListTypeToList(list)->Definition();
    const std::string text =
        std::string("SELECT ") + records.fields.name.column + " FROM " + records.table + " WHERE id = ?";
    Sql stored(text.c_str());
    return stored.With(recNum).Next() ? stored.Text(0) : "A record";
}

bool TransTag::AcquireInternalLocks(LockReturnInfoType* info) {
    m_refusedRecord = FindDeletedRecord(*this);
    if (!m_refusedRecord.IsEmpty()) {
        if (info) info->state = kLockDeleted;
        return false;
    }
    // Several lines may name the same record, which is locked only once. The list type is part of
    // the key, so equal numbers in different lists are kept apart.
    std::set<std::pair<int16_t, int32_t>> locked;
    bool isGranted = true;
    auto lock = [&](CAbstractEdListElement& element) {
        if (!isGranted || !locked.emplace(element.GetEdListType(), element.GetRecNum()).second) return;
        isGranted = element.AcquireInternalLock(info);
        if (!isGranted) m_refusedRecord = element.GetName();
    };
    MasterTable().ForEachElement(*m_master, true, lock);
    for (auto& line : m_lines) LineTable().ForEachElement(*line, true, lock);
    // All or nothing: after a refusal the remaining records are skipped, and those already locked
    // are released here.
    if (!isGranted) ReleaseInternalLocks();
    return isGranted;
}

void TransTag::ReleaseInternalLocks() {
    auto release = [](CAbstractEdListElement& element) {
        // A record named twice was locked through one object only, so each object is asked first.
        if (element.IsInternalLocked()) element.ReleaseInternalLock();
    };
    MasterTable().ForEachElement(*m_master, false, release);
    for (auto& line : m_lines) LineTable().ForEachElement(*line, false, release);
}

void TransTag::ReleaseTargToLinkLocks() {
    for (auto& line : m_lines) line->HoldLinkLock(nullptr);
}

void TransTag::ReleaseAllLocks() {
    ReleaseWriteLock();
    ReleaseInternalLocks();
    ReleaseTargToLinkLocks();
}
