#pragma once
// The invoice window on the desktop, and a person at its keyboard: keys go to the widgets as the system sends
// them.

#include <gtest/gtest.h>

#include <QApplication>
#include <QKeyEvent>
#include <QWidget>

#include "host/ground/base/scriptthread.h"
#include "host/program/desktop/desktop.h"
#include "host/program/desktop/desktopview.h"
#include "tests/desktop/invoiceform.h"

class DesktopTest : public testing::Test {
  protected:
    static void SetUpTestSuite() { ScriptThread::Step(&Desktop::Start); }
    static void TearDownTestSuite() { ScriptThread::Step(&Desktop::Stop); }
    void SetUp() override { form.Open(); }
    void TearDown() override { form.Close(); }

    void Press(int key, Qt::KeyboardModifiers modifiers = Qt::NoModifier, const QString& text = {}) {
        ScriptThread::Step([] { static_cast<DesktopView&>(GetEngineView()).Wait(0); });
        ScriptThread::Step([=] {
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
