#pragma once
// Windows of payments have no field for their template. They go by the one that the company prefers, which is
// chosen here; the open window hears of it by a command.

#include "host/books/catalogmodel/customstyle.h"

CCustomStyle PreferredTemplate(
    TViewType view);                           // not valid: its transactions name their templates themselves
bool ChoosePreferredTemplate(TViewType view);  // false: cancelled
