#pragma once
// The one text in which a line keeps its serial numbers, as picker and dialogs put it together, and the order
// in which they offer numbers.

#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/tstring.h"

constexpr size_t LN_MULTI_SERIAL_OR_LOT_NUMBER_STRING = 4095;  // the longest such text

// The numbers behind those that `text` holds: joined by ", ", or by "," where only that fits. False: they
// don't fit at all, and `text` stays as it is. Empty numbers are left out.
bool AppendNumbers(Util::TString& text, const std::vector<Util::TString>& numbers);
// Whether they would, behind a text of that length.
bool DoNumbersFit(size_t lengthBefore, const std::vector<Util::TString>& numbers);
Util::TString JoinNumbers(size_t lengthBefore, const std::vector<Util::TString>& numbers);
void TellTooManyNumbers();

bool ExpiresEarlier(DateType32 a, DateType32 b);  // what has no date comes last

enum class DateChoice { kKeepStored, kUseNew, kUndecided };
// The numbers are known with another expiry date than the one that was entered.
DateChoice AskWhichExpirationDate(const char* item, const char* kindOfNumber, const char* numbers);
// The numbers have no expiry date; `text` is an entry of the host's warnings.
void TellExpirationDatesMissing(int32_t message, int32_t text, const char* numbers);
