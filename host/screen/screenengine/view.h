#pragma once
// How the desktop view hears of changes in the engine's state. It paints what the state says, later, from its
// own loop; nothing waits for it. Without a view (tests, scripts off screen) all of this goes nowhere.

#include "host/screen/screenengine/records.h"

class Hands;
struct OpenMessageBox;

class EngineView {
  public:
    virtual ~EngineView() = default;
    virtual void WindowOpened(FormWinTag* window) = 0;  // complete and about to be shown
    virtual void WindowGone(FormWinTag* window) = 0;
    virtual void WindowChanged(FormWinTag* window) = 0;  // title, front window, hidden or shown, bar, layout
    virtual void ArrowChanged(HWND /*arrow*/) {}  // a window without a form (CWnd): shown, hidden, moved
    virtual void ObjectChanged(FormObjTag* object) = 0;                // text, state, place, focus
    virtual void TableChanged(TevraTableTag* table, int64_t row) = 0;  // -1: all of it
    // Which the user gave a column the last time; 0: none.
    virtual int32_t WidthOfColumn(const TevraTableTag& /*table*/, int16_t /*column*/) { return 0; }
    virtual void MessageBoxOpened(OpenMessageBox* box) = 0;
    virtual void MessageBoxGone(OpenMessageBox* box) = 0;
    // Beside that place on the screen, until the user goes on. False: nobody is there to read it.
    virtual bool ShowTip(FormWinTag* /*window*/, const RECT& /*place*/, const char* /*text*/) {
        return false;
    }
    virtual void BusyChanged(bool /*busy*/) {}  // counted; for the pointer
    virtual Hands& GetHands();                  // with which User acts on what it shows
    // Of a label's text as it is painted; without a view a guess.
    virtual int32_t TextWidth(const FormObjTag* label) const { return label->title.GetLength() * 8; }
    virtual int32_t WidthOfDesk() const { return INT32_MAX; }  // no window has more room
};

void SetEngineView(EngineView* view);
EngineView& GetEngineView();  // never null; a silent one when none is set

// Every open form window, front first; hidden ones too.
std::vector<FormWinTag*> OpenFormWindows();
FormWinTag* FrontFormWindow();

bool IsOnScreen(const FormObjTag* object);  // shown, and so is all that it lies on

// Whether something on it gets larger with the window; else no other size is worth keeping than its own.
bool UsesRoom(const FormMgrTag& form);
int32_t LeastHeight(const FormMgrTag& form);  // lower than its layout, if it has lines that can give way

// What explains the object while the pointer rests on it; for a cell of the current row its editor is asked.
Util::TString TipOf(FormObjTag* object);

// What a message box takes from the user besides the click on a button.
enum class BoxInput : uint8_t { kNone, kPassword, kFile, kNewFile, kUnusedFile };

// A question that waits for its answer. The one opened last is answered first.
struct OpenMessageBox {
    int16_t icon = 0;  // 2 stop, 3 warning, 4 information, 5 question
    Util::TString title, text;
    bool isHtml = false;
    std::vector<Util::TString> buttons;
    int32_t defaultButton = 0, cancelButton = -1;  // -1: the last one
    bool mayLoseWork = false;                      // so that no letter alone answers it
    bool hasDontShowAgain = false, dontShowAgain = false;
    BoxInput input = BoxInput::kNone;
    Util::TString typed;     // the password, the path of the file
    Util::TString fileKind;  // which files are offered: "Companies (*.brennick)"; empty: all
    int32_t answer = -1;     // index of the button once answered
};
OpenMessageBox* FrontMessageBox();  // null when none is open
void AnswerMessageBox(OpenMessageBox* box, int32_t button);
// Shows the box and runs the message loop until it is answered; answers the button's index.
int32_t RunMessageBox(OpenMessageBox& box);
// Now, or when the open boxes are answered: messages that wait their turn are read in their order.
void WhenNoMessageBox(std::function<void()> show);
