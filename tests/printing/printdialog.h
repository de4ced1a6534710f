#pragma once
// The system's own dialog for a printer. It comes when the settings say [PRINTING] AskOffScreen=1.

#include <QApplication>
#include <QPrintDialog>
#include <QPrinter>
#include <string>

#include "host/ground/base/scriptthread.h"

// Answers its title. Without a file it is cancelled.
inline std::string AnswerPrintDialog(const std::string& file = "") {
    std::string title;
    ScriptThread::Step([&] {
        for (QWidget* widget : QApplication::topLevelWidgets()) {
            auto* dialog = qobject_cast<QPrintDialog*>(widget);
            if (!dialog || !dialog->isVisible()) continue;
            title = dialog->windowTitle().toStdString();
            if (!file.empty()) dialog->printer()->setOutputFileName(file.c_str());
            dialog->done(file.empty() ? QDialog::Rejected : QDialog::Accepted);
        }
    });
    return title;
}
