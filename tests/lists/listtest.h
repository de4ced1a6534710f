/*
 * Gives the list tests a company of their own and helpers to fill and watch it. The fixture makes
 * a temporary folder, creates the company in it before a test, closes it afterwards and then
 * removes the folder. MakeAccnt saves accounts into that open company, and Heard writes down the
 * messages that saves and deletions send. Opening and closing run inside ScriptThread::Step.
 */
#pragma once
// A new company in a folder of its own, and what the windows are told about its lists.

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>
#include <string>
#include <vector>

#include "host/books/catalogmodel/lists.h"
#include "host/books/hostservices/session.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/ground/base/scriptthread.h"

struct ListTest : testing::Test {
    std::filesystem::path folder;

    ListTest() {
        // mkdtemp writes its own letters over the six X, so the name has to be an array that may
        // be changed.
        char name[] = "/tmp/lists-XXXXXX";
        folder = mkdtemp(name);
    }
    ~ListTest() override { std::filesystem::remove_all(folder); }

    void SetUp() override {
        ScriptThread::Step([&] { ASSERT_EQ(CreateCompany(Path().c_str()), CompanyOpenResult::kOpened); });
    }
    // gtest calls this before the destructor, so the company is closed before its folder goes.
    void TearDown() override {
        ScriptThread::Step([] { CloseCompany(); });
    }
    void Reopen() {
        ScriptThread::Step([&] {
            CloseCompany();
            ASSERT_EQ(OpenCompany(Path().c_str()), CompanyOpenResult::kOpened);
        });
    }
    std::string Path() const { return folder / "company.brn"; }
};

inline CAccnt MakeAccnt(const char* name, KxEnumerations::AccntTypeType type,
                        const CAccnt& parent = CAccnt()) {
    CAccnt account;
    account.SetName(name);
    account.SetType(type);
    // The default parent is an empty record, which leaves the account at the top level.
    account.SetParentRecNum(parent.GetRecNum());
    EXPECT_TRUE(account.Save()) << name << ": " << std::hex << account.GetSaveResult();
    return account;
}

// What the windows hear while it lives, a text a message: "changed Savings 1>3".
struct Heard : CNotify<CNotifyDataEdListElementForUI> {
    std::vector<std::string> messages;

    void Notify(const CNotifyDataEdListElementForUI* data) override {
        // Deletion is asked first, so a deletion that is also silent still reads "deleted".
        std::string text = data->kind == kEdListDeleted ? "deleted" : data->silent ? "silent" : "changed";
        text += std::string(" ") + data->element->GetName();
        text += " " + std::to_string(data->oldView) + ">" + std::to_string(data->newView);
        if (data->newParent) text += std::string(" below ") + data->newParent->GetName();
        messages.push_back(text);
    }
};
