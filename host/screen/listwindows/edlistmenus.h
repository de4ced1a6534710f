#pragma once
// Lets the libraries above add their own entries to the menu of a list window. An entry with a command runs
// it, with the chosen name as its argument "Name".

#include "host/screen/commandshell/menus.h"

constexpr int16_t kEdListMenu = 101;
constexpr int16_t kEdListModeAny = 0, kEdListModeCustomers = 1;  // a customer is the chosen record

class EdListMenuStateMgr {
  public:
    EdListMenuStateMgr();  // enrolled while it lives
    EdListMenuStateMgr(const EdListMenuStateMgr&) = delete;
    EdListMenuStateMgr& operator=(const EdListMenuStateMgr&) = delete;
    virtual ~EdListMenuStateMgr();

    static void AskAll(int16_t listKind, int16_t mode, MenuInfo* menu);

  protected:
    virtual void SetMenuState(uint16_t menuId, MenuInfo* menu) = 0;
    // Of the window whose menu is being built.
    int16_t GetListKind() const { return m_listKind; }
    int16_t GetMode() const { return m_mode; }

  private:
    int16_t m_listKind = 0, m_mode = kEdListModeAny;
};
