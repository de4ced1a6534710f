#pragma once
// The open company as the running program sees it: opening and closing it in an order on which every window
// relies, how many users are in it, and what holds for the program as a whole.

#include <cstdint>
#include <functional>

#include "host/books/storekernel/companyfile.h"

class DateType32;

// Preferences and user are there before CNotifyDataOpenSystem is sent. A company that is open is closed
// first; if that is refused, the answer is kStaysOpen.
CompanyOpenResult OpenCompany(const char* path);
CompanyOpenResult CreateCompany(const char* path);

// Closes the windows, runs what is queued, tells everybody, then lets go of the file. False: a window stayed,
// and the company stays open with it.
bool CloseCompany();

// What a new company holds from the start. Each piece is handed in from a static initialiser and runs once,
// while the company is made: all of them are stored together with its tables, or there is no company.
struct NewCompanyContent {
    enum Order { kPreferences, kLists, kTransactions };
    NewCompanyContent(Order order, bool (*fill)());
};

bool SystemIsOpen();
bool SystemIsClosing();
bool MultiUserMode();  // another program has the company open
int32_t GetNumberOfLoggedOnUsers();

bool IsServerMode(bool sdk);  // runs without a user: no window may be shown
bool IsSDKClient();           // the call comes from an outside program
bool IsCompanySample();
bool GlueIsAccessibiltyEnabled();  // a screen reader reads the windows
void KxQuit();                     // ends the program after a failure that leaves no other way

// The edition of the program. The maker can set another one from outside.
class ApplicationCDS {
  public:
    static ApplicationCDS* GetInstance();
    Util::TString GetCountryCode() const;  // "US", "CA", "UK"
};

DateType32 KXGetNewTransDate();  // of new transactions: today, or what was typed last today
void KXSetNewTransDate(DateType32 date, uint32_t enteredWith = 0);  // a transaction, which it follows
void KXCorrectNewTransDate(uint32_t enteredWith, DateType32 date);  // that one has another date now
void NoteTypedDate(DateType32 date);                                // by somebody, into a field of any window
bool WasTypedToday(DateType32 date);
