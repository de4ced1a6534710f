/*
 * Reads the sources under host/ line by line and checks that each include in quotes names a file
 * on the same floor or a lower one. The order of kFloors is the whole rule: a path's floor is the
 * index of the prefix it begins with.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "tests/support/places.h"

namespace {

namespace fs = std::filesystem;

// From the ground up.
const std::vector<std::string> kFloors = {
    "host/ground/",   "host/books/",   "host/screen/", "host/documents/",
    "host/services/", "host/program/", "src/"};

// "host/books/x.h" gives 1. A path without a floor gives 7, the size of the list, which is above
// every floor, so including such a file from host/ fails too.
size_t FloorOf(const std::string& path) {
    return std::ranges::find_if(kFloors, [&](const std::string& floor) { return path.starts_with(floor); }) -
           kFloors.begin();
}

TEST(Floors, NoFileIncludesFromAbove) {
    const std::string include = "#include \"";
    const fs::path root = fs::canonical(SourcePath(""));
    int includes = 0;
    for (const auto& entry : fs::recursive_directory_iterator(root / "host")) {
        if (entry.path().extension() != ".h" && entry.path().extension() != ".cpp") continue;
        const std::string path = entry.path().lexically_relative(root);
        EXPECT_LT(FloorOf(path), kFloors.size()) << path << " stands on no floor";
        std::ifstream file(entry.path());
        for (std::string line; std::getline(file, line);) {
            if (!line.starts_with(include)) continue;
            ++includes;
            EXPECT_LE(FloorOf(line.substr(include.size())), FloorOf(path)) << path << ": " << line;
        }
    }
    // Keeps the test from passing because it found nothing to read, as with a wrong root.
    EXPECT_GT(includes, 1000);
}

}  // namespace
