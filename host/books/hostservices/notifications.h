#pragma once
// What the host tells everybody with CNotify<T>::NotifyAll, at once and on the same thread. The window that
// caused a change hears of it too. Changes of list records: host/books/recordelements/edlistnotify.h.

#include <cstdint>

#include "host/ground/base/ids.h"
#include "host/ground/base/notify.h"
#include "host/ground/base/tstring.h"

class CAccnt;
class CItem;
class PrefsTag;
class TargType;
class TransTag;
struct TEditTag;

// A saved transaction is told with 4, then 0 (new) or 2 and 3 (stored before), then 8; a change or void
// begins with 13. A deletion is 13, 6 and, when the transaction has gone, 1.
enum TransChangeKind : int32_t {
    kTransStored = 0,
    kTransDeleted = 1,
    kTransChanged = 2,
    kTransChangedToo = 3,  // the same, right after 2
    kTransRecording = 4,
    kTransDeleting = 6,
    kTransTouched = 7,  // by another part of the program: order status, print flag
    kTransRecorded = 8,
    kTransChanging = 13,  // or deleting
    kTransPrinted = 17,   // or a paycheck or liability check was saved; sent by the forms, other fields 0
};
struct CNotifyDataTransChanged {
    int32_t kind = kTransStored;
    // The changed transaction's own edit record. Null when it changed without one, above all along with
    // another transaction (a bill that was paid), and always with kTransDeleted: a window passes over its own
    // record.
    TEditTag* edit = nullptr;
    TransTag* trans = nullptr;     // as it is now
    TransTag* previous = nullptr;  // as it was; kinds 2 and 3, else null
    uint32_t recNum = 0;           // of the master
    TViewType view = TVIEW_ANY;
};

struct CNotifyInitMod {};  // once, after the libraries are loaded and before the first window

struct CNotifyDataOpenSystem {};     // a company is open
struct CNotifyKXCloseAllWindows {};  // it is about to close: hidden windows now really go
struct CNotifyDataCloseSystem {};

struct CNotifyDataPrefsChanged {
    PrefsTag* before = nullptr;  // complete copies; null counts as a full change
    PrefsTag* after = nullptr;
};
struct CNotifyDataItemAccntChanged {
    static constexpr uint8_t kIncome = 1, kExpense = 2;
    const CItem* item = nullptr;
    uint8_t flags = 0;  // which of its accounts is another one now
    const CAccnt *account = nullptr, *before = nullptr;
};
struct CNotifyDataItemHistTargChanged {
    const TargType* line = nullptr;
    int32_t kind = 0;
};
struct CNotifyDataAccntBalChanged {  // after each posting, once an account
    const CAccnt* account = nullptr;
};
struct CNotifyDataAccntColorChanged {
    const CAccnt* account = nullptr;
};
struct CNotifyDataPasswordLevelChange {};  // the user's rights
struct CNotifyDataCustFieldChanged {};     // definitions of custom fields
struct CNotifyDataReimbAccntChanged {      // account of billable costs; passed on unread
    intptr_t element = 0, before = 0, after = 0;
};
struct CNotifyDataSendBatch {  // by the forms
    int32_t phase = 0;         // 0 a batch is about to open, 1 opened
};
struct CNotifyPaymentsIdentitySetup {  // by the forms
    Util::TString source;
};
