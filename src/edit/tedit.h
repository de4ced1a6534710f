#pragma once
// Making, filling, locking, copying and freeing edit records (host/ground/base/editrecord.h). A window makes
// its record when it opens, fills it for every transaction that it shows, and frees it when it goes.

#include <memory>

#include "host/ground/base/editrecord.h"
#include "host/ground/base/lockinfo.h"

class CAccnt;
class TransLock;
class TXNConfirm;
struct FormWinTag;

TEditTag* AllocTEdit(FeatureType feature);  // empty; null: no memory
void FreeTEdit(TEditTag* edit);             // with its transaction object, locks and all else that it owns

// A stored transaction, or a new one with its date and source account. Without `source` a new transaction
// keeps the account of the one shown before. False: it cannot be read, or the kind needs an account and has
// none.
bool FillTEditBuffer(uint32_t recNum, TEditTag* edit, TEditTypeType type, uint8_t isNew, CAccnt* source,
                     TViewType view, int32_t readOption);
// The transaction whose lock the caller holds; the record then is locked for editing too.
bool FillTEditBufferWithLock(TransLock* lock, TEditTag* edit, TEditTypeType type, uint8_t isNew,
                             TViewType view);

// Both tell the user why they refuse.
bool LockTEditForEditing(TEditTag* edit, FormWinTag* window);
bool LockTEditForEditingInfo(TEditTag* edit, FormWinTag* window, LockReturnInfoType* info);

bool TEditCopy(TEditTag* to, TEditTag* from, TEditCopyAction action);  // always true
void TEditClearBuffer(TEditTag* edit);  // empties it, but keeps the kind and the source account

// The record's transaction object, made when there is none. Null: the kind has none; `confirm` is gone then.
CTransaction* TEditGetTransaction(TEditTag* edit, std::unique_ptr<TXNConfirm> confirm);

// Which line of the loaded transaction each edited one came from, and back, into newToOld and oldToNew.
constexpr uint16_t kNoCounterpart = 32000;
HRESULT SetupNewToOldArray(TEditTag* edit);
