#include "src/printing/billpaymentdetail.h"

#include "host/books/catalogmodel/currency.h"
#include "src/printing/papertexts.h"

PaperTable BuildBillPaymentDetail(const TransTag& payment) {
    PaperTable table;
    table.columns = {{"Date", 12},
                     {"Type", 8},
                     {"Reference", 20},
                     {"Original Amt.", 15, true},
                     {"Balance Due", 15, true},
                     {"Discount", 13, true},
                     {"Payment", 15, true}};
    const auto money = [&](const BalType& amount) {
        return MoneyText(amount, payment.GetMaster()->GetCurrency());
    };
    for (const PaidRow& row : RowsOfBillPayment(payment)) {
        table.rows.push_back(
            {DateToString(row.date), row.type, row.reference, money(row.original), money(row.balance),
             IsNonZero(row.discount) ? money(-row.discount) : Util::TString(), money(row.payment)});
    }
    return table;
}
