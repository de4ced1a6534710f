#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/hostservices/session.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/baltype.h"
#include "host/ground/baseruntime/files.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/conditions.h"

namespace {

std::string g_ran;
HWND g_ranFor;

struct Noted : KXCommand {
    Noted(const char* name, const char* command) : KXCommand(command, "", ""), m_name(name) {}
    int32_t Execute(const CArguments&, const KXCommandMap* map) const override {
        g_ran += m_name;
        g_ranFor = map->GetHWND();
        return kOk;
    }
    std::string m_name;
};

struct Before : KXChainCommand {
    Before(const char* name, const char* command) : KXChainCommand(command), m_name(name) {}
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override {
        g_ran += m_name;
        return KXChainCommand::Execute(arguments, map);
    }
    std::string m_name;
};

class Commands : public testing::Test {
  protected:
    void SetUp() override {
        g_ran.clear();
        g_ranFor = nullptr;
    }
    void TearDown() override {
        KXCommands.Clear();
        FreeHostWindow(window);
    }
    HWND window = NewHostWindow(nullptr, nullptr, nullptr);
    KXCommandMap map{window};
};

TEST_F(Commands, RunInTheFrontWindowFirstAndThenEverywhere) {
    KXCommands.Add(new Noted("global", "kxw:print"));
    KXCommands.Add(new Noted("other", "kxw:transfer"));
    map.Add(new Noted("window", "kxw:print"));

    EXPECT_EQ(ExecuteCommandInCurrentContext("KXW:Print"), kOk);
    EXPECT_EQ(ExecuteCommandInCurrentContext("kxw:transfer?New=1"), kOk);
    EXPECT_EQ(g_ranFor, window) << "a global command must learn for which window it runs";
    EXPECT_EQ(ExecuteCommand("kxw:print"), kOk);
    EXPECT_EQ(g_ran, "windowotherglobal");
    EXPECT_EQ(ExecuteCommand("kxw:unknown"), kErrFailure);
    EXPECT_EQ(GetWindowCommandMap(window), &map);
}

TEST_F(Commands, ChainRunsWhatItCovers) {
    KXCommands.Add(new Noted("global", "kxw:reconcile"));
    map.Add(new Before("first ", "kxw:reconcile"));
    map.Add(new Before("second ", "kxw:reconcile"));
    EXPECT_EQ(ExecuteCommandInCurrentContext("kxw:reconcile"), kOk);
    EXPECT_EQ(g_ran, "second first global");

    map.Add(new Before("alone ", "kxw:find"));
    EXPECT_EQ(ExecuteCommandInCurrentContext("kxw:find"), kErrFailure);
}

TEST_F(Commands, MayEmptyTheMapInWhichTheyStand) {
    struct Emptying : KXCommand {
        explicit Emptying(KXCommandMap* own)
            : KXCommand("kxw:new", "", ""), m_map(own), m_text("still here") {}
        int32_t Execute(const CArguments&, const KXCommandMap*) const override {
            m_map->Clear();
            g_ran = m_text;
            return kOk;
        }
        KXCommandMap* m_map;
        std::string m_text;
    };
    map.Add(new Emptying(&map));
    EXPECT_EQ(ExecuteCommandInContext(&map, "kxw:new"), kOk);
    EXPECT_EQ(g_ran, "still here");
    EXPECT_FALSE(map.Exists("kxw:new"));
}

TEST_F(Commands, AreNotRunWhileConstricted) {
    struct Closed : Noted {
        Closed() : Noted("closed", "kxw:closed") {}
        bool IsConstricted(AConstrictorDomain, Util::TString*, bool) const override { return true; }
    };
    KXCommands.Add(new Closed);
    EXPECT_EQ(ExecuteCommand("kxw:closed"), kErrFailure);
    EXPECT_EQ(g_ran, "");
}

// The definition of a window's command stands among those of its window.
TEST(CommandDefinitions, AreFoundByName) {
    std::string folder = UserTemporaryFolder() + "definitions";
    std::filesystem::create_directories(folder + "/commands");
    std::ofstream(folder + "/commands/transfer.info")
        << "transfer { command \"kxw:transfer\" }\n"
           "transfer_next { command \"kxw:next\" tooltip \"Open the next one\" caption \"&Next\" }\n";
    HINSTANCE module = NewModule("definitions", folder.c_str());
    KXGenericCommand next(module, "TRANSFER_NEXT", {}), unknown(module, "transfer_jump", {});
    EXPECT_TRUE(next.IsCalled("kxw:next"));
    EXPECT_TRUE(next.IsCalled("transfer_next"));
    EXPECT_STREQ(next.VisibleName(), "&Next");
    EXPECT_STREQ(next.Tooltip(), "Open the next one");
    EXPECT_TRUE(unknown.IsCalled("kxw:transfer_jump"));
}

TEST(Arguments, AreReadFromTextAndConverted) {
    CCommandAndArgs command(
        "kxw:edittxn?RecNum=42&Name=A%26B%20Ltd&new=True&Amount=1,250.50&RecNum=43&broken&Rate=5%");
    const CArguments& arguments = command.GetArguments();
    EXPECT_EQ(command.GetCommand(), "kxw:edittxn");

    int32_t number = 0;
    EXPECT_TRUE(arguments.GetInt("recnum", number));
    EXPECT_EQ(number, 43);
    Util::TString text;
    EXPECT_TRUE(arguments.GetString("Name", text));
    EXPECT_STREQ(text, "A&B Ltd");
    EXPECT_TRUE(arguments.GetString("Rate", text));
    EXPECT_STREQ(text, "5%");
    bool isNew = false;
    EXPECT_TRUE(arguments.GetBool("New", isNew));
    EXPECT_TRUE(isNew);
    BalType amount;
    EXPECT_TRUE(arguments.GetAmount("Amount", amount));
    EXPECT_EQ(amount, BalCreate(kBalPositive, 1250, 50));

    EXPECT_FALSE(arguments.GetInt("Name", number));
    EXPECT_FALSE(arguments.GetAmount("Name", amount));
    EXPECT_FALSE(arguments.GetBool("broken", isNew));
    EXPECT_EQ(number, 43);
}

TEST(Arguments, HoldRecordsOfTheLists) {
    std::string path = UserTemporaryFolder() + "arguments.company";
    ASSERT_EQ(CreateCompany(path.c_str()), CompanyOpenResult::kOpened);
    CClass sales, found;
    sales.SetName("Sales");
    ASSERT_TRUE(sales.Save());

    CArguments arguments;
    arguments.PutEdListElem("Class", sales);
    EXPECT_TRUE(arguments.GetEdListElem("Class", found));
    EXPECT_STREQ(found.GetName(), "Sales");
    CTerm ofAnotherList;
    EXPECT_FALSE(arguments.GetEdListElem("Class", ofAnotherList));
    int32_t recNum = 0;
    EXPECT_TRUE(arguments.GetInt("Class", recNum));

    CClass fromText;
    EXPECT_TRUE(CArguments(("Class=" + std::to_string(recNum)).c_str()).GetEdListElem("Class", fromText));
    EXPECT_EQ(fromText, sales);
    ScriptThread::Step([] { EXPECT_TRUE(CloseCompany()); });
}

TEST(Conditions, AreSetByWhoMadeThem) {
    AConstrictorManager* manager = GetKXConstrictorManager();
    int32_t owner = 0;
    manager->CreateConstrictor("HasRegister", "has a register", "has none", &owner);
    EXPECT_FALSE(manager->IsSet("HasRegister"));
    manager->SetConstrictor("HasRegister", owner + 1, true);
    EXPECT_FALSE(manager->IsSet("HasRegister"));
    manager->SetConstrictor("HasRegister", owner, true);
    EXPECT_TRUE(manager->IsSet("HasRegister"));
}

}  // namespace
