#pragma once
// What somebody types in a list, to get to the name that begins so.

#include <string>

// All letters that came without a pause. The same one again means the next name that begins with it.
const std::string& TypedName(const void* list, char letter);
std::string TypedName(const void* list);      // until now; empty after a pause
std::string LastTypedName(const void* list);  // also after a pause
void ForgetTypedName();                       // the next letter begins another one
