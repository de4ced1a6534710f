#pragma once
// Rows of lists of open lines on payables. A row keeps what it has read, so that showing, adding up and
// sorting thousands of them asks the company file nothing.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/datetype.h"
#include "host/ground/base/ids.h"
#include "host/ground/base/lockinfo.h"

class TargType;
class TransLock;
struct TxUpdateTag;

// Why a row can't be locked.
constexpr HRESULT kErrBillDeleted = HRESULT(0x800421B0), kErrBillChanged = HRESULT(0x800421B1),
                  kErrBillInUse = HRESULT(0x800421B2), kErrRowNotLocked = HRESULT(0x800421B3);
constexpr HRESULT kErrCreditDeleted = HRESULT(0x800421BC), kErrCreditChanged = HRESULT(0x800421BD),
                  kErrCreditInUse = HRESULT(0x800421BE);

// A row is counted: its list holds it once, and so does a table while its cells are bound to it.
class CTxlObject {
  public:
    CTxlObject() = default;
    CTxlObject(const CTxlObject&) = delete;
    CTxlObject& operator=(const CTxlObject&) = delete;

    void AddRef() { ++m_references; }
    void Release() {
        if (--m_references == 0) delete this;
    }

  protected:
    virtual ~CTxlObject() = default;

  private:
    int32_t m_references = 1;
};

// One such reference.
struct ReleaseRow {
    void operator()(CTxlObject* row) const { row->Release(); }
};
template <class Row>
using RowReference = std::unique_ptr<Row, ReleaseRow>;
template <class Row>
RowReference<Row> ReferenceTo(Row* row) {
    if (row) row->AddRef();
    return RowReference<Row>(row);
}

// A bill, or whatever else stands open on payables. Amounts have the sign of the line: a bill's are negative.
class OpenBillsTxlItem : public CTxlObject {
  public:
    virtual HRESULT Init(TxUpdateTag* update);
    virtual void UpdateItem(TxUpdateTag* update) { OpenBillsTxlItem::Init(update); }
    void Read(const TargType& line);

    // Its transaction, as long as that is still what the row shows. `info` may be null.
    virtual HRESULT Lock(LockReturnInfoType* info);
    void Unlock();
    TransLock* GetTransLock() const { return m_lock; }
    void SetTransLock(TransLock* lock) { m_lock = lock; }  // takes it over; the old one is the caller's

    uint32_t GetRecNum() const { return m_recNum; }  // of the line
    uint32_t GetMasterRecNum() const { return m_masterRecNum; }
    TViewType GetView() const { return m_view; }
    bool IsBillView() const { return m_view == TVIEW_BILL; }
    const CName& GetVendor() const { return m_vendor; }
    void RefreshVendor() { m_vendor.SetRecNum(m_vendor.GetRecNum()); }  // his record was changed
    const CAccnt& GetAccount() const { return m_account; }
    const CTerm& GetTerms() const { return m_terms; }
    const DateType32& GetBillDate() const { return m_billDate; }
    const DateType32& GetDueDate() const { return m_dueDate; }
    const DateType32& GetDiscountDate() const { return m_discountDate; }  // null: the terms give none
    void RefreshDiscountDate();                                           // the terms were changed
    const char* GetBillNumber() const { return m_number; }
    const BalType& GetBillAmount() const { return m_billAmount; }
    const BalType& GetAmountDue() const { return m_amountDue; }
    const Util::TString& GetMemo() const { return m_memo; }
    float GetExchangeRate() const { return m_exchangeRate; }
    int32_t GetCreateTimeStamp() const { return m_created; }
    int32_t GetWriteCount() const { return m_writeCount; }

  protected:
    ~OpenBillsTxlItem() override { Unlock(); }

    BalType m_amountDue = refBalEmptyDollar();

  private:
    uint32_t m_recNum = 0, m_masterRecNum = 0;
    TViewType m_view = TVIEW_ANY;
    CName m_vendor;
    CAccnt m_account;
    CTerm m_terms;
    DateType32 m_billDate, m_dueDate, m_discountDate;
    char m_number[21] = "";
    BalType m_billAmount = refBalEmptyDollar();
    Util::TString m_memo;
    float m_exchangeRate = 1.0f;
    int32_t m_created = 0, m_modified = 0, m_writeCount = -1;
    TransLock* m_lock = nullptr;
};
