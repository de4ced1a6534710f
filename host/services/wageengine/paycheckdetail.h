#pragma once
// Paycheck Detail: the window in which a paycheck gets its pay period, its hours and its lines.

class CPaycheck;
struct FormWinTag;

void KXPReviewPaycheck(FormWinTag* window, CPaycheck* paycheck);  // whose edit lock the caller holds
