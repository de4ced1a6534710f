#include "host/documents/templatedesigns/headerfields.h"

#include <algorithm>
#include <array>

#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/templatewindow.h"

namespace {

constexpr int32_t kByReference = 2, kByValue = 3;
constexpr int16_t kNone = 0;

struct HeaderField {
    int16_t object, onOrders;  // its id on most forms, on sales orders
    int16_t kind, mode;
    FOBinderVoidStar* (*bind)(CTransaction& transaction);
};

// clang-format off
constexpr HeaderField kFields[] = {
    {603, 30003, kFieldElementAdd, kByReference, [](CTransaction& t) { return t.NameBinder(); }},
    {605, kNone, kFieldElementAdd, kByReference, [](CTransaction& t) { return t.AccountBinder(); }},
    {610, 30008, kFieldDate,       kByReference, [](CTransaction& t) { return t.DateBinder(); }},
    {612, 30010, kFieldDocNum,     kByReference, [](CTransaction& t) { return t.DocNumBinder(); }},
    {615, 30015, kFieldAddress,    kByValue,     [](CTransaction& t) { return t.WholeAddressBinder(); }},
    {622, 30022, kFieldAddress,    kByValue,     [](CTransaction& t) { return t.WholeShipToAddressBinder(); }},
    {628, 30028, kFieldText,       kByReference, [](CTransaction& t) { return t.RefDocBinder(); }},
    {630, 30030, kFieldElementAdd, kByReference, [](CTransaction& t) { return t.TermsBinder(); }},
    {632, 30032, kFieldElementAdd, kByReference, [](CTransaction& t) { return t.SalesRepBinder(); }},
    {634, 30034, kFieldDate,       kByReference, [](CTransaction& t) { return t.ShipDateBinder(); }},
    {636, 30036, kFieldString,     kByReference, [](CTransaction& t) { return t.ShipViaBinder(); }},
    {638, 30038, kFieldString,     kByReference, [](CTransaction& t) { return t.FOBBinder(); }},
    {643, 30005, kFieldLongText,   kByReference, [](CTransaction& t) { return t.MemoBinder(); }},
    {654, kNone, kFieldCheck,      kByReference, [](CTransaction& t) { return t.ToPrintBinder(); }},
    {660, 30027, kFieldElement,    kByReference, [](CTransaction& t) { return t.SalesTaxCodeBinder(); }},
    {678, kNone, kFieldDate,       kByReference, [](CTransaction& t) { return t.DueDateBinder(); }},
    {696, 30060, kFieldElement,    kByReference, [](CTransaction& t) { return t.CustomStyleBinder(); }},
    {711, kNone, kFieldCheck,      kByReference, [](CTransaction& t) { return t.AmntInclTaxBinder(); }},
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
        default:
            return 0;
    }
}

}  // namespace

FieldEntry BindHeaderField(int16_t objId, CTransaction& transaction, TemplateWindow& form) {
    auto field = std::ranges::find_if(
        kFields, [objId](const HeaderField& each) { return each.object == objId || each.onOrders == objId; });
    if (field == std::end(kFields)) return form.GetOwnField(objId);
    return FieldEntry(field->kind, field->mode, field->bind(transaction),
                      OfferedType(field->object, transaction.GetTViewType()));
}
