/*
 * Builds the reports on reconciled statements: one that leads from the beginning balance to the
 * account's balance, and one that lists what has changed since. ReconciliationReport works the
 * balances out backwards and has StatementReport lay out the rows, in detail or as a summary.
 * Amounts keep the sign of the books until they are shown, where those of card accounts are turned
 * round. The first report is also handed to StaticReconReports as a PDF, through a function
 * registered when the program starts.
 */
#include "host/services/tabulate/reconreports.h"

#include <filesystem>
#include <fstream>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/pageoutput/pdfoutput.h"
#include "host/documents/postingmodel/reconciliation.h"
#include "host/ground/baseruntime/files.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

bool IsCard(const CAccnt& account) {
    return DoAccntTypesMatch(account.GetType(), KxEnumerations::kAccntsCardStyle);
}

Util::TString Subtitle(const CAccnt& account) {
    Util::TString text = account.GetQualifiedName();
    return account.IsForeignCurrency() ? text + " (" + account.GetCurrency().GetCode() + ")" : text;
}

// Takes the amounts of now, not those of the statement, so that the balances worked out from it
// agree with the rows shown.
BalType SumOf(const std::vector<ReconciledLine>& lines) {
    BalType sum = BalType_ZERO_DOLLAR;
    for (const ReconciledLine& line : lines) sum = sum + line.amountNow;
    return sum;
}

// Collects the rows of one statement. Callers and methods describe a row by the same six cells;
// Add alone fits them to the columns that the constructor has left or added.
class StatementReport {
  public:
    StatementReport(const ReconStatement& statement, bool withLines)
        : m_account(statement.account), m_withLines(withLines) {
        report.title = withLines ? "Reconciliation Detail" : "Reconciliation Summary";
        report.subtitle = Subtitle(m_account) + ", period ending " + DateToString(statement.date);
        report.columns = {{"", 240},     {"Date", 80},         {"Num", 60},
                          {"Name", 150}, {"Amount", 90, true}, {"Balance", 90, true}};
        // Takes out date, number and name, which leaves the title, the amount and the balance. Add
        // cuts the same range from its cells, and both must stay in step.
        if (!withLines) report.columns.erase(report.columns.begin() + 1, report.columns.end() - 2);
        if (HasHomeAmounts())
            report.columns.push_back(
                {Util::TString("Amount (") + GetHomeCurrency().GetCode() + ")", 100, true});
    }

    void AddBalance(const char* title, const BalType& balance) {
        Add({title, "", "", "", "", Shown(balance)}, {}, true);
    }

    // Splits the lines by sign into money out and money in, which go by other names on a card.
    void AddLines(const char* which, const std::vector<ReconciledLine>& lines) {
        const bool isCard = IsCard(m_account);
        AddSide(Util::TString(which) + (isCard ? " Charges and Cash Advances" : " Checks and Payments"),
                lines, false);
        AddSide(Util::TString(which) + (isCard ? " Payments and Credits" : " Deposits and Credits"), lines,
                true);
    }

    PlainReport report;

  private:
    // The detail of a foreign account has each line in both currencies.
    bool HasHomeAmounts() const { return m_withLines && m_account.IsForeignCurrency(); }

    // A charge of -40 on a card reads as 40, and so does a debt in the balance rows.
    Util::TString Shown(const BalType& amount) const {
        return Money2Str(IsCard(m_account) ? BalType_ZERO_DOLLAR - amount : amount);
    }

    // Expects exactly six cells, since the cut is counted from the end. The home amount is dropped
    // unless the report has a column for it.
    void Add(std::vector<Util::TString> cells, TxnRecordIDType transaction, bool isTotal,
             const Util::TString& homeAmount = "") {
        if (HasHomeAmounts()) cells.push_back(homeAmount);
        if (!m_withLines) cells.erase(cells.begin() + 1, cells.end() - 2);
        report.rows.push_back({std::move(cells), transaction, isTotal});
    }

    // Takes the lines as a copy because it strikes out those of the other side. Lines that are
    // zero by now, such as voided ones, belong to neither side and aren't counted.
    void AddSide(const Util::TString& title, std::vector<ReconciledLine> lines, bool isDeposits) {
        std::erase_if(lines, [=](const ReconciledLine& line) {
            // For -40 the second test compares false with isDeposits: the line stays among the
            // payments and is struck from the deposits.
            return IsZero(line.amountNow) || IsGTZero(line.amountNow) != isDeposits;
        });
        const Util::TString counted = title + " (" + std::to_string(lines.size()).c_str() + ")";
        // The summary has its sum in this row; the detail leaves it empty here and gives it in a
        // total below the lines.
        Add({counted, "", "", "", m_withLines ? "" : Shown(SumOf(lines)), ""}, {}, false);
        report.rows.back().isHeading = m_withLines;
        if (!m_withLines || lines.empty()) return;
        BalType homeTotal = BalType_ZERO_DOLLAR;
        for (const ReconciledLine& line : lines) {
            // The line carries its amount in the account's currency; the one in home currency has
            // to be looked up in the books. For other reports that lookup is spared, and Add
            // ignores the value.
            const BalType home =
                HasHomeAmounts() ? TargType(line.line, kFeatureLookOnly).GetAmount() : line.amountNow;
            homeTotal = homeTotal + home;
            Add({Util::TString("    ") + HostText(kTextsViewNames, line.view), DateToString(line.date),
                 line.document, line.name, Shown(line.amountNow), ""},
                {line.master, line.view}, false, Shown(home));
        }
        Add({"    Total", "", "", "", Shown(SumOf(lines)), ""}, {}, true, Shown(homeTotal));
    }

    const CAccnt m_account;
    const bool m_withLines;
};

// Prints into a temporary file and returns its bytes. The path must be set between Begin and the
// printing, and End comes before the file is read, also when printing has failed. The result is
// empty if nothing was printed.
std::string AsPdf(const ReconStatement& statement, StaticReconReports::ReportType type) {
    const std::string path = UserTemporaryFolder() + "statement.pdf";
    PdfOutput::Begin();
    PdfOutput::SetPath(path.c_str());
    const bool isPrinted =
        PrintReport(ReconciliationReport(statement.id, type == StaticReconReports::kDetail));
    PdfOutput::End();
    if (!isPrinted) return {};
    // Binary, as translated line ends would damage a PDF.
    std::ifstream file(path, std::ios::binary);
    std::filesystem::remove(path);
    return {std::istreambuf_iterator<char>(file), {}};
}

// The constant exists for its initializer, which registers AsPdf at startup; the comma only
// supplies a value for it.
const bool kKeepsReports = (StaticReconReports::SetPrinter(&AsPdf), true);

}  // namespace

PlainReport ReconciliationReport(int64_t id, bool withLines) {
    const ReconStatement statement = ReconGetStatement(id);
    const std::vector<ReconciledLine> cleared = ReconGetLines(statement),
                                      uncleared = ReconGetUnclearedLines(statement);
    const BalType balance = ReconGetBalance(statement);
    StatementReport rows(statement, withLines);
    // Worked back from the account's balance: with 900 now, -100 uncleared and 400 cleared, the
    // cleared balance is 1000 and the beginning 600. The rows therefore add up even where lines
    // were changed after the statement.
    rows.AddBalance("Beginning Balance", balance - SumOf(uncleared) - SumOf(cleared));
    rows.AddLines("Cleared", cleared);
    rows.AddBalance("Cleared Balance", balance - SumOf(uncleared));
    rows.AddLines("Uncleared", uncleared);
    rows.AddBalance("Account Balance", balance);
    return rows.report;
}

PlainReport ReconciliationDiscrepancies(int32_t number) {
    const CAccnt account(number);
    auto shown = [isCard = IsCard(account)](const BalType& amount) {
        return Money2Str(isCard ? BalType_ZERO_DOLLAR - amount : amount);
    };
    PlainReport report{"Reconciliation Discrepancies",
                       Subtitle(account),
                       {{"Statement", 80},
                        {"Type", 100},
                        {"Date", 80},
                        {"Num", 55},
                        {"Name", 130},
                        {"Change", 70},
                        {"Reconciled", 85, true},
                        {"Difference", 85, true}},
                       {}};
    BalType total = BalType_ZERO_DOLLAR;
    for (const ReconStatement& statement : ReconGetStatements(account)) {
        for (const ReconciledLine& line : ReconGetLines(statement)) {
            // Reconciled at 100 and now 80 gives -20; a removed line gives back its whole amount,
            // -100. On a card both are shown with the sign turned.
            const BalType difference = line.amountNow - line.amount;
            if (IsZero(difference)) continue;
            const bool isGone = IsZero(line.amountNow);
            total = total + difference;
            // A removed line gets transaction 0, so its row has nothing to open.
            report.rows.push_back({{DateToString(statement.date), HostText(kTextsViewNames, line.view),
                                    DateToString(line.date), line.document, line.name,
                                    isGone ? "Removed" : "Amount", shown(line.amount), shown(difference)},
                                   {isGone ? 0 : line.master, line.view}});
        }
    }
    report.rows.push_back({{"Total", "", "", "", "", "", "", shown(total)}, {}, true});
    return report;
}
