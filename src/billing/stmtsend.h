#pragma once
// Statements by e-mail. The user looks a single one through before it goes; several go into the out box, a
// message each, which is opened afterwards.

struct StmtEditTag;

// False: nothing was sent or the run was broken off; the user knows why.
bool SendStatements(const StmtEditTag& edit);

constexpr int kWarnNothingToSend = 108, kWarnNobodyCovered = 1210;
