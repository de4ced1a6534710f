#include <gtest/gtest.h>

#include <filesystem>

#include "host/books/commonkit/stringlists.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/resources.h"
#include "host/program/apphost/application.h"
#include "host/screen/hostresources/hosttexts.h"
#include "tests/support/places.h"

namespace {

// A file with a mistake is logged and read as empty, so that a whole window would come up without its texts.
TEST(Resources, AreReadable) {
    std::string complaints;
    Util::GetOps()->SetSink([&](const std::string& line) { complaints += line; });
    HINSTANCE modules[] = {GetKXWinInstance(), NewModule("forms", SourcePath("res"))};
    for (HINSTANCE module : modules) {
        for (int16_t type = kResTitles; type <= kResBars; ++type) {
            for (const ResourceNode* resource : FindAllResources(module, type)) {
                EXPECT_FALSE(resource->children.empty()) << resource->key;
            }
        }
    }
    Util::GetOps()->SetSink(nullptr);
    EXPECT_EQ(complaints, "");
}

// The forms format these texts: one placeholder less, and a name or a number is lost; one more, and a crash.
TEST(HostTexts, TakeTheirArguments) {
    struct Case {
        int16_t list;
        int32_t entry;
        std::vector<const char*> placeholders;
    };
    const Case cases[] = {
        {2002, 24, {"%s", "%s"}},
        {2002, 25, {"%s"}},
        {2000, 810, {"%1"}},
        {2000, 811, {"%1"}},
        {2003, 2767, {"%s"}},
        {2003, 2963, {"%s"}},
        {2003, 2768, {"%1", "%2"}},
        {2003, 2962, {"%1", "%2"}},
        {2003, 2790, {"%s"}},
        {2003, 2791, {"%s", "%s", "%s"}},
        {2003, 2919, {"%s", "%s", "%s", "%s"}},
        {4500, 52, {"%s"}},
        {4900, 347, {"%1"}},
        {4900, 348, {"%1"}},
        {1600, 1234, {"%1"}},
        {12100, 24, {"%1"}},
        {12100, 48, {"%1", "%2", "%3"}},
        {12100, 123, {"%1", "%2", "%3"}},
        {12100, 128, {"%1", "%2"}},
        {14519, 1, {"%s", "%s"}},
        {14519, 2, {"%s", "%s", "%s"}},
    };
    for (const Case& each : cases) {
        std::string text = HostText(each.list, each.entry).c_str();
        for (const char* placeholder : each.placeholders) {
            size_t place = text.find(placeholder);
            ASSERT_NE(place, std::string::npos) << each.list << "/" << each.entry;
            text.erase(place, 2);
        }
        EXPECT_EQ(text.find('%'), std::string::npos) << each.list << "/" << each.entry;
    }
}

TEST(HostTexts, WarningsAreOneNumbering) {
    char text[256];
    EXPECT_STREQ(GetIndStringC(text, GetKXWinInstance(), 2003, 1032), HostText(kTextsWarnings, 1032));
    EXPECT_STRNE(text, "");
    EXPECT_STREQ(HostText(kTextsWarnings, 31999), "");
    EXPECT_TRUE(IsTitleText(GetKXWinInstance(), 4900, 1));
    EXPECT_FALSE(IsTitleText(GetKXWinInstance(), 4900, 2));
}

TEST(HostTexts, MessagesHaveTheActionsThatTheirCallersCompare) {
    HostMessageBox unsaved = FindActionMessage(15110);
    ASSERT_EQ(unsaved.buttons.size(), 3u);
    EXPECT_EQ(unsaved.buttons.front().answer, 53);
    EXPECT_EQ(unsaved.buttons.back().answer, 55) << "closing the box must not record anything";

    HostMessageBox plain = FindOneTimeMessage(2164);
    ASSERT_EQ(plain.buttons.size(), 1u);
    EXPECT_EQ(plain.buttons[0].answer, 1);
    EXPECT_STREQ(plain.buttons[0].caption, "OK");
    EXPECT_EQ(FindActionMessage(999999).buttons.size(), 1u) << "an unknown message can still be closed";
}

}  // namespace
