#include <gtest/gtest.h>

#include "host/documents/pageoutput/pageoutput_functionsinterface.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/ground/baseruntime/registries.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/view.h"
#include "host/services/ledgerviews/ledgerviews_functionsinterface.h"
#include "host/services/officelink/officelink_functionsinterface.h"
#include "host/services/usageevents/usageevents_functionsinterface.h"

namespace {

template <class Interface>
Interface* Make(const char* key) {
    const Util::FactoryRegistrar::BaseFactory* factory = Util::FactoryRegistrar::GetFactory(key, "");
    Util::ArgumentPacket0P<void> none;
    return factory ? static_cast<Interface*>(factory->Create(&none)) : nullptr;
}

// Without a factory every call of the forms throws.
TEST(CompanionLibraries, AnswerThoughTheyAreOff) {
    std::unique_ptr<UsageEvents_FunctionsInterface> usage(
        Make<UsageEvents_FunctionsInterface>(kUsageEventsFactory));
    ASSERT_TRUE(usage);
    EXPECT_NE(usage->GetFormTracker()->GetFormName(TVIEW_TRANSFER),
              usage->GetFormTracker()->GetFormName(TVIEW_CHECK));

    std::unique_ptr<PageOutput_FunctionsInterface> print(
        Make<PageOutput_FunctionsInterface>(kPageOutputFactory));
    ASSERT_TRUE(print);

    EXPECT_TRUE(std::unique_ptr<OfficeLink_FunctionsInterface>(
        Make<OfficeLink_FunctionsInterface>(kOfficeLinkFactory)));
}

TEST(CompanionLibraries, SayThatThereIsNoRegister) {
    std::unique_ptr<LedgerViews_FunctionsInterface> registers(
        Make<LedgerViews_FunctionsInterface>(kLedgerViewsFactory));
    ASSERT_TRUE(registers);
    HWND window = nullptr;
    ScriptThread::Step([&] { window = registers->OpenStatementCharges(nullptr); });
    ASSERT_NE(FrontMessageBox(), nullptr);
    EXPECT_STREQ(FrontMessageBox()->text, HostText(kTextsInformation, kInfoNoRegister));
    ScriptThread::Step([] { AnswerMessageBox(FrontMessageBox(), 0); });
    EXPECT_EQ(window, nullptr);
}

TEST(Libraries, AreTablesOfFunctions) {
    using Properties = const char* (*)();
    HMODULE library = LoadLibraryA("managedextensions.DLL");
    ASSERT_NE(library, nullptr);
    EXPECT_EQ(LoadLibraryA("ManagedExtensions.dll"), library);
    EXPECT_EQ(LoadLibraryA("Elsewhere.dll"), nullptr);
    EXPECT_EQ(GetProcAddress(library, "ShowCampaign"), nullptr);

    auto read = [&] {
        return std::string(reinterpret_cast<Properties>(GetProcAddress(library, "GetLoggedInProperties"))());
    };
    EXPECT_NE(read().find("IsUserMMA"), std::string::npos);
    {
        LibraryEntry own(
            "ManagedExtensions.dll", "GetLoggedInProperties", +[]() -> const char* { return "own"; });
        EXPECT_EQ(read(), "own");
    }
    EXPECT_NE(read(), "own");
}

}  // namespace
