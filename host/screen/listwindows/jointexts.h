#pragma once
// A long text that two people have changed at the same time, as one that has what each of them wrote. Lines
// count as wholes: of one that both have changed, both stand there, the other's before the user's.

#include <string>

// `before` is what both began with.
std::string JoinTexts(const std::string& before, const std::string& mine, const std::string& theirs);
