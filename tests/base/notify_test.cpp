/*
 * Tests two ways of sending word to all subscribers of a type: notifications, which each of them
 * hears, and requests for approval, which end at the first refusal. Objects subscribe for as long
 * as they live, so the tests create and destroy them, even during a round, and record who was
 * called.
 */
#include "host/ground/base/notify.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>

namespace {

struct Changed {
    int what;
};
struct MayChange {
    int what;
};

struct Window : CNotify<Changed> {
    explicit Window(std::function<void(int)> reaction) : react(std::move(reaction)) {}
    void Notify(const Changed* data) override { react(data->what); }
    std::function<void(int)> react;
};

struct Approver : Approve<MayChange> {
    Approver(int32_t answerCode, int& calls) : answer(answerCode), asked(calls) {}
    Util::Status ApproveRequest(const MayChange*) override { return ++asked, Util::Status(answer); }
    int32_t answer;
    // A reference to the test's counter, so the count can still be read when the approver is gone.
    int& asked;
};

void Tell(int what) {
    const Changed data{what};
    CNotify<Changed>::NotifyAll(&data);
}

// Windows open and close while a change goes round: who is gone is not called, who came waits for the next
// one.
TEST(Notify, SubscribersComeAndGoDuringDelivery) {
    std::string heard;
    std::unique_ptr<Window> closed, opened, itself;
    Tell(0);
    // In round 1 this window destroys "closed" before its turn and creates "opened", which isn't
    // called yet, so only "stays" follows. Round 2 reaches "stays" and then "opened". Resetting
    // itself comes last, because it destroys the very function that is running and its captures.
    itself = std::make_unique<Window>([&](int) {
        heard += "itself ";
        closed.reset();
        opened = std::make_unique<Window>([&](int what) { heard += "opened" + std::to_string(what) + " "; });
        itself.reset();
    });
    closed = std::make_unique<Window>([&](int) { heard += "closed "; });
    Window stays([&](int) { heard += "stays "; });
    Tell(1);
    EXPECT_EQ(heard, "itself stays ");
    Tell(2);
    EXPECT_EQ(heard, "itself stays stays opened2 ");
}

TEST(Notify, TheLastSubscriberMayEndInItsOwnCall) {
    int calls = 0;
    std::unique_ptr<Window> last;
    last = std::make_unique<Window>([&](int) {
        ++calls;
        last.reset();
    });
    Tell(1);
    Tell(2);
    EXPECT_EQ(calls, 1);
}

TEST(Approve, TheFirstRefusalEndsTheRound) {
    const MayChange request{1};
    auto ask = [&] { return Approve<MayChange>::ApproveAll(&request).GetStatusCode(); };
    EXPECT_EQ(ask(), 0);  // nobody to ask

    int first = 0, second = 0, third = 0;
    // A positive answer counts as consent: the round goes on after the 3, and the result at the
    // end is still 0.
    Approver willing(3, first);
    {
        Approver refusing(-7, second), behind(0, third);
        EXPECT_EQ(ask(), -7);
        // They are asked in the order they subscribed: the first agrees, the second refuses with
        // -7, and the third isn't asked.
        EXPECT_EQ(std::tie(first, second, third), std::tuple(1, 1, 0));
    }
    EXPECT_EQ(ask(), 0);
}

}  // namespace
