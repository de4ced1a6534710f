#pragma once
// The view as the engine, the shell and the message loop know it: it makes a widget for each window and
// message box, brings them up to date before it waits for the user, and feeds the loop with what the user
// does.

#include <QPointer>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "host/ground/base/messageloop.h"
#include "host/program/desktop/desktophands.h"
#include "host/program/desktop/heldinput.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/view.h"

class FormFrame;
class FrontShadow;
class MainWindow;
class MessageView;
class QWidget;

class DesktopView : public EngineView, public ShellView, public MessageLoop::InputSource {
  public:
    DesktopView();
    ~DesktopView() override;

    void WindowOpened(FormWinTag* window) override;
    void WindowGone(FormWinTag* window) override;
    void WindowChanged(FormWinTag* window) override;
    void ArrowChanged(HWND arrow) override;
    void ObjectChanged(FormObjTag* object) override;
    void TableChanged(TevraTableTag* table, int64_t row) override;
    int32_t WidthOfColumn(const TevraTableTag& table, int16_t column) override;
    int32_t TextWidth(const FormObjTag* label) const override;
    int32_t WidthOfDesk() const override;
    void MessageBoxOpened(OpenMessageBox* box) override;
    void MessageBoxGone(OpenMessageBox* box) override;
    bool ShowTip(FormWinTag* window, const RECT& place, const char* text) override;
    void BusyChanged(bool busy) override;
    Hands& GetHands() override { return m_hands; }

    void FrameChanged() override;

    void Wait(int32_t milliseconds) override;
    void Wake() override;

    MainWindow& Main() { return *m_main; }
    HeldInput& Input() { return m_input; }
    FormFrame* FrameOf(FormWinTag* window) const { return m_frames.at(window); }
    MessageView* ViewOf(OpenMessageBox* box) const;  // null: Qt has a dialog for it

  private:
    std::vector<FormFrame*> ModalToShow() const;
    void GiveKeyboard();
    void BringUpToDate();
    FormFrame* FrontOnDesk() const;     // a modal window stands before the desk
    POINT CornerOf(HWND window) const;  // on the screen
    void Bury(QWidget* widget);
    void Changed(const FormMgrTag* manager);

    DesktopHands m_hands{*this};
    std::unique_ptr<MainWindow> m_main;
    HeldInput m_input;
    FrontShadow* m_shadow;
    std::map<FormWinTag*, FormFrame*> m_frames;
    std::map<HWND, QWidget*> m_arrows;
    std::map<OpenMessageBox*, MessageView*> m_boxes;
    // Their handlers may still run, and what was typed before they had gone is lost if the system can't hand
    // it to them. They go when neither is so, some with the window that they stood on.
    std::vector<QPointer<QWidget>> m_dead;
    std::vector<FormWinTag*> m_order;  // as last shown, front first
    std::string m_company;             // path of the one whose name the frame shows
    int m_waiting = 0, m_busy = 0;
    bool m_isFrameStale = true, m_givesKeyboard = false;
};
