#include "host/documents/templatedesigns/billpaymentstyle.h"

#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/switches.h"
#include "host/documents/postingmodel/billpayment.h"
#include "host/documents/templatedesigns/formcolumns.h"
#include "host/documents/templatedesigns/formcontent.h"
#include "host/documents/templatedesigns/formprinting.h"
#include "host/documents/templatedesigns/paymentreceipt.h"
#include "host/ground/base/editrecord.h"

bool CBillPaymentStyle::IsFeatureEnabled() {
    return KillSwitchHelper::IsFeatureEnabled("BillPaymentCustomize", "Offered");
}

int32_t CBillPaymentStyle::PrintBillPaymentAsPerTemplate(TEditTag* edit, TransTag*) {
    if (!edit->transaction) return kErrFailure;
    return PrintFormOf(*edit->transaction) ? kPrinted : kCancelled;
}

bool CBillPaymentStyle::Preview(TEditTag* edit) {
    return edit->transaction && PrintFormOf(*edit->transaction, true);
}

FormContent ContentOfBillPayment(const CBillPmtCheck& payment) {
    const CCurrency currency = payment.GetCurrencyHelper()->GetCurrency();
    const auto money = [&](const BalType& amount, int32_t how = 0) {
        return FormText(
            Money2StrWithCurrencyFormat(BalAbs(amount), how, currency.GetForeignCurrencyFormat()));
    };
    FormContent content = ContentOfCompany();
    content.title = "Bill Payment";
    content.number = FormText(payment.GetDocNum());
    content.identity = {{"Date", FormText(payment.GetDate())}};
    if (!content.number.isEmpty())
        content.identity.push_back(
            {payment.GetTViewType() == TVIEW_BILLCHECK ? "Check No." : "Ref. No.", content.number});
    content.addresses = {{"Paid To", FormText(AddressOf(payment.GetName()))}};
    content.columns = {{"Date", 80, false},
                       {"Reference", 0, false},
                       {"Original Amt.", 90, true},
                       {"Discount", 80, true},
                       {"Payment", 90, true}};
    BalType applied = BalType_ZERO_DOLLAR;
    for (int32_t row = 0; const CBillTxlItem* bill = payment.GetBill(row); ++row) {
        if (!bill->GetPaid()) continue;
        applied = applied + BalAbs(bill->GetPayment());
        content.lines.push_back(
            {FormContent::Line::kItem,
             {FormText(bill->GetBillDate()), FormText(bill->GetBillNumber()), money(bill->GetBillAmount()),
              IsZero(bill->GetDiscount()) ? QString() : money(bill->GetDiscount()),
              money(bill->GetPayment())},
             money(applied)});
    }
    const BalType rest = BalAbs(payment.GetAmount()) - applied;
    if (IsNonZero(rest)) content.totals.push_back({"Not applied", money(rest), false});
    content.totals.push_back({"Amount Paid", money(payment.GetAmount(), kMoneyWithCurrency), true});
    content.memo = FormText(payment.GetMemo());
    if (payment.IsVoid()) content.stamp = "VOID";
    return content;
}
