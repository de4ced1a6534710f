#pragma once
// What the keys do in a form window: the form hears of each one first, then the table of this file acts, and
// what is left goes to the editor.

#include <QKeyEvent>

class FormCanvas;

namespace FormKeys {

// For presses, releases and what Qt asks before a menu may take a key; true: nobody else needs it.
bool Handle(FormCanvas& canvas, QKeyEvent* event);

}  // namespace FormKeys
