/*
 * Turns the statements of customers into form content and has it printed, previewed or written to
 * a PDF file. PrintAllStatements() gathers the content of every name that is not suppressed and
 * sends it off as one job, while WritePDF() handles a single customer and fills in a report about
 * it. Both go through ContentOf(), which lays out head, ageing and total and leaves the wording of
 * the lines to StatementLines. Neither of them moves the date of the last statement: that takes a
 * separate call of UpdateTxDates() with the filled report.
 */
#include "host/documents/templatedesigns/statementstyle.h"

#include <QStringList>

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/grandmoney.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/progress.h"
#include "host/books/settingsstore/billingprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/pageoutput/formcontent.h"
#include "host/documents/postingmodel/ownedtransaction.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/documents/postingmodel/salesorderstatus.h"
#include "host/documents/templatedesigns/formcolumns.h"
#include "host/documents/templatedesigns/formjobs.h"
#include "host/documents/templatedesigns/formpreview.h"
#include "host/documents/templatedesigns/paymentreceipt.h"
#include "host/documents/templatedesigns/printedmarkup.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

// In the order of the ageing buckets, since ContentOf() pairs title and amount by index.
constexpr const char* kBucketTitles[AgeBalsTag::kBuckets] = {
    "Current", "1–30 days past due", "31–60 days past due", "61–90 days past due", "Over 90 days past due"};

// Words the lines of one statement. It keeps references to the options and the statement, so both
// must outlive it; the currency is taken from the account once, for all amounts.
class StatementLines {
  public:
    StatementLines(const StatementOptions& options, const CustomerStatement& statement)
        : m_options(options), m_statement(statement), m_currency(options.account.GetCurrency()) {}

    // Lines, details and ageing share this format, in the currency of the account; only the total
    // at the foot is written otherwise.
    QString Money(const BalType& amount) const {
        return FormText(Money2StrWithCurrencyFormat(BalType_ZERO_DOLLAR + amount, 0,
                                                    m_currency.GetForeignCurrencyFormat()));
    }

    std::vector<FormContent::Line> Lines() const {
        std::vector<FormContent::Line> lines;
        // What was owed before the period opens the list, dated the day before it starts: a start
        // on 1 May gives 30 April. The cell of the amount stays empty, as this is a balance and
        // not a transaction.
        if (m_options.kind == StatementOptions::kBalanceForward) {
            const QString forward = Money(m_statement.ageing.forward);
            lines.push_back({FormContent::Line::kItem,
                             {FormText(DateSub(m_options.startDate, 1)), "Balance forward", {}, forward},
                             forward});
        }
        // The running balance comes with each row and is not added up here, so the rows must stay
        // in the order in which the statement holds them.
        for (const CustomerStatement::Row& row : m_statement.rows) {
            lines.push_back({FormContent::Line::kItem,
                             {FormText(row.date), Describe(row), Money(row.amount), Money(row.balance)},
                             Money(row.balance)});
        }
        return lines;
    }

  private:
    // The first line joins the facts with commas, as in "Invoice #1024, due ..., originally
    // 100.00"; the memo and the details of an invoice go on lines below it.
    QString Describe(const CustomerStatement::Row& row) const {
        // A finance charge goes before a discount, and only a row that is neither is named after
        // its view.
        QString kind = row.isFinanceCharge ? "Finance charge"
                       : row.isDiscount    ? "Discount"
                                           : FormText(HostText(kTextsViewNames, row.view));
        // It never falls due, and may have no number yet.
        const bool isRefund = row.view == TVIEW_CHECK || row.view == TVIEW_AR_CCREFUND;
        // "To Print" is dropped for refunds only; on any other row that text would be shown as the
        // document's number.
        if (!row.document.IsEmpty() && !(isRefund && row.document == "To Print"))
            kind += " #" + FormText(row.document);
        QStringList parts{kind};
        // The name is given only where the row belongs to another record than the one the
        // statement is for.
        if (row.name != m_statement.name.GetRecNum()) parts << FormText(CName(row.name).GetName());
        if (m_options.printsDueDate && !isRefund && !row.dueDate.IsZero())
            parts << "due " + FormText(row.dueDate);
        // Tells the reader why the amount differs from the document: a row of 40.00 from one of
        // 100.00 adds "originally 100.00".
        if (row.amount != row.original) parts << "originally " + Money(row.original);
        QStringList lines{parts.join(", ")};
        if (m_options.printsMemo && !row.isFinanceCharge) lines << FormText(row.memo);
        if (m_options.showsInvoiceDetail && row.view == TVIEW_INVOICE) lines << Details(row.master);
        // An empty memo would otherwise leave a blank line in the cell.
        lines.removeAll(QString());
        return lines.join('\n');
    }

    // As on the invoice itself, so that they come to its amount: "– Desk Lamp, 2 × 40.00 = 80.00".
    QStringList Details(uint32_t recNum) const {
        constexpr int16_t kMemos = 600, kCosts = 161;
        // Without the invoice there are no shares of markup, so the first loop does not run, the
        // costs stay zero, and the test in the second loop stops that one too. The list is then
        // empty.
        const OwnedTransaction invoice(CSalesOrderStatus::OpenTransaction(recNum, TVIEW_INVOICE));
        QStringList details;
        const auto add = [&](const QString& what, const BalType& amount) {
            // Amounts are turned around for the reader, so that -80.00 is shown as 80.00. Whatever
            // comes to zero gets no line.
            if (IsNonZero(amount)) details << "– " + what + Money(-amount);
        };
        BalType costs = BalType_ZERO_DOLLAR;  // that the customer sees only as their sum
        // One share for each row of the invoice; the size of this list is also what bounds the
        // loop.
        const std::vector<BalType> markups = invoice ? SharesOfMarkup(*invoice) : std::vector<BalType>();
        for (int32_t row = 0; row < int32_t(markups.size()); ++row) {
            const CItemTarget& target = *invoice->GetItemTarget(row);
            const PrintedLine line{
                target, true, m_currency.GetForeignCurrencyFormat(), {}, markups[size_t(row)]};
            // A sum repeats the lines above it and would make the details come to more than the
            // invoice.
            if (line.IsHeading() || line.IsSum()) continue;
            // Lines printed together are only added up here and appear after the loop as one
            // entry. The cast needs every line of an invoice to be a CSalesItemTarget.
            if (static_cast<const CSalesItemTarget&>(target).IsPrintedTogether()) {
                costs = costs + target.GetAmount();
            } else {
                add(Describe(line), line.Worth());
            }
        }
        add(FormText(HostText(kMemos, kCosts)) + ", ", costs);
        for (int32_t n = 0; invoice && n < invoice->GetTaxTargetCount(); ++n) {
            const CItemTarget& tax = *invoice->GetTaxTarget(n);
            // Where the amounts include tax, the lines above already hold it, and naming it again
            // would count it twice. Groups of taxes are passed over, and single taxes are listed.
            if (!tax.GetItem().GetIsGroup() && !invoice->GetAmountsIncludeTax())
                add(FormText(tax.GetItem()) + ", ", tax.GetAmount());
        }
        return details;
    }

    static QString Describe(const PrintedLine& line) {
        const QString item = FormText(line.line.GetItem().GetQualifiedName()),
                      unit = FormText(line.line.GetUnitString());
        // A line without an item is named by its description.
        const QString what = (item.isEmpty() ? line.Description() : item) + ", ";
        // Without a quantity the amount follows the name directly, as in "Desk Lamp, 80.00"; with
        // 2 of a unit "pcs" the text is "Desk Lamp, 2 pcs × 40.00 = " and the amount completes it.
        if (!IsNonZero(line.quantity)) return what;
        return what + line.Quantity() + (unit.isEmpty() ? "" : " " + unit) + " × " + line.Price() + " = ";
    }

    const StatementOptions& m_options;
    const CustomerStatement& m_statement;
    const CCurrency m_currency;
};

}  // namespace

FormContent CStatementStyle::ContentOf(const StatementOptions& options, const CustomerStatement& statement) {
    constexpr int kDateWidth = 70, kAmountWidth = 80;
    const StatementLines lines(options, statement);
    // Leaves out a field that is switched off for print or has no text. The field is used at once,
    // so each id passed in must be one that the template of statements has, as date, terms and
    // address are.
    auto add = [this](std::vector<FormContent::Value>& values, int32_t id, const QString& text) {
        const FormField* field = GetFieldManager()->GetFieldByID(id);
        if (field->IsOnPrint() && !text.isEmpty()) values.push_back({FormText(field->GetTitle()), text});
    };
    FormContent content = ContentOfCompany();
    content.title = FormText(m_GetTitle());
    // A statement has no number of its own, so the customer's name takes that place.
    content.number = FormText(statement.name.GetName());
    add(content.identity, STYLE_DATE, FormText(options.statementDate));
    add(content.identity, STYLE_TERMS, FormText(statement.name.GetTerms()));
    add(content.addresses, STYLE_ADDRESS, FormText(AddressOf(statement.name)));
    if (statement.name.IsJob()) content.addresses.push_back({"Job", FormText(statement.name.GetName())});
    // All buckets are listed, those at zero too.
    for (size_t n = 0; n < std::size(kBucketTitles); ++n)
        content.terms.push_back({kBucketTitles[n], lines.Money(statement.ageing.buckets[n])});
    // Four columns, to match the four cells that Lines() fills in each line.
    content.columns = {{"Date", kDateWidth, false},
                       {"Transaction", 0, false},
                       {"Amount", kAmountWidth, true},
                       {"Balance", kAmountWidth, true}};
    content.lines = lines.Lines();
    if (const FormField* total = GetFieldManager()->GetFieldByID(STYLE_TOTAL); total->IsOnPrint())
        content.totals = {{FormText(total->GetTitle()),
                           FormText(GrandMoney(BalType_ZERO_DOLLAR + statement.ageing.amountDue,
                                               options.account.GetCurrency())),
                           true}};
    return content;
}

bool CStatementStyle::PreparePrintStatements(const StatementOptions& options) {
    // Looked up anew by its number. A deleted template counts as gone, even if its record is still
    // valid.
    const CCustomStyle record(m_GetCustomStyle().GetRecNum());
    return record.IsValid() && !record.GetDeleted() && options.account.IsValid();
}

CStatementStyle::EPrintStmtsResult CStatementStyle::PrintAllStatements(const StatementOptions& options,
                                                                       const std::vector<CName>& names,
                                                                       bool preview) {
    constexpr int16_t kCancellable = 9;
    if (names.empty()) return kNoCustomers;
    std::vector<FormContent> forms;
    bool goesOn = true;
    DoWorking(nullptr, int32_t(names.size()), 0, "Preparing statements...", kCancellable);
    for (auto name = names.begin(); goesOn && name != names.end(); ++name) {
        const CustomerStatement statement(options, *name);
        // A suppressed statement adds no form but still counts as a step, since the progress was
        // set up with the number of names.
        if (!statement.IsSuppressed(options)) forms.push_back(ContentOf(options, statement));
        // False once the user cancels, which ends the loop before the next name.
        goesOn = Percent(1);
    }
    EndWorking();
    // Holds only for a full run. After a cancel the list may be empty too, but that is reported as
    // not printed.
    if (goesOn && forms.empty()) return kAllSuppressed;
    // Without a preview nothing is asked. With one, the forms go on to the printer only if
    // PreviewForms() agrees.
    if (!goesOn || (preview && !PreviewForms(forms))) return kNotPrinted;
    return PrintForms(forms, "Statements", TVIEW_STMTCHG) ? kPrinted : kNotPrinted;
}

CStatementStyle::EPrintStmtsResult CStatementStyle::WritePDF(const StatementOptions& options,
                                                             const CName& customer, const char* path,
                                                             StmtPrintInfoTag& info) {
    if (customer.IsNotValid()) return kNoCustomers;
    const CustomerStatement statement(options, customer);
    if (statement.IsSuppressed(options)) return kAllSuppressed;
    // The report is filled in before the file is written, so after kNotPrinted it holds data as
    // well; only the two early returns leave it untouched. The caller must go by the result.
    info.isCustomForm = true;
    info.SetName(customer);
    info.lastDay = options.LastDay();
    info.ageing = statement.ageing;
    return WriteContentPDF(ContentOf(options, statement), path) ? kPrinted : kNotPrinted;
}

void CStatementStyle::UpdateTxDates(const StmtPrintInfoTag& info) {
    // Writes the preference only if the day differs.
    if (BillingPrefs::GetLastStmtDate() != info.lastDay) BillingPrefs::SetLastStmtDate(info.lastDay);
}
