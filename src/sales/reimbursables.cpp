/*
 * Brings a customer's unbilled time and costs onto a sale or into statement charges.
 * AddReimbExpenses is the common way in: it needs a valid customer, then takes one of two choosing
 * dialogs or tells the user where else costs may be found. The register wraps it in a new charges
 * transaction that it saves itself, while an open sales form passes its own sale and refreshes its
 * fields afterwards. A true result means lines were added, and the callers save or redraw only
 * then.
 */
#include "src/sales/reimbursables.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/billablecosts.h"
#include "host/documents/postingmodel/salesorderstatus.h"
#include "host/documents/postingmodel/statementcharges.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/hoursledger/hoursledger.h"
#include "src/framework/ledgerviews.h"
#include "src/framework/resultreporting.h"
#include "src/sales/reimbursablesform.h"
#include "src/sales/salestabrix.h"

namespace {

constexpr int16_t kRegisterOfCharges = 11960;
constexpr int32_t kHasBillableCosts = 9160;

// A sale bills what was bought for its own customer or job. Where that is nothing, the costs may belong to
// the customer above, or to a job below. Empty: they have none.
Util::TString TextOfCostsAbove(const CSalesTransaction& sale) {
    // Starts at the parent, so the sale's own name is not tested. For a job two levels down, its
    // parent is tried first, then the customer on top; the nearest with costs wins, and running
    // out of parents gives an invalid name and thus an empty text.
    CName above = sale.GetName().GetParent();
    while (above.IsValid() && !HasBillableCosts(sale, above)) above = above.GetParent();
    return above.IsValid() ? FilledText(kTextsInformation, kInfoCostsOfCustomer, above.GetName())
                           : Util::TString();
}
Util::TString TextOfCostsBelow(const CSalesTransaction& sale) {
    const CName customer = sale.GetName();
    Util::TString jobs;
    for (const int32_t recNum : GetNameListPtr()->WithDescendants(customer.GetRecNum())) {
        const CName job(recNum);
        // The customer is left out, as the text is about his jobs only.
        if (!(job == customer) && HasBillableCosts(sale, job)) AddName(jobs, job.GetName());
    }
    return jobs.IsEmpty() ? jobs : FilledText(kTextsInformation, kInfoCostsOfJobs, customer.GetName(), jobs);
}

// True: the user wants to choose among them now.
bool ShowBillableTimeCostsSelectionForm(const CSalesTransaction& sale) {
    // Once the question has been asked, the answer is no without showing it again.
    return !OneTimeMessageAsked(kHasBillableCosts) &&
           OneTimeMessage(nullptr, kHasBillableCosts, nullptr,
                          FilledText(kTextsOneTimeMessages, kHasBillableCosts, sale.GetName().GetName()),
                          nullptr) == kOneTimeYes;
}

void TellNoneToChoose(const CSalesTransaction& sale) {
    // Jobs below come first; the customers above are searched only when no job has costs.
    const Util::TString below = TextOfCostsBelow(sale),
                        others = below.IsEmpty() ? TextOfCostsAbove(sale) : below;
    if (!others.IsEmpty()) return void(KXInfoMsgO(0, KX_HERE, others));
    KXInfoMsgO(0, KX_HERE, kInfoNoBillableCosts, false, sale.GetName().GetName());
}

bool ChooseTimeAndCosts(CSalesTransaction* sale, int16_t formId, FormWinTag* window) {
    constexpr int16_t kBillingOfTime = 127;
    if (!FeaturePermissionAvailable(kBillingOfTime, kActionUse, true)) return false;
    // Lives only for this call, so the dialog must be done with it on return.
    CReimbursableExpenseHelper helper(*sale);
    return AddRExpensesZorrin({sale}, &helper, formId, window);
}

}  // namespace

bool AddReimbExpenses(CSalesTransaction* sale, int16_t formId, FormWinTag* window) {
    constexpr int32_t kNoCustomer = 100;
    // Comes first because the later branches look up costs by the sale's name.
    if (sale->GetName().IsNotValid()) {
        KXWarnMsgO(0, KX_HERE, kNoCustomer);
    } else if (ZORRINCheckKey()) {
        return ChooseTimeAndCosts(sale, formId, window);
    } else if (!sale->HasUnbilledReimbursables()) {
        TellNoneToChoose(*sale);
    } else {
        // The register's form number selects the variant for statement charges; any other form
        // gets the one with markup.
        return ReimbEditType(*sale, formId == kRegisterOfCharges).Choose(window);
    }
    return false;
}

bool AddRExpensesRegister(FormWinTag* window) {
    if (window->manager->formId != kRegisterOfCharges) return false;
    // Holds the new transaction through every early return; charges only points into it.
    const OwnedTransaction made(CSalesOrderStatus::OpenTransaction(0, TVIEW_STMTCHG));
    auto* charges = static_cast<CCombinedStmtCharges*>(made.get());
    if (!charges || FAILED(charges->CheckEditable(nullptr))) return false;
    // Must precede AddReimbExpenses, which turns away a sale without a valid name.
    charges->SetName(CName(int32_t(LedgerViewsAddExpensesRegister(window))));
    if (!AddReimbExpenses(charges, kRegisterOfCharges, window)) return false;
    const HRESULT result = charges->SaveCharges();
    if (FAILED(result)) TxnHandleReturn(result, charges, window, 0);
    return SUCCEEDED(result);
}

void SalesTxnUIReimbAccntChanged::Notify(const CNotifyDataReimbAccntChanged* data) {
    // The cast gives null when the window's form is not a sales form, and the notice is then
    // ignored.
    auto* form = dynamic_cast<CSalesTxnUI*>(static_cast<CTransactionForm*>(FormWinGetRefCon(m_window)));
    if (form && !form->IsDeafToNotifications())
        form->Sale().OnReimbAccountChanged(data->element, data->before, data->after);
}

// The result tells whether there are unbilled costs, not whether the user took any: declining the
// question still returns true.
bool CSalesTxnUI::ShowUnbilledReimbursablesMsg() {
    if (!PrefGetPrefHandle()->IsCustJobTrackingActive() || Sale().GetName().IsNotValid()) return false;
    const bool hasSome = Sale().HasUnbilledReimbursables();
    if (hasSome && ShowBillableTimeCostsSelectionForm(Sale())) OnReimbExpense();
    return hasSome;
}

void CSalesTxnUI::OnReimbExpense() {
    FormWinTag* window = GetHFormWin();
    if (!OnIsEditable() || !AddReimbExpenses(&Sale(), window->manager->formId, window)) return;
    // The new lines change the totals, so they are worked out before the tax fields and the table
    // are shown again.
    Sale().Recalculate();
    SetupTotalTaxFields();
    FormWinRefreshObj(window, GetTableObjID());
    TellSearchFound();
    FormWinFilledIn(window);
}

void CSalesTxnUI::SetupExpenseBtn() {
    constexpr const char* kCommand = "kxw:rexpenses";
    CKXNavBar* bar = CKXNavBar::GetNavBarFromHWND(GetWindow());
    if (!bar) return;
    PrefGetPrefHandle()->IsCustJobTrackingActive() ? bar->ShowButton(kCommand) : bar->HideButton(kCommand);
}
