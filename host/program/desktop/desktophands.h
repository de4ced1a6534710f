#pragma once
// The hands of a script on the desktop: they click where the thing is painted, type letter by letter to the
// widget that has the keyboard, open lists and menus and choose in them.

#include <QRect>
#include <functional>

#include "host/screen/screenengine/hands.h"

class DesktopView;
class FormCanvas;

class DesktopHands : public Hands {
  public:
    explicit DesktopHands(DesktopView& view) : m_view(view) {}

    void Click(FormObjTag* object) override;
    void ClickLink(FormObjTag* html, const std::string& target) override;
    void ClickTab(FormObjTag* tabs, int16_t tab) override;
    void ClickTitle(FormObjTag* rows, int16_t column) override;
    void ClickRow(FormObjTag* list, int32_t row) override;
    void ClickCell(TevraTableTag* table, int64_t row, int16_t column) override;
    void ClickButton(FormObjTag* cell) override;
    void ClickStrip(FormWinTag* window, const CKXNavBar::Button& button) override;
    void ChooseFromStrip(FormWinTag* window, const CKXNavBar::Button& button,
                         const CKXNavBar::Entry& entry) override;
    void ChooseFromMenu(HMENU menu, int32_t item) override;
    void Answer(OpenMessageBox* box, int32_t button, const std::string& typed) override;
    void Close(FormWinTag* window) override;

    bool EnterCell(TevraTableTag* table, int64_t row, int16_t column) override;
    bool Type(FormObjTag* field, const std::string& text) override;
    bool Choose(FormObjTag* field, int32_t entry) override;

    void Press(FormWinTag* window, int16_t key) override;
    void Search(FormWinTag* window, const std::string& text) override;
    void Scan(FormWinTag* window, const std::string& barcode) override;

  private:
    FormCanvas& CanvasOf(FormWinTag* window) const;
    // Where `place`, asked on the user-interface thread, lies on the form; scrolled into sight.
    void ClickForm(FormWinTag* window, const std::function<QRect()>& place);
    bool OpenFromStrip(FormWinTag* window, const CKXNavBar::Button& button, bool wantsMenu);

    DesktopView& m_view;
};
