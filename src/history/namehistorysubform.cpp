/*
 * Keeps a folding pane beside a transaction window in step with the transaction and the books.
 * OnCreate builds the pane, its sections and the change listener. After that, form engine events
 * arrive in static procedures, which find their panel through a set of living ones, and clicked
 * links are queued as keywords for ExecuteCustomCommand. Changes in the books or in visibility
 * lead to SetTransactionChange, which refreshes the sections first and the panel's own texts and
 * links after them. The flags for visible, narrow and super max are shared by these paths and must
 * be set before widths and objects are adjusted.
 */
#include "src/history/namehistorysubform.h"

#include <algorithm>
#include <functional>
#include <set>

#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/appmsg.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/inifiles.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "host/screen/screenengine/sidepane.h"
#include "host/screen/screenengine/subforms.h"
#include "host/services/signoff/approvals.h"
#include "src/edit/transactionsubform.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/framework/module.h"
#include "src/framework/transactionform.h"
#include "src/framework/usageevents.h"
#include "src/history/historypanels.h"
#include "src/history/namesummary.h"

namespace {

constexpr int16_t kLayout = 1550;
constexpr int16_t kLayoutsWithPanel[] = {600, 700, 800, 910, 912, 2600, 30000};
// The shown width is also the least room FitInto accepts: with 260 the panel stands beside the
// form, with 259 it counts as narrow. The hidden width leaves a strip for the link that opens the
// panel again.
constexpr int32_t kShownWidth = 260, kHiddenWidth = 24;

enum ObjectId : int16_t {
    kApprovalBox = 740,
    kNameTitle = 1555,
    kShow = 1592,
    kHide = 1593,
    kTabs = 1594,
    kNameTab = 1595,
    kAmountTitle = 1597,
    kApprovalTab = 1623,
    kNoApproval = 1625,
    kEditName = 1740,
    kAllOfName = 1742,
    kEditNotes = 1743,
    kPayStatus = 24462,
    kPayMeans = 24463,
    kPayTitle = 24467,
};
// ShowSectionLinks shows the first group exactly when it hides the titles and links, and the
// activity log has a stricter condition of its own. An object entered in two lists would follow
// whichever loop runs last.
constexpr int16_t kWithoutName[] = {1599, 1598}, kSectionTitles[] = {1551, 1556, 1557, 1606, 1617},
                  kSectionLinks[] = {1740, 1742, 1743, 1747, 1748, 1749}, kActivityLog[] = {1754, 1755};
enum TextNumber : int16_t {
    kTextHide = 1,
    kTextShow = 2,
    kTextName = 4,
    kTextAmount = 34,
    kTextEdit = 40,
    kTextAllOfName = 41,
    kTextPayTitle = 42,
    kTextCanPay = 43,
    kTextCannotPay = 44,
    kTextEditCustomer = 45,
    kTextByCard = 46,
    kTextByBank = 47,
    kTextByBoth = 48,
};

// The set is created on first use and is not deleted, so a panel destroyed late in the program's
// shutdown can still take itself out of it.
std::set<NameHistorySubform*>& LivePanels() {
    static auto* panels = new std::set<NameHistorySubform*>;
    return *panels;
}

// Runs when the click is over; the window may have closed by then.
class DelayedExecuteCustomCommand : public SequencedAppMsg {
  public:
    // The keyword is copied into a string of its own, since the text behind the pointer belongs to
    // the clicked link and may be gone when the message runs.
    DelayedExecuteCustomCommand(std::weak_ptr<NameHistorySubform*> panel, const char* keyword)
        : m_panel(std::move(panel)), m_keyword(keyword) {}
    void ProcessMsg() override {
        // The weak pointer leads to m_self, which dies with the panel; after that lock gives null
        // and the command is dropped. The lock keeps the small pointer cell alive, not the panel
        // itself.
        if (const auto panel = m_panel.lock()) (*panel)->ExecuteCustomCommand(m_keyword);
    }

  private:
    std::weak_ptr<NameHistorySubform*> m_panel;
    std::string m_keyword;
};

void ShowIf(FormMgrTag* manager, int16_t object, bool isShown) {
    (isShown ? FormMgrShowObj : FormMgrHideObj)(manager, object);
}

// A missing entry gives -1, so nothing but an explicit 1 turns this on. The file is asked at each
// call, and a changed setting counts from the next refresh.
bool IsForScreenReaders() {
    return _UtilGetPrivateProfileInt("ACCESSIBILITY", "KXACCESSIBILITY", -1, GetKXDataIniFileName()) == 1;
}

// Records which tab was looked at. The approval tab is left out, and whatever is not the name tab
// counts as the transaction tab.
int64_t NameHistorySubFormTabProc(TabTag*, TabMsgType message, int16_t tab, int64_t, int64_t) {
    constexpr int32_t kCategory = 3, kTransactionTabSeen = 92, kNameTabSeen = 93;
    if (message != kTabShown || tab == kApprovalTab) return 0;
    TrackUsage([&] {
        if (UsageTracker* tracker = UsageEventsGetTracker())
            tracker->RecordNumber(kCategory, tab == kNameTab ? kNameTabSeen : kTransactionTabSeen, 0);
    });
    return 0;
}

// Adapts one type of notification to a plain function and ignores the data that comes with it. As
// a member for each type, it lets one listener hear of several without inheriting from them all.
template <class Data>
struct HearOf : CNotify<Data> {
    explicit HearOf(std::function<void()> act) : m_act(std::move(act)) {}
    void Notify(const Data*) override { m_act(); }
    const std::function<void()> m_act;
};

}  // namespace

// Any change of the books may change what the panel says. Changes come in runs, and each save tells of itself
// several times: the first empties the sections, and all the others wait with it for idle time.
class NameHistorySubform::NotifyMeOfAnyChanges : TabrixOnIdleProcessing {
  public:
    explicit NotifyMeOfAnyChanges(NameHistorySubform* owner) : m_owner(owner) {}
    virtual ~NotifyMeOfAnyChanges() = default;

  private:
    // In a run of five notifications the first refreshes and schedules, the next four return at
    // the check, and idle time brings one more refresh: two in place of five. The flag is set
    // after the first refresh, so it covers what follows it.
    void Notify() {
        // A hidden panel can ignore the change because SetVisible refreshes it when it is shown
        // again.
        if (m_isStale || !m_owner->m_isVisible) return;
        m_owner->SetTransactionChange();
        m_isStale = true;
        ScheduleIdleTimer();
    }

    // Its turn is before that of the sections, so none of them was rendered since.
    bool HasIdleWork() override { return m_isStale; }
    void DoIdleWork() override {
        // Cleared before the refresh, so that a change reported while it runs is not taken for one
        // that is already waiting.
        m_isStale = false;
        m_owner->SetTransactionChange();
    }

    // Does at once what would otherwise wait for idle time. The panel's own refresh goes first,
    // because it can give the sections new work, which the loop then finishes.
    void FinishIdleWork() {
        if (m_isStale) DoIdleWork();
        for (const auto& panel : m_owner->m_panels) {
            if (panel->HasIdleWork()) panel->DoIdleWork();
        }
    }

    // The owner holds this object in m_notifier, which is declared after m_panels and therefore
    // destroyed before it: no notification can reach sections that are already gone.
    NameHistorySubform* m_owner;
    bool m_isStale = false;
    HearOf<CNotifyDataEdListElementForUI> m_lists{[this] { Notify(); }};
    HearOf<CNotifyDataTransChanged> m_transactions{[this] { Notify(); }};
    HearOf<CNotifyDataPrefsChanged> m_preferences{[this] { Notify(); }};
    HearOf<CNotifyDataItemAccntChanged> m_accounts{[this] { Notify(); }};
    HearOf<CNotifyFinishIdleWork> m_scripts{[this] { FinishIdleWork(); }};
};

// What the form engine calls.
struct NameHistorySubform::Procedures {
    // The stored address is compared with the living panels before anything is read through it.
    // Callers must expect null, as events can come when the panel no longer exists.
    static NameHistorySubform* Of(FormMgrTag* manager) {
        auto* panel = static_cast<NameHistorySubform*>(SubFormGetRefConFromFormMgr(manager));
        return LivePanels().contains(panel) ? panel : nullptr;
    }

    // The keyword arrives as a number that is really the address of a text. The command is queued
    // and not run here, since it may replace the very HTML whose link is being clicked.
    static int64_t MiniHTMLLinkCallback(FormObjTag* object, MiniHTMLMsgType message, int64_t keyword,
                                        int64_t) {
        const NameHistorySubform* panel = Of(object->manager);
        if (panel && message == kLinkClicked && keyword)
            new DelayedExecuteCustomCommand(panel->m_self, reinterpret_cast<const char*>(keyword));
        return 1;
    }

    // Everything in the layout but the tab control is bound as an HTML field, so a new object of
    // another kind needs a case of its own here.
    static FieldEntry Bind(const FormObjTag& object) {
        return object.id == kTabs ? FieldEntry::Tabs(&NameHistorySubFormTabProc)
                                  : FieldEntry::Html(&MiniHTMLLinkCallback);
    }

    static int64_t SubFormProc(FormMgrTag* manager, FormEventType event, FormObjTag*, int16_t object,
                               int64_t d1, int64_t d2) {
        // Answered before the panel is looked up, because binding the fields needs the layout
        // alone.
        if (event == kFormSubFormLayout) {
            return SubFormSetOffsets(reinterpret_cast<SubFormTag*>(d2), GetTabrixInstance(), kLayout, 0,
                                     FieldsOfLayout(GetTabrixInstance(), kLayout, &Bind)) != 0;
        }
        NameHistorySubform* panel = Of(manager);
        if (panel && event == kFormResize) panel->FitInto(int32_t(d1));
        if (panel && event == kFormActivate && !d1) panel->ShowOrHideForm(false);
        // For this event d1 is the address of the string to fill. An object without a tooltip gets
        // an empty one, and the event still counts as handled.
        if (!panel || event != kFormObjExplain) return 0;
        *reinterpret_cast<Util::TString*>(d1) = panel->TooltipOf(object).c_str();
        return 1;
    }
};

// The layout number alone does not decide: a form that is itself a sub-form gets no panel even if
// its layout is listed.
bool NameHistorySubform::BelongsBeside(const CTransactionForm& form, int16_t layout) {
    return std::ranges::count(kLayoutsWithPanel, layout) && !dynamic_cast<const CTransactionSubForm*>(&form);
}

NameHistorySubform::NameHistorySubform(CTransactionForm* form) : m_form(form) {
    // Registered before OnCreate hands this address to the engine; otherwise Of would reject the
    // events that come while the pane is being built.
    LivePanels().insert(this);
}
NameHistorySubform::~NameHistorySubform() {
    LivePanels().erase(this);
}

// Does nothing if the pane already exists. The form id comes first because the preference's name
// is built from it, and m_isVisible is settled before AddSidePane because it picks the width.
void NameHistorySubform::OnCreate(FormMgrTag* manager) {
    if (m_frame) return;
    m_formId = manager->formId;
    // With the accessibility setting on, the panel starts folded: a stored ON, or no stored value,
    // is overwritten with OFF before the next line reads it. The user can still open it in this
    // window.
    if (IsForScreenReaders() && PreferenceIsToBeVisible())
        DBPreferences::SetUserDBPreference(PreferenceName().c_str(), "OFF");
    m_isVisible = !m_isSuperMax && PreferenceIsToBeVisible();
    m_frame = AddSidePane(manager, GetTabrixInstance(), kLayout, m_isVisible ? kShownWidth : kHiddenWidth,
                          FieldEntry::SubForm(&Procedures::SubFormProc, this));
    // Without a pane m_frame and m_notifier stay null, and by these SetVisible and
    // SetTransactionChange know that there is nothing to work on.
    if (!m_frame) return;
    m_manager = m_frame->subForm->manager.get();
    m_notifier = std::make_unique<NotifyMeOfAnyChanges>(this);
    m_panels = CreateNameHistoryPanels(m_form, m_manager);
    const TViewType view = m_form->GetView();
    // Decided once for the window. The tab is removed if one of the conditions fails, and ShowUI
    // then leaves the approval objects alone.
    m_hasApprovals = (view == TVIEW_BILL || view == TVIEW_PURCHORD) && Approvals::IsApprovalApplicable() &&
                     !Approvals::IsApprovalsTabDisabledInSORVEL();
    if (!m_hasApprovals) FOTabRemoveTab(FormMgrGetObjHandle(m_manager, kTabs), kApprovalTab, 0);
    SetVisiblityFromPreferences();
}

// --- Shown or hidden ---

std::string NameHistorySubform::PreferenceName() const {
    // One entry for each form id: id 700 gives "TABRIX.NAMEHISTORY.700", so folding the panel
    // there leaves other kinds of windows as they are.
    return "TABRIX.NAMEHISTORY." + std::to_string(m_formId);
}

// Nothing stored counts as ON, so the panel is shown until the user folds it. In a narrow window
// the answer is no, whatever is stored.
bool NameHistorySubform::PreferenceIsToBeVisible() const {
    if (m_isNarrow) return false;
    Util::TString value;
    DBPreferences::GetUserDBPreference(PreferenceName().c_str(), value);
    return value.IsEmpty() || value == "ON";
}

void NameHistorySubform::ShowOrHideForm(bool show) {
    if (show == m_isVisible || m_isSuperMax) return;
    if (!m_isNarrow) DBPreferences::SetUserDBPreference(PreferenceName().c_str(), show ? "ON" : "OFF");
    SetVisible(show);
}

// The flag is kept even before OnCreate, which reads it. When the mode ends, the stored preference
// decides again, not the state before the mode began.
void NameHistorySubform::SetSuperMaxMode(bool isOn) {
    m_isSuperMax = isOn;
    SetVisible(!isOn && PreferenceIsToBeVisible());
}

// Where it has no room beside the form it is folded. Who opens it there reads it and goes on in the form, so
// it lies over that until then, and nothing is remembered.
void NameHistorySubform::FitInto(int32_t room) {
    const bool isNarrow = room < kShownWidth;
    // Goes on only when the limit is crossed. Resizing from 200 to 210 changes nothing, so a panel
    // the user has opened in a narrow window stays open.
    if (std::exchange(m_isNarrow, isNarrow) == isNarrow) return;
    // Folding first makes the next call a real change, so the width is set anew for the new mode.
    // Otherwise a panel opened while narrow would go on lying over the form after the window has
    // grown.
    SetVisible(false);
    SetVisible(!m_isSuperMax && PreferenceIsToBeVisible());
}

void NameHistorySubform::SetVisible(bool isVisible) {
    if (!m_frame || isVisible == m_isVisible) return;
    m_isVisible = isVisible;
    for (const auto& panel : m_panels) panel->Stop();
    SetVisiblityFromPreferences();
    const int32_t width = isVisible ? kShownWidth : kHiddenWidth;
    // The first number is the pane's width, the second what the form gives up for it. Shown in a
    // wide window that is 260 and 260, shown in a narrow one 260 and 24, and hidden 24 and 24.
    SetSidePaneWidth(m_frame, width, m_isNarrow ? kHiddenWidth : width);
    // Has to come last: the objects were just shown wholesale, and this hides again those that do
    // not apply to the transaction.
    SetTransactionChange();
}

// All that stays of a hidden panel is the link that shows it.
void NameHistorySubform::SetVisiblityFromPreferences() {
    // Despite its name this follows m_isVisible and reads no preference. The comparison turns the
    // rule round for kShow: visible gives true != true, so that link is hidden while the others
    // appear.
    for (const auto& object : m_manager->objects)
        ShowIf(m_manager, object->id, m_isVisible != (object->id == kShow));
}

// --- What it says ---

void NameHistorySubform::SetTransactionChange() {
    // m_notifier exists only once the pane does, so this also guards the use of m_manager before
    // OnCreate.
    if (!m_notifier || !m_isVisible) return;
    for (const auto& panel : m_panels) panel->Refresh();
    ShowUI();
}

void NameHistorySubform::ShowUI() {
    const CName name = NameOn(*m_form);
    std::string title, amount;
    // Without a valid name both texts stay empty but are still set below, which clears what an
    // earlier name left there.
    if (name.IsValid()) {
        const BalType total = m_form->GetTransaction()->GetSourceTarget()->GetAmount();
        // The name becomes part of HTML, where an ampersand or an angle bracket would otherwise be
        // read as markup.
        title = LoadPanelString(kTextName, Escaped(name.GetQualifiedName().c_str()));
        amount = LoadPanelString(kTextAmount, AmountOn(*m_form, total));
        const KxEnumerations::NameTypeType type = name.GetType();
        if (type == KxEnumerations::kNameCustomer || type == KxEnumerations::kNameVendor) {
            FOTabSetTitle(FormMgrGetObjHandle(m_manager, kTabs), kNameTab, kTabCaption,
                          type == KxEnumerations::kNameVendor ? "Vendor" : "Customer");
        }
    }
    ShowHtml(m_manager, kNameTitle, title);
    ShowHtml(m_manager, kAmountTitle, amount);
    ShowSectionLinks();
    ShowsOnlinePayment(*m_form) ? ShowOnlinePayUI() : HideOnlinePayUI();
    if (m_hasApprovals) ShowApproval();
}

void NameHistorySubform::ShowSectionLinks() {
    // With the accessibility setting on, titles and links stay in place even without a name, and
    // the objects for the empty state are hidden.
    const bool hasName = NameOn(*m_form).IsValid() || IsForScreenReaders();
    const TViewType view = m_form->GetView();
    const bool hasLog =
        hasName && ((view == TVIEW_SALESORDER && StockPrefs().IsPickWorkflowEnabled()) ||
                    (view == TVIEW_PURCHORD && StockPrefs().IsWarehouseReceiveWorkflowEnabled()));
    for (const int16_t text : kWithoutName) ShowIf(m_manager, text, !hasName);
    for (const int16_t title : kSectionTitles) ShowIf(m_manager, title, hasName);
    for (const int16_t link : kSectionLinks) ShowIf(m_manager, link, hasName);
    for (const int16_t object : kActivityLog) ShowIf(m_manager, object, hasLog);
}

// It lies over the lower lines of the recent transactions, which leave it their room.
void NameHistorySubform::ShowOnlinePayUI() {
    const CName name = NameOn(*m_form);
    const bool saysHow = name.IsValid() || IsForScreenReaders();
    FormMgrShowObj(m_manager, kPayTitle);
    for (const int16_t object : {kPayStatus, kPayMeans}) ShowIf(m_manager, object, saysHow);
    // Without a single payment account both ways count as off, whatever is set for the name. With
    // an account, card and bank together give texts 43 and 48, bank alone 43 and 47, and neither
    // 44 and 45.
    const bool hasAccount = CEInvoiceManager::IsSinglePaymentAccount(),
               byCard = hasAccount && name.GetEInvoicePaymentCCardBinder(),
               byBank = hasAccount && name.GetEInvoicePaymentBankBinder();
    const TextNumber means = byCard   ? (byBank ? kTextByBoth : kTextByCard)
                             : byBank ? kTextByBank
                                      : kTextEditCustomer;
    ShowHtml(m_manager, kPayTitle, LoadPanelString(kTextPayTitle));
    ShowHtml(m_manager, kPayStatus, LoadPanelString(byCard || byBank ? kTextCanPay : kTextCannotPay));
    ShowHtml(m_manager, kPayMeans, LoadPanelString(means));
}

void NameHistorySubform::HideOnlinePayUI() {
    for (const int16_t object : {kPayTitle, kPayStatus, kPayMeans}) FormMgrHideObj(m_manager, object);
}

void NameHistorySubform::ShowApproval() {
    const TViewType view = m_form->GetView();
    // A transaction that has not been saved has record number 0 and so nothing to look up; the
    // note takes the place of the box. Exactly one of the two is shown.
    const bool applies = NameOn(*m_form).IsValid() && m_form->GetTransaction()->GetRecNum() &&
                         (view == TVIEW_BILL || view == TVIEW_PURCHORD);
    ShowIf(m_manager, kApprovalBox, applies);
    ShowIf(m_manager, kNoApproval, !applies);
    if (!applies) return;
    FreeLibrary(FOShowWPFWithData(FormMgrGetObjHandle(m_manager, kApprovalBox), "ManagedExtensions.dll",
                                  "LaunchApprovalTabFormControl",
                                  std::to_string(m_form->GetTransaction()->GetRecNum()).c_str()));
}

// The panel's own links are looked up first, then the sections are asked in turn until one has a
// text. An empty result means that nobody knows the object.
std::string NameHistorySubform::TooltipOf(int16_t object) const {
    constexpr std::pair<int16_t, TextNumber> kFixed[] = {{kShow, kTextShow},
                                                         {kHide, kTextHide},
                                                         {kEditName, kTextEdit},
                                                         {kAllOfName, kTextAllOfName},
                                                         {kEditNotes, kTextEdit}};
    for (const auto& [link, text] : kFixed) {
        if (link == object) return LoadPanelString(text);
    }
    for (const auto& panel : m_panels) {
        if (std::string tooltip = panel->TooltipOf(object); !tooltip.empty()) return tooltip;
    }
    return "";
}

// The order matters: showing, hiding and refreshing work without a name, and of the rest only NOTE
// does. What is not handled here goes to the sections until one accepts it; an unknown keyword is
// dropped.
void NameHistorySubform::ExecuteCustomCommand(const std::string& keyword) {
    if (keyword == "SHOW" || keyword == "HIDE") return ShowOrHideForm(keyword == "SHOW");
    if (keyword == "REFRESH") return SetTransactionChange();
    if (!NameOn(*m_form).IsValid() && keyword != "NOTE") return;
    // Serves vendors as well, since the edit command is given whatever name is on the form.
    if (keyword == "OPENCUSTOMER") return CTransactionNameSummary(*m_form).OnTransactionNameEdit();
    for (const auto& panel : m_panels) {
        if (panel->OnLinkClicked(keyword)) return;
    }
}
