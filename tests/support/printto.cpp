/*
 * Lets GoogleTest print amounts and dates readably, with words where the text would be empty or
 * the date zero.
 */
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/moneytext.h"

void PrintTo(const BalType& value, std::ostream* out) {
    const Util::TString text = Money2Str(value, kMoneyPlain | kMoneyRate);
    *out << (text.IsEmpty() ? "no amount" : text.c_str());
}

void PrintTo(const DateType32& date, std::ostream* out) {
    *out << (date.IsZero() ? "no date" : DateToString(date).c_str());
}
