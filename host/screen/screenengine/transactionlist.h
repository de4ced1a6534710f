#pragma once
// A list of stored transactions on a list object: the engine reads and draws it and keeps it up to date, and
// a row can be ticked. It outlives its window; only FOTxlDestroy ends it.
//
//   FOTxlCreate(list, kTxlAlways | kTxlLocksTicked, this, &ListProc, {kTxlTick, kTxlDate, kTxlNumber,
//   kTxlAmount});
//
// The form hands the events of the object to FOTxlMsgHandler; 44 with criteria fills the list.

#include <vector>

#include "host/books/postingkernel/txlist.h"
#include "host/screen/screenengine/records.h"

class TransLock;
struct FOTxlTag;
struct ListObjDrawTag;

enum FOTxDictFieldType : int16_t {
    kTxlTick = 0,
    kTxlDate = 2,
    kTxlType = 5,
    kTxlNumber = 6,
    kTxlName = 10,
    kTxlMemo = 12,
    kTxlAmount = 14,
};
class FOTxListColumn {
  public:
    FOTxListColumn(FOTxDictFieldType field) : m_field(field) {}
    FOTxDictFieldType GetField() const { return m_field; }

  private:
    FOTxDictFieldType m_field;
};

constexpr uint32_t kTxlAlways = 0x20, kTxlLocksTicked = 0x4, kTxlTellsRefusals = 0x8;

// Hears the messages of the list beneath, and of ticked rows that another user deleted or changed: non-zero
// then keeps the engine from telling the user.
using FOTxlListProc = int64_t (*)(FOTxlTag* list, TxListTag* lines, TxListProcMsgTag message, int64_t a,
                                  int64_t b);
constexpr TxListProcMsgTag kTxlTickedDeleted{265}, kTxlTickedChanged{266};

FOTxlTag* FOTxlCreate(FormObjTag* object, uint32_t options, void* refCon, FOTxlListProc procedure,
                      const std::vector<FOTxListColumn>& columns);
void FOTxlDestroy(FOTxlTag* list);  // gives back all locks

// 44: d1 TCritType*, or 0 for the last ones. 43: d1 row; non-zero: it was ticked or unticked.
int64_t FOTxlMsgHandler(FOTxlTag* list, FormObjTag* object, FormEventType event, int64_t d1, int64_t d2);

int32_t FOTxlGetCount(FOTxlTag* list);
bool FOTxlGetCheck(FOTxlTag* list, int32_t row);
uint32_t FOTxlGetRecNum(FOTxlTag* list, int32_t row);  // of the line; 0: there is no such row
TViewType FOTxlGetView(FOTxlTag* list, int32_t row);
// Where the chosen line stands now, also when the window has gone; -1: none is chosen, or it has left the
// list.
int32_t FOTxlGetChosenRow(FOTxlTag* list);

TransLock* FOTxlGetTransLock(FOTxlTag* list, int32_t row);  // null without one
void FOTxlReleaseTransLock(FOTxlTag* list, int32_t row);

// --- For the engine ---
void FOTxlDraw(FOTxlTag* list, ListObjDrawTag& part);
void FOTxlChoose(FOTxlTag* list, int32_t row);
void FOTxlObjectGone(FOTxlTag* list);
