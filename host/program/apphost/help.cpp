/*
 * Turns a window's topic into plain text. HelpOn looks the topic up in a text resource, which
 * yields either the answer itself or the heading of a section. ReadSection then takes that section
 * from the Markdown file, which it reads afresh at each call, and Plain strips the marks line by
 * line.
 */
#include "host/program/apphost/help.h"

#include <fstream>
#include <regex>

#include "host/ground/baseruntime/resources.h"

namespace {

constexpr int32_t kTopics = 2111;
constexpr char kInAnyWindow[] = "In every window";

// A line as it reads without its marks.
std::string Plain(std::string line) {
    // The order counts: each pattern works on what the one before left, and the link pattern would
    // otherwise keep a picture's caption.
    static const std::pair<std::regex, const char*> kMarks[] = {
        {std::regex(R"(^!\[.*)"), ""},  // a picture
        {std::regex(R"(^\| (.*) \| (.*) \|$)"), "• $1: $2"},
        {std::regex(R"(^- )"), "• "},
        {std::regex(R"(\[([^\]]*)\]\([^)]*\))"), "$1"},  // a link
        {std::regex(R"(\*|`)"), ""}};
    for (const auto& [mark, read] : kMarks) line = std::regex_replace(line, mark, read);
    return line;
}

// Its heading and all up to the next one; empty: there is none.
std::string ReadSection(const std::string& heading) {
    std::ifstream file(ProgramResourceFolder("../doc/brennick/docs") + "/bookkeeping.md");
    std::vector<std::string> lines;
    for (std::string line; std::getline(file, line);) {
        const bool isHeading = line.starts_with("#");
        if (isHeading && !lines.empty()) break;
        if (isHeading && line.substr(line.find(' ') + 1) == heading) lines.push_back(heading);
        if (isHeading || lines.empty()) continue;
        const std::string plain = Plain(line);
        if (line.starts_with("|--")) {
            // The title row went in as an ordinary entry; only the dashes below it show what it
            // was.
            lines.pop_back();  // the titles of a table
        } else if (!plain.empty() || !lines.back().empty()) {
            lines.push_back(plain);
        }
    }
    std::string text;
    for (const std::string& line : lines) text += line + "\n";
    return text.substr(0, text.find_last_not_of('\n') + 1);
}

}  // namespace

Util::TString HelpOn(const Util::TString& topic) {
    const ResourceNode* topics = FindResource(GetKXWinInstance(), kResTexts, kTopics);
    const std::string answer = topics ? topics->Text(topic, topic) : "";
    // A full stop marks a finished answer; anything else is taken as a heading.
    if (answer.ends_with('.')) return answer.c_str();
    const std::string section = ReadSection(answer);
    return (section.empty() ? ReadSection(kInAnyWindow) : section).c_str();
}
