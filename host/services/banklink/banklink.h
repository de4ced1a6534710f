#pragma once
// Online banking: accounts at a bank, payees that can be paid online, and the lock between windows that work
// with them. No bank is connected here, so there are no online accounts and every payment and transfer stays
// an ordinary one. Only the lock works for real: a window that finds it held refuses its user and asks for
// it.

#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

class CAccnt;
class CName;
class CTransaction;
class TargType;
struct FormWinTag;

namespace KxEnumerations {
enum OLBContextType : int32_t {
    kOnlineTransfers = 3,
    kOnlinePurchases = 5,
    kOnlinePayBills = 6,
    kOnlineStopPayment = 8,
};
}

class OLBLockMgr {
  public:
    static bool IsLocked();  // any context is held
    static bool IsLockedForContext(KxEnumerations::OLBContextType context);
    static bool LockForContext(KxEnumerations::OLBContextType context, bool tellUser);
    static void UnlockContext(KxEnumerations::OLBContextType context);  // harmless when it isn't held
};

enum OnlineService : int32_t { kOnlineBanking = 0, kOnlineBillPayment = 1 };

bool IsAccntPOL(const CAccnt& account);  // set up for online bill payment
int32_t GetNumOnlineAccts(int32_t serviceType);
int32_t GetNumBanksWithOnlineAccnts(int32_t serviceType);
bool GetNthBankWithOnlineAccntsName(int32_t serviceType, int32_t index, char* name, int32_t size);
int32_t GetNumAccntsForBank(int32_t serviceType, const char* bank);
void GetNthBOLAccntForBank(CAccnt& account, int32_t index,
                           const char* bank);  // an invalid account ends the walk

struct OnlinePayeeInfo {
    Util::TString name, address1, address2, city, state, postalCode, accountNumber;
};
bool MakePayeeValid(FormWinTag* window, const CName& payee, bool ask);  // can be paid online
bool PayeeAddrIsISC(const CName& payee, OnlinePayeeInfo* info,
                    bool ask);  // true: no voucher fits, and the user knows

// The online side of a payment, made from its source line.
class OnlinePayment {
  public:
    explicit OnlinePayment(const TargType&) {}
    // False: `reason` is the host's warning that says why, or 0.
    bool CanStopPayeePayment(const CName&, int16_t* reason = nullptr) const {
        if (reason) *reason = 0;
        return false;
    }
    bool MakeStopPayment() { return false; }  // asks the bank to
    bool IsStopPending() const { return false; }
    bool IsCanceledPayment() const { return false; }
    bool IsPaymentInquiry() const { return false; }
};

class COnlineTransferHelper {
  public:
    explicit COnlineTransferHelper(CTransaction*) {}
    bool AreAccntsInSameBank() { return false; }
    static HRESULT CanBeOnlineTransfer(const CAccnt& from, const CAccnt& to,
                                       bool quiet = true);  // negative: no
};

int32_t OnlineHousekeeping();  // 0 ready, other: busy, try later
void CreatePaymentInquiry(uint32_t lineRecNum);
