#pragma once
// The receipt for a customer's payment: who paid how, and which charges it went to. It tells what is in the
// books, so the payment is a saved one.

#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

class CName;
class CTransaction;
struct FormContent;

struct PaidCharge {
    DateType32 date;
    Util::TString number;
    BalType amount;  // of the payment's own money, without discounts and credits
};
std::vector<PaidCharge> ChargesPaidBy(const CTransaction& payment);

Util::TString AddressOf(const CName& name);  // a job without an address has its customer's
FormContent ContentOfReceipt(const CTransaction& payment);
