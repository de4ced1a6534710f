#include "host/books/postingkernel/links.h"

#include <cstdarg>

#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/memory.h"

namespace {

// The line that was saved later names the other one; seen from either side. The amount is in the
// transaction's currency, like its open balance.
constexpr const char* kLinks[] = {
    "SELECT other.master, own.id, other.id, own.foreignAmount, other.date, own.linkType, own.view, "
    "other.view, own.id, own.master, 0 "
    "FROM line own JOIN line other ON other.id = own.linkedLine "
    "WHERE own.master = ? AND own.linkedLine > 0 ORDER BY own.place",
    "SELECT other.master, own.id, other.id, other.foreignAmount, other.date, other.linkType, own.view, "
    "other.view, other.id, other.master, 0 "
    "FROM line own JOIN line other ON other.linkedLine = own.id AND other.linkedLine > 0 "
    "WHERE own.master = ? ORDER BY own.place, other.id",
    "SELECT other.master, own.id, other.id, applied.amount, other.date, applied.type, own.view, other.view, "
    "own.id, own.master, applied.owner "
    "FROM line own JOIN applied ON applied.credit = own.id JOIN line other ON other.id = applied.charge "
    "WHERE own.master = ? ORDER BY own.place, other.id",
    "SELECT other.master, own.id, other.id, applied.amount, other.date, applied.type, own.view, other.view, "
    "other.id, other.master, applied.owner "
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

void TellChangedFromOutside(uint32_t master) {
    TransTag other;
    TransTag* read = &other;
    if (!TransTag::ReadTrans(master, &read)) return;
    for (TransChangeKind kind : {kTransChanged, kTransChangedToo}) {
        CNotifyDataTransChanged data;
        data.kind = kind;
        data.trans = &other;
        data.recNum = master;
        data.view = other.GetMaster()->GetView();
        CNotify<CNotifyDataTransChanged>::NotifyAll(&data);
    }
}

uint32_t SetLinkTypeCritBits(int32_t only, ...) {
    uint32_t bits = 0;
    va_list types;
    va_start(types, only);
    while (const int type = va_arg(types, int)) bits |= 1u << type;
    va_end(types);
    return only ? bits : ~bits;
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
            link.pairing = int32_t(row.Int(9));
            link.owner = uint32_t(row.Int(10));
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
