#pragma once
// What the entries of the transaction menu do that need no more than the edit record. The others, and what is
// offered, stand in src/framework/transactionmenu.h.

#include "host/ground/base/editrecord.h"

class CAccnt;
struct FormWinTag;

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
    kMenuStopPayment = 703,
    kMenuInquiry = 769,
    kMenuRefresh = 875,
};

// True: handled. After false the program's own entry of that number runs.
bool DoSharedMenuCommand(int16_t command, FormWinTag* window, TEditTag* edit, const CAccnt& account);
bool ShowTransactionHistory(FormWinTag* window, TEditTag* edit);  // false: there is none, and the user knows

void TEditDoTransHistoryReport(uint32_t master, TViewType view);
bool TEditDoTransJournal(uint32_t line, TViewType view);  // true: a window shows it
