#pragma once
// How far long work has come, for the person who waits for it. Short work shows nothing.

#include <cstdint>

namespace ProgressView {

bool Show(const char* text, int32_t percent, bool canCancel);  // below 0: it has ended; false: he cancelled
void Hide();  // until the work goes on: something is asked, and must not lie below

}  // namespace ProgressView
