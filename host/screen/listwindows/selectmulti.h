#pragma once
// A window in which the user ticks any number of the records of a list.

#include <set>

#include "host/books/recordelements/edlist.h"

// False: cancelled, and `chosen` is as it was.
bool EdListSelectMulti(EdListTag* list, int16_t view, std::set<int32_t>& chosen, const char* title,
                       const char* prompt);
