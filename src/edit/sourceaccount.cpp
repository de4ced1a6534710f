/*
 * Chooses the account that a new transaction begins with and remembers the one that was used.
 * GetNewSourceAccnt goes down a ladder and stops at the first account that serves: the highlighted
 * one of the front window or else the preferred one, then the one used last, then the first
 * fitting one of the list, and at the end one that the user adds. kRules says where a view begins;
 * a view without a row is mostly left to its registered TransView. The demands travel in a Wanted,
 * whose currency is loosened between the tries. RememberSourceAccnt feeds the memory that the
 * ladder reads.
 */
#include "src/edit/sourceaccount.h"

#include <algorithm>
#include <array>

#include "host/books/catalogmodel/lists.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/transview.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/usedaccounts.h"
#include "host/documents/postingmodel/accountcurrency.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/edlistwindows.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/wagetools/payrollprefs.h"
#include "src/edit/viewtable.h"

using namespace KxEnumerations;

namespace {

constexpr int16_t kNoBankAccnt = 9, kNoCardAccnt = 11, kNoTransferAccnt = 84;

// What a kind of transaction wants to begin with.
struct SourceRule {
    TViewType view;
    CAccnt (AccountPrefs::*preference)() const;
    int32_t special;         // account that serves when the preferences name none
    int32_t type;            // an account of another type will not do
    int16_t message, title;  // offers to add one; 0: no offer
    uint32_t useDefault;     // the preference "use this account" that ends when there is none
};

// RuleOf takes the first row of a view, so a second one would never be seen. The two order views
// name no preference and rely on their special account; the two payroll views get theirs in
// PreferredAccnt.
constexpr std::array kRules{
    SourceRule{TVIEW_CHECK, &AccountPrefs::GetCheckingAccnt, 0, kAccntBank, 215, kNoBankAccnt, 0x2000},
    SourceRule{TVIEW_CCARD, &AccountPrefs::GetCCardAccnt, 0, kAccntCreditCard, 218, kNoCardAccnt, 0},
    SourceRule{TVIEW_AP_CCREFUND, &AccountPrefs::GetCCardAccnt, 0, kAccntCreditCard, 218, kNoCardAccnt, 0},
    SourceRule{TVIEW_DEPOSIT, &AccountPrefs::GetDefaultDepositAccnt, 0, kAccntsDepositTo, 216, kNoBankAccnt,
               0x40000},
    SourceRule{TVIEW_INVOICE, &AccountPrefs::GetInvoiceAccnt, kSpecialReceivables, kAccntReceivable, 0, 0, 0},
    SourceRule{TVIEW_APPPAY, &AccountPrefs::GetInvoiceAccnt, kSpecialReceivables, kAccntReceivable, 0, 0, 0},
    SourceRule{TVIEW_CASHSALE, &AccountPrefs::GetDefaultCashSaleDepositAccnt, kSpecialUndepositedFunds,
               kAccntsDepositTo, 0, 0, 0},
    SourceRule{TVIEW_CREDMEMO, &AccountPrefs::GetCreditMemoAccnt, kSpecialReceivables, kAccntReceivable, 0, 0,
               0},
    SourceRule{TVIEW_BILL, &AccountPrefs::GetEnterBillAccnt, kSpecialPayables, kAccntPayable, 0, 0, 0},
    SourceRule{TVIEW_BILLREFUND, &AccountPrefs::GetEnterBillAccnt, kSpecialPayables, kAccntPayable, 0, 0, 0},
    SourceRule{TVIEW_ITEMRECEIPT, &AccountPrefs::GetEnterBillAccnt, kSpecialPayables, kAccntPayable, 0, 0, 0},
    SourceRule{TVIEW_BILLCHECK, &AccountPrefs::GetBillCheckAccnt, 0, kAccntBank, 215, kNoBankAccnt, 0x10000},
    SourceRule{TVIEW_BILLCCARD, &AccountPrefs::GetBillCCardAccnt, 0, kAccntCreditCard, 219, kNoCardAccnt, 0},
    SourceRule{TVIEW_SALESTAXPMT, &AccountPrefs::GetPaySalesTaxAccnt, 0, kAccntBank, 217, kNoBankAccnt,
               0x20000},
    SourceRule{TVIEW_PURCHORD, nullptr, kSpecialPurchaseOrders, kAccntNonPosting, 0, 0, 0},
    SourceRule{TVIEW_SALESORDER, nullptr, kSpecialSalesOrders, kAccntNonPosting, 0, 0, 0},
    SourceRule{TVIEW_TRANSFER, &AccountPrefs::GetDefaultTransferAccnt, 0, kAccntsTransferable, 85,
               kNoTransferAccnt, 0},
    SourceRule{TVIEW_PAYCHECK, nullptr, 0, kAccntBank, 215, kNoBankAccnt, 0},
    SourceRule{TVIEW_LIABCHECK, nullptr, 0, kAccntBank, 215, kNoBankAccnt, 0},
};

bool IsPayroll(TViewType view) {
    return view == TVIEW_PAYCHECK || view == TVIEW_LIABCHECK;
}

// Filled in by Start, after which GetNewSourceAccnt changes only the currency. onlyForPayroll
// therefore holds through every search, even the last one among hidden accounts.
struct Wanted {
    uint32_t type = 0;
    SourceAccntOffer offer;
    uint32_t useDefault = 0;
    bool onlyForPayroll = false;
    CCurrency currency;  // not valid: that of the account
};

// A transfer stays with the type of the account that it came from last.
uint32_t TransferType(const CAccnt& account) {
    // Without an account the whole group stays open. A valid account outside the group narrows the
    // search to bank accounts.
    if (!account.IsValid()) return kAccntsTransferable;
    return DoAccntTypesMatch(account.GetType(), kAccntsTransferable) ? account.GetType() : kAccntBank;
}

const SourceRule* RuleOf(TViewType view) {
    const auto rule = std::ranges::find(kRules, view, &SourceRule::view);
    return rule == kRules.end() ? nullptr : &*rule;
}

CAccnt PreferredAccnt(const SourceRule& rule) {
    if (rule.view == TVIEW_PAYCHECK) return BankingPrefs().GetPayrollAccnt();
    if (rule.view == TVIEW_LIABCHECK) return BankingPrefs().GetPayLiabilityAccnt();
    return rule.preference ? (AccountPrefs().*rule.preference)() : CAccnt();
}

void StartPayroll(const CAccnt& account, TViewType view, Wanted& wanted) {
    CPayrollDynPrefs* prefs = GetPPayrollDynPrefs();
    bool isPaycheck = view == TVIEW_PAYCHECK;
    bool useIt = isPaycheck ? prefs->GetUseDefaultPayCheckAccnt() : prefs->GetUseDefaultPayLiabAccnt();
    // Replaces the value that StartByRule derived from the missing preference, so this has to run
    // after the offer is set. The front window is passed over only if the user wants the default
    // account and that account can serve.
    wanted.offer.skipFrontWindow =
        useIt && account.IsValid() && account.GetType() == kAccntBank && account.IsUsableForPayroll();
    constexpr int16_t kNoHomeCurrencyAccnt = 281;
    // With several currencies another question is asked: item 281 instead of the 215 of the table,
    // under the same title 9.
    if (PrefGetPrefHandle()->GetUseMultiCurrency()) wanted.offer.messageItem = kNoHomeCurrencyAccnt;
    wanted.onlyForPayroll = true;
}

// A valid currency also lets accounts in the home currency through; one that is not valid sets no
// limit.
bool Takes(const CAccnt& account, const Wanted& wanted) {
    return (!wanted.onlyForPayroll || account.IsUsableForPayroll()) &&
           (wanted.currency.IsNotValid() || IsInHomeOr(account, wanted.currency));
}

// Stricter than Takes, which is all that FindFirst asks: there the list view sees to the type, and
// hideMode to the hidden accounts.
bool IsUsable(const CAccnt& account, const Wanted& wanted) {
    return account.IsValid() && DoAccntTypesMatch(account.GetType(), int32_t(wanted.type)) &&
           !account.GetIsHidden() && !account.GetDeleted() && Takes(account, wanted);
}

void StartByRule(const SourceRule& rule, CAccnt& account, Wanted& wanted) {
    wanted.type = uint32_t(rule.type);
    account = PreferredAccnt(rule);
    // Only views with a special account look here for the one used last; the others come to it in
    // GetNewSourceAccnt. For an invoice the order is preference, last used, then the special
    // receivables account, made if it is missing.
    if (!account.IsValid() && rule.special) account = AccountUsedLast(rule.view, GetHomeCurrency());
    // The currency and the payroll demand are not set yet, so only type, hidden and deleted count.
    // A preferred account that is hidden is valid and skips the line above, but is replaced here.
    if (!IsUsable(account, wanted) && rule.special) account.FindSpecial(rule.special, kMakeMissing);
    wanted.offer = {rule.message, rule.title, rule.preference == nullptr};
    wanted.useDefault = rule.useDefault;
    if (rule.view == TVIEW_TRANSFER) wanted.type = TransferType(account);
    if (IsPayroll(rule.view)) StartPayroll(account, rule.view, wanted);
}

void AskFrontWindow(CAccnt& account, const Wanted& wanted) {
    constexpr int32_t kHighlightedAccnt = 5;
    HighLightInfo highlighted;
    SendMessageA(WMFrontWindow(), kWmHighlighted, 0, LPARAM(&highlighted));
    if (highlighted.kind != kHighlightedAccnt) return;
    CAccnt front(highlighted.recNum);
    // IsUsable may accept a whole group of types, but the highlighted account must have the very
    // type. If a transfer was narrowed to bank accounts, a highlighted credit card account changes
    // nothing.
    if (IsUsable(front, wanted) && uint32_t(front.GetType()) == wanted.type) account = front;
}

bool FindFirst(CAccnt& account, const Wanted& wanted, int16_t hideMode) {
    // The list's view number is the account type plus one, here as in OfferNewAccnt.
    EdListViewIter accounts(GetAccntListPtr(), int16_t(wanted.type + 1), hideMode);
    for (bool more = accounts.First(account); more; more = accounts.Next(account)) {
        if (Takes(account, wanted)) return true;
    }
    // The iterator writes into `account` as it goes, so a rejected one could be left in it.
    // GetNewSourceAccnt later tells by IsValid whether anything was found.
    account = CAccnt();
    return false;
}

void OfferNewAccnt(CAccnt& account, const Wanted& wanted) {
    if (!wanted.offer.messageItem) return;
    MessageContextContainer message(__FILE__, __LINE__, __func__);
    if (!message.YesNoMsgO(GetKXWinInstance(), kTextsQuestions, wanted.offer.titleItem,
                           wanted.offer.messageItem))
        return;
    CAccnt added;
    // If nothing is added, `account` stays as FindFirst left it, which is empty, and
    // GetNewSourceAccnt then calls ForgetDefault.
    if (EdListSetupItem(added, GetAccntListPtr(), int16_t(wanted.type + 1), nullptr, "", nullptr, {}))
        account = added;
}

// The next new transaction does not insist on an account that there isn't.
void ForgetDefault(TViewType view, const Wanted& wanted) {
    // For a check this turns off 0x2000, for a deposit 0x40000. The payroll views have 0 in the
    // table and keep their setting in the payroll preferences.
    if (wanted.useDefault) AccountPrefs().SetUseDefaultAccnt(wanted.useDefault, false);
    if (view == TVIEW_PAYCHECK) GetPPayrollDynPrefs()->SetUseDefaultPayCheckAccnt(false);
    if (view == TVIEW_LIABCHECK) GetPPayrollDynPrefs()->SetUseDefaultPayLiabAccnt(false);
}

// The account to begin with and what it must be like; false: that is all there is to say about the kind.
bool Start(CAccnt& account, TViewType view, Wanted& wanted) {
    // A journal entry takes its preferred account unchecked and an inventory transfer takes none;
    // neither goes on to a search or an offer.
    if (view == TVIEW_GENJRNL || view == TVIEW_INVENTORYTRANSFER) {
        account = view == TVIEW_GENJRNL ? BankingPrefs().GetGenJrnlAccnt() : CAccnt();
        return false;
    }
    if (const SourceRule* rule = RuleOf(view)) {
        StartByRule(*rule, account, wanted);
        return true;
    }
    // A registered view supplies type, offer and account itself and then goes through the same
    // search. For an unknown view `account` stays as the caller passed it.
    TransView* registered = GetPTransView(view);
    return registered && registered->GetDefaultAccount(&wanted.offer, &wanted.type, &account);
}

}  // namespace

void GetNewSourceAccnt(CAccnt& account, TViewType view, const CCurrency& currency) {
    Wanted wanted;
    if (!Start(account, view, wanted)) return;
    wanted.currency = currency;
    // Comes before the check of the preferred account, so a fitting highlighted account wins over
    // the preference.
    if (!wanted.offer.skipFrontWindow) AskFrontWindow(account, wanted);
    if (IsUsable(account, wanted) || IsUsable(account = AccountUsedLast(view, currency), wanted)) return;
    // Set only now: without a currency, the preferred account and the one used last may be in any,
    // and just the search through the list tries the home currency first.
    if (currency.IsNotValid()) wanted.currency = GetHomeCurrency();  // most payees have it
    if (FindFirst(account, wanted, kLeaveHiddenOut)) return;
    // No account in the wanted currency, so any currency will do, and hidden accounts are tried
    // only after all visible ones.
    wanted.currency = {};
    if (FindFirst(account, wanted, kLeaveHiddenOut) || FindFirst(account, wanted, kWithHidden)) return;
    OfferNewAccnt(account, wanted);
    if (!account.IsValid()) ForgetDefault(view, wanted);
}

// A transfer goes either way, so the last one tells nothing. Customers owe on the company's usual account
// until somebody says otherwise.
void RememberSourceAccnt(const CAccnt& account, TViewType view, const CCurrency& currency,
                         const CAccnt& from) {
    if (RuleOf(view) && view != TVIEW_TRANSFER && account.GetType() != kAccntReceivable)
        KeepAccountUsedLast(view, currency, account, from);
}
// Files the account under the transaction's own currency, so the next lookup for that view and
// currency can find it.
void RememberSourceAccnt(const CTransaction& recorded, const CAccnt& from) {
    RememberSourceAccnt(recorded.GetSourceTarget()->GetAccnt(), recorded.GetTViewType(),
                        recorded.GetCurrencyHelper()->GetCurrency(), from);
}

// Reads oldT, so an account changed in the edit record but not yet saved does not show. A
// transaction without a record number gives an empty account.
CAccnt RecordedSourceAccnt(const CTransaction& transaction) {
    return transaction.GetRecNum() ? transaction.GetTEditHandle()->oldT->GetTarget(0)->GetAccnt() : CAccnt();
}

// Tells only whether the preferences name an account, not whether it could be used. Purchase and
// sales orders have a rule but no preference, so the answer for them is false.
bool IsSourceAccntNamed(TViewType view) {
    const SourceRule* rule = RuleOf(view);
    return rule && PreferredAccnt(*rule).IsValid();
}

// A registered view decides for itself; the switch serves the rest, and a view that it does not
// list requires an account. kRules plays no part: a purchase order has a rule there and still
// requires none.
bool ViewRequiresSourceAccnt(TViewType view) {
    if (TransView* registered = GetPTransView(view)) return registered->RequiresSourceAccnt();
    switch (view) {
        case TVIEW_GENJRNL:
        case TVIEW_PURCHORD:
        case TVIEW_BEGINBALCHECK:
        case TVIEW_LIABADJUST:
        case TVIEW_CARRYOVER:
        case TVIEW_PRIORPMT:
        case TVIEW_REFUNDCHECK:
        case TVIEW_AR_CCREFUND:
        case TVIEW_INVENTORYTRANSFER:
        case TVIEW_ITEMADJ:
        case TVIEW_BUILDASSEMBLY:
            return false;
        default:
            return true;
    }
}
