#pragma once
// Whether the company has payroll, and its commands. The product has no windows for payroll's beginning
// balances and liability adjustments: their layout numbers are -1, which no window has, and their openers
// answer null.

#include "host/ground/base/ids.h"
#include "host/ground/base/system.h"
#include "host/ground/baseruntime/baltype.h"

class CAccnt;
class CName;
class CTransaction;
class TargType;
struct FormWinTag;
struct TEditTag;

// Beginning balances
int16_t BeginBalsGetFormNum();
HWND EditBeginBals(TEditTag* record, uint32_t recNum);
TEditTag* BeginBalsGetTEdit(FormWinTag* window);

bool PayrollIsIntegrated();
bool KXPayLiabAccntInUse(const CAccnt& account);  // an agency is owed what stands there

constexpr int32_t kMenuPayLiabilities = 717;
void KXPayDoCommand(int32_t command);

class PayrollTracking {
  public:
    static bool IsPayrollTrackingEnabled();  // what is done with payroll goes into the usage log
};

// There is no window to send direct deposits from, which the user is told.
void ShowSendCenterDelayed(bool isModal);

// An employee who has left: the list of names keeps no such date
inline bool KXPEmpHasBeenReleased(const CName&) {
    return false;
}
inline void KXPReleasedMessage(const CName&) {}

// Liability adjustments
int16_t LiabAdjustGetFormNum(const TargType* line, TViewType view);
bool IsLiabAdjustFormNum(int16_t layout);
HWND EditLiabAdjust(TEditTag* record, uint32_t recNum, TViewType view);
TEditTag* LiabAdjustGetTEdit(FormWinTag* window);
