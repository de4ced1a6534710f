/*
 * Draws a form window with QPainter: PaintWindow lays the ground and the command strip, moves the
 * painter below the strip and hands over to PaintObjects. That sends each object on screen to the
 * method for its type, and comes back to itself for subforms and the footers of tables, with the
 * painter moved to their origin. What is focused, hovered, pressed or being edited arrives in
 * m_touch and is compared by address. Labels are measured and painted with the same choice of face
 * and title, so a change in one must hold for the other. Tables and lists take their geometry from
 * a layout object and share the frame, the scroll thumb and the line for an empty list.
 */
#include "host/program/desktop/formpainter.h"

#include <algorithm>
#include <array>
#include <map>

#include "host/program/desktop/commandstrip.h"
#include "host/program/desktop/drawdevice.h"
#include "host/program/desktop/fieldtraits.h"
#include "host/program/desktop/htmltext.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/tablelayout.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/enginetexts.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/sidepane.h"
#include "host/screen/screenengine/subforms.h"
#include "host/screen/screenengine/tablerows.h"
#include "host/screen/screenengine/view.h"

namespace {

struct LabelRow {
    Role role;
    Look::Face face;
    QRgb colour;
};
// The first row also serves roles that have none of their own, so it must stay first. For alarms,
// notices and stamps the face matters to measuring alone, as in LabelWidth; DrawStamp is given
// just the colour.
constexpr std::array kLabels{
    LabelRow{Role::kNone, Look::kFaceLabel, Look::kLabel},
    LabelRow{Role::kTitle, Look::kFaceTitle, Look::kTitle},
    LabelRow{Role::kHeading, Look::kFaceStrong, Look::kText},
    LabelRow{Role::kSection, Look::kFaceLabel, Look::kLabel},
    LabelRow{Role::kTotal, Look::kFaceTotal, Look::kText},
    LabelRow{Role::kText, Look::kFaceText, Look::kText},
    LabelRow{Role::kLink, Look::kFaceText, Look::kAccent},
    LabelRow{Role::kAlarm, Look::kFaceStamp, Look::kAlarm},
    LabelRow{Role::kNotice, Look::kFaceStamp, Look::kWarning},
    LabelRow{Role::kStamp, Look::kFaceStamp, Look::kDone},
};

LabelRow LookOf(Role role) {
    auto row =
        std::find_if(kLabels.begin(), kLabels.end(), [role](const LabelRow& r) { return r.role == role; });
    return row == kLabels.end() ? kLabels.front() : *row;
}

// A few plain words that the layout puts before a field. What a form puts there may hold names.
bool IsLabelOfField(const FormObjTag& label) {
    // Spaces are counted in the title as it stands, so four words with single spaces still pass.
    constexpr int kMostGaps = 3;
    const QString title = TextOf(label.title);
    // Stands before the other tests, so neither role nor length matters here: the example has four
    // spaces and would fail the limit of three.
    if (title.trimmed().endsWith('=')) return true;  // "Exchange Rate 1 EUR ="
    // A title that differs from the one in the layout was set at run time and is no label of a
    // field. The mark of the access key is taken off both sides and makes no difference.
    return RoleOf(label) == Role::kNone && label.look && title.count(' ') <= kMostGaps &&
           Look::WithoutKey(title) == Look::WithoutKey(label.look->Text("title").c_str());
}

constexpr int kAround = 8;  // so far the ring around the focus and the shadow of a panel reach

// With the title beside a field, and what else reaches beyond the object's room.
QRect PlaceOf(const FormObjTag& object) {
    const QRect own = RectOf(object.rect);
    // Only a field has its title outside its own rect; the union covers both and whatever lies
    // between them.
    const QRect whole = object.IsField() ? own | LabelRect(object) : own;
    // A rect from x 100 with a width of 50 becomes one from 92 with a width of 66. Anything an
    // object draws further out than that is lost when just a part of the window is painted.
    return whole.adjusted(-kAround, -kAround, kAround, kAround);
}

// What the layout leaves empty, the form fills with names.
bool IsLeftToForm(const FormObjTag& label) {
    const bool isText = RoleOf(label) == Role::kText || RoleOf(label) == Role::kHeading;
    return isText && label.look && label.look->Text("title").empty();
}

// Three spellings: labels of fields go through AsLabel, sections and texts filled in by the form
// stay as they are, the rest goes through Calm. The widths are taken from this result, so
// PaintLabel has to draw it and not the raw title.
QString TitleOf(const FormObjTag& label) {
    const QString title = TextOf(label.title);
    if (IsLabelOfField(label)) return Look::AsLabel(title);
    return RoleOf(label) == Role::kSection || IsLeftToForm(label) ? title : Look::Calm(title);
}

QSize WrappedSize(const FormObjTag& label, Look::Face face) {
    // The label's rect sets the width at which lines break, but does not limit the result: it may
    // be higher than the rect, and wider where one word alone is too long.
    const QFontMetrics metrics(Look::Font(face));
    return metrics.boundingRect(RectOf(label.rect), Qt::TextWordWrap, TitleOf(label)).size();
}

bool IsOnOneLine(const FormObjTag& label, Look::Face face) {
    return Look::TextWidth(face, TitleOf(label)) <= RectOf(label.rect).width();
}

// A form's name gets smaller before it breaks, and once more before it is cut.
Look::Face FaceOfLabel(const FormObjTag& label) {
    const Look::Face usual = LookOf(RoleOf(label)).face;
    if (usual != Look::kFaceTitle || IsOnOneLine(label, usual)) return usual;
    const QSize room = RectOf(label.rect).size(), broken = WrappedSize(label, Look::kFaceLongTitle);
    // boundedTo takes the smaller value in each direction, so it gives the size back unchanged
    // only if nothing sticks out: 200 x 40 in a room of 180 x 60 becomes 180 x 40 and does not
    // fit.
    const bool fits = IsOnOneLine(label, Look::kFaceLongTitle) || broken.boundedTo(room) == broken;
    return fits ? Look::kFaceLongTitle : Look::kFaceHeading;
}

bool IsHigh(const FormObjTag& label) {
    // Tells labels with room for several lines from those with one. It decides on wrapping and on
    // the vertical place of the text; a height of exactly kFieldHeight + 12 still counts as one
    // line.
    return RectOf(label.rect).height() > Look::kFieldHeight + 12;
}

int DescentOf(Look::Face face) {
    return QFontMetrics(Look::Font(face)).descent();
}

// Where a record has no room for its whole name, its own says more than those that it belongs to.
QString NameFor(int16_t kind, const QString& whole, int room) {
    const bool isElement = kind == kFieldElement || kind == kFieldElementAdd;
    // Shortening needs an element, a colon and a text that is too wide. "House:Kitchen:Sink" then
    // becomes "…Sink"; the result is not measured again.
    const bool isCut = isElement && whole.contains(':') && Look::TextWidth(Look::kFaceText, whole) > room;
    return isCut ? "\u2026" + whole.section(':', -1) : whole;
}

}  // namespace

QSize WindowSize(const FormWinTag& window) {
    // Has to agree with PaintWindow: the objects begin below the strip, so its height is added to
    // that of the form, as the side pane's width is to the form's width.
    return {window.manager->width + SidePaneWidth(*window.manager),
            window.manager->height + CommandStrip::Height(window)};
}

int LabelWidth(const FormObjTag& label) {
    const Look::Face face = FaceOfLabel(label);
    const QString text = Look::WithoutKey(TitleOf(label));
    // For a wrapped label this is the width of its widest line, else that of the whole title
    // without the mark of its key. PaintGround relies on it to colour no more than the words.
    return LabelWraps(label) ? WrappedSize(label, face).width() : Look::TextWidth(face, text);
}

bool LabelWraps(const FormObjTag& label) {
    // A high label wraps, unless it is a title that fits on one line. The face is asked for anew
    // because a title that was too wide at first may fit in the smaller one.
    return IsHigh(label) && !(RoleOf(label) == Role::kTitle && IsOnOneLine(label, FaceOfLabel(label)));
}

int WrappedHeight(const FormObjTag& label) {
    // Gives the height the text would have if broken at the label's width, and does not ask
    // whether LabelWraps holds.
    return WrappedSize(label, FaceOfLabel(label)).height();
}

// The painter is not put back: it returns moved down by the height of the strip. The pointer is
// handed to the strip before that move, so it counts from the window's top left corner.
void PaintWindow(QPainter& painter, const FormWinTag& window, const QSize& size, const Touch& touch,
                 const QPoint& pointer) {
    painter.fillRect(QRect(QPoint(), size), QColor(Look::kGround));
    CommandStrip::Paint(painter, window, size.width(), pointer, touch.showsKeys);
    painter.translate(0, CommandStrip::Height(window));
    FormPainter(painter, touch).PaintObjects(*window.manager);
}

int FormPainter::StateOf(const FormObjTag& object) const {
    // The states are bits and add up: a disabled object under the pointer has both kHovered and
    // kDisabled, and it is for the drawing functions to rank them.
    int state = Look::kPlain;
    if (&object == m_touch.focused) state |= Look::kFocused;
    if (&object == m_touch.hovered) state |= Look::kHovered;
    if (&object == m_touch.pressed) state |= Look::kPressed;
    if (!object.IsEnabled()) state |= Look::kDisabled;
    return state;
}

void FormPainter::PaintObjects(const FormMgrTag& manager) {
    // The order of the list is the order of painting, so a later object covers an earlier one
    // where they overlap.
    for (const auto& object : manager.objects) {
        if (IsOnScreen(object.get())) PaintObject(*object);
    }
}

void FormPainter::PaintObject(const FormObjTag& object) {
    using Paint = void (FormPainter::*)(const FormObjTag&);
    // Indexed by the number of the object's type, so the rows must stand in the order of
    // ObjectType. A new type needs its row at the same place and a larger array.
    static constexpr std::array<Paint, 15> kPaint{
        &FormPainter::PaintLabel,    // kLabel
        &FormPainter::PaintField,    // kField
        &FormPainter::PaintCheck,    // kCheck
        &FormPainter::PaintCheck,    // kRadio
        &FormPainter::PaintButton,   // kButton
        &FormPainter::PaintTable,    // kTable
        &FormPainter::PaintList,     // kList
        &FormPainter::PaintSubForm,  // kSubForm
        &FormPainter::PaintSubForm,  // kSubTabs
        &FormPainter::PaintTabs,     // kTabs
        &FormPainter::PaintPicture,  // kPicture
        &FormPainter::PaintRule,     // kLine
        &FormPainter::PaintHtml,     // kHtml
        &FormPainter::PaintHosted,   // kContainer
        &FormPainter::PaintLink,     // kLink
    };
    // A negative background means that the object has none. The ground comes first, then what the
    // form draws, then the object itself; in another order one would cover the next.
    if (object.background >= 0) PaintGround(object);
    // Comes before the test of the place, because a banner or a group's frame can reach far beyond
    // its object. Behind the test, it would be missing whenever the object itself lies outside the
    // part to be painted.
    LetFormPaint(object);
    if (!IsAskedFor(PlaceOf(object))) return;
    (this->*kPaint[size_t(object.type)])(object);
}

// A key that is typed changes little of a window.
bool FormPainter::IsAskedFor(const QRect& place) const {
    // Without a clip everything is painted. The clip comes back in the painter's current
    // coordinates, so the test also holds inside subforms, where the painter has been moved. It is
    // a bounding box: two small areas in opposite corners ask for all that lies between them.
    return !m_painter.hasClipping() || m_painter.clipBoundingRect().intersects(place);
}

// What stands behind the object is the form's: a banner, a frame around a group.
void FormPainter::LetFormPaint(const FormObjTag& object) {
    DrawDevice device(m_painter);
    // A copy, so a form that changes the rect does not move the object. Device and rect live on
    // the stack and travel as numbers; a handler must be done with them when it returns.
    RECT place = object.rect;
    SendEvent(const_cast<FormObjTag*>(&object), kFormBackground, int64_t(&device), int64_t(&place));
}

// A colour of its own lies behind the words alone.
void FormPainter::PaintGround(const FormObjTag& object) {
    const int width = object.type == ObjectType::kLabel ? LabelWidth(object)
                                                        : Look::TextWidth(FaceOf(object), ShownText(object));
    // Without this an empty text would still get a stripe, twice kCellInset wide.
    if (width == 0) return;
    QRect room = RectOf(object.rect);
    // The colour ends where the object does, plus the inset, even if the text is wider.
    room.setWidth(std::min(width, room.width()));
    Look::DrawGround(m_painter, room.adjusted(-Look::kCellInset, 0, Look::kCellInset, 0),
                     Look::TextColour(object.background, 0));
}

void FormPainter::PaintLabel(const FormObjTag& object) {
    LabelRow look = LookOf(RoleOf(object));
    QRgb colour = object.IsEnabled() ? Look::TextColour(object.textColour, look.colour) : Look::kFaint;
    QRect rect = RectOf(object.rect);
    const Look::Face face = FaceOfLabel(object);
    // A title in a high rect stands at its bottom instead of its top.
    const bool isBesideFields = look.role == Role::kTitle && IsHigh(object);
    // At the bottom of a rect the baseline depends on the descent of the face. If the title has
    // shrunk from a descent of 8 to one of 5, the rect moves up by 3 and the baseline stays where
    // the usual face would have put it. For a title in its usual face the shift is 0.
    if (isBesideFields) rect.translate(0, DescentOf(face) - DescentOf(look.face));  // level with their texts
    const int side = isBesideFields ? Qt::AlignBottom : IsHigh(object) ? Qt::AlignTop : Qt::AlignVCenter;
    const int flags = KeyFlag() | side | (LabelWraps(object) ? Qt::TextWordWrap : 0);
    // Stamps take their colour from the role, whatever text colour the object has or whether it is
    // enabled, and return before a box is drawn for a label in a table.
    if (look.role == Role::kAlarm || look.role == Role::kNotice || look.role == Role::kStamp) {
        Look::DrawStamp(m_painter, rect, TextOf(object.title), look.colour);
        return;
    }
    if (StandsInTable(object)) Look::DrawBox(m_painter, rect.adjusted(0, -4, 0, 4), Look::kPlain);
    Look::DrawLine(m_painter, rect, flags | Justification(object), face, colour, TitleOf(object));
}

void FormPainter::PaintFieldTitle(const FormObjTag& object) {
    if (LabelSideOf(object) == LabelSide::kNone) return;
    QRgb colour = object.IsEnabled() ? Look::kLabel : Look::kFaint;
    QRect room = LabelRect(object);
    QString title = Look::AsLabel(TextOf(object.title));
    // A title above the field follows the justification of the field's text; one beside it begins
    // at the left.
    int side = LabelSideOf(object) == LabelSide::kAbove ? Justification(object) : Qt::AlignLeft;
    Look::DrawLine(m_painter, room, side | Qt::AlignVCenter | KeyFlag(), Look::kFaceLabel, colour, title);
    if (!HasCurrencyAtLabel(object)) return;
    room.setLeft(room.left() + Look::TextWidth(Look::kFaceLabel, Look::WithoutKey(title)) + Look::kCellInset);
    // The rect of the title may end before the field does; the currency may go on as far as the
    // field's right edge.
    room.setRight(std::max(room.right(), RectOf(object.rect).right()));
    Look::DrawLine(m_painter, room, Qt::AlignVCenter, Look::kFaceLabel, Look::kFaint,
                   TextOf(object.staticText));
}

// Inside a box the currency stands at the edge that the text leaves free, else right beside the text. Where
// the text needs that room, it is left out.
void FormPainter::PaintCurrency(const FormObjTag& object) {
    // PaintFieldTitle has drawn the currency already if it belongs to the label; the same test in
    // both places keeps it from appearing twice.
    if (object.staticText.IsEmpty() || HasCurrencyAtLabel(object)) return;
    const QString text = ShownText(object), currency = TextOf(object.staticText);
    // A figure that is shown only and has no value gets no currency; an empty box to be filled in
    // does.
    if (text.isEmpty() && TraitsOf(object).isShownOnly && TraitsOf(object).isFigure) return;
    const int taken = text.isEmpty() ? 0 : Look::TextWidth(FaceOf(object), text) + Look::kCellInset;
    QRect room = TextRect(object);
    const bool isFigure = Justification(object) == Qt::AlignRight, isInBox = !TraitsOf(object).isShownOnly;
    // Takes the text's part off the room. With a room from 100 to 199 and 40 taken, a figure
    // leaves 100 to 159 and a text at the left leaves 140 to 199. isFigure means justified to the
    // right here, which is not the trait of that name.
    isFigure ? room.setRight(room.right() - taken) : room.setLeft(room.left() + taken);
    if (Look::TextWidth(Look::kFaceLabel, currency) > room.width()) return;
    // In a box, a figure's currency goes to the far left and a text's to the far right. Where
    // there is no box the sides change over, which puts it next to the text: in the example a
    // figure's currency ends at 159.
    const int side = isFigure == isInBox ? Qt::AlignLeft : Qt::AlignRight;
    Look::DrawLine(m_painter, room, side | Qt::AlignVCenter, Look::kFaceLabel, Look::kLabel, currency);
}

void FormPainter::PaintField(const FormObjTag& object) {
    PaintFieldTitle(object);
    FieldTraits traits = TraitsOf(object);
    Role role = RoleOf(object);
    int state = StateOf(object);
    if (!traits.isShownOnly) Look::DrawBox(m_painter, RectOf(object.rect), state);
    if (traits.dropsList) Look::DrawDownArrow(m_painter, DropRect(object), state);
    // The sign for the calendar shows only while the field has the focus or the pointer is over
    // it, unlike the arrow of a list.
    if (traits.dropsCalendar && (state & (Look::kFocused | Look::kHovered))) {
        Look::DrawCalendarSign(m_painter, DropRect(object), state);
    }
    QRect room = TextRect(object);
    PaintCurrency(object);
    // The editor shows the text while the field is edited; drawn here as well, it would appear
    // twice. Title, box, signs and currency are painted by then and stay.
    if (&object == m_touch.edited) return;
    // Such a figure grows over the left edge of its room: with a room from 100 to 150 and a text
    // of 80, it begins at 70. A shorter one leaves the room as it is.
    if (traits.isShownOnly && traits.isFigure && Justification(object) == Qt::AlignRight)  // never cut
        room.setLeft(
            std::min(room.left(), room.right() - Look::TextWidth(FaceOf(object), ShownText(object))));
    QRgb colour = !object.IsEnabled() ? Look::kFaint : role == Role::kLink ? Look::kAccent : Look::kText;
    // A secret is drawn as one dot for each character of the text and does not go through NameFor;
    // other texts may be shortened to the room found above.
    Look::DrawLine(m_painter, room, Alignment(object), FaceOf(object),
                   Look::TextColour(object.textColour, colour),
                   RoleOf(object) == Role::kSecret ? QString(ShownText(object).size(), QChar(0x25CF))
                                                   : NameFor(object.kind, ShownText(object), room.width()));
}

void FormPainter::PaintCheck(const FormObjTag& object) {
    QRect rect = RectOf(object.rect);
    int top = rect.top() + (rect.height() - Look::kCheckSize) / 2;
    QRect box(rect.left(), top, Look::kCheckSize, Look::kCheckSize);
    auto draw = object.type == ObjectType::kRadio ? &Look::DrawRadio : &Look::DrawCheck;
    draw(m_painter, box, object.isChecked, StateOf(object));
    // QRect::right() is the last pixel inside the box, hence the 1 before the gap.
    rect.setLeft(box.right() + 1 + Look::kCheckGap);
    Look::DrawLine(m_painter, rect, Qt::AlignVCenter | KeyFlag(), Look::kFaceText,
                   object.IsEnabled() ? Look::kText : Look::kFaint, Look::Calm(TextOf(object.title)));
}

void FormPainter::PaintButton(const FormObjTag& object) {
    const Role role = RoleOf(object);
    // The main button loses its light while the window is behind another; a chosen one keeps it.
    const bool isLit = role == Role::kChosen || (role == Role::kMain && !m_touch.isBehind);
    Look::DrawButton(m_painter, RectOf(object.rect), TextOf(object.title), isLit, StateOf(object),
                     m_touch.showsKeys);
}

// The layout names it: picture 2008 is res/pictures/2008-<name>.png.
void FormPainter::PaintPicture(const FormObjTag& object) {
    m_painter.setRenderHint(QPainter::SmoothPixmapTransform);  // a stamp is made for 100 %
    // Kept as long as the program runs, by module and number, since two modules may use the same
    // number. A picture that could not be loaded is kept too, as an empty image that draws
    // nothing, so its file is not read again at each painting.
    static std::map<std::pair<HINSTANCE, int32_t>, QImage> pictures;
    // A picture of the object's own goes before the one from the layout. It is drawn from the top
    // left corner, while that of the layout is centred; neither is scaled to the rect.
    if (object.picture) {
        m_painter.drawImage(RectOf(object.rect).topLeft(), ImageOf(*object.picture));
        return;
    }
    int32_t id = object.look ? object.look->Number("picture") : 0;
    // Number 0 stands for no picture and must not get an entry among the pictures.
    if (id == 0) return;
    HINSTANCE module = object.manager->window->module;
    auto [picture, isNew] = pictures.try_emplace({module, id});
    if (isNew) picture->second = QImage(FindPictureFile(module, id).c_str());
    QRect place = picture->second.rect();
    place.moveCenter(RectOf(object.rect).center());
    m_painter.drawImage(place.topLeft(), picture->second);
}

void FormPainter::PaintRule(const FormObjTag& object) {
    QRect rect = RectOf(object.rect);
    // The longer side gives the direction, and a square counts as level. The line is one pixel
    // thick at the left or top edge, however thick the rect is.
    bool isUpright = rect.height() > rect.width();
    m_painter.fillRect(isUpright ? QRect(rect.left(), rect.top(), 1, rect.height())
                                 : QRect(rect.left(), rect.top(), rect.width(), 1),
                       QColor(Look::kPanelLine));
}

void FormPainter::PaintHtml(const FormObjTag& object) {
    const QRect rect = RectOf(object.rect);
    m_painter.save();
    m_painter.translate(rect.topLeft());
    HtmlText::Of(object).Paint(m_painter);
    m_painter.restore();
}

// A hosted control shows a picture, or says in HTML what it shows; a strip of commands is none of these.
void FormPainter::PaintHosted(const FormObjTag& object) {
    // The test is needed although PaintPicture copes without a picture: it would go on to look for
    // a number in the layout. If there is HTML as well, it is drawn over the picture.
    if (object.picture) PaintPicture(object);
    if (!object.shown.IsEmpty()) PaintHtml(object);
}

void FormPainter::PaintLink(const FormObjTag& object) {
    const bool isUnderPointer = &object == m_touch.hovered;
    const QRgb colour = !object.IsEnabled() ? Look::kFaint : Look::kAccent;
    const QRect room = RectOf(object.rect);
    const QString title = Look::Calm(TextOf(object.title));
    Look::DrawLine(m_painter, room, Qt::AlignVCenter | Justification(object) | KeyFlag(), Look::kFaceLabel,
                   colour, title);
    if (!isUnderPointer) return;
    const int width = std::min(room.width(), Look::TextWidth(Look::kFaceLabel, Look::WithoutKey(title)));
    m_painter.fillRect(room.left(), room.center().y() + Look::kUnderline, width, 1, QColor(colour));
}

void FormPainter::PaintSubForm(const FormObjTag& object) {
    // The shadow goes first, so that the panel and the contents cover the part of it that lies
    // under them.
    if (&object == SidePaneOverForm(*object.manager))
        Look::DrawShadow(m_painter, RectOf(object.rect), kAround);
    if (RoleOf(object) == Role::kPanel) Look::DrawPanel(m_painter, RectOf(object.rect));
    // The strip belongs to the outer form and is drawn in its coordinates, so it comes before clip
    // and shift, and also when no form is open inside.
    if (object.subTabs && object.subTabs->hasStrip) PaintTabs(object);
    const FormMgrTag* inner = InnerManager(object);
    if (!inner) return;
    m_painter.save();
    // Set before the shift, because the rect counts from the outer form. Intersecting keeps the
    // clip that is there already: nothing inside can draw beyond an outer subform, and IsAskedFor
    // still skips what was not asked for.
    m_painter.setClipRect(RectOf(object.rect), Qt::IntersectClip);
    POINT origin = OriginOf(inner), outer = OriginOf(object.manager);
    // Moves by the difference of the two origins: from an outer one at (10, 50) to an inner one at
    // (30, 80) by (20, 30). Deeper subforms add their own step to this.
    m_painter.translate(origin.x - outer.x, origin.y - outer.y);
    PaintObjects(*inner);
    m_painter.restore();
}

void FormPainter::PaintTabs(const FormObjTag& object) {
    std::vector<TabTitle> titles = TabTitles(object);
    if (titles.empty()) return;
    // The tabs are taken to share one bottom edge, that of the first. The line along it is drawn
    // before the tabs, so that the mark of the active one, two pixels high, covers it.
    int base = titles.front().rect.bottom();
    m_painter.fillRect(object.rect.left, base, object.rect.right - object.rect.left, 1,
                       QColor(Look::kPanelLine));
    for (const TabTitle& tab : titles) {
        QRect room = tab.rect.adjusted(12, 0, -12, 0);
        QRgb colour = !tab.isEnabled ? Look::kFaint : tab.isActive ? Look::kText : Look::kLabel;
        Look::DrawLine(m_painter, room, Qt::AlignVCenter | KeyFlag(), Look::kFaceText, colour, tab.title);
        Look::DrawLine(m_painter, room, Qt::AlignVCenter | Qt::AlignRight, Look::kFaceText, Look::kLabel,
                       tab.total);
        if (tab.isActive)
            m_painter.fillRect(tab.rect.left(), base - 1, tab.rect.width(), 2, QColor(Look::kAccent));
    }
}

// --- Line tables ---

void FormPainter::PaintTable(const FormObjTag& object) {
    if (!object.table) return;
    const TevraTableTag& table = *object.table;
    TableLayout layout(table, RectOf(object.rect));
    m_painter.fillRect(layout.Frame(), QColor(Look::kPaper));
    m_painter.save();
    m_painter.setClipRect(layout.Body(), Qt::IntersectClip);
    const QRgb lines = Look::kGridLine;
    int64_t end = layout.TopRow() + layout.ShownRows();
    const int64_t rows = TableGetTotRows(&table);
    // A table to be filled in goes on with empty rows down to the end of its body: with 10 shown
    // rows and 3 in use, 10 are drawn. A list stops after its 3. An empty table with fixed rows
    // ends at 0 and gets the words for an empty list.
    if (RoleOf(object) == Role::kList || (rows == 0 && HasFixedRows(&table))) end = std::min(end, rows);
    for (int64_t row = layout.TopRow(); row < end; ++row) {
        if (IsAskedFor(layout.Row(row))) PaintRow(table, layout, row, lines);
    }
    if (end == 0) PaintNoRows(layout);
    m_painter.restore();
    // After the rows, which would otherwise cover the box, and after the restore, which lifts the
    // clip to the body.
    if (m_touch.focused == &object) PaintWholeText(table, layout);
    if (IsAskedFor(layout.Header())) PaintTitles(table, layout);
    PaintRowsFrame(object, layout);
    if (table.footer) {
        layout.PlaceTotals();
        m_painter.save();
        // The objects in the footer count from its top left corner, like those of a form of its
        // own.
        m_painter.translate(layout.Footer().topLeft());
        PaintObjects(*table.footer);
        m_painter.restore();
    }
}

void FormPainter::PaintThumb(const RowsLayout& layout) {
    if (QRect thumb = layout.Thumb(); !thumb.isEmpty()) Look::DrawThumb(m_painter, layout.ScrollBar(), thumb);
}

void FormPainter::PaintRowsFrame(const FormObjTag& object, const RowsLayout& layout) {
    PaintThumb(layout);
    m_painter.setPen(QColor(&object == m_touch.focused ? Look::kAccent : Look::kFieldLine));
    m_painter.setBrush(Qt::NoBrush);
    // drawRect with a pen one pixel wide reaches one pixel beyond the given size, so right and
    // bottom are taken back by 1. The frame comes after header and rows, which would cover its
    // edges.
    m_painter.drawRect(layout.Frame().adjusted(0, 0, -1, -1));
}

void FormPainter::PaintNoRows(const RowsLayout& layout) {
    const QRect body = layout.Body();
    Look::DrawLine(m_painter, {body.left(), body.top(), body.width(), kTableRowHeight},
                   Qt::AlignHCenter | Qt::AlignVCenter, Look::kFaceText, Look::kLabel,
                   TextOf(EngineText(kTextEmptyList)));
}

// The form draws titles and rows; ground and frame are those of a table.
void FormPainter::PaintList(const FormObjTag& object) {
    FormObjTag* list = const_cast<FormObjTag*>(&object);
    const RowsLayout layout(object, RectOf(object.rect));
    // A sheet gets nothing but the thumb from here, neither ground nor rows nor frame.
    if (RoleOf(object) == Role::kSheet) return PaintThumb(layout);
    auto draw = [&](int16_t part, int64_t row, const QRect& room, QRgb ground, Look::Face face) {
        m_painter.fillRect(room, QColor(ground));
        DrawDevice device(m_painter, face, ground);
        // A RECT ends one past its last pixel and a QRect on it: a room from 10 with a width of 20
        // has right() 29 and must be passed on as 30.
        const RECT place{room.left(), room.top(), room.right() + 1, room.bottom() + 1};
        ListObjDrawTag request{&device, place, part, row, false, true};
        DrawListPart(list, request);
    };
    m_painter.fillRect(RectOf(object.rect), QColor(Look::kPaper));
    m_painter.save();
    m_painter.setClipRect(layout.Body(), Qt::IntersectClip);
    const int64_t end = std::min<int64_t>(layout.TopRow() + layout.ShownRows(), ListRowCount(list));
    for (int64_t row = layout.TopRow(); row < end; ++row) {
        // The chosen row keeps its colour whether its number is odd or even; the stripes follow
        // the row's number and so move along when the list scrolls.
        const QRgb ground = row == ListChosenRow(list) ? Look::kChosen
                            : row % 2                  ? Look::kOddRow
                                                       : Look::kPaper;
        const QRect room = layout.Row(row);
        draw(kListRow, row, room, ground, Look::kFaceText);
        // Drawn after the form has painted the row, which could otherwise cover the line.
        m_painter.fillRect(room.left(), room.bottom(), room.width(), 1, QColor(Look::kGridLine));
    }
    if (end == 0) PaintNoRows(layout);
    m_painter.restore();
    // Fills the whole header, because the titles below stop short of the scroll bar and would
    // leave the corner above it unpainted.
    m_painter.fillRect(layout.Header(), QColor(Look::kHeader));
    draw(kListTitles, 0, layout.Header().adjusted(0, 0, -layout.ScrollBar().width(), 0), Look::kHeader,
         Look::kFaceLabel);
    PaintRowsFrame(object, layout);
}

void FormPainter::PaintTitles(const TevraTableTag& table, const TableLayout& layout) {
    constexpr int kTitleLineStep = 14;
    QRect header = layout.Header();
    SortMark sorted = GetSortMark(&table);
    m_painter.fillRect(header, QColor(Look::kHeader));
    for (const TableLayout::Column& column : layout.Columns()) {
        const TevraTableFieldType& field = table.fields[size_t(column.position)];
        QRect cell(column.left, header.top(), column.width, header.height());
        QRect room = cell.adjusted(Look::kCellInset, 0, -Look::kCellInset, 0);
        if (field.id == sorted.column) {
            Look::DrawSortMark(
                m_painter,
                {room.right() - Look::kSortMarkWidth, room.top(), Look::kSortMarkWidth, room.height()},
                sorted.isDescending);
            // Keeps the title off the mark. This has to happen before TitleLines, which breaks the
            // title at the width that is left.
            room.setRight(room.right() - Look::kSortMarkWidth - 2);
        }
        const QStringList lines = TitleLines(field, room.width());
        // Centres the lines around the middle of the header: two stand 7 pixels above and below
        // it, three at -14, 0 and 14.
        room.translate(0, -kTitleLineStep * int(lines.size() - 1) / 2);
        for (const QString& line : lines) {
            Look::DrawLine(m_painter, room, Justification(field) | Qt::AlignVCenter, Look::kFaceLabel,
                           Look::kTitle, line);
            room.translate(0, kTitleLineStep);
        }
        // The addresses are compared, so column must remain a reference; a copy would equal none,
        // and the last column would get a line too.
        if (&column != &layout.Columns().back()) {
            m_painter.fillRect(cell.right(), cell.top(), 1, cell.height(), QColor(Look::kPanelLine));
        }
    }
    m_painter.fillRect(header.left(), header.bottom(), header.width(), 1, QColor(Look::kFieldLine));
}

void FormPainter::PaintRow(const TevraTableTag& table, const TableLayout& layout, int64_t row, QRgb lines) {
    const ShownRow& shown = layout.Shown(row);
    bool isCurrent = row == table.currentRow;
    QRgb ground = isCurrent ? Look::kChosen : row % 2 ? Look::kOddRow : Look::kPaper;
    QRgb colour = Look::TextColour(shown.textColour, Look::kText);
    for (const TableLayout::Column& column : layout.Columns()) {
        const TevraTableFieldType& field = table.fields[size_t(column.position)];
        const ShownCell& shownCell = shown.cells[size_t(column.position)];
        QRect cell = layout.Cell(row, column);
        // A match keeps its own colour even in the current row. The grid lines come after this
        // ground, as they lie on the last pixels of the same cell.
        m_painter.fillRect(cell, QColor(shownCell.isMatch ? Look::kMatch : ground));
        if (&column != &layout.Columns().back()) {
            m_painter.fillRect(cell.right(), cell.top(), 1, cell.height(), QColor(lines));
        }
        m_painter.fillRect(cell.left(), cell.bottom(), cell.width(), 1, QColor(lines));
        // Just one cell can be the entered one: the current field in the current row, while the
        // table has the focus. Lists have none, as they are chosen from by row.
        bool isEntered = isCurrent && m_touch.focused == table.object && field.id == table.currentField &&
                         RoleOf(*table.object) != Role::kList;
        QRect room = cell.adjusted(Look::kCellInset, 0, -Look::kCellInset, 0);
        if (isEntered && !TraitsOf(field.kind).isShownOnly) {
            PaintEnteredCell(field, cell);
            // The box may hold buttons, so the text gets a smaller room. NameFor below measures
            // against it, so this must come first.
            room = TextRect(field, cell);
        }
        // What is being typed is shown as it is; shortened to its last part, it would change under
        // the user's hands.
        const QString text = TextOf(shownCell.text);
        PaintCell(shownCell, shownCell.isBeingTyped ? text : NameFor(field.kind, text, room.width()), room,
                  Justification(field), colour);
    }
}

// What the entered cell has no room for is read below it.
void FormPainter::PaintWholeText(const TevraTableTag& table, const TableLayout& layout) {
    constexpr int kLeastWidth = 360;
    const int16_t position = TableGetColumnPosition(&table, table.currentField);
    // Row and position are negative when no cell is entered or the field has no column, and must
    // be tested before the position is used as an index.
    if (table.currentRow < 0 || position < 0 || !table.fields[size_t(position)].stretches) return;
    const QString text = layout.CutText(table.currentRow, table.currentField);
    const QRect cell = layout.Cell(table.currentRow, table.currentField), body = layout.Body();
    // There is nothing to add if the cell shows its whole text, or if it has been scrolled out of
    // the body.
    if (text.isEmpty() || !body.intersects(cell)) return;
    const QMargins inset(Look::kCellInset, Look::kCellInset, Look::kCellInset, Look::kCellInset);
    // The height is provisional, only a room to measure the broken lines in; the real one follows
    // from them and is at most that of the body.
    QRect box(cell.left(), cell.bottom() + 2, std::max(cell.width(), kLeastWidth), body.height());
    const QRect lines =
        QFontMetrics(Look::Font(Look::kFaceText)).boundingRect(box - inset, Qt::TextWordWrap, text);
    box.setHeight(std::min((lines + inset).height(), body.height()));
    // Without room below, the box goes above the cell. With a body from 100 to 299, a cell from
    // 270 to 289 and a box 60 high, it would end at 350, so its top moves to 208 and two pixels
    // stay free. It never starts above the body.
    if (box.bottom() > body.bottom()) box.moveTop(std::max(body.top(), cell.top() - 2 - box.height()));
    Look::DrawBox(m_painter, box, Look::kPlain);
    Look::DrawLine(m_painter, box - inset, Qt::AlignTop | Qt::TextWordWrap, Look::kFaceText, Look::kText,
                   text);
}

void FormPainter::PaintEnteredCell(const TevraTableFieldType& field, const QRect& cell) {
    Look::DrawCellBox(m_painter, cell);
    // field.editor is read only after a rect that is not empty, here as for the drop sign below.
    // ButtonRect and DropRect must therefore return an empty one for a field without an editor.
    if (QRect button = ButtonRect(field, cell); !button.isEmpty() && field.editor->button.sign) {
        const QImage sign = ImageOf(*field.editor->button.sign);
        m_painter.drawImage(button.center() - sign.rect().center(), sign);
    } else if (!button.isEmpty()) {
        Look::DrawDots(m_painter, button, Look::kPlain);
    }
    QRect drop = DropRect(field, cell);
    if (drop.isEmpty()) return;
    // A rect for dropping means a list or a calendar, so what drops no list gets the calendar's
    // sign.
    auto draw = TraitsOf(*field.editor).dropsList ? &Look::DrawDownArrow : &Look::DrawCalendarSign;
    draw(m_painter, drop, Look::kPlain);
}

void FormPainter::PaintCell(const ShownCell& shown, const QString& text, const QRect& room, int side,
                            QRgb colour) {
    // A negative value means that the cell is no check box; 0 is an empty box and anything above a
    // ticked one. A check box stands alone in the middle, without the cell's texts.
    if (shown.check >= 0) {
        QRect box(0, 0, Look::kCheckSize, Look::kCheckSize);
        box.moveCenter(room.center());
        Look::DrawCheck(m_painter, box, shown.check != 0, Look::kPlain);
        return;
    }
    Look::DrawLine(m_painter, room, Qt::AlignLeft | Qt::AlignVCenter, Look::kFaceLabel, Look::kLabel,
                   TextOf(shown.staticText));
    // The colour of a link goes before the one that the row has been given.
    Look::DrawLine(m_painter, room, side | Qt::AlignVCenter, Look::kFaceText,
                   shown.isLink ? Look::kAccent : colour, text);
}
