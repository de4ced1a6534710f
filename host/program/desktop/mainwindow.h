#pragma once
// The main frame: menus, the strip of open windows, and the desk on which the form windows lie.

#include <QMainWindow>
#include <vector>

#include "host/ground/base/system.h"

class BeginningLinks;
class FormFrame;
class OpenWindowsStrip;

class MainWindow : public QMainWindow {
  public:
    MainWindow();
    ~MainWindow() override;

    QWidget* Desk() { return m_desk; }
    OpenWindowsStrip& Strip() { return *m_strip; }
    void Follow(FormFrame* front);  // menus, open windows and title, as they are now
    int WidthOfDesk() const { return m_desk->width(); }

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
    bool m_opensMaximised = false;
    std::vector<HMENU> m_menus;
};
