/*
 * Turns a saved payment into the content of a receipt and sends it to the preview or the printer.
 * ContentOf starts with the company's part, lets AddHeader fill in what stands above the lines,
 * then adds one line for each charge from ChargesPaidBy and the totals. The template's fields
 * decide which of these appear and under which titles. The choice of a template is shared by all
 * receipts through one static number, which CurrentTemplate reads.
 */
#include "host/documents/templatedesigns/paymentreceipt.h"

#include <QStringList>

#include "host/books/catalogmodel/grandmoney.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/recordelements/edlist.h"
#include "host/documents/pageoutput/formcontent.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/salesorderstatus.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/formcolumns.h"
#include "host/documents/templatedesigns/formjobs.h"
#include "host/documents/templatedesigns/formpreview.h"
#include "host/documents/templatedesigns/templatechoice.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/ground/baseruntime/memory.h"
#include "host/screen/commandshell/onetimemessages.h"

// The switch is asked the other way round: when ClassicReceipts is on, receipts by template are
// off.
bool CPaymentReceiptStyle::IsFeatureEnabled() {
    return !KillSwitchHelper::IsFeatureEnabled("PAYMENTS", "ClassicReceipts");
}

std::vector<PaidCharge> ChargesPaidBy(const CTransaction& payment) {
    std::vector<PaidCharge> paid;
    LTransListTag* links = nullptr;
    // The list is allocated by the call and belongs to this function, which gives it back to the
    // memory manager after the loop. It stays null when nothing is linked.
    ReadLinksTrans2Trans(payment.GetRecNum(), &links, 0, SetLinkTypeCritBits(1, kLinkPayment, 0), 0);
    if (!links) return paid;
    for (const LTransEntry& link : std::span(&links->entries[0], size_t(links->used))) {
        CTransaction* charge = CSalesOrderStatus::OpenTransaction(link.transRecNum, link.secondView);
        // A charge that can't be opened still gets its entry, with an empty number, so that the
        // amounts add up to what was applied.
        paid.push_back({link.date, charge ? charge->GetDocNum() : "", BalAbs(link.amount)});
        if (charge) charge->Destroy();
    }
    Util::GetMemoryManager()->Free(links);
    // Stable, so charges of the same day keep the order of their links.
    std::ranges::stable_sort(paid, [](const auto& a, const auto& b) { return a.date < b.date; });
    return paid;
}

// Empty lines are dropped, so a gap in the address leaves no blank row. When none is left, the
// name of the topmost parent stands in.
Util::TString AddressOf(const CName& name) {
    QStringList lines;
    for (int32_t line = 0; line < kAddressLines; ++line) lines << FormText(name.GetAddrOnForms(line));
    lines.removeAll(QString());
    if (!lines.isEmpty()) return lines.join('\n').toUtf8().constData();
    return name.GetParentRoot().GetName();
}

// --- By its template ---

void CPaymentReceiptStyle::TrackPaymentReceiptStyleData(const char* step) {
    KX_LOG(0, 6)("PayRcptCustomize: %s", step);
}

// The reference is to a static, so a caller sets the choice by assigning to it, and it lasts until
// somebody puts it back to 0.
int32_t& CPaymentReceiptStyle::ChosenTemplate() {
    static int32_t chosen = 0;
    return chosen;
}

CCustomStyle CPaymentReceiptStyle::CurrentTemplate() {
    return ChosenTemplate() > 0 ? TemplateOrDefault(ChosenTemplate(), TVIEW_APPPAY)
                                : PreferredTemplate(TVIEW_APPPAY);
}

void CPaymentReceiptStyle::AddHeader(FormContent& content, const CTransaction& payment) {
    // A value is added only if the template prints its field and there is something to say. A
    // title never stands alone.
    const auto add = [this](std::vector<FormContent::Value>& values, int32_t id, const QString& text) {
        const FormField* field = GetFieldManager()->GetFieldByID(id);
        if (field->IsOnPrint() && !text.isEmpty()) values.push_back({FormText(field->GetTitle()), text});
    };
    content.title = FormText(m_GetTitle());
    content.number = FormText(payment.GetDocNum());
    add(content.identity, STYLE_DATE, FormText(payment.GetDate()));
    add(content.addresses, STYLE_ADDRESS, FormText(AddressOf(payment.GetName())));
    add(content.terms, STYLE_PAYMENTMETHOD, FormText(payment.GetPaymentMethod()));
    add(content.terms, STYLE_NUMBER, content.number);
    if (GetFieldManager()->GetFieldByID(STYLE_MEMO)->IsOnPrint())
        content.remarks.push_back({"", FormText(payment.GetMemo())});
    // The first that holds wins: a payment that is both void and bounced is stamped "Void".
    content.stamp = payment.IsVoid()                      ? "Void"
                    : payment.GetMaster()->GetIsBounced() ? "Bounced"
                    : payment.IsNoPost()                  ? "Pending"
                                                          : "";
    content.isStampAlarming = !content.stamp.isEmpty();
}

FormContent CPaymentReceiptStyle::ContentOf(const CTransaction& payment) {
    // The widths and the cells below are both indexed by a column's number less one, so the
    // template's columns must be numbered 1 to 3.
    constexpr int kWidths[] = {90, 0, 110};  // by the numbers of the template's columns, from 1
    constexpr int32_t kAmountColumn = 3;
    const CCurrency currency = payment.GetCurrencyHelper()->GetCurrency();
    const auto money = [&](const BalType& amount) {
        return FormText(Money2StrWithCurrencyFormat(amount, 0, currency.GetForeignCurrencyFormat()));
    };
    FormContent content = ContentOfCompany();
    AddHeader(content, payment);
    // A copy, because hidden columns are erased from it and the field manager must keep them.
    std::vector<FormField> columns = GetFieldManager()->columns;
    std::erase_if(columns, [](const FormField& column) { return !column.IsOnPrint(); });
    for (const FormField& column : columns)
        content.columns.push_back(
            {FormText(column.GetTitle()), kWidths[column.GetID() - 1], column.GetID() == kAmountColumn});
    BalType applied = BalType_ZERO_DOLLAR;
    for (const PaidCharge& charge : ChargesPaidBy(payment)) {
        applied = applied + charge.amount;
        const QString cells[] = {FormText(charge.date), FormText(charge.number), money(charge.amount)};
        // Beside its cells each line carries the sum up to and including itself: charges of 60 and
        // 40 give 60 and 100.
        content.lines.push_back({FormContent::Line::kItem, {}, money(applied)});
        for (const FormField& column : columns)
            content.lines.back().cells.push_back(cells[column.GetID() - 1]);
    }
    const FormField* total = GetFieldManager()->GetFieldByID(STYLE_TOTAL);
    // Without the total field there are no totals at all, not even what wasn't applied.
    if (!total->IsOnPrint()) return content;
    // A payment of 150 with 100 in charges shows 50 here. One that is used up has no such row.
    if (applied != payment.GetAmount())
        content.totals.push_back({"Not applied", money(payment.GetAmount() - applied), false});
    content.totals.push_back(
        {FormText(total->GetTitle()), FormText(GrandMoney(payment.GetAmount(), currency)), true});
    return content;
}

int32_t CPaymentReceiptStyle::PrintPaymentReceiptAsPerTemplate(const CTransaction& payment, bool preview) {
    const FormContent content = ContentOf(payment);
    // The order matters: a preview comes first, and if it is turned down nothing goes to the
    // printer. A print that doesn't succeed is told as cancelled too.
    const bool isPrinted =
        (!preview || PreviewForm(content)) &&
        PrintForms({&content, 1}, (content.title + " " + content.number).trimmed(), TVIEW_APPPAY);
    return isPrinted ? kPrinted : kCancelled;
}

namespace {

// Before the first receipt, where there is a choice at all. 1: the user wants to make it.
int32_t OfferTemplates(HWND) {
    constexpr int32_t kFirstReceipt = 2652;
    constexpr int16_t kOfReceipts = 9;
    // With fewer than two templates the question isn't marked as asked, so it can still come once
    // there is a choice.
    if (EdListGetTot(GetTemplateListPtr(), kOfReceipts) < 2) return 0;
    const int32_t answer = OneTimeMessage(nullptr, kFirstReceipt, nullptr, nullptr, nullptr);
    // Marked whatever the answer was, so a refusal counts as well.
    SetOneTimeMessageAsked(kFirstReceipt);
    return answer == kOneTimeYes;
}

const LibraryEntry kFirstUse("ManagedExtensions.dll", "LaunchPaymentReceiptFTU", &OfferTemplates);

}  // namespace
