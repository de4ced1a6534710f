#pragma once
// A message box. Its size follows its text; its buttons answer to Enter, Escape, arrows and their letters.

#include <QKeyEvent>
#include <QLineEdit>
#include <QTextDocument>
#include <QWidget>
#include <vector>

#include "host/screen/screenengine/view.h"

class MessageView : public QWidget {
  public:
    MessageView(QWidget* frame, OpenMessageBox* box);
    void Forget() { m_box = nullptr; }  // it is answered

    QLineEdit* Field() const { return m_field; }  // in which something is asked for; null: nothing is
    QRect ButtonRect(int32_t button) const { return m_buttons[size_t(button)]; }

  protected:
    void paintEvent(QPaintEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent*) override {}  // its first click may have opened the message
    void closeEvent(QCloseEvent* event) override;
    bool focusNextPrevChild(bool forward) override;

  private:
    void LayOut();
    void LayOutButtons(int width, int top);
    int ButtonWithKey(const QKeyEvent& event) const;  // -1 none
    void UseLetter(const QKeyEvent& event);
    void Answer(int button);
    int ButtonAt(const QPoint& point) const;  // -1 none; the number of buttons: the check box
    int FocusedStop() const;

    OpenMessageBox* m_box;
    QTextDocument m_text;
    QLineEdit* m_field = nullptr;
    QRect m_signRect, m_titleRect, m_textRect, m_fieldRect, m_checkRect;
    std::vector<QRect> m_buttons;
    int m_textWidth, m_focused = 0, m_pressed = -1;
    bool m_isMarked = false;  // a button, by its letter
    int m_bandTop = 0;        // of the grey band in which the buttons stand
};
