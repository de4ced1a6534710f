#pragma once
// Calls of the account registers.

#include "host/ledgerviews/ledgerviews_functionsinterface.h"

HWND LedgerViewsGoToRegister(const CAccnt& account, const TargType& line, uint8_t fromForm, uint8_t one,
                             uint16_t zero, int64_t data);
HWND LedgerViewsEditStatementCharge(const CAccnt& account, int64_t zero, const TargType& line, int64_t data,
                                    uint32_t one);
HWND LedgerViewsOpenStatementCharges(TEditTag* record);
int32_t LedgerViewsGetRegisterProc(uint32_t zero, uint8_t one, uint32_t last);
HWND LedgerViewsEditTransCustomerRegister(TViewType view, const CName& customer);
