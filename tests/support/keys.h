#pragma once
// A person at the keyboard of the desktop: keys go to the widgets as the system sends them.

#include <gtest/gtest.h>

#include <QApplication>
#include <QKeyEvent>
#include <QWidget>

#include "host/ground/base/scriptthread.h"
#include "host/program/desktop/desktopview.h"

inline void Press(int key, Qt::KeyboardModifiers modifiers = Qt::NoModifier, const QString& text = {}) {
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
inline void Type(const QString& text) {
    for (QChar c : text) Press(c.toUpper().unicode(), Qt::NoModifier, c);
}
