#pragma once
// Payments to Deposit: the payments that wait in Undeposited Funds, by type, currency and merchant account.
// Those that the user ticks become lines of the deposit, and those that he unticks leave it.

#include <bitset>
#include <map>
#include <string>

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/enums.h"
#include "host/ground/base/system.h"

class CDeposit;
class TargType;

enum PaymentViewType : int32_t {
    kViewAllTypes = 0,
    kViewCashAndCheck = 1,
    kViewAmericanExpress = 2,
    kViewBankCards = 3,
    kViewSelectedTypes = 6,
    kViewOtherCard = 7,
    kViewDebitCard = 8,
    kViewECheck = 9,
};

using PaymentTypes = std::bitset<KxEnumerations::kPayECheck + 1>;  // by PayMethTypeType

// What the ticked payments and the recorded deposit are, as far as cards go (batchreview.h).
struct CardSelection {
    bool creditCardSelection = false, bankCardBrandSelection = false, feeCandidateSelection = false;
    bool creditCardDeposit = false, bankCardDeposit = false;
};

// It lasts from one opening to the next, for as long as the deposit window does.
struct PaymentsToDepositState {
    int32_t viewType = kViewAllTypes, previousViewType = kViewAllTypes;  // the last one that showed something
    int32_t sortType = 1;
    int32_t merchantChoice = 0;
    PaymentTypes selectedTypes;
    bool somePaymentsLeft = false, leftoverInAllTypes = false, openBatchOnlyLeft = false;
    bool dontFilterByDate = false;
    CardSelection cards;
    std::map<std::string, PaymentTypes> brandsOfBatches;  // as last seen among all types

    PaymentTypes ShownTypes() const;
};
PaymentsToDepositState& PaymentsToDeposit();

// For whoever serves "kxw:GetOnlineReconData": set when the user has asked for the status of all days.
bool GetDontFilterByDateInGetFundingStatus();
void SetDontFilterByDateInGetFundingStatus(bool on);

// Modal. That there is nothing to deposit is told only to a user who has asked. True: he clicked OK.
bool ChoosePaymentsToDeposit(CDeposit& deposit, HWND parent, bool isAskedFor);

bool DepositFormShowsSomeUndepositedFunds(bool onlyPositive, bool onlyCards);

KxEnumerations::PayMethTypeType TypeOfPayment(const TargType& payment);
CCurrency CurrencyOfPayment(const TargType& payment);
// Also moves it to a bank account that takes the currency, where its own does not.
void SetDepositToCurrency(CDeposit& deposit, const CCurrency& currency);
