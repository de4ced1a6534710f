#pragma once
// An invoice that gets another job of its customer stays paid.

struct AppliedAmount;
class TargType;

// Whoever has paid the charge pays for it under its new name, too, and his payment can be changed.
bool GoesAlong(const AppliedAmount& link, const TargType& before, const TargType& now);
