/*
 * Measures a window as the painter would draw it and returns one sentence for each misfit.
 * MisfitsOf first holds the least size of the form against a small desk. It then turns the shown
 * spots into marks, named rectangles that are compared with their room and with one another, and
 * last looks at each spot for text that is cut off. Marks point to the form's objects and serve
 * only within one call.
 */
#include "host/program/desktop/misfits.h"

#include "host/program/desktop/commandstrip.h"
#include "host/program/desktop/fieldtraits.h"
#include "host/program/desktop/formpainter.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/spots.h"
#include "host/program/desktop/tablelayout.h"
#include "host/screen/screenengine/sidepane.h"

namespace {

// What 1366 by 768 leaves a form, beside the frames, the menu bar and the strip of open windows.
constexpr QSize kSmallDesk(1356, 644);
// Kept free at each side of a button's title, so it counts twice in NeededWidth.
constexpr int kButtonInset = 4;

using Sentences = std::vector<std::string>;

// Where something is painted, from the window's corner.
struct Mark {
    // Not owned. The mark of a label carries the object of its field, so both are held against the
    // same room.
    const FormObjTag* object;
    QString name;
    QRect rect;
};

// The number goes in before the title, so a percent sign in the title is not taken for a place to
// fill.
QString NameOf(const FormObjTag& object) {
    return QString("%1 \"%2\"").arg(object.id).arg(Look::WithoutKey(TextOf(object.title)).left(40));
}

int WidthOf(Look::Face face, const QString& title) {
    return Look::TextWidth(face, Look::WithoutKey(Look::Calm(title)));
}

// The part of the room that a text of this width covers. In a room 100 wide from 10, a text of 40
// leaves 60 to spare: it starts at 70 if it stands right, at 40 if centred, at 10 otherwise. A
// text as wide as the room or wider gives the room itself.
QRect Narrowed(QRect room, int width, int side) {
    if (width >= room.width()) return room;
    const int spare = room.width() - width;
    const int before = side == Qt::AlignRight ? spare : side == Qt::AlignHCenter ? spare / 2 : 0;
    return {room.left() + before, room.top(), width, room.height()};
}

// The room that its one line of text takes; 0 where that may be cut or wrapped.
int NeededWidth(const FormObjTag& object) {
    const QString title = TextOf(object.title);
    // The 0 is read in two ways: for IsCutOff it is never too wide, for PaintedRect a label or
    // link with it fills its whole rectangle.
    switch (object.type) {
        case ObjectType::kLabel:
            return LabelWraps(object) ? 0 : LabelWidth(object);
        case ObjectType::kLink:
            return WidthOf(Look::kFaceLabel, title);
        case ObjectType::kButton:
            return Look::TextWidth(Look::kFaceText, Look::WithoutKey(title)) + 2 * kButtonInset;
        case ObjectType::kCheck:
        case ObjectType::kRadio:
            return Look::kCheckSize + Look::kCheckGap + WidthOf(Look::kFaceText, title);
        default:
            return 0;
    }
}

bool IsCutOff(const FormObjTag& object) {
    const QRect room = RectOf(object.rect);
    if (object.type == ObjectType::kLabel && LabelWraps(object)) return WrappedHeight(object) > room.height();
    // FaceOf has already tried smaller faces on a figure, so this compares the width in the face
    // that it settled on.
    if (object.IsField() && TraitsOf(object).isFigure)
        return Look::TextWidth(FaceOf(object), ShownText(object)) > TextRect(object).width();
    if (object.IsField() && TraitsOf(object).hasLines) return CutsLines(object, FaceOf(object));
    // Only the title is measured here. A plain field of type kField passes, since NeededWidth
    // gives 0 for it.
    return !object.title.IsEmpty() && NeededWidth(object) > room.width();
}

// Of a text without a box only the text counts, and the ground of other objects not at all.
QRect PaintedRect(const Spot& spot) {
    const FormObjTag& object = *spot.object;
    switch (object.type) {
        case ObjectType::kLabel:
        case ObjectType::kLink:
            if (object.title.IsEmpty()) return {};
            if (!NeededWidth(object)) return spot.rect;
            return Narrowed(spot.rect, NeededWidth(object), Justification(object));
        case ObjectType::kCheck:
        case ObjectType::kRadio:
            return Narrowed(spot.rect, NeededWidth(object), Qt::AlignLeft);
        case ObjectType::kField:
            // A field with a box covers its rectangle even when empty; one that is only shown
            // covers no more than its present text.
            if (!TraitsOf(object).isShownOnly) return spot.rect;
            return Narrowed(spot.rect, Look::TextWidth(FaceOf(object), ShownText(object)),
                            Justification(object));
        case ObjectType::kTable:
            return object.table ? RowsLayout(object, spot.rect).Frame() : QRect();
        case ObjectType::kButton:
        case ObjectType::kList:
            return spot.rect;
        default:
            return {};
    }
}

std::vector<Mark> MarksOf(const std::vector<Spot>& spots) {
    // Lines of text may stand close together, so a text without a box gives up 3 pixels above and
    // below: of a height of 16 the middle 10 count.
    constexpr QMargins kAroundLetters(0, 3, 0, 3);
    std::vector<Mark> marks;
    for (const Spot& spot : spots) {
        const FormObjTag& object = *spot.object;
        // Such an object stands in the table's place on purpose and would be reported as lying on
        // it.
        if (StandsInTable(object)) continue;
        const bool hasBox = object.IsField() ? !TraitsOf(object).isShownOnly
                                             : object.type == ObjectType::kButton || ScrollingOf(object);
        const QRect painted = PaintedRect(spot);
        if (!painted.isEmpty())
            marks.push_back({&object, NameOf(object), hasBox ? painted : painted - kAroundLetters});
        if (!object.IsField() || object.title.IsEmpty() || LabelSideOf(object) == LabelSide::kNone) continue;
        // LabelRect goes by the object's own rectangle, the spot by its place in the window. The
        // label moves by the difference: from (10, 50) to (110, 80) it is 100 across and 30 down.
        const QRect label = LabelRect(object).translated(spot.rect.topLeft() - RectOf(object.rect).topLeft());
        marks.push_back({&object, "the label of " + NameOf(object), label - kAroundLetters});
    }
    return marks;
}

// A sub-form cuts off what lies outside its frame.
QRect RoomFor(const FormObjTag& object, const FormWinTag& window) {
    const QRect whole(0, 0, WindowSize(window).width(), window.manager->height);
    const SubFormTag* subForm = object.manager ? object.manager->subForm : nullptr;
    // Where a sub-form itself reaches beyond the window, only the part of its frame inside the
    // window counts as room.
    return subForm && subForm->object ? SpotOf(subForm->object).rect & whole : whole;
}

void CheckPlaces(const std::vector<Mark>& marks, const FormWinTag& window, Sentences& found) {
    for (auto mark = marks.begin(); mark != marks.end(); ++mark) {
        if (!RoomFor(*mark->object, window).contains(mark->rect))
            found.push_back((mark->name + " lies outside").toStdString());
        // Stops before the mark itself, so each pair is compared once and gives one sentence.
        // Rectangles that merely touch do not intersect.
        for (auto other = marks.begin(); other != mark; ++other) {
            if (mark->rect.intersects(other->rect))
                found.push_back((mark->name + " lies on " + other->name).toStdString());
        }
    }
}

// The object must have a table; MisfitsOf checks this before the call.
void CheckColumns(const Spot& spot, Sentences& found) {
    const TevraTableTag& table = *spot.object->table;
    const TableLayout layout(table, spot.rect);
    for (const TableLayout::Column& column : layout.Columns()) {
        // A column narrower than its two insets has a room of 0, not a negative one.
        const int room = std::max(0, column.width - 2 * Look::kCellInset);
        for (const QString& line : TitleLines(table.fields[size_t(column.position)], room)) {
            if (Look::TextWidth(Look::kFaceLabel, line) > room)
                found.push_back("\"" + line.toStdString() + "\" above a column is cut off");
        }
    }
}

void CheckSize(const FormWinTag& window, Sentences& found) {
    const FormMgrTag& form = *window.manager;
    const QSize least(form.minWidth + SidePaneWidth(form), form.minHeight + CommandStrip::Height(window));
    // boundedTo takes the smaller value in each direction, so the size stays the same only if both
    // fit: 1400 by 600 becomes 1356 by 600 and is reported.
    if (least.boundedTo(kSmallDesk) == least) return;
    found.push_back(QString("%1 by %2 is too large for a small screen")
                        .arg(least.width())
                        .arg(least.height())
                        .toStdString());
}

}  // namespace

Sentences MisfitsOf(const FormWinTag& window) {
    Sentences found;
    CheckSize(window, found);
    const std::vector<Spot> spots = ShownSpots(*window.manager);
    CheckPlaces(MarksOf(spots), window, found);
    for (const Spot& spot : spots) {
        if (IsCutOff(*spot.object)) found.push_back((NameOf(*spot.object) + " is cut off").toStdString());
        if (spot.object->type == ObjectType::kTable && spot.object->table) CheckColumns(spot, found);
    }
    return found;
}
