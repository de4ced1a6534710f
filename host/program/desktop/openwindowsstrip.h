#pragma once
// The strip of tabs below the menus, one for each open window. What a window that fills the desk would have
// in its title bar stands here: its name and its signs.

#include <QPointer>
#include <QWidget>
#include <vector>

#include "host/ground/base/system.h"
#include "host/program/desktop/formframe.h"
#include "host/program/desktop/windowsigns.h"

class OpenWindowsStrip : public QWidget {
  public:
    explicit OpenWindowsStrip(QWidget* parent);
    void Follow(FormFrame* front);
    const WindowSigns& Signs() const { return m_signs; }  // of the front window, if it fills the desk

  protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void leaveEvent(QEvent* event) override;

  private:
    struct Entry;
    std::vector<Entry> Entries() const;
    HWND WindowAt(const QPoint& point) const;
    void Hover(const QPoint& point);

    std::vector<HWND> m_windows;
    QPointer<FormFrame> m_front;
    WindowSigns m_signs;
};
