#pragma once
// A void transaction is known by the mark that stands before the memo of its first line.

#include "host/ground/base/tstring.h"

class TargType;

bool HasVoidMark(const TargType& source);
Util::TString WithVoidMark(const Util::TString& memo);  // once
Util::TString WithoutVoidMark(const Util::TString& memo);
// The card processor has voided it as well, and the memo says so.
bool IsVoidedOnline(const Util::TString& memo);
Util::TString WithOnlineMark(const Util::TString& memo);
// What becomes of a memo that is typed there: who writes why it was voided doesn't take the mark away.
Util::TString MemoFor(const TargType& line, const Util::TString& typed);
