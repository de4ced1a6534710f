#pragma once
// Account registers: opening one, and what the forms need of one that is open.

#include "host/services/ledgerviews/ledgerviews_functionsinterface.h"
#include "src/framework/deferredfactory.h"

using LedgerViews_Functions = Util::BasicProxyWithDeferredFactory<LedgerViews_FunctionsInterface>;
LedgerViews_Functions& GetLedgerViewsFunctions();

// --- Opening ---
HWND LedgerViewsGoToRegister(const CAccnt& account, const TargType& line, uint8_t fromForm, uint8_t one,
                             uint16_t zero, int64_t data);
int32_t LedgerViewsGetRegisterProc(uint32_t zero, uint8_t one, uint32_t last);  // for FindRegisterWindow
HWND LedgerViewsEditTransCustomerRegister(TViewType view, const CName& customer);
HWND LedgerViewsEditStatementCharge(const CAccnt& account, int64_t zero, const TargType& line, int64_t data,
                                    uint32_t one);
HWND LedgerViewsOpenStatementCharges(TEditTag* record);

// --- On an open register; `data` is that of its form manager ---
TEditTag* LedgerViewsGetExpenseTableState(void* data, int64_t zero);
FormWinTag* LedgerViewsGetExpenseTableOwner(void* data);
bool LedgerViewsTakesSignOfFirstLine(void* data);
uint8_t LedgerViewsCheckExpenseRow(TEditTag* record, int64_t zero);
int64_t LedgerViewsAddExpensesRegister(FormWinTag* window);
