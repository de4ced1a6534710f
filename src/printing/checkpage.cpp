/*
 * Gathers what a check shows from its transaction. PageOfCheck takes the head from the source
 * line, target 0, which must be there, and picks the voucher by the view: the bills paid, the
 * paycheck or the entered lines. Amounts are read in the currency of the bank account, so that
 * figure and total agree. Outgoing money is negative on the source line, hence the minus signs.
 */
#include "src/printing/checkpage.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/grandmoney.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/payitem.h"
#include "host/books/commonkit/amountinwords.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/books/settingsstore/checkprefs.h"
#include "host/documents/postingmodel/billpayment.h"
#include "host/services/banklink/banklink.h"
#include "src/printing/billpaymentdetail.h"
#include "src/printing/papertexts.h"
#include "src/printing/paystub.h"

namespace {

BalType AmountAtBank(const TargType& line, const CAccnt& bank) {
    return bank.IsForeignCurrency() ? line.GetForeignAmount() : line.GetAmount();
}

const CurrencyFormat* FormatOf(const CCurrency& currency) {
    return currency.IsValid() ? currency.GetForeignCurrencyFormat() : nullptr;
}

Util::TString SubjectOf(const TargType& line) {
    // The payroll item goes before the item and the item before the account: the first that the
    // line has names it.
    if (line.GetPayItem().IsValid()) return line.GetPayItem().GetQualifiedName();
    const CItem item = line.GetItem();
    if (item.IsNotValid()) return line.GetAccnt().GetQualifiedName();
    if (!IsNonZero(line.GetQuantity())) return item.GetQualifiedName();
    const Util::TString price = Money2StrWithCurrencyFormat(
        line.GetUnitPrice(), kMoneyRate | kMoneyWithCurrency, FormatOf(line.GetCurrency()));
    Util::TString subject;
    // A group shows its quantity without a price, as in "Kit (2)"; another item shows both, as in
    // "Bolt (3@$1.50)".
    subject.FormatParams(item.GetType() == KxEnumerations::kItemGroup ? "%1 (%2)" : "%1 (%2@%3)",
                         item.GetQualifiedName(), Money2Str(line.GetQuantity()), price);
    return subject;
}

// Not those that the books add for themselves.
std::vector<const TargType*> EnteredLines(const TransTag& check) {
    std::vector<const TargType*> lines;
    // Target 0 is the bank's side of the check, so the lines begin at 1; the first null ends them.
    for (int32_t n = 1; const TargType* line = check.GetTarget(n); ++n) {
        if (!line->IsBlank() && line->GetLineKind() == kLineOrdinary && !line->GetIsGainLoss())
            lines.push_back(line);
    }
    return lines;
}

// The end of a group speaks for members that are not printed.
bool IsOnVoucher(const TargType* line) {
    return !line->GetDontPrintTarg() || line->GetItem().GetType() == KxEnumerations::kItemGroupEnd;
}

PaperTable VoucherOfLines(const TransTag& check) {
    if (check.GetMaster()->GetView() == TVIEW_PAYCHECK)
        return VoucherOfPaycheck(check, PaperCheck::kVoucherRows - PaperCheck::kMessageRows);
    const CAccnt bank = check.GetTarget(0)->GetAccnt();
    const bool isFull = CheckPrefs::GetFullVoucher();
    PaperTable table;
    table.columns = {{"For"}, {"Memo"}, {"Amount", true}};
    table.money = [currency = bank.GetCurrency()](const BalType& amount) {
        return FigureText(amount, currency);
    };
    BalType hidden = BalType_ZERO_DOLLAR;  // of lines for which a later one speaks
    for (const TargType* line : EnteredLines(check)) {
        const BalType amount = AmountAtBank(*line, bank);
        // Sums are left out, since their parts have been added already: printed lines of 30 and 20
        // with their subtotal of 50 enter `amounts` as 30, 20 and 0. If the two are not printed,
        // the subtotal enters as 50.
        if (!line->IsSum()) hidden = hidden + amount;
        if (!IsOnVoucher(line)) continue;
        table.amounts.push_back(std::exchange(hidden, BalType_ZERO_DOLLAR));
        // The text shows the line's own amount, which can differ from the one just put into
        // `amounts`.
        table.rows.push_back({isFull || line->GetPayItem().IsValid() ? SubjectOf(*line) : Util::TString(),
                              line->GetStrMemo(), table.money(amount)});
    }
    return table;
}

// The bank sends an online payment to where it knows the payee.
Util::TString AddressOnCheck(const TransTag& check) {
    constexpr int32_t kLongestLine = 28;
    const TargType& source = *check.GetTarget(0);
    OnlinePayeeInfo payee;
    if (!source.GetOnlineState() || !ReadPayee(source.GetName(), &payee)) return AddressBlock(check);
    const Util::TString city = payee.state.IsEmpty() ? payee.city : payee.city + ", " + payee.state,
                        code = BeautifyZip(payee.postalCode);
    // "Springfield, IL" has 15 characters and "62704-1234" has 10; together 25 do not exceed 28,
    // so the code follows on the same line. A longer pair puts the code on a line of its own.
    return payee.name + "\n" + payee.address1 + "\n" + payee.address2 + "\n" + city +
           (city.GetLength() + code.GetLength() <= kLongestLine ? " " : "\n") + code;
}

std::vector<BillDetailTag> BillsPaidBy(const TransTag& check, ToldCredits& told,
                                       const CTransaction* inWindow) {
    auto* payment = dynamic_cast<const CBillPmtCheck*>(inWindow);
    // Without a window, or with one that holds no bill payment, the cast gives null and the rows
    // come from the stored check. Rows from the window leave `told` untouched.
    return payment ? RowsOfBillPayment(*payment) : RowsOfBillPayment(check, &told);
}

}  // namespace

Util::TString CheckAmountPrintValue(const TargType& source) {
    return MoneyText(-AmountAtBank(source, source.GetAccnt()), source.GetAccnt().GetCurrency());
}

PaperCheck PageOfCheck(const TransTag& check, ToldCredits& told, const CTransaction* inWindow) {
    const TargType& source = *check.GetTarget(0);
    PaperCheck page;
    page.company = CompanyBlock();
    page.date = DateToString(check.GetMaster()->GetDate());
    page.number = source.GetDocument();
    page.payee = source.GetName().GetPayToTheOrderOfName();
    page.address = AddressOnCheck(check);
    page.isLarge = check.GetMaster()->GetView() == TVIEW_PAYCHECK && BankingPrefs().GetPayPrintLargeFonts();
    page.memo = source.GetStrMemo();
    page.amount = CheckAmountPrintValue(source);
    page.words = CheckAmountInWords(AmountAtBank(source, source.GetAccnt()));
    // These notes replace the amount in words. The one for e-payments comes last and wins if both
    // hold.
    if (check.GetMaster()->GetIsDirectDepositPaymentMethod())
        page.words = "Direct deposit: this is not a check";
    if (check.GetMaster()->GetIsEfePayment()) page.words = "E-payment: this is not a check";
    page.account = source.GetAccnt().GetName();
    // For a bank account in the home currency the bills are converted too, so that their rows add
    // up to a total in that same currency.
    page.voucher = check.GetMaster()->GetView() == TVIEW_BILLCHECK
                       ? BuildBillPaymentDetail(check, BillsPaidBy(check, told, inWindow),
                                                !source.GetAccnt().IsForeignCurrency())
                       : VoucherOfLines(check);
    const CCurrency& currency = source.GetAccnt().GetCurrency();
    // Set here for each kind of voucher, as the bill table comes without a total.
    page.voucher.totals = {
        {"Check Amount", GrandMoney(-AmountAtBank(source, source.GetAccnt()), currency), true}};
    return page;
}
