#pragma once
// Types of accounts that one looks for together, as all costs.

#include <cstdint>

bool AreAccntTypesAlike(int32_t type, int32_t other);
