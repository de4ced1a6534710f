#pragma once
// Asks at which check number the user wants to hear that blank checks run out (WarnReorderChecks).

#include "host/books/catalogmodel/accnt.h"

void SetCheckReorderReminder(CAccnt account);  // not valid: the one that checks are written from
