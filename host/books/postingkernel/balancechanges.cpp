/*
 * Gathers in memory what a save or a deletion does to balances, then adds the sums to the stored
 * rows and tells the accounts' windows. Adding the former state with -1 and the new one with 1
 * leaves only the difference in the map. Store belongs inside the write transaction and Tell after
 * it; both take their accounts from the same map, so an account whose sum came to zero is still
 * noted and told.
 */
#include "host/books/postingkernel/balancechanges.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/storekernel/changelog.h"
#include "host/books/storekernel/companyfile.h"

namespace {

// Money never becomes a binary fraction, not even by overflow: such a save is refused.
const CompanySchema kBalances(
    "CREATE TABLE IF NOT EXISTS balance(kind INTEGER, record INTEGER, "
    "amount INTEGER NOT NULL CHECK(typeof(amount) = 'integer'), PRIMARY KEY(kind, record)) WITHOUT ROWID");

bool IsOwedOrOwing(const CAccnt& account) {
    return account.GetType() == KxEnumerations::kAccntReceivable ||
           account.GetType() == KxEnumerations::kAccntPayable;
}

}  // namespace

void BalanceChanges::Add(const TransTag& trans, int sign) {
    for (int32_t n = 0; n <= trans.GetNumTargets(); ++n) Add(*trans.GetTarget(n), sign);
}

// One line can touch three balances: its account in home currency, the account in its own currency
// if that is foreign, and the name if the account is receivable or payable. The name's balance is
// kept in home currency.
void BalanceChanges::Add(const TargType& line, int sign) {
    const CAccnt& account = line.GetAccnt();
    if (!line.GetIsPosted() || !account.IsValid()) return;
    Add(BalanceOf::kAccntInHomeCurrency, account, line.GetAmount(), sign);
    if (account.IsForeignCurrency()) Add(BalanceOf::kAccnt, account, line.GetAccntAmount(), sign);
    if (IsOwedOrOwing(account)) Add(BalanceOf::kName, line.GetName(), line.GetAmount(), sign);
}

// Summed as integers, so nothing is rounded: 12.50 with sign -1 takes 1,250,000 off the entry. An
// element that isn't valid, such as a missing name, is passed over.
void BalanceChanges::Add(BalanceOf kind, const CAbstractEdListElement& element, const BalType& amount,
                         int sign) {
    if (element.IsValid()) m_amounts[{kind, element.GetRecNum()}] += sign * amount.Figure();
}

void BalanceChanges::Store() const {
    // In the update, amount is the stored figure and excluded.amount the new one: 500 stored and a
    // change of -200 leave 300.
    Sql change(
        "INSERT INTO balance(kind, record, amount) VALUES(?, ?, ?) "
        "ON CONFLICT(kind, record) DO UPDATE SET amount = amount + excluded.amount");
    for (const auto& [of, amount] : m_amounts) change.With(of.first, of.second, amount).Run();
    for (int32_t account : Accounts()) NoteChange({ChangeOf::kTransaction, kNote, 0, uint32_t(account)});
}

void BalanceChanges::Tell() const {
    for (int32_t account : Accounts()) TellAccount(account);
}

void BalanceChanges::TellAccount(int32_t recNum) {
    CAccnt account(recNum);
    CNotifyDataAccntBalChanged data;
    data.account = &account;
    CNotify<CNotifyDataAccntBalChanged>::NotifyAll(&data);
}

// With those above them, whose windows show the balance of all.
std::set<int32_t> BalanceChanges::Accounts() const {
    std::set<int32_t> accounts;
    for (const auto& [of, amount] : m_amounts) {
        // Names have record numbers of their own, which would be taken for accounts here. The home
        // currency entry is enough, because Add makes one for each account it touches.
        if (of.first != BalanceOf::kAccntInHomeCurrency) continue;
        for (CAccnt account(of.second); account.IsValid(); account = CAccnt(account.GetParentRecNum()))
            accounts.insert(account.GetRecNum());
    }
    return accounts;
}
