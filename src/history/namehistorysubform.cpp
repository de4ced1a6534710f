#include "src/history/namehistorysubform.h"

#include <algorithm>
#include <set>

#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/appmsg.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/inifiles.h"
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
#include "src/history/historypanels.h"

namespace {

constexpr int16_t kLayout = 1550;
constexpr int16_t kLayoutsWithPanel[] = {600, 700, 800, 910, 912, 2600, 30000};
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
    kPayStatus = 24462,
    kPayMeans = 24463,
    kPayTitle = 24467,
};
constexpr int16_t kSectionLinks[] = {1740, 1742, 1743, 1747, 1748, 1749}, kActivityLog[] = {1754, 1755};
enum TextNumber : int16_t {
    kTextHide = 1,
    kTextShow = 2,
    kTextName = 4,
    kTextAmount = 34,
    kTextPayTitle = 42,
    kTextCanPay = 43,
    kTextCannotPay = 44,
    kTextEditCustomer = 45,
    kTextByCard = 46,
    kTextByBank = 47,
    kTextByBoth = 48,
};

std::set<NameHistorySubform*>& LivePanels() {
    static auto* panels = new std::set<NameHistorySubform*>;
    return *panels;
}

// Runs when the click is over; the window may have closed by then.
class DelayedExecuteCustomCommand : public SequencedAppMsg {
  public:
    DelayedExecuteCustomCommand(NameHistorySubform* panel, const char* keyword)
        : m_panel(panel), m_keyword(keyword) {}
    void ProcessMsg() override {
        if (LivePanels().contains(m_panel)) m_panel->ExecuteCustomCommand(m_keyword);
    }

  private:
    NameHistorySubform* m_panel;
    std::string m_keyword;
};

void ShowIf(FormMgrTag* manager, int16_t object, bool isShown) {
    (isShown ? FormMgrShowObj : FormMgrHideObj)(manager, object);
}

template <class Data>
struct RefreshOn : CNotify<Data> {
    explicit RefreshOn(NameHistorySubform* owner) : panel(owner) {}
    void Notify(const Data*) override { panel->SetTransactionChange(); }
    NameHistorySubform* panel;
};

}  // namespace

class NameHistorySubform::NotifyMeOfAnyChanges : CNotify<CNotifyFinishIdleWork> {
  public:
    explicit NotifyMeOfAnyChanges(NameHistorySubform* owner)
        : m_owner(owner), m_lists(owner), m_transactions(owner), m_preferences(owner), m_accounts(owner) {}

  private:
    void Notify(const CNotifyFinishIdleWork*) override {
        for (const auto& panel : m_owner->m_panels) {
            if (panel->HasIdleWork()) panel->DoIdleWork();
        }
    }

    NameHistorySubform* m_owner;
    RefreshOn<CNotifyDataEdListElementForUI> m_lists;
    RefreshOn<CNotifyDataTransChanged> m_transactions;
    RefreshOn<CNotifyDataPrefsChanged> m_preferences;
    RefreshOn<CNotifyDataItemAccntChanged> m_accounts;
};

// What the form engine calls.
struct NameHistorySubform::Procedures {
    static NameHistorySubform* Of(FormMgrTag* manager) {
        auto* panel = static_cast<NameHistorySubform*>(SubFormGetRefConFromFormMgr(manager));
        return LivePanels().contains(panel) ? panel : nullptr;
    }

    static int64_t Link(FormObjTag* object, MiniHTMLMsgType message, int64_t keyword, int64_t) {
        if (message == kLinkClicked && keyword)
            new DelayedExecuteCustomCommand(Of(object->manager), reinterpret_cast<const char*>(keyword));
        return 1;
    }

    static FieldEntry Bind(const FormObjTag& object) {
        return object.id == kTabs ? FieldEntry::Tabs(nullptr) : FieldEntry::Html(&Link);
    }

    static int64_t SubForm(FormMgrTag* manager, FormEventType event, FormObjTag*, int16_t object, int64_t d1,
                           int64_t d2) {
        if (event == kFormSubFormLayout) {
            return SubFormSetOffsets(reinterpret_cast<SubFormTag*>(d2), GetTabrixInstance(), kLayout, 0,
                                     FieldsOfLayout(GetTabrixInstance(), kLayout, &Bind)) != 0;
        }
        const NameHistorySubform* panel = event == kFormObjExplain ? Of(manager) : nullptr;
        if (!panel) return 0;
        *reinterpret_cast<Util::TString*>(d1) = panel->TooltipOf(object).c_str();
        return 1;
    }
};

bool NameHistorySubform::BelongsBeside(const CTransactionForm& form, int16_t layout) {
    return std::ranges::count(kLayoutsWithPanel, layout) && !dynamic_cast<const CTransactionSubForm*>(&form);
}

NameHistorySubform::NameHistorySubform(CTransactionForm* form) : m_form(form) {
    LivePanels().insert(this);
}
NameHistorySubform::~NameHistorySubform() {
    LivePanels().erase(this);
}

void NameHistorySubform::OnCreate(FormMgrTag* manager) {
    if (m_frame) return;
    m_formId = manager->formId;
    m_isVisible = PreferenceIsToBeVisible();
    m_frame = AddSidePane(manager, GetTabrixInstance(), kLayout, m_isVisible ? kShownWidth : kHiddenWidth,
                          FieldEntry::SubForm(&Procedures::SubForm, this));
    if (!m_frame) return;
    m_manager = m_frame->subForm->manager.get();
    m_panels = CreateNameHistoryPanels(m_form, m_manager);
    m_notifier = std::make_unique<NotifyMeOfAnyChanges>(this);
    const TViewType view = m_form->GetView();
    m_hasApprovals = (view == TVIEW_BILL || view == TVIEW_PURCHORD) && Approvals::IsApprovalApplicable();
    if (!m_hasApprovals) FOTabRemoveTab(FormMgrGetObjHandle(m_manager, kTabs), kApprovalTab, 0);
    ApplyVisibility();
}

// --- Shown or hidden ---

std::string NameHistorySubform::PreferenceName() const {
    return "TABRIX.NAMEHISTORY." + std::to_string(m_formId);
}

bool NameHistorySubform::PreferenceIsToBeVisible() const {
    if (_UtilGetPrivateProfileInt("ACCESSIBILITY", "KXACCESSIBILITY", -1, GetKXDataIniFileName()) == 1)
        return false;
    Util::TString value;
    DBPreferences::GetUserDBPreference(PreferenceName().c_str(), value);
    return value.IsEmpty() || value == "ON";
}

void NameHistorySubform::ShowOrHideForm(bool show) {
    if (!m_frame || show == m_isVisible) return;
    m_isVisible = show;
    DBPreferences::SetUserDBPreference(PreferenceName().c_str(), show ? "ON" : "OFF");
    for (const auto& panel : m_panels) panel->Stop();
    ApplyVisibility();
    SetSidePaneWidth(m_frame, show ? kShownWidth : kHiddenWidth);
    SetTransactionChange();
}

// All that stays of a hidden panel is the link that shows it.
void NameHistorySubform::ApplyVisibility() {
    for (const auto& object : m_manager->objects)
        ShowIf(m_manager, object->id, m_isVisible != (object->id == kShow));
}

// --- What it says ---

void NameHistorySubform::SetTransactionChange() {
    if (!m_notifier || !m_isVisible) return;
    for (const auto& panel : m_panels) panel->Refresh();
    ShowUI();
}

void NameHistorySubform::ShowUI() {
    const CName name = NameOn(*m_form);
    std::string title, amount;
    if (name.IsValid()) {
        const BalType total = m_form->GetTransaction()->GetSourceTarget()->GetAmount();
        title = LoadPanelString(kTextName, Escaped(name.GetQualifiedName().c_str()));
        amount = LoadPanelString(kTextAmount, Money2Str(total, kMoneySignOff).c_str());
        const KxEnumerations::NameTypeType type = name.GetType();
        if (type == KxEnumerations::kNameCustomer || type == KxEnumerations::kNameVendor) {
            FOTabSetTitle(FormMgrGetObjHandle(m_manager, kTabs), kNameTab, kTabCaption,
                          type == KxEnumerations::kNameVendor ? "Vendor" : "Customer");
        }
    }
    ShowHtml(m_manager, kNameTitle, title);
    ShowHtml(m_manager, kAmountTitle, amount);
    ShowSectionLinks();
    ShowOnlinePayUI();
    if (m_hasApprovals) ShowApproval();
}

void NameHistorySubform::ShowSectionLinks() {
    const bool hasName = NameOn(*m_form).IsValid();
    const bool hasLog = hasName && m_form->GetView() == TVIEW_PURCHORD &&
                        PrefGetPrefHandle()->IsWarehouseReceiveWorkflowEnabled();
    for (const int16_t link : kSectionLinks) ShowIf(m_manager, link, hasName);
    for (const int16_t object : kActivityLog) ShowIf(m_manager, object, hasLog);
}

// It lies over the lower lines of the recent transactions, which leave it their room.
void NameHistorySubform::ShowOnlinePayUI() {
    const bool isShown = ShowsOnlinePayment(*m_form);
    for (const int16_t object : {kPayTitle, kPayStatus, kPayMeans}) ShowIf(m_manager, object, isShown);
    if (!isShown) return;
    const CName name = NameOn(*m_form);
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

void NameHistorySubform::ShowApproval() {
    const TViewType view = m_form->GetView();
    const bool applies = NameOn(*m_form).IsValid() && m_form->GetTransaction()->GetRecNum() &&
                         (view == TVIEW_BILL || view == TVIEW_PURCHORD);
    ShowIf(m_manager, kApprovalBox, applies);
    if (!applies) return;
    FreeLibrary(FOShowWPFWithData(FormMgrGetObjHandle(m_manager, kApprovalBox), "ManagedExtensions.dll",
                                  "LaunchApprovalTabFormControl",
                                  std::to_string(m_form->GetTransaction()->GetRecNum()).c_str()));
}

std::string NameHistorySubform::TooltipOf(int16_t object) const {
    if (object == kShow || object == kHide) return LoadPanelString(object == kShow ? kTextShow : kTextHide);
    for (const auto& panel : m_panels) {
        if (std::string tooltip = panel->TooltipOf(object); !tooltip.empty()) return tooltip;
    }
    return "";
}

void NameHistorySubform::ExecuteCustomCommand(const std::string& keyword) {
    if (keyword == "SHOW" || keyword == "HIDE") return ShowOrHideForm(keyword == "SHOW");
    if (!NameOn(*m_form).IsValid()) return;
    if (keyword == "OPENCUSTOMER") return EditName(NameOn(*m_form));
    for (const auto& panel : m_panels) {
        if (panel->OnLinkClicked(keyword)) return;
    }
}
