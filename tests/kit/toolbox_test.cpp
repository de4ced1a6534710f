/*
 * Checks small helpers that much else relies on: subscriber lists, switches in ini files, progress
 * display, queued messages, text building, search criteria and file names. Several of them are
 * about calls that change what is being worked on, such as a subscriber that ends the owner of its
 * list or a message that queues another. Shared state is put back after use: the Switches fixture
 * removes its file and environment variable, and the progress test restores the user contact.
 */
#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <memory>
#include <string>
#include <vector>

#include "host/books/commonkit/advisorsite.h"
#include "host/books/commonkit/criteria.h"
#include "host/books/commonkit/progress.h"
#include "host/books/commonkit/stringlists.h"
#include "host/books/commonkit/switches.h"
#include "host/books/commonkit/usercontact.h"
#include "host/books/hostservices/appmsg.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/baseruntime/files.h"
#include "host/ground/baseruntime/inifiles.h"
#include "host/ground/baseruntime/memory.h"
#include "host/ground/baseruntime/registries.h"

namespace {

struct Value {
    CSimpleAdvisorSite site;
};

// Writes its letter into a log shared with the others, so the log shows who was called and in
// which order. The functor points to this object, which must therefore stay in place while it is
// subscribed.
struct Subscriber {
    Subscriber(std::string& log, char letter) : heard(log), name(letter) {}
    // The letter is written first, so a call is on record even if onHear ends the list's owner.
    void Hear() {
        heard += name;
        if (onHear) onHear();
    }
    operator CBFunctor0() { return CBFunctor0(this, &Subscriber::Hear); }
    std::string& heard;
    char name;
    std::function<void()> onHear;
};

TEST(AdvisorSite, CallsMayChangeTheSubscribersAndEndTheOwner) {
    std::string heard;
    Subscriber a(heard, 'a'), b(heard, 'b'), c(heard, 'c');
    auto value = std::make_unique<Value>();
    for (Subscriber* subscriber : {&a, &b, &c}) value->site.Advise(*subscriber);
    value->site.AdviseAllExcept(b);
    EXPECT_EQ(heard, "ac");

    heard.clear();
    // b is removed while the round is already under way, and must not be called any more in that
    // same round.
    a.onHear = [&] { value->site.Unadvise(b); };
    value->site.AdviseAll();
    EXPECT_EQ(heard, "ac");

    Value copy(*value);
    copy.site.AdviseAll();  // a copy begins without subscribers
    heard.clear();
    // The first subscriber destroys the list that is calling it. The round has to stop there
    // without touching the list again, so b and c stay silent.
    a.onHear = [&] { value.reset(); };
    value->site.AdviseAll();
    EXPECT_EQ(heard, "a");
}

// Works on a folder of its own; the switches are read from a file in it.
struct Switches : testing::Test {
    std::string file = UserTemporaryFolder() + "switches.ini";
    Switches() { setenv("BRENNICK_REMOTE", file.c_str(), 1); }
    ~Switches() override {
        std::remove(file.c_str());
        unsetenv("BRENNICK_REMOTE");
    }
    // The stream is a temporary and closes at the end of the statement, so the next reader finds
    // the whole text.
    void Write(const char* text) { std::ofstream(file) << text; }
};

TEST_F(Switches, TheFileDecidesAndSilenceMeansTheDefault) {
    auto isOn = [](const char* section, const char* key) {
        return KillSwitchHelper::IsFeatureEnabled(section, key);
    };
    // Silence does not mean off: each switch has its own default, and the first one is on.
    EXPECT_TRUE(isOn("HideClassColumn", "IsEnabled"));
    EXPECT_FALSE(isOn("MAS", "TxnBasedRefundFeature"));
    EXPECT_FALSE(ACECachedValues::AllowTaxOnPurchases());

    Write(
        "; comment\n[hideclasscolumn]\nISENABLED = 0\n[MAS]\nTxnBasedRefundFeature=true\n"
        "[UTM]\nUTM_AllowTaxOnPurchases=1\n");
    // The new text counts at once, within the same process. Case and blanks around the equals sign
    // do not matter, and both "1" and "true" mean on.
    EXPECT_FALSE(isOn("HideClassColumn", "IsEnabled"));
    EXPECT_TRUE(isOn("MAS", "TxnBasedRefundFeature"));
    EXPECT_TRUE(ACECachedValues::AllowTaxOnPurchases());
}

TEST_F(Switches, NumbersOfAnIniFile) {
    Write("[PERF]\nCACHE=12\n");
    EXPECT_EQ(_UtilGetPrivateProfileInt("perf", "cache", 5, file.c_str()), 12);
    EXPECT_EQ(_UtilGetPrivateProfileInt("perf", "other", 5, file.c_str()), 5);
    // A missing file gives the default just as a missing key does.
    EXPECT_EQ(_UtilGetPrivateProfileInt("perf", "cache", 5, "\\no\\such.ini"), 5);
}

TEST(Progress, OnlyWorkWithAButtonCanBeCancelled) {
    // Static, because the callback captures nothing and can still reach it.
    static std::vector<int32_t> shown;
    const UserContact usual = GetUserContact();
    GetUserContact().progress = [](const char*, int32_t percent, bool) {
        shown.push_back(percent);
        // Asks to stop from 50 percent on. Only the style decides whether that wish is heard.
        return percent < 50;
    };
    for (auto [style, goesOn] : {std::pair(1, true), {9, false}}) {
        shown.clear();
        DoWorking(nullptr, 4, 0, "Working", int16_t(style));
        // The inner work has nine steps but shows none of its own: one step counts as 1 of the
        // outer 4, hence 25 and not 11. The display closes with -1 only when the outer work ends.
        DoWorking(nullptr, 9, 0, "inside", int16_t(style));  // shares the display
        EXPECT_TRUE(Percent(1));
        EndWorking();
        EXPECT_EQ(Percent(1), goesOn);
        EndWorking();
        EXPECT_EQ(shown, (std::vector<int32_t>{0, 25, 50, -1}));
    }
    // The cancelled work is over, and its cancelling must not reach what comes later.
    EXPECT_TRUE(Percent(1));
    GetUserContact() = usual;
}

// Creating a note is what queues it, so nothing here keeps the pointer.
struct Note : AppMsg {
    Note(std::string& text, char letter, bool again) : order(text), name(letter), queuesAnother(again) {}
    void ProcessMsg() override {
        order += name;
        // This one is queued while a runs and has to wait behind b, which was there before.
        if (queuesAnother) new Note(order, 'c', false);
    }
    std::string& order;
    char name;
    bool queuesAnother;
};

TEST(AppMsg, RunsInOrderAfterThePresentEvent) {
    std::string order;
    ScriptThread::Step([&] {
        new Note(order, 'a', true);
        new Note(order, 'b', false);
        order += "event ";
    });
    // The event finishes before the first message runs, and the step returns only when the queue
    // is empty. That gives a, b and then c.
    EXPECT_EQ(order, "event abc");
}

TEST(Texts, ParametersOneByOne) {
    Util::TString text("%1 pays %2 to %1");
    ParamString(text, "Ann");
    // The first call has filled both places of %1, leaving "Ann pays %2 to Ann" for this one.
    ParamString(text, "5.00");
    EXPECT_STREQ(text, "Ann pays 5.00 to Ann");
}

TEST(Texts, Joined) {
    const char* none = nullptr;
    auto joined = [&](char separator) {
        char* block = CatStrings(nullptr, separator, "a", "", "b", none);
        std::string text = block;
        // The block belongs to the memory manager, so the text is copied before it is given back.
        Util::GetMemoryManager()->Free(block);
        return text;
    };
    // With separator 0 the empty text keeps its place between two marks, while a visible separator
    // skips it. The literal is split because b would otherwise be read as a further digit of the
    // hex escape.
    EXPECT_EQ(joined(0),
              "a\x1f\x1f"
              "b");
    EXPECT_EQ(joined('\n'), "a\nb");
}

TEST(Criteria, ACopyHasItsOwnSets) {
    std::unique_ptr<TCritType> criteria(GetTCrit());
    criteria->records = SetCreate(16, 16);
    // The set keeps each number once and in rising order, so 7, 3, 7 gives two elements with 3
    // first.
    for (uint32_t number : {7u, 3u, 7u}) SetAddElem(criteria->records, number);
    TCritType copy(*criteria);
    // Taken out of the original only. If both shared one set, the copy would lose the 3 as well.
    SetRemoveElem(criteria->records, 3);
    EXPECT_EQ(SetGetCount(copy.records), 2);
    EXPECT_EQ(SetGetNth(copy.records, 0), 3u);
    EXPECT_FALSE(SetContains(criteria->records, 3));
}

TEST(Files, ANameCannotLeaveItsFolder) {
    EXPECT_STREQ(FileSystem::SanitizePDFFileName("../..\\etc/Invoice: 12?.pdf"), "etcInvoice 12.pdf");
    // When nothing usable is left, a fixed name stands in, so the result is never empty.
    EXPECT_STREQ(FileSystem::SanitizePDFFileName("../.."), "document");
    const std::string text(500, 'x');
    const auto nameOf = [](const std::string& any) {
        return std::string(FileSystem::SanitizePDFFileName(any.c_str()));
    };
    EXPECT_EQ(nameOf(text), text.substr(0, 200));
    // The limit of 200 includes the ending, which is kept: 196 characters and ".pdf". The dot in
    // "No. " begins no ending, so that name is simply cut at 200.
    EXPECT_EQ(nameOf(text + ".pdf"), text.substr(0, 196) + ".pdf");
    EXPECT_EQ(nameOf("No. " + text), "No. " + text.substr(0, 196));
}

}  // namespace
