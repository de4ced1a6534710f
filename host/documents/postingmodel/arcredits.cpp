/*
 * Tracks which credits can pay a customer's charges and how much of each goes where. Free
 * functions settle whose credits count and who paid them; the list turns the open ones into items
 * and keeps two sets of links, m_stored as last read and m_applied as edited. Recount derives the
 * used and available figures from m_applied, so they are stale after an edit until it runs. Open
 * starts a list, documents are added to it next, and StoreLinks writes just the differences
 * between the two sets.
 */
#include "host/documents/postingmodel/arcredits.h"

#include <algorithm>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/transferofcredits.h"

// --- Links ---

namespace {

// The side is a pointer to member, so one predicate serves lookups, sums and deletions by document
// as well as by credit.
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
    // Zero is allowed and keeps the link in the list with nothing applied; a negative or erroneous
    // amount changes nothing.
    if (!document || !credit || amount.IsNegative() || amount.IsError()) return false;
    if (AppliedCreditLink* link = FindLink(document, credit)) {
        link->amount = amount;
    } else {
        // A new link begins at zero while an existing one keeps its beginningAmount, which is how
        // Refresh tells edited links from untouched ones.
        m_links.push_back({document, credit, amount, BalType_ZERO_DOLLAR});
    }
    return true;
}
// The pointer leads into m_links and must not be kept across a call that adds or removes links.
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
    // Beginning at 100 and now at 70 gives 30; now at 130 gives zero, since an increase is no
    // negative decrease.
    return std::max(TotalBeginningCredits(document) - CreditsAppliedFor(document), BalType_ZERO_DOLLAR);
}
BalType CAppliedCreditsList::TotalCreditUsed(uint32_t credit) const {
    return SumOf(m_links, &AppliedCreditLink::amount, Names(&AppliedCreditLink::credit, credit));
}

// --- Credits ---

namespace {

CAccnt PrepaymentsAccount() {
    return CAccnt(KxEnumerations::kSpecialCustomerPrepayments, kOnlyLook, 0, kFeatureOrdinary);
}

std::vector<OpenLine> OpenCredits(const std::vector<int32_t>& names, const CAccnt& account) {
    std::vector<OpenLine> credits;
    // An account that isn't valid yields no credits, so callers can pass the prepayments account
    // without checking it.
    for (int32_t name : account.IsValid() ? names : std::vector<int32_t>()) {
        for (const OpenLine& line : OpenLines(account, name, OpenSide::kCredits)) credits.push_back(line);
    }
    return credits;
}

void AddWithJobs(const CName& customer, std::vector<int32_t>& names) {
    for (int32_t job : GetNameListPtr()->WithDescendants(customer.GetRecNum())) {
        // Names stay unique, otherwise OpenCredits would list the credits of one name twice.
        if (!std::ranges::count(names, job)) names.push_back(job);
    }
}

// Whose credits may pay what the name owes: first his own, then what his customer has paid for no job in
// particular, and where the company wants that, those of the other jobs.
std::vector<int32_t> Givers(const CName& name) {
    std::vector<int32_t> givers;
    // Climbs from the name to its topmost parent, so a job comes before its customer. A name that
    // isn't valid has no givers.
    for (CName giver = name; giver.IsValid(); giver = giver.GetParent()) givers.push_back(giver.GetRecNum());
    if (name.IsValid() && CTransferOfCredits::IsTransferOfCreditsApplicable())
        AddWithJobs(name.GetParentRoot(), givers);
    return givers;
}

// Also what one of them has paid for another job, and is left over there.
std::vector<OpenLine> OpenCreditsOf(const std::vector<int32_t>& givers, const CName& name,
                                    const CAccnt& account) {
    std::vector<OpenLine> credits = OpenCredits(givers, account);
    std::vector<int32_t> others;
    if (name.IsValid()) AddWithJobs(name.GetParentRoot(), others);
    // What is left are the relatives that may not give by themselves. If customer A pays and the
    // money is booked on job 2, job 1 can still draw on it, because A is among the givers of job
    // 1.
    std::erase_if(others, [&](int32_t other) { return std::ranges::count(givers, other) > 0; });
    for (const OpenLine& credit : OpenCredits(others, account)) {
        if (std::ranges::count(givers, PayerOf(TargType(credit.line, kFeatureLookOnly))))
            credits.push_back(credit);
    }
    return credits;
}

}  // namespace

// For a payment this is the name on its head line. Any other credit is traced back through the
// transfer that brought it, and the answer is 0 if there was none.
int32_t PayerOf(const TargType& credit) {
    if (credit.GetView() == TVIEW_APPPAY) {
        Sql head("SELECT name FROM line WHERE master = ? AND place = 0");
        return head.With(credit.GetMasterRecNum()).Next() ? int32_t(head.Int(0)) : 0;
    }
    Sql brought(
        "SELECT applied.credit FROM line JOIN applied ON applied.charge = line.id "
        "WHERE line.master = ? AND applied.type = ?");
    if (!brought.With(credit.GetMasterRecNum(), kLinkCreditTransfer).Next()) return 0;
    const TargType given(uint32_t(brought.Int(0)), kFeatureLookOnly);
    // The giving credit may itself have been transferred, so the search goes on from there. Once
    // it ends with 0, the name on that credit counts as the payer.
    const int32_t payer = PayerOf(given);
    return payer ? payer : given.GetName().GetRecNum();
}

bool MayPayFor(int32_t giver, const CName& name) {
    return std::ranges::count(Givers(name), giver) > 0;
}

std::vector<OpenLine> OpenCreditsFor(const CName& customer, const CAccnt& account) {
    std::vector<int32_t> names = Givers(customer);
    // Wider than what MayPayFor grants a customer: credits of the jobs below are listed too,
    // whether or not credits may move between jobs.
    AddWithJobs(customer, names);
    return OpenCreditsOf(names, customer, account);
}

bool HasPrepayments() {
    const CAccnt account = PrepaymentsAccount();
    // Either is enough, so prepayments already posted still count when the preference is off.
    return SalesPrefs().GetPrePaymentEnabled("PREPAYMENT_ALL") ||
           (account.IsValid() &&
            Sql("SELECT 1 FROM line WHERE account = ? AND posted LIMIT 1").With(account.GetRecNum()).Next());
}

BalType SumOfOpenCredits(const CName& customer, const CAccnt& account, bool prepayments) {
    const std::vector<int32_t> names = Givers(customer);
    BalType sum = BalType_ZERO_DOLLAR;
    // Open credits are negative, hence the subtraction: -100 and -50 add up to 150.
    for (const OpenLine& credit : OpenCreditsOf(names, customer, PrepaymentsAccount()))
        sum = sum - credit.open;
    for (const OpenLine& credit :
         prepayments ? std::vector<OpenLine>() : OpenCreditsOf(names, customer, account))
        sum = sum - credit.open;
    return sum;
}

bool ARCreditItem::MayPay(const CName& name) const {
    return MayPayFor(customer, name) || MayPayFor(payer, name);
}

void ARCreditsList::Open(const CName& customer, const CAccnt& account, uint32_t payer) {
    // Releases the locks of the previous customer's credits before anything new is read.
    Close();
    m_customer = customer;
    m_account = account;
    m_payer = payer;
    ReadOpenCredits();
    Recount();
}

void ARCreditsList::Load(const CName& customer, const CAccnt& account, uint32_t document) {
    // Open empties the set of documents, so it has to come before AddDocument. The prepayments are
    // marked last, when the credits of the document's links are in the list too.
    Open(customer, account);
    AddDocument(document);
    ReadPrePaymentsAssocWithTransactions(TargNumToMasterNum(document, TVIEW_ANY));
}

void ARCreditsList::Close() {
    for (const auto& credit : m_credits) {
        if (credit->lock) credit->lock->Release();
    }
    m_credits.clear();
    m_documents.clear();
    m_stored.clear();
    m_applied.RemoveAll();
    // Without a customer ReadOpenCredits reads nothing, so a closed list stays empty until it is
    // opened again.
    m_customer = CName();
}

ARCreditItem& ARCreditsList::Add(const TargType& line) {
    // A line can turn up both as an open credit and through a link. Its item is then brought up to
    // date in place, which keeps its lock and avoids counting it twice.
    ARCreditItem* credit = FindCreditByRecNum(line.GetRecNum());
    if (!credit) credit = m_credits.emplace_back(std::make_unique<ARCreditItem>()).get();
    credit->txnId = line.GetMasterRecNum();
    credit->lineRecNum = line.GetRecNum();
    credit->customer = line.GetName().GetRecNum();
    credit->payer = PayerOf(line);
    credit->total = BalAbs(line.GetForeignAmount());
    credit->isPrepayment = line.GetAccnt().IsSpecial(KxEnumerations::kSpecialCustomerPrepayments);
    // What is open in the books plus what the stored links of the list's documents already take,
    // since that part can be given out anew. A credit of 100 with 30 on one of them has 70 open in
    // the books and 100 here.
    credit->openAmount =
        -OpenTargetBalance(&line, 1) +
        SumOf(m_stored, &AppliedCreditLink::amount, Names(&AppliedCreditLink::credit, line.GetRecNum()));
    return *credit;
}

void ARCreditsList::ReadOpenCredits() {
    if (m_customer.IsNotValid()) return;
    for (const CAccnt& account : {m_account, PrepaymentsAccount()}) {
        for (const OpenLine& open : OpenCreditsFor(m_customer, account)) {
            // Lines of the transaction given to Open as payer stay out, here as in ReadLinksOf.
            if (open.master != m_payer) Add(TargType(open.line, kFeatureLookOnly));
        }
    }
}

// A discount is part of its payment, and no credit that could go elsewhere.
void ARCreditsList::ReadLinksOf(uint32_t document) {
    for (const AppliedAmount& link : ReadAppliedAmounts(document)) {
        if (link.charge != document || link.type == kLinkCustomerDiscount) continue;
        const TargType line(link.credit, kFeatureLookOnly);
        if (line.GetMasterRecNum() == m_payer) continue;
        // The link must be in m_stored before Add runs, because Add counts it into the open
        // amount. It goes into both sets alike, so it is no change yet.
        m_stored.push_back({document, link.credit, link.amount, link.amount});
        m_applied.m_links.push_back(m_stored.back());
        Add(line);
    }
}

void ARCreditsList::AddDocument(uint32_t document) {
    // Reading a document a second time would double its links and inflate the open amounts.
    if (!document || !m_documents.insert(document).second) return;
    ReadLinksOf(document);
    Recount();
}

void ARCreditsList::ForgetDocument(uint32_t document) {
    m_documents.erase(document);
    m_applied.DeleteTxnLinks(document);
    for (const AppliedCreditLink& link : m_stored) {
        ARCreditItem* credit = link.document == document ? FindCreditByRecNum(link.credit) : nullptr;
        // Takes back what Add had counted in for this document: 100 with 30 stored on it becomes
        // 70. The stored links are erased only after this loop, which needs them.
        if (credit) credit->openAmount = credit->openAmount - link.amount;
    }
    std::erase_if(m_stored, Names(&AppliedCreditLink::document, document));
    Recount();
}

// Reads the books again and lays the edited amounts over them, cut to what the credits still
// allow. False means that at least one edit did not fit whole.
bool ARCreditsList::Refresh() {
    bool isWhole = true;
    std::vector<AppliedCreditLink> changed;
    for (const AppliedCreditLink& link : m_applied.m_links) {
        if (link.amount != link.beginningAmount) changed.push_back(link);
    }
    m_stored.clear();
    m_applied.RemoveAll();
    // The items stay, and with them their locks, but a credit that is no longer open must not
    // offer its old amount. Those still open or linked get theirs from Add.
    for (const auto& credit : m_credits) credit->openAmount = BalType_ZERO_DOLLAR;
    ReadOpenCredits();
    // AddDocument would turn these away, since they are in the set already.
    for (uint32_t document : m_documents) ReadLinksOf(document);
    for (const AppliedCreditLink& link : changed) {
        const ARCreditItem* credit = FindCreditByRecNum(link.credit);
        // Set to zero first so that TotalCreditUsed counts the other links alone. With 100 open,
        // 80 used by others and 30 wanted, 20 are left: the link gets 20 and the result is false.
        m_applied.UpdateLink(link.document, link.credit, BalType_ZERO_DOLLAR);
        const BalType left = credit ? credit->openAmount - m_applied.TotalCreditUsed(link.credit) : BalType();
        if (IsGTZero(left)) m_applied.UpdateLink(link.document, link.credit, std::min(link.amount, left));
        isWhole &= IsZero(link.amount) || link.amount <= left;
    }
    Recount();
    return isWhole;
}

bool ARCreditsList::Has(uint32_t transaction) const {
    return std::ranges::any_of(m_credits, [=](const auto& credit) { return credit->txnId == transaction; });
}

void ARCreditsList::ReadPrePaymentsAssocWithTransactions(uint32_t transaction) {
    // A prepayment belongs if the line it is linked to stands in the same transaction as a line
    // that the given one was made from. Any other prepayment gets askBeforeUse; credits that are
    // no prepayments never do.
    Sql isOfItsOrder(
        "SELECT 1 FROM line prepaid, line head, line ordered, line invoiced WHERE prepaid.id = ? AND "
        "head.id = prepaid.linkedLine AND invoiced.master = ? AND ordered.id = invoiced.linkedLine AND "
        "ordered.master = head.master");
    for (const auto& credit : m_credits)
        credit->askBeforeUse =
            credit->isPrepayment && !isOfItsOrder.With(credit->lineRecNum, transaction).Next();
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
// Each credit counts once, however many of the names may draw on it: 100 open to two jobs is 100,
// not 200.
BalType ARCreditsList::GetAvailableFor(const std::set<int32_t>& names) const {
    BalType sum = BalType_ZERO_DOLLAR;
    std::vector<const ARCreditItem*> others;
    for (const auto& credit : m_credits) {
        if (IsNonZero(credit->available)) others.push_back(credit.get());
    }
    for (auto name = names.begin(); name != names.end() && !others.empty(); ++name) {
        const std::vector<int32_t> givers = Givers(CName(*name));
        const auto isGiven = [&](const ARCreditItem* credit) {
            return std::ranges::count(givers, credit->customer) || std::ranges::count(givers, credit->payer);
        };
        for (const ARCreditItem* credit : others) {
            if (isGiven(credit)) sum = sum + credit->available;
        }
        // Credits already counted leave the list, so the next name cannot add them again, and the
        // loop can stop early once none remain.
        std::erase_if(others, isGiven);
    }
    for (const ARCreditItem* credit : others) {
        // With no names given everything available counts; otherwise those left over are what none
        // of the names may use.
        if (names.empty()) sum = sum + credit->available;
    }
    return sum;
}

bool ARCreditsList::HasChangedElsewhere() const {
    return std::ranges::any_of(m_credits, [this](const auto& credit) {
        // Only the increase over the stored links needs cover, as the stored part is already out
        // of the balance in the books. With 30 stored and 50 wanted, 20 more are needed, so a
        // balance that has meanwhile dropped to 10 counts as a change.
        const BalType more = m_applied.TotalCreditUsed(credit->lineRecNum) -
                             SumOf(m_stored, &AppliedCreditLink::amount,
                                   Names(&AppliedCreditLink::credit, credit->lineRecNum));
        if (!IsGTZero(more)) return false;
        const TargType line(credit->lineRecNum, kFeatureLookOnly);
        // A credit whose line can no longer be read has changed as well.
        return !line.GetRecNum() || more > -OpenTargetBalance(&line, 1);
    });
}

bool ARCreditsList::LockCredit(ARCreditItem& credit, LockReturnInfoType* info) {
    // The lock covers the credit's whole transaction and stays with the item until Close. After a
    // failure the next call tries again.
    if (!credit.lock) credit.lock = TransLock::AcquireLock(info, {credit.txnId});
    return credit.lock;
}

// --- Changing and storing ---

void ARCreditsList::Recount() {
    // openAmount includes the stored links, so all links in m_applied are subtracted, old and new:
    // 100 less 30 leaves 70.
    for (const auto& credit : m_credits) {
        credit->used = m_applied.TotalCreditUsed(credit->lineRecNum);
        credit->available = credit->openAmount - credit->used;
        credit->inUse = IsNonZero(credit->used);
    }
}

BalType ARCreditsList::AmountIn(const std::vector<AppliedCreditLink>& links,
                                const AppliedCreditLink& wanted) {
    // A link that is missing sums up to zero, so comparing amounts treats a removed link and one
    // set to zero alike.
    return SumOf(links, &AppliedCreditLink::amount, [&](const AppliedCreditLink& link) {
        return link.document == wanted.document && link.credit == wanted.credit;
    });
}

bool ARCreditsList::HasChanges() const {
    const auto differs = [this](const AppliedCreditLink& link) {
        return AmountIn(m_applied.m_links, link) != AmountIn(m_stored, link);
    };
    // Both directions are needed: the first finds new and altered links, the second those that
    // were removed from m_applied.
    return std::ranges::any_of(m_applied.m_links, differs) || std::ranges::any_of(m_stored, differs);
}

bool ARCreditsList::MayStoreLinks() const {
    return std::ranges::all_of(m_stored, [this](const AppliedCreditLink& stored) {
        const BalType now = AmountIn(m_applied.m_links, stored);
        // Only stored links that would change are asked about; for a removed one the new amount is
        // zero.
        return now == stored.amount || MayChangeLink({stored.credit, stored.document, now});
    });
}

// A link that stood there and is gone from the list ends.
bool ARCreditsList::StoreLinks(uint32_t owner, DateType32 date, std::vector<AppliedAmount> amounts) {
    std::vector<AppliedCreditLink> wanted = m_applied.m_links;
    for (const AppliedCreditLink& link : m_stored) {
        // Removed links join with an empty amount, so the loop below ends them like those set to
        // zero.
        if (!m_applied.FindLink(link.document, link.credit))
            wanted.push_back({link.document, link.credit, {}, {}});
    }
    // Transfers, links and the ending of idle entries belong together: each failure returns before
    // Commit is reached.
    WriteTransaction write;
    for (const AppliedCreditLink& link : wanted) {
        if (link.amount == AmountIn(m_stored, link)) continue;
        const TargType credit(link.credit, kFeatureLookOnly), charge(link.document, kFeatureLookOnly);
        AppliedAmount applied{link.credit, link.document, link.amount,
                              credit.GetView() == TVIEW_CREDMEMO ? kLinkCreditMemo : kLinkPayment, owner};
        // A credit pays a charge directly only if both have the same name and the same account.
        // Otherwise TransferCredit has to bring it over first, and it is handed amounts for the
        // links. A link that ends needs no transfer.
        const bool isDirect = credit.GetName() == charge.GetName() && credit.GetAccnt() == charge.GetAccnt();
        if (isDirect || IsZero(link.amount)) {
            amounts.push_back(applied);
        } else if (!TransferCredit(credit, charge, applied, date, amounts)) {
            return false;
        }
    }
    const auto isFollowed = [](const AppliedAmount& link) {
        return IsNonZero(link.amount) || EndIdleEntry(link.credit);
    };
    // The order matters: links are stored first, then the credits whose link went to zero are
    // passed to EndIdleEntry, and the commit comes only if all of that succeeded.
    return StoreAppliedAmounts(amounts) && std::ranges::all_of(amounts, isFollowed) && write.Commit();
}
