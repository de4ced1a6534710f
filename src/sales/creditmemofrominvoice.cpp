// A credit memo with all that an invoice has sold, for what the customer brings back.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/creditmemo.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/refunds.h"
#include "host/documents/postingmodel/salestaxlines.h"
#include "host/documents/postingmodel/voidmark.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/view.h"
#include "src/framework/formcommands.h"
#include "src/framework/windowservices.h"
#include "src/sales/credmemo.h"
#include "src/sales/invoice.h"
#include "src/sales/invoicecommands.h"

namespace {

HRESULT TellNotCreated(HRESULT code, CCreditMemo* memo) {
    char text[CTransaction::kErrorTextSize] = "";
    if (!memo || !memo->GetErrorText(code, text)) Util::CopyText(text, "Error");
    KXWarnMsgO(0, KX_HERE, text);
    return code;
}

// What went out comes back in: lines of invoices are stored the other way round.
HRESULT TurnRound(CItemTarget& line, const CItemTarget& sold) {
    if (!sold.GetQuantity().HasFigure()) return line.SetAmount(BalNegate(sold.GetAmount()));
    if (StockPrefs().GetUoMFeature() && sold.GetUOMQuantity().HasFigure())
        return line.SetUOMQuantity(BalNegate(sold.GetUOMQuantity()));
    return line.SetQuantity(BalNegate(sold.GetQuantity()));
}

// Each rate of a tax that is charged line by line computes its own amount.
HRESULT CopyTaxRate(CItemTarget& line, const CItemTarget& sold) {
    if (!ACECachedValues::UsingExtendedTaxModel()) return line.CopyDataFrom(&sold, 0);
    const HRESULT result = line.SetItem(sold.GetItem());
    if (FAILED(result)) return result;
    line.SetMemo(sold.GetMemo());
    return line.SetUnitPrice(sold.GetUnitPrice());
}

HRESULT CopyLine(CCreditMemo& memo, const CItemTarget& sold) {
    CTarget* added = nullptr;
    HRESULT result = memo.AddTarget(&added);
    if (FAILED(result)) return result;
    auto& line = static_cast<CItemTarget&>(*added);
    if (sold.GetItem().GetType() == KxEnumerations::kItemSalesTax) return CopyTaxRate(line, sold);
    result = line.CopyDataFrom(&sold, 0);
    if (SUCCEEDED(result)) result = TurnRound(line, sold);
    // Quantity and price may come to a cent more or less than what was charged.
    const bool isComputed = line.GetUOMProperUnitPrice().IsPercent() || FAILED(result);
    return isComputed ? result : line.SetAmount(BalNegate(sold.GetAmount()));
}

HRESULT CopyLines(CCreditMemo& memo, const CInvoice& invoice) {
    for (int32_t row = 0; row < invoice.GetItemTargetCount(); ++row) {
        const CItemTarget& sold = *invoice.GetItemTarget(row);
        const bool isPayment = sold.GetItem().GetType() == KxEnumerations::kItemPayment;  // it stays paid
        if (sold.IsBlank() || sold.GetIsTransTax() || isPayment) continue;
        if (sold.GetItem().GetType() == KxEnumerations::kItemSalesTaxGroup) {
            Util::TString told;
            told.FormatParams(
                "A credit memo can't take over %1, which is a group of taxes. It has only the lines that "
                "stand "
                "above it: check it against the invoice, and enter what is missing.",
                sold.GetItem().GetName());
            KXWarnMsgO(0, KX_HERE, told);
            break;
        }
        if (HRESULT result = CopyLine(memo, sold); FAILED(result)) return result;
        // What was charged comes back, at any exchange rate.
        TransTag& lines = *memo.GetTEditHandle()->t;
        lines.GetTarget(memo.GetItemTargetCount())->SetUserOverideUnitPrice(true);
    }
    return kOk;
}

HRESULT CopyHeader(CCreditMemo& memo, const CInvoice& invoice) {
    HRESULT result = memo.SetName(invoice.GetName());
    if (FAILED(result)) return result;
    memo.SetAccount(invoice.GetAccount());  // or it could not be applied to the invoice
    TakeRateIfUnknown(memo, invoice);
    if (invoice.GetSalesTaxCode().IsValid()) memo.SetSalesTaxCode(invoice.GetSalesTaxCode());
    memo.SetClass(invoice.GetClass());
    memo.SetSalesRep(invoice.GetSalesRep());
    memo.SetRefDoc(invoice.GetRefDoc());
    memo.SetMemo(WithoutVoidMark(invoice.GetMemo()));
    return memo.SetCustomerMsg(invoice.GetCustomerMsg());
}

// The customer comes first: choosing him fills in what the lines and the invoice then settle.
HRESULT FillFrom(CCreditMemo& memo, const CInvoice& invoice) {
    HRESULT result = CopyHeader(memo, invoice);
    if (SUCCEEDED(result)) result = memo.SetAmountsIncludeTax(invoice.GetAmountsIncludeTax());
    if (SUCCEEDED(result)) result = CopyLines(memo, invoice);
    if (SUCCEEDED(result)) SalesTaxLines(memo).TakeBack(invoice);
    memo.SetCreditedInvoice(invoice);
    return result;
}

// The credit memo that was made from it.
bool IsInFront(uint32_t invoice) {
    const auto* form = dynamic_cast<const CCreditMemoUI*>(FormOfWindow(FrontFormWindow()));
    return form && form->Memo().GetMaster()->GetCreditedInvoice() == invoice;
}

}  // namespace

HRESULT InvoiceCommands::CreateCreditMemo(CInvoiceUI& form, const char*) {
    if (TxnUtilBringTabrixToTop(TVIEW_CREDMEMO)) {
        if (!IsInFront(form.Invoice().GetRecNum()))
            KXWarnMsgO(0, KX_HERE,
                       "Another credit memo is open. Save or close it, then make that of the invoice.");
        return kOk;
    }
    auto confirm = std::make_unique<TXNConfirmUI>();
    CCreditMemo* memo = nullptr;
    HRESULT result = CCreditMemo::Create(confirm.get(), &memo);
    if (FAILED(result)) return TellNotCreated(result, nullptr);
    confirm.release();  // the memo's from now on
    result = FillFrom(*memo, form.Invoice());
    if (FAILED(result)) {
        TellNotCreated(result, memo);
        memo->Destroy();
        return result;
    }
    memo->SetDataPreloaded(true);
    // The window takes the filled record over, and frees it when it can't open.
    return EditCreditMemo(memo->GetTEditHandle(), 0) ? kOk : kErrFailure;
}
