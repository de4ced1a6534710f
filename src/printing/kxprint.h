#pragma once
// Printing checks, as the windows ask for it, and the locks that whoever prints from an account holds.

#include "host/books/commonkit/locks.h"

class CAccnt;
struct FormWinTag;
struct TEditTag;

constexpr HRESULT kErrNotSavedForPrint = HRESULT(0x80040507);

// All that wait for it on the account.
void PrintChecks(const CAccnt& account);
void PrintPayChecks(const CAccnt& account);
// The one that a window shows, whose locks the caller holds. True: it was printed, and has its number.
bool PrintOneCheck(FormWinTag* window, TEditTag* edit);
bool PrintCheckFromEditTag(TEditTag* edit);  // a paycheck

void WarnReorderChecks(int64_t lastNumber, const CAccnt& account);  // when few blank ones are left

// One user at a time prints from an account, and nobody changes it meanwhile.
CFeatureLock FeatureLockAccountForPrinting(const CAccnt& account, bool tell);
bool WriteLockAccountForPrinting(CAccnt* account, bool tell);
