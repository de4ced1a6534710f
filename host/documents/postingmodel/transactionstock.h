#pragma once
// What the lines of a transaction have to do with the stock before and while they are saved.

#include <map>
#include <vector>

#include "host/books/postingkernel/serialnumbers.h"
#include "host/documents/postingmodel/stockshortage.h"
#include "host/documents/postingmodel/transactionlines.h"

class TXNConfirm;

class TransactionStock {
  public:
    explicit TransactionStock(const TransactionLines& lines) : m_lines(lines) {}

    HRESULT Check(const TransTag& saved);  // may it take all that?
    // What wouldn't be there, with a line break before each; only what the company wants to be warned of.
    Util::TString ListShortages(const TransTag& saved) const;
    bool IsAccepted(TXNConfirm& confirm, const Util::TString& shortages);  // asks, where there are some
    const Util::TString& GetAccepted() const { return m_accepted; }        // the last ones that it was about
    // Nobody else stores a transaction with the same serial or lot numbers meanwhile.
    HRESULT LockNumbers(LockReturnInfoType* info);
    void UnlockNumbers() { m_lockedNumbers.Clear(); }
    void StoreExpirationDates() const;  // with the save

    std::map<int32_t, TransactionLines::ExpirationDates> expirationDates;  // as they were entered, by item
    std::vector<NegativeInventoryTarget> negativeStock;                    // found by the last check
    std::vector<SiteQuantityRecord> shortSites;

  private:
    const TransactionLines& m_lines;
    SerialLockMap m_lockedNumbers;
    Util::TString m_accepted;  // shortages
};

// So for new sales of one day, which nobody has before him one by one.
Util::TString ListShortagesOfBatch(const std::vector<const TransTag*>& sales);
// Whoever takes what isn't there is asked once, before anything is stored.
bool IsShortAccepted(TXNConfirm& confirm, const Util::TString& shortages);
