#pragma once
// The menu commands that all transaction windows share.

#include "host/ground/base/ids.h"
#include "host/ground/base/system.h"

class CAccnt;
class CTransaction;
struct FormWinTag;
struct SetMenuStateTag;

// Before a menu opens: names its items after the kind of transaction and enables those that fit.
void TxnEnableTransCommands(CTransaction* transaction, SetMenuStateTag* state);
void TxnEnableTransCommandsGivenTransName(CTransaction* transaction, SetMenuStateTag* state,
                                          const char* kindName);

// True: the command was dealt with, though it may have ended with a message.
bool TxnDoMenuCommand(int16_t command, FormWinTag* window, CTransaction* transaction, const CAccnt& account);

bool TxnCanSendInquiry(CTransaction* transaction);  // about its online payment; tells why not

// --- For the windows without a form object (src/edit/menucommands.h) ---

// What the transaction of a window offers.
struct TransactionOffers {
    TViewType view;
    const char* kindName;
    const CAccnt& account;
    bool print, newOne, voiding, deletion, memorizing;
    bool notes, accntColour, history, historyReport, journal, accntRegister, otherSide, quickReport;
    bool stopPayment, inquiry;
    bool isNew;
};
void EnableTransactionItems(const TransactionOffers& offers, SetMenuStateTag* state);
