/*
 * Compares a proposal with what others have taken meanwhile. If nothing was taken it stays silent;
 * otherwise it warns with the names or amounts that WhatIsTaken returns as text.
 */
#include "src/framework/proposing.h"

#include "host/books/postingkernel/proposals.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"

bool IsAllLeft(const Proposal& proposal) {
    constexpr int16_t kLookAgain = 19;
    const std::string taken = proposal.WhatIsTaken();
    if (taken.empty()) return true;
    Util::TString text;
    text.FormatParams(HostText(kTextsMultiUser, kLookAgain), taken.c_str());
    KXWarnMsgO(0, KX_HERE, text);
    return false;
}
