#pragma once
// How the libraries below the form engine reach the user. The engine fills the table when it is loaded;
// without an entry the question counts as refused and the message stands in the log alone.

#include <cstdint>

#include "host/ground/base/tstring.h"

struct UserContact {
    void (*tell)(const char* text) = nullptr;
    bool (*askPassword)(const char* question, Util::TString& typed) = nullptr;  // false: cancelled
    bool (*ask)(const char* question) = nullptr;                                // true: yes
    void (*beep)(int32_t kind) = nullptr;
    bool (*openFile)(const char* path) =
        nullptr;  // with the program that the desktop has for it; false: none
    // Shows how far some work is, of 100; below 0: it has ended. False: the user cancelled.
    bool (*progress)(const char* text, int32_t percent, bool canCancel) = nullptr;
};
UserContact& GetUserContact();

void TellUser(const char* text);

// Entries of the host's string list for these messages.
enum UserText : int32_t {
    kTextInternalError = 1,
    kTextMemoryShort = 2,
    kTextMemoryGone = 3,
    kTextClosedPeriod = 4,
    kTextWrongPassword = 5,
    kTextNoPermission = 6,
    kTextClosedWithoutPassword = 7,
};
Util::TString GetUserText(UserText entry);

constexpr int32_t kBeepDone = 1, kBeepRefused = 2;
void KXeep(int32_t kind);
