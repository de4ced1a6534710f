#pragma once
// A transaction in memory: its master record and its lines, which never move while they live. Operations that
// answer TransTag* answer the transaction itself, or null when they failed, because callers store the answer.
//
// Record is the one road to the company file: master, lines, numbers, links and running balances are stored
// together or not at all, and every window hears of it before Record returns.

#include <functional>
#include <memory>
#include <vector>

#include "host/books/postingkernel/sendforms.h"
#include "host/ground/base/ids.h"
#include "host/ground/base/lockinfo.h"

class CAbstractEdListElement;
class MasterType;
class TargType;
class TransLock;
struct TEditTag;

class TransTag {
  public:
    TransTag();
    TransTag(const TransTag&) = delete;
    TransTag& operator=(const TransTag&) = delete;
    ~TransTag();

    // --- Life and copies ---
    void Clear();                             // empty, with line 0
    bool CopyFrom(const TransTag* source);    // the same transaction again, without its locks
    bool MakeCopyOf(const TransTag* source);  // an independent new transaction with the same content
    // Fills *trans, which is made when it is null.
    static bool ReadTrans(uint32_t masterRecNum, TransTag** trans, bool withLocks = false,
                          FeatureType feature = kFeatureOrdinary, TViewType view = TVIEW_ANY,
                          int32_t readOption = 0);
    MasterType* GetMaster() { return m_master.get(); }
    const MasterType* GetMaster() const { return m_master.get(); }
    TransactionSendForms* GetSendForms() const { return &m_sendForms; }

    // --- Lines ---
    TargType* GetTarget(int32_t n) const;  // 0 the source line; null when there is none
    int32_t GetNumTargets() const { return int32_t(m_lines.size()) - 1; }  // index of the last line
    TransTag* InsertTargs(int32_t index, int32_t count);
    TransTag* DeleteTargs(int32_t index, int32_t count);
    void SwapWithSource(int32_t index);  // that line becomes line 0, and takes over number and write count
    void ResetTargs();                   // all lines count as new, without record numbers
    void MoveToDate(DateType32 date);    // what is due or shipped keeps its distance to the date
    // Place i gets line order[i]. False: that is no order of all lines with the source line first.
    bool ReorderTargets(const int32_t* order, size_t count);

    // Lines 1 to E are expenses, the next I items, then come those of other companies, sales tax last.
    uint16_t GetNumExpenseTargs() const;
    uint16_t GetNumItemTargs() const;
    uint16_t GetNumMETargs() const;
    void SetNumExpenseTargs(uint16_t count);
    void SetNumItemTargs(uint16_t count);
    void SetNumMETargs(uint16_t count);
    // Takes the blank lines out of the first two groups and answers how many. Raising the counts by these
    // numbers puts them back where they were.
    TransTag* CompressTargs(uint16_t* expenses, uint16_t* items);

    // A list record was merged (its heir), deleted (0) or changed (itself). False: the transaction does not
    // name it.
    bool ReplaceElement(const CAbstractEdListElement& old, int32_t recNum);

    bool Names(const CAbstractEdListElement& element) const;

    // --- Locks ---
    bool AcquireTransLock(LockReturnInfoType* info,
                          bool tell);          // for writing; a new transaction's is always granted
    bool AcquireNewViewLocks(TViewType view);  // what a new one of the kind needs
    bool AcquireInternalLocks(LockReturnInfoType* info);  // of the list records that it uses
    const Util::TString& GetRefusedRecord() const { return m_refusedRecord; }  // by the last attempt
    bool IsWriteLocked() const;
    void ReleaseWriteLock();
    void ReleaseInternalLocks();
    void ReleaseTargToLinkLocks();
    void ReleaseAllLocks();

    // --- Storing ---
    // Stores the transaction, which `edit` (or nobody) has in a window, without a transaction object's
    // checks. 0: refused, nothing is stored.
    int32_t Record(TEditTag* edit, int32_t mode = 0, void* unused = nullptr);
    // The same, with more to write in the same database transaction.
    int32_t RecordWith(TEditTag* edit, const std::function<void()>& alongside);
    // Deletes the stored transaction with its links; the object keeps its content.
    bool Delete(TEditTag* edit);

  private:
    friend bool SetTotTargets(TransTag** trans, int32_t lastIndex);
    friend class Recording;
    struct SqueezedLine {
        int32_t place;  // within its group
        std::unique_ptr<TargType> line;
    };
    std::unique_ptr<TargType> NewLine();
    void ClearContent();
    uint16_t Squeeze(int32_t first, uint16_t count, std::vector<SqueezedLine>& out);
    void PutBack(int32_t first, uint16_t count, std::vector<SqueezedLine>& lines);

    const std::unique_ptr<MasterType> m_master;
    mutable TransactionSendForms m_sendForms;
    std::vector<std::unique_ptr<TargType>> m_lines;
    std::vector<SqueezedLine> m_squeezedExpenses, m_squeezedItems;
    TransLock* m_lock = nullptr;
    Util::TString m_refusedRecord;
};

TransTag* NewTrans(FeatureType feature);  // null: no memory
void FreeTrans(TransTag* trans);
// The transaction gets lines 0 to lastIndex: new ones are empty, surplus ones dropped.
bool SetTotTargets(TransTag** trans, int32_t lastIndex);
