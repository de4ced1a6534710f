// What leads from Receive Payments to the card service: the bar of a company that is signing up, the banner
// about financing, and the button for an instant deposit. All are off unless the service, or for the last two
// the local settings file, switches them on.

#include <boost/uuid/random_generator.hpp>
#include <boost/uuid/uuid_io.hpp>

#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/inproductmessages.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/user.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "src/framework/module.h"
#include "src/framework/usageevents.h"
#include "src/receivables/recvpmts.h"
#include "src/receivables/recvpmtsobjects.h"

using namespace ReceivePaymentsObjects;
using Form = CReceivePaymentsForm;

namespace {

constexpr int32_t kUsageOfSignUp = 53, kUsageOfBanner = 214, kUsageOfPayments = 241;
// ShowAlertBar also compares these as a range from kBoarded to kComplete, so the order of their
// values matters.
constexpr int16_t kBoarded = kSignUpBoarded, kActivated = kSignUpActivated, kComplete = kSignUpComplete;

void Track(int32_t event, const std::string& text) {
    TrackUsage([&] {
        if (UsageTracker* tracker = UsageEventsGetTracker()) tracker->RecordText(event, text.c_str(), 0);
    });
}
// Records a number, where Track records text; the items passed in tell the steps of the sign-up
// bar apart.
void TrackSignUp(int32_t item) {
    TrackUsage([item] {
        if (UsageTracker* tracker = UsageEventsGetTracker()) tracker->RecordNumber(kUsageOfSignUp, item, 0);
    });
}

// A value that can't be fetched counts as no match, so whatever hangs on it stays off.
bool IsRemoteValue(const char* section, const char* key, const char* expected) {
    Util::TString value;
    return FileSystem::SORVEL::GetValue2(section, key, value) && value == expected;
}

// Nothing is kept here between calls. Code that needs one answer throughout, such as ShowAlertBar,
// takes the status once into a local.
int16_t Status() {
    return GetSignUpStatus();
}

// Answers the button that closed it.
int16_t RunNotice(int16_t layout, HWND owner, FormProc procedure) {
    auto bind = [](const FormObjTag&) { return FieldEntry::Html(nullptr); };
    // Starts as cancel, so a window that closes without recording a button reads as a refusal. The
    // window writes through this address, so it must be closed by the time FormWinCreate returns.
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), layout, procedure, &button, owner, &button, 1, &button,
                  FieldsOfLayout(GetTabrixInstance(), layout, bind));
    return button;
}

}  // namespace

// All but the strip and the objects that the layout marks so move down, and the window grows by it.
void Form::MakeRoomAbove(const char* mark, int32_t height) {
    // Calls add up: two calls with a height of 44 move the objects by 88, so each caller should
    // run once per window. An object stays if its look holds a nonzero number under the mark. The
    // minimum height grows too, or the window could be shrunk below what the moved objects need.
    FormMgrTag* manager = GetFormMgr();
    for (const auto& object : manager->objects) {
        const bool stays = object->id == kStrip || object->look->Number(mark);
        if (!stays) FMOffsetObjRect(manager, object->id, 0, height);
    }
    manager->height += height;
    manager->minHeight += height;
}

// --- The sign-up bar ---

namespace {

constexpr int16_t kPanel = 14315, kTurnOn = 14316, kInvitation = 14327, kClose = 14329, kFinishSetup = 14335,
                  kCloseAdvanced = 14338, kWhereToDeposit = 14342, kAllSet = 14343, kCongratulations = 14344,
                  kReady = 14345, kShowMeHow = 14346;
constexpr int16_t kReminderLayout = 14333, kDontShowAgain = 14331, kReminderNote = 14347, kAmexLayout = 14348;
constexpr int16_t kBanner = 32425, kDismissBanner = 30500;
// Written by CloseAlertBar and read by WantsAlertBar. Both values it writes, "dontShow" and
// "remindLater", keep the bar away.
constexpr char kBarWish[] = "NUVEKALERTBARDISPLAY";

// Serves the reminder window that CloseAlertBar opens. Clicking kDontShowAgain closes the window
// with that button as the answer; other events return 0. The cast to uint16_t keeps a code with
// its top bit set from widening to a negative number.
int64_t AlertBarClosePopupFormProc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t objId,
                                   int64_t, int64_t) {
    if (event == kFormCreate && Status() == kComplete)
        FormWinSetObjTitle(window, kReminderNote,
                           "Note: You can return to Brennick Payments at any time from \nPayments Snapshot.");
    return event == kFormObjClick && objId == kDontShowAgain ? uint16_t(kClickRecordAndClose) : 0;
}

// Without a command where no lesson is set up, which the browser's command tells.
void LaunchOcdableLinkForNuvek() {
    const Util::TString command = InProductMessage("NuvekShowmePayment").GetCommand();
    ExecuteCommand(command.IsEmpty() ? "kxw:kxbrowser" : command.c_str());
}

}  // namespace

// Callers just ask whether this is zero, that is, whether the company has any card payment
// recorded yet.
uint32_t Form::CreditCardPaymentRowsInTable() {
    return uint32_t(DMDatabase::GetNumberOfRowsInTable("abmc_ar_credit_card_payment"));
}

// A company that has completed its sign-up still gets the bar until its first card payment is
// recorded. The payments are counted just for that status, and the stored wish is read last, after
// the status and the single-user test have passed. A wish never stored lets the bar appear.
bool Form::WantsAlertBar() {
    const bool isUnderWay = Status() == kBoarded || Status() == kActivated ||
                            (Status() == kComplete && !CreditCardPaymentRowsInTable());
    if (!isUnderWay || MultiUserMode()) return false;
    Util::TString wish;
    PrefGetPrefHandle()->ReadDBPreferences(kBarWish, wish);
    return wish != "dontShow" && wish != "remindLater";
}

// Run once per window, because MakeRoomAbove adds its height anew at each call. The status is read
// once so that the recorded item and the three pairs of objects agree.
void Form::ShowAlertBar() {
    constexpr int32_t kHeight = 44, kFirstItem = 10;
    const int16_t status = Status();
    // Status n is recorded as item 10 + n, before the layout is tested, so it's counted even where
    // the layout has no bar.
    if (status >= kBoarded && status <= kComplete) TrackSignUp(kFirstItem + status);
    if (GetHFormWin()->layout != kLayoutWithSignUp) return;
    MakeRoomAbove("signUp", kHeight);
    FormWinSetObjTitle(GetHFormWin(), kNothingUnpaid, "There are no unpaid invoices for this customer");
    Show({kTurnOn, kInvitation}, status == kBoarded);
    Show({kFinishSetup, kWhereToDeposit}, status == kActivated);
    Show({kShowMeHow, kReady}, status == kComplete);
}

// Changes a visible bar to its message about the progress made. kCloseAdvanced takes the place of
// kClose, which matters in CloseAlertBar: closing by it asks nothing and stores no wish. For any
// other status the bar is left as it was.
void Form::ShowSignUpAdvanced(int16_t status) {
    if (status != kActivated && status != kComplete) return;
    Show({kTurnOn, kFinishSetup, kClose, kInvitation, kWhereToDeposit}, false);
    Show({kAllSet}, status == kActivated);
    Show({kCongratulations}, status == kComplete);
    Show({kCloseAdvanced}, true);
    UpdateFormUI();
}

// Doesn't take the bar away: one that is on screen changes to its advanced state, and a hidden one
// stays hidden.
void Form::HideAlertBarFromOtherAccess() {
    if (GetFormObjHandle(kPanel)->IsShown()) ShowSignUpAdvanced(Status());
}

// Hides the objects but doesn't take back the height that MakeRoomAbove added.
void Form::HideAlertBar() {
    Show({kPanel, kTurnOn, kInvitation, kClose, kFinishSetup, kCloseAdvanced, kWhereToDeposit, kAllSet,
          kCongratulations, kReady, kShowMeHow},
         false);
}

// True tells the caller that the click was dealt with here, which includes the button that
// dismisses the financing banner; false leaves it to others. kTurnOn and kFinishSetup run the same
// commands.
bool Form::OnAlertBarClick(int16_t objId) {
    constexpr int32_t kTurnedOn = 14, kWentOn = 23, kAskedHow = 29;
    if (objId == kClose || objId == kCloseAdvanced) return CloseAlertBar(objId), true;
    if (objId == kDismissBanner) return dismissKXCapitalBanner(), true;
    if (objId == kShowMeHow) return TrackSignUp(kAskedHow), LaunchOcdableLinkForNuvek(), true;
    if (objId != kTurnOn && objId != kFinishSetup) return false;
    // Recorded before the commands run, so that the item reflects the status in which the button
    // was pressed.
    TrackSignUp(Status() == kBoarded ? kTurnedOn : kWentOn);
    ExecuteCommandInCurrentContext(
        "kxw:Kx_RevpmtsActNuvek?src=RecPmtAlrtBar&hollimprioritycode=nuvekalertbar");
    ExecuteCommand("kxw:RefreshHomePage?bRefreshHomePage=HOMEPAGE_REFRESH");
    return true;
}

// Closes the bar, after asking about a reminder where that applies. Cancel leaves the bar up, OK
// stores "remindLater", and the remaining button stores "dontShow". The closing item is recorded
// first, so a cancelled attempt is counted as well.
void Form::CloseAlertBar(int16_t button) {
    constexpr int32_t kWantsReminder = 30;
    TrackSignUp(Status() == kBoarded ? 15 : Status() == kActivated ? 20 : 24);
    const bool asks = button == kClose &&
                      (Status() == kBoarded || (Status() == kComplete && !CreditCardPaymentRowsInTable()));
    // 0 stands for not asked: the bar goes but no wish is stored, so WantsAlertBar may bring it
    // back another time. This relies on kObjCancel not being 0.
    const int16_t answer = asks ? RunNotice(kReminderLayout, GetWindow(), &AlertBarClosePopupFormProc) : 0;
    if (answer == kObjCancel) return;
    if (answer == kObjOk) TrackSignUp(kWantsReminder);
    if (answer)
        PrefGetPrefHandle()->WriteDBPreferences(kBarWish, answer == kObjOk ? "remindLater" : "dontShow");
    HideAlertBar();
}

// Shows the notice when the payment method is American Express, the company file is in single-user
// mode and the sign-up is activated. The item is recorded before the notice opens, so it counts
// showings and not answers; any answer but OK does nothing further.
void Form::AmexPopUpMessage() {
    constexpr int32_t kAskedAboutAmex = 32;
    const CPayMeth& method = Payment().GetPaymentMethod();
    const bool isAmex = method.IsValid() && method.GetType() == KxEnumerations::kPayAmericanExpress;
    if (!isAmex || MultiUserMode() || Status() != kActivated) return;
    TrackSignUp(kAskedAboutAmex);
    const auto plain = [](FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t, int64_t) {
        return int64_t(0);
    };
    if (RunNotice(kAmexLayout, GetWindow(), plain) == kObjOk)
        ExecuteCommandInCurrentContext("kxw:Kx_RevpmtsActNuvek?hollimprioritycode=nuvekprcpmtsavcheck");
}

// --- The banner ---

namespace {

constexpr char kBannerDismissed[] = "KX_CAPITAL_BANNER_DISMISSED";

// The function is looked up at run time; if it can't be found, the banner counts as switched off.
bool IsKXCapitalBannerEnabled() {
    const auto isOn = reinterpret_cast<bool (*)()>(
        GetProcAddress(LoadLibraryA("ManagedExtensions.DLL"), "isKXCapitalEnabledForReceivePayments"));
    return isOn && isOn();
}

}  // namespace

void Form::showKXCapitalBanner() {
    if (GetHFormWin()->layout == kLayoutWithSignUp) return;  // a small screen has room for one offer
    Util::TString dismissed;
    DBPreferences::GetUserDBPreference(kBannerDismissed, dismissed);
    // The tests at hand come first, so the library isn't loaded for accountants or for users who
    // have dismissed the banner.
    if (!GetCurrentUser()->IsAccountant() && dismissed != "true" && IsKXCapitalBannerEnabled())
        enableKXCapitalBanner();
}

// The switch picks which entry point of the host library shows the page; the address is the same
// for both. MakeRoomAbove adds up, so this should run once per window.
void Form::enableKXCapitalBanner() {
    constexpr int32_t kHeight = 44;
    const Util::TString address =
        CreditCardPayment::GetURLFromConfig("KXCAPITAL_BANNER_URL", "KXCapital", "KXCapitalBannerURL", "");
    const bool isEmbedded = KillSwitchHelper::IsFeatureEnabled("KXCapital", "isCEFEnabled");
    Show({kBanner, kDismissBanner}, true);
    FOShowWPFWithData(
        GetFormObjHandle(kBanner), "PaneHost.dll",
        isEmbedded ? "LaunchWPFWebViewContainerUIWithCEFBrowser" : "LaunchWPFWebViewContainerUI",
        address.c_str());
    MakeRoomAbove("banner", kHeight);
    Track(kUsageOfBanner, "KXCapitalBanner::User viewed Brennick Capital Banner");
}

// The wish is stored for the user, unlike that of the sign-up bar. The text "true" is exactly what
// showKXCapitalBanner compares with. The room made for the banner isn't taken back.
void Form::dismissKXCapitalBanner() {
    Show({kBanner, kDismissBanner}, false);
    DBPreferences::SetUserDBPreference(kBannerDismissed, "true");
    Track(kUsageOfBanner, "KXCapitalBanner::User dismissed Brennick Capital Banner");
}

// --- Instant deposits ---

bool Form::IsInstantFundingEnabled() {
    // The account is tested first, so the remote value isn't fetched for users without one.
    return CreditCardPayment::UserHasMAS() && IsRemoteValue("INSTANTFUNDING", "Enabled", "1");
}
bool Form::IsEligibleForInstantFunding() {
    return IsRemoteValue("MERCHANT", "INSTANT_FUNDING_ENABLED", "true");
}

bool Form::IsRebillMerchant() {
    return IsRemoteValue("MERCHANT", "REBILL_MERCHANT", "true");
}

// The button is withdrawn once the payment has been processed online. Showing is recorded at each
// call that offers it, not just the first.
void Form::ShowHideInstantFundingIcon() {
    const bool isOffered = InstantFundingEligible() && m_card.GetProcessReceivePmtState() != kProcessedOnline;
    Show({kInstantDeposit}, isOffered);
    if (isOffered)
        Track(kUsageOfPayments,
              "Feature=InstantFunding Message=InstantFunding icon showed on recv payments screen");
}

// Signing in comes first; on failure or cancelling, that is recorded and nothing opens. The
// overlay and the two global coordinates are set up before the launch and cleared after it,
// whether or not it succeeded, so the result is kept aside until the end.
void Form::LaunchInstantFundingPlugin() {
    if (!CreditCardPayment::AuthenticateUsingPaymentsOAuth())
        return Track(kUsageOfPayments,
                     "Feature=InstantFunding  Message=AuthenticateUsingPaymentsOAuth failed to authenticate "
                     "or cancelled");
    COverlayWnd& overlay = m_buttons.GetOverlay();
    overlay.CreateOverlayEffect(kInstantDeposit, GetWindow(), GetHFormWin(), 1);
    // The place is read after the overlay has been created and must be in the globals before the
    // command runs.
    gOverlayXCoOrdinates = uint32_t(overlay.GetPopupPlace().x);
    gOverlayYCoOrdinates = uint32_t(overlay.GetPopupPlace().y);
    // One random id goes both into the plug-in's context, as {"guid":"..."}, and into the usage
    // text, so that the two can be matched.
    const std::string session = to_string(boost::uuids::random_generator()());
    CArguments arguments;
    arguments.PutString("pluginid", "InstantFundingPlugin");
    arguments.PutString("plugincontext", ("{\"guid\":\"" + session + "\"}\n").c_str());
    const bool isLaunched =
        SUCCEEDED(ExecuteCommand(CCommandAndArgs("kxw:launch_appshell_plugin", arguments)));
    overlay.ClearOverlayEffect();
    gOverlayXCoOrdinates = gOverlayYCoOrdinates = 0;
    Track(
        kUsageOfPayments,
        (isLaunched ? "Feature=InstantFunding  Message=InstantFunding plugin launched successfully SessionId="
                    : "Feature=InstantFunding Message=Error showing Instant Funding plugin via AppshellV2 "
                      "SessionId=") +
            session);
}
