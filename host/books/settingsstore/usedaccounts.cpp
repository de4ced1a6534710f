#include "host/books/settingsstore/usedaccounts.h"

#include <cstdlib>
#include <string>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/storesettings/dbpreferences.h"

namespace {

// Credits are entered in the window of their charges.
std::string KeyOf(TViewType view) {
    const TViewType window = view == TVIEW_AP_CCREFUND  ? TVIEW_CCARD
                             : view == TVIEW_BILLREFUND ? TVIEW_BILL
                                                        : view;
    return "Account used last: " + std::to_string(window);
}

}  // namespace

CAccnt AccountUsedLast(TViewType view) {
    Util::TString used;
    DBPreferences::GetUserDBPreference(KeyOf(view).c_str(), used);
    return CAccnt(std::atoi(used));
}

void KeepAccountUsedLast(TViewType view, const CAccnt& account) {
    if (AccountUsedLast(view) == account) return;
    DBPreferences::SetUserDBPreference(KeyOf(view).c_str(), std::to_string(account.GetRecNum()).c_str());
}
