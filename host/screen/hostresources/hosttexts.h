#pragma once
// The host's own texts and messages by the numbers under which the forms show them. Plain lists are read with
// GetIndStringC and GetKXWinInstance(); what a message needs besides its text stands here. A number without a
// text gives an empty one, never an error.
//
//   host/screen/hostresources/texts/2000-warnings.info
//     34 "There is nothing to record yet."
//     9  "Bank Account Missing" { title }      the title of its box, wherever it was handed over
//   host/screen/hostresources/texts/2020-action-messages.info
//     15140 "There are no payments to deposit." {
//       title "Nothing to Deposit"
//       icon 4
//       buttons {
//         35 "Receive a &Payment"
//         0  "Close"
//       }
//     }

#include <vector>

#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

// Lists that the message functions read. Warnings are also lists 2001 to 2003.
constexpr int16_t kTextsWarnings = 2000, kTextsInformation = 2010, kTextsErrors = 2011,
                  kTextsConfirmations = 2012, kTextsActionMessages = 2020, kTextsOneTimeMessages = 2030,
                  kTextsFirstUseTips = 2031, kTextsMenu = 2040, kTextsFind = 2041, kTextsCaptions = 2050,
                  kTextsMultiUser = 2060;

// What kinds of transactions are called, by their view.
constexpr int16_t kTextsViewNames = 4300, kTextsShortNames = 8500, kTextsNamesOnButtons = 8550;
// Sending forms: by e-mail, by fax, on paper.
constexpr int16_t kTextsMail = 2106;
// Titles and questions about a transaction that is being left or changed.
constexpr int16_t kTextsQuestions = 4900;
// What its transaction object asks (TxnQuestion), each text after its title.
constexpr int16_t kTextsTransactionQuestions = 2091;

// What a user hears when someone else works with the same things. Kinds of transactions and lists in lower
// case.
enum MultiUserText : int16_t {
    kMuChanged = 1,  // %1 kind of transaction, %2 who
    kMuChangedGeneral = 2,
    kMuInUse = 3,             // %1 who, %2 kind
    kMuDeletedCloses = 4,     // %1 kind, %2 who
    kMuDeletedMovesOn = 5,    // %1 kind, %2 who
    kMuNotLocked = 6,         // %1 kind
    kMuFeatureInUse = 7,      // %1 who
    kMuListInUse = 8,         // %1 who, %2 list
    kMuElementNotLocked = 9,  // %1 name
    kMuDeletedFromList = 10,  // %1 kind, %2 who
    kMuRowsDeleted = 11,      // %1 one of the three that follow these
    kMuRowsChanged = 12,
    kMuRowsInUse = 13,
    kMuRowsNotFree = 14,
    kMuBills = 15,
    kMuCredits = 16,
    kMuInvoices = 17,
};

// Information that no form asks for by number.
constexpr int32_t kInfoNoRegister = 9001, kInfoNoReport = 9002, kInfoNoHelp = 9003;
constexpr int32_t kInfoQuestionKept = 9007, kInfoNoExchange = 9009, kInfoNoBillableCosts = 9011,
                  kInfoNoDepositService = 9012, kInfoNoBank = 9013, kInfoInquiryMade = 9014,
                  kInfoNotSentToBank = 9015, kInfoCostsOfCustomer = 9016, kInfoCostsOfJobs = 9017;
constexpr int32_t kWarnQuestionLost = 9008;  // a warning

// Captions of the standard buttons.
constexpr int32_t kCaptionOk = 1, kCaptionCancel = 2, kCaptionYes = 3, kCaptionNo = 4, kCaptionContinue = 5;

Util::TString HostText(int16_t list, int32_t entry);
// Boxes whose title and text are two entries: is this one the title?
bool IsTitleText(HINSTANCE module, int16_t list, int32_t entry);

struct HostMessageBox {
    struct Button {
        int32_t answer = 0;
        Util::TString caption;
    };
    int16_t icon = 4;  // 2 stop, 3 warning, 4 information, 5 question
    Util::TString title, text;
    std::vector<Button> buttons;  // never empty; the last one cancels, and its answer is the close box's too
    int32_t mainButton = 0;       // its place: Enter presses it
    bool remembersNo = false;     // a one-time message that also answers no from then on
    bool isAboutMoney = false;    // of the company that is open: switched off there, it comes in others
    bool mayLoseWork = false;     // no letter alone answers it: it may begin what is typed next
    bool isToldOnce = false;  // a one-time message that only explains: it asks nothing, and doesn't come back
};
HostMessageBox FindActionMessage(int32_t number);  // texts of the caller stand before and below its own
HostMessageBox FindOneTimeMessage(int32_t number);
