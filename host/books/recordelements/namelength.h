#pragma once

#include <cstddef>
#include <cstdint>

// What the name of a list's record has at most, and each line of an address.
constexpr int32_t kNameCharacters = 41;
constexpr size_t kTextOfName = kNameCharacters * 4 + 1;  // in UTF-8, with its NUL
