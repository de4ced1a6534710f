/*
 * Finds open windows by their layout number, to hand out a form manager or to bring a window to
 * the front, and checks whether a payment can go on in the customer's currency. The functions
 * share no state: each asks the window list or the preferences afresh.
 */
#include "src/framework/windowservices.h"

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/edit/viewtable.h"

void GetHomeScreenHandle(FormMgrTag*& home) {
    constexpr int32_t kHomeScreen = 2571;
    KXPowerBarData* windows = GetOpenWindowList();
    for (int32_t i = 0; windows && i < windows->GetNumItems(); ++i) {
        FormWinTag* window = FormWinHandleFromWindow(windows->GetItem(i));
        if (!window || window->layout != kHomeScreen) continue;
        home = FormWinGetMgrHandle(window);
        return;
    }
}

uint8_t TxnUtilBringTabrixToTop(TViewType view) {
    uint16_t layout = 0;
    HINSTANCE module = nullptr;
    TViewToForm(view, &layout, &module);
    HWND window = FindOurWindow(kFormWindow, layout, module);
    if (window) ChooseWindow(window);
    return window != nullptr;
}

uint8_t ProcessCCPaymentForNONUSDCurrency(CTransaction* transaction) {
    constexpr int32_t kNoForeignCard = 2925;
    const PrefsTag* prefs = PrefGetPrefHandle();
    // Without a transaction, multi-currency or a valid home currency there is nothing to object
    // to, so the answer is 1.
    if (!transaction || !prefs || !prefs->GetUseMultiCurrency() || !GetHomeCurrency().IsValid()) return 1;
    const CName& customer = transaction->GetName();
    if (!customer.IsValid() || customer.GetCurrency().IsUSDCurrency()) return 1;
    // E-checks pass in any currency. What is left is a valid customer outside US dollars who pays
    // another way.
    if (transaction->GetPaymentMethod().GetType() == KxEnumerations::kPayECheck) return 1;
    KXWarnMsgO(0, KX_HERE, kNoForeignCard);
    return 0;
}
