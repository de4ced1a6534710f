#pragma once
// For windows that propose amounts; what that means stands in postingkernel/proposals.h.

class Proposal;

// False: the user is told what others have taken since, and the window shows him what is left.
bool IsAllLeft(const Proposal& proposal);
