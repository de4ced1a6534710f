/*
 * Gathers the numbers by which the wizard's panes, fields and texts are known, and the short
 * functions that show those texts. Text() loads a string from the list kTexts, and the message
 * functions build on it, so callers pass a TextNumber and never a string. The numbers are the only
 * link to the resources: a changed one has to be changed there too.
 */
#pragma once
// The panes of the batch invoicing wizard, their objects, and what it says.

#include "host/screen/screenengine/messages.h"
#include "src/framework/module.h"

namespace BatchObjects {

constexpr int16_t kWizard = 31500, kCustomerPane = 31501, kItemPane = 31502, kReviewPane = 31503;

// The type is fixed at int16_t, so the values go into the window functions without a cast.
enum ObjectId : int16_t {
    kDate = 610,
    kLines = 641,
    kTemplate = 696,
    kSearchText = 30351,
    kSearch = 30352,
    kResetSearch = 30353,
    kWithinResults = 30354,
    kSearchedField = 30355,
    kSearchResults = 30356,
    kCustomerList = 31515,
    kAdd = 31518,
    kRemove = 31519,
    kBatchList = 31520,
    kReviewTable = 31523,
    kGroup = 31531,
    kSaveGroup = 31534,
    kGroupCaption = 31543,
    kAccount = 31544,
    kSelectAll = 31550,
    kClearAll = 31551,
    kAboutGroups = 31565,
    kAboutTerms = 31566,
    kManageGroups = 31567,
    kInvoiceDate = 31585,
    kCustomerStep = 31597,
    kItemStep = 31598,
    kReviewStep = 31599,
};

enum TextNumber : int16_t {
    kNoCustomers = 31900,
    kNoItems = 31901,
    kTitle = 31902,
    kAskCancel = 31903,
    kTitleNotFound = 31904,
    kGroupNotFound = 31905,
    kNoGroupName = 31906,
    kAskDelete = 31908,
    kTitleDelete = 31909,
    kCaptionSetup = 31912,
    kCaptionCancel = 31913,
    kNameUsed = 31916,
    kTitleSave = 31917,
    kAskSaveGroup = 31918,
    kGroupNotSaved = 31919,
    kGroupNotRenamed = 31920,
    kGroupNotLoaded = 31921,
    kGroupNotDeleted = 31922,
    kGroupNotSynced = 31923,
    kNameTooLong = 31924,
    kNameBlank = 31925,
    kAskSaveName = 31926,
    kTaxInGroup = 31929,
    kNoTaxItem = 31930,
    kCreatingBatch = 31933,
    kCreatingInvoices = 31934,
    kCancelled = 31935,
    kNoTemplate = 31936,
    kNeedsNumber = 31937,
};
constexpr int16_t kTexts = 31300;
constexpr int32_t kTipAboutBatches = 2396, kTipNothingFound = 2397, kTipAboutClasses = 2593;
constexpr int32_t kWarnRepricedByRules = 2899, kWarnOverdueLeftOut = 2911;  // of the host

inline Util::TString Text(TextNumber number) {
    return Util::TString(GetTabrixInstance(), kTexts, number);
}
// The result is false for each number, so a check can tell the user and fail in one return
// statement. Only kNoTaxItem sets the last argument.
inline bool Refuse(TextNumber number) {
    KXWarnMsgO(0, KX_HERE, Text(number), number == kNoTaxItem);
    return false;
}
// Whether something may be lost, so Enter alone answers no.
inline bool AskYesNo(TextNumber title, TextNumber question) {
    // Only the answer 1 counts as yes; whatever else comes back is taken as no.
    return MessageContextContainer(__FILE__, __LINE__, __func__)
               .YesNoMsgO(GetTabrixInstance(), kTexts, Text(title), Text(question), 0) == 1;
}
// The answer is handed on as it is, because the caller has to tell no from cancel.
inline YNC_Tag AskToSave(TextNumber title, TextNumber question) {
    return MessageContextContainer(__FILE__, __LINE__, __func__)
        .YesNoCancelMsgO(GetTabrixInstance(), kTexts, Text(title), Text(question));
}

}  // namespace BatchObjects
