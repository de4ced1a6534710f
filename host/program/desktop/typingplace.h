#pragma once
// Where somebody types: a field of the front window or a cell of its table, and what stands there.

#include <cstdint>
#include <string>

struct FormObjTag;
struct FormWinTag;

struct TypingPlace {
    static TypingPlace Now();
    bool operator==(const TypingPlace&) const = default;
    bool IsSameField(const TypingPlace& other) const {
        return window == other.window && field == other.field && row == other.row;
    }

    const FormWinTag* window = nullptr;  // only compared: it may be gone
    uint32_t record = 0;                 // that it shows; 0: a new one
    const FormObjTag* field = nullptr;
    int64_t row = -1;
    bool isTyping = false;  // something that isn't stored yet
    std::string text;
};
