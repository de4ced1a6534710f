// Which fields and columns each kind of form has, and what they are called as long as nobody renames them.

#include <algorithm>
#include <string>

#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/customstyle.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/templatedesigns/formfields.h"
#include "host/documents/templatedesigns/formnumbers.h"

namespace {

// --- Kinds of forms, by template type ---

enum Forms : uint16_t {
    // Bit n stands for template type n, so these must keep the order of kTitles: type 3 gives 1 <<
    // 3 = 8, which is kPurchaseOrders here and "Purchase Order" there.
    kInvoices = 1 << 0,
    kCreditMemos = 1 << 1,
    kReceipts = 1 << 2,
    kPurchaseOrders = 1 << 3,
    kStatements = 1 << 4,
    kEstimates = 1 << 5,
    kSalesOrders = 1 << 6,
    kBuilds = 1 << 7,
    kPaymentReceipts = 1 << 8,
    kBillPayments = 1 << 9,
    kSales = kInvoices | kCreditMemos | kReceipts | kEstimates | kSalesOrders,
    // Only these kinds take their columns from kColumns. The two payments have short lists of
    // their own, and statements get none from the constructor.
    kWithItems = kSales | kPurchaseOrders | kBuilds,
    kPayments = kPaymentReceipts | kBillPayments,
    // The bits above kBillPayments belong to no kind. They do no harm, as a row is tested against
    // the single bit of one form.
    kAll = 0xFFFF,
};

// Indexed by template type; the constructor takes the title of the STYLE_TITLE field from here.
constexpr const char* kTitles[kTemplateTypes] = {
    "Invoice",  "Credit Memo", "Sales Receipt",  "Purchase Order",  "Statement",
    "Estimate", "Sales Order", "Assembly Build", "Payment Receipt", "Bill Payment",
};

// A row gives its field to each kind whose bit is in forms. One id may have several rows with
// different titles, as STYLE_NUMBER has, but their forms must not overlap, or a form would get the
// same field twice.
struct FieldRow {
    int32_t id;
    uint16_t forms;
    // The numbers are the usual ones; OwnPlace() turns them into those of the form's own layout.
    FormField::Place place;
    const char* title;
    bool isOnScreen = true, isOnPrint = true;  // else it is there for who switches it on
};
// Marks label and value numbers that count within the footer, where numbering starts again: 0 and
// 1 are the message, 14 and 15 the total.
constexpr bool kFooter = true;

// clang-format off
constexpr FieldRow kFields[] = {
    {STYLE_DATE,           kAll & ~kPaymentReceipts,              {609, 610}, "Date"},
    {STYLE_DATE,           kPaymentReceipts,                      {}, "Date Received"},
    {STYLE_NUMBER,         kPaymentReceipts,                      {}, "Check/Ref. No."},
    {STYLE_ADDRESS,        kPaymentReceipts,                      {}, "Received From"},
    {STYLE_PAYMENTMETHOD,  kPaymentReceipts,                      {}, "Payment Method"},
    {STYLE_TOTAL,          kPaymentReceipts,                      {}, "Payment Amount"},
    {STYLE_NUMBER,         kInvoices,                             {611, 612}, "Invoice #"},
    {STYLE_NUMBER,         kCreditMemos,                          {611, 612}, "Credit #"},
    {STYLE_NUMBER,         kReceipts,                             {611, 612}, "Sale #"},
    {STYLE_NUMBER,         kPurchaseOrders,                       {611, 612}, "PO #"},
    {STYLE_NUMBER,         kEstimates,                            {611, 612}, "Estimate #"},
    {STYLE_NUMBER,         kSalesOrders,                          {611, 612}, "S.O. #"},
    {STYLE_NUMBER,         kBuilds,                               {611, 612}, "Build #"},
    {STYLE_NUMBER,         kBillPayments,                         {}, "Check No."},
    {STYLE_REFERENCE,      kBillPayments,                         {}, "Ref. No."},
    {STYLE_ADDRESS,        kBillPayments,                         {}, "Paid To"},
    {STYLE_PAYMENTMETHOD,  kBillPayments,                         {}, "Paid by"},
    {STYLE_TOTAL,          kBillPayments,                         {}, "Amount Paid"},
    {STYLE_ADDRESS,        kInvoices,                             {613, 615}, "Bill to"},
    {STYLE_ADDRESS,        kReceipts,                             {613, 615}, "Sold to"},
    {STYLE_ADDRESS,        kPurchaseOrders,                       {613, 615}, "Order from"},
    {STYLE_ADDRESS,        kCreditMemos | kEstimates | kSalesOrders, {613, 615}, "Customer"},
    {STYLE_SHIPTO,         (kSales | kPurchaseOrders) & ~kCreditMemos, {620, 622}, "Ship to"},
    {STYLE_SHIPTO,         kCreditMemos,                          {620, 622}, "Ship to", true, false},
    {STYLE_REFERENCE,      kSales & ~kReceipts,                   {627, 628}, "P.O. number"},
    {STYLE_REFERENCE,      kReceipts,                             {627, 628}, "Check no."},
    {STYLE_PAYMENTMETHOD,  kReceipts,                             {629, 630}, "Payment method"},
    {STYLE_TERMS,          (kSales | kPurchaseOrders) & ~(kReceipts | kCreditMemos), {629, 630}, "Terms"},
    {STYLE_DUEDATE,        kInvoices,                             {677, 678}, "Due date"},
    {STYLE_SALESREP,       kSales,                                {631, 632}, "Rep"},
    {STYLE_SHIPDATE,       kSales,                                {633, 634}, "Ship date"},
    {STYLE_SHIPDATE,       kPurchaseOrders,                       {633, 634}, "Expected"},
    {STYLE_SHIPVIA,        kSales,                                {635, 636}, "Via"},
    {STYLE_SHIPVIA,        kPurchaseOrders,                       {635, 636}, "Ship via"},
    {STYLE_FOB,            kSales | kPurchaseOrders,              {637, 638}, "FOB"},
    {STYLE_MESSAGE,        kWithItems & ~kBuilds,                 {0, 1, kFooter}, "Message"},
    {STYLE_TOTAL,          kAll & ~(kStatements | kPayments), {14, 15, kFooter}, "Total"},
    {STYLE_TOTAL,          kStatements,                           {}, "Amount due"},
    {STYLE_ADDRESS,        kStatements,                           {}, "To"},
    {STYLE_TERMS,          kStatements,                           {}, "Terms"},
    {STYLE_PREPAYMENTS,    kInvoices,                             {19, 20, kFooter}, "Payments applied"},
    {STYLE_PREPAYMENTS,    kSalesOrders,                          {19, 20, kFooter}, "Prepayment applied"},
    {STYLE_BALANCEDUE,     kInvoices | kSalesOrders,              {21, 22, kFooter}, "Balance due"},
    {STYLE_BACKORDERED,    kInvoices | kSalesOrders | kPurchaseOrders, {}, "Backordered"},
    {STYLE_INVOICED,       kSalesOrders,                          {}, "Invoiced"},
    {STYLE_RECEIVED,       kPurchaseOrders,                       {}, "Received"},
    {STYLE_BILLED,         kPurchaseOrders,                       {}, "Billed"},
    {STYLE_RECEIVEDSTATUS, kPurchaseOrders,                       {}, "Status"},
    {STYLE_DUEDATE,        kPurchaseOrders,                       {677, 678}, "Due date", false, false},
    {STYLE_PASTDUESTAMP,   kInvoices,                             {}, "Past due stamp"},
};

// clang-format on

// --- Columns of lines ---

bool TracksSerials() {
    // Sales must have the numbers switched on, and the company must track at least one of serials
    // and lots. One without the other leaves column 45 unused.
    return NumberPrefs().GetSerialNumberSales() &&
           (NumberPrefs().GetSerialNumberTracking() || NumberPrefs().GetLotNumberTracking());
}
bool TracksExpiry() {
    return NumberPrefs().GetExpirationDateSales() && NumberPrefs().IsExpirationDateFeatureEnabled();
}

// The column is its usual number, which the layout of a form may replace by another. ColumnsOf()
// does not ask isUsed, so a form lists columns that the company has no use for; IsColumnUsed() is
// what tells them apart.
struct ColumnRow {
    int16_t column;
    bool isUsual;             // else it is there for who switches it on
    bool (*isUsed)();         // by this company; null: by all
    bool isInternal = false;  // no customer needs it: printed only for who switches that on
    uint16_t forms = kAll;
};
// From the left, as a line is typed: what is entered on each one comes before what only some need.
constexpr ColumnRow kColumns[] = {
    {9, false, nullptr},
    {1, true, nullptr},
    {31, false, nullptr},
    {2, true, nullptr},
    {10, true, nullptr},
    {33, true, [] { return StockPrefs().GetUoMFeature() != 0; }},
    {13, true, nullptr},
    {14, true, nullptr},
    {26, true, nullptr},
    {44, true, [] { return bool(StockPrefs().GetMultiSite()); }, true},
    {47, true, [] { return StockPrefs().GetMultiSite() && StockPrefs().GetRSB(); }, true},
    {45, true, &TracksSerials, false, kAll & ~kPurchaseOrders},  // they are known when the goods come
    {51, true, &TracksExpiry, false, kAll & ~kPurchaseOrders},
    {8, true, [] { return bool(PrefGetPrefHandle()->GetUseClasses()); }, true},
    {25, true, nullptr, true, kPurchaseOrders},
    {11, false, nullptr},
    {46, false, nullptr},
    {29, false, nullptr, false, kInvoices},
    {27, false, nullptr, false, kInvoices},
    {28, false, nullptr, false, kInvoices},
    {30, false, nullptr, false, kInvoices},
};

// In front of the class, behind what tells which item it is.
void AddCustomItemFields(std::vector<FormField>& columns, const FormNumbers& numbers) {
    // Every slot is gone through, in use or not. One that is not in use still becomes a column,
    // switched off for both screen and print.
    CustItemFieldDfnTag defined[kCustomItemFields];
    GetCustomItemFields(defined);
    for (int32_t i = 0; i < kCustomItemFields; ++i) {
        const int16_t column = numbers.Own(ItemCustomColumn(i));
        const bool isOn = defined[i].inUse != 0;
        // A layout without this column has no number for it, and the slot is left out. Otherwise
        // label and value share the one column number.
        if (column != FormNumbers::kNone)
            columns.push_back({STYLE_ITEMCUSTOM + i, {column, column}, defined[i].name, isOn, isOn});
    }
}

// The result keeps the order of kColumns, which Number() later writes into the fields, so moving a
// row of the table moves the column on the form.
std::vector<FormField> ColumnsOf(int32_t form, const FormNumbers& numbers) {
    constexpr int16_t kClass = 8, kNumbers = 45;
    // Column 45 takes its title from the preferences, while the other rows are named by the
    // layout.
    const Util::TString titleOfNumbers = NumberPrefs().GetSerialOrLotNumberStr();
    std::vector<FormField> columns;
    for (const ColumnRow& row : kColumns) {
        // The row of the class only marks the spot here. This comes before the checks below, so
        // the custom fields are added even where the layout has no class column; without that row
        // in kColumns they would be missing from every form.
        if (row.column == kClass) AddCustomItemFields(columns, numbers);
        const int16_t own = numbers.Own(row.column);
        // For a purchase order form is 8: a row for kInvoices has 1 & 8 = 0 and is skipped, while
        // the row of column 25 has 8 & 8 and stays.
        if (own == FormNumbers::kNone || !(row.forms & form)) continue;
        // The id remains the usual column, which GetUsualColumn() relies on, and only the place
        // holds the layout's own number. An internal column such as 44 starts on screen but off in
        // print; column 9, not being usual, starts off in both.
        columns.push_back({row.column,
                           {own, own},
                           row.column == kNumbers ? titleOfNumbers.c_str() : numbers.TitleOf(row.column),
                           row.isUsual,
                           row.isUsual && !row.isInternal});
    }
    return columns;
}

// Of what a payment has paid, numbered from 1.
std::vector<FormField> ColumnsOfPayment(std::initializer_list<const char*> titles) {
    std::vector<FormField> columns;
    // The size is read before the new column goes in, so the first gets 0 + 1 = 1 and seven titles
    // get 1 to 7.
    for (const char* title : titles) columns.push_back({int32_t(columns.size()) + 1, {}, title});
    return columns;
}

FormField::Place OwnPlace(const FormField::Place& usual, const FormNumbers& layout) {
    // Footer numbers must be looked up in the footer's layout: {14, 15, kFooter} goes through
    // Footer(), {609, 610} through the layout itself.
    const FormNumbers numbers = usual.isInFooter ? layout.Footer() : layout;
    return {numbers.Own(usual.label), numbers.Own(usual.value), usual.isInFooter};
}

// All slots become fields, those not in use switched off. Their places come straight from
// NameCustomPlace() and do not pass through OwnPlace().
void AddCustomNameFields(std::vector<FormField>& fields) {
    CustItemFieldDfnTag defined[kCustomNameFields];
    GetCustomNameFields(defined);
    for (int32_t i = 0; i < kCustomNameFields; ++i) {
        const bool isOn = defined[i].inUse != 0;
        fields.push_back({STYLE_NAMECUSTOM + i, NameCustomPlace(i), defined[i].name, isOn, isOn});
    }
}

// The definitions are those of items, yet the ids start at STYLE_NAMECUSTOM, like those of the
// name fields. One form must therefore never get both sets; the constructor gives this one to
// builds alone.
void AddCustomAssemblyFields(std::vector<FormField>& fields) {
    CustItemFieldDfnTag defined[kCustomItemFields];
    GetCustomItemFields(defined);
    for (int32_t i = 0; i < kCustomItemFields; ++i) {
        const bool isOn = defined[i].inUse != 0;
        fields.push_back({STYLE_NAMECUSTOM + i, AssemblyCustomPlace(i), defined[i].name, isOn, isOn});
    }
}

void Number(std::vector<FormField>& fields) {
    // The order is the position in the vector, from 0. A field added after this call would not be
    // numbered in line with the rest.
    for (int32_t order = 0; FormField & field : fields) field.SetOrder(order++);
}

}  // namespace

int16_t ItemCustomColumn(int32_t index) {
    constexpr int32_t kFirstPart = 5;  // columns 3 to 7, the others from 34 on
    // Index 4 gives column 7, index 5 gives 34 and index 6 gives 35. An index above 14 would reach
    // 44, which kColumns has for a column of another kind.
    return int16_t(index < kFirstPart ? 3 + index : 34 + index - kFirstPart);
}

int16_t FormField::GetUsualColumn() const {
    // Undoes what the columns were made with: the id STYLE_ITEMCUSTOM + 5 gives index 5 and so
    // column 34, while any lower id is the usual column already. It suits the columns from
    // ColumnsOf(); those of a payment are merely counted.
    return m_id >= STYLE_ITEMCUSTOM ? ItemCustomColumn(m_id - STYLE_ITEMCUSTOM) : int16_t(m_id);
}

FormField::Place NameCustomPlace(int32_t index) {
    constexpr int32_t kFirstPart = 7;  // from object 681 on, the others from 942 on
    // Each field takes two numbers, the value right behind its label: index 0 has 681 and 682,
    // index 6 has 693 and 694, index 7 has 942 and 943.
    const int16_t label = int16_t(index < kFirstPart ? 681 + 2 * index : 942 + 2 * (index - kFirstPart));
    return {label, int16_t(label + 1)};
}

FormField::Place AssemblyCustomPlace(int32_t index) {
    constexpr int32_t kFirstLabel = 30525;
    // Index 3 gives 30531 for the label and 30532 for the value. The numbers fit into 16 bits up
    // to index 1120.
    return {int16_t(kFirstLabel + 2 * index), int16_t(kFirstLabel + 2 * index + 1)};
}

bool IsColumnUsed(int16_t column) {
    auto row = std::ranges::find(kColumns, column, &ColumnRow::column);
    // Takes the usual number, not the layout's own. A column outside the table, such as one of a
    // custom field, counts as used, and so does a row without a condition. The order of the tests
    // matters: the end of the table must not be read, nor a null function called.
    return row == std::end(kColumns) || !row->isUsed || row->isUsed();
}

FormFieldManager::FormFieldManager(int32_t templateType) : m_templateType(templateType) {
    // An unknown type leaves both lists empty. The check must come first, as the type is used
    // below as a shift and as an index into kTitles.
    if (templateType < 0 || templateType >= kTemplateTypes) return;
    const int32_t form = 1 << templateType;
    const FormNumbers layout = FormNumbers::OfTemplate(templateType);
    // The title is a single object, so 608 serves as both label and value.
    fields.push_back({STYLE_TITLE, OwnPlace({608, 608}, layout), kTitles[templateType]});
    for (const FieldRow& row : kFields) {
        if (!(row.forms & form)) continue;
        fields.push_back({row.id, OwnPlace(row.place, layout), row.title, row.isOnScreen, row.isOnPrint});
    }
    // The two sets of custom fields go to different kinds: sales forms and purchase orders have
    // those of names, builds those of items. Statements and payments have neither.
    if (form & (kSales | kPurchaseOrders)) AddCustomNameFields(fields);
    if (form & kBuilds) AddCustomAssemblyFields(fields);
    // A memo is the company's own, but for that of a payment, which stands on its check too.
    if (form != kStatements)
        fields.push_back({STYLE_MEMO, OwnPlace({642, 643}, layout), "Memo", true, (form & kPayments) != 0});
    // Comes after the memo, the last field to be added, so that each one has its number.
    Number(fields);
    // Columns have a numbering of their own within the layout, apart from that of the fields
    // above.
    if (form & kWithItems) columns = ColumnsOf(form, layout.Columns());
    if (form == kBillPayments)
        columns = ColumnsOfPayment(
            {"Date", "Type", "Reference", "Original Amt.", "Balance Due", "Discount", "Payment"});
    if (form == kPaymentReceipts) columns = ColumnsOfPayment({"Date", "Number", "Amount Applied"});
    Number(columns);
}
