/*
 * Turns one transaction into the titles, texts, lines and totals of its printed form. ContentOf
 * makes a builder for a single call, and Build fills one FormContent from top to bottom. The
 * printed columns are settled before the first row, because each line's cells are made from them.
 * A slip title, when there is one, takes away prices, totals and terms of payment along the whole
 * way. Amounts are turned to the sign the reader expects by one test, IsStoredNegative, which
 * lines, taxes and total share.
 */
#include "host/documents/templatedesigns/transactioncontent.h"

#include <QStringList>
#include <algorithm>

#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/grandmoney.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/itemsite.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/buildassembly.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/invoice.h"
#include "host/documents/postingmodel/orderparts.h"
#include "host/documents/postingmodel/pastdue.h"
#include "host/documents/postingmodel/salesorder.h"
#include "host/documents/templatedesigns/formcolumns.h"
#include "host/documents/templatedesigns/headerfields.h"
#include "host/documents/templatedesigns/printedmarkup.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

// Printouts for those who pack: no prices, and nothing to be paid.
constexpr struct {
    int32_t kind;
    const char* title;
} kSlips[] = {{kPrintInvoicePackingSlip, "Packing Slip"},
              {kPrintPackingSlip, "Packing Slip"},
              {kPrintPickList, "Pick List"}};

// Null for a kind that isn't in the table. The builder takes that null to mean the form itself, so
// adding a row to kSlips is enough to strip a printout of its prices.
const char* SlipTitle(int32_t kind) {
    auto slip = std::ranges::find(kSlips, kind, [](const auto& row) { return row.kind; });
    return slip == std::end(kSlips) ? nullptr : slip->title;
}

bool IsAboutPaying(int32_t field) {
    return field == STYLE_PAYMENTMETHOD || field == STYLE_TERMS || field == STYLE_DUEDATE;
}

// --- Putting it together ---

class ContentBuilder {
  public:
    // Keeps references to the transaction, the style and the style's field manager, so all three
    // must outlive the builder. The two casts give null for other kinds of transactions, and later
    // steps test for that.
    ContentBuilder(const CTransaction& transaction, CFormStyle& style, int32_t kind)
        : m_transaction(transaction),
          m_sale(dynamic_cast<const CSalesTransaction*>(&transaction)),
          m_build(dynamic_cast<const CBuildAssembly*>(&transaction)),
          m_style(style),
          m_fields(*style.GetFieldManager()),
          m_slip(SlipTitle(kind)),
          m_isPickList(kind == kPrintPickList),
          m_currency(transaction.GetCurrencyHelper()->GetCurrency()) {}

    // Can be called once, as the content is moved out at the end. AddHeader and AddAssembly both
    // append to the terms, so their order is the order on paper.
    FormContent Build() {
        m_content = ContentOfCompany();
        AddHeader();
        if (m_build) AddAssembly();
        AddLines();
        if (!m_slip && !m_build) AddTotals();
        AddWords();
        return std::move(m_content);
    }

  private:
    // Null: the form has no such field, or it isn't printed.
    const FormField* Printed(int32_t id) const {
        const FormField* field = m_fields.GetFieldByID(id);
        return field && field->IsOnPrint() ? field : nullptr;
    }

    // --- Above the lines ---

    void AddHeader() {
        m_content.title = m_slip ? m_slip : FormText(m_style.m_GetTitle());
        m_content.number = FormText(m_transaction.GetDocNum());
        // The template's own order of fields decides the order on paper. Each row of the table of
        // printed fields names, by a member pointer, the list of the content that its text goes
        // to.
        for (const FormField& field : m_fields.fields) {
            const HeaderField* row = FindPrintedField(field.GetID());
            if (!row || !field.IsOnPrint()) continue;
            if (m_slip && IsAboutPaying(field.GetID())) continue;
            const QString text = row->text(m_transaction);
            if (!text.isEmpty()) (m_content.*row->part).push_back({FormText(field.GetTitle()), text});
        }
        // Custom fields come after the fixed ones, and their titles are those that the template
        // gives them.
        for (int32_t i = 0; i < kCustomNameFields; ++i) {
            const FormField* field = Printed(m_style.GetNameCustomFieldID(i));
            const QString text = FormText(m_transaction.GetNameCustFldDataAt(i));
            if (field && !text.isEmpty()) m_content.terms.push_back({FormText(field->GetTitle()), text});
        }
    }

    void AddAssembly() {
        // These titles are fixed, and the template can't turn the values off; one without text is
        // left out.
        const FormContent::Value values[] = {{"Assembly", FormText(m_build->GetAssemblyItem())},
                                             {"Quantity", FormText(Money2Str(m_build->GetQuantityToBuild()))},
                                             {"Site", FormText(m_build->GetSite())},
                                             {"Serial or lot numbers", FormText(m_build->GetSerialNumber())}};
        for (const auto& value : values) {
            if (const auto& [title, text] = value; !text.isEmpty()) m_content.terms.push_back(value);
        }
        for (int32_t i = 0; i < kCustomItemFields; ++i) {
            const FormField* field = Printed(m_style.GetNameCustomFieldID(i));
            const QString text = FormText(m_build->GetCustFldDataAt(i));
            if (field && !text.isEmpty()) m_content.terms.push_back({FormText(field->GetTitle()), text});
        }
        if (m_build->GetPending()) m_content.stamp = "Pending";
        // Comes after the test for pending, so a void assembly that is also pending says Void.
        // AddTotals, which sets the stamp of other forms, doesn't run for assemblies.
        if (m_build->IsVoid()) m_content.stamp = "Void";
    }

    // --- The lines ---

    void AddLines() {
        for (const FormField& field : m_fields.columns) {
            const PrintedColumn* column = FindPrintedColumn(field.GetUsualColumn());
            // A pick list prints site and bin even when the template has them off, provided the
            // columns are in use.
            const bool isPrinted = field.IsOnPrint() || (m_isPickList && TellsPlace(field));
            if (!column || !isPrinted || (m_slip && column->isPrice)) continue;
            if (field.GetUsualColumn() == kColSalesTaxCode && !IsTaxed()) continue;
            // Both lists grow together: cell n of a line belongs to heading n. A column added to
            // one of them alone would shift the cells.
            m_columns.push_back(column);
            m_content.columns.push_back(
                {FormText(field.GetTitle()), column->width, column->isFigure, column->isDate});
        }
        QString group;
        // One share for each row, looked up by the row's number.
        const std::vector<BalType> markups = SharesOfMarkup(m_transaction);
        for (int32_t row = 0; row < m_transaction.GetItemTargetCount(); ++row) {
            const CItemTarget& item = *m_transaction.GetItemTarget(row);
            PrintedLine line{item, IsStoredNegative(), m_currency.GetForeignCurrencyFormat(), group,
                             markups[size_t(row)]};
            if (IsPrintedTogether(row)) {
                // The answer is the last row of the run, and the loop then steps past it. With
                // rows 3 to 5 printed together it is 5, and the loop goes on with 6.
                row = AddLinesAsOne(row);
                continue;
            }
            if (line.IsMarkup() && IsZero(line.Worth())) continue;
            if (m_isPickList && !LiesOnShelf(item.GetItem())) continue;
            // Both calls may change the line's quantity, so they have to come before AddLine makes
            // its cells.
            if (m_isPickList && !(line.IsHeading() ? TakeGroupToPick(line, row) : TakeWhatIsToPick(line)))
                continue;
            if (line.IsHeading()) group = line.Description();
            AddLine(line);
        }
    }

    // Whoever fetches the goods has to know where they lie, which the customer needn't.
    static bool TellsPlace(const FormField& field) {
        const int16_t column = field.GetUsualColumn();
        return (column == kColSite || column == kColBin) && IsColumnUsed(column);
    }

    // A company that charges no tax has codes on its lines all the same.
    bool IsTaxed() const {
        // A sale that has tax targets keeps its codes even when the company's setting is off.
        return m_sale ? PrefGetPrefHandle()->GetSalesTaxEnabled() || m_sale->UsesTaxTargets()
                      : ACECachedValues::AllowTaxOnPurchases();
    }

    // False: nothing of it is left.
    static bool TakeWhatIsToPick(PrintedLine& printed) {
        auto* ordered = dynamic_cast<const CSalesOrderItemTarget*>(&printed.line);
        // Lines of other transactions, and those without an open quantity, stay as they are and
        // count as left.
        if (!ordered || !ordered->GetOpenQty().HasFigure()) return true;
        printed.quantity = ordered->GetOpenQty();
        const BalType left = ordered->GetProgress().Left();
        if (const CUnit unit = UnitToCount(ordered->GetUnit(), left); !(unit == ordered->GetUnit())) {
            // Number and unit change together, or the count would be read in the wrong unit. A
            // negative quantity stays negative.
            printed.quantity = printed.quantity.IsNegative() ? -left : left;
            printed.unit = unit.GetAbbv();
        }
        return IsNonZero(printed.quantity);
    }

    // The heading of a group of which a part is gone tells no number: its members tell what is left.
    bool TakeGroupToPick(PrintedLine& heading, int32_t row) const {
        // Looks ahead with its own copy of the row number; AddLines still visits the members
        // afterwards. Say two members were ordered as 4 and 6. With 4 and 2 open, the heading
        // stays but loses its number; with 0 and 0 it is dropped. A group without any member that
        // lies on a shelf is dropped too.
        bool isAnyLeft = false, isWhole = true;
        while (const CItemTarget* member = m_transaction.GetItemTarget(++row)) {
            PrintedLine line{*member, IsStoredNegative(), nullptr, {}};
            if (line.EndsGroup()) break;
            if (!LiesOnShelf(member->GetItem())) continue;
            // Kept before the next call, which overwrites the quantity.
            const BalType ordered = line.quantity;
            const bool isLeft = TakeWhatIsToPick(line);
            isAnyLeft |= isLeft;
            isWhole &= isLeft && line.quantity == ordered;
        }
        if (!isWhole) heading.quantity = refBalEmptyQty();
        return isAnyLeft;
    }

    bool IsPrintedTogether(int32_t row) const {
        // Past the last row there is no target, the cast gives null, and a run that reaches the
        // end of the transaction stops there.
        auto* line = dynamic_cast<const CSalesItemTarget*>(m_transaction.GetItemTarget(row));
        return line && line->IsPrintedTogether();
    }
    // Costs that the customer sees only as their sum. Answers the last of their rows.
    int32_t AddLinesAsOne(int32_t row) {
        constexpr int16_t kMemos = 600, kCosts = 161;
        // Summed with the stored sign; PrintedLine gets the same IsStoredNegative as for ordinary
        // rows.
        BalType sum = BalType_ZERO_DOLLAR;
        for (; IsPrintedTogether(row); ++row) sum = sum + m_transaction.GetItemTarget(row)->GetAmount();
        TargType whole;
        whole.SetStrMemo(HostText(kMemos, kCosts));
        whole.SetForeignAmount(sum);
        auto* line = new CItemTarget(nullptr, &whole);
        AddLine({*line, IsStoredNegative(), m_currency.GetForeignCurrencyFormat(), {}});
        // Released after AddLine, which keeps texts and no pointer to the line.
        line->Release();
        return row - 1;
    }

    void AddLine(const PrintedLine& line) {
        using Line = FormContent::Line;
        // Headings and sums stay out, or their members would count twice: items of 100 and 50
        // followed by a sum leave 150, not 300. This is done before the return below, so lines
        // that aren't printed still count.
        if (!line.IsHeading() && !line.IsSum()) m_sum = m_sum + line.Shown(line.Worth());
        if (line.line.IsBlank() || (m_slip && line.IsAboutMoney())) return;
        const Line::Kind kind = line.IsHeading() ? Line::kGroup : line.IsSum() ? Line::kSum : Line::kItem;
        Line printed{kind, {}, m_slip ? QString() : Money(m_sum)};
        for (const PrintedColumn* column : m_columns) printed.cells.push_back(column->text(line));
        m_content.lines.push_back(std::move(printed));
    }

    // --- Below them ---

    bool IsStoredNegative() const { return m_build || (m_sale && m_sale->ReducesStock()); }
    BalType Shown(const BalType& amount) const { return IsStoredNegative() ? BalNegate(amount) : amount; }

    QString Money(const BalType& amount) const {
        return FormText(Money2StrWithCurrencyFormat(amount, 0, m_currency.GetForeignCurrencyFormat()));
    }
    QString Grand(const BalType& amount) const { return FormText(GrandMoney(amount, m_currency)); }

    // Those of the transaction itself, so that paper and books agree.
    void AddTotals() {
        const BalType& amount = m_transaction.GetAmount();
        // The transaction's amount has the opposite sign to its lines. With lines of -100 and a
        // tax of -10 the amount is 110 and is taken as it is; in the other case it is negated.
        const BalType total = IsStoredNegative() ? amount : BalNegate(amount), applied = GetApplied();
        AddTaxes(total);
        // An order without prepayments shows no balance due, even if the template has it on.
        const FormField* due = IsOrder() && IsZero(applied) ? nullptr : Printed(STYLE_BALANCEDUE);
        const FormField* payments = Printed(STYLE_PREPAYMENTS);
        // The last value marks the figure that closes the form: the balance due where it is
        // printed, otherwise the total. A total of 110 with 30 applied gives 110, -30 and 80.
        if (const FormField* field = Printed(STYLE_TOTAL))
            m_content.totals.push_back({FormText(field->GetTitle()), Grand(total), !due});
        if (payments && IsNonZero(applied))
            m_content.totals.push_back({FormText(payments->GetTitle()), Money(BalNegate(applied)), false});
        if (due) m_content.totals.push_back({FormText(due->GetTitle()), Grand(total - applied), true});
        AddStamp(total, total - applied);
    }

    // Each one by itself, unless the company shows only their sum.
    void AddTaxes(const BalType& total) {
        if (!m_transaction.UsesTaxTargets()) return;
        const BalType all = Shown(m_transaction.GetTxnSalesTaxTotal());
        const bool isIncluded = m_transaction.GetAmountsIncludeTax();
        const QString prefix = isIncluded ? "Included: " : "";
        // With a total of 110 and taxes of 10 this is 100. Where the amounts include the tax there
        // is no subtotal, and the tax rows say that they are included.
        if (!isIncluded) m_content.totals.push_back({"Subtotal", Money(total - all), false});
        if (SalesPrefs().GetShowOnlyTaxTotal()) {
            m_content.totals.push_back({prefix + "Sales tax", Money(all), false});
        } else {
            for (int32_t i = 0; i < m_transaction.GetTaxTargetCount(); ++i) {
                const CItemTarget& tax = *m_transaction.GetTaxTarget(i);
                // A group of taxes has no row of its own here; single taxes do.
                if (tax.GetItem().GetIsGroup()) continue;
                m_content.totals.push_back({prefix + TaxName(tax), Money(Shown(tax.GetAmount())), false});
            }
        }
    }
    static QString TaxName(const CItemTarget& tax) {
        const QString text = FormText(tax.GetMemo());
        const QString name = text.isEmpty() ? FormText(tax.GetItem()) : text;
        const BalType rate = tax.GetUnitPrice();  // an amount when the tax was typed
        // A rate is added to the name only when it is a percentage.
        return rate.IsPercent() ? name + " (" + FormText(Money2Str(rate, kMoneyRate | kMoneyPercentToo)) + ")"
                                : name;
    }

    bool IsOrder() const { return m_transaction.GetTViewType() == TVIEW_SALESORDER; }

    // Payments and credits, as the company file has them.
    BalType GetApplied() const {
        // The cast rests on the view type that IsOrder has just tested.
        if (IsOrder()) return static_cast<const CSalesOrder&>(m_transaction).GetPrepaymentsApplied();
        // A transaction without a record number, or one that doesn't post, has nothing applied to
        // it.
        if (!m_transaction.GetRecNum() || m_transaction.IsNoPost()) return BalType_ZERO_DOLLAR;
        const TargType stored(m_transaction.GetSourceTargRecNum(), kFeatureLookOnly);
        // What is no longer open has been applied: a stored 110 with 80 open gives 30.
        return stored.GetForeignAmount() - OpenTargetBalance(&stored, 1);
    }

    void AddStamp(const BalType& total, const BalType& due) {
        // The order matters: a void transaction says so whatever its balance. Paid needs a total
        // above zero, so a form that comes to nothing isn't called paid.
        if (m_transaction.IsVoid()) {
            m_content.stamp = "Void";
        } else if (Printed(STYLE_BALANCEDUE) && IsGTZero(total) && IsZero(due)) {
            m_content.stamp = "Paid";
        } else if (IsGTZero(due) && IsToldPastDue()) {
            m_content.stamp = "Past due";
        }
        m_content.isStampAlarming = m_content.stamp != "Paid";
    }
    // The template and the invoice itself both want it told.
    bool IsToldPastDue() const {
        auto* invoice = dynamic_cast<const CInvoice*>(&m_transaction);
        // An invoice that was never stored has no record number and isn't told past due.
        return invoice && invoice->GetRecNum() && invoice->GetPastDueSetting() &&
               m_style.GetPastDueStampTemplateSetting() && IsPastDue(*invoice);
    }

    void AddWords() {
        // Slips and assemblies get these words as well.
        if (Printed(STYLE_MESSAGE))
            m_content.remarks.push_back({"", FormText(m_transaction.GetMaster()->GetCustomerMsg())});
        if (Printed(STYLE_MEMO)) m_content.remarks.push_back({"", FormText(m_transaction.GetMemo())});
    }

    const CTransaction& m_transaction;
    const CSalesTransaction* const m_sale;  // null: something else
    const CBuildAssembly* const m_build;
    CFormStyle& m_style;
    FormFieldManager& m_fields;
    const char* const m_slip;  // its title; null: the form itself
    const bool m_isPickList;
    const CCurrency m_currency;
    // In step with the columns of m_content.
    std::vector<const PrintedColumn*> m_columns;
    // Running sum of the lines so far, with the sign shown to the reader.
    BalType m_sum = BalType_ZERO_DOLLAR;
    FormContent m_content;
};

}  // namespace

FormContent ContentOf(const CTransaction& transaction, CFormStyle& style, int32_t kind) {
    return ContentBuilder(transaction, style, kind).Build();
}
