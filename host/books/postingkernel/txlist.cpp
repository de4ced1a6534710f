#include "host/books/postingkernel/txlist.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/documentorder.h"
#include "host/books/postingkernel/linequery.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/readtogether.h"

struct TxListTag::Row {
    ItemInTxListTag& Item() const { return *reinterpret_cast<ItemInTxListTag*>(memory.get()); }

    std::unique_ptr<char[]> memory;  // of the size that the owner asked for
    TargType line;
    size_t index = 0;
    std::vector<TxSortValue> order;
    std::optional<std::pair<int64_t, int64_t>> ownersKeys;
};

namespace {

std::set<TxListTag*>& OpenLists() {
    static auto* lists = new std::set<TxListTag*>;
    return *lists;
}

TxUpdateTag UpdateOf(size_t index, TargType* before, TargType* now) {
    const TargType& line = now ? *now : *before;
    return {uint32_t(index), before, now, line.GetRecNum(), line.GetView(), line.GetForeignAmount(), 0};
}

void Describe(const TxUpdateTag& update, ItemInTxListTag& item) {
    item.recNum = update.recNum;
    item.masterRecNum = update.newLine->GetMasterRecNum();
    item.view = update.view;
    item.amount = item.sortAmount = update.amount;
    item.writeCount = update.newLine->GetWriteCount();
}

std::vector<TxSortValue> OwnersOrder(int16_t kind, const ItemInTxListTag& item, int64_t first,
                                     int64_t second) {
    switch (kind) {
        case TCritType::kByDiscountDate:
            return {{second, {}}, {first, {}}};
        case TCritType::kByName:
        case TCritType::kByNameToo:
            return {TextInOrder(CName(int32_t(second)).GetQualifiedName().c_str()), {first, {}}};
        case TCritType::kByAmount:
            return {{item.sortAmount.Figure(), {}}, {first, {}}};
        case TCritType::kByNumber:
        case TCritType::kByNumberToo:
            return {{0, DocumentOrder(second ? reinterpret_cast<const char*>(second) : "")}, {first, {}}};
        default:
            return {{first, {}}, {second, {}}};
    }
}

}  // namespace

TxListTag::TxListTag(void* owner) : refCon(owner) {
    OpenLists().insert(this);
}
TxListTag::~TxListTag() {
    OpenLists().erase(this);
}

// --- Rows ---

void* TxListTag::GetRow(int32_t index) const {
    return GetLine(index) ? m_rows[size_t(index)]->memory.get() : nullptr;
}

const TargType* TxListTag::GetLine(int32_t index) const {
    return index >= 0 && index < GetCount() ? &m_rows[size_t(index)]->line : nullptr;
}

int32_t TxListTag::IndexOf(uint32_t line) const {
    auto row = m_byLine.find(line);
    return row == m_byLine.end() ? -1 : int32_t(row->second->index);
}

int32_t TxListTag::GetItemWriteCount(int32_t index) const {
    return GetLine(index) ? GetLine(index)->GetWriteCount() : -1;
}

bool TxListTag::CheckItemForChange(int32_t index) const {
    if (!GetLine(index)) return false;
    Sql stored("SELECT writeCount FROM line WHERE id = ?");
    return !stored.With(GetLine(index)->GetRecNum()).Next() || stored.Int(0) != GetItemWriteCount(index);
}

void TxListTag::Renumber(size_t from) {
    for (size_t index = from; index < m_rows.size(); ++index) m_rows[index]->index = index;
}

void TxListTag::Place(std::unique_ptr<Row> row) {
    auto isBefore = [this](const auto& a, const auto& b) { return m_order.IsBefore(a->order, b->order); };
    const bool isLast = m_isSortedByOwner || m_rows.empty() || isBefore(m_rows.back(), row);
    auto place = isLast ? m_rows.end() : std::ranges::upper_bound(m_rows, row, isBefore);
    place = m_rows.insert(place, std::move(row));
    Renumber(size_t(place - m_rows.begin()));
}

std::unique_ptr<TxListTag::Row> TxListTag::TakeOut(Row& row) {
    std::unique_ptr<Row> taken = std::move(m_rows[row.index]);
    m_rows.erase(m_rows.begin() + std::ptrdiff_t(row.index));
    Renumber(row.index);
    return taken;
}

// --- Messages ---

void TxListTag::Tell(TxListProcMsgTag message, int64_t a, int64_t b) {
    if (m_proc) m_proc(this, message, a, b);
}

bool TxListTag::Admits(TxListProcMsgTag message, TxUpdateTag& update) {
    return std::ranges::all_of(std::array{m_filter, m_aux}, [&](TxListProc filter) {
        return !filter || filter(this, message, int64_t(&update), update.newLine->GetMasterRecNum());
    });
}

void TxListTag::Add(TxListProcMsgTag message, std::unique_ptr<Row> made) {
    Row& row = *made;
    TargType& line = row.line;
    TxUpdateTag update = UpdateOf(m_rows.size(), nullptr, &line);
    if (!Admits(message, update) || m_isClosed) return;
    row.memory = std::make_unique<char[]>(std::max(size_t(m_rowSize), sizeof(ObjTxlItemTag)));
    row.order = m_order.ValuesOf(line);
    row.Item().writeCount = -1;
    if (m_rowSize) Tell(kTxListNewRow, 0, int64_t(&row.Item()));
    if (m_isClosed) return;
    Describe(update, row.Item());
    m_byLine[line.GetRecNum()] = &row;
    m_byMaster.emplace(line.GetMasterRecNum(), &row);
    Place(std::move(made));
    update.index = uint32_t(row.index);
    Tell(message, int64_t(&update), line.GetMasterRecNum());
}

// The filters are asked as if it were new.
void TxListTag::Change(Row& row, TargType& line) {
    TargType before(row.line);
    TxUpdateTag update = UpdateOf(row.index, &before, &line);
    const bool isAdmitted = Admits(kTxListAdded, update);
    if (m_isClosed) return;
    if (!isAdmitted) return Remove(row);
    row.line = line;
    Describe(update, row.Item());
    if (std::vector<TxSortValue> order = m_order.ValuesOf(line); !m_isSortedByOwner && order != row.order) {
        row.order = std::move(order);
        Place(TakeOut(row));
    }
    update.index = uint32_t(row.index);
    Tell(kTxListChanged, int64_t(&update), line.GetMasterRecNum());
}

void TxListTag::Remove(Row& row) {
    const std::unique_ptr<Row> gone = TakeOut(row);
    const uint32_t master = row.line.GetMasterRecNum();
    m_byLine.erase(row.line.GetRecNum());
    auto [first, last] = m_byMaster.equal_range(master);
    m_byMaster.erase(std::find_if(first, last, [&row](const auto& entry) { return entry.second == &row; }));
    TxUpdateTag update = UpdateOf(row.index, &row.line, nullptr);
    Tell(kTxListRemoved, int64_t(&update), master);
    if (m_rowSize) Tell(kTxListFreeRow, 0, int64_t(&row.Item()));
}

std::vector<std::unique_ptr<TxListTag::Row>> TxListTag::ReadRows() const {
    std::vector<std::unique_ptr<Row>> rows;
    ReadLines(FindLines(m_criteria),
              [&rows]() -> TargType& { return rows.emplace_back(std::make_unique<Row>())->line; });
    Sql open("SELECT 1 FROM sqlite_schema");  // until it ends, no question costs the file's locks anew
    open.Next();
    for (const std::unique_ptr<Row>& row : rows) row->order = m_order.ValuesOf(row->line);
    std::ranges::sort(rows, [this](auto& a, auto& b) { return m_order.IsBefore(a->order, b->order); });
    return rows;
}

// Lines are told in the order of their rows, so that a row keeps the index with which it came.
void TxListTag::Fill() {
    const ReadTogether reading;
    Tell(kTxListBegins);
    for (TxListProcMsgTag setUp : {kTxListSetUp, kTxListSetUpToo}) Tell(setUp);
    for (std::unique_ptr<Row>& row : ReadRows()) {
        if (!m_isClosed) Add(kTxListFilled, std::move(row));
    }
}

// --- Following the books ---

void TxListTag::Notify(const CNotifyDataTransChanged* data) {
    if (data->kind != kTransDeleted && data->kind != kTransStored && data->kind != kTransChangedToo) return;
    m_changed.insert(data->recNum);
    CatchUp();
}

// What the owner's answer to a message changes is told after that message. The list may be gone afterwards.
void TxListTag::CatchUp() {
    if (m_isTelling) return;
    m_isTelling = true;
    while (!m_changed.empty() && !m_locks && !m_isClosed)
        Follow(m_changed.extract(m_changed.begin()).value());
    m_isTelling = false;
    if (m_isClosed) delete this;
}

void TxListTag::Follow(uint32_t master) {
    const std::vector<uint32_t> found = FindLines(m_criteria, master);
    std::vector<Row*> gone;
    for (auto [entry, last] = m_byMaster.equal_range(master); entry != last; ++entry) {
        if (!std::ranges::count(found, entry->second->line.GetRecNum())) gone.push_back(entry->second);
    }
    std::ranges::sort(gone, std::greater(), &Row::index);
    for (Row* row : gone) {
        if (!m_isClosed) Remove(*row);
    }
    for (uint32_t recNum : found) {
        auto read = std::make_unique<Row>();
        if (m_isClosed || !read->line.Read(recNum)) continue;
        auto row = m_byLine.find(recNum);
        row == m_byLine.end() ? Add(kTxListAdded, std::move(read)) : Change(*row->second, read->line);
    }
}

void TellLiveLists(const std::set<uint32_t>& masters) {
    for (TxListTag* list : std::set(OpenLists())) {
        if (!OpenLists().contains(list)) continue;
        list->m_changed.insert(masters.begin(), masters.end());
        list->CatchUp();
    }
}

// Only the lists still know the transaction of a line that is gone.
void PostMUTargChanged::ProcessMsg() {
    std::set<uint32_t> masters;
    for (const TxListTag* list : OpenLists()) {
        if (const TargType* line = list->GetLine(list->IndexOf(m_line)))
            masters.insert(line->GetMasterRecNum());
    }
    TellLiveLists(masters);
}

// --- Life ---

HRESULT CreateTxList(TCritType* criteria, TxListProc proc, TxListProc filter, TxListProc aux, void* refCon,
                     int16_t rowSize, int32_t, TxListTag** list, CTxGenericSortBag* sort, int32_t, void*) {
    *list = nullptr;
    if (!criteria || !CompanyFile::Current()) return kErrFailure;
    TxListTag* made = *list = new TxListTag(refCon);
    made->m_criteria = *criteria;
    made->m_proc = proc;
    made->m_filter = filter;
    made->m_aux = aux;
    made->m_rowSize = rowSize;
    made->m_order = sort ? *sort : CTxGenericSortBag(criteria->sortKind);
    made->m_isTelling = true;
    made->Fill();
    made->m_isTelling = false;
    made->CatchUp();
    return kOk;
}

void CloseTxList(TxListTag* list) {
    if (!list || std::exchange(list->m_isClosed, true)) return;
    for (const auto& row : list->m_rows) {
        if (list->m_rowSize) list->Tell(kTxListFreeRow, 0, int64_t(&row->Item()));
    }
    list->m_proc = list->m_filter = list->m_aux = nullptr;
    if (!list->m_isTelling) delete list;
}

void* TxListGetRefCon(TxListTag* list) {
    return list ? list->refCon : nullptr;
}

void TxListLock(TxListTag* list) {
    if (list) ++list->m_locks;
}
void TxListUnlock(TxListTag* list) {
    if (IsTxListLocked(list) && --list->m_locks == 0) list->CatchUp();
}
bool IsTxListLocked(TxListTag* list) {
    return list && list->m_locks > 0;
}

// --- Sorting ---

void TxListTag::SetSortKeys(int32_t index, int64_t first, int64_t second) {
    if (GetLine(index)) m_rows[size_t(index)]->ownersKeys = {first, second};
}

HRESULT SortTxList(TxListTag* list) {
    if (!list) return kErrFailure;
    auto& rows = list->m_rows;
    const int16_t kind = list->m_criteria.sortKind;
    list->m_isSortedByOwner =
        std::ranges::any_of(rows, [](auto& row) { return row->ownersKeys.has_value(); });
    list->m_order = CTxGenericSortBag(kind);
    for (const auto& row : rows) {
        const auto [first, second] = std::exchange(row->ownersKeys, {}).value_or(std::pair(0, 0));
        row->order = list->m_isSortedByOwner ? OwnersOrder(kind, row->Item(), first, second)
                                             : list->m_order.ValuesOf(row->line);
    }
    std::ranges::stable_sort(
        rows, {}, [](const auto& row) -> const auto& { return row->order; });
    list->Renumber(0);
    return kOk;
}

void InvertTxList(TxListTag* list) {
    if (!list) return;
    std::ranges::reverse(list->m_rows);
    list->m_isSortedByOwner = true;
    list->Renumber(0);
}
