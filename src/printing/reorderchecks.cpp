// The reminder to order new blank checks, and the window in which the user says at which number it comes.

#include "src/printing/reorderchecks.h"

#include "host/books/hostservices/inproductmessages.h"
#include "host/books/settingsstore/checkprefs.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/messages.h"
#include "src/edit/sourceaccount.h"
#include "src/framework/module.h"
#include "src/framework/usageevents.h"
#include "src/printing/checkselection.h"
#include "src/printing/kxprint.h"
#include "src/printing/papertexts.h"

namespace {

constexpr int32_t kOffer = 2183;  // the question whether the user wants a reminder

// Each account has a number of its own: for record 7 the name is "CheckReorderNumber.7".
std::string NameOfNumber(const CAccnt& account) {
    return "CheckReorderNumber." + std::to_string(account.GetRecNum());
}

// Empty: the user wants no reminder.
Util::TString GetCheckReorderNumber(const CAccnt& account) {
    return CheckPrefs::Read(NameOfNumber(account).c_str());
}

// The window works directly on the two members: the account field on m_account, the number field
// on m_number. Changing the account loads the number stored for it, and nothing is written until
// the window has closed with OK.
class ReminderSettings : public CFormIF {
  public:
    explicit ReminderSettings(const CAccnt& account) : m_account(account) { ReadNumber(); }

    void Run() {
        constexpr int16_t kLayout = 30700;
        // Starts as Cancel, so a window that ends without setting a button stores nothing.
        int16_t button = kObjCancel;
        FormWinCreate(GetTabrixInstance(), kLayout, &Proc, nullptr, nullptr, static_cast<CFormIF*>(this), 1,
                      &button,
                      {{kAccount, kFieldElement, &m_account, KxEnumerations::kAccntBank + 1},
                       {kNumber, kFieldText, m_number}});
        // The name is built from the account chosen last, which may differ from the one the window
        // opened with.
        if (button == kObjOk && m_account.IsValid())
            PrefGetPrefHandle()->WriteDBPreferences(NameOfNumber(m_account).c_str(), m_number);
    }

  private:
    static constexpr int16_t kAccount = 4501, kNumber = 4502;

    bool OnCreate(FormWinTag* window) override {
        FormWinAddObjFormat(window, kAccount, kFormatChoicesOnly);  // a new one has no checks yet
        return true;
    }

    void ReadNumber() {
        // Cuts the text to 20 characters and a terminator, the size of the field's buffer.
        std::snprintf(m_number, sizeof m_number, "%s", GetCheckReorderNumber(m_account).c_str());
    }

    void OnDataChanged(int16_t id) override {
        if (id != kAccount) return;
        // The number on screen belonged to the previous account. It is replaced by the stored one,
        // and a number typed but not yet saved is dropped.
        ReadNumber();
        FormWinRefreshObj(m_hFormWin, kNumber);
    }

    // An empty number ends the reminders.
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        if (id != kObjOk) return kClickDefault;
        // The current field is validated before the number is checked. If either check fails, the
        // click counts as handled, so the usual action of OK doesn't follow.
        return FormWinValidateCurObj(m_hFormWin) && (!m_number[0] || IsCheckNumber(m_number)) ? kClickDefault
                                                                                              : kClickHandled;
    }

    CAccnt m_account;
    char m_number[21] = "";
};

// The record number is simply appended, so `command` must end with "acctRecNum=".
void RunFor(const char* command, const CAccnt& account) {
    ExecuteCommand((command + std::to_string(account.GetRecNum())).c_str());
}

void TrackOffer(const InProductMessage& offer) {
    constexpr int32_t kOfferShown = 116;
    TrackUsage([&] {
        if (UsageTracker* tracker = UsageEventsGetTracker())
            tracker->RecordNumber(kOfferShown, std::atoi(offer.GetAttribute("id")), 0);
    });
}

// Called when an account has no reminder number. One counter serves all accounts.
void OfferReminderNowAndThen(const CAccnt& account) {
    constexpr int32_t kRunsBetweenOffers = 10;
    constexpr const char* kCounter = "WENDAX.WarnReorderChecks";
    const int32_t runs = std::atoi(CheckPrefs::Read(kCounter).c_str());
    // Counting from 0, the first ten calls only raise the counter and the eleventh finds 10 and is
    // due. It then restarts at 1, not 0, so the next offer is due ten calls later. If the question
    // has been asked before, the counter goes on but no command runs.
    const bool isDue = runs >= kRunsBetweenOffers;
    PrefGetPrefHandle()->WriteDBPreferences(kCounter, std::to_string(isDue ? 1 : runs + 1).c_str());
    if (isDue && !OneTimeMessageAsked(kOffer))
        RunFor("kxw:SetCheckReorderReminder?trigger=auto&acctRecNum=", account);
}

}  // namespace

void OrderChecks() {
    KX_LOG(0, 6)("Blank checks are wanted");
    KXInfoMsgO(0, KX_HERE, TextOf(kTextOrderLogged));
}

void SetCheckReorderReminder(CAccnt account, bool isUnasked) {
    // When the program itself brings this up, the window opens only after a yes. A user who asked
    // for it skips the question.
    if (isUnasked && OneTimeMessage(nullptr, kOffer, nullptr, nullptr, nullptr) != kOneTimeYes) return;
    // Fills in the local copy of the account, so the caller's own stays unchanged.
    if (account.IsNotValid()) GetNewSourceAccnt(account, TVIEW_CHECK);
    ReminderSettings(account).Run();
}

// Called with the last check number. An account without a limit gets at most an occasional offer
// to set one; otherwise the user is warned once the limit is reached and may order checks or
// change the reminder, both by way of commands.
void WarnReorderChecks(int64_t lastNumber, const CAccnt& account) {
    // In the order of the button texts below, as the answer is compared with these values.
    enum Answer { kOrder, kChange, kLater };
    const Util::TString limit = GetCheckReorderNumber(account);
    if (limit.IsEmpty()) return OfferReminderNowAndThen(account);
    // With a limit of 500, check 499 passes silently, while 500 and each higher number bring the
    // message until the limit is changed.
    if (lastNumber < std::atoll(limit)) return;
    const InProductMessage offer("CheckReorderReminder");
    if (offer.IsThere()) TrackOffer(offer);
    Util::TString text;
    text.FormatParams(TextOf(kTextReorder), account.GetName(), limit);
    const int32_t answer = MessageContextContainer(__FILE__, __LINE__, __func__)
                               .KXMSG_MessageO(GetTabrixInstance(), nullptr, kIconInformation, kButtonsGiven,
                                               0, "Reorder Checks", offer.IsThere() ? offer.GetText() : text,
                                               {"&Order Checks", "&Change Reminder", "&Later"}, kLater);
    if (answer == kOrder)
        ExecuteCommand(offer.IsThere() ? offer.GetCommand().c_str() : "kxw:WENDAXCheckReorderWarn");
    if (answer == kChange) RunFor("kxw:SetCheckReorderReminder?acctRecNum=", account);
}
