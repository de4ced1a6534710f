/*
 * Answers from the company file how a stored transaction is tied to others: through a line that
 * names another, through amounts spread in the applied table, through billed costs, credited
 * invoices and landed cost. ReadLinksTrans2Trans puts one record number to a row of queries that
 * select the same eleven columns, and one loop turns each row into an LTransEntry in a block that
 * grows entry by entry. Kinds of links travel as bit masks, bit n for type n, which filter that
 * list and also steer the questions of who uses a line or transaction. Saving links is not done
 * here; TellChangedFromOutside only announces a change.
 */
#include "host/books/postingkernel/links.h"

#include <cstdarg>

#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/memory.h"

namespace {

// The line that was saved later names the other one; seen from either side. The amount is in the
// transaction's currency, like its open balance.
constexpr const char* kLinks[] = {
    "SELECT other.master, own.id, other.id, iif(own.linkType = 31, own.landedCost, own.foreignAmount), "
    "other.date, own.linkType, own.view, "
    "other.view, own.id, own.master, 0 "
    "FROM line own JOIN line other ON other.id = own.linkedLine "
    "WHERE own.master = ? AND own.linkedLine > 0 ORDER BY own.place",
    "SELECT other.master, own.id, other.id, iif(other.linkType = 31, other.landedCost, other.foreignAmount), "
    "other.date, other.linkType, own.view, "
    "other.view, other.id, other.master, 0 "
    "FROM line own JOIN line other ON other.linkedLine = own.id AND other.linkedLine > 0 "
    "WHERE own.master = ? AND other.linkType NOT IN (18, 20) ORDER BY own.place, other.id",
    // The invoices of an order or estimate. Its history leaves out 18 and 20, and shows these as 19 and 21.
    // One that came from it alone counts with its tax.
    "SELECT other.master, min(own.id), min(other.id), iif(EXISTS(SELECT 1 FROM line more "
    "WHERE more.master = other.master AND more.place > 0 AND NOT more.isTransTax AND more.lineKind = 0 AND "
    "more.foreignAmount <> 0 AND more.linkedLine NOT IN (SELECT id FROM line WHERE master = ?1)), "
    "sum(other.foreignAmount), (SELECT foreignAmount FROM line WHERE master = other.master AND place = 0)), "
    "other.date, other.linkType + 1, own.view, other.view, min(other.id), other.master, 0 "
    "FROM line own JOIN line other ON other.linkedLine = own.id AND other.linkedLine > 0 "
    "WHERE own.master = ?1 AND other.linkType IN (18, 20) GROUP BY other.master ORDER BY other.master",
    "SELECT other.master, own.id, other.id, applied.amount, other.date, applied.type, own.view, other.view, "
    "own.id, own.master, applied.owner "
    "FROM line own JOIN applied ON applied.credit = own.id JOIN line other ON other.id = applied.charge "
    "WHERE own.master = ? ORDER BY own.place, other.id",
    "SELECT other.master, own.id, other.id, applied.amount, other.date, applied.type, own.view, other.view, "
    "other.id, other.master, applied.owner "
    "FROM line own JOIN applied ON applied.charge = own.id JOIN line other ON other.id = applied.credit "
    "WHERE own.master = ? ORDER BY own.place, other.id",
};

// The memo is the customer's, and not void. When it pays that invoice too, they have a link that tells more.
#define IS_GIVEN_BACK                                                                                        \
    "memo.creditedInvoice > 0 AND credit.foreignAmount <> 0 AND credit.name IS invoice.name AND NOT EXISTS(" \
    "SELECT 1 FROM applied WHERE credit = credit.id AND charge = invoice.id)"
// From the memo on: the other way round, all that the customer ever had would be read.
#define MEMOS_OF_INVOICES                                                                      \
    "FROM master memo CROSS JOIN line credit ON credit.master = memo.id AND credit.place = 0 " \
    "CROSS JOIN line invoice ON invoice.master = memo.creditedInvoice AND invoice.place = 0 "  \
    "WHERE " IS_GIVEN_BACK

// Links that have a place of their own: a sale names the cost that it bills on, a credit memo its invoice,
// and landed cost has a table.
constexpr const char* kUses[] = {
    "SELECT invoice.master, credit.id, invoice.id, credit.foreignAmount, invoice.date, 3, credit.view, "
    "invoice.view, credit.id, credit.master, 0 " MEMOS_OF_INVOICES " AND memo.id = ?",
    "SELECT credit.master, invoice.id, credit.id, credit.foreignAmount, credit.date, 3, invoice.view, "
    "credit.view, credit.id, invoice.master, 0 " MEMOS_OF_INVOICES
    " AND memo.creditedInvoice = ? "
    "ORDER BY credit.id",
    "SELECT cost.master, min(own.id), min(cost.id), sum(own.foreignAmount), cost.date, 22, own.view, "
    "cost.view, "
    "min(own.id), own.master, 0 "
    "FROM line own JOIN line cost ON cost.id = own.billedCost WHERE own.master = ? AND own.billedCost > 0 "
    "GROUP BY cost.master ORDER BY cost.master",
    "SELECT sale.master, min(own.id), min(sale.id), sum(sale.foreignAmount), sale.date, 22, own.view, "
    "sale.view, "
    "min(sale.id), own.master, 0 "
    "FROM line own JOIN line sale ON sale.billedCost = own.id AND sale.billedCost > 0 WHERE own.master = ? "
    "GROUP BY sale.master ORDER BY sale.master",
    "SELECT other.master, own.id, other.id, landed_cost.amount, other.date, 31, own.view, other.view, "
    "other.id, "
    "own.master, 0 "
    "FROM landed_cost JOIN line own ON own.master = source AND own.place = 0 "
    "JOIN line other ON other.master = shipping AND other.place = 0 WHERE source = ? ORDER BY other.id",
    "SELECT other.master, own.id, other.id, landed_cost.amount, other.date, 31, own.view, other.view, "
    "other.id, "
    "own.master, 0 "
    "FROM landed_cost JOIN line own ON own.master = shipping AND own.place = 0 "
    "JOIN line other ON other.master = source AND other.place = 0 WHERE shipping = ? ORDER BY other.id",
};
// The queries above spell these types out as bare numbers. Whoever renumbers the enum is stopped
// here and has to change the SQL with it, along with the 19 and 21 that come from adding 1.
static_assert(kLinkEstimateInvoice == 18 && kLinkOrderInvoice == 20 && kLinkBilledCost == 22 &&
              kLinkLandedCost == 31 && kLinkCreditedInvoice == 3);

// Makes room for one more entry and copies it to the end. The caller's pointer and count are
// written only after the memory is there, so when that fails *list still has its former value.
// Pointers into the block do not outlive a call, since growing may move it.
bool Append(LTransListTag** list, const LTransEntry& entry) {
    const int32_t count = *list ? (*list)->count : 0;
    void* block = *list;
    // The struct already holds one entry, so the old count is enough for the new size: with 2
    // entries stored, the one inside plus 2 behind it make room for 3.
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

// Reads the transaction anew, so listeners get its stored state; when it cannot be read, nobody is
// told. The data points to a local object, which a listener must not keep after its call returns.
void TellChangedFromOutside(uint32_t master) {
    TransTag other;
    TransTag* read = &other;
    if (!TransTag::ReadTrans(master, &read)) return;
    // Each kind goes to all listeners before the next one starts, with the same transaction in
    // both rounds.
    for (TransChangeKind kind : {kTransChanged, kTransChangedToo}) {
        CNotifyDataTransChanged data;
        data.kind = kind;
        data.trans = &other;
        data.recNum = master;
        data.view = other.GetMaster()->GetView();
        CNotify<CNotifyDataTransChanged>::NotifyAll(&data);
    }
}

// Collects the transactions that use this line: sales that bill it on, lines linked to it by a
// type in kAreNamed, and credit memos made from its transaction. The memos hang on the whole
// invoice, so each line of it finds the same ones. A transaction that uses the line in several
// ways is there once.
std::set<uint32_t> UsersToName(const TargType& line) {
    std::set<uint32_t> users;
    // The tests for more than 0 matter when the line has no record number yet: without them, 0
    // would match lines that are linked to nothing.
    Sql user(
        "SELECT master FROM line WHERE billedCost = ?1 AND billedCost > 0 UNION "
        "SELECT master FROM line WHERE linkedLine = ?1 AND linkedLine > 0 AND ?2 >> linkType & 1 UNION "
        "SELECT credit.master " MEMOS_OF_INVOICES " AND memo.creditedInvoice = ?3");
    user.With(line.GetRecNum(), LinksThat(kAreNamed), line.GetMasterRecNum());
    while (user.Next()) users.insert(uint32_t(user.Int(0)));
    return users;
}

// What one line of it has used of another goes with both.
uint32_t UsersThatHoldBack(uint32_t master) {
    // Looks for takers in both places that a link can stand, linkedLine and the applied table,
    // there with this transaction as the charge. Links between its own lines do not count. The
    // result has a bit for each type found, so a taker of type 4 adds 16, and 0 means that nothing
    // holds it back.
    uint32_t kinds = 0;
    Sql user(
        "SELECT taker.linkType FROM line own JOIN line taker ON taker.linkedLine = own.id AND "
        "taker.linkedLine > 0 WHERE own.master = ?1 AND taker.master <> ?1 AND ?2 >> taker.linkType & 1 "
        "UNION "
        "SELECT type FROM line own JOIN applied ON charge = own.id JOIN line taker ON taker.id = credit "
        "WHERE own.master = ?1 AND taker.master <> ?1 AND ?2 >> type & 1");
    for (user.With(master, LinksThat(kHoldBack)); user.Next();) kinds |= 1u << user.Int(0);
    return kinds;
}

uint32_t LinksListedOn(TViewType view) {
    // Invoices and statement charges leave out the kComeFirst types besides the hidden ones, which
    // no view lists.
    const bool isInvoice = view == TVIEW_INVOICE || view == TVIEW_STMTCHG;
    return ~(LinksThat(kAreHidden) | (isInvoice ? LinksThat(kComeFirst) : 0));
}

// SetLinkTypeCritBits(1, 4, 5, 0) gives 16 + 32 = 48; with 0 in front it gives every bit but those
// two. The closing 0 is a must, as the loop has no other way to know where the arguments end.
// Types have to stay below 32 to fit the mask.
uint32_t SetLinkTypeCritBits(int32_t only, ...) {
    uint32_t bits = 0;
    va_list types;
    va_start(types, only);
    while (const int type = va_arg(types, int)) bits |= 1u << type;
    va_end(types);
    return only ? bits : ~bits;
}

bool ReadLinksTrans2Trans(uint32_t recNum, LTransListTag** list, int32_t, uint32_t linkTypes, int32_t) {
    std::vector<const char*> sides(std::begin(kLinks), std::end(kLinks));
    // These six queries yield types 3, 22 and 31 and run only when the mask shares a bit with
    // kTakeOver. A new query in kUses is therefore reached only through a type of that group.
    if (linkTypes & LinksThat(kTakeOver)) sides.insert(sides.end(), std::begin(kUses), std::end(kUses));
    for (const char* side : sides) {
        Sql row(side);
        // One value is enough for each query, because those that need the number twice write ?1.
        // Columns are read by position, so a change to one select list must be made in all of them
        // and here.
        for (row.With(recNum); row.Next();) {
            LTransEntry link{};
            link.transRecNum = uint32_t(row.Int(0));
            link.firstLine = uint32_t(row.Int(1));
            link.secondLine = uint32_t(row.Int(2));
            // Stored amounts may have either sign, depending on the side and kind of transaction;
            // 250 and -250 both become -250.
            link.amount = -BalAbs(row.Balance(3));
            link.date.Set(uint32_t(row.Int(4)));
            link.linkType = LinkTypeType(row.Int(5));
            link.firstView = TViewType(row.Int(6));
            link.secondView = TViewType(row.Int(7));
            // In the queries of kLinks this is the line that names the other one, or the credit in
            // applied, whichever of the two transactions asks.
            link.qtyLine = uint32_t(row.Int(8));
            // For applied amounts it is the credit's transaction from both sides.
            link.pairing = int32_t(row.Int(9));
            link.owner = uint32_t(row.Int(10));
            link.noBalance = DoesLink(link.linkType, kStandAside);
            // The type is tested as the row gives it, after any change made in the SQL: to get the
            // invoices of a sales order the mask needs bit 21, while the invoice sees the same
            // link as 20. When memory runs out, the entries appended so far stay in *list for the
            // caller to give back.
            if ((linkTypes >> link.linkType & 1) && !Append(list, link)) return false;
        }
    }
    return true;
}

// Goes by the record number alone, so the list shows links as they are stored, not changes that
// `trans` holds unsaved. Without links no block is made and the count is 0.
LTransListTag* GetLinksForTHist(const TransTag* trans, int32_t* count) {
    LTransListTag* list = nullptr;
    ReadLinksTrans2Trans(trans->GetMaster()->GetRecNum(), &list, 0, kAllLinkTypes, 0);
    *count = list ? list->count : 0;
    return list;
}
