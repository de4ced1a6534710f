#pragma once
// A credit as the tables of the discounts-and-credits window show it. A row is a plain value, and its copies
// name the same locks: whoever keeps the rows gives the temporary ones back.

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"
#include "host/ground/baseruntime/baltype.h"

class TargType;
class TransLock;

struct CreditsTableTag {
    uint32_t recNum = 0, masterRecNum = 0;  // its line on receivables or payables, its transaction
    TViewType view = TVIEW_ANY;
    DateType32 date;
    Util::TString creditNumber, type;
    CName job;
    BalType openAmount;  // what it has to give, before any link of the window's list
    BalType creditAmount = refBalEmptyDollar(), amountToUse = refBalEmptyDollar(),
            creditBalance = refBalEmptyDollar();
    bool isPrepayment = false;
    uint8_t use = 0;
    TransLock* lock = nullptr;  // that the caller's list held already
    TransLock* tempLock = nullptr;

    void InitCreditItem(const TargType& line);
    int32_t AcquireTempLock();  // a LockReturnType; granted at once when it has either lock
    void ReleaseTempLock();
};
