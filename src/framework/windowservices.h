#pragma once
// What other windows and libraries ask about transaction windows from outside.

#include <cstdint>

#include "host/ground/base/ids.h"

class CTransaction;
struct FormMgrTag;

// The home screen's form manager; `home` stays as it is while none is open.
void GetHomeScreenHandle(FormMgrTag*& home);

uint8_t TxnUtilBringTabrixToTop(TViewType view);  // 1: a window of that kind is open, and in front now

// Cards are charged in US dollars. 0: the user was told that this payment can't go on.
uint8_t ProcessCCPaymentForNONUSDCurrency(CTransaction* transaction);
