#pragma once
// The objects of the journal's layout, and the columns of its table.

#include <cstdint>

namespace JournalObjects {

constexpr int16_t kLayout = 2700, kBar = 13, kContextMenu = 128, kStrip = 732;
constexpr int16_t kDate = 2701, kNumber = 2702, kTable = 2703, kAdjusting = 2709;
constexpr int16_t kList = 2710, kListLabel = 2711, kListToggle = 2712, kListDates = 2716;
constexpr int16_t kRateLabel = 2717, kCurrencyLabel = 2718, kCurrency = 2719, kRate = 2721, kRevaluing = 2726;
constexpr int16_t kIntercompanySign = 2728, kIntercompanyLabel = 2729;
constexpr int16_t kTakenBack = 30098;
constexpr int16_t kPrepaymentLabel = 5784, kPrepaymentSign = 5785;

enum Column : int16_t {
    kAccountColumn,
    kDebitColumn,
    kCreditColumn,
    kMemoColumn,
    kNameColumn,
    kTaxItemColumn,
    kBillableColumn,
    kClassColumn,
};

constexpr int16_t kTexts = 14447;  // of the host

}  // namespace JournalObjects
