#pragma once
// A line of a play script as its words. Quotation marks hold a word together; inside them \" is a quotation
// mark, \n a line break and \\ a backslash.

#include <optional>
#include <string>
#include <vector>

std::optional<std::vector<std::string>> WordsOfLine(
    const std::string& line);  // none: a quotation mark is missing
