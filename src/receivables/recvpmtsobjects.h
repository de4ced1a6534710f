/*
 * Names the numbers by which the Receive Payments sources address their layouts, form objects and
 * host text lists, so that showing, hiding and retitling code shares one set. The numbers go to
 * the host as they stand and must agree with its layouts. The header holds no state and needs no
 * order of calls.
 */
#pragma once
// The objects of the Receive Payments layouts.

#include <cstdint>

namespace ReceivePaymentsObjects {

// With kLayoutWithSignUp the alert bar gets its room and the financing banner is withheld.
// MakeRoomAbove leaves kStrip in place by its number, whatever the layout marks.
constexpr int16_t kLayout = 5600, kLayoutWithSignUp = 5599, kStrip = 5724, kBar = 11, kColumns = 20600;

// Above the table
constexpr int16_t kReceivablesLabel = 5601, kReceivables = 5602, kCustomer = 5603, kAmount = 5604,
                  kDate = 5605, kRateLabel = 5606, kRate = 5607, kNumberLabel = 5674, kNumber = 5613,
                  kCustomerBalance = 5625, kDepositLabel = 5669, kDepositTo = 5620, kWhereItGoes = 5687,
                  kIsPrepayment = 5649, kPrepaymentCaption = 5784, kBouncedMark = 5740, kFind = 5656,
                  kInstantDeposit = 14407, kTitle = 5622, kMethod = 5598;
constexpr int16_t kCardLabel = 5672, kCardNumber = 5673, kExpiryLabel = 5675, kMonth = 5676, kSlash = 5680,
                  kYear = 5681, kAmexLink = 5668, kProcessedText = 5671, kReceiptLink = 5679,
                  kEnableCapture = 5706;

// On the sign-up layout ShowAlertBar gives kNothingUnpaid another title.
constexpr int16_t kTable = 5616, kNothingUnpaid = 5682, kChooseCustomer = 5683, kCaptureFirst = 5708,
                  kCaptureLater = 5704;

// Of an authorisation, and of its capture
constexpr int16_t kToAuthorizeLabel = 5701, kToAuthorize = 5702, kToCapture = 5710, kAuthorized = 5711;

// Below it
constexpr int16_t kAlertTitle = 5685, kAlertText = 5659, kWhenFinished = 5686, kContact = 5650,
                  kLeaveUnderpaid = 5660, kWriteOff = 5661, kLeaveCredit = 5662, kRefund = 5663;
constexpr int16_t kCreditsHint = 5664, kCreditsLabel = 5654, kCredits = 5609, kUnusedLabel = 32396,
                  kAllJobsLabel = 32392, kApplyCredits = 32395;
constexpr int16_t kTotalsLabel = 5684, kDueLabel = 5688, kAppliedLabel = 5691, kBalanceLabel = 5695,
                  kDue = 5689, kApplied = 5692, kReductionsLabel = 5693, kReductions = 5694, kBalance = 5696,
                  kHomeAmountLabel = 5698, kHomeAmount = 5699, kMemo = 5615;

// The host's lists
constexpr int16_t kAlertTexts = 14517, kWarnings = 2000;

}  // namespace ReceivePaymentsObjects
