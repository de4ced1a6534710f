#include "src/printing/billpaymentdetail.h"

#include "host/books/catalogmodel/currency.h"
#include "host/books/postingkernel/mastertype.h"
#include "src/printing/papertexts.h"

PaperTable BuildBillPaymentDetail(const TransTag& payment, ToldCredits& told, bool isAtHome) {
    PaperTable table;
    table.columns = {{"Date", 12},
                     {"Type", 8},
                     {"Reference", 20},
                     {"Original Amt.", 15, true},
                     {"Balance Due", 15, true},
                     {"Discount", 13, true},
                     {"Payment", 15, true}};
    const MasterType& master = *payment.GetMaster();
    const auto shown = [&](const BalType& amount) {
        return isAtHome ? BalTimesRate(amount, master.GetExchangeRate()) : amount;
    };
    const auto print = [&](const BalType& amount) {
        return MoneyText(amount, isAtHome ? CCurrency() : master.GetCurrency());
    };
    const auto money = [&](const BalType& amount) { return print(shown(amount)); };
    BalType paid = BalType_ZERO_DOLLAR;
    for (const BillDetailTag& row : RowsOfBillPayment(payment, &told)) {
        // Each takes what the rounding of those before has left, so that they add up to the check.
        const BalType before = shown(paid);
        paid = paid + row.payment;
        table.rows.push_back(
            {DateToString(row.date), row.type, row.reference, money(row.original), money(row.balance),
             IsNonZero(row.discount) ? money(-row.discount) : Util::TString(), print(shown(paid) - before)});
    }
    return table;
}
