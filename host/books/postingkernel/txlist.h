#pragma once
// Live lists of stored lines. Whoever opens one hears of every line that its criteria let in before
// CreateTxList returns, and from then on of each that comes, goes or changes, in this program or another.
// Rows stand by date, then by record number.
//
// Of the criteria those count that linequery.cpp has a row for; the others let everything in.

#include <cstdint>
#include <cstdlib>
#include <memory>
#include <vector>

#include "host/books/commonkit/criteria.h"
#include "host/ground/base/ids.h"
#include "host/ground/base/notify.h"
#include "host/ground/base/system.h"
#include "host/ground/baseruntime/baltype.h"

class CTxGenericSortBag;
class TargType;
class TransTag;
struct CNotifyDataTransChanged;
struct TxListTag;

// With a line come its TxUpdateTag and the number of its transaction.
enum TxListProcMsgTag : int32_t {
    kTxListBegins = 1,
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
    BalType amount;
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

struct TxListTag : private CNotify<CNotifyDataTransChanged> {
    explicit TxListTag(void* owner = nullptr) : refCon(owner) {}

    int32_t GetCount() const { return int32_t(m_rows.size()); }
    int32_t GetRowSize() const { return m_rowSize; }
    void* GetRow(int32_t index) const;  // null: there is none
    TCritType* GetCrit() { return &m_criteria; }

    void* refCon;  // the object that hears of its changes

  private:
    friend HRESULT CreateTxList(TCritType*, TxListProc, TxListProc, TxListProc, void*, int16_t, int32_t,
                                TxListTag**, CTxGenericSortBag*, int32_t, void*);
    friend void CloseTxList(TxListTag* list);
    struct FreeMemory {
        void operator()(void* memory) const { std::free(memory); }
    };
    struct Row {
        uint32_t date = 0;
        std::unique_ptr<ItemInTxListTag, FreeMemory> item;
    };

    void Notify(const CNotifyDataTransChanged* data) override;
    void Fill();
    void Tell(TxListProcMsgTag message, int64_t a = 0, int64_t b = 0);
    void Add(TxListProcMsgTag message, const TargType& line);
    void Change(size_t index, TargType* before, const TargType& line);
    void Remove(size_t index, TargType* before);
    size_t Place(Row row, const TargType& line);  // its index
    size_t IndexOf(uint32_t line) const;          // the count: it has no row

    TCritType m_criteria;
    TxListProc m_proc = nullptr, m_filter = nullptr, m_aux = nullptr;
    int16_t m_rowSize = 0;
    std::vector<Row> m_rows;
};

// Either filter may keep a line out by answering 0. Counting needs no procedure. Negative: failed, and there
// is no list.
HRESULT CreateTxList(TCritType* criteria, TxListProc proc, TxListProc filter, TxListProc aux, void* refCon,
                     int16_t rowSize, int32_t options, TxListTag** list, CTxGenericSortBag* sort,
                     int32_t one = 1, void* unused = nullptr);
void CloseTxList(TxListTag* list);
void* TxListGetRefCon(TxListTag* list);
bool TxListTargRead(TxListTag* list, int32_t row, TargType& line);  // false: it is gone
