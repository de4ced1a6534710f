#pragma once
// The main frame: menus, the strip of open windows, and the desk on which the form windows lie.

#include <QMainWindow>
#include <vector>

#include "host/ground/base/system.h"

class BeginningLinks;

class OpenWindowsStrip : public QWidget {
  public:
    explicit OpenWindowsStrip(QWidget* parent);
    void Follow();

  protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;

  private:
    struct Entry;
    std::vector<Entry> Entries() const;

    std::vector<HWND> m_windows;
};

class MainWindow : public QMainWindow {
  public:
    MainWindow();
    ~MainWindow() override;

    QWidget* Desk() { return m_desk; }
    void Follow();  // menus, open windows and title, as they are now

  protected:
    void keyPressEvent(QKeyEvent* event) override;
    void closeEvent(QCloseEvent* event) override;

  private:
    QRect FirstPlace() const;
    void ShowMenus();

    OpenWindowsStrip* m_strip;
    QWidget* m_desk;
    BeginningLinks* m_beginning;
    QRect m_firstPlace;
    std::vector<HMENU> m_menus;
};
