/*
 * Memorises a transaction, as a new entry in the list of memorised ones or in place of an entry
 * already there. TxnMemorize checks permission, preparation and links in that order and stops at
 * the first that says no. Then it looks for an entry to replace, settles the name and, only if it
 * found such an entry, asks whether to replace or add. The transaction must not be null.
 */
#include "src/framework/memorising.h"

#include <cstring>

#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/mtrans.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/stringlists.h"
#include "host/books/hostservices/approvals.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/edlistwindows.h"
#include "host/screen/screenengine/messages.h"
#include "src/edit/teditactions.h"
#include "src/edit/viewtable.h"
#include "src/framework/notifications.h"
#include "src/framework/resultreporting.h"

namespace {

bool IsAllowed(CTransaction& transaction) {
    constexpr int16_t kMemorising = 1014;
    // A transaction with the launch flag set skips the approval, but not the permission for its
    // kind that follows.
    if (!*transaction.GetLaunchApprovedFlag() && ApproveLaunchFeature(kMemorising).ApproveAll().Failed())
        return false;
    return FeaturePermissionAvailable(TViewToFeature(transaction.GetTViewType()), kActionCreate, true);
}

// False: it cannot be memorised, or the user thinks better of it.
bool Prepare(CTransaction& transaction) {
    constexpr int32_t kAutomaticEntry = 15238, kStop = 0, kManage = 3;
    HRESULT result = transaction.PrepareMemorize();
    if (FAILED(result)) TxnHandleReturn(result, &transaction, nullptr, 0);
    // A failure has been handed to TxnHandleReturn and gives false here, a plain success gives
    // true without a question. Only kMemorizeAsksFirst goes on to ask the user.
    if (result != kMemorizeAsksFirst) return SUCCEEDED(result);
    int32_t answer = KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kAutomaticEntry, nullptr, true);
    if (answer == kManage) ExecuteCommandInCurrentContext("kxw:manage_accb");
    // Choosing to manage opens the other command and also ends this one, so nothing is memorised.
    return answer != kStop && answer != kManage;
}

// What others have paid or ordered cannot come in a second time.
bool StandsAlone(CTransaction& transaction) {
    return !TEditHasInBoundLinks(transaction.GetTEditHandle(), true, false);
}

// The memorised transaction that it came from, or that has the name of its payee.
CMTrans FindMemorised(const CTransaction& transaction) {
    const CMTrans* origin = transaction.GetMTrans();
    // An origin that was deleted since is passed over, and the search goes on by the payee's name.
    if (origin && origin->IsValid() && !origin->GetDeleted()) return *origin;
    // Without a payee it is returned as it was made; TxnMemorize tells by IsValid whether there is
    // an entry.
    CMTrans found;
    const char* name = transaction.GetName().GetName();
    if (*name) EdListFindDuplicate(GetMTransListPtr(), name, found);
    return found;
}

enum class Choice { kReplace, kAdd, kStop };
Choice AskToReplace(const CMTrans& memorised, const CTransaction& transaction) {
    constexpr int16_t kQuestions = 12100, kTitle = 23, kText = 24;
    Util::TString text = HostText(kQuestions, kText);
    ParamString(text, memorised.GetName());
    // Positions in the list of buttons below: 0 is Replace, 1 is Add. Any other answer, such as 2
    // for Cancel, becomes kStop.
    constexpr int kReplace = 0, kAdd = 1;
    const CMTrans* origin = transaction.GetMTrans();
    const bool isUpdate = origin && *origin == memorised;  // else it may only be of the same payee
    const int32_t answer =
        MessageContextContainer(__FILE__, __LINE__, __func__)
            .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconQuestion, kButtonsGiven, kQuestions, kTitle,
                            text, {"&Replace", "&Add", "Cancel"}, isUpdate ? kReplace : kAdd);
    return answer == kReplace ? Choice::kReplace : answer == kAdd ? Choice::kAdd : Choice::kStop;
}

void Replace(CMTrans& memorised, CTransaction& transaction) {
    if (SUCCEEDED(memorised.ReplaceTrans(transaction.GetTEditHandle()))) return;
    KXErrorMsgO(0, KX_HERE,
                "The memorized transaction could not be replaced. Somebody else may be using it.");
}

// What has no payee is known by its memo, the first one by that.
Util::TString NameByMemo(const CTransaction& transaction) {
    CMTrans namesake;
    const Util::TString& memo = transaction.GetMemo();
    // A memo that has a colon or is already taken gives an empty name: "Rent May" can serve if it
    // is free, "Rent:May" cannot.
    const bool isFree = !std::strchr(memo, ':') && !EdListFindDuplicate(GetMTransListPtr(), memo, namesake);
    return isFree ? memo : Util::TString();
}

void Add(CTransaction& transaction, const char* name) {
    if (transaction.GetTViewType() == TVIEW_INVOICE) {
        // It lives on the stack, so listeners can use the pointer only during NotifyAll.
        CNotifyNudgeHighlighter hint(nullptr, "MemorizeInvoice");
        CNotify<CNotifyNudgeHighlighter>::NotifyAll(&hint);
    }
    CMTrans memorised;
    // Set before the entry is handed to EdListSetupItem, so that the schedule starts from the
    // transaction's own date.
    memorised.BeginScheduleOn(transaction.GetDate());
    EdListSetupItem(memorised, GetMTransListPtr(), 0, WMFrontWindow(), name, transaction.GetTEditHandle(),
                    {});
}

}  // namespace

void TxnMemorize(CTransaction* transaction) {
    constexpr int16_t kPricesStay = 2873;
    if (!IsAllowed(*transaction) || !Prepare(*transaction) || !StandsAlone(*transaction)) return;
    CMTrans memorised = FindMemorised(*transaction);
    // The found entry's name comes first, then the payee's, then the memo. It also serves when the
    // user chooses to add beside that entry.
    Util::TString name = memorised.IsValid() ? memorised.GetName() : transaction->GetName().GetName();
    if (name.IsEmpty()) name = NameByMemo(*transaction);
    // This only informs: whatever the user does with it, the memorising goes on.
    if (transaction->NeedsPricingWarning() && SalesPrefs().GetEnhancedPricing())
        KXWarnMsgO3(0, KX_HERE, kPricesStay);
    Choice choice = memorised.IsValid() ? AskToReplace(memorised, *transaction) : Choice::kAdd;
    // kStop matches neither test, so a cancelled question leaves the list unchanged.
    if (choice == Choice::kReplace) Replace(memorised, *transaction);
    if (choice == Choice::kAdd) Add(*transaction, name);
}
