#pragma once
// What a line does to its account, in the account's own currency. Where its transaction is in another one,
// only the exchange rate of the day says so, and that may be entered or corrected later. The money has moved
// by then: a corrected amount moves it in proportion, also when the line was on another account for a while.
// Used inside this library.

class BalType;
class TargType;

// `stored` is the line as it was, an empty one for a new line.
BalType AmountOnAccount(const TargType& line, const TargType& stored);
