#pragma once
// The online-banking helper of checks and of bill payments by check, which may also go out as direct
// deposits. It shows what belongs to one, moves its date, and tells the user of both.

#include "host/books/commonkit/datetype.h"
#include "host/books/hostservices/appmsg.h"
#include "src/purchases/purchaseolb.h"

class CCheckFormDirectDepositHelper : public CPurchaseTransactionEditFormOLB {
  public:
    using CPurchaseTransactionEditFormOLB::CPurchaseTransactionEditFormOLB;

    void Initialize() override;
    void Destroy() override;
    void EnableOnline() override;
    void SetOnlineFields() override;
    void SetOnlineBitmap() override;
    bool SetDocField() override;
    void OnAccountChanged() override;
    void OnNameChanged() override;

    virtual void OnDirectDepositChanged();
    virtual void ShowDirectDepositReminder();  // that the service can pay vendors too

  private:
    void TellOfAccount() const;

    bool m_isReminderDeclined = false;
};

// The payment's date was moved to a day on which it can arrive.
class DirectDepositDateAdjustmentMsg : public SequencedAppMsg {
  public:
    explicit DirectDepositDateAdjustmentMsg(const DateType32& date) : m_date(date) {}
    void ProcessMsg() override;

  private:
    DateType32 m_date;
};

// Direct deposits are drawn on the account that the service knows, whichever the payment names.
class NonDDBankAccountDelayedMsg : public SequencedAppMsg {
  public:
    NonDDBankAccountDelayedMsg(bool isDirectDeposit, bool isServiceAccount, bool overPayBills)
        : m_isNeeded(isDirectDeposit && !isServiceAccount), m_isOverPayBills(overPayBills) {}
    void ProcessMsg() override;

  private:
    bool m_isNeeded, m_isOverPayBills;
};
