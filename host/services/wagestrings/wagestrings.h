#pragma once
// Layouts and texts of the payroll windows, which stand among the host's own resources.

#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

HINSTANCE GetKXPInstance();

// Entries of list 10230.
enum PayrollTextNumber : int16_t {
    kTextHeldByService = 72,
    kTextPeriodReversed = 75,
    kTextFixedByEPayment = 76,
    kTextDateIsFiled = 100,
    kTextNothingOwed,
    kTextPaidMeanwhile,
    kTextWithdrawsAfterToday,
    kTextTakesNoEPayments,
    kTextRefused,
    kTextRefusedAndKept,
    kTextStatusNotStored,
    kTextNotTransmitted,
    kTextRejected,
    kTextPaymentMissing,
    kTextOutsideSettlementDates,
    kTextNoReason,
    kTextWithdrawDateRefused,
    kTextMayNotEPay,
    kTextPayrollIsOff,
};
Util::TString PayrollText(PayrollTextNumber text, const char* first = "", const char* second = "");
