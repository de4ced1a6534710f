#include "src/sales/reimbursables.h"

#include "host/books/settingsstore/prefs.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/services/hoursledger/hoursledger.h"
#include "src/sales/salestabrix.h"

bool AddReimbExpenses(CSalesTransaction* sale, int16_t, FormWinTag*) {
    constexpr int32_t kNoCustomer = 100;
    if (sale->GetName().IsValid()) {
        KXInfoMsgO(0, KX_HERE, kInfoNoBillableCosts);
    } else {
        KXWarnMsgO(0, KX_HERE, kNoCustomer);
    }
    return false;
}

void SalesTxnUIReimbAccntChanged::Notify(const CNotifyDataReimbAccntChanged* data) {
    auto* form = dynamic_cast<CSalesTxnUI*>(static_cast<CTransactionForm*>(FormWinGetRefCon(m_window)));
    if (form && !form->IsDeafToNotifications())
        form->Sale().OnReimbAccountChanged(data->element, data->before, data->after);
}

bool CSalesTxnUI::ShowUnbilledReimbursablesMsg() {
    const bool hasSome = PrefGetPrefHandle()->IsCustJobTrackingActive() && Sale().GetName().IsValid() &&
                         Sale().HasUnbilledReimbursables();
    if (hasSome) ShowBillableTimeCostsSelectionForm();
    return hasSome;
}

void CSalesTxnUI::OnReimbExpense() {
    FormWinTag* window = GetHFormWin();
    if (!OnIsEditable() || !AddReimbExpenses(&Sale(), window->manager->formId, window)) return;
    Sale().Recalculate();
    SetupTotalTaxFields();
    FormWinRefreshObj(window, GetTableObjID());
    TellSearchFound();
}

void CSalesTxnUI::SetupExpenseBtn() {
    constexpr const char* kCommand = "kxw:rexpenses";
    CKXNavBar* bar = CKXNavBar::GetNavBarFromHWND(GetWindow());
    if (!bar) return;
    PrefGetPrefHandle()->IsCustJobTrackingActive() ? bar->ShowButton(kCommand) : bar->HideButton(kCommand);
}
