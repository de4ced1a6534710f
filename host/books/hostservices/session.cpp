/*
 * Takes the company through the states closed, open and closing, and keeps the dates with which
 * new transactions begin. Opening reads the preferences, starts a timer that looks for a new day
 * and foreign changes, and then tells the listeners. Closing goes the other way, windows first and
 * the file last, so that whoever is told can still read the company. Typed dates form a stack
 * whose top is offered next; it is emptied on a new day, on closing, and when the closing date
 * moves past its top.
 */
#include "host/books/hostservices/session.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/usercontact.h"
#include "host/books/hostservices/appmsg.h"
#include "host/books/hostservices/frame.h"
#include "host/books/hostservices/newday.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/changelog.h"
#include "host/books/storekernel/companyusers.h"
#include "host/books/storekernel/filecare.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/remotevalues.h"

namespace {

// kClosing lasts from the first attempt to close a window until the listeners have been told, or
// until a window stays.
enum class State { kClosed, kOpen, kClosing };
State g_state = State::kClosed;
MessageLoop::TimerId g_changesTimer = 0;

// What new transactions began with today, the latest last. Where the last transaction goes that was entered
// with a date, the date before it is back.
struct TypedDate {
    DateType32 date;
    // Record numbers of the transactions that were entered with this date. When the last one is
    // deleted, the entry goes too.
    std::vector<uint32_t> enteredWith;
};
std::vector<TypedDate> g_typedDates;
std::vector<DateType32> g_typedToday;  // into whatever field

DateType32 TypedLast() {
    return g_typedDates.empty() ? GetSystemDate() : g_typedDates.back().date;
}
void ForgetTypedDates() {
    g_typedDates.clear();
    g_typedToday.clear();
}

constexpr uint32_t kLookEvery = 1000;  // milliseconds

struct Content {
    NewCompanyContent::Order order;
    bool (*fill)();
};
std::vector<Content>& Contents() {
    // Made on first use, because static initialisers elsewhere call this in an order that C++
    // doesn't fix between source files. It is never deleted, so it can't go too early at exit
    // either.
    static auto* contents = new std::vector<Content>;
    return *contents;
}

template <class T>
void TellEverybody() {
    T nothing;
    CNotify<T>::NotifyAll(&nothing);
}

// Asks the disk before it chooses its words, as a missing disk calls for another remedy than a
// damaged file. KxQuit then ends the process without the steps of CloseCompany.
struct DamageMsg : AppMsg {
    void ProcessMsg() override {
        const char* what = DoesDiskAnswer()
                               ? "The company file is damaged. Please open your last backup."
                               : "The disk with the company file doesn't answer. All that was saved is on "
                                 "it: please connect it again, and open the company.";
        TellUser((std::string(what) + " The program ends now.").c_str());
        KxQuit();
    }
};

struct LacksSavesMsg : AppMsg {
    void ProcessMsg() override {
        TellUser(
            "This company file may lack its latest saves, mostly those of the last minute: it was "
            "copied while it was open, or after a crash. If you still have the original, open it, "
            "close it, and copy it again.");
    }
};

bool FillNewCompany() {
    ReadCompanyPreferences();
    // Pieces arrive in the order of static initialisation, so they are sorted: preferences, then
    // lists, then transactions, each of which may rely on what came before. The stable sort keeps
    // the order of arrival within a group.
    std::ranges::stable_sort(Contents(), {}, &Content::order);
    // Stops at the first piece that fails, and the false goes back to CompanyFile::Create.
    bool isFilled = std::ranges::all_of(Contents(), [](const Content& content) { return content.fill(); });
    // Dropped on success and failure alike; BeginSession reads them anew once the file is made.
    ForgetCompanyPreferences();
    return isFilled;
}

void BeginSession() {
    ReadCompanyPreferences();
    CompanyFile::OnDamage([] { new DamageMsg; });
    LookAtCalendar();
    g_changesTimer = MessageLoop::StartTimer(kLookEvery, [] {
        LookAtCalendar();
        LookAfterCompanyFile();
        ReadForeignChanges();
    });
    // Set before the notification, so that listeners who ask SystemIsOpen already get true.
    g_state = State::kOpen;
    TellEverybody<CNotifyDataOpenSystem>();
    if (CompanyLacksLatestSaves()) new LacksSavesMsg;
}

// False: a window stayed, because its user cancelled or its changes could not be saved.
bool CloseAllWindows() {
    TellEverybody<CNotifyKXCloseAllWindows>();
    for (;;) {
        // The list is read anew each round, because closing one window can take others with it or
        // bring up new ones.
        std::vector<HWND> windows = WindowsFrontToBack(GetKXClientWind());
        if (windows.empty()) return true;
        SendMessageA(windows.front(), kWmClose, 0, 0);
        // A window may finish closing through queued messages, so these run before IsWindow
        // decides whether it stayed.
        MessageLoop::RunPending();
        if (IsWindow(windows.front())) return false;
    }
}

}  // namespace

void LookAtCalendar() {
    static DateType32 day;
    tzset();  // reads the time zone again
    // `day` begins as an empty date, so the first call already counts as a new day. Later calls,
    // one a second from the timer, mostly end here.
    if (day == GetSystemDate()) return;
    day = GetSystemDate();
    // Comes before the notification, so that a listener who asks for the date of a new transaction
    // doesn't get yesterday's typed one.
    ForgetTypedDates();
    TellEverybody<CNotifyNewDay>();
}

NewCompanyContent::NewCompanyContent(Order order, bool (*fill)()) {
    Contents().push_back({order, fill});
}

CompanyOpenResult OpenCompany(const char* path) {
    if (CompanyFile::Current()) {
        // The new file is examined while the old one is still open, so a path that can't be opened
        // doesn't cost the user the company at hand.
        CompanyOpenResult result = CompanyFile::Examine(path);
        if (result != CompanyOpenResult::kOpened) return result;
        if (!CloseCompany()) return CompanyOpenResult::kStaysOpen;
    }
    CompanyOpenResult result = CompanyFile::Open(path);
    if (result == CompanyOpenResult::kOpened) BeginSession();
    return result;
}

CompanyOpenResult CreateCompany(const char* path) {
    CompanyOpenResult result = CompanyFile::ExamineNew(path);
    if (result != CompanyOpenResult::kOpened) return result;
    // Returns true at once when no company is open, so this needs no test of its own.
    if (!CloseCompany()) return CompanyOpenResult::kStaysOpen;
    result = CompanyFile::Create(path, &FillNewCompany);
    if (result == CompanyOpenResult::kOpened) BeginSession();
    return result;
}

bool CloseCompany() {
    // Nothing open counts as success. A second call from inside a closing window gets false, so
    // the steps below don't run twice.
    if (g_state != State::kOpen) return g_state == State::kClosed;
    g_state = State::kClosing;
    if (!CloseAllWindows()) {
        g_state = State::kOpen;
        return false;
    }
    MessageLoop::RunPending();
    // Listeners still find the file open and SystemIsClosing true. Only afterwards does the timer
    // stop, and it must do so before the file goes, since its callback reads from the company.
    TellEverybody<CNotifyDataCloseSystem>();
    g_state = State::kClosed;
    MessageLoop::StopTimer(g_changesTimer);
    ForgetTypedDates();
    ForgetCompanyPreferences();
    CompanyFile::Close();
    return true;
}

bool SystemIsOpen() {
    // Closing still counts as open, because the file can be read until the end.
    return g_state != State::kClosed;
}
bool SystemIsClosing() {
    return g_state == State::kClosing;
}
bool MultiUserMode() {
    return CompanyUsers::OthersAreHere();
}
int32_t GetNumberOfLoggedOnUsers() {
    return std::max(CompanyUsers::Count(), 1);
}

bool GlueIsAccessibiltyEnabled() {
    return false;
}
bool IsServerMode(bool) {
    return false;
}
bool IsSDKClient() {
    return false;
}
bool IsCompanySample() {
    return PrefGetPrefHandle() && PrefGetPrefHandle()->GetCurrentFileIsSample();
}

void KxQuit() {
    // _Exit runs no destructors or exit handlers and need not flush streams, so buffered output is
    // written out first.
    std::fflush(nullptr);
    std::_Exit(EXIT_FAILURE);
}

DateType32 KXGetNewTransDate() {
    const PrefsTag* prefs = PrefGetPrefHandle();
    const DateType32 closed = prefs ? prefs->GetCurrentClosingDate() : DateType32();
    // A typed date is offered only if it lies after the closing date. Closed to 31 March and today
    // 20 April: a typed 10 April is kept, a typed 15 March gives 20 April. If the closing date is
    // 30 April, ahead of today, the result is 1 May.
    return TypedLast() > closed ? TypedLast() : std::max(GetSystemDate(), DateAdd(closed, 1));
}
// More than a year ahead: 2062 in place of 2026.
static bool HasUnlikelyYear(DateType32 date) {
    constexpr int32_t kYear = 366;
    return date > DateAdd(GetSystemDate(), kYear);
}
void NoteTypedDate(DateType32 date) {
    if (!WasTypedToday(date)) g_typedToday.push_back(date);
}
bool WasTypedToday(DateType32 date) {
    return std::ranges::find(g_typedToday, date) != g_typedToday.end();
}
void KXSetNewTransDate(DateType32 date, uint32_t enteredWith) {
    if (HasUnlikelyYear(date)) return;
    // Another date than the last goes on top. The same date only gains the transaction's number,
    // and with an empty stack today's date needs no entry, as TypedLast gives it anyway.
    if (date != TypedLast()) {
        g_typedDates.push_back({date, {enteredWith}});
    } else if (enteredWith && !g_typedDates.empty()) {
        g_typedDates.back().enteredWith.push_back(enteredWith);
    }
}
void KXCorrectNewTransDate(uint32_t enteredWith, DateType32 date) {
    if (HasUnlikelyYear(date)) return;
    for (TypedDate& typed : g_typedDates) {
        // The transaction leaves the entry of its old date. If 5 May was entered with 12 alone,
        // correcting 12 to 6 May turns the entry into 6 May in its old place; if it was entered
        // with 12 and 13, it stays 5 May for 13.
        if (typed.date == date || !std::erase(typed.enteredWith, enteredWith)) continue;
        if (typed.enteredWith.empty()) typed = {date, {enteredWith}};
    }
}

namespace {

// Where the last batch was entered is closed now: the next one begins today.
struct LeaveClosedPeriod : CNotify<CNotifyDataPrefsChanged> {
    void Notify(const CNotifyDataPrefsChanged* data) override {
        const bool isClosing = data->before && data->after &&
                               data->before->GetCurrentClosingDate() != data->after->GetCurrentClosingDate();
        // Only the dates to begin with are dropped; WasTypedToday still knows what was typed.
        if (isClosing && TypedLast() <= data->after->GetCurrentClosingDate()) g_typedDates.clear();
    }
} g_leaveClosedPeriod;

struct LeaveDeleted : CNotify<CNotifyDataTransChanged> {
    void Notify(const CNotifyDataTransChanged* data) override {
        if (data->kind != kTransDeleted) return;
        for (TypedDate& typed : g_typedDates) std::erase(typed.enteredWith, data->recNum);
        // With 3 May from transaction 7 below 9 May from transaction 8, deleting 8 removes 9 May
        // and brings 3 May back.
        std::erase_if(g_typedDates, [](const TypedDate& typed) { return typed.enteredWith.empty(); });
    }
} g_leaveDeleted;

}  // namespace

ApplicationCDS* ApplicationCDS::GetInstance() {
    static ApplicationCDS edition;
    return &edition;
}
Util::TString ApplicationCDS::GetCountryCode() const {
    // Stands as the default in case GetValue puts nothing in its place.
    Util::TString country("US");
    FileSystem::SORVEL::GetValue("CountryCode", country);
    return country;
}
