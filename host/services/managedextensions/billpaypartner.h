#pragma once
// Stands in for the partner who pays bills for the company. He can't be reached from here, and nothing is
// ever paid: he notes what he is asked and answers what was set. Windows offer him only while his switch is
// on (TILVOBILLPAY, ENABLED), which it isn't by default.

#include <list>
#include <string>
#include <vector>

#include "host/ground/base/system.h"

class BillPayPartner {
  public:
    // Of the bills that he paid last; paid and failed ones by their record numbers in hexadecimal.
    struct Summary {
        std::list<std::string> paidBills, failedBills;
        std::string account;
        std::list<std::string> paymentIds, paymentTypes;
    };

    int32_t Take(const char* context);  // a request of his plug-in; refused without a connection

    bool isConnected = false;
    std::vector<std::string> requests;  // in JSON, as they came
    int32_t answer = kOk;               // to the next ones
    Summary lastRun;
};
BillPayPartner& GetBillPayPartner();
