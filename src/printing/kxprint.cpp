#include "src/printing/kxprint.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"

// --- TODO: the print run of checks, and the reminder to reorder them ---

namespace {

bool TellNoPrinting() {
    KXInfoMsgO(0, KX_HERE, "Checks can't be printed yet.");
    return false;
}

}  // namespace

void PrintChecks(const CAccnt&) {
    TellNoPrinting();
}
void PrintPayChecks(const CAccnt&) {
    TellNoPrinting();
}
bool PrintOneCheck(FormWinTag*, TEditTag*) {
    return TellNoPrinting();
}
bool PrintCheckFromEditTag(TEditTag*) {
    return TellNoPrinting();
}
void WarnReorderChecks(int64_t, const CAccnt&) {}

// --- Locks ---

CFeatureLock FeatureLockAccountForPrinting(const CAccnt& account, bool tell) {
    constexpr int16_t kPrinting = 8;
    CFeatureLock lock;
    LockReturnInfoType info;
    if (!lock.AcquireLock(&info, GetKXWinInstance(), kPrinting, uint32_t(account.GetRecNum())) && tell)
        MU_FeatureLockMsg(info, kPrinting).ShowMessage();
    return lock;
}

bool WriteLockAccountForPrinting(CAccnt* account, bool tell) {
    LockReturnInfoType info;
    if (account->AcquireWriteLock(&info)) return true;
    if (tell) MU_EdListInUseMsg(WhoHasTheLock(info).c_str(), account->GetEdListType()).ShowMessage();
    return false;
}
