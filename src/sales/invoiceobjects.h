#pragma once
// The objects of the invoice window by their numbers in its layout, with those of all template forms.

#include "src/styleforms/styleobjects.h"

namespace InvoiceObjects {

constexpr int16_t kLayout = 600, kBar = 1, kTexts = 14509;

using namespace StyleObjects;
constexpr int16_t kCustomer = kName, kTitle = 608, kBillToLink = 613, kBillTo = 615, kBillToLine2 = 616,
                  kBillToLine3 = 617, kMemo = 643, kShipToName = 706, kApplyCredits = 797, kLineTable = 641,
                  kStrip = 724;
// Below the lines
constexpr int16_t kTotal = 15, kHomeTotal = 16, kHomeBalance = 23;

// How it stands. The second PAID has the date of the last payment written into it.
constexpr int16_t kVoidStamp = 667, kPaidStamp = 701, kPaidOnStamp = 708, kPastDueStamp = 32389,
                  kStatusForReaders = 739, kSeeHistory = 24500;
// Whether copies bear PAST DUE too, and the link that changes it.
constexpr int16_t kPastDueVisible = 24497, kPastDueNotVisible = 24498, kPastDueTurnOff = 24495,
                  kPastDueTurnOn = 24496;

// Paying through the payment network, and what is offered to companies that don't.
constexpr int16_t kOnlineChoice = 722, kOnlineLabel = 656, kOnlineForOthers = 723, kOnlineStatus = 661,
                  kAllowOnline = 791, kOnlineOffered = 792, kOnlineNotOffered = 789, kLearnPayments = 705,
                  kLearnInvoicing = 793, kLearnBoth = 794;

// How the online copy can be paid.
constexpr int16_t kMethodsTitle = 24478, kBothMethods = 24479, kOneMethod = 24480, kChangeBoth = 24482,
                  kMethodsOn = 24487, kMethodsOff = 24490, kTurnMethodsOn = 24491, kChangeOne = 24494;

}  // namespace InvoiceObjects
