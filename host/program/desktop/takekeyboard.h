#pragma once
// For the moment in which a dialog or a message closes. The desktop gives the keyboard to the window behind
// when it has noticed, on a busy machine long after, and what is typed until then reaches nobody.

class QWindow;

// Before the window goes that has the keyboard. Nothing happens while another program has it.
void TakeKeyboard(QWindow& next);
