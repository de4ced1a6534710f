#pragma once
// The order of document numbers: by the number in them, which is the last run of digits ("99" in "A-99b"),
// then by the text.

#include <string>
#include <string_view>

std::string_view NumberInDocument(std::string_view document);  // empty: it has no digit
// A text that sorts as the document does, by bytes. None stands before every other.
std::string DocumentOrder(std::string_view document);
