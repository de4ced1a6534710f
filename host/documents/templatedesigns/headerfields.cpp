#include "host/documents/templatedesigns/headerfields.h"

#include <algorithm>
#include <array>

#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/formnumbers.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/documents/templatedesigns/templatewindow.h"

namespace {

struct HeaderField {
    int16_t object;  // its usual number
    int16_t kind;
    FOBinderVoidStar* (*bind)(CTransaction& transaction);
};

// clang-format off
constexpr HeaderField kFields[] = {
    {603, kFieldElementAdd, [](CTransaction& t) { return t.NameBinder(); }},
    {605, kFieldElementAdd, [](CTransaction& t) { return t.AccountBinder(); }},
    {610, kFieldDate,       [](CTransaction& t) { return t.DateBinder(); }},
    {612, kFieldDocNum,     [](CTransaction& t) { return t.DocNumBinder(); }},
    {615, kFieldAddress,    [](CTransaction& t) { return t.WholeAddressBinder(); }},
    {622, kFieldAddress,    [](CTransaction& t) { return t.WholeShipToAddressBinder(); }},
    {628, kFieldText,       [](CTransaction& t) { return t.RefDocBinder(); }},
    {630, kFieldElementAdd, [](CTransaction& t) { return t.TermsBinder(); }},
    {632, kFieldElementAdd, [](CTransaction& t) { return t.SalesRepBinder(); }},
    {634, kFieldDate,       [](CTransaction& t) { return t.ShipDateBinder(); }},
    {636, kFieldString,     [](CTransaction& t) { return t.ShipViaBinder(); }},
    {638, kFieldString,     [](CTransaction& t) { return t.FOBBinder(); }},
    {643, kFieldLongText,   [](CTransaction& t) { return t.MemoBinder(); }},
    {654, kFieldCheck,      [](CTransaction& t) { return t.ToPrintBinder(); }},
    {660, kFieldElement,    [](CTransaction& t) { return t.SalesTaxCodeBinder(); }},
    {678, kFieldDate,       [](CTransaction& t) { return t.DueDateBinder(); }},
    {696, kFieldElement,    [](CTransaction& t) { return t.CustomStyleBinder(); }},
    {711, kFieldCheck,      [](CTransaction& t) { return t.AmntInclTaxBinder(); }},
};
// clang-format on

// Of its list a field offers only what may stand there: one more than the type of the record, 0 for all.
int32_t OfferedType(int16_t object, TViewType view) {
    using namespace KxEnumerations;
    const bool isOwed = view == TVIEW_INVOICE || view == TVIEW_CREDMEMO;
    switch (object) {
        case 603:
            return 1 + (view == TVIEW_PURCHORD ? kNameVendor : kNameCustomer);
        case 605:
            return isOwed ? 1 + kAccntReceivable : 0;
        case 696:
            return 1 + TemplateTypeOfView(view);
        default:
            return 0;
    }
}

}  // namespace

FieldEntry BindHeaderField(int16_t objId, CTransaction& transaction, TemplateWindow& form) {
    const int16_t usual = FormNumbers::OfLayout(form.GetRectResID(false)).Usual(objId);
    auto field = std::ranges::find(kFields, usual, &HeaderField::object);
    if (field == std::end(kFields)) return form.GetOwnField(objId);
    return FieldEntry(field->kind, field->bind(transaction),
                      OfferedType(field->object, transaction.GetTViewType()));
}
