#include "host/books/postingkernel/links.h"

#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/memory.h"

namespace {

// The line that was saved later names the other one; seen from either side. The amount is in the
// transaction's currency, like its open balance.
constexpr const char* kLinks[] = {
    "SELECT other.master, own.id, other.id, own.foreignAmount, other.date, own.linkType, own.view, "
    "other.view, own.id "
    "FROM line own JOIN line other ON other.id = own.linkedLine "
    "WHERE own.master = ? AND own.linkedLine > 0 ORDER BY own.place",
    "SELECT other.master, own.id, other.id, other.foreignAmount, other.date, other.linkType, own.view, "
    "other.view, other.id "
    "FROM line own JOIN line other ON other.linkedLine = own.id AND other.linkedLine > 0 "
    "WHERE own.master = ? ORDER BY own.place, other.id",
    "SELECT other.master, own.id, other.id, applied.amount, other.date, applied.type, own.view, other.view, "
    "own.id "
    "FROM line own JOIN applied ON applied.credit = own.id JOIN line other ON other.id = applied.charge "
    "WHERE own.master = ? ORDER BY own.place, other.id",
    "SELECT other.master, own.id, other.id, applied.amount, other.date, applied.type, own.view, other.view, "
    "other.id "
    "FROM line own JOIN applied ON applied.charge = own.id JOIN line other ON other.id = applied.credit "
    "WHERE own.master = ? ORDER BY own.place, other.id",
};

bool Append(LTransListTag** list, const LTransEntry& entry) {
    const int32_t count = *list ? (*list)->count : 0;
    void* block = *list;
    const size_t size = sizeof(LTransListTag) + size_t(count) * sizeof(LTransEntry);
    bool isThere = block ? Util::GetMemoryManager()->Reallocate(&block, size)
                         : (block = Util::GetMemoryManager()->Allocate(size)) != nullptr;
    if (!isThere) return false;
    *list = static_cast<LTransListTag*>(block);
    (*list)->count = (*list)->used = count + 1;
    (*list)->entries[count] = entry;
    return true;
}

}  // namespace

BalType OpenTargetBalance(const TargType* line, int32_t foreign) {
    Sql linked(foreign ? "SELECT sum(abs(foreignAmount)) FROM line WHERE linkedLine = ?1 AND linkedLine > 0"
                       : "SELECT sum(abs(amount)) FROM line WHERE linkedLine = ?1 AND linkedLine > 0");
    const BalType& amount = foreign ? line->GetForeignAmount() : line->GetAmount();
    const BalType taken = linked.With(line->GetRecNum()).Next() ? linked.Balance(0) : BalType();
    const BalType applied = foreign ? AppliedTotal(line->GetRecNum()) : AppliedTotalInHomeCurrency(*line);
    const BalType open = BalAbs(amount) - taken - applied;
    return amount.IsNegative() ? -open : open;
}

void TellRelinked(const std::set<uint32_t>& lines) {
    std::set<uint32_t> masters;
    for (uint32_t line : lines) {
        if (uint32_t master = line ? TargNumToMasterNum(line, TVIEW_ANY) : 0) masters.insert(master);
    }
    for (uint32_t master : masters) {
        TransTag other;
        TransTag* read = &other;
        if (!TransTag::ReadTrans(master, &read)) continue;
        for (TransChangeKind kind : {kTransChanged, kTransChangedToo}) {
            CNotifyDataTransChanged data;
            data.kind = kind;
            data.trans = &other;
            data.recNum = master;
            data.view = other.GetMaster()->GetView();
            CNotify<CNotifyDataTransChanged>::NotifyAll(&data);
        }
    }
}

bool ReadLinksTrans2Trans(uint32_t recNum, LTransListTag** list, int32_t, uint32_t linkTypes, int32_t) {
    for (const char* side : kLinks) {
        Sql row(side);
        for (row.With(recNum); row.Next();) {
            LTransEntry link{};
            link.transRecNum = uint32_t(row.Int(0));
            link.firstLine = uint32_t(row.Int(1));
            link.secondLine = uint32_t(row.Int(2));
            link.amount = -BalAbs(row.Balance(3));
            link.date.Set(uint32_t(row.Int(4)));
            link.linkType = LinkTypeType(row.Int(5));
            link.firstView = TViewType(row.Int(6));
            link.secondView = TViewType(row.Int(7));
            link.qtyLine = uint32_t(row.Int(8));
            if ((linkTypes >> link.linkType & 1) && !Append(list, link)) return false;
        }
    }
    return true;
}

LTransListTag* GetLinksForTHist(const TransTag* trans, int32_t* count) {
    LTransListTag* list = nullptr;
    ReadLinksTrans2Trans(trans->GetMaster()->GetRecNum(), &list, 0, kAllLinkTypes, 0);
    *count = list ? list->count : 0;
    return list;
}
