#pragma once
// The whole sample company on the desktop.

#include <QSettings>
#include <set>

#include "host/books/hostservices/session.h"
#include "host/ground/base/scriptthread.h"
#include "host/program/apphost/samplecompany.h"
#include "host/program/desktop/desktop.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/view.h"
#include "host/services/carddesk/cardreader.h"
#include "tests/support/salestest.h"

struct LookTest : SalesTest {
    static void SetUpTestSuite() { ScriptThread::Step(&Desktop::Start); }
    static void TearDownTestSuite() { ScriptThread::Step(&Desktop::Stop); }

    void SetUp() override {
        SalesTest::SetUp();
        // How the test before has left its windows: Qt remembers it until it sees that the file has gone.
        ScriptThread::Step(
            [] { QSettings(QSettings::IniFormat, QSettings::UserScope, "brennick", "windows").sync(); });
    }

    void OpenWholeSample() {
        ScriptThread::Step([this] {
            ASSERT_TRUE(CloseCompany());
            ASSERT_EQ(MakeSampleCompany(PathOf("whole.brn").c_str()), CompanyOpenResult::kOpened);
        });
    }

    // The entries of the menu bar that open windows.
    static std::vector<MenuLine> Openers() {
        const std::set<std::string> others{"kxw:new_company", "kxw:open_company", "kxw:close_company",
                                           "kxw:exit"};
        std::vector<MenuLine> lines;
        ScriptThread::Step([&] {
            PrepareMenu(nullptr);
            for (HMENU menu : GetMenuBar()) {
                for (const MenuLine& line : menu->lines) {
                    if (!line.command.IsEmpty() && !others.contains(line.command.c_str()))
                        lines.push_back(line);
                }
            }
        });
        return lines;
    }

    static void DismissMessages() {
        while (OpenMessageBox* box = FrontMessageBox())
            ScriptThread::Step([box] { AnswerMessageBox(box, box->cancelButton); });
    }
};
