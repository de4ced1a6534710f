#include "host/documents/postingmodel/arcredits.h"

#include <algorithm>

#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/storekernel/companyfile.h"

namespace {

// Credit memos and received payments take from the receivables account.
#define IS_CREDIT "view IN (6, 7) AND foreignAmount < 0"

const CompanySchema kCredits(
    "", {}, "CREATE INDEX IF NOT EXISTS line_credit ON line(name, account) WHERE " IS_CREDIT);

std::vector<uint32_t> CreditLines(const CName& customer, const CAccnt& account) {
    Sql row(
        "SELECT id FROM line INDEXED BY line_credit WHERE name = ? AND account = ? AND posted AND " IS_CREDIT
        " ORDER BY date, id");
    std::vector<uint32_t> lines;
    for (row.With(customer.GetRecNum(), account.GetRecNum()); row.Next();) {
        lines.push_back(uint32_t(row.Int(0)));
    }
    return lines;
}

}  // namespace

bool HasOpenCredits(const CName& customer, const CAccnt& account, bool prepayments) {
    if (customer.IsNotValid() || prepayments) return false;  // nothing can be paid in advance yet
    // What refunds and deposits take from it names its line; what it pays stands among the applied amounts.
    Sql open(
        "SELECT 1 FROM line INDEXED BY line_credit WHERE name = ? AND account = ? AND posted AND " IS_CREDIT
        " AND -foreignAmount <> "
        "ifnull((SELECT sum(abs(taker.foreignAmount)) FROM line AS taker"
        " WHERE taker.linkedLine = line.id AND taker.linkedLine > 0), 0) + "
        "ifnull((SELECT sum(applied.amount) FROM applied WHERE applied.credit = line.id), 0) LIMIT 1");
    return open.With(customer.GetRecNum(), account.GetRecNum()).Next();
}

// --- Links ---

namespace {

auto Names(uint32_t AppliedCreditLink::*side, uint32_t line) {
    return [side, line](const AppliedCreditLink& link) { return link.*side == line; };
}

template <class Is>
AppliedCreditLink* FindIn(std::vector<AppliedCreditLink>& links, Is is) {
    auto found = std::ranges::find_if(links, is);
    return found == links.end() ? nullptr : &*found;
}

template <class Is>
BalType SumOf(const std::vector<AppliedCreditLink>& links, BalType AppliedCreditLink::*figure, Is is) {
    BalType sum = BalType_ZERO_DOLLAR;
    for (const AppliedCreditLink& link : links) {
        if (is(link)) sum = sum + link.*figure;
    }
    return sum;
}

}  // namespace

bool CAppliedCreditsList::UpdateLink(uint32_t document, uint32_t credit, const BalType& amount) {
    if (!document || !credit || amount.IsNegative() || amount.IsError()) return false;
    if (AppliedCreditLink* link = FindLink(document, credit)) {
        link->amount = amount;
    } else {
        m_links.push_back({document, credit, amount, BalType_ZERO_DOLLAR});
    }
    return true;
}
AppliedCreditLink* CAppliedCreditsList::FindLink(uint32_t document, uint32_t credit) {
    return FindIn(m_links, [=](const AppliedCreditLink& link) {
        return link.document == document && link.credit == credit;
    });
}
AppliedCreditLink* CAppliedCreditsList::FindInvoice(uint32_t document) {
    return FindIn(m_links, Names(&AppliedCreditLink::document, document));
}
AppliedCreditLink* CAppliedCreditsList::FindCredit(uint32_t credit) {
    return FindIn(m_links, Names(&AppliedCreditLink::credit, credit));
}
void CAppliedCreditsList::DeleteLink(uint32_t document, uint32_t credit) {
    std::erase_if(m_links, [=](const AppliedCreditLink& link) {
        return link.document == document && link.credit == credit;
    });
}
void CAppliedCreditsList::DeleteTxnLinks(uint32_t document) {
    std::erase_if(m_links, Names(&AppliedCreditLink::document, document));
}

BalType CAppliedCreditsList::CreditsAppliedFor(uint32_t document) const {
    return SumOf(m_links, &AppliedCreditLink::amount, Names(&AppliedCreditLink::document, document));
}
BalType CAppliedCreditsList::TotalBeginningCredits(uint32_t document) const {
    return SumOf(m_links, &AppliedCreditLink::beginningAmount, Names(&AppliedCreditLink::document, document));
}
BalType CAppliedCreditsList::CreditsDecreasedFor(uint32_t document) const {
    return std::max(TotalBeginningCredits(document) - CreditsAppliedFor(document), BalType_ZERO_DOLLAR);
}
BalType CAppliedCreditsList::TotalCreditUsed(uint32_t credit) const {
    return SumOf(m_links, &AppliedCreditLink::amount, Names(&AppliedCreditLink::credit, credit));
}
BalType CAppliedCreditsList::TotalCreditsApplied() const {
    return SumOf(m_links, &AppliedCreditLink::amount, [](const AppliedCreditLink&) { return true; });
}

// --- Credits ---

void ARCreditsList::Load(const CName& customer, const CAccnt& account, uint32_t document) {
    Close();
    for (uint32_t recNum : CreditLines(customer, account)) {
        const TargType line(recNum, kFeatureLookOnly);
        BalType applied = BalType_ZERO_DOLLAR;
        for (const AppliedAmount& link : ReadAppliedAmounts(recNum)) {
            if (link.charge == document) applied = link.amount;
        }
        const BalType open = -OpenTargetBalance(&line, 1);
        if (IsZero(open) && IsZero(applied)) continue;
        if (IsNonZero(applied)) m_stored.push_back({document, recNum, applied, applied});
        auto credit = std::make_unique<ARCreditItem>();
        credit->txnId = line.GetMasterRecNum();
        credit->lineRecNum = recNum;
        credit->customer = customer.GetRecNum();
        credit->total = BalAbs(line.GetForeignAmount());
        credit->openAmount = open + applied;
        credit->available = open;
        credit->used = applied;
        m_credits.push_back(std::move(credit));
    }
    RestoreAppliedCreditsList();
}

void ARCreditsList::Close() {
    for (const auto& credit : m_credits) {
        if (credit->lock) credit->lock->Release();
    }
    m_credits.clear();
    m_stored.clear();
    m_applied.RemoveAll();
}

ARCreditItem* ARCreditsList::GetCredit(int32_t i) const {
    return i >= 0 && i < GetCount() ? m_credits[i].get() : nullptr;
}
ARCreditItem* ARCreditsList::FindCreditByRecNum(uint32_t recNum) const {
    for (const auto& credit : m_credits) {
        if (credit->lineRecNum == recNum) return credit.get();
    }
    return nullptr;
}
void ARCreditsList::CleanAppliedCreditsList() {
    std::erase_if(m_applied.m_links, [](const AppliedCreditLink& link) { return IsZero(link.amount); });
}
void ARCreditsList::RestoreAppliedCreditsList() {
    m_applied.m_links = m_stored;
}

// A link that stood there and is gone from the list ends.
bool ARCreditsList::StoreLinksTo(uint32_t document) {
    std::vector<AppliedAmount> amounts;
    for (const auto& credit : m_credits) {
        const AppliedCreditLink* link = m_applied.FindLink(document, credit->lineRecNum);
        const BalType amount = link ? link->amount : BalType_ZERO_DOLLAR;
        const auto stored = std::ranges::find(m_stored, credit->lineRecNum, &AppliedCreditLink::credit);
        if (amount == (stored == m_stored.end() ? BalType_ZERO_DOLLAR : stored->amount)) continue;
        const TargType line(credit->lineRecNum, kFeatureLookOnly);
        const LinkTypeType type = line.GetView() == TVIEW_CREDMEMO ? kLinkCreditMemo : kLinkPayment;
        amounts.push_back({credit->lineRecNum, document, amount, type});
    }
    return amounts.empty() || StoreAppliedAmounts(amounts);
}
