#include "host/program/desktop/filedialog.h"

#include <QAbstractItemView>
#include <QDir>
#include <QFileDialog>
#include <QLineEdit>

#include "host/program/desktop/objectview.h"
#include "host/screen/screenengine/messages.h"

namespace {

// Asks about replacing the file that will be written, whose name it completes.
class FileDialog : public QFileDialog {
  public:
    FileDialog(QWidget* owner, const OpenMessageBox& box)
        : QFileDialog(owner, TextOf(box.title), QString(), TextOf(box.fileKind)),
          m_proposed(TextOf(box.typed)) {
        // A slip of the mouse would move a file into the next folder.
        for (auto* list : findChildren<QAbstractItemView*>())
            list->setDragDropMode(QAbstractItemView::NoDragDrop);
    }

    void accept() override {
        if (acceptMode() != AcceptSave) return QFileDialog::accept();
        auto* name = findChild<QLineEdit*>("fileNameEdit");
        // What is chosen in the list counts more than the name: a folder that the typed path has passed, too.
        if (name->hasFocus() || name->text().contains('"'))
            findChild<QAbstractItemView*>("listView")->clearSelection();
        name->setText(name->text().remove('"'));  // of a name with one, Qt takes only what stands behind it
        const bool namesFolder = name->text().startsWith('~') || QFileInfo(directory(), name->text()).isDir();
        const QFileInfo file(selectedFiles().value(0));
        if (!file.isDir() && file.dir().exists()) Complete(*name, file.filePath());
        QFileDialog::accept();
        if (!file.isDir() || !namesFolder) return;
        name->setText(m_proposed);
        name->setFocus();
        name->selectAll();
    }

  private:
    // Qt changes no name that has the keyboard.
    void Complete(QLineEdit& name, const QString& file) {
        const bool hasKeyboard = name.hasFocus();
        name.clearFocus();
        selectFile(TextOf(WithEndingOf(selectedNameFilter().toUtf8(), file.toUtf8().constData())));
        if (hasKeyboard) name.setFocus();
    }

    const QString m_proposed;
};

}  // namespace

void OpenFileDialog(QWidget* owner, OpenMessageBox* box) {
    const bool isNew = box->input != BoxInput::kFile;
    auto* dialog = new FileDialog(owner, *box);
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
