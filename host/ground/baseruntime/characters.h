#pragma once
// Texts are measured as people count them: in characters, however many bytes each has.

#include <cstddef>
#include <string>

// The beginning of the text, with at most as many characters.
std::string FirstCharacters(const char* text, size_t most);
