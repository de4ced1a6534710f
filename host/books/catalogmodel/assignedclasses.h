#pragma once
// A company may have its lines take their class from their account, their item or their name.

#include <cstdint>

class CClass;
class CName;

enum class ClassSource : int32_t { kNothing = -1, kAccount = 0, kItem = 1, kName = 2 };

ClassSource GetClassSource();       // nothing, too, in a company without classes
CClass ClassOf(const CName& name);  // a job without one has that of its customer
