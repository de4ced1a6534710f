#include "src/edit/transactiontests.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/commonkit/locks.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/memory.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/edit/tedit.h"

using namespace KxEnumerations;

namespace {

template <class Test>
bool AnyLine(const TransTag* trans, Test test) {
    for (int32_t n = 0; const TargType* line = trans->GetTarget(n); ++n) {
        if (test(*line)) return true;
    }
    return false;
}

// --- Opening balances ---

CAccnt Special(SpecialAccountTypeType kind) {
    return CAccnt(kind, kOnlyLook, 0, kFeatureOrdinary);
}

// What a customer owed is income of nobody knows what.
bool IsOfCustomer(const TransTag& trans) {
    const TargType &source = *trans.GetTarget(0), *line = trans.GetTarget(1);
    CAccnt receivables = Special(kSpecialReceivables), income = Special(kSpecialUncategorisedIncome);
    return source.GetAccnt().GetType() == kAccntReceivable && receivables.IsValid() &&
           source.GetAccnt() == receivables && income.IsValid() && line && line->GetAccnt() == income &&
           !line->GetItem().IsValid() && !line->GetSalesTaxCode().IsValid();
}

bool IsOfAccnt(const TransTag& trans) {
    const TargType* line = trans.GetTarget(1);
    CAccnt openingBalances = Special(kSpecialOpeningBalances);
    return openingBalances.IsValid() && line && line->GetAccnt() == openingBalances;
}

}  // namespace

OpenBalType IsOpeningBalance(const TransTag* trans) {
    bool mayBeOne = trans->GetMaster()->GetIsOpeningBalTxn() || trans->GetNumTargets() == 1;
    if (!mayBeOne) return kNoOpeningBalance;
    if (IsOfCustomer(*trans)) return kOpeningBalanceOfCustomer;
    return IsOfAccnt(*trans) ? kOpeningBalanceOfAccnt : kNoOpeningBalance;
}

// --- Kinds of lines ---

bool IsUndepFundsZeroAmount(const TransTag* trans) {
    if (!trans) return false;
    const TargType& source = *trans->GetTarget(0);
    return source.GetAccnt().IsSpecial(kSpecialUndepositedFunds) && IsZero(source.GetForeignAmount()) &&
           source.GetCleared() == kCleared;
}

bool TransHasReceiptTarg(const TransTag* trans) {
    if (!trans) return false;
    int32_t first = trans->GetNumExpenseTargs() + 1, end = first + trans->GetNumItemTargs();
    for (int32_t n = first; n < end; ++n) {
        const TargType* line = trans->GetTarget(n);
        if (line && line->GetIsReceipt()) return true;
    }
    return false;
}

bool TransHasSeperator(const TransTag* trans) {
    int32_t first = FindFirstTaxTarg(trans);
    return first >= 1 && trans->GetTarget(first - 1)->IsBlank();
}

bool HasSalesTaxLineItems(const TransTag* trans) {
    return AnyLine(trans, [](const TargType& line) { return line.GetItem().GetType() == kItemSalesTax; });
}

bool AlreadyInGroup(const TransTag* trans, int32_t index, CItem* pGroup) {
    for (int32_t n = index; n > 0; --n) {
        const TargType* line = trans->GetTarget(n);
        if (!line || line->GetItem().GetType() == kItemGroupEnd) return false;
        if (line->GetItem().GetType() != kItemGroup) continue;
        if (pGroup) *pGroup = line->GetItem();
        return true;
    }
    return false;
}

// --- Pending ---

namespace {

// What was made from an estimate or an order is linked to it for good, and does not post for that.
bool IsSettled(uint32_t recNum) {
    LTransListTag* links = nullptr;
    ReadLinksTrans2Trans(recNum, &links, 0, LinksThat(kSettle), 0);
    if (!links) return false;
    Util::GetMemoryManager()->Free(links);
    return true;
}

}  // namespace

bool AllowMarkAsPending(TransTag* trans) {
    return !IsSettled(trans->GetMaster()->GetRecNum()) &&
           !AnyLine(trans, [](const TargType& line) { return line.GetCleared() != kNotCleared; });
}

// --- Sums, quantities, dates ---

BalType SetBalance(const TransTag* trans) {
    BalType sum;
    for (int32_t n = 0; const TargType* line = trans->GetTarget(n); ++n) {
        const CItem& item = line->GetItem();
        bool sumsUp = item.GetIsGroup() || item.GetType() == kItemSubtotal || item.GetType() == kItemGroupEnd;
        if (!item.IsValid() || !sumsUp) BalAddPtr(&sum, &line->GetForeignAmount());
    }
    return sum;
}

BalType RealTargQty(const TargType* line) {
    return line->GetQuantityHeuristic(false);
}

DateType32 DeriveTaxDueDate(const TransTag* trans) {
    constexpr int32_t kYearly = 0, kQuarterly = 1, kMonthly = 2;
    const DateType32 date = trans->GetMaster()->GetDate();
    switch (SalesPrefs().GetTaxCollected()) {
        case kYearly:
            return CreateDate(31, 12, date.GetYear());
        case kQuarterly:
            return QuarterToDate(DateToQuarter(date), true);
        case kMonthly:
            return LastDateOfMonth(date);
        default:
            return date;
    }
}

// --- Filling ---

bool AddTargToQtyTrans(TEditTag* edit, const CAccnt& account, const BalType& amount, const BalType& quantity,
                       const CItem& item, const char* memo, uint8_t flag) {
    int32_t last = edit->t->GetNumTargets() + 1;
    SetTotTargets(&edit->t, last);
    TargType &source = *edit->t->GetTarget(0), &line = *edit->t->GetTarget(last);
    line.SetAccnt(account);
    line.SetAllAmounts(amount);
    source.SetAllAmounts(source.GetForeignAmount() - amount);  // the transaction stays balanced
    line.SetQuantity(quantity);
    line.SetStrMemo(memo);
    line.SetCleared(kCleared);
    edit->view == TVIEW_ITEMADJ ? line.SetIsValAdj(flag != 0) : line.SetIsPurchase(flag != 0);
    if (item.IsValid()) line.SetItem(item);
    return true;
}

bool AutoFill(TEditTag* edit, int16_t selector) {
    CTransaction* transaction = TEditGetTransaction(edit, std::make_unique<TXNConfirmUI>());
    return transaction && transaction->AutoFill(selector, nullptr) == kFilledFromEarlier;
}

// --- Filling without locks ---

namespace {

bool g_isInitializing = false;

}  // namespace

bool StartInitializeMode(const TransTag* trans) {
    if (trans->IsWriteLocked()) return true;
    if (MultiUserMode()) return false;
    if (!g_isInitializing) TransactionManager::DisableLockAssertions();
    g_isInitializing = true;
    return true;
}

void EndInitializeMode(FormWinTag* window, uint8_t restart) {
    if (g_isInitializing) TransactionManager::EnableLockAssertions();
    g_isInitializing = false;
    if (window && restart && !window->delayedRestart) new DelayedFormWinRestartAppMsg(window);
}
