#pragma once
// What is wrong with a window as it stands, by the measures that the painter goes by: objects that lie on
// each other or outside it, titles that are cut off, a window too large for a screen of 1366 by 768. For
// whoever writes a layout: a script's `picture` tells them, and the tests allow none.

#include <string>
#include <vector>

struct FormWinTag;

std::vector<std::string> MisfitsOf(const FormWinTag& window);  // a sentence each; the desktop has started
