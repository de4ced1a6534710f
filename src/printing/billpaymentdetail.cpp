/*
 * Builds a row for each bill and keeps the paid amount of the row beside its text. Amounts pass
 * through `shown`, which converts them if the home currency is wanted, and then through
 * `table.money`, which just formats them.
 */
#include "src/printing/billpaymentdetail.h"

#include "host/books/catalogmodel/currency.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "src/printing/papertexts.h"

PaperTable BuildBillPaymentDetail(const TransTag& payment, const std::vector<BillDetailTag>& bills,
                                  bool isAtHome) {
    const MasterType& master = *payment.GetMaster();
    PaperTable table;
    table.columns = {
        {"Date"},           {"Type"},         {"Reference"}, {"Original Amt.", true}, {"Balance Due", true},
        {"Discount", true}, {"Payment", true}};
    // Holds its own copy of the currency, since the table is returned and outlives these locals.
    table.money = [currency = isAtHome ? CCurrency() : master.GetCurrency()](const BalType& amount) {
        return FigureText(amount, currency);
    };
    const auto shown = [&](const BalType& amount) {
        return isAtHome ? BalTimesRate(amount, master.GetExchangeRate()) : amount;
    };
    const auto money = [&](const BalType& amount) { return table.money(shown(amount)); };
    BalType paid = BalType_ZERO_DOLLAR;
    for (const BillDetailTag& row : bills) {
        // Each takes what the rounding of those before has left, so that they add up to the check.
        const BalType before = shown(paid);
        // At a rate of 1.25, rounded to cents, two payments of 0.50 give running sums of 0.63 and
        // 1.25, so the rows say 0.63 and 0.62; converted singly they would make 1.26.
        paid = paid + row.payment;
        table.amounts.push_back(shown(paid) - before);
        table.rows.push_back({DateToString(row.date), row.type, row.reference, money(row.original),
                              money(row.balance),
                              IsNonZero(row.discount) ? money(-row.discount) : Util::TString(),
                              table.money(table.amounts.back())});
    }
    // What paid no bill, or none that is still there, is the vendor's credit.
    const BalType amount = -payment.GetTarget(0)->GetForeignAmount();
    // A check of 100 with 80 paid on bills gets a row of 20.
    if (amount != paid) {
        table.amounts.push_back(shown(amount) - shown(paid));
        table.rows.push_back({"", "Not applied", "", "", "", "", table.money(table.amounts.back())});
    }
    return table;
}
