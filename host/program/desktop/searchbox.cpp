/*
 * Lets the user type a search text over the canvas and hands it to the engine together with the
 * window last given to Follow. Without such a window the box is hidden and its handlers leave
 * Input alone. Gaining and losing the focus tell the engine when searching begins and ends.
 */
#include "host/program/desktop/searchbox.h"

#include <QKeyEvent>

#include "host/ground/base/window.h"
#include "host/program/desktop/commandstrip.h"
#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/input.h"

SearchBox::SearchBox(QWidget* canvas) : QLineEdit(canvas) {
    Look::MakeBare(*this);
    setStyleSheet("QLineEdit { background: transparent; border: none; }");  // the strip writes behind it
    setFocusPolicy(Qt::ClickFocus);
    hide();
}

void SearchBox::Follow(FormWinTag* window) {
    // Set before the box may hide: hiding a focused widget takes its focus away, and focusOutEvent
    // must then not reach a window that has gone.
    m_window = window;
    QRect box = window ? CommandStrip::SearchRect(*window, parentWidget()->width()) : QRect();
    setVisible(!box.isEmpty());
    if (box.isEmpty()) return;
    setGeometry(box.adjusted(Look::kTextInset - 2, 1, -CommandStrip::kFoundWidth, -1));
}

void SearchBox::keyPressEvent(QKeyEvent* event) {
    NoteUserInput();
    if (!m_window) return;
    switch (event->key()) {
        case Qt::Key_Return:
        case Qt::Key_Enter:
            Input::Search(m_window, text().toUtf8().constData(), event->modifiers() & Qt::ShiftModifier);
            return;
        case Qt::Key_Escape:
        case Qt::Key_Tab:
        case Qt::Key_Backtab:
            // As the focus leaves the box, focusOutEvent ends the search before MoveFocus acts on
            // the form.
            parentWidget()->setFocus();
            Input::MoveFocus(m_window, false);
            return;
        default:
            QLineEdit::keyPressEvent(event);
            event->accept();  // what it doesn't know is not meant for the form
    }
}

void SearchBox::focusInEvent(QFocusEvent* event) {
    QLineEdit::focusInEvent(event);
    if (!m_window) return;
    setText(TextOf(m_window->bar->searched));
    // Selected, so that typing replaces the former text.
    selectAll();
    Input::EnterSearch(m_window, true);
}
void SearchBox::focusOutEvent(QFocusEvent* event) {
    QLineEdit::focusOutEvent(event);
    clear();  // the strip shows the text itself
    if (m_window) Input::EnterSearch(m_window, false);
}
