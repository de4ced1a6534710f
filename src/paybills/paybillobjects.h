#pragma once
// The numbers of the Pay Bills window: its objects, the columns of its table, its ways to pay and to sort.

#include <cstdint>

enum BillPaymentType : int16_t {
    kPaymentTypeNotGiven = -1,
    kPayByCheck = 3108,
    kPayByCard = 3109,
    kPayOnline = 3119,     // through the bank
    kPayByPartner = 3196,  // who schedules the payments, and records them himself
    kPayByDirectDeposit = 3501,
};

enum BillSort : int16_t {
    kSortNotGiven = -1,
    kSortByDueDate = 0,
    kSortByDiscountDate,
    kSortByVendor,
    kSortByAmountDue,
    kSortByNumber,
    kSortByDiscount,
    kSortByCredits,
    kSortByPayment,
    kBillSorts,
};

namespace PayBillsObjects {

constexpr int16_t kLayout = 3100;

// Which bills
constexpr int16_t kDueOnOrBefore = 3117, kShowAll = 3118, kDueDate = 3103, kAPAccount = 3111,
                  kVendorFilter = 3182, kSortBy = 3101, kTable = 3105, kPayAll = 3107;
// The highlighted one
constexpr int16_t kVendorInfo = 3146, kNumberInfo = 3148, kGoToBill = 3151, kTermsInfo = 3153,
                  kSuggestedDiscount = 3155, kNumberOfCredits = 3157, kUnusedCredits = 3159,
                  kSetDiscount = 3116, kSetCredits = 3160;
// How they are paid
constexpr int16_t kCheckDate = 3104, kProcessDate = 3126, kDeliveryDate = 3128, kNoDeliveryDate = 3127,
                  kMethod = 3165, kToBePrinted = 3161, kAssignNumber = 3162, kPrintDeposits = 3184,
                  kSendVoucher = 3120, kPaymentAccount = 3102, kEndingBalance = 3106, kRateLabel = 3180,
                  kRate = 3181, kPartnerTitle = 3198, kPartnerText = 3199;
// Offers
constexpr int16_t kOffer = 3169, kOfferLink = 3170, kOfferText = 3171, kForeignVendors = 3176;
constexpr int16_t kOtherPayables = 3172;  // more bills than these

enum Column : int16_t { kPayColumn = 0, kPaymentColumn = 8, kColumns };
enum Total : int16_t {
    kTotalDue = 1,
    kTotalDiscount,
    kTotalCredits,
    kTotalPaid,
    kTotalHomeDue = 9,
    kTotalHomePaid
};

}  // namespace PayBillsObjects
