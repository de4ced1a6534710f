/*
 * Turns a transaction into the texts of its printout. ContentOf makes one ContentBuilder, whose
 * Build fills a FormContent step by step, and the order counts: AddLines picks the columns and
 * adds up m_sum, DropEmptyColumns needs the finished lines, and AddTotals needs the sum. Constant
 * tables hold the usual titles, the numbers of the window's fields and the sign in which each form
 * is stored, while the template may hide a field or rename it. Slips leave out the price columns
 * and the totals.
 */
#include "host/templatedesigns/formcontent.h"

#include <QStringList>
#include <algorithm>

#include "host/commonkit/moneytext.h"
#include "host/postingkernel/links.h"
#include "host/postingmodel/salestransaction.h"
#include "host/settingsstore/prefs.h"

using namespace KxEnumerations;

namespace {

// --- What differs from form to form ---

struct FormKind {
    int32_t templateType;
    const char *number, *partner;
    bool isStoredNegative;  // quantities and amounts of its lines
    bool isOwed;            // payments count against it
};
// The first row also serves as the fallback of FormOf, so it must stay in front. A type without a
// row, such as 4, is treated like type 0.
constexpr FormKind kForms[] = {
    {0, "Invoice #", "Bill to", true, true},    {1, "Credit #", "Customer", false, false},
    {2, "Sale #", "Sold to", true, false},      {3, "P.O. #", "Vendor", false, false},
    {5, "Estimate #", "Customer", true, false}, {6, "S.O. #", "Customer", true, false},
    {7, "Build #", "", false, false},
};

// Printouts for those who pack: no prices, and nothing to be paid.
constexpr struct {
    int32_t kind;
    const char* title;
} kSlips[] = {{kPrintInvoicePackingSlip, "Packing Slip"},
              {kPrintPackingSlip, "Packing Slip"},
              {kPrintPickList, "Pick List"}};

const FormKind& FormOf(const CTransaction& transaction) {
    auto form =
        std::ranges::find(kForms, TemplateTypeOfView(transaction.GetTViewType()), &FormKind::templateType);
    return form == std::end(kForms) ? kForms[0] : *form;
}
// Null means that the kind is no slip; the builder tests for this wherever prices or totals are
// concerned.
const char* SlipTitle(int32_t kind) {
    for (const auto& slip : kSlips) {
        if (slip.kind == kind) return slip.title;
    }
    return nullptr;
}

// --- Texts ---

QString TextOf(const char* text) {
    // Trimming makes a text of mere blanks empty, and AddValue and DropEmptyColumns leave out what
    // is empty.
    return QString::fromUtf8(text).trimmed();
}
QString TextOf(DateType32 date) {
    return QString::fromUtf8(DateToString(date).c_str());
}
QString NameOf(const CAbstractEdListElement& element) {
    // An element that isn't valid, such as terms that were not chosen, gives an empty text and so
    // no entry.
    return element.IsValid() ? TextOf(element.GetName()) : QString();
}

// --- Header ---

struct HeaderRow {
    int16_t object;  // of the window
    const char* label;
    QString (*text)(const CTransaction& t);
};
// Printed in this order. The lambdas capture nothing, so they fit the plain function pointer and
// the table can be constexpr.
constexpr HeaderRow kTerms[] = {
    {628, "P.O. number", [](const CTransaction& t) { return TextOf(t.GetRefDoc()); }},
    {630, "Terms", [](const CTransaction& t) { return NameOf(t.GetTerms()); }},
    {678, "Due date", [](const CTransaction& t) { return TextOf(t.GetDueDate()); }},
    {632, "Rep", [](const CTransaction& t) { return NameOf(t.GetSalesRep()); }},
    {634, "Ship date", [](const CTransaction& t) { return TextOf(t.GetShipDate()); }},
    {636, "Ship via", [](const CTransaction& t) { return TextOf(t.GetShipVia()); }},
    {638, "F.O.B.", [](const CTransaction& t) { return TextOf(t.GetFOB()); }},
};

// --- Lines ---

struct ColumnRow {
    // Found in the template by exact number, see FieldOfColumn.
    int16_t column;  // of the window's table
    const char* title;
    // 0 marks a column that stays even when all its cells are empty.
    int width;
    // isPrice keeps the column off slips.
    bool isFigure, isPrice;
    QString (*text)(const CItemTarget& line, bool isNegative);
};

// Brings a stored figure to the sign the reader expects: on an invoice -120 is shown as 120.
BalType Shown(const BalType& value, bool isNegative) {
    return isNegative ? BalNegate(value) : value;
}
QString PriceText(const CItemTarget& line, bool) {
    // The price is printed with the sign it has; only quantities and amounts are turned round.
    return TextOf(Money2Str(line.GetUOMProperUnitPrice(), kMoneyRate | kMoneyPercentToo));
}
bool IsHeading(const CItemTarget& line) {
    return line.GetItem().GetType() == kItemGroup;
}
// These lines repeat amounts of other lines, so AddLine keeps them out of the sum.
bool IsSum(const CItemTarget& line) {
    return line.GetItem().GetType() == kItemSubtotal || line.GetItem().GetType() == kItemGroupEnd;
}
QString AmountText(const CItemTarget& line, bool isNegative) {
    // A line without an item and without an amount is only a remark, and its cell stays empty
    // instead of showing a zero.
    const bool isRemark = line.GetItem().IsEmptyItem() && !IsNonZero(line.GetAmount());
    return isRemark || IsHeading(line) ? QString() : TextOf(Money2Str(Shown(line.GetAmount(), isNegative)));
}
QString QuantityText(const CItemTarget& line, bool isNegative) {
    return TextOf(Money2Str(Shown(line.GetUOMQuantity(), isNegative)));
}

QString TaxText(const CItemTarget& line, bool) {
    return IsSum(line) ? QString() : NameOf(line.GetSalesTaxCode());
}

// The order here is the order on paper. AddLines skips what the template hides or a slip must not
// show.
constexpr ColumnRow kColumns[] = {
    {9, "Serviced", 58, false, false, [](const CItemTarget& l, bool) { return TextOf(l.GetServiceDate()); }},
    {1, "Item", 92, false, false, [](const CItemTarget& l, bool) { return NameOf(l.GetItem()); }},
    {2, "Description", 0, false, false, [](const CItemTarget& l, bool) { return TextOf(l.GetMemo()); }},
    {45, "Serial/Lot numbers", 84, false, false,
     [](const CItemTarget& l, bool) { return TextOf(l.GetSerialNumber()); }},
    {51, "Expires", 58, false, false,
     [](const CItemTarget& l, bool) { return TextOf(l.GetExpirationDate()); }},
    {31, "MPN", 64, false, false, [](const CItemTarget& l, bool) { return TextOf(l.GetManPartNum()); }},
    {10, "Quantity", 48, true, false, &QuantityText},
    {33, "U/M", 36, false, false, [](const CItemTarget& l, bool) { return TextOf(l.GetUnitString()); }},
    {13, "Rate", 56, true, true, &PriceText},
    {26, "Tax", 32, false, true, &TaxText},
    {14, "Amount", 66, true, true, &AmountText},
};

// --- Putting it together ---

class ContentBuilder {
  public:
    // Transaction and style are held by reference and must outlive the builder. m_form and
    // m_fields point into the table and the style, so nothing is copied but the currency.
    ContentBuilder(const CTransaction& transaction, CFormStyle& style, int32_t kind)
        : m_transaction(transaction),
          m_form(FormOf(transaction)),
          m_fields(*style.GetFieldManager()),
          m_slip(SlipTitle(kind)),
          m_currency(transaction.GetCurrencyHelper()->GetCurrency()) {
        m_content.title = m_slip ? m_slip : TextOf(style.m_GetTitle());
    }

    FormContent Build() {
        AddCompany();
        AddHeader();
        AddLines();
        DropEmptyColumns();
        if (!m_slip) AddTotals();
        AddWords();
        // The content is moved out, so a builder can be used only once.
        return std::move(m_content);
    }

  private:
    // --- The template: a field that it doesn't know is printed with the usual title ---

    const FormField* FieldOf(const std::vector<FormField>& fields, int16_t object) const {
        auto field = std::ranges::find_if(fields, [object](const FormField& each) {
            // A field may carry the object's own number or the one before it: 610 is found under
            // 610 or 609. The first match wins.
            return each.GetScreenFieldID() == object || each.GetScreenFieldID() + 1 == object;
        });
        return field == fields.end() ? nullptr : &*field;
    }
    bool IsPrinted(int16_t object) const {
        const FormField* field = FieldOf(m_fields.fields, object);
        return !field || field->IsOnPrint();
    }
    QString TitleOf(const FormField* field, const char* usual) const {
        const QString title = field ? TextOf(field->GetTitle()) : QString();
        return title.isEmpty() ? QString(usual) : title;
    }
    void AddValue(std::vector<FormContent::Value>& to, int16_t object, const char* label,
                  const QString& text) {
        if (text.isEmpty() || !IsPrinted(object)) return;
        to.push_back({TitleOf(FieldOf(m_fields.fields, object), label), text});
    }

    // --- Above the lines ---

    void AddCompany() {
        const PrefsTag& company = *PrefGetPrefHandle();
        m_content.company = TextOf(company.GetCompanyName());
        QStringList lines{TextOf(company.GetCompanyAddress()), TextOf(company.GetCompanyPhone()),
                          TextOf(company.GetCompanyEmail())};
        // Missing details are removed before joining, so they leave no blank lines.
        lines.removeAll(QString());
        m_content.contact = lines.join('\n');
    }

    void AddHeader() {
        constexpr int16_t kDate = 610, kNumber = 612, kPartner = 615, kShipTo = 622;
        // Kept apart from the identity entry, so the number is there even when the template hides
        // its field.
        m_content.number = TextOf(m_transaction.GetDocNum());
        AddValue(m_content.identity, kDate, "Date", TextOf(m_transaction.GetDate()));
        AddValue(m_content.identity, kNumber, m_form.number, m_content.number);
        const QString address = TextOf(m_transaction.GetAddress());
        // Without an address at least the name is printed.
        AddValue(m_content.addresses, kPartner, m_form.partner,
                 address.isEmpty() ? NameOf(m_transaction.GetName()) : address);
        AddValue(m_content.addresses, kShipTo, "Ship to", TextOf(m_transaction.GetShipTo()));
        for (const HeaderRow& row : kTerms)
            AddValue(m_content.terms, row.object, row.label, row.text(m_transaction));
    }

    // --- The lines ---

    void AddLines() {
        for (const ColumnRow& row : kColumns) {
            const FormField* field = FieldOfColumn(row.column);
            // A column unknown to the template is printed; one that it knows must be switched on.
            if ((m_slip && row.isPrice) || (field && !field->IsOnPrint())) continue;
            // m_columns and the columns of the content grow together, so one index serves both in
            // DropEmptyColumns.
            m_columns.push_back(&row);
            m_content.columns.push_back({TitleOf(field, row.title), row.width, row.isFigure});
        }
        for (int32_t row = 0; row < m_transaction.GetItemTargetCount(); ++row)
            AddLine(*m_transaction.GetItemTarget(row));
    }
    const FormField* FieldOfColumn(int16_t column) const {
        auto field = std::ranges::find(m_fields.columns, column, &FormField::GetScreenFieldID);
        return field == m_fields.columns.end() ? nullptr : &*field;
    }

    void AddLine(const CItemTarget& line) {
        // Groups and subtotals would count twice: items of 100 and 50, their subtotal of 150 and
        // an item of 20 make 170, not 320.
        if (!IsHeading(line) && !IsSum(line))
            m_sum = m_sum + Shown(line.GetAmount(), m_form.isStoredNegative);
        if (line.IsBlank()) return;
        // Each printed line also carries the sum reached so far, which a slip must not show.
        FormContent::Line printed{IsHeading(line) ? FormContent::Line::kGroup
                                  : IsSum(line)   ? FormContent::Line::kSum
                                                  : FormContent::Line::kItem,
                                  {},
                                  m_slip ? QString() : Money(m_sum)};
        for (const ColumnRow* column : m_columns)
            printed.cells.push_back(column->text(line, m_form.isStoredNegative));
        m_content.lines.push_back(std::move(printed));
    }

    void DropEmptyColumns() {
        // Goes from the last column to the first, because erasing shifts only what follows.
        // m_columns isn't shortened, yet its lower indexes still match those of the content.
        for (size_t column = m_columns.size(); column-- > 0;) {
            auto isEmpty = [column](const FormContent::Line& line) { return line.cells[column].isEmpty(); };
            const bool isNeeded =
                m_columns[column]->width == 0 || !std::ranges::all_of(m_content.lines, isEmpty);
            // Without any lines every column counts as empty, and only the one of width 0 remains.
            if (isNeeded) continue;
            m_content.columns.erase(m_content.columns.begin() + ptrdiff_t(column));
            for (FormContent::Line& line : m_content.lines)
                line.cells.erase(line.cells.begin() + ptrdiff_t(column));
        }
    }

    // --- Below them ---

    QString Money(const BalType& amount) const {
        return TextOf(Money2StrWithCurrencyFormat(amount, 0, m_currency.GetForeignCurrencyFormat()));
    }
    // With its currency: "$120.00", in another currency than the company's "CAD 120.00".
    QString GrandMoney(const BalType& amount) const {
        if (m_currency.IsValid() && !m_currency.IsHomeCurrency())
            return TextOf(m_currency.GetCode()) + " " + Money(amount);
        return TextOf(Money2Str(amount, kMoneyWithCurrency));
    }

    void AddTotals() {
        // Called before Total is added, because it puts the subtotal and the taxes above it.
        const BalType tax = AddTaxes();
        const BalType total = m_sum + tax, applied = m_form.isOwed ? GetApplied() : BalType_ZERO_DOLLAR;
        // Lines of 100 with a tax of 8 make a total of 108; with 30 applied, 78 is due.
        const BalType due = total - applied;
        // The flag is set on the final figure only: Total here, or Balance due where payments
        // count.
        m_content.totals.push_back({"Total", GrandMoney(total), !m_form.isOwed});
        if (!m_form.isOwed) return;
        if (IsNonZero(applied))
            m_content.totals.push_back({"Payments and credits", Money(BalNegate(applied)), false});
        m_content.totals.push_back({"Balance due", GrandMoney(due), true});
        AddStamp(total, due);
    }

    // Each one by itself, unless the company shows only their sum.
    BalType AddTaxes() {
        const BalType all = Shown(m_transaction.GetTxnSalesTaxTotal(), m_form.isStoredNegative);
        // Without tax lines there is no subtotal either, but the tax still enters the total.
        if (!m_transaction.UsesTaxTargets()) return all;
        m_content.totals.push_back({"Subtotal", Money(m_sum), false});
        if (PrefGetPrefHandle()->GetShowOnlyTaxTotal()) {
            m_content.totals.push_back({"Sales tax", Money(all), false});
            return all;
        }
        for (int32_t i = 0; i < m_transaction.GetTaxTargetCount(); ++i) {
            const CItemTarget& tax = *m_transaction.GetTaxTarget(i);
            // A group gets no line of its own. The result is unaffected, since it comes from the
            // transaction's tax total and not from these lines.
            if (tax.GetItem().GetIsGroup()) continue;
            const QString rate = TextOf(Money2Str(tax.GetUnitPrice(), kMoneyRate | kMoneyPercentToo));
            const QString name =
                TextOf(tax.GetMemo()).isEmpty() ? NameOf(tax.GetItem()) : TextOf(tax.GetMemo());
            m_content.totals.push_back(
                {name + " (" + rate + ")", Money(Shown(tax.GetAmount(), m_form.isStoredNegative)), false});
        }
        return all;
    }

    // Payments and credits, as the company file has them.
    BalType GetApplied() const {
        // What has never been stored can't have payments against it.
        if (!m_transaction.GetRecNum()) return BalType_ZERO_DOLLAR;
        const TargType stored(m_transaction.GetSourceTargRecNum(), kFeatureLookOnly);
        // What is no longer open has been applied: 108 stored with 78 open gives 30.
        return stored.GetForeignAmount() - OpenTargetBalance(&stored, 1);
    }

    void AddStamp(const BalType& total, const BalType& due) {
        // Void goes first, so a voided form is never stamped as paid. A total of zero gets no
        // stamp, although nothing is due.
        if (m_transaction.IsVoid()) {
            m_content.stamp = "Void";
        } else if (IsGTZero(total) && IsZero(due)) {
            m_content.stamp = "Paid";
        }
    }

    void AddWords() {
        constexpr int16_t kMemo = 643;
        // Only sales have a customer message; for other transactions the cast gives null and the
        // message stays empty.
        if (auto* sale = dynamic_cast<const CSalesTransaction*>(&m_transaction))
            m_content.message = TextOf(sale->GetCustomerMsg());
        const FormField* memo = FieldOf(m_fields.fields, kMemo);
        // Unlike other fields, a memo that the template doesn't know is not printed.
        if (memo && memo->IsOnPrint()) m_content.memo = TextOf(m_transaction.GetMemo());
    }

    const CTransaction& m_transaction;
    const FormKind& m_form;
    const FormFieldManager& m_fields;
    const char* const m_slip;  // its title; null: the form itself
    const CCurrency m_currency;
    std::vector<const ColumnRow*> m_columns;
    // Already in the sign shown to the reader, so AddTotals must not turn it again.
    BalType m_sum = BalType_ZERO_DOLLAR;
    FormContent m_content;
};

}  // namespace

FormContent ContentOf(const CTransaction& transaction, CFormStyle& style, int32_t kind) {
    // The builder lives only for this expression, so its references can't outlast the arguments.
    return ContentBuilder(transaction, style, kind).Build();
}
