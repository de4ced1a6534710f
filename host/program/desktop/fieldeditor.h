#pragma once
// The editor that lies over the focused field or cell, so that caret, selection and clipboard work as
// everywhere. It keeps no value: every change goes to the engine at once, and what the engine shows comes
// back.

#include <QLineEdit>
#include <QPlainTextEdit>
#include <QStringList>

#include "host/screen/screenengine/records.h"

class FieldEditor {
  public:
    // Keys go to `keys` first, as an event filter of both editors.
    FieldEditor(QWidget* canvas, QObject* keys);

    // Lies over the object's text in its box. All of a text that the user comes to, or that the engine has
    // put there, is selected, unless the form wants otherwise.
    void Edit(FormObjTag* object, const QRect& box, const QRect& room, int alignment, const QString& text);
    void Close();
    void NoteLeft();   // before the keyboard goes elsewhere
    void NotePlace();  // before a key, or the mouse, writes there
    void SelectAll();

    FormObjTag* Edited() const { return m_object; }  // null: nothing is being edited
    QWidget* Widget() const;                         // the one in use, null when closed
    bool IsWritingDate() const;                      // "-" separates the parts of a date just now

    void DropList();  // or the calendar; nothing for other fields

  private:
    void TakeTyped(QString typed);
    QString Complete(const QString& typed);
    QString NameBeginningWith(const QString& typed);
    void TypeInto(const QString& now, const QString& before, const QString& typed);
    bool Tell(const QString& text);  // the engine; false: may not be changed
    void TakeBack(const QString& text);
    bool IsAllSelected() const;
    int CursorPlace() const;
    void PutCursor(int place);
    void SetText(const QString& text);
    QString Text() const;

    QWidget* m_canvas;
    QObject* m_keys;
    QLineEdit* m_line = nullptr;        // made when first needed, as is the other
    QPlainTextEdit* m_lines = nullptr;  // for texts of several lines
    FormObjTag* m_object = nullptr;
    int64_t m_row = -1;  // of its table: all rows share the editor of a column
    QRect m_box;
    bool m_hasLines = false;
    bool m_isSetting = false;
    bool m_isBeingTaken = false;  // what was typed: the form may ask something first
    bool m_hasTyped = false;
    bool m_isRefused = false;    // what stands there
    bool m_wasSelected = false;  // all of it, when the keyboard went elsewhere
    int m_from = 0, m_to = 0;    // selected, or where the cursor was, as NotePlace saw it
    QString m_before;            // the text before the last change
    QString m_told;              // the engine, of what is being typed: the name that it begins
    QStringList m_entries;
    bool m_knowsEntries = false;
};
