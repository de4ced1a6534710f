/*
 * Keeps name=value lines in one text file of the user's settings folder and holds nothing in
 * memory between calls. Reading parses the whole file into a map; storing does the same, replaces
 * one entry and writes everything out again. Numbers are stored as text.
 */
#include "host/books/settingsstore/uservalues.h"

#include <charconv>
#include <cstdio>
#include <fstream>
#include <map>
#include <string>

#include "host/ground/baseruntime/files.h"
#include "host/ground/baseruntime/text.h"

namespace {

using Values = std::map<std::string, std::string>;

std::string FileName() {
    return UserSettingsFolder() + "uservalues";
}

Values ReadAll() {
    Values values;
    std::ifstream file(FileName());
    for (std::string line; std::getline(file, line);) {
        const size_t equals = line.find('=');
        // The first '=' divides, so a value may contain more of them: "a=b=c" gives "b=c" under
        // "a".
        if (equals != std::string::npos) values[line.substr(0, equals)] = line.substr(equals + 1);
    }
    return values;
}

// The file is there whole, as before or as it is now.
bool WriteAll(const Values& values) {
    const std::string fresh = FileName() + ".new";
    std::ofstream file(fresh);
    for (const auto& [name, value] : values) file << name << '=' << value << '\n';
    // Closing flushes, so the check below also sees a write that fails only now, before the old
    // file is replaced.
    file.close();
    return file && std::rename(fresh.c_str(), FileName().c_str()) == 0;
}

}  // namespace

HRESULT UserValues::GetValue(const char* name, Util::TString& value) const {
    const Values values = ReadAll();
    const auto found = values.find(name);
    if (found == values.end()) return kErrFailure;
    value = found->second.c_str();
    return kOk;
}
HRESULT UserValues::GetValue(const char* name, int32_t& value) const {
    Util::TString text;
    if (FAILED(GetValue(name, text))) return kErrFailure;
    const char* end = text.c_str() + text.GetLength();
    const auto read = std::from_chars(text.c_str(), end, value);
    // The number must fill the text: "12x" stops before the end and fails, as do an empty text and
    // a number beyond int32_t.
    return read.ec == std::errc() && read.ptr == end ? kOk : kErrFailure;
}

HRESULT UserValues::SetValue(const char* name, const Util::TString& value) {
    // A line break would end the value early at the next read.
    if (std::string(value.c_str()).find('\n') != std::string::npos) return kErrBadArgument;
    Values values = ReadAll();
    values[name] = value.c_str();
    return WriteAll(values) ? kOk : kErrFailure;
}
HRESULT UserValues::SetValue(const char* name, int32_t value) {
    return SetValue(name, Util::TString(std::to_string(value).c_str()));
}
