#pragma once
// A list of stored transactions on a list object: the engine reads and draws it and keeps it up to date, and
// a row can be ticked. It outlives its window; only FOTxlDestroy ends it.
//
//   FOTxlCreate(list, kTxlAlways | kTxlLocksTicked, this, &ListProc, {kTxlTick, kTxlDate, kTxlNumber,
//   kTxlAmount});
//
// The form hands the events of the object to FOTxlMsgHandler; 44 with criteria fills the list. A `row` is
// the index of a line in the list beneath; only the object and its events also count the titles of groups.

#include <vector>

#include "host/books/postingkernel/txlist.h"
#include "host/ground/base/lockinfo.h"
#include "host/screen/screenengine/records.h"

class CCurrency;
class TransLock;
struct FOTxlTag;
struct ListObjDrawTag;

enum FOTxDictFieldType : int16_t {
    kTxlTick = 0,
    kTxlDate = 2,
    kTxlTime = 3,  // when it was entered
    kTxlType = 5,
    kTxlNumber = 6,
    kTxlDueDate = 7,
    kTxlDocument = 8,  // the number again, under a title of the form's
    kTxlPayMeth = 9,
    kTxlName = 10,
    kTxlAccount = 11,
    kTxlMemo = 12,
    kTxlTemplate = 13,
    kTxlAmount = 14,
    kTxlHomeAmount = 29,
    kTxlForeignAmount = 32,
    kTxlCurrency = 33,
    kTxlItem = 34,
    kTxlQuantity = 35,
    kTxlAccountAmount = 36,  // in the account's currency
};
class FOTxListColumn {
  public:
    FOTxListColumn(FOTxDictFieldType field) : m_field(field) {}
    FOTxDictFieldType GetField() const { return m_field; }

  private:
    FOTxDictFieldType m_field;
};

// Makes the text of a column's cells in place of the list.
class TxListFormattingRules {
  public:
    virtual ~TxListFormattingRules() = default;
    virtual Util::TString Format(FOTxDictFieldType field, const TargType& line) const = 0;
};
// An amount with its sign, or with the opposite one. Without it kTxlAmount shows none.
class TxListBalTypeSignFormattingRules : public TxListFormattingRules {
  public:
    explicit TxListBalTypeSignFormattingRules(bool reversed) : m_isReversed(reversed) {}
    Util::TString Format(FOTxDictFieldType field, const TargType& line) const override;

  private:
    bool m_isReversed;
};

constexpr uint32_t kTxlAlways = 0x20, kTxlLocksTicked = 0x4, kTxlTellsRefusals = 0x8,
                   kTxlColoursTicked = 0x800;

// Hears the messages of the list beneath, and of ticked rows that another user deleted or changed: non-zero
// then keeps the engine from telling the user.
using FOTxlListProc = int64_t (*)(FOTxlTag* list, TxListTag* lines, TxListProcMsgTag message, int64_t a,
                                  int64_t b);
constexpr TxListProcMsgTag kTxlTickedDeleted{265}, kTxlTickedChanged{266};

FOTxlTag* FOTxlCreate(FormObjTag* object, uint32_t options, void* refCon, FOTxlListProc procedure,
                      const std::vector<FOTxListColumn>& columns);
void FOTxlDestroy(FOTxlTag* list);  // gives back all locks

void* FOTxlGetRefCon(FOTxlTag* list);
void FOTxlSetOption(FOTxlTag* list, uint32_t option, bool on);

// 44: d1 TCritType*, or 0 for the last ones, d2 CTxGenericSortBag* or 0; no row is ticked afterwards.
// 43: d1 row of the object; non-zero: it was ticked or unticked.
int64_t FOTxlMsgHandler(FOTxlTag* list, FormObjTag* object, FormEventType event, int64_t d1, int64_t d2);

// --- Before it is filled ---
// Gets kTxListFilled, the index and the number of each line, also of those that come later: 0 keeps it out.
void FOTxlSetClientFilterProc(FOTxlTag* list, TxListProc filter);
// Is asked before a person ticks or unticks a row: non-zero refuses.
constexpr int16_t kTxlChecks = 0, kTxlUnchecks = 1;
using FOTxlClientProc = int64_t (*)(FOTxlTag* list, int16_t message, int32_t row);
void FOTxlSetClientProc(FOTxlTag* list, FOTxlClientProc procedure);
// Lines with the same key stand together under a title; those with an empty one come last.
struct FOTxlGroup {
    Util::TString key, title;
};
void FOTxlSetGroup(FOTxlTag* list, FOTxlGroup (*groupOf)(const TargType& line));

// --- Columns ---
void FOTxlSetColTitle(FOTxlTag* list, FOTxDictFieldType field, const char* title);
void FOTxlSetColWidth(FOTxlTag* list, FOTxDictFieldType field, int16_t width);
void FOTxlSetFormattingRules(FOTxlTag* list, FOTxDictFieldType field, TxListFormattingRules* taken);
void FOTxlShowSort(FOTxlTag* list, FOTxDictFieldType field, bool descending);  // marks its title

// --- Rows ---
TxListTag* FOTxlGetTxListHandle(FOTxlTag* list);  // null before the first filling
int32_t FOTxlGetCount(FOTxlTag* list);
constexpr int32_t kTxlGroupTitle = -1;
int32_t FOTxlGetItemFromRow(FOTxlTag* list, int32_t rowOfObject);
uint32_t FOTxlGetRecNum(FOTxlTag* list, int32_t row);  // of the line; 0: there is no such row
uint32_t FOTxlGetMasterRecNum(FOTxlTag* list, int32_t row);
TViewType FOTxlGetView(FOTxlTag* list, int32_t row);
BalType FOTxlGetAmount(FOTxlTag* list, int32_t row);  // both with the stored sign
BalType FOTxlGetForeignAmount(FOTxlTag* list, int32_t row);
CCurrency FOTxlGetCurrency(FOTxlTag* list);  // of all ticked rows; not valid when they differ
// Where the chosen line stands now, also when the window has gone; -1: none is chosen, or it has left the
// list.
int32_t FOTxlGetChosenRow(FOTxlTag* list);

// --- Ticks and locks ---
bool FOTxlGetCheck(FOTxlTag* list, int32_t row);
int32_t FOTxlGetSelectedCount(FOTxlTag* list);
void FOTxlSetCheck(FOTxlTag* list, int32_t row, bool on, bool redraw);  // the tick alone, not its lock
bool FOTxlToggle(FOTxlTag* list, int32_t row);                          // as a click does; false: refused
bool FOTxlAcquireTransLock(FOTxlTag* list, int32_t row, int16_t message, LockReturnInfoType* result,
                           bool tell);
TransLock* FOTxlGetTransLock(FOTxlTag* list, int32_t row);             // null without one
void FOTxlSetTransLock(FOTxlTag* list, int32_t row, TransLock* lock);  // takes a reference of its own
void FOTxlReleaseTransLock(FOTxlTag* list, int32_t row);

// --- For the engine ---
int32_t FOTxlGetObjectRows(FOTxlTag* list);
int32_t FOTxlGetChosenObjectRow(FOTxlTag* list);
FOTxDictFieldType FOTxlFieldAt(FOTxlTag* list, int32_t x);
std::vector<std::pair<FOTxDictFieldType, Util::TString>> FOTxlGetTitles(FOTxlTag* list);
void FOTxlDraw(FOTxlTag* list, ListObjDrawTag& part);
void FOTxlChoose(FOTxlTag* list, int32_t rowOfObject);
void FOTxlObjectGone(FOTxlTag* list);
