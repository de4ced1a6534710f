#pragma once
// What a save asks about the serial numbers of its transaction. The windows check a number when it is typed;
// what was sold, bought or brought back since then, and what nobody has typed, is asked about here.

#include <cstdint>

#include "host/ground/base/tstring.h"

class CItem;
class CTransaction;
class TransTag;
struct TEditTag;

// The user knows what is wrong with these numbers, and may keep them: the save asks again only about those
// that have left the stock since.
void NumbersWereTold(const CTransaction& transaction, const CItem& item, const Util::TString& numbers);
void ForgetToldNumbers(const TEditTag* edit);  // another transaction stands there, or it was saved

constexpr int32_t kAskNumbers = 51;  // a question of TXNConfirm

// What is wrong with them, a sentence a line, but for what the save itself refuses. `saved` null: it is
// deleted.
Util::TString ListNumberFaults(const CTransaction& transaction, const TransTag* saved);
bool AreNumbersAccepted(const CTransaction& transaction);  // asks, where something is wrong
