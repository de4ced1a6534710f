// A scanner and a person at the same keyboard.

#include <filesystem>

#include "host/books/hostservices/session.h"
#include "tests/desktop/desktoptest.h"

namespace {

class Scanner : public DesktopTest {
  protected:
    void SetUp() override {
        ScriptThread::Step([this] {
            char folder[] = "/tmp/scanner-XXXXXX";
            m_folder = mkdtemp(folder);
            ASSERT_EQ(CreateCompany((m_folder / "scanner.brn").c_str()), CompanyOpenResult::kOpened);
        });
        DesktopTest::SetUp();
        FormWinAcceptBarcodes(form.window);
        form.Focus(7);
    }
    void TearDown() override {
        DesktopTest::TearDown();
        ScriptThread::Step([] { CloseCompany(); });
        std::filesystem::remove_all(m_folder);
    }
    // The keys have come by the time that the program looks at them, as in a busy moment.
    void Keys(const QString& text, quint64 gap) {
        Wait();
        ScriptThread::Step([=, this] {
            for (QChar c : text) {
                const int key = c == '\r' ? int(Qt::Key_Return) : c.unicode();
                QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier, c);
                event.setTimestamp(m_time += gap);
                QApplication::sendEvent(QApplication::focusWidget(), &event);
            }
        });
    }
    static void Wait() {
        for (int turn = 0; turn < 10; ++turn)
            ScriptThread::Step([] { static_cast<DesktopView&>(GetEngineView()).Wait(10); });
    }

  private:
    std::filesystem::path m_folder;
    quint64 m_time = 1000;
};

TEST_F(Scanner, WhatComesAtOnceIsACodeAndTheRestIsTyped) {
    Keys("4001\r", 5);
    Keys("590012", 1);  // a scanner that ends its codes with nothing
    Wait();
    EXPECT_EQ(form.codes, (std::vector<Util::TString>{"4001", "590012"}));
    EXPECT_EQ(form.saves, 0) << "the Enter was the scanner's";

    Keys("77", 20);   // two fingers at once
    Keys("105", 90);  // a fast person
    Wait();
    Press(Qt::Key_Tab);
    EXPECT_STREQ(form.number, "77105");
    EXPECT_EQ(form.codes.size(), 2u);
}

}  // namespace
