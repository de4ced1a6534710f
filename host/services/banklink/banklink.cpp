#include "host/services/banklink/banklink.h"

#include <algorithm>
#include <cstdlib>
#include <set>

#include "host/books/catalogmodel/lists.h"
#include "host/books/hostservices/appmsg.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"

namespace {

std::set<KxEnumerations::OLBContextType> g_held;

CAccnt AccountThatPaysBills() {
    Util::TString name;
    if (!FileSystem::SORVEL::GetValue2("ONLINE_BANKING", "BILL_PAYMENT_ACCOUNT", name)) return CAccnt();
    return CAccnt(GetAccntListPtr()->FindByName(name));
}

// There is one bank at most.
std::vector<CAccnt> AccountsAtBank() {
    std::vector<CAccnt> accounts;
    CAccnt account;
    EdListViewIter all(GetAccntListPtr(), KxEnumerations::kAccntBank + 1, 0);
    for (bool more = all.First(account); more; more = all.Next(account)) {
        if (account.GetOnlineBankID()) accounts.push_back(account);
    }
    return accounts;
}

// Whoever wants to stop a payment asks for the lock first, and is brought back to it.
struct StopAgain : AppMsg {
    void ProcessMsg() override {
        constexpr int32_t kStopPayment = 703;
        WindowDoCommand(WMFrontWindow(), kStopPayment, 0);
        OLBLockMgr::UnlockContext(KxEnumerations::kOnlineStopPayment);
    }
};

}  // namespace

bool OLBLockMgr::IsLocked() {
    return !g_held.empty();
}
bool OLBLockMgr::LockForContext(KxEnumerations::OLBContextType context, bool) {
    g_held.insert(context);
    if (context == KxEnumerations::kOnlineStopPayment) new StopAgain;
    return true;
}
void OLBLockMgr::UnlockContext(KxEnumerations::OLBContextType context) {
    g_held.erase(context);
}

bool IsAccntPOL(const CAccnt& account) {
    return account.IsValid() && account.GetRecNum() == AccountThatPaysBills().GetRecNum();
}
int32_t GetNumOnlineAccts(int32_t serviceType) {
    return serviceType == kOnlineBanking ? int32_t(AccountsAtBank().size())
                                         : AccountThatPaysBills().IsValid();
}
int32_t GetNumActiveOnlineAccts(int32_t serviceType) {
    return GetNumOnlineAccts(serviceType);
}
bool InErrorRecovery(int32_t, const Util::TString&) {
    return false;
}
static int32_t MemoLength() {
    Util::TString length;
    FileSystem::SORVEL::GetValue2("ONLINE_BANKING", "MEMO_LENGTH", length);
    return std::atoi(length.c_str());
}
bool KXBHasExtendedPayment(const CAccnt& account) {
    return IsAccntPOL(account) && MemoLength() > 0;
}
int32_t KXBGetExtendedPaymentMemoLength(const TargType&) {
    return MemoLength();
}
int32_t EBCache::IsBankOFX(const Util::TString&) {
    return MemoLength() > 0;
}
void OLSignUpOnlineBanking() {
    KXInfoMsgO(0, KX_HERE, kInfoNoBank);
}

namespace {

// Banking > Bank Feeds Center, from which payments would go to their bank.
struct BankFeedsCommand : KXCommand {
    BankFeedsCommand() : KXCommand("kxw:bank_feeds", "", "") {}
    bool IsOffered() const override { return GetNumOnlineAccts(kOnlineBillPayment) > 0; }
    int32_t Execute(const CArguments&, const KXCommandMap*) const override {
        KXInfoMsgO(0, KX_HERE, kInfoNotSentToBank);
        return kOk;
    }
};

struct BankCommands : CNotify<CNotifyInitMod> {
    void Notify(const CNotifyInitMod*) override { KXCommands.Add(new BankFeedsCommand); }
} g_commands;

}  // namespace

int32_t GetNumBanksWithOnlineAccnts(int32_t serviceType) {
    return serviceType == kOnlineBanking && !AccountsAtBank().empty();
}
bool GetNthBankWithOnlineAccntsName(int32_t, int32_t index, char* name, int32_t size) {
    const std::vector<CAccnt> accounts = AccountsAtBank();
    const bool isThere = index == 0 && !accounts.empty();
    Util::CopyText(name, size_t(size), isThere ? accounts.front().GetOnlineBankName() : "");
    return isThere;
}
int32_t GetNumAccntsForBank(int32_t, const char*) {
    return int32_t(AccountsAtBank().size());
}
void GetNthBOLAccntForBank(CAccnt& account, int32_t index, const char*) {
    const std::vector<CAccnt> accounts = AccountsAtBank();
    account = size_t(index) < accounts.size() ? accounts[size_t(index)] : CAccnt();
}

bool MakePayeeValid(FormWinTag*, const CName& payee, bool ask) {
    constexpr int32_t kNoAddress = 30405;
    OnlinePayeeInfo info;
    const bool isPayable = ReadPayee(payee, &info);
    if (!isPayable && ask && payee.IsValid())
        KXWarnMsgO(0, KX_HERE, kNoAddress, false, payee.GetQualifiedName());
    return isPayable;
}

bool ReadPayee(const CName& payee, OnlinePayeeInfo* info) {
    if (payee.IsNotValid() || !AccountThatPaysBills().IsValid()) return false;
    info->name = payee.GetPayToTheOrderOfName();
    const bool hasTwoStreetLines = !payee.GetAddrOnForms(3).IsEmpty();
    info->address1 = payee.GetAddrOnForms(1);  // below the name
    info->address2 = hasTwoStreetLines ? payee.GetAddrOnForms(2) : Util::TString();
    info->city = payee.GetAddrOnForms(hasTwoStreetLines ? 3 : 2);
    info->accountNumber = payee.GetNoteOrAccNum();
    return *payee.GetAddr(0) != 0;
}

bool ReadOFXPayeeInfo(const CName& payee, const CAccnt& account, OnlinePayeeInfo* info) {
    return IsAccntPOL(account) && ReadPayee(payee, info);
}

Util::TString BeautifyZip(const Util::TString& postalCode) {
    constexpr size_t kLongForm = 9, kShortForm = 5;
    std::string code = postalCode.c_str();
    if (code.size() == kLongForm && std::ranges::all_of(code, [](char c) { return c >= '0' && c <= '9'; }))
        code.insert(kShortForm, "-");
    return code.c_str();
}

PmtDateModel OnlinePayment::GetPaymentDateModel(int32_t) {
    Util::TString named;
    FileSystem::SORVEL::GetValue2("ONLINE_BANKING", "DATE_MODEL", named);
    for (PmtDateModel model : {kProcessDateOnly, kBothByProcessDate, kBothByDeliveryDate}) {
        if (named == std::to_string(model).c_str()) return model;
    }
    return kOneDate;
}

// Nothing is delivered before it is processed: the other date gives way.
void ValidateDeliveryDate(OnlineDateVerifyData* data) {
    data->resultProcessDate = std::min(data->processDate, data->deliverDate);
    data->resultDeliverDate = data->deliverDate;
}
void ValidateProcessDate(OnlineDateVerifyData* data) {
    const bool hasOwnDelivery =
        OnlinePayment::GetPaymentDateModel(data->account.GetOnlineBankID()) != kProcessDateOnly;
    data->resultProcessDate = data->processDate;
    data->resultDeliverDate =
        hasOwnDelivery ? std::max(data->deliverDate, data->processDate) : data->processDate;
}

bool PayeeAddrIsISC(const CName&, OnlinePayeeInfo*, bool) {
    return false;
}

bool COnlineTransferHelper::AreAccntsInSameBank() {
    const TransTag& transfer = *m_transaction->GetTEditHandle()->t;
    return SUCCEEDED(
        CanBeOnlineTransfer(transfer.GetTarget(0)->GetAccnt(), transfer.GetTarget(1)->GetAccnt()));
}
HRESULT COnlineTransferHelper::CanBeOnlineTransfer(const CAccnt& from, const CAccnt& to, bool) {
    const bool isOneBank = from.GetOnlineBankID() && from.GetOnlineBankID() == to.GetOnlineBankID();
    return isOneBank ? kOk : kErrFailure;
}

int32_t OnlineHousekeeping() {
    return 0;
}
