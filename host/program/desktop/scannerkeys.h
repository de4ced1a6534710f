#pragma once
// A barcode scanner is a keyboard that types faster than people do. In a window that accepts barcodes each
// key waits a moment: when others follow at once they are a code, which the window gets as a whole; else it
// is typed, before anything else that the user has done meanwhile.

#include <QKeyEvent>

class FormCanvas;

namespace ScannerKeys {
// True: the key waits, or was the end of a code. `target` is the widget that would have got it.
bool Hold(FormCanvas& canvas, QObject* target, const QKeyEvent& event);
// The same while a message stands before the window, which gets the code when that is answered.
bool HoldAtMessage(QObject* target, const QKeyEvent& event);
bool AreMoreWaiting();  // behind the key that is being typed; a message that it brings drops them
void AnswerMessage();   // with the letter that was held: time goes by, and no other follows
}  // namespace ScannerKeys
