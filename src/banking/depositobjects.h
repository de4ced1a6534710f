#pragma once
// The objects of the Make Deposits window by their numbers in its layout, and the texts of all its parts.

#include <cstdint>

#include "host/screen/hostresources/hosttexts.h"

namespace DepositObjects {

constexpr int16_t kLayout = 2300, kBar = 17;

constexpr int16_t kAccount = 2302, kDate = 2303, kMemo = 2305, kTable = 2306, kSubtotal = 2314, kTotal = 2304;
constexpr int16_t kCurrencyLabel = 2370, kCurrency = 2371, kRateLabel = 2373, kRate = 2374, kHomeTotal = 2375;
constexpr int16_t kNameColumn = 0, kAccountColumn = 1, kClassColumn = 5, kAmountColumn = 6;

// Below the table stands one of three: the cash back, the calculator of card fees, or the offer to fetch
// them.
constexpr int16_t kCashBackAccount = 2310, kCashBackAmount = 2311, kCashBackMemo = 2312;
constexpr int16_t kBankAmount = 2336, kCalculate = 2237, kFees = 2238, kFeesAccount = 2239, kFeesMemo = 2241;
constexpr int16_t kShowFees = 2359;
constexpr int16_t kCashBackArea[] = {2316, kCashBackAccount, kCashBackMemo, kCashBackAmount};
constexpr int16_t kCalculatorArea[] = {2330,       2331,  2236,         kBankAmount,
                                       kCalculate, kFees, kFeesAccount, kFeesMemo};
constexpr int16_t kFeesAfterSaveArea[] = {kShowFees, 2362};

// What the maker offers.
constexpr int16_t kDiscoveryText = 5646, kDiscoveryLink = 5647, kFeesHelp = 2364, kPointOfSaleHelp = 2365,
                  kOffer = 2366;
constexpr int16_t kCalculatorHelp = 30810, kFeesAfterSaveHelp = 30811;

enum Text : int32_t {
    kTextSummaryOf = 1,  // %1 account, %2 date
    kTextTotal = 2,
    kTextCheck = 3,
    kTextCash = 4,
    kTextLessCashBack = 5,
    kTextSelected = 6,  // %1 of %2
    kTextBatchOf = 7,   // %1 date, %2 batch
    kTextNoBatch = 8,
    kTextLessFees = 14,
    kTextFundingInUse = 18,
    kTextFundingTooSoon = 19,
    kTextAllMerchants = 23,
    kTextAmountIn = 24,  // %1 currency
    kTextForeignPayments = 25,
    kTextSubtotal = 26,
};

template <class... Values>
Util::TString DepositText(int32_t text, const Values&... values) {
    constexpr int16_t kTexts = 6725;
    Util::TString filled;
    filled.FormatParams(HostText(kTexts, text), values...);
    return filled;
}

}  // namespace DepositObjects
