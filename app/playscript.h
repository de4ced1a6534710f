#pragma once
// Play scripts: one action of a person a line, by the words on the screen. docs/scripts.md tells them all.

#include <functional>
#include <iosfwd>
#include <string>

// False: a line did not do what it says. The line and what was there instead stand on standard error.
bool PlayScript(const std::string& file);  // "-": standard input

// The same for a caller that is on the script thread already, and may look at the books after each line.
bool PlayLines(std::istream& lines, const std::string& name, const std::function<void()>& afterLine = {});
