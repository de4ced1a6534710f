#pragma once
// The host's texts about histories, by their numbers.

#include "host/screen/hostresources/hosttexts.h"

constexpr int16_t kTextsHistory = 6700;
enum HistoryTextNumber : int16_t {
    kHistoryTitle = 1,  // %1 kind of transaction
    kHistoryDiscount = 9,
    kHistoryEdit = 14,  // %1 kind of transaction
    kHistoryPayments = 38,
    kHistoryReceiptsAndBills = 44,
    kHistoryReceived = 45,
    kHistoryPaymentsAndReceipts = 46,
    kHistoryInvoicesOfOrder = 48,
    kHistoryAppliedTo = 49,
    kHistoryInvoicesOfEstimate = 51,
};
inline Util::TString HistoryText(int16_t entry) {
    return HostText(kTextsHistory, entry);
}
