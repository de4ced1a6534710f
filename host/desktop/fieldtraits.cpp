/*
 * Tells how a form field behaves on the desktop: whether it drops a list or calendar, holds a
 * figure, is shown without typing, or takes several lines. The kind alone decides through a table;
 * the overload for an object starts from that answer and adds what its height says.
 */
#include "host/desktop/fieldtraits.h"

#include <algorithm>
#include <array>

namespace {

struct KindRow {
    FieldKind kind;
    FieldTraits traits;
};
// Traits not named here stay at the defaults of FieldTraits.
constexpr FieldTraits kList{.dropsList = true}, kDate{.dropsCalendar = true}, kFigure{.isFigure = true},
    kShown{.isShownOnly = true}, kShownFigure{.isShownOnly = true, .isFigure = true};

// Kinds that are not here are plain text to type.
constexpr std::array kKinds{
    KindRow{kFieldDate, kDate},
    KindRow{kFieldNumber, kFigure},
    KindRow{kFieldAmount, kFigure},
    KindRow{kFieldAmountShown, kShownFigure},
    KindRow{kFieldCountShown, kShownFigure},
    KindRow{kFieldQuantity, kFigure},
    KindRow{kFieldQuantityShown, kShownFigure},
    KindRow{kFieldDateShown, kShown},
    KindRow{kFieldMessage, kList},
    KindRow{kFieldPickList, kList},
    KindRow{kFieldLayoutChoice, kList},
    KindRow{kFieldDocNumShown, kShown},
    KindRow{kFieldHours, kFigure},
    KindRow{kFieldAddress, {.hasLines = true}},
    KindRow{kFieldTextShown, kShown},
    KindRow{kFieldElement, kList},
    KindRow{kFieldElementShown, kShown},
    KindRow{kFieldUnitPrice, kFigure},
    KindRow{kFieldDocNumShown2, kShown},
    KindRow{kFieldAddressShown, {.isShownOnly = true, .hasLines = true}},
    KindRow{kFieldCustom, kList},
    KindRow{kFieldComboText, kList},
    KindRow{kFieldElementAdd, kList},
    KindRow{kFieldQuantityUnit, {.dropsList = true, .isFigure = true}},
    KindRow{kFieldMessageLine, kShown},
    KindRow{kFieldLink, kShown},
};

constexpr int kTwoLines = 44;  // a text field from this height on takes several lines

}  // namespace

FieldTraits TraitsOf(int16_t kind) {
    // The first row of a kind wins, so a second row for the same kind would have no effect.
    auto row =
        std::find_if(kKinds.begin(), kKinds.end(), [kind](const KindRow& r) { return r.kind == kind; });
    return row == kKinds.end() ? FieldTraits{} : row->traits;
}

FieldTraits TraitsOf(const FormObjTag& object) {
    FieldTraits traits = TraitsOf(object.kind);
    // Lists, calendars and figures keep to one line however tall they are. Text that is only shown
    // counts as text here and can get lines too.
    bool isText = !traits.dropsList && !traits.dropsCalendar && !traits.isFigure;
    // A text field from top 100 to bottom 144 is 44 high and gets lines; with bottom 143 it stays
    // as its kind says.
    if (isText && object.rect.bottom - object.rect.top >= kTwoLines) traits.hasLines = true;
    return traits;
}
