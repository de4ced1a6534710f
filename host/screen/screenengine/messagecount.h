#pragma once
// Whether the user was told anything meanwhile: the count is asked before and after.

#include <cstdint>

uint64_t CountMessageBoxes();  // since the program started
