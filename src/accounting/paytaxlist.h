#pragma once
// The sales tax that is owed up to a day, a row for each tax and agency, and what is to be paid of it. Pay
// Sales Tax works on it; others get it with GetTaxPayableList. Its holder is the only one who pays tax
// meanwhile.

#include <memory>
#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/locks.h"

constexpr int16_t kSalesTaxLock = 10;
constexpr HRESULT kErrTaxDateNotLegal = HRESULT(0x80040506), kErrTaxNotAllowed = HRESULT(0x80040507),
                  kErrNoTaxRecord = HRESULT(0x80041130), kErrTaxInUse = HRESULT(0x80041131);

struct CPayTaxTable {
    BalType due = refBalEmptyDollar(), toPay = refBalEmptyDollar();
    bool isMarked = false;
    CItem item;  // none: an adjustment
    CName agency;
};

struct CPayTax {
    CPayTax() = default;
    CPayTax(const CPayTax&) = delete;  // it holds the lock
    CPayTax& operator=(const CPayTax&) = delete;

    BalType GetTotalDue() const;
    BalType GetTotalPaid() const;  // empty while nothing is to be paid

    std::vector<CPayTaxTable> rows;  // by agency, its row without an item last
    DateType32 checkDate, dueThrough;
    CAccnt payFrom;
    bool toBePrinted = false;
    char checkNumber[21] = "";
    CFeatureLock lock;
};

// Without a date it is the end of the last period for which the company pays.
HRESULT PayTaxInit(CPayTax* record, DateType32 dueThrough);
void PayTaxLoadList(CPayTax* record);
HRESULT GetTaxPayableList(DateType32 dueThrough, CPayTax* record);  // takes the lock, sets up and loads

// --- The rows by agency. These point into the record, and last only as long as its rows. ---

// What is put in is owned, and handed out once in its order.
template <class Entry>
class TaxEntries {
  public:
    void RefreshLookUp() { m_next = 0; }

  protected:
    bool Put(Entry* entry) {
        if (entry) m_entries.emplace_back(entry);
        return entry != nullptr;
    }
    bool Get(Entry*& entry) {
        entry = m_next < m_entries.size() ? m_entries[m_next++].get() : nullptr;
        return entry != nullptr;
    }

  private:
    std::vector<std::unique_ptr<Entry>> m_entries;
    size_t m_next = 0;
};

struct CTaxItemWithDue {
    const CItem& item;
    const BalType& due;
};

class CPayeeWithTaxItemsNDues : public TaxEntries<CTaxItemWithDue> {
  public:
    explicit CPayeeWithTaxItemsNDues(const CName& ofAgency) : agency(ofAgency) {}
    bool PutTaxItemWithDue(CTaxItemWithDue* item);
    bool GetTaxItemWithDue(CTaxItemWithDue*& item) { return Get(item); }

    const CName& agency;
    BalType totalDue = refBalEmptyDollar();
};

class CTaxPayableItemsGroupedByPayee : public TaxEntries<CPayeeWithTaxItemsNDues> {
  public:
    bool PutPayeeTaxItemWithDues(CPayeeWithTaxItemsNDues* payee) { return Put(payee); }
    bool GetPayeeTaxItemWithDues(CPayeeWithTaxItemsNDues*& payee) { return Get(payee); }
};

HRESULT GroupTaxItemsByPayee(CTaxPayableItemsGroupedByPayee& payees, const CPayTax& record);
