#pragma once
// What an open window does by default when something changed elsewhere, also in the window itself: its
// transaction was saved or deleted, a list record changed, an item has other accounts.

struct CNotifyDataEdListElementForUI;
struct CNotifyDataItemAccntChanged;
struct CNotifyDataTransChanged;
class CTransaction;
struct FormWinTag;

// True: the window shows the stored transaction anew, closes or moves on. One in which something was typed
// keeps that, and takes up the rest.
bool TxnDefTransOnNotify(FormWinTag* window, CTransaction* transaction, const CNotifyDataTransChanged* data);
bool TxnDefEdListOnNotify(FormWinTag* window, CTransaction* transaction,
                          const CNotifyDataEdListElementForUI* data);  // true: a merge, shown already
// Another program has deleted a record that stands among what somebody has typed here. The window doesn't
// hear of it: he keeps his lines, and the save tells him what is missing.
bool NamesDeleted(const CTransaction* transaction, const CNotifyDataEdListElementForUI& data);
void TxnDefItemAccntOnNotify(CTransaction* transaction, const CNotifyDataItemAccntChanged* data);
