#pragma once
// The objects that the layouts of template forms have in common, by their numbers there. What only invoices
// have stands in src/sales/invoiceobjects.h.

#include <cstdint>

namespace StyleObjects {

constexpr int16_t kName = 603;  // customer or vendor
constexpr int16_t kAccountLabel = 604, kAccount = 605, kClassLabel = 606, kClass = 607, kDate = 610,
                  kNumber = 612, kShipTo = 622, kSalesRep = 632, kPendingStamp = 664, kTemplate = 696,
                  kToBeSent = 700;
constexpr int16_t kExchangeRate = 18;  // below the lines
constexpr int16_t kCurrency = 645, kHomeCurrency = 648;

}  // namespace StyleObjects
