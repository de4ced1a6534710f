#pragma once
// A record that never changes again offers no change: what the layout marks with `changes` is disabled as
// long as it is shown, whatever the form enables meanwhile.

struct FormWinTag;

void ShowAsFinal(FormWinTag* window, bool isFinal);
