#pragma once

#include <cstdint>

constexpr int32_t kNameCharacters = 41;  // that the name of a list's record has at most
