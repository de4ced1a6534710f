/*
 * Answers whether landed cost is on, and keeps its account as a record number in a named company
 * text instead of a line of the preference tables.
 */
#include "host/books/settingsstore/landedcost.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/ground/baseruntime/ops.h"

namespace {

constexpr char kAccount[] = "LANDED_COST_PREFERRED_ACCOUNT";

}  // namespace

bool CLandedCostLauncher::IsLandedCostFeatureEnabled() {
    // Tested first, since StockPrefs() dereferences this handle, which is null while no company is
    // open.
    return PrefGetPrefHandle() && StockPrefs().GetLandedCost();
}

CAccnt CLandedCostLauncher::GetPreferredAccount() {
    Util::TString recNum;
    DBPreferences::GetCompanyDBPreference(kAccount, recNum);
    // A text without leading digits gives record number 0.
    return CAccnt(std::atoi(recNum.c_str()));
}

void CLandedCostLauncher::SetPreferredAccount(const CAccnt& account) {
    DBPreferences::SetCompanyDBPreference(kAccount, std::to_string(account.GetRecNum()).c_str());
}

void CLandedCostLauncher::TrackLandedCostRelatedActivities(const char* text) {
    KX_LOG(4, 5)("%s", text);
}
