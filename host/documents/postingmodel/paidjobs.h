#pragma once
// An invoice that gets another job of its customer stays paid.

struct AppliedAmount;
class TargType;

// The payer pays for that charge under its new name, too, and nobody is changing his payment.
bool GoesAlong(const AppliedAmount& link, const TargType& charge);
