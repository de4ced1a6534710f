#pragma once
// Tips that point at something in a window, each shown once to a user. The host has their texts; the window
// knows which it has, whether one may be shown now, and where.

struct FormWinTag;

void OfferFirstUseTip(FormWinTag* window);  // one at a time, after the window has appeared
