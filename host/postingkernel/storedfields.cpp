/*
 * Turns exchange rates and addresses into the text of one column and back.
 */
#include "host/postingkernel/storedfields.h"

#include <charconv>

void RateField::Read(const Sql& row, int column) {
    const char* text = row.Text(column);
    // from_chars leaves the rate untouched when the text is no number, so 1 remains.
    m_rate = 1.0f;
    std::from_chars(text, text + std::strlen(text), m_rate);
}

void RateField::Write(Sql& row, int position) const {
    // One byte is held back for the closing zero, which to_chars doesn't write.
    char text[64];
    *std::to_chars(text, text + sizeof text - 1, m_rate).ptr = 0;
    row.Bind(position, text);
}

bool AddressLines::operator==(const AddressLines& other) const {
    for (int32_t n = 0; n < kCount; ++n) {
        if (std::strcmp(line[n], other.line[n]) != 0) return false;
    }
    return true;
}

void AddressField::Read(const Sql& row, int column) {
    m_lines = {};
    int32_t n = 0;
    for (const char* text = row.Text(column); *text && n < AddressLines::kCount; ++n) {
        size_t length = std::strcspn(text, "\n");
        m_lines.Set(n, std::string(text, length).c_str());
        // Skips the line break, but not the closing zero, or the next round would read past the
        // text.
        text += length + (text[length] ? 1 : 0);
    }
}

void AddressField::Write(Sql& row, int position) const {
    std::string text;
    for (int32_t n = 0; n < AddressLines::kCount; ++n) text += std::string(n ? "\n" : "") + m_lines.Get(n);
    // Drops empty lines at the end and keeps those between. Without any text the search gives
    // npos, and npos + 1 is 0, so all is erased and null is bound.
    text.erase(text.find_last_not_of('\n') + 1);
    row.Bind(position, text.empty() ? nullptr : text.c_str());
}
