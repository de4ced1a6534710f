// Texts of other programs: what can't be meant is refused before it is read.
#include "host/ground/baseruntime/outsidetext.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <boost/property_tree/ptree.hpp>
#include <filesystem>
#include <fstream>

namespace {

using boost::property_tree::ptree;

// The outer object counts as a level too: 99 arrays inside it are still read, while 100 are
// refused with an exception.
TEST(OutsideText, JsonIsReadToADepth) {
    const auto nested = [](size_t depth) {
        // The innermost value is a string holding brackets and an escaped quote. Brackets in a
        // string must not count as depth, and the escaped quote must not end it.
        return "{\"a\":" + std::string(depth, '[') + "\"[[\\\"[[\"" + std::string(depth, ']') + "}";
    };
    ptree tree;
    ReadJson(nested(99), tree);
    // A property tree keeps array elements as children, so taking the first child again and again
    // reaches the string.
    const ptree* inner = &tree.get_child("a");
    while (!inner->empty()) inner = &inner->front().second;
    EXPECT_EQ(inner->data(), "[[\"[[");
    EXPECT_THROW(ReadJson(nested(100), tree), boost::property_tree::ptree_error);
    EXPECT_THROW(ReadJson(std::string(100'000, '['), tree), boost::property_tree::ptree_error);
    const std::string many(100'000, '[');
    ReadJson("{\"memo\":\"" + many + "\"}", tree);
    EXPECT_EQ(tree.get<std::string>("memo"), many);
}

TEST(OutsideText, AFileIsReadToASize) {
    const std::filesystem::path file = testing::TempDir() + "outside-" + std::to_string(getpid());
    std::ofstream(file) << "text";
    EXPECT_EQ(ReadOutsideFile(file), "text");
    // One byte above 16,000,000, without writing the bytes.
    std::filesystem::resize_file(file, 16'000'001);
    EXPECT_EQ(ReadOutsideFile(file), std::nullopt);
    std::filesystem::remove(file);
    EXPECT_EQ(ReadOutsideFile(file), std::nullopt);
    // This device never ends and reports no size, so the limit has to hold while reading as well.
    EXPECT_EQ(ReadOutsideFile("/dev/zero"), std::nullopt);
}

}  // namespace
