#pragma once
// A check that the bank has returned. Its payment stays in the books, taken off what it paid; a journal entry
// takes the money out of the bank again and uses up the payment's credit. All of it is stored, or nothing.

#include "host/books/catalogmodel/classrecord.h"
#include "host/documents/postingmodel/receivedpayment.h"

struct BouncedCheck {
    CAccnt bank, expenseAccount;
    CClass bounceClass;
    DateType32 date;
    BalType bankFee = BalType_ZERO_DOLLAR, customerFee = BalType_ZERO_DOLLAR;
    Util::TString memo, bankFeeMemo;
    Util::TString feeItem, feeAccount;  // their names; they are made when missing
};

// `isEntryAtFault` tells whether it is one of the journal entries that has failed.
HRESULT SaveBounceCheck(CReceivedPayment& payment, const BouncedCheck& bounce, bool& isEntryAtFault);

// As long as that journal entry stands, the bank line of which names the payment's: whatever brought the
// money there must stay, too.
constexpr HRESULT kErrBounced = HRESULT(0x80041F70);
bool IsTakenBack(uint32_t paymentLine);
bool HasBroughtBouncedCheck(uint32_t master);  // that deposit or transfer has taken one to the bank

// Where its money went: the account of the deposit that holds it, else its own.
CAccnt BankAccountOf(const CReceivedPayment& payment);

// The account of that name, or a new one of the type, numbered behind the others of its type.
CAccnt FindOrMakeAccount(const char* name, KxEnumerations::AccntTypeType type, int32_t firstNumber);
