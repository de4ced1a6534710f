/*
 * Sets aside what an item line carried, under the number of its item, and copies it back to a line
 * field by field. Keep stores a copy of the line together with its price; Find and GetPrice look
 * it up, and BringBack writes it to the line. LineLink carries the link to the source line
 * separately, because its lock is counted and each holder needs a reference of its own. Groups
 * have a second map, with one FormerItems for each member.
 */
#include "host/documents/postingmodel/formeritems.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/targtype.h"

// Defined here because the header knows TargType by name only. Copies of a FormerItems share these
// objects through their pointers.
struct FormerItems::Former {
    TargType line;
    LinePrice price;
};

LineLink::LineLink(const TargType& of)
    : line(of.GetLinkedLine()),
      billedCost(of.GetBilledCost()),
      view(of.GetTargToLinkView()),
      type(of.GetLinkType()),
      isReceipt(of.GetIsReceipt()) {
    TransLock* held = nullptr;
    of.GetTargToLink(&held);
    // The deleter gives the reference back instead of deleting the lock. Copies of this link share
    // that one reference, which is released with the last of them.
    if (held) lock = {held, [](TransLock* given) { given->Release(); }};
}

void LineLink::PutOn(TargType& other) const {
    // The line gets its own reference, as the one held here goes with the last copy of the link.
    if (lock) lock->AddReference();
    other.SetTargToLink(line, lock.get(), view);
    other.SetLinkType(type);
    other.SetIsReceipt(isReceipt);
    other.SetBilledCost(billedCost);
}

void FormerItems::Keep(const TargType& line, const LinePrice& price) {
    if (line.IsSum() || line.GetItem().GetIsGroup()) return;  // the lines that belong to it are its content
    auto former = std::make_shared<Former>();
    former->price = price;
    former->line.CopyContent(line);
    LineLink(line).PutOn(former->line);
    // Keeping the same item again replaces what was there, so the latest state counts.
    m_lines[line.GetItem().GetRecNum()] = std::move(former);
}

// The pointer leads into the kept copy, so don't hold it past the next Keep of that item or past
// Forget.
const TargType* FormerItems::Find(const CItem& item) const {
    const auto former = m_lines.find(item.GetRecNum());
    return former == m_lines.end() ? nullptr : &former->second->line;
}

LinePrice FormerItems::GetPrice(const CItem& item) const {
    const auto former = m_lines.find(item.GetRecNum());
    return former == m_lines.end() ? LinePrice() : former->second->price;
}

void FormerItems::KeepMembers(const CItem& group, std::vector<FormerItems> members) {
    m_members[group.GetRecNum()] = std::move(members);
}

std::vector<FormerItems> FormerItems::GetMembers(const CItem& group) const {
    const auto former = m_members.find(group.GetRecNum());
    return former == m_members.end() ? std::vector<FormerItems>() : former->second;
}

void FormerItems::Forget() {
    m_lines.clear();
    m_members.clear();
}

// Whoever chooses an item has its account of today. Without one the line had its own, and what waits between
// receipt and bill is posted by the save.
void FormerItems::BringBack(const TargType& former, TargType& line) {
    const bool hasOwnAccount = former.GetItem().IsNotValid() ||
                               former.GetAccnt().IsSpecial(KxEnumerations::kSpecialReceivedPurchases);
    // Otherwise the line keeps the account that it already has, even if the former one had
    // another.
    if (hasOwnAccount) line.SetAccnt(former.GetAccnt());
    line.SetStrMemo(former.GetStrMemo());
    line.SetSalesTaxCode(former.GetSalesTaxCode());
    line.SetSite(former.GetSite());
    line.SetBin(former.GetBin());
    line.SetSerialNumbers(former.GetSerialNumbers());
    line.SetExpirationDate(former.GetExpirationDate());
    line.SetCustomTexts(former.GetCustomTexts());
    line.SetPriceRuleNote(former.GetPriceRuleNote());
    line.SetBaseUnitPrice(former.GetBaseUnitPrice());
    line.SetUnit(former.GetUnit());
    line.SetEnteredPrice(former.GetEnteredPrice());
    line.SetUserOverideUnitPrice(former.GetUserOverideUnitPrice());
    line.SetAgreedPrice(former.GetAgreedPrice());
    line.SetHomeWorth(former.GetHomeWorth());
    line.SetIsAtCost(former.GetIsAtCost());
    line.SetDontPrintTarg(former.GetDontPrintTarg());
    LineLink(former).PutOn(line);
}
