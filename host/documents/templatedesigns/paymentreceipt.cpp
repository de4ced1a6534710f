#include "host/documents/templatedesigns/paymentreceipt.h"

#include <QStringList>

#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/links.h"
#include "host/documents/postingmodel/salesorderstatus.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/customization.h"
#include "host/documents/templatedesigns/formcolumns.h"
#include "host/documents/templatedesigns/formcontent.h"
#include "host/ground/baseruntime/memory.h"

bool CPaymentReceiptStyle::IsFeatureEnabled() {
    return !KillSwitchHelper::IsFeatureEnabled("PAYMENTS", "ClassicReceipts");
}

std::vector<PaidCharge> ChargesPaidBy(const CTransaction& payment) {
    std::vector<PaidCharge> paid;
    LTransListTag* links = nullptr;
    ReadLinksTrans2Trans(payment.GetRecNum(), &links, 0, SetLinkTypeCritBits(1, kLinkPayment, 0), 0);
    if (!links) return paid;
    for (const LTransEntry& link : std::span(&links->entries[0], size_t(links->used))) {
        CTransaction* charge = CSalesOrderStatus::OpenTransaction(link.transRecNum, link.secondView);
        paid.push_back({link.date, charge ? charge->GetDocNum() : "", BalAbs(link.amount)});
        if (charge) charge->Destroy();
    }
    Util::GetMemoryManager()->Free(links);
    std::ranges::stable_sort(paid, [](const auto& a, const auto& b) { return a.date < b.date; });
    return paid;
}

Util::TString AddressOf(const CName& name) {
    QStringList lines;
    for (int32_t line = 0; line < kAddressLines; ++line) lines << FormText(name.GetAddr(line));
    lines.removeAll(QString());
    if (!lines.isEmpty()) return lines.join('\n').toUtf8().constData();
    return name.IsJob() ? AddressOf(name.GetParent()) : Util::TString(name.GetName());
}

FormContent ContentOfReceipt(const CTransaction& payment) {
    const auto money = [&](const BalType& amount, int32_t how = 0) {
        const CCurrency currency = payment.GetCurrencyHelper()->GetCurrency();
        return FormText(Money2StrWithCurrencyFormat(amount, how, currency.GetForeignCurrencyFormat()));
    };
    FormContent content = ContentOfCompany();
    content.title = "Payment Receipt";
    content.number = FormText(payment.GetDocNum());
    content.identity = {{"Date Received", FormText(payment.GetDate())}};
    content.addresses = {{"Received From", FormText(AddressOf(payment.GetName()))}};
    content.terms = {{"Payment Method", FormText(payment.GetPaymentMethod())},
                     {"Check/Ref. No.", content.number}};
    std::erase_if(content.terms, [](const FormContent::Value& value) { return value.text.isEmpty(); });
    content.columns = {{"Date", 90, false}, {"Number", 0, false}, {"Amount Applied", 110, true}};
    BalType applied = BalType_ZERO_DOLLAR;
    for (const PaidCharge& charge : ChargesPaidBy(payment)) {
        applied = applied + charge.amount;
        content.lines.push_back({FormContent::Line::kItem,
                                 {FormText(charge.date), FormText(charge.number), money(charge.amount)},
                                 money(applied)});
    }
    if (applied != payment.GetAmount())
        content.totals.push_back({"Not applied", money(payment.GetAmount() - applied), false});
    content.totals.push_back({"Payment Amount", money(payment.GetAmount(), kMoneyWithCurrency), true});
    content.memo = FormText(payment.GetMemo());
    return content;
}
