/*
 * Turns the marked rows of the worksheet into saved invoices and finds or builds the template they
 * use. A run copies the marked rows with their amounts, checks them all against the books, and
 * then fills and saves one invoice after another. It ends at the first failure or at a cancel.
 * Afterwards the sheet is updated, so that the finished rows are judged by their new last charge
 * date.
 */
#include "src/billing/finchrginvoices.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/progress.h"
#include "host/books/commonkit/usercontact.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/proposals.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/invoice.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "src/billing/finchrgsheet.h"
#include "src/billing/newinvoice.h"
#include "src/framework/proposing.h"
#include "src/framework/resultreporting.h"

namespace {

constexpr int16_t kTexts = 9550;
enum TextNumber : int16_t {
    kDetail = 2,
    kStyleName = 3,
    kWorking = 6,
    kNotRecorded = 7,
    kUnnumberedDetail = 8
};

// Holds a copy of the row, because UpdateCharge recomputes the sheet's own row during the run,
// while the invoice must still list the receivables behind the amount that was marked.
struct Charge {
    FinChrgRow row;
    BalType amount;
};

CItemTarget& AddLine(CInvoice& invoice) {
    CTarget* line = nullptr;
    invoice.AddTarget(&line);
    return static_cast<CItemTarget&>(*line);
}

void FinChrgAddDetailLine(CInvoice& invoice, const OpenReceivable& overdue) {
    Util::TString text;
    text.FormatParams(HostText(kTexts, overdue.document.IsEmpty() ? kUnnumberedDetail : kDetail),
                      HostText(kTextsViewNames, overdue.view), overdue.document, Money2Str(overdue.open),
                      DateToString(overdue.date));
    AddLine(invoice).SetMemo(text);
}

Util::TString TitleOf(const CFormStyle& style) {
    constexpr size_t kLongest = 40;
    char title[kLongest + 1];
    // The buffer holds 40 characters and the terminator. This title from the preferences is only
    // the fallback; a style with a title of its own gets that one, uncut.
    Util::CopyText(title, BillingPrefs::GetFinChrgTitle().c_str());
    return *style.m_GetTitle() ? style.m_GetTitle() : title;
}

void FinChrgFillInvoice(CInvoice& invoice, const FinChrgTag& sheet, const Charge& charge) {
    invoice.SetDate(sheet.date);
    invoice.SetName(charge.row.customer);
    invoice.SetAccount(sheet.account);
    invoice.GetCurrencyHelper()->SetExchangeRate(sheet.exchangeRate);
    invoice.SetCustomStyle(sheet.style);
    invoice.SetMemo(TitleOf(*invoice.GetFormStyle()));
    invoice.SetTerms(CTerm());
    invoice.SetDueDate(sheet.date);
    invoice.SetToPrintFlag(sheet.isToBePrinted);
    invoice.SetTxnSalesTaxItem(CItem());

    CItemTarget& line = AddLine(invoice);
    line.SetItem(BillingPrefs::GetFinChrgItem());
    line.SetSalesTaxCode(CSalesTaxCode());
    line.SetUnitPrice(charge.amount);
    for (const OpenReceivable& overdue : charge.row.overdue) FinChrgAddDetailLine(invoice, overdue);

    TransTag& stored = *invoice.GetTEditHandle()->t;
    // Runs last, because the detail lines must be flagged as well as the charge line. GetTarget
    // returns null past the end, which stops the loop.
    for (int32_t n = 0; TargType* each = stored.GetTarget(n); ++n) each->SetIsFinChrg(true);
}

// Somebody may have paid since, or owe more, by another program of which this one hasn't heard yet.
Proposal ProposalOf(FinChrgTag& sheet, std::span<const Charge> charges) {
    std::vector<ProposedAmount> amounts;
    for (const Charge& charge : charges)
        amounts.push_back(
            {charge.row.customer.GetQualifiedName().c_str(), charge.amount, charge.amount, true});
    // The function holds the sheet by reference and the charges as a span, so both must outlive
    // the proposal. Calling it changes the sheet, since UpdateCharge takes fresh receivables into
    // the row. The amounts come back in the order of the charges, with zero for a customer who
    // isn't charged any more.
    return {amounts, [&sheet, charges] {
                std::vector<BalType> left;
                for (const Charge& charge : charges)
                    left.push_back(sheet.UpdateCharge(charge.row.customer.GetRecNum()));
                return left;
            }};
}

bool FinChrgCreateInvoice(FinChrgTag& sheet, const Charge& charge) {
    const OwnedInvoice invoice = NewInvoice();
    const Proposal proposal = ProposalOf(sheet, {&charge, 1});
    const ProposalOfSave proposed(proposal);
    // Starts as a failure, so that a missing invoice takes the same way out as a failed save, with
    // a message to the user.
    HRESULT result = kErrFailure;
    if (invoice) {
        FinChrgFillInvoice(*invoice, sheet, charge);
        result = SaveWithNextNumber(*invoice);
    }
    if (SUCCEEDED(result)) return true;
    Util::TString text;
    text.FormatParams(HostText(kTexts, kNotRecorded), charge.row.customer.GetQualifiedName());
    KXWarnMsgO(0, KX_HERE, text + "\n\n" + GetBatchInvoiceStatusText(invoice.get(), result));
    return false;
}

std::vector<Charge> MarkedCharges(const FinChrgTag& sheet) {
    std::vector<Charge> charges;
    for (size_t n = 0; n < sheet.GetRowCount(); ++n) {
        const FinChrgRow& row = sheet.GetRow(n);
        // Parents who are listed only for their jobs have a zero charge and drop out here, as do
        // the rows the user left out.
        if (sheet.IsMarked(row)) charges.push_back({row, sheet.GetCharge(row)});
    }
    return charges;
}

}  // namespace

bool FinChrgCreateCharges(FinChrgTag& sheet) {
    constexpr int16_t kCancellable = 9;
    const std::vector<Charge> charges = MarkedCharges(sheet);
    if (!IsAllLeft(ProposalOf(sheet, charges))) return sheet.Update(), false;
    size_t done = 0;
    DoWorking(GetKXWinInstance(), int32_t(charges.size()), kTexts, int16_t(kWorking), kCancellable);
    // Paired with PasswordEnable after the loop, so the loop may break but must not return.
    PasswordDisable();  // it was asked for once
    while (done < charges.size() && FinChrgCreateInvoice(sheet, charges[done])) {
        // From the first one on, so that a run that is broken off counts as one of today.
        if (done++ == 0) BillingPrefs::SetLastFinChrgDate(GetSystemDate());
        // Tested after `done` was raised: a cancel at the third of five leaves done at 3, and one
        // at the last invoice still counts as a complete run.
        if (!Percent(1)) break;
    }
    PasswordEnable();
    EndWorking();

    sheet.Update();
    // GetCharge prefers an entered amount to the date test, so a typed figure left here would keep
    // the row marked after its invoice was saved. Update doesn't erase rows, so FindRow still
    // finds each of them.
    for (size_t n = 0; n < done; ++n)
        sheet.FindRow(charges[n].row.customer.GetRecNum())->entered = refBalEmptyDollar();
    if (done < charges.size()) return false;
    if (charges.empty()) return true;
    KXeep(kBeepDone);
    BillingPrefs::SetFinanceChargeStyle(sheet.style);
    return true;
}

bool FinChrgDefaultStyle(CCustomStyle* style) {
    constexpr int32_t kLeftOut[] = {STYLE_SHIPTO,   STYLE_REFERENCE, STYLE_TERMS,
                                    STYLE_SALESREP, STYLE_SHIPDATE,  STYLE_FOB,
                                    STYLE_DUEDATE,  STYLE_SHIPVIA,   STYLE_MEMO};
    *style = BillingPrefs::GetFinanceChargeStyle();
    if (style->IsValid() && !style->GetDeleted()) return true;

    const Util::TString name = HostText(kTexts, kStyleName);
    InvoiceStyle design(nullptr);
    if (!design.m_Read(name, true)) {
        CCustomStyle usual;  // stays that, although the new one may come first in the list
        ELStyleGetDefaultForView(&usual, TVIEW_INVOICE, 0);
        ELStyleSetDefaultForView(TVIEW_INVOICE, usual, kStyleOrdinary);

        FormFieldManager& fields = *design.GetFieldManager();
        fields.GetFieldByID(STYLE_TITLE)->SetTitle(name);
        // The total is only taken off the printed form; the fields in kLeftOut vanish from the
        // screen too.
        fields.GetFieldByID(STYLE_TOTAL)->SetPrintOn(false);
        for (const int32_t id : kLeftOut) {
            fields.GetFieldByID(id)->SetPrintOn(false);
            fields.GetFieldByID(id)->SetScreenOn(false);
        }
        design.m_Write(name);
    }
    // Serves both a template that was found by its name and one just written. An illegal number
    // becomes 0, and IsValid then decides whether the style is stored in the preferences.
    const int32_t made = design.m_GetCustomStyle().GetRecNum();
    style->SetRecNum(CCustomStyle::IsLegalRecNum(made) ? made : 0);
    if (style->IsValid()) BillingPrefs::SetFinanceChargeStyle(*style);
    return style->IsValid();
}
