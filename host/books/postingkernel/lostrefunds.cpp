// In earlier versions a void could be filled in again. The check that had refunded a payment came back
// without it then, so that the payment was open to be refunded once more. When such a company is opened they
// are joined again, by customer and amount.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/storekernel/companyfile.h"

namespace {

struct Pair {
    int64_t payment, refund;
    BalType amount;
};

// Its former versions tell that the check was of that amount, and then of none.
constexpr const char* kLostRefund =
    "SELECT credit.id, refund.id, paid.open FROM open_line paid CROSS JOIN line refund ON refund.id = "
    "paid.line "
    "JOIN open_line rest ON rest.account = paid.account AND rest.name = paid.name AND rest.open = -paid.open "
    "JOIN line credit ON credit.id = rest.line JOIN account ON account.id = paid.account "
    "WHERE account.type = ? AND paid.open > 0 AND refund.view = ? AND credit.view = ? AND "
    "refund.amount = refund.foreignAmount AND credit.amount = credit.foreignAmount AND "
    "EXISTS(SELECT 1 FROM version void JOIN version before ON before.master = void.master AND "
    "before.id < void.id WHERE void.master = refund.master AND coalesce(void.amount, 0) = 0 AND "
    "abs(before.amount) = refund.amount) ORDER BY refund.id, credit.date, credit.id";

bool FindLostRefund(Pair& found) {
    Sql row(kLostRefund);
    row.With(KxEnumerations::kAccntReceivable, TVIEW_CHECK, TVIEW_APPPAY);
    if (!row.Next()) return false;
    found = {row.Int(0), row.Int(1), row.Balance(2)};
    return true;
}

void JoinLostRefunds() {
    WriteTransaction save;
    StoreAllOpenAmounts();
    for (Pair pair; FindLostRefund(pair);) {
        Sql("INSERT INTO applied(credit, charge, type, amount, made) VALUES(?, ?, ?, ?, ?)")
            .With(pair.payment, pair.refund, kLinkPaymentRefund, pair.amount, NextCompanyNumber("link"))
            .Run();
        for (const int64_t line : {pair.payment, pair.refund}) StoreOpenAmount(uint32_t(line));
    }
    save.Commit();
}

const CompanyUpgrade kLostRefunds("refunds that were voided and filled in again", &JoinLostRefunds);

}  // namespace
