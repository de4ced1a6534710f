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
    // The keys have come by the time that the program looks at them, as in a busy moment. `letsGo`: before
    // the next one is pressed.
    void Keys(const QString& text, quint64 gap, bool letsGo = true) {
        Keys(text, std::vector(size_t(text.size()), gap), letsGo);
    }
    void Keys(const QString& text, const std::vector<quint64>& gaps, bool letsGo = true) {
        Wait();
        ScriptThread::Step([=, this] {
            for (qsizetype n = 0; n < text.size(); ++n) {
                const QChar c = text[n];
                const int key = c == '\r' ? int(Qt::Key_Return) : c.unicode();
                m_time += gaps[size_t(n)];
                Send(QEvent::KeyPress, key, c);
                if (letsGo) Send(QEvent::KeyRelease, key, c);
            }
        });
    }
    static void Wait() {
        for (int turn = 0; turn < 10; ++turn)
            ScriptThread::Step([] { static_cast<DesktopView&>(GetEngineView()).Wait(10); });
    }

  private:
    void Send(QEvent::Type type, int key, QChar letter) const {
        QKeyEvent event(type, key, Qt::NoModifier, letter);
        event.setTimestamp(m_time);
        QApplication::sendEvent(QApplication::focusWidget(), &event);
    }

    std::filesystem::path m_folder;
    quint64 m_time = 1000;
};

TEST_F(Scanner, WhatComesAtOnceIsACodeAndTheRestIsTyped) {
    Keys("4001\r", 5);
    Keys("590012", 5);  // a scanner that ends its codes with nothing
    Wait();
    EXPECT_EQ(form.codes, (std::vector<Util::TString>{"4001", "590012"}));
    EXPECT_EQ(form.saves, 0) << "the Enter was the scanner's";
    Keys("590013", 20);  // a slow one
    Wait();
    EXPECT_EQ(form.codes.back(), Util::TString("590013"));

    Keys("77", 20);   // two fingers at once
    Keys("105", 90);  // a fast person
    Wait();
    Press(Qt::Key_Tab);
    EXPECT_STREQ(form.number, "77105");
    EXPECT_EQ(form.codes.size(), 3u);
}

TEST_F(Scanner, IsNobodyWhoRollsHisFingersSitsAtASlowLineOrTypesAName) {
    Keys("1250", 15, false);
    Press(Qt::Key_Tab);
    EXPECT_STREQ(form.number, "1250");
    form.Focus(7);
    Keys("Kern", 20);
    Wait();
    Press(Qt::Key_Tab);
    EXPECT_STREQ(form.number, "Kern");
    form.Focus(7);
    Keys("40025", 25);  // a burst of digits, or a key that types them all
    Wait();
    Press(Qt::Key_Tab);
    EXPECT_STREQ(form.number, "40025");
    // The line is slow for a moment, and then brings several at once.
    for (const std::vector<quint64>& gaps : {std::vector<quint64>{5, 25, 0, 0, 0}, {5, 0, 25, 0, 25}}) {
        form.Focus(7);
        Keys("12500", gaps);
        Wait();
        Press(Qt::Key_Tab);
        EXPECT_STREQ(form.number, "12500");
    }
    form.Focus(7);
    Keys("1975\r", 0);
    Wait();
    EXPECT_STREQ(form.number, "1975");
    EXPECT_EQ(form.saves, 1) << "the Enter was his";
    EXPECT_TRUE(form.codes.empty());
}

}  // namespace
