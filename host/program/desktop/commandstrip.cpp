/*
 * Lays out and paints the row of command buttons and the search box above a form. Buttons() works
 * out the places afresh from the window's bar on each call and nothing is kept. Paint(), TipAt()
 * and SearchRect() all start from it, so what is drawn and what the pointer meets agree. A change
 * to a width belongs there, not in the painting.
 */
#include "host/program/desktop/commandstrip.h"

#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/sidepane.h"

namespace CommandStrip {

namespace {

constexpr int kEdge = 10, kInset = 14, kSignRoom = 14, kArrowRoom = 18, kGroupGap = 8;

// The command decides first, so a button for going back or on keeps its arrow whatever its image
// is.
Sign SignOf(const CKXNavBar::Button& button) {
    constexpr int32_t kHasDocuments = 4463;
    if (button.command == "kxw:prev") return Sign::kBack;
    if (button.command == "kxw:next") return Sign::kForward;
    return button.image == kHasDocuments ? Sign::kClip : Sign::kNone;
}

// Those that don't fit give way to one button that offers them.
void GatherRest(std::vector<Button>& buttons, int width) {
    // The right edge of a QRect is its last pixel, so a button fits while that is below the width.
    if (buttons.empty() || buttons.back().rect.right() < width) return;
    Button rest;
    rest.label = "More";
    rest.isRest = true;
    // Buttons are dropped from the end until this much fits behind the last. At a width of 300 and
    // with 80 needed, buttons ending at 99, 199 and 319 lose the third, and More begins at 200.
    const int needed = Look::TextWidth(Look::kFaceText, rest.label) + kInset + kArrowRoom;
    while (!buttons.empty() && buttons.back().rect.right() + needed >= width) buttons.pop_back();
    // Taking the group of its neighbour keeps Paint() from drawing a dividing line before it.
    rest.group = buttons.empty() ? 0 : buttons.back().group;
    rest.rect = {buttons.empty() ? kEdge : buttons.back().rect.right() + 1, 0, needed + kInset,
                 Look::kStripHeight - 1};
    rest.arrow = {rest.rect.left() + needed - kArrowRoom, 0, kArrowRoom, rest.rect.height()};
    buttons.push_back(rest);
}

// It stands before the label, that of going on behind it. Answers the room that is left for the label.
QRect PaintSign(QPainter& painter, const QRect& room, Sign sign) {
    const QRect before(room.left(), 0, kSignRoom - 4, room.height());
    const QRect behind(room.right() - kSignRoom + 5, 0, kSignRoom - 4, room.height());
    if (sign == Sign::kBack) Look::DrawSideArrow(painter, before, false);
    if (sign == Sign::kClip) Look::DrawClip(painter, before);
    if (sign == Sign::kForward) Look::DrawSideArrow(painter, behind, true);
    const bool isBefore = sign == Sign::kBack || sign == Sign::kClip;
    // Only a sign in front moves the label. The one behind needs no cut, as Buttons() has widened
    // the button by kSignRoom and the label starts at the left.
    return room.adjusted(isBefore ? kSignRoom : 0, 0, 0, 0);
}

}  // namespace

int Height(const FormWinTag& window) {
    return window.bar->GetButtons().empty() ? 0 : Look::kStripHeight;
}

std::vector<Button> Buttons(const FormWinTag& window) {
    std::vector<Button> buttons;
    int left = kEdge;
    for (const CKXNavBar::Button& button : window.bar->GetOfferedButtons()) {
        // The gap comes only between two groups, never before the first button.
        if (!buttons.empty() && buttons.back().group != button.group) left += kGroupGap;
        QString label = TextOf(button.label);
        // Measured without the key mark, which stays in the label for painting and for
        // CommandWithKey().
        int width = Look::TextWidth(Look::kFaceText, Look::WithoutKey(label)) + 2 * kInset;
        const Sign sign = SignOf(button);
        if (sign != Sign::kNone) width += kSignRoom;
        QRect arrow;
        if (!button.entries.empty()) {
            // The arrow reaches half an inset into the button. With a label of 40 the width is 68,
            // the arrow begins at 61, and the 11 added make both end at 79.
            arrow = {left + width - kInset / 2, 0, kArrowRoom, Look::kStripHeight - 1};
            width += kArrowRoom - kInset / 2;
        }
        QRect rect(left, 0, width, Look::kStripHeight - 1);
        buttons.push_back(
            {label, button.command, rect, button.group, button.isEnabled, button.isChecked, sign, arrow});
        left += width;
    }
    constexpr int kLeastForSearch = 170;
    // Room for the search box is taken off before the buttons are fitted, so they go under More
    // rather than below the box.
    const int kept = window.bar->GetSearchLabel().IsEmpty() ? 0 : kLeastForSearch;
    GatherRest(buttons, window.manager->width + SidePaneWidth(*window.manager) - kept);
    return buttons;
}

Util::TString TipAt(const FormWinTag& window, const QPoint& point) {
    for (const Button& button : Buttons(window)) {
        // Disabled buttons answer with their tip as well.
        if (!button.rect.contains(point)) continue;
        const KXCommand* command = FindCommand(window.commands.get(), button.command);
        return command ? command->Tooltip() : Util::TString();
    }
    return {};
}

Util::TString CommandWithKey(const FormWinTag& window, QChar letter) {
    // Goes through the offered buttons and not through Buttons(), so that a key still works when
    // its button is gathered under More. If a letter is marked twice, the first enabled button has
    // it.
    for (const CKXNavBar::Button& button : window.bar->GetOfferedButtons()) {
        if (button.isEnabled && Look::HasKey(TextOf(button.label), letter)) return button.command;
    }
    return {};
}

QRect SearchRect(const FormWinTag& window, int width) {
    constexpr int kBoxWidth = 220;
    if (window.bar->GetSearchLabel().IsEmpty()) return {};
    QRect box(width - kEdge - kBoxWidth, (Look::kStripHeight - Look::kFieldHeight) / 2, kBoxWidth,
              Look::kFieldHeight);
    std::vector<Button> buttons = Buttons(window);
    // The right end stays and the box shrinks: at a width of 800 it spans 570 to 789, and buttons
    // that end at 600 push its left edge to 608.
    if (!buttons.empty()) box.setLeft(std::max(box.left(), buttons.back().rect.right() + kGroupGap));
    return box;
}

namespace {

void PaintSearch(QPainter& painter, const FormWinTag& window, int width, int keys) {
    QRect box = SearchRect(window, width);
    if (box.isEmpty()) return;
    const CKXNavBar& bar = *window.bar;
    bool isEdited = window.manager->ribbonTextBox != 0, isEmpty = bar.searched.IsEmpty();
    Look::DrawBox(painter, box, isEdited ? Look::kFocused : Look::kPlain);
    QRect room = box.adjusted(Look::kTextInset, 0, -Look::kTextInset, 0);
    // The label of the search stands in the empty box as a hint. While the box is edited, neither
    // the hint nor the text is painted here.
    if (!isEdited && isEmpty) {
        Look::DrawLine(painter, room, Qt::AlignVCenter | keys, Look::kFaceText, Look::kFaint,
                       TextOf(bar.GetSearchLabel()));
    } else if (!isEdited) {
        // Stops short of the right end so that a long text doesn't run into the count.
        Look::DrawLine(painter, room.adjusted(0, 0, -kFoundWidth, 0), Qt::AlignVCenter, Look::kFaceText,
                       Look::kText, TextOf(bar.searched));
    }
    if (isEmpty) return;
    Look::DrawLine(painter, room, Qt::AlignVCenter | Qt::AlignRight, Look::kFaceLabel,
                   bar.GetFound() ? Look::kLabel : Look::kAlarm, QString("%1 found").arg(bar.GetFound()));
}

}  // namespace

void Paint(QPainter& painter, const FormWinTag& window, int width, const QPoint& pointer, bool showsKeys) {
    if (Height(window) == 0) return;
    painter.fillRect(0, 0, width, Look::kStripHeight, QColor(Look::kPaper));
    painter.fillRect(0, Look::kStripHeight - 1, width, 1, QColor(Look::kPanelLine));
    // No group is at -1, so the first button gets no dividing line.
    int keys = showsKeys ? Qt::TextShowMnemonic : Qt::TextHideMnemonic, group = -1;
    for (const Button& button : Buttons(window)) {
        if (group >= 0 && group != button.group) {
            // In the middle of the gap that Buttons() has left between the groups.
            painter.fillRect(button.rect.left() - kGroupGap / 2, 4, 1, Look::kStripHeight - 9,
                             QColor(Look::kPanelLine));
        }
        group = button.group;
        // Filled before the label is drawn, which it would cover otherwise. Buttons are a pixel
        // lower than the strip, so the line at the bottom stays.
        if (button.isEnabled && button.rect.contains(pointer))
            painter.fillRect(button.rect, QColor(Look::kHover));
        if (button.isChecked)
            painter.fillRect(button.rect.left(), Look::kStripHeight - 3, button.rect.width(), 2,
                             QColor(Look::kAccent));
        if (!button.arrow.isEmpty())
            Look::DrawDownArrow(painter, button.arrow, button.isEnabled ? Look::kPlain : Look::kDisabled);
        QRect room = PaintSign(painter, button.rect.adjusted(kInset, 0, -kInset, 0), button.sign);
        Look::DrawLine(painter, room, Qt::AlignVCenter | keys, Look::kFaceText,
                       button.isEnabled ? Look::kText : Look::kFaint, button.label);
    }
    PaintSearch(painter, window, width, keys);
}

}  // namespace CommandStrip
