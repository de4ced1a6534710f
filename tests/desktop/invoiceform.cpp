/*
 * Shows an invoice window whose fields are bound straight to the members of an InvoiceForm, so a
 * test reads and sets plain variables. The constructor fills in the values, and Open hands their
 * addresses and the object itself to the engine, so the object must stay in place while its window
 * is open. The engine then calls back into Proc for the window, SideProc for the panel and
 * TableProc for the lines, and each gets back to the object through the pointer stored at opening.
 * Proc keeps the window pointer current, which Focus and Close rely on. Edits in fields and cells
 * set one shared dirty flag, and saving clears it.
 */
#include "tests/desktop/invoiceform.h"

#include "host/books/commonkit/moneytext.h"
#include "host/ground/base/scriptthread.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/subforms.h"
#include "host/screen/screenengine/tablefields.h"
#include "tests/support/places.h"

namespace {

HINSTANCE Module() {
    static const HINSTANCE module = NewModule("desktop tests", SourcePath("tests/desktop/res"));
    return module;
}

BalType Money(const char* text) {
    return String2Bal(text);
}

// What the engine holds for a table row: a pointer to the line, not a copy, so an edited cell
// changes lines directly.
struct RowBuffer {
    InvoiceLine* line;
};
// Each column gets its own instance, made from a pointer to a member of InvoiceLine. The address
// is worked out when the function is called, so it follows the buffer to whichever line it is
// bound to. The line must not be null, which is why new buffers start on the blank one.
template <auto Member>
FieldEntry::Place Slot(void* buffer) {
    return &(static_cast<RowBuffer*>(buffer)->line->*Member);
}

}  // namespace

// The due date is 30 days after the invoice date, in keeping with the terms "Net 30".
InvoiceForm::InvoiceForm() : date(CreateDate(15, 12, 2026)), dueDate(CreateDate(14, 1, 2027)) {
    for (const char* name : {"Bay Electric", "Cooper Interiors", "Kern Lighting", "Kern Lighting:Showroom",
                             "Kern Lighting:Warehouse", "Lindqvist Homes"}) {
        // The count before the addition serves as the number, so the customers get 0 to 5 in this
        // order.
        m_customers.AddItem(int32_t(m_customers.GetItemCount()), name);
    }
    // Fixed figures that nothing here recalculates. Payments are negative, so the balance is a
    // plain sum: 1299.30 + 93.58 - 200.00 = 1192.88.
    subtotal = Money("1299.30"), tax = Money("93.58"), payments = Money("-200.00"),
    balance = Money("1192.88");
    openBalance = Money("3410.20"), overdue = Money("1192.88"), creditLimit = Money("5000.00");
    auto add = [this](const char* item, const char* text, const char* quantity, const char* unit,
                      const char* rate, const char* amount, const char* code) {
        // The braces follow the order of declaration in InvoiceLine, where unit and tax come
        // before the amounts. The parameters follow the columns on the screen instead.
        lines.push_back({item, text, unit, code, String2Qnty(quantity), String2Qnty(rate), Money(amount)});
    };
    add("Lamp:Desk", "Desk lamp, brass", "12", "each", "48", "576.00", "Tax");
    add("Lamp:Floor", "Floor lamp, oak, serial numbers LF-2201 to 2204", "4", "each", "129.5", "518.00",
        "Tax");
    add("Cable:3m", "Textile cable, 3 m", "16", "each", "6.25", "100.00", "Tax");
    // An ordinary line to this class. Its amount is written out and matches the lines above:
    // 576.00 + 518.00 + 100.00 = 1194.00.
    add("Subtotal", "Subtotal", "", "", "", "1194.00", "");
    add("Fitting", "Fitting on site", "3", "hour", "55", "165.00", "Non");
}

void InvoiceForm::Open() {
    ScriptThread::Step([this] {
        ComboBox* choices = &m_choices;
        // The numbers are those of the objects in form 600 and must match it, and each kind must
        // suit the type of its variable. Passing this lets the callbacks find the object. The
        // result is not used here, since Proc stores the window on kFormCreate. All lists but the
        // customers' share the empty m_choices.
        FormWinCreateWithTxnView(Module(), 600, &InvoiceForm::Proc, nullptr, 0, TVIEW_INVOICE, nullptr, this,
                                 {{1, kFieldComboText, &customer, &m_customers},
                                  {2, kFieldComboText, &className, choices},
                                  {3, kFieldComboText, &layoutName, choices},
                                  {6, kFieldDate, &date},
                                  {7, kFieldString, &number},
                                  {8, kFieldAddress, &billTo},
                                  {9, kFieldAddress, &shipTo},
                                  {10, kFieldString, &purchaseOrder},
                                  {11, kFieldComboText, &terms, choices},
                                  {12, kFieldDate, &dueDate},
                                  {13, kFieldComboText, &rep, choices},
                                  {20, FieldEntry::Table(sizeof(RowBuffer), &InvoiceForm::TableProc)},
                                  {21, kFieldComboText, &message, choices},
                                  {22, kFieldString, &memo},
                                  {23, kFieldAmountShown, &subtotal},
                                  {24, kFieldAmountShown, &tax},
                                  {25, kFieldAmountShown, &payments},
                                  {26, kFieldAmountShown, &balance},
                                  {30, kFieldCheck, &printLater},
                                  {31, kFieldCheck, &emailLater},
                                  {40, FieldEntry::SubForm(&InvoiceForm::SideProc, this)}});
    });
}

// Does nothing when no window is open. As kFormDestroy clears the pointer, a test may close the
// form itself before TearDown does so again.
void InvoiceForm::Close() {
    if (window) ScriptThread::Step([this] { FormWinAbort(window); });
}

// Takes an object number from the list in Open. The window must be open.
void InvoiceForm::Focus(int16_t object) {
    ScriptThread::Step([this, object] { Input::Focus(FormWinGetObjHandle(window, object)); });
}

int64_t InvoiceForm::Proc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t d1,
                          int64_t) {
    auto* form = static_cast<InvoiceForm*>(FormWinGetRefCon(window));
    switch (event) {
        case kFormCreate:
            form->window = window;
            return 0;
        case kFormDestroy:
            form->window = nullptr;
            return 0;
        case kFormCommands:
            for (const char* command :
                 {"kxw:prev", "kxw:next", "kxw:new", "kxw:save", "kxw:delete", "kxw:print", "kxw:email"}) {
                reinterpret_cast<KXCommandMap*>(d1)->Add(new KXGenericCommand(Module(), command, nullptr));
            }
            return 0;
        case kFormFillBar:
            // A negative result from loading means failure, so this answers 1 on failure and 0 on
            // success.
            return reinterpret_cast<CKXNavBar*>(d1)->LoadFromResource(Module(), 16) < 0;
        case kFormBarcode:
            // Keeps the scanned text for the test to compare, in the order of scanning.
            form->codes.push_back(reinterpret_cast<const char*>(d1));
            return 1;
        case kFormDataChanged:
            form->m_isDirty = true;
            return 0;
        case kFormIsDirty:
            return form->m_isDirty;
        case kFormQueryClose:
            // Lets the window close even with unsaved changes, so no question holds up a test.
            return kGoAhead;
        case kFormSave:
            // The fields already write into the members, so saving has nothing to store. It only
            // counts, for the tests to check, and clears the flag.
            ++form->saves;
            form->m_isDirty = false;
            return 0;
        default:
            return 0;
    }
}

// Answers only the layout event, where d2 carries the panel. The panel has its own stored pointer,
// given with its entry in Open, and its three amounts are bound to members just as in the main
// form.
int64_t InvoiceForm::SideProc(FormMgrTag*, FormEventType event, FormObjTag*, int16_t, int64_t, int64_t d2) {
    if (event != kFormSubFormLayout) return 0;
    auto* side = reinterpret_cast<SubFormTag*>(d2);
    auto* form = static_cast<InvoiceForm*>(SubFormGetRefCon(side));
    return SubFormSetOffsets(side, Module(), 601, 0,
                             {{2, kFieldAmountShown, &form->openBalance},
                              {3, kFieldAmountShown, &form->overdue},
                              {4, kFieldAmountShown, &form->creditLimit},
                              {8, FieldEntry::Html(nullptr)}});
}

int64_t InvoiceForm::Describe(TevraTableTag* table) {
    // Static because Describe has no object to take a list from. Every invoice form shares this
    // empty one.
    static ComboBox items{0};
    // The entries carry no numbers, so their order is that of the table's columns.
    return TableSetOffsets(table, {{kFieldComboText, &Slot<&InvoiceLine::item>, &items},
                                   {kFieldCellText, &Slot<&InvoiceLine::description>},
                                   {kFieldQuantity, &Slot<&InvoiceLine::quantity>},
                                   {kFieldCellText, &Slot<&InvoiceLine::unit>},
                                   {kFieldUnitPrice, &Slot<&InvoiceLine::rate>},
                                   {kFieldAmount, &Slot<&InvoiceLine::amount>},
                                   {kFieldCellText, &Slot<&InvoiceLine::tax>}});
}

// The meaning of w and l changes with the message: a buffer to free in w, a row in w with its
// buffer in l, or a first row in w with a count in l.
int64_t InvoiceForm::TableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    auto* form = static_cast<InvoiceForm*>(FormWinGetRefCon(FormWinGetHandleFromTable(table)));
    switch (message) {
        case kTableDescribe:
            return Describe(table);
        case kTableCount:
            return int64_t(form->lines.size());
        case kTableNewBuffer:
            // Starts on the blank line so that Slot has something to point at before the first
            // binding. The buffer is deleted on kTableFreeBuffer.
            return reinterpret_cast<int64_t>(new RowBuffer{&form->m_blank});
        case kTableFreeBuffer:
            delete reinterpret_cast<RowBuffer*>(w);
            return 1;
        case kTableBindRow: {
            // A row past the end shows the blank line. With the five lines of the constructor, row
            // 4 is the fitting and row 5 is blank. A negative row becomes a huge number in the
            // cast and ends up there too.
            bool isLine = size_t(w) < form->lines.size();
            reinterpret_cast<RowBuffer*>(l)->line = isLine ? &form->lines[size_t(w)] : &form->m_blank;
            return 0;
        }
        case kTableCellChanged:
            form->m_isDirty = true;
            return 0;
        case kTableAddRow:
        case kTableInsertRows:
            // Puts one empty line before row w, or at the end if w equals the count. This can move
            // the other lines in memory, so rows must be bound again before their buffers are
            // used.
            form->lines.insert(form->lines.begin() + w, InvoiceLine());
            return 1;
        case kTableDeleteRows:
            // Removes l lines from w on: w = 1 and l = 2 take out rows 1 and 2. The sum w + l must
            // not exceed the count.
            form->lines.erase(form->lines.begin() + w, form->lines.begin() + w + l);
            return 1;
        default:
            return 0;
    }
}
