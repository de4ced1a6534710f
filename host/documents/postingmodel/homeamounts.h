#pragma once
// The amounts of a transaction in the home currency. The whole is rounded to the cent once, on line 0: so
// much leaves the bank, or is owed. The other lines are rounded by themselves, and the largest evens out what
// that leaves. Used inside this library.

class TransTag;

void EvenOutHomeAmounts(TransTag& trans);
