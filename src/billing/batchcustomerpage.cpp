/*
 * Runs the pane where customers are searched, ticked and moved into the batch. Answer receives the
 * pane's events and passes clicks, menu commands and keys to the handlers below, while the two
 * lists answer what is left to them. The ticks of the customer list connect the parts: groups,
 * menu and buttons change them, and adding turns them into batch entries. The group manager is
 * built on the batch list and has to be told when an addition or removal changes it. Begin comes
 * before the other handlers, since it sets the window and ties the lists to their form objects.
 */
#include "src/billing/batchcustomerpage.h"

#include <algorithm>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/custtype.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/customizecolumns.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/typedname.h"
#include "src/billing/batchobjects.h"
#include "src/billing/newinvoice.h"

using namespace BatchObjects;

namespace {

// Answer creates the context menu under this id and knows it again by the same id when the state
// of its items is asked for.
constexpr int32_t kListMenu = 31552;
enum MenuItem : int32_t {
    kFlat = 879,
    kHierarchical = 881,
    kCustomize = 31553,
    kTickAll = 31554,
    kTickNone = 31555
};

constexpr int16_t kTickColumn = 0, kNameColumn = 1;
// The layout is read and written under this key; with another text the layouts users have saved
// would no longer be found.
constexpr char kColumnsSetting[] = "Batch invoices: columns";

// A class counts only if classes are in use, are assigned, and are assigned by name. The result
// feeds m_addedClasses, on which ValidatePage bases its tip.
bool BringsClass(const CName& customer) {
    constexpr int32_t kOfName = 2;
    const PrefsTag& prefs = *PrefGetPrefHandle();
    return prefs.GetUseClasses() && prefs.GetAssignClasses() && prefs.GetAssignClassesSpec() == kOfName &&
           customer.GetClassField().IsValid();
}

// The name list is walked anew on each call, so a search or reset starts from the customers as
// they are now, without the hidden ones.
std::vector<CName> ActiveCustomers() {
    std::vector<CName> names;
    CName name;
    EdListViewIter customers(GetNameListPtr(), KxEnumerations::kNameCustomer + 1, kLeaveHiddenOut);
    for (bool more = customers.First(name); more; more = customers.Next(name)) names.push_back(name);
    return names;
}

Util::TString AddressLines(const CName& name) {
    Util::TString text;
    for (int32_t line = 0; line < kAddressLines; ++line) text = text + name.GetAddr(line) + "\n";
    return text;
}

// The entries of the search's drop-down, which begins with "All fields".
constexpr int32_t kAllFields = 0;
// The position is the link to the drop-down: choice n reads entry n - 1 here, so choice 3 reads
// the address lines. A new field has to go in at the same place in both.
constexpr Util::TString (*kSearchedFields[])(const CName&) = {
    [](const CName& name) -> Util::TString { return name.GetQualifiedName(); },
    [](const CName& name) -> Util::TString { return name.GetCompanyName(); }, &AddressLines,
    [](const CName& name) -> Util::TString { return CCustType::Of(name).GetName(); },
    [](const CName& name) -> Util::TString { return name.GetTerms().GetName(); }};

// Upper and lower case are alike, since both texts are raised first. Each field ends with a line
// break, so a match cannot run from the end of one field into the next. An empty search text is
// found in everybody.
bool IsFoundBy(const CName& name, const Util::TString& wanted, int32_t searched) {
    Util::TString text;
    // Counting starts at 1 because 0 stands for all fields. With searched = 2 the first entry
    // compares 1 and is passed over, the second is read.
    for (int32_t field = 1; const auto read : kSearchedFields) {
        if (field++ == searched || searched == kAllFields) text = text + read(name) + "\n";
    }
    return std::string_view(Util::UpperCase(text).c_str()).find(Util::UpperCase(wanted).c_str()) !=
           std::string_view::npos;
}

}  // namespace

// The search controls are bound straight to the members that OnSearchFind reads. The two lists
// have no storage here, because Begin attaches their rows.
std::vector<FieldEntry> BatchInvoiceCustomerPage::Fields() {
    return {{kCustomerStep, FieldEntry::Html(nullptr)},
            {kAboutGroups, FieldEntry::Html(nullptr)},
            {kSearchText, kFieldString, &m_searchText},
            {kSearchedField, kFieldLayoutChoice, &m_searchedField},
            {kWithinResults, kFieldCheck, &m_searchesResults},
            {kCustomerList, kFieldList, nullptr},
            {kGroup, m_groups.ComboField()},
            {kBatchList, kFieldList, nullptr}};
}

// The tests are not exclusive: an event runs down them until one returns, and otherwise ends with
// the list's own handler, or with 0 if the object is neither list. What d1 holds depends on the
// event, so it may be read only after the event is known.
int64_t BatchInvoiceCustomerPage::Answer(FormMgrTag* pane, FormEventType event, int16_t object, int64_t d1,
                                         int64_t d2) {
    NameRows* list = object == kCustomerList ? &m_customers : object == kBatchList ? &m_batch : nullptr;
    if (event == kFormPaneShown) Begin(pane);
    if (event == kFormObjClick) Click(object);
    if (event == kFormContextMenu && list == &m_customers)
        return reinterpret_cast<int64_t>(new MenuInfo(kListMenu, GetTabrixInstance(), false, true));
    // The menu made above with new comes back in d1 with this event, and its life ends here.
    if (event == kFormFreeContextMenu) delete reinterpret_cast<MenuInfo*>(d1);
    // The cast is made for every event, but state is followed only once the event is known to be
    // kFormMenuState; the order of the two conditions must stay.
    if (auto* state = reinterpret_cast<SetMenuStateTag*>(d1);
        event == kFormMenuState && state->menuOffset == kListMenu) {
        for (const MenuItem item : {kFlat, kHierarchical, kCustomize, kTickAll, kTickNone})
            GlueEnableMenuItem(state->menu, item);
    }
    if (event == kFormMenuCommand) RunMenuItem(d1);
    if (event == kFormKey) {
        const int16_t key = *reinterpret_cast<KeyEvenInfoTag*>(d1)->key;
        if (list == &m_customers) return list->ChooseByName(key);
        return list ? list->ChooseByLetter(key) : PressKey(object, key);
    }
    if (event == kFormDataChanged && object == kGroup) {
        // A copy, because following the combo box can change the set. Old ticks go before new ones
        // come: from {4, 7} to {7, 9}, 4 loses its tick and 7 and 9 have theirs. The other way
        // round, 7 would lose it.
        const std::set<int32_t> before = m_groups.GetLeftOut();
        m_groups.FollowComboBox();
        if (m_groups.GetLeftOut() != before) {
            m_customers.Tick(before, false);
            m_customers.Tick(m_groups.GetLeftOut(), true);
        }
        ShowState();
    }
    if (event == kFormListOpen && list) {
        // By Enter, which means the ticked ones, if there are any, and him whose name was typed last.
        const bool isByEnter = d1 != 0;
        // Opened without Enter, the chosen row is always ticked as well. With Enter, three ticked
        // rows and no typed name, only those three are moved. IsNameTyped has to be asked before
        // the typed name is forgotten.
        if (!isByEnter || list->GetTicked().empty() || list->IsNameTyped()) list->TickChosen();
        ForgetTypedName();
        Click(list == &m_batch ? kRemove : kAdd);
        return uint16_t(kClickHandled);
    }
    return list ? list->FormMsgHandler(event, d1, d2) : 0;
}

// The order matters: showing customers and state needs the window, and the rows need their form
// objects. This runs each time the pane is shown, so the list then starts again with all active
// customers.
void BatchInvoiceCustomerPage::Begin(FormMgrTag* pane) {
    m_window = pane->window;
    m_customers.SetFormObj(FormMgrGetObjHandle(pane, kCustomerList), GetTabrixInstance(), kCustomerList);
    m_batch.SetFormObj(FormMgrGetObjHandle(pane, kBatchList), GetTabrixInstance(), kBatchList);
    ShowCustomers(ActiveCustomers(), false);
    RestoreListLayout();
    ShowState();
}

void BatchInvoiceCustomerPage::RunMenuItem(int64_t item) {
    if (item == kFlat || item == kHierarchical) m_customers.SetHierarchical(item == kHierarchical);
    if (item == kTickAll) SelectAllCustomers();
    if (item == kTickNone) ClearCustomerSelection();
    if (item == kCustomize) CustomizeCustomerColumns();
}

// The ticks stay in front.
void BatchInvoiceCustomerPage::CustomizeCustomerColumns() {
    // The dialog works on this copy, hidden columns included, so leaving it without OK changes
    // nothing in the list.
    FOListCustomizeColsType columns;
    for (const int32_t id : m_customers.GetColOrder()) {
        if (id == kTickColumn) continue;
        columns.push_back({int16_t(id), m_customers.GetColTitle(id), !m_customers.IsColHidden(id),
                           id == kNameColumn, true, id});
    }
    if (CustomizeColumnsUI(&columns, FormWinGetWindow(m_window)) != kObjOk) return;
    // The tick column was kept from the dialog and is put back here. If the user arranges 1, 3, 2,
    // the list gets 0, 1, 3, 2.
    std::vector<int32_t> order{kTickColumn};
    for (const FOListCustomizeColType& column : columns) {
        order.push_back(column.id);
        column.isSelected ? m_customers.ColShow(column.id) : m_customers.ColHide(column.id);
    }
    m_customers.SetColOrder(order);
    m_customers.Invalidate();
    SaveListColumnsSizes();
}

void BatchInvoiceCustomerPage::RestoreListLayout() {
    Util::TString saved;
    DBPreferences::GetUserDBPreference(kColumnsSetting, saved);
    m_customers.RestoreSavedInfo(saved);
    // Taken from the list and not from the preference, so that the later comparison is between two
    // texts the list itself produced.
    m_savedColumns = m_customers.GetSavedInfo();
}

void BatchInvoiceCustomerPage::SaveListColumnsSizes() {
    const std::string columns = m_customers.GetSavedInfo();
    // The exchange remembers the new layout and yields the old one, so the preference is written
    // only if the two differ.
    if (std::exchange(m_savedColumns, columns) != columns)
        DBPreferences::SetUserDBPreference(kColumnsSetting, columns.c_str());
}

// Enter in the search field and opening a list row come through here too, so they end with the
// same ShowState as a real click.
void BatchInvoiceCustomerPage::Click(int16_t button) {
    if (button == kSearch) OnSearchFind();
    if (button == kResetSearch) OnSearchReset();
    if (button == kSelectAll) SelectAllCustomers();
    if (button == kClearAll) ClearCustomerSelection();
    if (button == kAdd) AddCustomersToBatch();
    if (button == kRemove) RemoveCustomersFromBatch();
    if (button == kSaveGroup) m_groups.SaveCurrentGroup();
    if (button == kManageGroups) m_groups.ManageGroups();
    ShowState();
}

bool BatchInvoiceCustomerPage::PressKey(int16_t object, int16_t key) {
    if (object != kSearchText || key != kKeyEnter || PrefGetPrefHandle()->GetCrIsTab()) return false;
    // Validation comes first, so that the search runs with what was just typed. The key counts as
    // handled even if validation fails and no search is made.
    if (FormWinValidateCurObj(m_window)) Click(kSearch);
    return true;
}

void BatchInvoiceCustomerPage::ShowCustomers(std::vector<CName> names, bool areResults) {
    m_customers.ShowNames(std::move(names));
    FormWinSetObjShown(m_window, kSearchResults, areResults);
}

void BatchInvoiceCustomerPage::OnSearchFind() {
    m_searchText.Trim();
    // Searching within results filters a copy of the rows now shown, so repeated searches narrow
    // the list: 200 customers, then 12, then 3. Otherwise each search starts from all active
    // customers.
    std::vector<CName> names = m_searchesResults ? m_customers.GetNames() : ActiveCustomers();
    std::erase_if(names,
                  [this](const CName& name) { return !IsFoundBy(name, m_searchText, m_searchedField); });
    ShowCustomers(std::move(names), true);
    if (m_customers.GetRowCount() == 0) OneTimeMessage(nullptr, kTipNothingFound, nullptr, nullptr, nullptr);
}

void BatchInvoiceCustomerPage::OnSearchReset() {
    m_searchText.Empty();
    m_searchesResults = 0;
    ShowCustomers(ActiveCustomers(), false);
    // Both members were changed by code, so their controls must be redrawn. The choice of the
    // searched field is left as it was.
    for (const int16_t object : {kSearchText, kWithinResults}) FormWinRefreshObj(m_window, object);
}

// Customers already in the batch are passed over in silence, and those an invoice does not accept
// are named in a warning. All ticks are cleared afterwards, those of refused customers too.
void BatchInvoiceCustomerPage::AddCustomersToBatch() {
    std::vector<CName> ticked = ActiveCustomers();  // whom a search hides, too
    std::erase_if(ticked, [this](const CName& name) { return !m_customers.IsTicked(name); });
    if (ticked.empty()) return void(Refuse(kNoCustomers));
    std::vector<CName> batch = GetBatch();
    std::set<int32_t> there;
    for (const CName& name : batch) there.insert(name.GetRecNum());
    constexpr int32_t kNotInvoiced = 2909;
    // One invoice serves to test every name and is dropped at the end. If it cannot be made,
    // nobody is added and each new customer is reported.
    const OwnedInvoice trial = NewInvoice();
    // Reset only once there is something to add, so the flag speaks of the last addition and not
    // of the whole batch.
    m_addedClasses = false;
    for (const CName& name : ticked) {
        if (there.contains(name.GetRecNum())) continue;
        if (trial && SUCCEEDED(trial->ValidateName(name))) {
            batch.push_back(name);
            m_addedClasses |= BringsClass(name);
            continue;
        }
        Util::TString text;
        text.FormatParams(HostText(kTextsWarnings, kNotInvoiced), name.GetQualifiedName());
        KXWarnMsgO3(0, KX_HERE, text);
    }
    // Compared before the names are moved away. With 5 in the batch and 3 ticked, one of them
    // already there, 7 exceeds 5 and the group is told; if nobody is new, it stays unchanged.
    const bool isLarger = batch.size() > there.size();
    m_batch.SetNames(std::move(batch));
    if (isLarger) m_groups.NoteBatchChanged();
    ClearCustomerSelection();
}

void BatchInvoiceCustomerPage::RemoveCustomersFromBatch() {
    std::vector<CName> batch = GetBatch();
    const std::vector<CName> ticked = m_batch.GetTicked();
    const bool isSmaller =
        std::erase_if(batch, [&](const CName& name) { return std::ranges::count(ticked, name) > 0; }) > 0;
    m_batch.SetNames(std::move(batch));
    if (isSmaller) m_groups.NoteBatchChanged();
    constexpr int kWithTextSelected = 2;
    // ShowState, which Click runs next, disables the remove button for an empty batch, so the
    // focus is put elsewhere first.
    if (GetBatch().empty()) FormWinSelectObj(m_window, kSearchText, kWithTextSelected);
}

// The buttons depend on rows, not on ticks. Add can therefore be clicked with nothing ticked, and
// AddCustomersToBatch has to refuse that itself.
void BatchInvoiceCustomerPage::ShowState() {
    UpdateGroupNameFields();
    FormWinSetObjEnabled(m_window, kAdd, m_customers.GetRowCount() > 0);
    FormWinSetObjEnabled(m_window, kRemove, m_batch.GetRowCount() > 0);
}

void BatchInvoiceCustomerPage::UpdateGroupNameFields() {
    const Util::TString& group = m_groups.GetName();
    FormWinRefreshObj(m_window, kGroup);
    // A group called Monthly gives "Billing group : Monthly"; without a name the caption is empty.
    FormWinSetObjTitle(m_window, kGroupCaption,
                       group.IsEmpty() ? group : Util::TString("Billing group : ") + group);
    FormWinSetObjEnabled(m_window, kSaveGroup, m_groups.IsChanged());
    FormWinSetObjEnabled(m_window, kManageGroups, m_groups.HasGroups());
}

// An unsaved group is settled first, and the state is shown again whether or not that succeeds.
// Only a page that passes gives the class tip and saves the column layout.
bool BatchInvoiceCustomerPage::ValidatePage() {
    const bool isSettled = m_groups.HandleDirtyList();
    ShowState();
    if (!isSettled) return false;
    if (GetBatch().empty()) return Refuse(kNoCustomers);
    if (m_addedClasses) OneTimeMessage(nullptr, kTipAboutClasses, nullptr, nullptr, nullptr);
    SaveListColumnsSizes();
    return true;
}
