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
    const auto money = [&](const BalType& amount) {
        const MasterType& master = *payment.GetMaster();
        if (!isAtHome) return MoneyText(amount, master.GetCurrency());
        return MoneyText(BalTimesRate(amount, master.GetExchangeRate()), CCurrency());
    };
    for (const BillDetailTag& row : RowsOfBillPayment(payment, &told)) {
        table.rows.push_back(
            {DateToString(row.date), row.type, row.reference, money(row.original), money(row.balance),
             IsNonZero(row.discount) ? money(-row.discount) : Util::TString(), money(row.payment)});
    }
    return table;
}
