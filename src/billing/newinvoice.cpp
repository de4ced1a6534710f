#include "src/billing/newinvoice.h"

#include "host/screen/confirmprompts/txnconfirm.h"

OwnedInvoice NewInvoice() {
    auto confirm = std::make_unique<TXNConfirm>();
    CInvoice* invoice = nullptr;
    if (FAILED(CInvoice::Create(confirm.get(), &invoice))) return nullptr;
    confirm.release();  // the invoice's from now on
    return OwnedInvoice(invoice);
}

// The save itself moves on from a number that somebody takes in between.
HRESULT SaveWithNextNumber(CInvoice& invoice) {
    invoice.AssignNextDocNum();
    const HRESULT result = invoice.SaveKeepEditing(true);
    if (SUCCEEDED(result)) invoice.Revert();  // gives its lock back
    return result;
}

Util::TString GetBatchInvoiceStatusText(const CInvoice* invoice, HRESULT code) {
    if (SUCCEEDED(code)) return "OK";
    char text[CTransaction::kErrorTextSize] = "";
    return invoice && invoice->GetErrorText(code, text) ? text : "Unexpected Error";
}
