#pragma once
// The system's own dialog for a printer. It comes when the settings say [PRINTING] AskOffScreen=1.

#include <gtest/gtest.h>

#include <QApplication>
#include <QPrintDialog>
#include <QPrinter>
#include <QPushButton>
#include <string>

#include "host/ground/base/scriptthread.h"

// Leads to the window in which one says where the form lies on its paper, and comes back after it.
inline void AlignFromPrintDialog() {
    ScriptThread::Step([] {
        for (QWidget* widget : QApplication::topLevelWidgets()) {
            if (!qobject_cast<QPrintDialog*>(widget) || !widget->isVisible()) continue;
            for (auto* button : widget->findChildren<QPushButton*>())
                if (button->text() == "&Align...") return button->click();
        }
    });
}

// Answers its title. Without a file it is cancelled.
inline std::string AnswerPrintDialog(const std::string& file = "", const QPageLayout& paper = {}) {
    std::string title;
    ScriptThread::Step([&] {
        for (QWidget* widget : QApplication::topLevelWidgets()) {
            auto* dialog = qobject_cast<QPrintDialog*>(widget);
            if (!dialog || !dialog->isVisible()) continue;
            title = dialog->windowTitle().toStdString();
            EXPECT_TRUE(dialog->findChild<QWidget*>("gbPrintRange")->isHidden());  // it would do nothing
            if (!file.empty()) dialog->printer()->setOutputFileName(file.c_str());
            if (paper.isValid()) dialog->printer()->setPageLayout(paper);
            dialog->done(file.empty() ? QDialog::Rejected : QDialog::Accepted);
        }
    });
    return title;
}
