// Opening and closing a company, and its preferences.
#include "host/books/hostservices/session.h"

#include <vector>

#include "host/books/hostservices/approvals.h"
#include "host/books/hostservices/frame.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/books/settingsstore/dynamicprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/documents/postingmodel/readonlywindows.h"
#include "host/documents/postingmodel/transfer.h"
#include "host/ground/base/notify.h"
#include "host/ground/base/window.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/records.h"
#include "tests/company/testcompany.h"

namespace {

// Every test starts with a newly created company open and ends by closing it. Because closing must
// succeed here too, a test that lets something hold the company open has to undo that before it
// returns.
struct Session : CompanyTest {
    std::string path = PathOf("session.brn");
    void SetUp() override { ASSERT_EQ(CreateCompany(path.c_str()), CompanyOpenResult::kOpened); }
    void TearDown() override { EXPECT_TRUE(CloseCompany()); }
    void Reopen() {
        ASSERT_TRUE(CloseCompany());
        ASSERT_EQ(OpenCompany(path.c_str()), CompanyOpenResult::kOpened);
    }
};

// While this is true, the window below ignores the close message and so makes CloseCompany refuse.
bool g_stays = false;
LRESULT Window(HWND window, UINT message, WPARAM, LPARAM) {
    if (message == kWmClose && !g_stays) FreeHostWindow(window);
    return 0;
}

// Writes its text into a vector that several logs share, so the order of different notifications
// can be compared. The vector is held by reference and must outlive the log. Notify also checks
// that preferences and company can be reached at that moment: the closing news must come before
// the company goes, the opening news after it is there.
template <class T>
struct Log : CNotify<T> {
    Log(std::vector<const char*>& said, const char* text) : events(said), name(text) {}
    void Notify(const T*) override {
        events.push_back(name);
        EXPECT_TRUE(PrefGetPrefHandle() && SystemIsOpen());
    }
    std::vector<const char*>& events;
    const char* name;
};

TEST_F(Session, ANewCompanyThatCannotBeMadeLeavesTheOpenOne) {
    // The path was taken by SetUp, and the second one lies in a folder that does not exist. Both
    // calls must fail without closing the company that is open.
    EXPECT_EQ(CreateCompany(path.c_str()), CompanyOpenResult::kExists);
    EXPECT_EQ(CreateCompany(PathOf("nowhere/new.brn").c_str()), CompanyOpenResult::kNotWritable);
    EXPECT_TRUE(SystemIsOpen());
}

TEST_F(Session, AWindowThatStaysKeepsTheCompanyOpen) {
    std::vector<const char*> events;
    Log<CNotifyDataOpenSystem> open(events, "open");
    Log<CNotifyKXCloseAllWindows> windows(events, "windows");
    Log<CNotifyDataCloseSystem> close(events, "close");
    HWND window = NewHostWindow(GetKXClientWind(), &Window, nullptr);
    g_stays = true;
    EXPECT_FALSE(CloseCompany());
    EXPECT_TRUE(SystemIsOpen());
    EXPECT_FALSE(SystemIsClosing());
    // Both calls fail while the window stays, but for different reasons: a file that is no company
    // is recognised before the windows get a say, so the answer is kNoCompany and not kStaysOpen.
    EXPECT_EQ(OpenCompany(path.c_str()), CompanyOpenResult::kStaysOpen);
    EXPECT_EQ(OpenCompany("/dev/null"), CompanyOpenResult::kNoCompany);
    g_stays = false;
    // Drops what the refused attempts have logged, so the list at the end shows one successful
    // closing and opening.
    events.clear();
    Reopen();
    EXPECT_FALSE(IsWindow(window));
    EXPECT_EQ(events, (std::vector<const char*>{"windows", "close", "open"}));
}

TEST_F(Session, PreferencesAreStoredAndToldWithOldAndNewValues) {
    struct Watcher : CNotify<CNotifyDataPrefsChanged> {
        std::vector<std::string> names;
        void Notify(const CNotifyDataPrefsChanged* change) override {
            names.push_back(change->before->GetCompanyName().c_str());
            names.push_back(change->after->GetCompanyName().c_str());
        }
    } watcher;
    PrefsTag* prefs = PrefGetPrefHandle();
    EXPECT_TRUE(prefs->GetWarnOnEdit());
    EXPECT_FALSE(prefs->GetUseClasses());
    prefs->SetCompanyName("Oak & Sons");
    prefs->SetCompanyName("OAK & Sons");
    // Two calls give four names, a pair of old and new for each. The second call changes nothing
    // but upper and lower case and still counts as a change.
    EXPECT_EQ(watcher.names, (std::vector<std::string>{"", "Oak & Sons", "Oak & Sons", "OAK & Sons"}));
    prefs->SetWarnOnEdit(false);
    AccountPrefs().SetUseDefaultAccnt(0x2000, true);
    GetPDynPrefs()->SetLastCashSaleDocNo("S-17");
    // Setting a value in a copy must not reach the company: after reopening, the name is still the
    // one set through the handle.
    PrefsTag copy = *prefs;
    copy.SetCompanyName("only looked at");

    Reopen();
    // The handle is the same pointer after another opening, so code may keep it; what it points to
    // is read again.
    EXPECT_EQ(PrefGetPrefHandle(), prefs);
    EXPECT_STREQ(prefs->GetCompanyName(), "OAK & Sons");
    EXPECT_FALSE(prefs->GetWarnOnEdit());
    EXPECT_TRUE(AccountPrefs().GetUseDefaultAccnt(0x2000));
    EXPECT_FALSE(AccountPrefs().GetUseDefaultAccnt(0x40000));
    EXPECT_STREQ(GetPDynPrefs()->GetLastCashSaleDocNo(), "S-17");
}

TEST_F(Session, APreferenceOfASaveThatFailedIsForgotten) {
    {
        // The save ends without Commit and is rolled back. The value was already visible inside
        // it, so the preferences in memory have to go back as well.
        WriteTransaction save;
        PrefGetPrefHandle()->SetUseClasses(true);
        EXPECT_TRUE(PrefGetPrefHandle()->GetUseClasses());
    }
    EXPECT_FALSE(PrefGetPrefHandle()->GetUseClasses());
}

TEST_F(Session, ATransactionThatMayNotBeChangedIsReadOnlyInItsWindow) {
    // Answers requests while it exists. When it leaves its block, nobody refuses any more and the
    // next call gets approval.
    struct Refusal : Approve<ApproveLaunchFeature> {
        Util::Status ApproveRequest(const ApproveLaunchFeature* request) override {
            EXPECT_EQ(request->feature, kTransfers);
            return Util::Status::GetFailed();
        }
    };
    CTransfer* transfer = nullptr;
    ASSERT_EQ(CTransfer::Create(new TXNConfirm, &transfer), kOk);
    FormWinTag window;
    {
        Refusal refusal;
        CheckAndSetReadOnlyTransactionWindow(&window, transfer);
        EXPECT_TRUE(window.isReadOnly);
    }
    // The same window is used again to show that the flag is also cleared, not merely set.
    CheckAndSetReadOnlyTransactionWindow(&window, transfer);
    EXPECT_FALSE(window.isReadOnly);
    transfer->Destroy();
}

TEST_F(Session, NamedTextsBelongToTheCompanyOrItsUser) {
    // Filled beforehand to show that a failed read empties the text instead of leaving the old
    // one.
    Util::TString value = "left over";
    EXPECT_TRUE(DBPreferences::GetUserDBPreference("banner", value).Failed());
    EXPECT_STREQ(value, "");
    EXPECT_TRUE(DBPreferences::SetUserDBPreference("banner", "true").Succeeded());
    // The same name is unknown to the company: the texts of the user and those of the company are
    // kept apart.
    EXPECT_TRUE(DBPreferences::GetCompanyDBPreference("banner", value).Failed());
    Reopen();
    EXPECT_TRUE(DBPreferences::GetUserDBPreference("banner", value).Succeeded());
    EXPECT_STREQ(value, "true");
}

}  // namespace
