/*
 * Finds the template for an invoice made from orders, in three steps: the one chosen for that
 * purpose, then one of a fixed name, then a new one of that name. A new one is the usual invoice
 * template with some order columns switched on.
 */
#include "host/documents/templatedesigns/orderinvoicestyles.h"

#include "host/documents/templatedesigns/formstyle.h"

namespace {

constexpr int16_t kOrdered = 27, kInvoicedBefore = 28, kOrderNumber = 29, kBackordered = 30;

void FindOrMake(CCustomStyle& out, const char* name, std::initializer_list<int16_t> columns) {
    if (GetStyleDefault(out, TVIEW_INVOICE, kStyleFromOrder)) return;
    InvoiceStyle style(nullptr);
    if (!style.m_Read(name, true)) {
        ELStyleGetDefaultForView(&out, TVIEW_INVOICE, 0);
        ELStyleSetDefaultForView(TVIEW_INVOICE, out,
                                 kStyleOrdinary);  // whichever comes first in the list from now on
        style.GetFieldManager()->Read(out.GetDesign());
        for (int16_t column : columns) {
            // The field manager must know each column asked for, as its answer is used unchecked.
            FormField& field = *style.GetFieldManager()->GetColumnFieldByID(column);
            field.SetScreenOn(true);
            field.SetPrintOn(true);
        }
        style.m_Write(name);
    }
    // The record number is set after a possible write, so a template just made counts too.
    out.SetRecNum(style.m_GetCustomStyle().GetRecNum());
    if (out.IsNotValid()) ELStyleGetDefaultForView(&out, TVIEW_INVOICE, 0);
}

}  // namespace

void CreateSOInvoiceStyle(CCustomStyle& out) {
    FindOrMake(out, "Invoice from Order", {kOrdered, kInvoicedBefore, kBackordered});
}
void CreateSOsInvoiceStyle(CCustomStyle& out) {
    FindOrMake(out, "Invoice from Orders", {kOrderNumber, kOrdered, kBackordered});
}
