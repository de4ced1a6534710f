#include "host/ground/baseruntime/files.h"

#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <filesystem>

#include "host/ground/baseruntime/text.h"

namespace {

constexpr size_t kLongestName = 200, kLongestEnding = 10;

std::string Setting(const char* variable) {
    const char* value = std::getenv(variable);
    return value ? value : "";
}

// Makes the folder for this user alone; an existing one keeps its rights.
std::string Made(const std::string& folder) {
    std::error_code none;
    std::filesystem::create_directories(std::filesystem::path(folder).parent_path(), none);
    mkdir(folder.c_str(), 0700);
    return folder + "/";
}

}  // namespace

std::string PlainPath(const char* path) {
    std::string plain = path ? path : "";
    std::replace(plain.begin(), plain.end(), '\\', '/');
    return plain;
}

std::string UserSettingsFolder() {
    std::string base = Setting("XDG_CONFIG_HOME");
    if (base.empty()) base = Setting("HOME") + "/.config";
    return Made(base + "/brennick");
}

// Forms and documents of the company that were written there go with the program.
std::string UserTemporaryFolder() {
    static struct Folder {
        std::string path = std::filesystem::temp_directory_path().string() + "/brennick-XXXXXX";
        const bool isMade = mkdtemp(path.data()) != nullptr;
        ~Folder() {
            std::error_code none;
            if (isMade) std::filesystem::remove_all(path, none);
        }
    } folder;
    return folder.isMade ? folder.path + "/" : UserSettingsFolder();
}

Util::TString FileSystem::SanitizePDFFileName(const char* name) {
    std::string clean;
    for (; name && *name; ++name) {
        bool isForbidden =
            static_cast<unsigned char>(*name) < 0x20 || *name == 0x7F || std::strchr("/\\:*?\"<>|", *name);
        if (!isForbidden) clean += *name;
    }
    for (size_t dots; (dots = clean.find("..")) != std::string::npos;) clean.erase(dots, 1);
    clean.erase(0, clean.find_first_not_of(". "));
    if (clean.empty()) clean = "document";
    const size_t dot = clean.rfind('.');
    const bool hasEnding = dot != std::string::npos && clean.size() - dot <= kLongestEnding;
    const std::string ending = hasEnding ? clean.substr(dot) : "";
    char field[kLongestName + 1];
    clean.resize(clean.size() - ending.size());
    Util::CopyText(field, sizeof field - ending.size(), clean.c_str());
    return (field + ending).c_str();
}
