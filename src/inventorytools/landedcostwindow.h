#pragma once
// "Landed Cost": the user ticks the shipping bills whose cost belongs to the goods of a bill. Their sum is
// spread over its stock lines in proportion to their amounts, and handed to the bill's window.

class CBill;

void SpreadLandedCost(CBill& bill);  // which the bill window in front shows
