/*
 * One table serves two readers, so that a field is described once for the screen and once for
 * paper. BindHeaderField starts from the number of an object in the window and takes the row's
 * kind and binder, while FindPrintedField starts from the number of a field in the template and
 * takes the row's text and the part of the content where it belongs. The rows hold no state: each
 * function in them gets the transaction when it is called. The two keys are independent, and a row
 * may lack one side.
 */
#include "host/documents/templatedesigns/headerfields.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/catalogmodel/salesrep.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/term.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/formcolumns.h"
#include "host/documents/templatedesigns/formnumbers.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/documents/templatedesigns/templatewindow.h"

namespace {

// A job is billed to its customer.
QString AddressOf(const CTransaction& t) {
    // The address on the transaction wins. Only when it is empty does the name alone stand in its
    // place.
    const QString address = FormText(t.GetAddress());
    return address.isEmpty() ? FormText(t.GetName().GetPayToTheOrderOfName()) : address;
}

using T = CTransaction&;
using Printed = const CTransaction&;
// Pointers to members let a row say into which list of the content its value goes before there is
// any content. A row that ends after its binder keeps the defaults, id 0 and no text, and so is
// never printed. The row with object 0 is the reverse: it has no binder and serves paper alone.
constexpr auto kIdentity = &FormContent::identity, kAddresses = &FormContent::addresses,
               kTerms = &FormContent::terms;

// clang-format off
constexpr HeaderField kFields[] = {
    {603, kFieldElementAdd, [](T t) { return t.NameBinder(); }},
    {605, kFieldElementAdd, [](T t) { return t.AccountBinder(); }},
    {610, kFieldDate,       [](T t) { return t.DateBinder(); },               STYLE_DATE,      kIdentity,  [](Printed t) { return FormText(t.GetDate()); }},
    {612, kFieldDocNum,     [](T t) { return t.DocNumBinder(); },             STYLE_NUMBER,    kIdentity,  [](Printed t) { return FormText(t.GetDocNum()); }},
    {615, kFieldAddress,    [](T t) { return t.WholeAddressBinder(); },       STYLE_ADDRESS,   kAddresses, &AddressOf},
    {622, kFieldAddress,    [](T t) { return t.WholeShipToAddressBinder(); }, STYLE_SHIPTO,    kAddresses, [](Printed t) { return FormText(t.GetShipTo()); }},
    {628, kFieldText,       [](T t) { return t.RefDocBinder(); },             STYLE_REFERENCE, kTerms,     [](Printed t) { return FormText(t.GetRefDoc()); }},
    {630, kFieldElementAdd, [](T t) { return t.TermsBinder(); },              STYLE_TERMS,     kTerms,     [](Printed t) { return FormText(t.GetTerms()); }},
    {632, kFieldElementAdd, [](T t) { return t.SalesRepBinder(); },           STYLE_SALESREP,  kTerms,     [](Printed t) { return FormText(t.GetSalesRep()); }},
    {634, kFieldDate,       [](T t) { return t.ShipDateBinder(); },           STYLE_SHIPDATE,  kTerms,     [](Printed t) { return FormText(t.GetShipDate()); }},
    {636, kFieldString,     [](T t) { return t.ShipViaBinder(); },            STYLE_SHIPVIA,   kTerms,     [](Printed t) { return FormText(t.GetShipVia()); }},
    {638, kFieldString,     [](T t) { return t.FOBBinder(); },                STYLE_FOB,       kTerms,     [](Printed t) { return FormText(t.GetFOB()); }},
    {643, kFieldLongText,   [](T t) { return t.MemoBinder(); }},
    {654, kFieldCheck,      [](T t) { return t.ToPrintBinder(); }},
    {660, kFieldElement,    [](T t) { return t.SalesTaxCodeBinder(); }},
    {678, kFieldDate,       [](T t) { return t.DueDateBinder(); },            STYLE_DUEDATE,   kTerms,     [](Printed t) { return FormText(t.GetDueDate()); }},
    {696, kFieldElement,    [](T t) { return t.CustomStyleBinder(); }},
    {711, kFieldCheck,      [](T t) { return t.AmntInclTaxBinder(); }},
    {0,   kFieldElement,    nullptr,                                          STYLE_PAYMENTMETHOD, kTerms, [](Printed t) { return FormText(t.GetPaymentMethod()); }},  // of a receipt
};
// clang-format on

// Of its list a field offers only what may stand there: one more than the type of the record, 0 for all.
int32_t OfferedType(int16_t object, TViewType view) {
    using namespace KxEnumerations;
    // Only these two narrow the accounts to receivables. For the other views 605 yields 0, and the
    // whole list is offered.
    const bool isOwed = view == TVIEW_INVOICE || view == TVIEW_CREDMEMO;
    switch (object) {
        case 603:
            return 1 + (view == TVIEW_PURCHORD ? kNameVendor : kNameCustomer);
        case 605:
            return isOwed ? 1 + kAccntReceivable : 0;
        case 696:
            // Adding one keeps template type 0 apart from 0 for all: type 0 gives 1, type 3 gives
            // 4, and a view without templates gives -1 + 1 = 0.
            return 1 + TemplateTypeOfView(view);
        default:
            return 0;
    }
}

}  // namespace

// An id of 0 finds the first row that has none, which has no text either, so the answer is null.
// Callers may therefore use the text of what they get without a check.
const HeaderField* FindPrintedField(int32_t id) {
    auto field = std::ranges::find(kFields, id, &HeaderField::id);
    return field == std::end(kFields) || !field->text ? nullptr : &*field;
}

// A layout may number its objects in its own way, so the number is turned into the usual one
// before the table is searched. The form gets the original number for a field that is not in the
// table, since it knows only its own.
FieldEntry BindHeaderField(int16_t objId, CTransaction& transaction, TemplateWindow& form) {
    const int16_t usual = FormNumbers::OfLayout(form.GetRectResID(false)).Usual(objId);
    auto field = std::ranges::find(kFields, usual, &HeaderField::object);
    if (field == std::end(kFields)) return form.GetOwnField(objId);
    // The view narrows the list by the row's usual number, because OfferedType knows no others.
    return FieldEntry(field->kind, field->bind(transaction),
                      OfferedType(field->object, transaction.GetTViewType()));
}
