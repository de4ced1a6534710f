#pragma once
// A company may have its lines take their class from their account, their item or their name.

#include <cstdint>

enum class ClassSource : int32_t { kNothing = -1, kAccount = 0, kItem = 1, kName = 2 };

ClassSource GetClassSource();  // nothing, too, in a company without classes
