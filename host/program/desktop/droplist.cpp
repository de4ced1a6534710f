/*
 * Shows a field's entries in a popup and calls back with the number of the chosen one. Open makes
 * the list, Place finds its size and side, and Mark lights up the entry that fits the typed text.
 * While it is open, keys come to the list first; those it doesn't use are sent on to the field,
 * whose new text then moves the mark. Choices by key or mouse run through ChooseMarked, which
 * closes the list before it calls back. Separators and tabs between columns stay within the
 * entries, so row numbers match the caller's list.
 */
#include "host/program/desktop/droplist.h"

#include <QGuiApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPointer>
#include <QScreen>
#include <QScrollBar>
#include <QSignalBlocker>
#include <QStringListModel>
#include <QStyledItemDelegate>
#include <algorithm>

#include "host/program/desktop/look.h"

namespace {

constexpr int kEntryHeight = 24, kSeparatorHeight = 9, kMostShown = 14, kMostWidth = 480, kColumnGap = 24;

bool IsSeparator(const QString& entry) {
    return entry == "-";
}

class EntryPainter : public QStyledItemDelegate {
  public:
    EntryPainter(const DropShape& shape, QObject* parent) : QStyledItemDelegate(parent), m_shape(shape) {}

    void paint(QPainter* painter, const QStyleOptionViewItem& option,
               const QModelIndex& index) const override {
        QString entry = index.data().toString();
        QRect rect = option.rect;
        if (IsSeparator(entry)) {
            painter->fillRect(rect.left(), rect.center().y(), rect.width(), 1, QColor(Look::kPanelLine));
            return;
        }
        if (option.state & QStyle::State_Selected) painter->fillRect(rect, QColor(Look::kChosen));
        rect.adjust(Look::kTextInset, 0, -Look::kTextInset, 0);
        // Without a first stop, or without a tab, the entry falls through to the simple layout
        // below.
        if (m_shape.stops[0] > 0 && entry.contains('\t')) return PaintColumns(*painter, rect, entry);
        Look::DrawLine(*painter, rect, Qt::AlignVCenter, Look::kFaceText, Look::kText, EntryName(entry));
        // What follows the first tab stands at the right: "Bolt\tM8\t12" shows "Bolt" on the left
        // and "M8 12" on the right.
        Look::DrawLine(*painter, rect, Qt::AlignVCenter | Qt::AlignRight, Look::kFaceLabel, Look::kLabel,
                       entry.section('\t', 1).replace('\t', ' '));
    }
    QSize sizeHint(const QStyleOptionViewItem&, const QModelIndex& index) const override {
        // The heights must agree with those that Place adds up. The width is Place's business, so
        // none is asked for here.
        return {0, IsSeparator(index.data().toString()) ? kSeparatorHeight : kEntryHeight};
    }

  private:
    // A stop is where the next column begins, counted from the inset left edge. With stops at 100
    // and 180 and none after, the columns begin at 0, 100 and 180, and the last runs to the right
    // edge.
    void PaintColumns(QPainter& painter, const QRect& rect, const QString& entry) const {
        for (int column = 0; column < DropShape::kColumns; ++column) {
            const int stop = column ? m_shape.stops[column - 1] : 0;
            const int next = column + 1 < DropShape::kColumns ? m_shape.stops[column] : 0;
            // The first missing stop ends the row; texts behind it aren't painted.
            if (column && stop == 0) break;
            QRect room = rect;
            room.setLeft(rect.left() + stop);
            if (next > 0) room.setRight(rect.left() + next - Look::kTextInset);
            const int side = m_shape.isRight[column] ? Qt::AlignRight : Qt::AlignLeft;
            Look::DrawLine(painter, room, side | Qt::AlignVCenter, Look::kFaceText,
                           column ? Look::kLabel : Look::kText, entry.section('\t', column, column));
        }
    }

    DropShape m_shape;
};

// A list may have 20,000 entries, so only the longest are measured.
int WidthOf(QStringList entries) {
    constexpr qsizetype kMostMeasured = 50;
    const auto end = entries.begin() + std::min(entries.size(), kMostMeasured);
    // Longest by number of characters, which only approximates the widest on the screen. The list
    // was passed by value, so the caller's order stays.
    std::ranges::partial_sort(entries, end, std::ranges::greater(), &QString::size);
    int width = 0;
    for (auto entry = entries.begin(); entry != end; ++entry) {
        const int gap = entry->contains('\t') ? kColumnGap : 0;
        width = std::max(width, Look::TextWidth(Look::kFaceText, *entry) + gap);
    }
    return std::min(width + 2 * Look::kTextInset + 2, kMostWidth);
}

}  // namespace

QString EntryName(const QString& entry) {
    return entry.left(entry.indexOf('\t'));  // all of it where there is none
}

// One with just that name goes before longer ones.
int EntryBeginningWith(const QStringList& entries, const QString& text) {
    int found = -1;
    for (int i = 0; i < entries.size() && !text.isEmpty(); ++i) {
        const QString& entry = entries[i];
        // A command such as "< Add New >" is never an answer to typing.
        if (entry.startsWith('<') || IsSeparator(entry) || !entry.startsWith(text, Qt::CaseInsensitive))
            continue;
        // An exact name wins even behind longer ones: "bolt" finds "Bolt\t12" although "Bolt M8"
        // stands before it. The character behind the name is read only when the entry is longer
        // than the text.
        if (entry.size() == text.size() || entry[text.size()] == '\t') return i;
        if (found < 0) found = i;
    }
    return found;
}

void DropList::Open(QWidget* typing, const QRect& field, const QStringList& entries, const DropShape& shape,
                    const QString& typed, Chosen chosen) {
    // Nobody keeps this pointer: the list deletes itself on closing, or goes with the field, its
    // parent.
    auto* list = new DropList(typing, entries, shape, std::move(chosen));
    list->Place(field);
    list->show();
    list->Mark(typed);
}

DropList::DropList(QWidget* typing, const QStringList& entries, const DropShape& shape, Chosen chosen)
    : QListView(typing), m_typing(typing), m_entries(entries), m_shape(shape), m_chosen(std::move(chosen)) {
    setWindowFlags(Qt::Popup);
    setAttribute(Qt::WA_DeleteOnClose);
    setModel(new QStringListModel(entries, this));
    setItemDelegate(new EntryPainter(m_shape, this));
    setEditTriggers(NoEditTriggers);
    // Without tracking, Qt reports entered only while a button is held, and the mark couldn't
    // follow the mouse.
    setMouseTracking(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    connect(this, &QListView::entered, this, [this](const QModelIndex& index) { setCurrentIndex(index); });
}

void DropList::Place(const QRect& field) {
    int height = 2;
    for (int entry = 0; entry < std::min(int(m_entries.size()), kMostShown); ++entry) {
        // Three entries and a separator come to 2 + 3 * 24 + 9 = 83.
        height += IsSeparator(m_entries[entry]) ? kSeparatorHeight : kEntryHeight;
    }
    // It never lies over the field: the click that opens it would choose from it.
    const QRect screen = m_typing->screen()->availableGeometry();
    // On a screen from 0 to 999, a field from 900 to 923 leaves 74 below and 899 above. A list of
    // 83 then goes above, from 816 to 898.
    const int below = screen.bottom() - field.bottom() - 2, above = field.top() - 1 - screen.top();
    const bool scrolls = m_entries.size() > kMostShown || height > std::max(below, above);
    // If neither side has room enough, the larger one is filled and the rest is scrolled to.
    height = std::min(height, std::max(below, above));
    const int needed = m_shape.width ? m_shape.width : WidthOf(m_entries);
    int width = std::max(field.width(), needed + (scrolls ? verticalScrollBar()->sizeHint().width() : 0));
    const int top = height <= below ? field.bottom() + 2 : field.top() - 1 - height;
    // Moves the list left until it fits. The inner max keeps the upper bound from falling below
    // the lower one, which clamp forbids, when the list is wider than the screen.
    int left = std::clamp(field.left(), screen.left(), std::max(screen.left(), screen.right() - width));
    setGeometry(left, top, width, height);
}

void DropList::Mark(const QString& typed) {
    const QSignalBlocker quiet(this);  // who comes to lie under a mouse that doesn't move isn't marked
    int entry = EntryBeginningWith(m_entries, typed);
    // With no match the row is -1, an invalid index, which clears the mark; Enter then closes the
    // list without a choice.
    setCurrentIndex(model()->index(entry, 0));
    if (entry >= 0) scrollTo(currentIndex(), PositionAtCenter);
}

void DropList::ChooseMarked() {
    int entry = currentIndex().row();
    // The callback may take away the field and this list with it, so a copy runs, not the member.
    Chosen chosen = m_chosen;
    // Closed first, so that the popup doesn't hold mouse and keyboard while the callback runs.
    close();
    if (entry >= 0 && !IsSeparator(m_entries[entry])) chosen(entry);
}

// While it is open every click comes here, also one beside it, which a list view would pass over.
bool DropList::event(QEvent* event) {
    const bool isPress =
        event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseButtonDblClick;
    // A quick second press arrives as a double click, so both kinds close the list.
    if (isPress && !rect().contains(static_cast<QMouseEvent*>(event)->position().toPoint())) return close();
    return QListView::event(event);
}

void DropList::keyPressEvent(QKeyEvent* event) {
    switch (event->key()) {
        case Qt::Key_Return:
        case Qt::Key_Enter:
            ChooseMarked();
            return;
        case Qt::Key_Tab:
        case Qt::Key_Backtab: {
            const QPointer<QWidget> typing(m_typing);  // what follows the choice may take the field away
            ChooseMarked();
            // The field gets the key after the choice, so Tab still does there what it does
            // without a list.
            if (typing) QCoreApplication::sendEvent(typing, event);
            return;
        }
        case Qt::Key_Escape:
        case Qt::Key_F4:
            close();
            return;
        case Qt::Key_Up:
        case Qt::Key_Down:
        case Qt::Key_PageUp:
        case Qt::Key_PageDown: {
            // Scrolling by key can bring another entry under a resting mouse, and its entered
            // signal would take the mark away.
            const QSignalBlocker quiet(this);
            QListView::keyPressEvent(event);
            // A step that lands on a separator is repeated: in "A", "-", "B", Down from "A" goes
            // on to "B".
            if (currentIndex().isValid() && IsSeparator(m_entries[currentIndex().row()]))
                QListView::keyPressEvent(event);
            return;
        }
        default: {
            const QPointer<DropList> alive(this);  // a command's key may take the field away
            QCoreApplication::sendEvent(m_typing, event);
            // The field is touched only if the list, its child, has survived the key. Its text is
            // read afterwards, since the key may have changed or completed it. In an editor of
            // several lines the mark stays where it was.
            auto* line = alive ? dynamic_cast<QLineEdit*>(m_typing) : nullptr;
            if (line) Mark(line->text());
        }
    }
}

void DropList::mouseReleaseEvent(QMouseEvent* event) {
    // The mark already lies under the mouse through hovering or the press. Released on a
    // separator, the button closes the list without a choice; released where no entry is, it
    // leaves the list open.
    if (indexAt(event->position().toPoint()).isValid()) ChooseMarked();
}
