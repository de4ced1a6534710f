/*
 * Ties the batch of customers to the stored customer groups and tracks whether the two differ.
 * LoadGroupMembers fills the batch and remembers whom it put in; NoteBatchChanged compares against
 * that, and SaveCurrentGroup sends the differences. Before another group is taken up, OfferToSave
 * lets the user save, discard or stay. A new group takes two steps: AddNewGroup stores it, and
 * FollowComboBox makes it the current one.
 */
#include "src/billing/groupmanager.h"

#include <algorithm>

#include "host/books/postingkernel/customergroups.h"
#include "host/books/postingkernel/receivables.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/filledtext.h"
#include "src/billing/batchobjects.h"
#include "src/billing/groupmanagerui.h"
#include "src/billing/namerows.h"

using namespace BatchObjects;
using namespace NSCustomerGrpMgmt;

namespace {

std::set<int32_t> NumbersOf(const std::vector<CName>& names) {
    std::set<int32_t> numbers;
    for (const CName& name : names) numbers.insert(name.GetRecNum());
    return numbers;
}

std::vector<CustomerGroupInfo> StoredGroups() {
    std::vector<CustomerGroupInfo> groups;
    CustomerGrpMgmt::ListCustomerGroup(groups);
    return groups;
}

bool AgreesToSetUp(const Util::TString& name) {
    Util::TString text;
    text.FormatParams(Text(kGroupNotFound), name);
    return MessageContextContainer(__FILE__, __LINE__, __func__)
               .KXMSG_MessageO(GetTabrixInstance(), nullptr, kIconQuestion, kButtonsGiven, kTexts,
                               Text(kTitleNotFound), text,
                               {Text(kCaptionSetup), Text(BatchObjects::kCaptionCancel)}) == 0;
}

}  // namespace

// The manager adds the entry, not the box.
bool GroupComboBox::OnAddNewItem(char* text) {
    constexpr size_t kTextSize = 256;
    // Copied first, because the same buffer is then overwritten with the final name, or emptied if
    // no group was added.
    Util::TString name = text;
    Util::CopyText(text, kTextSize, m_manager.AddNewGroup(name) ? name.c_str() : "");
    return false;
}

GroupManager::GroupManager(NameRows& batch) : m_batch(batch) {
    LoadGroupList();
}

// --- Names ---

bool GroupManager::HasGroups() const {
    return !StoredGroups().empty();
}

int32_t GroupManager::FindGroupId(const Util::TString& name) {
    for (const CustomerGroupInfo& group : StoredGroups()) {
        if (group.name == name) return group.id;
    }
    return kNoGroup;
}

bool GroupManager::ValidateGroupName(const Util::TString& name, int32_t group) {
    constexpr int32_t kLongest = 41;
    if (name.IsEmpty()) return Refuse(kNoGroupName);
    if (name.GetLength() > kLongest) return Refuse(kNameTooLong);
    const int32_t found = FindGroupId(name);
    // A group may keep its own name: for group 7, finding 7 under that name passes, while finding
    // 8 is refused.
    return found == kNoGroup || found == group || Refuse(kNameUsed);
}

void GroupManager::LoadGroupList() {
    m_combo.Clear();
    for (const CustomerGroupInfo& group : StoredGroups()) m_combo.AddItem(group.id, group.name);
}

void GroupManager::ShowCurrentGroup() {
    if (!m_combo.GetItemText(m_group, m_text)) m_text.Empty();
    m_combo.OnSetCurrentSelectionId(m_group);
}

bool GroupManager::AddNewGroup(Util::TString& name) {
    if (!HandleDirtyList()) return false;
    name.Trim();
    // An empty name is asked for; a typed one is checked and then confirmed. The || belongs to the
    // second branch alone, and a true result on either branch gives up.
    if (name.IsEmpty() ? !AskGroupName(name) : !ValidateGroupName(name) || !AgreesToSetUp(name)) return false;
    if (CustomerGrpMgmt::AddGroup(m_newGroup, name).Failed()) return Refuse(kGroupNotSaved);
    LoadGroupList();
    return true;
}

void GroupManager::ManageGroups() {
    ShowManageWindow();
    LoadGroupList();
    // The current group may be gone once the window has closed, and then the batch is emptied. If
    // it was only renamed, m_text receives the new name here.
    if (m_group != kNoGroup && !m_combo.GetItemText(m_group, m_text)) LoadGroupMembers(kNoGroup);
    ShowCurrentGroup();
}

// --- Members ---

// Who was left out and is added after all is no new member.
void GroupManager::NoteBatchChanged() {
    std::set<int32_t> batch = NumbersOf(m_batch.GetNames());
    std::erase_if(batch, [this](int32_t name) { return m_leftOut.contains(name); });
    // Say a group has members 1, 2 and 3, and 3 is overdue: m_loaded is {1, 2}. Adding 3 by hand
    // still leaves {1, 2} to compare, so nothing has changed; adding 4 counts as a change.
    m_isChanged = m_group != kNoGroup && batch != m_loaded;
}

// Customers who were picked by hand become the first members of a group that is set up for them.
void GroupManager::FollowComboBox() {
    const int32_t chosen = FindGroupId(m_text);
    // If the user backs out, m_group stays as it was and ShowCurrentGroup sets the box back to it.
    if (chosen != m_group && (chosen == kNoGroup ? HandleClear() : HandleDirtyList())) {
        if (m_group == kNoGroup && chosen == m_newGroup) {
            m_group = chosen;
            // The batch isn't reloaded, as the new group's empty list would wipe out the customers
            // already picked. They count as unsaved instead.
            m_isChanged = m_batch.GetRowCount() > 0;
        } else {
            LoadGroupMembers(chosen);
        }
    }
    m_newGroup = kNoGroup;
    ShowCurrentGroup();
}

void GroupManager::LoadGroupMembers(int32_t group) {
    std::vector<int32_t> members;
    // Gives up before anything is changed, so the former group and its batch still belong
    // together.
    if (group != kNoGroup && CustomerGrpMgmt::ListCustomerFromGroup(group, members).Failed())
        return void(Refuse(kGroupNotLoaded));
    m_group = group;
    const std::vector<int32_t> overdue = members.empty() ? members : FindOverdueNames();
    std::vector<CName> batch;
    Util::TString leftOut;
    m_leftOut.clear();
    for (const int32_t member : members) {
        const CName name(member);
        // The binary search relies on FindOverdueNames returning its numbers in ascending order.
        const bool isOverdue = std::ranges::binary_search(overdue, member);
        if (isOverdue) AddName(leftOut, name.GetName()), m_leftOut.insert(member);
        if (name.IsValid() && !name.GetDeleted() && !name.GetIsHidden() && !isOverdue) batch.push_back(name);
    }
    m_loaded = NumbersOf(batch);
    m_batch.SetNames(std::move(batch));
    m_isChanged = false;
    if (!leftOut.IsEmpty()) KXWarnMsgO3(0, KX_HERE, kWarnOverdueLeftOut, false, leftOut);
}

bool GroupManager::SaveCurrentGroup() {
    const std::set<int32_t> batch = NumbersOf(m_batch.GetNames());
    std::vector<int32_t> added, removed;
    for (const CName& name : m_batch.GetNames()) {
        if (!m_loaded.contains(name.GetRecNum())) added.push_back(name.GetRecNum());
    }
    // Members who were skipped on loading aren't in m_loaded, so a save doesn't remove them from
    // the group. Both sets are sorted, as set_difference requires.
    std::ranges::set_difference(m_loaded, batch, std::back_inserter(removed));
    const bool isSame = added.empty() && removed.empty();
    if (!isSame && CustomerGrpMgmt::SyncCustomerListInGroup(m_group, added, removed).Failed())
        return Refuse(kGroupNotSynced);
    m_loaded = batch;
    // Whoever is in m_loaded now must leave m_leftOut, or NoteBatchChanged would drop him from the
    // batch and see a difference that isn't there.
    std::erase_if(m_leftOut, [&](int32_t name) { return batch.contains(name); });
    m_isChanged = false;
    return true;
}

bool GroupManager::HandleDirtyList() {
    return OfferToSave(kTitle);
}
bool GroupManager::HandleClear() {
    return OfferToSave(kTitleSave);
}

bool GroupManager::OfferToSave(TextNumber title) {
    const YNC_Tag answer = m_isChanged ? AskToSave(title, kAskSaveGroup) : kAnswerNo;
    // Declining clears the flag, so the same changes aren't asked about twice. An answer other
    // than yes or no returns false, as does a failed save, and the caller goes no further.
    if (answer == kAnswerNo) m_isChanged = false;
    return answer == kAnswerNo || (answer == kAnswerYes && SaveCurrentGroup());
}
