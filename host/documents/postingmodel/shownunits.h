#pragma once
// Units of measure can be switched off again. What is counted in another one than the base unit goes on
// saying so, or a dozen would pass for one piece.

class CTransaction;
class TargType;

bool ShowsUnit(const TargType& line);
bool ShowsUnits(const CTransaction& transaction);  // any of its lines does
