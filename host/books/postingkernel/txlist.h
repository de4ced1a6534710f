#pragma once
// Live lists of stored lines. Whoever opens one hears of every line that its criteria let in before
// CreateTxList returns, and from then on of each that comes, goes or changes, in this program or another.
// A change elsewhere costs a list the rows of that transaction, not a walk through all.
//
// Rows stand as the sort bag says, else as the criteria's sort kind, then by date and record number. Once the
// owner has sorted them by keys of its own, changed rows stay where they are and new ones come last.

#include <cstdint>
#include <cstdlib>
#include <memory>
#include <set>
#include <unordered_map>
#include <vector>

#include "host/books/commonkit/criteria.h"
#include "host/books/hostservices/appmsg.h"
#include "host/books/postingkernel/lineorder.h"
#include "host/ground/base/ids.h"
#include "host/ground/base/notify.h"
#include "host/ground/base/system.h"
#include "host/ground/baseruntime/baltype.h"

class TargType;
struct CNotifyDataTransChanged;
struct TxListTag;

// With a line come its TxUpdateTag and the number of its transaction.
enum TxListProcMsgTag : int32_t {
    kTxListBegins = 1,
    kTxListRebuild = 4,  // never sent: a list keeps itself up to date
    kTxListAdded = 257,
    kTxListRemoved = 258,  // it does not count any more, and its row is freed next
    kTxListChanged = 259,
    kTxListFilled = 261,    // one line of those that were there already
    kTxListFreeRow = 263,   // the second value is the row
    kTxListNewRow = 264,    // likewise
    kTxListSetUp = 268,     // which fields are wanted: a line always comes whole
    kTxListSetUpToo = 270,  // the same
};
using TxListProc = int64_t (*)(TxListTag* list, TxListProcMsgTag message, int64_t a, int64_t b);

struct TxUpdateTag {
    uint32_t index;               // of the row
    TargType *oldLine, *newLine;  // null when there is none
    uint32_t recNum;              // of the line
    TViewType view;
    BalType amount;  // in the transaction's currency
    uint32_t flags;
};

// Every row begins with this; what its owner keeps there besides follows.
struct ItemInTxListTag {
    uint32_t recNum;  // of the line
    BalType amount;
    TViewType view;
    uint32_t masterRecNum;
    int32_t writeCount;
    BalType sortAmount;
};

struct ObjTxlItemTag : ItemInTxListTag {
    void* object;  // the owner's
};

struct TxListTag : private CNotify<CNotifyDataTransChanged> {
    explicit TxListTag(void* owner = nullptr);
    ~TxListTag();

    int32_t GetCount() const { return int32_t(m_rows.size()); }
    void* GetRow(int32_t index) const;             // null: there is none
    int32_t IndexOf(uint32_t line) const;          // -1: it has no row
    const TargType* GetLine(int32_t index) const;  // as the list last read it; null: there is none
    TCritType* GetCrit() { return &m_criteria; }

    // For the next SortTxList, by the criteria's sort kind. Due date: first, then second. Discount date:
    // second, then first. Name: the name with the number `second`, then first. Amount: the row's sortAmount,
    // then first. Number: the text at the address `second`, then first.
    void SetSortKeys(int32_t index, int64_t first, int64_t second);

    int32_t GetItemWriteCount(int32_t index) const;  // for TransLock::AcquireLock
    bool CheckItemForChange(int32_t index) const;    // somebody has changed or deleted it since it was read

    void* refCon;  // the object that hears of its changes
    uint32_t flags = 0;

  private:
    friend HRESULT CreateTxList(TCritType*, TxListProc, TxListProc, TxListProc, void*, int16_t, int32_t,
                                TxListTag**, CTxGenericSortBag*, int32_t, void*);
    friend void CloseTxList(TxListTag* list);
    friend void TxListLock(TxListTag* list);
    friend void TxListUnlock(TxListTag* list);
    friend bool IsTxListLocked(TxListTag* list);
    friend HRESULT SortTxList(TxListTag* list);
    friend void InvertTxList(TxListTag* list);
    friend void TellLiveLists(const std::set<uint32_t>& masters);
    struct Row;

    void Notify(const CNotifyDataTransChanged* data) override;
    void Fill();
    void CatchUp();
    void Follow(uint32_t master);
    void Tell(TxListProcMsgTag message, int64_t a = 0, int64_t b = 0);
    bool Admits(TxListProcMsgTag message, TxUpdateTag& update);
    std::vector<std::unique_ptr<Row>> ReadRows() const;
    void Add(TxListProcMsgTag message, std::unique_ptr<Row> made);
    void Change(Row& row, TargType& line);
    void Remove(Row& row);
    void Place(std::unique_ptr<Row> row);
    std::unique_ptr<Row> TakeOut(Row& row);
    void Renumber(size_t from);

    TCritType m_criteria;
    TxListProc m_proc = nullptr, m_filter = nullptr, m_aux = nullptr;
    int16_t m_rowSize = 0;
    CTxGenericSortBag m_order;
    bool m_isSortedByOwner = false;
    std::vector<std::unique_ptr<Row>> m_rows;
    std::unordered_map<uint32_t, Row*> m_byLine;
    std::unordered_multimap<uint32_t, Row*> m_byMaster;
    std::set<uint32_t> m_changed;  // transactions that the rows do not show yet
    int32_t m_locks = 0;
    bool m_isTelling = false, m_isClosed = false;
};

// Either filter may keep a line out by answering 0, and may alter the line and the amount that `proc` gets.
// Counting needs no procedure. Negative: failed, and there is no list.
HRESULT CreateTxList(TCritType* criteria, TxListProc proc, TxListProc filter, TxListProc aux, void* refCon,
                     int16_t rowSize, int32_t options, TxListTag** list, CTxGenericSortBag* sort,
                     int32_t one = 1, void* unused = nullptr);
void CloseTxList(TxListTag* list);  // also from one of its own messages
void* TxListGetRefCon(TxListTag* list);

// Counted. While it is locked a list is silent and keeps its rows; it catches up at the last unlock.
void TxListLock(TxListTag* list);
void TxListUnlock(TxListTag* list);
bool IsTxListLocked(TxListTag* list);

HRESULT SortTxList(TxListTag* list);  // by the criteria's sort kind, and the keys that were set
void InvertTxList(TxListTag* list);

// Every list of this program reads these transactions anew.
void TellLiveLists(const std::set<uint32_t>& masters);

// Made with `new` when a lock has shown that a row is out of date: every list of this program reads it anew.
class PostMUTargChanged : public AppMsg {
  public:
    PostMUTargChanged(uint32_t line, TViewType) : m_line(line) {}
    void ProcessMsg() override;

  private:
    uint32_t m_line;
};
class PostMUTargDeleted : public PostMUTargChanged {
  public:
    explicit PostMUTargDeleted(uint32_t line) : PostMUTargChanged(line, TVIEW_ANY) {}
};
