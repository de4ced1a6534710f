#pragma once
// Payments by card. No card service is set up here, so nothing is charged; a payment only keeps how it was
// entered.

#include <cstdint>

#include "host/base/system.h"

enum IMSPaymentEntryType : int32_t {};  // how a payment was entered; only passed on, 0 none

HINSTANCE GetMASInstance();  // module of the texts about card payments
