// Companion libraries are bound when they are first called, and missed without harm.

#include <gmock/gmock.h>

#include "host/ground/baseruntime/ops.h"
#include "src/framework/deferredfactory.h"
#include "src/framework/usageevents.h"

namespace {

struct Greeter {
    virtual ~Greeter() = default;
    virtual int Greet() = 0;
};
// Counts its own calls, so a 2 at the second call proves that the proxy kept the same object.
struct PoliteGreeter : Greeter {
    int Greet() override { return ++greeted; }
    int greeted = 0;
};
struct Factory : Util::FactoryRegistrar::BaseFactory {
    bool makesNone = false;
    mutable int asked = 0;
    void* Create(Util::ArgumentPacket*) const override {
        ++asked;
        // The pointer travels as void*, so it is turned into a Greeter* first, the type the proxy
        // takes it for.
        return makesNone ? nullptr : static_cast<Greeter*>(new PoliteGreeter);
    }
};

using Proxy = Util::BasicProxyWithDeferredFactory<Greeter>;
constexpr Proxy::Library kLibrary{"Greeter", "Greeter::CTOR()::test", "Greeter.dll"};

// The proxy throws pointers to exceptions that the catcher has to delete. The text is copied into
// the result before the owner goes.
std::string FailureOf(Proxy& proxy) {
    try {
        proxy->Greet();
        return "";
    } catch (std::exception* error) {
        std::unique_ptr<std::exception> owned(error);
        return owned->what();
    }
}

TEST(Companions, AreBoundOnceAndAskedAgainAfterAFailure) {
    Proxy proxy(kLibrary, new Util::ArgumentPacket0P<void>);
    Factory factory;
    EXPECT_EQ(FailureOf(proxy), "Greeter -- Internal Factory Error");
    EXPECT_EQ(FailureOf(proxy), "Greeter -- Internal Factory Error");
    Util::FactoryRegistrar::Register(kLibrary.factoryKey, &factory);
    factory.makesNone = true;
    EXPECT_EQ(FailureOf(proxy), "Greeter -- Invalid output from client Factory method");
    factory.makesNone = false;
    EXPECT_EQ(proxy->Greet(), 1);
    EXPECT_EQ(proxy->Greet(), 2);
    // One call that got null and one that got the greeter. The failures before registration never
    // reached the factory, and the second greeting needed no new object.
    EXPECT_EQ(factory.asked, 2);

    Proxy withoutPacket(kLibrary, nullptr);
    // The missing packet is noticed before the factory is asked, so the count stays at 2.
    EXPECT_EQ(FailureOf(withoutPacket), "Greeter -- Invalid Initialization Argument Packet");
    EXPECT_EQ(factory.asked, 2);
    // The factory is a local of this test, so the registrar must not keep its address.
    Util::FactoryRegistrar::Register(kLibrary.factoryKey, nullptr);
}

TEST(Companions, UsageIsLoggedWhenItCannotBeTracked) {
    std::string log;
    Util::GetOps()->SetSink([&log](const std::string& line) { log += line; });
    Proxy missing(kLibrary, new Util::ArgumentPacket0P<void>);
    // TrackUsage has to catch both kinds: the proxy throws a pointer, the next call throws an
    // object. Either one escaping would end the test here.
    TrackUsage([&] { missing->Greet(); });
    TrackUsage([] { throw std::runtime_error("the log is full"); });
    // The sink refers to the local log and must go before it does.
    Util::GetOps()->SetSink(nullptr);
    EXPECT_THAT(log, testing::HasSubstr("Internal Factory Error"));
    EXPECT_THAT(log, testing::HasSubstr("the log is full"));
}

}  // namespace
