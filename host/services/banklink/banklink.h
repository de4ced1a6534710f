#pragma once
// Online banking: accounts at a bank, payees that can be paid online, and the lock between windows that work
// with them. No bank is connected here: a payment that is to be sent waits for good. The lock works for real:
// a window that finds it held refuses its user and asks for it. There are no online accounts, unless
// remote.ini names one that pays bills, to every name that has an address, or several of one bank.
//
//   [ONLINE_BANKING]
//   BILL_PAYMENT_ACCOUNT=Checking
//   TRANSFER_ACCOUNTS=Checking,Savings
//   DATE_MODEL=4                     which dates the bank wants, a PmtDateModel; else one
//   SENDS=1                          payments are sent when they are saved, and can then be stopped
//   MEMO_LENGTH=20                   it passes on the voucher, and so much of a memo; else neither

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"
#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

class CTransaction;
class TargType;
struct FormWinTag;

namespace KxEnumerations {
enum OLBContextType : int32_t {
    kOnlinePurchases = 5,
    kOnlinePayBills = 6,
    kOnlineStopPayment = 8,
};
}

class OLBLockMgr {
  public:
    static bool IsLocked();  // any context is held
    static bool LockForContext(KxEnumerations::OLBContextType context, bool tellUser);
    static void UnlockContext(KxEnumerations::OLBContextType context);  // harmless when it isn't held
};

enum OnlineService : int32_t { kOnlineBanking = 0, kOnlineBillPayment = 1 };

bool IsAccntPOL(const CAccnt& account);  // set up for online bill payment
int32_t GetNumOnlineAccts(int32_t serviceType);
int32_t GetNumActiveOnlineAccts(int32_t serviceType);
bool InErrorRecovery(int32_t serviceType, const Util::TString& bank);  // true: nothing can be sent for now
bool KXBHasExtendedPayment(const CAccnt& account);                     // its bank passes on memo and voucher
int32_t KXBGetExtendedPaymentMemoLength(const TargType& line);
struct EBCache {
    static int32_t IsBankOFX(const Util::TString& bank);  // it takes a memo
};
inline HBITMAP GetBankBitmap(int32_t /*bankId*/, int32_t /*marketingFeature*/) {
    return nullptr;  // its logo, which would come from the bank
}
int32_t GetNumBanksWithOnlineAccnts(int32_t serviceType);
bool GetNthBankWithOnlineAccntsName(int32_t serviceType, int32_t index, char* name, int32_t size);
int32_t GetNumAccntsForBank(int32_t serviceType, const char* bank);
void GetNthBOLAccntForBank(CAccnt& account, int32_t index,
                           const char* bank);  // an invalid account ends the walk

struct OnlinePayeeInfo {
    Util::TString name, address1, address2, city, state, postalCode, accountNumber;
};
// Can be paid online. With `ask` the user hears what is lacking.
bool MakePayeeValid(FormWinTag* window, const CName& payee, bool ask);
bool PayeeAddrIsISC(const CName& payee, OnlinePayeeInfo* info,
                    bool ask);  // true: no voucher fits, and the user knows

bool ReadPayee(const CName& payee, OnlinePayeeInfo* info);
bool ReadOFXPayeeInfo(const CName& payee, const CAccnt& account, OnlinePayeeInfo* info);
Util::TString BeautifyZip(const Util::TString& postalCode);  // nine digits become "12345-6789"

// Which dates of a payment a bank wants.
enum PmtDateModel : int32_t {
    kOneDate = 1,
    kProcessDateOnly = 2,
    kBothByProcessDate = 4,
    kBothByDeliveryDate = 5
};

struct OnlineDateVerifyData {
    CName payee;
    bool sendVoucher = false, quiet = false;
    CAccnt account;
    DateType32 processDate, deliverDate, resultProcessDate, resultDeliverDate;
};
// Both dates as the bank can keep them, going by one of the two.
void ValidateDeliveryDate(OnlineDateVerifyData* data);
void ValidateProcessDate(OnlineDateVerifyData* data);

// The online side of a payment, made from its source line.
class OnlinePayment {
  public:
    explicit OnlinePayment(const TargType& line);
    static PmtDateModel GetPaymentDateModel(int32_t bankId);  // one date, unless the settings name another
    static bool GoodFundsInUse() { return false; }            // the date of a sent payment may still change
    bool IsTransPending() const { return false; }             // on its way to the bank
    // False: `reason` is the host's warning that says why, or 0.
    bool CanStopPayeePayment(const CName& payee, int16_t* reason = nullptr) const;
    bool MakeStopPayment();  // asks the bank to
    bool IsStopPending() const;
    bool IsCanceledPayment() const { return false; }
    bool IsPaymentInquiry() const;  // the bank was asked what became of it

  private:
    uint32_t m_master;
};

class COnlineTransferHelper {
  public:
    explicit COnlineTransferHelper(CTransaction* transfer) : m_transaction(transfer) {}
    bool AreAccntsInSameBank();
    static HRESULT CanBeOnlineTransfer(const CAccnt& from, const CAccnt& to,
                                       bool quiet = true);  // negative: no

  private:
    CTransaction* m_transaction;
};

void OLSignUpOnlineBanking();                    // tells that no bank can be reached from here
int32_t OnlineHousekeeping();                    // 0 ready, other: busy, try later
void CreatePaymentInquiry(uint32_t lineRecNum);  // tells that it was made
