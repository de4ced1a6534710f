#pragma once
// A clerk who does anything that the windows let him: he enters, changes, voids and deletes, out of date
// order, leaves fields empty and answers messages either way. He has several windows open, finishes them in
// any order, and copies from one to the other. He knows no window: he reads what is on the screen, so a new
// window is worked on as soon as it stands in kOpeners. One seed is one day's work.
//
// In memos he writes remarks that nobody else writes. One that stands neither in its window nor in the books,
// although he did nothing there but save, was lost.
//
// He also leaves documents open that he only looks at, with the cursor in a field, while a clerk at another
// program changes or deletes them. What his windows show then must be what is stored.
//
// With BRENNICK_DIARY set he tells every move on standard error.

#include <map>
#include <memory>
#include <random>
#include <set>
#include <string>
#include <utility>

#include "host/screen/screenengine/user.h"

class Said;

class Clerk {
  public:
    explicit Clerk(uint32_t seed)
        : m_dice(seed), m_name(std::to_string(seed)), m_favourites(std::to_string(seed)) {}

    void DoOneJob();  // afterwards windows may be open, but no message and no dialog
    void CloseAll();
    // Through their windows, the latest first; what another one stands on goes after that.
    void DeleteEverything();
    const std::string& GetLastJob() const { return m_diary; }
    std::string GetLostRemarks();  // since the last question
    std::string GetStaleWindows();
    // What a window said when it was recorded, and the document doesn't say when it is opened again.
    std::string GetContradictions() { return std::exchange(m_contradicted, ""); }
    // That of the closing date, which he tells now and then. It counts as long as the window is open.
    static constexpr char kPassword[] = "Ledger 25";
    bool HasToldPassword() const;  // in a window of the last job

  private:
    using WindowMark = std::shared_ptr<bool>;  // FormWinTag::isGone
    void EnterNew();
    void TurnToAnother();
    void CopyAndPaste();
    void EnterAnyRow();
    void SaveOrLeave();
    void Revert();
    void Close(FormWinTag* window);
    void KeepLists();
    void TurnToAnyTab();
    void Revisit(uint32_t master);
    uint32_t ChooseOf(const std::vector<uint32_t>& masters);
    void LookAt(uint32_t master);
    void HearOthers();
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
    void CompareWithStored(const Said& said, uint32_t master);
    void Settle();  // until no message and no dialog is in the way
    void Answer();
    void Delete(uint32_t master);
    std::vector<std::string> RemarksIn(const FormWinTag* window) const;

    bool TryClick(const std::string& what);
    void Do(const std::string& what, const std::function<void()>& act);  // in the front window
    void Go(const std::string& what, const std::function<void()>& act);  // to another
    void Note(const std::string& what);
    bool Chance(int percent) { return Below(100) < percent; }
    int Below(size_t count) { return int(m_dice() % count); }

    std::mt19937 m_dice;
    const std::string m_name;  // in his remarks: another program's clerk writes others
    User m_user;
    std::string m_diary, m_favourites, m_lost, m_contradicted;
    std::string m_heard;  // how far he knows what others have stored
    int m_depth = 0;      // of dialogs that he is filling
    std::map<std::string, WindowMark> m_remarks;
    std::set<WindowMark> m_handled, m_toldPassword;  // windows of the last job; and where he told it
    int m_lastRemark = 0;
    // While he saves. What he decides in a message or a dialog may make another document of it.
    bool m_hasDeclined = false, m_hasDecided = false;
    bool m_tellsPassword = false;
};
