#include "host/books/postingkernel/txlist.h"

#include <algorithm>

#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/linequery.h"
#include "host/books/postingkernel/transtag.h"

namespace {

TargType* LineIn(const TransTag* trans, uint32_t recNum) {
    for (int32_t n = 0; trans && n <= trans->GetNumTargets(); ++n) {
        if (trans->GetTarget(n)->GetRecNum() == recNum) return trans->GetTarget(n);
    }
    return nullptr;
}

TxUpdateTag UpdateOf(size_t index, TargType* before, TargType* now) {
    const TargType& line = now ? *now : *before;
    return {uint32_t(index), before, now, line.GetRecNum(), line.GetView(), line.GetForeignAmount(), 0};
}

void Describe(const TargType& line, ItemInTxListTag& item) {
    item.recNum = line.GetRecNum();
    item.masterRecNum = line.GetMasterRecNum();
    item.view = line.GetView();
    item.amount = item.sortAmount = line.GetForeignAmount();
    item.writeCount = line.GetWriteCount();
}

}  // namespace

void* TxListTag::GetRow(int32_t index) const {
    return index >= 0 && index < GetCount() ? m_rows[size_t(index)].item.get() : nullptr;
}

size_t TxListTag::IndexOf(uint32_t line) const {
    auto row = std::ranges::find(m_rows, line, [](const Row& each) { return each.item->recNum; });
    return size_t(row - m_rows.begin());
}

void TxListTag::Tell(TxListProcMsgTag message, int64_t a, int64_t b) {
    if (m_proc) m_proc(this, message, a, b);
}

void TxListTag::Fill() {
    Tell(kTxListBegins);
    Tell(kTxListSetUp);
    Tell(kTxListSetUpToo);
    for (uint32_t recNum : FindLines(m_criteria)) {
        const TargType line(recNum, kFeatureLookOnly);
        if (line.GetRecNum()) Add(kTxListFilled, line);
    }
}

// Where it belongs by date and record number.
size_t TxListTag::Place(Row row, const TargType& line) {
    row.date = line.GetDate().AsULong();
    auto place = std::ranges::upper_bound(
        m_rows, std::pair(row.date, row.item->recNum), {},
        [](const Row& each) { return std::pair(each.date, uint32_t(each.item->recNum)); });
    return size_t(m_rows.insert(place, std::move(row)) - m_rows.begin());
}

void TxListTag::Add(TxListProcMsgTag message, const TargType& line) {
    TargType now(line);
    TxUpdateTag update = UpdateOf(m_rows.size(), nullptr, &now);
    for (TxListProc filter : {m_filter, m_aux}) {
        if (filter && !filter(this, message, int64_t(&update), line.GetMasterRecNum())) return;
    }
    Row row;
    const size_t size = std::max(size_t(m_rowSize), sizeof(ItemInTxListTag));
    row.item.reset(static_cast<ItemInTxListTag*>(std::calloc(1, size)));
    if (!row.item) return;
    ItemInTxListTag* item = row.item.get();
    item->writeCount = -1;
    if (m_rowSize) Tell(kTxListNewRow, 0, int64_t(item));
    Describe(line, *item);
    update.index = uint32_t(Place(std::move(row), line));
    Tell(message, int64_t(&update), line.GetMasterRecNum());
}

void TxListTag::Change(size_t index, TargType* before, const TargType& line) {
    Row row = std::move(m_rows[index]);
    m_rows.erase(m_rows.begin() + std::ptrdiff_t(index));
    Describe(line, *row.item);
    const size_t place = Place(std::move(row), line);
    TargType now(line);
    TxUpdateTag update = UpdateOf(place, before, &now);
    Tell(kTxListChanged, int64_t(&update), line.GetMasterRecNum());
}

void TxListTag::Remove(size_t index, TargType* before) {
    const Row row = std::move(m_rows[index]);
    m_rows.erase(m_rows.begin() + std::ptrdiff_t(index));
    TxUpdateTag update{uint32_t(index), before,           nullptr, row.item->recNum,
                       row.item->view,  row.item->amount, 0};
    Tell(kTxListRemoved, int64_t(&update), row.item->masterRecNum);
    if (m_rowSize) Tell(kTxListFreeRow, 0, int64_t(row.item.get()));
}

void TxListTag::Notify(const CNotifyDataTransChanged* data) {
    const bool isDeleted = data->kind == kTransDeleted;
    if (!isDeleted && data->kind != kTransStored && data->kind != kTransChangedToo) return;
    const TransTag* before = isDeleted ? data->trans : data->previous;
    const std::vector<uint32_t> found =
        isDeleted ? std::vector<uint32_t>() : FindLines(m_criteria, data->recNum);
    for (size_t index = m_rows.size(); index-- > 0;) {
        const ItemInTxListTag& item = *m_rows[index].item;
        if (item.masterRecNum != data->recNum || std::ranges::count(found, item.recNum)) continue;
        Remove(index, LineIn(before, item.recNum));
    }
    for (uint32_t recNum : found) {
        const TargType line(recNum, kFeatureLookOnly);
        const size_t index = IndexOf(recNum);
        index < m_rows.size() ? Change(index, LineIn(before, recNum), line) : Add(kTxListAdded, line);
    }
}

HRESULT CreateTxList(TCritType* criteria, TxListProc proc, TxListProc filter, TxListProc aux, void* refCon,
                     int16_t rowSize, int32_t, TxListTag** list, CTxGenericSortBag*, int32_t, void*) {
    *list = nullptr;
    if (!criteria || !CompanyFile::Current()) return kErrFailure;
    *list = new TxListTag(refCon);
    (*list)->m_criteria = *criteria;
    (*list)->m_proc = proc;
    (*list)->m_filter = filter;
    (*list)->m_aux = aux;
    (*list)->m_rowSize = rowSize;
    (*list)->Fill();
    return kOk;
}

void CloseTxList(TxListTag* list) {
    if (!list) return;
    for (const TxListTag::Row& row : list->m_rows) {
        if (list->m_rowSize) list->Tell(kTxListFreeRow, 0, int64_t(row.item.get()));
    }
    delete list;
}

void* TxListGetRefCon(TxListTag* list) {
    return list ? list->refCon : nullptr;
}

bool TxListTargRead(TxListTag* list, int32_t row, TargType& line) {
    const auto* item = static_cast<ItemInTxListTag*>(list->GetRow(row));
    return item && line.Read(item->recNum);
}
