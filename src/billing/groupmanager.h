#pragma once
// The billing groups of the batch invoicing wizard: which one is shown, whether the batch still equals it,
// and the drop-down in which one is chosen or a new one typed.

#include <optional>
#include <set>

#include "host/books/catalogmodel/name.h"
#include "host/screen/screenengine/combobox.h"
#include "host/screen/screenengine/fieldentry.h"
#include "src/billing/batchobjects.h"

class GroupManager;
class NameRows;

class GroupComboBox : public ComboBox {
  public:
    explicit GroupComboBox(GroupManager& manager) : ComboBox(1), m_manager(manager) {}
    bool OnAddNewItem(char* text) override;
    bool AllowDirtyText() override { return false; }

  private:
    GroupManager& m_manager;
};

class GroupManager {
  public:
    static constexpr int32_t kNoGroup = -1;

    explicit GroupManager(NameRows& batch);

    FieldEntry ComboField() { return {kFieldComboText, &m_text, &m_combo}; }
    const Util::TString& GetName() const { return m_text; }  // empty: no group is shown
    bool HasGroups() const;
    bool IsChanged() const { return m_isChanged; }
    void NoteBatchChanged();
    const std::set<int32_t>& GetLeftOut() const { return m_leftOut; }  // members who aren't in the batch

    void FollowComboBox();                  // the batch becomes the group that stands there now
    bool AddNewGroup(Util::TString& name);  // asks for one when it is empty
    bool SaveCurrentGroup();                // false: it failed, and the user was told
    bool HandleDirtyList();                 // offers to save a changed group; false: stay
    void ManageGroups();

    static int32_t FindGroupId(const Util::TString& name);
    // False: it is empty, too long or that of another group than this, and the user was told.
    static bool ValidateGroupName(const Util::TString& name, int32_t group = kNoGroup);

  private:
    void LoadGroupList();
    void LoadGroupMembers(int32_t group);  // and shows it; when they can't be read all stays as it was
    bool HandleClear();                    // the drop-down was emptied; as HandleDirtyList
    bool OfferToSave(BatchObjects::TextNumber title);
    void ShowCurrentGroup();

    NameRows& m_batch;
    GroupComboBox m_combo{*this};
    Util::TString m_text;
    int32_t m_group = kNoGroup, m_newGroup = kNoGroup;
    std::set<int32_t> m_loaded;  // members who were in the batch: only they can have been removed
    std::set<int32_t> m_leftOut;
    bool m_isChanged = false;
};
