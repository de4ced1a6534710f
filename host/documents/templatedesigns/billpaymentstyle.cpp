/*
 * Turns a bill payment and the rows of its bills into the content of a form, and prints or
 * previews it. ContentOf begins with the company, lets AddHeader add payee, date and method, then
 * fills the columns and the totals. A payment in its window, a stored one and a batch all pass
 * through it. Links are marked only after printing has succeeded.
 */
#include "host/documents/templatedesigns/billpaymentstyle.h"

#include <list>

#include "host/books/catalogmodel/grandmoney.h"
#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/documents/postingmodel/billpayment.h"
#include "host/documents/postingmodel/paidbills.h"
#include "host/documents/templatedesigns/formcolumns.h"
#include "host/documents/templatedesigns/formjobs.h"
#include "host/documents/templatedesigns/formpreview.h"
#include "host/documents/templatedesigns/paymentreceipt.h"
#include "host/ground/base/editrecord.h"

namespace {

constexpr char kJobTitle[] = "Bill Payment Stubs";

// By the numbers of the template's columns, from 1.
constexpr struct {
    int width;
    // Null for a column of text, which CellOf fills from date, type or reference.
    BalType BillDetailTag::*figure;
} kColumns[] = {{66, nullptr},
                {44, nullptr},
                {0, nullptr},
                {78, &BillDetailTag::original},
                {78, &BillDetailTag::balance},
                {66, &BillDetailTag::discount},
                {78, &BillDetailTag::payment}};

QString Money(const BalType& amount, const CCurrency& currency) {
    return FormText(Money2StrWithCurrencyFormat(amount, 0, currency.GetForeignCurrencyFormat()));
}

QString CellOf(const BillDetailTag& row, int32_t column, const CCurrency& currency) {
    // Column ids count from 1 and the table from 0, so column 4 reads kColumns[3], the original
    // amount. Ids have to lie between 1 and 7.
    const auto figure = kColumns[column - 1].figure;
    // A discount appears with its sign turned, and none at all as an empty cell instead of a zero.
    if (figure == &BillDetailTag::discount)
        return IsZero(row.discount) ? QString() : Money(-row.discount, currency);
    if (figure) return Money(row.*figure, currency);
    // Only columns 1 to 3 get here, as the others have a figure, so the index stays within these
    // texts.
    const QString texts[] = {FormText(row.date), row.type, FormText(row.reference)};
    return texts[column - 1];
}

const char* MethodOf(const MasterType& payment) {
    if (payment.GetView() == TVIEW_BILLCCARD) return "Credit Card";
    return payment.GetIsDirectDepositPaymentMethod() ? "Direct Deposit" : "Check";
}

}  // namespace

bool CBillPaymentStyle::IsFeatureEnabled() {
    return KillSwitchHelper::IsFeatureEnabled("BillPaymentCustomize", "Offered");
}

void CBillPaymentStyle::TrackBillPaymentStyleData(const char* event, const char* place, const char* detail) {
    if (IsTrackingEnabled()) KX_LOG(0, 6)("BillPaymentCustomize: %s in %s, %s", event, place, detail);
}

// --- Which template ---

int32_t& CBillPaymentStyle::ChosenTemplate(TViewType view) {
    // The caller gets a reference and sets the choice by assigning to it. Any view but that of
    // checks shares the choice for cards.
    static int32_t ofChecks = 0, ofCards = 0;
    return view == TVIEW_BILLCHECK ? ofChecks : ofCards;
}

CCustomStyle CBillPaymentStyle::UsualTemplate() {
    return TemplateOrDefault(PurchasePrefs().GetBillPaymentStyle(), TVIEW_BILLCHECK);
}

CCustomStyle CBillPaymentStyle::TemplateFor(TViewType view) {
    // A card payment looks its template up under the view of checks as well; only the choice is
    // kept apart.
    return ChosenTemplate(view) > 0 ? TemplateOrDefault(ChosenTemplate(view), TVIEW_BILLCHECK)
                                    : UsualTemplate();
}

// --- What it says ---

void CBillPaymentStyle::AddHeader(FormContent& content, const TransTag& payment) {
    const TargType& source = *payment.GetTarget(0);
    // Leaves out a field that is off for print or has no text, so that no title stands without a
    // value. The field is used untested: each id passed here must be known to the field manager.
    const auto add = [this](std::vector<FormContent::Value>& values, int32_t id, const QString& text) {
        const FormField* field = GetFieldManager()->GetFieldByID(id);
        if (field->IsOnPrint() && !text.isEmpty()) values.push_back({FormText(field->GetTitle()), text});
    };
    const bool isCheck = payment.GetMaster()->GetView() == TVIEW_BILLCHECK;
    content.title = FormText(m_GetTitle());
    // A payment still to be printed shows no number, and the empty text makes `add` drop that
    // field too.
    content.number = source.GetToBePrinted() ? QString() : FormText(source.GetDocument());
    add(content.identity, STYLE_DATE, FormText(payment.GetMaster()->GetDate()));
    add(content.identity, isCheck ? STYLE_NUMBER : STYLE_REFERENCE, content.number);
    add(content.addresses, STYLE_ADDRESS, FormText(AddressOf(source.GetName())));
    add(content.terms, STYLE_PAYMENTMETHOD, MethodOf(*payment.GetMaster()));
    if (GetFieldManager()->GetFieldByID(STYLE_MEMO)->IsOnPrint())
        content.remarks.push_back({"", FormText(source.GetStrMemo())});
    if (CTransaction::IsVoid(source)) content.stamp = "Void", content.isStampAlarming = true;
}

FormContent CBillPaymentStyle::ContentOf(const TransTag& payment, const std::vector<BillDetailTag>& rows) {
    const CCurrency currency = payment.GetMaster()->GetCurrency();
    FormContent content = ContentOfCompany();
    AddHeader(content, payment);
    // Summed over all rows, even if the payment column is off, because the remainder below needs
    // it.
    BalType applied = BalType_ZERO_DOLLAR;
    for (const BillDetailTag& row : rows) {
        applied = applied + row.payment;
        content.lines.push_back({FormContent::Line::kItem, {}, Money(applied, currency)});
    }
    // The cells are added column by column in the template's order, so those of a line match
    // content.columns. The lines must exist before this loop.
    for (const FormField& column : GetFieldManager()->columns) {
        if (!column.IsOnPrint()) continue;
        const auto& [width, figure] = kColumns[column.GetID() - 1];
        content.columns.push_back({FormText(column.GetTitle()), width, figure != nullptr});
        for (size_t n = 0; n < rows.size(); ++n)
            content.lines[n].cells.push_back(CellOf(rows[n], column.GetID(), currency));
    }
    const FormField* total = GetFieldManager()->GetFieldByID(STYLE_TOTAL);
    if (!total->IsOnPrint()) return content;
    // The first line carries the payment with the opposite sign. With -100 there and rows that pay
    // 80, the total is 100 and 20 is not applied; rows that pay 100 leave out the line for the
    // remainder.
    const BalType amount = BalType_ZERO_DOLLAR - payment.GetTarget(0)->GetForeignAmount();
    if (amount != applied)
        content.totals.push_back({"Not applied", Money(amount - applied, currency), false});
    content.totals.push_back({FormText(total->GetTitle()), FormText(GrandMoney(amount, currency)), true});
    return content;
}

FormContent CBillPaymentStyle::ContentOf(const CBillPmtCheck& payment) {
    return ContentOf(*payment.GetTEditHandle()->t, RowsOfBillPayment(payment));
}

// --- On paper ---

int32_t CBillPaymentStyle::PrintBillPaymentAsPerTemplate(TEditTag*, TransTag* stored, void*) {
    const FormContent content = ContentOf(*stored, RowsOfBillPayment(*stored));
    if (!PrintForms({&content, 1}, kJobTitle, TVIEW_BILLCHECK)) return kCancelled;
    // Not reached when the job is cancelled, so the links then stay as they were.
    MarkBillCreditLinks(*stored);
    return kPrinted;
}

int32_t CBillPaymentStyle::PrintAllBillPaymentAsPerTemplate(const std::vector<uint32_t>& masters,
                                                            bool preview) {
    std::list<TransTag> payments;
    std::vector<FormContent> forms;
    // One object goes through the rows of the whole batch, in the order of `masters`; a payment
    // printed alone has none.
    ToldCredits told;
    for (const uint32_t master : masters) {
        TransTag* payment = &payments.emplace_back();
        if (TransTag::ReadTrans(master, &payment))
            forms.push_back(ContentOf(*payment, RowsOfBillPayment(*payment, &told)));
    }
    if (forms.empty()) return kNotPrinted;
    // Returns before any link is marked. kWantsPrint only reports the wish, and printing takes
    // another call without `preview`.
    if (preview) return PreviewForms(forms) ? kWantsPrint : kNotPrinted;
    if (!PrintForms(forms, kJobTitle, TVIEW_BILLCHECK)) return kNotPrinted;
    for (const TransTag& payment : payments) MarkBillCreditLinks(payment);
    return kAllPrinted;
}
