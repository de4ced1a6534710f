#pragma once
// The objects of the Transfer Funds window by their numbers in its layout.

#include <cstdint>

namespace TransferObjects {

constexpr int16_t kLayout = 22600, kBar = 16;

constexpr int16_t kBanner = 22603, kDate = 22608, kAmount = 22606, kMemo = 22607, kClassLabel = 606,
                  kClass = 607;

// The side that the money leaves, and the side that it reaches.
constexpr int16_t kFromAccount = 22601, kFromBalance = 22602, kFromBalanceLabel = 22611;
constexpr int16_t kToAccount = 22604, kToBalance = 22605, kToBalanceLabel = 22609;

// With more than one currency. The sign stands beside the amount when there is only one.
constexpr int16_t kCurrencyLabel = 22626, kCurrency = 22627, kRateLabel = 22628, kRate = 22629,
                  kCurrencySign = 352;

// While the bank moves the money: accounts of one bank in place of all, and the bank's dates.
constexpr int16_t kOnline = 22614, kOnlineFrom = 22618, kOnlineTo = 22617, kNextBusinessDay = 22615,
                  kSentDate = 22621, kNumberLabel = 22622, kNumber = 22623;

}  // namespace TransferObjects
