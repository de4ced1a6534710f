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
#include "host/screen/screenengine/customizecolumns.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/billing/batchobjects.h"
#include "src/billing/newinvoice.h"

using namespace BatchObjects;

namespace {

constexpr int32_t kListMenu = 31552;
enum MenuItem : int32_t {
    kFlat = 879,
    kHierarchical = 881,
    kCustomize = 31553,
    kTickAll = 31554,
    kTickNone = 31555
};

// Those that a user may put away; the setting has the digits of the ones that he has.
constexpr std::pair<int16_t, const char*> kColumns[] = {{2, "Balance Total"}, {3, "Terms"}};
constexpr char kHiddenColumns[] = "Batch invoices: hidden columns";

bool IsColumnHidden(int16_t column) {
    Util::TString hidden;
    DBPreferences::GetUserDBPreference(kHiddenColumns, hidden);
    return std::strchr(hidden, '0' + column) != nullptr;
}

bool BringClasses(const std::vector<CName>& batch) {
    constexpr int32_t kOfName = 2;
    const PrefsTag& prefs = *PrefGetPrefHandle();
    return prefs.GetUseClasses() && prefs.GetAssignClasses() && prefs.GetAssignClassesSpec() == kOfName &&
           std::ranges::any_of(batch, [](const CName& name) { return name.GetClassField().IsValid(); });
}

std::vector<CName> ActiveCustomers() {
    std::vector<CName> names;
    CName name;
    EdListViewIter customers(GetNameListPtr(), KxEnumerations::kNameCustomer + 1, kLeaveHiddenOut);
    for (bool more = customers.First(name); more; more = customers.Next(name)) names.push_back(name);
    return names;
}

bool IsFoundBy(const CName& name, const Util::TString& wanted) {
    Util::TString text = name.GetQualifiedName() + "\n" + name.GetCompanyName() + "\n" +
                         CCustType::Of(name).GetName() + "\n" + name.GetTerms().GetName();
    for (int32_t line = 0; line < kAddressLines; ++line) text = text + "\n" + name.GetAddr(line);
    return std::string_view(Util::UpperCase(text).c_str()).find(Util::UpperCase(wanted).c_str()) !=
           std::string_view::npos;
}

}  // namespace

std::vector<FieldEntry> BatchInvoiceCustomerPage::Fields() {
    return {FieldEntry::Html(nullptr),        FieldEntry::Html(nullptr),
            {kFieldString, 0, &m_searchText}, {kFieldCheck, 0, &m_searchesResults, 1},
            {kFieldList, 0, nullptr},         m_groups.ComboField(),
            {kFieldList, 0, nullptr}};
}

int64_t BatchInvoiceCustomerPage::Answer(FormMgrTag* pane, FormEventType event, int16_t object, int64_t d1,
                                         int64_t d2) {
    NameRows* list = object == kCustomerList ? &m_customers : object == kBatchList ? &m_batch : nullptr;
    if (event == kFormPaneShown) Begin(pane);
    if (event == kFormObjClick) Click(object);
    if (event == kFormContextMenu && list == &m_customers)
        return reinterpret_cast<int64_t>(new MenuInfo(kListMenu, GetTabrixInstance(), false, true));
    if (event == kFormFreeContextMenu) delete reinterpret_cast<MenuInfo*>(d1);
    if (auto* state = reinterpret_cast<SetMenuStateTag*>(d1);
        event == kFormMenuState && state->menuOffset == kListMenu) {
        for (const MenuItem item : {kFlat, kHierarchical, kCustomize, kTickAll, kTickNone})
            GlueEnableMenuItem(state->menu, item);
    }
    if (event == kFormMenuCommand) RunMenuItem(d1);
    if (event == kFormKey) {
        const int16_t key = *reinterpret_cast<KeyEvenInfoTag*>(d1)->key;
        return list ? list->ChooseByLetter(key) : PressKey(object, key);
    }
    if (event == kFormDataChanged && object == kGroup) {
        m_groups.FollowComboBox();
        ShowState();
    }
    if (event == kFormListOpen && list) {
        list->TickChosen();
        Click(list == &m_batch ? kRemove : kAdd);
        return uint16_t(kClickHandled);
    }
    return list ? list->FormMsgHandler(event, d1, d2) : 0;
}

void BatchInvoiceCustomerPage::Begin(FormMgrTag* pane) {
    m_window = pane->window;
    m_customers.SetFormObj(FormMgrGetObjHandle(pane, kCustomerList), GetTabrixInstance(), kCustomerList);
    m_batch.SetFormObj(FormMgrGetObjHandle(pane, kBatchList), GetTabrixInstance(), kBatchList);
    m_customers.SetNames(ActiveCustomers());
    ShowColumns();
    ShowState();
}

void BatchInvoiceCustomerPage::RunMenuItem(int64_t item) {
    if (item == kFlat || item == kHierarchical) m_customers.SetHierarchical(item == kHierarchical);
    if (item == kTickAll || item == kTickNone) m_customers.TickAll(item == kTickAll);
    if (item == kCustomize) CustomizeCustomerColumns();
}

void BatchInvoiceCustomerPage::CustomizeCustomerColumns() {
    FOListCustomizeColsType columns;
    for (const auto& [id, title] : kColumns)
        columns.push_back({id, title, !IsColumnHidden(id), false, true, id});
    if (CustomizeColumnsUI(&columns, FormWinGetWindow(m_window)) != kObjOk) return;
    std::string hidden;
    for (const FOListCustomizeColType& column : columns)
        hidden += column.isSelected ? "" : std::to_string(column.id);
    DBPreferences::SetUserDBPreference(kHiddenColumns, hidden.c_str());
    ShowColumns();
}

void BatchInvoiceCustomerPage::ShowColumns() {
    for (const auto& [id, title] : kColumns)
        IsColumnHidden(id) ? m_customers.ColHide(id) : m_customers.ColShow(id);
    m_customers.Invalidate();
}

void BatchInvoiceCustomerPage::Click(int16_t button) {
    if (button == kSearch) Search();
    if (button == kResetSearch) ResetSearch();
    if (button == kSelectAll || button == kClearAll) m_customers.TickAll(button == kSelectAll);
    if (button == kAdd) AddCustomersToBatch();
    if (button == kRemove) RemoveCustomersFromBatch();
    if (button == kSaveGroup) m_groups.SaveCurrentGroup();
    if (button == kManageGroups) m_groups.ManageGroups();
    ShowState();
}

bool BatchInvoiceCustomerPage::PressKey(int16_t object, int16_t key) {
    if (object != kSearchText || key != kKeyEnter || PrefGetPrefHandle()->GetCrIsTab()) return false;
    if (FormWinValidateCurObj(m_window)) Click(kSearch);
    return true;
}

void BatchInvoiceCustomerPage::Search() {
    m_searchText.Trim();
    std::vector<CName> names = m_searchesResults ? m_customers.GetNames() : ActiveCustomers();
    std::erase_if(names, [this](const CName& name) { return !IsFoundBy(name, m_searchText); });
    m_customers.SetNames(std::move(names));
    if (m_customers.GetRowCount() == 0) KXInfoMsgO(0, KX_HERE, Text(kNothingFound));
}

void BatchInvoiceCustomerPage::ResetSearch() {
    m_searchText.Empty();
    m_searchesResults = 0;
    m_customers.SetNames(ActiveCustomers());
    for (const int16_t object : {kSearchText, kWithinResults}) FormWinRefreshObj(m_window, object);
}

void BatchInvoiceCustomerPage::AddCustomersToBatch() {
    std::vector<CName> batch = GetBatch();
    std::set<int32_t> there;
    for (const CName& name : batch) there.insert(name.GetRecNum());
    constexpr int32_t kNotInvoiced = 2909;
    const OwnedInvoice trial = NewInvoice();
    for (const CName& name : m_customers.GetTicked()) {
        if (there.contains(name.GetRecNum())) continue;
        if (trial && SUCCEEDED(trial->ValidateName(name))) {
            batch.push_back(name);
            continue;
        }
        Util::TString text;
        text.FormatParams(HostText(kTextsWarnings, kNotInvoiced), name.GetQualifiedName());
        KXWarnMsgO3(0, KX_HERE, text);
    }
    if (batch.size() > there.size()) m_groups.NoteBatchChanged();
    m_batch.SetNames(std::move(batch));
    m_customers.TickAll(false);
}

void BatchInvoiceCustomerPage::RemoveCustomersFromBatch() {
    std::vector<CName> batch = GetBatch();
    const std::vector<CName> ticked = m_batch.GetTicked();
    if (std::erase_if(batch, [&](const CName& name) { return std::ranges::count(ticked, name) > 0; }))
        m_groups.NoteBatchChanged();
    m_batch.SetNames(std::move(batch));
}

void BatchInvoiceCustomerPage::ShowState() {
    const Util::TString& group = m_groups.GetName();
    FormWinRefreshObj(m_window, kGroup);
    FormWinSetObjTitle(m_window, kGroupCaption,
                       group.IsEmpty() ? group : Util::TString("Billing group : ") + group);
    FormWinSetObjEnabled(m_window, kAdd, m_customers.GetRowCount() > 0);
    FormWinSetObjEnabled(m_window, kRemove, m_batch.GetRowCount() > 0);
    FormWinSetObjEnabled(m_window, kSaveGroup, m_groups.IsChanged());
    FormWinSetObjEnabled(m_window, kManageGroups, m_groups.HasGroups());
}

bool BatchInvoiceCustomerPage::ValidatePage() {
    const bool isSettled = m_groups.HandleDirtyList();
    ShowState();
    if (!isSettled) return false;
    if (BringClasses(GetBatch())) OneTimeMessage(nullptr, kTipAboutClasses, nullptr, nullptr, nullptr);
    return !GetBatch().empty() || Refuse(kNoCustomers);
}
