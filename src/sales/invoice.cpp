/*
 * Runs the invoice window from opening to end and reacts to what happens in between. EditInvoice
 * builds the form, OnCreate subscribes it to its invoice and OnDestroy ends that. What the user
 * enters arrives in OnDataChanged, changes in the invoice arrive through the subscribed callbacks,
 * and changes elsewhere in the program through OnEdlistChanged, OnTransChanged and OnPrefsChanged.
 * These paths share a few refresh methods for the receivable account, the online payment choices
 * and the credits. Many handlers also call CSalesTxnUI, some before their own work and some after
 * it.
 */
#include "src/sales/invoice.h"

#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/onlinebilling.h"
#include "host/services/hoursledger/hoursledger.h"
#include "src/framework/notifications.h"
#include "src/history/namehistorysubform.h"
#include "src/sales/invoiceobjects.h"
#include "src/sales/onlinepaymentoptions.h"
#include "src/sales/paymentpopups.h"
#include "src/sales/paymentstatusqueries.h"
#include "src/sales/salesforms.h"

using namespace InvoiceObjects;

// --- Opening ---

HWND EditInvoice(TEditTag* edit, uint32_t recNum) {
    std::unique_ptr<CInvoiceUI> form = NewSalesForm<CInvoiceUI, CInvoice>(edit, recNum);
    // The payment part keeps working after the move below, because moving the pointer hands over
    // the form without changing its address.
    if (form)
        form->SetOnlinePaymentUI(
            new COnlinePaymentParentFormUI(&form->Invoice(), form.get(), 0, 0, 0, 0, 0, 0));
    return ShowStyleForm(std::move(form), recNum);
}

void CInvoiceUI::SetOnlinePaymentUI(COnlinePaymentParentFormUI* payment) {
    // The form owns the object from here on, and one set earlier is deleted.
    m_onlinePayment.reset(payment);
}

// --- Creation and end ---

void CInvoiceUI::SubscribeToInvoice(bool on) {
    CInvoice& invoice = Invoice();
    // These are built anew on each call, so unsubscribing has to name the same pairs of object and
    // method as subscribing. A callback added to one branch needs its counterpart in the other.
    const CBFunctor0 state(this, &CInvoiceUI::OnPaymentStateChanged);
    const CBFunctor0 balance(this, &CInvoiceUI::UpdateApplyCreditsState);
    const CBFunctor0 customer(this, &CInvoiceUI::OnCustomerNameChanged);
    if (on) {
        invoice.AdvisePending(state);
        invoice.AdviseBalanceDue(balance);
        invoice.AdviseAppliedPayments(balance);
        invoice.AdviseName(customer);
    } else {
        invoice.UnadvisePending(state);
        invoice.UnadviseBalanceDue(balance);
        invoice.UnadviseAppliedPayments(balance);
        invoice.UnadviseName(customer);
    }
}

bool CInvoiceUI::OnCreate() {
    SetupExpenseBtn();
    SetupArAccntFields();
    SubscribeToInvoice(true);
    if (!MayBeSent()) RefuseOnlinePayment();
    RefreshStavnetOption();
    ShowStoredPaymentMethods(false);
    FormWinAcceptBarcodes(GetHFormWin());
    const bool isMade = CSalesTxnUI::OnCreate();
    ShowStrip();
    CNotifyNudgeHighlighter(GetWindow(), "InvoiceFormOpen").NotifyAll();
    return isMade;
}

void CInvoiceUI::RefuseOnlinePayment() {
    // Set only where it is on, so that an invoice that already refuses online payment isn't
    // touched.
    if (Invoice().GetAllowOnlinePayment()) Invoice().SetAllowOnlinePayment(false);
    SetLastPayEnabled(false);
    FormWinDisableObj(GetHFormWin(), kAllowOnline);
}

// The form goes with the last of these calls.
void CInvoiceUI::OnDestroy() {
    SubscribeToInvoice(false);
    // The payment part was given pointers to the invoice and the form, so it goes while both still
    // exist.
    m_onlinePayment.reset();
    CSalesTxnUI::OnDestroy();
}

void CInvoiceUI::OnWinActivate(bool active) {
    if (active) PrepaymentsDBManager::InitiateDelayedRollback(TVIEW_INVOICE);
}

void CInvoiceUI::OnRestarted() {
    // The steps below can lead back here; a nested call finds the mark set and returns. A new
    // early return further down would have to clear the mark, or later restarts would do nothing.
    if (std::exchange(m_isRestarting, true)) return;
    if (Invoice().IsMemorizedTxn()) Invoice().RefreshNewTransaction();
    PopulatePriceLevelUIField();
    if (Invoice().GetEditState() == kEditNew) RemindOfPaymentNetwork(GetFormMgr());
    UpdateShippingButtons();
    UpdateOnlinePaymentForCurrency();
    m_isRestarting = false;
}

int32_t CInvoiceUI::OnUndo() {
    const int32_t result = CSalesTxnUI::OnUndo();
    // Comes after the base class has undone the changes, so that it judges the restored invoice
    // and not the abandoned one.
    UpdateOnlinePaymentForCurrency();
    return result;
}

// --- What the user changes ---

void CInvoiceUI::OnDataChanged(int16_t objId) {
    // The base class goes first, so the refreshes below work on an invoice that has already taken
    // in the new value.
    CSalesTxnUI::OnDataChanged(objId);
    switch (objId) {
        case kCustomer:
            OnCustomerEntered();
            break;
        case kAccount:
            SetupArAccntFields();
            break;
        case kTemplate:
            RefreshStavnetOption();
            RefreshPaymentMethodsFromCustomer();
            break;
    }
}

void CInvoiceUI::OnCustomerEntered() {
    const CName customer = Invoice().GetName();
    RefreshStavnetOption();
    RefreshPaymentMethodsFromCustomer();
    // A customer who was just quick added gets no offer of estimates and sales orders. The mark is
    // read here, before ResetQuickAdded below clears it.
    if (!IsElementQuickAdded(customer.GetRecNum())) {
        OfferEstimatesAndSalesOrders();
        if (Invoice().GetEst2InvHelper()->ProgressInvoiceLinkedToEstimate()) UpdateDisplay(false);
    }
    if (*customer.GetName()) ShowUnbilledReimbursablesMsg();  // also of the customer whose job is new
    ResetQuickAdded();
    UpdateApplyCreditsState();
    SetupArAccntFields();
    if (NameHistorySubform* history = GetNameHistorySubform()) history->SetTransactionChange();
}

// The invoice itself tells, whoever has changed the customer. While it is being read, what it has stored
// holds, not what the customer brings to new invoices.
void CInvoiceUI::OnCustomerNameChanged() {
    if (!m_isWorkingItself) {
        ApplyStavnetOptionOfCustomer();
        const CName customer = Invoice().GetName();
        // Without a valid customer the payment methods stay as they were, while the currency check
        // below still runs.
        if (customer.IsValid()) {
            m_paymentMethods = customer.GetOnlinePaymentMethods();
            Invoice().SetPaymentMethodsOption(m_paymentMethods);
        }
        UpdateOnlinePaymentForCurrency();
    }
    CSalesTxnUI::OnCustomerNameChanged();
}

// --- What the program tells ---

void CInvoiceUI::OnEdlistChanged(const CNotifyDataEdListElementForUI* data) {
    CSalesTxnUI::OnEdlistChanged(data);
    if (IsAccountChangedOrGone(*data) || HasCustomerOtherCurrency(*data)) SetupArAccntFields();
    if (HasCustomerOtherCurrency(*data)) UpdateOnlinePaymentForCurrency();
}

void CInvoiceUI::OnTransChanged(const CNotifyDataTransChanged* data) {
    constexpr int32_t kEstimateDeleted = 817, kOrderDeleted = 1341;
    // A record number of zero stands for no saved transaction and can't be one this invoice is
    // linked to.
    if (data->kind == kTransDeleting && data->recNum != 0) {
        // Both conditions belong to the estimate case: with progress billing off, a linked
        // estimate gets no warning and the sales order test is tried instead.
        if (Invoice().AboutToDeleteLinkedEstimate(data->recNum) && ProgressBillingEnabled()) {
            KXWarnMsgO(0, KX_HERE, kEstimateDeleted);
            if (CKXNavBar* bar = CKXNavBar::GetNavBarFromHWND(GetWindow()))
                bar->HideButton("kxw:progressinv");
        } else if (Invoice().AboutToDeleteLinkedSalesOrder(data->recNum)) {
            KXWarnMsgO(0, KX_HERE, kOrderDeleted);
        }
    }
    // The links are checked before the base class hears of the deletion, while the invoice can
    // still tell what it was linked to.
    CSalesTxnUI::OnTransChanged(data);
}

void CInvoiceUI::OnPrefsChanged(bool full, PrefsTag* before, PrefsTag* after) {
    UpdateProgressInvoiceRibbonState();
    // On a full change the two sets of preferences aren't compared here, so the button is set up
    // again in any case.
    if (full || before->IsCustJobTrackingActive() != after->IsCustJobTrackingActive()) SetupExpenseBtn();
    CSalesTxnUI::OnPrefsChanged(full, before, after);
    RefreshStavnetOption();
}

int64_t CInvoiceUI::OnGetFTURect(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                                 int64_t d1, int64_t d2) {
    // The tip about cards goes on to the base class only while it should be shown; other tips
    // always do. The result is 0 either way.
    if (d1 != kTipAboutCards || ShouldShowCardPaymentFtu())
        CSalesTxnUI::OnGetFTURect(window, event, object, objId, d1, d2);
    return 0;
}
