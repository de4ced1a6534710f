/*
 * Fills invoices from sales orders and asks the user along the way how much to take. Each filling
 * runs through Transfer: the orders are added to its helper first, then Finish settles the extent,
 * lets lines be chosen and has the helper complete the invoice. One entry point takes a given
 * order and makes an invoice when it gets none; the other starts from an invoice and finds its
 * orders or estimate by link or customer. A cancelled question travels back as a failure code.
 */
#include "src/sales/salesorder2invoice.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/hostservices/approvals.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/salesorderstatus.h"
#include "host/documents/templatedesigns/orderinvoicestyles.h"
#include "host/services/hoursledger/hoursledger.h"
#include "src/edit/edittrans.h"
#include "src/framework/resultreporting.h"
#include "src/framework/transactionform.h"
#include "src/sales/salesorder2invoiceform.h"
#include "src/sales/txlistselectsalesorderdlg.h"

namespace {

constexpr int16_t kLaunchDialogs = 1027, kLaunchPicker = 1010;

bool IsApproved(int16_t launch) {
    return ApproveLaunchFeature(launch).ApproveAll().Succeeded();
}

// A window of radio buttons. False: cancelled.
bool AskChoice(int16_t layout, FormWinTag* parent, int32_t& choice) {
    if (!IsApproved(kLaunchDialogs)) return false;
    // The fields of the layout share one variable, so the caller's value decides which button is
    // set at first and the answer overwrites it.
    auto bind = [&choice](const FormObjTag&) { return FieldEntry(kFieldRadio, &choice); };
    CFormIF dialog;
    // Starts as Cancel, so a window that ends without reporting a button counts as cancelled.
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), layout, &CFormIF::Proc, nullptr, FormWinGetWindow(parent), &dialog, 1,
                  &button, FieldsOfLayout(GetTabrixInstance(), layout, bind));
    return button == kObjOk;
}

// The first two are the values that the radio buttons give back; kAsk stands for an open question,
// which Finish replaces by one of them.
enum Extent : int32_t { kSelectedItems = 0, kWholeOrders = 1, kAsk };

bool AskSalesOrder2InvoiceChoice(FormWinTag* parent, int32_t& extent) {
    constexpr int16_t kAllOrPart = 30200;
    extent = kWholeOrders;
    return AskChoice(kAllOrPart, parent, extent);
}

bool SalesOrder2InvoiceSelectLines(CSalesOrder2InvHelper& helper, FormWinTag* parent) {
    return IsApproved(kLaunchDialogs) && CSalesOrder2InvoiceForm(helper).SelectLines(parent);
}

// One filling of an invoice. What is refused on the way is told, unless there is no window to tell it over.
class Transfer {
  public:
    Transfer(CInvoice& invoice, FormWinTag* window) : m_helper(invoice), m_window(window) {}

    HRESULT Add(CSalesOrder& order) {
        LockReturnInfoType lock;
        const HRESULT result = m_helper.PrepareToTransfer(order, &lock);
        if (result == kErrLockFailed && m_window)
            TxnHandleLockReturn(result, &order, nullptr, 0, &lock, false);
        // A failed lock has had its own message with the lock's details, so it goes round Told,
        // which would report it twice.
        return result == kErrLockFailed ? result : Told(result);
    }
    HRESULT Add(uint32_t recNum) {
        const OwnedTransaction order(CSalesOrderStatus::OpenTransaction(recNum, TVIEW_SALESORDER));
        return order ? Add(static_cast<CSalesOrder&>(*order)) : Told(kErrTransDeleted);
    }

    HRESULT Finish(int32_t extent) {
        // kAsk is overwritten by the answer, and the new value is judged below: answer 0 opens the
        // line window, answer 1 goes straight to the helper.
        if (extent == kAsk && !AskSalesOrder2InvoiceChoice(m_window, extent)) return kErrInvoiceCancelled;
        const bool hasLines = !m_helper.GetLines().empty();  // a void order has none
        // The line window reads the customer and currency from the first line, so it must not open
        // on an empty list.
        if (extent == kSelectedItems && hasLines && !SalesOrder2InvoiceSelectLines(m_helper, m_window))
            return kErrInvoiceCancelled;
        const HRESULT result = Told(m_helper.FinishTransferInvoice());
        if (SUCCEEDED(result) && !m_helper.GetInvoice().GetRecNum()) GiveTemplate();
        return result;
    }

  private:
    HRESULT Told(HRESULT result) const {
        if (FAILED(result) && m_window) TxnHandleReturn(result, &m_helper.GetInvoice(), m_window, 0);
        return result;
    }
    void GiveTemplate() const {
        CCustomStyle style;
        m_helper.HasSeveralOrders() ? CreateSOsInvoiceStyle(style) : CreateSOInvoiceStyle(style);
        m_helper.GetInvoice().SetCustomStyle(style);
    }

    CSalesOrder2InvHelper m_helper;
    FormWinTag* m_window;
};

// Whoever is told hears of the first line that fails. False: an item must have numbers that are not in order.
bool CheckNumbers(CInvoice& invoice, bool tells) {
    if (!NumberPrefs().GetSerialNumberSales()) return true;
    for (int32_t row = 0; CItemTarget* line = invoice.GetItemTarget(row); ++row) {
        const bool isValid =
            !line->GetItem().IsInventoryOrAssembly() ||
            (CTransactionForm::GeneralSerialOrLotNumberValidation(line, tells, nullptr, nullptr) &&
             CTransactionForm::OutgoingSerialOrLotNumberValidation(line, nullptr, tells, nullptr));
        if (isValid) continue;
        // With messages allowed, the user has now been told and can correct the invoice in its
        // window, so it passes. Silently, a bad line refuses the invoice if its numbers are
        // mandatory; otherwise the loop goes on to the next line.
        if (tells) return true;
        if (CTransactionForm::IsSerialLotMandatoryCheckApplicable(line->GetItem(), &invoice)) return false;
    }
    return true;
}

HRESULT FillFromOne(CInvoice& invoice, CSalesOrder& order, FormWinTag* window, Extent extent) {
    Transfer transfer(invoice, window);
    const HRESULT result = transfer.Add(order);
    return FAILED(result) ? result : transfer.Finish(extent);
}

HRESULT SalesOrders2InvoiceCreate(TxListSelectDlg& picker, CInvoice& invoice, FormWinTag* window) {
    Transfer transfer(invoice, window);
    HRESULT result = kErrInvoiceCancelled;  // when none was ticked
    // One refused order ends the whole run: with 5, 8 and 9 ticked and 8 refused, 9 is not tried
    // and Finish is not reached, though 5 was added.
    for (uint32_t order = picker.GetFirstSelectedTxn(); order; order = picker.GetNextSelectedTxn()) {
        result = transfer.Add(order);
        if (FAILED(result)) break;
    }
    return FAILED(result) ? result : transfer.Finish(kAsk);
}

bool SalesOrder2InvMaybeSelectSalesOrders(CInvoice& invoice, FormWinTag* window, bool linked) {
    if (linked) {
        const OwnedTransaction order(
            CSalesOrderStatus::OpenTransaction(invoice.SalesOrderToLink(), TVIEW_SALESORDER));
        return order && SUCCEEDED(SalesOrder2InvoiceCreate(static_cast<CSalesOrder*>(order.get()), &invoice,
                                                           true, window, false));
    }
    if (!IsApproved(kLaunchPicker)) return false;
    TxListSelectSalesOrderDlg picker(kPickSeveral, invoice.GetName());
    return picker.Execute() == kObjOk && SUCCEEDED(SalesOrders2InvoiceCreate(picker, invoice, window));
}

}  // namespace

HRESULT SalesOrder2InvoiceCreate(CSalesOrder* order, CInvoice* invoice, bool linked, FormWinTag* parent,
                                 bool saveDirect) {
    // `saveDirect` outranks `linked`, since a silent run may not open a window.
    const Extent extent = saveDirect ? kWholeOrders : linked ? kSelectedItems : kAsk;
    // An invoice from the caller is filled and no more: checking its numbers, saving and opening
    // are left to the caller.
    if (invoice) return FillFromOne(*invoice, *order, parent, extent);

    const OwnedTransaction made(CSalesOrderStatus::OpenTransaction(0, TVIEW_INVOICE));
    if (!made) return kErrNoMemory;
    invoice = static_cast<CInvoice*>(made.get());
    if (const HRESULT refused = FillFromOne(*invoice, *order, parent, extent); FAILED(refused))
        return refused;
    // With messages on, CheckNumbers returns true for bad lines too, so this refusal concerns
    // saveDirect alone.
    if (!CheckNumbers(*invoice, !saveDirect)) return kErrFailure;
    if (saveDirect) return invoice->SaveKeepEditing(true);
    return EditTrans(0, 0, TVIEW_INVOICE, invoice->GetTEditHandle()) ? kOk : kErrInvoiceCancelled;
}

bool InvoiceFromEstimateOrSalesOrder(CInvoice* invoice, FormWinTag* window, bool linked) {
    constexpr int16_t kEstimateOrOrders = 30230;
    enum : int32_t { kFromOrders = 1, kFromEstimate = 2, kNewInvoice = 3 };
    const CName customer = invoice->GetName();
    const bool hasEstimate = linked ? invoice->EstimateToLink() != 0
                                    : TxListSelectEstimateDlg::CustomerHasEstimates(customer, false);
    const bool hasOrders =
        linked ? invoice->SalesOrderToLink() != 0 : TxListSelectSalesOrderDlg::HasAnySalesOrders(customer);
    // Orders go before an estimate unless both exist without a link; then the user chooses, with
    // the estimate preset. The choice 3 fills nothing and gives false.
    int32_t source = hasOrders ? kFromOrders : hasEstimate ? kFromEstimate : kNewInvoice;
    if (!linked && hasEstimate && hasOrders && !AskChoice(kEstimateOrOrders, window, source = kFromEstimate))
        return false;
    if (source == kFromOrders) return SalesOrder2InvMaybeSelectSalesOrders(*invoice, window, linked);
    return source == kFromEstimate && Est2InvMaybeEditEstimate(invoice, window, linked);
}
