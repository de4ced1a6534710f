#pragma once
// A person at the keyboard of the desktop.

#include <gtest/gtest.h>

#include <QApplication>
#include <QKeyEvent>
#include <QWidget>

#include "host/ground/base/scriptthread.h"
#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/inputevents.h"

using InputEvents::Press;

inline void Type(const QString& text) {
    InputEvents::Settle();
    ScriptThread::Step([=] { InputEvents::Type(text); });
}
