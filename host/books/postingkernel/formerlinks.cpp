#include "host/books/postingkernel/formerlinks.h"

#include <algorithm>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/storekernel/companyfile.h"

namespace {

const CompanySchema kFormerLinks(
    "CREATE TABLE IF NOT EXISTS former_link(line INTEGER PRIMARY KEY, "
    "master INTEGER NOT NULL REFERENCES master(id) ON DELETE CASCADE, item INTEGER NOT NULL, "
    "linkedLine INTEGER NOT NULL, linkedView INTEGER NOT NULL, linkType INTEGER NOT NULL, "
    "isReceipt INTEGER NOT NULL, billedCost INTEGER NOT NULL, lastNumber INTEGER NOT NULL);"
    "CREATE INDEX IF NOT EXISTS former_link_master ON former_link(master);"
    "CREATE INDEX IF NOT EXISTS former_link_to ON former_link(linkedLine) WHERE linkedLine > 0");

// Lines have the number of the moment when they were new.
const CompanySchema kLaterClaims(
    "CREATE TABLE IF NOT EXISTS later_claim(line INTEGER PRIMARY KEY, "
    "master INTEGER NOT NULL REFERENCES master(id) ON DELETE CASCADE, number INTEGER NOT NULL);"
    "CREATE INDEX IF NOT EXISTS later_claim_master ON later_claim(master)");

// An order that was changed to another item or customer isn't the one that was taken.
bool IsStillOf(const TargType& order, const TargType& taker) {
    const CName ordered = order.GetSiblingName(), took = taker.GetSiblingName();
    const bool isForAnother = ordered.IsValid() && took.IsValid() && ordered.GetType() == took.GetType() &&
                              !(ordered.GetParentRoot() == took.GetParentRoot());
    return order.GetItem() == taker.GetItem() && !isForAnother;
}

// The receipt that a bill stood on is void, or the bill of a receipt. Both were of this order.
TargType OrderBehind(const TargType& voidHalf, const TargType& taker) {
    TargType taken;
    Sql row("SELECT linkedLine, linkedView FROM former_link WHERE line = ? AND linkType IN (?, ?)");
    if (!row.With(voidHalf.GetRecNum(), kLinkOrderReceipt, kLinkOrderBill).Next()) return taken;
    const TargType order(uint32_t(row.Int(0)), kFeatureLookOnly);
    if (!order.GetRecNum() || !HasFigures(order) || !IsStillOf(order, taker)) return taken;
    taken.SetTargToLink(order.GetRecNum(), nullptr, TViewType(row.Int(1)));
    taken.SetLinkType(taker.GetView() == TVIEW_BILL ? kLinkOrderBill : kLinkOrderReceipt);
    taken.SetIsReceipt(true);
    return taken;
}

// It was no void, nor is it for something or somebody else: the user took the line off its order by hand.
bool IsTakenOff(const TargType& before, const TargType& now) {
    return HasFigures(now) && before.GetItem() == now.GetItem() && before.GetName() == now.GetName() &&
           before.GetSiblingName() == now.GetSiblingName();
}

void Forget(uint32_t line) {
    Sql("DELETE FROM former_link WHERE line = ?").With(line).Run();
}

}  // namespace

bool HasFigures(const TargType& line) {
    return IsNonZero(line.GetForeignAmount()) || IsNonZero(line.GetAmount()) || IsNonZero(line.GetQuantity());
}

bool HasFormerLinks(uint32_t master) {
    return Sql("SELECT 1 FROM former_link WHERE master = ?").With(master).Next();
}

TargType FormerLinkOf(const TargType& line) {
    TargType taken;
    Sql row(
        "SELECT item, linkedLine, linkedView, linkType, isReceipt, billedCost FROM former_link WHERE line = "
        "?");
    if (!row.With(line.GetRecNum()).Next() || row.Int(0) != line.GetItem().GetRecNum()) return taken;
    const auto cost = uint32_t(row.Int(5));
    const uint32_t source = cost ? cost : uint32_t(row.Int(1));
    const TargType stored(source, kFeatureLookOnly);
    if (!stored.GetRecNum() || !IsStillOf(stored, line)) return taken;
    if (!HasFigures(stored))
        return LinkTypeType(row.Int(3)) == kLinkReceiptBill ? OrderBehind(stored, line) : taken;
    taken.SetTargToLink(source, nullptr, TViewType(row.Int(2)));
    taken.SetLinkType(LinkTypeType(row.Int(3)));
    taken.SetIsReceipt(row.Int(4) != 0);
    taken.SetBilledCost(cost);
    return taken;
}

bool IsOtherItemOfOrder(const TargType& before, const TargType& now) {
    return now.GetView() == TVIEW_SALESORDER && before.GetItem() != now.GetItem();
}

void KeepFormerLinks(const TargType& before, const TargType& now) {
    const auto isLinked = [](const TargType& line) { return line.GetLinkedLine() || line.GetBilledCost(); };
    const bool isVoided = HasFigures(before) && !HasFigures(now) && now.GetCleared() == kCleared,
               letsOthersGo = isVoided || IsOtherItemOfOrder(before, now),
               letsGo = isLinked(before) && !isLinked(now) && IsTakeover(before.GetLinkType());
    if (!letsOthersGo && !letsGo) return;
    if (letsGo && IsTakenOff(before, now)) return Forget(now.GetRecNum());
    Sql keep(
        "INSERT OR REPLACE INTO former_link SELECT id, master, coalesce(item, 0), coalesce(linkedLine, 0), "
        "coalesce(linkedView, 0), coalesce(linkType, 0), coalesce(isReceipt, 0), coalesce(billedCost, 0), "
        "(SELECT last FROM counter WHERE name = 'transaction') FROM line "
        "WHERE id = ?1 AND ?2 OR linkedLine = ?1 AND linkedLine > 0 AND ?3");
    keep.With(now.GetRecNum(), letsGo, letsOthersGo).Run();
}

std::set<uint32_t> LinkAgainTo(const TargType& line) {
    std::set<uint32_t> takers;
    Sql former(
        "SELECT former.line, former.linkType FROM former_link former JOIN line taker ON taker.id = "
        "former.line "
        "WHERE former.linkedLine = ? AND former.linkedLine > 0 AND coalesce(taker.linkedLine, 0) = 0 "
        "AND coalesce(taker.item, 0) = former.item AND (taker.quantity <> 0 OR taker.foreignAmount <> 0)");
    for (former.With(line.GetRecNum()); former.Next();) {
        const TargType taker(uint32_t(former.Int(0)), kFeatureLookOnly);
        const auto type = LinkTypeType(former.Int(1));
        const bool isPaidInAdvance = type == kLinkPayment && line.GetView() == TVIEW_SALESORDER &&
                                     line.GetName() == taker.GetName();
        if (isPaidInAdvance || (IsTakeover(type) && IsStillOf(line, taker))) takers.insert(taker.GetRecNum());
    }
    Sql link(
        "UPDATE line SET (linkedLine, linkedView, linkType, isReceipt) = "
        "(SELECT linkedLine, linkedView, linkType, isReceipt FROM former_link WHERE line = id) WHERE id = ?");
    for (const uint32_t taker : takers) {
        link.With(taker).Run();
        NoteLaterClaim(taker);
    }
    return takers;
}

uint32_t LastNumberWithLink(uint32_t line) {
    Sql row("SELECT lastNumber FROM former_link WHERE line = ?");
    return row.With(line).Next() ? uint32_t(row.Int(0)) : UINT32_MAX;
}

uint32_t NumberOfClaim(uint32_t line) {
    Sql row("SELECT number FROM later_claim WHERE line = ?");
    return row.With(line).Next() ? std::max(line, uint32_t(row.Int(0))) : line;
}

void PassOnOrder(const TargType& dropped) {
    const LinkTypeType type = dropped.GetLinkType();
    uint32_t order = type == kLinkOrderReceipt || type == kLinkOrderBill ? dropped.GetLinkedLine() : 0;
    Sql former("SELECT linkedLine FROM former_link WHERE line = ? AND linkType IN (?, ?)");
    former.With(dropped.GetRecNum(), kLinkOrderReceipt, kLinkOrderBill);
    if (!order && former.Next()) order = uint32_t(former.Int(0));
    if (!order) return;
    Sql("UPDATE former_link SET linkedLine = ?, linkedView = ?, linkType = "
        "iif((SELECT view FROM line WHERE id = former_link.line) = ?, ?, ?) "
        "WHERE linkedLine = ? AND linkedLine > 0 AND linkType = ?")
        .With(order, TVIEW_PURCHORD, TVIEW_BILL, kLinkOrderBill, kLinkOrderReceipt, dropped.GetRecNum(),
              kLinkReceiptBill)
        .Run();
}

void NoteLaterClaim(uint32_t line) {
    Forget(line);
    Sql("INSERT OR REPLACE INTO later_claim SELECT id, master, ? FROM line WHERE id = ?")
        .With(NextCompanyNumber("transaction"), line)
        .Run();
}

uint32_t FindClaimSince(const TargType& line, LinkTypeType other, uint32_t number) {
    Sql taker(
        "SELECT master, max(id, coalesce((SELECT number FROM later_claim WHERE line = id), 0)) AS latest "
        "FROM line WHERE linkedLine = ? AND linkedLine > 0 AND linkType IN (?, ?) AND master <> ? "
        "AND latest > ? ORDER BY latest DESC");
    taker.With(line.GetLinkedLine(), line.GetLinkType(), other, line.GetMasterRecNum(), number);
    return taker.Next() ? uint32_t(taker.Int(0)) : 0;
}
