#pragma once
// How a window that edits a transaction through an edit record alone follows what changes elsewhere: merged,
// changed and deleted list records, and the same transaction saved by somebody else.

#include "host/ground/base/editrecord.h"

struct CNotifyDataEdListElementForUI;
struct CNotifyDataItemAccntChanged;
struct CNotifyDataTransChanged;
struct FormWinTag;

// A merge: both buffers name the new element, so it is no change by the user. True: it was one.
bool TEditDefEdListOnNotify(FormWinTag* window, TEditTag* edit, const CNotifyDataEdListElementForUI* data);
void TEditDefItemAccntOnNotify(TEditTag* edit, const CNotifyDataItemAccntChanged* data);
// 1: the window closes, moves on or was restarted.
uint8_t TEditDefTransOnNotify(FormWinTag* window, TEditTag* edit, const CNotifyDataTransChanged* data);

// For the window's line table: does a line use the element? Deleted: the lines no longer name it.
bool TEditEdListChanged(FormWinTag* window, int16_t table, TEditTag* edit,
                        const CNotifyDataEdListElementForUI* data);
void TEditEdListDeleted(FormWinTag* window, int16_t table, TEditTag* edit,
                        const CNotifyDataEdListElementForUI* data);
