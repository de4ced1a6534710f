/*
 * Makes an invoice for each customer out of one pattern and saves those that stay selected.
 * ValidatePattern tries the lines on a single customer first. CreateTransactions then builds each
 * invoice, reads its review figures and keeps a copy of its edit record in a row. SaveSelected
 * turns the records back into invoices one at a time and leaves the outcome in the row.
 */
#include "src/billing/batchinvoices.h"

#include <algorithm>

#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/progress.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/ruleconflicts.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/documents/postingmodel/transactionstock.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/services/addonfunctions/messagebatchuploader.h"
#include "host/services/mailclientlink/mailfile.h"
#include "src/billing/batchobjects.h"
#include "src/edit/tedit.h"

using namespace BatchObjects;

namespace {

constexpr int16_t kCancellable = 17;

// SaveSelected only raises this, so it has to be lowered through SetBatchInvoiceCreationDone
// before another batch.
bool g_isCreationDone = false;

// The caller owns the copy and must free it with FreeTEdit or hand it to an invoice.
TEditTag* CopyOf(TEditTag* content) {
    TEditTag* copy = AllocTEdit(kFeatureOrdinary);
    TEditCopy(copy, content, kCopyIndependent);
    return copy;
}

// The invoice gets a copy, so neither the pattern nor a waiting row changes with it. If creation
// fails, the copy and the confirm object are freed here; after success the invoice keeps both.
OwnedInvoice InvoiceWith(TEditTag* content) {
    TEditTag* edit = CopyOf(content);
    auto confirm = std::make_unique<TXNConfirm>();
    CInvoice* invoice = nullptr;
    if (!edit || FAILED(CInvoice::Create(edit, confirm.get(), &invoice))) {
        KX_LOG(5, 5)("Could not create a batch Invoice transaction");
        FreeTEdit(edit);
        return nullptr;
    }
    confirm.release();  // the invoice's from now on
    return OwnedInvoice(invoice);
}

// What is taxable in the pattern is taxed as the customer is; the rest keeps its code.
void TakeUpTaxCodes(CInvoice& invoice, CInvoice& pattern) {
    CSalesTaxCode code = invoice.GetName().GetSalesTaxCode();
    // A customer without a code of his own is treated as taxable by the default code.
    if (code.IsNotValid()) code = SalesPrefs().GetDefaultTaxableCode();
    invoice.SetSalesTaxCode(code);
    const LinesEdit edit(&invoice);
    // Lines are matched by position, and the pattern's line is used without a test. That holds
    // because the invoice is a copy of the pattern, so no line may be added or removed in between.
    for (int32_t row = 0; CItemTarget* line = invoice.GetItemTarget(row); ++row) {
        const CSalesTaxCode& usual = pattern.GetItemTarget(row)->GetSalesTaxCode();
        // For a customer whose code is not taxable, a taxable pattern line becomes not taxable. A
        // line that is not taxable in the pattern stays so even for a taxable customer.
        line->SetSalesTaxCode(usual.GetIsTaxable() ? code : usual);
    }
}

// The name goes in first, because the terms and the tax code are read from the invoice afterwards.
// The account is set after it, so that the pattern's account holds. The due date joins the
// invoice's terms to the pattern's date: thirty days from 1 March give 31 March.
OwnedInvoice InvoiceFor(const CName& customer, CInvoice& pattern) {
    OwnedInvoice invoice = InvoiceWith(pattern.GetTEditHandle());
    if (!invoice) return nullptr;
    invoice->SetName(customer);
    invoice->SetAccount(pattern.GetAccount());
    invoice->SetDueDate(invoice->GetTerms().CalculateDueDate(pattern.GetDate()));
    if (PrefGetPrefHandle()->GetSalesTaxEnabled()) TakeUpTaxCodes(*invoice, pattern);
    const int32_t method = customer.GetPreferredSendMethod();
    // A customer who prefers mail but has no usable address is marked neither for mail nor for
    // print.
    invoice->SetToBeSent(method == CName::kSendByMail && AreMailAddresses(customer.GetMailAddress().c_str()));
    invoice->SetToPrintFlag(method == CName::kSendOnPaper);
    return invoice;
}

// A price that was typed is nobody's to change; any other follows the rules that fit the customer.
bool IsRepricedByRules(CInvoice& invoice, CInvoice& pattern) {
    for (int32_t row = 0; CItemTarget* line = invoice.GetItemTarget(row); ++row) {
        const PriceRules rules = static_cast<CSalesItemTarget*>(line)->GetPriceRules();
        // Rules alone are not enough: the price must also differ from the one in the same line of
        // the pattern.
        if (!rules.empty() && line->GetUnitPrice() != pattern.GetItemTarget(row)->GetUnitPrice()) return true;
    }
    return false;
}

void AddRuleConflicts(RuleConflicts& conflicts, CInvoice& invoice) {
    for (int32_t row = 0; CItemTarget* line = invoice.GetItemTarget(row); ++row)
        conflicts.Add(static_cast<CSalesItemTarget&>(*line), invoice.GetName().GetQualifiedName().c_str());
}

// A number is asked for only after the required name fields have passed. If no invoice can be
// made, the status is worked out from kErrFailure and a null invoice.
void Save(BatchInvoiceRow& row) {
    const OwnedInvoice invoice = InvoiceWith(row.content.get());
    HRESULT result = invoice ? invoice->ValidateRequiredNameFields() : kErrFailure;
    if (SUCCEEDED(result)) result = SaveWithNextNumber(*invoice);
    row.hasFailed = FAILED(result);
    row.figures.status = GetBatchInvoiceStatusText(invoice.get(), result);
}

}  // namespace

BatchInvoiceReviewRow::BatchInvoiceReviewRow(const CInvoice& invoice)
    : isSelected(1), isToBeMailed(invoice.GetToBeSent() == 1), isToBePrinted(invoice.GetToPrintFlag()) {
    // The first index is mail, the second print, so [1][0] gives "Email" and [0][1] gives "Print".
    constexpr const char* kSendMethods[2][2] = {{"None", "Print"}, {"Email", "Both"}};
    BalType rate = BalType::ZERO_PCT;
    invoice.GetSalesTaxRate(rate);
    customer = invoice.GetName().GetQualifiedName();
    terms = invoice.GetTerms().GetName();
    sendMethod = kSendMethods[isToBeMailed][isToBePrinted];
    taxCode = invoice.GetSalesTaxCode().GetName();
    taxRate = Money2Str(rate, kMoneySignOff);
    total = BalType_ZERO_DOLLAR + invoice.GetAmount();
    // The tax total carries the opposite sign of the amount. An amount of 108 with a tax total of
    // -8 shows tax 8, total 108 and, before tax, 100.
    tax = BalType_ZERO_DOLLAR - invoice.GetTxnSalesTaxTotal();
    amount = total - tax;
    status = GetBatchInvoiceStatusText(&invoice, kOk);
}

bool BatchInvoiceItemPage::HasSelected() const {
    return std::ranges::any_of(rows, [](const BatchInvoiceRow& row) { return row.figures.isSelected; });
}

bool BatchInvoiceItemPage::IsStockShortAccepted(FormWinTag* window) const {
    // These pointers are borrowed from the rows, which must stay as they are until the question is
    // answered. Two invoices of 6 pieces each can pass singly and still exceed a stock of 10
    // together.
    std::vector<const TransTag*> invoices;
    for (const BatchInvoiceRow& row : rows) {
        if (row.figures.isSelected) invoices.push_back(row.content->t);
    }
    TXNConfirmUI confirm(window);
    return IsShortAccepted(confirm, ListShortagesOfBatch(invoices));
}

// What only this customer lacks is told with his invoice; the closed period is asked about at the end.
bool BatchInvoiceItemPage::ValidatePattern(CInvoice& pattern, const CName& anyCustomer) {
    const OwnedInvoice trial = InvoiceFor(anyCustomer, pattern);
    if (!trial) return false;
    // Off for this one call only, and on again before any return, or later saves would go through
    // without the question.
    PasswordDisable();
    HRESULT result = trial->PreLockValidate();
    PasswordEnable();
    // The first line that fails ends the loop, and its result is the one told to the user.
    for (int32_t row = 0; SUCCEEDED(result) && trial->GetItemTarget(row); ++row)
        result = trial->GetItemTarget(row)->ValidateRequiredCustFld();
    if (SUCCEEDED(result)) return true;
    KXWarnMsgO(0, KX_HERE, GetBatchInvoiceStatusText(trial.get(), result));
    return false;
}

bool BatchInvoiceItemPage::CreateTransactions(CInvoice& pattern, const std::vector<CName>& batch) {
    rows.clear();
    bool isRepriced = false;
    RuleConflicts conflicts;
    DoWorking(GetTabrixInstance(), int32_t(batch.size()), kTexts, int16_t(kCreatingBatch), kCancellable);
    for (const CName& customer : batch) {
        OwnedInvoice invoice = InvoiceFor(CName(customer.GetRecNum()), pattern);
        // A failed invoice and a cancelled progress window both stop here, before the row is
        // added. Cancelling at the 13th of 40 customers leaves 12 rows, and the size test below
        // then returns false.
        if (!invoice || !Percent(1)) break;
        isRepriced = isRepriced || IsRepricedByRules(*invoice, pattern);
        AddRuleConflicts(conflicts, *invoice);
        // The row keeps only the record, freed by FreeTEdit with its last owner; the invoice
        // object itself ends with this pass.
        rows.push_back({BatchInvoiceReviewRow(*invoice), {CopyOf(invoice->GetTEditHandle()), &FreeTEdit}});
    }
    EndWorking();
    if (rows.size() < batch.size()) return false;
    // Told once for the whole batch, after the progress window is closed.
    if (isRepriced) KXWarnMsgO(0, KX_HERE, kWarnRepricedByRules);
    if (conflicts.HasAny()) KXWarnMsgO(0, KX_HERE, conflicts.Tell(RuleConflicts::kOfCustomers));
    return true;
}

void BatchInvoiceItemPage::SaveSelected() {
    auto left = int32_t(std::ranges::count_if(rows, [](const auto& row) { return row.figures.isSelected; }));
    bool goesOn = true;
    DoWorking(GetTabrixInstance(), left, kTexts, int16_t(kCreatingInvoices), kCancellable);
    PasswordDisable();  // it was asked for once
    // Has to live until the loop is over, so it needs a name; a temporary would end on this line.
    const BatchTxnMode batch;
    for (BatchInvoiceRow& row : rows) {
        if (!row.figures.isSelected) continue;
        // Raised before the last selected invoice is saved, so that this save already sees it. Of
        // three selected rows the third brings left to 0. Cancelled rows are counted down too, so
        // the flag is raised even if the user stops early.
        if (--left == 0) SetBatchInvoiceCreationDone(true);
        if (goesOn) {
            Save(row);
            // Asked after the save, so cancelling never interrupts an invoice; it only keeps the
            // following ones from being saved.
            goesOn = Percent(1);
        } else {
            row.hasFailed = true;
            row.figures.status = Text(kCancelled);
        }
    }
    PasswordEnable();
    EndWorking();
}

bool IsBatchInvoiceCreationDone() {
    return g_isCreationDone;
}
void SetBatchInvoiceCreationDone(bool isDone) {
    g_isCreationDone = isDone;
}
