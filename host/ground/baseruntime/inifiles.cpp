#include "host/ground/baseruntime/inifiles.h"

#include <sys/stat.h>

#include <cstdlib>
#include <fstream>
#include <map>
#include <mutex>
#include <string>

#include "host/ground/baseruntime/files.h"

namespace {

struct IniFile {
    int64_t version = -1;
    std::map<std::string, std::string> values;  // by "section" NUL "key", both in lower case
};

std::string Trimmed(const std::string& text) {
    size_t first = text.find_first_not_of(" \t\r");
    return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(" \t\r") - first + 1);
}

std::string Name(std::string section, const std::string& key) {
    section += '\0';
    section += key;
    for (char& c : section) {
        if (c >= 'A' && c <= 'Z') c = char(c + 32);
    }
    return section;
}

void Read(const std::string& path, IniFile& file) {
    file.values.clear();
    std::ifstream stream(path);
    std::string line, section;
    while (std::getline(stream, line)) {
        line = Trimmed(line);
        size_t equals = line.find('=');
        if (line.empty() || line[0] == ';' || line[0] == '#') continue;
        if (line.front() == '[' && line.back() == ']') {
            section = Trimmed(line.substr(1, line.size() - 2));
        } else if (equals != std::string::npos) {
            file.values.emplace(Name(section, Trimmed(line.substr(0, equals))),
                                Trimmed(line.substr(equals + 1)));
        }
    }
}

// Nanoseconds of the last change; 0 for a file that isn't there.
int64_t VersionOf(const std::string& path) {
    struct stat state {};
    if (stat(path.c_str(), &state) != 0) return 0;
    return int64_t(state.st_mtim.tv_sec) * 1'000'000'000 + state.st_mtim.tv_nsec;
}

}  // namespace

const char* GetKXDataIniFileName() {
    static const std::string name = UserSettingsFolder() + "brennick.ini";
    return name.c_str();
}
const char* GetKXDebugIniFileName() {
    static const std::string name = UserSettingsFolder() + "debug.ini";
    return name.c_str();
}

bool FindIniValue(const char* section, const char* key, const char* file, Util::TString& value) {
    static std::mutex guard;
    static std::map<std::string, IniFile> files;
    std::lock_guard lock(guard);
    std::string path = PlainPath(file);
    IniFile& ini = files[path];
    if (int64_t version = VersionOf(path); version != ini.version) {
        Read(path, ini);
        ini.version = version;
    }
    auto found = ini.values.find(Name(section, key));
    if (found == ini.values.end()) return false;
    value = found->second.c_str();
    return true;
}

int32_t _UtilGetPrivateProfileInt(const char* section, const char* key, int32_t defaultValue,
                                  const char* file) {
    Util::TString value;
    return FindIniValue(section, key, file, value) ? int32_t(std::strtol(value, nullptr, 10)) : defaultValue;
}

Util::TString _UtilGetPrivateProfileString(const char* section, const char* key, const char* defaultValue,
                                           const char* file) {
    Util::TString value(defaultValue);
    FindIniValue(section, key, file, value);
    return value;
}
