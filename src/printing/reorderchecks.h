#pragma once
// Asks at which check number the user wants to hear that blank checks run out (WarnReorderChecks).

#include "host/books/catalogmodel/accnt.h"

// Account not valid: the one that checks are written from. Unasked, it is only offered.
void SetCheckReorderReminder(CAccnt account, bool isUnasked);
void OrderChecks();  // no service takes the order: it is logged, and the user told
