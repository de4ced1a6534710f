#pragma once
// The list that drops down from a field. The field keeps the typing: whatever the list has no use for goes
// there, and the list marks the entry that begins with what is typed.

#include <QListView>
#include <QStringList>
#include <functional>

#include "host/screen/screenengine/records.h"

class DropList : public QListView {
  public:
    using Chosen = std::function<void(int entry)>;

    // Below the field's rectangle on the screen, or above it when there is no room. Closes by itself.
    static void Open(QWidget* typing, const QRect& field, const QStringList& entries, const DropShape& shape,
                     const QString& typed, Chosen chosen);

  protected:
    bool event(QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

  private:
    DropList(QWidget* typing, const QStringList& entries, const DropShape& shape, Chosen chosen);
    void Place(const QRect& field);
    void Mark(const QString& typed);
    void ChooseMarked();

    QWidget* m_typing;
    QStringList m_entries;
    DropShape m_shape;
    Chosen m_chosen;
};

// The entry of that name, else the first that begins so, whatever the letter case; -1 none. "< Add New >" and
// separators are no answer.
int EntryBeginningWith(const QStringList& entries, const QString& text);
QString EntryName(const QString& entry);  // its first column
