#pragma once
// Help, offline: the sections of docs/bookkeeping.md, which comes with the program.

#include "host/ground/base/tstring.h"

// What the help says about a window's topic ("HAP_BILL_ENTER"); about working in any window for one that it
// doesn't know.
Util::TString HelpOn(const Util::TString& topic);
