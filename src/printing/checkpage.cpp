#include "src/printing/checkpage.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/amountinwords.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/settingsstore/checkprefs.h"
#include "src/printing/billpaymentdetail.h"
#include "src/printing/papertexts.h"

namespace {

BalType AmountAtBank(const TargType& line, const CAccnt& bank) {
    return bank.IsForeignCurrency() ? line.GetForeignAmount() : line.GetAmount();
}

Util::TString SubjectOf(const TargType& line) {
    if (line.GetItem().IsNotValid()) return line.GetAccnt().GetQualifiedName();
    Util::TString subject = line.GetItem().GetQualifiedName();
    if (IsNonZero(line.GetQuantity()))
        subject.FormatParams("%1 (%2@%3)", Util::TString(subject), Money2Str(line.GetQuantity()),
                             Money2Str(line.GetUnitPrice(), kMoneyRate));
    return subject;
}

// Lines that find no room are summed up in the last row.
PaperTable VoucherOfLines(const TransTag& check) {
    const CAccnt bank = check.GetTarget(0)->GetAccnt();
    const bool isFull = CheckPrefs::GetFullVoucher();
    std::vector<const TargType*> lines;
    for (int32_t n = 1; const TargType* line = check.GetTarget(n); ++n) {
        const bool isOwn = line->GetLineKind() != kLineOrdinary || line->GetIsGainLoss();
        if (!line->IsBlank() && !line->GetDontPrintTarg() && !line->IsSum() && !isOwn) lines.push_back(line);
    }
    PaperTable table;
    table.columns = {{isFull ? "For" : "", isFull ? 40 : 2}, {"Memo", 44}, {"Amount", 16, true}};
    const size_t shown =
        lines.size() > PaperCheck::kVoucherRows ? PaperCheck::kVoucherRows - 1 : lines.size();
    BalType rest = BalType_ZERO_DOLLAR;
    for (const TargType* line : lines) {
        if (table.rows.size() == shown) {
            rest = rest + AmountAtBank(*line, bank);
        } else {
            table.rows.push_back({isFull ? SubjectOf(*line) : Util::TString(), line->GetStrMemo(),
                                  MoneyText(AmountAtBank(*line, bank), bank.GetCurrency())});
        }
    }
    if (shown < lines.size())
        table.rows.push_back({"", "Further lines", MoneyText(rest, bank.GetCurrency())});
    return table;
}

}  // namespace

Util::TString CheckAmountText(const TargType& source) {
    return MoneyText(-AmountAtBank(source, source.GetAccnt()), source.GetAccnt().GetCurrency());
}

PaperCheck PageOfCheck(const TransTag& check) {
    const TargType& source = *check.GetTarget(0);
    PaperCheck page;
    page.company = CompanyBlock();
    page.date = DateToString(check.GetMaster()->GetDate());
    page.number = source.GetDocument();
    page.payee = source.GetName().GetPayToTheOrderOfName();
    page.address = AddressBlock(check);
    page.memo = source.GetStrMemo();
    page.amount = CheckAmountText(source);
    page.words = CheckAmountInWords(AmountAtBank(source, source.GetAccnt()));
    if (check.GetMaster()->GetIsDirectDepositPaymentMethod())
        page.words = "Direct deposit: this is not a check";
    page.account = source.GetAccnt().GetName();
    page.voucher = check.GetMaster()->GetView() == TVIEW_BILLCHECK ? BuildBillPaymentDetail(check)
                                                                   : VoucherOfLines(check);
    if (page.voucher.rows.size() > PaperCheck::kVoucherRows)
        page.voucher.rows.resize(PaperCheck::kVoucherRows);
    page.voucher.totals = {{"Check Amount", page.amount}};
    return page;
}
