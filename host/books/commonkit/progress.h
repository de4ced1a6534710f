#pragma once
// Long work that the user watches. One display at a time; work inside work shares it.

#include <cstdint>

#include "host/ground/base/system.h"

// Styles 9, 17 and 25 have a button to cancel.
void DoWorking(HINSTANCE module, int32_t total, int16_t list, int16_t entry, int16_t style);
void DoWorking(HINSTANCE module, int32_t total, int16_t list, const char* text, int16_t style);
bool Percent(int16_t steps, bool last = false);  // false: the user cancelled; may come without DoWorking
void EndWorking();
