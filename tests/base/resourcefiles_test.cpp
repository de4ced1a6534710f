#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <string>

#include "sourcefolder.h"

namespace {

// Of two files with one number only one would ever be read.
TEST(ResourceFiles, HaveNumbersOfTheirOwn) {
    namespace fs = std::filesystem;
    for (const char* module : {"/res", "/host/hostresources"}) {
        std::map<std::string, std::string> files;
        fs::path folder = std::string(BRENNICK_SOURCE) + module;
        if (!fs::exists(folder)) continue;
        for (const auto& entry : fs::recursive_directory_iterator(folder)) {
            if (entry.path().extension() != ".info") continue;
            std::string name = entry.path().filename();
            std::string id = entry.path().parent_path() / name.substr(0, name.find('-'));
            auto [first, isNew] = files.emplace(id, name);
            EXPECT_TRUE(isNew) << id << ": " << first->second << " and " << name;
        }
    }
}

}  // namespace
