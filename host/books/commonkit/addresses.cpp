/*
 * Takes the last line of an address apart from its end: first the postal code, then the state, and
 * what is left is the city. Each step shortens the same view of the text, so the order matters:
 * TakeState finds a state only once the code behind it is gone.
 */
#include "host/books/commonkit/addresses.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "host/ground/baseruntime/text.h"

namespace {

// A state's number is its place in the table, so a new entry in the middle would shift the numbers
// of all that follow.
struct State {
    const char* code;
    const char* name;
};
// By their numbers, from 1.
constexpr State kStates[] = {
    {"AL", "Alabama"},        {"AK", "Alaska"},        {"AZ", "Arizona"},
    {"AR", "Arkansas"},       {"CA", "California"},    {"CO", "Colorado"},
    {"CT", "Connecticut"},    {"DE", "Delaware"},      {"DC", "District of Columbia"},
    {"FL", "Florida"},        {"GA", "Georgia"},       {"HI", "Hawaii"},
    {"ID", "Idaho"},          {"IL", "Illinois"},      {"IN", "Indiana"},
    {"IA", "Iowa"},           {"KS", "Kansas"},        {"KY", "Kentucky"},
    {"LA", "Louisiana"},      {"ME", "Maine"},         {"MD", "Maryland"},
    {"MA", "Massachusetts"},  {"MI", "Michigan"},      {"MN", "Minnesota"},
    {"MS", "Mississippi"},    {"MO", "Missouri"},      {"MT", "Montana"},
    {"NE", "Nebraska"},       {"NV", "Nevada"},        {"NH", "New Hampshire"},
    {"NJ", "New Jersey"},     {"NM", "New Mexico"},    {"NY", "New York"},
    {"NC", "North Carolina"}, {"ND", "North Dakota"},  {"OH", "Ohio"},
    {"OK", "Oklahoma"},       {"OR", "Oregon"},        {"PA", "Pennsylvania"},
    {"PR", "Puerto Rico"},    {"RI", "Rhode Island"},  {"SC", "South Carolina"},
    {"SD", "South Dakota"},   {"TN", "Tennessee"},     {"TX", "Texas"},
    {"UT", "Utah"},           {"VT", "Vermont"},       {"VA", "Virginia"},
    {"WA", "Washington"},     {"WV", "West Virginia"}, {"WI", "Wisconsin"},
    {"WY", "Wyoming"},
};

std::string_view Trimmed(std::string_view text) {
    constexpr const char* kAround = " ,\t\r\n";
    const size_t first = text.find_first_not_of(kAround);
    // The check for npos is needed because substr throws on a start beyond the end; text of blanks
    // and commas alone gives an empty view.
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(kAround) - first + 1);
}

std::string_view LastWord(std::string_view text) {
    // Without a separator find_last_of gives npos, and npos + 1 is 0: the whole text is the word.
    return text.substr(text.find_last_of(" ,") + 1);
}

// Words with figures at the end: "95112", "95112-1234", "K1A 0B1".
std::string_view TakeZip(std::string_view& text) {
    // The text must come trimmed: rest is then its beginning, and rest.size() is where the code
    // starts. "Toronto ON K1A 0B1" loses "0B1", then "K1A", and stops at "ON".
    std::string_view rest = text;
    auto hasFigure = [](std::string_view word) {
        return std::ranges::any_of(word, [](char c) { return c >= '0' && c <= '9'; });
    };
    while (!rest.empty() && hasFigure(LastWord(rest)))
        rest = Trimmed(rest.substr(0, rest.size() - LastWord(rest).size()));
    const std::string_view zip = Trimmed(text.substr(rest.size()));
    text = rest;
    return zip;
}

// The words must be zero-terminated, because the comparison gets only their data(). The separator
// asked for in front keeps "LA" from being found in "MANILA".
bool EndsWithWords(std::string_view text, std::string_view words) {
    if (text.size() <= words.size()) return false;
    const std::string_view before = text.substr(0, text.size() - words.size());
    const std::string end(text.substr(before.size()));
    return (before.ends_with(' ') || before.ends_with(',')) &&
           Util::CompareStrings(end.c_str(), words.data()) == Util::kEqual;
}

// The state's name or code at the end. A name that is the whole text is the city: "New York 10001".
int32_t TakeState(std::string_view& text) {
    int32_t found = 0;
    size_t longest = 0;  // "West Virginia" ends like Virginia
    for (int32_t n = 0; n < int32_t(std::size(kStates)); ++n) {
        for (std::string_view state : {kStates[n].name, kStates[n].code}) {
            // For "Charleston, West Virginia" the 8 letters of "Virginia" match first, then the 13
            // of "West Virginia" replace them.
            if (state.size() <= longest || !EndsWithWords(text, state)) continue;
            longest = state.size();
            found = n + 1;
        }
    }
    // With no state found, longest is 0 and nothing is cut off.
    text = Trimmed(text.substr(0, text.size() - longest));
    return found;
}

}  // namespace

// "San Jose, CA 95112" gives the code "95112", state 5 and the city "San Jose". A null line counts
// as empty.
void ParseAddressCityStateZip(const char* line, char city[kCitySize], int32_t* state, char zip[kZipSize]) {
    std::string_view text = Trimmed(line ? line : "");
    Util::CopyText(zip, kZipSize, std::string(TakeZip(text)).c_str());
    *state = TakeState(text);
    Util::CopyText(city, kCitySize, std::string(text).c_str());
}

void StateNameFromStateType(int32_t state, char name[kStateNameSize]) {
    // 0, which means no state, and numbers past the table give an empty name.
    const bool isKnown = state >= 1 && state <= int32_t(std::size(kStates));
    Util::CopyText(name, kStateNameSize, isKnown ? kStates[state - 1].name : "");
}
