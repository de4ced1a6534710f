/*
 * Gathers what one write does to lines and their links, and in the end stores all that follows.
 * Put, LineIsSaved and LineIsDropped change links at once, but otherwise only note the lines
 * concerned. Store then lets links grow back, posts exchange differences and discounted taxes, and
 * brings balances, open amounts and order progress up to date. It must therefore come after the
 * last line is written, and the Tell methods after it, for they pass on what it found. A
 * settlement that runs within another one's work leaves its news to that one.
 */
#include "host/books/postingkernel/settlement.h"

#include <algorithm>
#include <map>
#include <utility>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/discountedtaxes.h"
#include "host/books/postingkernel/discounts.h"
#include "host/books/postingkernel/exchangedifferences.h"
#include "host/books/postingkernel/formerlinks.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/storekernel/changelog.h"
#include "host/books/storekernel/companyfile.h"

namespace {

Settlement* g_ofRunningSave = nullptr;

std::set<uint32_t> Together(std::set<uint32_t> lines, const std::set<uint32_t>& others) {
    lines.insert(others.begin(), others.end());
    return lines;
}

std::map<uint32_t, TViewType> TransactionsOf(const std::set<uint32_t>& lines, uint32_t except) {
    std::map<uint32_t, TViewType> masters;
    Sql row("SELECT master, view FROM line WHERE id = ?");
    // A line that is no longer stored finds no row and is passed over. The map names each
    // transaction once, however many of its lines are concerned.
    for (uint32_t line : lines) {
        if (row.With(line).Next()) masters[uint32_t(row.Int(0))] = TViewType(row.Int(1));
    }
    masters.erase(except);
    return masters;
}

bool TakesTheSame(const TargType& before, const TargType& now) {
    return before.GetLinkedLine() == now.GetLinkedLine() && before.GetLinkType() == now.GetLinkType() &&
           before.GetView() == now.GetView() && before.GetAccnt() == now.GetAccnt() &&
           before.GetForeignAmount() == now.GetForeignAmount() && before.GetAmount() == now.GetAmount() &&
           before.GetQuantity() == now.GetQuantity();
}

// Nobody pays what another one owes, what nobody owes yet, or what is now owed the other way round.
bool IsSameDebt(const TargType& before, const TargType& now) {
    return before.GetName() == now.GetName() && before.GetAccnt() == now.GetAccnt() &&
           before.GetIsPosted() == now.GetIsPosted() &&
           before.GetForeignAmount().IsNegative() == now.GetForeignAmount().IsNegative();
}

// Only the save that takes the amount to zero counts. A voided line that is saved again had no
// amount before.
bool IsVoided(const TargType& before, const TargType& now) {
    return now.GetCleared() == kCleared && IsZero(now.GetAmount()) && IsNonZero(before.GetAmount());
}

// What was invoiced of a discount that follows other lines, or ordered from a vendor, is no part of what the
// line is now.
bool OrdersAnotherItem(const TargType& before, const TargType& now) {
    return now.GetView() == TVIEW_SALESORDER && before.GetItem() != now.GetItem();
}

}  // namespace

void Settlement::Relink(std::initializer_list<uint32_t> lines) {
    for (uint32_t line : lines) {
        if (line) m_relinked.insert(line);
    }
}

void Settlement::Put(const AppliedAmount& link, uint32_t made) {
    Relink({link.credit, link.charge});
    const bool mayBeOfOrder = DoesLink(link.type, kSpend);  // paid in advance
    // The order line that the credit itself is linked to is no end of this link. It is noted here
    // so that Store works out its progress too.
    if (mayBeOfOrder) Relink({TargType(link.credit, kFeatureLookOnly).GetLinkedLine()});
    // A link with nothing applied has no row. What was posted because of it is taken back before
    // the row goes.
    if (IsZero(link.amount)) {
        RemoveExchangeDifference(link, m_balances);
        RemoveDiscountedTaxes(link, m_balances);
        Sql("DELETE FROM applied WHERE credit = ? AND charge = ?").With(link.credit, link.charge).Run();
        return;
    }
    // The number in made changes only when the amount grows: from 100 to 60 the old one stays,
    // from 60 to 80 the new one is taken. A settledOn of 0, when there is no owner to take the day
    // from, doesn't overwrite a day that is known.
    Sql("INSERT INTO applied(credit, charge, type, amount, owner, made, settledOn) "
        "VALUES(?1, ?2, ?3, ?4, ?5, ?6, coalesce((SELECT date FROM master WHERE id = ?5), 0)) "
        "ON CONFLICT(credit, charge) DO UPDATE SET type = excluded.type, amount = excluded.amount, "
        "owner = excluded.owner, made = iif(excluded.amount > amount, excluded.made, made), "
        "settledOn = iif(excluded.settledOn > 0, excluded.settledOn, settledOn)")
        .With(link.credit, link.charge, link.type, link.amount, link.owner, made)
        .Run();
}

void Settlement::Touch(const TargType& line) {
    // The empty `before` of a new line ends here.
    if (!line.GetRecNum()) return;
    if (KeepsOpenLines(line.GetAccnt())) m_openLines.insert(line.GetRecNum());
    if (IsTakenOverLater(line)) m_orderLines.insert(line.GetRecNum());
}

void Settlement::LineIsSaved(const TargType& before, const TargType& now) {
    // Both versions count, for a line may have left an account or a kind of transaction whose
    // lists must now let go of it.
    Touch(before);
    Touch(now);
    if (!TakesTheSame(before, now)) Relink({before.GetLinkedLine(), now.GetLinkedLine()});
    if (!before.GetRecNum()) return;  // nothing names a new line yet
    if (now.GetIsSource() && now.GetDate() != before.GetDate()) MoveOwnedLinks(now);
    // Discounts follow their charge, so they are collected here and fitted later by FitDiscounts.
    if (!IsSameCharge(before, now)) {
        m_discounts.merge(DiscountsOn(now.GetRecNum()));
        if (KeepsOpenLines(now.GetAccnt())) m_discounts.insert(now.GetRecNum());  // it may be one itself
    }
    if (OrdersAnotherItem(before, now)) DropLinksTo(now.GetRecNum());
    const bool isOwed =
        DoAccntTypesMatch(before.GetAccnt().GetType(), KxEnumerations::kAccntsReceivableAndPayable);
    // From the strongest case to the weakest. A void, or a debt that has become another one, loses
    // both the lines linked to it and the amounts applied. Any other line that changed in this way
    // loses only the amounts. If just the amount differs, links give way as far as they must: an
    // invoice of 100, fully paid and lowered to 70, keeps 70 of its payment.
    if (IsVoided(before, now) || (isOwed && !IsSameDebt(before, now))) {
        DropLinksTo(now.GetRecNum());
    } else if (!IsSameDebt(before, now)) {
        DropAppliedAmounts(now.GetRecNum());
    } else if (now.GetForeignAmount() != before.GetForeignAmount()) {
        for (const AppliedAmount& fitted : LinksThatFit(now)) GiveWay(fitted);
    }
}

// With the day of the payment that has applied the credits, what they gained or lost moves too.
void Settlement::MoveOwnedLinks(const TargType& source) {
    // Owner 0 means nobody's, as LineIsDropped leaves it, so such links must never match.
    Sql moved("UPDATE applied SET settledOn = ? WHERE owner = ? AND owner > 0 RETURNING credit");
    for (moved.With(source.GetDate().AsULong(), source.GetMasterRecNum()); moved.Next();)
        m_openLines.insert(uint32_t(moved.Int(0)));
}

void Settlement::LineIsDropped(const TargType& line) {
    Touch(line);
    Relink({line.GetLinkedLine()});
    m_discounts.merge(DiscountsOn(line.GetRecNum()));
    DropLinksTo(line.GetRecNum());
    KeepPayerOf(line);
    if (!line.GetIsSource()) return;
    // The payment may have applied credits of other transactions. Those links outlive it without
    // an owner; the ones that touch the dropped line itself have already ended above.
    Sql("UPDATE applied SET owner = 0 WHERE owner = ? AND owner > 0").With(line.GetMasterRecNum()).Run();
}

void Settlement::DropAppliedAmounts(uint32_t line) {
    // The list is read in full before the first row is deleted.
    for (AppliedAmount& link : ReadAppliedAmounts(line)) {
        link.amount = BalType_ZERO_DOLLAR;
        GiveWay(link);
    }
}

void Settlement::GiveWay(const AppliedAmount& less) {
    AppliedAmount former = less;
    // The amount must be read and kept before Put overwrites it, or nothing could grow back later.
    // Put gets 0 for made because a smaller link keeps its old number.
    former.amount = AppliedBetween(less.credit, less.charge);
    KeepFormerLink(former);
    Put(less, 0);
}

// Whatever was linked to the line is open again.
void Settlement::DropLinksTo(uint32_t line) {
    // The test for more than 0 matters when the line is 0: without it all lines that have no link
    // would match.
    Sql linked(
        "UPDATE line SET linkedLine = 0, linkType = 0 WHERE linkedLine = ? AND linkedLine > 0 RETURNING id");
    for (linked.With(line); linked.Next();) m_relinked.insert(uint32_t(linked.Int(0)));
    DropAppliedAmounts(line);
}

// What was given up comes back only with its charge: what another payment leaves open, nobody has given up.
void Settlement::GrowAgain(const std::vector<AppliedAmount>& former) {
    for (AppliedAmount link : former) {
        if (DoesLink(link.type, kDiscount) && !m_discounts.contains(link.credit)) continue;
        const BalType more = RoomFor(link);
        if (!IsGTZero(more)) continue;
        // A link cut from 100 to 70 whose invoice is put right finds room for 30 and stands at 100
        // again. As it grows, it gets a new number.
        link.amount = AppliedBetween(link.credit, link.charge) + more;
        Put(link, NextCompanyNumber("link"));
    }
}

// First the links get their final amounts, then all that follows from them is stored. What has a new link is
// looked at like what was saved.
void Settlement::Store(uint32_t savedMaster) {
    GrowAgain(FormerLinksOf(m_openLines));
    GrowAgain(FormerLinksOf(m_relinked));  // also of what has just grown

    // Joined only now, because the links that grew back have added to m_relinked.
    const Lines open = Together(m_openLines, m_relinked), ordered = Together(m_orderLines, m_relinked),
                discounts = Together(m_discounts, m_relinked);
    m_changed = m_relinked;
    m_changed.merge(PostExchangeDifferences(open, m_balances));
    m_changed.merge(PostDiscountedTaxes(open, discounts, m_balances));
    // Both postings above write into these balances, so they are stored after them, and open
    // amounts are worked out last.
    m_balances.Store();
    for (uint32_t line : open) StoreOpenAmount(line);
    for (uint32_t line : ordered) m_changed.merge(StoreOrderProgress(line));
    for (const auto& [master, view] : TransactionsOf(m_changed, savedMaster)) {
        NoteChange({ChangeOf::kTransaction, kTransChanged, view, master});
    }
}

bool Settlement::FitDiscounts(uint32_t savedMaster) const {
    return ::FitDiscounts(m_discounts, savedMaster);
}

void Settlement::RunAlongside(const std::function<void()>& work) {
    // The former pointer is put back afterwards, so that such work can be nested.
    Settlement* outer = std::exchange(g_ofRunningSave, this);
    work();
    g_ofRunningSave = outer;
}

void Settlement::TellOrLeaveToSave() const {
    // The outer save isn't finished yet. It gets the changed lines and a copy of the balances, and
    // tells them with its own.
    if (g_ofRunningSave) {
        g_ofRunningSave->m_changed.insert(m_changed.begin(), m_changed.end());
        g_ofRunningSave->m_balancesAlongside.push_back(m_balances);
        return;
    }
    TellLines();
    TellBalances();
}

void Settlement::TellLines(uint32_t savedMaster) const {
    for (const auto& [master, view] : TransactionsOf(m_changed, savedMaster)) TellChangedFromOutside(master);
}

void Settlement::TellBalances() const {
    m_balances.Tell();
    for (const BalanceChanges& balances : m_balancesAlongside) balances.Tell();
}
