/*
 * Turns document numbers into texts that sort by number: "A-99b" becomes eighteen zeros, "99", "1"
 * and "A-99b".
 */
#include "host/books/postingkernel/documentorder.h"

#include <algorithm>

// The result points into the caller's text and must not outlive it.
std::string_view NumberInDocument(std::string_view document) {
    constexpr char kDigits[] = "0123456789";
    size_t last = document.find_last_of(kDigits);
    if (last == std::string_view::npos) return {};
    size_t before = document.find_last_not_of(kDigits, last);
    size_t first = before == std::string_view::npos ? 0 : before + 1;
    return document.substr(first, last + 1 - first);
}

std::string DocumentOrder(std::string_view document) {
    constexpr size_t kWidth = 20;  // of a document, so also of its number
    // By bytes "-" stands before "0", with which shorter numbers begin.
    if (document.empty()) return "-";
    std::string_view number = NumberInDocument(document);
    bool isNumbered = !number.empty();
    return std::string(kWidth - std::min(number.size(), kWidth), '0') + std::string(number) +
           (isNumbered ? '1' : '0') + std::string(document);
}
