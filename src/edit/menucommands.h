#pragma once
// The transaction menu of a window that edits through an edit record: what its entries do, which of them are
// offered, and what Enter and the buttons do while a new transaction still stands as it was filled in. The
// windows with a form object (src/framework/transactionmenu.h) share the entries that need nothing else.

#include "host/ground/base/editrecord.h"
#include "host/screen/screenengine/formanswers.h"

class CAccnt;
struct FormWinTag;
struct KeyEvenInfoTag;
struct SetMenuStateTag;

enum TransactionMenuCommand : int16_t {
    kMenuPrint = 107,
    kMenuRevert = 121,
    kMenuPaste = 127,
    kMenuEditLine = 129,
    kMenuNewTransaction = 133,
    kMenuDelete = 135,
    kMenuMemorize = 137,
    kMenuNotes = 139,
    kMenuAccntColour = 141,
    kMenuHistory = 143,
    kMenuReconcile = 183,
    kMenuRegister = 185,
    kMenuAboutKind = 197,
    kMenuFind = 311,
    kMenuQuickReport = 315,
    kMenuVoid = 329,
    kMenuOtherSide = 387,
    kMenuCopy = 393,
    kMenuJournal = 401,
    kMenuHistoryReport = 479,
    kMenuClearClasses = 665,
    kMenuStopPayment = 703,
    kMenuInquiry = 769,
    kMenuRefresh = 875,
};

// True: handled. After false the program's own entry of that number runs.
bool TEditDoMenuCommand(int16_t command, FormWinTag* window, TEditTag* edit, const CAccnt& account);
// The entries that do the same in every transaction window.
bool DoSharedMenuCommand(int16_t command, FormWinTag* window, TEditTag* edit, const CAccnt& account);
bool ShowTransactionHistory(FormWinTag* window, TEditTag* edit);  // false: there is none, and the user knows

void TEditEnableTransCommands(TEditTag* edit, SetMenuStateTag* state);

void TEditDoTransHistoryReport(uint32_t master, TViewType view);
bool TEditDoTransJournal(uint32_t line, TViewType view);  // true: a window shows it

bool TEditHandleKey(FormWinTag* window, KeyEvenInfoTag* key);  // true: consumed
ResetObjType TEditHandleResetObj(TEditTag* edit, int16_t objId, ResetActionStateType state);
ResetObjType TEditHandleNavBarResetObj(TEditTag* edit, const char* command, ResetActionStateType state);
