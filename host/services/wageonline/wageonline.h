#pragma once
// The payroll service's rules for the transactions that it holds (payrollcheck.h). None is connected here:
// the local settings file may switch a stand-in on, which has filed the paychecks up to a date.
//
//   [PayrollService]
//   Enabled=1
//   FiledThrough=3/31/2026

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"
#include "host/screen/screenengine/delayedmessages.h"

class TargType;
class TransTag;
struct TEditTag;

// True: it may not be changed; the user hears why once the present event is over.
bool PSRestrictOnServicePayrollTx(const TransTag* trans, bool tell);
bool PSRestrictPaycheck(const TEditTag* edit);  // any field of its header
bool PSRestrictPaycheckDateCantChange(DateType32 date, DateType32 oldDate);

bool PayServTargEverAcked(const TargType& line);

// Taxes are paid by bank transfer only through the real service.
inline bool ShouldEnableEFTPSPayment(const TransTag*) {
    return false;
}
inline void SendEFTPSPayment(const TransTag*) {}

// After an e-payment that the agency has taken, although it misses an earlier one.
struct DelayedLaunchFilePayMissingTxnMsg : DelayedWarnMsg {
    DelayedLaunchFilePayMissingTxnMsg();
};

bool HandlePayrollServiceErrors(HRESULT code);  // true: it told the user itself
Util::TString URLEncode(const Util::TString& text, bool all);
