/*
 * Compares what a user accepted with what the books have left and puts the difference into words.
 * A ProposalOfSave makes its proposal the current one for its scope, where IsLeft finds it; scopes
 * may nest, and each restores the outer one.
 */
#include "host/books/postingkernel/proposals.h"

#include "host/books/commonkit/moneytext.h"
#include "host/books/storekernel/refusal.h"

namespace {

const ProposalOfSave* g_ofSave = nullptr;

// A credit is proposed below zero.
bool IsTaken(const ProposedAmount& amount, const BalType& left) {
    // Both must fall short: of 100 proposed and 60 accepted, 80 left is enough. For a credit of
    // -50, -30 is less.
    const bool isCredit = amount.proposed.IsNegative();
    const auto isLess = [&](const BalType& than) { return isCredit ? left > than : left < than; };
    return isLess(amount.proposed) && isLess(amount.accepted);
}

std::string Tell(const ProposedAmount& amount, const BalType& left) {
    const std::string proposed = Money2Str(amount.proposed).c_str(), now = Money2Str(left).c_str();
    if (IsTaken(amount, left)) return "Of " + proposed + " for " + amount.what + ", " + now + " is left.";
    if (amount.isExact && left != amount.accepted) return "For " + amount.what + " it is " + now + " now.";
    return "";
}

}  // namespace

std::string Proposal::WhatIsTaken() const {
    std::string taken;
    // Balances are matched by position, so m_ask must answer one for each amount.
    const std::vector<BalType> left = m_ask ? m_ask() : std::vector<BalType>();
    for (size_t n = 0; n < m_amounts.size(); ++n) {
        const std::string told = Tell(m_amounts[n], left[n]);
        taken += (taken.empty() || told.empty() ? "" : " ") + told;
    }
    return taken;
}

ProposalOfSave::ProposalOfSave(const Proposal& proposal)
    : m_proposal(proposal), m_outer(std::exchange(g_ofSave, this)) {}
ProposalOfSave::~ProposalOfSave() {
    g_ofSave = m_outer;
}

// Without a current proposal nothing can be missing.
bool ProposalOfSave::IsLeft() {
    const std::string taken = g_ofSave ? g_ofSave->m_proposal.WhatIsTaken() : "";
    return taken.empty() || RefuseSave(taken);
}
