#pragma once
// Messages that a user can switch off for good ("Do not show this message again"). Their texts and buttons
// stand in the host's resources; which ones are off is remembered for the user, whatever company is open, or
// in that alone when they speak of its money.

#include "host/ground/base/system.h"

constexpr int32_t kTipAboutShippingLabels = 2193;  // at the first form that a user prints
constexpr int32_t kTipAboutEstimates = 2251;       // at the first invoice that a user saves
constexpr int32_t kTipAboutEntryNumbers = 2168;    // when the journal opens

constexpr int32_t kOneTimeNo = 0, kOneTimeYes = 1, kOneTimeCancel = 2;

// 1 yes or OK, 0 no, 2 cancel. Once switched off: shows nothing, answers 1, or 0 to one that remembers a no.
// `text` replaces the host's; `detail` stands below it.
int32_t OneTimeMessage(HINSTANCE module, int32_t id, HWND window, const char* text, const char* detail);
void SetOneTimeMessageAsked(int32_t id);
bool OneTimeMessageAsked(int32_t id);
