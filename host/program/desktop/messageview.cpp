/*
 * Shows an OpenMessageBox as a dialog that it paints itself, and turns keys and clicks into an
 * answer for that box. The constructor measures the text and lays out the rectangles once;
 * painting and hit testing then work from these. Buttons are numbered as in the box, and the
 * number after the last one stands for the check box, so focus, pressing and Answer share one
 * numbering. Only the optional field is a child widget, and what is typed there goes straight into
 * the box. m_box can be null, so handlers test it before they use it.
 */
#include "host/program/desktop/messageview.h"

#include <QCloseEvent>
#include <QPainter>
#include <algorithm>
#include <map>

#include "host/ground/base/window.h"
#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"

namespace {

constexpr int kEdge = 24, kSignSize = 32, kGap = 16, kTextWidth = 380, kLeastButton = 84, kButtonInset = 16,
              kButtonHeight = 32, kButtonGap = 12, kBandHeight = 64, kPasswordWidth = 220,
              kMostTextWidth = 560, kLongTextWidth = 640, kMostTextHeight = 400;
constexpr char kDontShowAgain[] = "Do not show this message again";

}  // namespace

MessageView::MessageView(QWidget* frame, OpenMessageBox* box)
    : QWidget(frame, Look::kDialogFlags), m_box(box) {
    setWindowModality(Qt::ApplicationModal);
    setWindowTitle("Brennick");
    m_text.setDefaultFont(Look::Font(Look::kFaceText));
    m_text.setDocumentMargin(0);
    box->isHtml ? m_text.setHtml(TextOf(box->text)) : m_text.setPlainText(TextOf(box->text));
    m_textWidth = kTextWidth;
    // Lines that were broken by hand stay whole.
    const int longest = int(m_text.idealWidth()) + 1;
    // Still unwrapped here, so idealWidth is that of the longest line. At 450 the text gets 450;
    // at 600 it stays at 380 and wraps.
    if (box->isHtml && longest <= kMostTextWidth) m_textWidth = std::max(longest, kTextWidth);
    m_text.setTextWidth(m_textWidth);
    // A page of the guide has its button on a small screen, too.
    if (m_text.size().height() > kMostTextHeight) m_text.setTextWidth(m_textWidth = kLongTextWidth);
    m_focused = box->defaultButton;
    setFocusPolicy(Qt::StrongFocus);
    // Needs the final text width, and must come before the field and the centring, which use
    // m_fieldRect and the fixed size set here.
    LayOut();
    if (box->input != BoxInput::kNone) {
        m_field = Look::NewLineEditor(this);
        if (box->input == BoxInput::kPassword) m_field->setEchoMode(QLineEdit::Password);
        m_field->setText(TextOf(box->typed));
        m_field->setGeometry(m_fieldRect.adjusted(Look::kTextInset - 2, 2, -Look::kTextInset, -2));
        // textEdited reports only the user's own changes, so the setText above doesn't write back
        // into the box.
        connect(m_field, &QLineEdit::textEdited, this, [this](const QString& typed) {
            if (m_box) m_box->typed = typed.toUtf8().constData();
        });
    }
    m_field ? m_field->setFocus() : setFocus();
    if (frame) move(frame->window()->frameGeometry().center() - rect().center());
}

void MessageView::LayOut() {
    int left = kEdge + (m_box->icon ? kSignSize + kGap : 0), top = kEdge;
    m_signRect = {kEdge, kEdge, kSignSize, kSignSize};
    if (!m_box->title.IsEmpty()) {
        m_titleRect = {left, top, m_textWidth, 20};
        top += 28;
    }
    // One more pixel makes up for the fraction that int() cuts off.
    int lines = int(m_text.size().height()) + 1;
    // Short text without a title is centred against the sign: 16 high, it moves down by (32 - 16)
    // / 2 = 8.
    if (m_box->title.IsEmpty() && m_box->icon) top += std::max(0, (kSignSize - lines) / 2);
    m_textRect = {left, top, m_textWidth, lines};
    // Whatever follows starts below the text or the sign, whichever reaches lower.
    top = std::max(m_textRect.bottom(), m_box->icon ? m_signRect.bottom() : 0) + kGap;
    if (m_box->input != BoxInput::kNone) {
        m_fieldRect = {left, top, m_box->input == BoxInput::kPassword ? kPasswordWidth : m_textWidth,
                       Look::kFieldHeight};
        top += Look::kFieldHeight + kGap;
    }
    if (m_box->hasDontShowAgain) {
        m_checkRect = {left, top, m_textWidth, 20};
        top += 20 + kGap;
    }
    LayOutButtons(left + m_textWidth + kEdge, top);
}

// The box grows with its buttons; many stand in several rows. Each row ends at the right edge.
void MessageView::LayOutButtons(int width, int top) {
    constexpr int kMostRow = 620, kAround = (kBandHeight - kButtonHeight) / 2;
    m_bandTop = top;
    // Rows are first laid out from x = 0, because the final width is known only after the last
    // button.
    QPoint next(0, top + kAround);
    std::map<int, int> rowWidths;  // by their top
    for (const Util::TString& caption : m_box->buttons) {
        const int text = Look::TextWidth(Look::kFaceText, Look::WithoutKey(TextOf(caption)));
        const int wide = std::max(kLeastButton, text + 2 * kButtonInset);
        // The test for x > 0 keeps a button wider than a whole row from leaving an empty row above
        // it.
        if (next.x() > 0 && next.x() + wide > kMostRow) next = {0, next.y() + kButtonHeight + kButtonGap};
        m_buttons.emplace_back(next, QSize(wide, kButtonHeight));
        // Overwritten by each button of the row, so the last one leaves the row's full width.
        rowWidths[next.y()] = next.x() + wide;
        width = std::max(width, next.x() + wide + 2 * kEdge);
        next.rx() += wide + kButtonGap;
    }
    // Three buttons of 84 make a row of 276. In a box 476 wide they move by 476 - 24 - 276 = 176,
    // and the last ends at 452, one edge from the right.
    for (QRect& button : m_buttons) button.translate(width - kEdge - rowWidths[button.top()], 0);
    setFixedSize(width, next.y() + kButtonHeight + kAround);
}

void MessageView::paintEvent(QPaintEvent*) {
    if (!m_box) return;
    QPainter painter(this);
    painter.fillRect(rect(), QColor(Look::kPaper));
    painter.fillRect(0, m_bandTop, width(), height() - m_bandTop, QColor(Look::kGround));
    painter.fillRect(0, m_bandTop, width(), 1, QColor(Look::kPanelLine));
    if (m_box->icon) Look::DrawMessageSign(painter, m_signRect, m_box->icon);
    Look::DrawLine(painter, m_titleRect, Qt::AlignVCenter, Look::kFaceStrong, Look::kText,
                   TextOf(m_box->title));
    painter.save();
    // drawContents paints from the origin, so the painter is moved to the text and restored
    // afterwards.
    painter.translate(m_textRect.topLeft());
    painter.setPen(QColor(Look::kText));
    m_text.drawContents(&painter);
    painter.restore();
    if (m_field) Look::DrawBox(painter, m_fieldRect, m_field->hasFocus() ? Look::kFocused : Look::kPlain);
    if (m_box->hasDontShowAgain) {
        QRect box(m_checkRect.left(), m_checkRect.top() + 3, Look::kCheckSize, Look::kCheckSize);
        bool isFocused = m_focused == int(m_buttons.size());
        Look::DrawCheck(painter, box, m_box->dontShowAgain, isFocused ? Look::kFocused : Look::kPlain);
        Look::DrawLine(painter, m_checkRect.adjusted(Look::kCheckSize + Look::kCheckGap, 0, 0, 0),
                       Qt::AlignVCenter, Look::kFaceText, Look::kText, kDontShowAgain);
    }
    for (int i = 0; i < int(m_buttons.size()); ++i) {
        int state = (i == FocusedStop() ? Look::kFocused : 0) | (i == m_pressed ? Look::kPressed : 0);
        Look::DrawButton(painter, m_buttons[size_t(i)], TextOf(m_box->buttons[size_t(i)]),
                         i == m_box->defaultButton, state, true);
    }
}

// Takes a number as ButtonAt gives it: a button answers the box, the number after the last button
// flips the check box and leaves the box open, and a negative one does nothing.
void MessageView::Answer(int button) {
    if (!m_box) return;
    if (button == int(m_buttons.size())) {
        m_box->dontShowAgain = !m_box->dontShowAgain;
        update();
    } else if (button >= 0) {
        AnswerMessageBox(m_box, button);
    }
}

// One that shows no letter underlined has its first; but with Alt that is a menu's.
int MessageView::ButtonWithKey(const QKeyEvent& event) const {
    for (int i = 0; i < int(m_buttons.size()); ++i) {
        const QString caption = TextOf(m_box->buttons[size_t(i)]);
        const int mark = int(caption.indexOf('&'));
        // "&Yes" gives Y, and an unmarked "Cancel" gives C. Case is ignored, and if two buttons
        // share a letter the first wins.
        const QChar letter = mark >= 0 ? caption[mark + 1] : caption.isEmpty() ? QChar() : caption[0];
        const bool isShown = mark >= 0 || !(event.modifiers() & Qt::AltModifier);
        if (isShown && !event.text().isEmpty() && letter.toUpper() == event.text()[0].toUpper()) return i;
    }
    return -1;
}

// Where work could be lost a letter only marks its button, for Enter. One that no button has is meant for the
// window behind, and so are those that follow.
void MessageView::UseLetter(const QKeyEvent& event) {
    const int button = ButtonWithKey(event);
    if (button >= 0 && !(m_box->mayLoseWork && IsLetter(event))) return Answer(button);
    // A letter without a button also takes back an earlier mark, so Enter falls to the default
    // button again.
    m_isMarked = button >= 0;
    m_focused = m_isMarked ? button : m_box->defaultButton;
    update();
    // With a field in the box the letter isn't reported as lost.
    if (m_isMarked || m_field) return;
    HeldInput& input = static_cast<DesktopView&>(GetEngineView()).Input();
    input.NoteLost(event);
    input.Surprise();
}

void MessageView::keyPressEvent(QKeyEvent* event) {
    NoteUserInput();
    if (!m_box || IsModifier(*event)) return;
    // The check box, if there is one, is one more stop after the buttons.
    int count = int(m_buttons.size()), stops = count + (m_box->hasDontShowAgain ? 1 : 0);
    const bool isBack = event->key() == Qt::Key_Left || event->key() == Qt::Key_Up;
    switch (event->key()) {
        case Qt::Key_Escape:
            Answer(m_box->cancelButton);
            return;
        case Qt::Key_Return:
        case Qt::Key_Enter:
            // On the check box Enter doesn't flip it but gives the default answer; flipping is
            // left to Space.
            Answer(FocusedStop() < count ? FocusedStop() : m_box->defaultButton);
            return;
        case Qt::Key_Space:
            // While a letter has marked a button, Space is treated as typed text and doesn't press
            // that button.
            m_isMarked ? UseLetter(*event) : Answer(m_focused);
            return;
        case Qt::Key_Left:
        case Qt::Key_Up:
        case Qt::Key_Right:
        case Qt::Key_Down:
            m_isMarked = false;
            // Adding stops - 1 steps back without going negative: with three stops, from 0 it
            // gives 2.
            m_focused = (m_focused + (isBack ? stops - 1 : 1)) % stops;
            update();
            return;
        default:
            UseLetter(*event);
    }
}

// Enter in the field presses the main button.
int MessageView::FocusedStop() const {
    return m_field && m_field->hasFocus() ? m_box->defaultButton : m_focused;
}

// The field comes before the buttons.
bool MessageView::focusNextPrevChild(bool forward) {
    if (!m_box) return false;
    const int stops = int(m_buttons.size()) + (m_box->hasDontShowAgain ? 1 : 0), fields = m_field ? 1 : 0;
    // The field takes the number after the last stop. With two buttons, a check box and a field,
    // stops is 3 and all is 4: forward from the field (3) leads to 0, and back from 0 to the
    // field.
    const int from = m_field && m_field->hasFocus() ? stops : m_focused, all = stops + fields;
    const int to = (from + (forward ? 1 : all - 1)) % all;
    to == stops ? m_field->setFocus() : setFocus();
    // m_focused keeps its old stop while the field has the focus.
    if (to < stops) m_focused = to;
    if (!m_field) static_cast<DesktopView&>(GetEngineView()).Input().Surprise();
    update();
    return true;
}

int MessageView::ButtonAt(const QPoint& point) const {
    // The rectangle covers the words too, so a click on them counts. Without a check box it is
    // empty and contains no point.
    if (m_checkRect.contains(point)) return int(m_buttons.size());
    auto hit = std::find_if(m_buttons.begin(), m_buttons.end(),
                            [&](const QRect& rect) { return rect.contains(point); });
    return hit == m_buttons.end() ? -1 : int(hit - m_buttons.begin());
}

void MessageView::mousePressEvent(QMouseEvent* event) {
    NoteUserInput();
    m_pressed = ButtonAt(event->position().toPoint());
    if (m_pressed >= 0) m_focused = m_pressed;
    update();
}

void MessageView::mouseReleaseEvent(QMouseEvent* event) {
    // Cleared before answering, so the button no longer shows as pressed. Letting go elsewhere
    // than on the item pressed answers nothing.
    int pressed = std::exchange(m_pressed, -1);
    update();
    if (pressed >= 0 && pressed == ButtonAt(event->position().toPoint())) Answer(pressed);
}

void MessageView::closeEvent(QCloseEvent* event) {
    // Closing by the title bar counts as the cancel button; the window itself stays until the box
    // is dealt with.
    event->ignore();
    if (m_box) Answer(m_box->cancelButton);
}
