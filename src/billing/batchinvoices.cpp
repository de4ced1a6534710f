#include "src/billing/batchinvoices.h"

#include <algorithm>

#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/commonkit/progress.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "src/billing/batchobjects.h"
#include "src/edit/tedit.h"

using namespace BatchObjects;

namespace {

constexpr int16_t kCancellable = 17;
constexpr HRESULT kErrCancelled = HRESULT(0x80004004);

bool g_isCreationDone = false, g_isSavingBatch = false;

OwnedInvoice CopyOf(CInvoice& pattern) {
    TEditTag* edit = AllocTEdit(kFeatureOrdinary);
    auto confirm = std::make_unique<TXNConfirm>();
    CInvoice* invoice = nullptr;
    if (!edit || !TEditCopy(edit, pattern.GetTEditHandle(), kCopyIndependent) ||
        FAILED(CInvoice::Create(edit, confirm.get(), &invoice))) {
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
    if (code.IsNotValid()) code = PrefGetPrefHandle()->GetDefaultTaxableCode();
    invoice.SetSalesTaxCode(code);
    const LinesEdit edit(&invoice);
    for (int32_t row = 0; CItemTarget* line = invoice.GetItemTarget(row); ++row) {
        const CSalesTaxCode& usual = pattern.GetItemTarget(row)->GetSalesTaxCode();
        line->SetSalesTaxCode(usual.GetIsTaxable() ? code : usual);
    }
}

OwnedInvoice InvoiceFor(const CName& customer, CInvoice& pattern) {
    OwnedInvoice invoice = CopyOf(pattern);
    if (!invoice) return nullptr;
    invoice->SetName(customer);
    invoice->SetAccount(pattern.GetAccount());
    invoice->SetDueDate(invoice->GetTerms().CalculateDueDate(pattern.GetDate()));
    if (PrefGetPrefHandle()->GetSalesTaxEnabled()) TakeUpTaxCodes(*invoice, pattern);
    const int32_t method = customer.GetPreferredSendMethod();
    invoice->SetToBeSent(method == CName::kSendByMail && !customer.GetMailAddress().IsEmpty());
    invoice->SetToPrintFlag(method == CName::kSendOnPaper);
    return invoice;
}

}  // namespace

Util::TString BatchInvoiceRow::GetStatusText() const {
    return status == kErrCancelled ? Text(kCancelled) : GetBatchInvoiceStatusText(*invoice, status);
}

// What only this customer lacks is told with his invoice; the closed period is asked about at the end.
bool BatchInvoiceItemPage::ValidatePattern(CInvoice& pattern, const CName& anyCustomer) {
    const OwnedInvoice trial = InvoiceFor(anyCustomer, pattern);
    if (!trial) return false;
    PasswordDisable();
    const HRESULT result = trial->PreLockValidate();
    PasswordEnable();
    if (SUCCEEDED(result) || result == trial->ValidateRequiredNameFields()) return true;
    KXWarnMsgO(0, KX_HERE, GetBatchInvoiceStatusText(*trial, result));
    return false;
}

bool BatchInvoiceItemPage::CreateTransactions(CInvoice& pattern, const std::vector<CName>& batch) {
    rows.clear();
    DoWorking(GetTabrixInstance(), int32_t(batch.size()), kTexts, int16_t(kCreatingBatch), kCancellable);
    for (const CName& customer : batch) {
        OwnedInvoice invoice = InvoiceFor(CName(customer.GetRecNum()), pattern);
        if (!invoice || !Percent(1)) break;
        rows.push_back({std::move(invoice)});
    }
    EndWorking();
    return rows.size() == batch.size();
}

void BatchInvoiceItemPage::SaveSelected() {
    auto left = int32_t(std::ranges::count_if(rows, &BatchInvoiceRow::isSelected));
    bool goesOn = true;
    DoWorking(GetTabrixInstance(), left, kTexts, int16_t(kCreatingInvoices), kCancellable);
    PasswordDisable();  // it was asked for once
    g_isSavingBatch = true;
    for (BatchInvoiceRow& row : rows) {
        if (!row.isSelected) continue;
        if (--left == 0) SetBatchInvoiceCreationDone(true);
        row.status = goesOn ? SaveWithNextNumber(*row.invoice) : kErrCancelled;
        goesOn = goesOn && Percent(1);
    }
    g_isSavingBatch = false;
    PasswordEnable();
    EndWorking();
}

bool IsBatchInvoiceCreationDone() {
    return g_isCreationDone;
}
void SetBatchInvoiceCreationDone(bool isDone) {
    g_isCreationDone = isDone;
}
bool InBatchTxnMode() {
    return g_isSavingBatch;
}
