/*
 * Keeps a register of the living menu managers, which their constructor and destructor maintain,
 * and has each of them work on a list window's menu.
 */
#include "host/screen/listwindows/edlistmenus.h"

namespace {

std::vector<EdListMenuStateMgr*>& Enrolled() {
    static auto* managers = new std::vector<EdListMenuStateMgr*>;  // outlives those that are static
    return *managers;
}

}  // namespace

EdListMenuStateMgr::EdListMenuStateMgr() {
    Enrolled().push_back(this);
}
EdListMenuStateMgr::~EdListMenuStateMgr() {
    std::erase(Enrolled(), this);
}

void EdListMenuStateMgr::AskAll(int16_t listKind, int16_t mode, MenuInfo* menu) {
    for (EdListMenuStateMgr* manager : Enrolled()) {
        // Both are set before the call, since SetMenuState may read them through its getters.
        manager->m_listKind = listKind;
        manager->m_mode = mode;
        manager->SetMenuState(uint16_t(menu->GetMenu()->offset), menu);
    }
}
