#pragma once
// Reminders that a service mails to customers by itself. Windows point to them only where the local settings
// file has `Enabled=1` under [PaymentReminders].

#include <cstdint>

#include "host/books/commonkit/switches.h"

class TxnReminderEngine {
  public:
    static constexpr int32_t kPaymentReminders = 10;
    static bool IsFeatureEnabled(int32_t feature) {
        return feature == kPaymentReminders &&
               KillSwitchHelper::IsFeatureEnabled("PaymentReminders", "Enabled");
    }
};
