#pragma once
// An invoice that gets another job of its customer stays paid.

struct AppliedAmount;
class TargType;

// Whoever has paid the charge pays for it under its new name, too, and nobody is changing his payment.
bool GoesAlong(const AppliedAmount& link, const TargType& charge);
