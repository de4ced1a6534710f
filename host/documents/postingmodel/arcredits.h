#pragma once
// What a customer has to his credit (credit memos, payments of more than was due, prepayments), and how much
// of it is to pay which invoice. Windows change the second list; nothing is stored before their transaction
// says so.

#include <memory>
#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/advisorsite.h"
#include "host/ground/baseruntime/baltype.h"

class TransLock;

struct ARCreditItem {
    uint32_t txnId = 0, lineRecNum = 0;
    int32_t customer = 0;
    BalType total, openAmount;  // open: what it has for all links of this list, stored ones too
    BalType available, used;
    bool inUse = false, changed = false, isPrepayment = false, askBeforeUse = false;
    TransLock* lock = nullptr;  // its list gives it back when it closes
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
    int32_t TotalLinks() const { return int32_t(m_links.size()); }
    const std::vector<AppliedCreditLink>& GetLinks() const { return m_links; }

    BalType CreditsAppliedFor(uint32_t document) const;
    BalType CreditsDecreasedFor(uint32_t document) const;  // given back since they were read
    BalType TotalBeginningCredits(uint32_t document) const;
    BalType TotalCreditUsed(uint32_t credit) const;
    BalType TotalCreditsApplied() const;

  private:
    friend class ARCreditsList;
    std::vector<AppliedCreditLink> m_links;
};

// Some of the customer's or job's credits on the account is left; with `prepayments` only those count that
// were paid in advance.
bool HasOpenCredits(const CName& customer, const CAccnt& account, bool prepayments);

class ARCreditsList {
  public:
    ~ARCreditsList() { Close(); }

    // Every credit of the customer or job on the account that is open or pays the document already.
    void Load(const CName& customer, const CAccnt& account, uint32_t document);
    void Close();  // empty again

    int32_t GetCount() const { return int32_t(m_credits.size()); }
    ARCreditItem* GetCredit(int32_t i) const;
    ARCreditItem* FindCreditByRecNum(uint32_t recNum) const;  // of its line; null: none
    CAppliedCreditsList& GetAppliedCreditsList() { return m_applied; }
    void CleanAppliedCreditsList();    // drops links without an amount
    void RestoreAppliedCreditsList();  // as they were read

    bool StoreLinksTo(
        uint32_t document);  // what the list applies to it; false: refused, and all is as before

    void AdviseChanged(CBFunctor0 changed) { m_changed.Advise(changed); }
    void UnadviseChanged(CBFunctor0 changed) { m_changed.Unadvise(changed); }
    void AdviseAllClients() { m_changed.AdviseAll(); }

  private:
    std::vector<std::unique_ptr<ARCreditItem>> m_credits;
    CAppliedCreditsList m_applied;
    std::vector<AppliedCreditLink> m_stored;
    CSimpleAdvisorSite m_changed;
};
