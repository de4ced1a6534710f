#include "host/program/desktop/filedialog.h"

#include <QFileDialog>

#include "host/program/desktop/objectview.h"
#include "host/screen/screenengine/messages.h"

namespace {

// Asks about replacing the file that will be written, whose name it completes.
class FileDialog : public QFileDialog {
  public:
    using QFileDialog::QFileDialog;

    void accept() override {
        const QString file = selectedFiles().value(0);
        if (acceptMode() == AcceptSave && !QFileInfo(file).isDir())
            selectFile(TextOf(WithEndingOf(selectedNameFilter().toUtf8(), file.toUtf8().constData())));
        QFileDialog::accept();
    }
};

}  // namespace

void OpenFileDialog(QWidget* owner, OpenMessageBox* box) {
    const bool isNew = box->input != BoxInput::kFile;
    const QString kind = TextOf(box->fileKind);
    auto* dialog = new FileDialog(owner, TextOf(box->title), QString(), kind);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    dialog->setAcceptMode(isNew ? QFileDialog::AcceptSave : QFileDialog::AcceptOpen);
    dialog->setFileMode(isNew ? QFileDialog::AnyFile : QFileDialog::ExistingFile);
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
