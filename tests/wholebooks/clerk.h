#pragma once
// A clerk who does anything that the windows let him: he enters, changes, voids and deletes, out of date
// order, leaves fields empty and answers messages either way. He knows no window: he reads what is on the
// screen, so a new window is worked on as soon as it stands in kOpeners. One seed is one day's work.
//
// With BRENNICK_DIARY set he tells every move on standard error.

#include <random>
#include <string>

#include "host/screen/screenengine/user.h"

class Clerk {
  public:
    explicit Clerk(uint32_t seed) : m_dice(seed), m_favourites(std::to_string(seed)) {}

    void DoOneJob();  // afterwards no window and no message is open
    // Through their windows, the latest first; what another one stands on goes after that.
    void DeleteEverything();
    const std::string& GetLastJob() const { return m_diary; }

  private:
    void EnterNew();
    void KeepLists();
    void TurnToAnyTab();
    void Revisit(uint32_t master);
    void FillWindow(int eagerness);  // in per cent
    void FillField(int16_t id, int eagerness);
    void FillTable(int16_t id, int eagerness);
    void FillCell(int16_t id, int64_t row, int16_t column, int eagerness, bool isFirstList);
    void TickList(int16_t id);
    void ChangeRows();
    void Enter(const std::string& label, const std::function<FormObjTag*()>& entered);
    bool ChooseEntry(FormObjTag* object);
    std::string ValueFor(const FormObjTag* object, const std::string& label);
    void UseStrip();
    void PressMainButton();
    void Save();
    void Settle();  // until no message and no dialog is in the way
    void Answer();
    void CloseAll();
    void Delete(uint32_t master);

    bool TryClick(const std::string& what);
    void Do(const std::string& what, const std::function<void()>& act);
    void Note(const std::string& what);
    bool Chance(int percent) { return Below(100) < percent; }
    int Below(size_t count) { return int(m_dice() % count); }

    std::mt19937 m_dice;
    User m_user;
    std::string m_diary, m_favourites;
    int m_depth = 0;  // of dialogs that he is filling
};
