#pragma once
// What a revaluation gains or loses on debts holds for its day. On the next one they are worth again what
// their documents say, for the whole exchange difference is posted when they are paid
// (exchangedifferences.h). Two hidden lines for each debt take it back; they come, change and go with the
// revaluation. Money in the bank keeps its new worth until the next revaluation, and from then on has that
// which the next one gave it, also when an earlier one is entered, changed or deleted after it: two hidden
// lines of the next one make good for that.

#include <cstdint>

#include "host/books/commonkit/datetype.h"
#include "host/ground/baseruntime/baltype.h"

class BalanceChanges;
class TargType;
class TransTag;

// --- Used inside this library ---
// `previous` is what was stored before, null for a new one. What nobody has taken back of the revaluations of
// earlier versions goes with it.
void TakeBackOnNextDay(const TransTag* previous, const TransTag& revaluation, BalanceChanges& balances);
void KeepWorthOfMoney(const TransTag& deleted, BalanceChanges& balances);      // before it goes
void FitOtherRevaluations(const TransTag& deleted, BalanceChanges& balances);  // when it has gone

bool IsTakenBackOnNextDay(const TargType& line);

// --- What its window says ---
struct TakenBack {
    DateType32 date;  // the null date: nothing is
    BalType amount = BalType_ZERO_DOLLAR;
};
TakenBack ReadTakenBack(const TransTag& revaluation);
