#pragma once
// The whole sample company on the desktop.

#include "host/books/hostservices/session.h"
#include "host/ground/base/scriptthread.h"
#include "host/program/apphost/samplecompany.h"
#include "host/program/desktop/desktop.h"
#include "host/screen/screenengine/view.h"
#include "host/services/carddesk/cardreader.h"
#include "tests/support/salestest.h"

struct LookTest : SalesTest {
    static void SetUpTestSuite() { ScriptThread::Step(&Desktop::Start); }
    static void TearDownTestSuite() { ScriptThread::Step(&Desktop::Stop); }

    void OpenWholeSample() {
        ScriptThread::Step([this] {
            ASSERT_TRUE(CloseCompany());
            ASSERT_EQ(MakeSampleCompany(PathOf("whole.brn").c_str()), CompanyOpenResult::kOpened);
        });
    }

    static void DismissMessages() {
        while (OpenMessageBox* box = FrontMessageBox())
            ScriptThread::Step([box] { AnswerMessageBox(box, box->cancelButton); });
    }
};
