// What customers, vendors and banks get on paper: it adds up, and comes to what the books say.

#include <cstdlib>

#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/receivables.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/ownedtransaction.h"
#include "host/documents/postingmodel/salesorder.h"
#include "host/documents/postingmodel/salesorderstatus.h"
#include "host/documents/templatedesigns/paymentreceipt.h"
#include "host/documents/templatedesigns/transactioncontent.h"
#include "src/printing/checkpage.h"
#include "tests/wholebooks/audit.h"

namespace {

// One stored document, by its number in the books and the kind of window it belongs to.
struct Stored {
    uint32_t master;
    TViewType view;
};
// The view numbers are pasted into the statement as they stand, so pass a literal list such as "4,
// 5". Place 0 is a document's own line; without that filter a document would be found again for
// each further line it has.
std::vector<Stored> StoredOnes(const char* views) {
    std::vector<Stored> found;
    Sql row(
        (std::string("SELECT master, view FROM line WHERE place = 0 AND view IN (") + views + ")").c_str());
    while (row.Next()) found.push_back({uint32_t(row.Int(0)), TViewType(row.Int(1))});
    return found;
}

// Reads an amount back from the text that is printed. Only what follows the last space counts, and
// commas and currency signs drop out: "CAD 1,234.50" gives 1234.50, and "$70.00", which has no
// space, gives 70.00. The minus is kept, so that a deduction still lowers the sum.
BalType AmountIn(const QString& text) {
    QString figures;
    for (const QChar letter : text.section(' ', -1)) {  // the currency before it may have a figure, too
        if (letter.isDigit() || letter == '.' || letter == '-') figures += letter;
    }
    return String2Bal(figures.toUtf8().constData());
}

// Below the lines each figure changes their sum or says it; the largest one says it. Answers that, or why
// not.
std::string Sum(const FormContent& paper, BalType& sum) {
    sum = BalType_ZERO_DOLLAR;
    for (const FormContent::Line& line : paper.lines) {
        // A carried figure replaces the one before and isn't added to it, so the last line that
        // has one decides. Without any the sum stays 0.
        if (!line.carried.isEmpty()) sum = AmountIn(line.carried);
    }
    for (const FormContent::Total& total : paper.totals) {
        const BalType amount = AmountIn(total.text);
        // With lines of 100.00 a subtotal of 100.00 equals the sum and passes, a tax of 8.00 is
        // added, and a grand total of 108.00 equals the sum again. What is marked as included is
        // in the sum already, and would count twice.
        if (amount == sum || total.label.startsWith("Included: ")) continue;
        // Only a figure that differs from the sum gets here. A grand total or subtotal must not
        // change the sum, so this is a fault, while other labels are added below.
        if (total.isGrand || total.label == "Subtotal")
            return (total.label + " " + total.text + " where the figures come to ").toStdString() +
                   Money2Str(sum).c_str();
        sum = sum + amount;
    }
    return "";
}

// What the books have to compare with the last figure on a form. A posted invoice is asked for its
// open balance, which payments may have lowered. Other forms, and invoices that don't post, are
// taken at their full amount, less the prepayments if it is a sales order; for what isn't one the
// cast gives null and nothing is taken off.
BalType StillOwed(const CTransaction& form, TViewType view) {
    const TargType line(form.GetSourceTargRecNum(), kFeatureLookOnly);
    if (view == TVIEW_INVOICE && !form.IsNoPost()) return OpenTargetBalance(&line, 1);
    auto* order = dynamic_cast<const CSalesOrder*>(&form);
    return BalAbs(line.GetForeignAmount()) - (order ? order->GetPrepaymentsApplied() : BalType_ZERO_DOLLAR);
}

// Answers a line of text for each form that is wrong, and an empty string if none is, as do the
// two audits below.
std::string WrongForms() {
    std::string wrong;
    for (const Stored& stored : StoredOnes("4, 5, 6, 7, 17, 27")) {
        const OwnedTransaction form(CSalesOrderStatus::OpenTransaction(stored.master, stored.view));
        // Only payments are laid out by this template; the other forms bring their own style.
        CCustomStyle receipt = CPaymentReceiptStyle::CurrentTemplate();
        const FormContent paper = stored.view == TVIEW_APPPAY
                                      ? CPaymentReceiptStyle(&receipt).ContentOf(*form)
                                      : ContentOf(*form, *form->GetFormStyle());
        BalType sum;
        std::string fault = Sum(paper, sum);
        const BalType inBooks = StillOwed(*form, stored.view);
        // Signs are left out of it, as paper and books may show the same amount from opposite
        // sides. If Sum has found a fault already, that one is kept, for the sum is then
        // unfinished.
        if (fault.empty() && BalAbs(sum) != BalAbs(inBooks)) fault = Money2Str(sum).c_str();
        if (!fault.empty())
            wrong += (paper.title + " " + paper.number).toStdString() + ", " + std::to_string(stored.master) +
                     ": " + fault + "; in the books " + Money2Str(inBooks).c_str() + "\n";
    }
    return wrong;
}

std::string WrongChecks() {
    std::string wrong;
    for (const Stored& stored : StoredOnes("3, 14, 16, 20, 21")) {
        TransTag check, *read = &check;
        // A check that can't be read ends this audit at once, with a text that isn't empty, so the
        // caller sees a failure.
        if (!TransTag::ReadTrans(stored.master, &read)) return "no check " + std::to_string(stored.master);
        ToldCredits told;
        const PaperCheck paper = PageOfCheck(check, told);
        // The amount is read back from the printed text, while the voucher is summed from its own
        // figures. Here the signs must agree, too.
        const BalType amount = AmountIn(paper.amount.c_str()), sum = paper.voucher.Sum();
        if (amount != sum)
            wrong += "check " + std::to_string(stored.master) + " of " + paper.amount.c_str() +
                     " has a voucher of " + Money2Str(sum).c_str() + "\n";
    }
    return wrong;
}

// On today's, and on one of the month before.
std::string WrongStatements() {
    std::string wrong;
    std::vector<std::pair<int32_t, int32_t>> owing;
    // Pairs of account and customer, because one who owes in two accounts gets a statement for
    // each. Only names without a parent are taken: jobs are counted with their customer in the
    // query below.
    Sql row(
        "SELECT DISTINCT account, name FROM line JOIN name ON name.id = name WHERE posted AND name.parent = "
        "0 "
        "AND account IN (SELECT account FROM line WHERE view = 4 AND place = 0)");
    while (row.Next()) owing.emplace_back(int32_t(row.Int(0)), int32_t(row.Int(1)));
    for (const auto& [account, customer] : owing) {
        // Each statement covers 30 days: with 0 it runs from 30 days ago until today, with 30 from
        // 60 until 30 days ago. The latter must leave out all that was posted since.
        for (const int32_t daysAgo : {0, 30}) {
            for (const int16_t kind :
                 {StatementOptions::kBalanceForward, StatementOptions::kOpenTransactions}) {
                StatementOptions options;
                options.account = CAccnt(account);
                options.kind = kind;
                options.statementDate = options.endDate = DateSub(GetSystemDate(), daysAgo);
                options.startDate = DateSub(options.endDate, 30);
                const CustomerStatement paper(options, CName(customer));
                // Starts from the customer and gathers the jobs below, and the jobs of those, to
                // any depth. The sum is in the foreign amount, and 0 if nothing was posted. The
                // three values are bound in the order of the question marks: customer, account,
                // last day.
                Sql books(
                    "WITH RECURSIVE jobs(id) AS (SELECT ? UNION SELECT name.id FROM name JOIN jobs ON parent "
                    "= "
                    "jobs.id) SELECT coalesce(sum(foreignAmount), 0) FROM line WHERE posted AND account = ? "
                    "AND "
                    "date <= ? AND name IN jobs");
                books.With(customer, account, options.LastDay().AsULong()).Next();
                // A statement without rows has no last balance to read. It then stands at what was
                // brought forward if the kind is 0, else at 0.
                BalType aged = BalType_ZERO_DOLLAR, last = kind ? aged : paper.ageing.forward;
                for (const BalType& bucket : paper.ageing.buckets) aged = aged + bucket;
                if (!paper.rows.empty()) last = paper.rows.back().balance;
                const BalType inBooks = books.Balance(0);
                // The amount due, the sum of the ageing buckets and the balance in the last row
                // are three ways to the same figure, so each is held against the books.
                if (paper.ageing.amountDue != inBooks || aged != inBooks || last != inBooks)
                    wrong += "statement for " + std::string(paper.name.GetName()) + ", " +
                             std::to_string(daysAgo) +
                             " days ago: " + Money2Str(paper.ageing.amountDue).c_str() + ", by age " +
                             Money2Str(aged).c_str() + ", last row " + Money2Str(last).c_str() +
                             "; in the books " + Money2Str(inBooks).c_str() + "\n";
            }
        }
    }
    return wrong;
}

}  // namespace

std::string WhatIsWrongOnPaper() {
    // Paper and books are read one after the other. A payment stored by someone else in between
    // would look like a fault, so nobody else may write until the commit.
    WriteTransaction standStill;  // another program may be at work
    // An empty answer means that all is right, so not getting hold of the company has to be said.
    if (!standStill.IsOpen()) return "the company can't be held still\n";
    const std::string wrong = WrongForms() + WrongChecks() + WrongStatements();
    standStill.Commit();
    return wrong;
}
