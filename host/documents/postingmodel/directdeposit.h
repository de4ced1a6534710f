#pragma once
// Paying a vendor straight into his bank account, by the service that pays employees that way. No such
// service can be reached from here: remote.ini says that the company has it (section DIRECT_DEPOSIT, key
// ENABLED), activating it for vendors is a mark in the company file, and a payment waits to be sent for ever.

#include "host/books/commonkit/datetype.h"
#include "host/books/hostservices/appmsg.h"
#include "host/screen/confirmprompts/txnconfirm.h"

class CName;
class CTransaction;

bool IsDirectDepositActive(int32_t zero);  // for employees
bool IsDD4VActive();                       // for vendors too
void DoDD4VendorsActivation(const char* origin);
DateType32 FirstDirectDepositDate();             // on which one that is sent today can arrive
bool IsPaidByDirectDeposit(const CName& payee);  // it is active, and he is set up for it

constexpr HRESULT kErrNoDirectDeposit = HRESULT(0x80041D05);  // of this payee

// Of a check or bill payment that may become a direct deposit.
class CDirectDepositCheckConfirm : public TXNConfirmUI {
  public:
    void SetTxn(CTransaction* payment) { m_payment = payment; }
    _BOConfirmType AllowDuplicateDocNum(const char* other, bool isSame) override;  // no check is used up

  private:
    CTransaction* m_payment = nullptr;
};

// After its window has closed, the user hears that a payment has become a direct deposit.
class DelayedDisplayConfirmationAndSendToCorvaneDialog : public AppMsg {
  public:
    void ProcessMsg() override;
};
