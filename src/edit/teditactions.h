#pragma once
// What a user does with the transaction of an edit record as a whole, and whether he may. Everything that is
// refused was told, unless a function says otherwise.

#include "host/ground/base/editrecord.h"
#include "host/ground/base/lockinfo.h"
#include "host/screen/screenengine/formanswers.h"

class CAccnt;
struct FormWinTag;

// --- May it be done? With `tell` the user may be asked and hears of a refusal. ---
bool TEditCanVoid(TEditTag* edit, bool tell);
bool TEditCanVoidTrans(TEditTag* edit, bool tell);  // asks the transaction alone, whatever its kind
bool TEditCanBeMemorized(TEditTag* edit);
bool TEditCanStopPayment(TEditTag* edit);
bool TEditCanSendInquiry(TEditTag* edit);  // about a payment that was made online; tells why not
bool CanSendInquiry(TViewType view, int32_t onlineState, const CAccnt& source);  // the same
bool TEditHasInBoundLinks(TEditTag* edit, bool show, bool copy);  // a copy of it would be linked to others

// --- Doing it ---
LockReturnType DeleteTrans(TEditTag* edit, FormWinTag* window);  // asks first
bool TEditVoidTrans(FormWinTag* window, TEditTag* edit);  // unsaved until recorded; the window may be null
void TEditMemorizeTrans(TEditTag* edit);
void TEditRevert(TEditTag* edit);  // drops unsaved changes
// May the window leave it, and are its changes recorded? The flags are those of TxnOkToEdit.
FormQueryCloseActionType TEditOkToEdit(TEditTag* edit, bool movingOn, bool alwaysAsk, bool movingOnFromNew);
