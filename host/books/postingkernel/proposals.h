#pragma once
// What a window proposes is looked at again when its user accepts it: others may have paid, ordered or taken
// back a part of it since. The window lists what he accepted, and how the books are asked what is left of it:
//
//   const Proposal proposal({{"Bay City", row.toPay, row.due}, …}, [&] { return WhatIsDue(rows); });
//   if (const std::string taken = proposal.WhatIsTaken(); !taken.empty()) return ShowAgain(taken);
//
// Each transaction that comes of it asks once more inside its save, when nobody can take anything any more:
//
//   const ProposalOfSave proposed(proposal);
//   payment->SaveKeepEditing(true);

#include <functional>
#include <string>
#include <vector>

#include "host/ground/baseruntime/baltype.h"

struct ProposedAmount {
    std::string what;  // as the window names it
    BalType accepted, proposed;
    bool isExact = false;  // who accepts less than there is by now would lose the rest
};

class Proposal {
  public:
    // What is left of each amount, in their order.
    using AskBooks = std::function<std::vector<BalType>()>;
    Proposal() = default;  // nothing was proposed
    Proposal(std::vector<ProposedAmount> amounts, AskBooks ask)
        : m_amounts(std::move(amounts)), m_ask(std::move(ask)) {}

    // "Of 97.22 for Bay City, 90.82 is left." Empty: there is still as much as was accepted. Who took more
    // than was proposed knew what he did, as long as that much is there.
    std::string WhatIsTaken() const;

  private:
    std::vector<ProposedAmount> m_amounts;
    AskBooks m_ask;
};

class ProposalOfSave {
  public:
    explicit ProposalOfSave(const Proposal& proposal);
    ProposalOfSave(const ProposalOfSave&) = delete;
    ProposalOfSave& operator=(const ProposalOfSave&) = delete;
    ~ProposalOfSave();

    static bool IsLeft();  // for the save alone; else it is refused

  private:
    const Proposal& m_proposal;
    const ProposalOfSave* const m_outer;
};
