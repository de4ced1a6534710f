#pragma once
// A deposit slip on plain paper: the slip for the teller in the upper part of the page, to be cut off, and
// the company's own summary of the deposit below it.

#include <vector>

#include "host/ground/base/tstring.h"

struct DepositSlip {
    static constexpr int32_t kMostChecks = 18;
    struct Check {
        Util::TString number, amount;
    };
    struct Row {
        Util::TString number, method, receivedFrom, memo, amount;
        Util::TString carried;  // the sum down to this one
    };

    Util::TString company, account, date;
    Util::TString cash, itemCount, subtotal, cashBack, total;
    std::vector<Check> checks;
    Util::TString summaryTitle, printedOn;
    std::vector<Row> rows, totals;  // a total has its label in `memo`
};

// False: the user has cancelled, or nothing could be printed.
bool PrintDepositSlip(const DepositSlip& slip);
bool PrintDepositSummary(const DepositSlip& slip);  // without the slip for the teller
