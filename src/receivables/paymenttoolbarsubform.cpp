/*
 * Runs a panel of card and check commands at the left edge of the owning transaction window. The
 * owner binds it as a subform, and its layout event builds the fields before OnCreate makes room
 * by shifting the owner's other objects right and widening the window. What the company has signed
 * up for decides which entries show. A click on one is looked up in a table, approved where
 * needed, recorded and then run as a command, while HTML links are only recorded here. Closing
 * gives the room back to the owner and stores the preference, so later windows open without the
 * panel.
 */
#include "src/receivables/paymenttoolbarsubform.h"

#include <algorithm>

#include "host/books/hostservices/approvals.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/text.h"
#include "host/ground/remoteconfig/aceaccess.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/subforms.h"
#include "host/screen/screenengine/view.h"
#include "host/services/carddesk/onlinepayment.h"
#include "src/framework/module.h"
#include "src/framework/transactionform.h"
#include "src/framework/usageevents.h"

namespace {

// The layout number 1500 is also the id of the object that holds the panel in the owner's layout,
// kObject. kLinkPrefix is the text with which each link to a page begins.
constexpr int16_t kLayout = 1500, kClosedLayout = 1526, kTexts = 14573, kLinkPrefix = 17, kHowToRestore = 1;
constexpr int16_t kAddCards = 1502, kAddEChecks = 1504, kDashboard = 1509, kOverview = 1510,
                  kAuthorize = 1514, kSwipe = 1520, kRecurring = 1521, kAddScanning = 1522, kScan = 1523,
                  kClose = 1525, kPaymentLinks = 1527;
constexpr int16_t kMerchantLinks[] = {1511, 1512, 1513};
constexpr int32_t kGap = 10, kUsageOfCommand = 7, kUsageOfLink = 10;

// What an entry runs: a text of the host, behind the address of a page where it names one.
struct Entry {
    int16_t objId, text;
    const char* page;
    int16_t feature;         // whose launch has to be approved
    // Any entry with a code is held back while IsSignUpPending is true, and the code is passed to
    // the page shown instead.
    const char* signUpCode;  // for a company whose sign-up is not through; null: it needs none
};
// OnObjClick finds its row here by objId and ignores an id that has none. A row with a page gets
// its text appended to that page's address; in a row without one the text is the whole command.
constexpr Entry kEntries[] = {
    {kAddCards, 21, "MAS.KXIntegratedPayments.Hollim.GenericPage", 1059, nullptr},
    {kAddEChecks, 23, "MAS.KXIntegratedPayments.Hollim.ChecksGenericPage", 1060, nullptr},
    {kAddScanning, 24, "MAS.KXIntegratedPayments.Hollim.ScanChecksPage", 0, nullptr},
    {kRecurring, 25, nullptr, 0, "nuvekswiperib"},
    {kSwipe, 26, nullptr, 0, "nuvekswiperib"},
    {kAuthorize, 27, nullptr, 0, "nuvekauthcaprib"},
    {kScan, 28, nullptr, 0, "nuvekscancheckrib"},
    {kClose, 34, nullptr, 0, nullptr},
    {kPaymentLinks, 35, nullptr, 0, "nuvekswiperib"},
};

// Without an address where none is set up, which the browser's command tells.
Util::TString BuildServiceLink(const char* page, int16_t text) {
    const Util::TString address = ACE::ACEAccess::GetURLAddress(page);
    if (address.IsEmpty()) return HostText(kTexts, kLinkPrefix);
    // Address and text are encoded together, so a "?" or "&" inside them stays part of the inner
    // address and can't be read as part of the command around it.
    return HostText(kTexts, kLinkPrefix) +
           Util::EncodeURIComponent((address + HostText(kTexts, text)).c_str());
}

bool IsSignUpPending() {
    // Both start at 0, so a query that fills in nothing counts as not pending.
    int16_t kind = 0, status = 0;
    PaymentServicesCDS::QueryNuvekStatus(&kind, &status);
    return kind == 1 && status == 1;
}

void ShowObj(FormMgrTag* manager, int16_t objId, bool isShown) {
    isShown ? FormMgrShowObj(manager, objId) : FormMgrHideObj(manager, objId);
}

void SetLink(FormMgrTag* manager, int16_t objId, int16_t text, bool isShown) {
    // With texts 8 to 11 the ends of the addresses are texts 38 to 41, so the two groups must keep
    // the same order and distance.
    constexpr int16_t kPageOfText = 30;  // how far behind each text the end of its address stands
    const Util::TString address = BuildServiceLink("MAS.InitPortletURL", int16_t(text + kPageOfText));
    const Util::TString html = Util::TString("<a href=\"kxks2://") + address + "\" InternetBolt=\"no\">" +
                               HostText(kTexts, text) + "</a>";
    FormMgrSetObjTitle(manager, objId, html.c_str());
    ShowObj(manager, objId, isShown);
}

PaymentToolbarSubForm* ToolbarOf(FormMgrTag* manager) {
    return static_cast<PaymentToolbarSubForm*>(SubFormGetRefConFromFormMgr(manager));
}

}  // namespace

// The preference is only the starting value. OnCreate can still turn the panel off for a narrow
// screen, and it does so without changing the preference.
PaymentToolbarSubForm::PaymentToolbarSubForm(CTransactionForm* owner)
    : m_owner(owner), m_isShown(SalesPrefs().GetShowPaymentToolbar()) {}

int64_t PaymentToolbarSubForm::SubFormProc(FormMgrTag* manager, FormEventType event, FormObjTag*,
                                           int16_t objId, int64_t d1, int64_t d2) {
    constexpr WPARAM kCloseBox = 0xF060;
    PaymentToolbarSubForm* toolbar = ToolbarOf(manager);
    if (!toolbar) return 0;
    // A result of 1 means that the offsets could not be set.
    if (event == kFormSubFormLayout) return toolbar->OnGetOffsets(reinterpret_cast<SubFormTag*>(d2));
    if (event == kFormObjClick) toolbar->OnObjClick(objId);
    // The event is tested first because d1 points to a key record only for a key event. The panel
    // can hold the focus, so Escape has to be passed on from here for the window to close.
    if (event != kFormKey || !toolbar->m_isShown || *reinterpret_cast<KeyEvenInfoTag*>(d1)->key != kKeyEscape)
        return 0;
    // Posted, not sent, so that the window isn't closed while this handler is still running inside
    // it.
    return PostMessageA(toolbar->m_owner->GetWindow(), kWmSysCommand, kCloseBox, 0);
}

bool PaymentToolbarSubForm::OnGetOffsets(SubFormTag* subForm) {
    // Has to be set before Fill, and before the owner calls OnCreate, since GetExtraWidth measures
    // the panel through it.
    m_manager = subForm->manager.get();
    auto bind = [](const FormObjTag&) { return FieldEntry::Html(&OnLinkClicked); };
    const std::vector<FieldEntry> links = FieldsOfLayout(GetTabrixInstance(), kLayout, bind);
    if (SubFormSetOffsets(subForm, GetTabrixInstance(), kLayout, 0, links) != 0) return true;
    Fill();
    return false;
}

// --- The room that it takes ---

void PaymentToolbarSubForm::OnCreate(FormMgrTag* manager) {
    FormObjTag* m_hPmtSubFormObj = FormMgrGetObjHandle(manager, kObject);
    if (!KX_VERIFY(m_hPmtSubFormObj)) return;
    // On a small screen it would hide the totals: there the strip of commands has what it offers.
    m_isShown = m_isShown && manager->minWidth + GetExtraWidth() <= GetEngineView().WidthOfDesk();
    if (!m_isShown) return FormObjHide(m_hPmtSubFormObj);
    MoveObjects(manager, GetExtraWidth());
    manager->width += GetExtraWidth();
    manager->minWidth += GetExtraWidth();
}

int32_t PaymentToolbarSubForm::GetExtraWidth() const {
    const RECT& at = m_manager->subForm->object->rect;
    // Zero for a hidden panel lets callers add the result without asking first. It also means that
    // the width must be read before m_isShown is cleared.
    return m_isShown ? at.right - at.left + kGap : 0;
}

// The strip of commands stays above both. The objects also go back there when the owner arranges them anew.
void PaymentToolbarSubForm::MoveObjects(FormMgrTag* manager, int32_t dx) {
    // The list ends at 0, so an owner without a ribbon, whose id is 0, simply has a shorter one.
    const int16_t ribbon = m_owner->GetRibbonWPFContainerID(), staying[] = {kObject, ribbon, 0};
    FMOffsetAllObjs(manager, dx, 0, 0, staying);
    for (const auto& object : manager->objects) {
        if (object->id == kObject || object->id == ribbon) continue;
        object->layoutRect.left += dx;
        object->layoutRect.right += dx;
    }
    // The strip keeps its left edge and only its right edge moves, so it goes on spanning the
    // window: wider for a positive dx, narrower when the panel closes.
    if (FormObjTag* strip = ribbon ? FormMgrGetObjHandle(manager, ribbon) : nullptr) strip->rect.right += dx;
}

void PaymentToolbarSubForm::CloseToolbar() {
    if (!m_isShown) return;
    FormMgrTag* manager = m_owner->GetFormMgr();
    // Both are read before anything changes: the room would be 0 once m_isShown is false, and the
    // width is needed for the last sizing.
    const int32_t room = GetExtraWidth(), width = manager->width;
    FormMgrHideObj(manager, kObject);
    MoveObjects(manager, -room);
    m_isShown = false;
    manager->minWidth -= room;
    manager->width -= room;
    // The window keeps its outer size and the owner's objects get the room. With a width of 1190
    // and a room of 190, the width first drops to 1000 and is then sized back to 1190.
    FormMgrSize(manager, width, manager->height);
    SalesPrefs().SetShowPaymentToolbar(false);
    auto procedure = [](FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t, int64_t) {
        return int64_t(0);
    };
    FormWinCreate(GetTabrixInstance(), kClosedLayout, procedure, this, m_owner->GetWindow(), this, 1, nullptr,
                  {{kHowToRestore, FieldEntry::Html(nullptr)}});
}

int32_t KXCommandCloseToolbarCommand::Execute(const char*, const KXCommandMap*, FormWinTag* window) const {
    const FormObjTag* object = FormWinGetObjHandle(window, PaymentToolbarSubForm::kObject);
    // A window without the panel is left alone, and the command still reports success.
    if (object && object->subForm) ToolbarOf(object->subForm->manager.get())->CloseToolbar();
    return kOk;
}

// --- Its entries ---

void PaymentToolbarSubForm::UpdateDisplay(bool isCurrencySupported) {
    // The new value is stored even while the panel is hidden; only a real change on a visible
    // panel is worth filling it again.
    if (std::exchange(m_isCurrencySupported, isCurrencySupported) != isCurrencySupported && m_isShown) Fill();
}

void PaymentToolbarSubForm::Fill() {
    constexpr int16_t kOverviewText = 8;
    const bool takesCards = CreditCardPayment::UserHasMAS(),
               scans = CreditCardPayment::UserHasCheckScanService(),
               keys = CreditCardPayment::UserHasKeyEnterCheckService();
    // Exactly one of the three check entries shows: kScan with the scan service, kAddScanning with
    // key entry alone, kAddEChecks with neither. Likewise kAddCards gives way to the card commands
    // once cards are taken.
    const std::pair<int16_t, bool> entries[] = {{kAddCards, !takesCards},
                                                {kSwipe, takesCards && m_isCurrencySupported},
                                                {kAuthorize, takesCards && m_isCurrencySupported},
                                                {kRecurring, takesCards},
                                                {kPaymentLinks, takesCards},
                                                {kScan, scans},
                                                {kAddScanning, !scans && keys},
                                                {kAddEChecks, !scans && !keys},
                                                {kDashboard, takesCards}};
    for (const auto& [objId, isShown] : entries) ShowObj(m_manager, objId, isShown);
    int16_t text = kOverviewText;
    SetLink(m_manager, kOverview, text, takesCards || scans || keys);
    // The texts are counted on from 8, so the three links get 9, 10 and 11 in the order of
    // kMerchantLinks.
    for (int16_t objId : kMerchantLinks) SetLink(m_manager, objId, ++text, takesCards);
}

bool PaymentToolbarSubForm::IsOfPayment() const {
    return m_owner->GetView() == TVIEW_APPPAY;
}

void PaymentToolbarSubForm::OnObjClick(int16_t objId) {
    const Entry* entry = std::ranges::find(kEntries, objId, &Entry::objId);
    if (entry == std::end(kEntries)) return;
    // Asked at each click, so a sign-up completed while the window is open takes effect at once.
    // The page shown instead is not recorded as usage.
    if (entry->signUpCode && IsSignUpPending()) {
        ExecuteCommandInCurrentContext(
            (Util::TString("kxw:kxnuvek_not_enabled?hollimprioritycode=") + entry->signUpCode).c_str());
        return;
    }
    // Feature 0 needs no approval. A refusal ends here, before anything is recorded or run.
    if (entry->feature && ApproveLaunchFeature(entry->feature, 0, true).ApproveAll().Failed()) return;
    Util::TString command =
        entry->page ? BuildServiceLink(entry->page, entry->text) : HostText(kTexts, entry->text);
    // Added before Track, so the record also tells from which window the recurring charge was
    // started.
    if (objId == kRecurring)
        command += IsOfPayment() ? "?rebillaccesscode=rppaymenttab" : "?rebillaccesscode=srpaymenttab";
    // Recorded before the command runs, so a command that then fails is counted too.
    Track(entry->feature ? kUsageOfLink : kUsageOfCommand, command);
    constexpr int16_t kNotServed = 36;
    if (FAILED(ExecuteCommandInCurrentContext(command.c_str())))
        KXInfoMsgO(0, KX_HERE, HostText(kTexts, kNotServed));
}

int64_t PaymentToolbarSubForm::OnLinkClicked(FormObjTag* object, MiniHTMLMsgType, int64_t link, int64_t) {
    ToolbarOf(object->manager)->Track(kUsageOfLink, reinterpret_cast<const char*>(link));
    return 1;
}

void PaymentToolbarSubForm::Track(int32_t event, const Util::TString& command) const {
    // The source goes only into the recorded text; the command that is run doesn't carry it.
    const Util::TString text = command + (IsOfPayment() ? "&trackSrc=rp" : "&trackSrc=sr");
    TrackUsage([&] {
        if (UsageTracker* tracker = UsageEventsGetTracker()) tracker->RecordText(event, text.c_str(), 0);
    });
}
