#pragma once
// The numbers of all that is written on a bank account's checks: whoever prints one asks here.

#include <cstdint>

class CAccnt;

// By another transaction than `except`. A number without a digit never is.
bool IsCheckNumberUsed(const CAccnt& bank, const char* number, uint32_t except = 0);
void GoToNextCheckNumber(const CAccnt& bank, char (&number)[21]);  // the next free one after it
