#pragma once
// The edit record: one transaction in a window. It holds the transaction as it is being edited and as it was
// loaded, its kind, its locks, and the transaction object built on it; record and object are two faces of one
// thing. Windows hand it to the opener that takes it over; src/edit makes, fills, copies and frees it.

#include "host/ground/base/ids.h"
#include "host/ground/base/system.h"
#include "host/ground/baseruntime/baltype.h"

class CMTrans;
class CName;
class CTransaction;
class EdListWriteLock;
class MenuInfo;
class TEditInitValueInfo;
class TransTag;
struct PostEditHandlerList;
struct TxListTag;

enum TEditTypeType : int32_t {
    kEditNew = 0,
    kEditStored = 1,
    kEditDeletedElsewhere = 2,  // while a window showed it
};

enum TEditCopyAction : int32_t {
    kCopyPlain = 0,
    kCopyTakeLock = 1,  // and take over the source's lock
    kCopyIndependent = 2,
};

// The flag words of a record. Bits without a name belong to whoever sets them.
struct TEditBits {
    uint32_t word1 = 0, word2 = 0, word3 = 0;

    // Word 1
    static constexpr uint32_t kSkipNextFill = 0x800;  // the next fill leaves the buffers as they are
    static constexpr uint32_t kChanged = 0x8000;
    static constexpr uint32_t kCopied = 0x40000;  // the buffers hold a copy of another record
    static constexpr uint32_t kAmountFollowsLines = 0x01000000;
    static constexpr uint32_t kAutomaticNumber = 0x02000000;  // nobody typed the document number
    static constexpr uint32_t kKeptByClear = 0x40800000;

    // Word 2
    static constexpr uint32_t kOnlyPrintFlag = 0x2;  // only the to-be-printed flag was changed
    static constexpr uint32_t kIgnoreChanges = 0x4;  // of other windows and users

    // Word 3
    static constexpr uint32_t kLockedForEditing = 0x200;
    static constexpr uint32_t kNoNewPostEditHandlers = 0x400;
    static constexpr uint32_t kLockingCopy = 0x20000;  // the lock is taken over from a copy
};

struct TEditTag {
    TransTag* t = nullptr;     // being edited; owned
    TransTag* oldT = nullptr;  // as loaded or last filled; owned
    TEditTypeType type = kEditNew;
    TViewType view = TVIEW_ANY;
    TViewType savedView = TVIEW_ANY;  // when the buffer was last filled
    EdListWriteLock* refundLock = nullptr;
    BalType lineTotal;                    // of the lines before the receipt lines
    BalType receiptTotal;                 // of the receipt lines
    EdListWriteLock* nameLock = nullptr;  // customer to whom an estimate is being moved
    TEditBits bits;
    int32_t confirmMode = 0;       // 2: locking asks nothing
    uint16_t* newToOld = nullptr;  // line maps, blocks of the memory manager
    uint16_t* oldToNew = nullptr;
    TxListTag* txList = nullptr;
    MenuInfo* menuInfo = nullptr;
    TEditInitValueInfo* initValues = nullptr;
    CMTrans* memTrans = nullptr;
    PostEditHandlerList* postEditHandlers = nullptr;
    CTransaction* transaction = nullptr;  // owns the record when set
    uint32_t checkedActions = 0;          // bit n: action n passed the full permission check

    TViewType GetView() const { return view; }
    void SetView(TViewType newView) { view = newView; }

    // Of an estimate that moves to another customer: the lock on the new one, while the record names the old.
    bool ExtractEstimateNameLock(CName& customer);
    void ApplyEstimateNameLock();
    void ReleaseEstimateNameLock();
};
