#pragma once
// Small and large letters of English alone, whatever the system's language: in a Turkish one the C library's
// "I" has no small letter, and "BILL" would not be "bill".

namespace Util {

constexpr char LowerLetter(char c) {
    return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c;
}
constexpr char UpperLetter(char c) {
    return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c;
}

}  // namespace Util
