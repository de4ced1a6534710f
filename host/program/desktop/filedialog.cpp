#include "host/program/desktop/filedialog.h"

#include <QFileDialog>

#include "host/program/desktop/objectview.h"

namespace {

// "Companies (*.brennick)" ends the name of a new file.
QString SuffixOf(const QString& kind) {
    return kind.section("*.", 1, 1).section(')', 0, 0);
}

}  // namespace

void OpenFileDialog(QWidget* owner, OpenMessageBox* box) {
    const bool isNew = box->input != BoxInput::kFile;
    const QString kind = TextOf(box->fileKind);
    auto* dialog = new QFileDialog(owner, TextOf(box->title), QString(), kind);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    dialog->setAcceptMode(isNew ? QFileDialog::AcceptSave : QFileDialog::AcceptOpen);
    dialog->setFileMode(isNew ? QFileDialog::AnyFile : QFileDialog::ExistingFile);
    if (!kind.isEmpty()) dialog->setDefaultSuffix(SuffixOf(kind));
    dialog->setOption(QFileDialog::DontConfirmOverwrite, box->input == BoxInput::kUnusedFile);
    if (isNew) dialog->selectFile(TextOf(box->typed));
    QObject::connect(dialog, &QDialog::finished, dialog, [dialog, box](int result) {
        const QStringList files = dialog->selectedFiles();
        const bool isChosen = result == QDialog::Accepted && !files.isEmpty();
        if (isChosen) box->typed = files.front().toUtf8().constData();
        AnswerMessageBox(box, isChosen ? box->defaultButton : box->cancelButton);
    });
    dialog->open();
}
