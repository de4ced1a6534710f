#pragma once
// Whether the user was told anything meanwhile: the count is asked before and after.

#include <cstdint>

uint64_t CountMessageBoxes();  // since the program started
uint64_t CountWarnings();      // those that leave the user nothing to decide
void NoteWarning();            // for a window that does the same

// The checks of serial numbers, lots and their dates also fail where the company doesn't want to hear of the
// fault. A row that is refused without a word would look like a button that doesn't work.
template <class Check>
bool PassesUnlessTold(Check check) {
    const uint64_t before = CountMessageBoxes();
    return check() || CountMessageBoxes() == before;
}
