/*
 * Proposes accounts for money from how earlier transactions were booked. The payment methods of
 * the transaction at hand and of each stored one are reduced to comparable sets, and FindLatest
 * walks the stored ones from the newest back until a predicate accepts one. What the predicate
 * notes about those it turned down then steers the fallbacks, which end at a bank account or at no
 * proposal. Nothing is written here.
 */
#include "host/documents/postingmodel/accountofmoney.h"

#include <algorithm>
#include <set>

#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/settingsstore/usedaccounts.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/earlypayment.h"
#include "host/documents/postingmodel/transaction.h"

using namespace KxEnumerations;

namespace {

using Methods = std::set<int32_t>;  // their numbers; 0: nobody has said how it was paid

bool IsCash(int32_t method) {
    return method && CPayMeth(method).GetType() == kPayCash;
}

// Cash that goes along with checks says nothing about cash.
Methods WithoutChange(Methods methods) {
    // The set that comes back is never empty, so callers may dereference begin(); two transactions
    // without a method also match each other through the 0.
    if (methods.empty()) return {0};
    // Afterwards the set is all cash or has none, so its first element speaks for the whole: cash
    // and check together leave just the check.
    if (!std::ranges::all_of(methods, &IsCash)) std::erase_if(methods, &IsCash);
    return methods;
}

Methods MethodsOf(const TransTag& trans) {
    Methods methods;
    for (int32_t n = 0; const TargType* line = trans.GetTarget(n); ++n) {
        if (line->GetPayMeth().IsValid()) methods.insert(line->GetPayMeth().GetRecNum());
    }
    return WithoutChange(methods);
}

struct Stored {
    CAccnt account;
    Methods methods;
};
Stored ReadStored(uint32_t master) {
    Stored stored;
    // The line at place 0 gives the account and is read even without a method; the other lines
    // count for their methods alone.
    Sql line(
        "SELECT place, account, payMeth FROM line WHERE master = ? AND (place = 0 OR payMeth IS NOT NULL)");
    for (line.With(master); line.Next();) {
        if (line.Int(0) == 0) stored.account = CAccnt(int32_t(line.Int(1)));
        if (line.Int(2)) stored.methods.insert(int32_t(line.Int(2)));
    }
    stored.methods = WithoutChange(stored.methods);
    return stored;
}

bool IsKeptIn(const CAccnt& account, const CCurrency& currency) {
    // Stricter than IsInHomeOr: a home-currency account may take foreign money but does not keep
    // it.
    return currency.IsHomeCurrency() ? !account.IsForeignCurrency() : account.GetCurrency() == currency;
}

CAccnt FirstBankIn(const CCurrency& currency) {
    CAccnt bank;
    EdListViewIter banks(GetAccntListPtr(), kAccntBank + 1, 0);
    for (bool more = banks.First(bank); more; more = banks.Next(bank)) {
        if (IsKeptIn(bank, currency)) return bank;
    }
    return {};
}

constexpr uint32_t Kind(TViewType view) {
    return 1u << view;
}

// Of those that were entered last in the currency, the latest first; in a company of many years it takes no
// longer.
template <class IsWanted>
CAccnt FindLatest(uint32_t kinds, const CCurrency& currency, IsWanted isWanted) {
    // The first limit bounds the rows that are filtered by kind and currency, the second those
    // whose lines are read one by one. A match further back is not found.
    constexpr int32_t kOfAllKinds = 10000, kLookedAt = 200;
    Sql latest(
        "SELECT id FROM (SELECT id, view, currency FROM master ORDER BY id DESC LIMIT ?) "
        "WHERE ? >> view & 1 AND coalesce(nullif(currency, 0), ?) = ? ORDER BY id DESC LIMIT ?");
    latest.With(kOfAllKinds, kinds, GetHomeCurrency().GetRecNum(), currency.GetRecNum(), kLookedAt);
    while (latest.Next()) {
        const Stored stored = ReadStored(uint32_t(latest.Int(0)));
        const CAccnt& account = stored.account;
        // Tested before isWanted is asked, so a predicate that takes notes sees usable accounts
        // only.
        const bool takesIt = account.IsValid() && !account.GetIsHidden() && IsInHomeOr(account, currency);
        if (takesIt && isWanted(stored)) return account;
    }
    return {};
}

}  // namespace

CAccnt UsualBank() {
    CAccnt usual;
    for (const TViewType view : {TVIEW_CHECK, TVIEW_BILLCHECK, TVIEW_PAYCHECK, TVIEW_LIABCHECK}) {
        const CAccnt used = AccountUsedLast(view);
        if (!used.IsValid() || used.GetIsHidden() || used.IsForeignCurrency()) continue;
        // On equal balances the account of the earlier view stays.
        if (!usual.IsValid() || used.GetTotalEndingBal() > usual.GetTotalEndingBal()) usual = used;
    }
    return usual.IsValid() ? usual : FirstBankIn(GetHomeCurrency());
}

bool IsForMoneyOfItsCurrency(const CTransaction& money) {
    const CAccnt& account = money.GetTEditHandle()->t->GetTarget(0)->GetAccnt();
    return !account.IsValid() || IsKeptIn(account, money.GetCurrencyHelper()->GetCurrency());
}

CAccnt AccountOfSuchMoney(const CTransaction& money) {
    const Methods wanted = MethodsOf(*money.GetTEditHandle()->t);
    const CCurrency currency = money.GetCurrencyHelper()->GetCurrency();
    CAccnt ofOthers;
    bool isCashApart = false;
    // Besides answering, this remembers from the rejected transactions whether one was cash and
    // which account the latest other one used.
    const auto isSuchMoney = [&](const Stored& stored) {
        if (std::ranges::any_of(stored.methods, [&](int32_t method) { return wanted.contains(method); }))
            return true;
        const bool isCash = IsCash(*stored.methods.begin());
        isCashApart |= isCash;
        if (!isCash && !ofOthers.IsValid()) ofOthers = stored.account;
        return false;
    };
    const CAccnt used = FindLatest(Kind(money.GetTViewType()), currency, isSuchMoney);
    if (used.IsValid()) return used;
    if (!currency.IsHomeCurrency()) return ofOthers.IsValid() ? ofOthers : FirstBankIn(currency);
    // Without cash among those passed over, the present account may stay. If a check is at hand
    // and all earlier money was cash, there is no other account to copy and UsualBank decides.
    if (!isCashApart && IsForMoneyOfItsCurrency(money)) return {};
    return ofOthers.IsValid() ? ofOthers : UsualBank();
}

CAccnt AccountOfCash(const CCurrency& currency) {
    constexpr uint32_t kBringMoney = Kind(TVIEW_DEPOSIT) | Kind(TVIEW_CASHSALE) | Kind(TVIEW_APPPAY);
    return FindLatest(kBringMoney, currency, [](const Stored& stored) {
        return stored.account.GetType() == kAccntBank && IsCash(*stored.methods.begin());
    });
}
