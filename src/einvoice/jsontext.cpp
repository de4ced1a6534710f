/*
 * Builds JSON from the inside out: pairs become finished texts, and objects and arrays share one
 * routine that adds brackets and commas. That routine escapes nothing, so keys and entries must
 * arrive ready for use.
 */
#include "src/einvoice/jsontext.h"

#include <algorithm>
#include <string_view>
#include <utility>

using Util::TString;

namespace {

TString Enclosed(const TString& key, char opening, const JsonMembers& entries, char closing) {
    if (entries.empty()) return {};
    TString text = key.IsEmpty() ? key : key + ":";
    // The first entry gets the opening bracket and later ones a comma: entries a and b give {a,b}
    // without a special case for the first.
    char before = opening;
    for (const TString& entry : entries) {
        text += std::exchange(before, ',');
        text += entry;
    }
    text += closing;
    return text;
}

}  // namespace

TString EscapeJsonString(const TString& text) {
    constexpr std::pair<char, const char*> kEscapes[] = {{'"', "\\\""}, {'\\', "\\\\"}, {'/', "\\/"},
                                                         {'\r', "\\r"}, {'\n', "\\n"},  {'\t', "\\t"}};
    TString escaped("\"");
    for (const char c : std::string_view(text.c_str())) {
        const auto escape = std::ranges::find(kEscapes, c, [](const auto& row) { return row.first; });
        if (escape == std::end(kEscapes)) {
            escaped += c;
        } else {
            escaped += escape->second;
        }
    }
    return escaped + "\"";
}

TString QuoteJsonText(TString text) {
    // Backslashes go first. In the other order, the backslash put before a double quote would
    // itself be doubled and the quote would end the string.
    text.Replace("\\", "\\\\", Util::kExactCase);
    text.Replace("\"", "\\\"", Util::kExactCase);
    return TString("\"") + text + "\"";
}

TString MakeJsonPair(const TString& key, const TString& value, bool quote) {
    return EscapeJsonString(key) + ":" + (quote ? EscapeJsonString(value) : value);
}

TString MakeJsonObject(const TString& key, const JsonMembers& members) {
    return Enclosed(key, '{', members, '}');
}

TString MakeJsonArray(const TString& key, const JsonMembers& items) {
    return Enclosed(key, '[', items, ']');
}
