// Transfers that the bank itself carries out: both accounts are at one bank and set up for online banking,
// and are chosen from lists that hold only such accounts.

#include <initializer_list>

#include "host/books/commonkit/errors.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/picklist.h"
#include "host/services/banklink/banklink.h"
#include "src/banking/transfer.h"
#include "src/banking/transferobjects.h"

using namespace TransferObjects;

// --- The accounts that are offered ---

namespace {

constexpr int32_t kInternalError = 2192, kChoicesIncomplete = 93;

std::vector<Util::TString> BanksWithSeveralAccounts() {
    constexpr int32_t kNameSize = 65;
    std::vector<Util::TString> banks;
    for (int32_t i = 0; i < GetNumBanksWithOnlineAccnts(kOnlineBanking); ++i) {
        // Cleared for each bank, so that a name that could not be fetched does not leave the
        // previous bank's name behind.
        char name[kNameSize] = "";
        GetNthBankWithOnlineAccntsName(kOnlineBanking, i, name, kNameSize);
        // A transfer needs two accounts at the bank: a bank with one is left out, a bank with two
        // is offered.
        if (GetNumAccntsForBank(kOnlineBanking, name) > 1) banks.emplace_back(name);
    }
    return banks;
}

}  // namespace

// Tells whether the bank had an account other than the excepted one, on which the callers base
// their choice of a first account.
bool CTransferForm::AddOtherAccountsForBank(PickListTag* list, const char* bank, const CAccnt& except) {
    bool hasAdded = false;
    CAccnt account;
    // Fetches and then tests: the loop ends at the first number for which no valid account comes
    // back.
    for (int32_t n = 0; GetNthBOLAccntForBank(account, n, bank), account.IsValid(); ++n) {
        if (account == except) continue;
        Util::TString text;
        account.BuildAccntString(text, 1, 0);
        text += " : ";
        text += bank;
        hasAdded = true;
        // The record number is the item's value, by which InitializeOnlineAccount later finds an
        // account in the list or takes the first one.
        if (PickListAddItem(list, account.GetRecNum(), text.c_str()) != 0)
            ErrorHandler(kInternalError, KX_HERE, kChoicesIncomplete, 1, 0, 1);
    }
    return hasAdded;
}

bool CTransferForm::OfferAccountsOfAllBanks(PickListTag* list) {
    std::vector<Util::TString> banks = BanksWithSeveralAccounts();
    for (const Util::TString& bank : banks) AddOtherAccountsForBank(list, bank.c_str(), CAccnt());
    return !banks.empty();
}

// Fields keep showing from their list until they have the new one.
void CTransferForm::OfferOnline(std::unique_ptr<PickListTag>& offered, PickListTag* list, int16_t objId) {
    // Takes over the list. It is sorted before anything else, so that the first item, which
    // InitializeOnlineAccount may choose, is the first one the user sees.
    PickListSortItems(list, 0, 0);
    FormMgrSetObjPickListHandle(GetFormMgr(), objId, list);
    offered.reset(list);
}

void CTransferForm::BuildOnlineFromAccntList() {
    PickListTag* list = PickListNew();
    bool hasSome = OfferAccountsOfAllBanks(list);
    OfferOnline(m_onlineFrom, list, kOnlineFrom);
    // Only after OfferOnline, because the choice is made from the member list and not from the
    // local pointer.
    if (hasSome) InitializeOnlineAccount(kOnlineFrom);
}

void CTransferForm::BuildOnlineToAccntList(const char* bank, const CAccnt& except) {
    PickListTag* list = PickListNew();
    // A bank name without characters brings the accounts of all banks, and the exception is then
    // not applied. The name is dereferenced, so it must not be null.
    bool hasSome = *bank ? AddOtherAccountsForBank(list, bank, except) : OfferAccountsOfAllBanks(list);
    OfferOnline(m_onlineTo, list, kOnlineTo);
    if (hasSome) InitializeOnlineAccount(kOnlineTo);
}

// An account that is not offered gives way to the first one that is.
HRESULT CTransferForm::InitializeOnlineAccount(int16_t objId) {
    CTransfer& transfer = Transfer();
    const bool isFrom = objId == kOnlineFrom;
    const PickListTag* list = isFrom ? m_onlineFrom.get() : m_onlineTo.get();
    const CAccnt& chosen = isFrom ? transfer.GetFromAccount() : transfer.GetToAccount();
    bool isOffered = PickListIDToItem(list, chosen.GetRecNum()) >= 0;
    // Accounts are replaced only while the transfer is to be sent online; an ordinary or sent
    // transfer keeps its own, and an empty list offers no substitute.
    if (transfer.GetOnlineState() != OLSTATE_SEND || isOffered || list->items.empty()) return kOk;
    // With accounts 12 and 15 on offer in this order and 9 chosen, 12 takes its place. Once the
    // window has subscribed, setting a source makes OnSourceAccountChanged rebuild the destination
    // list, while setting a destination rebuilds none, so this comes to an end.
    CAccnt first(list->items.front().value);
    return isFrom ? transfer.SetFromAccount(first) : transfer.SetToAccount(first);
}

void CTransferForm::OfferAccountsOfSameBank() {
    const CAccnt from = Transfer().GetFromAccount();
    // The source is also the exception, so that it is not offered as its own destination.
    BuildOnlineToAccntList(from.GetOnlineBankName(), from);
}

// --- The state ---

void CTransferForm::OnOnlineStateChanged() {
    if (Transfer().GetOnlineState() == OLSTATE_SEND) {
        // The source list goes first, as building it may replace the source account, whose bank
        // then determines the destinations.
        BuildOnlineFromAccntList();
        OfferAccountsOfSameBank();
    }
    SetOnlineFields();
}

// After a change of the list of accounts.
void CTransferForm::CheckOnlineAccounts() {
    CTransfer& transfer = Transfer();
    if (transfer.GetOnlineState() != OLSTATE_SEND) return;
    if (FAILED(
            COnlineTransferHelper::CanBeOnlineTransfer(transfer.GetFromAccount(), transfer.GetToAccount()))) {
        // The subscription to the online state then brings the fields up to date through
        // OnOnlineStateChanged. Otherwise the lists are rebuilt, since the change may concern
        // accounts in them.
        transfer.SetOnlineState(OLSTATE_NOTONLINE);
    } else {
        BuildOnlineFromAccntList();
        OfferAccountsOfSameBank();
    }
}

namespace {

// What one online state does to the fields. A field that a row does not name keeps its visibility
// or its enabled state from before.
struct OnlineLook {
    OnlineStateType state;
    std::initializer_list<int16_t> shown, hidden, enabled, disabled;
};
// To be sent, the pick lists replace the account fields; once sent, the ordinary fields return but
// are locked, and the date appears as kSentDate. The rows never show or hide kOnline, which
// SetOnlineFields decides separately.
constexpr OnlineLook kLooks[] = {
    {OLSTATE_NOTONLINE,
     {kDate, kToAccount, kFromAccount},
     {kNumberLabel, kNumber, kSentDate, kNextBusinessDay, kOnlineFrom, kOnlineTo},
     {kAmount, kOnline, kDate, kToAccount, kFromAccount},
     {}},
    {OLSTATE_SEND,
     {kOnlineFrom, kOnlineTo, kNextBusinessDay},
     {kFromAccount, kToAccount, kDate, kNumberLabel, kNumber, kSentDate},
     {kOnlineFrom, kOnlineTo, kAmount, kOnline},
     {kNextBusinessDay}},
    {OLSTATE_SENT,
     {kToAccount, kFromAccount, kSentDate, kNumberLabel, kNumber},
     {kNextBusinessDay, kDate, kOnlineFrom, kOnlineTo},
     {},
     {kAmount, kOnline, kFromAccount, kToAccount, kSentDate, kNumber}},
};

void ForEach(FormWinTag* window, std::initializer_list<int16_t> objects, void (*act)(FormWinTag*, int16_t)) {
    for (int16_t object : objects) act(window, object);
}

}  // namespace

void CTransferForm::SetOnlineFields() {
    FormWinTag* window = GetHFormWin();
    CTransfer& transfer = Transfer();
    const OnlineStateType state = transfer.GetOnlineState();
    for (const OnlineLook& look : kLooks) {
        if (look.state != state) continue;
        ForEach(window, look.hidden, &FormWinHideObj);
        ForEach(window, look.shown, &FormWinShowObj);
        ForEach(window, look.disabled, &FormWinDisableObj);
        ForEach(window, look.enabled, &FormWinEnableObj);
    }
    // An ordinary transfer needs at least two online accounts in the company, whichever are
    // chosen: with one the check box is hidden, with two it appears. In the other states the two
    // chosen accounts must be at the same bank.
    bool canBeOnline = state == OLSTATE_NOTONLINE ? GetNumOnlineAccts(kOnlineBanking) >= 2
                                                  : COnlineTransferHelper(&transfer).AreAccntsInSameBank();
    if (canBeOnline) FormWinShowObj(window, kOnline);
    // Hidden only for an ordinary transfer; in the other states the box keeps its visibility, even
    // if the accounts no longer fit.
    if (!canBeOnline && state == OLSTATE_NOTONLINE) FormWinHideObj(window, kOnline);
}

// Who could have let the bank move the money may have forgotten to say so.
bool CTransferForm::MaySaveAsOrdinary(int16_t objId) {
    constexpr int32_t kNotOnline = 211, kNotOnlineTitle = 212;
    CTransfer& transfer = Transfer();
    bool saves = objId == kObjOk || objId == kObjSaveNew;
    bool couldBeOnline =
        transfer.GetFromAccount().GetOnlineBankID() && transfer.GetToAccount().GetOnlineBankID();
    // The question is put only if a save button was clicked, both accounts have an online bank and
    // the transfer is still ordinary. With a bank ID of 0 on either side the click passes without
    // it.
    if (!saves || !couldBeOnline || transfer.GetOnlineState() != OLSTATE_NOTONLINE) return true;
    // A refusal returns false, which makes OnObjClick drop the click before anything is saved.
    return KXConfirmMsgO(0, KX_HERE, kNotOnline, kNotOnlineTitle, false);
}
