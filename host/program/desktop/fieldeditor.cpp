#include "host/program/desktop/fieldeditor.h"

#include <QMenu>
#include <QPointer>
#include <QSignalBlocker>
#include <algorithm>
#include <utility>

#include "host/ground/base/messageloop.h"
#include "host/program/desktop/datepanel.h"
#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/droplist.h"
#include "host/program/desktop/fieldtraits.h"
#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/scannerkeys.h"
#include "host/screen/screenengine/boundvalue.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/messagecount.h"
#include "host/screen/screenengine/typing.h"

namespace {

// What Qt keeps free around the text of its editors; the painter's text must not jump when the editor comes.
constexpr int kLineMargin = 2, kPlainMargin = 0;

QStringList TextsOf(const std::vector<Util::TString>& entries) {
    QStringList texts;
    for (const Util::TString& entry : entries) texts.append(TextOf(entry));
    return texts;
}

int MostCharacters(const FormObjTag& object) {
    constexpr int kAny = 32767;
    const int32_t most = object.value ? object.value->GetMostCharacters() : 0;
    return most > 0 ? most : kAny;
}

// While a letter brings a question, those behind it go there, or nowhere. One that is no part of a figure or
// date answers.
class LostLetters {
  public:
    explicit LostLetters(const FormObjTag& field)
        : m_ofFigure(TraitsOf(field).isFigure || TraitsOf(field).dropsCalendar) {}

    bool AreAny() const {
        const bool isAsked = CountMessageBoxes() != m_messages;
        return CountLost() != m_lost || (isAsked && ScannerKeys::AreMoreWaiting());
    }

  private:
    int CountLost() const { return static_cast<DesktopView&>(GetEngineView()).Input().CountLost(m_ofFigure); }

    const bool m_ofFigure;
    const int m_lost = CountLost();
    const uint64_t m_messages = CountMessageBoxes();
};

// As a keyboard writes it, so that a pasted name is found: other programs put accents beside their letters,
// and blanks and marks of direction that nobody can tell or see. What is pasted from a sheet ends with a line
// break, or has one between two cells.
QString AsTyped(QString text, const FormObjTag& field) {
    const bool isFigure = TraitsOf(field).isFigure;  // whose cells stay parted: 10 and 200 are no 10 200
    // Texts in a table may, but not names and numbers of a list.
    const bool mayHaveLines = IsCell(field) && !TraitsOf(field.kind).dropsList;
    if (text.contains('\n') && !isFigure && !mayHaveLines) text = text.trimmed().replace('\n', ' ');
    QString plain;
    for (const QChar letter : text.normalized(QString::NormalizationForm_C)) {
        const bool joins =
            letter == QChar(0x200c) || letter == QChar(0x200d);  // or parts letters, as in Persian
        if (letter.category() == QChar::Other_Format && !joins) continue;
        const bool isPlain = !letter.isSpace() || letter == '\n' || (letter == '\t' && isFigure);
        plain += isPlain ? letter : QChar(' ');
    }
    return plain;
}

// What is chosen there may bring a question. Qt's own way would delete the menu while that is open.
template <class Editor>
void GiveMenu(Editor* editor) {
    editor->setContextMenuPolicy(Qt::CustomContextMenu);
    QObject::connect(editor, &Editor::customContextMenuRequested, [editor](const QPoint& place) {
        const QPointer<QMenu> menu = editor->createStandardContextMenu();
        menu->popup(editor->mapToGlobal(place));
        MessageLoop::RunUntil([&menu] { return !menu || !menu->isVisible(); });
        delete menu;
    });
}

}  // namespace

FieldEditor::FieldEditor(QWidget* canvas, QObject* keys) : m_canvas(canvas), m_keys(keys) {}

QWidget* FieldEditor::Widget() const {
    if (!m_object) return nullptr;
    return m_hasLines ? static_cast<QWidget*>(m_lines) : m_line;
}

void FieldEditor::Edit(FormObjTag* object, const QRect& box, const QRect& room, int alignment,
                       const QString& text) {
    m_box = box;
    const int64_t row = IsCell(*object) ? object->table->currentRow : -1;
    // A row in which somebody is typing may move, because others change those above it.
    const bool isOtherRow = std::exchange(m_row, row) != row && !object->isTyping;
    const bool isNew = object != m_object || isOtherRow;
    if (isNew) {
        Close();
        m_object = object;
        m_hasLines = TraitsOf(*object).hasLines;
        m_hasTyped = m_knowsEntries = false;
    }
    if (m_hasLines && !m_lines) {
        m_lines = Look::NewTextEditor(m_canvas);
        m_lines->installEventFilter(m_keys);
        GiveMenu(m_lines);
        QObject::connect(m_lines, &QPlainTextEdit::textChanged, [this] {
            if (!m_isSetting) TakeTyped(m_lines->toPlainText());
        });
    }
    if (!m_hasLines && !m_line) {
        m_line = Look::NewLineEditor(m_canvas);
        m_line->installEventFilter(m_keys);
        GiveMenu(m_line);
        QObject::connect(m_line, &QLineEdit::textEdited, [this](const QString& typed) {
            if (!m_object) return;
            const QString plain = AsTyped(typed, *m_object);
            if (plain != typed) {
                const int cursor = int(AsTyped(typed.left(CursorPlace()), *m_object).size());
                m_line->setText(plain);
                PutCursor(cursor);
            }
            TakeTyped(m_line->text());
        });
    }
    int margin = m_hasLines ? kPlainMargin : kLineMargin;
    Widget()->setFont(Look::Font(FaceOf(*object)));
    Widget()->setGeometry(room.adjusted(-margin, 0, margin, 0));
    if (!m_hasLines)
        m_line->setAlignment(Qt::Alignment(alignment & Qt::AlignHorizontal_Mask) | Qt::AlignVCenter);
    if (!m_hasLines)
        m_line->setEchoMode(RoleOf(*object) == Role::kSecret ? QLineEdit::Password : QLineEdit::Normal);
    if (isNew && !m_hasLines) m_line->setMaxLength(MostCharacters(*object));
    // Not what the user has typed. While he is asked about his first letter it stays, for the next to follow
    // it.
    const QString known = object->isTyping && !isNew ? m_told : Text();
    const bool isOther = (isNew || !m_isBeingTaken) && text != known;
    const bool goesOn = HasNews(object) && !isNew && !IsAllSelected();
    const int behind = int(Text().size()) - CursorPlace();
    if (isOther) SetText(text);
    if (isOther && goesOn) PutCursor(int(text.size()) - behind);
    // A click on the form has taken the keyboard, but the field could not be left, or need not.
    const bool comesBack = !isNew && m_canvas->hasFocus();
    if (isNew) Widget()->show();
    if (isNew || comesBack) Widget()->setFocus();
    const bool isRefused = object->flags & kObjRefusedBefore;
    const bool isToBeReplaced = (isRefused && (comesBack || !m_isRefused)) || (comesBack && m_wasSelected);
    m_isRefused = isRefused;
    if (isToBeReplaced || ((isNew || (isOther && !goesOn)) && object->manager->window->selectsText))
        SelectAll();
}

void FieldEditor::Close() {
    if (QWidget* widget = Widget()) widget->hide();
    m_object = nullptr;
}

// An editor of one line forgets then what was selected, and the next key would be added to the old text.
void FieldEditor::NoteLeft() {
    m_wasSelected = m_line && m_line->hasSelectedText() && m_line->selectedText() == m_line->text();
}

void FieldEditor::NotePlace() {
    m_from = m_to = CursorPlace();
    if (m_hasLines) {
        m_from = m_lines->textCursor().selectionStart();
        m_to = m_lines->textCursor().selectionEnd();
    } else if (m_line->hasSelectedText()) {
        m_from = m_line->selectionStart();
        m_to = m_line->selectionEnd();
    }
}

QString FieldEditor::Text() const {
    return m_hasLines ? m_lines->toPlainText() : m_line->text();
}

void FieldEditor::SelectAll() {
    m_hasLines ? m_lines->selectAll() : m_line->selectAll();
}

bool FieldEditor::IsAllSelected() const {
    const QString selected = m_hasLines ? m_lines->textCursor().selectedText() : m_line->selectedText();
    return selected.size() == Text().size();
}

int FieldEditor::CursorPlace() const {
    return m_hasLines ? m_lines->textCursor().position() : m_line->cursorPosition();
}

void FieldEditor::PutCursor(int place) {
    place = std::clamp(place, 0, int(Text().size()));
    if (!m_hasLines) return m_line->setCursorPosition(place);
    QTextCursor cursor = m_lines->textCursor();
    cursor.setPosition(place);
    m_lines->setTextCursor(cursor);
}

void FieldEditor::SetText(const QString& text) {
    m_isSetting = true;
    m_hasLines ? m_lines->setPlainText(text) : m_line->setText(text);
    m_isSetting = false;
    m_before = m_told = text;
    m_hasTyped = false;
}

bool FieldEditor::Tell(const QString& text) {
    m_told = text;
    m_isBeingTaken = true;
    const QByteArray utf8 = text.toUtf8();
    const bool isTaken =
        IsCell(*m_object) ? Input::TypeCell(m_object->table, utf8) : Input::Type(m_object, utf8);
    m_isBeingTaken = false;
    return isTaken;
}

// The user typed or deleted something. Keys that were held back may come when the field is gone.
void FieldEditor::TakeTyped(QString typed) {
    FormObjTag* object = m_object;
    if (!object) return;
    const bool isFirstLetter = !m_hasTyped;
    const QString before = m_before, whole = m_told;
    const QString told = Complete(typed);
    m_before = typed;
    m_hasTyped = true;
    const bool isBegun = !isFirstLetter && object->isTyping;  // and not stored since
    const LostLetters lost(*object);
    const bool isTaken = Tell(told);
    if (isTaken && m_object == object && !isBegun && lost.AreAny())
        return TakeBack(HasNews(object) ? TextOf(object->shown) : whole);
    if (isTaken && m_object == object && isFirstLetter && HasNews(object) && TextOf(object->shown) != before)
        return TypeInto(TextOf(object->shown), before, typed);
    if (isTaken || m_object != object) return;
    SetText(ShownText(*object));
    if (isFirstLetter && object->manager->window->selectsText) SelectAll();
}

// The field has its old text again, as it was before the key, and all of the new one can be typed.
void FieldEditor::TakeBack(const QString& text) {
    SetText(text);
    const int from = std::min(m_from, int(text.size())), to = std::min(m_to, int(text.size()));
    if (m_hasLines) {
        QTextCursor cursor = m_lines->textCursor();
        cursor.setPosition(from);
        cursor.setPosition(to, QTextCursor::KeepAnchor);
        m_lines->setTextCursor(cursor);
    } else {
        m_line->setSelection(from, to - from);
    }
    Tell(text);
}

// Somebody else has changed the text since it was shown: what the first key did to the old one, it does to
// the new one, as far from its end. Who replaces the text means that.
void FieldEditor::TypeInto(const QString& now, const QString& before, const QString& typed) {
    const QString left = typed.left(CursorPlace()), right = typed.mid(CursorPlace());
    const int added = std::max(int(typed.size() - before.size()), 0);
    const int removed = std::max(int(before.size() - typed.size()), 0);
    if (typed.isEmpty() || !before.startsWith(left.chopped(added)) || !before.endsWith(right)) return;
    const QString begin = now.left(now.size() - right.size() - removed) + left.right(added);
    SetText(begin + now.right(right.size()));
    PutCursor(int(begin.size()));
    TakeTyped(Text());
}

// What was typed at the end of a list field is completed to the first entry that begins so, which is the
// answer. The part that was not typed stays selected, so that typing on replaces it; the other one stays as
// it was typed, for it may begin a new name. A blank before it is no part of it.
QString FieldEditor::Complete(const QString& typed) {
    const bool isFirstLetter =
        !m_hasTyped && typed.size() == 1;  // also the one with which the old text began
    bool isLonger = isFirstLetter || typed.size() > m_before.size() || !m_before.startsWith(typed);
    if (m_hasLines || !isLonger || m_line->isRedoAvailable() || TraitsOf(*m_object).isFigure ||
        m_line->cursorPosition() != typed.size() || !TraitsOf(*m_object).dropsList) {
        return typed;
    }
    const auto begin = std::ranges::find_if_not(typed, [](QChar letter) { return letter.isSpace(); });
    const QString name(begin, typed.end() - begin);
    const QString whole = name.isEmpty() ? name : NameBeginningWith(name);
    if (whole.isEmpty()) return typed;
    const QSignalBlocker quiet(m_line);  // nobody has typed it, but Ctrl+Z takes it back
    m_line->insert(whole.mid(name.size()));
    m_line->setSelection(int(m_line->text().size()), int(name.size() - whole.size()));
    return whole;
}

// Empty: there is none.
QString FieldEditor::NameBeginningWith(const QString& typed) {
    if (const auto name = Input::CompletedName(m_object, typed.toUtf8())) return TextOf(*name);
    if (!m_knowsEntries) m_entries = TextsOf(Input::EntryTexts(m_object));
    m_knowsEntries = true;
    const int entry = EntryBeginningWith(m_entries, typed);
    return entry < 0 ? QString() : EntryName(m_entries[entry]);
}

bool FieldEditor::IsWritingDate() const {
    return m_hasTyped && !m_line->hasSelectedText() &&
           std::all_of(m_before.begin(), m_before.end(), [](QChar c) { return c.isDigit() || c == '-'; });
}

void FieldEditor::DropList() {
    FormObjTag* object = m_object;
    if (!object || !object->IsEnabled()) return;
    // The field may be gone when its user has chosen.
    auto isStillEdited = [this, object, canvas = QPointer(m_canvas)] { return canvas && m_object == object; };
    FieldTraits traits = TraitsOf(*object);
    QRect field(m_canvas->mapToGlobal(m_box.topLeft()), m_box.size());
    if (traits.hasButton && !traits.dropsList) {
        Input::ClickButton(object);
    } else if (traits.dropsCalendar) {
        DateType32 shown = Input::ShownDate(object);
        DatePanel::Open(Widget(), field, {shown.GetYear(), shown.GetMonth(), shown.GetDay()},
                        [=](QDate date) {
                            if (!isStillEdited()) return;
                            Input::ChooseDate(object, CreateDate(date.day(), date.month(), date.year()));
                        });
    } else if (traits.dropsList) {
        const QStringList entries = TextsOf(Input::EntryTexts(object));
        if (entries.isEmpty()) return;
        ::DropList::Open(Widget(), field, entries, Input::EntryShape(object), Text(), [=](int entry) {
            if (isStillEdited()) Input::Choose(object, entry);
        });
    }
}
