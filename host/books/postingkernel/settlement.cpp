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

std::map<uint32_t, TViewType> TransactionsOf(const std::set<uint32_t>& lines, uint32_t except) {
    std::map<uint32_t, TViewType> masters;
    Sql row("SELECT master, view FROM line WHERE id = ?");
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

bool IsVoided(const TargType& before, const TargType& now) {
    return now.GetCleared() == kCleared && IsZero(now.GetAmount()) && IsNonZero(before.GetAmount());
}

}  // namespace

void Settlement::Put(const AppliedAmount& link, uint32_t made) {
    m_relinked.insert({link.credit, link.charge});
    const bool mayBeOfOrder = DoesLink(link.type, kSpend);  // paid in advance
    if (mayBeOfOrder) m_relinked.insert(TargType(link.credit, kFeatureLookOnly).GetLinkedLine());
    if (IsZero(link.amount)) {
        RemoveExchangeDifference(link, m_balances);
        RemoveDiscountedTaxes(link, m_balances);
        Sql("DELETE FROM applied WHERE credit = ? AND charge = ?").With(link.credit, link.charge).Run();
        return;
    }
    Sql("INSERT INTO applied(credit, charge, type, amount, owner, made, settledOn) "
        "VALUES(?1, ?2, ?3, ?4, ?5, ?6, coalesce((SELECT date FROM master WHERE id = ?5), 0)) "
        "ON CONFLICT(credit, charge) DO UPDATE SET type = excluded.type, amount = excluded.amount, "
        "owner = excluded.owner, made = iif(excluded.amount > amount, excluded.made, made), "
        "settledOn = iif(excluded.settledOn > 0, excluded.settledOn, settledOn)")
        .With(link.credit, link.charge, link.type, link.amount, link.owner, made)
        .Run();
}

void Settlement::Touch(const TargType& line) {
    if (!line.GetRecNum()) return;
    if (KeepsOpenLines(line.GetAccnt())) m_openLines.insert(line.GetRecNum());
    if (IsTakenOverLater(line)) m_orderLines.insert(line.GetRecNum());
}

void Settlement::LineIsSaved(const TargType& before, const TargType& now) {
    Touch(before);
    Touch(now);
    if ((before.GetLinkedLine() || now.GetLinkedLine()) && !TakesTheSame(before, now)) {
        m_relinked.insert({before.GetLinkedLine(), now.GetLinkedLine()});
    }
    if (!before.GetRecNum()) return;  // nothing names a new line yet
    if (now.GetIsSource() && now.GetDate() != before.GetDate()) MoveOwnedLinks(now);
    if (!IsSameCharge(before, now)) m_discounts.merge(DiscountsOn(now.GetRecNum()));
    // What was invoiced of a discount that follows other lines, or ordered from a vendor, is no part of what
    // the line is now.
    const bool isOtherItem = now.GetView() == TVIEW_SALESORDER && before.GetItem() != now.GetItem();
    if (isOtherItem) DropLinksTo(now.GetRecNum());
    const bool isOwed =
        DoAccntTypesMatch(before.GetAccnt().GetType(), KxEnumerations::kAccntsReceivableAndPayable);
    if (IsVoided(before, now) || (isOwed && !IsSameDebt(before, now))) {
        DropLinksTo(now.GetRecNum());
    } else if (!IsSameDebt(before, now)) {
        DropAppliedAmounts(now.GetRecNum());
    } else if (now.GetForeignAmount() != before.GetForeignAmount()) {
        Fit(now);
    }
}

// With the day of the payment that has applied the credits, what they gained or lost moves too.
void Settlement::MoveOwnedLinks(const TargType& source) {
    Sql moved("UPDATE applied SET settledOn = ? WHERE owner = ? AND owner > 0 RETURNING credit");
    for (moved.With(source.GetDate().AsULong(), source.GetMasterRecNum()); moved.Next();)
        m_openLines.insert(uint32_t(moved.Int(0)));
}

void Settlement::LineIsDropped(const TargType& line) {
    Touch(line);
    m_relinked.insert(line.GetLinkedLine());
    m_discounts.merge(DiscountsOn(line.GetRecNum()));
    DropLinksTo(line.GetRecNum());
    KeepPayerOf(line);
    if (!line.GetIsSource()) return;
    Sql("UPDATE applied SET owner = 0 WHERE owner = ? AND owner > 0").With(line.GetMasterRecNum()).Run();
}

void Settlement::Fit(const TargType& line) {
    for (const AppliedAmount& fitted : LinksThatFit(line)) GiveWay(fitted);
}

void Settlement::DropAppliedAmounts(uint32_t line) {
    for (AppliedAmount& link : ReadAppliedAmounts(line)) {
        link.amount = BalType_ZERO_DOLLAR;
        GiveWay(link);
    }
}

void Settlement::GiveWay(const AppliedAmount& less) {
    for (const AppliedAmount& link : ReadAppliedAmounts(less.credit)) {
        if (link.charge == less.charge) KeepFormerLink(link);
    }
    Put(less, 0);
}

// Whatever was linked to the line is open again.
void Settlement::DropLinksTo(uint32_t line) {
    Sql linked(
        "UPDATE line SET linkedLine = 0, linkType = 0 WHERE linkedLine = ? AND linkedLine > 0 RETURNING id");
    for (linked.With(line); linked.Next();) m_relinked.insert(uint32_t(linked.Int(0)));
    DropAppliedAmounts(line);
}

// What the two settle already grows by what is left.
void Settlement::GrowFormerLinks(const std::set<uint32_t>& lines) {
    for (AppliedAmount& link : FormerLinksOf(lines)) {
        const BalType more = RoomFor(link);
        if (!IsGTZero(more)) continue;
        link.amount = more;
        for (const AppliedAmount& now : ReadAppliedAmounts(link.credit)) {
            if (now.charge == link.charge) link.amount = now.amount + more;
        }
        Put(link, NextCompanyNumber("link"));
        if (DoesLink(link.type, kDiscount)) m_discounts.insert(link.credit);
    }
}

void Settlement::Store(uint32_t savedMaster) {
    GrowFormerLinks(m_openLines);
    GrowFormerLinks(m_relinked);
    m_relinked.erase(0);
    m_openLines.insert(m_relinked.begin(), m_relinked.end());
    m_orderLines.insert(m_relinked.begin(), m_relinked.end());
    std::set<uint32_t> changedDiscounts = m_relinked;
    changedDiscounts.insert(m_discounts.begin(), m_discounts.end());
    m_relinked.merge(PostExchangeDifferences(m_openLines, m_balances));
    m_relinked.merge(PostDiscountedTaxes(m_openLines, changedDiscounts, m_balances));
    m_balances.Store();
    for (uint32_t line : m_openLines) StoreOpenAmount(line);
    for (uint32_t line : m_orderLines) m_relinked.merge(StoreOrderProgress(line));
    for (const auto& [master, view] : TransactionsOf(m_relinked, savedMaster)) {
        NoteChange({ChangeOf::kTransaction, kTransChanged, view, master});
    }
}

bool Settlement::FitDiscounts(uint32_t savedMaster) const {
    return ::FitDiscounts(m_discounts, savedMaster);
}

void Settlement::RunAlongside(const std::function<void()>& work) {
    Settlement* outer = std::exchange(g_ofRunningSave, this);
    work();
    g_ofRunningSave = outer;
}

void Settlement::TellOrLeaveToSave() const {
    if (g_ofRunningSave) {
        g_ofRunningSave->m_relinked.insert(m_relinked.begin(), m_relinked.end());
        g_ofRunningSave->m_balancesAlongside.push_back(m_balances);
        return;
    }
    TellLines();
    TellBalances();
}

void Settlement::TellLines(uint32_t savedMaster) const {
    for (const auto& [master, view] : TransactionsOf(m_relinked, savedMaster)) TellChangedFromOutside(master);
}

void Settlement::TellBalances() const {
    m_balances.Tell();
    for (const BalanceChanges& balances : m_balancesAlongside) balances.Tell();
}
