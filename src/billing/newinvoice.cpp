/*
 * Makes and saves invoices without a window, and puts the result of a save into words. The status
 * text takes the result together with the invoice it came from, because the details of a failure
 * are read from that object.
 */
#include "src/billing/newinvoice.h"

#include <set>

#include "host/books/catalogmodel/item.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/stockshortage.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/filledtext.h"

OwnedInvoice NewInvoice() {
    auto confirm = std::make_unique<TXNConfirm>();
    CInvoice* invoice = nullptr;
    // Until Create has succeeded confirm still owns the object, so a failure frees it here.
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

namespace {

constexpr int32_t kNotEnoughInStock = 31303, kNotSaved = 31304, kNumberUsed = 24;

Util::TString MissingGoods(const CInvoice& invoice, HRESULT code) {
    // A set, so that an item short in several records is named once.
    std::set<int32_t> items;
    if (code == kErrNegativeInventory) {
        for (const NegativeInventoryTarget& move : invoice.GetNegativeInventoryTargets())
            items.insert(move.item);
    }
    if (code == kErrSiteQuantities) {
        for (const SiteQuantityRecord& site : invoice.GetSiteQuantityRecords()) items.insert(site.item);
    }
    Util::TString names;
    for (int32_t item : items) AddName(names, CItem(item).GetName());
    return names;
}

}  // namespace

Util::TString GetBatchInvoiceStatusText(const CInvoice* invoice, HRESULT code) {
    if (SUCCEEDED(code)) return "OK";
    char text[CTransaction::kErrorTextSize] = "";
    // The invoice's own text comes first, then the used number, then the missing goods; the
    // general text is for what is left, and for a failure without an invoice.
    if (invoice && invoice->GetErrorText(code, text)) return text;
    if (invoice && code == kErrNumberUsed)
        return FilledText(kTextsWarnings, kNumberUsed, "Invoice", invoice->GetDocNum());
    const Util::TString missing = invoice ? MissingGoods(*invoice, code) : Util::TString();
    return missing.IsEmpty() ? HostText(kTextsWarnings, kNotSaved)
                             : FilledText(kTextsWarnings, kNotEnoughInStock, missing);
}
