#pragma once
// The payments that Pay Liabilities goes through: one for each agency that is owed something on the day of
// the check. While it lives, no other user pays any. Each is worked out from the books when its turn comes.

#include <memory>

#include "host/services/wagetools/payrolllock.h"
#include "host/services/wagetools/upcomingpayment.h"
#include "src/edit/transactionformdatasource.h"

class LiabilityPaymentSequence : public TransactionFormDataSource,
                                 public std::enable_shared_from_this<LiabilityPaymentSequence> {
  public:
    static std::shared_ptr<LiabilityPaymentSequence> Begin();  // null: the user was told why not

    // Only this moves it: the next payment is asked for before the present one is saved, which may be
    // refused.
    bool Prepare();  // false: nothing is left
    void Advance() { m_advances = true; }
    void Stay() { m_advances = false; }
    void SetDate(DateType32 date);  // of this payment and the next ones
    void BeginAgain();              // on another day

    const UpcomingPayment& GetCurrent() const { return *m_current; }
    int32_t GetCount() const { return int32_t(m_agencies.size()); }
    int32_t GetPosition() const { return int32_t(m_index) + 1; }
    bool IsAtLast() const { return GetPosition() >= GetCount(); }

  private:
    void FindFirst();

    KXPLock m_lock;
    DateType32 m_date;
    std::vector<CName> m_agencies;
    size_t m_index = 0;
    bool m_advances = false;
    std::optional<UpcomingPayment> m_current;
};
