/*
 * Takes in text from outside under fixed limits: one function loads a whole regular file, the
 * other parses text into a property tree. Size is checked before anything is read or parsed.
 * Nesting is counted in a flat scan first, since the parser goes deeper into the stack with each
 * bracket it enters.
 */
#include "host/ground/baseruntime/outsidetext.h"

#include <boost/property_tree/json_parser.hpp>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace {

constexpr uintmax_t kLargest = 16'000'000;
constexpr int kDeepest = 100;

bool IsTooDeep(const std::string& json) {
    int depth = 0;
    bool isInText = false;
    for (size_t i = 0; i < json.size(); ++i) {
        // A backslash hides the byte after it: in "a\"[" the escaped quote doesn't end the string,
        // so the bracket isn't counted.
        if (isInText && json[i] == '\\') {
            ++i;
        } else if (json[i] == '"') {
            isInText = !isInText;
        } else if (!isInText && (json[i] == '[' || json[i] == '{')) {
            if (++depth > kDeepest) return true;
        } else if (!isInText && (json[i] == ']' || json[i] == '}')) {
            --depth;
        }
    }
    return false;
}

}  // namespace

std::optional<std::string> ReadOutsideFile(const std::string& path) {
    std::error_code error;
    if (!std::filesystem::is_regular_file(path, error)) return std::nullopt;
    if (std::filesystem::file_size(path, error) > kLargest || error) return std::nullopt;
    std::ifstream file(path, std::ios::binary);
    if (!file) return std::nullopt;
    return std::string{std::istreambuf_iterator<char>(file), {}};
}

void ReadJson(const std::string& text, boost::property_tree::ptree& tree) {
    if (text.size() > kLargest || IsTooDeep(text))
        throw boost::property_tree::json_parser_error("too large or too deep", "", 0);
    std::istringstream stream(text);
    boost::property_tree::read_json(stream, tree);
}
