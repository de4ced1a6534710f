#pragma once
// What names a transaction everywhere: its kind (the view), its record number, and how a record is opened.

#include <cstdint>

enum TViewType : int32_t {
    TVIEW_ANY = 0,
    TVIEW_CCARD = 1,  // card charge
    TVIEW_DEPOSIT = 2,
    TVIEW_CHECK = 3,
    TVIEW_INVOICE = 4,
    TVIEW_CASHSALE = 5,  // sales receipt
    TVIEW_CREDMEMO = 6,
    TVIEW_APPPAY = 7,  // received payment
    TVIEW_GENJRNL = 8,
    TVIEW_BILL = 9,
    TVIEW_GENERIC = 10,      // whatever the record is
    TVIEW_AP_CCREFUND = 11,  // card credit
    TVIEW_BILLREFUND = 12,   // vendor credit
    TVIEW_AR_CCREFUND = 13,  // card refund
    TVIEW_BILLCHECK = 14,    // bill payment by check
    TVIEW_BILLCCARD = 15,    // bill payment by card
    TVIEW_SALESTAXPMT = 16,
    TVIEW_PURCHORD = 17,
    TVIEW_ITEMADJ = 18,
    TVIEW_ITEMRECEIPT = 19,
    TVIEW_PAYCHECK = 20,
    TVIEW_LIABCHECK = 21,
    TVIEW_BEGINBALCHECK = 22,
    TVIEW_LIABADJUST = 23,
    TVIEW_ESTIMATE = 24,
    TVIEW_STMTCHG = 25,
    TVIEW_TRANSFER = 26,
    TVIEW_SALESORDER = 27,
    TVIEW_CARRYOVER = 28,
    TVIEW_BUILDASSEMBLY = 29,
    TVIEW_EFPLIABCHECK = 30,
    TVIEW_PRIORPMT = 31,
    TVIEW_REFUNDCHECK = 32,
    TVIEW_EFT = 33,
    TVIEW_EFT_REFUND = 34,
    TVIEW_EFT_BILLPMT = 35,
    TVIEW_INVENTORYTRANSFER = 36,
    TVIEW_TOTVIEWS = 38,  // 37 is served only through the view registry
};

enum FeatureType : int32_t {
    kFeatureOrdinary = 1,
    kFeatureExclusive = 2,
    kFeatureLookOnly = 4,  // nothing is locked
};

struct TxnRecordIDType {
    uint32_t recNum = 0;  // 0: a new transaction
    TViewType view = TVIEW_ANY;
    TxnRecordIDType() = default;
    TxnRecordIDType(uint32_t number, TViewType kind) : recNum(number), view(kind) {}
};

// A set of views. TVIEW_ANY puts all of them in.
class TViewBitset {
  public:
    TViewBitset() = default;
    TViewBitset(TViewType view) { Add(view); }
    void Add(TViewType view) { m_bits |= view == TVIEW_ANY ? ~uint64_t{0} : Bit(view); }
    void Remove(TViewType view) { m_bits &= ~Bit(view); }
    bool Contains(TViewType view) const { return (m_bits & Bit(view)) != 0; }
    bool IsEmpty() const { return m_bits == 0; }

  private:
    static uint64_t Bit(TViewType view) { return uint64_t{1} << (uint32_t(view) & 63); }
    uint64_t m_bits = 0;
};
