/*
 * Prints a measured figure beside its limit and returns the verdict, which callers join into their
 * exit code.
 */
#pragma once
// A benchmark's lines of results. Each answers whether its limit was kept.

#include <cstdio>
#include <string>

constexpr double kFrame = 1e6 / 60;  // microseconds

inline const char* MarkOfMiss(bool isKept) {
    return isKept ? "" : "  MISSED";
}

// Both times are in microseconds: 25,000 against kFrame prints 25.0 ms and 1.50. A figure equal to
// the limit is kept.
inline bool Report(const char* what, double time, double base, double limit) {
    const bool isKept = time / base <= limit;
    std::printf("%-48s %8.1f ms  %6.2f (at most %.1f)%s\n", what, time / 1000, time / base, limit,
                MarkOfMiss(isKept));
    std::fflush(stdout);
    return isKept;
}

inline bool Report(const std::string& what, double figure, double limit) {
    const bool isKept = figure <= limit;
    std::printf("%-61s %6.2f (at most %.1f)%s\n", what.c_str(), figure, limit, MarkOfMiss(isKept));
    std::fflush(stdout);
    return isKept;
}
