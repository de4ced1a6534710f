#include "host/books/postingkernel/proposals.h"

#include "host/books/commonkit/moneytext.h"
#include "host/books/storekernel/refusal.h"

namespace {

const ProposalOfSave* g_ofSave = nullptr;

// A credit is proposed below zero.
bool IsTaken(const ProposedAmount& amount, const BalType& left) {
    const bool isCredit = amount.proposed.IsNegative();
    const auto isLess = [&](const BalType& than) { return isCredit ? left > than : left < than; };
    return isLess(amount.proposed) && isLess(amount.accepted);
}

}  // namespace

std::string Proposal::WhatIsTaken() const {
    std::string taken;
    const std::vector<BalType> left = m_ask ? m_ask() : std::vector<BalType>();
    for (size_t n = 0; n < m_amounts.size(); ++n) {
        const ProposedAmount& amount = m_amounts[n];
        if (!IsTaken(amount, left[n])) continue;
        taken += (taken.empty() ? "Of " : " Of ") + std::string(Money2Str(amount.proposed)) + " for " +
                 amount.what + ", " + std::string(Money2Str(left[n])) + " is left.";
    }
    return taken;
}

ProposalOfSave::ProposalOfSave(const Proposal& proposal)
    : m_proposal(proposal), m_outer(std::exchange(g_ofSave, this)) {}
ProposalOfSave::~ProposalOfSave() {
    g_ofSave = m_outer;
}

bool ProposalOfSave::IsLeft() {
    const std::string taken = g_ofSave ? g_ofSave->m_proposal.WhatIsTaken() : "";
    return taken.empty() || RefuseSave(taken);
}
