/*
 * Two windows over the stored customer groups: one asks for the name of a new group, the other
 * lists the groups and renames or deletes them. The list window keeps three things in step: the
 * groups read at the start, the selected index, and the text in the name field. A change goes to
 * the store first and to the copy in memory only when that succeeded, so the list is never read
 * again. Leaving a row or the window passes through HandleDirtyManageGroup, which settles what
 * happens to an edited name.
 */
#include "src/billing/groupmanagerui.h"

#include <algorithm>

#include "host/books/postingkernel/customergroups.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/tablist.h"
#include "src/billing/batchobjects.h"
#include "src/billing/groupmanager.h"

using namespace BatchObjects;
using namespace NSCustomerGrpMgmt;

namespace {

class GroupNameUI : CFormIF {
  public:
    bool Run(Util::TString& name) {
        constexpr int16_t kLayout = 31537, kName = 31539;
        int16_t button = 0;
        FormWinCreate(GetTabrixInstance(), kLayout, &Proc, static_cast<CFormIF*>(this), nullptr, nullptr, 1,
                      &button, {{kName, kFieldString, &m_name}});
        // The name is copied out whichever button closed the window, so a caller has to go by the
        // answer, not by whether the name is filled.
        name = m_name;
        return button == kObjOk;
    }

  private:
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        // Trimmed before the check, so a name of blanks alone counts as empty and is refused.
        m_name.Trim();
        return id == kObjOk && !GroupManager::ValidateGroupName(m_name) ? kClickHandled : kClickDefault;
    }
    Util::TString m_name;
};

class GroupManagerUI : CFormIF, CTabList {
  public:
    void Run() {
        constexpr int16_t kLayout = 31568;
        // The groups are read before the window is made, because its first events already use
        // them.
        if (CustomerGrpMgmt::ListCustomerGroup(m_groups).Failed()) return void(Refuse(kGroupNotLoaded));
        FormWinCreate(GetTabrixInstance(), kLayout, &Proc, static_cast<CFormIF*>(this), nullptr, nullptr, 1,
                      nullptr, {{kList, kFieldList, nullptr}, {kName, kFieldString, &m_editedName}});
    }

  private:
    enum : int16_t {
        kList = 31569,
        kName = 31578,
        kDelete = 31579,
        kRename = 31580,
        kRevert = 31581,
        kClose = 31583
    };

    Util::TString GetColText(int32_t row, int32_t) const override { return m_groups[size_t(row)].name; }
    // Needs at least one group: when the list is empty, SelectGroupAt leaves m_selected at -1.
    CustomerGroupInfo& Selected() { return m_groups[size_t(m_selected)]; }

    bool OnCreate(FormWinTag* window) override {
        SetFormObj(FormWinGetObjHandle(window, kList), GetTabrixInstance(), kList);
        return true;
    }

    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t id, int64_t d1,
                    int64_t d2) override {
        if (event == kFormFirstSetup) SelectGroupAt(0);
        if (event == kFormCloseBox) return Close(), 1;
        return id == kList ? FormMsgHandler(event, d1, d2) : 0;
    }

    // The list has already moved on when this is called, while m_selected still names the old row.
    // If the user stays with his edit, the old row is selected again.
    void OnDataChanged(int16_t id) override {
        const int32_t chosen = GetSelRow();
        if (id != kList || chosen == m_selected) return;
        HandleDirtyManageGroup() ? SelectGroupAt(chosen) : SelectRow(m_selected);
    }

    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        if (id == kRename && !RenameGroup()) FormWinSelectObj(m_hFormWin, kName, 2);
        if (id == kRevert) RevertGroupName();
        if (id == kDelete && AskYesNo(kTitleDelete, kAskDelete)) DeleteSelectedGroup();
        if (id == kClose) Close();
        return kClickHandled;
    }

    void SelectGroupAt(int32_t index) {
        SetRowCount(int32_t(m_groups.size()));
        // After a deletion the index is that of the removed row, which now holds its successor. If
        // the last of three groups goes, index 2 is cut to 1; if none is left, it becomes -1.
        m_selected = std::min(index, GetRowCount() - 1);
        SelectRow(m_selected);
        RevertGroupName();
        if (m_groups.empty()) HideNameFields();
    }

    void RevertGroupName() {
        m_editedName = m_groups.empty() ? Util::TString() : Selected().name;
        FormWinRefreshObj(m_hFormWin, kName);
    }

    void HideNameFields() const {
        for (const int16_t object : {kName, kDelete, kRename, kRevert})
            FormWinSetObjShown(m_hFormWin, object, false);
    }

    bool RenameGroup() {
        m_editedName.Trim();
        if (m_editedName.IsEmpty()) return Refuse(kNameBlank);
        // The group's own id goes along so that it doesn't clash with itself, for instance when
        // only the case of a letter changes.
        if (!GroupManager::ValidateGroupName(m_editedName, Selected().id)) return false;
        if (CustomerGrpMgmt::RenameGroup(Selected().id, m_editedName).Failed())
            return Refuse(kGroupNotRenamed);
        Selected().name = m_editedName;
        Invalidate();
        return true;
    }

    void DeleteSelectedGroup() {
        if (CustomerGrpMgmt::DeleteGroup(Selected().id).Failed()) return void(Refuse(kGroupNotDeleted));
        m_groups.erase(m_groups.begin() + m_selected);
        SelectGroupAt(m_selected);
    }

    // False: the user stays with the name that he is changing.
    bool HandleDirtyManageGroup() {
        m_editedName.Trim();
        // The test for an empty list has to come first, since Selected needs a group. The
        // comparison is exact, so a change of case alone counts as an edit.
        if (m_groups.empty() || m_editedName.Compare(Selected().name, Util::kExactCase) == Util::kEqual)
            return true;
        if (!GroupManager::ValidateGroupName(m_editedName, Selected().id)) return false;
        const YNC_Tag answer = AskToSave(kTitleSave, kAskSaveName);
        // No lets the caller go on, which drops the edit. After Yes the user still stays if
        // RenameGroup fails.
        return answer == kAnswerNo || (answer == kAnswerYes && RenameGroup());
    }

    void Close() {
        if (FormWinValidateCurObj(m_hFormWin) && HandleDirtyManageGroup()) FormWinAbort(m_hFormWin);
    }

    std::vector<CustomerGroupInfo> m_groups;
    int32_t m_selected = 0;
    Util::TString m_editedName;
};

}  // namespace

bool AskGroupName(Util::TString& name) {
    return GroupNameUI().Run(name);
}

void ShowManageWindow() {
    GroupManagerUI().Run();
}
