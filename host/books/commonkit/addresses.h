#pragma once
// The last line of a postal address, taken apart: "San Jose, CA 95112".

#include <cstddef>
#include <cstdint>

constexpr size_t kCitySize = 32, kZipSize = 14, kStateNameSize = 22;

// State 0: none was found. What the line doesn't have stays empty.
void ParseAddressCityStateZip(const char* line, char city[kCitySize], int32_t* state, char zip[kZipSize]);
void StateNameFromStateType(int32_t state, char name[kStateNameSize]);
