#pragma once
// Texts that other programs made. What is too large or too deep to be meant is refused like any other mistake
// in them: reading it would take all memory, or end the program.

#include <boost/property_tree/ptree_fwd.hpp>
#include <optional>
#include <string>

// Nothing: it can't be read, is no plain file, or has more than 16 MB.
std::optional<std::string> ReadOutsideFile(const std::string& path);

// Throws boost's ptree_error when the text is not good JSON.
void ReadJson(const std::string& text, boost::property_tree::ptree& tree);
