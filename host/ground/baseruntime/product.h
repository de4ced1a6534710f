#pragma once
// Which Brennick this is, for the services that are told.

#include <cstdint>

constexpr int32_t kProductVersion = 1, kProductRelease = 1;
