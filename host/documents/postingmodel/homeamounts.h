#pragma once
// The amounts of a transaction in the home currency. The whole is rounded to the cent once, on line 0: so
// much leaves the bank, or is owed. The other lines are rounded by themselves, and the largest evens out what
// that leaves; one on a bank account or a debt only where there is no other. Used inside this library.

class TransTag;

void EvenOutHomeAmounts(TransTag& trans);

// Earlier versions rounded the whole line by line. Whoever changes neither the rate nor a foreign amount of
// what they recorded moves no money. `stored` is null for a new one.
void KeepRecordedHomeAmounts(TransTag& trans, const TransTag* stored);
