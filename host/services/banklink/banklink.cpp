#include "host/services/banklink/banklink.h"

#include <set>

#include "host/books/catalogmodel/accnt.h"
#include "host/ground/baseruntime/text.h"

namespace {

std::set<KxEnumerations::OLBContextType> g_held;

}  // namespace

bool OLBLockMgr::IsLocked() {
    return !g_held.empty();
}
bool OLBLockMgr::IsLockedForContext(KxEnumerations::OLBContextType context) {
    return g_held.count(context) > 0;
}
bool OLBLockMgr::LockForContext(KxEnumerations::OLBContextType context, bool) {
    g_held.insert(context);
    return true;
}
void OLBLockMgr::UnlockContext(KxEnumerations::OLBContextType context) {
    g_held.erase(context);
}

bool IsAccntPOL(const CAccnt&) {
    return false;
}
int32_t GetNumOnlineAccts(int32_t) {
    return 0;
}
int32_t GetNumBanksWithOnlineAccnts(int32_t) {
    return 0;
}
bool GetNthBankWithOnlineAccntsName(int32_t, int32_t, char* name, int32_t size) {
    Util::CopyText(name, size_t(size), "");
    return false;
}
int32_t GetNumAccntsForBank(int32_t, const char*) {
    return 0;
}
void GetNthBOLAccntForBank(CAccnt& account, int32_t, const char*) {
    account.SetRecNum(0);
}

bool MakePayeeValid(FormWinTag*, const CName&, bool) {
    return false;
}
bool PayeeAddrIsISC(const CName&, OnlinePayeeInfo*, bool) {
    return false;
}

HRESULT COnlineTransferHelper::CanBeOnlineTransfer(const CAccnt&, const CAccnt&, bool) {
    return kErrFailure;
}

int32_t OnlineHousekeeping() {
    return 0;
}
void CreatePaymentInquiry(uint32_t) {}
