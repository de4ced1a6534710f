/*
 * Works out how an object presents itself from its record, the words of its look and its field
 * traits. Nothing is kept between calls, so a change to the object shows at the next one. The
 * measures build on each other: DropRect takes the right end, TextRect leaves it free for a list's
 * arrow, and FaceOf looks for a face in which the text fits that room. Rectangles are in the
 * coordinates of the object's own rectangle or of the cell passed in, so a caller that draws
 * elsewhere has to move them.
 */
#include "host/program/desktop/objectview.h"

#include <algorithm>
#include <array>
#include <cstring>

#include "host/books/commonkit/drawing.h"
#include "host/program/desktop/fieldtraits.h"
#include "host/program/desktop/look.h"

namespace {

struct RoleRow {
    const char* word;
    Role role;
};
// The words a layout may use for a role. A role without a row here cannot be reached from a
// layout, since RoleOf gives kNone for an unknown word.
constexpr std::array kRoles{
    RoleRow{"main", Role::kMain},
    RoleRow{"title", Role::kTitle},
    RoleRow{"heading", Role::kHeading},
    RoleRow{"section", Role::kSection},
    RoleRow{"total", Role::kTotal},
    RoleRow{"muted", Role::kMuted},
    RoleRow{"text", Role::kText},
    RoleRow{"link", Role::kLink},
    RoleRow{"alarm", Role::kAlarm},
    RoleRow{"chosen", Role::kChosen},
    RoleRow{"notice", Role::kNotice},
    RoleRow{"stamp", Role::kStamp},
    RoleRow{"panel", Role::kPanel},
    RoleRow{"list", Role::kList},    // a table in which one only chooses a
                                     // row
    RoleRow{"sheet", Role::kSheet},  // a list that is one picture, painted by its form and scrolled
    RoleRow{"secret", Role::kSecret},
};

// QRect::right() is the last pixel inside, hence the 1: with a rectangle from 10 to 109 and a sign
// 20 wide, the sign covers 90 to 109.
QRect RightEnd(const QRect& rect) {
    return {rect.right() + 1 - Look::kArrowWidth, rect.top(), Look::kArrowWidth, rect.height()};
}

bool HasArrow(const FieldTraits& traits) {
    return traits.dropsList || traits.dropsCalendar;
}

constexpr int kTabGap = 16, kTabInset = 12, kTabHeight = 32;

}  // namespace

Role RoleOf(const FormObjTag& object) {
    const ResourceNode* word = object.look ? object.look->Find("role") : nullptr;
    if (!word) return Role::kNone;
    auto row =
        std::find_if(kRoles.begin(), kRoles.end(), [&](const RoleRow& r) { return word->value == r.word; });
    return row == kRoles.end() ? Role::kNone : row->role;
}

// A missing word means left, but a word other than left and above means that no label is shown.
LabelSide LabelSideOf(const FormObjTag& object) {
    const ResourceNode* word = object.look ? object.look->Find("label") : nullptr;
    if (!word || word->value == "left") return LabelSide::kLeft;
    return word->value == "above" ? LabelSide::kAbove : LabelSide::kNone;
}

bool StandsInTable(const FormObjTag& object) {
    return object.look && object.look->Number("over");
}

// The right and bottom of a RECT lie just outside it, so the differences are width and height: 10
// to 110 is 100 wide, and QRect::right() then gives 109.
QRect RectOf(const RECT& rect) {
    return {rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top};
}
QString TextOf(const Util::TString& text) {
    return QString::fromUtf8(text.c_str());
}

// Wraps the text to the width of TextRect and compares heights. For a field that is not an address
// the answer is false, however long its text.
bool CutsLines(const FormObjTag& field, Look::Face face) {
    const QRect room = TextRect(field);
    const QFontMetrics metrics(Look::Font(face));
    return TraitsOf(field).isAddress &&
           metrics.boundingRect(room, Qt::TextWordWrap, ShownText(field)).height() > room.height();
}

// A font that the form gives says no more than that the text stands out. A figure that is too long for its
// room is written smaller, for none is ever cut, and so is an address, whose last line is the city.
Look::Face FaceOf(const FormObjTag& field) {
    // In the platform's scale of weights 400 is normal and 700 is bold; from 600 on the text
    // counts as standing out.
    constexpr int32_t kBold = 600;
    constexpr std::array kSmaller{Look::kFaceTotal, Look::kFaceStrong, Look::kFaceText, Look::kFaceLabel};
    const bool isBold = field.font && field.font->look.lfWeight >= kBold;
    const Look::Face wanted = RoleOf(field) == Role::kTotal ? Look::kFaceTotal
                              : isBold                      ? Look::kFaceStrong
                                                            : Look::kFaceText;
    if (TraitsOf(field).hasLines) {
        // Only an address can get past the first face, since CutsLines is false for other texts.
        // The small face below is the last resort and is not measured.
        for (const Look::Face face : {wanted, Look::kFaceLabel}) {
            if (!CutsLines(field, face)) return face;
        }
        return Look::kFaceSmall;
    }
    if (!TraitsOf(field).isFigure) return wanted;
    const auto fits = [text = ShownText(field), room = TextRect(field).width()](Look::Face face) {
        return Look::TextWidth(face, text) <= room;
    };
    // The search starts at the wanted face, so a figure is never written larger. In a room of 80,
    // with widths of 95 in the strong face, 84 in the text face and 78 in the label face, it takes
    // the label face. If none fits, the last one is used.
    const auto face = std::find_if(std::ranges::find(kSmaller, wanted), kSmaller.end(), fits);
    return face == kSmaller.end() ? kSmaller.back() : *face;
}

QString ShownText(const FormObjTag& object) {
    return TextOf(object.isTyping ? object.typed : object.shown);
}

// The layout's word goes before the traits, and an unknown word means left. Without a word,
// figures stand right and the rest left.
int Justification(const FormObjTag& object) {
    const ResourceNode* word = object.look ? object.look->Find("justify") : nullptr;
    if (word)
        return word->value == "right"    ? Qt::AlignRight
               : word->value == "center" ? Qt::AlignHCenter
                                         : Qt::AlignLeft;
    return TraitsOf(object).isFigure ? Qt::AlignRight : Qt::AlignLeft;
}

int Justification(const TevraTableFieldType& column) {
    return TraitsOf(column.kind).isFigure ? Qt::AlignRight : Qt::AlignLeft;
}

int Alignment(const FormObjTag& object) {
    FieldTraits traits = TraitsOf(object);
    // Text of several lines starts at the top and wraps; a single line is centred in the height.
    return Justification(object) | (traits.hasLines ? Qt::AlignTop | Qt::TextWordWrap : Qt::AlignVCenter);
}

QRect DropRect(const FormObjTag& object) {
    return HasArrow(TraitsOf(object)) ? RightEnd(RectOf(object.rect)) : QRect();
}

QRect DropRect(const TevraTableFieldType& column, const QRect& cell) {
    return column.editor && HasArrow(TraitsOf(*column.editor)) ? RightEnd(cell) : QRect();
}

QRect ButtonRect(const TevraTableFieldType& column, const QRect& cell) {
    if (!column.editor || !TraitsOf(*column.editor).hasButton) return {};
    const QRect drop = DropRect(column, cell);
    // The button stands at the right end, or one sign's width further left if an arrow is there:
    // beside an arrow from 181 to 200 it covers 161 to 180.
    return drop.isEmpty() ? RightEnd(cell) : drop.translated(-drop.width(), 0);
}

QRect TextRect(const TevraTableFieldType& column, const QRect& cell) {
    QRect room = cell.adjusted(Look::kCellInset, 0, -Look::kCellInset, 0);
    // Taking the smaller right edge makes the order of the two signs irrelevant, and an empty sign
    // takes no room.
    for (const QRect& sign : {DropRect(column, cell), ButtonRect(column, cell)}) {
        if (!sign.isEmpty()) room.setRight(std::min(room.right(), sign.left() - 1));
    }
    return room;
}

QRect TextRect(const FormObjTag& object) {
    FieldTraits traits = TraitsOf(object);
    QRect rect = RectOf(object.rect);
    // Without a box there is no inset, so the text starts at the very edge of the rectangle.
    if (traits.isShownOnly) return rect;
    rect.adjust(Look::kTextInset, 0, -Look::kTextInset, 0);
    // DropRect is not empty here, for dropsList alone is enough for HasArrow.
    if (traits.dropsList) rect.setRight(DropRect(object).left() - 1);
    // CutsLines measures against this reduced height: a field 60 high has 51 for its lines.
    if (traits.hasLines) rect.adjust(0, 6, 0, -3);
    return rect;
}

QRect LabelRect(const FormObjTag& object) {
    QRect rect = RectOf(object.rect);
    int width = Look::TextWidth(Look::kFaceLabel, Look::WithoutKey(Look::AsLabel(TextOf(object.title)))) + 1;
    if (LabelSideOf(object) == LabelSide::kLeft) {
        // Beside a tall field the label is no higher than a field of one line, so it stands level
        // with the top.
        int height = std::min(rect.height(), Look::kFieldHeight);
        return {rect.left() - Look::kLabelGap - width, rect.top(), width, height};
    }
    // Above a field that is justified right, the label ends at the field's right edge and grows to
    // the left.
    int left = Justification(object) == Qt::AlignRight ? rect.right() + 1 - width : rect.left();
    return {left, rect.top() - Look::kLabelHeight - 2, width, Look::kLabelHeight};
}

bool HasCurrencyAtLabel(const FormObjTag& object) {
    return object.staticTextStyle == kAfterLabel && LabelSideOf(object) == LabelSide::kAbove &&
           !object.title.IsEmpty() && !object.staticText.IsEmpty();
}

std::vector<TabTitle> TabTitles(const FormObjTag& object) {
    std::vector<TabTitle> titles;
    // The titles are read by the index of the tabs, so both lists must run in step. These tabs
    // have no total and count as enabled.
    if (const SubTabTag* tabs = object.subTabs; tabs && tabs->hasStrip) {
        for (size_t i = 0; i < tabs->tabs.size(); ++i) {
            titles.push_back(
                {tabs->tabs[i], TextOf(tabs->titles[i]), {}, tabs->tabs[i] == tabs->activeTab, true, {}});
        }
    }
    if (const TabTag* tabs = object.tabs) {
        for (const TabTag::Page& page : tabs->pages) {
            // A removed page gets no entry and so takes no room in the row.
            if (page.isRemoved) continue;
            titles.push_back({page.id,
                              TextOf(page.title),
                              TextOf(page.total),
                              page.id == tabs->activeTab,
                              page.isEnabled,
                              {}});
        }
    }
    int left = object.rect.left;
    for (TabTitle& title : titles) {
        // A title 50 wide makes a tab of 74; a total 30 wide adds itself and the gap, which makes
        // 120.
        int width = Look::TextWidth(Look::kFaceText, Look::WithoutKey(title.title)) + 2 * kTabInset;
        if (!title.total.isEmpty()) width += Look::TextWidth(Look::kFaceText, title.total) + kTabGap;
        title.rect = {left, object.rect.top, width, kTabHeight};
        left += width;
    }
    // Tabs that are too wide together all become narrower, so that none is out of reach.
    const int needed = left - object.rect.left, room = object.rect.right - object.rect.left;
    // Scales the distance from the object's left edge, multiplying first to lose less in whole
    // numbers. With a left edge of 100, a room of 300 and 400 needed, 260 moves to 220. Without
    // tabs it is not called, so needed is never 0 as a divisor.
    auto squeezed = [&](int at) { return object.rect.left + (at - object.rect.left) * room / needed; };
    for (TabTitle& title : titles) {
        if (needed > room)
            title.rect.setCoords(squeezed(title.rect.left()), title.rect.top(), squeezed(title.rect.right()),
                                 title.rect.bottom());
    }
    return titles;
}

const FormMgrTag* InnerManager(const FormObjTag& object) {
    // An object with sub-tabs is judged by its active tab alone, even if it has a sub-form too.
    // The pointer returned is borrowed from the sub-form.
    const SubFormTag* inner = object.subTabs ? object.subTabs->GetActive() : object.subForm;
    return inner ? inner->manager.get() : nullptr;
}
