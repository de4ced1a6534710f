#pragma once
// The main frame: menus, the strip of open windows, and the desk on which the form windows lie.

#include <QMainWindow>
#include <vector>

struct HostMenu;

class OpenWindowsStrip : public QWidget {
  public:
    explicit OpenWindowsStrip(QWidget* parent);

  protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;

  private:
    struct Entry;
    std::vector<Entry> Entries() const;
};

class MainWindow : public QMainWindow {
  public:
    MainWindow();

    QWidget* Desk() { return m_desk; }
    void Follow();  // menus, open windows and title, as they are now

  protected:
    void keyPressEvent(QKeyEvent* event) override;
    void closeEvent(QCloseEvent* event) override;

  private:
    void ShowMenus();

    OpenWindowsStrip* m_strip;
    QWidget* m_desk;
    std::vector<HostMenu*> m_menus;
};
