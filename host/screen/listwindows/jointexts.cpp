/*
 * Joins two edits of one text by lines. Each edit is reduced to one changed stretch of the old
 * lines. Stretches that lie apart both go into their places; otherwise the other's stretch stands,
 * followed by the user's new lines.
 */
#include "host/screen/listwindows/jointexts.h"

#include <algorithm>
#include <sstream>
#include <vector>

namespace {

using Lines = std::vector<std::string>;

// A line break at the end adds no line: "a\nb\n" and "a\nb" both give two. An empty text gives
// none.
Lines Split(const std::string& text) {
    Lines lines;
    std::istringstream rest(text);
    for (std::string line; std::getline(rest, line);) lines.push_back(line);
    return lines;
}

void Append(Lines& lines, const Lines& from, size_t begin, size_t end) {
    lines.insert(lines.end(), from.begin() + ptrdiff_t(begin), from.begin() + ptrdiff_t(end));
}

void Append(Lines& lines, const Lines& from) {
    Append(lines, from, 0, from.size());
}

// The lines from `begin` to `end` of the old text have become others.
struct Change {
    size_t begin = 0, end;
    Lines lines;

    Change(const Lines& before, const Lines& after) : end(before.size()) {
        size_t endAfter = after.size();
        while (begin < std::min(end, endAfter) && before[begin] == after[begin]) ++begin;
        while (std::min(end, endAfter) > begin && before[end - 1] == after[endAfter - 1]) --end, --endAfter;
        Append(lines, after, begin, endAfter);
    }
};

}  // namespace

std::string JoinTexts(const std::string& before, const std::string& mine, const std::string& theirs) {
    const Lines old = Split(before);
    const Change my(old, Split(mine)), their(old, Split(theirs));
    const bool isSamePlace = my.begin == their.begin && my.end == their.end;
    Lines joined;
    // Two insertions at one point would pass as lying apart, since each ends where it begins;
    // isSamePlace keeps them out.
    if (!isSamePlace && (their.end <= my.begin || my.end <= their.begin)) {
        const bool isMineLast = their.end <= my.begin;
        const Change &first = isMineLast ? their : my, &last = isMineLast ? my : their;
        Append(joined, old, 0, first.begin);
        Append(joined, first.lines);
        Append(joined, old, first.end, last.begin);
        Append(joined, last.lines);
        Append(joined, old, last.end, old.size());
    } else {  // the other's text as it is, and with it what the user has written
        Append(joined, old, 0, their.begin);
        Append(joined, their.lines);
        for (const std::string& line : my.lines) {
            const bool isWritten = std::ranges::count(their.lines, line) + std::ranges::count(old, line) == 0;
            if (isWritten) joined.push_back(line);
        }
        Append(joined, old, their.end, old.size());
    }
    std::string text;
    for (const std::string& line : joined) text += (text.empty() ? "" : "\n") + line;
    return text;
}
