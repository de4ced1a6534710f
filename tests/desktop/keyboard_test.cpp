// A person at the keyboard: keys go to the widgets as the system sends them, and the form holds what was
// meant.

#include <gtest/gtest.h>

#include <QApplication>
#include <QKeyEvent>
#include <QWidget>

#include "host/base/scriptthread.h"
#include "host/commonkit/moneytext.h"
#include "host/desktop/desktop.h"
#include "host/screenengine/view.h"
#include "tests/desktop/invoiceform.h"

namespace {

class Keyboard : public testing::Test {
  protected:
    static void SetUpTestSuite() { ScriptThread::Step(&Desktop::Start); }
    static void TearDownTestSuite() { ScriptThread::Step(&Desktop::Stop); }
    void SetUp() override { form.Open(); }
    void TearDown() override { form.Close(); }

    void Press(int key, Qt::KeyboardModifiers modifiers = Qt::NoModifier, const QString& text = {}) {
        ScriptThread::Step([=] {
            QCoreApplication::processEvents();
            QWidget* target = QApplication::activePopupWidget();
            if (!target) target = QApplication::focusWidget();
            ASSERT_TRUE(target) << "nothing has the keyboard";
            for (QEvent::Type type : {QEvent::ShortcutOverride, QEvent::KeyPress, QEvent::KeyRelease}) {
                QKeyEvent event(type, key, modifiers, text);
                QApplication::sendEvent(target, &event);
            }
        });
    }
    void Type(const QString& text) {
        for (QChar c : text) Press(c.toUpper().unicode(), Qt::NoModifier, c);
    }

    InvoiceForm form;
};

TEST_F(Keyboard, FillsFieldsFromTabToTab) {
    Type("Coo");  // completed from the list
    Press(Qt::Key_Tab);
    EXPECT_STREQ(form.customer, "Cooper Interiors");
    Press(Qt::Key_D, Qt::AltModifier);
    Press(Qt::Key_Plus, {}, "+");
    Press(Qt::Key_Plus, {}, "+");
    Press(Qt::Key_Minus, {}, "-");
    Press(Qt::Key_Tab);
    EXPECT_EQ(form.date, CreateDate(16, 12, 2026));
    Type("1044");
    Press(Qt::Key_Backtab, Qt::ShiftModifier);
    EXPECT_STREQ(form.number, "1044");
}

}  // namespace
