/*
 * Works out how a field looks and takes input, first from its kind alone and then from the object
 * itself. The overload for an object starts from what its kind gives and corrects it by what the
 * object carries: its combo, its button and its height. Nothing is kept between calls, so the
 * answer follows an object whose combo or button changes.
 */
#include "host/program/desktop/fieldtraits.h"

#include <algorithm>
#include <array>

#include "host/screen/screenengine/boundvalue.h"
#include "host/screen/screenengine/combobox.h"

namespace {

struct KindRow {
    FieldKind kind;
    FieldTraits traits;
};
constexpr FieldTraits kList{.dropsList = true}, kDate{.dropsCalendar = true}, kFigure{.isFigure = true},
    kAddress{.hasLines = true, .isAddress = true};

// Kinds that are not here are plain text to type.
constexpr std::array kKinds{
    KindRow{kFieldDate, kDate},
    KindRow{kFieldNumber, kFigure},
    KindRow{kFieldAmount, kFigure},
    KindRow{kFieldAmountShown, kFigure},
    KindRow{kFieldCountShown, kFigure},
    KindRow{kFieldQuantity, kFigure},
    KindRow{kFieldQuantityShown, kFigure},
    KindRow{kFieldMessage, kList},
    KindRow{kFieldPickList, kList},
    KindRow{kFieldLayoutChoice, kList},
    KindRow{kFieldHours, kFigure},
    KindRow{kFieldAddress, kAddress},
    KindRow{kFieldElement, kList},
    KindRow{kFieldUnitPrice, kFigure},
    KindRow{kFieldAddress2, kAddress},
    KindRow{kFieldCustom, kList},
    KindRow{kFieldComboText, kList},
    KindRow{kFieldElementAdd, kList},
    KindRow{kFieldQuantityUnit, {.dropsList = true, .isFigure = true}},
};

constexpr int kTwoLines = 44;  // a text field from this height on takes several lines

}  // namespace

FieldTraits TraitsOf(int16_t kind) {
    auto row =
        std::find_if(kKinds.begin(), kKinds.end(), [kind](const KindRow& r) { return r.kind == kind; });
    // A kind without a row gets every flag false; isShownOnly is then set by IsShownKind for
    // listed and unlisted kinds alike.
    FieldTraits traits = row == kKinds.end() ? FieldTraits{} : row->traits;
    traits.isShownOnly = IsShownKind(kind);
    return traits;
}

namespace {

// Kinds whose entries come from the form: without any there is nothing to drop.
bool OffersEntries(const FormObjTag& object) {
    const bool isOfCombo =
        object.kind == kFieldCustom || object.kind == kFieldComboText || object.kind == kFieldQuantityUnit;
    return !isOfCombo || (object.combo && object.combo->OnWantsButton());
}

}  // namespace

FieldTraits TraitsOf(const FormObjTag& object) {
    FieldTraits traits = TraitsOf(object.kind);
    // This must be settled before isText below: a combo kind without entries then counts as text
    // and may take several lines.
    traits.dropsList = (traits.dropsList && OffersEntries(object)) || object.button.dropsList;
    traits.hasButton = object.button.clicked != nullptr;
    bool isText = !traits.dropsList && !traits.dropsCalendar && !traits.isFigure;
    // A rectangle from 10 to 54 is 44 high and just enough. Addresses have several lines at any
    // height, from their row.
    if (isText && object.rect.bottom - object.rect.top >= kTwoLines) traits.hasLines = true;
    return traits;
}
