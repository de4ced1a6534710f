#pragma once
// What one write does to the links between lines, and all that follows from them: exchange differences, the
// lists of what is open, the news for other windows and programs. Used inside this library.

#include <functional>
#include <initializer_list>
#include <set>
#include <vector>

#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/balancechanges.h"

class Settlement {
  public:
    // --- Inside the WriteTransaction ---
    void Put(const AppliedAmount& link, uint32_t made);
    void LineIsSaved(const TargType& before, const TargType& now);  // `before` is empty for a new line
    void LineIsDropped(const TargType& line);
    void Store(uint32_t savedMaster = 0);           // when the lines are as they will stay
    bool FitDiscounts(uint32_t savedMaster) const;  // last of all

    // Links that the work stores are told with this settlement's.
    void RunAlongside(const std::function<void()>& work);

    // --- After it ---
    void TellLines(uint32_t savedMaster = 0) const;  // the saved transaction has told of itself
    void TellBalances() const;
    void TellOrLeaveToSave() const;

  private:
    using Lines = std::set<uint32_t>;

    void Touch(const TargType& line);
    void Relink(std::initializer_list<uint32_t> lines);  // 0 is none
    void MoveOwnedLinks(const TargType& source);
    void GiveWay(const AppliedAmount& less);
    void DropAppliedAmounts(uint32_t line);
    void DropLinksTo(uint32_t line);
    void GrowAgain(const std::vector<AppliedAmount>& former);

    // What Store begins with.
    Lines m_openLines, m_orderLines;  // saved ones that may be open, or may have been
    Lines m_relinked;                 // whose links have changed
    Lines m_discounts;                // that have changed, or whose charges have

    // What it has found.
    Lines m_changed;  // whose transactions others see otherwise now
    BalanceChanges m_balances;
    std::vector<BalanceChanges> m_balancesAlongside;
};
