/*
 * Keeps one partner object for the whole program and makes its connection and last summary
 * available as library entries. Requests are taken between Connect and Disconnect; TellSummary
 * works without a connection too.
 */
#include "host/services/managedextensions/billpaypartner.h"

#include "host/ground/baseruntime/libraries.h"

// Made at the first call, so it is there however early someone asks.
BillPayPartner& GetBillPayPartner() {
    static BillPayPartner partner;
    return partner;
}

int32_t BillPayPartner::Take(const char* context) {
    if (!isConnected) return kErrFailure;
    // Noted whatever the answer will be; a request refused above leaves no trace.
    requests.push_back(context);
    return answer;
}

namespace {

void Connect() {
    GetBillPayPartner().isConnected = true;
}
void Disconnect() {
    GetBillPayPartner().isConnected = false;
}
// Replaces what the caller's lists held, so nothing adds up over several calls.
void TellSummary(std::list<std::string>& paidBills, std::list<std::string>& failedBills, std::string& account,
                 std::list<std::string>& paymentIds, std::list<std::string>& paymentTypes) {
    const BillPayPartner::Summary& last = GetBillPayPartner().lastRun;
    paidBills = last.paidBills;
    failedBills = last.failedBills;
    account = last.account;
    paymentIds = last.paymentIds;
    paymentTypes = last.paymentTypes;
}

const LibraryEntry kEntries[] = {
    {"ManagedExtensions.dll", "OpenSDKConnection", &Connect},
    {"ManagedExtensions.dll", "CloseSDKConnection", &Disconnect},
    {"ManagedExtensions.dll", "GetPaymentSummary", &TellSummary},
};

}  // namespace
