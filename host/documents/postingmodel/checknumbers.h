#pragma once
// Who has a document number already, above all those of a bank account's checks: whoever prints one asks
// here.

#include <cstdint>

#include "host/ground/base/ids.h"
#include "host/ground/base/tstring.h"

class CAccnt;

// The transaction that has it, among those that are numbered with this kind; 0: it is free, or has no digit.
// `account` 0: on any; `payee` 0: of anybody.
uint32_t FindNumberHolder(const char* number, TViewType view, uint32_t except, int32_t account,
                          int32_t payee);

// By another transaction than `except`. A number without a digit never is.
bool IsCheckNumberUsed(const CAccnt& bank, const char* number, uint32_t except = 0);
// The next free one after it; that of `except` counts as free, and none that was ever printed: a spoiled or
// lost check may still reach the bank.
void GoToNextCheckNumber(const CAccnt& bank, char (&number)[21], uint32_t except = 0);

constexpr int16_t kCheckPrintingLock = 8;            // a feature lock, whose key is the account
Util::TString WhoPrintsFrom(const CAccnt& account);  // another user; empty: nobody

// On paper, whatever becomes of its check.
void KeepPrintedNumber(const CAccnt& bank, const char* number);
void ForgetPrintedNumber(const CAccnt& bank, const char* number);  // it didn't get there
