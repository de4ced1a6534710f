/*
 * Walks the resource directories of the source tree and checks that numbers are unique, first
 * among file names and then inside the files. ForEachResource finds the files and hands their
 * paths to a check, which gathers what it has seen and reports the clashes. The tests read the
 * sources directly and start nothing of the program.
 */
#include <gtest/gtest.h>

#include <boost/property_tree/info_parser.hpp>
#include <filesystem>
#include <map>
#include <set>
#include <string>

#include "tests/support/places.h"

namespace {

namespace fs = std::filesystem;

template <class See>
void ForEachResource(See see) {
    for (const char* module : {"res", "host/screen/hostresources"}) {
        for (const auto& entry : fs::recursive_directory_iterator(SourcePath(module))) {
            if (entry.path().extension() == ".info" || entry.path().extension() == ".png") see(entry.path());
        }
    }
}

// Of two files with one number only one would ever be read.
TEST(ResourceFiles, HaveNumbersOfTheirOwn) {
    std::map<std::string, std::string> files;
    ForEachResource([&](const fs::path& path) {
        const std::string name = path.filename();
        // Directory and number together make the key: texts/12-a.info and texts/12-b.png clash,
        // while layouts/12-a.info does not.
        const std::string id = path.parent_path() / name.substr(0, name.find('-'));
        const auto [first, isNew] = files.emplace(id, name);
        EXPECT_TRUE(isNew) << id << ": " << first->second << " and " << name;
    });
    // A walk that found no files would otherwise pass unnoticed.
    EXPECT_FALSE(files.empty());
}

// Of two texts, objects or columns with one number only the first would ever be found.
TEST(ResourceFiles, NumberWhatTheyHoldOnce) {
    const std::set<std::string> withIds = {"layouts", "footers", "columns"};
    ForEachResource([&](const fs::path& path) {
        const std::string type = path.parent_path().filename();
        if (type != "texts" && !withIds.contains(type)) return;
        boost::property_tree::ptree content;
        read_info(path.string(), content);
        std::set<std::string> numbers;
        for (const auto& [key, entry] : content) {
            // Texts have their number as the key, the other types in an "id" child. An entry
            // without an id yields an empty string and is not compared.
            const std::string number = type == "texts" ? key : entry.get("id", "");
            EXPECT_TRUE(number.empty() || numbers.insert(number).second) << path << ": " << number;
        }
    });
}

}  // namespace
