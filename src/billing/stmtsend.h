#pragma once
// Statements by e-mail or fax. The user looks a single one through before it goes; several go into the out
// box, a message each, which is opened afterwards.

#include <cstdint>

struct FormWinTag;
struct StmtEditTag;

constexpr int16_t kStmtEmail = 7022, kStmtFax = 7023;  // commands of the statements window
constexpr int16_t kStmtViewSelected = 7024;  // its button at which warnings about the selection stand
constexpr int32_t kWarnNothingToSend = 108, kWarnNobodyCovered = 1210;

// False: the run failed, or a customer of it can't be reached; the user knows why.
bool SendStatements(const StmtEditTag& edit, int16_t command, FormWinTag* window);
