#pragma once
// What a customer has to his credit (credit memos, payments of more than was due, prepayments), and how much
// of it is to pay which invoice. Windows change the second list; nothing is stored before their transaction
// says so.

#include <memory>
#include <set>
#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/ground/baseruntime/baltype.h"

class TargType;
class TransLock;
struct LockReturnInfoType;

struct ARCreditItem {
    uint32_t txnId = 0, lineRecNum = 0;
    int32_t customer = 0, payer = 0;  // under whose name it stands, and whose money it is (PayerOf)
    BalType total, openAmount;        // open: what it has for all links of this list
    BalType available, used;
    bool inUse = false, changed = false, isPrepayment = false, askBeforeUse = false;
    TransLock* lock = nullptr;  // its list gives it back when it closes

    bool MayPay(const CName& name) const;  // what that customer or job owes
};

// A credit and what it pays, by the numbers of their receivables lines.
struct AppliedCreditLink {
    uint32_t document, credit;
    BalType amount, beginningAmount;  // now, and as stored
};

class CAppliedCreditsList {
  public:
    bool UpdateLink(uint32_t document, uint32_t credit, const BalType& amount);  // false: refused
    AppliedCreditLink* FindLink(uint32_t document, uint32_t credit);             // null: none
    AppliedCreditLink* FindInvoice(uint32_t document);
    AppliedCreditLink* FindCredit(uint32_t credit);
    void DeleteLink(uint32_t document, uint32_t credit);
    void DeleteTxnLinks(uint32_t document);
    void RemoveAll() { m_links.clear(); }
    const std::vector<AppliedCreditLink>& GetLinks() const { return m_links; }

    BalType CreditsAppliedFor(uint32_t document) const;
    BalType CreditsDecreasedFor(uint32_t document) const;  // given back since they were read
    BalType TotalBeginningCredits(uint32_t document) const;
    BalType TotalCreditUsed(uint32_t credit) const;

  private:
    friend class ARCreditsList;
    std::vector<AppliedCreditLink> m_links;
};

// What is left of the customer's or job's credits on the account; with `prepayments` only those count that
// were paid in advance.
BalType SumOfOpenCredits(const CName& customer, const CAccnt& account, bool prepayments);

// Whose money stands there under the name of a job: a payment is that of the customer who has made it,
// whatever it paid, and an entry brings a job what somebody else had. 0: it is the job's own.
int32_t PayerOf(const TargType& credit);

bool MayPayFor(int32_t giver, const CName& name);  // the credits of that customer or job, what this one owes

// The open credits of the customer, whoever may pay for him, and his jobs.
std::vector<OpenLine> OpenCreditsFor(const CName& customer, const CAccnt& account);

// The company lets customers pay in advance, or did: what they paid counts until it is used up.
bool HasPrepayments();

class ARCreditsList {
  public:
    ARCreditsList() = default;
    ARCreditsList(const ARCreditsList&) = delete;
    ARCreditsList& operator=(const ARCreditsList&) = delete;
    ~ARCreditsList() { Close(); }

    // The open credits of the customer, his jobs and whoever may pay for him on the account, and their
    // prepayments. `payer` is the transaction in whose window they are applied: its own lines are none of
    // them.
    void Open(const CName& customer, const CAccnt& account, uint32_t payer = 0);
    void AddDocument(
        uint32_t document);  // with the credits that pay it already, so that they can be taken off
    void ForgetDocument(uint32_t document);
    // Both, for one invoice.
    void Load(const CName& customer, const CAccnt& account, uint32_t document);
    // Takes up what others have stored, and keeps what was changed here. False: as far as the credits still
    // have what they were to give.
    bool Refresh();
    void Close();  // empty again
    bool Has(uint32_t transaction) const;

    // Those that were paid on another order than this invoice's are marked to be asked about.
    void ReadPrePaymentsAssocWithTransactions(uint32_t transaction);

    int32_t GetCount() const { return int32_t(m_credits.size()); }
    ARCreditItem* GetCredit(int32_t i) const;
    ARCreditItem* FindCreditByRecNum(uint32_t recNum) const;        // of its line; null: none
    BalType GetAvailableFor(const std::set<int32_t>& names) const;  // to pay what these owe; none: all of it
    bool HasChangedElsewhere() const;  // a credit has no longer what it is to give
    bool LockCredit(ARCreditItem& credit, LockReturnInfoType* info);  // until the list closes

    CAppliedCreditsList& GetAppliedCreditsList() { return m_applied; }
    const CAppliedCreditsList& GetAppliedCreditsList() const { return m_applied; }
    void Recount();  // what is used and available, after the links have changed

    bool HasChanges() const;  // a credit is to give more or less than is stored
    // Asks where a link that was there before is to change (MayChangeLink).
    bool MayStoreLinks() const;
    // What has changed in the list, in the name of that payment if any. A prepayment and another job's credit
    // get to their invoice by a journal entry. False: refused, and all is as before.
    bool StoreLinks(uint32_t owner = 0, DateType32 date = {}, std::vector<AppliedAmount> alongWith = {});
    bool StoreLinksTo(uint32_t /*document*/) { return StoreLinks(); }

  private:
    ARCreditItem& Add(const TargType& line);
    void ReadOpenCredits();
    void ReadLinksOf(uint32_t document);
    static BalType AmountIn(const std::vector<AppliedCreditLink>& links, const AppliedCreditLink& wanted);

    CName m_customer;
    CAccnt m_account;
    uint32_t m_payer = 0;
    std::vector<std::unique_ptr<ARCreditItem>> m_credits;
    std::set<uint32_t> m_documents;
    CAppliedCreditsList m_applied;
    std::vector<AppliedCreditLink> m_stored;
};
