/*
 * Checks the texts and layouts that come with the program against the code that uses them. The
 * first two tests walk the resources of the program's own module and of one made from the res
 * folder. The help test scans folders for topic names and asks HelpOn about them, and the rest
 * compare chosen host texts and messages with what callers expect. The tests share no fixture, but
 * the first swaps the log sink and has to put it back.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

#include "host/books/commonkit/stringlists.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/resources.h"
#include "host/program/apphost/application.h"
#include "host/program/apphost/help.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "tests/support/places.h"

namespace {

// A file with a mistake is logged and read as empty, so that a whole window would come up without its texts.
TEST(Resources, AreReadable) {
    std::string complaints;
    // The sink goes in before the modules are made, so that complaints from that step are caught
    // as well.
    Util::GetOps()->SetSink([&](const std::string& line) { complaints += line; });
    HINSTANCE modules[] = {GetKXWinInstance(), NewModule("forms", SourcePath("res"))};
    for (HINSTANCE module : modules) {
        // Counts through the resource types by number, so kResTitles must stay the first and
        // kResBars the last of an unbroken run.
        for (int16_t type = kResTitles; type <= kResBars; ++type) {
            for (const ResourceNode* resource : FindAllResources(module, type)) {
                EXPECT_FALSE(resource->children.empty()) << resource->key;
            }
        }
    }
    // The sink holds a reference to complaints, a local, and must be gone before this test
    // returns.
    Util::GetOps()->SetSink(nullptr);
    EXPECT_EQ(complaints, "");
}

bool IsMain(const ResourceNode& button) {
    return button.Text("role") == "main";
}
// Takes the second number of a button's place as its top, so "10 200" gives 200; a button without
// a place counts as 0.
bool StandInOneRow(const ResourceNode& one, const ResourceNode& other) {
    const auto top = [](const ResourceNode& button) {
        int left = 0, top = 0;
        std::istringstream(button.Text("at")) >> left >> top;
        return top;
    };
    // Tops of 200 and 229 are one row, 200 and 230 are two.
    constexpr int kHeight = 30;
    return std::abs(top(one) - top(other)) < kHeight;
}

// Tab goes through a window as its layout does: to OK before Cancel, to Save & Close before Revert.
TEST(Layouts, HaveTheMainButtonBeforeItsNeighbours) {
    int rows = 0;
    for (HINSTANCE module : {GetKXWinInstance(), NewModule("forms", SourcePath("res"))}) {
        for (const ResourceNode* layout : FindAllResources(module, kResLayouts)) {
            std::vector<const ResourceNode*> before;
            for (const ResourceNode& object : layout->children) {
                if (object.Text("type") != "button") continue;
                for (const ResourceNode* other : before) {
                    if (!IsMain(object)) break;
                    // Cancel may not come before a main button even from another row, while other
                    // buttons offend only within the same row. Two main buttons may follow each
                    // other.
                    const bool isPassed = StandInOneRow(*other, object) || other->Number("id") == kObjCancel;
                    EXPECT_FALSE(isPassed && !IsMain(*other))
                        << layout->key << ": " << other->Text("title") << " before " << object.Text("title");
                }
                rows += IsMain(object);
                before.push_back(&object);
            }
        }
    }
    // Counts the main buttons found, so that layouts which failed to load cannot let the test
    // pass.
    EXPECT_GT(rows, 100);
}

// Each topic that a window or a link names leads to something to read.
TEST(Help, HasAnAnswerForEveryTopic) {
    const std::string inAnyWindow = HelpOn("").c_str();
    EXPECT_THAT(inAnyWindow, testing::HasSubstr("take it out of the books: Edit > Void keeps it"));
    EXPECT_THAT(HelpOn("HAP_GEN_JOURNAL").c_str(),
                testing::StartsWith("Make a journal entry\n\nBanking > Make"));
    const std::regex topic("HAP_[A-Z0-9_]+|help \"[^\"]+");
    std::set<std::string> named;
    for (const char* folder : {"src", "res", "host/screen/hostresources/layouts"}) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(SourcePath(folder))) {
            if (!file.is_regular_file()) continue;
            std::ifstream stream(file.path());
            const std::string text(std::istreambuf_iterator<char>(stream), {});
            // Cuts a quoted match down to the words after the quote. A HAP_ name has no quote:
            // find returns npos, adding 1 wraps to 0, and the whole name stays.
            for (std::sregex_iterator found(text.begin(), text.end(), topic), end; found != end; ++found)
                named.insert(found->str().substr(found->str().find('"') + 1));
        }
    }
    EXPECT_GT(named.size(), 100u);
    for (const std::string& name : named) {
        // These are answered by the service for cards, and this one is about every window.
        const bool isOfCards = name.starts_with("HAP_CCARD_ISSUE") || name == "HAP_REFUND_WHY_NOT_AVAIL";
        if (isOfCards || name == "HAP_NO_ITEMS_ASSIGNED_CLASS_MSG") continue;
        const std::string answer = HelpOn(name.c_str()).c_str();
        EXPECT_TRUE(!answer.empty() && answer != inAnyWindow) << name;
    }
}

// The forms format these texts: one placeholder less, and a name or a number is lost; one more, and a crash.
TEST(HostTexts, TakeTheirArguments) {
    struct Case {
        int16_t list;
        int32_t entry;
        std::vector<const char*> placeholders;
    };
    const Case cases[] = {
        {2002, 24, {"%1", "%2"}},
        {2002, 25, {"%1"}},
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
            // Each hit is erased before the next search, so three %s in the table demand three in
            // the text. The ASSERT comes first because erase would throw on npos, and the 2 fits
            // because every placeholder listed is two characters long.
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
    // Without this the comparison above could pass on two empty strings.
    EXPECT_STRNE(text, "");
    EXPECT_STREQ(HostText(kTextsWarnings, 31999), "");
    EXPECT_TRUE(IsTitleText(GetKXWinInstance(), 4900, 1));
    EXPECT_FALSE(IsTitleText(GetKXWinInstance(), 4900, 2));
}

TEST(HostTexts, MessagesHaveTheActionsThatTheirCallersCompare) {
    HostMessageBox unsaved = FindActionMessage(15110);
    // Stops here on a wrong count, since front and back of an empty list are undefined.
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
