/*
 * Takes payroll's feature lock and, if asked to, tells the user why it was not granted.
 */
#include "host/services/wagetools/payrolllock.h"

#include "host/ground/baseruntime/resources.h"
#include "host/screen/screenengine/multiusermessages.h"

bool KXPLock::LockFeature(LockReturnInfoType* info, bool tellUser) {
    constexpr int16_t kPayroll = 31500;
    LockReturnInfoType result;
    const bool isGranted = m_lock.AcquireLock(&result, GetKXWinInstance(), kPayroll);
    if (!isGranted && tellUser) MU_FeatureLockMsg(result, kPayroll).ShowMessage();
    // The details go into a local first, so the message works even when the caller passes null.
    if (info) *info = result;
    return isGranted;
}
