/*
 * Turns prices, rates, addresses and lists of short texts into column values and back. Each Read
 * replaces the whole field, so nothing of an earlier row stays behind. Texts are known by their
 * position alone: they are joined by newlines, and only empty ones at the end are cut off.
 */
#include "host/books/postingkernel/storedfields.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <string>

#include "host/ground/baseruntime/characters.h"

void PriceField::Read(const Sql& row, int column) {
    if (row.IsNull(column)) {
        // A fresh field is marked empty, so null comes back as nothing entered and not as zero.
        m_price = PriceField().m_price;
        return;
    }
    const char* text = row.Text(column);
    bool isPercent = *text && text[std::strlen(text) - 1] == '%';
    // strtoll stops at the percent sign, so "1000%" and "1000" give the same figure and differ
    // only in kind.
    m_price = BalType(isPercent ? kBalPercent : kBalQuantity, std::strtoll(text, nullptr, 10));
}

void PriceField::Write(Sql& row, int position) const {
    if (m_price.IsPercent() && m_price.HasFigure()) {
        row.Bind(position, std::to_string(m_price.Figure()) + "%");
    } else {
        row.Bind(position, m_price);
    }
}

void RateField::Read(const Sql& row, int column) {
    const char* text = row.Text(column);
    // from_chars leaves the rate alone when it can't read the text, so an empty one gives 1.
    m_rate = 1.0f;
    std::from_chars(text, text + std::strlen(text), m_rate);
}

void RateField::Write(Sql& row, int position) const {
    // to_chars writes the shortest text that reads back as the same float, but no ending NUL; the
    // byte held back leaves room for it.
    char text[64];
    *std::to_chars(text, text + sizeof text - 1, m_rate).ptr = 0;
    row.Bind(position, text);
}

void AddressLines::Set(int32_t n, const char* text) {
    if (n >= 0 && n < kCount)
        Util::CopyText(line[n], FirstCharacters(text ? text : "", kNameCharacters).c_str());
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
        text += length + (text[length] ? 1 : 0);
    }
}

void AddressField::Write(Sql& row, int position) const {
    std::string text;
    for (int32_t n = 0; n < AddressLines::kCount; ++n) text += std::string(n ? "\n" : "") + m_lines.Get(n);
    // With newlines only, find_last_not_of gives npos, and npos + 1 is 0: everything goes and null
    // is stored.
    text.erase(text.find_last_not_of('\n') + 1);
    row.Bind(position, text.empty() ? nullptr : text.c_str());
}

namespace {
constexpr char kTextEnd = '\n';
}

void TextsField::Read(const Sql& row, int column) {
    m_texts.clear();
    for (const char* text = row.Text(column); *text;) {
        size_t length = std::strcspn(text, "\n");
        m_texts.push_back(length ? Util::TString(text, length) : Util::TString());
        text += length + (text[length] ? 1 : 0);
    }
}

void TextsField::Write(Sql& row, int position) const {
    std::string all;
    for (const Util::TString& text : m_texts) all += text.c_str() + std::string(1, kTextEnd);
    all.erase(all.find_last_not_of(kTextEnd) + 1);
    row.Bind(position, all.empty() ? nullptr : all.c_str());
}

// The shorter list counts as filled up with empty texts, because Write drops those at the end:
// {"a"} equals {"a", ""}.
bool TextsField::operator==(const TextsField& other) const {
    const Util::TString none;
    for (size_t i = 0; i < std::max(m_texts.size(), other.m_texts.size()); ++i) {
        const Util::TString& mine = i < m_texts.size() ? m_texts[i] : none;
        const Util::TString& others = i < other.m_texts.size() ? other.m_texts[i] : none;
        if (mine.Compare(others, Util::kExactCase) != Util::kEqual) return false;
    }
    return true;
}

// --- Custom fields ---

const char* CustomTextAt(const std::vector<Util::TString>& texts, int32_t place) {
    return place >= 0 && size_t(place) < texts.size() ? texts[size_t(place)].c_str() : "";
}

std::vector<Util::TString> WithCustomText(std::vector<Util::TString> texts, int32_t place, const char* text) {
    constexpr size_t kSize = 31;
    char cut[kSize];
    Util::CopyText(cut, text ? text : "");
    // A line break inside would split the text on reading and push the later ones out of place.
    cut[std::strcspn(cut, "\r\n")] = 0;
    // Place 3 in a list of one grows it to four, with 1 and 2 empty.
    if (texts.size() <= size_t(place)) texts.resize(size_t(place) + 1);
    texts[size_t(place)] = cut;
    return texts;
}
