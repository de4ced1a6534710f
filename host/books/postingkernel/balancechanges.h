#pragma once
// What a save or a deletion does to the running balances of accounts and names. Used inside this library.

#include <map>
#include <set>

#include "host/books/catalogmodel/balances.h"
#include "host/books/postingkernel/transtag.h"

class BalanceChanges {
  public:
    void Add(const TransTag& trans, int sign);  // -1 takes back what the transaction did
    void Add(const TargType& line, int sign);
    void Store() const;  // inside the WriteTransaction of the save
    void Tell() const;   // every account, after the save

    static void TellAccount(int32_t recNum);
    static constexpr int32_t kNote = -1;  // kind of the CompanyChange that names an account

  private:
    void Add(BalanceOf kind, const CAbstractEdListElement& element, const BalType& amount, int sign);
    std::set<int32_t> Accounts() const;

    std::map<std::pair<BalanceOf, int32_t>, int64_t> m_amounts;  // in 1/100,000
};
